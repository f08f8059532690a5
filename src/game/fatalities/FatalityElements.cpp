/*
 * Runs the finishing scenes in which an element kills the victim. The shared course starts a death
 * clip, hangs particle effects on chosen bones and sets a timer that calls TakeBody, where each
 * element shows its own effect and hides the body. Ice goes a longer way: its TakeBody stops the
 * clip, and a second timer shatters and hides the victim. The bone effects are kept in one list,
 * filled at the start and emptied by StopFatality.
 */
#include "game/fatalities/FatalityElements.h"

#include "game/world/EffectsManager.h"
#include "sound/AudioManager.h"
#include "utils/Scheduler.h"

REGISTER(FatalityAcid)
REGISTER(FatalityElectricity)
REGISTER(FatalityFire)
REGISTER(FatalityFreeze)

static constexpr float BEFORE_CLIP_ENDS = 0.2f;

void BoneParticleSystem::Describe(Class<BoneParticleSystem>& c) {
    c.Field("boneName", &BoneParticleSystem::boneName);
    c.Field("particleEffectBlueprint", &BoneParticleSystem::particleEffectBlueprint);
}

void FatalityElement::Describe(Class<FatalityElement>& c) {
    c.Extends<FatalityBase>();
    c.Field("boneSystems", &FatalityElement::boneSystems);
}

void FatalityElement::StartFatality(CollisionInfo& info) {
    if (isActive) return;
    FatalityBase::StartFatality(info);
    StartAnimation(Clip());
    After(SecondsToLive(), [this] { TakeBody(); });
    PlayBoneSystems();
}

float FatalityElement::SecondsToLive() const {
    // A clip of 3 seconds gives 2.8, so that the body is taken before AnimationEnd hands it to the
    // ragdoll.
    return Manager().CharacterAnimation()->DurationOf(Clip()) - BEFORE_CLIP_ENDS;
}

void FatalityElement::StopFatality() {
    FatalityBase::StopFatality();
    StopAnimation();
    for (const Ref<SceneObject>& effect : std::exchange(particleSystems, {}))
        if (effect) EffectsManager::StopEffect(effect);
}

void FatalityElement::AnimationEnd(const std::string&) {
    Wound();
    Victim().StartDefaultAnimation();
    Victim().ApplyCharacterRagdoll(false);
}

void FatalityElement::PlayBoneSystems() {
    // An entry whose bone isn't found is skipped.
    for (const BoneParticleSystem& system : boneSystems)
        if (Ref<SceneObject> bone = Manager().GetBone(system.boneName)) {
            particleSystems.push_back(
                EffectsManager::Instance()->CreateEffect(system.particleEffectBlueprint, bone));
            FatalityEffect::Light(particleSystems.back());
        }
}

void FatalityElement::Show(Effect effect) {
    if (Ref<FatalityEffect> effects = Effects())
        ((*effects).*effect)(Victim().CharacterType(), &Object(), Manager().CharacterAnimation()->Position(),
                             Object().Angle());
}

// --- Acid

void FatalityAcid::PlayFatalityStartSound() {
    FatalityBase::PlayFatalityStartSound();
    AudioManager::PlayAudioWithKey("fatality_acid");
    if (Victim().CharacterVoiceType() == CharacterVoiceType::ManNormal)
        AudioManager::PlayAudioWithKey("fatality_acid_normal_man");
}
void FatalityAcid::TakeBody() {
    Show(&FatalityEffect::EmitAcidEffect);
    HideBody();
}

// --- Electricity

void FatalityElectricity::StartFatality(CollisionInfo& info) {
    // Tested here too: the base method would return by itself, but the steps after it would run
    // again.
    if (isActive) return;
    FatalityElement::StartFatality(info);
    Victim().StartElectricityEffect();
}
void FatalityElectricity::PlayFatalityStartSound() {
    FatalityBase::PlayFatalityStartSound();
    AudioManager::PlayAudioWithKey("fatality_electricity");
}
void FatalityElectricity::TakeBody() {
    Show(&FatalityEffect::EmitShockEffect);
    HideBody();
    Victim().StopElectricityEffect(0);
}

// --- Fire

void FatalityFire::StartFatality(CollisionInfo& info) {
    if (isActive) return;
    FatalityElement::StartFatality(info);
    Wound();  // scorched from the first moment
}
void FatalityFire::PlayFatalityStartSound() {
    AudioManager::PlayAudioWithKey("fatality_fire_start");
    AudioManager::PlayAudioWithKey("fatality_fire_main");
    if (Victim().CharacterVoiceType() == CharacterVoiceType::ManBeefy)
        AudioManager::PlayAudioWithKey("fatality_fire_beefy_man");
    // The base method isn't called here, so the crowd has to be asked for directly.
    PlayCrowdHappySound();
}
void FatalityFire::TakeBody() {
    Show(&FatalityEffect::EmitFireEffect);
    HideBody();
}

// --- Freeze

void FatalityFreeze::Describe(Class<FatalityFreeze>& c) {
    c.Extends<FatalityElement>();
    c.Field("freezeExplodeDelay", &FatalityFreeze::freezeExplodeDelay);
}

void FatalityFreeze::StartFatality(CollisionInfo& info) {
    if (isActive) return;
    FatalityElement::StartFatality(info);
    // Reads the list that the base method has just filled. Without bone effects there is no ice to
    // wait for, and the updates run from the start.
    isFreezing = !particleSystems.empty();
    AudioManager::PlayAudioWithKey("frozen_spear_fatality_start_1");
    AudioManager::PlayAudioWithKey("frozen_spear_fatality_start_2");
    auto silence = [] { AudioManager::StopAudioWithKey("frozen_spear_fatality_start_2", 0.5f); };
    Scheduler::Instance()->CallMethodWithDelay(this, silence, 1, false);
}

// As long as a grenade takes to kill.
float FatalityFreeze::SecondsToLive() const {
    return Manager().CharacterAnimation()->DurationOf(FatalityManager::DEATH_GRENADE);
}

void FatalityFreeze::UpdateFatality(float deltaTime) {
    // Holds back the updates until TakeBody or StopFatality clears the flag.
    if (!isFreezing) FatalityElement::UpdateFatality(deltaTime);
}

void FatalityFreeze::TakeBody() {
    // The clip stops, so the victim stands still in his last pose. AnimationEnd does nothing in
    // this class, so the ragdoll waits for Shatter.
    StopAnimation();
    isFreezing = false;
    AudioManager::PlayAudioWithKey("frozen_spear_fatality_freeze");
    Show(&FatalityEffect::EmitFreezeEffect);
    After(freezeExplodeDelay, [this] { Shatter(); });
}

void FatalityFreeze::Shatter() {
    for (int sound = 1; sound <= 5; ++sound)
        AudioManager::PlayAudioWithKey(Format("frozen_spear_fatality_explode_{0}", sound));
    // Names the base class, because this class overrides the method to be silent.
    FatalityBase::PlayCrowdHappySound();
    Victim().StartDefaultAnimation();
    Victim().ApplyCharacterRagdoll(false);
    HideBody();
}

void FatalityFreeze::StopFatality() {
    // A scene stopped while the ice still grows would otherwise leave the next updates blocked.
    isFreezing = false;
    FatalityElement::StopFatality();
}
