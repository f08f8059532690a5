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
    BaseKestrevPopup::OnEnable();
    for (const Ref<Skeleton>& fighter : fighters)
        Fighters::Show(*fighter, stagesManager->CurrentStagePlayerInfo().nameType, Fighters::Bow());
    // As many as will stand up, those who fell in earlier duels too: the last one in the middle, two beside
    // it.
    const Ref<Level> match = levelsManager->CurrentLevel();
    const std::size_t count =
        match ? std::size_t(match->Numbers().sides[0].count + stagesManager->FallenCount()) : fighters.size();
    for (std::size_t i = 0; i < fighters.size() && count < fighters.size(); ++i)
        fighters[i]->Object().SetActive((i + 1 == fighters.size()) == (count == 1));
}

// What lies above the offer takes the key first.
void ResurrectionScreen::OnAndroidBackButtonClicked() {
    if (IsActivePopup()) Decline();
}

void ResurrectionScreen::Decline() {
    HideImmediately();
    OnNoAdSelected();
}

// The offer stays when the video wasn't watched to its end. Who has declined meanwhile has declined.
void ResurrectionScreen::WatchAd() {
    ForVideo([this] {
        if (!IsHiding()) Resurrect();
    });
}

void ResurrectionScreen::Resurrect() {
    OnAdPlayed();
    stagesManager->IsResurrectionUsed = true;
    stagesManager->NeedsRessurectingPlayers = true;
    stagesManager->SetArchersLeftAlive(stagesManager->TeamSizes().first);  // also for whoever leaves now
    mainCanvasGroup->interactable = false;
    // The match that waited for the answer goes, unseen.
    screenManager->ChangeBehindCurtain([self = Ref<ResurrectionScreen>(this)] {
        if (self) self->HideImmediately();
        gameManager->SetIsGamePaused(false);
        gameManager->RestartGame(false);
    });
    AchievementsManager::Instance()->RegisterEvent(AchievementType::SecondLife, 1);
    StatisticsManager::SendFirebaseGdAnalytics("proposal_resurrecton_use");
    StatisticsManager::SendFirebaseGdAnalytics("squad_resurrection_use");
}
