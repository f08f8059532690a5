// Where the camera looks in a match.

#include "game/characters/Character.h"
#include "game/match/CharacterPlacer.h"
#include "game/match/Level.h"
#include "game/weapons/ArrowDragger.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/CameraController.h"
#include "game/world/Location.h"

namespace {

constexpr float FOLLOW_LOST_BLEND = 1.5f, TO_PLACE_SECONDS = 1, LEAN_SECONDS = 0.5f;
constexpr float WHOLE_VIEW = 0.45f;  // of the pull
constexpr float SIDE_MARGIN = 135;   // units beside the outermost
// Half the height of the picture in which a weapon strikes, and of the one that shows how it flies at most.
constexpr float CLOSEST = 310, FARTHEST = 1000;

// The range of x between the outermost bodies. It starts inverted, so that the first fighter sets
// both ends. An empty list leaves it inverted and of no use to Middle or SizeFor, so somebody must
// be in it, and no entry may be null.
DimensionBounds Span(const Level::CharacterList& characters) {
    DimensionBounds span{INFINITE, -INFINITE};
    for (const Ref<Character>& one : characters) {
        const float x = one->BodyTransform()->Position().x;
        span = {std::min(span.min, x), std::max(span.max, x)};
    }
    return span;
}
float Middle(DimensionBounds span) {
    return (span.min + span.max) / 2;
}

}  // namespace

// Whoever has fallen, else the weapon that the camera follows.
Ref<SceneObject> Level::Sight() const {
    // A fighter counts only while he is in ragdoll; once he isn't, an active weapon takes over,
    // and without one the result is an empty Ref.
    if (CameraTargetCharacter && CameraTargetCharacter->IsInRagdoll())
        return CameraTargetCharacter->BodyTransform();
    const bool isFlying = CameraTargetWeapon && CameraTargetWeapon->IsActive();
    return isFlying ? Ref<SceneObject>(&CameraTargetWeapon->Object()) : Ref<SceneObject>();
}

void Level::UpdateCameraFollow() {
    if (!IsNeedFollowArcherOrWeapon || !cameraSettings.isMoving) return;
    if (cameraFollowMode == CameraFollowMode::Weapon) FollowThrow();
    // The followed fighter may die or leave the bounds. Then another one is looked for, and if
    // there is none, the camera glides to the waiting team's place.
    if (cameraFollowMode == CameraFollowMode::Character && !CanFollowCharacter(CameraTargetCharacter))
        SetCameraFollowToCharacter(Vector3(0), FOLLOW_LOST_BLEND);
}

// The throw is seen whole at first. The picture closes in on those it comes down to, and is there when it
// strikes. From then on, who was struck matters more than the weapon.
void Level::FollowThrow() {
    constexpr float AHEAD_SECONDS = 0.3f, FLIGHT_LEAN_SECONDS = 0.4f;
    // Entries may have become empty since the throw, and the code below dereferences them.
    std::erase_if(thrownAt, [](const auto& one) { return !one; });
    CharacterList struck;
    for (const Ref<Character>& one : thrownAt)
        if (one->IsInRagdoll() && CameraCharacterFollowBounds().Contains(one->BodyTransform()->Position().x))
            struck.push_back(one);
    if (!struck.empty()) {
        // Without a weapon, later updates can't go back to following the throw, even when the
        // struck fighter gets up.
        CameraTargetWeapon = nullptr;
        CameraTargetCharacter = struck.front();
        float height = 0;
        for (const Ref<Character>& one : struck)
            height = std::max(height, one->BodyTransform()->Position().y);
        // The picture is wide enough for all who were struck and high enough for the highest of
        // them.
        return CameraController->LeanTo(
            Middle(Span(struck)),
            std::max(SizeFor(Span(struck), CLOSEST), CameraController->SizeUpTo(height)), LEAN_SECONDS);
    }
    // This also holds the picture still when he has left the bounds. Without the return, the
    // missing weapon would send the camera off to the team's place.
    if (CameraTargetCharacter) return;  // he is up again
    // Ends the following, since SetCameraFollowToPlace also resets the mode.
    if (!CanFollowWeapon(CameraTargetWeapon) || thrownAt.empty()) return SetCameraFollowToPlace();

    const DimensionBounds both = BothSides(), aims = Span(thrownAt);
    const Vector3 at = CameraTargetWeapon->Position(),
                  soon = at + CameraTargetWeapon->Velocity() * AHEAD_SECONDS;
    // The share of the way to the nearest target that the weapon will have covered in
    // AHEAD_SECONDS. Numerator and denominator change sign together, so it works for throws in
    // both directions. Squaring delays the closing in: from 0 towards a target at 2000, a weapon
    // soon at 1000 gives 0.5, squared 0.25, so the picture is only a quarter closed in.
    const float from = teams.GetOriginPosition(teams.IsActiveFirstTeam()).x,
                nearest = teams.IsActiveFirstTeam() ? aims.min : aims.max,
                way = std::clamp((soon.x - from) / (nearest - from), 0.f, 1.f), closeness = way * way,
                size = Lerp(SizeFor(both, CLOSEST), SizeFor(aims, CLOSEST), closeness);
    // The picture grows with the weapon's height up to FARTHEST. If both sides need more than
    // that, size is the upper bound too, as std::clamp needs bounds in order.
    CameraController->LeanTo(
        Lerp(Middle(both), Middle(aims), closeness),
        std::clamp(CameraController->SizeUpTo(std::max(at.y, soon.y)), size, std::max(size, FARTHEST)),
        FLIGHT_LEAN_SECONDS);
}

