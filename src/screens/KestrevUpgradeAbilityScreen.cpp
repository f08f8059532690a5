// Upgrades abilities between matches, and unlocks newly won ones, one after the other.

#include "engine/scene/Resources.h"
#include "flow/campaign/StagesManager.h"
#include "game/abilities/AbilitySettings.h"
#include "meta/AbilitiesManager.h"
#include "meta/StatisticsManager.h"
#include "meta/TutorialManager.h"
#include "screens/AbilityCardView.h"
#include "screens/BankView.h"
#include "services/ads/CustomAdvertisingManager.h"
#include "services/device/VibrationManager.h"
#include "sound/Sounds.h"
#include "ui/BaseKestrevScreen.h"
#include "ui/ScreenManager.h"
#include "ui/toolkit/Entrance.h"
#include "ui/toolkit/LocalisationManager.h"
#include "ui/toolkit/ScrollSelectBehaviour.h"
#include "utils/Scheduler.h"

// Links a scrolling row of ability cards with one upgrade button and the texts about the selected
// ability. A click on a card only scrolls to it; the scroll reports the index, and that selects
// the card and refreshes button, strength and source. A focused card locks the scroll and raises
// the tint until it is put back. New abilities go round in a loop: scroll to the first one, unlock
// it when the scroll ends, and look for the next when a card loses focus. Purchases come back
// through the subscribed events, which refresh the button.
class KestrevUpgradeAbilityScreen : public BaseKestrevScreen {
public:
    FIELDS(KestrevUpgradeAbilityScreen, BaseKestrevScreen, AbilityCardViewBlueprint, abilityViewsRoot,
           upgradeAbilityButton, upgradeLabel, upgradePriceIcon, upgradePriceLabel, strength, strengthLabel,
           wonAt, wonAtLabel, scroll, tintBackground, tintButton, goOnButton)
    CALLS(KestrevUpgradeAbilityScreen, OnUpgradeButtonClicked, OnTintButtonClicked, AndroidBackButtonPressed)

    void OnEnable() override;
    void AndroidBackButtonPressed() override;

private:
    void CreateAbilityViews();
    void UnlockAbilities();
    void OnUnlockScrollEnd();
    void SelectCard(const Ref<AbilityCardView>& card);
    void UpdateUpgradeAbilityButton();
    void ShowStrength(AbilityType type);
    void ShowWhereToWin(AbilityType type);
    void Focus(const Ref<AbilityCardView>& card);
    void OnUpgradeButtonClicked();
    void Refuse();
    void OnTintButtonClicked();
    void ScrollTo(const Ref<AbilityCardView>& card);

    Ref<AbilityCardUpgradeView> AbilityCardViewBlueprint;
    Ref<SceneObject> abilityViewsRoot, strength, wonAt;
    Ref<Button> upgradeAbilityButton, tintButton, goOnButton;
    Ref<Image> upgradePriceIcon;
    Ref<Label> upgradeLabel, upgradePriceLabel, strengthLabel, wonAtLabel;
    Ref<ScrollSelectBehaviour> scroll;
    Ref<Canvas> tintBackground;
    // In the order of the upgradable abilities. The scroll gets its elements in the same order, so
    // one index serves both.
    std::vector<Ref<AbilityCardUpgradeView>> views;
    // Both can be empty: selectedView before the first selection, focusView while no card is
    // lifted.
    Ref<AbilityCardView> selectedView, focusView;
    // Set only while the screen scrolls to a card that is to be unlocked. It tells the end of that
    // scroll from the end of an ordinary one.
    Ref<AbilityCardUpgradeView> unlockView;
};
REGISTER(KestrevUpgradeAbilityScreen)

static constexpr int OVER_THE_CARDS = 50, BELOW_ALL = -1;

void KestrevUpgradeAbilityScreen::OnEnable() {
    // The animation hangs on the manager's event and not on the click, because the click handler
    // starts none itself.
    Subscribe(AbilitiesManager::OnAbilityUpgrade, [this](AbilityType) {
        if (selectedView) selectedView->PlayUpgradeAnimation();
        UpdateUpgradeAbilityButton();
    });
    // A change of coins can make the price payable or not, which alters the look of the button.
    Subscribe(StatisticsManager::OnCoinsChanged, [this](int) { UpdateUpgradeAbilityButton(); });
    // The cards are built once and kept. Building them at every visit would add each ability to
    // the row again.
    if (views.empty()) CreateAbilityViews();
    // The jump to the start comes first, as UnlockAbilities may start a scroll of its own to a new
    // card.
    scroll->ScrollTo(0, true);
    UnlockAbilities();
}

