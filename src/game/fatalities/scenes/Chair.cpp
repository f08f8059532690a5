// The shooter falls from above with his chair, and sits down.

#include "game/characters/Character.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

class FatalityFoldingChair : public FatalityBase {
    FIELDS(FatalityFoldingChair, FatalityBase, delayBeforeStart, bloodEffectMultiplier, smokeEffectBlueprint,
           flashOffset, tavrekfallOffset, standUpDelay, tavrekFallingSound, bodyPartsAppearDelay)
protected:
    Routine Play(CollisionInfo blow) override {
        Announce();
        Victim().ApplyCharacterRagdoll(false);
        Victim().TakeBlow(blow);
        Collapse();  // he lies, or nobody could sit down on him
        Frame(480);
        co_await Seconds(delayBeforeStart);
        AudioManager::PlayAudioWithKey(tavrekFallingSound);
        const float aside = Actor().IsFlipped() ? -tavrekfallOffset : tavrekfallOffset;
        Actor().Object().SetPosition(Floor(Body()->Position().x - Victim().Position().x + aside));
        co_await Act(Actor().SkeletonAnimation(), "tav_rek_fatality",
                     {{"Down_Fight", [this] { StartRoutine(Flatten()); }}});
        for (float way : {-flashOffset.x, flashOffset.x})
            Effect(smokeEffectBlueprint, nullptr, Actor().Position() + Vector3(way, 0, 0));
        AudioManager::PlayAudioWithKey("arrow_firework_main_explosion");
        Cheer();
        co_await Seconds(standUpDelay);
        Actor().PlayStandUpAnimation();
    }

private:
    Routine Flatten() {
        AudioManager::PlayAudioWithKey("pickaxe_fatality_explode");
        HideBody();
        Ref<FatalityEffect> effects = Effects();
        const CharacterType build = Victim().CharacterType();
        effects->EmitBrainEffect(build, &Object(), Head()->Position() + flashOffset, 0);
        for (int i = 0; i < bloodEffectMultiplier; ++i)
            effects->EmitGutsEffect(build, &Object(), Body()->Position(), Body()->Object().Angle());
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
