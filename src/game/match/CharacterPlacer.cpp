/*
 * Gives the fighters of a team their positions and runs the boxes that stand as cover in front of
 * them. A placer gathers the places and boxes below its object when it wakes, then seats each
 * fighter in the first vacant place, or in the backyard if none is left. Boxes work on their own
 * from there: a turn change switches their colliders, a contact starts a routine that may damage
 * them, and a fall nearby raises the odds. Before a worn-out box collapses, it asks the placer
 * whether the tier above is gone.
 */
#include "game/match/CharacterPlacer.h"

#include "engine/core/Random.h"
#include "engine/tween/Tween.h"
#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/characters/Teams.h"
#include "game/weapons/WeaponColliders.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/EffectsManager.h"
#include "sound/Sounds.h"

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
    // The offset is mirrored by side: with 50 to 100, side 1 gets +50 to +100 and the other side
    // -100 to -50.
    const float x = Random().Number(randomMinX, randomMaxX) * (Side == 1 ? 1.f : -1.f);
    character->Object().SetPosition(Position() + Vector3(x, Random().Number(randomMinY, randomMaxY), 0));
}

void CharacterPlacer::OnWake() {
    places = Object().GetAllBelow<CharacterPlace>(true);
    boxes = Object().GetAllBelow<Box>(true);
}

// Needs the list of boxes, so it has an effect on them only after OnWake.
void CharacterPlacer::SetSide(int side) {
    if (backyard) backyard->Side = side;
    for (const Ref<Box>& box : boxes) box->PlayerSide = side;
}

ICharacterPlace& CharacterPlacer::CheckIn(const Ref<CharacterBase>& character) {
    // Rearrange sends known guests through here again, so a guest is listed only once.
    if (std::find(guests.begin(), guests.end(), character) == guests.end()) guests.push_back(character);
    auto vacant =
        std::find_if(places.begin(), places.end(), [](const auto& place) { return place->IsVacant(); });
    // Once all places are taken, a backyard must be set, as it is dereferenced here.
    ICharacterPlace& place = vacant != places.end() ? static_cast<ICharacterPlace&>(**vacant) : *backyard;
    place.CheckIn(character);
    return place;
}

// Every place is emptied first, then guests are seated in the order of their first check-in. With
// three places and four guests of whom the filter rejects the second, the others fill all three
// and the backyard stays unused.
void CharacterPlacer::Rearrange(const std::function<bool(const CharacterBase&)>& filter) {
    for (const Ref<CharacterPlace>& place : places) place->Reset();
    for (const Ref<CharacterBase>& guest : std::vector(guests))
        if (guest && (!filter || filter(*guest))) CheckIn(guest);
}

bool CharacterPlacer::IsBoxesAtTierDestroyed(int tier) const {
    constexpr int TIERS = 6;  // valid tiers are below this; all others count as destroyed
    // A tier without boxes counts as destroyed too, since all_of is true for an empty selection.
    return tier < 1 || tier >= TIERS ||
           std::all_of(
               boxes.begin(), boxes.end(),
               [tier](const auto& box) { return !box || box->Tier() != tier || box->IsDestroyed(); });
}

std::vector<Rect> CharacterPlacer::Cover() const {
    std::vector<Rect> cover;
    for (const Ref<Box>& box : boxes)
        if (box && !box->IsDestroyed()) cover.push_back(box->Get<Collider>()->Bounds());
    return cover;
}

void Box::OnEnable() {
    Subscribe(Match::OnPlayerChanged, &Box::OnPlayerChange);
    Subscribe(CharacterBase::OnCharacterFall, &Box::CharacterBase_OnCharacterFall);
}

// OnPlayerChanged isn't sent for the first turn, so the collider is set here.
void Box::OnStart() {
    Ref<Match> level = Object().GetAbove<Match>();
    Ref<Collider> collider = Get<Collider>();
    if (level && collider) collider->SetEnabled(level->teams.ActiveTeamNumber() != PlayerSide);
}

