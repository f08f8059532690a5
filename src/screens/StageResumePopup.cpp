// Asks whether to continue an unfinished stage or to start it again.

#include "engine/scene/Resources.h"
#include "flow/campaign/StagesManager.h"
#include "meta/StatisticsManager.h"
#include "screens/Fighters.h"
#include "ui/BaseKestrevPopup.h"
#include "ui/ScreenManager.h"

class StageResumePopup : public BaseKestrevPopup {
    FIELDS(StageResumePopup, BaseKestrevPopup, player, opponent)
    CALLS(StageResumePopup, Continue, StartAgain, Close)

    // Shows the two opponents of the duel at which the stage was left.
    void OnEnable() override {
        BaseKestrevPopup::OnEnable();
        // The player's fighter comes from the current stage, so the popup shows the one with whom
        // the stage was being played.
        const CharacterNameType own = stagesManager->CurrentStagePlayerInfo().nameType;
        Fighters::Show(*player, own, Fighters::AlternateAnimation("select_main"));
        Ref<StageConfiguration> stage = stagesManager->StageConfig();
        // Limits the saved duel to the last one of the stage, since indices start at 0: in a stage
        // of 5 duels, a saved 5 becomes 4. Without this, LevelConfig would be asked for a duel
        // beyond the end.
        const int duel = std::min(statisticsManager->LastPlayedLevel(), stage->LevelsCount() - 1);
        Fighters::Show(*opponent, stagesManager->Opponent(*stage->LevelConfig(duel)),
                       Fighters::AlternateAnimation("select_main"));
    }
    void OnAndroidBackButtonClicked() override {
        if (IsActivePopup()) Close();
    }

private:
    void Continue() {
        // The saved game is resumed before the Versus screen is opened, so that the screen isn't
        // asked for while the old state still stands.
        stagesManager->ResumeLastSavedGame();
        HideImmediately();
        screenManager->HideCurrentAndShow(GUIScreenType::Versus, {}, true);
    }
    void StartAgain() {
        HideImmediately();
        // The unfinished stage is dropped before the world is set again and the start screen
        // opens.
        stagesManager->DeactivateStages();
        stagesManager->SetCurrentWorld();
        screenManager->HideCurrentAndShow(GUIScreenType::StartStageKestrev, {}, true);
    }
    void Close() { Hide(); }

    Ref<Skeleton> player, opponent;
};
REGISTER(StageResumePopup)
