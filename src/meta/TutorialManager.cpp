#include "meta/TutorialManager.h"

#include "engine/ui/DebugGui.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "game/GameTime.h"
#include "game/abilities/AbilitySettings.h"
#include "game/characters/Character.h"
#include "game/match/ArrowDragger.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "meta/AbilitiesManager.h"
#include "meta/GiftsManager.h"
#include "meta/RewardsManager.h"
#include "meta/StatisticsManager.h"
#include "ui/PopupManager.h"
#include "ui/ScreenManager.h"
#include "utils/CustomGUI.h"

REGISTER(TutorialManager)

Event<> TutorialManager::OnUpgradeSkillTutorialStarted;

namespace {
constexpr const char* TUTORIAL_DATA = "tutorial_data";

struct StepSettings {
    bool isPausing;            // pauses the match while its page is shown
    const char *shown, *done;  // analytics events
    float nextPageDelay;       // seconds until the next page; MANUAL: it waits for ExecuteStep()
};
constexpr float MANUAL = -1;

const StepSettings& StepSettingsOf(TutorialStepType step) {
    static constexpr StepSettings STEP_SETTINGS[] = {
        {true, "tutor_aim_popup_show", "", MANUAL},
        {true, "tutor_abilities_highlight_1", "tutor_abilities_use_1", MANUAL},
        {true, "", "tutor_reroll_use", 0.4f},
        {false, "tutor_abilities_reroll_show", "tutor_abilities_reroll_choose", MANUAL},
        {false, "tutor_abilities_reroll_highlight_accept", "tutor_abilities_reroll_accept", 0.4f},
        {true, "tutor_abilities_highlight_2", "tutor_abilities_use_2", MANUAL},
        {false, "", "tutor_abilities_upgrade_show", 0.1f},
        {false, "", "tutor_abilities_upgrade_use", MANUAL},
        {false, "", "tutor_dailygift_show", 0.1f},
        {false, "", "tutor_dailygift_popup_show", 1},  // the coins come out of their box first
        {false, "", "tutor_dailygift_popup_close", MANUAL},
        {false, "", "tutor_startstage_show", 0.3f},
        {false, "", "tutor_startstage_choose_paid", MANUAL}};
    static_assert(std::size(STEP_SETTINGS) == int(TutorialStepType::BuyCharacterButtonClick) + 1);
    return STEP_SETTINGS[int(step)];
}

Ref<Level> CurrentLevel() {
    return LevelsManager::InstanceIfExist()->CurrentLevel();
}

// True if the control that the step's page points at can be used now.
bool IsStepControlUsable(TutorialStepType step) {
    Ref<AbilitiesManager> abilities = AbilitiesManager::InstanceIfExist();
    Ref<Level> match = CurrentLevel();
    const bool areAbilitiesShown =
        match && match->CanShowAbilitiesPanel() && !match->ArrowDragger->IsPlayerDragging() &&
        !abilities->IsAbilityActivatedThisTurn && !abilities->AvailablePlayerAbilities().empty();
    switch (step) {
        case TutorialStepType::AbilityFirstClick:
        case TutorialStepType::AbilitySecondClick:
            return areAbilitiesShown &&
                   abilities->AbilityActivatePrice(abilities->AvailablePlayerAbilities().front()) == 0;
        case TutorialStepType::RerollClick:
            return areAbilitiesShown && abilities->HasEnoughMoneyToReroll();
        case TutorialStepType::SkillsUpgradeClick:
            return !abilities->IsHasNewAbility();  // new abilities are shown first
        case TutorialStepType::ChooseRerollSkill:
        case TutorialStepType::RerollApplyClick:
            return ScreenManager::InstanceIfExist()->IsOnTop(GUIScreenType::AbilityRerollKestrev);
        default:
            return true;
    }
}

bool CanUpgradeAnyAbility() {
    Ref<AbilitiesManager> abilities = AbilitiesManager::InstanceIfExist();
    const auto all = abilities->UpgradableAbilities();
    return std::any_of(all.begin(), all.end(), [&](const Ref<AbilitySettingsBase>& one) {
        return abilities->HasEnoughMoneyToUpgrade(one->AbilityType);
    });
}
}  // namespace

// -------------------------------------------------------------------------------------------- what is stored

const TutorialData& TutorialManager::Data() const {
    if (!tutorialData) {
        tutorialData = CustomPlayerPrefs::GetObjectValue<TutorialData>(TUTORIAL_DATA);
        for (TutorialType type : AllOf<TutorialType>()) {
            auto& known = tutorialData->tutorials;
            if (std::none_of(known.begin(), known.end(),
                             [type](const Tutorial& one) { return one.type == type; }))
                known.push_back({type, false});
        }
    }
    return *tutorialData;
}
void TutorialManager::Save() {
    CustomPlayerPrefs::SetObjectValue(TUTORIAL_DATA, Data(), true);
}

