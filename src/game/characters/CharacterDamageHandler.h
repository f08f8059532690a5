#pragma once
// Damage over time: fire, acid, electricity. Each tick does less damage than the one before. Until the effect
// is over, the fighter stays down and the turn waits.

#include "game/HitRecords.h"
#include "game/TurnAction.h"
#include "game/WeaponType.h"

class CharacterDamageHandler;
class CharacterBase;
enum class EffectType : int;

// One running effect, on the body part that it hurts. This base class does the damage; subclasses add the
// visuals.
class PeriodicalDamage : public Component {
public:
    FIELDS(PeriodicalDamage, Component, type, weaponType)
    bool IsFor(PeriodicalDamageType kind, WeaponType weapon) const {
        return kind == type && (weaponType == WeaponType::None || weaponType == weapon);
    }
    virtual void ApplyPeriodicalDamage(const Ref<CharacterDamageHandler>& handler,
                                       const PeriodicalDamageInfo& info, const Ref<Collider>& collider);
    virtual void UpdateDamage(float deltaTime);
    virtual void Remove();

protected:
    friend class CharacterDamageHandler;
    PeriodicalDamageType type = PeriodicalDamageType::None;
    WeaponType weaponType{};  // only for this weapon; None: for all
    Ref<CharacterDamageHandler> damageHandler;
    PeriodicalDamageInfo damageInfo;
    Ref<Collider> affectedCollider;
    float currentTime = 0, currentPeriodicalDamage = 0, periodicalDamageTick = 0;
    float currentPeriodicalDamageTime = 0;  // until the next tick
    TurnAction action;
};

// Damage by fire, acid or ink, and the effect that shows it. If it may spread, it starts a second one on the
// same body part.
class PeriodicalFireDamage : public PeriodicalDamage {
public:
    FIELDS(PeriodicalFireDamage, PeriodicalDamage, spreadMinDelay, spreadMaxDelay, effectType)
    void ApplyPeriodicalDamage(const Ref<CharacterDamageHandler>& handler, const PeriodicalDamageInfo& info,
                               const Ref<Collider>& collider) override;
    void UpdateDamage(float deltaTime) override;
    void Remove() override;

protected:
    virtual void SpreadPeriodicalDamage();

private:
    float spreadMinDelay = 0.3f, spreadMaxDelay = 0.5f;
    EffectType effectType{};
    Ref<SceneObject> flames;
    float spreadDelay = -1;  // seconds; below 0: doesn't spread any more
};

class PeriodicalElectricityDamage : public PeriodicalDamage {
public:
    FIELDS(PeriodicalElectricityDamage, PeriodicalDamage, effectType)
    void ApplyPeriodicalDamage(const Ref<CharacterDamageHandler>& handler, const PeriodicalDamageInfo& info,
                               const Ref<Collider>& collider) override;
    void Remove() override;
    Ref<SceneObject> ElectricityEffectBlueprint() const;

private:
    EffectType effectType{};
};

class CharacterDamageHandler : public Component {
public:
    FIELDS(CharacterDamageHandler, Component, periodicalDamageBlueprints)
    void Init(const Ref<CharacterBase>& newCharacter) { character = newCharacter; }
    Ref<CharacterBase> Character() const { return character; }

    void AddDamage(const PeriodicalDamageInfo& info, const Ref<Collider>& affectedCollider);
    bool IsPeriodicalDamageActive() const { return !periodicalDamages.empty(); }
    void UpdateHandler(float deltaTime);  // each physics step
    void ReleaseTurn();                   // the turn no longer waits for these effects
    void RemovePeriodicalDamage(const Ref<PeriodicalDamage>& damage);
    Ref<SceneObject> ElectricityEffectBlueprint() const;  // shown on victims of a shock

private:
    Ref<PeriodicalDamage> BlueprintOf(PeriodicalDamageType type, WeaponType weapon = WeaponType::None) const;

    std::vector<Ref<PeriodicalDamage>> periodicalDamageBlueprints, periodicalDamages,
        removedPeriodicalDamages;
    Ref<CharacterBase> character;
    float secondsSuffered = 0;  // since the first running effect began
};
