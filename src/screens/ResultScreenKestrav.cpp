/*
 * Runs the result popup from the list of duels to the screen that follows. Init reads the outcome
 * and the rewards from the managers, sets up the buttons and starts the coin count and the marks.
 * A press then moves exitPhase forward through TryAdvanceTo, which refuses steps back and repeats.
 * Taking the stage's reward counts its coins down and enrolls them; after that either the next
 * screen opens, or the chest's contents or a new fighter are shown and wait for a confirmation.
 * Leave does the final change during a screen transition, when the popup may already be gone, so
 * its callbacks carry copies of what they need.
 */
#include "screens/ResultScreenKestrav.h"

#include "engine/scene/Resources.h"
#include "flow/GameManager.h"
#include "flow/campaign/StagesManager.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "meta/RewardsManager.h"
#include "meta/StatisticsManager.h"
#include "meta/TutorialManager.h"
#include "screens/BankView.h"
#include "screens/Fighters.h"
#include "services/ads/CustomAdvertisingManager.h"
#include "sound/Sounds.h"
#include "ui/ScreenManager.h"
#include "ui/toolkit/Entrance.h"
#include "ui/toolkit/Portraits.h"
#include "utils/UtilityFunctions.h"

REGISTER(ResultScreenKestrav)

Event<> ResultScreenKestrav::OnRewardsReceived;

// Shows one duel of the stage.
class ResultScreenLevelResultView : public Component, protected ManagerLinks {
public:
    FIELDS(ResultScreenLevelResultView, Component, avatarImage, glowImage, frameImage, resultImage,
           blackImage, levelIndexLabel, winGlowSprite, loseGlowSprite, winFrameImageSprite,
           loseFrameImageSprite, baseFrameImageSprite, winResultImageSprite, loseResultImageSprite,
           normalScale, chosenScale)

    void Init(bool isWin, int levelIndex, int currentLevelIndex) {
        // Duels after the current one are neither current nor over. With the current index 1, duel
        // 0 is over, duel 1 is current and duel 2 is still to come.
        const bool isCurrent = levelIndex == currentLevelIndex, isOver = levelIndex < currentLevelIndex;
        levelIndexLabel->SetText(UtilityFunctions::ToRoman(levelIndex + 1));
        const CharacterSprite face = levelsManager->ObjectsSpawner()->GetCharacterSpritePortrait(
            stagesManager->LastOpponents.at(std::size_t(levelIndex)));
        // Both images show the same portrait; the second is switched on only for duels that are
        // over.
        for (const Ref<Image>& image : {avatarImage, blackImage})
            Portraits::Show(*image, face.art, face.part);
        blackImage->Object().SetActive(isOver);
        glowImage->Object().SetActive(isCurrent);
        glowImage->SetPiece(isWin ? winGlowSprite : loseGlowSprite);
        frameImage->SetPiece(!isCurrent ? baseFrameImageSprite
                             : isWin    ? winFrameImageSprite
                                        : loseFrameImageSprite);
        resultImage->Object().SetActive(isOver);
        resultImage->SetPiece(isWin || isCurrent ? winResultImageSprite : loseResultImageSprite);
        Object().SetLocalScale(isCurrent ? chosenScale : normalScale);
    }
    // Init leaves this object hidden for the current duel. ShowDuels hands it to StampMarks after
    // a victory.
    SceneObject& CheckMark() const { return resultImage->Object(); }

private:
    Ref<Image> avatarImage, glowImage, frameImage, resultImage, blackImage;
    Ref<Label> levelIndexLabel;
    std::string winGlowSprite, loseGlowSprite, winFrameImageSprite, loseFrameImageSprite,
        baseFrameImageSprite, winResultImageSprite, loseResultImageSprite;
    float normalScale = 1, chosenScale = 1;
};
REGISTER(ResultScreenLevelResultView)

// --------------------------------------------------------------------------------------------------- opening