bool TutorialManager::IsTutorialComplete(TutorialType type) const {
    const auto& all = Data().tutorials;
    return std::any_of(all.begin(), all.end(),
                       [type](const Tutorial& one) { return one.type == type && one.isComplete; });
}
bool TutorialManager::IsTutorialEnabled() const {
    return StatisticsManager::InstanceIfExist()->IsTutorialEnabled().value_or(isTutorialEnabled);
}
void TutorialManager::SetIsTutorialEnabled(bool isEnabled) {
    StatisticsManager::InstanceIfExist()->SetIsTutorialEnabled(isEnabled);
}

// --------------------------------------------------------------------------------------------------- queries

std::optional<TutorialStepType> TutorialManager::ActiveStep() const {
    const auto* steps = activeTutorial ? tutorialSettings.Find(*activeTutorial) : nullptr;
    if (!steps || tutorialStepIndex >= steps->size()) return {};
    return (*steps)[tutorialStepIndex];
}

bool TutorialManager::CanShowAbilities() const {
    return ActiveStep() != TutorialStepType::Shoot;
}
bool TutorialManager::CanReroll() const {
    return !IsInMatch() ||
           (ActiveStep() != TutorialStepType::Shoot && ActiveStep() != TutorialStepType::AbilityFirstClick);
}
bool TutorialManager::IsRerollFree() const {
    return ActiveStep() == TutorialStepType::RerollClick;
}
bool TutorialManager::IsMatchPausedByTutorial() const {
    return isStepShown && ActiveStep() && StepSettingsOf(*ActiveStep()).isPausing;
}
bool TutorialManager::CanShowMainMenuButtonOnPausePopup() const {
    return !IsInMatch();
}
bool TutorialManager::NeedShowMainMenuDailyGiftButton() const {
    return !IsInMatch() && activeTutorial != TutorialType::UpgradeSkill;
}
bool TutorialManager::IsRerollAbilitiesScreenScrollEnable() const {
    const std::optional<TutorialStepType> step = ActiveStep();
    return IsTutorialComplete(TutorialType::Fight) ||
           (step != TutorialStepType::RerollClick && step != TutorialStepType::ChooseRerollSkill &&
            step != TutorialStepType::RerollApplyClick);
}

bool TutorialManager::ShouldStartUpgradeSkillTutorial() const {
    return !IsTutorialActive() && IsTutorialComplete(TutorialType::Fight) &&
           !IsTutorialComplete(TutorialType::UpgradeSkill);
}
bool TutorialManager::ShouldStartDailyGiftTutorial() const {
    return !IsTutorialActive() && IsTutorialComplete(TutorialType::Fight) &&
           IsTutorialComplete(TutorialType::UpgradeSkill) && !IsTutorialComplete(TutorialType::DailyGift);
}
bool TutorialManager::ShouldStartCharacterBuyTutorial() const {
    return !IsTutorialActive() && IsTutorialComplete(TutorialType::Fight) &&
           IsTutorialComplete(TutorialType::UpgradeSkill) && IsTutorialComplete(TutorialType::DailyGift) &&
           !IsTutorialComplete(TutorialType::CharacterBuy);
}

// ---------------------------------------------------------------------------------------- running a tutorial

void TutorialManager::ActivateTutorial(TutorialType type) {
    if (!tutorialSettings.Contains(type)) throw std::logic_error(Format("tutorial {0} has no steps", type));
    HidePage();
    activeTutorial = type;
    tutorialStepIndex = 0;
    tutorialDuels = 0;
    // The first page of this tutorial isn't shown here: it waits for the camera.
    if (type == TutorialType::Fight) {
        Ref<StatisticsManager> profile = StatisticsManager::InstanceIfExist();
        const int price = AbilitiesManager::InstanceIfExist()->InGameReRollPrice();
        // Give the player the coins for a reroll. If the tutorial starts again, they keep what they have
        // earned since.
        const bool hasEarned = profile->CoinsIncome() > 0;
        return profile->SetCoins(hasEarned ? std::max(profile->Coins(), price) : price);
    }
    if (type == TutorialType::UpgradeSkill) OnUpgradeSkillTutorialStarted();
    ExecuteStep();
}

void TutorialManager::CheckIfNeedToActivateTutorial() {
    // Skip the gift tutorial if the player has already taken today's gift.
    if (ShouldStartDailyGiftTutorial() && !GiftsManager::Instance()->HasRewardToCollect())
        CompleteTutorial(TutorialType::DailyGift);
    if (ShouldStartUpgradeSkillTutorial()) {
        if (CanUpgradeAnyAbility()) ActivateTutorial(TutorialType::UpgradeSkill);
    } else if (ShouldStartDailyGiftTutorial()) {
        ActivateTutorial(TutorialType::DailyGift);
    }
}

