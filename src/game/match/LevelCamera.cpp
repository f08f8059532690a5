// Where the camera looks in a match.

#include "game/characters/Character.h"
#include "game/match/CharacterPlacer.h"
#include "game/match/Level.h"
#include "game/weapons/ArrowDragger.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/CameraController.h"
#include "game/world/Location.h"

namespace {

constexpr float FOLLOW_BLEND = 0.5f, FOLLOW_STRUCK_BLEND = 1, FOLLOW_LOST_BLEND = 1.5f, TO_PLACE_SECONDS = 1,
                STRUCK_CLOSER = 0.86f, STRUCK_CLOSER_SECONDS = 0.5f, LEAN_SECONDS = 0.5f;
constexpr float WHOLE_VIEW = 0.7f;  // of the pull
constexpr float SIDE_MARGIN = 135;  // units beside the outermost

}  // namespace

void Level::UpdateCameraFollow() {
    if (!IsNeedFollowArcherOrWeapon || !cameraSettings.isMoving) return;
    if (cameraFollowMode == CameraFollowMode::Weapon && !FollowWhoeverIsStruck() &&
        !CanFollowWeapon(CameraTargetWeapon))
        SetCameraFollowToPlace();
    if (cameraFollowMode == CameraFollowMode::Character && !CanFollowCharacter(CameraTargetCharacter))
        SetCameraFollowToCharacter(Vector3(0), FOLLOW_LOST_BLEND);
}

// He matters more than what has struck him.
bool Level::FollowWhoeverIsStruck() {
    const CharacterList& waiting = InactiveCharacters();
    auto struck = std::find_if(waiting.begin(), waiting.end(),
                               [&](const auto& c) { return c->IsInRagdoll() && CanFollowCharacter(c); });
    if (struck == waiting.end()) return false;
    CameraTargetWeapon = nullptr;
    CameraTargetCharacter = *struck;
    cameraFollowMode = CameraFollowMode::Character;
    CameraController->SetTarget((*struck)->BodyTransform(), Vector2(0), cameraSettings.characterOffset,
                                FOLLOW_STRUCK_BLEND, true);
    CameraController->SetScaleWithDuration(cameraSettings.size * STRUCK_CLOSER, STRUCK_CLOSER_SECONDS);
    return true;
}

void Level::SetCameraFollowToWeapon() {
    Ref<WeaponGeneral> weapon = ActiveWeapon();
    CameraTargetCharacter = nullptr;
    cameraFollowMode = CameraFollowMode::None;
    if (!weapon || !cameraSettings.isMoving) return;
    CameraTargetWeapon = weapon;
    cameraFollowMode = CameraFollowMode::Weapon;
    CameraController->SetTarget(&weapon->Object(), Vector2(0), Vector2(0), FOLLOW_BLEND,
                                !weapon->IsPhysical());
    CameraController->KeepGroundInPicture();
    CameraController->LookAhead(GetOriginPosition(!IsActiveFirstTeam()).x);
}

void Level::SetCameraFollowToCharacter(Vector3 startVelocity, float duration) {
    CameraTargetWeapon = nullptr;
    CharacterList waiting = AliveInactiveCharacters();
    auto followed =
        std::find_if(waiting.begin(), waiting.end(), [&](const auto& c) { return CanFollowCharacter(c); });
    if (followed == waiting.end() || !cameraSettings.isMoving) return SetCameraFollowToPlace();

    Ref<Character> character = *followed;
    Ref<SceneObject> target = character->BodyTransform();
    Vector2 offset = cameraSettings.characterOffset;
    if (!character->RootRigidBody()) {  // it stands: follow its feet, at the height of its body
        offset.y += target->Position().y - character->Position().y;
        target = &character->Object();
    }
    if (CameraController->Target() != target) {
        CameraController->SetTarget(target, Flat(startVelocity), offset, duration, true);
        if (startVelocity != Vector3(0)) CameraController->SetScaleWithDuration(1, 1);
    }
    cameraFollowMode = CameraFollowMode::Character;
    CameraTargetCharacter = character;
}

// To those who wait, where they stand.
void Level::SetCameraFollowToPlace() {
    cameraFollowMode = CameraFollowMode::None;
    CameraController->GlideTo(GetOriginPosition(!IsActiveFirstTeam()) + cameraSettings.characterOffset,
                              TO_PLACE_SECONDS);
}

void Level::NavigateToCharacter(const Ref<CharacterBase>& character, float duration, const Curve* curve,
                                float horizontalOffset) {
    if (!character || !CameraController) return;
    Vector2 place = DefaultCameraPositionForCharacter(character);
    if (IsFatalityTarget(character))
        CameraController->SetMinOrthographicSize(cameraSettings.minOrthoGraphicSizeFatality);
    if (horizontalOffset > 0)
        CameraController->SetOrthographicSize(cameraSettings.minOrthoGraphicSizeResults, 1);
    place.x += horizontalOffset;
    if (duration < 0.05f) return CameraController->SetPosition(place);
    CameraController->TweenMoveToPosition(place, duration, {}, curve);
}

