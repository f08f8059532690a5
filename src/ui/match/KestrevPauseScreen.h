/*
 * Declares the pause popup, whose icons are piece names in pairs, one for on and one for off,
 * chosen by the state each handler is given.
 */
#pragma once
// The break: go on, leave, and the player's three switches. Its own music plays meanwhile.

#include "ui/screens/BaseKestrevPopup.h"

class KestrevPauseScreen : public BaseKestrevPopup {
public:
    static void Describe(Class<KestrevPauseScreen>& c);

    void OnAndroidBackButtonClicked() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void ResumeOrCloseButton_OnClick();
    void MenuButton_OnClick();
    void SoundButton_OnClick();
    void MusicButton_OnClick();
    void VibrationButton_OnClick();
    void AudioManager_OnMusicChanged(bool isOn) { musicImage->SetPiece(isOn ? musicOn : musicOff); }
    void AudioManager_OnSoundChanged(bool isOn) { soundImage->SetPiece(isOn ? soundOn : soundOff); }
    void ShowVibration();
    // Takes no notice of which popup was hidden or how it was answered.
    void LeavingMatch_OnPopupHide(BaseKestrevPopup*) { Hide(); }
    void LeaveGame();

    Ref<Button> menuButton, resumeButton, closePopupButton, musicButton, soundButton, vibrationButton;
    Ref<Image> musicImage, soundImage, vibrationImage;
    std::string musicOn, musicOff, soundOn, soundOff, vibrationOn, vibrationOff;
    // Tells OnDisable that the match is being left, so the volumes of the themes stay as they are.
    bool isLeaving = false;
};