void TutorialManager::ExecuteStep() {
    const std::optional<TutorialStepType> step = ActiveStep();
    if (!step || isStepShown || !IsStepControlUsable(*step)) return;
    if (!PopupManager::InstanceIfExist()->ShowPopup(PopupType::Tutorial)) return;
    isStepShown = true;
    if (StepSettingsOf(*step).isPausing) GameTime::SetIsPaused(true);
    SendTutorialAnalytics(StepSettingsOf(*step).shown);
    if (step == TutorialStepType::Shoot) nextPage = StartRoutine(RepeatAimPage());
}

// Shows the page of the current step. Waits until the fighter stands: the page pauses the match, and would
// freeze him on his way up.
Routine TutorialManager::ShowPageWhenReady() {
    constexpr float TO_TAKE_AIM = 0.25f;  // seconds
    const Ref<Character> fighter = CurrentLevel()->teams.ActiveCharacter();
    if (fighter)
        co_await Until([fighter] { return !fighter || !(fighter->IsInRagdoll() || fighter->IsGettingUp()); });
    // The page explains aiming, so the fighter has to take aim instead of playing his idle animation.
    if (fighter && ActiveStep() == TutorialStepType::Shoot) {
        fighter->UserAimingActionDetected();
        co_await Seconds(TO_TAKE_AIM);
    }
    // Don't interrupt a player who is already aiming. A throw makes the page unnecessary, and stops this
    // routine.
    co_await Until([] {
        const Ref<Level> match = CurrentLevel();
        return match && !match->ArrowDragger->IsPlayerDragging();
    });
    ExecuteStep();
}

// Shows the aiming page again if the player has closed it, but doesn't aim.
Routine TutorialManager::RepeatAimPage() {
    constexpr float PATIENCE = 5;  // seconds
    co_await Until([] {
        Ref<Level> match = CurrentLevel();
        return match && match->ArrowDragger && match->ArrowDragger->ConsumeIdleTimeout(PATIENCE);
    });
    isStepShown = false;
    co_await ShowPageWhenReady();
}

void TutorialManager::HidePage() {
    nextPage.Stop();
    isStepShown = false;
    if (Ref<PopupManager> popups = PopupManager::InstanceIfExist())
        popups->HidePopup(PopupType::Tutorial, true);
}

void TutorialManager::CompleteStep(TutorialStepType step) {
    if (ActiveStep() != step) return;
    const StepSettings& settings = StepSettingsOf(step);
    const bool wasShown = isStepShown;
    HidePage();
    // After RerollClick the match stays paused until the new abilities are chosen.
    if (settings.isPausing && wasShown && step != TutorialStepType::RerollClick) GameTime::SetIsPaused(false);
    SendTutorialAnalytics(settings.done);
    ++tutorialStepIndex;
    if (!ActiveStep()) {
        if (!IsInMatch()) CompleteTutorial(*activeTutorial);  // the first tutorial ends with the duel
    } else if (settings.nextPageDelay >= 0) {
        ExecuteStepAfter(settings.nextPageDelay);
    }
}

void TutorialManager::ExecuteStepAfter(float seconds) {
    nextPage.Stop();
    nextPage = StartRoutine([this, seconds]() -> Routine {
        co_await Seconds(seconds);
        ExecuteStep();
    });
}

void TutorialManager::OnMenuShown() {
    CompleteMenuTutorial();
    // If there are rewards to show, the tutorial starts after them.
    if (std::exchange(isNextTutorialDue, false) && RewardsManager::Instance()->Reward().empty())
        CheckIfNeedToActivateTutorial();
}
void TutorialManager::CompleteMenuTutorial() {
    if (activeTutorial && !IsInMatch()) CompleteTutorial(*activeTutorial);
}

void TutorialManager::CompleteTutorial(TutorialType type) {
    Data();
    for (Tutorial& one : tutorialData->tutorials)
        if (one.type == type) one.isComplete = true;
    if (type == TutorialType::DailyGift || type == TutorialType::CharacterBuy)
        tutorialData->isAllTutorialsComplete = true;
    Save();
    if (activeTutorial != type) return;
    isNextTutorialDue = !IsInMatch();
    HidePage();
    activeTutorial.reset();
}

void TutorialManager::TurnOffTutorials() {
    const bool wasPaused = IsMatchPausedByTutorial();
    HidePage();
    if (wasPaused) GameTime::SetIsPaused(false);
    activeTutorial.reset();
    Data();
    for (Tutorial& one : tutorialData->tutorials) one.isComplete = true;
    tutorialData->isAllTutorialsComplete = true;
    Save();
    SetIsTutorialEnabled(false);
    Ref<StatisticsManager> profile = StatisticsManager::InstanceIfExist();
    profile->SetWorldIndex(std::max(profile->WorldIndex(), 1));
    profile->OpenWorld(1);
}