void ResultScreenKestrav::OnEnable() {
    BaseKestrevPopup::OnEnable();
    Subscribe(RewardsManager::OnReceiveReward, [this](RewardType type) {
        Sounds::PlayAudioWithKey("reward_received");
        // The start position is looked up when the reward arrives, not when subscribing, because
        // OpenChest replaces it with the chest's own.
        if (type == RewardType::Coins) BankView::PlayCoinFlight(coinsStartPositionTransform->Object());
    });
    // Scale 0 hides the buttons without touching their active state, which ShowButtons decides.
    // The routine below grows the offer after 1 second and the button that declines it after 1.5.
    for (const Ref<Button>& button : {openChestButton, doNotOpenChestButton, retryButton})
        button->Object().SetLocalScale(0);
    StartRoutine([this]() -> Routine {
        constexpr float UNTIL_OFFER = 1, GROWS = 0.5f;  // seconds
        co_await Seconds(UNTIL_OFFER);
        // From here on the back key works, even while the buttons are still growing.
        areButtonsShown = true;
        Entrance::Grow(openChestButton->Object(), GROWS);
        Entrance::Grow(retryButton->Object(), GROWS);
        co_await Seconds(GROWS);
        Entrance::Grow(doNotOpenChestButton->Object(), GROWS);
    });
}

void ResultScreenKestrav::Init(bool hasWon) {
    isWin = hasWon;
    winArtContainer->SetActive(isWin);
    loseArtContainer->SetActive(!isWin);
    // Even a player who loses the tutorial continues to the first world.
    if (!isWin && statisticsManager->WorldIndex() == 0) {
        CustomPlayerPrefs::Save();
        // ShowButtons never switches this button on again, so it stays hidden.
        retryButton->Object().SetActive(false);
        statisticsManager->SetWorldIndex(1);
        statisticsManager->OpenWorld(1);
    }
    Fighters::Show(*starAnimation, stagesManager->CurrentStagePlayerInfo().nameType,
                   isWin ? Fighters::Bow() : "lose");
    // After its last stage the campaign starts again at the first world, so WorldIndex is below
    // FinishedWorld.
    isCampaignWon = isWin && statisticsManager->FinishedWorld() > statisticsManager->WorldIndex();
    // Has to run before StampMarks starts, since it decides which marks are stamped.
    ShowDuels();
    for (const StageRewardItem& item : rewardsManager->Reward()) {
        // Kept aside because OpenNextScreen registers the abilities once more for the main menu.
        if (item.rewardType == RewardType::AbilityUnlock) wonAbilities.push_back(item);
        // A fighter who is already unlocked isn't remembered here, so declining the chest leads
        // straight on instead of presenting him.
        if (item.rewardType == RewardType::Character &&
            !statisticsManager->IsCharacterUnlocked(item.character))
            wonFighter = item.character;
    }
    // Relies on isWin and isCampaignWon, so both must be set by now.
    ShowButtons();
    CountCoins(coinsLabel, 0, StageCoins());
    StartRoutine(StampMarks());
    if (isCampaignWon) StartRoutine(Celebrate());
}

// Once the popup has come to rest, ticks off the beaten opponent or, after a defeat, throws tomatoes.
Routine ResultScreenKestrav::StampMarks() {
    constexpr float FALLS = 0.4f, APART = 0.18f;  // seconds
    co_await Seconds(FALLS);
    // After a victory there is a single mark. Three marks after a defeat would land at about 0.4,
    // 0.58 and 0.76 seconds.
    for (const Ref<SceneObject>& mark : marks) {
        Entrance::StampIn(*mark);
        Sounds::PlayAudioWithKey(isWin ? "arrow_hit_target_in_game_ui" : "turkey_egg_hit");
        co_await Seconds(APART);
    }
}

// The campaign is won: shows a closing line under a rain of confetti.
Routine ResultScreenKestrav::Celebrate() {
    constexpr float TO_READ_VICTORY = 0.5f;  // seconds
    levelResultsParent->Object().SetActive(false);
    co_await Seconds(TO_READ_VICTORY);
    endSign->SetActive(true);
    Entrance::DropIn(*endSign);
    party->Play();
    Sounds::PlayAudioWithKey("crowd_glee");
}

