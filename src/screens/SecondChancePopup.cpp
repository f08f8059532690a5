#include "screens/SecondChancePopup.h"

#include "engine/scene/Resources.h"
#include "flow/GameManager.h"
#include "game/match/LevelsManager.h"
#include "meta/StatisticsManager.h"
#include "services/ads/CustomAdvertisingManager.h"

REGISTER(SecondChancePopup)

void SecondChancePopup::OnEnable() {
    BaseKestrevPopup::OnEnable();
    closePopupButton->OnClick.Subscribe(this, &SecondChancePopup::ClosePopupButtonClicked);
    watchAdButton->OnClick.Subscribe(this, &SecondChancePopup::WatchAdButtonClicked);
}

void SecondChancePopup::OnDisable() {
    BaseKestrevPopup::OnDisable();
    closePopupButton->OnClick.Unsubscribe(this, &SecondChancePopup::ClosePopupButtonClicked);
    watchAdButton->OnClick.Unsubscribe(this, &SecondChancePopup::WatchAdButtonClicked);
}

void SecondChancePopup::OnAndroidBackButtonClicked() {
    if (IsActivePopup()) ClosePopupButtonClicked();
}

void SecondChancePopup::ClosePopupButtonClicked() {
    HapticSelect();
    BackToGame(false);
}

void SecondChancePopup::WatchAdButtonClicked() {
    HapticSelect();
    Ref<SecondChancePopup> self = this;
    Managers::GetService<CustomAdvertisingManager>()->ShowVideo(
        [self](bool isWatched) {
            if (self) self->BackToGame(isWatched);
        },
        "Default");
}

void SecondChancePopup::BackToGame(bool isWatched) {
    if (Ref<Level> level = levelsManager->CurrentLevel()) {
        if (isWatched) {
            level->IsSecondChanceUsed = true;
            StatisticsManager::SendFirebaseGdAnalytics("proposal_second_chance_use");
            StatisticsManager::SendFirebaseGdAnalytics("fatality_retry_use");
        } else {
            level->KillFinishHimCharacter();
        }
    }
    gameManager->SetIsGamePaused(false);
    Hide();
}