void Box::Touched(const Contact& contact) {
    constexpr float LEAST_SPEED = 20;  // units per second; weapons that only lean on the box don't count
    // A hit with any part of the weapon counts, even if that part does no damage to fighters.
    const Ref<WeaponGeneral> weapon = contact.other->Object().GetAbove<WeaponGeneral>();
    const Ref<WeaponDamage> damage = weapon ? weapon->Object().GetBelow<WeaponDamage>(true) : nullptr;
    // While the routine of an earlier hit runs, further hits are ignored entirely, without even a
    // shake.
    if (!damage || damage->Team == PlayerSide || breaking.IsRunning() ||
        Length(contact.relativeVelocity) < LEAST_SPEED)
        return;
    Shake();
    breaking = StartRoutine([this]() -> Routine {
        constexpr float SECONDS_TO_SEE_IT = 0.6f;
        // Lives as long as the routine, so the turn doesn't end before the damage has been seen.
        const TurnAction action(Object().GetAbove<Match>(), this);
        co_await NextPhysicsStep();  // first, the weapon sticks, bounces or bursts as on solid ground
        DamageBox();
        co_await Seconds(SECONDS_TO_SEE_IT);
    });
}

void Box::Shake() {
    constexpr float SECONDS = 0.4f, DEGREES = 7;
    Sounds::PlayAudioWithKey(hitSound);
    if (Ref<Picture> picture = Object().GetBelow<Picture>())
        Tween::Punch(
            this, SECONDS, [picture](float angle) { picture->Object().SetLocalAngle(angle); },
            PlayerSide == 1 ? DEGREES : -DEGREES);
}

void Box::DamageBox() {
    // A failed roll leaves canBeDamaged set, so another hit in the same turn can roll again.
    if (!canBeDamaged || Random().Number() >= chanceToDestroy) return;
    canBeDamaged = false;
    // From health 2, the first damage leaves 1 and the second 0, each with a new picture. The
    // third destroys the box, but only if no box of the next tier still stands; otherwise just the
    // effect plays.
    if (health > 0) {
        --health;
        ShowDamage();
    } else if (placer && placer->IsBoxesAtTierDestroyed(tier + 1)) {
        // Returns because Destroy plays the effect itself.
        return Destroy();
    }
    PlayDestruction();
}

void Box::ShowDamage() {
    if (Ref<Picture> picture = Object().GetBelow<Picture>())
        picture->SetArt(picture->ArtPath(), health == 1 ? boxHalfDamagedImage : boxDamagedImage);
    if (health > 0) return;
    DropWeapons();
    // Size and centre shrink together to keep the bottom edge in place: height 100 around 50,
    // halved, becomes height 50 around 25, and both start at 0.
    if (Ref<BoxCollider> collider = Get<BoxCollider>())
        collider->Set(collider->Size() * Vector2(1, damagedHeight), collider->Center() * damagedHeight);
}

void Box::Destroy() {
    if (std::exchange(isDestroyed, true)) return;
    // Must come before the box is deactivated, as the stuck weapons are below its object.
    DropWeapons();
    PlayDestruction();
    Sounds::PlayAudioWithKey(breakSound);
    Object().SetActive(false);
}

void Box::PlayDestruction() {
    constexpr float MIDDLE = 50, SECONDS = 2;
    EffectsManager::ShowAt(destructionVFX, Position() + Vector3(0, MIDDLE, 0), SECONDS);
}

// Drops the weapons that stick in the box, except those that have yet to explode.
void Box::DropWeapons() {
    for (const Ref<WeaponGeneral>& weapon : Object().GetAllBelow<WeaponGeneral>()) {
        if (weapon->IsActive())
            weapon->Object().SetParent(&Object().GetAbove<Match>()->Object());
        else
            weapon->RemoveFromCharacter();
    }
}

// The team behind a box shoots through it.
void Box::OnPlayerChange(int playerNumber) {
    const bool isOwnTurn = playerNumber == PlayerSide;
    if (Ref<Collider> collider = Get<Collider>()) collider->SetEnabled(!isOwnTurn);
    // Reset only when another team's turn begins, which allows one step of damage in that turn.
    if (!isOwnTurn) canBeDamaged = true;
    Ref<Match> level = Object().GetAbove<Match>();
    // This collapse ignores the remaining health and the tier above.
    if (level && level->teams.TeamNumberOf(level->teams.fatalityTarget) == PlayerSide) Destroy();
}

// A fighter who is knocked over right behind the box weakens it: from then on, hits are certain to damage it.
void Box::CharacterBase_OnCharacterFall(int characterTier, float characterPositionX) {
    const float x = Position().x;
    if (!canBeDamaged || characterTier != tier ||
        std::abs(characterPositionX - x) >= maxDistanceBetweenBoxAndBody)
        return;
    // Behind means smaller x for side 1, larger for the other. For a side 1 box at 500 and a limit
    // of 80, a fall at 440 counts, but one at 420 or 530 doesn't.
    if (PlayerSide == 1 ? characterPositionX < x : x < characterPositionX) chanceToDestroy = 1;
}
