#include "game/fatalities/scenes/Shovel.h"

// Knocks the head off, or both legs from under him, or takes the whole body along. Then the mobile home has
// to be parked somewhere. It is no racing car.
class FatalityTurtleShell : public FatalityShovel {
    FIELDS(FatalityTurtleShell, FatalityShovel, homeBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float PICTURE = 380, WINGS = 520, SPEED = 150, LIES = 0.4f, SCREAMS = 0.8f, WAITS = 0.9f,
                        DOORMAT = 160, RESTS = 0.3f, SPIKES = 20;
        co_await FatalityBreak::Play(blow);
        co_await Seconds(LIES);
        if (IsOldJoke()) co_return co_await StagehandsWord(blow);
        const float away = Towards(blow);
        const Vector3 place = Remains() - Vector3(0, SPIKES, 0);
        Frame(PICTURE, place);
        PutAway(blow);
        Ref<SceneObject> home = Leave(homeBlueprint, place - Vector3(away * WINGS, 0, 0), away < 0);
        if (!home) co_return;
        Hum("turtle_shell_ground_roll1");
        const float seconds = WINGS / SPEED;
        StartRoutine(MoveTo(home, place, seconds, Ease::Linear));
        Pose("face_default");
        co_await Seconds(LIES);
        Pose("face_scream");
        AudioManager::PlayAudioWithKey("character_man_normal_scream");
        co_await Seconds(SCREAMS);
        Pose("face_default");  // this may take a while
        co_await Seconds(WAITS);
        Pose("face_ko");  // he might as well have a nap
        co_await Seconds(seconds - 2 * LIES - SCREAMS - WAITS);
        AudioManager::PlayAudioWithKey("character_hit_bones");
        LeaveFeet(place - Vector3(away * DOORMAT, 0, 0), -away);
        Cheer();
        co_await Seconds(LIES);
        AudioManager::StopAudioWithKey("turtle_shell_ground_roll1", 0.1f);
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
