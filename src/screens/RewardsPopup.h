#pragma once
// What was won and not yet taken, shown over the menu: coins, and the ability that flies to where it lies
// from now on. The coins can be doubled for a video.

#include "engine/core/Ease.h"
#include "game/abilities/AbilityType.h"
#include "ui/BaseKestrevPopup.h"
#include "ui/IResultScreen.h"

class RewardsPopup : public BaseKestrevPopup, public IResultScreen {
public:
    FIELDS(RewardsPopup, BaseKestrevPopup, winArtObject, loseArtObject, newTrickSign, coinsContainerObject,
           abilityContainerObject, abilityImage, abilityNameLabel, abilityLineLabel, coinsLabel,
           continueButton, doubleRewardForAdButton, coinsStartPositionTransform,
           abilitiesStartPositionTransform, canvasGroupsToFade, rewardsContainer)
    CALLS(RewardsPopup, ContinueClicked, DoubleRewardForAdClicked)
    // Which, from where, seconds, seconds until it vanishes, how it moves.
    static Event<AbilityType, Vector3, float, float, Ease> OnReceiveAbilityReward;
    static Event<> OnRewardsReceived;  // it has closed

    void Init(bool isWin) override;
    void OnEnable() override;

private:
    void ContinueClicked();
    void DoubleRewardForAdClicked();
    Routine Close();

    Ref<SceneObject> winArtObject, loseArtObject, newTrickSign, coinsContainerObject, abilityContainerObject;
    Ref<Image> abilityImage;
    Ref<Label> abilityNameLabel, abilityLineLabel, coinsLabel;
    Ref<Button> continueButton, doubleRewardForAdButton;
    Ref<Element> coinsStartPositionTransform, abilitiesStartPositionTransform;
    std::vector<Ref<CanvasGroup>> canvasGroupsToFade;
    Ref<CanvasGroup> rewardsContainer;
    AbilityType abilityType = AbilityType::None;
    bool isTaken = false;
};
