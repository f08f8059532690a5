/*
 * Tracks each fighter and the camera from frame to frame and counts hits that look wrong. Watch is
 * the entry point: it passes the fighters of both teams to MeasureFall, then runs MeasureStillness
 * unless somebody is aiming. Both keep what they saw in the previous frame in `bodies`, so they
 * recognise the frame in which something begins or ends. That memory is cleared for a new match,
 * while the counters add up over all matches until Print lists them.
 */
#include "HitMeasurements.h"

#include <algorithm>
#include <cstdio>

#include "engine/render/Renderer.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterAnimationCache.h"
#include "game/characters/CharacterDamageHandler.h"
#include "game/weapons/EmittedObject.h"
#include "game/weapons/WeaponActivation.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/weapons/WeaponsInPlay.h"
#include "game/world/Location.h"

// Names the weapon active at the moment of the call, so callers ask when the event happens and
// store the answer.
static std::string WeaponOf(const Level& match) {
    Ref<WeaponGeneral> weapon = match.ActiveWeapon();
    return weapon ? ToText(weapon->WeaponType()) : "none";
}

void HitMeasurements::Watch(Level& match, bool isSomebodyAiming) {
    // The map is keyed by address, so entries of an earlier match could otherwise be taken for
    // those of a new fighter.
    if (last.Get() != &match) {
        last = &match;
        bodies.clear();
        stillSeconds = 0;
    }
    for (const auto* team : {&match.teams.ActiveCharacters(), &match.teams.InactiveCharacters()})
        for (const Ref<Character>& one : *team) MeasureFall(match, one);
    isSomebodyAiming ? void(stillSeconds = 0) : MeasureStillness(match);
}

// A fall is open while `struckBy` has a text. It closes in the first frame in which one of the
// conditions below no longer holds.
void HitMeasurements::MeasureFall(Level& match, const Ref<Character>& one) {
    constexpr float GROUND_TOLERANCE = 34;  // units; a limb may lie under the trunk
    constexpr float GET_UP_SECONDS = 1;     // if the get-up animation ends earlier, it was interrupted
    Body& body = bodies[one.Get()];
    if (one->IsInRagdoll() && !one->IsFinishHim && !match.IsMainBattleFinished()) {
        if (body.struckBy.empty()) {
            body.struckBy = WeaponOf(match);
            body.hasLanded = false;
        }
        // With the floor at 100, a trunk whose lowest edge is under 134 has landed. Colliders of
        // other bodies, such as limbs, are skipped, and one touch is enough for the whole fall.
        const float ground = match.Location()->GetPositionOnFloor(one->BoyPosition().x).y;
        for (const Ref<Collider>& part : one->RootRigidBody()->Object().GetAllBelow<Collider>())
            if (part->Body() == one->RootRigidBody())
                body.hasLanded |= part->Bounds().min.y < ground + GROUND_TOLERANCE;
    } else if (const std::string weapon = std::exchange(body.struckBy, "");
               !weapon.empty() && !one->IsDead()) {
        // The exchange has emptied `struckBy`, so each fall counts once; fighters who died of it
        // don't count.
        ++falls;
        if (!body.hasLanded) ++neverLanded, ++neverLandedBy[weapon];
    }

    Ref<TrackEntry> clip = one->SkeletonAnimation()->Playing(CharacterAnimationCache::BODY_TRACK);
    const bool isGettingUp = clip && clip->Animation() == "stand_up";
    // The exchange comes first so that the flag is updated whatever the other conditions say.
    if (std::exchange(body.isGettingUp, isGettingUp) && !isGettingUp && !one->IsInRagdoll() &&
        !match.IsMainBattleFinished()) {
        ++getUps;
        if (body.getUpSeconds < GET_UP_SECONDS)
            ++interruptedGetUps, ++interruptedGetUpsBy[one->IsAI() ? "the computer's" : "the player's"];
    }
    // Stored after the check above, which therefore sees the position from the last frame of the
    // animation: 0.6 means interrupted, 1.1 complete.
    if (isGettingUp) body.getUpSeconds = clip->time;
}

// Measures for how long nothing moves on screen: no weapon, no fighter (except for idling), no camera.
void HitMeasurements::MeasureStillness(Level& match) {
    constexpr float RESTING = 20;  // units per second
    const Ref<Camera> view = Camera::Main();
    // Changes if the camera moves or zooms.
    const double cameraState = view->Position().x + view->OrthographicSize();
    const bool isCameraMoving =
        std::abs(std::exchange(lastCameraState, cameraState) - cameraState) > RESTING * FRAME;
    // Half the visible width of a 16:9 picture: a size of 540 gives 960.
    const float half = view->OrthographicSize() * 16 / 9, middle = view->Position().x;
    auto isSeen = [=](Vector3 at) { return std::abs(at.x - middle) < half; };
    bool isMoving = isCameraMoving || match.IsMainBattleFinished();  // finishing scenes aren't measured
    auto isTicking = [](WeaponGeneral& weapon) {
        return std::ranges::any_of(weapon.Activations(), [](const auto& next) {
            return next && next->Type() == WeaponActivationType::Timer;
        });
    };
    for (const auto* weapons : {&match.inPlay.Weapons, &match.inPlay.EmittedWeapons})
        for (const Ref<WeaponGeneral>& weapon : *weapons)
            isMoving |= weapon && isSeen(weapon->Position()) &&
                        ((weapon->IsFlying() && Length(weapon->Velocity()) > RESTING) || isTicking(*weapon));
    for (const Ref<EmittedObject>& drop : Scene::FindAll<EmittedObject>())
        if (Ref<RigidBody> body = drop->Get<RigidBody>())
            isMoving |= isSeen(drop->Position()) && Length(body->Velocity()) > RESTING;
    for (const auto* team : {&match.teams.ActiveCharacters(), &match.teams.InactiveCharacters()})
        for (const Ref<Character>& one : *team) {
            if (!isSeen(one->BoyPosition())) continue;
            Body& body = bodies[one.Get()];
            const Vector3 at = one->BoyPosition();
            // `|=` evaluates its right side even if something already moves, so `place` stays
            // current. The limit is 20 / 60, a third of a unit per frame.
            isMoving |= Distance(std::exchange(body.place, at), at) > RESTING * FRAME;
            const std::string clip =
                one->SkeletonAnimation()->PlayingName(CharacterAnimationCache::BODY_TRACK);
            isMoving |= !one->IsInRagdoll() && !one->IsAnimationPaused && !clip.starts_with("idle");
            isMoving |= one->DamageHandler() && one->DamageHandler()->IsPeriodicalDamageActive();  // he burns
        }
    constexpr double LONG_STILL_SECONDS = 0.7;
    stillSeconds = isMoving ? 0 : stillSeconds + FRAME;
    // True just in the frame that crosses the limit, so a pause of 2 s counts once.
    if (stillSeconds > LONG_STILL_SECONDS && stillSeconds - FRAME <= LONG_STILL_SECONDS)
        ++longStillsBy[WeaponOf(match)];
    longestStill = std::max(longestStill, stillSeconds);
}

void HitMeasurements::Print() const {
    auto print = [](const char* what, const std::map<std::string, int>& by) {
        for (const auto& [name, count] : by) std::printf("  %s: %d %s\n", name.c_str(), count, what);
    };
    print("falls that never landed", neverLandedBy);
    print("interrupted get-ups", interruptedGetUpsBy);
    print("long pauses in which nothing moved", longStillsBy);
}