void Level::SetCameraFollowToWeapon() {
    Ref<WeaponGeneral> weapon = ActiveWeapon();
    // Must be cleared, or FollowThrow would take the fighter of an earlier throw for one just
    // struck and return early.
    CameraTargetCharacter = nullptr;
    cameraFollowMode = CameraFollowMode::None;
    if (!weapon || !cameraSettings.isMoving) return;
    CameraTargetWeapon = weapon;
    // Kept from the moment of the throw, because a later query for the living would leave out
    // those whom it kills.
    thrownAt = teams.AliveInactiveCharacters();
    cameraFollowMode = CameraFollowMode::Weapon;
}

void Level::SetCameraFollowToCharacter(Vector3 startVelocity, float duration) {
    CameraTargetWeapon = nullptr;
    CharacterList waiting = teams.AliveInactiveCharacters();
    // The first in team order who can be followed, not the nearest.
    auto followed =
        std::find_if(waiting.begin(), waiting.end(), [&](const auto& c) { return CanFollowCharacter(c); });
    if (followed == waiting.end() || !cameraSettings.isMoving) return SetCameraFollowToPlace();

    Ref<Character> character = *followed;
    Ref<SceneObject> target = character->BodyTransform();
    Vector2 offset = cameraSettings.characterOffset;
    if (!character->RootRigidBody()) {  // it stands: follow its feet, at the height of its body
        // If the body is 90 units above the feet, the offset grows by 90. The view keeps its
        // height but doesn't sway with the body.
        offset.y += target->Position().y - character->Position().y;
        target = &character->Object();
    }
    // A target that is already followed is left alone, so repeated calls don't start the blend
    // again.
    if (CameraController->Target() != target) {
        CameraController->SetTarget(target, Flat(startVelocity), offset, duration, true);
        if (startVelocity != Vector3(0)) CameraController->SetScaleWithDuration(1, 1);
    }
    cameraFollowMode = CameraFollowMode::Character;
    CameraTargetCharacter = character;
}

// To those who wait, where they stand.
void Level::SetCameraFollowToPlace() {
    // With no mode set, UpdateCameraFollow leaves the glide alone.
    cameraFollowMode = CameraFollowMode::None;
    CameraController->GlideTo(
        teams.GetOriginPosition(!teams.IsActiveFirstTeam()) + cameraSettings.characterOffset,
        TO_PLACE_SECONDS);
}

void Level::NavigateToCharacter(const Ref<CharacterBase>& character, float duration, const Curve* curve,
                                float horizontalOffset) {
    if (!character || !CameraController) return;
    Vector2 place = DefaultCameraPositionForCharacter(character);
    if (teams.IsFatalityTarget(character))
        CameraController->SetMinOrthographicSize(cameraSettings.minOrthoGraphicSizeFatality);
    if (horizontalOffset > 0)
        CameraController->SetOrthographicSize(cameraSettings.minOrthoGraphicSizeResults, 1);
    place.x += horizontalOffset;
    // Moves this short are made as a jump, without a tween.
    if (duration < 0.05f) return CameraController->SetPosition(place);
    CameraController->TweenMoveToPosition(place, duration, {}, curve);
}

Vector2 Level::DefaultCameraPositionForCharacter(const Ref<CharacterBase>& character) const {
    Vector2 origin = teams.GetOriginPosition(character);
    Vector2 place = origin;
    // Under water, or without a camera bone, the fighter's origin is used.
    if (!character->IsUnderWater() && character->CameraBoneTransform()) {
        place = Flat(character->CameraBoneTransform()->Position());
        // Only the sideways place of the fatality target comes from his bone; the height stays
        // that of his origin.
        if (teams.IsFatalityTarget(character)) place.y = origin.y;
    }
    place += cameraSettings.characterOffset;
    // The cap comes after the offset, so the offset can't lift the view above maxInitialY.
    return {place.x, std::min(place.y, cameraSettings.maxInitialY)};
}

