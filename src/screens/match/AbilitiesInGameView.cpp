/*
 * Runs the abilities panel of a match: the buttons, the reroll, the hand that hints at them, and
 * the icons and effects of both teams. Match events open it at the start of the player's turn and
 * close it on aiming, a shot or a change of team. A tap goes through SelectAbilityInGameView to
 * the abilities manager, whose activation events come back here to be shown. The icons and effects
 * live in one Side per team until Dim and EndEffect clear them. The hint and the delayed hiding
 * are routines kept in handles, so that they can be stopped.
 */
#include "screens/match/AbilitiesInGameView.h"

#include "engine/render/Particles.h"
#include "engine/scene/Resources.h"
#include "flow/GameManager.h"
#include "game/abilities/AbilitySettings.h"
#include "game/match/ArrowDragger.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/world/EffectsManager.h"
#include "game/world/ParticleUtilities.h"
#include "meta/AbilitiesManager.h"
#include "meta/StatisticsManager.h"
#include "meta/TutorialManager.h"
#include "screens/match/MatchSigns.h"
#include "services/ads/CustomAdvertisingManager.h"
#include "sound/Sounds.h"
#include "ui/ScreenManager.h"

REGISTER(SelectAbilityInGameView)
REGISTER(AbilitiesInGameView)

Event<> AbilitiesInGameView::OnRerollAbilityClicked;

// ------------------------------------------------------------------------------------------------ one button

void SelectAbilityInGameView::OnEnable() {
    Subscribe(Get<Button>()->OnClick, [this] { OnButtonClick(); });
}

// The type has to be stored before the price is updated, because the price is looked up by it.
void SelectAbilityInGameView::Init(const AbilitySettingsBase& settings) {
    abilityType = settings.AbilityType;
    abilityImage->SetPiece(settings.abilityImage);
    nameLabel->SetKey(settings.abilityName);
    Object().SetActive(true);
    UpdateActivatePrice();
}

// A price of 0 is free and enables the button. A positive price costs a video, so the button works
// only while one can be shown. A negative price means that the ability can't be used: the button
// is disabled and has no video icon.
void SelectAbilityInGameView::UpdateActivatePrice() {
    const int price = abilitiesManager->AbilityActivatePrice(abilityType);
    const bool isPaid = price > 0;
    rewardedVideoIcon->SetActive(isPaid && CustomAdvertisingManager::CanShowVideo());
    SetInteractive(price == 0 || (isPaid && CustomAdvertisingManager::CanShowVideo()));
    SetBack(isPaid);
}
void SelectAbilityInGameView::SetInteractive(bool isInteractive) {
    Get<Button>()->SetInteractable(isInteractive);
    abilityImage->SetTint(isInteractive ? activeColor : deactivatedColor);
}
void SelectAbilityInGameView::SetBack(bool isPaid) {
    back->SetPiece(isPaid ? inactiveBack : activeBack);
}
void SelectAbilityInGameView::SwitchPointerOn(bool isShown) {
    // Until the tutorials are complete, both showing and hiding are ignored, and the pointer stays
    // as it is.
    if (TutorialManager::Instance()->IsAllTutorialsComplete()) pointer->SetActive(isShown);
}

void SelectAbilityInGameView::OnButtonClick() {
    // Checked before the video too, so that the player doesn't watch one for an ability that can't
    // be used this turn.
    if (abilitiesManager->IsAbilityActivatedThisTurn) return;
    if (abilitiesManager->AbilityActivatePrice(abilityType) == 0) return Activate();
    ForVideo([this] { Activate(); });
}

// Uses the ability. Only one works per turn, however fast the player taps.
void SelectAbilityInGameView::Activate() {
    if (abilitiesManager->IsAbilityActivatedThisTurn) return;
    Sounds::PlayAudioWithKey("ability_activation");
    abilitiesManager->ActivatePlayerAbility(abilityType);
    UpdateActivatePrice();
    // Must follow the price update, which sets the background, the icon and the tint that Burn
    // replaces.
    Burn();
}