void KestrevUpgradeAbilityScreen::CreateAbilityViews() {
    std::vector<Ref<Element>> cards;
    for (const Ref<AbilitySettingsBase>& settings : abilitiesManager->UpgradableAbilities()) {
        Ref<AbilityCardUpgradeView> card = Scene::Instantiate(AbilityCardViewBlueprint, abilityViewsRoot);
        card->Init(*settings);
        card->OnSelect.Connect(this, [this](AbilityCardView* one) { ScrollTo(one); });
        card->OnFocused.Connect(this, [this](AbilityCardView* one) { Focus(one); });
        card->OnUnfocused.Connect(this, [this] { Focus({}); });
        views.push_back(card);
        cards.push_back(card->Get<Element>());
    }
    scroll->Init(cards);
    scroll->OnSelect.Connect(this, [this](int index) { SelectCard(views.at(std::size_t(index))); });
    // Every end of a scroll vibrates, but OnUnlockScrollEnd returns at once unless an unlock is
    // pending.
    scroll->OnScrollEnd.Connect(this, [this] {
        VibrationManager::Instance()->Vibrate(HapticKind::LightImpact);
        OnUnlockScrollEnd();
    });
}

void KestrevUpgradeAbilityScreen::ScrollTo(const Ref<AbilityCardView>& card) {
    // The card must be one of views. The third card, for example, gives index 2.
    const auto place = std::find(views.begin(), views.end(), card);
    scroll->ScrollTo(int(place - views.begin()), false, false);
}

// --------------------------------------------------------------------------------------------- new abilities

void KestrevUpgradeAbilityScreen::UnlockAbilities() {
    const std::vector<AbilityType> won = abilitiesManager->GetNewAbilities();
    // Nothing happens without a newly won ability, or if the player has no locked ones left.
    if (won.empty() || abilitiesManager->LockedPlayerAbilities().empty()) return;
    // Only the first new ability is handled. The rest wait until Focus is called with an empty
    // card and starts this method again.
    for (const Ref<AbilityCardUpgradeView>& card : views)
        if (card->AbilityType() == won.front()) unlockView = card;
    // A won ability without a card on this screen starts no scroll.
    if (!unlockView) return;
    tintBackground->SetOrder(OVER_THE_CARDS);
    ScrollTo(unlockView);
}

void KestrevUpgradeAbilityScreen::OnUnlockScrollEnd() {
    // The pending card is taken out before it is used, so a further scroll end can't unlock it
    // twice.
    Ref<AbilityCardUpgradeView> card = std::exchange(unlockView, nullptr);
    if (!card) return;
    abilitiesManager->UnlockAbility(card->AbilityType());
    card->Unlock();
    goOnButton->Object().SetActive(true);
    Entrance::Grow(goOnButton->Object(), 0.4f);
}

// ------------------------------------------------------------------------------------------------- selection

void KestrevUpgradeAbilityScreen::SelectCard(const Ref<AbilityCardView>& card) {
    // Focus passes on the card that was lifted before, which may be empty.
    if (!card) return;
    if (selectedView && selectedView != card) selectedView->SetSelected(false);
    selectedView = card;
    selectedView->SetSelected(true);
    UpdateUpgradeAbilityButton();
}

void KestrevUpgradeAbilityScreen::UpdateUpgradeAbilityButton() {
    // The events can arrive before a card is selected. The type is None then.
    const AbilityType type = selectedView ? selectedView->AbilityType() : AbilityType::None;
    const bool isOwned = abilitiesManager->IsAbilityUnlocked(type);
    // The button is hidden both for an ability that isn't owned and for one that has no further
    // upgrade.
    const bool canBeUpgraded = isOwned && abilitiesManager->HasAvailableUpgrade(type);
    upgradeAbilityButton->Object().SetActive(canBeUpgraded);
    const Ref<AbilitySettingsBase> settings = abilitiesManager->GetAbilitySettings(type);
    const bool isForVideos = settings && settings->buyState == BuyState::RewardedVideoViews;
    const int price = abilitiesManager->UpgradePrice(type);
    upgradePriceIcon->SetPiece(isForVideos ? "icon_video" : "coin");
    upgradePriceLabel->SetText(StringExtension::GroupDigits(price));
    // An ability paid with videos counts as payable whatever the coins. With too few coins the
    // button only looks disabled: it still takes the click, which leads to Refuse.
    const bool isPayable = isForVideos || price <= statisticsManager->Coins();
    upgradeAbilityButton->Get<Image>()->SetPiece(isPayable ? "button_large_fire" : "button_large_disabled");
    for (const Ref<Label>& label : {upgradeLabel, upgradePriceLabel}) {
        label->SetInk(isPayable ? "paper" : "wood_dark");
        label->style.hasShade = isPayable;
    }
    ShowStrength(type);
    // None matches no prize in ShowWhereToWin, so the hint disappears for an ability the player
    // owns.
    ShowWhereToWin(isOwned ? AbilityType::None : type);
}

// Names the stage at which the ability can be won, if the player doesn't own it.
void KestrevUpgradeAbilityScreen::ShowWhereToWin(AbilityType type) {
    const std::vector<std::string> place = stagesManager->WhereToWin([type](const StageRewardItem& prize) {
        return type != AbilityType::None && prize.rewardType == RewardType::AbilityUnlock &&
               prize.abilityType == type;
    });
    wonAt->SetActive(!place.empty());
    if (!place.empty()) wonAtLabel->SetKey("ui.common.won_at", place);
}

