#pragma once
// Parts of the victim swell until they burst. He stays on his feet for as long as he has his head.

#include "engine/core/Clock.h"
#include "engine/core/Curve.h"
#include "engine/core/Random.h"
#include "game/fatalities/FatalityBase.h"
#include "game/weapons/WeaponGeneral.h"
#include "sound/Sounds.h"

class FatalityPulse : public FatalityBase {
    FIELDS(FatalityPulse, FatalityBase, pulseCurve, timePulse, randomDelay, pulseParts)
protected:
    Routine Play(CollisionInfo) override {
        PlayDrum();
        Sounds::PlayAudioWithKey("fatality_pulse");
        Victim().ApplyCharacterRagdoll(false);
        Ref<RigidBody> trunk = BodyOf(Body());
        if (trunk) trunk->SetKinematic(true);
        // Each bone with the seconds since its pulse began; negative while it waits.
        std::vector<std::pair<Ref<BoneFollower>, float>> swelling;
        for (const Ref<BoneFollower>& bone : Manager().GetUtilityBones(pulseParts))
            if (bone) swelling.emplace_back(bone, -DelayOf(bone));
        while (!swelling.empty()) {
            co_await NextPhysicsStep();
            for (auto& [bone, now] : swelling) {
                now += Clock::STEP;
                if (now > 0) Resize(bone->BoneName(), now < timePulse ? pulseCurve.At(now / timePulse) : 0);
                if (now < timePulse) continue;
                ExplodePart(bone);
                Cheer();
            }
            std::erase_if(swelling, [this](const auto& part) { return part.second >= timePulse; });
        }
        if (trunk) trunk->SetKinematic(false);
    }
    // Returns the seconds until this part starts to swell. The head comes last.
    virtual float DelayOf(const Ref<BoneFollower>& bone) {
        return bone == Head() ? randomDelay : Random().Number(0, randomDelay);
    }
    virtual void ExplodePart(const Ref<BoneFollower>& bone) {
        Ref<FatalityEffect> effects = Effects();
        if (!effects) return;
        const CharacterType type = Victim().CharacterType();
        Sounds::PlayAudioWithKey("fatality_pop");
        effects->EmitExplodeEffect(type, &Object(), bone->Position(), bone->Object().Angle());
        if (bone == Head()) {
            CreateBloodEffects();
            effects->EmitBrainEffect(type, &Object(), Body()->Position(), Body()->Object().Angle());
            effects->EmitGutsEffect(type, &Object(), bone->Position(), bone->Object().Angle());
            effects->EmitBrain(&Object(), bone->Position(), {0, 1, 0});
            effects->EmitGuts(&Object(), bone->Position(), {0, -1, 0});
            Wound();
        }
        if (Ref<WeaponGeneral> weapon = ThrownWeapon()) weapon->RemoveFromCharacter();
    }

    virtual void CreateBloodEffects() { Blood(Body(), Body()->Position(), Body()->Object().Angle()); }

    float LongestDelay() const { return randomDelay; }
    float PulseSeconds() const { return timePulse; }

private:
    Curve pulseCurve;  // size of a part over its pulse
    float timePulse = 1, randomDelay = 0;
    FatalityParts pulseParts = FatalityParts::None;
};