void ResultScreenKestrav::ShowDuels() {
    // The marks come filled in through FIELDS, and a defeat uses them as they are. A victory
    // replaces them with the check mark of the duel just won; if no duel has that index, the list
    // stays empty.
    if (isWin) marks.clear();
    for (int i = 0; i < int(stagesManager->LastOpponents.size()); ++i) {
        auto duel = Scene::Instantiate(levelResultViewBlueprint, &levelResultsParent->Object());
        duel->Init(isWin, i, stagesManager->LastDuelIndex);
        if (isWin && i == stagesManager->LastDuelIndex) marks = {&duel->CheckMark()};
    }
}

bool ResultScreenKestrav::IsFirstMatch() const {
    Ref<Level> match = levelsManager->CurrentLevel();
    // Without a current level this is false, so the chest isn't free.
    return match && match->GameType() == GameType::VSComputer && statisticsManager->MatchesCount() == 1;
}

// The first chest is free. Later ones cost a rewarded video, and are hidden if none can be shown.
void ResultScreenKestrav::ShowButtons() {
    // Kept in a member because OnOpenChestButtonClicked uses it to decide whether a video comes
    // first.
    isChestFree = IsFirstMatch();
    openChestForAdImage->Object().SetActive(!isChestFree);
    if (isChestFree) {  // the only button, so it gets the main button's look
        constexpr float FONT = 76;
        // The retry button is hidden below, but its place and size are still needed here: the
        // chest button takes them over.
        const Ref<Element> chest = openChestButton->Get<Element>(), wayOn = retryButton->Get<Element>();
        chest->SetAnchoredPosition(wayOn->AnchoredPosition());
        chest->SetSizeDelta(wayOn->SizeDelta());
        openChestButton->Get<Image>()->SetPiece("button_large_fire");
        Ref<Label> words = openChestButton->Object().GetBelow<Label>();
        words->SetInk("paper");
        words->style.size = FONT;
        words->Get<Element>()->SetAnchoredPosition({0, 8});
        // The label takes 85 percent of the button's width and 1.2 times the font size in height:
        // a button 400 wide gives 340 by 91.2.
        words->Get<Element>()->SetSizeDelta({wayOn->SizeDelta().x * 0.85f, FONT * 1.2f});
    }
    if (isChestFree) retryButton->Object().SetActive(false);
    if (isWin) retryIcon->SetPiece("icon_play");
    retryIcon->Object().SetActive(!isCampaignWon);
    retryLabel->SetKey(isCampaignWon ? "ui.popup.result.bow"
                       : isWin       ? "ui.popup.result.next"
                                     : "ui.popup.result.again");
    openChestButton->Object().SetActive(isChestFree || CustomAdvertisingManager::CanShowVideo());
    // Declining is offered only next to a chest that costs a video. If the chest is free or no
    // video can be shown, this button stays hidden.
    doNotOpenChestButton->Object().SetActive(!isChestFree && openChestButton->Object().IsActive());
}

// --------------------------------------------------------------------------------------------------- buttons

bool ResultScreenKestrav::TryAdvanceTo(ExitPhase next) {
    // Equal phases are refused too: in ToChest a second step to ToChest fails, while ChestShown
    // and Away are still allowed.
    if (exitPhase >= next) return false;
    exitPhase = next;
    // Nothing here unlocks these buttons again. The confirm button isn't among them, so
    // ConfirmReceiveChestReward locks it itself.
    for (const Ref<Button>& button : {openChestButton, doNotOpenChestButton, retryButton})
        button->SetInteractable(false);
    return true;
}

