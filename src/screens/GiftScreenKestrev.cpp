// The daily gift: a bar with the seven days, and today's gift box, which the player opens.

#include "engine/scene/Resources.h"
#include "meta/GiftsManager.h"
#include "meta/RewardsManager.h"
#include "meta/StatisticsManager.h"
#include "meta/TutorialManager.h"
#include "screens/BankView.h"
#include "sound/Sounds.h"
#include "ui/BaseKestrevScreen.h"
#include "ui/CoinsRewardSettings.h"
#include "ui/ScreenManager.h"
#include "ui/toolkit/Entrance.h"
#include "utils/Scheduler.h"

// One day of the bar. Init() derives the whole look from two flags, so it can be called again
// whenever they change.
class GiftScreenDayView : public Component {
public:
    FIELDS(GiftScreenDayView, Component, backImage, giftImage, dayCircleImage, checkImage,
           circleRootRectTransform, backInactiveSprite, backActiveSprite, backReceivedSprite,
           giftClosedSprite, giftOpenSprite, dayCircleInactiveSprite, dayCircleActiveSprite)

    void Init(bool isToday, bool isReceived) {
        // Received wins over today: a day whose gift is collected looks received even if it is
        // today.
        backImage->SetPiece(isReceived ? backReceivedSprite
                            : isToday  ? backActiveSprite
                                       : backInactiveSprite);
        giftImage->SetPiece(isReceived ? giftOpenSprite : giftClosedSprite);
        dayCircleImage->SetPiece(isReceived ? dayCircleActiveSprite : dayCircleInactiveSprite);
        checkImage->SetActive(isReceived);
    }
    // OnEnable() uses the place of today's circle as the length of the filled bar, so it must be
    // measured from the bar's left end.
    float Place() const { return circleRootRectTransform->AnchoredPosition().x; }  // pixels along the bar

private:
    Ref<Image> backImage, giftImage, dayCircleImage;
    Ref<SceneObject> checkImage;
    Ref<Element> circleRootRectTransform;
    std::string backInactiveSprite, backActiveSprite, backReceivedSprite, giftClosedSprite, giftOpenSprite,
        dayCircleInactiveSprite, dayCircleActiveSprite;
};
REGISTER(GiftScreenDayView)

class GiftScreenKestrev : public BaseKestrevScreen {
    FIELDS(GiftScreenKestrev, BaseKestrevScreen, dayViews, sliderImage, giftBoxAnimation, tapToBuyLabel,
           tomorrowLabel, giftTakeWindowCanvasGroup, coinsRewardContainer, coinsLabel, giftNameLabel,
           giftTakeWindowContinueButton, doubleRewardForAdButton, coinsStartPointTransform,
           coinsDestinationTransform)
    CALLS(GiftScreenKestrev, OpenGift, Continue, Double, AndroidBackButtonPressed)

    void OnEnable() override {
        Ref<GiftsManager> gifts = GiftsManager::Instance();
        // The screen can be enabled again after a gift was taken, so both flags start afresh.
        isTaken = isOpen = false;
        gifts->AdvanceDay();  // the menu may have been open since yesterday
        // Read after AdvanceDay(), so that the gift and the index belong to the same day. Loading
        // it anew also undoes the doubling in Double().
        reward = gifts->DailyReward();
        const int today = gifts->DayIndex();
        // Earlier days count as received, today only if nothing is left to collect. With index 2
        // and a gift waiting, days 0 and 1 are received, 2 is active and the later ones are
        // inactive.
        for (int day = 0; day < int(dayViews.size()); ++day)
            dayViews[std::size_t(day)]->Init(day == today,
                                             day < today || (day == today && !gifts->HasRewardToCollect()));
        FillBar(dayViews[std::size_t(today)]->Place());
        // The index starts at 0, but the art and the name keys start at 1: index 0 loads gift_1.
        giftBoxAnimation->SetUp("ui/skeletons/gift", "", Format("ui/skeletons/gift_{}", today + 1));
        giftBoxAnimation->Play(0, gifts->HasRewardToCollect() ? "idle" : "idle_opened", true);
        tapToBuyLabel->SetActive(gifts->HasRewardToCollect());
        tomorrowLabel->SetActive(!gifts->HasRewardToCollect());
        giftTakeWindowCanvasGroup->Object().SetActive(false);
        coinsRewardContainer->SetLocalScale(1);
        ShowCount(reward.count);
        giftNameLabel->SetKey(Format("gift.{}.name", today + 1));
        // Undoes the locking in Take().
        SetButtonsUsable(true);
        const bool isTutorial = TutorialManager::Instance()->IsTutorialActive();
        doubleRewardForAdButton->Object().SetActive(!isTutorial);
        // Counts only offers that the player can see, as the button is hidden during the tutorial.
        if (!isTutorial) StatisticsManager::SendFirebaseGdAnalytics("double_dailygift_show");
        gifts->SetGiftWasSeen();
    }
    void AndroidBackButtonPressed() override {
        // Leaving before the gift is taken doesn't collect it. Afterwards Leave() opens the menu
        // by itself, so the button does nothing.
        if (!isTaken) GoToMenu("ReturnFromDailyGift");
    }

private:
    void FillBar(float end) {
        Ref<Element> bar = sliderImage->Rectangle();
        // Keeps the left edge in place while the width changes, so it must be read before the
        // resize. At position 100 with width 200 and pivot 0.5 the edge is at 0; for end = 60 the
        // position becomes 30, and the bar spans 0 to 60.
        const float left = bar->AnchoredPosition().x - bar->Size().x * bar->Pivot().x;
        bar->SetSizeDelta({end, bar->SizeDelta().y});
        bar->SetAnchoredPosition({left + end * bar->Pivot().x, bar->AnchoredPosition().y});
    }
    void ShowCount(int count) { coinsLabel->SetText(BankView::GainText(count)); }
    // The two ways to take the gift. They are locked, hidden and shown together, so that neither
    // can be used after the other.
    std::array<Ref<Button>, 2> RewardButtons() const {
        return {giftTakeWindowContinueButton, doubleRewardForAdButton};
    }
    void SetButtonsUsable(bool areUsable) {
        for (const Ref<Button>& button : RewardButtons()) button->SetInteractable(areUsable);
    }

