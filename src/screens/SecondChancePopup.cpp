// Offers a second finishing throw for a rewarded video, after the first one has missed.

#include "engine/scene/Resources.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "meta/StatisticsManager.h"
#include "services/ads/CustomAdvertisingManager.h"
#include "ui/BaseKestrevPopup.h"

class SecondChancePopup : public BaseKestrevPopup {
    FIELDS(SecondChancePopup, BaseKestrevPopup, questionLabel)
    CALLS(SecondChancePopup, WatchAd, Decline)

    void OnEnable() override {
        constexpr const char* QUESTIONS[] = {"ui.popup.second_chance.text", "ui.popup.second_chance.text.2",
                                             "ui.popup.second_chance.text.3"};
        BaseKestrevPopup::OnEnable();
        // The text changes with the number of matches: after 7 matches, 7 % 3 = 1 picks the second
        // question.
        questionLabel->SetKey(
            QUESTIONS[std::size_t(statisticsManager->MatchesCount()) % std::size(QUESTIONS)]);
    }
    void OnAndroidBackButtonClicked() override {
        if (IsActivePopup()) Decline();
    }

private:
    // Takes the same way out as a watched video, but leaves the level's flag unset.
    void Decline() { BackToGame(false); }
    void WatchAd() {
        Ref<SecondChancePopup> self = this;
        CustomAdvertisingManager::Instance()->ShowVideo(
            [self](bool isWatched) {
                // The answer may come when the popup is gone or already hiding, for example after
                // the player declined while the video loaded. It is dropped then. A video that
                // wasn't watched to its end closes the popup too, without granting the throw.
                if (self && !self->IsHiding()) self->BackToGame(isWatched);
            },
            "Default");
    }
    void BackToGame(bool isWatched) {
        // Without a current level there is nothing to mark, but the popup still hides.
        if (Ref<Level> level = levelsManager->CurrentLevel(); level && isWatched) {
            level->IsSecondChanceUsed = true;
            StatisticsManager::SendFirebaseGdAnalytics("proposal_second_chance_use");
            StatisticsManager::SendFirebaseGdAnalytics("fatality_retry_use");
        }
        Hide();
    }

    Ref<Label> questionLabel;
};
REGISTER(SecondChancePopup)
