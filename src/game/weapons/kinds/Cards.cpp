// The magician's cards. Each card shows one of several faces.

#include "engine/core/Random.h"
#include "engine/render/Particles.h"
#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/characters/MaskManager.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/characters/Teams.h"
#include "game/weapons/Emission.h"
#include "game/weapons/ExplodeComponent.h"
#include "game/weapons/kinds/WavingWeapon.h"
#include "sound/Sounds.h"

// Flies in waves, and explodes when it hits. A tap emits small cards.
class Card : public WavingWeapon {
public:
    FIELDS(Card, WavingWeapon, possibleCards)
    void OnHitActivation() override { ExplodeOnce(); }
    void OnEnable() override;

protected:
    virtual void SetCardImage();
    std::vector<std::string> possibleCards;
};

class CardUpgradeEffectsController;

// The upgraded card. Its glow grows as it approaches its target. The last face is only used for the finishing
// throw: that card does no damage, and if it hits the ground, a fish jumps out.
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

// A piece of the upgraded card. Sticks to the body part that it touches.
class CardUpgradePart : public CardUpgrade {
public:
    FIELDS(CardUpgradePart, CardUpgrade, hitForce)
    void OnTriggerBegin(const Contact& contact) override;

private:
    float hitForce = 100;
    Ref<SceneObject> parentTransform;
};

// A small card, emitted by another card. Flies straight, without gravity.
class EmittedCard : public WeaponGeneral {
public:
    FIELDS(EmittedCard, WeaponGeneral, possibleCards)
    void Shoot() override;
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void Disabled(bool forced) override;
    void OnHitActivation() override { ExplodeOnce(); }
    void OnEnable() override;

protected:
    virtual void SetCardImage();
    std::vector<std::string> possibleCards;
};

// A small card with the same face as the card that emitted it.
class EmittedCardUpgrade : public EmittedCard {
public:
    FIELDS(EmittedCardUpgrade, EmittedCard, effectsController)
    void UpdateWeapon(float deltaTime) override;

protected:
    void SetCardImage() override;

private:
    Ref<CardUpgradeEffectsController> effectsController;
};

// An Emission whose idle and explosion effects can be changed to match the card's face.
class EmissionCardUpgrade : public Emission {
public:
    FIELDS(EmissionCardUpgrade, Emission)
    void SetIdleEffect(const AssetLink& effect) { idleEffect = effect; }
    void SetOnExplosionEffect(const AssetLink& effect) { onExplosionEffect = effect; }
};

// Sets the effects for the card's face, and makes two layers of the idle effect grow as the card approaches
// the fatality target.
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

// Shows one of the drawing's faces and no other; an index out of range shows none.
static void ShowFace(const Ref<Renderer>& drawing, const std::vector<std::string>& faces, int index) {
    Ref<Picture> picture = drawing.As<Picture>();
    for (int i = 0; picture && i < int(faces.size()); ++i)
        picture->ShowPart(faces[std::size_t(i)], i == index);
}

static int RandomFace(std::size_t count) {
    return Random().Integer(0, int(count));
}

// ------------------------------------------------------------------------------------------------------ Card

REGISTER(Card)

void Card::OnEnable() {
    WavingWeapon::OnEnable();
    SetCardImage();
}

void Card::SetCardImage() {
    ShowFace(weaponMesh, possibleCards, RandomFace(possibleCards.size()));
}

// ---------------------------------------------------------------------------------------------- CardUpgrade

REGISTER(CardUpgrade)

// Uses Match::Running, because it is also called before the card knows its match.
bool CardUpgrade::IsMainBattleFinished() {
    const Ref<Match> match = Match::Running();
    return match && match->IsMainBattleFinished();
}

void CardUpgrade::SetCardImage() {
    if (possibleCards.empty()) return;
    const std::size_t last = possibleCards.size() - 1;
    imageIndex = IsMainBattleFinished() ? int(last) : RandomFace(last);
    ShowFace(weaponMesh, possibleCards, imageIndex);
    if (effectsController) effectsController->Init(imageIndex);
}

void CardUpgrade::UpdateWeapon(float deltaTime) {
    Card::UpdateWeapon(deltaTime);
    if (effectsController) effectsController->UpdateEffect();
}

Ref<ICollidable> CardUpgrade::Collided(CollisionInfo& info) {
    if (IsMainBattleFinished() && IsGround(info.otherCollider->Object().GetAbove<ICollidable>(false))) {
        if (fishAnimation) Scene::Instantiate(fishAnimation, info.position, 0, &level->Object());
        Sounds::PlayAudioWithKey("magician_upgraded_brutality_miss");
    }
    return Card::Collided(info);
}