void SelectAbilityInGameView::Burn() {
    constexpr float GROWS = 0.3f;
    back->SetPiece(usedBack);
    rewardedVideoIcon->SetActive(false);
    // The price update may have greyed the image, but a used ability should burn in full colour.
    abilityImage->SetTint(activeColor);
    SceneObject* object = &Object();
    // The punch value is added to the normal size, so 0.3 means a scale of 1.3.
    Tween::Punch(this, BURN_SECONDS, [object](float more) { object->SetLocalScale(1 + more); }, GROWS, 1, 0);
}

// ------------------------------------------------------------------------------------------------ life cycle

void AbilitiesInGameView::OnStart() {
    // The icons show what each team has: the player's available abilities on the left, the enemy's
    // selected ones on the right.
    for (AbilityType ability : abilitiesManager->AvailablePlayerAbilities())
        AddIcon(player, ability, iconsContainerLeft);
    for (AbilityType ability : abilitiesManager->SelectedEnemyAbilities())
        AddIcon(enemy, ability, iconsContainerRight);
    // Connected once here, not at each enabling: a reroll takes place on another screen, after
    // RerollButton_OnClick has hidden this one.
    AbilitiesManager::OnAbilitiesReroll.Connect(this, [this] {
        UpdateAbilityButtons();
        UpdateRerollButton();
    });
    UpdateAbilityButtons();
}

void AbilitiesInGameView::OnEnable() {
    Subscribe(Level::OnCameraReachedPlayerOnTurnStart, [this] { ShowAbilities(); });
    Subscribe(Level::OnPlayerShoot, [this] { HideAbilities(); });
    Subscribe(Level::OnPlayerChanged, &AbilitiesInGameView::Level_OnPlayerChanged);
    Subscribe(ArrowDragger::OnStartTargeting, [this] { HideAbilities(); });
    // Aiming hides the panel, so an aim that ends without a shot has to bring it back.
    Subscribe(ArrowDragger::OnStopTargetingAndNotShoot, [this] { ShowAbilities(); });
    Subscribe(rerollAbilitiesButton->OnClick, [this] { RerollButton_OnClick(); });
    Subscribe(AbilitiesManager::OnPlayerAbilityActivated, [this](AbilityType ability) {
        StopHinting();
        rerollContainer->SetActive(false);
        // Waits until the used button has burnt before hiding the panel. The handle is kept so
        // that ShowAbilities can stop a hiding that is still due, which would otherwise close a
        // newly opened panel.
        hiding = StartRoutine([this]() -> Routine {
            co_await Seconds(SelectAbilityInGameView::BURN_SECONDS);
            HideAbilities();
        });
        ShowActivation(player, ability, abilityEffectBehindFramePlayer, abilityEffectInfrontFramePlayer);
    });
    Subscribe(AbilitiesManager::OnEnemyAbilityActivated, [this](AbilityType ability) {
        Sounds::PlayAudioWithKey("ability_activation");
        ShowActivation(enemy, ability, abilityEffectBehindFrameEnemy, abilityEffectInfrontFrameEnemy);
    });
    Subscribe(StatisticsManager::OnCoinsChanged, [this](int) { UpdateRerollButton(); });
    // The |= keeps the flag when the pause ends, because that event passes false. OnEnable reads
    // the flag and clears it.
    Subscribe(GameManager::OnGamePause, [this](bool isPaused) { needsToHintAfterMenuTurnedOff |= isPaused; });
    if (abilitiesManager->IsAbilityActivatedThisTurn) HideAbilities();  // one was used just before the pause
    // Comes after the possible hiding above, since StartHinting does nothing while the panel is
    // closed.
    if (std::exchange(needsToHintAfterMenuTurnedOff, false)) StartHinting();
}

void AbilitiesInGameView::OnDisable() {
    BaseScreenView::OnDisable();
    StopHinting();
}

// ----------------------------------------------------------------------------------------------- the buttons

