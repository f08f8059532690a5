#include "screens/Fighters.h"

#include "engine/core/Random.h"
#include "game/match/LevelsManager.h"
#include "ui/toolkit/Portraits.h"

static Ref<ObjectsSpawner> Spawner() {
    return LevelsManager::Instance()->ObjectsSpawner();
}

void Fighters::Show(Skeleton& puppet, CharacterNameType who, const std::string& animation) {
    Portraits::Show(puppet, Spawner()->GetCharacterSpriteFullBody(who).art, animation);
}

std::string Fighters::Either(std::string_view animation) {
    return Format("{}_{}", animation, LooksRandom().Integer(1, 3));
}

std::string Fighters::Bow() {
    return Format("winning_{}", LooksRandom().Integer(1, 6));
}

void Fighters::ShowHead(Image& image, CharacterNameType who) {
    const CharacterSprite head = Spawner()->GetCharacterSpritePortrait(who);
    Portraits::Show(image, head.art, head.part);
}

void Fighters::ShowWhole(Image& image, CharacterNameType who) {
    Portraits::Show(image, Spawner()->GetCharacterSpriteFullBody(who).art, "");
}

std::string Fighters::Name(CharacterNameType who) {
    return Spawner()->CharactersDatabase()->GetNameByType(who);
}
std::string Fighters::ShortName(CharacterNameType who) {
    return Spawner()->CharactersDatabase()->GetShortNameByType(who);
}
