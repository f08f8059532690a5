#pragma once
// The result of a campaign stage: its duels, the coins won, and a chest that opens for a rewarded video (the
// first one is free). A newly won fighter is presented first. One press leads to the next match: "Again"
// after a defeat, "Next" after a victory. KestrevResultScreen shows the results of other game modes.

#include "engine/render/Particles.h"
#include "engine/skeleton/Skeleton.h"
#include "game/characters/CharacterNameType.h"
#include "meta/StageReward.h"
#include "ui/BaseKestrevPopup.h"
#include "ui/IResultScreen.h"

class ResultScreenLevelResultView;

class ResultScreenKestrav : public BaseKestrevPopup, public IResultScreen {
public:
    FIELDS(ResultScreenKestrav, BaseKestrevPopup, winArtContainer, loseArtContainer, levelResultsParent,
           retryButton, retryIcon, retryLabel, levelResultViewBlueprint, coinsLabel, openChestButton,
           openChestForAdImage, doNotOpenChestButton, coinsStartPositionTransform, unlockedCharacterContainer,
           unlockedCharacterAnimation, starAnimation, unlockedCharacterName, openedChestBackground,
           chestAnimation, chestContainer, confirmReceiveChestRewardButton, chestCoinsLabel,
           chestCoinsContainer, chestCoinsStartPositionTransform, chestOpenVfx, newMemberSign, endSign, party,
           marks)
    CALLS(ResultScreenKestrav, OnOpenChestButtonClicked, DoNoOpenChestButtonClicked,
          ConfirmReceiveChestReward, OnRetryClicked, OnMainMenuButtonClicked, OnSettingsButtonClicked)
    static Event<> OnRewardsReceived;  // when all rewards are taken, before the next screen

    void Init(bool isWin) override;

    void OnAndroidBackButtonClicked() override;
    void OnEnable() override;

private:
    void OnOpenChestButtonClicked();
    void DoNoOpenChestButtonClicked();
    void ConfirmReceiveChestReward();
    void OnRetryClicked();
    void OnMainMenuButtonClicked();
    void OnSettingsButtonClicked();

    // Steps on the way out of this popup. TryAdvanceTo only moves forward, so the first of several presses
    // counts.
    enum class ExitPhase { Open, ToChest, ChestShown, Away };
    bool TryAdvanceTo(ExitPhase next);

    bool IsFirstMatch() const;
    void ShowDuels();
    Routine Celebrate();
    void ShowButtons();
    Routine StampMarks();
    void TakeStageReward(std::function<void()> then);
    int StageCoins() const;
    static TweenHandle CountCoins(const Ref<Label>& label, int from, int to);
    Routine OpenChest();
    Routine ShowEmptyStage(float seconds);
    static constexpr float LEAP_SECONDS = 0.45f;
    Routine ShowChestReward();
    void LeapOut(SceneObject& what, Vector2 place);
    Routine PresentWonFighter();
    void OpenNextScreen();
    static void ChooseNextFighter();
    void Leave(std::function<void()> next);

    Ref<SceneObject> winArtContainer, loseArtContainer;
    Ref<Element> levelResultsParent;
    Ref<ResultScreenLevelResultView> levelResultViewBlueprint;
    Ref<Button> retryButton, openChestButton, doNotOpenChestButton, confirmReceiveChestRewardButton;
    Ref<Image> openChestForAdImage, openedChestBackground, retryIcon;
    Ref<Label> coinsLabel, retryLabel, chestCoinsLabel, unlockedCharacterName;
    Ref<Element> chestContainer, coinsStartPositionTransform, chestCoinsStartPositionTransform;
    Ref<SceneObject> unlockedCharacterContainer, chestCoinsContainer, chestOpenVfx, newMemberSign, endSign;
    Ref<ParticleEffect> party;
    Ref<Skeleton> unlockedCharacterAnimation, starAnimation, chestAnimation;
    std::vector<Ref<SceneObject>> marks;  // thrown onto the popup: tomatoes, or a tick after a victory

    bool isWin = false, isNextWanted = false, areButtonsShown = false;
    bool isCampaignWon = false;
    ExitPhase exitPhase = ExitPhase::Open;
    CharacterNameType wonFighter = CharacterNameType::None;
    bool isChestFree = false;
    std::vector<StageRewardItem> wonAbilities;
};