void ResultScreenKestrav::OnOpenChestButtonClicked() {
    if (exitPhase != ExitPhase::Open) return;
    auto open = [this] {
        // Checked again because a video may lie between the press and this call, and another way
        // out may have been taken meanwhile.
        if (!TryAdvanceTo(ExitPhase::ToChest)) return;
        Ref<StageConfiguration> stage = stagesManager->StageConfigForAdReward;
        // Registers the chest's reward at once, so that it isn't lost if the game ends while the chest opens.
        TakeStageReward([this] { StartRoutine(OpenChest()); });
        statisticsManager->SetOpenedChestsCount(statisticsManager->OpenedChestsCount() + 1);
        // Set after TakeStageReward has enrolled the stage's own reward, so that the two don't
        // mix. ShowChestReward displays this one, and ConfirmReceiveChestReward or the back key
        // enrolls it.
        if (stage) rewardsManager->SetStageReward(isWin ? stage->GetWinAdReward() : stage->GetLoseAdReward());
    };
    if (isChestFree) return open();
    // The callback holds a copy of open, since it can run after this method has returned.
    ForVideo([open] {
        open();
        StatisticsManager::SendFirebaseGdAnalytics("proposal_double_stage_reward");
        StatisticsManager::SendFirebaseGdAnalytics("double_stage_reward_use");
    });
}

void ResultScreenKestrav::DoNoOpenChestButtonClicked() {
    // Without a new fighter the popup goes straight to Away. With one it takes the chest's path,
    // so that ShowChestReward can still advance to ChestShown and present him.
    if (exitPhase != ExitPhase::Open ||
        !TryAdvanceTo(wonFighter == CharacterNameType::None ? ExitPhase::Away : ExitPhase::ToChest))
        return;
    TakeStageReward([this] {
        if (exitPhase == ExitPhase::Away) return OpenNextScreen();
        // LeapOut checks whether the chest is active: with the chest hidden, the fighter drops
        // from above instead of leaping out of it.
        chestAnimation->Object().SetActive(false);
        StartRoutine([this]() -> Routine {
            co_await ShowEmptyStage(1);
            co_await ShowChestReward();
        });
    });
    if (!TutorialManager::Instance()->IsAllTutorialsComplete())
        TutorialManager::SendTutorialAnalytics("tutor_result_close");
}

void ResultScreenKestrav::TakeStageReward(std::function<void()> then) {
    // Reads the coins before the enrollment, which works on the same rewards. Callers advance
    // exitPhase first, because the continuation looks at it once the count reaches 0. If the count
    // is killed, the continuation must be replaced, as the back key does.
    CountCoins(coinsLabel, StageCoins(), 0).OnComplete(std::move(then));
    rewardsManager->EnrollCurrentReward();
}

// The coins won in this stage. Coins that the player left behind by pressing "Again" are granted too, but not
// shown a second time.
int ResultScreenKestrav::StageCoins() const {
    // The last coin item wins, nothing is added up: items of 50 and then 30 give 30. Without coins
    // the result is 0.
    int coins = 0;
    for (const StageRewardItem& item : rewardsManager->Reward())
        if (item.rewardType == RewardType::Coins) coins = item.count;
    return coins;
}

TweenHandle ResultScreenKestrav::CountCoins(const Ref<Label>& label, int from, int to) {
    Tween::KillAllOf(label);  // stop a count that is still running
    auto show = [label](int coins) { label->SetText(BankView::GainText(coins)); };
    // Shows the starting value at once, so the label doesn't keep the number of a stopped count.
    show(from);
    return BankView::Count(label, from, to, show);
}

// The back key skips the chest and grants all rewards at once. It is ignored until the buttons have appeared,
// so that a press meant for the duel can't close a popup that the player hasn't seen yet.
void ResultScreenKestrav::OnAndroidBackButtonClicked() {
    if (!IsActivePopup() || !areButtonsShown) return;
    if (exitPhase == ExitPhase::Open) return DoNoOpenChestButtonClicked();
    if (exitPhase == ExitPhase::ChestShown) return ConfirmReceiveChestReward();
    // Only ToChest gets past this line, while the coins are counted or the chest is opening; in
    // Away the step is refused.
    if (!TryAdvanceTo(ExitPhase::Away)) return;
    // Otherwise OpenChest would go on playing its animation and sounds while the popup is leaving.
    StopRoutines();
    Tween::KillAllOf(coinsLabel);  // or its OnComplete would continue too
    rewardsManager->EnrollCurrentReward();
    OpenNextScreen();
}

