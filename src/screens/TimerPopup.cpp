// Counts down until the game goes on.

#include "flow/GameManager.h"
#include "ui/BaseKestrevPopup.h"

class TimerPopup : public BaseKestrevPopup {
    FIELDS(TimerPopup, BaseKestrevPopup, countLabel, seconds)

    void OnEnable() override {
        BaseKestrevPopup::OnEnable();
        StartRoutine([](TimerPopup* self) -> Routine {
            for (int left = self->seconds; left > 0; --left) {
                self->countLabel->SetText(ToText(left));
                co_await RealSeconds(1);
            }
            gameManager->SetIsGamePaused(false);
            self->Hide();
        }(this));
    }

private:
    Ref<Label> countLabel;
    int seconds = 2;
};
REGISTER(TimerPopup)
