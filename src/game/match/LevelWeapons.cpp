// Creates and releases weapons, and applies explosions and burning areas to the fighters in reach.

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterAnimationCache.h"
#include "game/characters/CharacterDamageHandler.h"
#include "game/characters/WeaponAnchor.h"
#include "game/match/Level.h"
#include "game/match/ObjectsSpawner.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/AmountFx.h"
#include "game/world/EffectsManager.h"
#include "game/world/Location.h"

namespace {
// Longest time in seconds from letting go until a weapon leaves the hands. After that the turn ends without a
// throw.
constexpr float LONGEST_RELEASE = 5;
constexpr float AMOUNT_ABOVE_HIT = 185;  // world units, so that the number doesn't cover the hit
}  // namespace

// Draws at random on each call, so two calls can give different types. Code that needs several
// equal weapons must call this once and keep the result. None means that there is no active
// fighter or that he has no weapons.
WeaponType Level::CurrentWeaponType() {
    Ref<Character> character = teams.ActiveCharacter();
    if (!character || character->AvailableWeapons().empty()) return WeaponType::None;
    return Random().Element(character->AvailableWeapons());
}

// None asks for a weapon drawn from the active fighter's list, even if `character` is someone
// else. The return value is the type really used, or None if there was nothing to draw.
WeaponType Level::CreateWeapon(const Ref<Character>& character, WeaponType type) {
    if (type == WeaponType::None) type = CurrentWeaponType();
    if (type == WeaponType::None) {
        // A team that has nothing to throw loses.
        if (IsLevelFinished) return type;
        // True stands for a win of the first team: if the second team is active and has no weapon,
        // the argument is !false, so the first team wins.
        Finish(!teams.IsActiveFirstTeam());
        EndLevel(teams.ActiveCharacter());
        return type;
    }
    inPlay.Hand(MakeWeapon(character, type), character);
    return type;
}

// Sets a weapon up in the fighter's hand but doesn't enter it in `inPlay`; the callers do that
// with Hand or HandMore. The weapon has to exist first, because its launch type decides which
// anchor is used.
Ref<WeaponGeneral> Level::MakeWeapon(const Ref<Character>& character, WeaponType type) {
    Ref<WeaponGeneral> weapon = ObjectsSpawner->WeaponByType(type);
    Ref<SceneObject> anchor = character->WeaponAnchorTransform(weapon->LaunchType());
    if (!weapon->Bow().empty()) character->SkeletonAnimation()->AddFallbackArt(Art::Load(weapon->Bow()));
    // The pivot may come from another hand, so its local placement is reset once it hangs below
    // the new anchor.
    Ref<SceneObject> pivot = GetPivotTransform();
    pivot->SetParent(anchor, false);
    pivot->ResetLocal();
    weapon->SetPositionInHands(pivot);
    weapon->Object().SetActive(true);
    weapon->Init(this);
    weapon->SetOrderInLayer(character->SkeletonAnimation()->Order(), character == teams.fatalityExecutor);
    if (teams.IsFatalityExecutingReady() && character != teams.fatalityExecutor)
        weapon->ChangeSortingLayerTo("Character");  // so that it is dimmed like the fighter who holds it
    weapon->SetTeam(teams.IsFirstTeamCharacter(character) ? 1 : 2);

    // The angle belongs to the weapon but is set on the anchor, so it turns everything that hangs
    // there.
    anchor->SetLocalAngle(weapon->BoneAngle());
    if (Ref<WeaponAnchor> holder = anchor->Get<WeaponAnchor>()) holder->Take(*weapon);
    return weapon;
}

// A pivot connects a held weapon to its anchor at the hand. Empty pivots are reused.
Ref<SceneObject> Level::GetPivotTransform() {
    // References to destroyed pivots must go first, because the front one is dereferenced below.
    std::erase_if(pivotTransforms, [](const auto& pivot) { return !pivot; });
    // Only the front is examined. With A empty and B in use, the list A, B gives A and becomes B,
    // A. The next call finds B in front and makes a new pivot.
    if (!pivotTransforms.empty() && pivotTransforms.front()->Children().empty()) {
        Ref<SceneObject> pivot = pivotTransforms.front();
        pivotTransforms.pop_front();
        pivotTransforms.push_back(pivot);
        return pivot;
    }
    return pivotTransforms.emplace_back(Scene::Create("pivot", &Object()));
}