// ------------------------------------------------------------------------------------------------- the chest

Routine ResultScreenKestrav::OpenChest() {
    constexpr float JUMP = 0.5f, UNLOCK = 2, OPEN = 0.25f;  // seconds
    chestAnimation->Play(0, "jump", false);
    Sounds::PlayAudioWithKey("chest_jump_finish");
    // Coins that are granted from now on fly from the chest, through the subscription made in
    // OnEnable.
    coinsStartPositionTransform = chestCoinsStartPositionTransform;
    // Moves the chest to the origin in the same 0.5 seconds that ShowEmptyStage waits below, so it
    // has arrived when the unlocking starts.
    Tween::To(
        this, JUMP, [this](Vector2 place) { chestContainer->SetAnchoredPosition(place); },
        chestContainer->AnchoredPosition(), Vector2(0));
    co_await ShowEmptyStage(JUMP);
    chestAnimation->Play(0, "unlock", false);
    Sounds::PlayAudioWithKey("chest_lock_open");
    co_await Seconds(UNLOCK);
    chestAnimation->Play(0, "open", false);
    Sounds::PlayAudioWithKey("chest_open");
    co_await Seconds(OPEN);
    co_await ShowChestReward();
}

// Covers the page with an empty theatre stage, for the chest's contents or a new fighter.
Routine ResultScreenKestrav::ShowEmptyStage(float seconds) {
    constexpr float FADES = 1;
    const Ref<Image> room = openedChestBackground;
    room->Object().SetActive(true);
    // The fade takes a full second whatever the wait. OpenChest waits only 0.5 seconds, so the
    // fade runs on into the unlocking.
    Tween::To(this, FADES, [room](float alpha) { room->SetAlpha(alpha); }, 0.f, 1.f);
    co_await Seconds(seconds);
}

// The rewards leap out of the chest, which folds up behind them.
Routine ResultScreenKestrav::ShowChestReward() {
    constexpr float FOLDS = 0.2f, TO_APPLAUD = 0.7f;  // seconds
    if (!TryAdvanceTo(ExitPhase::ChestShown)) co_return;
    chestOpenVfx->SetActive(true);
    // Looks for a fighter first, because the place of the coins below depends on him. This also
    // catches a fighter who came with the chest's reward and was unknown in Init.
    for (const StageRewardItem& item : rewardsManager->Reward())
        if (item.rewardType == RewardType::Character) {
            wonFighter = item.character;
            statisticsManager->SetUnlockCharacter(item.character);
        }
    const bool hasWonFighter = wonFighter != CharacterNameType::None;
    for (const StageRewardItem& item : rewardsManager->Reward())
        if (item.rewardType == RewardType::Coins) {
            const Vector2 beside = Element::Of(*chestCoinsContainer)->AnchoredPosition();
            chestCoinsLabel->SetText(BankView::GainText(item.count));
            // Coins without a fighter are centred at x = 0; next to a fighter they keep their own
            // place. The height stays the same.
            LeapOut(*chestCoinsContainer, {hasWonFighter ? beside.x : 0, beside.y});
        }
    // Comes after the coins, since PresentWonFighter checks whether their container is active to
    // choose the fighter's place.
    if (hasWonFighter) StartRoutine(PresentWonFighter());
    SceneObject* chest = &chestAnimation->Object();
    // The chest is already hidden if the player declined it and only the fighter is shown.
    if (chest->IsActive()) {
        const Vector3 size = chest->LocalScale();
        Tween::To(
            this, FOLDS, [=](float height) { chest->SetLocalScale({size.x, size.y * height, size.z}); }, 1.f,
            0.f)
            .SetEase(Ease::InQuad)
            .OnComplete([chest] { chest->SetActive(false); });
    }
    // The confirm button waits for the landing: 0.45 seconds, or 1.15 with a fighter, which leaves
    // time for his presentation.
    co_await Seconds(hasWonFighter ? LEAP_SECONDS + TO_APPLAUD : LEAP_SECONDS);
    confirmReceiveChestRewardButton->Object().SetActive(true);
    Entrance::Grow(confirmReceiveChestRewardButton->Object(), 0.4f);
}

