/*
 * A turkey that lays eggs in flight, and the eggs themselves; both explode once they hit
 * something. A tap only starts an animation, whose events then emit the egg, count it and block
 * further taps until the laying is over. At a hit, the base class names the receiver, the receiver
 * decides whether the finishing scene is delayed, and the weapon is disabled last.
 */
#include "engine/scene/Resources.h"
#include "engine/skeleton/Skeleton.h"
#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/weapons/Emission.h"
#include "game/weapons/ExplodeComponent.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/EffectsManager.h"
#include "sound/Sounds.h"
#include "utils/AssetLink.h"

// Delays the finishing scene until the feathers have settled.
static ExplosionOptions WithFatalityDelay(const Ref<ICollidable>& receiver, float fatalityDelay) {
    // Null if the receiver is missing or isn't a fighter; then there is no delay.
    Ref<Character> victim = receiver.As<Character>();
    return {.isFatalityStartedWithDelay = victim && victim->IsFinishHim, .fatalityDelay = fatalityDelay};
}

// Lays an egg at each tap. Explodes when it hits.
class Turkey : public WeaponGeneral {
public:
    FIELDS(Turkey, WeaponGeneral, eggsCount, eggVelocity, eggAngle, eggsSpawnRoot, trailSpawnRoot,
           turkeyAnimation, activationEffect, trailEffect, fatalityDelay)
    void Shoot() override {
        WeaponGeneral::Shoot();
        if (turkeyAnimation) turkeyAnimation->Play(0, "flight", true);
        Place(trailEffect, trailSpawnRoot);
    }
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        // Must come first, because the explosion's options depend on the receiver.
        Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
        ExplodeOnce(WithFatalityDelay(receiver, fatalityDelay));
        Disabled(true);
        return receiver;
    }
    void OnTapActivation() override {
        // The count goes up at the animation's Start event, not here. With an eggsCount of 3, taps
        // after the third egg do nothing.
        if (currentEggsCount >= eggsCount || isEggsSpawnActive || !turkeyAnimation) return;
        turkeyAnimation->Play(0, "flight_haste", false);
        // The hasty flight plays once, and the looping flight follows it.
        turkeyAnimation->Queue(0, "flight", true);
        Place(activationEffect, eggsSpawnRoot);
    }
    void OnEnable() override {
        WeaponGeneral::OnEnable();
        // A turkey that is enabled again starts with all its eggs.
        currentEggsCount = 0;
        isEggsSpawnActive = false;
        if (turkeyAnimation) Subscribe(turkeyAnimation->OnEvent, &Turkey::AnimationEvent);
    }

private:
    void AnimationEvent(const std::string& name) {
        // Handled before the check for IsActive, so that the end of an animation lifts the block
        // on taps even if the turkey is no longer active.
        if (name == "End") isEggsSpawnActive = false;
        if (name != "Start" || !IsActive()) return;
        isEggsSpawnActive = true;
        Sounds::PlayAudioWithKey("egg_create");
        if (CachedEmission()) emission->EmitObjects(level, eggsSpawnRoot->Position(), eggAngle, eggVelocity);
        // Counted even if there is no emission, so the limit also holds for the animation and its
        // sound.
        ++currentEggsCount;
    }
    void Place(const AssetLink& effect, const Ref<SceneObject>& at) {
        EffectsManager::Instance()->CreateEffect(effect, &Object(), at->Position(), {0, 0, at->Angle()});
    }

    int eggsCount = 0, currentEggsCount = 0;
    float eggVelocity = 0, eggAngle = 0;
    Ref<SceneObject> eggsSpawnRoot, trailSpawnRoot;
    Ref<Skeleton> turkeyAnimation;
    AssetLink activationEffect, trailEffect;
    float fatalityDelay = 0;
    bool isEggsSpawnActive = false;
};
REGISTER(Turkey)

// An egg of the turkey. Explodes when it hits.
class EmittedEgg : public WeaponGeneral {
public:
    FIELDS(EmittedEgg, WeaponGeneral, eggExplodeEffectBlueprint, fatalityDelay)
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
        // Passes the level's FXsTransform where the turkey passes itself, since the egg is
        // disabled a few lines below.
        EffectsManager::Instance()->CreateEffect(eggExplodeEffectBlueprint, level->FXsTransform(), Position(),
                                                 Vector3(0));
        ExplodeOnce(WithFatalityDelay(receiver, fatalityDelay));
        Disabled(true);
        return receiver;
    }

private:
    AssetLink eggExplodeEffectBlueprint;
    float fatalityDelay = 0;
};
REGISTER(EmittedEgg)
