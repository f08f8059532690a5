// The player chooses a fighter for the next campaign stage: one is free, a stronger one costs a rewarded ad,
// and the best one costs coins.

#include "engine/render/Particles.h"
#include "engine/scene/Resources.h"
#include "flow/campaign/StagesManager.h"
#include "game/characters/CharacterNameType.h"
#include "meta/AchievementsManager.h"
#include "meta/StatisticsManager.h"
#include "meta/TutorialManager.h"
#include "screens/BankView.h"
#include "screens/Fighters.h"
#include "sound/Music.h"
#include "sound/Sounds.h"
#include "ui/BaseKestrevScreen.h"
#include "ui/ScreenManager.h"
#include "ui/toolkit/Entrance.h"
#include "utils/Scheduler.h"
#include "utils/StringExtension.h"

// One of the three fighters on offer.
class StageOfferView : public Component {
public:
    FIELDS(StageOfferView, Component, animation, nameText, amountText, multipleRoot, animationPrefix)

    void Show(CharacterNameType newCharacter, int fighters) {
        // The position in the layout is read on the first call only. StandUp and StepForward move
        // the element afterwards, so a repeated visit must start again from the stored place and
        // not from the middle of the stage.
        if (!home) home = Get<Element>()->AnchoredPosition();
        Get<Element>()->SetAnchoredPosition(*home);
        character = newCharacter;
        // Leave fades the group to 0, so a fighter who wasn't chosen last time would stay
        // invisible without this.
        Get<CanvasGroup>()->SetAlpha(1);
        Fighters::ShowArmed(*animation, character, Fighters::AlternateAnimation(animationPrefix));
        nameText->SetKey(Fighters::ShortName(character));
        amountText->SetText(Format("x{}", fighters));
        amountText->Object().SetActive(fighters > 1);
        // The count starts at 1 for the leading fighter. With three fighters, the images get 1 < 3
        // and 2 < 3, which shows two companions, and 3 < 3, which hides the next.
        int place = 1;  // the rest of the team stands behind him
        for (const Ref<Image>& image : multipleRoot->GetAllBelow<Image>(true)) {
            image->Object().SetActive(place++ < fighters);
            Fighters::ShowFullBody(*image, character);
        }
    }
    // The fighter unfolds like a figure in a pop-up book.
    void StandUp(float after) {
        // Scaling alone would shrink the figure towards its pivot. The shift keeps the point at
        // -316 in place: at half height it lies at -158 in the scaled figure, and the element
        // itself is moved by another -158.
        constexpr float FOOT = -316, SECONDS = 0.35f;  // pixels, real seconds
        Element* place = Get<Element>().Get();
        auto raise = [this, place](float part) {
            Object().SetLocalScale({1, part, 1});
            place->SetAnchoredPosition(*home + Vector2(0, FOOT * (1 - part)));
        };
        // The tween starts only after the delay. Folding the figure at once keeps it from standing
        // at full height until then.
        raise(0);
        // The OutBack ease overshoots, so the scale goes a little above 1 before it settles. The
        // handle is kept so that StepForward can end the rise.
        rising = Tween::Run(this, SECONDS, raise).Delay(after).SetEase(Ease::OutBack).RealTime();
    }
    void Leave() {
        Ref<CanvasGroup> group = Get<CanvasGroup>();
        Tween::To(this, STEP_SECONDS, [group](float alpha) { group->SetAlpha(alpha); }, 1.f, 0.f);
    }
    // Moves the chosen fighter to the middle of the stage, where he takes a bow.
    void StepForward() {
        // The rise sets the same position as the step to the middle, so it has to end before the
        // second tween begins.
        rising.Kill(true);
        Element* place = Get<Element>().Get();
        // Only x changes: the fighter walks from his layout position to x = 0 at the same height.
        Tween::To(
            this, STEP_SECONDS, [place](Vector2 now) { place->SetAnchoredPosition(now); }, *home,
            Vector2(0, home->y))
            .SetEase(Ease::InOutSine);
        animation->Play(0, Fighters::Bow(), true);
    }
    CharacterNameType Character() const { return character; }

private:
    static constexpr float STEP_SECONDS = 0.4f;

