// Offers to hire a fighter whom the player doesn't own: for coins, and for one stage.

#include "engine/scene/Resources.h"
#include "flow/campaign/StagesManager.h"
#include "meta/AchievementsManager.h"
#include "meta/ProposalManager.h"
#include "meta/ShopManager.h"
#include "meta/StatisticsManager.h"
#include "screens/BankView.h"
#include "screens/Fighters.h"
#include "sound/Sounds.h"
#include "ui/BaseKestrevPopup.h"

class TryCharacterPopup : public BaseKestrevPopup {
    FIELDS(TryCharacterPopup, BaseKestrevPopup, character, questionLabel, priceLabel, answers)
    CALLS(TryCharacterPopup, Try, Decline)

    // Called again when the fighter has been hired: he bows, then the match begins.
    void Show(Action onFinished, bool immediately, float delay) override {
        const Ref<ShopItemCharacter> offered = ProposalManager::Instance()->TryCharacter();
        // The exchange returns false on the first call, which opens and fills the popup. Later
        // calls skip this, so their arguments are ignored and the popup isn't opened a second
        // time.
        if (!std::exchange(isOpen, true)) {
            BaseKestrevPopup::Show(std::move(onFinished), immediately, delay);
            Fighters::Show(*character, offered->CurrentCharacter(),
                           Fighters::AlternateAnimation("select_main"));
            questionLabel->SetKey("ui.popup.try_character.text",
                                  {Fighters::Name(offered->CurrentCharacter())});
            BankView::ShowPrice(priceLabel, ProposalManager::Instance()->PriceForTryCharacter());
        }
        // Tested on the first call as well, so a fighter who is already hired starts his bow
        // without a question.
        if (offered->IsTry) StartRoutine(StartHiredFighter(offered->CurrentCharacter()));
    }
    void OnAndroidBackButtonClicked() override {
        // The answers are locked during the bow, and the back button must not decline a fighter
        // who has been paid for.
        if (IsActivePopup() && answers->interactable) Decline();
    }

private:
    void Try() {
        Ref<ProposalManager> offers = ProposalManager::Instance();
        // The popup stays open if the coins don't suffice, so the player can still decline or try
        // again.
        if (statisticsManager->Coins() < offers->PriceForTryCharacter())
            return BankView::ShowNotEnoughCoins();
        // Nothing is closed here. Once the fighter counts as hired, the next call of Show starts
        // the bow, and that routine hides the popup.
        offers->SpendCoinsForTryCharacter();
        AchievementsManager::Instance()->RegisterEvent(AchievementType::GetPaidCharacters, 1);
    }
    void Decline() {
        // The proposal manager learns that the offer was answered before the popup goes.
        ProposalManager::Instance()->TryCharacterAnswered();
        Hide();
    }
    Routine StartHiredFighter(CharacterNameType fighter) {
        constexpr float BOW = 1.4f;  // seconds
        // Locked for the whole bow, so that a second tap can't pay again or decline.
        answers->interactable = false;
        stagesManager->ReplaceFighter(fighter,
                                      CharacterAccessType::Paid);  // at once, in case the game ends now
        Sounds::PlayAudioWithKey("buy_character");
        character->Play(0, Fighters::Bow(), true);
        // Lets the bow be seen before the duel starts. Real seconds keep this wait independent of
        // a paused game.
        co_await RealSeconds(BOW);
        stagesManager->StartDuelAs(fighter, CharacterAccessType::Paid);
        Hide();
    }

    Ref<Skeleton> character;
    Ref<Label> questionLabel, priceLabel;
    Ref<CanvasGroup> answers;
    bool isOpen = false;
};
REGISTER(TryCharacterPopup)
