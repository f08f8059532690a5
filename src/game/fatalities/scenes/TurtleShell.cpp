#include "engine/tween/Tween.h"
#include "game/fatalities/scenes/Shovel.h"

// Knocks the head off, or both legs from under him, or takes the whole body along. Then the mobile home has
// to be parked somewhere. It is no racing car; but the chimney has never drawn so badly.
class FatalityTurtleShell : public FatalityShovel {
    FIELDS(FatalityTurtleShell, FatalityShovel, homeBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float PICTURE = 380, WINGS = 500, SPEED = 300, LIES = 0.25f, SCREAMS = 0.5f, WAITS = 0.4f,
                        DOORMAT = 160, SPIKES = 20;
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
        co_await Seconds(seconds - LIES - SCREAMS - WAITS);
        AudioManager::PlayAudioWithKey("character_hit_bones");
        AudioManager::StopAudioWithKey("turtle_shell_ground_roll1", 0.1f);
        Ref<SceneObject> head = TakeHead();
        LeaveFeet(place - Vector3(away * DOORMAT, 0, 0), -away);
        Cheer();
        co_await SweepChimney(home, head);
    }
    void BreakFirst(const CollisionInfo& blow) override {
        constexpr float LEAP = 2000, PUSH = 3000;
        Ref<RigidBody> body = BodyOf(Body());
        const std::vector<Ref<BoneFollower>> legs = Manager().GetUtilityBonesLegs();
        Ref<BoneFollower> bone = HitBone(blow);
        FatalityShovel::BreakFirst(blow);
        isOffHisFeet = true;
        if (!body || (bone && bone == Head())) return;
        const bool isLeg = bone && std::find(legs.begin(), legs.end(), bone) != legs.end();
        body->SetFrozen(FreezeAxes::None);
        body->SetVelocity(isLeg ? Vector3(0, LEAP, 0) : blow.direction * PUSH);
        if (isLeg)
            for (const Ref<BoneFollower>& leg : legs) Break(leg);
    }

private:
    // It coughs, and has it out.
    Routine SweepChimney(Ref<SceneObject> home, Ref<SceneObject> head) {
        constexpr float SWELL = 0.07f, COUGH = 0.45f, FLIES = 0.5f, HIGH = 130, STUCK = 8;
        constexpr int BEHIND_IT = 59;
        static constexpr Vector3 CHIMNEY{-10, 51, 0};
        if (!head) co_return;
        head->SetActive(false);
        const Vector3 size = home->LocalScale(), top = home->PointToWorld(CHIMNEY);
        AudioManager::Play("balloon_puff", {.pitch = 0.6f});
        Tween::Run(home, COUGH, [=](float t) {
            home->SetLocalScale(size * Vector3(1, 1 + SWELL * std::sin(4 * PI * t), 1));
        });
        co_await Seconds(COUGH);
        AudioManager::PlayAudioWithKey("fatality_pop");
        Effect("effects/Dust", top);
        head->SetActive(true);
        head->SetAngle(0);
        head->SetPosition(top);
        Renderer::SetOrderBelow(*head, BEHIND_IT);
        Curtain();
        co_await Toss(head, top + Vector3(0, ChinOf(head) - STUCK, 0), HIGH, 1, FLIES);
        AudioManager::PlayAudioWithKey("weapon_hit_soft");
    }
    // All else that looks out from under it, toes up.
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
