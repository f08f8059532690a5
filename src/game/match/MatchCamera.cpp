#include "game/match/MatchCamera.h"

#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/weapons/WeaponsInPlay.h"
#include "game/world/CameraController.h"
#include "game/world/Location.h"

namespace {

constexpr float RETARGET_SECONDS = 1.5f, TO_PLACE_SECONDS = 1, MOVE_SECONDS = 0.5f;
constexpr float SLOW_MOVE_SECONDS = 0.8f;  // for moves that needn't be fast
constexpr float WHOLE_VIEW = 0.45f;        // fraction of the pull from which on both teams are in view
constexpr float SIDE_MARGIN = 125;         // world units beyond the outermost fighters
constexpr float SWINGING_ROOM = 90;        // more units behind the thrower, for his backswing
// Half the height of the view, in world units: the least when a weapon hits, the most while it flies.
constexpr float MIN_VIEW_SIZE = 310, MAX_VIEW_SIZE = 1000;

DimensionBounds Span(const Teams::CharacterList& characters) {
    DimensionBounds span{INFINITE, -INFINITE};
    for (const Ref<Character>& one : characters) {
        const float x = one->BodyTransform()->Position().x;
        span = {std::min(span.min, x), std::max(span.max, x)};
    }
    return span;
}
// The weapon in flight that is furthest ahead.
Ref<WeaponGeneral> Foremost(const Match& match) {
    const float way = match.teams.IsActiveFirstTeam() ? 1.f : -1.f;
    Ref<WeaponGeneral> first;
    for (const Ref<WeaponGeneral>& weapon : match.inPlay.Weapons)
        if (weapon && weapon->IsActive() && weapon->IsFlying() &&
            (!first || (weapon->Position().x - first->Position().x) * way > 0))
            first = weapon;
    return first;
}
// True if a weapon is still flying towards the fighter.
bool IsWeaponApproaching(const Match& match, const Ref<Character>& one) {
    constexpr float ROLLING = 100;  // units per second; a slower weapon has landed
    const float way = match.teams.IsActiveFirstTeam() ? 1.f : -1.f, x = one->BodyTransform()->Position().x;
    return std::any_of(match.inPlay.Weapons.begin(), match.inPlay.Weapons.end(), [&](const auto& weapon) {
        return weapon && weapon->IsActive() && weapon->IsFlying() && weapon->Velocity().x * way > ROLLING &&
               (x - weapon->Position().x) * way > 0;
    });
}
float Middle(DimensionBounds span) {
    return (span.min + span.max) / 2;
}

}  // namespace

// The followed fighter if he has fallen, else the followed weapon.
Ref<SceneObject> MatchCamera::GazeTarget() const {
    if (CameraTargetCharacter && CameraTargetCharacter->IsInRagdoll())
        return CameraTargetCharacter->BodyTransform();
    const bool isFlying = CameraTargetWeapon && CameraTargetWeapon->IsActive();
    return isFlying ? Ref<SceneObject>(&CameraTargetWeapon->Object()) : Ref<SceneObject>();
}

void MatchCamera::UpdateCameraFollow() {
    if (!match.IsNeedFollowArcherOrWeapon || !settings.isMoving) return;
    if (cameraFollowMode == CameraFollowMode::Weapon) FollowThrow();
    if (cameraFollowMode == CameraFollowMode::Character && !CanFollowCharacter(CameraTargetCharacter))
        SetCameraFollowToCharacter(Vector3(0), RETARGET_SECONDS);
}

// Shows the whole throw at first, then closes in on the targets until the weapon hits. From then on the
// victims matter more than the weapon.
void MatchCamera::FollowThrow() {
    constexpr float AHEAD_SECONDS = 0.3f, FLIGHT_MOVE_SECONDS = 0.4f;
    std::erase_if(throwTargets, [](const auto& one) { return !one; });
    if (const Ref<WeaponGeneral> first = Foremost(match)) CameraTargetWeapon = first;
    const bool isFlying = CanFollowWeapon(Foremost(match));
    Teams::CharacterList struck = Fallen(throwTargets);
    // If no opponent was hit and nothing is in flight any more, look for victims in the thrower's own team.
    const bool isMoreOut = std::ranges::any_of(match.inPlay.EmittedWeapons,
                                               [](const auto& one) { return one && one->IsActive(); });
    if (struck.empty() && !isFlying && !isMoreOut) struck = Fallen(match.teams.AliveActiveCharacters());
    if (!struck.empty()) {
        CameraTargetWeapon = nullptr;
        CameraTargetCharacter = struck.front();
        for (const Ref<Character>& one : throwTargets)  // also those about to be hit
            if (!one->IsInRagdoll() && IsWeaponApproaching(match, one)) struck.push_back(one);
        float height = 0;
        for (const Ref<Character>& one : struck)
            height = std::max(height, one->BodyTransform()->Position().y);
        return match.CameraController->MoveAndZoomTo(
            Middle(Span(struck)),
            std::max(SizeFor(Span(struck), MIN_VIEW_SIZE), match.CameraController->SizeToShow(height)),
            SLOW_MOVE_SECONDS);
    }
    const bool isMoreToCome = std::any_of(throwTargets.begin(), throwTargets.end(), [this](const auto& one) {
        return one->Health() > 0 && IsWeaponApproaching(match, one);
    });
    // The victim is up again, or dead. Don't follow a weapon that bounces off or rolls away.
    if (CameraTargetCharacter && !isMoreToCome) return;
    if (!CanFollowWeapon(CameraTargetWeapon) || throwTargets.empty()) return GlideToWaitingTeam();

    const DimensionBounds both = BothSides(), aims = Span(throwTargets);
    const Vector3 at = CameraTargetWeapon->Position(),
                  soon = at + CameraTargetWeapon->Velocity() * AHEAD_SECONDS;
    const float from = match.teams.GetOriginPosition(match.teams.IsActiveFirstTeam()).x,
                nearest = match.teams.IsActiveFirstTeam() ? aims.min : aims.max,
                way = std::clamp((soon.x - from) / (nearest - from), 0.f, 1.f), closeness = way * way,
                size = Lerp(SizeFor(both, MIN_VIEW_SIZE), SizeFor(aims, MIN_VIEW_SIZE), closeness);
    match.CameraController->MoveAndZoomTo(
        Lerp(Middle(both), Middle(aims), closeness),
        std::clamp(match.CameraController->SizeToShow(std::max(at.y, soon.y)), size,
                   std::max(size, MAX_VIEW_SIZE)),
        FLIGHT_MOVE_SECONDS);
}

