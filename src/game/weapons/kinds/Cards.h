#pragma once
// The magician's cards. Each shows one of its faces.

#include "game/weapons/Emission.h"
#include "game/weapons/kinds/WaveFlight.h"

class ParticleEffect;

// Shows one of the drawing's faces and no other; an index out of range shows none.
void ShowFace(const Ref<Renderer>& drawing, const std::vector<std::string>& faces, int index);

// Weaves to its target and bursts there; a tap sends out small ones.
class Card : public WavingWeapon {
public:
    FIELDS(Card, WavingWeapon, possibleCards)
    void OnHitActivation() override { FullExplosion(); }
    void OnEnable() override;

protected:
    virtual void SetCardImage();
    std::vector<std::string> possibleCards;
};

class CardUpgradeEffectsController;

// Its glow swells as it comes near. The last face is kept for the finishing throw: that one hurts nobody, and
// on the ground a fish jumps out of it.
class CardUpgrade : public Card {
public:
    FIELDS(CardUpgrade, Card, effectsController, fishAnimation)
    void UpdateWeapon(float deltaTime) override;
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void OnHitActivation() override;
    int ImageIndex() const { return imageIndex; }

protected:
    void SetCardImage() override;

private:
    static bool IsMainBattleFinished();
    Ref<CardUpgradeEffectsController> effectsController;
    Ref<SceneObject> fishAnimation;
    int imageIndex = -1;
};

// A piece of it that sticks to the body part that it touches.
class CardUpgradePart : public CardUpgrade {
public:
    FIELDS(CardUpgradePart, CardUpgrade, hitForce)
    void OnTriggerBegin(const Contact& contact) override;

private:
    float hitForce = 100;
    Ref<SceneObject> parentTransform;
};

// One of the small ones: flies straight.
class EmittedCard : public WeaponGeneral {
public:
    FIELDS(EmittedCard, WeaponGeneral, possibleCards)
    void Shoot() override;
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void Disabled(bool forced) override;
    void OnHitActivation() override { FullExplosion(); }
    void OnEnable() override;

protected:
    virtual void SetCardImage();
    std::vector<std::string> possibleCards;
};

// Takes the face of the card that has sent it out.
class EmittedCardUpgrade : public EmittedCard {
public:
    FIELDS(EmittedCardUpgrade, EmittedCard, effectsController)
    void UpdateWeapon(float deltaTime) override;

protected:
    void SetCardImage() override;

private:
    Ref<CardUpgradeEffectsController> effectsController;
};

// Its effects change with the face.
class EmissionCardUpgrade : public Emission {
public:
    FIELDS(EmissionCardUpgrade, Emission)
    void SetIdleEffect(const AssetLink& effect) { idleEffect = effect; }
    void SetOnExplosionEffect(const AssetLink& effect) { onExplosionEffect = effect; }
};

// Two layers of the idle effect that grow towards the one who waits to be finished off.
class CardUpgradeEffectsController : public Component {
public:
    static constexpr const char* CLEAR_COLOR_BACK = "clear_color_back";
    static constexpr const char* LIGHT_GRADIENT_BEFORE = "light_gradient_before";

    FIELDS(CardUpgradeEffectsController, Component, idleEffects, explosionEffects, minDistanceToEnemy,
           maxDistanceToEnemy, clearColorBackMinStartSize, clearColorBackMaxStartSize,
           clearColorBackMinRateOverTime, clearColorBackMaxRateOverTime, lightGradientBeforeMinStartSize,
           lightGradientBeforeMaxStartSize, lightGradientBeforeMinRateOverTime,
           lightGradientBeforeMaxRateOverTime, weapon, emission)
    void Init(int index);
    void UpdateEffect();

private:
    float Closeness() const;  // 0 far, 1 near

    std::vector<AssetLink> idleEffects, explosionEffects;  // by face
    float minDistanceToEnemy = 500, maxDistanceToEnemy = 4000;
    float clearColorBackMinStartSize = 100, clearColorBackMaxStartSize = 300;
    float clearColorBackMinRateOverTime = 2, clearColorBackMaxRateOverTime = 3;
    float lightGradientBeforeMinStartSize = 100, lightGradientBeforeMaxStartSize = 200;
    float lightGradientBeforeMinRateOverTime = 3, lightGradientBeforeMaxRateOverTime = 4;
    Ref<WeaponGeneral> weapon;
    Ref<EmissionCardUpgrade> emission;
};
