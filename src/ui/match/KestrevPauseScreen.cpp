/*
 * Runs the pause popup of a match. OnEnable connects the buttons and audio events, swaps the music
 * and brings the icons up to date; OnDisable undoes the connections and, unless the player leaves
 * the game, the swap. Resuming and closing share one handler, while the menu button leaves at once
 * or first asks a question, depending on the game type. The sound and music icons follow events
 * from AudioManager, but the vibration icon is refreshed by hand.
 */
#include "ui/match/KestrevPauseScreen.h"

#include "engine/scene/Resources.h"
#include "game/flow/GameManager.h"
#include "game/flow/campaign/StagesManager.h"
#include "meta/StatisticsManager.h"
#include "meta/TutorialManager.h"
#include "services/analytics/CommonEvents.h"
#include "services/device/VibrationManager.h"
#include "sound/AudioManager.h"
#include "ui/screens/PopupManager.h"
#include "ui/screens/ScreenManager.h"

// The names are plain strings, separate from the members: renaming a member leaves the name it is
// registered under as it was.
void KestrevPauseScreen::Describe(Class<KestrevPauseScreen>& c) {
    c.Extends<BaseKestrevPopup>();
    c.Field("menuButton", &KestrevPauseScreen::menuButton);
    c.Field("resumeButton", &KestrevPauseScreen::resumeButton);
    c.Field("closePopupButton", &KestrevPauseScreen::closePopupButton);
    c.Field("musicButton", &KestrevPauseScreen::musicButton);
    c.Field("soundButton", &KestrevPauseScreen::soundButton);
    c.Field("vibrationButton", &KestrevPauseScreen::vibrationButton);
    c.Field("musicImage", &KestrevPauseScreen::musicImage);
    c.Field("soundImage", &KestrevPauseScreen::soundImage);
    c.Field("vibrationImage", &KestrevPauseScreen::vibrationImage);
    c.Field("musicOn", &KestrevPauseScreen::musicOn);
    c.Field("musicOff", &KestrevPauseScreen::musicOff);
    c.Field("soundOn", &KestrevPauseScreen::soundOn);
    c.Field("soundOff", &KestrevPauseScreen::soundOff);
    c.Field("vibrationOn", &KestrevPauseScreen::vibrationOn);
    c.Field("vibrationOff", &KestrevPauseScreen::vibrationOff);
}
REGISTER(KestrevPauseScreen)

// -------------------------------------------------------------------------------------------- coming, going

void KestrevPauseScreen::OnEnable() {
    BaseKestrevPopup::OnEnable();
    menuButton->OnClick.Subscribe(this, &KestrevPauseScreen::MenuButton_OnClick);
    resumeButton->OnClick.Subscribe(this, &KestrevPauseScreen::ResumeOrCloseButton_OnClick);
    closePopupButton->OnClick.Subscribe(this, &KestrevPauseScreen::ResumeOrCloseButton_OnClick);
    musicButton->OnClick.Subscribe(this, &KestrevPauseScreen::MusicButton_OnClick);
    soundButton->OnClick.Subscribe(this, &KestrevPauseScreen::SoundButton_OnClick);
    vibrationButton->OnClick.Subscribe(this, &KestrevPauseScreen::VibrationButton_OnClick);
    AudioManager::OnMusicChanged.Subscribe(this, &KestrevPauseScreen::AudioManager_OnMusicChanged);
    AudioManager::OnSoundChanged.Subscribe(this, &KestrevPauseScreen::AudioManager_OnSoundChanged);

    AudioManager::PlayAudioWithKey("pause_menu_appear");
    // Both themes are only made loud or silent here, so OnDisable can swap them back by setting
    // the opposite volumes.
    AudioManager::SetVolumeForSound("theme_result_screen", 1);
    AudioManager::SetVolumeForSound("theme_main", 0);
    // The events report changes only, so the handlers are called once by hand to show the present
    // state.
    if (Ref<AudioManager> audio = AudioManager::Instance()) {
        AudioManager_OnSoundChanged(audio->IsSoundsEnabled());
        AudioManager_OnMusicChanged(audio->IsMusicEnabled());
    }
    ShowVibration();
    // The menu button stays for a duel from backstage, whatever the tutorial says. In other games
    // both the game manager and the tutorial must allow it.
    if (gameManager->IsDuelFromBackstage() ||
        (gameManager->CanShowMenu() && TutorialManager::Instance()->CanShowMainMenuButtonOnPausePopup()))
        return;
    menuButton->Object().SetActive(false);
    const Ref<Element> resume = resumeButton->Get<Element>(), menu = menuButton->Get<Element>();
    // Without the menu button, the resume button moves to the middle between the two: from -150
    // and 150, say, to 0.
    resume->SetAnchoredPosition((resume->AnchoredPosition() + menu->AnchoredPosition()) / 2.f);
}

