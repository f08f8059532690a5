/*
 * Runs the damage over time, such as fire and electric shock, that a fighter suffers. AddDamage
 * copies a matching blueprint, ties it to the body part that was hit and makes the turn wait for
 * it. UpdateHandler then advances the running effects, and each passes its ticks to the fighter's
 * ApplyPeriodicalDamage. An effect never destroys itself: its Remove only puts it on a list, which
 * UpdateHandler works off after its loop.
 */
#include "game/characters/CharacterDamageHandler.h"

#include "engine/core/Random.h"
#include "engine/render/Particles.h"
#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/characters/Teams.h"
#include "game/world/EffectsManager.h"
#include "utils/Scheduler.h"

REGISTER(PeriodicalDamage)
REGISTER(PeriodicalFireDamage)
REGISTER(PeriodicalElectricityDamage)
REGISTER(CharacterDamageHandler)

// ---------------------------------------------------------------- one effect

void PeriodicalDamage::ApplyPeriodicalDamage(const Ref<CharacterDamageHandler>& handler,
                                             const PeriodicalDamageInfo& info,
                                             const Ref<Collider>& collider) {
    damageHandler = handler;
    damageInfo = info;
    affectedCollider = collider;
    Object().SetParent(&collider->Object(), false);
    currentPeriodicalDamage = info.damage;
    // With a frequency of 0, the damage ticks only once.
    periodicalDamageTick = info.frequency > 0 ? 1 / info.frequency : INFINITE;
}

// Each tick is weaker than the last, falling in a straight line towards zero at the end of the
// duration. With damage 10, frequency 2 and duration 5, ticks come every 0.5 s and lose 10 * 0.5 /
// 5 = 1 each: 10, 9, 8 and so on.
void PeriodicalDamage::UpdateDamage(float deltaTime) {
    currentTime += deltaTime;
    // Leaving here also keeps a duration of 0 from reaching the division below.
    if (currentTime >= damageInfo.duration) return Remove();
    currentPeriodicalDamageTime -= deltaTime;
    if (currentPeriodicalDamageTime > 0 || currentPeriodicalDamage <= 0) return;

    // The tick is a copy because damageInfo.damage must keep the starting value, from which every
    // decrease is computed.
    PeriodicalDamageInfo tick = damageInfo;
    tick.position = Position();
    tick.damage = currentPeriodicalDamage;
    currentPeriodicalDamage -= damageInfo.damage * periodicalDamageTick / damageInfo.duration;
    currentPeriodicalDamageTime += periodicalDamageTick;
    damageHandler->Character()->ApplyPeriodicalDamage(tick);
}

// Only queues the effect, so it may be called while UpdateHandler loops, and again in later steps
// until the effect's turn comes. Overrides must bear such repeated calls.
void PeriodicalDamage::Remove() {
    damageHandler->RemovePeriodicalDamage(this);
}

// ---------------------------------------------------------------- fire

void PeriodicalFireDamage::ApplyPeriodicalDamage(const Ref<CharacterDamageHandler>& handler,
                                                 const PeriodicalDamageInfo& info,
                                                 const Ref<Collider>& collider) {
    PeriodicalDamage::ApplyPeriodicalDamage(handler, info, collider);
    handler->Character()->StartFireAnimation();
    spreadDelay = Random().Number(spreadMinDelay, spreadMaxDelay);
    if (effectType == EffectType::None) return;
    auto burn = [this] {
        Ref<EffectsManager> effects = EffectsManager::InstanceIfExist();
        // The body part may have gone by the time this delayed call runs.
        if (!effects || !affectedCollider) return;
        flames = effects->CreateEffect(effectType, &affectedCollider->Object());
    };
    Later(this, 0, burn);
}

void PeriodicalFireDamage::UpdateDamage(float deltaTime) {
    PeriodicalDamage::UpdateDamage(deltaTime);
    // Spreads once, as soon as the effect is older than spreadDelay; the -1 below then blocks this
    // check for good.
    if (!damageInfo.isSpreadEnabled || spreadDelay <= 0 || spreadDelay >= currentTime) return;
    spreadDelay = -1;
    SpreadPeriodicalDamage();
}

void PeriodicalFireDamage::SpreadPeriodicalDamage() {
    // Cleared before damageInfo is passed on, so the second fire, on the same body part, can't
    // spread in turn. AddDamage still applies its own limits: a spread after more than 0.8 s of
    // suffering adds nothing.
    damageInfo.isSpreadEnabled = false;
    damageHandler->AddDamage(damageInfo, affectedCollider);
}

void PeriodicalFireDamage::Remove() {
    constexpr float DIE_DOWN_SECONDS = 2;
    if (flames) {
        for (const Ref<ParticleEffect>& flame : flames->GetAllBelow<ParticleEffect>()) flame->Stop();
        // The flames outlive the effect by two seconds so that the last particles can fade. The
        // exchange leaves flames null, so a repeated Remove skips this block.
        Scene::Destroy(std::exchange(flames, nullptr), DIE_DOWN_SECONDS);
    }
    PeriodicalDamage::Remove();
}

// ---------------------------------------------------------------- electricity

