/*
 * Runs two finishing scenes by the clock. The hole scene queues its steps at the start: the victim
 * plays a death clip, is hidden, and later comes out as gore. The pulse scene works from update to
 * update: the start gives the chosen body parts a clock each, the update swells them along a
 * curve, and a part whose clock runs out shrinks to nothing and explodes. Both hold back the crowd
 * until the gore comes.
 */
#include "game/fatalities/FatalityTimed.h"

#include "engine/core/Random.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/EffectsManager.h"
#include "sound/AudioManager.h"
#include "utils/Scheduler.h"

REGISTER(FatalityHole)
REGISTER(FatalityPulse)

// --- Hole

void FatalityHole::Describe(Class<FatalityHole>& c) {
    c.Extends<FatalityBase>();
    c.Field("delayBeforeStart", &FatalityHole::delayBeforeStart);
    c.Field("holeEffectBlueprint", &FatalityHole::holeEffectBlueprint);
    c.Field("bloodEffectMultiplier", &FatalityHole::bloodEffectMultiplier);
}

void FatalityHole::StartFatality(CollisionInfo& info) {
    constexpr float BEFORE_CLIP_ENDS = 0.2f;
    if (isActive) return;
    FatalityBase::StartFatality(info);
    StartAnimation(FatalityManager::DEATH_HOLE);
    const float seconds = Manager().CharacterAnimation()->DurationOf(FatalityManager::DEATH_HOLE);
    // With a clip of 2 seconds and a delayBeforeStart of 5, this passes 1.8 and 2.8.
    TimedTaskAnimationFinished(seconds - BEFORE_CLIP_ENDS, delayBeforeStart - seconds - BEFORE_CLIP_ENDS);
}

void FatalityHole::TimedTaskAnimationFinished(float delayAnimation, float delayFatalityEffect) {
    OpenHole();
    AudioManager::PlayAudioWithKey("turtle_shell_activation");
    AudioManager::PlayAudioWithKey("magic_arrow_activation_1");
    AudioManager::PlayAudioWithKey("magic_arrow_fatality_2");
    auto silence = [] { AudioManager::StopAudioWithKey("magic_arrow_fatality_2", 0); };
    Scheduler::Instance()->CallMethodWithDelay(this, silence, delayFatalityEffect, false);

    After(delayAnimation, [this] { HideBody(); });
    After(delayAnimation + 1, [] { AudioManager::PlayAudioWithKey("magic_arrow_fatality_1"); });
    // Counted from the start, like the steps above. The minimum of 1 keeps the crash from coming
    // before the sound above when the clip fills most of the delay: 1.8 and 2.8 give 4.6, but 4.3
    // and 0.3 give 5.3.
    After(delayAnimation + std::max(delayFatalityEffect, 1.f), [this] { CrashCharacter(); });
}

void FatalityHole::OpenHole() {
    // Without a blueprint or a head collider no hole appears, but the sounds and later steps still
    // run.
    if (holeEffectBlueprint.IsEmpty() || !Victim().HeadCollider()) return;
    Ref<Level> level = Manager().GetLevel();
    holeEffect = EffectsManager::Instance()->CreateEffect(
        holeEffectBlueprint, level ? &level->Object() : nullptr, Victim().HeadCollider()->Position(), {});
    FatalityEffect::Light(holeEffect);
}

void FatalityHole::CrashCharacter() {
    AudioManager::PlayAudioWithKey("turtle_shell_activation");
    AudioManager::PlayAudioWithKey("frozen_spear_fatality_explode_4", 0.5f);
    HideBody();
    Gore(Head());
    Gore(Body());
    // The default multiplier of 5 adds four bursts of guts here; 1 or less adds none.
    if (Ref<FatalityEffect> effects = Effects(); effects && Body())
        for (int more = 1; more < bloodEffectMultiplier; ++more)
            effects->EmitGutsEffect(Victim().CharacterType(), &Object(), Body()->Position(),
                                    Body()->Object().Angle());
    Shake(1, 5);
    // Names the base class because the override in this class is empty and would keep the crowd
    // silent.
    After(0.1f, [this] { FatalityBase::PlayCrowdHappySound(); });
}

