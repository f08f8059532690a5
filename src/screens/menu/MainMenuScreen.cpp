// The main menu: starts the next stage of the world that IslandsScreen shows behind it, and leads to the
// other screens.

#include "engine/render/Particles.h"
#include "engine/scene/Resources.h"
#include "flow/campaign/StagesManager.h"
#include "meta/AbilitiesManager.h"
#include "meta/GiftsManager.h"
#include "meta/Missions.h"
#include "meta/StatisticsManager.h"
#include "meta/TutorialManager.h"
#include "screens/Fighters.h"
#include "screens/RewardsPopup.h"
#include "sound/Music.h"
#include "sound/Sounds.h"
#include "ui/BaseKestrevScreen.h"
#include "ui/PopupManager.h"
#include "ui/ScreenManager.h"

// Main menu button for the daily gift; the badge shows when one is available.
class DailyGiftButtonView : public BaseScreenView {
public:
    FIELDS(DailyGiftButtonView, BaseScreenView, alertContainerObject, giftImage, dailyGiftButtonText)
    CALLS(DailyGiftButtonView, ShowGift)

    void OnEnable() override {
        // Both events simply run Init again, as it works out the whole look of the button from
        // GiftsManager and keeps no state between calls.
        Subscribe(GiftsManager::OnAddDayToCheatTime, [this] { Init(); });
        Subscribe(TutorialManager::OnUpgradeSkillTutorialStarted, [this] { Init(); });
        Init();
    }
    // Can be repeated at any time. MainMenuScreen also calls it, when it opens and on each round
    // of Shine, so a button that hid itself here can appear again without being enabled anew.
    void Init() {
        Ref<GiftsManager> gifts = GiftsManager::Instance();
        gifts->AdvanceDay();  // the game may have been running past midnight
        Object().SetActive(gifts->NeedShowDailyGiftButtonOnMainMenuScreen());
        alertContainerObject->SetActive(gifts->HasRewardToCollect());
        // DayIndex counts from 0, while pictures and text count from 1: index 0 gives "gift_1" and
        // the number 1 in the label.
        const int day = gifts->DayIndex() + 1;
        giftImage->SetPiece(Format("gift_{}", day));
        dailyGiftButtonText->SetKey("Day {0}", {ToText(day)});
    }

private:
    void ShowGift() {
        TutorialManager::Instance()->CompleteStep(TutorialStepType::MainMenuGiftButtonClick);
        screenManager->HideCurrentAndShow(GUIScreenType::GiftKestrev, {}, true);
    }

    Ref<SceneObject> alertContainerObject;
    Ref<Image> giftImage;
    Ref<Label> dailyGiftButtonText;
};
REGISTER(DailyGiftButtonView)

class MainMenuScreen : public BaseKestrevScreen {
    FIELDS(MainMenuScreen, BaseKestrevScreen, startButton, shutButton, startButtonImage, startButtonIconImage,
           startButtonLabel, startButtonFlareFx, shineParticlesHandler, shineDelay, worldNameText,
           stageProgressTextContainer, stageProgressText, dailyGiftButton, heroImage,
           newAbilityNotificationImage, missionNotificationImage, rewardAbilityImage,
           abilitiesButtonTransform)
    CALLS(MainMenuScreen, Fight, ShakeHead, ShowAbilities, ShowSettings, ShowAchievements, ShowCast)

