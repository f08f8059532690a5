// The settings: sound, notifications, vibration, language and privacy. Changes apply at once and are saved.

#include "engine/scene/Resources.h"
#include "flow/GameManager.h"
#include "meta/RewardsManager.h"
#include "meta/StatisticsManager.h"
#include "services/ads/PrivacyService.h"
#include "services/device/NotificationManager.h"
#include "services/device/Reachability.h"
#include "services/device/VibrationManager.h"
#include "sound/AudioManager.h"
#include "sound/Music.h"
#include "ui/BaseKestrevPopup.h"
#include "ui/BaseKestrevScreen.h"
#include "ui/PopupManager.h"
#include "ui/ScreenManager.h"
#include "ui/toolkit/LocalisationManager.h"

// The values are indices into SETTINGS in CurrentSetting, so a new setting needs a value here and
// a row there at the same position.
ENUM(ToggleType, music = 0, sound = 1, notify = 2, vibration = 3)

class SettingsScreenToggle : public BaseScreenView {
public:
    FIELDS(SettingsScreenToggle, BaseScreenView, type, toggle, toggleTitleLabel, toggleStateLabel,
           backGroundImage, backgroundOnSprite, backgroundOffSprite, toggleCheckmarkRect, toggleLeftXPosition,
           toggleRightXPosition)

    void OnEnable() override {
        toggleTitleLabel->SetKey(CurrentSetting().title);
        // Set without an event, so that showing the saved state isn't taken for a tap, which would
        // write the setting again and play the button sound.
        toggle->SetWithoutEvent(CurrentSetting().isOn());
        SetToggleValues(toggle->IsOn());
        // Placed at once on opening; the knob slides only after a change.
        MoveKnob(KnobPlace());
        Subscribe(toggle->OnChanged, [this](bool isOn) { OnToggleValueChanged(isOn); });
    }

private:
    // One row of the table: the key of the title, and how to read and write the setting. The
    // lambdas capture nothing, so they fit into plain function pointers.
    struct Setting {
        const char* title;
        bool (*isOn)();
        void (*set)(bool isOn);
    };
    // Picks the row by the number of the type: notify = 2 gives the third row. The managers are
    // looked up when a lambda runs, not when the table is built. A type outside 0 to 3 would read
    // past the table.
    const Setting& CurrentSetting() const {
        static const Setting SETTINGS[] = {
            {"ui.audio.music", [] { return AudioManager::Instance()->IsMusicEnabled(); },
             [](bool isOn) { AudioManager::Instance()->SetIsMusicEnabled(isOn); }},
            {"ui.audio.sound", [] { return AudioManager::Instance()->IsSoundsEnabled(); },
             [](bool isOn) { AudioManager::Instance()->SetIsSoundsEnabled(isOn); }},
            {"ui.settings.notify", [] { return NotificationManager::Instance()->AreNotificationsEnabled(); },
             [](bool isOn) { NotificationManager::Instance()->SetAreNotificationsEnabled(isOn); }},
            {"ui.settings.vibration", [] { return VibrationManager::Instance()->IsVibrationEnabled(); },
             [](bool isOn) { VibrationManager::Instance()->SetIsVibrationEnabled(isOn); }}};
        return SETTINGS[int(type)];
    }

    // Saves the new value first, then updates the label, the background and the knob.
    void OnToggleValueChanged(bool isOn) {
        CurrentSetting().set(isOn);
        Sounds::PlayAudioWithKey("button");  // silent if this has turned sounds off
        SetToggleValues(isOn);
        // Starts from where the knob is now, so a second tap during the slide turns it back
        // without a jump. It runs in real time and so doesn't depend on the speed of the game.
        Tween::To(
            this, 0.2f, [this](float x) { MoveKnob(x); }, toggleCheckmarkRect->AnchoredPosition().x,
            KnobPlace())
            .RealTime();
    }
    void SetToggleValues(bool isOn) {
        toggleStateLabel->SetKey(isOn ? "ui.audio.on" : "ui.audio.off");
        backGroundImage->SetPiece(isOn ? backgroundOnSprite : backgroundOffSprite);
    }
    // Reads the toggle itself, not a parameter, so the toggle must hold its new state before this
    // is called.
    float KnobPlace() const { return toggle->IsOn() ? toggleRightXPosition : toggleLeftXPosition; }
    void MoveKnob(float x) {
        toggleCheckmarkRect->SetAnchoredPosition({x, toggleCheckmarkRect->AnchoredPosition().y});
    }

