// The shooter falls from above with his chair, and sits down. An arm gives up, three times, a little late.

#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

class FatalityFoldingChair : public FatalityBase {
    FIELDS(FatalityFoldingChair, FatalityBase, delayBeforeStart, bloodEffectMultiplier, smokeEffectBlueprint,
           flashOffset, tavrekfallOffset, standUpDelay, tavrekFallingSound, bodyPartsAppearDelay)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float BRISK = 1.6f;
        Announce();
        Victim().ApplyCharacterRagdoll(false);
        Victim().TakeBlow(blow);
        Collapse();  // he lies, or nobody could sit down on him
        Frame(480);
        co_await Seconds(delayBeforeStart);
        AudioManager::PlayAudioWithKey(tavrekFallingSound);
        const float aside = Actor().IsFlipped() ? -tavrekfallOffset : tavrekfallOffset;
        Actor().Object().SetPosition(FloorAt(Body()->Position().x + aside));
        Actor().SkeletonAnimation()->speed = BRISK;
        co_await Act(Actor().SkeletonAnimation(), "tav_rek_fatality",
                     {{"Down_Fight", [this] { StartRoutine(Flatten()); }}});
        for (float way : {-flashOffset.x, flashOffset.x})
            Effect(smokeEffectBlueprint, nullptr, Actor().Position() + Vector3(way, 0, 0));
        AudioManager::PlayAudioWithKey("arrow_firework_main_explosion");
        AudioManager::PlayAudioWithKey("frozen_spear_fatality_explode_4", 0.5f);
        Cheer();
        co_await Seconds(standUpDelay);
        Actor().SkeletonAnimation()->speed = 1;
        co_await TapOut(Actor().IsFlipped() ? -1.f : 1.f);
        Actor().PlayStandUpAnimation();
        Curtain();
    }

private:
    // Flat on the ground, as the rules want it.
    Routine TapOut(float side) {
        constexpr float ASIDE = 180, HEIGHT = 330, SIZE = 1.4f, LOW = 16, UP = 48, LIFTS = 0.17f,
                        SLAPS = 0.07f, BELL = 0.35f, COUNTS = 0.2f, CHIN = 66, CHEEK = 30;
        constexpr int TIMES = 3;
        Frame(HEIGHT, side * ASIDE / 2);
        Ref<SceneObject> arm = CutOut("arm_r");
        if (!arm) co_return;
        arm->SetLocalScale({side * SIZE, SIZE, 1});
        arm->SetLocalAngle(0);
        const Vector3 under = FloorAt(Actor().Position().x);
        arm->SetPosition(under + Vector3(side * ASIDE, LOW, 0));
        if (Ref<SceneObject> head = TakeHead()) {
            head->SetPosition(under + Vector3(side * CHIN, CHEEK, 0));
            head->SetAngle(-side * 90);
        }
        Unfold(arm);
        co_await Seconds(BELL);
        for (int i = 0; i < TIMES; ++i) {
            co_await Turn(arm, side * UP, LIFTS, Ease::OutQuad);
            co_await Turn(arm, 0, SLAPS, Ease::InQuad);
            AudioManager::PlayAudioWithKey("weapon_hit_soft");
            Effect("effects/Dust", arm->Position() + Vector3(side * ASIDE, -LOW, 0));
            Shake(SLAPS, 5);
            co_await Seconds(COUNTS);
        }
        AudioManager::PlayAudioWithKey("knockout");
        co_await Seconds(BELL);
    }
    Routine Flatten() {
        AudioManager::PlayAudioWithKey("pickaxe_fatality_explode");
        HideBody();
        Ref<FatalityEffect> effects = Effects();
        effects->EmitBrainEffect(Victim().CharacterType(), &Object(), Head()->Position() + flashOffset, 0);
        MoreGuts(bloodEffectMultiplier);
        Shake(1, 5);
        co_await Seconds(bodyPartsAppearDelay);
        effects->EmitBrain(&Object(), Head()->Position(), {0, 1, 0});
        effects->EmitGuts(&Object(), Body()->Position(), {0, 1, 0});
    }

    float delayBeforeStart = 3;
    int bloodEffectMultiplier = 5;
    AssetLink smokeEffectBlueprint;
    Vector3 flashOffset{0};        // of the smoke to both sides, and of the burst from the head
    float tavrekfallOffset = -50;  // so far beside the victim he comes down
    float standUpDelay = 0;
    std::string tavrekFallingSound;
    float bodyPartsAppearDelay = 0.2f;
};
REGISTER(FatalityFoldingChair)