    // Empty until the first Show. StandUp and StepForward read it unchecked, so Show has to come
    // first.
    std::optional<Vector2> home;  // position in the layout
    TweenHandle rising;
    Ref<Skeleton> animation;
    Ref<Label> nameText, amountText;
    Ref<SceneObject> multipleRoot;
    std::string animationPrefix;
    CharacterNameType character{};
};
REGISTER(StageOfferView)

class KestrevStartStageScreen : public BaseKestrevScreen {
    FIELDS(KestrevStartStageScreen, BaseKestrevScreen, freeCharacter, adCharacter, paidCharacter,
           paidCharacterPriceText, chosenCharacterNameText, stageNumberText, stageValueText,
           freeCharacterButton, adCharacterButton, paidCharacterButton, adPrice, adHiredLabel, paidPrice,
           paidHiredLabel, party)
    CALLS(KestrevStartStageScreen, ChooseFree, ChooseForVideo, ChooseForCoins, AndroidBackButtonPressed)

    void OnEnable() override {
        PlayMusic(Theme::Menu);
        // The same screen object can be shown again. A flag left over from the last visit would
        // disable the back button and discard the reward of a video.
        hasChosen = false;
        // TakeBow shrinks the buttons, so they need their full size back.
        for (const Ref<Button>& button : Offers()) button->Object().SetLocalScale(1);
        // The reset comes before the three offers are read below.
        stagesManager->ResetStageAvailableCharacters();
        const Ref<StageConfiguration> stage = stagesManager->StageConfig();
        if (!stage) return;
        // The team size comes from the first level of the stage. The ad and paid offers add their
        // extra fighters to it: one fighter plus one additional is shown as x2 with one companion
        // behind him.
        const int fighters = stage->LevelConfig(0)->PlayerCount();
        freeCharacter->Show(stagesManager->FreeCharacter(), fighters);
        adCharacter->Show(stagesManager->AdCharacter(), fighters + stage->AdditionalAdCharacters());
        paidCharacter->Show(stagesManager->PaidCharacter(), fighters + stage->AdditionalPaidCharacters());
        // Price and hired label exclude each other, for the ad offer here and for the paid offer
        // below.
        adPrice->SetActive(!IsHired(CharacterAccessType::Ad));
        adHiredLabel->SetActive(IsHired(CharacterAccessType::Ad));
        paidPrice->SetActive(!IsHired(CharacterAccessType::Paid));
        paidHiredLabel->SetActive(IsHired(CharacterAccessType::Paid));
        float after = 0;
        // The exchange hands over the old delay and stores the next one, so the fighters rise
        // after 0, 0.07 and 0.14 seconds.
        for (const Ref<StageOfferView>& offer : {freeCharacter, adCharacter, paidCharacter})
            offer->StandUp(std::exchange(after, after + APART));
        stageNumberText->SetKey("ui.start.stage", {ToText(stagesManager->CurrentWorldLevelProgress())});
        stageValueText->SetKey(stage->Name());
        chosenCharacterNameText->Object().SetActive(false);  // hidden until the player has chosen
        BankView::ShowPrice(paidCharacterPriceText, stagesManager->PaidCharacterPrice());
    }
    void AndroidBackButtonPressed() override {
        // After a choice the way to the versus screen has already begun, and going back to the
        // menu would collide with it.
        if (!hasChosen) screenManager->HideCurrentAndShow(GUIScreenType::MenuKestrev);
    }

private:
    static constexpr float APART = 0.07f;             // seconds between one fighter and the next
    static constexpr float NEXT_SCREEN_DELAY = 2.5f;  // seconds for the chosen fighter's bow

    // True if the fighter who is offered for an ad, or for coins, is hired already.
    static bool IsHired(CharacterAccessType access) {
        // Hiring is looked up by the kind of access and not by the character.
        return statisticsManager->HiredFighters().Contains(access);
    }

