/*
 * Plays a row of geysers, then sends up a shark that bites the victim and belches out his head.
 * Play sets up the props and hands the shark to Belch when its eating animation is over. What
 * happens during the animations hangs on cues, named events that call Bite or the lambda in Belch.
 * The second bite hides the body, and the head is taken once the eating is over.
 */
#include "engine/render/Particles.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// The ground bubbles, and a shark comes up and eats the victim. It keeps his head for later.
class FatalityCandyTrident : public FatalityBase {
    FIELDS(FatalityCandyTrident, FatalityBase, explodeDelay, bigSharkBlueprint, waterEffectBlueprint,
           geyserDelay, gayserEffectsCount, gayserEffectLength, gayserEffectBlueprint, gayserShakeDuration,
           gayserShakeAmplitude)
protected:
    Routine Play(CollisionInfo) override {
        PlayDrum();
        Pose("scare");
        co_await Seconds(geyserDelay);
        Frame(480);
        PlayLoop("candy_trident_bubbles");
        Shake(gayserShakeDuration, gayserShakeAmplitude);
        std::vector<Ref<SceneObject>> geysers;
        // The row is centred on Floor(0). With three geysers at a length of 100 the offsets are
        // -100, 0 and 100; with four they are -150, -50, 50 and 150, which needs the division in
        // floats.
        for (int i = 0; i < gayserEffectsCount; ++i)
            geysers.push_back(
                Own(Effect(gayserEffectBlueprint, nullptr,
                           Floor(gayserEffectLength * (float(i) - float(gayserEffectsCount - 1) / 2)))));
        co_await Seconds(explodeDelay);
        for (const Ref<SceneObject>& geyser : geysers)
            if (geyser) geyser->Get<ParticleEffect>()->Stop();
        constexpr float BRISK = 1.25f;
        Ref<SceneObject> shark = LeaveProp(bigSharkBlueprint, Floor());
        Ref<Skeleton> jaws = shark->GetBelow<Skeleton>();
        jaws->speed = BRISK;
        jaws->AttachRenderer(jaws->Slot("seat"), Manager().CharacterAnimation());
        PlayDeath("fatality_small_shark");
        Sounds::PlayAudioWithKey("candy_trident_shark_jump");
        Effect(waterEffectBlueprint, nullptr, Floor());
        // The cue captures this by reference. That works because the routine awaits the animation,
        // which keeps the counter alive meanwhile.
        int bites = 0;
        const Cues cues = {{"Contact", [] { Sounds::PlayAudioWithKey("candy_trident_shark_bite"); }},
                           {"Omnomnom", [this, &bites] { Bite(++bites); }}};
        co_await PlayAnimation(jaws, "fatality_small_shark", cues);
        co_await Belch(shark);
    }

private:
    // The shark belches up his head, and keeps it on its fork for later.
    Routine Belch(Ref<SceneObject> shark) {
        constexpr float THROAT = 190, UP = 90, FLIES = 0.45f, PROUD = 0.2f, SIZE = 1.4f;
        static constexpr Vector3 TINES{10, 130, 0};
        Ref<Skeleton> jaws = shark->GetBelow<Skeleton>();
        Ref<SceneObject> head = TakeHead(), fork = CreateBoneAnchor(jaws, "fin_r");
        if (head) head->SetActive(false);
        // The target is worked out once, when the cue fires, so the head flies to where the fork
        // was at that moment. The animation should last at least FLIES seconds beyond the cue,
        // since Wear follows as soon as it ends.
        const Cues cues = {{"Belch", [this, head, fork] {
                                Sounds::PlayAudioWithKey("belch");
                                Effect("effects/BurstBones", Floor() + Vector3(0, THROAT, 0));
                                Shake(0.3f, 8);
                                ShowBrutalityEffect();
                                if (!head) return;
                                head->SetActive(true);
                                head->SetLocalScale(Vector3(SIZE));
                                head->SetPosition(Floor() + Vector3(0, THROAT, 0));
                                StartRoutine(Toss(head, fork->PointToWorld(TINES), UP, 1, FLIES));
                            }}};
        co_await PlayAnimation(jaws, "belch", cues);
        Sounds::PlayAudioWithKey("weapon_hit_soft");
        Wear(fork, head, TINES, SIZE);
        co_await Seconds(PROUD);
        EndSoon();
    }
    // The first bite draws blood and returns. From the second on, the body goes limp, spills and
    // is hidden.
    void Bite(int number) {
        if (number == 1) return Blood(Body(), Body()->Position(), 0);
        Sounds::PlayAudioWithKey("candy_trident_shark_bite");
        GoLimp();
        Spill();
        HideBody();
        Shake(0.5f, 14);
        Cheer();
    }

    float explodeDelay = 0;  // seconds from the first bubbles to the shark
    Ref<SceneObject> bigSharkBlueprint;
    AssetLink waterEffectBlueprint;
    float geyserDelay = 1;
    int gayserEffectsCount = 0;
    float gayserEffectLength = 100;
    AssetLink gayserEffectBlueprint;
    float gayserShakeDuration = 0, gayserShakeAmplitude = 0;
};
REGISTER(FatalityCandyTrident)
