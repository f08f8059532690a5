#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/scenes/Shovel.h"
#include "sound/AudioManager.h"

// Knocks the head off, or both legs from under him, or takes the whole body along, all around the world.
// There he stops. His head doesn't.
class FatalityTurtleShell : public FatalityShovel {
    FIELDS(FatalityTurtleShell, FatalityShovel)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float OUTSIDE = 560, HIGH = 60, AWAY = 0.35f, BACK = 900, BOUNCE = 250;
        co_await FatalityBreak::Play(blow);
        if (!isTakenAlong) co_return;
        const float start = Victim().Position().x, side = Towards(blow);
        co_await Until([=, this] { return (Body()->Position().x - start) * side > OUTSIDE; });
        co_await Seconds(AWAY);
        const Vector3 entrance = Floor(-side * OUTSIDE) + Vector3(0, HIGH, 0);
        Manager().CharacterRagdoll()->ApplyOffset({Flat(entrance - Body()->Position()), 0});
        Hurl({side * BACK, BOUNCE, 0});
        AudioManager::PlayAudioWithKey("turtle_shell_activation");
        co_await Until([=, this] { return (Body()->Position().x - start) * side > 0; });
        Hurl(Vector3(0));
        TearOff(Head());
        Gore(Head());
    }
    void BreakFirst(const CollisionInfo& blow) override {
        constexpr float LEAP = 2000, PUSH = 3000;
        Ref<RigidBody> body = BodyOf(Body());
        const std::vector<Ref<BoneFollower>> legs = Manager().GetUtilityBonesLegs();
        Ref<BoneFollower> bone = HitBone(blow);
        FatalityShovel::BreakFirst(blow);
        if (!body || (bone && bone == Head())) return;
        const bool isLeg = bone && std::find(legs.begin(), legs.end(), bone) != legs.end();
        isOffHisFeet = true;
        isTakenAlong = !isLeg;
        body->SetFrozen(FreezeAxes::None);
        body->SetVelocity(isLeg ? Vector3(0, LEAP, 0) : blow.direction * PUSH);
        if (isLeg)
            for (const Ref<BoneFollower>& leg : legs) Break(leg);
    }

private:
    bool isTakenAlong = false;
};
REGISTER(FatalityTurtleShell)
