#include "game/characters/Footwork.h"

#include "engine/core/Clock.h"
#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterAnimationCache.h"
#include "game/characters/Teams.h"
#include "game/world/Location.h"

REGISTER(Footwork)

namespace {
constexpr float NEAR_ENOUGH = 40, LONGEST_HOP = 300, ROW_DEPTH = 20;  // units
// Seconds of one hop, as in its animation; LONGEST_WAY_SECONDS limits all hops together.
constexpr float CROUCH_SECONDS = 0.1f, FLIGHT_SECONDS = 0.26f, LANDING_SECONDS = 0.14f,
                LONGEST_WAY_SECONDS = 0.9f;
constexpr float LITTLE_DUST = 0.6f;

// Height of a hop in units: the heavier the fighter, the lower.
float HopHeight(const Character& fighter) {
    if (fighter.CharacterType() == CharacterType::Normal) return 85;
    return fighter.CharacterType() == CharacterType::BigPlumpy ? 40 : 60;
}
}  // namespace

void Footwork::OnStart() {
    if (!home) home = Position();
}
void Footwork::OnEnable() {
    Subscribe(Match::OnPlayerChanged, &Footwork::TurnChanged);
}

void Footwork::MoveTo(float x) {
    home = Get<Character>()->GetLevel()->Location()->GetPositionOnFloor(x);
    hopping = StartRoutine(HopTo(x));
}

void Footwork::TurnChanged(int actingTeam) {
    Ref<Character> fighter = Get<Character>();
    // Nobody hops when a fighter waits to be finished off: he is carried to the winner, who stays in place.
    if (!fighter->GetLevel() || fighter->GetLevel()->teams.fatalityTarget) return;
    if (fighter->IsFirstTeam() != (actingTeam == 1)) hopping = StartRoutine(HopTo(Home() + OffsetFromHome()));
}

// Returns the offset at which the team should stand from its home places. The team stays together, so this is
// the average distance by which hits have pushed its fighters back; 0 if that is too far, or if there is
// cover to return to. If even the foremost home place is out of the opponents' reach, the team comes forward
// instead, and doesn't stop at its own cover.
float Footwork::OffsetFromHome() const {
    constexpr float MOST = 280, FAR = 1400;  // maximum distance from home, and from the opponents
    constexpr float ROOM = 150;              // on both sides of a cover's middle
    const Character& fighter = *Get<Character>();
    const Match& level = *fighter.GetLevel();
    const bool isFirst = fighter.IsFirstTeam();
    const float back = isFirst ? -1 : 1, opponentX = level.teams.NearestOpponentX(fighter);
    float lost = 0, count = 0, front = INFINITE;
    for (const Ref<Character>& one : level.teams.TeamMembersOf(&fighter)) {
        const Ref<Footwork> feet = one->Get<Footwork>();
        if (one->IsDead() || !feet) continue;
        lost += (one->DestinationX() - feet->Home()) * back;
        front = std::min(front, std::abs(feet->Home() - opponentX));
        ++count;
    }
    if (front > Teams::REACH && front < INFINITE) {
        float way = front - Teams::REACH;
        for (const Rect& cover : level.Cover(isFirst)) {
            const float left = (Home() - cover.Center().x) * back;  // distance to the cover
            if (left > 0 && left - way < ROOM) way += 2 * ROOM;
        }
        return -way * back;
    }
    lost /= std::max(count, 1.f);
    const bool canStay = lost > 0 && lost < MOST && front + lost < FAR && level.Cover(isFirst).empty();
    return canStay ? lost * back : 0;
}

bool Footwork::CanHop() const {
    const Character& fighter = *Get<Character>();
    return !fighter.IsDead() && !fighter.IsInRagdoll() && !fighter.IsFrozen() && !fighter.IsFinishHim;
}

Routine Footwork::HopTo(float place) {
    Ref<Character> fighter = Get<Character>();
    while (fighter->IsGettingUp()) co_await NextFrame();
    const float start = Position().x, way = place - start;
    if (std::abs(way) < NEAR_ENOUGH || !CanHop()) co_return;
    const int hops = int(std::ceil(std::abs(way) / LONGEST_HOP));
    const float haste = std::max(
        1.f, (CROUCH_SECONDS + FLIGHT_SECONDS + LANDING_SECONDS) * float(hops) / LONGEST_WAY_SECONDS);
    for (int hop = 1; hop <= hops; ++hop) {
        if (Ref<TrackEntry> clip = fighter->SkeletonAnimation()->Play(0, "hop", false)) clip->speed = haste;
        co_await Seconds(CROUCH_SECONDS / haste);
        const Vector3 from = Position();
        const float x = start + way * float(hop) / float(hops);
        Vector3 to(x, fighter->GetLevel()->Location()->GetPositionOnFloor(x).y, from.z);
        // Home places can be slightly above or below the ground. If the difference is larger, what the
        // fighter stood on is gone.
        if (hop == hops && std::abs(home->y - to.y) < ROW_DEPTH) to.y = home->y;
        for (float t = 0; t < 1 && CanHop(); t += Clock::DeltaTime() * haste / FLIGHT_SECONDS) {
            Object().SetPosition(from + (to - from) * t +
                                 Vector3(0, 4 * HopHeight(*fighter) * t * (1 - t), 0));
            co_await NextFrame();
        }
        if (!CanHop()) co_return;
        Object().SetPosition(to);
        fighter->RaiseDust(to, fighter->CharacterType() == CharacterType::BigPlumpy ? 1 : LITTLE_DUST);
        co_await Seconds(LANDING_SECONDS / haste);
    }
    if (CanHop()) fighter->SkeletonAnimation()->Play(0, fighter->AnimationCache().IdleAnimation(), true);
}