    void ChooseFree() { ChooseAtOnce(*freeCharacter, CharacterAccessType::Free); }
    void ChooseForVideo() {
        // A hired fighter needs no video, and he skips the bow as well.
        if (IsHired(CharacterAccessType::Ad)) return ChooseAtOnce(*adCharacter, CharacterAccessType::Ad);
        ForVideo([this] {
            if (hasChosen) return;  // chosen while the video loaded
            AchievementsManager::Instance()->RegisterEvent(AchievementType::GetAdCharacters, 1);
            Choose(*adCharacter, CharacterAccessType::Ad);
            Sounds::PlayAudioWithKey("buy_character_common");
            TakeBow(*adCharacter);
        });
    }
    void ChooseForCoins() {
        if (IsHired(CharacterAccessType::Paid))
            return ChooseAtOnce(*paidCharacter, CharacterAccessType::Paid);
        const int price = stagesManager->PaidCharacterPrice();
        // Having exactly the price is enough: 100 coins pay for a price of 100. The check comes
        // before anything is deducted or chosen.
        if (statisticsManager->Coins() < price) return BankView::ShowNotEnoughCoins();
        statisticsManager->DecreaseCoins(
            price, "character", StringExtension::PascalToSnakeCase(ToText(paidCharacter->Character())));
        Choose(*paidCharacter, CharacterAccessType::Paid);
        Sounds::PlayAudioWithKey("buy_character");
        AchievementsManager::Instance()->RegisterEvent(AchievementType::GetPaidCharacters, 1);
        TutorialManager::Instance()->CompleteStep(TutorialStepType::BuyCharacterButtonClick);
        TakeBow(*paidCharacter);
    }

    // Every way of choosing passes through here. The flag blocks the back button and a late video
    // callback, and the stages manager receives the fighter together with the way he was obtained.
    void Choose(const StageOfferView& offer, CharacterAccessType access) {
        hasChosen = true;
        stagesManager->ChooseCharacter(offer.Character(), access);
        chosenCharacterNameText->SetKey(Fighters::ShortName(offer.Character()));
        chosenCharacterNameText->Object().SetActive(true);
    }
    void ChooseAtOnce(const StageOfferView& offer, CharacterAccessType access) {
        Choose(offer, access);
        NextScreen();
    }
    void TakeBow(StageOfferView& offer) {
        // Input stays blocked during the bow, so no second offer can be clicked. NextScreen lifts
        // the block.
        screenManager->BlockUiInput(true);
        offer.StepForward();
        party->Play();
        for (const Ref<Button>& button : Offers()) Entrance::Shrink(button->Object());
        // The comparison is by address, so the argument has to be one of the three members. The
        // other two fade out.
        for (const Ref<StageOfferView>& other : {freeCharacter, adCharacter, paidCharacter})
            if (other != &offer) other->Leave();
        Later(this, NEXT_SCREEN_DELAY, [this] { NextScreen(); });
    }
    void NextScreen() {
        // The callback captures nothing and works through the global managers, so it doesn't
        // depend on this screen once that is hidden. Input is released last, after the versus
        // screen has been requested.
        auto open = [] {
            stagesManager->Activate(false);
            screenManager->ShowScreen(GUIScreenType::Versus);
            screenManager->BlockUiInput(false);
        };
        screenManager->HideCurrentScreen(true, open, true);
    }

    std::array<Ref<Button>, 3> Offers() const {
        return {freeCharacterButton, adCharacterButton, paidCharacterButton};
    }

    Ref<StageOfferView> freeCharacter, adCharacter, paidCharacter;
    Ref<Button> freeCharacterButton, adCharacterButton, paidCharacterButton;
    Ref<ParticleEffect> party;
    Ref<Label> paidCharacterPriceText, chosenCharacterNameText, stageNumberText, stageValueText;
    Ref<SceneObject> adPrice, adHiredLabel, paidPrice, paidHiredLabel;
    bool hasChosen = false;
};
REGISTER(KestrevStartStageScreen)
