// The pause menu: resume, leave, and switches for music, sound and vibration. It has music of its own.

#include "engine/scene/Resources.h"
#include "flow/GameManager.h"
#include "flow/campaign/StagesManager.h"
#include "game/match/GameType.h"
#include "meta/StatisticsManager.h"
#include "meta/TutorialManager.h"
#include "services/analytics/CommonEvents.h"
#include "services/device/VibrationManager.h"
#include "sound/AudioManager.h"
#include "sound/Music.h"
#include "ui/BaseKestrevPopup.h"
#include "ui/PopupManager.h"
#include "ui/ScreenManager.h"

// Asks for confirmation before the player leaves a multiplayer match or a tournament.
class LeavingPopup : public BaseKestrevPopup {
public:
    FIELDS(LeavingPopup, BaseKestrevPopup)
    CALLS(LeavingPopup, Stay, Leave)
    void OnAndroidBackButtonClicked() override {
        // The back button counts as the answer "stay", and only while no other popup has taken
        // over as the active one.
        if (IsActivePopup()) Stay();
    }
    // The pause screen reads this once the popup hides. It stays false unless the player chooses
    // to leave, so closing the popup in any other way means staying.
    bool hasAgreed = false;

private:
    void Stay() { Hide(); }
    void Leave() {
        // Set this before Hide, because the pause screen's handler for OnPopupHide reads it. In
        // the reverse order the handler could still see false and resume the match.
        hasAgreed = true;
        Hide();
    }
};
REGISTER(LeavingPopup)

class KestrevPauseScreen : public BaseKestrevPopup {
    FIELDS(KestrevPauseScreen, BaseKestrevPopup, menuButton, resumeButton, musicImage, soundImage,
           vibrationImage, musicOn, musicOff, soundOn, soundOff, vibrationOn, vibrationOff)
    CALLS(KestrevPauseScreen, Resume, Leave, SwitchMusic, SwitchSound, SwitchVibration)

    void OnEnable() override {
        BaseKestrevPopup::OnEnable();
        // The settings live in the managers and may have changed since the popup was last open, so
        // the images are drawn afresh.
        ShowSwitches();
        Sounds::PlayAudioWithKey("pause_menu_appear");
        PlayMusic(Theme::Break);
        // Start the match's music as soon as this popup begins to hide. When it has gone, the player may
        // already have paused again.
        Subscribe(OnPopupHide, [this](BaseKestrevPopup*) {
            if (!isLeaving) PlayMusic(Theme::Duel);  // otherwise the menu starts its own music
        });
        // During a stage the menu button stays only if both the game manager and the tutorial
        // allow it; one refusal is enough to hide it. Outside a stage this check never hides it.
        if (stagesManager->IsActive &&
            !(gameManager->CanShowMenu() && TutorialManager::Instance()->CanShowMainMenuButtonOnPausePopup()))
            HideMenuButton();
    }
    // Ignored while LeavingPopup is open.
    void OnAndroidBackButtonClicked() override {
        if (IsActivePopup()) Resume();
    }

private:
    void SwitchMusic() {
        Ref<AudioManager> audio = AudioManager::Instance();
        // The popup keeps no copy of the setting. It reads the manager's value, writes the
        // opposite, and lets ShowSwitches read the result back.
        audio->SetIsMusicEnabled(!audio->IsMusicEnabled());
        ShowSwitches();
    }
    void SwitchSound() {
        Ref<AudioManager> audio = AudioManager::Instance();
        audio->SetIsSoundsEnabled(!audio->IsSoundsEnabled());
        ShowSwitches();
    }
    void SwitchVibration() {
        Ref<VibrationManager> vibration = VibrationManager::Instance();
        vibration->SetIsVibrationEnabled(!vibration->IsVibrationEnabled());
        ShowSwitches();
    }
    void ShowSwitches() {
        Ref<AudioManager> audio = AudioManager::Instance();
        musicImage->SetPiece(audio->IsMusicEnabled() ? musicOn : musicOff);
        soundImage->SetPiece(audio->IsSoundsEnabled() ? soundOn : soundOff);
        vibrationImage->SetPiece(VibrationManager::Instance()->IsVibrationEnabled() ? vibrationOn
                                                                                    : vibrationOff);
    }
    void HideMenuButton() {
        menuButton->Object().SetActive(false);
        // With one button gone, the other moves to the midpoint between the two. For example,
        // buttons at x = -100 and x = 100 leave one at x = 0.
        resumeButton->SetAnchoredPosition(
            (resumeButton->AnchoredPosition() + menuButton->AnchoredPosition()) / 2.f);
    }
    void Resume() {
        Hide();
        // In this game type the pause is not lifted here: the Timer popup is shown instead. In the
        // other types play goes on at once.
        if (gameManager->CurrentGameType == GameType::BirdsHunt)
            popupManager->ShowPopup(PopupType::Timer);
        else
            gameManager->SetIsGamePaused(false);
        // Both branches need this, since the HUD is hidden during the pause.
        screenManager->ShowScreen(GUIScreenType::Game);
    }
    void Leave() {
        const GameType type = gameManager->CurrentGameType;
        // Only these two game types ask first. In the others the player leaves at once.
        if (type != GameType::Multiplayer && type != GameType::Tournament) return LeaveGame();
        Ref<LeavingPopup> question =
            popupManager
                ->ShowPopup(type == GameType::Multiplayer ? PopupType::LeavingBattle
                                                          : PopupType::LeavingTournament)
                .As<LeavingPopup>();
        // If no popup of the expected type comes back, there is nothing to answer, so the player
        // leaves without being asked and is not stuck in the match.
        if (!question) return LeaveGame();
        // Leave does not hide the pause menu, so it is still open when the answer arrives. Staying
        // therefore goes through Resume, which closes the menu and returns to the match, not to
        // the menu.
        Subscribe(question->OnPopupHide,
                  [this, question](BaseKestrevPopup*) { question->hasAgreed ? LeaveGame() : Resume(); });
    }
    void LeaveGame() {
        // Set this before Hide, because the handler from OnEnable checks it when the popup begins
        // to hide and would otherwise start the match's music.
        isLeaving = true;
        Hide();
        const int stage = stagesManager->StageNumber();
        // The index counts from 0 and the report from 1, so index 0 is sent as level 1. Both
        // reports go out before LeaveMatch, while the managers still describe the match being
        // left.
        CommonEvents::SendSubLevelFinish(stage, stagesManager->LevelIndex() + 1,
                                         statisticsManager->LevelTime(), LevelResult::Exit, "");
        CommonEvents::SendLevelFinish(stage, statisticsManager->StageTime(), LevelResult::Exit, "");
        gameManager->LeaveMatch();
    }

    Ref<Element> menuButton, resumeButton;
    Ref<Image> musicImage, soundImage, vibrationImage;
    std::string musicOn, musicOff, soundOn, soundOff, vibrationOn, vibrationOff;
    bool isLeaving = false;
};
REGISTER(KestrevPauseScreen)