    void OpenGift() {
        // exchange() reads and sets the flag in one step, so a second tap can't start a second
        // Unpack(). Without a gift to collect, the flag stays untouched.
        if (!GiftsManager::Instance()->HasRewardToCollect() || std::exchange(isOpen, true)) return;
        Sounds::PlayAudioWithKey("gift_chest");
        tapToBuyLabel->SetActive(false);
        StartRoutine(Unpack());
        TutorialManager::Instance()->CompleteStep(TutorialStepType::GiftScreenFirstButtonClick);
    }

    // The lid flies off, and the coins come out of the box.
    Routine Unpack() {
        // The window fades in until 0.3 s, then the box opens. At 0.55 s the coins and the buttons
        // start to grow, and they are done at about 0.95 s.
        constexpr float FADE = 0.3f, LID = 0.25f, RISE = 0.4f;  // real seconds
        constexpr float FROM_BOX = -330;                        // pixels
        // Scaled to nothing before the window turns active, so that nothing shows before its turn.
        for (const Ref<Button>& button : RewardButtons()) button->Object().SetLocalScale(0);
        coinsRewardContainer->SetLocalScale(0);
        giftTakeWindowCanvasGroup->SetAlpha(0);
        giftTakeWindowCanvasGroup->Object().SetActive(true);
        Tween::To(
            this, FADE, [this](float alpha) { giftTakeWindowCanvasGroup->SetAlpha(alpha); }, 0.f, 1.f)
            .RealTime();
        co_await RealSeconds(FADE);
        giftBoxAnimation->Play(0, "open", false);
        giftBoxAnimation->Queue(0, "idle_opened", true);
        co_await RealSeconds(LID);
        Sounds::PlayAudioWithKey("gift_coins");
        Entrance::Grow(*coinsRewardContainer, RISE);
        Element* coins = Element::Of(*coinsRewardContainer);
        // The resting place is read before the tween moves the container. The offset runs from
        // -330 to 0, so the coins end where the layout put them.
        const Vector2 place = coins->AnchoredPosition();
        Tween::To(
            this, RISE, [=](float below) { coins->SetAnchoredPosition(place + Vector2(0, below)); }, FROM_BOX,
            0.f)
            .RealTime();
        for (const Ref<Button>& button : RewardButtons()) Entrance::Grow(button->Object(), RISE);
    }

    // Grants the gift at once, so that it isn't lost if the game ends now.
    void Take() {
        isTaken = true;
        SetButtonsUsable(false);
        for (const Ref<Button>& button : RewardButtons()) Entrance::Shrink(button->Object());
        // Leave() enrols what is stored here, so Take() must run before it, and `reward` must have
        // its final count by now.
        rewardsManager->SetStageReward({reward});
        GiftsManager::Instance()->SetGiftCollected();
    }
    void Continue() {
        Take();
        Leave();
    }
    void Double() {
        ForVideo([this] {
            if (!GiftsManager::Instance()->HasRewardToCollect()) return;  // taken while the video loaded
            const int before = reward.count;
            // Doubled before Take() stores it. A gift of 50 is stored as 100 while the label
            // counts from 50 to 100, and Leave() waits for the end of that count.
            reward.count *= 2;
            Take();
            BankView::Count(this, before, reward.count, [this](int count) {
                ShowCount(count);
            }).OnComplete([this] { Leave(); });
            StatisticsManager::SendFirebaseGdAnalytics("proposal_double_dailygift");
            StatisticsManager::SendFirebaseGdAnalytics("double_dailygift_use");
        });
    }

    void Leave() {
        constexpr float SHRINKING = 0.3f, TO_SEE = 0.7f;  // seconds
        rewardsManager->EnrollReward();
        BankView::PlayCoinFlight(*coinsStartPointTransform, coinsDestinationTransform);
        Tween::To(
            this, SHRINKING, [this](float scale) { coinsRewardContainer->SetLocalScale(scale); }, 1.f, 0.f)
            .Delay(SHRINKING)
            .RealTime();
        TutorialManager::Instance()->CompleteStep(TutorialStepType::GiftScreenSecondButtonClick);
        const float flight = screenManager->CoinsRewardSettings()->DelayBeforeDisablingCoinsOnReachEnd();
        // The container has shrunk away after 0.6 s; the menu waits for the flight and 0.7 s more.
        LaterInRealTime(this, flight + TO_SEE, [this] { GoToMenu(); });
    }

    // Indexed by the day index of GiftsManager, so it needs a view for each index that can come.
    std::vector<Ref<GiftScreenDayView>> dayViews;
    Ref<Image> sliderImage;
    Ref<Skeleton> giftBoxAnimation;
    Ref<SceneObject> tapToBuyLabel, tomorrowLabel, coinsRewardContainer, coinsStartPointTransform,
        coinsDestinationTransform;
    Ref<CanvasGroup> giftTakeWindowCanvasGroup;
    Ref<Label> coinsLabel, giftNameLabel;
    Ref<Button> giftTakeWindowContinueButton, doubleRewardForAdButton;
    StageRewardItem reward;
    bool isOpen = false, isTaken = false;
};
REGISTER(GiftScreenKestrev)