// Only starts the release: the animations run and the deadline is set, while RegisterShoot does
// the bookkeeping of the throw itself.
void Level::ReleaseWeapon() {
    for (const Ref<Character>& character : teams.ShootingActiveCharacters())
        character->PlayReleaseAnimation();
    // Frozen fighters of the first team thaw at any release, whichever team is throwing.
    for (const Ref<Character>& frozen : teams.AliveFrozenCharacters())
        if (teams.IsFirstTeamCharacter(frozen)) frozen->ice.Unfreeze();
    // In game time: a release at second 12 gives a deadline at second 17.
    turn.releaseDeadline = Clock::GameTime() + LONGEST_RELEASE;
    if (teams.IsActiveFirstTeam()) OnPlayerShoot();
}

// Ends an emote, such as cheering, so that the fighter watches the approaching weapon.
static void EndEmote(const Ref<Character>& one) {
    const std::string now = one->AnimationCache().CurrentAnimation();
    // Only these four are replaced; a fighter in any other animation keeps it.
    if (now == "win" || now == "taunt" || now == "anger" || now == "spawn")
        one->SetAnimation(CharacterAnimationCache::BODY_TRACK, "idle", true);
}

void Level::RegisterShoot() {
    IsActiveForcedSwitchPlayerTimer = false;
    // The first call of a turn sees 0 and goes on, later ones see 1 or more and return. A volley
    // of three weapons therefore counts as one shot and calls OnThrow once. This relies on the
    // counter being 0 when a turn begins.
    if (turn.shots++ > 0) return;
    if (teams.fatalityTarget) inPlay.ForceEmittedObjectsCollidersDisable();  // only this throw may kill him
    for (const Ref<Character>& one : teams.AliveInactiveCharacters()) EndEmote(one);
    // The camera takes its weapon from ActiveWeapon() and notes the living opponents as targets.
    // Without an active weapon it follows nothing.
    camera.SetCameraFollowToWeapon();
    ++(teams.IsActiveFirstTeam() ? FirstTeamShotsCount : SecondTeamShotsCount);
    OnThrow();
}

Ref<WeaponGeneral> Level::ActiveWeapon() const {
    Ref<Character> shooter = teams.ActiveShootingCharacter();
    return shooter && !shooter->Held.empty() ? shooter->Held.front().As<WeaponGeneral>() : nullptr;
}

// The first weapon of the active shooter decides: if it isn't active, no weapon is tapped.
// Otherwise the tap goes to all active weapons of the fighters who shoot.
void Level::TapFlyingWeapons() {
    Ref<WeaponGeneral> acting = ActiveWeapon();
    if (!acting || !acting->IsActive()) return;
    // Read before the tap, so that OnWeaponTapped is called only if this very tap activated the
    // first weapon.
    const bool wasActivated = acting->IsActivated();
    for (const Ref<Character>& character : teams.ShootingActiveCharacters())
        for (const Ref<WeaponGeneral>& weapon : inPlay.GetWeapons(character))
            if (weapon && weapon->IsActive()) weapon->Activate(WeaponActivationType::Tap);
    if (!wasActivated && acting && acting->IsActivated()) OnWeaponTapped();
}

// The added weapons are in the hand too, but invisible, and are thrown together with the first one.
void Level::SpreadShots(int more, float range) {
    // Drawn once, outside the loops, so that all added weapons are of the same type.
    const WeaponType type = CurrentWeaponType();
    for (const Ref<Character>& character : teams.AliveActiveCharacters()) {
        for (int i = 0; i < more; ++i) {
            Ref<WeaponGeneral> weapon = MakeWeapon(character, type);
            weapon->Object().SetLocalScale(0);
            // With a range of 10, the first added weapon gets +5 and the second -5, one on either
            // side of the weapon already held.
            weapon->AdditionalAngle += range * (0.5f - float(i));
            inPlay.HandMore(weapon, character);
        }
    }
    // Must follow the loops, so that the added weapons are in hand by then.
    OverrideDamagesOfActingTeam();
}

Level::CharacterList Level::AliveTargets() const {
    CharacterList all = teams.AliveFirstCharacters();
    const CharacterList others = teams.AliveSecondCharacters();
    all.insert(all.end(), others.begin(), others.end());
    return all;
}
Vector3 Level::AimTarget() const {
    // There must be a target to aim at, as the result isn't tested.
    return teams.AimTargetCharacter()->BodyTransform()->Position();
}