// Shows the ability's strength now and after the next upgrade. If the player doesn't own the ability,
// describes it instead: a locked card can't be turned to its description.
void KestrevUpgradeAbilityScreen::ShowStrength(AbilityType type) {
    Ref<AbilitySettingsBase> settings = abilitiesManager->GetAbilitySettings(type);
    strength->SetActive(settings && !focusView);
    if (!settings) return;
    if (!abilitiesManager->IsAbilityUnlocked(type))
        return strengthLabel->SetKey(settings->abilityDescription);
    const int level = abilitiesManager->GetAbilityLevel(type);
    std::string number = ToText(settings->StrengthAt(level));
    if (abilitiesManager->HasAvailableUpgrade(type)) {  // "+30% → +38% health": both with their signs
        // The text has a single placeholder, so both values go into it as one string. With "+{0}%
        // health" and strengths 30 and 38, number becomes "30% → +38". The text itself supplies
        // the first plus and the last percent sign.
        const std::string line = LocalisationManager::LocalizedStringOrSource(settings->UpgradeTextKey());
        number += line.find("{0}%") != std::string::npos ? "% → " : " → ";
        number +=
            (line.find("+{0}") != std::string::npos ? "+" : "") + ToText(settings->StrengthAt(level + 1));
    }
    strengthLabel->SetKey(settings->UpgradeTextKey(), {number});
}

void KestrevUpgradeAbilityScreen::Focus(const Ref<AbilityCardView>& card) {
    // focusView has to change first. On the way back, SelectCard leads to ShowStrength, which
    // keeps the strength hidden as long as focusView is set.
    const Ref<AbilityCardView> before = std::exchange(focusView, card);
    tintBackground->SetOrder(card ? OVER_THE_CARDS : BELOW_ALL);
    tintButton->SetInteractable(bool(card));
    scroll->SetLocked(bool(card));
    if (card) {
        strength->SetActive(false);  // the lifted card wouldn't cover it completely
        return ScrollTo(card);
    }
    goOnButton->Object().SetActive(false);
    SelectCard(before);
    // Continues with the next new ability, now that the card before it has been put back.
    UnlockAbilities();
    TutorialManager::Instance()->ExecuteStep();  // a tutorial may wait until new abilities have been seen
}
void KestrevUpgradeAbilityScreen::OnTintButtonClicked() {
    // A busy card ignores the click. focusView isn't cleared here but in Focus, when the card
    // reports that it is unfocused.
    if (!focusView || focusView->IsBusy()) return;
    tintButton->SetInteractable(false);
    focusView->Unfocus();
}

// ---------------------------------------------------------------------------------------------------- buying

void KestrevUpgradeAbilityScreen::OnUpgradeButtonClicked() {
    const AbilityType type = selectedView ? selectedView->AbilityType() : AbilityType::None;
    Ref<AbilitySettingsBase> settings = abilitiesManager->GetAbilitySettings(type);
    // The conditions are checked again at the click, which also covers the case that no card is
    // selected.
    if (!settings || !abilitiesManager->IsAbilityUnlocked(type) ||
        !abilitiesManager->HasAvailableUpgrade(type))
        return;
    if (settings->buyState == BuyState::RewardedVideoViews) {
        CustomAdvertisingManager::Instance()->ShowVideo(
            [self = Ref<KestrevUpgradeAbilityScreen>(this), type](bool isWatched) {
                if (!isWatched) return;
                abilitiesManager->AddViewForRewardedAbility(type);
                if (abilitiesManager->TryUpgradeAbility(type)) Sounds::PlayAudioWithKey("ability_upgrade");
                if (self && self->selectedView) self->selectedView->UpdateView();
            },
            "Default");
    } else if (abilitiesManager->TryUpgradeAbility(type)) {
        constexpr float REST = 0.5f;  // seconds; a double click buys only one level
        Sounds::PlayAudioWithKey("ability_upgrade");
        upgradeAbilityButton->SetInteractable(false);
        Later(this, REST, [this] { upgradeAbilityButton->SetInteractable(true); });
    } else {
        Refuse();
    }
}

// Not enough coins: the button shakes.
void KestrevUpgradeAbilityScreen::Refuse() {
    constexpr float SECONDS = 0.4f, DEGREES = 3;
    BankView::ShowNotEnoughCoins();
    SceneObject* button = &upgradeAbilityButton->Object();
    Tween::Punch(
        upgradeAbilityButton, SECONDS, [button](float angle) { button->SetLocalAngle(angle); }, DEGREES);
}

void KestrevUpgradeAbilityScreen::AndroidBackButtonPressed() {
    // While a card is lifted, the back button puts it down. Only the next press leaves for the
    // menu.
    if (focusView) return OnTintButtonClicked();
    screenManager->HideCurrentAndShow(GUIScreenType::MenuKestrev);
}