Vector2 Level::DefaultCameraPositionForCharacter(const Ref<CharacterBase>& character) const {
    Vector2 origin = GetOriginPosition(character);
    Vector2 place = origin;
    if (!character->IsUnderWater() && character->CameraBoneTransform()) {
        place = Flat(character->CameraBoneTransform()->Position());
        if (IsFatalityTarget(character)) place.y = origin.y;
    }
    place += cameraSettings.characterOffset;
    return {place.x, std::min(place.y, cameraSettings.maxInitialY)};
}

bool Level::CanFollowCharacter(const Ref<CharacterBase>& character) const {
    if (!character) return false;
    if (IsFatalityTarget(character)) return true;
    return !IsDeadBody(character) &&
           CameraCharacterFollowBounds().Contains(character->BodyTransform()->Position().x);
}

bool Level::CanFollowWeapon(const Ref<WeaponGeneral>& weapon) const {
    return weapon && weapon->IsActive() &&
           location->WeaponCameraFollowLimits().Contains(weapon->Position().x);
}

bool Level::IsKillDistance(const Ref<CharacterBase>& character) const {
    const float x = character->BodyTransform()->Position().x;
    const int number = TeamOf(character);
    if (killDistanceRelative && number) return !Team(number).bounds.Contains(x);
    return !CameraCharacterFollowBounds().Contains(x);
}

DimensionBounds Level::CameraCharacterFollowBounds() const {
    return location->CameraFollowCharacterLimits();
}

void Level::CalculateTeamBounds() {
    for (TeamState& team : teams)
        if (team.center) {
            const float x = team.center->Position().x;
            team.bounds = {x - killDistance, x + killDistance};
        }
}

void Level::UpdateLevelLocation(float deltaTime) {
    if (location) location->UpdateLocation(deltaTime);
}

// Half the height of a picture that holds all between two places.
float Level::SizeFor(DimensionBounds seen) const {
    const Vector2 screen = CameraController->NativeResolution();
    return std::max(((seen.max - seen.min) / 2 + SIDE_MARGIN) * screen.y / screen.x,
                    CameraController->MinOrthographicSize());
}

// As the pull grows, the picture moves towards the others, and grows until both sides are in it.
void Level::Aimed(float pull) {
    Ref<Character> acting = ActiveCharacter();
    if (!cameraSettings.isMoving || !acting) return;
    if (IsFatalityExecutingReady()) return FrameLastBlow();
    pull = std::min(pull / WHOLE_VIEW, 1.f);
    DimensionBounds both{INFINITE, -INFINITE};
    for (const CharacterList& side : {ShootingActiveCharacters(), AliveInactiveCharacters()})
        for (const Ref<Character>& one : side) {
            const float x = one->BodyTransform()->Position().x;
            both = {std::min(both.min, x), std::max(both.max, x)};
        }
    CameraController->LeanTo(
        Lerp(DefaultCameraPositionForCharacter(acting).x, (both.min + both.max) / 2, pull),
        Lerp(CameraController->MinOrthographicSize(), SizeFor(both), pull), LEAN_SECONDS);
}

// He is seen lying, and then both, while the threads carry him to his place.
Routine Level::FollowHeld() {
    constexpr float LYING = 0.2f;
    co_await Seconds(LYING);
    do {
        FrameLastBlow();
        co_await NextFrame();
    } while (fatalityTarget && fatalityTarget->Position().x != fatalityTarget->NextPlace());
    FrameLastBlow();
}

// For the last blow the picture holds both.
void Level::FrameLastBlow() {
    if (!cameraSettings.isMoving || !fatalityExecutor || !fatalityTarget) return;
    const float from = fatalityExecutor->NextPlace(), to = fatalityTarget->Position().x;
    CameraController->LeanTo((from + to) / 2, SizeFor({std::min(from, to), std::max(from, to)}),
                             LEAN_SECONDS);
}

void Level::OnPause(bool) {
    if (!ArrowDragger || !ArrowDragger->IsPlayerDragging()) return;
    ArrowDragger->CancelTouch();
    CameraController->SetScaleWithDuration(CameraController->CurrentMinScale(),
                                           cameraScaleToCurrentMinDuration);
}

void Level::FatalityManager_OnFatalityStart() {
    WidenFatalityTarget(1);
    CameraController->SetMinOrthographicSize(cameraSettings.minOrthoGraphicSizeFatality);
    CameraController->SetScaleWithDuration(CameraController->CurrentMinScale(),
                                           cameraScaleToFatalityMinDuration);
}