// Lets an object leap out of the chest in a high arc, or drop from above if there is no chest.
void ResultScreenKestrav::LeapOut(SceneObject& what, Vector2 place) {
    constexpr float ARC_HEIGHT = 240, DROP_HEIGHT = 900, SMALLEST = 0.2f;
    const Vector2 chest(0, -150);
    // Decided once and copied into the movement, because the chest is switched off after 0.2
    // seconds, in the middle of the 0.45 second leap.
    const bool isFromChest = chestAnimation->Object().IsActive();
    Element* element = Element::Of(what);
    SceneObject* object = &what;
    // The arc adds nothing at t = 0 and t = 1 and its full 240 at t = 0.5. The size grows from 0.2
    // to 1 and is full at two thirds of the way. Without a chest the object falls from 900 above
    // its place and speeds up: at t = 0.5 it is still 675 above.
    auto move = [=](float t) {
        const Vector2 arcOffset(0, ARC_HEIGHT * 4 * t * (1 - t));
        element->SetAnchoredPosition(isFromChest ? chest + (place - chest) * t + arcOffset
                                                 : place + Vector2(0, DROP_HEIGHT * (1 - t * t)));
        object->SetLocalScale(isFromChest ? Lerp(SMALLEST, 1, std::min(1.f, t * 1.5f)) : 1);
    };
    // Puts the object at its starting point before it becomes visible, or it could flash up at its
    // final place.
    move(0);
    what.SetActive(true);
    Tween::Run(this, LEAP_SECONDS, move).SetEase(Ease::Linear);
}

// Presents the newly won fighter: his name, a bow, and confetti.
Routine ResultScreenKestrav::PresentWonFighter() {
    statisticsManager->SetIsNewcomer(wonFighter, false);
    Portraits::Show(*unlockedCharacterAnimation, "figures/" + ToText(wonFighter), Fighters::Bow());
    unlockedCharacterName->SetText(levelsManager->ObjectsSpawner()->GetCharacterLocalizedName(wonFighter));
    const Vector2 place = Element::Of(*unlockedCharacterContainer)->AnchoredPosition();
    LeapOut(*unlockedCharacterContainer, {chestCoinsContainer->IsActive() ? place.x : 0, place.y});
    Sounds::PlayAudioWithKey("buy_character_rare");
    // The sign, the confetti and the second sound wait until the fighter has landed.
    co_await Seconds(LEAP_SECONDS);
    newMemberSign->SetActive(true);
    Entrance::DropIn(*newMemberSign);
    party->Play();
    Sounds::PlayAudioWithKey("buy_character");
}

void ResultScreenKestrav::ConfirmReceiveChestReward() {
    if (!TryAdvanceTo(ExitPhase::Away)) return;
    confirmReceiveChestRewardButton->SetInteractable(false);
    // The coins are read before the enrollment at the end of this method. With none to count down,
    // the next screen opens without waiting.
    if (rewardsManager->RegisteredCoins() > 0)
        CountCoins(chestCoinsLabel, rewardsManager->RegisteredCoins(), 0).OnComplete([this] {
            OpenNextScreen();
        });
    else
        OpenNextScreen();
    if (rewardsManager->Reward().empty() && wonFighter == CharacterNameType::None)
        Log::Warning("NO REWARD WAS SET FOR AD!");
    rewardsManager->EnrollCurrentReward();
}

// --------------------------------------------------------------------------------------------------- leaving

