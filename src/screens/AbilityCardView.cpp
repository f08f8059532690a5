/*
 * Runs the ability cards through turning, selecting, upgrading and unlocking. Opening or closing a
 * description goes through FlipOver, which starts the animation and the ChangeFocus routine;
 * isBusy blocks another turn until that routine ends. Lifting a card raises its canvases and
 * reports OnFocused, lowering undoes both in the end. Init has to come first, since the other
 * methods look up the ability by the type it stores.
 */
#include "screens/AbilityCardView.h"

#include "engine/render/Particles.h"
#include "engine/scene/Resources.h"
#include "game/abilities/AbilitySettings.h"
#include "meta/AbilitiesManager.h"
#include "screens/BankView.h"
#include "sound/Sounds.h"

DEFINE_FIELDS(AbilityCardView)
REGISTER(AbilityCardRerollSelectView)
REGISTER(AbilityCardUpgradeView)
REGISTER(AbilityRerollSlotView)

void AbilityCardView::OnEnable() {
    BaseOneButtonView::OnEnable();
    Subscribe(AbilitiesManager::OnAbilityUpgrade,
              [this](::AbilityType type) { AbilityManager_OnAbilityUpgrade(type); });
}

bool AbilityCardView::IsUnlocked() const {
    return abilitiesManager->IsAbilityUnlocked(abilityType);
}

void AbilityCardView::Init(const AbilitySettingsBase& settings) {
    // Set before anything else, because IsUnlocked below asks about this type.
    abilityType = settings.AbilityType;
    abilityNameLabel->SetKey(settings.abilityName);
    abilityDescriptionLabel->SetKey(settings.abilityDescription);
    abilityDescriptionLabel->Object().SetActive(IsUnlocked());
    usableImage = settings.abilityUpgradeImage;
    lockedImage = settings.abilityUpgradeLockedImage;
    SetAbilityImage(IsUnlocked());
    PlayCardAnimation(IsUnlocked() ? "idle_skill" : "idle_closed_skill");
    // A locked card gets neither button, so its description can't be opened with them.
    if (IsUnlocked())
        ActivateButtons();
    else
        for (const Ref<Button>& button : {infoButton, closeInfoButton}) button->Object().SetActive(false);
    UpdateView();
}

void AbilityCardView::SetAbilityImage(bool isUsable) {
    abilityImage->SetPiece(isUsable ? usableImage : lockedImage);
}
void AbilityCardView::PlayCardAnimation(const std::string& animation) {
    animatedPart->Play(1, animation, false);
}
void AbilityCardView::PlayUpgradeAnimation() {
    PlayCardAnimation("upgrade");
}

// Levels are stored from 0 but shown from 1: level 0 reads "Lvl 1". Once no upgrade is left, "MAX"
// replaces the number.
void AbilityCardView::UpdateView() {
    if (abilitiesManager->HasAvailableUpgrade(abilityType))
        abilityLevelLabel->SetKey("Lvl {0}", {ToText(abilitiesManager->GetAbilityLevel(abilityType) + 1)});
    else
        abilityLevelLabel->SetKey("MAX");
}

void AbilityCardView::SetSelected(bool selected) {
    if (!IsUnlocked()) return;
    isSelected = selected;
    glow->SetActive(selected);
}

// --------------------------------------------------------------------------------------------------- turning

void AbilityCardView::OpenDescription() {
    if (!isBusy && !isDescriptionOpen) FlipOver(true);
}
void AbilityCardView::CloseDescription() {
    // Tests isFocused, which is cleared as soon as the card starts to go down, so a second call
    // does nothing.
    if (!isBusy && isFocused) FlipOver(false);
}
void AbilityCardView::FlipOver(bool toBack) {
    Sounds::PlayAudioWithKey("ability_card_turn");
    // Set before ChangeFocus ends, as ActivateButtons then picks the button by it.
    isDescriptionOpen = toBack;
    // A card that is lifted already must not pass through PrepareToFocus again: its canvases would
    // rise by 200, while closing takes off only 100.
    if (!toBack)
        PrepareToCloseFocus();
    else if (isFocused)  // just unlocked, so it is lifted already
        StartRoutine(ChangeFocus(true));
    else
        PrepareToFocus();
    PlayCardAnimation(toBack ? "info_skill_open" : "info_skill_closed");
}

void AbilityCardView::ActivateButtons() {
    infoButton->Object().SetActive(!isDescriptionOpen);
    closeInfoButton->Object().SetActive(isDescriptionOpen);
}

// Shifts relative to the present order, which keeps the card's canvases in sequence: 2 and 5
// become 102 and 105. Each shift up needs one equal shift down.
void AbilityCardView::ShiftSortingOrder(int orders) {
    for (const Ref<Canvas>& canvas : canvases) canvas->SetOrder(canvas->Order() + orders);
}

static constexpr int ABOVE_ALL = 100;

void AbilityCardView::PrepareToFocus() {
    // Changed before SetFocused, because the upgrade card's override reads it to hide the price.
    isFocused = true;
    ShiftSortingOrder(ABOVE_ALL);
    SetFocused(true);
    StartRoutine(ChangeFocus(true));
}
void AbilityCardView::PrepareToCloseFocus() {
    isFocused = false;
    StartRoutine(ChangeFocus(false));
}

// Takes half a second in both directions, with both buttons hidden meanwhile. On the way down, the
// sorting order, the event and the glow wait until the end, so the card stays above its neighbours
// while it still moves.
Routine AbilityCardView::ChangeFocus(bool isUp) {
    constexpr float SECONDS = 0.5f;
    isBusy = true;
    infoButton->Object().SetActive(false);
    closeInfoButton->Object().SetActive(false);
    if (isUp) glow->SetActive(false);
    co_await Seconds(SECONDS);
    if (!isUp) {
        SetFocused(false);
        ShiftSortingOrder(-ABOVE_ALL);
        glow->SetActive(isSelected);
    }
    ActivateButtons();
    isBusy = false;
}

