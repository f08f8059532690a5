/*
 * Runs the debug screen on which a duel or a campaign level is picked and started. Open first
 * clears away what is running, then shows the screen. OnWake fills the selectors from the game's
 * own lists, and OnEnable links them: a new world refills the stages, and a new stage refills the
 * levels. The start methods turn the selectors' positions and texts into settings of LevelsManager
 * or StagesManager before a match begins.
 */
#include "flow/backstage/KestrevDebugMenuScreen.h"

#include "flow/GameManager.h"
#include "flow/backstage/OptionSelector.h"
#include "flow/campaign/StagesManager.h"
#include "game/WeaponType.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterNameType.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "game/world/LocationType.h"
#include "meta/TutorialManager.h"
#include "sound/Music.h"
#include "ui/PopupManager.h"
#include "ui/ScreenManager.h"
#include "ui/toolkit/Portraits.h"
#include "utils/Scheduler.h"

REGISTER(KestrevDebugMenuScreen)

namespace {
constexpr int MAX_FIGHTERS = 7;         // per team; no formation has more places
constexpr int FIRST_OFFERED_WORLD = 1;  // world 0 is the tutorial's
constexpr const char* ANY = "Any";
constexpr const char* OWN = "Own";  // option: the left team keeps its fighter's own weapon

std::vector<std::string> NumberOptions(int from, int count) {
    std::vector<std::string> numbers;
    for (int i = 0; i < count; ++i) numbers.push_back(std::to_string(from + i));
    return numbers;
}
}  // namespace

void KestrevDebugMenuScreen::Open() {
    // Cancel scheduled calls: they could open a screen that replaces this one.
    scheduler->UnscheduleAllMethodForTarget(gameManager.Get());
    scheduler->UnscheduleAllMethodForTarget(stagesManager.Get());
    while (popupManager->ActivePopup()) popupManager->HideActivePopupImmediately();
    // There is no match to stop when Open is called from a menu. Pausing is reset as well, since a
    // match may have been paused when it was stopped.
    if (levelsManager->CurrentLevel()) gameManager->StopGame();
    gameManager->SetIsGamePaused(false);
    gameManager->IsMatchFromMenu = false;
    TutorialManager::Instance()->TurnOffTutorials();
    screenManager->ShowScreen(GUIScreenType::KestrevDebugMenuScreen);
}

void KestrevDebugMenuScreen::OpenWhenReady() {
    gameManager->StartRoutine([]() -> Routine {
        while (screenManager->ActiveScreen() == GUIScreenType::None || screenManager->IsTransitionVisible())
            co_await NextFrame();
        Open();
    });
}

void KestrevDebugMenuScreen::AndroidBackButtonPressed() {
    gameManager->StartMenu();
}

void KestrevDebugMenuScreen::OnWake() {
    BaseKestrevScreen::OnWake();
    // Any and Own come first because position 0 is the fallback for an earlier choice that isn't
    // in the list. The place None is such a case: it is left out below, so it selects Any.
    std::vector<std::string> cast, places{ANY}, weapons{OWN};
    for (CharacterNameType type : AllOf<CharacterNameType>())
        if (levelsManager->ObjectsSpawner()->IsCharacterAvailable(type)) cast.push_back(ToText(type));
    for (LocationType type : AllOf<LocationType>())
        if (type != LocationType::None) places.push_back(ToText(type));
    for (WeaponType type : levelsManager->ObjectsSpawner()->WeaponsTypes()) weapons.push_back(ToText(type));
    // Preselects what was chosen for the last duel.
    auto indexOf = [](const std::vector<std::string>& options, const std::string& text, int otherwise) {
        const auto found = std::find(options.begin(), options.end(), text);
        return found == options.end() ? otherwise : int(found - options.begin());
    };
    auto nameOf = [](const Ref<Character>& last) {
        return last ? ToText(last->CharacterNameType()) : std::string();
    };
    // Without an earlier duel the teams get positions 0 and 1, so that they start with different
    // fighters.
    firstTeamCharacterSelector->SetOptions(cast,
                                           indexOf(cast, nameOf(levelsManager->FirstSelectedCharacter), 0));
    secondTeamCharacterSelector->SetOptions(cast,
                                            indexOf(cast, nameOf(levelsManager->SecondSelectedCharacter), 1));
    // Counts start at 1 and positions at 0: a team of 3 selects position 2, and StartDuel adds the
    // 1 again.
    firstTeamCountSelector->SetOptions(NumberOptions(1, MAX_FIGHTERS), levelsManager->FirstSelectedCount - 1);
    secondTeamCountSelector->SetOptions(NumberOptions(1, MAX_FIGHTERS),
                                        levelsManager->SecondSelectedCount - 1);
    placeSelector->SetOptions(places, indexOf(places, ToText(levelsManager->SelectedPlace), 0));
    weaponSelector->SetOptions(weapons, indexOf(weapons, ToText(levelsManager->SelectedWeapon), 0));

    // Starts at -1 to leave out the tutorial's world: with worlds 0 to 3 open and 4 coming soon,
    // -1 + 4 = 3, which offers 1, 2 and 3. Open worlds must come first in the list, as a position
    // becomes an index by adding 1.
    int worlds = -FIRST_OFFERED_WORLD;
    for (const Ref<WorldConfiguration>& world : stagesManager->Worlds()) worlds += !world->IsComingSoon();
    worldSelector->SetOptions(NumberOptions(FIRST_OFFERED_WORLD, worlds));
    // The selectors' events are linked only in OnEnable, so the dependent lists and the faces are
    // filled here directly.
    OfferStages();
    ShowFaces();
}

