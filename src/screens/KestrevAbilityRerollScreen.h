/*
 * Holds the state of the reroll screen and names what its buttons call. Slots and cards are
 * created at runtime from the two blueprints, and on confirming the choice is read back from the
 * slots, not from a list of its own. Going back drops it.
 */
#pragma once
// Lets the player select other abilities in the middle of a duel, for the rest of it.

#include "game/abilities/AbilityType.h"
#include "screens/AbilityCardView.h"
#include "ui/BaseKestrevScreen.h"

class ScrollSelectBehaviour;

class KestrevAbilityRerollScreen : public BaseKestrevScreen {
public:
    FIELDS(KestrevAbilityRerollScreen, BaseKestrevScreen, abilitySelectViewsContainer, abilitySlotsContainer,
           selectViewBlueprint, abilitySlotBlueprint, confirmButton, pickLabel, reRollPriceLabel,
           tintBackground, tintButton, scroll)
    CALLS(KestrevAbilityRerollScreen, ConfirmButton_OnClick, OnTintButtonClicked, AndroidBackButtonPressed)
    static Event<> OnRerollConfirmButtonClicked, OnRerollAbilitySelected, OnRerollApplyButtonAppear;

    void AndroidBackButtonPressed() override;  // keeps the old abilities
    void OnStart() override;

private:
    void ConfirmButton_OnClick();
    void OnTintButtonClicked();
    void Select(AbilityType type);
    void Deselect(AbilityType type);
    void UpdateNextAvailableSlot();
    void Focus(const Ref<AbilityCardView>& card);
    void BackToMatch();
    // Both lookups return null if nothing matches.
    Ref<AbilityRerollSlotView> GetSlot(AbilityType type) const;
    Ref<AbilityCardRerollSelectView> GetSelectView(AbilityType type) const;

    Ref<SceneObject> abilitySelectViewsContainer, abilitySlotsContainer;
    Ref<AbilityCardRerollSelectView> selectViewBlueprint;
    Ref<AbilityRerollSlotView> abilitySlotBlueprint;
    Ref<Button> confirmButton, tintButton;
    Ref<Label> pickLabel, reRollPriceLabel;
    Ref<Canvas> tintBackground;
    Ref<ScrollSelectBehaviour> scroll;
    // Filled once in OnStart(); a slot with AbilityType::None is empty.
    std::vector<Ref<AbilityRerollSlotView>> slotViews;
    std::vector<Ref<AbilityCardRerollSelectView>> abilitySelectViews;
    // Null while no card is turned. Select() does nothing while it is set.
    Ref<AbilityCardView> focused;
};
