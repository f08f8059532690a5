#include "meta/TutorialManager.h"

#include "framework/storage/CustomPlayerPrefs.h"
#include "game/abilities/AbilitiesManager.h"
#include "game/match/GameTime.h"
#include "game/match/Level.h"
#include "meta/StatisticsManager.h"
#include "ui/PopupManager.h"

REGISTER(TutorialManager)

static constexpr const char* TUTORIAL_DATA = "tutorial_data";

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
    CustomPlayerPrefs::SetObjectValue(TUTORIAL_DATA, Data());
}

bool TutorialManager::IsTutorialComplete(TutorialType type) const {
    const auto& all = Data().tutorials;
    return std::any_of(all.begin(), all.end(),
                       [type](const Tutorial& one) { return one.type == type && one.isComplete; });
}
bool TutorialManager::IsTutorialEnabled() const {
    return StatisticsManager::InstanceIfExist()->IsTutorialEnabled().value_or(true);
}
bool TutorialManager::CanShowAbilities() const {
    return ActiveStep() != TutorialStepType::Shoot;
}
bool TutorialManager::CanShowMainMenuButtonOnPausePopup() const {
    return activeTutorial != TutorialType::Fight;
}

std::optional<TutorialStepType> TutorialManager::ActiveStep() const {
    const auto* steps = activeTutorial ? tutorialSettings.Find(*activeTutorial) : nullptr;
    if (!steps || tutorialStepIndex >= steps->size()) return {};
    return (*steps)[tutorialStepIndex];
}

void TutorialManager::OnEnable() {
    Level::OnPlayerShoot.Subscribe(this, &TutorialManager::Level_OnPlayerShoot);
    Level::OnStageLevelEnd.Subscribe(this, &TutorialManager::Level_OnStageLevelEnd);
}
void TutorialManager::OnDisable() {
    Level::OnPlayerShoot.Unsubscribe(this, &TutorialManager::Level_OnPlayerShoot);
    Level::OnStageLevelEnd.Unsubscribe(this, &TutorialManager::Level_OnStageLevelEnd);
    Level::OnCameraReachedPlayerOnTurnStart.Unsubscribe(this, &TutorialManager::ExecuteStep);
}

void TutorialManager::ActivateTutorial(TutorialType type) {
    activeTutorial = type;
    tutorialStepIndex = 0;
    isStepShown = false;
    Level::OnCameraReachedPlayerOnTurnStart.Unsubscribe(this, &TutorialManager::ExecuteStep);
    if (type != TutorialType::Fight) return;
    StatisticsManager::InstanceIfExist()->SetCoins(AbilitiesManager::InstanceIfExist()->RerollPrice());
    Level::OnCameraReachedPlayerOnTurnStart.Subscribe(this, &TutorialManager::ExecuteStep);
}

// Shows the page of a step; the game waits behind it.
void TutorialManager::ExecuteStep() {
    const std::optional<TutorialStepType> step = ActiveStep();
    if (!step || isStepShown) return;
    // A trick can only be asked for when there is one.
    if (*step == TutorialStepType::AbilityFirstClick) return;
    Ref<PopupManager> popups = PopupManager::InstanceIfExist();
    if (!popups->ShowPopup(PopupType::Tutorial)) return;
    isStepShown = true;
    GameTime::SetIsPaused(true);
    if (*step == TutorialStepType::Shoot) StatisticsManager::SendFirebaseGdAnalytics("tutor_aim_popup_show");
}

void TutorialManager::Level_OnPlayerShoot() {
    if (ActiveStep() == TutorialStepType::Shoot) CompleteStep();
}

void TutorialManager::CompleteStep() {
    isStepShown = false;
    ++tutorialStepIndex;
    PopupManager::InstanceIfExist()->HidePopup(PopupType::Tutorial, true);
    GameTime::SetIsPaused(false);
}

// Whoever has fought a duel to its end knows how, whatever was left out.
void TutorialManager::Level_OnStageLevelEnd(bool) {
    if (activeTutorial == TutorialType::Fight) CompleteTutorial(TutorialType::Fight);
}

void TutorialManager::CompleteTutorial(TutorialType type) {
    Data();
    for (Tutorial& one : tutorialData->tutorials)
        if (one.type == type) one.isComplete = true;
    Save();
    if (activeTutorial == type) activeTutorial.reset();
    Level::OnCameraReachedPlayerOnTurnStart.Unsubscribe(this, &TutorialManager::ExecuteStep);
}

void TutorialManager::TurnOffTutorials() {
    activeTutorial.reset();
    Level::OnCameraReachedPlayerOnTurnStart.Unsubscribe(this, &TutorialManager::ExecuteStep);
    Data();
    for (Tutorial& one : tutorialData->tutorials) one.isComplete = true;
    tutorialData->isAllTutorialsComplete = true;
    Save();
    Ref<StatisticsManager> profile = StatisticsManager::InstanceIfExist();
    profile->SetIsTutorialEnabled(false);
    profile->SetWorldIndex(std::max(profile->WorldIndex(), 1));
    profile->OpenWorld(1);
}