// Returns the fighters who have been knocked over and are within the camera's limits.
Teams::CharacterList MatchCamera::Fallen(Teams::CharacterList characters) const {
    std::erase_if(characters, [this](const Ref<Character>& one) {
        const DimensionBounds seen = match.Location()->CameraFollowCharacterLimits();
        return !one->IsInRagdoll() || !seen.Contains(one->BodyTransform()->Position().x);
    });
    return characters;
}

void MatchCamera::SetCameraFollowToNothing() {
    cameraFollowMode = CameraFollowMode::None;
    CameraTargetWeapon = nullptr;
    CameraTargetCharacter = nullptr;
}

void MatchCamera::SetCameraFollowToWeapon() {
    Ref<WeaponGeneral> weapon = match.ActiveWeapon();
    CameraTargetCharacter = nullptr;
    cameraFollowMode = CameraFollowMode::None;
    if (!weapon || !settings.isMoving) return;
    CameraTargetWeapon = weapon;
    throwTargets = match.teams.AliveInactiveCharacters();
    cameraFollowMode = CameraFollowMode::Weapon;
}

void MatchCamera::SetCameraFollowToCharacter(Vector3 startVelocity, float duration) {
    CameraTargetWeapon = nullptr;
    Teams::CharacterList waiting = match.teams.AliveInactiveCharacters();
    auto followed =
        std::find_if(waiting.begin(), waiting.end(), [&](const auto& c) { return CanFollowCharacter(c); });
    if (followed == waiting.end() || !settings.isMoving) return SetCameraFollowToPlace();

    Ref<Character> character = *followed;
    Ref<SceneObject> target = character->BodyTransform();
    Vector2 offset = settings.characterOffset;
    if (!character->RootRigidBody()) {  // standing: follow his feet, at the height of his body
        offset.y += target->Position().y - character->Position().y;
        target = &character->Object();
    }
    if (match.CameraController->Target() != target) {
        match.CameraController->SetTarget(target, Flat(startVelocity), offset, duration, true);
        if (startVelocity != Vector3(0)) match.CameraController->SetScaleWithDuration(1, 1);
    }
    cameraFollowMode = CameraFollowMode::Character;
    CameraTargetCharacter = character;
}

// Stops following, and moves to where the waiting team stands.
void MatchCamera::SetCameraFollowToPlace() {
    cameraFollowMode = CameraFollowMode::None;
    GlideToWaitingTeam();
}
void MatchCamera::GlideToWaitingTeam() {
    match.CameraController->GlideTo(
        match.teams.GetOriginPosition(!match.teams.IsActiveFirstTeam()) + settings.characterOffset,
        TO_PLACE_SECONDS);
}

void MatchCamera::NavigateToCharacter(const Ref<CharacterBase>& character, float duration, const Curve* curve,
                                      float horizontalOffset) {
    if (!character || !match.CameraController) return;
    Vector2 place = DefaultCameraPositionForCharacter(character);
    if (match.teams.IsFatalityTarget(character))
        match.CameraController->SetMinOrthographicSize(settings.minOrthoGraphicSizeFatality);
    if (horizontalOffset > 0)
        match.CameraController->SetOrthographicSize(settings.minOrthoGraphicSizeResults, 1);
    place.x += horizontalOffset;
    if (duration < 0.05f) return match.CameraController->SetPosition(place);
    match.CameraController->TweenMoveToPosition(place, duration, {}, curve);
}