void CardUpgrade::OnHitActivation() {
    ExplodeOnce({.isNeedAffectCharacter = !IsMainBattleFinished()});
}

REGISTER(CardUpgradePart)

void CardUpgradePart::OnTriggerBegin(const Contact& contact) {
    const std::string bone = contact.other->Name();
    Ref<CharacterBase> character = contact.other->Object().GetAbove<CharacterBase>();
    if (!character) return;
    if (Ref<RigidBody> part = character->Ragdoll()->GetRigidbody(bone)) parentTransform = &part->Object();
    if (!parentTransform) return;
    character->RootRigidBody()->AddForce(Normalized(velocity) * hitForce);
    if (Ref<MaskBase> mask = character->MasksManager() ? character->MasksManager()->GetMask(bone) : nullptr)
        character->MasksManager()->AddDecal(mask, decalType, contact.other->Position().x,
                                            contact.other->Position().y);
    Object().SetParent(parentTransform);
    Object().SetLocalPosition(Vector3(0));
}

// ---------------------------------------------------------------------------------------------- small cards

REGISTER(EmittedCard)

void EmittedCard::OnEnable() {
    WeaponGeneral::OnEnable();
    SetCardImage();
}

void EmittedCard::SetCardImage() {
    ShowFace(weaponMesh, possibleCards, RandomFace(possibleCards.size()));
}

void EmittedCard::Shoot() {
    WeaponGeneral::Shoot();
    CachedRigidbody()->SetUseGravity(false);
}

// After a hit, gravity pulls the card down.
Ref<ICollidable> EmittedCard::Collided(CollisionInfo& info) {
    CachedRigidbody()->SetUseGravity(true);
    return WeaponGeneral::Collided(info);
}

// Always forced, so that the turn doesn't wait until the end of its lifeTime.
void EmittedCard::Disabled(bool) {
    WeaponGeneral::Disabled(true);
}

REGISTER(EmittedCardUpgrade)

void EmittedCardUpgrade::SetCardImage() {
    const Ref<Match> match = Match::Running();
    const Ref<CardUpgrade> thrown = match ? match->ActiveWeapon().As<CardUpgrade>() : Ref<CardUpgrade>();
    const int index = thrown && thrown->ImageIndex() < int(possibleCards.size()) ? thrown->ImageIndex() : -1;
    if (index < 0) return EmittedCard::SetCardImage();  // a random face if the thrown card has none of these
    ShowFace(weaponMesh, possibleCards, index);
    if (effectsController) effectsController->Init(index);
}

void EmittedCardUpgrade::UpdateWeapon(float deltaTime) {
    EmittedCard::UpdateWeapon(deltaTime);
    if (effectsController) effectsController->UpdateEffect();
}

// ------------------------------------------------------------------------------ effects of the upgraded card

REGISTER(EmissionCardUpgrade)
REGISTER(CardUpgradeEffectsController)

void CardUpgradeEffectsController::Init(int index) {
    if (!emission) return;
    const auto face = std::size_t(index);
    if (face < idleEffects.size()) emission->SetIdleEffect(idleEffects[face]);
    if (face < explosionEffects.size()) emission->SetOnExplosionEffect(explosionEffects[face]);
}

float CardUpgradeEffectsController::Closeness() const {
    Ref<Match> level = weapon->GetLevel();
    if (!level) return 0;
    const bool isAgainstCrowd = level->IsAgainstCrowd();
    Ref<Character> target = isAgainstCrowd ? Teams::Nearest(level->AliveTargets(), weapon->Position())
                                           : level->teams.GetFinishHimCharacter();
    if (!target) return isAgainstCrowd ? 1.f : 0.f;
    const float distance = Distance(Flat(weapon->Position()), Flat(target->BoyPosition()));
    return std::clamp(1 - (distance - minDistanceToEnemy) / (maxDistanceToEnemy - minDistanceToEnemy), 0.f,
                      1.f);
}

void CardUpgradeEffectsController::UpdateEffect() {
    Ref<SceneObject> effect = weapon ? weapon->IdleEffect() : nullptr;
    if (!effect) return;
    const float near = Closeness();
    for (const Ref<ParticleEffect>& particles : effect->GetAllBelow<ParticleEffect>(true)) {
        particles->SetPart(CLEAR_COLOR_BACK,
                           Lerp(clearColorBackMinRateOverTime, clearColorBackMaxRateOverTime, near),
                           Lerp(clearColorBackMinStartSize, clearColorBackMaxStartSize, near));
        particles->SetPart(LIGHT_GRADIENT_BEFORE,
                           Lerp(lightGradientBeforeMinRateOverTime, lightGradientBeforeMaxRateOverTime, near),
                           Lerp(lightGradientBeforeMinStartSize, lightGradientBeforeMaxStartSize, near));
    }
}
