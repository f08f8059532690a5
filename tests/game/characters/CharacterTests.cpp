// Fighters: hits, falls, getting up, death, waiting to be finished off, dodging, fire, ice and wounds.

#include "Arena.h"
#include "engine/render/DrawRecorder.h"
#include "engine/render/Particles.h"
#include "game/abilities/AbilitySettings.h"
#include "game/characters/CharacterDamageHandler.h"
#include "game/characters/Footwork.h"
#include "game/characters/MaskManager.h"
#include "game/match/Level.h"
#include "meta/AbilitiesManager.h"

namespace {

// Gives the tests their suite name. Each of them gets a new arena, so damage doesn't carry over
// between tests.
class Fighters : public ArenaTest {};

TEST_F(Fighters, AreHurtByBodyPart) {
    // The hits have a strength of 10, so the losses show the factors: 1.75 for the head, 0.75 for
    // legs, and 1 for the body, hands and an unnamed part. Together they cost 62.5 of his 100
    // points, so he survives them all.
    const std::tuple<const char*, float> cases[] = {{"head", 17.5f},  {"body", 10},   {"thigh_l", 7.5f},
                                                    {"shin_r", 7.5f}, {"hand_l", 10}, {"", 10}};
    for (const auto& [bone, loss] : cases) {
        const float before = other->Health();
        Strike(other, bone, 10);
        EXPECT_FLOAT_EQ(before - other->Health(), loss) << bone;
    }
    // The body's factor is 1, so exactly 0.9 points would remain. Such a remainder is cut to 0.
    Strike(other, "body", other->Health() - 0.9f);
    EXPECT_EQ(other->Health(), 0) << "with less than 1 point left, he is dead";
}

TEST_F(Fighters, AreThrownByAHitAndGetUpOnceWhereTheyLie) {
    for (const Ref<Character>& fighter : {other, own}) {
        // The attacker's side must be the active one, as fighters can't be hit during their own
        // turn. UpdateColliders then applies this to the body parts.
        level->SetActiveTeam(fighter == other ? 1 : 2);
        fighter->UpdateColliders();
        int risen = 0;
        // Counts how often he finishes getting up. The handler refers to a local variable of this
        // pass, so it is disconnected before the pass ends.
        Connection counting = CharacterBase::OnGetUpEnd.Connect(fighter, [&](CharacterBase*) { ++risen; });
        Pass(7);  // how long he stood before must not matter
        const float start = Hips(fighter).x;
        Strike(fighter, "head", 5);
        Strike(fighter, "body", 5);
        // Two hits in the same fall hold the turn up once, not twice.
        EXPECT_EQ(level->TurnActiveActions(), 1);
        EXPECT_TRUE(fighter->IsInRagdoll());

        Pass(1.1);
        const float thrown = Hips(fighter).x - start;
        // Team 2 flies to the right and team 1 to the left, so the sign is turned for the latter.
        EXPECT_GT(fighter == other ? thrown : -thrown, 40) << "thrown away from the attacker";
        EXPECT_LT(Hips(fighter).y, 60) << "he lies on the ground, perhaps on his arms";
        Vector2 last = Hips(fighter);
        // The longest way that the hips move within one frame. A visible jump between the ragdoll
        // and the animation would show up here.
        float leap = 0;
        for (float time = 0; time < 3; time += Clock::STEP) {
            Frame();
            const Ref<TrackEntry> clip =
                fighter->SkeletonAnimation()->Playing(0);  // jumps count only until he gets up
            if (risen == 0 || (clip->Animation() == "stand_up" && clip->time < 0.3f))
                leap = std::max(leap, Distance(last, Hips(fighter)));
            last = Hips(fighter);
            // The count must be 1 in the frames where he is a ragdoll and 0 in the others, so it
            // is released in the same frame in which the ragdoll ends.
            EXPECT_EQ(level->TurnActiveActions(), int(fighter->IsInRagdoll()))
                << "the turn waits while he is down";
        }
        EXPECT_LT(leap, 12) << "the body doesn't jump when the ragdoll ends";
        EXPECT_FALSE(fighter->IsInRagdoll());
        EXPECT_EQ(risen, 1);
        EXPECT_NEAR(fighter->Position().x - start, thrown, 30);
        EXPECT_GT(Hips(fighter).y, 30);
        counting.Disconnect();
    }
}

TEST_F(Fighters, FlyHigherAndFurtherAfterHarderHits) {
    float lastHeight = 0, lastWay = 0;
    // Harder damage comes first, then the same damage with an extra push. Each throw must beat the
    // one before by 20 in height and 30 in distance; the first is compared with 0.
    for (auto [damage, weight] : {std::pair(2.f, 0.f), {20.f, 0.f}, {20.f, 800.f}}) {
        // A new victim for each throw, as the last one is hurt and no longer stands at 600.
        const Ref<Character> victim = Join(2, "RobinHood", 600);
        victim->SetIsFlipped(true);
        victim->UpdateColliders();
        CollisionInfo info = Hit(victim, "body", damage);
        victim->ApplyDamage(info);
        victim->ApplyForce(weight, ForceMode::VelocityChange, info);
        float height = 0;
        for (float time = 0; time < 1.6f; time += Clock::STEP) {
            Frame();
            height = std::max(height, Hips(victim).y);
        }
        const float way = Hips(victim).x - 600;
        EXPECT_GT(height, lastHeight + 20) << damage << ' ' << weight;
        EXPECT_GT(way, lastWay + 30) << damage << ' ' << weight;
        lastHeight = height;
        lastWay = way;
    }
}

TEST_F(Fighters, AreBlownAwayFromAnExplosion) {
    for (float side : {-1.f, 1.f}) {
        const Ref<Character> victim = Join(2, "KingKelp", 600);
        ExplosionInfo blast;
        // With side = 1 the blast is at 500, left of the victim, who must land beyond 640. With
        // side = -1 it is at 700 and he must land below 560.
        blast.position = {600 - side * 100, 50, 0};
        blast.force = 3'000'000;
        blast.radius = 300;
        blast.damage = 20;
        victim->ApplyExplosionForce(blast);
        Pass(0.3);
        EXPECT_GT(Hips(victim).y, 130);
        EXPECT_GT((Hips(victim).x - 600) * side, 40);
    }
}

TEST_F(Fighters, HopBackAfterTheirTeamsTurn) {
    const float home = other->Position().x;
    const Ref<Character> comrade = Join(2, "Kim", home + 150);
    // Plays a turn of team 2 and then one of team 1, which leaves team 1 active. The team is set
    // before the event, so that listeners already find the new one, and the pause leaves time for
    // the hop.
    auto endTurn = [&] {
        for (int side : {2, 1}) {
            level->SetActiveTeam(side);
            Level::OnPlayerChanged(side);
            Pass(1.2);
        }
    };
    Strike(other, "body", 30);
    Pass(4);
    ASSERT_FALSE(other->IsInRagdoll());
    const float thrownTo = other->Position().x;
    // Makes sure that he was driven far enough for the hop to be noticed.
    ASSERT_GT(thrownTo, home + 100);
    level->SetActiveTeam(2);
    Level::OnPlayerChanged(2);
    Pass(1);
    EXPECT_EQ(other->Position().x, thrownTo) << "he throws from where he landed";
    endTurn();
    // The whole team moves by the average displacement of its two fighters, so that it stays together.
    const float lost = (thrownTo - home) / 2;
    // If he was thrown from 600 to 800, for example, the average for two fighters is 100: he hops
    // back to 700, and his comrade moves from 750 to 850.
    EXPECT_NEAR(other->Position().x, home + lost, 1);
    EXPECT_NEAR(comrade->Position().x, home + 150 + lost, 1);
    EXPECT_NEAR(other->Position().y, 0, 1);

    // Now the average displacement of the two is more than 450, which is past the point where the
    // team gives up its lost ground.
    other->Object().SetPosition({home + 900, 0, 0});
    endTurn();
    EXPECT_NEAR(other->Position().x, home, 1) << "driven too far, both return to their places";
    EXPECT_NEAR(comrade->Position().x, home + 150, 1);

    // With home at 600, he is moved to -1400 and must hop forward to -1100, which is 1700 from the
    // opponent's place.
    own->Get<Footwork>()->MoveTo(home - 2000);
    Pass(1.2);
    endTurn();
    EXPECT_NEAR(own->Position().x, home - 1700, 1) << "he advances until weapons reach the opponents";
}

TEST_F(Fighters, ReactWhenATeammateIsHit) {
    // They stand 150, 300 and 600 away from the victim, so the reactions can be told apart by
    // distance.
    const Ref<Character> near = Join(2, "Kim", 750), next = Join(2, "Kim", 900), far = Join(2, "Kim", 1200);
    auto plays = [](const Ref<Character>& one) { return one->SkeletonAnimation()->PlayingName(0); };
    Strike(other, "body", 10);
    Pass(0.3);
    EXPECT_EQ(plays(near), "scare");
    EXPECT_EQ(plays(next), "anger");
    // The farthest teammate and the opponent don't react. An empty name is accepted too, for when
    // no clip is playing.
    for (const Ref<Character>& one : {far, own}) EXPECT_THAT(plays(one), testing::AnyOf("", "idle"));
    // Far more than his 100 points, so he dies and no longer counts as the nearest teammate.
    Strike(near, "body", 500);
    Pass(0.3);
    EXPECT_EQ(plays(next), "scare") << "now he is the nearest teammate who stands";
    EXPECT_EQ(plays(far), "lose");
}

// Hits fighters during animations that turn the whole figure round, or only its head.
TEST_F(Fighters, AreNotDistortedWhenHitDuringAnAnimation) {
    for (auto [clip, time] :
         {std::pair("idle_2", 1.4f), {"taunt", 0.27f}, {"win", 0.74f}, {"spawn", 0.75f}}) {
        SCOPED_TRACE(clip);
        const Ref<Character> victim = Join(2, "RobinHood", 600);
        const Ref<Skeleton> puppet = victim->SkeletonAnimation();
        // Jumps to a chosen moment of the clip, so that the hit finds the figure in the same pose
        // in each run.
        puppet->Play(0, clip, false)->time = time;
        Pass(0.12);
        // The angle between body and head. It stays the same when the whole figure turns, so it
        // shows a twisted neck and not the tumbling of the fall.
        auto nod = [&] {
            return AngleBetween(puppet->BoneWorldAngle(puppet->Bone("body")),
                                puppet->BoneWorldAngle(puppet->Bone("head")));
        };
        const float nodBefore = nod();
        Strike(victim, "body", 20);
        int step = 0;
        for (; step < 60; ++step) {
            Frame();
            if (!victim->IsInRagdoll()) break;  // he gets up
            // The first column of the bone's matrix is its x axis. A length of 1 means that the
            // limb is neither stretched nor squashed.
            for (const char* limb : {"body", "head", "forearm_l", "shin_r"})
                ASSERT_NEAR(Length(Vector2(puppet->BoneToWorld(puppet->Bone(limb))[0])), 1, 0.01) << limb;
            // The point 54 units up the body bone, where the head belongs. A head further than 20
            // from it would look torn off.
            const Vector3 neck = puppet->BoneToWorld(puppet->Bone("body")) * Vector4(0, 54, 0, 1);
            ASSERT_LT(Distance(puppet->BoneWorldPosition(puppet->Bone("head")), neck), 20) << step;
            ASSERT_LT(std::abs(AngleBetween(nodBefore, nod())), 90) << step;
        }
        // Also proves that the checks in the loop ran during a real fall, as they stop once the
        // ragdoll ends.
        EXPECT_GT(step, 40) << "a fall takes more than 40 steps";
    }
}

TEST_F(Fighters, PlayTheirOwnEffectsWhileIdle) {
    const Ref<Character> cat = Join(2, "Mikka", 800), host = Join(2, "Grumbart", 1000);
    // Looks through all effects attached below the fighter, as an idle clip may have several.
    auto isSeen = [](const Ref<Character>& fighter, const char* what) {
        for (const Ref<ParticleEffect>& effect : fighter->Object().GetAllBelow<ParticleEffect>())
            if (effect->Effect() == what) return true;
        return false;
    };
    cat->SkeletonAnimation()->Play(0, "idle", true)->speed = 1;  // overrides the random idle speed
    host->SkeletonAnimation()->Play(0, "idle_2", true);
    // The effects belong to a part of the clip: they must be visible after 1.6 seconds and gone
    // after 2.3.
    Pass(1.6);
    EXPECT_TRUE(isSeen(cat, "FireEyes"));
    EXPECT_TRUE(isSeen(host, "Idle_Spill_Beer"));
    Pass(0.7);
    EXPECT_FALSE(isSeen(cat, "FireEyes"));
    EXPECT_FALSE(isSeen(host, "Idle_Spill_Beer"));
}

TEST_F(Fighters, StepAsideForComradesWhenTheyGetUp) {
    // Placed 100 behind the victim, in the path of his fall.
    const Ref<Character> comrade = Join(2, "ThorOdinson", other->Position().x + 100);
    Strike(other, "head", 5);
    Strike(other, "body", 5);
    Pass(1);
    // Checks the precondition: without an overlap, the distance after getting up would prove
    // nothing.
    EXPECT_LT(std::abs(Hips(other).x - comrade->Position().x), 80) << "he lands where his teammate stands";
    Pass(3);
    EXPECT_FALSE(other->IsInRagdoll());
    EXPECT_GE(std::abs(other->Position().x - comrade->Position().x), 120);
}

TEST_F(Fighters, GetUpWithinReachOfTheirOpponents) {
    // This is 3200 away from the opponent at -600. Getting up must bring him back to between 1500
    // and 1750.
    other->Object().SetPosition({2600, 0, 0});
    other->GetUp();
    Pass(2);
    const float way = other->Position().x - own->Position().x;
    EXPECT_GT(way, 1500);
    EXPECT_LT(way, 1750);
}

// The fatality target gets up in front of the winner, wherever hits have driven the winner.
TEST_F(Fighters, StayWhereTheyAreForTheFinishingThrow) {
    constexpr float DRIVEN_TO = -1900;
    Frame();
    own->Object().SetPosition({DRIVEN_TO, 0, 0});
    // Team 1 is active, so its fighter becomes the executor and the other one the target.
    level->HoldForFinishing(other);
    Level::OnPlayerChanged(2);
    Pass(1.2);
    EXPECT_EQ(own->Position().x, DRIVEN_TO) << "the winner doesn't hop back to his place";
    // Put back to the exact place, as the comparisons below allow no tolerance.
    own->Object().SetPosition({DRIVEN_TO, 0, 0});
    own->GetUp();
    for (float fell : {600.f, 4200.f}) {  // the second is beyond the location's edge
        other->Object().SetPosition({fell, 0, 0});
        other->ApplyCharacterRagdoll(false);
        Frame();
        other->GetUp();
        Pass(1.2);
        EXPECT_EQ(own->Position().x, DRIVEN_TO);
        // The target stands 1000 in front of the winner, at -900, whether he fell at 600 or at
        // 4200.
        EXPECT_NEAR(other->Position().x, DRIVEN_TO + 1000, 1)
            << "the fatality target is carried to the winner";
    }
    Strike(own, "head", 200);
    EXPECT_EQ(own->Health(), 100) << "the winner can't be hurt any more";
}

TEST_F(Fighters, LandApartAndGetUpInTurnAfterAnExplosion) {
    // They stand 40 apart and all within the blast's radius, so without help they would land in a
    // heap.
    std::vector<Ref<Character>> all{other, Join(2, "KingKelp", 640), Join(2, "Kim", 680)};
    ExplosionInfo blast;
    blast.position = {500, 50, 0};
    blast.force = 3'000'000;
    blast.radius = 400;
    blast.damage = 20;
    for (const Ref<Character>& one : all) one->ApplyExplosionForce(blast);
    Pass(1.6);
    for (const Ref<Character>& one : all)
        for (const Ref<Character>& comrade : all)
            if (one != comrade) EXPECT_GT(std::abs(Hips(one).x - Hips(comrade).x), 100);

    // All are told to get up in the same frame, so any order among them comes from the fighters
    // themselves.
    for (const Ref<Character>& one : all) one->GetUp();
    std::vector<int> standing;
    for (float time = 0; time < 2; time += Clock::STEP) {
        const auto count = std::ranges::count_if(all, [](const auto& one) { return !one->IsGettingUp(); });
        // Notes the number who are up only when it changes. Two rising in the same frame would
        // skip a number, and one who fell back would repeat one; both would break the sequence 0,
        // 1, 2, 3.
        if (standing.empty() || standing.back() != count) standing.push_back(int(count));
        Frame();
    }
    EXPECT_THAT(standing, testing::ElementsAre(0, 1, 2, 3)) << "they get up one after the other";
}

TEST_F(Fighters, LoseTheThreadsWhenHitWhileGettingUp) {
    const Ref<Skeleton> puppet = other->SkeletonAnimation();
    // The name of what the slot "thing" shows; it is empty when the slot shows nothing.
    auto threads = [&] { return puppet->ShownInSlot(puppet->Slot("thing")); };
    Strike(other, "body", 5);
    Pass(1.5);
    other->GetUp();
    Pass(0.3);
    // The second hit must come while the threads are visible, or the test would prove nothing.
    ASSERT_EQ(threads(), "threads");
    // Brings the body parts up to date with his new state before he is hit again.
    other->UpdateColliders();
    Strike(other, "body", 5);
    Pass(0.3);
    EXPECT_TRUE(other->IsInRagdoll());
    EXPECT_EQ(threads(), "");
}

TEST_F(Fighters, StayInReachHoweverHardTheyAreThrown) {
    for (bool isHeld : {false, true}) {  // true: becomes the fatality target in mid-air
        // Measured anew in each pass, as the first throw leaves him somewhere else.
        const float start = other->Position().x;
        other->ApplyCharacterRagdoll(true);
        // Set after the ragdoll has started, so that the change meets a body already in flight.
        if (isHeld) other->ForceSetIsFinishHim();
        // At this speed he would cover 10000 units in the 2 seconds if nothing held him back.
        for (const Ref<RigidBody>& limb : other->Ragdoll()->AttachedRigidbodies())
            limb->SetVelocity({5000, 2000, 0});
        Pass(2);
        EXPECT_LT(std::abs(Hips(other).x - start), 2500) << isHeld;
        // Puts him on his feet again, so that the second pass starts with a standing fighter.
        other->GetUp();
        Pass(2);
    }
}

TEST_F(Fighters, AreDarkenedAndDrawnBehindTheirTeamWhenDead) {
    const Ref<Character> comrade = Join(2, "Kim", 1000);
    const Ref<Skeleton> dead = other->SkeletonAnimation(), alive = comrade->SkeletonAnimation();
    // Kills him while a comrade still stands, which is the case in which the dead are darkened and
    // moved behind.
    Strike(other, "body", 500);
    Pass(8);
    EXPECT_LT(dead->Tint().r, 0.9f);
    EXPECT_EQ(alive->Tint(), Color());
    EXPECT_LT(dead->Order(), alive->Order());
    Strike(comrade, "body", 500);
    Pass(2);
    EXPECT_EQ(alive->Tint(), Color()) << "the last one to die isn't darkened";
    // Health has to come back first, as a dead fighter stays down.
    other->ForceHealth(50);
    other->GetUp();
    Pass(2);
    EXPECT_EQ(dead->Tint(), Color()) << "revived fighters are no longer darkened";
    EXPECT_EQ(dead->Order(), 0);
}

TEST_F(Fighters, StayDownWhenTheyAreDead) {
    Join(2, "ThorOdinson", 900);  // a teammate who stands: nobody can be hurt once a team is beaten
    Strike(other, "body", 200);
    // The fall of a dying fighter holds the turn up as well. It must be released although he never
    // gets up.
    EXPECT_EQ(level->TurnActiveActions(), 1);
    Pass(4);
    EXPECT_EQ(level->TurnActiveActions(), 0);
    EXPECT_FALSE(other->IsInRagdoll());
    const Vector2 place = Hips(other);
    EXPECT_LT(place.y, 45);
    Pass(2);
    // Compared exactly: once the ragdoll has ended, the body must lie still and no longer drift or
    // breathe.
    EXPECT_EQ(Hips(other), place);
}

TEST_F(Fighters, DontGetUpInTheAir) {
    Strike(other, "body", 5);
    // All limbs get the same speed, so the body rises as a whole and isn't pulled apart.
    for (const Ref<RigidBody>& limb : other->Ragdoll()->GetRigidbodyArray()) limb->SetVelocity({0, 1500, 0});
    Pass(2);
    // After 2 seconds he would be up again from an ordinary fall, so here it is the height that
    // keeps him a ragdoll.
    EXPECT_TRUE(other->IsInRagdoll());
    EXPECT_GT(Hips(other).y, 300);
    Pass(5);
    EXPECT_FALSE(other->IsInRagdoll());
    EXPECT_EQ(level->TurnActiveActions(), 0);
}

// Two ticks per second that start at 12 points. The number of ticks follows from the duration, for
// example 6 for 3 seconds.
static PeriodicalDamageInfo Fire(float seconds) {
    PeriodicalDamageInfo fire;
    fire.damage = 12;
    fire.frequency = 2;
    fire.duration = seconds;
    fire.type = PeriodicalDamageType::Fire;
    return fire;
}

TEST_F(Fighters, BurnWithFallingDamageAndStayDownMeanwhile) {
    PeriodicalDamageInfo fire = Fire(3);
    other->DamageHandler()->AddDamage(fire, other->HeadCollider());
    EXPECT_EQ(level->TurnActiveActions(), 1);
    std::vector<float> ticks;
    // Stops just before the fire ends, when he must still be down; all six ticks have come by
    // then.
    for (float time = 0; time < 2.9f; time += Clock::STEP) {
        const float before = other->Health();
        Frame();
        if (other->Health() != before) ticks.push_back(before - other->Health());
    }
    // Each of the 6 ticks is weaker by 12 / 6 = 2, which makes 42 points in all. The first one
    // costs 12 although the head burns, so the head's factor for hits doesn't apply.
    EXPECT_THAT(ticks, testing::ElementsAre(12, 10, 8, 6, 4, 2));
    EXPECT_TRUE(other->IsInRagdoll());
    Pass(0.3);
    EXPECT_FALSE(other->IsInRagdoll()) << "he gets up when the fire is out";
    EXPECT_EQ(level->TurnActiveActions(), 0);
    Pass(4);

    // A fire that spreads starts a second fire on the same body part, but no third one.
    fire.isSpreadEnabled = true;
    other->DamageHandler()->AddDamage(fire, other->HeadCollider());
    Pass(1);
    EXPECT_EQ(level->TurnActiveActions(), 3) << "two fires, and getting up";
    Pass(9);
    EXPECT_EQ(level->TurnActiveActions(), 0);
}

TEST_F(Fighters, DontDelayTheTurnByCatchingFireAgain) {
    const double start = Clock::GameTime();
    // Sets him on fire again every quarter of a second, long before the last fire is out. The
    // limit of 4 seconds ends the loop if the turn is never released, and the check below then
    // fails.
    while (other->Health() > 50 && Clock::GameTime() < start + 4) {
        other->DamageHandler()->AddDamage(Fire(1), other->HeadCollider());
        Pass(0.25);
        if (level->TurnActiveActions() == 0) break;
    }
    EXPECT_LT(Clock::GameTime() - start, 3);
}

TEST_F(Fighters, DieAtOnceWhenTheyBurnOutOfBounds) {
    // Burns longer than the whole test, so the turn can't be released just because the fire went
    // out.
    other->DamageHandler()->AddDamage(Fire(8), other->HeadCollider());
    Pass(0.6);
    ASSERT_TRUE(other->IsInRagdoll());
    // Takes him from about 600 to about 6600, far beyond the location's edge at 4000.
    for (const Ref<RigidBody>& limb : other->Ragdoll()->AttachedRigidbodies())
        limb->Object().SetPosition(limb->Position() + Vector3(6000, 3000, 0));
    Pass(0.5);
    EXPECT_TRUE(other->IsDead());
    EXPECT_EQ(level->TurnActiveActions(), 0);
}

TEST_F(Fighters, DontDelayTheTurnWhenTheyDieBurning) {
    const PeriodicalDamageInfo fire = Fire(5);
    other->DamageHandler()->AddDamage(fire, other->HeadCollider());
    Pass(0.6);
    // Kills him while more than 4 seconds of fire remain. The fire must then release its hold on
    // the turn as well as the fall.
    Strike(other, "body", 200);
    Pass(8);
    EXPECT_TRUE(other->IsDead());
    EXPECT_EQ(level->TurnActiveActions(), 0);
}

TEST_F(Fighters, StandUpToBeFinishedOff) {
    Strike(other, "body", 200);
    Pass(3);
    // Called while team 1 is still active, as it picks the executor from the active team. Only
    // then does the turn pass to the target's side.
    level->HoldForFinishing(other);
    level->SetActiveTeam(2);
    other->PrepareToTurn();
    EXPECT_EQ(other->SkeletonAnimation()->PlayingName(0), "stand_up");
    Pass(2);
    EXPECT_EQ(other->SkeletonAnimation()->PlayingName(0), "finish_him");
    EXPECT_GT(Hips(other).y, 40);
    // He can be hit although his own side is active, because the finishing throw is meant for him.
    EXPECT_TRUE(other->HeadCollider()->IsEnabled());
    EXPECT_EQ(level->TurnActiveActions(), 0);
}

TEST_F(Fighters, CanBeHitOnlyWhileTheyWait) {
    struct Case {
        const char* what;
        std::function<void()> change;
        // Whether each of the two fighters can be hit after the change.
        bool own, other;
    };
    // The changes add up, so their order matters. When `own` is held for finishing, team 1 is
    // still active and `other` is still frozen, which is why the expected values are true and
    // false.
    const Case cases[] = {{"the other side acts", [&] { level->SetActiveTeam(2); }, true, false},
                          {"the own side acts", [&] { level->SetActiveTeam(1); }, false, true},
                          {"frozen", [&] { other->ice.Freeze({}); }, false, false},
                          {"held for finishing", [&] { own->IsFinishHim = true; }, true, false}};
    for (const Case& each : cases) {
        each.change();
        // The colliders follow a change of state when they are updated, so both fighters need this
        // before the check.
        own->UpdateColliders();
        other->UpdateColliders();
        EXPECT_EQ(own->HeadCollider()->IsEnabled(), each.own) << each.what;
        EXPECT_EQ(other->HeadCollider()->IsEnabled(), each.other) << each.what;
    }
}

TEST_F(Fighters, LetWeaponsPassForOneTurnWhenTheyDodge) {
    other->CanDodge = true;
    other->SetPassiveAbilities();
    // As a trigger, the collider lets weapons through instead of stopping them.
    EXPECT_TRUE(other->HeadCollider()->IsTrigger());
    other->ResetDodgeAbility();
    EXPECT_FALSE(other->HeadCollider()->IsTrigger());
    // The ability was used up by the first dodge, so asking for it again must change nothing.
    other->SetPassiveAbilities();
    EXPECT_FALSE(other->HeadCollider()->IsTrigger());
}

TEST_F(Fighters, IgnoreFurtherHitsInTheTurnThatFrozeThem) {
    CollisionInfo cold = Hit(other, "body", 12);
    // Frozen before the damage is applied, and yet this hit still costs its 12 points. The
    // protection covers the hits that follow.
    other->ice.Freeze(cold);
    other->ApplyDamage(cold);
    EXPECT_FLOAT_EQ(other->Health(), 88);
    // Without the ice this would cost 35 points, as the head's factor is 1.75.
    Strike(other, "head", 20);
    EXPECT_FLOAT_EQ(other->Health(), 88);
    other->ApplyExplosionForce({.position = other->Position(), .minForce = 1, .radius = 100, .damage = 8});
    const float left = other->Health();
    EXPECT_LT(left, 88) << "explosions hurt through the ice";
    EXPECT_FALSE(other->IsInRagdoll());
    EXPECT_EQ(level->TurnActiveActions(), 0);
    // The new turn ends the protection but not the ice: the next hit costs its full 20 points
    // while he is still frozen.
    Level::OnPlayerChanged(2);
    Strike(other, "body", 20);
    EXPECT_FLOAT_EQ(other->Health(), left - 20);
    EXPECT_TRUE(other->IsFrozen());
    EXPECT_TRUE(other->IsInRagdoll()) << "the ice has cracked and no longer holds him up";

    other->ice.Melt();
    // Fewer than 68 points are left, so 70 would kill him. Freeze judges this from the hit itself,
    // as the damage isn't applied here.
    other->ice.Freeze(Hit(other, "body", 70));
    EXPECT_FALSE(other->IsFrozen()) << "a fatal hit doesn't freeze";
}

TEST_F(Fighters, KeepTheirAnimationAfterThawing) {
    CollisionInfo cold = Hit(other, "body", 12);
    other->ice.Freeze(cold);
    other->ApplyDamage(cold);
    other->ice.Melt();
    other->PlayWinAnimation();
    // Taken right after the win animation starts and compared 3 seconds later, in case something
    // left over from the ice replaces the clip.
    const std::string doing = other->SkeletonAnimation()->PlayingName(0);
    Pass(3);
    EXPECT_EQ(other->SkeletonAnimation()->PlayingName(0), doing);
}

TEST_F(Fighters, GainHealthFromAbilities) {
    // The ability's strength at index 0, as a fraction: 0.25 would mean a quarter. Reading it from
    // the settings keeps the test valid when the balance changes.
    auto strengthOf = [](const char* ability) {
        return Resources::Settings<AbilitySettingsBase>(std::string("abilities/") + ability)->PercentAt(0);
    };
    // Well below the maximum, so that the gain isn't cut off at full health.
    own->SetHealth(40);
    AbilitiesManager::OnPlayerAbilityActivated(AbilityType::Vampirism);
    CollisionInfo hit = Hit(other, "body", 30);
    hit.shootingCharacter = own;
    other->ApplyDamage(hit);
    // The gain from a single hit is rounded down: at a strength of 0.25, 30 points of damage would
    // give 7.
    EXPECT_FLOAT_EQ(own->Health(), 40 + std::floor(30 * strengthOf("Vampirism")));

    own->SetHealth(40);
    level->teams.UpdateCenterCharacters();
    // This blast names no shooting character, but the active side's fighter must be healed all the
    // same.
    other->ApplyExplosionForce({.minForce = 1, .radius = 100, .damage = 6});
    EXPECT_FLOAT_EQ(own->Health(), 40 + std::floor(6 * strengthOf("Vampirism")));

    own->SetHealth(40);
    other->SetHealth(100);
    // Rounding down after each tick of 1 point would give nothing at all. The sum must come within
    // 1 point of the exact value.
    for (int tick = 0; tick < 10; ++tick) other->ApplyPeriodicalDamage({.damage = 1});
    EXPECT_NEAR(own->Health(), 40 + 10 * strengthOf("Vampirism"), 1) << "fractions of a health point add up";

    Level::OnPlayerChanged(1);
    own->SetHealth(40);
    other->ApplyDamage(hit);
    EXPECT_FLOAT_EQ(own->Health(), 40) << "the ability lasts for one turn";

    const float before = own->Health();
    const Ref<Character> fallen = Join(1, "RobinHood", -800);
    Strike(fallen, "body", 200);
    AbilitiesManager::OnPlayerAbilityActivated(AbilityType::Vampirism);
    // The hit now belongs to a dead fighter. Healing must not bring him back to life.
    hit.shootingCharacter = fallen;
    other->ApplyDamage(hit);
    EXPECT_EQ(fallen->Health(), 0);

    AbilitiesManager::OnPlayerAbilityActivated(AbilityType::Hercules);
    // Hercules raises both the health and its maximum by the same share of 100, and for the active
    // side alone.
    EXPECT_FLOAT_EQ(own->Health(), before + 100 * strengthOf("Hercules"));
    EXPECT_FLOAT_EQ(own->MaxHealth(), 100 + 100 * strengthOf("Hercules"));
    EXPECT_FLOAT_EQ(other->MaxHealth(), 100);
}

TEST_F(Fighters, HaveAtMostThreeWoundsOnABodyPart) {
    Pass(0.1);
    Ref<MaskBase> arm = other->MasksManager()->GetMask("arm_r");
    ASSERT_TRUE(arm);
    const Rect part = arm->CachedMaskCollider()->Bounds();
    auto wounds = [&] { return arm->Object().GetAllBelow<Decal>(); };
    for (std::size_t i = 0; i < 6; ++i) {
        const Ref<Decal> oldest = wounds().empty() ? nullptr : wounds().front();
        // Aims 50 units beside the arm. The wound must be moved onto the arm, which is checked
        // below.
        arm->AddDecal(DecalType::Blood, part.max.x + 50, part.max.y);
        Pass(0.1);
        EXPECT_EQ(wounds().size(), std::min<std::size_t>(i + 1, 3));
        // A Ref tests false once its object is gone. In the first pass there is no wound yet, in
        // the next two the oldest one stays, and from the fourth on it has to make room.
        EXPECT_EQ(bool(oldest), i > 0 && i < 3);
    }
    const Ref<Decal> oldest = wounds().front();
    arm->AddDecal(DecalType::Blood, part.max.x + 50, part.max.y);
    Pass(0.1);
    EXPECT_TRUE(oldest) << "no unused blood decal is left to replace it";
    const Rect partNow = arm->CachedMaskCollider()->Bounds();  // measured again, as breathing moves the arm
    for (const Ref<Decal>& wound : wounds()) EXPECT_TRUE(partNow.Contains(Flat(wound->Position())));
    // A decal of another type does replace one of the three, so the number stays the same and the
    // new one comes last.
    arm->AddDecal(DecalType::Scorch, part.min.x, part.min.y);
    Pass(0.1);
    EXPECT_EQ(wounds().size(), 3u);
    EXPECT_EQ(wounds().back()->DecalType(), DecalType::Scorch);
}

TEST_F(Fighters, ShowWoundsWhereTheyLieOnBothSides) {
    Pass(0.1);
    // The two fighters face opposite ways, so this covers both the plain and the mirrored figure.
    for (const Ref<Character>& one : {own, other})
        for (const char* bone : {"body", "shin_l"}) {
            Ref<MaskBase> part = one->MasksManager()->GetMask(bone);
            const Rect area = part->CachedMaskCollider()->Bounds();
            part->AddDecal(DecalType::Scorch, area.max.x, area.Center().y);
            DrawRecorder list;
            one->SkeletonAnimation()->Draw(list);
            const Ref<Decal> wound = part->Object().GetBelow<Decal>();
            // The area drawn must contain the wound's own position; a mistake in mirroring would
            // put it on the other side of the body.
            EXPECT_TRUE(list.loose.Contains(Flat(wound->Position()))) << one->Name() << " " << bone;
            EXPECT_LT(Length(list.loose.Size()), 50) << "no larger than the wound";
            // Clears the wound and lets a frame pass, so that the next recording holds just one.
            part->RemoveDecals();
            Frame();
        }
}

TEST_F(Fighters, KeepAWoundWhereEachHitLanded) {
    Pass(0.1);
    for (const char* bone : {"head", "forearm_l", "shin_r"}) {
        CollisionInfo hit = Hit(other, bone, 5);
        // The hit decides which mark it leaves; Hit itself doesn't choose one.
        hit.decalType = DecalType::Blood;
        other->ApplyDamage(hit);
        EXPECT_TRUE(other->MasksManager()->GetMask(bone)->Object().GetBelow<Decal>()) << bone;
    }
    Pass(1);
    // Counted over the whole figure after a second of falling, so a wound that was lost, doubled
    // or added elsewhere would show.
    EXPECT_EQ(other->Object().GetAllBelow<Decal>().size(), 3u)
        << "one wound on each part that was hit, and they stay";
}

}  // namespace