void FatalityHole::StopFatality() {
    FatalityBase::StopFatality();
    StopAnimation();
    Scene::Destroy(std::exchange(holeEffect, nullptr));
}

// --- Pulse

void FatalityPulse::Describe(Class<FatalityPulse>& c) {
    c.Extends<FatalityBase>();
    c.Field("pulseCurve", &FatalityPulse::pulseCurve);
    c.Field("timePulse", &FatalityPulse::timePulse);
    c.Field("randomDelay", &FatalityPulse::randomDelay);
    c.Field("pulseParts", &FatalityPulse::pulseParts);
}

void FatalityPulse::StartFatality(CollisionInfo& info) {
    if (isActive) return;
    FatalityBase::StartFatality(info);
    Victim().ApplyCharacterRagdoll(false);
    // Clocks start between -randomDelay and 0, so that the parts swell out of step: with a
    // randomDelay of 0.5 and a timePulse of 1, they burst about 1 to 1.5 seconds after the start.
    for (const Ref<BoneFollower>& bone : Manager().GetUtilityBones(pulseParts))
        if (bone) currentPartsUpdate.push_back({bone, -Random().Number(0, randomDelay)});
}

void FatalityPulse::PlayFatalityStartSound() {
    FatalityBase::PlayFatalityStartSound();
    AudioManager::PlayAudioWithKey("fatality_pulse");
}

void FatalityPulse::UpdateFatality(float deltaTime) {
    FatalityBase::UpdateFatality(deltaTime);
    if (!isActive) return;
    std::vector<Ref<BoneFollower>> burst;
    for (BoneInfo& part : currentPartsUpdate) {
        part.currentTime += deltaTime;
        // Testing for the end first means that the curve is read only between 0 and 1, and that a
        // timePulse of 0 is never a divisor.
        if (part.currentTime >= timePulse)
            burst.push_back(part.bone);
        else if (part.currentTime > 0)
            Scale(part.bone, pulseCurve.At(part.currentTime / timePulse));
    }
    // Removes the same parts that were collected above, before they explode: ExplodePart is
    // virtual and calls other objects, so it runs when nothing walks this list any more.
    std::erase_if(currentPartsUpdate, [this](const BoneInfo& part) { return part.currentTime >= timePulse; });
    for (const Ref<BoneFollower>& bone : burst) {
        Scale(bone, 0);  // nothing is left of it
        ExplodePart(bone);
    }
}

void FatalityPulse::Scale(const Ref<BoneFollower>& bone, float scale) {
    Ref<Skeleton> puppet = Manager().CharacterAnimation();
    if (bone) puppet->SetBoneScale(puppet->Bone(bone->BoneName()), Vector2(scale));
}

void FatalityPulse::ExplodePart(const Ref<BoneFollower>& bone) {
    Ref<FatalityEffect> effects = Effects();
    if (!bone || !effects) return;
    const CharacterType type = Victim().CharacterType();
    effects->EmitExplodeEffect(type, &Object(), bone->Position(), bone->Object().Angle());
    if (bone == Head() && Body()) {
        CreateBloodEffects();
        effects->EmitBrainEffect(type, &Object(), Body()->Position(), Body()->Object().Angle());
        effects->EmitGutsEffect(type, &Object(), bone->Position(), bone->Object().Angle());
        effects->EmitBrain(&Object(), bone->Position(), {0, 1, 0});
        effects->EmitGuts(&Object(), bone->Position(), {0, -1, 0});
        Wound();
    }
    // The first burst sets the flag, so the parts that follow don't start the cheer again.
    if (!std::exchange(shouldCrowdHappySoundPlay, true)) FatalityBase::PlayCrowdHappySound();
    Ref<Level> level = Manager().GetLevel();
    if (Ref<WeaponGeneral> weapon = level ? level->ActiveWeapon() : nullptr) weapon->RemoveFromCharacter();
}

void FatalityPulse::CreateBloodEffects() {
    Blood(Body(), Body()->Position(), Body()->Object().Angle());
}

void FatalityPulse::StopFatality() {
    FatalityBase::StopFatality();
    // StartFatality only appends, so parts left here would pulse again in the next scene.
    currentPartsUpdate.clear();
}
