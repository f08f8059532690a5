#pragma once
// A team's formation: places with a small random offset, a backyard for fighters who find no free place, and
// boxes as cover.

#include "engine/render/Renderer.h"
#include "game/characters/CharacterBase.h"

class ICharacterPlace {
public:
    virtual ~ICharacterPlace() = default;
    virtual bool IsVacant() const = 0;
    virtual void Reset() = 0;
    virtual void CheckIn(const Ref<CharacterBase>& character) = 0;
    virtual Color GetDimColor() const = 0;
    virtual float GetScaleMultiplier() const = 0;
};

class CharacterPlace : public Component, public ICharacterPlace {
public:
    FIELDS(CharacterPlace, Component, SortingOrderAdd, randomMinY, randomMaxY, randomMinX, randomMaxX, scale,
           shadow, tier)
    bool IsVacant() const override { return !guest; }
    void Reset() override { guest = nullptr; }
    void CheckIn(const Ref<CharacterBase>& character) override;
    Color GetDimColor() const override { return shadow; }
    float GetScaleMultiplier() const override { return scale; }

private:
    int SortingOrderAdd = 0;
    float randomMinY = -10, randomMaxY = 10, randomMinX = -10, randomMaxX = 10;
    float scale = 1;
    Color shadow;
    int tier = 0;
    Ref<CharacterBase> guest;
};

class CharacterBackyard : public Component, public ICharacterPlace {
public:
    FIELDS(CharacterBackyard, Component, randomMinX, randomMaxX, randomMinY, randomMaxY)
    bool IsVacant() const override { return true; }
    void Reset() override {}
    void CheckIn(const Ref<CharacterBase>& character) override;
    Color GetDimColor() const override { return {}; }
    float GetScaleMultiplier() const override { return 1; }
    int Side = 1;  // team number

private:
    float randomMinX = 50, randomMaxX = 100, randomMinY = -10, randomMaxY = 10;
};

class Box;

class CharacterPlacer : public Component {
public:
    FIELDS(CharacterPlacer, Component, backyard)
    void SetSide(int side);  // team number, for the backyard and the boxes
    bool IsEmpty() const { return guests.empty(); }
    ICharacterPlace& CheckIn(const Ref<CharacterBase>& character);
    // Gives new places to the fighters that pass the filter. The others stay guests, but have no place.
    void Rearrange(const std::function<bool(const CharacterBase&)>& filter = {});
    bool IsBoxesAtTierDestroyed(int tier) const;
    std::vector<Rect> Cover() const;  // bounds of the boxes that still stand

    void OnWake() override;

private:
    Ref<CharacterBackyard> backyard;
    std::vector<Ref<CharacterPlace>> places;
    std::vector<Ref<CharacterBase>> guests;
    std::vector<Ref<Box>> boxes;
};

// Cover that stops the opponents' weapons; its own team throws through it. A weapon that hits it may damage
// it by one step, at most once per turn. It collapses when the last fighter of its team waits to be finished
// off.
class Box : public Component {
public:
    FIELDS(Box, Component, chanceToDestroy, destructionVFX, tier, placer, boxHalfDamagedImage,
           boxDamagedImage, maxDistanceBetweenBoxAndBody, hitSound, breakSound, damagedHeight)
    int Tier() const { return tier; }
    bool IsDestroyed() const { return isDestroyed; }
    int PlayerSide = 1;  // number of the team that it covers

    void OnEnable() override;
    void OnStart() override;
    void OnContactBegin(const Contact& contact) override { Touched(contact); }
    void OnTriggerBegin(const Contact& contact) override { Touched(contact); }

private:
    void Touched(const Contact& contact);
    void Shake();
    void DamageBox();
    void Destroy();
    void ShowDamage();
    void DropWeapons();
    void PlayDestruction();
    void OnPlayerChange(int playerNumber);
    void CharacterBase_OnCharacterFall(int characterTier, float characterPositionX);

    float chanceToDestroy = 0.1f, maxDistanceBetweenBoxAndBody = 80;
    Ref<SceneObject> destructionVFX;
    int tier = 0;
    Ref<CharacterPlacer> placer;
    std::string boxHalfDamagedImage, boxDamagedImage;  // names of parts of its drawing
    std::string hitSound, breakSound;
    float damagedHeight = 1;  // fraction of its height that is left when it is badly damaged
    int health = 2;
    bool canBeDamaged = true, isDestroyed = false;
    RoutineHandle breaking;
};
