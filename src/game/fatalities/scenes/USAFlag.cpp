/*
 * Drives a flag into the floor while the victim is hurled up and burst, then tosses his head onto
 * it and lowers it. Play keeps the hit and hands over to the base scene; StrikeVictim starts two
 * routines side by side, PlantFlag and LaunchFireworks. They meet again at the flag: it has to
 * stand still before PutHeadOnFlag aims at it.
 */
#include "game/fatalities/Falling.h"
#include "sound/Sounds.h"

// A sound, played after `time` seconds.
struct SoundElement {
    std::string soundName;
    float time = 0;
    RECORD(SoundElement, soundName, time)
};

// The victim bursts as fireworks, and his head lands on a flag: a great day for him. Then the flag is lowered
// to half-mast.
class FatalityUSAFlag : public FatalitySatelite {
    FIELDS(FatalityUSAFlag, FatalitySatelite, jumpForce, fireworksDelay, fireworksEffectBlueprint, sounds)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float VIEW_HEIGHT = 480;
        Pose("finish_him");
        Frame(VIEW_HEIGHT);
        weaponHit = hit;
        co_await FatalitySatelite::Play(hit);
    }
    void Launch() override {
        FatalitySatelite::Launch();
        KeepUpright();
        if (Victim().IsFlipped()) TurnRound(Satelite());  // the cloth points to where the victim looks
    }
    // Keeps the base's vertical speed and drops the sideways part.
    Vector3 LaunchVelocity() const override { return {0, FatalitySatelite::LaunchVelocity().y, 0}; }
    void StrikeVictim() override {
        Sounds::PlayAudioWithKey(WOOD);
        Shake(0.4f, 10);
        StartRoutine(PlantFlag());
        StartRoutine(LaunchFireworks());
    }

private:
    Routine PlantFlag() {
        constexpr float SECONDS = 0.12f;
        Satelite()->SetLayerRecursively("CharacterGuts");
        // Made kinematic so that physics does not pull against MoveTo.
        if (Ref<RigidBody> body = Satelite()->Get<RigidBody>()) body->SetKinematic(true);
        co_await MoveTo(Satelite(), Floor(), SECONDS, Ease::InQuad);
        Sounds::PlayAudioWithKey("weapon_ground_pierce");
    }
    Routine LaunchFireworks() {
        constexpr float CLOSER = 430, ASIDE = 100;
        GoLimp();
        Hurl({0, jumpForce, 0});
        co_await Seconds(fireworksDelay);
        Light(Satelite());
        // Times all count from this loop, not from the sound before. The body's place is copied
        // now, because the body bursts below. The first firework goes off in the middle, the next
        // at +210, then -210, then +210 again.
        for (std::size_t i = 0; i < sounds.size(); ++i)
            After(sounds[i].time, [this, i, sky = Body()->Position()] {
                constexpr float WIDE = 210;
                Sounds::PlayAudioWithKey(sounds[i].soundName);
                Effect(fireworksEffectBlueprint, nullptr,
                       sky + Vector3(i ? WIDE * (i % 2 ? 1 : -1) : 0, 0, 0));
            });
        Victim().stuck.DropFromBody();
        BurstOpen();
        Shake(0.5f, 10);
        if (TryCallStagehand()) co_return co_await PlayStagehand(weaponHit);
        Ref<SceneObject> head = TakeHead();
        if (Ref<RigidBody> trunk = BodyOf(Body())) trunk->SetKinematic(true);  // the burst trunk stays there
        KeepOnly(LIMBS);
        // The offset is in the flag's own space, so it turns with the flag.
        Frame(CLOSER, Satelite()->PointToWorld({ASIDE, 0, 0}));
        co_await PutHeadOnFlag(head);
    }
    Routine PutHeadOnFlag(Ref<SceneObject> head) {
        constexpr float FALLS = 0.5f, FLIES = 0.9f, SINKS = 1.1f;
        if (!head) co_return;
        Ref<Skeleton> flag = Satelite()->GetBelow<Skeleton>();
        Ref<SceneObject> emblem = CreateBoneAnchor(flag, "emblem");
        head->SetLocalAngle(0);
        // From the picture's centre to the head's origin. With the origin at x 100 and the centre
        // at 104 this is -4, so an emblem at 300 sends the origin to 296 and the centre to 300.
        const Vector3 middle = head->Position() - Vector3(head->GetBelow<Picture>()->Bounds().Center(), 0);
        co_await Toss(head, emblem->Position() + middle, 60, 1, FALLS);
        Sounds::PlayAudioWithKey("weapon_ground_paper");
        // From here the head follows the bone; otherwise it would hang in the air while the flag
        // sinks.
        head->SetParent(emblem);
        co_await Seconds(FLIES);
        flag->Play(0, "half_mast", false);
        Sounds::PlayAudioWithKey("slingshot_fatality_door_creak");
        co_await Seconds(SINKS);
        EndSoon();
    }

    float jumpForce = 0, fireworksDelay = 1;
    AssetLink fireworksEffectBlueprint;
    std::vector<SoundElement> sounds;
    // Kept from Play for PlayStagehand, as StrikeVictim gets no hit.
    CollisionInfo weaponHit;
};
REGISTER(FatalityUSAFlag)
