/*
 * Looks up a fighter's art, weapon and names by CharacterNameType and puts the art into elements
 * of a screen. The lookups go through the ObjectsSpawner of the LevelsManager, so that manager
 * must exist before they are used. Only AlternateAnimation() keeps state between calls.
 */
#include "screens/Fighters.h"

#include "engine/core/Random.h"
#include "game/WeaponType.h"
#include "game/characters/CharactersDatabase.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "game/weapons/WeaponGeneral.h"
#include "ui/toolkit/Portraits.h"

static Ref<ObjectsSpawner> Spawner() {
    return LevelsManager::Instance()->ObjectsSpawner();
}

void Fighters::Show(Skeleton& puppet, CharacterNameType who, const std::string& animation) {
    Portraits::Show(puppet, Spawner()->GetCharacterSpriteFullBody(who).art, animation);
}

void Fighters::ShowArmed(Skeleton& puppet, CharacterNameType who, const std::string& animation) {
    Show(puppet, who, animation);
    const WeaponType weapon = Spawner()->FirstWeaponOf(who);
    if (weapon == WeaponType::None) return;
    auto hold = [&puppet](const char* hand, const std::string& art) {
        // A weapon whose Bow() is empty leaves the left hand as Show() set it.
        if (!art.empty()) puppet.ShowInSlot(puppet.Slot(hand), Art::Load(art), "");
    };
    hold("skeleton_hand_r", "weapons/" + ToText(weapon));
    hold("skeleton_hand_l", Spawner()->GetWeapon(weapon)->Bow());
}

std::string Fighters::AlternateAnimation(std::string_view animation) {
    static std::map<std::string, int, std::less<>> lastOnes;
    // Each name has its own entry, which begins at 1 or 2 at random; 3 - last then swaps the two.
    // An entry that begins at 1 gives "_2", "_1", "_2". The random number is drawn on every call
    // but used only for a new name.
    int& last = lastOnes.try_emplace(std::string(animation), CosmeticRandom().Integer(1, 3)).first->second;
    return Format("{}_{}", animation, last = 3 - last);
}

std::string Fighters::Bow() {
    return Format("winning_{}", CosmeticRandom().Integer(1, 6));
}

void Fighters::ShowHead(Image& image, CharacterNameType who) {
    const CharacterSprite head = Spawner()->GetCharacterSpritePortrait(who);
    Portraits::Show(image, head.art, head.part);
}

void Fighters::ShowFullBody(Image& image, CharacterNameType who) {
    Portraits::Show(image, Spawner()->GetCharacterSpriteFullBody(who).art, "");
}

std::string Fighters::Name(CharacterNameType who) {
    return Spawner()->CharactersDatabase()->GetNameByType(who);
}
std::string Fighters::ShortName(CharacterNameType who) {
    return Spawner()->CharactersDatabase()->GetShortNameByType(who);
}
