#pragma once
// The victim is drawn into a hole in the air, and comes out in pieces.

#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

class FatalityHole : public FatalityBase {
    FIELDS(FatalityHole, FatalityBase, delayBeforeStart, holeEffectBlueprint, bloodEffectMultiplier)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float BEFORE_CLIP_ENDS = 0.2f, WHERE_HE_SHRINKS = 36;
        PlayDrum();
        for (const char* sound :
             {"turtle_shell_activation", "magic_arrow_activation_1", "magic_arrow_fatality_2"})
            Sounds::PlayAudioWithKey(sound);
        Own(Effect(holeEffectBlueprint, Stage(), AboveHead(WHERE_HE_SHRINKS)));
        const float seconds = PlayDeath(FatalityManager::DEATH_HOLE) - BEFORE_CLIP_ENDS;
        const float inside = std::max(delayBeforeStart - seconds - 2 * BEFORE_CLIP_ENDS, 0.f);
        co_await Seconds(seconds);
        Sounds::StopAudioWithKey("magic_arrow_fatality_2", 0.1f);  // the suction ends: the victim is inside
        HideBody();
        Shake(inside, 4);  // the hole chews on the victim
        co_await Seconds(inside / 2);
        Sounds::PlayAudioWithKey("magic_arrow_fatality_1");
        co_await Seconds(inside / 2);
        co_await CrashCharacter();
    }
    virtual Routine CrashCharacter() {
        Sounds::PlayAudioWithKey("turtle_shell_activation");
        Sounds::PlayAudioWithKey("frozen_spear_fatality_explode_4", 0.5f);
        Gore(Head());
        Gore(Body());
        MoreGuts(bloodEffectMultiplier - 1);
        Shake(1, 5);
        co_await Seconds(0.1f);
        Cheer();
    }
    int BloodEffects() const { return bloodEffectMultiplier; }

    AssetLink holeEffectBlueprint;

private:
    float delayBeforeStart = 5;  // seconds until the victim comes out
    int bloodEffectMultiplier = 5;
};