void AbilitiesInGameView::UpdateAbilityButtons() {
    std::vector<Ref<Image>> icons;
    // Takes the icons out for reuse and leaves the map empty, so that abilities which were
    // rerolled away don't remain as keys.
    for (const auto& [ability, icon] : std::exchange(player.icons, {})) icons.push_back(icon);
    const std::vector<AbilityType>& slots = abilitiesManager->AvailablePlayerAbilities();
    // Buttons without a slot are hidden: with 2 abilities and 3 buttons, the third goes.
    for (std::size_t slot = slots.size(); slot < abilityButtons.size(); ++slot)
        abilityButtons[slot]->Object().SetActive(false);
    std::size_t filled = 0;
    for (std::size_t slot = 0; slot < std::min(slots.size(), abilityButtons.size()); ++slot) {
        Ref<AbilitySettingsBase> settings = abilitiesManager->GetAbilitySettings(slots[slot]);
        abilityButtons[slot]->Object().SetActive(bool(settings));
        if (!settings) continue;
        abilityButtons[slot]->Init(*settings);
        // There are more abilities than old icons, so a new one is made. The counter stays,
        // because no old icon was used.
        if (filled >= icons.size()) {
            AddIcon(player, slots[slot], iconsContainerLeft);
            continue;
        }
        const Ref<Image>& icon = icons[filled++];
        icon->SetPiece(settings->abilitySmallImage);
        icon->SetTint(dimmedIconColor);
        player.icons[slots[slot]] = icon;
    }
    // Destroys the icons left over: if 3 were there and 2 abilities came, the first two are reused
    // and the third goes.
    for (; filled < icons.size(); ++filled) Scene::Destroy(&icons[filled]->Object());
}

void AbilitiesInGameView::ShowAbilities() {
    Ref<Level> match = levelsManager->CurrentLevel();
    // The panel stays closed if there is nothing to choose, the tutorial or the match forbids it,
    // an ability was already used this turn, or no fighter can shoot.
    if (abilitiesManager->AvailablePlayerAbilities().empty() ||
        !TutorialManager::Instance()->CanShowAbilities() || abilitiesManager->IsAbilityActivatedThisTurn ||
        !match || !match->CanShowAbilitiesPanel() || match->teams.ShootingActiveCharacters().empty())
        return;
    // A delayed hiding from an earlier activation would close the panel again.
    hiding.Stop();
    for (const Ref<SelectAbilityInGameView>& button : abilityButtons)
        if (button->Object().IsActive()) button->UpdateActivatePrice();
    // Must be active before StartHinting, which checks it.
    abilityButtonsContainer->SetActive(true);
    UpdateRerollButton();
    StartHinting();
}

// True if the player owns an ability that isn't selected and can still be used in this stage.
bool AbilitiesInGameView::HasUnselectedAbilities() const {
    const std::vector<AbilityType>& slots = abilitiesManager->AvailablePlayerAbilities();
    const auto& all = abilitiesManager->AbilitySettings();
    return std::any_of(all.begin(), all.end(), [&](const Ref<AbilitySettingsBase>& one) {
        return abilitiesManager->IsAbilityUnlocked(one->AbilityType) &&
               abilitiesManager->AbilityActivatePrice(one->AbilityType) >= 0 &&
               std::find(slots.begin(), slots.end(), one->AbilityType) == slots.end();
    });
}
// True if the next reroll needs no rewarded video.
bool AbilitiesInGameView::IsRerollFree() const {
    return TutorialManager::Instance()->IsRerollFree() || statisticsManager->HasUnusedReroll();
}
// The reroll button offers other abilities for a rewarded video, and for coins if there is a price.
void AbilitiesInGameView::UpdateRerollButton() {
    Ref<TutorialManager> tutorials = TutorialManager::Instance();
    const bool isFree = IsRerollFree();
    rerollVideoIcon->SetActive(!isFree);
    const int price = abilitiesManager->InGameReRollPrice();
    rerollPriceLabel->SetText(ToText(price));
    rerollPriceLabel->Object().Parent()->SetActive(price > 0);
    // Shown if the reroll can be had, free or for a video, if it would bring something new, and if
    // the tutorial and the player's coins allow it.
    rerollContainer->SetActive((isFree || CustomAdvertisingManager::CanShowVideo()) &&
                               HasUnselectedAbilities() && tutorials->CanReroll() &&
                               abilitiesManager->HasEnoughMoneyToReroll());
}