void Level::WeaponReparent(const Ref<WeaponGeneral>& weapon) {
    // From here on the weapon no longer moves with the hand, and the pivot it leaves can be reused
    // by GetPivotTransform.
    weapon->Object().SetParent(inPlay.weaponsTransform);
}

// An explosion hurts only the inactive team: the one whose turn it isn't.
void Level::Explode(const ExplosionInfo& explosionInfo) {
    // Fighters who are invincible or can still dodge are spared even within the radius.
    for (const Ref<Character>& character : teams.AliveInactiveCharacters())
        if (!character->IsInvinsible && !character->CanDodge &&
            character->IsAffectedInRadius(explosionInfo.position, explosionInfo.radius))
            character->ApplyExplosionForce(explosionInfo);
}

// Fire, acid and electricity hurt both teams.
void Level::ApplyPeriodicalDamage(const PeriodicalDamageInfo& damageInfo, bool checkIfAllWeaponsReleased) {
    if (checkIfAllWeaponsReleased && !IsAllWeaponsReleased()) return;
    // Loops over a copy of each list, so that the loop stays valid if damage changes the team.
    // Empty places are skipped.
    for (const Teams::TeamState& team : teams.sides)
        for (const Ref<Character>& character : CharacterList(team.characters))
            if (character) ApplyPeriodicalDamageToCharacter(character, damageInfo);
}

void Level::ApplyPeriodicalDamageToCharacter(const Ref<Character>& character,
                                             const PeriodicalDamageInfo& damageInfo) {
    if (character->IsInvinsible) return;
    // However many parts of the body lie in the area, only the first is passed on, so a fighter
    // takes the damage once per call.
    const std::vector<Ref<Collider>> touched =
        character->AffectedObjects(damageInfo.position, damageInfo.radius);
    if (touched.empty()) return;
    if (Ref<CharacterDamageHandler> handler = character->DamageHandler())
        handler->AddDamage(damageInfo, touched.front());
}

// A time above 0 also sets the flag for timed removal; with 0 the flag is false. The result is
// empty if the spawner or the effects manager doesn't exist.
Ref<SceneObject> Level::ShowEffect(InGameCharactersVfxType kind, Vector3 place, float seconds) {
    Ref<EffectsManager> effects = EffectsManager::InstanceIfExist();
    if (!ObjectsSpawner || !effects) return {};
    return effects->CreateEffect(ObjectsSpawner->GetInGameCharacterVfxBlueprint(kind), fxsTransform, place,
                                 seconds, seconds > 0);
}

// Can return nothing, so callers have to test the label before they show it.
Ref<AmountFx> Level::MakeLabel(InGameUiVfxType kind, Vector3 place) {
    Ref<EffectsManager> effects = EffectsManager::InstanceIfExist();
    Ref<SceneObject> blueprint = ObjectsSpawner ? ObjectsSpawner->GetInGameUiVfxBlueprint(kind) : nullptr;
    if (!blueprint || !effects) return {};
    return effects->CreateEffect(blueprint, fxsTransform, place, TIME_TO_DESTROY_AMOUNT_FX, true)
        ->GetBelow<AmountFx>();
}
void Level::ShowLabel(InGameUiVfxType kind, Vector3 place) {
    if (Ref<AmountFx> label = MakeLabel(kind, place)) label->Show(0, false);
}
Ref<AmountFx> Level::ShowDamageFx(Vector3 position, int value, bool isCritical, bool isKilled) {
    // A hit at height 100 starts the search for a free place at 285.
    const Vector3 place =
        AmountFx::FindFreePosition(fxsTransform, position + Vector3(0, AMOUNT_ABOVE_HIT, 0));
    const InGameUiVfxType kind = isCritical ? InGameUiVfxType::CriticalDamage : InGameUiVfxType::Damage;
    const Ref<AmountFx> amount = MakeLabel(kind, place);
    if (amount) amount->Show(value, isKilled);
    return amount;
}

// Each weapon gets the full value, it isn't shared out: with two added weapons, a fighter's three
// weapons carry `damage` each.
void Level::OverrideDamages(const CharacterList& characters, float damage) {
    for (const Ref<Character>& character : characters)
        for (const Ref<WeaponGeneral>& weapon : inPlay.GetWeapons(character)) weapon->OverrideDamages(damage);
}
