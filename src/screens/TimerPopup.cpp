// Counts down until the game goes on.

#include "flow/GameManager.h"
#include "ui/BaseKestrevPopup.h"

class TimerPopup : public BaseKestrevPopup {
    FIELDS(TimerPopup, BaseKestrevPopup, countLabel, seconds)

    void OnEnable() override {
        BaseKestrevPopup::OnEnable();
        StartRoutine([this]() -> Routine {
            // With 2 seconds it shows 2, then 1, and goes on after two seconds without showing 0.
            // A value of 0 or less resumes the game at once.
            for (int left = seconds; left > 0; --left) {
                countLabel->SetText(ToText(left));
                // Real seconds, because the game is still paused during the countdown.
                co_await RealSeconds(1);
            }
            gameManager->SetIsGamePaused(false);
            Hide();
        });
    }

private:
    Ref<Label> countLabel;
    int seconds = 2;
};
REGISTER(TimerPopup)