void ResultScreenKestrav::Leave(std::function<void()> next) {
    // The callback can run after the popup is gone, so it tests this reference before hiding it.
    const Ref<ResultScreenKestrav> self = this;
    screenManager->ChangeDuringTransition([self, next] {
        if (self) self->HideImmediately();
        gameManager->StopGame();
        next();
    });
}

// Opens the next screen. If an ability was won or a world was finished, this is the main menu, which presents
// them.
void ResultScreenKestrav::OpenNextScreen() {
    // Copies the members instead of capturing the popup, which Leave hides before it calls this.
    Leave([won = wonAbilities, isNextWanted = isNextWanted, isWin = isWin] {
        for (const StageRewardItem& ability : won) rewardsManager->SetStageReward(ability);
        OnRewardsReceived();
        const bool isMenuDue = !won.empty() || statisticsManager->FinishedWorld() > 0;
        // The order of the cases matters: the start after the tutorial comes before the menu, and
        // the menu before the next duel. isNextWanted is set only by OnRetryClicked, so a player
        // who took the chest goes to the menu. After "Next" with no ability won and no world
        // finished, a player with his own fighter starts the next duel at once; the others choose
        // a fighter first.
        if (statisticsManager->MatchesCount() < 2 && screenManager->HasScreen(GUIScreenType::Versus))
            stagesManager->LoadFirstLevelAfterTutorial();
        else if (!isNextWanted || isMenuDue)
            gameManager->StartMenu();
        else if (isWin && statisticsManager->IsPlayingOwnFighter())
            stagesManager->StartDuelAs(statisticsManager->LastCharacterNameType(), CharacterAccessType::Free);
        else
            ChooseNextFighter();
    });
}

void ResultScreenKestrav::ChooseNextFighter() {
    stagesManager->SetCurrentWorld();
    stagesManager->DeactivateStages();
    // The selection screen opens from the callback, once the current screen has been hidden.
    screenManager->HideCurrentScreen(true,
                                     [] { screenManager->ShowScreen(GUIScreenType::StartStageKestrev); });
}

// Opens the main menu, which grants the rewards that aren't taken yet.
void ResultScreenKestrav::OnMainMenuButtonClicked() {
    if (wonFighter != CharacterNameType::None) return DoNoOpenChestButtonClicked();  // show the fighter first
    if (exitPhase != ExitPhase::Open || !TryAdvanceTo(ExitPhase::Away)) return;
    Leave([] { gameManager->StartMenu(); });
    if (!TutorialManager::Instance()->IsAllTutorialsComplete())
        TutorialManager::SendTutorialAnalytics("tutor_result_close");
}

void ResultScreenKestrav::OnRetryClicked() {
    // Tested before isNextWanted is set, so that a late press can't change where a chest that is
    // already opening leads.
    if (exitPhase != ExitPhase::Open) return;
    if (isWin || stagesManager->HasLostTwice()) {  // the player may choose another fighter
        isNextWanted = true;
        return DoNoOpenChestButtonClicked();
    }
    // A first defeat repeats the stage without enrolling its reward here, so the coins stay behind
    // for StageCoins to deal with.
    if (!TryAdvanceTo(ExitPhase::Away)) return;
    // Hide this popup during the screen transition.
    Subscribe(screenManager->ScreenChangeInited, [this](GUIScreenType) { HideImmediately(); });
    // Comes after the subscription, so that a screen change it starts right away isn't missed.
    gameManager->RestartGame(true);
}

void ResultScreenKestrav::OnSettingsButtonClicked() {
    // As with the main menu button, a new fighter is presented first, and this press then doesn't
    // open the settings.
    if (wonFighter != CharacterNameType::None) return DoNoOpenChestButtonClicked();
    if (exitPhase != ExitPhase::Open || !TryAdvanceTo(ExitPhase::Away)) return;
    Leave([] {  // close the match's screen, which would stay below the settings
        screenManager->HideCurrentScreen(true, [] { screenManager->ShowScreen(GUIScreenType::Settings); });
    });
}
