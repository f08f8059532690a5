// A stage was left in its middle: does it go on, or begin anew?

#include "engine/scene/Resources.h"
#include "flow/campaign/StagesManager.h"
#include "ui/BaseKestrevPopup.h"
#include "ui/ScreenManager.h"

class StageResumePopup : public BaseKestrevPopup {
    FIELDS(StageResumePopup, BaseKestrevPopup)
    CALLS(StageResumePopup, Continue, StartAgain, Close)
    void OnAndroidBackButtonClicked() override {
        if (IsActivePopup()) Close();
    }

private:
    void Continue() {
        stagesManager->ResumeLastSavedGame();
        HideImmediately();
        screenManager->HideCurrentAndShow(GUIScreenType::Versus, {}, true);
    }
    void StartAgain() {
        HideImmediately();
        stagesManager->DeactivateStages();
        stagesManager->SetCurrentWorld();
        screenManager->HideCurrentAndShow(GUIScreenType::StartStageKestrev, {}, true);
    }
    void Close() { Hide(); }
};
REGISTER(StageResumePopup)