void PeriodicalElectricityDamage::ApplyPeriodicalDamage(const Ref<CharacterDamageHandler>& handler,
                                                        const PeriodicalDamageInfo& info,
                                                        const Ref<Collider>& collider) {
    PeriodicalDamage::ApplyPeriodicalDamage(handler, info, collider);
    handler->Character()->StartElectricityAnimation();
    handler->Character()->StartElectricityEffect();
}

void PeriodicalElectricityDamage::Remove() {
    damageHandler->Character()->StopElectricityEffect(0);
    PeriodicalDamage::Remove();
}

Ref<SceneObject> PeriodicalElectricityDamage::ElectricityEffectBlueprint() const {
    Ref<EffectsManager> effects = EffectsManager::InstanceIfExist();
    return effects ? effects->EffectBlueprintByType(effectType) : nullptr;
}

// ---------------------------------------------------------------- all effects of a fighter

Ref<PeriodicalDamage> CharacterDamageHandler::BlueprintOf(PeriodicalDamageType type,
                                                          WeaponType weapon) const {
    // The first match wins, so the order of the blueprints matters if several accept the same type
    // and weapon.
    for (const Ref<PeriodicalDamage>& blueprint : periodicalDamageBlueprints)
        if (blueprint && blueprint->IsFor(type, weapon)) return blueprint;
    return {};
}

// The look of the shock depends on the fighter whose turn it is, not on the one who suffers it.
// Without an active fighter, plain Electricity is used. The result is null if no electric
// blueprint matches.
Ref<SceneObject> CharacterDamageHandler::ElectricityEffectBlueprint() const {
    const Ref<Match> level = character->GetLevel();
    Ref<::Character> acting = level ? level->teams.ActiveCharacter() : nullptr;
    Ref<PeriodicalElectricityDamage> shock =
        BlueprintOf(acting ? acting->ShockType() : PeriodicalDamageType::Electricity)
            .As<PeriodicalElectricityDamage>();
    return shock ? shock->ElectricityEffectBlueprint() : nullptr;
}

void CharacterDamageHandler::AddDamage(const PeriodicalDamageInfo& info,
                                       const Ref<Collider>& affectedCollider) {
    if (character->IsFinishHim) return character->ApplyPeriodicalDamage(info);  // starts the finishing scene
    // A fighter who has burned for a while doesn't catch fire again: one who rolls from fire to fire would
    // burn on and on, and the turn would wait.
    constexpr float CATCHES_FIRE_UNTIL = 0.8f;  // seconds after the first fire
    Ref<PeriodicalDamage> blueprint = BlueprintOf(info.type, info.weaponType);
    const Ref<::Character> fighter = character.As<::Character>();
    if (fighter && fighter->CanDodge) return;  // a dodging fighter doesn't catch fire either
    if (character->IsDead() || !blueprint || !affectedCollider || secondsSuffered > CATCHES_FIRE_UNTIL)
        return;
    Ref<PeriodicalDamage> damage = Scene::Instantiate(blueprint);
    damage->ApplyPeriodicalDamage(this, info, affectedCollider);
    // Makes the turn wait for this effect until its action is released, either by ReleaseTurn or
    // when UpdateHandler removes the effect.
    damage->action = TurnAction(character->GetLevel(), damage.Get());
    periodicalDamages.push_back(damage);
}

// Lets the turn go on while the effects keep running and doing damage.
void CharacterDamageHandler::ReleaseTurn() {
    for (const Ref<PeriodicalDamage>& damage : periodicalDamages)
        if (damage) damage->action.Release();
}

void CharacterDamageHandler::RemovePeriodicalDamage(const Ref<PeriodicalDamage>& damage) {
    removedPeriodicalDamages.push_back(damage);
}

void CharacterDamageHandler::UpdateHandler(float deltaTime) {
    // Drops effects that were destroyed together with their body part. The others may add new ones, so the
    // loop runs over a copy.
    std::erase(periodicalDamages, nullptr);
    const auto running = periodicalDamages;
    // Counts across overlapping effects and returns to 0 only when none is left, after which the
    // fighter can catch fire again.
    secondsSuffered = running.empty() ? 0 : secondsSuffered + deltaTime;
    // Runs from the newest effect to the oldest. IsFinishHim is read anew for each, so a change
    // made during one tick already counts for the next effect.
    for (auto damage = running.rbegin(); damage != running.rend(); ++damage)
        if (*damage && character->IsFinishHim)
            (*damage)->Remove();  // otherwise it would start the finishing scene before the throw hits
        else if (*damage)
            (*damage)->UpdateDamage(deltaTime);

    // Only one effect ends in each step; the others call Remove again in the next.
    for (const Ref<PeriodicalDamage>& damage : std::exchange(removedPeriodicalDamages, {})) {
        // The exchange has emptied the list, so effects behind the first live one are forgotten
        // here and must queue themselves again. Three fires that expire together thus vanish over
        // three steps, the newest first.
        if (!damage) continue;
        std::erase(periodicalDamages, damage);
        damage->action.Release();
        Scene::Destroy(&damage->Object());
        break;
    }
}
