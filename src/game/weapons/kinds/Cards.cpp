#include "game/weapons/kinds/Cards.h"

#include "engine/core/Random.h"
#include "engine/render/Particles.h"
#include "game/characters/Character.h"
#include "game/characters/MaskManager.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/match/LevelsManager.h"
#include "game/weapons/ExplodeComponent.h"
#include "sound/AudioManager.h"

void ShowFace(const Ref<Renderer>& drawing, const std::vector<std::string>& faces, int index) {
    Ref<Picture> picture = drawing.As<Picture>();
    for (int i = 0; picture && i < int(faces.size()); ++i)
        picture->ShowPart(faces[std::size_t(i)], i == index);
}

static int RandomFace(std::size_t count) {
    return Random().Integer(0, int(count));
}

// -------------------------------------------------------------------------------------------------- the card

REGISTER(Card)

void Card::OnEnable() {
    WavingWeapon::OnEnable();
    SetCardImage();
}

void Card::SetCardImage() {
    ShowFace(weaponMesh, possibleCards, RandomFace(possibleCards.size()));
}

// ------------------------------------------------------------------------------------------- the better one

REGISTER(CardUpgrade)

// It is asked before the card knows its match, too.
bool CardUpgrade::IsMainBattleFinished() {
    Ref<LevelsManager> levels = LevelsManager::InstanceIfExist();
    return levels && levels->CurrentLevel() && levels->CurrentLevel()->IsMainBattleFinished();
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
        AudioManager::PlayAudioWithKey("magician_upgraded_brutality_miss");
    }
    return Card::Collided(info);
}

void CardUpgrade::OnHitActivation() {
    FullExplosion({.isNeedAffectCharacter = !IsMainBattleFinished()});
}

REGISTER(CardUpgradePart)

void CardUpgradePart::OnTriggerBegin(const Contact& contact) {
    const std::string bone = BoneNameOf(contact.other);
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

// What has hit something no longer sails.
Ref<ICollidable> EmittedCard::Collided(CollisionInfo& info) {
    CachedRigidbody()->SetUseGravity(true);
    return WeaponGeneral::Collided(info);
}

void EmittedCard::Disabled(bool) {
    WeaponGeneral::Disabled(true);
}

REGISTER(EmittedCardUpgrade)

void EmittedCardUpgrade::SetCardImage() {
    Ref<LevelsManager> levels = LevelsManager::InstanceIfExist();
    Ref<CardUpgrade> thrown = levels && levels->CurrentLevel()
                                  ? levels->CurrentLevel()->ActiveWeapon().As<CardUpgrade>()
                                  : Ref<CardUpgrade>();
    const int index = thrown && thrown->ImageIndex() < int(possibleCards.size()) ? thrown->ImageIndex() : -1;
    ShowFace(weaponMesh, possibleCards, index);
    if (index >= 0 && effectsController) effectsController->Init(index);
}

void EmittedCardUpgrade::UpdateWeapon(float deltaTime) {
    EmittedCard::UpdateWeapon(deltaTime);
    if (effectsController) effectsController->UpdateEffect();
}

// -------------------------------------------------------------------------------------------------- the glow

REGISTER(EmissionCardUpgrade)
REGISTER(CardUpgradeEffectsController)

void CardUpgradeEffectsController::Init(int index) {
    if (!emission) return;
    const auto face = std::size_t(index);
    if (face < idleEffects.size()) emission->SetIdleEffect(idleEffects[face]);
    if (face < explosionEffects.size()) emission->SetOnExplosionEffect(explosionEffects[face]);
}

float CardUpgradeEffectsController::Closeness() const {
    Ref<Level> level = weapon->GetLevel();
    if (!level || !level->HasInactiveFinishHim()) return 0;
    const float distance =
        Distance(Flat(weapon->Position()), Flat(level->GetFinishHimCharacter()->BoyPosition()));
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
