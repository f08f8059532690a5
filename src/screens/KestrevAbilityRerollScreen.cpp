/*
 * Builds a card for each ability and a slot for each one the player may select, then keeps the two
 * in step. The slots hold the choice: a slot whose type is None is empty, and the cards only
 * mirror what is selected. Taps reach Select() and Deselect(), which change a slot and then let
 * UpdateNextAvailableSlot() decide between the confirm button and the label. A turned card is kept
 * in `focused`, and until it turns back, selecting and scrolling are blocked.
 */
#include "screens/KestrevAbilityRerollScreen.h"

#include "engine/core/Clock.h"
#include "engine/scene/Resources.h"
#include "flow/GameManager.h"
#include "game/abilities/AbilitySettings.h"
#include "meta/AbilitiesManager.h"
#include "meta/TutorialManager.h"
#include "screens/BankView.h"
#include "ui/ScreenManager.h"
#include "ui/toolkit/ScrollSelectBehaviour.h"

REGISTER(KestrevAbilityRerollScreen)

Event<> KestrevAbilityRerollScreen::OnRerollConfirmButtonClicked,
    KestrevAbilityRerollScreen::OnRerollAbilitySelected,
    KestrevAbilityRerollScreen::OnRerollApplyButtonAppear;

void KestrevAbilityRerollScreen::OnStart() {
    std::vector<Ref<Element>> cards;
    for (const Ref<AbilitySettingsBase>& settings : abilitiesManager->AbilitySettings()) {
        const AbilityType type = settings->AbilityType;
        Ref<AbilityCardRerollSelectView> card =
            Scene::Instantiate(selectViewBlueprint, abilitySelectViewsContainer);
        card->Init(*settings);
        // A card needs an unlocked ability and a price that isn't negative; 0 is allowed. Cards
        // switched off here don't count as left in UpdateNextAvailableSlot().
        card->SetInteractable(abilitiesManager->IsAbilityUnlocked(type) &&
                              abilitiesManager->AbilityActivatePrice(type) >= 0);
        card->OnSelect.Connect(this, [this](AbilityType chosen) { Select(chosen); });
        card->OnDeselect.Connect(this, [this](AbilityType chosen) { Deselect(chosen); });
        card->OnFocused.Connect(this, [this](AbilityCardView* one) { Focus(one); });
        card->OnUnfocused.Connect(this, [this] { Focus({}); });
        abilitySelectViews.push_back(card);
        // The same order as in abilitySelectViews, so that an index found there fits the scroll in
        // Focus().
        cards.push_back(card->Get<Element>());
    }
    for (int i = 0; i < abilitiesManager->MaxSelectedAbilitiesAmount(); ++i) {
        Ref<AbilityRerollSlotView> slot = Scene::Instantiate(abilitySlotBlueprint, abilitySlotsContainer);
        slot->OnClickSlot.Connect(this, [this](AbilityType type) { Deselect(type); });
        slotViews.push_back(slot);
    }
    scroll->Init(cards);
    const bool isTutorial = !TutorialManager::Instance()->IsRerollAbilitiesScreenScrollEnable();
    scroll->ScrollTo(isTutorial ? 1 : 2, true, true);  // begins at the first cards, which every player owns
    scroll->SetActive(!isTutorial);
    const int price = abilitiesManager->InGameReRollPrice();
    BankView::ShowPrice(reRollPriceLabel, price);
    // A price of 0 hides the label's parent, not just the label.
    reRollPriceLabel->Object().Parent()->SetActive(price > 0);
    UpdateNextAvailableSlot();
    Clock::SetTimeScale(1);  // lets the cards move while the match is paused
}

// GetSlot(AbilityType::None) finds the first empty slot; null then means that all are full.
Ref<AbilityRerollSlotView> KestrevAbilityRerollScreen::GetSlot(AbilityType type) const {
    for (const Ref<AbilityRerollSlotView>& slot : slotViews)
        if (slot->AbilityType == type) return slot;
    return {};
}
Ref<AbilityCardRerollSelectView> KestrevAbilityRerollScreen::GetSelectView(AbilityType type) const {
    for (const Ref<AbilityCardRerollSelectView>& card : abilitySelectViews)
        if (card->AbilityType() == type) return card;
    return {};
}