    void OnEnable() override {
        PlayMusic(Theme::Menu);
        // UpdateStageInfo reads FinishedWorld as well as the current world, and setting
        // FinishedWorld doesn't call it from here. Code that changes both should set FinishedWorld
        // first, as IslandsScreen::OnSelect does before WorldChanged.
        Subscribe(StagesManager::OnWorldChangedInUI, [this] { UpdateStageInfo(); });
        Fighters::ShowHead(*heroImage, statisticsManager->LastCharacterNameType());
        UpdateStageInfo();
        TutorialManager::Instance()->OnMenuShown();
        dailyGiftButton->Init();  // a tutorial may have begun that points at it
        Subscribe(RewardsPopup::OnReceiveAbilityReward,
                  [this](AbilityType type, Vector3 from, float seconds, float, Ease ease) {
                      MoveAbility(type, from, seconds, ease);
                  });
        // The icon is visible just for the flight in MoveAbility, so the menu starts with it
        // hidden.
        rewardAbilityImage->Object().SetActive(false);
        StartRoutine(Shine());
    }

private:
    // A new ability flies to the button of the abilities screen.
    void MoveAbility(AbilityType type, Vector3 from, float seconds, Ease ease) {
        // One image serves each flight in three steps: it travels to the button, then the button
        // bounces while the icon shrinks away. With PUNCH at 0.2, the bounce lasts 0.2 seconds and
        // its strength is a fifth of the button's size.
        constexpr float PUNCH = 0.2f, SHRINKING = 0.3f;  // seconds; PUNCH is also a fraction of the size
        SceneObject* icon = &rewardAbilityImage->Object();
        rewardAbilityImage->SetPiece(Format("ability_{}_disc", type));
        // The previous flight ended by shrinking the icon to 0, so without this the next ability
        // would fly unseen.
        icon->SetLocalScale(1);
        icon->SetActive(true);
        // Runs after this method has returned, hence the icon pointer is captured by value.
        // UpdateStageInfo is called here so that the badge for new abilities is refreshed as the
        // icon lands.
        auto arrive = [this, icon] {
            Sounds::PlayAudioWithKey("ability_reward_fligh");
            UpdateStageInfo();
            Tween::Punch(
                this, PUNCH, [this](float more) { abilitiesButtonTransform->SetLocalScale(1 + more); },
                PUNCH);
            Tween::To(
                this, SHRINKING, [icon](float scale) { icon->SetLocalScale(scale); }, 1.f, 0.f)
                .OnComplete([icon] { icon->SetActive(false); });
        };
        // The button's position is read once, when the flight starts; the icon doesn't follow a
        // button that moves meanwhile.
        Tween::To(
            this, seconds, [icon](Vector3 place) { icon->SetPosition(place); }, from,
            abilitiesButtonTransform->Position())
            .SetEase(ease)
            .OnComplete(arrive);
    }
    // Rebuilds everything from the managers, so it can be called after any change and in any order
    // with other updates.
    void UpdateStageInfo() {
        const bool isOpened = stagesManager->IsCurrentWorldOpened();
        const int finished = statisticsManager->FinishedWorld();  // above 0 while IslandsScreen celebrates it
        // During a celebration the current world is already the next one. If world 2 was finished
        // and 3 comes next, the label names Worlds()[2] while the start button plays 3. Zero can
        // mean "none" because world 0 is the tutorial's, which isn't shown.
        worldNameText->SetKey(finished > 0 ? stagesManager->Worlds()[std::size_t(finished)]->DisplayName()
                                           : stagesManager->CurrentWorldName());
        // The numbers below belong to the current world, so they are hidden while the label names
        // the finished one.
        stageProgressTextContainer->SetActive(isOpened && finished == 0);
        stageProgressText->SetText(Format("{}/{}", stagesManager->CurrentWorldLevelProgress(),
                                          stagesManager->CurrentWorldLevelsTotal()));
        // The start button and shutButton depend on the same flag in opposite ways: a locked world
        // disables the first and shows the second.
        startButton->SetInteractable(isOpened);
        shutButton->SetActive(!isOpened);
        startButtonImage->SetPiece(isOpened ? "button_large_fire" : "button_large_disabled");
        startButtonLabel->SetInk(isOpened ? "paper" : "wood_dark");
        startButtonLabel->style.hasShade = isOpened;
        startButtonIconImage->SetInk(isOpened ? "white" : "wood_dark");
        startButtonFlareFx->SetActive(isOpened);
        newAbilityNotificationImage->SetActive(abilitiesManager->IsHasNewAbility());
        missionNotificationImage->SetActive(MissionsManager::Instance()->HasReward());
    }
    // Refuses to start a match in a locked world: the button shakes.
    void ShakeHead() {
        // The angle is set outright, not added to the present one, so the shake swings around 0
        // and repeated shakes can't add up to a tilt.
        constexpr float SECONDS = 0.4f, DEGREES = 3;
        Sounds::PlayAudioWithKey("no_money");
        SceneObject* button = &startButton->Object();
        Tween::Punch(startButton, SECONDS, [button](float angle) { button->SetLocalAngle(angle); }, DEGREES);
    }
    // Waiting comes first in the loop, so a locked world, which skips the rest, still pauses each
    // round instead of spinning without end. The gift button is refreshed before that check and
    // thus stays current in locked worlds too.
    Routine Shine() {
        for (;;) {
            co_await Seconds(shineDelay);
            dailyGiftButton->Init();  // a new day may have begun
            if (!stagesManager->IsCurrentWorldOpened()) continue;
            shineParticlesHandler->Play();
            Sounds::PlayAudioWithKey("play_button_shine");
        }
    }

    void Fight() {
        // With 0 here, IslandsScreen::Init finds no finished world to celebrate and scrolls
        // straight to the one to be played.
        statisticsManager->SetFinishedWorld(0);  // skip the celebration of a finished world
        stagesManager->SetCurrentWorld();
        stagesManager->DeactivateStages();
        TutorialManager::Instance()->CompleteStep(TutorialStepType::MainMenuBattleButtonClick);
        // Above 0, the player is asked in a popup over the menu; otherwise the menu gives way to
        // the stage's start screen.
        if (statisticsManager->LastPlayedLevel() > 0)
            popupManager->ShowPopup(PopupType::StageResume);
        else
            screenManager->HideCurrentAndShow(GUIScreenType::StartStageKestrev);
    }
    void ShowAbilities() {
        screenManager->HideCurrentAndShow(GUIScreenType::UpgradeAbilitiesKestrev);
        TutorialManager::Instance()->CompleteStep(TutorialStepType::MainMenuSkillsClick);
    }
    // Unlike Fight, this and the next two methods leave FinishedWorld and the current world alone,
    // so they don't themselves cancel a celebration.
    void ShowSettings() { screenManager->HideCurrentAndShow(GUIScreenType::Settings, {}, true); }
    void ShowAchievements() {
        screenManager->HideCurrentAndShow(GUIScreenType::AchievementsKestrev, {}, true);
    }
    void ShowCast() { screenManager->HideCurrentAndShow(GUIScreenType::StartLevelKestrev, {}, true); }

    Ref<Button> startButton;
    Ref<Image> startButtonImage, startButtonIconImage, heroImage, rewardAbilityImage;
    Ref<Label> startButtonLabel, worldNameText, stageProgressText;
    Ref<SceneObject> shutButton, startButtonFlareFx, stageProgressTextContainer, newAbilityNotificationImage,
        missionNotificationImage, abilitiesButtonTransform;
    Ref<ParticleEffect> shineParticlesHandler;
    // Sets the pause before the first shine and between later ones, and also how soon the gift
    // button notices a new day.
    float shineDelay = 5;  // seconds
    Ref<DailyGiftButtonView> dailyGiftButton;
};
REGISTER(MainMenuScreen)
