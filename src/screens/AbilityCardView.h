/*
 * Declares a base card that can be turned over, two kinds of card that add selecting, upgrading
 * and unlocking to it, and the slot that displays a chosen ability. A screen fills a card with
 * Init, listens to its events and answers through SetSelected, Unfocus or UpdateView. The derived
 * cards extend the virtual methods and call the base versions, which keep the shared state right.
 */
#pragma once
// An ability as a card: image, name and level on the front, its description on the back. Turning a card lifts
// it above everything else.

#include "engine/skeleton/Skeleton.h"
#include "engine/tween/Tween.h"
#include "game/abilities/AbilityType.h"
#include "ui/BaseScreenView.h"

class AbilitySettingsBase;

class AbilityCardView : public BaseOneButtonView {
public:
    FIELDS(AbilityCardView, BaseOneButtonView, glow, animatedPart, abilityImage, abilityNameLabel,
           abilityLevelLabel, abilityDescriptionLabel, infoButton, closeInfoButton, canvases)
    CALLS(AbilityCardView, OpenDescription, CloseDescription)
    Event<AbilityCardView*> OnFocused;
    // Sent when the card is down again, half a second after closing began.
    Event<> OnUnfocused;

    void Init(const AbilitySettingsBase& settings);
    ::AbilityType AbilityType() const { return abilityType; }
    bool IsBusy() const { return isBusy; }  // true while the card is being turned
    virtual void SetSelected(bool isSelected);
    // Has no effect during a turn, because CloseDescription checks isBusy.
    virtual void Unfocus() { CloseDescription(); }
    virtual void UpdateView();
    void PlayUpgradeAnimation();

    void OnEnable() override;

protected:
    // The base card ignores clicks on itself; only its two buttons turn it.
    void OnClick() override {}
    // Called at the start of lifting but at the end of lowering; isFocused has its new value by
    // then.
    virtual void SetFocused(bool focused);
    virtual void AbilityManager_OnAbilityUpgrade(::AbilityType) { UpdateView(); }
    void SetAbilityImage(bool isUsable);
    void PlayCardAnimation(const std::string& animation);
    void PrepareToFocus();
    void PrepareToCloseFocus();
    bool IsUnlocked() const;

    Ref<SceneObject> glow;
    Ref<Skeleton> animatedPart;
    Ref<Label> abilityLevelLabel, abilityDescriptionLabel;
    ::AbilityType abilityType = ::AbilityType::None;
    // isFocused means lifted and isDescriptionOpen means turned over. They differ after an unlock,
    // when the card is lifted with its front showing.
    bool isSelected = false, isFocused = false, isDescriptionOpen = false;

private:
    void OpenDescription();
    void CloseDescription();
    void FlipOver(bool toBack);
    void ActivateButtons();
    void ShiftSortingOrder(int orders);
    Routine ChangeFocus(bool isUp);

    Ref<Image> abilityImage;
    Ref<Label> abilityNameLabel;
    Ref<Button> infoButton, closeInfoButton;
    std::vector<Ref<Canvas>> canvases;
    // Kept from Init, so that SetAbilityImage can swap the picture later without the settings.
    std::string usableImage, lockedImage;
    bool isBusy = false;
};

// A card of the reroll screen, where abilities are selected for the rest of a duel.
class AbilityCardRerollSelectView : public AbilityCardView {
public:
    FIELDS(AbilityCardRerollSelectView, AbilityCardView, rewardedVideoIcon)
    Event<::AbilityType> OnSelect, OnDeselect;
    bool IsInteractable() const { return isInteractable; }
    void SetInteractable(bool interactable);
    void UpdateView() override;

protected:
    void OnClick() override;

private:
    Ref<SceneObject> rewardedVideoIcon;
    // Starts as false, so clicks are ignored until SetInteractable allows them.
    bool isInteractable = false;
};

// A card of the upgrade screen, which also unlocks newly won abilities.
class AbilityCardUpgradeView : public AbilityCardView {
public:
    FIELDS(AbilityCardUpgradeView, AbilityCardView, upgradeCostContainer, upgradeCostLabel, rewardedAdIcon,
           upgradeIconImage, cardUpgradeEffect, cardOpenEffect)
    Event<AbilityCardView*> OnSelect;
    // Needs Init first, which supplies the picture that is revealed here. The card stays lifted
    // until Unfocus.
    void Unlock();
    void SetSelected(bool isSelected) override;
    void Unfocus() override;
    void UpdateView() override;

protected:
    void OnClick() override;
    void SetFocused(bool focused) override;
    void AbilityManager_OnAbilityUpgrade(::AbilityType type) override;

private:
    void UpdateUpgradeCostLabel();

    Ref<SceneObject> upgradeCostContainer, cardUpgradeEffect, cardOpenEffect;
    Ref<Label> upgradeCostLabel;
    std::string rewardedAdIcon;
    Ref<Image> upgradeIconImage;
    // True from Unlock until the card is down; tells Unfocus to lower the card without turning it.
    bool isUnlocking = false;
    // Kept so that the next SetSelected can stop a size change that is still running.
    TweenHandle growing;
};

// A slot for a selected ability.
class AbilityRerollSlotView : public BaseOneButtonView {
public:
    FIELDS(AbilityRerollSlotView, BaseOneButtonView, selected, deselected, abilityImage)
    Event<::AbilityType> OnClickSlot;
    ::AbilityType AbilityType = ::AbilityType::None;  // None while it is empty
    // Passing None empties the slot, which is how Reset works.
    void Select(::AbilityType type, const std::string& picture);
    void Reset();

protected:
    void OnClick() override { OnClickSlot(AbilityType); }

private:
    Ref<SceneObject> selected, deselected;
    Ref<Image> abilityImage;
};