void AbilitiesInGameView::HideAbilities() {
    abilityButtonsContainer->SetActive(false);
    StopHinting();
}

void AbilitiesInGameView::RerollButton_OnClick() {
    // Shared by the free and the video path. The video callback takes its own copy, because this
    // local is gone when the video ends.
    auto open = [this] {
        // Makes the hand start again when the player comes back from the reroll screen.
        needsToHintAfterMenuTurnedOff = true;
        gameManager->SetIsGamePaused(true);
        screenManager->HideCurrentAndShow(GUIScreenType::AbilityRerollKestrev);
        OnRerollAbilityClicked();
        TutorialManager::Instance()->CompleteStep(TutorialStepType::RerollClick);
    };
    if (IsRerollFree()) return open();
    ForVideo([this, open] {
        // The watched video is saved as an unused reroll before the screen opens. As long as it is
        // unused, IsRerollFree returns true and no second video is asked for.
        statisticsManager->SetHasUnusedReroll(true);
        UpdateRerollButton();
        open();
    });
}

// -------------------------------------------------------------------------------------------------- the hand

void AbilitiesInGameView::StartHinting() {
    // Stops the old routine first, so that two of them can't show and hide the hand against each
    // other.
    StopHinting();
    if (abilityButtonsContainer->IsActive()) hinting = StartRoutine(Hint());
}
void AbilitiesInGameView::StopHinting() {
    hinting.Stop();
    // The routine may be stopped during the second in which the hand is shown, and would then
    // leave it visible.
    HidePointer();
}

Routine AbilitiesInGameView::Hint() {
    constexpr float PAUSE_BEFORE_SHOWING = 3, SHOWN = 1;  // seconds
    // Repeats every 4 seconds until StopHinting: the hand shows from second 3 to 4, then from 7 to
    // 8.
    while (true) {
        co_await Seconds(PAUSE_BEFORE_SHOWING);
        ShowPointer();
        co_await Seconds(SHOWN);
        HidePointer();
    }
}

// Points at the first free ability. If there is none, points at the first that can be used for a rewarded
// video, or else at the reroll button.
void AbilitiesInGameView::ShowPointer() {
    const std::vector<AbilityType>& slots = abilitiesManager->AvailablePlayerAbilities();
    Ref<SelectAbilityInGameView> forVideo;
    for (std::size_t slot = 0; slot < std::min(slots.size(), abilityButtons.size()); ++slot) {
        const int price = abilitiesManager->AbilityActivatePrice(slots[slot]);
        // A free ability wins even if it stands further back: with prices 1 and 0, the hand points
        // at the second button.
        if (price == 0) return abilityButtons[slot]->SwitchPointerOn(true);
        // Remembers the first of these and keeps looking for a free one. Negative prices are
        // passed over.
        if (price > 0 && CustomAdvertisingManager::CanShowVideo() && !forVideo)
            forVideo = abilityButtons[slot];
    }
    if (forVideo) return forVideo->SwitchPointerOn(true);
    if (rerollContainer->IsActive()) rerollButtonPointer->SetActive(true);
}
void AbilitiesInGameView::HidePointer() {
    for (const Ref<SelectAbilityInGameView>& button : abilityButtons)
        if (button) button->SwitchPointerOn(false);
    if (rerollButtonPointer) rerollButtonPointer->SetActive(false);
}

// ------------------------------------------------------------------------------- icons under the health bars