void KestrevDebugMenuScreen::ShowFaces() {
    for (const Ref<OptionSelector>& selector : {firstTeamCharacterSelector, secondTeamCharacterSelector}) {
        const CharacterSprite face = levelsManager->ObjectsSpawner()->GetCharacterSpritePortrait(
            ParseEnum<CharacterNameType>(selector->Text()));
        Portraits::Show(*selector->Object().Find("image")->Get<Image>(), face.art, face.part);
    }
}

void KestrevDebugMenuScreen::OfferStages() {
    const auto& world = stagesManager->Worlds()[std::size_t(worldSelector->Index() + FIRST_OFFERED_WORLD)];
    stageSelector->SetOptions(NumberOptions(1, int(world->Stages().size())));
    OfferLevels();
}

// Reads the stage selector, so the stages of the chosen world must be offered first; otherwise the
// position could lie outside that world's list.
void KestrevDebugMenuScreen::OfferLevels() {
    const auto& world = stagesManager->Worlds()[std::size_t(worldSelector->Index() + FIRST_OFFERED_WORLD)];
    levelSelector->SetOptions(
        NumberOptions(1, world->Stages()[std::size_t(stageSelector->Index())]->LevelsCount()));
}

void KestrevDebugMenuScreen::OnEnable() {
    PlayMusic(Theme::Menu);
    Subscribe(firstTeamCharacterSelector->OnChanged, [this] { ShowFaces(); });
    Subscribe(secondTeamCharacterSelector->OnChanged, [this] { ShowFaces(); });
    Subscribe(worldSelector->OnChanged, [this] { OfferStages(); });
    Subscribe(stageSelector->OnChanged, [this] { OfferLevels(); });
}

void KestrevDebugMenuScreen::StartDuel(GameType type) {
    stagesManager->DeactivateStages();
    auto chosen = [](const Ref<OptionSelector>& selector) {
        return levelsManager->ObjectsSpawner()->GetCharacter(ParseEnum<CharacterNameType>(selector->Text()));
    };
    levelsManager->FirstSelectedCharacter = chosen(firstTeamCharacterSelector);
    levelsManager->SecondSelectedCharacter = chosen(secondTeamCharacterSelector);
    levelsManager->FirstSelectedCount = firstTeamCountSelector->Index() + 1;
    levelsManager->SecondSelectedCount = secondTeamCountSelector->Index() + 1;
    levelsManager->SelectedPlace = ParseEnum<LocationType>(placeSelector->Text());
    levelsManager->SelectedWeapon = ParseEnum<WeaponType>(weaponSelector->Text());
    // Reset for each duel, as a scene started by FatalityCommands may have left it true.
    levelsManager->IsLeftSideBeaten = false;
    gameManager->CurrentGameType = type;
    gameManager->StartGame();
}

// World 2, stage 3 and level 1 on the screen become the indexes 2, 2 and 0: a world is shown by
// its index, while stages and levels are shown one above theirs.
void KestrevDebugMenuScreen::GoToChosenLevel() {
    stagesManager->SetWorld(worldSelector->Index() + FIRST_OFFERED_WORLD);
    stagesManager->SetStage(worldSelector->Index() + FIRST_OFFERED_WORLD, stageSelector->Index());
    stagesManager->SetLevel(levelSelector->Index());
}

void KestrevDebugMenuScreen::StartStage() {
    GoToChosenLevel();
    // If the game has this screen, it is shown and no match is started here; otherwise the lines
    // below start the stage directly.
    if (screenManager->HasScreen(GUIScreenType::StartStageKestrev))
        return screenManager->HideCurrentAndShow(GUIScreenType::StartStageKestrev, {}, true);
    stagesManager->ResetStageAvailableCharacters();
    stagesManager->Activate(false);
    gameManager->StartGame();
}

void KestrevDebugMenuScreen::StartStageAutoTest() {
    GoToChosenLevel();
    stagesManager->ResetStageAvailableCharacters();
    stagesManager->Activate(false);
    // Set after Activate, so that nothing set there can replace it. Unlike StartStage, this method
    // doesn't look for a stage screen but starts the match at once.
    gameManager->CurrentGameType = GameType::ComputerVsComputer;
    gameManager->StartGame();
}