void AbilityCardView::SetFocused(bool focused) {
    if (focused)
        OnFocused(this);
    else
        OnUnfocused();
}

// ------------------------------------------------------------------------------------------------- selecting

void AbilityCardRerollSelectView::SetInteractable(bool interactable) {
    // A card that can't be chosen shows the same picture as a locked one.
    isInteractable = interactable;
    SetAbilityImage(isInteractable);
}

// An ability that was used before costs a rewarded ad, even if the player deselects it and selects it again.
void AbilityCardRerollSelectView::UpdateView() {
    AbilityCardView::UpdateView();
    rewardedVideoIcon->SetActive(abilitiesManager->AbilityActivatePrice(AbilityType()) > 0);
}

void AbilityCardRerollSelectView::OnClick() {
    // The click only reports the wish. isSelected changes in SetSelected alone, so the listener
    // decides whether the selection takes place.
    if (!isInteractable || isFocused) return;
    if (isSelected)
        OnDeselect(AbilityType());
    else
        OnSelect(AbilityType());
}

// ------------------------------------------------------------------------------------------------- upgrading

void AbilityCardUpgradeView::OnClick() {
    // A click on a lifted card puts it back. During a turn this test fails, and the next line
    // drops the click.
    if (isFocused && !IsBusy()) return Unfocus();
    if (isSelected || isFocused) return;
    SetSelected(true);
    OnSelect(this);
}

// The selected card is larger than the others.
void AbilityCardUpgradeView::SetSelected(bool selected) {
    constexpr float LARGER = 1.26f, SECONDS = 0.2f;
    // The base method ignores a locked card, so that one changes its size but neither its glow nor
    // isSelected.
    AbilityCardView::SetSelected(selected);
    SceneObject* card = &Object();
    // Stops the running tween, so that two don't write the scale at once. The new one starts from
    // the scale reached so far, so a quick change doesn't jump.
    growing.Kill();
    growing = Tween::To(
        this, SECONDS, [card](float scale) { card->SetLocalScale(scale); }, card->LocalScale().x,
        selected ? LARGER : 1.f);
}

void AbilityCardUpgradeView::UpdateView() {
    AbilityCardView::UpdateView();
    UpdateUpgradeCostLabel();
}

// The price is hidden while the card is lifted, but the level label keeps its place beside it; it
// is centred only if there is no price at all, for a locked or fully upgraded ability.
void AbilityCardUpgradeView::UpdateUpgradeCostLabel() {
    const ::AbilityType type = AbilityType();
    const bool isForVideos =
        abilitiesManager->GetAbilitySettings(type)->buyState == BuyState::RewardedVideoViews;
    if (isForVideos) upgradeIconImage->SetPiece(rewardedAdIcon);
    const bool hasPrice = IsUnlocked() && abilitiesManager->HasAvailableUpgrade(type);
    upgradeCostContainer->SetActive(hasPrice && !isFocused);
    const Vector2 besidesPrice(-100, -192), alone(0, -192);
    abilityLevelLabel->Get<Element>()->SetAnchoredPosition(hasPrice ? besidesPrice : alone);
    if (isForVideos)
        upgradeCostLabel->SetText(abilitiesManager->RewardedViewsUpgradePrice(type));
    else
        BankView::ShowPrice(upgradeCostLabel, abilitiesManager->UpgradePrice(type));
}

void AbilityCardUpgradeView::SetFocused(bool focused) {
    // Keeps the mark while the card is lifted after Unlock, and clears it once the card is down
    // again.
    isUnlocking = isUnlocking && focused;
    AbilityCardView::SetFocused(focused);
    UpdateUpgradeCostLabel();
}

static void PlayParticles(const Ref<SceneObject>& effect) {
    for (const Ref<ParticleEffect>& particles : effect->GetAllBelow<ParticleEffect>(true)) particles->Play();
}

void AbilityCardUpgradeView::AbilityManager_OnAbilityUpgrade(::AbilityType type) {
    UpdateView();
    // Every card refreshes its texts, but only the upgraded one plays the effect.
    if (type == AbilityType()) PlayParticles(cardUpgradeEffect);
}

void AbilityCardUpgradeView::Unlock() {
    abilityDescriptionLabel->Object().SetActive(true);
    SetAbilityImage(true);
    // Set before PrepareToFocus, whose SetFocused call can only keep this mark, not set it.
    isUnlocking = true;
    PrepareToFocus();
    animatedPart->SetToRest();
    PlayCardAnimation("open_skill");
    animatedPart->Step(0);  // apply the first frame at once, as the card's rest pose is open
    PlayParticles(cardOpenEffect);
}

void AbilityCardUpgradeView::Unfocus() {
    // A newly unlocked card is lifted with its front showing, so it goes down without a turn. If
    // its description was opened meanwhile, the base method turns it back as usual.
    if (!isUnlocking || isDescriptionOpen) return AbilityCardView::Unfocus();
    PrepareToCloseFocus();
    PlayCardAnimation("open_skill_back_to_normal");
}

// ----------------------------------------------------------------------------------------------------- slots

void AbilityRerollSlotView::Select(::AbilityType type, const std::string& picture) {
    AbilityType = type;
    abilityImage->SetPiece(picture);
    // None stands for an empty slot, which shows the other object and has its button switched off.
    const bool isFull = type != ::AbilityType::None;
    selected->SetActive(isFull);
    deselected->SetActive(!isFull);
    button->SetInteractable(isFull);
}
void AbilityRerollSlotView::Reset() {
    Select(::AbilityType::None, "");
}