// The player can confirm when all slots are full, or when no ability is left for the empty ones.
void KestrevAbilityRerollScreen::UpdateNextAvailableSlot() {
    const bool isAnyLeft = std::any_of(
        abilitySelectViews.begin(), abilitySelectViews.end(),
        [this](const auto& card) { return card->IsInteractable() && !GetSlot(card->AbilityType()); });
    // With 3 slots and only 2 usable cards, both picked, one slot stays empty, but nothing is left
    // for it and the button appears.
    const bool isReady = !GetSlot(AbilityType::None) || !isAnyLeft;
    confirmButton->Object().SetActive(isReady);
    pickLabel->Object().SetActive(!isReady);
    const auto left = std::count_if(slotViews.begin(), slotViews.end(),
                                    [](const auto& slot) { return slot->AbilityType == AbilityType::None; });
    pickLabel->SetKey("ui.reroll.pick", {ToText(left)});
    if (!isReady) return;
    OnRerollApplyButtonAppear();
    TutorialManager::Instance()->ExecuteStep();
}

void KestrevAbilityRerollScreen::Select(AbilityType type) {
    Ref<AbilityRerollSlotView> slot = GetSlot(AbilityType::None);
    // Refused if the slots are full, the ability is already in one, or a card is turned.
    if (!slot || GetSlot(type) || focused) return;
    GetSelectView(type)->SetSelected(true);
    slot->Select(type, abilitiesManager->GetAbilitySettings(type)->abilityImage);
    OnRerollAbilitySelected();
    TutorialManager::Instance()->CompleteStep(TutorialStepType::ChooseRerollSkill);
    UpdateNextAvailableSlot();
}

void KestrevAbilityRerollScreen::Deselect(AbilityType type) {
    Ref<AbilityRerollSlotView> slot = GetSlot(type);
    // None would match an empty slot, but no ability has to be unmarked for it.
    if (!slot || type == AbilityType::None) return;
    GetSelectView(type)->SetSelected(false);
    // The other slots keep their places: after B is removed from A, B, C, the next pick goes
    // between A and C.
    slot->Reset();
    UpdateNextAvailableSlot();
}

void KestrevAbilityRerollScreen::ConfirmButton_OnClick() {
    if (!abilitiesManager->HasEnoughMoneyToReroll()) return;
    // Keeps a second tap from starting another reroll.
    confirmButton->SetInteractable(false);
    std::vector<AbilityType> chosen;
    // Empty slots are left out, so the list can be shorter than the number of slots.
    for (const Ref<AbilityRerollSlotView>& slot : slotViews)
        if (slot->AbilityType != AbilityType::None) chosen.push_back(slot->AbilityType);
    BackToMatch();
    abilitiesManager->RerollAbilities(chosen);
    OnRerollConfirmButtonClicked();
    TutorialManager::Instance()->CompleteStep(TutorialStepType::RerollApplyClick);
}

void KestrevAbilityRerollScreen::AndroidBackButtonPressed() {
    // While a card is turned, the back button acts like a tap on the tint and doesn't leave the
    // screen.
    if (focused) return OnTintButtonClicked();
    BackToMatch();
}
void KestrevAbilityRerollScreen::BackToMatch() {
    screenManager->HideCurrentAndShow(GUIScreenType::Game);
    gameManager->SetIsGamePaused(false);
}

// ----------------------------------------------------------------------------------------------- turned card

void KestrevAbilityRerollScreen::Focus(const Ref<AbilityCardView>& card) {
    constexpr int OVER_THE_CARDS = 50, BELOW_ALL = -1;
    // An empty Ref means that no card is turned; a card's OnUnfocused leads here with one.
    focused = card;
    scroll->SetLocked(bool(card));
    tintBackground->SetOrder(card ? OVER_THE_CARDS : BELOW_ALL);
    tintButton->SetInteractable(bool(card));
    if (!card) return;
    const auto place = std::find(abilitySelectViews.begin(), abilitySelectViews.end(), card);
    scroll->ScrollTo(int(place - abilitySelectViews.begin()), false, false);
}
void KestrevAbilityRerollScreen::OnTintButtonClicked() {
    if (!focused || focused->IsBusy()) return;
    // Blocks further taps until Focus() enables the button for the next card. `focused` stays set
    // until the card reports OnUnfocused.
    tintButton->SetInteractable(false);
    focused->Unfocus();
}
