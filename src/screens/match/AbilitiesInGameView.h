#pragma once
// Abilities in the match's HUD: icons under both health bars, lit while an ability works, and buttons with
// which the player can use one ability per turn, before the throw. A hand points at a button that is free.

#include "engine/tween/Tween.h"
#include "game/abilities/AbilityType.h"
#include "ui/BaseScreenView.h"

class AbilitySettingsBase;

// The button of one slot: free, for a rewarded video, or used up.
class SelectAbilityInGameView : public BaseScreenView {
public:
    static constexpr float BURN_SECONDS = 0.3f;
    FIELDS(SelectAbilityInGameView, BaseScreenView, abilityImage, back, activeBack, inactiveBack, usedBack,
           nameLabel, rewardedVideoIcon, deactivatedColor, activeColor, pointer)
    void Init(const AbilitySettingsBase& settings);
    void UpdateActivatePrice();
    void SetInteractive(bool isInteractive);
    void SetBack(bool isPaid);
    void SwitchPointerOn(bool isShown);  // does nothing before all tutorials are complete

    void OnEnable() override;

private:
    void OnButtonClick();
    void Activate();
    void Burn();

    Ref<Image> abilityImage, back;
    Ref<Label> nameLabel;
    std::string activeBack, inactiveBack, usedBack;
    Ref<SceneObject> rewardedVideoIcon, pointer;
    Color deactivatedColor, activeColor;
    AbilityType abilityType = AbilityType::None;
};

class AbilitiesInGameView : public BaseScreenView {
public:
    FIELDS(AbilitiesInGameView, BaseScreenView, iconsContainerLeft, iconsContainerRight, abilityIconBlueprint,
           abilityButtonsContainer, abilityButtons, rerollAbilitiesButton, rerollButtonPointer,
           rerollContainer, dimmedIconColor, highlightedIconColor, abilityEffectBehindFramePlayer,
           abilityEffectInfrontFramePlayer, abilityEffectBehindFrameEnemy, abilityEffectInfrontFrameEnemy,
           rerollVideoIcon, rerollPriceLabel, turnsLabel)
    static Event<> OnRerollAbilityClicked;  // when the reroll screen opens

    void ShowAbilities();
    void UpdateRerollButton();
    void HideAbilities();
    void StartHinting();
    void HideButtonsOnAbilityActivation(AbilityType) { HideAbilities(); }
    void UpdateAbilityButtons();

    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    // One team's ability icons and running effect.
    struct Side {
        Dictionary<AbilityType, Ref<Image>> icons;
        Ref<SceneObject> effect;
        AbilityType effectType = AbilityType::None;
    };
    void AddIcon(Side& side, AbilityType ability, const Ref<Element>& container);
    void ShowActivation(Side& side, AbilityType ability, const Ref<SceneObject>& behindFrame,
                        const Ref<SceneObject>& inFrontOfFrame);
    void Dim(Side& side, bool isOwnTurnOver);
    void EndEffect(Side& side);
    Routine Hint();
    void StopHinting();
    void ShowPointer();
    void HidePointer();
    bool IsRerollFree() const;
    bool HasUnselectedAbilities() const;
    void RerollButton_OnClick();
    void Level_OnPlayerChanged(int team);

    Ref<Element> iconsContainerLeft, iconsContainerRight;
    Ref<Image> abilityIconBlueprint;
    Ref<SceneObject> abilityButtonsContainer, rerollContainer, rerollButtonPointer, rerollVideoIcon;
    std::vector<Ref<SelectAbilityInGameView>> abilityButtons;  // one per slot
    Ref<Button> rerollAbilitiesButton;
    Ref<Label> rerollPriceLabel;
    Color dimmedIconColor, highlightedIconColor;
    Ref<SceneObject> abilityEffectBehindFramePlayer, abilityEffectInfrontFramePlayer,
        abilityEffectBehindFrameEnemy, abilityEffectInfrontFrameEnemy;
    Ref<class GameScreenTurnsLabel> turnsLabel;

    Side player, enemy;
    RoutineHandle hinting, hiding;
    bool needsToHintAfterMenuTurnedOff = false;
};
