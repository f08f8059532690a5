#include "engine/tween/Tween.h"
#include "game/fatalities/scenes/Shovel.h"

// The shell knocks off the victim's head or both legs, or takes him along. Then a very slow mobile home parks
// on him, and coughs his head out of its chimney.
class FatalityTurtleShell : public FatalityShovel {
    FIELDS(FatalityTurtleShell, FatalityShovel, homeBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float OFFSCREEN = 780, LIES = 0.25f, SCREAMS = 0.5f, WAITS = 0.4f, DOORMAT = 160,
                        SPIKES = 20, OUTSIDE = 120;
        StartRoutine(FollowVictim());
        co_await FatalityBreak::Play(hit);
        co_await Seconds(LIES);
        if (TryCallStagehand()) co_return co_await PlayStagehand(hit);
        const float away = FlightSide(hit);
        const Vector3 place = Remains() - Vector3(0, SPIKES, 0);
        Frame(VIEW_HEIGHT, VictimCenter());
        HideWeapon(hit);
        Ref<SceneObject> home = LeaveProp(homeBlueprint, place - Vector3(away * OFFSCREEN, 0, 0), away < 0);
        if (!home) co_return;
        PlayLoop("turtle_shell_ground_roll1");
        const float seconds = OFFSCREEN / SPEED;
        StartRoutine(MoveTo(home, place, seconds, Ease::Linear));
        Pose("face_default");
        co_await Seconds(LIES);
        Pose("face_scream");
        Victim().PlayVoice("scream");
        co_await Seconds(SCREAMS);
        Pose("face_default");  // he stops screaming: the home is slow
        co_await Seconds(WAITS);
        Pose("face_ko");  // he takes a nap meanwhile
        co_await Seconds(seconds - LIES - SCREAMS - WAITS);
        Sounds::PlayAudioWithKey("character_hit_bones");
        Ref<SceneObject> head = TakeHead();
        LeaveFeet(place - Vector3(away * DOORMAT, 0, 0), -away);
        Cheer();
        if (head && away * (head->Position().x - place.x) > OUTSIDE) co_await RollToHead(home, head);
        Sounds::StopAudioWithKey("turtle_shell_ground_roll1", 0.1f);
        co_await CoughUpHead(home, head);
    }
    void BreakFirst(const CollisionInfo& hit) override {
        constexpr float LEAP = 2000, PUSH = 3000;
        Ref<RigidBody> body = BodyOf(Body());
        const std::vector<Ref<BoneFollower>> legs = Manager().GetUtilityBonesLegs();
        Ref<BoneFollower> bone = HitBone(hit);
        FatalityShovel::BreakFirst(hit);
        isOffHisFeet = true;
        if (!body || (bone && bone == Head())) return;
        const bool isLeg = bone && std::find(legs.begin(), legs.end(), bone) != legs.end();
        body->SetFrozen(FreezeAxes::None);
        body->SetVelocity(isLeg ? Vector3(0, LEAP, 0) : hit.direction * PUSH);
        if (isLeg)
            for (const Ref<BoneFollower>& leg : legs) Break(leg);
    }

private:
    static constexpr float VIEW_HEIGHT = 380, SPEED = 460;  // SPEED: of the mobile home, in units per second
    static constexpr int BEHIND_HOME = 59;

    // The middle between his body and his head: both should be in view.
    Vector3 VictimCenter() const { return (Body()->Position() + Head()->Position()) / 2.f; }
    // The camera follows him, as he slides far.
    Routine FollowVictim() {
        constexpr float SECONDS = 0.9f, STEP = 0.1f, LATE = 0.35f;
        for (float time = 0; time < SECONDS; time += STEP) {
            Frame(VIEW_HEIGHT, VictimCenter(), LATE);
            co_await Seconds(STEP);
        }
    }
    // The home rolls on to his head, which sits up and sees it come.
    Routine RollToHead(Ref<SceneObject> home, Ref<SceneObject> head) {
        constexpr float HIGH = 40, SITS_UP = 0.25f;
        Renderer::SetOrderRecursively(*head, BEHIND_HOME);
        const Vector3 ground = FloorAt(head->Position().x), place(ground.x, home->Position().y, 0);
        Frame(VIEW_HEIGHT, ground);
        Light(home);
        head->SetLocalScale({home->Position().x < ground.x ? -1.f : 1.f, 1, 1});  // it looks at the home
        Victim().PlayVoice("gasp");
        StartRoutine(Toss(head, ground + Vector3(0, ChinHeight(head), 0), HIGH, 0, SITS_UP));
        co_await MoveTo(home, place, std::abs(place.x - home->Position().x) / SPEED, Ease::Linear);
    }
    // The home coughs, and his head comes out of the chimney.
    Routine CoughUpHead(Ref<SceneObject> home, Ref<SceneObject> head) {
        constexpr float SWELL = 0.07f, COUGH = 0.45f, FLIES = 0.5f, HIGH = 130, STUCK = 8;
        static constexpr Vector3 CHIMNEY{-10, 51, 0};
        if (!head) co_return;
        head->SetActive(false);
        const Vector3 size = home->LocalScale(), top = home->PointToWorld(CHIMNEY);
        Sounds::Play("balloon_puff", {.pitch = 0.6f});
        Tween::Run(home, COUGH, [=](float t) {
            home->SetLocalScale(size * Vector3(1, 1 + SWELL * std::sin(4 * PI * t), 1));
        });
        co_await Seconds(COUGH);
        Sounds::PlayAudioWithKey("fatality_pop");
        Effect("effects/Dust", top);
        head->SetActive(true);
        head->SetLocalAngle(0);
        head->SetPosition(top);
        Renderer::SetOrderRecursively(*head, BEHIND_HOME);
        EndSoon();
        co_await Toss(head, top + Vector3(0, ChinHeight(head) - STUCK, 0), HIGH, 1, FLIES);
        Sounds::PlayAudioWithKey("weapon_hit_soft");
    }
    // Only his boots look out from under the home, toes up.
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