// Each Subscribe in OnEnable needs its counterpart here, so a new button or event has to be added
// in both methods.
void KestrevPauseScreen::OnDisable() {
    BaseKestrevPopup::OnDisable();
    menuButton->OnClick.Unsubscribe(this, &KestrevPauseScreen::MenuButton_OnClick);
    resumeButton->OnClick.Unsubscribe(this, &KestrevPauseScreen::ResumeOrCloseButton_OnClick);
    closePopupButton->OnClick.Unsubscribe(this, &KestrevPauseScreen::ResumeOrCloseButton_OnClick);
    musicButton->OnClick.Unsubscribe(this, &KestrevPauseScreen::MusicButton_OnClick);
    soundButton->OnClick.Unsubscribe(this, &KestrevPauseScreen::SoundButton_OnClick);
    vibrationButton->OnClick.Unsubscribe(this, &KestrevPauseScreen::VibrationButton_OnClick);
    AudioManager::OnMusicChanged.Unsubscribe(this, &KestrevPauseScreen::AudioManager_OnMusicChanged);
    AudioManager::OnSoundChanged.Unsubscribe(this, &KestrevPauseScreen::AudioManager_OnSoundChanged);
    if (isLeaving) return;  // the menu has music of its own
    AudioManager::SetVolumeForSound("theme_result_screen", 0);
    AudioManager::SetVolumeForSound("theme_main", 1);
}

// A question that lies above takes the key first.
void KestrevPauseScreen::OnAndroidBackButtonClicked() {
    // The back key does the same as the resume button, including the special case of BirdsHunt.
    if (IsActivePopup()) ResumeOrCloseButton_OnClick();
}

void KestrevPauseScreen::ResumeOrCloseButton_OnClick() {
    HapticSelect();
    Hide();
    // In BirdsHunt the pause is not lifted here; the Timer popup is shown instead. Other games run
    // on at once.
    if (gameManager->CurrentGameType == GameType::BirdsHunt)
        popupManager->ShowPopup(PopupType::Timer);
    else
        gameManager->SetIsGamePaused(false);
    screenManager->ShowScreen(GUIScreenType::Game);
}

void KestrevPauseScreen::MenuButton_OnClick() {
    HapticSelect();
    const GameType type = gameManager->CurrentGameType;
    // Only Multiplayer and Tournament ask before leaving. All other types go straight to
    // LeaveGame, which reports the exit and ends the match.
    if (type != GameType::Multiplayer && type != GameType::Tournament) return LeaveGame();
    Ref<BaseKestrevPopup> question = popupManager->ShowPopup(
        type == GameType::Multiplayer ? PopupType::LeavingBattle : PopupType::LeavingTournament);
    // ShowPopup may give no popup, and then the pause screen just stays. Otherwise this screen
    // hides together with the question, whatever the answer was.
    if (question) question->OnPopupHide.Subscribe(this, &KestrevPauseScreen::LeavingMatch_OnPopupHide);
}

void KestrevPauseScreen::LeaveGame() {
    // Must be set before Hide, because OnDisable reads it to decide whether the match theme comes
    // back.
    isLeaving = true;
    Hide();
    const int stage = stagesManager->StageNumber();
    // The level is reported first, then the stage that contains it, both before LeaveMatch is
    // called. Levels are counted from 1 in the report, so index 0 is sent as 1.
    CommonEvents::SendSubLevelFinish(stage, stagesManager->LevelIndex() + 1, statisticsManager->LevelTime(),
                                     LevelResult::Exit, "");
    CommonEvents::SendLevelFinish(stage, statisticsManager->StageTime(), LevelResult::Exit, "");
    gameManager->LeaveMatch();
}

// ------------------------------------------------------------------------------------------------- switches

void KestrevPauseScreen::SoundButton_OnClick() {
    // The click is requested before the switch is flipped, so it is still subject to the old
    // setting.
    AudioManager::PlayAudioWithKey("button");
    HapticSelect();
    if (Ref<AudioManager> audio = AudioManager::Instance())
        audio->SetIsSoundsEnabled(!audio->IsSoundsEnabled());
}

void KestrevPauseScreen::MusicButton_OnClick() {
    AudioManager::PlayAudioWithKey("button");
    HapticSelect();
    // The icon isn't touched here: it changes when OnMusicChanged reaches
    // AudioManager_OnMusicChanged.
    if (Ref<AudioManager> audio = AudioManager::Instance())
        audio->SetIsMusicEnabled(!audio->IsMusicEnabled());
}

void KestrevPauseScreen::VibrationButton_OnClick() {
    // Comes before the change, so the haptic request is made under the old setting.
    HapticSelect();
    Ref<VibrationManager> vibration = VibrationManager::Instance();
    vibration->SetIsVibrationEnabled(!vibration->IsVibrationEnabled());
    // This screen subscribes to no vibration event, so the icon must be refreshed after the new
    // value is set.
    ShowVibration();
}

void KestrevPauseScreen::ShowVibration() {
    const bool isOn = VibrationManager::Instance()->IsVibrationEnabled();
    vibrationImage->SetPiece(isOn ? vibrationOn : vibrationOff);
}