Vector2 MatchCamera::DefaultCameraPositionForCharacter(const Ref<CharacterBase>& character) const {
    Vector2 origin = match.teams.GetOriginPosition(character);
    Vector2 place = origin;
    if (!character->IsUnderWater() && character->CameraBoneTransform()) {
        place = Flat(character->CameraBoneTransform()->Position());
        if (match.teams.IsFatalityTarget(character)) place.y = origin.y;
    }
    place += settings.characterOffset;
    return {place.x, std::min(place.y, settings.maxInitialY)};
}

bool MatchCamera::CanFollowCharacter(const Ref<CharacterBase>& character) const {
    if (!character) return false;
    if (match.teams.IsFatalityTarget(character)) return true;
    return !match.teams.IsDeadBody(character) &&
           match.Location()->CameraFollowCharacterLimits().Contains(character->BodyTransform()->Position().x);
}

bool MatchCamera::CanFollowWeapon(const Ref<WeaponGeneral>& weapon) const {
    return weapon && weapon->IsActive() &&
           match.Location()->WeaponCameraFollowLimits().Contains(weapon->Position().x);
}

DimensionBounds MatchCamera::BothSides() const {
    Teams::CharacterList all = match.teams.ShootingActiveCharacters();
    const Teams::CharacterList others = match.teams.AliveInactiveCharacters();
    all.insert(all.end(), others.begin(), others.end());
    if (all.empty())  // both teams have fallen
        return {match.teams.GetOriginPosition(true).x, match.teams.GetOriginPosition(false).x};
    return Span(all);
}

// Returns half the height of a view that is wide enough for the span, but at least `least`.
float MatchCamera::SizeFor(DimensionBounds seen, float least) const {
    const Vector2 screen = match.CameraController->NativeResolution();
    return std::max(((seen.max - seen.min) / 2 + SIDE_MARGIN) * screen.y / screen.x, least);
}

// Returns half the height of a view that is centred on `place`, with room for the whole active team and the
// distance mark.
float MatchCamera::SizeAround(float place) const {
    constexpr float MARK = 125;
    const DimensionBounds team = Span(match.teams.AliveActiveCharacters());
    const float reach = std::max(place - team.min, team.max - place) + MARK;
    return SizeFor({place - reach, place + reach}, match.CameraController->MinOrthographicSize());
}

// Centres on the active fighter. If the computer plays the team, shows all of it, as some fighters may be
// getting up.
void MatchCamera::ShowActiveTeam(const Ref<Character>& acting) {
    // The active fighter may still lie where he was thrown, or be on his way to a new place.
    const float there =
        acting->IsInRagdoll() ? acting->BodyTransform()->Position().x : acting->DestinationX();
    Vector2 place(there + settings.characterOffset.x, DefaultCameraPositionForCharacter(acting).y);
    float size = SizeAround(place.x);
    if (acting->IsAI()) {
        Teams::CharacterList team = match.teams.AliveActiveCharacters();
        team.push_back(acting);  // the list lacks him if he is frozen
        place.x = Middle(Span(team));
        size = SizeFor(Span(team), match.CameraController->MinOrthographicSize());
    }
    match.CameraController->MoveAndZoomTo(place, size, SLOW_MOVE_SECONDS);
}

// The longer the pull, the more the camera moves towards the opponents and zooms out, until both teams are in
// view.
void MatchCamera::MoveCameraForAim(float pull) {
    Ref<Character> acting = match.teams.ActiveCharacter();
    if (!settings.isMoving || !acting) return;
    if (match.teams.IsFatalityExecutingReady()) return FrameFinishingThrow();
    pull = std::min(pull / WHOLE_VIEW, 1.f);
    const float place = DefaultCameraPositionForCharacter(acting).x, usual = SizeAround(place);
    DimensionBounds seen = BothSides();  // plus room for the thrower's backswing
    (match.teams.IsActiveFirstTeam() ? seen.min -= SWINGING_ROOM : seen.max += SWINGING_ROOM);
    match.CameraController->MoveAndZoomTo(Lerp(place, Middle(seen), pull),
                                          Lerp(usual, SizeFor(seen, usual), pull),
                                          acting->IsAI() ? SLOW_MOVE_SECONDS : MOVE_SECONDS);
}

// Lets the fatality target be seen lying for a moment, then shows him and the winner while he is carried to
// his place.
Routine MatchCamera::FollowFatalityTarget() {
    constexpr float LYING = 0.2f;
    co_await Seconds(LYING);
    while (match.teams.fatalityTarget &&
           match.teams.fatalityTarget->Position().x != match.teams.fatalityTarget->DestinationX()) {
        FrameFinishingThrow();
        co_await NextFrame();
    }
    FrameFinishingThrow();
}

void MatchCamera::FrameFinishingThrow() {
    if (!settings.isMoving || !match.teams.fatalityExecutor || !match.teams.fatalityTarget) return;
    const float from = match.teams.fatalityExecutor->DestinationX(),
                to = match.teams.fatalityTarget->Position().x;
    match.CameraController->MoveAndZoomTo(
        (from + to) / 2,
        SizeFor({std::min(from, to), std::max(from, to)}, match.CameraController->MinOrthographicSize()),
        MOVE_SECONDS);
}
