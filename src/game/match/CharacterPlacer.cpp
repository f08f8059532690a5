#include "game/match/CharacterPlacer.h"

#include "engine/core/Random.h"
#include "game/match/Level.h"
#include "game/weapons/WeaponColliders.h"
#include "game/world/EffectsManager.h"

REGISTER(CharacterPlace)
REGISTER(CharacterBackyard)
REGISTER(CharacterPlacer)
REGISTER(Box)

void CharacterPlace::CheckIn(const Ref<CharacterBase>& character) {
    guest = character;
    const float x = Random().Number(randomMinX, randomMaxX), y = Random().Number(randomMinY, randomMaxY);
    character->Object().SetPosition(Position() + Vector3(x, y, 0));
    character->SkeletonAnimation()->SetOrder(character->SkeletonAnimation()->Order() + SortingOrderAdd);
    character->Tier = tier;
}

void CharacterBackyard::CheckIn(const Ref<CharacterBase>& character) {
    const float x = Random().Number(randomMinX, randomMaxX) * (Side == 1 ? 1.f : -1.f);
    character->Object().SetPosition(Position() + Vector3(x, Random().Number(randomMinY, randomMaxY), 0));
}

void CharacterPlacer::OnWake() {
    places = Object().GetAllBelow<CharacterPlace>(true);
    boxes = Object().GetAllBelow<Box>(true);
}

void CharacterPlacer::SetSide(int side) {
    if (backyard) backyard->Side = side;
    for (const Ref<Box>& box : boxes) box->PlayerSide = side;
}

ICharacterPlace& CharacterPlacer::CheckIn(const Ref<CharacterBase>& character) {
    if (std::find(guests.begin(), guests.end(), character) == guests.end()) guests.push_back(character);
    auto vacant =
        std::find_if(places.begin(), places.end(), [](const auto& place) { return place->IsVacant(); });
    ICharacterPlace& place = vacant != places.end() ? static_cast<ICharacterPlace&>(**vacant) : *backyard;
    place.CheckIn(character);
    return place;
}

void CharacterPlacer::Rearrange(const std::function<bool(const CharacterBase&)>& filter) {
    for (const Ref<CharacterPlace>& place : places) place->Reset();
    for (const Ref<CharacterBase>& guest : std::vector(guests))
        if (guest && (!filter || filter(*guest))) CheckIn(guest);
}

bool CharacterPlacer::IsBoxesAtTierDestroyed(int tier) const {
    constexpr int TIERS = 6;  // from there on nobody looks
    return tier < 1 || tier >= TIERS || std::all_of(boxes.begin(), boxes.end(), [tier](const auto& box) {
               return !box || box->Tier() != tier || box->IsDestroyed();
           });
}

void Box::OnEnable() {
    Hear(Level::OnPlayerChanged, &Box::OnPlayerChange);
    Hear(CharacterBase::OnCharacterFall, &Box::CharacterBase_OnCharacterFall);
}

void Box::OnTriggerBegin(const Contact& contact) {
    Ref<WeaponDamage> damage = contact.other->Get<WeaponDamage>();
    if (damage && damage->Team != PlayerSide) DamageBox();
}

void Box::DamageBox() {
    if (!canBeDamaged || Random().Number() >= chanceToDestroy) return;
    canBeDamaged = false;
    Ref<Picture> picture = Object().GetBelow<Picture>();
    if (health > 0) {
        --health;
        if (picture) picture->SetArt(picture->ArtPath(), health == 1 ? boxHalfDamagedImage : boxDamagedImage);
    } else if (placer && placer->IsBoxesAtTierDestroyed(tier + 1)) {
        isDestroyed = true;
        Object().SetActive(false);
    }
    Ref<Level> level = Object().GetAbove<Level>();
    if (destructionVFX && level)
        EffectsManager::InstanceIfExist()->CreateEffect(destructionVFX, level->FXsTransform(),
                                                        Position() + Vector3(0, 50, 0), 2, true);
}

// Its own side shoots through it.
void Box::OnPlayerChange(int playerNumber) {
    const bool isOwnTurn = playerNumber == PlayerSide;
    if (Ref<Collider> collider = Get<Collider>()) collider->SetEnabled(!isOwnTurn);
    if (!isOwnTurn) canBeDamaged = true;
    isEnemyShooting = !isEnemyShooting;
}

// Who falls onto it breaks it for sure.
void Box::CharacterBase_OnCharacterFall(int characterTier, float characterPositionX) {
    const float x = Position().x;
    if (!canBeDamaged || characterTier != tier ||
        std::abs(characterPositionX - x) >= maxDistanceBetweenBoxAndBody)
        return;
    if (isEnemyShooting ? characterPositionX < x : x < characterPositionX) chanceToDestroy = 1;
}
