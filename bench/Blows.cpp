/*
 * Follows a match from frame to frame and counts what looks wrong after a blow, grouped by weapon
 * or by side. Watch keeps a record per fighter and compares it with the fighter's present state,
 * and so notices when a fall or the getting up ends. While nobody aims, it also measures how long
 * the picture stays still. It has to run once per frame, since pauses are added up in steps of
 * FRAME. The counters go on across matches, while the records start anew with each.
 */
#include "Blows.h"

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

static std::string WeaponOf(const Level& match) {
    Ref<WeaponGeneral> weapon = match.ActiveWeapon();
    return weapon ? ToText(weapon->WeaponType()) : "none";
}

void Blows::Watch(Level& match, bool isSomebodyAiming) {
    // The records are keyed by the fighters' addresses, which mean nothing in another match.
    if (last.Get() != &match) {
        last = &match;
        bodies.clear();
        still = 0;
    }
    for (const auto* team : {&match.teams.ActiveCharacters(), &match.teams.InactiveCharacters()})
        for (const Ref<Character>& one : *team) WatchBody(match, one);
    // A player may aim for as long as he likes, so aiming ends a pause instead of lengthening it.
    isSomebodyAiming ? void(still = 0) : WatchPicture(match);
}

void Blows::WatchBody(Level& match, const Ref<Character>& one) {
    constexpr float UNDER_HIM = 34;   // units; a limb may lie under the trunk
    constexpr float ON_HIS_FEET = 1;  // seconds of getting up until the fighter stands
    Body& body = bodies[one.Get()];
    if (one->IsInRagdoll() && !one->IsFinishHim && !match.IsMainBattleFinished()) {
        // An empty struckBy marks the first frame of a fall. The weapon is noted now, as another
        // one may be active when the fall ends.
        if (body.struckBy.empty()) {
            body.struckBy = WeaponOf(match);
            body.isDown = false;
        }
        // One touch during the fall is enough. With the floor at -100, a trunk whose lowest edge
        // is at -70 is down, as that is below -66; at -60 it isn't.
        const float ground = match.Location()->GetPositionOnFloor(one->BoyPosition().x).y;
        for (const Ref<Collider>& part : one->RootRigidBody()->Object().GetAllBelow<Collider>())
            if (part->Body() == one->RootRigidBody())
                body.isDown |= part->Bounds().min.y < ground + UNDER_HIM;
    } else if (const std::string weapon = std::exchange(body.struckBy, "");
               !weapon.empty() && !one->IsDead()) {
        // The exchange has emptied struckBy, so each fall counts once. Whoever died in it isn't
        // counted.
        ++falls;
        if (!body.isDown) ++neverLanded, ++hoveringBy[weapon];
    }

    Ref<TrackEntry> clip = one->SkeletonAnimation()->Playing(CharacterAnimationCache::BODY_TRACK);
    const bool isRising = clip && clip->Animation() == "stand_up";
    // The clip played in the last frame and doesn't any more. body.risen still holds its time from
    // then: 0.6 counts as cut off, 1.2 doesn't.
    if (std::exchange(body.isRising, isRising) && !isRising && !one->IsInRagdoll() &&
        !match.IsMainBattleFinished()) {
        ++rises;
        if (body.risen < ON_HIS_FEET) ++cutOff, ++cutOffBy[one->IsAI() ? "the computer's" : "the player's"];
    }
    if (isRising) body.risen = clip->time;
}

// Measures for how long nothing moves on screen: no weapon, no fighter (except for idling), no camera.
void Blows::WatchPicture(Level& match) {
    constexpr float RESTING = 20;  // units per second
    const Ref<Camera> view = Camera::Main();
    const double place = view->Position().x + view->OrthographicSize();
    const bool isCameraMoving = std::abs(std::exchange(camera, place) - place) > RESTING * FRAME;
    // The orthographic size is half the picture's height: 540 gives 960 to each side.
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
            isMoving |= Distance(std::exchange(body.place, at), at) > RESTING * FRAME;
            const std::string clip =
                one->SkeletonAnimation()->PlayingName(CharacterAnimationCache::BODY_TRACK);
            isMoving |= !one->IsInRagdoll() && !one->IsAnimationPaused && !clip.starts_with("idle");
            isMoving |= one->DamageHandler() && one->DamageHandler()->IsPeriodicalDamageActive();  // he burns
        }
    constexpr double LONG = 0.7;
    still = isMoving ? 0 : still + FRAME;
    // Holds just in the frame in which the pause passes 0.7 s, so a pause of 3 s counts once.
    if (still > LONG && still - FRAME <= LONG) ++stillBy[WeaponOf(match)];
    longestStill = std::max(longestStill, still);
}

void Blows::Print() const {
    auto print = [](const char* what, const std::map<std::string, int>& by) {
        for (const auto& [name, count] : by) std::printf("  %s: %d %s\n", name.c_str(), count, what);
    };
    print("never came down", hoveringBy);
    print("cut off while getting up", cutOffBy);
    print("left the picture still", stillBy);
}
