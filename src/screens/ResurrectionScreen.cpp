#include "screens/ResurrectionScreen.h"

#include "engine/scene/Resources.h"
#include "flow/GameManager.h"
#include "flow/campaign/StagesManager.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "meta/AchievementsManager.h"
#include "meta/StatisticsManager.h"
#include "screens/Fighters.h"
#include "ui/ScreenManager.h"

REGISTER(ResurrectionScreen)

void ResurrectionScreen::OnEnable() {
    constexpr const char* QUESTIONS[] = {"ui.popup.resurrection.text", "ui.popup.resurrection.text.2",
                                         "ui.popup.resurrection.text.3"};
    BaseKestrevPopup::OnEnable();
    questionLabel->SetKey(QUESTIONS[std::size_t(statisticsManager->MatchesCount()) % std::size(QUESTIONS)]);
    for (const Ref<Skeleton>& fighter : fighters)
        Fighters::Show(*fighter, stagesManager->CurrentStagePlayerInfo().nameType, Fighters::Bow());
    // Show as many figures as will be revived, including fighters who fell in earlier duels. A single figure
    // stands in the middle (the last element), two figures stand at the sides.
    const Ref<Level> match = levelsManager->CurrentLevel();
    const std::size_t count =
        match ? std::size_t(match->CurrentSettings().sides[0].count + stagesManager->FallenCount())
              : fighters.size();
    for (std::size_t i = 0; i < fighters.size() && count < fighters.size(); ++i)
        fighters[i]->Object().SetActive((i + 1 == fighters.size()) == (count == 1));
}

// Ignored while another popup lies above this one.
void ResurrectionScreen::OnAndroidBackButtonClicked() {
    if (IsActivePopup()) Decline();
}

void ResurrectionScreen::Decline() {
    HideImmediately();
    OnNoAdSelected();
}

// The offer stays open if the video wasn't watched to its end. If the player declines while the video loads,
// the team isn't revived.
void ResurrectionScreen::WatchAd() {
    ForVideo([this] {
        if (!IsHiding()) Resurrect();
    });
}

void ResurrectionScreen::Resurrect() {
    OnAdPlayed();
    stagesManager->IsResurrectionUsed = true;
    stagesManager->NeedsRessurectingPlayers = true;
    stagesManager->SetArchersLeftAlive(stagesManager->TeamSizes().first);  // in case the player quits now
    mainCanvasGroup->interactable = false;
    // Restart the paused match during the screen transition.
    screenManager->ChangeDuringTransition([self = Ref<ResurrectionScreen>(this)] {
        if (self) self->HideImmediately();
        gameManager->SetIsGamePaused(false);
        gameManager->RestartGame(false);
    });
    AchievementsManager::Instance()->RegisterEvent(AchievementType::SecondLife, 1);
    StatisticsManager::SendFirebaseGdAnalytics("proposal_resurrecton_use");
    StatisticsManager::SendFirebaseGdAnalytics("squad_resurrection_use");
}