    ToggleType type = ToggleType::vibration;
    Ref<Toggle> toggle;
    Ref<Label> toggleTitleLabel, toggleStateLabel;
    Ref<Image> backGroundImage;
    std::string backgroundOnSprite, backgroundOffSprite;
    Ref<Element> toggleCheckmarkRect;
    float toggleLeftXPosition = 0, toggleRightXPosition = 0;
};
REGISTER(SettingsScreenToggle)

class SettingsScreenKestrav : public BaseKestrevScreen {
    FIELDS(SettingsScreenKestrav, BaseKestrevScreen, languageButton, languageButtonLabel, privacyButton)
    CALLS(SettingsScreenKestrav, AndroidBackButtonPressed, ChooseLanguage, AskForConsent)

    void OnEnable() override {
        PlayMusic(Theme::Menu);
        // Keeps the label right when the language is changed in the popup that opens above this
        // screen.
        Subscribe(LocalisationManager::OnLanguageChanged, [this] { ShowLanguage(); });
        ShowLanguage();
        // Where the law requires consent, players can change their answer here.
        constexpr float ASIDE = -200, MIDDLE = 0;  // pixels
        // With the privacy button shown, the language button moves to x = -200 to make room for
        // it. Otherwise it stands alone at x = 0.
        const bool isAsked = PrivacyService::IsCmpAvailableForUser();
        privacyButton->SetActive(isAsked);
        languageButton->SetAnchoredPosition({isAsked ? ASIDE : MIDDLE, languageButton->AnchoredPosition().y});
    }
    void AndroidBackButtonPressed() override {
        if (rewardsManager->Reward().empty()) return GoToMenu("ReturnFromSettings");
        // A player who comes from a result may have rewards left to collect: the main menu grants them.
        screenManager->HideCurrentScreen(true, [] { gameManager->StartMenu(); }, true);
    }

private:
    void ShowLanguage() {
        // The name comes from the language asset in use, so this must run after the language has
        // changed.
        languageButtonLabel->SetText(LocalisationManager::LocalizedStringOrSource("Language: ") +
                                     localisationManager->CurrentLanguageAssetLanguageName());
    }
    void ChooseLanguage() { popupManager->ShowPopup(PopupType::ChangeLanguage); }

    void AskForConsent() {
        // Without a connection the player is told so, and the consent window isn't requested.
        if (!ReachabilityHandler::IsReachable()) {
            popupManager->ShowPopup(PopupType::NoInternet);
            return;
        }
        // The cast gives null if the privacy manager is of another type; the button then does
        // nothing.
        if (auto* service = dynamic_cast<PrivacyService*>(Services::PrivacyManager().Get()))
            service->ShowCmpWindowFromSettings();
    }

    Ref<Element> languageButton;
    Ref<Label> languageButtonLabel;
    Ref<SceneObject> privacyButton;
};
REGISTER(SettingsScreenKestrav)

// Asks for the language; the button of the current one is lit.
class LanguageChangePopup : public BaseKestrevPopup {
    FIELDS(LanguageChangePopup, BaseKestrevPopup, englishButton, chineseButton)
    CALLS(LanguageChangePopup, ChooseEnglish, ChooseChinese, Close)

    void OnEnable() override {
        BaseKestrevPopup::OnEnable();
        ShowChosen();
    }
    void OnAndroidBackButtonClicked() override {
        if (IsActivePopup()) Close();
    }

private:
    void ChooseEnglish() { Choose(DeviceLanguage::English); }
    void ChooseChinese() { Choose(DeviceLanguage::Chinese); }
    void Close() { Hide(); }

    // A language asset can serve several languages, so the chosen one is searched for in its list.
    // If the list holds neither English nor Chinese, neither button is lit.
    static bool IsSet(DeviceLanguage language) {
        const std::vector<DeviceLanguage>& served = localisationManager->CurrentLanguageAssetLanguages();
        return std::find(served.begin(), served.end(), language) != served.end();
    }
    void Choose(DeviceLanguage language) {
        // A tap on the lit button changes nothing, so the language isn't stored and loaded again.
        if (IsSet(language)) return;
        statisticsManager->SetCurrentLanguage(language);
        localisationManager->ChangeLanguage(language);
        // Comes last, because it asks the asset in use which languages it serves. Before the
        // change it would light the old button.
        ShowChosen();
    }
    void ShowChosen() {
        englishButton->SetPiece(IsSet(DeviceLanguage::English) ? "button_large_fire" : "button_large_slate");
        chineseButton->SetPiece(IsSet(DeviceLanguage::Chinese) ? "button_large_fire" : "button_large_slate");
    }

    Ref<Image> englishButton, chineseButton;
};
REGISTER(LanguageChangePopup)
