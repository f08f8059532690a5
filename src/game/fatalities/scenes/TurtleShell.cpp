#include "game/fatalities/scenes/Shovel.h"

// Knocks the head off, or both legs from under him, or takes the whole body along. Then the mobile home has
// to be parked somewhere.
class FatalityTurtleShell : public FatalityShovel {
    FIELDS(FatalityTurtleShell, FatalityShovel, homeBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float PICTURE = 400, WINGS = 780, DRIVES = 1.1f, LIES = 0.5f, DOORMAT = 160, RESTS = 0.2f,
                        SIZE = 0.33f, SPIKES = 20;
        static constexpr Vector3 CHIMNEY{-6, 38, 0};
        co_await FatalityBreak::Play(blow);
        co_await Seconds(LIES);
        if (IsOldJoke()) co_return co_await StagehandsWord(blow);
        const float away = Towards(blow);
        const Vector3 place = Remains() - Vector3(0, SPIKES, 0);
        Frame(PICTURE, place.x - Victim().Position().x);
        PutAway(blow);
        Ref<SceneObject> home = Leave(homeBlueprint, place - Vector3(away * WINGS, 0, 0), away < 0);
        if (!home) co_return;
        Hum("turtle_shell_ground_roll1");
        Shake(DRIVES, 3);
        co_await MoveTo(home, place, DRIVES, Ease::OutQuad);
        AudioManager::StopAudioWithKey("turtle_shell_ground_roll1", 0.1f);
        Thud(place);
        LeaveFeet(place - Vector3(away * DOORMAT, 0, 0), -away);
        Cheer();
        Disguise(home, CHIMNEY, SIZE);  // there it keeps off the rain
        AudioManager::PlayAudioWithKey("weapon_ground_soft");
        co_await Seconds(RESTS);
        Curtain();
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
        body->SetFrozen(FreezeAxes::None);
        body->SetVelocity(isLeg ? Vector3(0, LEAP, 0) : blow.direction * PUSH);
        if (isLeg)
            for (const Ref<BoneFollower>& leg : legs) Break(leg);
    }

private:
    // All that looks out from under it, toes up.
    void LeaveFeet(Vector3 threshold, float out) {
        constexpr float APART = 16, HIGH = 34;
        float further = 0;
        for (const char* leg : {"shin_l", "shin_r"}) {
            Ref<SceneObject> boot = CutOut(leg);
            if (!boot) continue;
            boot->SetLocalScale({out, 1, 1});
            boot->SetAngle(0);
            boot->SetPosition(threshold + Vector3(out * further, HIGH, 0));
            further += APART;
        }
        HideBody();
    }
    Ref<SceneObject> homeBlueprint;
};
REGISTER(FatalityTurtleShell)