bool Level::CanFollowCharacter(const Ref<CharacterBase>& character) const {
    if (!character) return false;
    // Asked first, so the fatality target is followed even if he is out of bounds or already
    // counts as dead.
    if (teams.IsFatalityTarget(character)) return true;
    return !teams.IsDeadBody(character) &&
           CameraCharacterFollowBounds().Contains(character->BodyTransform()->Position().x);
}

bool Level::CanFollowWeapon(const Ref<WeaponGeneral>& weapon) const {
    return weapon && weapon->IsActive() &&
           location->WeaponCameraFollowLimits().Contains(weapon->Position().x);
}

bool Level::IsKillDistance(const Ref<CharacterBase>& character) const {
    const float x = character->BodyTransform()->Position().x;
    const int number = teams.TeamOf(character);
    // Each fighter is measured against his own team's bounds from CalculateTeamBounds, which must
    // have run before. A fighter without a team, number 0, is measured against the location's
    // limits.
    if (killDistanceRelative && number) return !teams.Team(number).bounds.Contains(x);
    return !CameraCharacterFollowBounds().Contains(x);
}

DimensionBounds Level::CameraCharacterFollowBounds() const {
    return location->CameraFollowCharacterLimits();
}

void Level::CalculateTeamBounds() {
    for (Teams::TeamState& team : teams.sides)
        if (team.center) {
            const float x = team.center->Position().x;
            // With the centre at 500 and a killDistance of 300, the bounds are 200 to 800. They
            // don't follow the centre, so they need computing again when it changes.
            team.bounds = {x - killDistance, x + killDistance};
        }
}

void Level::UpdateLevelLocation(float deltaTime) {
    if (location) location->UpdateLocation(deltaTime);
}

DimensionBounds Level::BothSides() const {
    // A copy, to which the waiting side is added. Living fighters of the acting side who don't
    // shoot are left out.
    CharacterList all = teams.ShootingActiveCharacters();
    const CharacterList others = teams.AliveInactiveCharacters();
    all.insert(all.end(), others.begin(), others.end());
    return Span(all);
}

// Half the height of a picture that holds all between two places.
float Level::SizeFor(DimensionBounds seen, float least) const {
    const Vector2 screen = CameraController->NativeResolution();
    // Half the width plus the margin, turned into a height by the screen's shape. A span of 1730
    // units on a 1920 by 1080 screen gives 865 + 135 = 1000, times 1080 / 1920, or 562.5.
    return std::max(((seen.max - seen.min) / 2 + SIDE_MARGIN) * screen.y / screen.x, least);
}

// As the pull grows, the picture moves towards the others, and grows until both sides are in it.
void Level::Aimed(float pull) {
    Ref<Character> acting = teams.ActiveCharacter();
    if (!cameraSettings.isMoving || !acting) return;
    if (teams.IsFatalityExecutingReady()) return FrameLastBlow();
    // The whole view is reached at 0.45 of the pull and stays from there on; a pull of 0.225 gives
    // 0.5.
    pull = std::min(pull / WHOLE_VIEW, 1.f);
    const float usual = CameraController->MinOrthographicSize();
    // With no pull, this is the usual view of the acting fighter. The usual size is also the least
    // one, so pulling never makes the picture smaller.
    CameraController->LeanTo(Lerp(DefaultCameraPositionForCharacter(acting).x, Middle(BothSides()), pull),
                             Lerp(usual, SizeFor(BothSides(), usual), pull), LEAN_SECONDS);
}

// He is seen lying, and then both, while the threads carry him to his place.
Routine Level::FollowHeld() {
    constexpr float LYING = 0.2f;
    co_await Seconds(LYING);
    // The comparison is exact, so whatever moves him has to end precisely on NextPlace. The target
    // is tested again in each frame because he may be gone by then.
    while (teams.fatalityTarget && teams.fatalityTarget->Position().x != teams.fatalityTarget->NextPlace()) {
        FrameLastBlow();
        co_await NextFrame();
    }
    // Once more after the loop, which ends without framing his final place.
    FrameLastBlow();
}

// For the last blow the picture holds both.
void Level::FrameLastBlow() {
    if (!cameraSettings.isMoving || !teams.fatalityExecutor || !teams.fatalityTarget) return;
    // The executor counts where he is going to stand, the target where he is now, so the picture
    // doesn't wait for the executor to arrive.
    const float from = teams.fatalityExecutor->NextPlace(), to = teams.fatalityTarget->Position().x;
    CameraController->LeanTo(
        (from + to) / 2,
        SizeFor({std::min(from, to), std::max(from, to)}, CameraController->MinOrthographicSize()),
        LEAN_SECONDS);
}

// The argument is ignored: any call cancels an aim in progress, and the zoom then returns to its
// minimum.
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
    // The zero velocity matters: with any other, SetCameraFollowToCharacter may set the scale to 1
    // and override the one just started.
    SetCameraFollowToCharacter(Vector3(0), 3);
}
