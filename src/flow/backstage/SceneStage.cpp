/*
 * Offers the command "scene", which stages a duel of one against one and starts it as a
 * FatalityTest. PlayScene turns the words into a weapon, a victim and a place, hands them to
 * LevelsManager and starts the game. It returns an empty text on success and otherwise the reason.
 */
#include "flow/backstage/SceneStage.h"

#include "flow/GameManager.h"
#include "flow/Managers.h"
#include "flow/backstage/KestrevDebugMenuScreen.h"
#include "flow/campaign/StagesManager.h"
#include "game/characters/Character.h"
#include "game/match/LevelsManager.h"

namespace {

using Words = std::vector<std::string>;

// Whom the weapon suits.
Ref<Character> OwnerOf(WeaponType weapon, ObjectsSpawner& cast) {
    // The order of the cast decides if several fighters can use the weapon. If nobody can, the
    // spawner picks somebody.
    for (CharacterNameType name : cast.CharactersNameTypes()) {
        Ref<Character> one = cast.GetCharacter(name);
        const std::vector<WeaponType>& weapons = one->AvailableWeapons();
        if (std::find(weapons.begin(), weapons.end(), weapon) != weapons.end()) return one;
    }
    return cast.GetCharacterOrAnother(CharacterNameType::None);
}

template <class Enum>
Enum Named(const Words& words, std::size_t index, Enum otherwise) {
    // Only an absent word takes the default. An unknown one throws, so a typing error can't start
    // a different scene unnoticed.
    if (index >= words.size()) return otherwise;
    for (Enum each : AllOf<Enum>())
        if (ToText(each) == words[index]) return each;
    throw std::runtime_error("there is no " + words[index]);
}

std::string PlayScene(const Words& words) {
    Ref<GameManager> game = GameManager::InstanceIfExist();
    Ref<LevelsManager> levels = LevelsManager::InstanceIfExist();
    if (!game || !levels) return "the game is still loading";
    const bool isLeftBeaten = words.size() > 3 && words[3] == "left";
    if (words.empty() || words.size() > 4 || (words.size() == 4 && !isLeftBeaten))
        return "expected: WEAPON [VICTIM [PLACE [left]]]";

    ObjectsSpawner& cast = *levels->ObjectsSpawner();
    const WeaponType weapon = Named(words, 0, WeaponType::None);
    const Ref<Character> victim = cast.GetCharacter(Named(words, 1, CharacterNameType::RobinHood));
    const LocationType place = Named(words, 2, LocationType::Village);
    if (!victim) return words[1] + " isn't in the cast";

    // Comes after the checks of the words, because it ends the current match.
    KestrevDebugMenuScreen::Open();
    // Takes the duel out of the campaign: StagesManager stores no result while it is inactive.
    Managers::Instance()->CachedStagesManager()->DeactivateStages();
    // The weapon's owner always stands opposite the victim, who is on the right unless "left" was
    // given.
    levels->FirstSelectedCharacter = isLeftBeaten ? victim : OwnerOf(weapon, cast);
    levels->SecondSelectedCharacter = isLeftBeaten ? OwnerOf(weapon, cast) : victim;
    levels->FirstSelectedCount = levels->SecondSelectedCount = 1;
    levels->SelectedPlace = place;
    levels->SelectedWeapon = weapon;
    levels->IsLeftSideBeaten = isLeftBeaten;
    game->CurrentGameType = GameType::FatalityTest;
    game->StartGame();
    return "";
}

}  // namespace

Host::Command SceneCommand() {
    return {"scene", "WEAPON [VICTIM [PLACE [left]]]", "ends a duel with it; \"left\": the left side loses", PlayScene};
}
