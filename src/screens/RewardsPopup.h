#pragma once
// Shows rewards that were won but not collected yet, over the main menu: coins, and an ability that flies to
// the button of its screen. The coins can be doubled for a rewarded video.

#include "engine/core/Ease.h"
#include "game/abilities/AbilityType.h"
#include "ui/BaseKestrevPopup.h"
#include "ui/IResultScreen.h"

class RewardsPopup : public BaseKestrevPopup, public IResultScreen {
public:
    FIELDS(RewardsPopup, BaseKestrevPopup, winArtObject, loseArtObject, newAbilitySign, coinsContainerObject,
           abilityContainerObject, abilityImage, abilityNameLabel, abilityLineLabel, coinsLabel,
           continueButton, doubleRewardForAdButton, coinsStartPositionTransform,
           abilitiesStartPositionTransform, canvasGroupsToFade, rewardsContainer)
    CALLS(RewardsPopup, ContinueClicked, DoubleRewardForAdClicked)
    // Ability, start position, seconds of flight, seconds until it vanishes, easing.
    static Event<AbilityType, Vector3, float, float, Ease> OnReceiveAbilityReward;
    static Event<> OnRewardsReceived;  // the popup has closed

    void Init(bool isWin) override;
    void OnEnable() override;

private:
    void ContinueClicked();
    void DoubleRewardForAdClicked();
    Routine Close();

    Ref<SceneObject> winArtObject, loseArtObject, newAbilitySign, coinsContainerObject,
        abilityContainerObject;
    Ref<Image> abilityImage;
    Ref<Label> abilityNameLabel, abilityLineLabel, coinsLabel;
    Ref<Button> continueButton, doubleRewardForAdButton;
    Ref<Element> coinsStartPositionTransform, abilitiesStartPositionTransform;
    std::vector<Ref<CanvasGroup>> canvasGroupsToFade;
    Ref<CanvasGroup> rewardsContainer;
    AbilityType abilityType = AbilityType::None;
    bool isTaken = false;
};