// -------------------------------------------------------------------------------------- what the player does

void TutorialManager::OnEnable() {
    Subscribe(Level::OnCameraReachedPlayerOnTurnStart, [this] {
        if (!IsInMatch() || PopupManager::InstanceIfExist()->IsPopupActive(PopupType::Result)) return;
        nextPage.Stop();
        nextPage = StartRoutine(ShowPageWhenReady());
    });
    Subscribe(Level::OnPlayerShoot, &TutorialManager::Level_OnPlayerShoot);
    Subscribe(Level::OnEnemyTurnStart, &TutorialManager::Level_OnEnemyTurnStart);
    Subscribe(Level::OnDecided, [this](bool) { HandleDuelEnd(); });
    // A player who starts a match skips the rest of a menu tutorial.
    Subscribe(Level::OnStageLevelStart, &TutorialManager::CompleteMenuTutorial);
    Subscribe(AbilitiesManager::OnPlayerAbilityActivated, [this](AbilityType) {
        CompleteStep(TutorialStepType::AbilityFirstClick);
        CompleteStep(TutorialStepType::AbilitySecondClick);
    });
    Subscribe(AbilitiesManager::OnAbilityUpgrade,
              [this](AbilityType) { CompleteStep(TutorialStepType::SkillsUpgradeClick); });
    Subscribe(CustomGUI::OnDebugGUI, &TutorialManager::CustomGUI_OnDebugGUI);
}

void TutorialManager::Level_OnPlayerShoot() {
    Ref<Level> match = CurrentLevel();
    if (match && IsAmongFirstThrows(*match))
        SendTutorialAnalytics("tutor_aim_" + ToText(match->FirstTeamShotsCount + 1),
                              {{"success", match->ArrowDragger->AlignedTutorialShot() ? "True" : "False"}});
    SkipStepAfterThrow();
    // A throw away from the opponent means that the player has dragged the wrong way. The page is shown again
    // on their next turn.
    const Ref<Character> thrower = match ? match->teams.ActiveCharacter() : nullptr;
    if (ActiveStep() == TutorialStepType::Shoot && thrower && thrower->IsFlipped()) return HidePage();
    CompleteStep(TutorialStepType::Shoot);
}

// Called when the player throws instead of doing what the page asks for. Ends that step, and skips those that
// depend on it.
void TutorialManager::SkipStepAfterThrow() {
    const std::optional<TutorialStepType> step = ActiveStep();
    if (!IsInMatch() || step == TutorialStepType::Shoot) return;
    if (!isStepShown) return nextPage.Stop();
    HidePage();
    ++tutorialStepIndex;
    if (step != TutorialStepType::AbilityFirstClick)
        tutorialStepIndex = tutorialSettings.Find(*activeTutorial)->size();
}

// If the first duel ends too early, the tutorial goes on in the second. After that it is complete, even if
// steps were left out.
void TutorialManager::HandleDuelEnd() {
    constexpr int DUELS = 2;
    if (!IsInMatch()) return;
    const bool wasPaused = IsMatchPausedByTutorial();
    HidePage();
    if (wasPaused) GameTime::SetIsPaused(false);
    if (!ActiveStep() || ++tutorialDuels >= DUELS) CompleteTutorial(TutorialType::Fight);
}
void TutorialManager::Level_OnEnemyTurnStart() {
    Ref<Level> match = CurrentLevel();
    if (match && IsAmongFirstThrows(*match))
        SendTutorialAnalytics("tutor_shoot_" + ToText(match->FirstTeamShotsCount),
                              {{"enemy_alive", ToText(match->teams.AliveSecondCharacters().size())}});
}
bool TutorialManager::IsAmongFirstThrows(const Level& match) const {
    constexpr int SHOTS = 6;
    return !IsAllTutorialsComplete() && match.FirstTeamShotsCount < SHOTS;
}

void TutorialManager::SendTutorialAnalytics(const std::string& event, const AnalyticsParameters& parameters) {
    if (!event.empty()) StatisticsManager::SendFirebaseGdAnalytics(event, parameters);
}

// -------------------------------------------------------------------------------------------- for developers

void TutorialManager::CustomGUI_OnDebugGUI() {
    if (DebugGui::Button(0, 500, 200, 100, "ClearAll")) needClearPrefsBeforeExit = true;
    if (DebugGui::Button(0, 625, 200, 100, "CompleteTutorial")) TurnOffTutorials();
}

// By now the other managers have stored their data, so it can be deleted for good.
void TutorialManager::OnDestroy() {
    SingletonSceneBehaviour::OnDestroy();
    if (!needClearPrefsBeforeExit) return;
    CustomPlayerPrefs::DeleteAll();
    CustomPlayerPrefs::SetBool("tutorial_enabled", true, true);
}
