#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// The ground bubbles, and dinner is served. One doesn't eat the head.
class FatalityCandyTrident : public FatalityBase {
    FIELDS(FatalityCandyTrident, FatalityBase, explodeDelay, bigSharkBlueprint, waterEffectBlueprint,
           geyserDelay, gayserEffectsCount, gayserEffectLength, gayserEffectBlueprint, gayserShakeDuration,
           gayserShakeAmplitude)
protected:
    Routine Play(CollisionInfo) override {
        Announce();
        Pose("scare");
        co_await Seconds(geyserDelay);
        Frame(560);
        Hum("candy_trident_bubbles");
        Shake(gayserShakeDuration, gayserShakeAmplitude);
        for (int i = 0; i < gayserEffectsCount; ++i)
            Own(Effect(gayserEffectBlueprint, nullptr,
                       Floor(gayserEffectLength * (float(i) - float(gayserEffectsCount - 1) / 2))));
        co_await Seconds(explodeDelay);
        constexpr float BRISK = 1.25f;
        Ref<SceneObject> shark = Bring(bigSharkBlueprint, Floor());
        Ref<Skeleton> jaws = shark->GetBelow<Skeleton>();
        jaws->speed = BRISK;
        jaws->DrawWith(jaws->Slot("seat"), Manager().CharacterAnimation());
        DeathClip("fatality_small_shark");
        AudioManager::PlayAudioWithKey("candy_trident_shark_jump");
        Effect(waterEffectBlueprint, nullptr, Floor());
        int bites = 0;
        const Cues cues = {{"Contact", [] { AudioManager::PlayAudioWithKey("candy_trident_shark_bite"); }},
                           {"Omnomnom", [this, &bites] { Bite(++bites); }}};
        co_await Act(jaws, "fatality_small_shark", cues);
        co_await Belch(shark);
    }

private:
    // Once more to the surface, with the manners of the sea. What comes up suits it.
    Routine Belch(Ref<SceneObject> shark) {
        constexpr float QUIET = 0.05f, THROAT = 190, BROW = 290, UP = 110, FLIES = 0.6f, PROUD = 0.1f,
                        SIZE = 1.3f;
        Ref<SceneObject> head = TakeHead();
        if (head) head->SetActive(false);
        shark->SetActive(false);
        co_await Seconds(QUIET);
        shark->SetActive(true);
        AudioManager::PlayAudioWithKey("candy_trident_shark_jump");
        Effect(waterEffectBlueprint, nullptr, Floor());
        const Cues cues = {{"Belch", [this, head] {
                                AudioManager::PlayAudioWithKey("joker_grenade_fatality_eat_finished");
                                Effect("effects/BurstBones", Floor() + Vector3(0, THROAT, 0));
                                Shake(0.3f, 8);
                                ShowBrutalityEffect();
                                if (!head) return;
                                head->SetActive(true);
                                head->SetLocalScale(Vector3(SIZE));
                                head->SetPosition(Floor() + Vector3(0, THROAT, 0));
                                StartRoutine(Toss(head, Floor() + Vector3(0, BROW, 0), UP, 1, FLIES));
                                After(FLIES / 2, [this] { Curtain(); });
                            }}};
        co_await Act(shark->GetBelow<Skeleton>(), "belch", cues);
        AudioManager::PlayAudioWithKey("weapon_hit_soft");
        co_await Seconds(PROUD);
        Curtain();
    }
    void Bite(int number) {
        if (number == 1) return Blood(Body(), Body()->Position(), 0);
        Limp();
        Spill();
        HideBody();
        Shake(0.5f, 14);
        Cheer();
    }

    float explodeDelay = 0;  // seconds of bubbles
    Ref<SceneObject> bigSharkBlueprint;
    AssetLink waterEffectBlueprint;
    float geyserDelay = 1;
    int gayserEffectsCount = 0;
    float gayserEffectLength = 100;
    AssetLink gayserEffectBlueprint;
    float gayserShakeDuration = 0, gayserShakeAmplitude = 0;
};
REGISTER(FatalityCandyTrident)
