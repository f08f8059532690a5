// Where the camera looks in a match.

#include "game/characters/Character.h"
#include "game/match/CharacterPlacer.h"
#include "game/match/Level.h"
#include "game/weapons/ArrowDragger.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/CameraController.h"
#include "game/world/Location.h"

namespace {

constexpr float FOLLOW_BLEND = 0.5f, FOLLOW_STRUCK_BLEND = 2, FOLLOW_LOST_BLEND = 3, TO_PLACE_SECONDS = 1,
                STRUCK_CLOSER_SECONDS = 0.8f;

Vector2 BodyOf(const Ref<Character>& character) {
    return Flat(character->BodyTransform()->Position());
}

Ref<Character> ClosestToCharacter(const Level::CharacterList& characters, Vector2 origin) {
    Ref<Character> closest;
    float least = INFINITE;
    for (const Ref<Character>& character : characters) {
        float distance = Distance(Vector3(origin, 0), character->BodyTransform()->Position());
        if (distance >= least) continue;
        least = distance;
        closest = character;
    }
    return closest;
}

// A box around all, at least one unit wide.
Rect BoxAround(const Level::CharacterList& characters) {
    Rect box = Rect::Around(BodyOf(characters.front()), Vector2(1));
    for (const Ref<Character>& character : characters) box.Add(BodyOf(character));
    return box;
}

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
    CameraController->SetScaleWithDuration(cameraSettings.size, STRUCK_CLOSER_SECONDS);
    return true;
}

void Level::SetCameraFollowToWeapon() {
    Ref<WeaponGeneral> weapon = ActiveWeapon();
    CameraTargetCharacter = nullptr;
    cameraFollowMode = CameraFollowMode::None;
    if (!weapon || !cameraSettings.isMoving) return;
    CameraTargetWeapon = weapon;
    cameraFollowMode = CameraFollowMode::Weapon;
    const bool isSmooth = !weapon->IsPhysical() && gameType != ::GameType::AppleShoot;
    CameraController->SetTarget(&weapon->Object(), Vector2(0), Vector2(0), FOLLOW_BLEND, isSmooth);
    CameraController->KeepGroundInPicture();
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
    CameraController->TweenMoveToPosition(
        GetOriginPosition(!IsActiveFirstTeam()) + cameraSettings.characterOffset, TO_PLACE_SECONDS);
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

void Level::UpdateCenterCharacters() {
    for (int number : {1, 2}) {
        CharacterList alive = number == 1 ? AliveFirstCharacters() : AliveSecondCharacters();
        if (!alive.empty()) Team(number).center = ClosestToCharacter(alive, BoxAround(alive).Center());
    }
}

void Level::CalculateTeamBounds() {
    for (TeamState& team : teams)
        if (team.center) {
            const float x = team.center->Position().x;
            team.bounds = {x - killDistance, x + killDistance};
        }
}

Vector2 Level::GetOriginPosition(const Ref<CharacterBase>& character) const {
    const int number = TeamOf(character);
    return number ? GetOriginPosition(number == 1) : Vector2(0);
}
Vector2 Level::GetOriginPosition(bool isFirstTeam) const {
    Ref<CharacterPlacer> placer = GetCharacterPlacer(isFirstTeam);
    return placer ? Flat(placer->Position()) : Vector2(0);
}

Ref<Character> Level::ClosestToOrigin(const CharacterList& characters) const {
    return characters.empty() ? Ref<Character>()
                              : ClosestToCharacter(characters, GetOriginPosition(characters.front()));
}

// Of the winners, the one in the middle of the front.
Ref<Character> Level::CalculateFatalityExecutorCharacter(const CharacterList& winners) const {
    if (winners.empty()) return {};
    Rect box = BoxAround(winners);
    return ClosestToCharacter(winners, {box.Center().x, box.min.y});
}

void Level::UpdateLevelLocation(float deltaTime) {
    if (location) location->UpdateLocation(deltaTime);
}

void Level::GameManager_OnGamePause(bool) {
    if (!ArrowDragger || !ArrowDragger->IsPlayerDragging()) return;
    ArrowDragger->CancelTouch();
    CameraController->SetScaleWithDuration(CameraController->CurrentMinScale(),
                                           cameraScaleToCurrentMinDuration);
}

void Level::FatalityManager_OnFatalityStart() {
    CameraController->SetScaleWithDuration(CameraController->CurrentMinScale(),
                                           cameraScaleToFatalityMinDuration);
}