void AbilitiesInGameView::AddIcon(Side& side, AbilityType ability, const Ref<Element>& container) {
    Ref<AbilitySettingsBase> settings = abilitiesManager->GetAbilitySettings(ability);
    // An ability without settings gets no icon, and one that already has an icon on this side
    // doesn't get a second.
    if (!settings || side.icons.Contains(ability)) return;
    Ref<Image> icon = Scene::Instantiate(abilityIconBlueprint, &container->Object());
    icon->SetPiece(settings->abilitySmallImage);
    icon->SetTint(dimmedIconColor);
    icon->Object().SetActive(true);
    side.icons[ability] = icon;
}

void AbilitiesInGameView::ShowActivation(Side& side, AbilityType ability, const Ref<SceneObject>& behindFrame,
                                         const Ref<SceneObject>& inFrontOfFrame) {
    // The label also needs to know whose ability it is; comparing the addresses of the two sides
    // tells it.
    if (Ref<AbilitySettingsBase> settings = abilitiesManager->GetAbilitySettings(ability))
        turnsLabel->ShowAbility(*settings, abilitiesManager->GetAbilityLevelForTeam(ability),
                                &side == &player);
    // The ability may have no icon, for example if it had no settings. The rest is shown all the
    // same.
    if (const Ref<Image>* icon = side.icons.Find(ability)) {
        (*icon)->SetTint(highlightedIconColor);
        constexpr float JUMP = 0.5f, SECONDS = 0.4f;
        SceneObject* sign = &(*icon)->Object();
        Tween::Punch(*icon, SECONDS, [sign](float more) { sign->SetLocalScale(1 + more); }, JUMP, 3, 0.3f);
    }
    // No effect is created for these, and the side's effect fields stay untouched.
    if (ability == AbilityType::None || ability == AbilityType::Hercules || ability == AbilityType::Recruit)
        return;
    // Dodge is drawn in front of the fighter's frame, the others behind it.
    side.effect = EffectsManager::Instance()->CreateAbiltyEffect(
        ability, ability == AbilityType::Dodge ? inFrontOfFrame : behindFrame);
    // Stored even if no effect was created; EndEffect copes with that and resets the type.
    side.effectType = ability;
    if (!side.effect) return;
    side.effect->Add<Element>();
    side.effect->Add<EffectGraphic>();
}

// An ability ends with the turn in which it was used. Only Dodge lasts until the team's next turn.
void AbilitiesInGameView::Dim(Side& side, bool isOwnTurnOver) {
    for (const auto& [ability, icon] : side.icons)
        if (icon && (!isOwnTurnOver || ability != AbilityType::Dodge)) icon->SetTint(dimmedIconColor);
    // Ends the effect in two cases: the team's turn is over and it isn't Dodge, or the team's turn
    // begins and it is Dodge. A Dodge effect therefore lasts through the other team's turn.
    if (isOwnTurnOver != (side.effectType == AbilityType::Dodge)) EndEffect(side);
}
void AbilitiesInGameView::Level_OnPlayerChanged(int team) {
    HideAbilities();  // in case the turn ended without a throw
    // Team 1 is the player. When 2 is passed, the player's turn is over and his Dodge stays lit,
    // while the enemy's icons are dimmed, Dodge included. When 1 is passed, it is the other way
    // round.
    Dim(player, team != 1);
    Dim(enemy, team == 1);
}

void AbilitiesInGameView::EndEffect(Side& side) {
    constexpr float SECONDS = 3;
    side.effectType = AbilityType::None;
    // The side lets go of the effect at once, so a new one can be stored while the old one
    // shrinks. The tween's callbacks hold their own reference to it.
    Ref<SceneObject> effect = std::exchange(side.effect, nullptr);
    if (!effect) return;
    // Stops the particles, if the effect has a handler for them, while the whole object shrinks
    // from full size to nothing in 3 seconds and is then destroyed.
    if (Ref<ParticleSystemHandler> handler = effect->Get<ParticleSystemHandler>()) handler->Stop();
    Tween::To(
        effect, SECONDS, [effect](float scale) { effect->SetLocalScale(scale); }, 1.f, 0.f)
        .OnComplete([effect] { Scene::Destroy(effect); });
}
