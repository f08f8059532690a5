// Shows all fighters in a row: who they are, what they throw, and how to unlock them.

#include "engine/render/Particles.h"
#include "engine/scene/Resources.h"
#include "flow/campaign/StagesManager.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "game/characters/CharacterNameType.h"
#include "game/characters/CharactersDatabase.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "meta/StatisticsManager.h"
#include "screens/BankView.h"
#include "screens/Fighters.h"
#include "services/ads/CustomAdvertisingManager.h"
#include "services/device/VibrationManager.h"
#include "sound/Sounds.h"
#include "ui/BaseKestrevScreen.h"
#include "ui/toolkit/Buttons.h"
#include "ui/toolkit/Portraits.h"
#include "ui/toolkit/ScrollSelectBehaviour.h"
#include "utils/StringExtension.h"

// One fighter's card in the row. It keeps its own isUnlocked beside the state in
// statisticsManager, and the two may differ for a while: RefreshUnlocked notices the difference,
// catches up and reports it through OnUnlocked. That is how a fighter won elsewhere gets his
// welcome on this screen.
class HeroCardView : public BaseScreenView {
public:
    FIELDS(HeroCardView, BaseScreenView, characterImage, characterBackgroundImage, minCardSize, maxCardSize,
           inactiveSprites, activeSprites, collectedPanel, freePanel, maskInactive, maskActive)
    CALLS(HeroCardView, Select)
    Event<HeroCardView*> OnSelect;
    // Fires after isUnlocked has become true. Handlers may therefore call RefreshUnlocked again
    // without causing a second event.
    Event<> OnUnlocked;

    // Keeps only the address of newData, so the data must outlive the card. Type and data come
    // first, since all the steps after them use them.
    void Init(CharacterNameType newType, const CharacterData& newData) {
        type = newType;
        data = &newData;
        SetSelected(false);
        // Unlocks an earned fighter, but as a newcomer: he bows when the player first selects him.
        if (IsEarned()) statisticsManager->UnlockAsNewcomer(type);
        // A newcomer counts as locked here, although statisticsManager has him as unlocked. This
        // leaves the difference for RefreshUnlocked to find.
        isUnlocked = statisticsManager->IsCharacterUnlocked(type) && !statisticsManager->IsNewcomer(type);
        // A fighter without any condition joins right away. CreateHeroViews connects its handlers
        // after Init, so he gets no bow.
        if (!isUnlocked && data->unlockType == CharacterUnlockType::None) UnlockCharacter();
        UpdateCard();
    }
    void ShowFace() { Fighters::ShowHead(*characterImage, type); }
    void SetSelected(bool isSelected) {
        // The rarity is an index, so both lists of sprites need an entry for each rarity in use.
        const auto rarity = std::size_t(data->rarity);
        Object().SetLocalScale(isSelected ? maxCardSize : minCardSize);
        characterBackgroundImage->SetPiece((isSelected ? activeSprites : inactiveSprites)[rarity]);
        maskInactive->SetActive(!isSelected);
        maskActive->SetActive(isSelected);
    }
    void UpdateCard() {
        const bool isMember = statisticsManager->IsCharacterUnlocked(type);
        collectedPanel->SetActive(isMember);
        // An unlock type can combine several ways, so this tests for one of them rather than for
        // equality.
        freePanel->SetActive(!isMember && Has(data->unlockType, CharacterUnlockType::WorldCompletion));
    }
    // Unlocks for good, whatever the conditions: callers check the price or IsEarned beforehand.
    void UnlockCharacter() {
        statisticsManager->SetUnlockCharacter(type);
        isUnlocked = true;
        OnUnlocked();
        UpdateCard();
    }
    // True if the fighter is unlocked. Also updates the card if a chest or a stage has unlocked him in the
    // meantime.
    bool RefreshUnlocked() {
        if (!isUnlocked && statisticsManager->IsCharacterUnlocked(type)) {
            isUnlocked = true;
            // From now on Init treats him as an ordinary member, so the welcome isn't repeated
            // when the cards are next created.
            statisticsManager->SetIsNewcomer(type, false);
            OnUnlocked();
            UpdateCard();
        }
        return isUnlocked;
    }
    // True if the player has opened the world, or watched the videos, that this fighter requires.
    bool IsEarned() const {
        // One fulfilled way is enough. With an unlockAdsCount of 3, the third video makes this
        // true, even if the world is still closed. Coins and chests play no part here: those
        // unlock the fighter directly.
        return (Has(data->unlockType, CharacterUnlockType::Ads) &&
                statisticsManager->RewardedVideosWatchedCount() >= data->unlockAdsCount) ||
               (Has(data->unlockType, CharacterUnlockType::WorldCompletion) &&
                statisticsManager->IsWorldOpen(data->unlockWorldNumber));
    }
    CharacterNameType Type() const { return type; }
    const CharacterData& Data() const { return *data; }

private:
    void Select() { OnSelect(this); }

    Ref<Image> characterImage, characterBackgroundImage;
    float minCardSize = 0.5f, maxCardSize = 1;
    std::vector<std::string> inactiveSprites, activeSprites;  // by rarity
    Ref<SceneObject> collectedPanel, freePanel, maskInactive, maskActive;
    CharacterNameType type{};
    // Not owned. It is null until Init, and SetSelected, UpdateCard, IsEarned and Data need it.
    const CharacterData* data = nullptr;
    bool isUnlocked = false;
};
REGISTER(HeroCardView)

class HeroInfoView : public BaseScreenView {
public:
    FIELDS(HeroInfoView, BaseScreenView, rarityPanel, rarityPanelSprites, rarityOultlineMaterials,
           characterNameLabel, characterTitleLabel, characterStatusLabel, weaponNameLabel, weaponLineLabel,
           characterWeaponImage, ownedPanel, unlockPanelsContainer, unlockPanels, coinsUnlockText,
           adsUnlockText, worldUnlockText, chestUnlockText)
    CALLS(HeroInfoView, BuyForCoins, WatchVideo)

    void OnEnable() override {
        Subscribe(CustomAdvertisingManager::OnVideoAdClosed, [this] {
            if (!hero) return;
            // If this video was the last one needed, the fighter joins; otherwise only the panels
            // change, for example from 1/3 to 2/3. RefreshUnlocked keeps a fighter who is unlocked
            // already from being added again.
            hero->IsEarned() && !hero->RefreshUnlocked() ? AddToCast() : UpdateCharacterPanels();
        });
    }
    void UpdateInfo(const Ref<HeroCardView>& card) {
        // Set first, because UpdateCharacterPanels and the buttons work on this card.
        hero = card;
        const CharacterData& data = hero->Data();
        const TextStyle& look = rarityOultlineMaterials[std::size_t(data.rarity)];
        characterNameLabel->SetKey(data.nameKey);
        characterNameLabel->SetInks(look);
        characterStatusLabel->SetKey(data.descriptionKey);
        characterStatusLabel->SetInks(look);
        weaponNameLabel->SetKey(data.weaponKey);
        weaponLineLabel->SetKey(SiblingKey(data.weaponKey, ".line"));
        characterTitleLabel->SetKey(SiblingKey(data.nameKey, ".title"));
        rarityPanel->SetPiece(rarityPanelSprites[std::size_t(data.rarity)]);
        const CharacterSprite weapon =
            levelsManager->ObjectsSpawner()->GetCharacterSpriteWeaponIcon(hero->Type());
        Portraits::Show(*characterWeaponImage, weapon.art, weapon.part);
        UpdateCharacterPanels();
    }
    // Highlights the unlock conditions, when the player tries to choose a locked fighter.
    void ShowHowHeJoins() {
        constexpr float SECONDS = 0.4f, BY = 0.12f;  // seconds, fraction of its size
        Sounds::PlayAudioWithKey("no_money");
        // The value swings around 0 and is added to the normal scale, so a punch of 0.12 means a
        // scale of 1.12.
        Tween::Punch(
            unlockPanelsContainer, SECONDS,
            [this](float more) { unlockPanelsContainer->SetLocalScale(1 + more); }, BY);
    }

private:
    // "hero.magician.title", from "hero.magician.name".
    static std::string SiblingKey(const std::string& key, const char* what) {
        // Replaces what follows the last dot. A key without a dot is kept whole, and the ending is
        // appended.
        return key.substr(0, key.rfind('.')) + what;
    }
    // Indices in unlockPanels.
    enum Panel { COINS = 0, ADS = 1, WORLD = 2, CHEST = 4 };

    // Shows how the fighter can be unlocked. If the conditions are met already, he is unlocked at once.
    void UpdateCharacterPanels() {
        const CharacterData& data = hero->Data();
        // The first call picks up an unlocking that happened elsewhere. Only if he is still locked
        // are the conditions checked, which covers those met after Init. Both ways fire
        // OnUnlocked, so the start button and the preview follow.
        if (!hero->RefreshUnlocked() && hero->IsEarned()) hero->UnlockCharacter();
        ownedPanel->SetActive(hero->RefreshUnlocked());
        auto show = [&](Panel panel, CharacterUnlockType way) {
            // Several panels can be visible at once, one for each way that the fighter offers.
            // None is visible once he is unlocked.
            unlockPanels[panel]->SetActive(!hero->RefreshUnlocked() && Has(data.unlockType, way));
        };
        show(COINS, CharacterUnlockType::Coins);
        show(ADS, CharacterUnlockType::Ads);
        show(WORLD, CharacterUnlockType::WorldCompletion);
        show(CHEST, CharacterUnlockType::Chest);
        BankView::ShowPrice(coinsUnlockText, data.unlockCoins);
        adsUnlockText->SetText(
            Format("{}/{}", statisticsManager->RewardedVideosWatchedCount(), data.unlockAdsCount));
        // The world number is only used as an index if this way exists for the fighter. It counts
        // from 0: number 2 names the third world.
        if (Has(data.unlockType, CharacterUnlockType::WorldCompletion))
            worldUnlockText->SetKey(
                "unlock in {0} world",
                {stagesManager->Worlds()[std::size_t(data.unlockWorldNumber)]->DisplayName()});
        const std::vector<std::string> place =
            stagesManager->WhereToWin([who = hero->Type()](const StageRewardItem& prize) {
                return prize.rewardType == RewardType::Character && prize.character == who;
            });
        // If no stage has him as a prize, the label keeps its earlier text.
        if (!place.empty()) chestUnlockText->SetKey("ui.common.won_at", place);
    }
    void WatchVideo() {
        // The callback is empty because the subscription in OnEnable does the unlocking.
        ForVideo([] {});  // handlers of OnVideoAdClosed count the video
    }
    void BuyForCoins() {
        const int price = hero->Data().unlockCoins;
        // Having exactly the price is enough. Nothing is taken or unlocked before this check.
        if (statisticsManager->Coins() < price) return BankView::ShowNotEnoughCoins();
        statisticsManager->DecreaseCoins(price, "character",
                                         StringExtension::PascalToSnakeCase(ToText(hero->Type())));
        Sounds::PlayAudioWithKey("buy_character");
        AddToCast();
    }
    // Used when the player has just paid or watched the last video. Unlike a plain
    // UnlockCharacter, it also tells stagesManager about the new fighter. The panels come last, so
    // that they show him as owned.
    void AddToCast() {
        hero->UnlockCharacter();
        stagesManager->Welcome(hero->Type());
        UpdateCharacterPanels();
    }

    Ref<Image> rarityPanel, characterWeaponImage;
    std::vector<std::string> rarityPanelSprites;
    std::vector<TextStyle> rarityOultlineMaterials;
    Ref<Label> characterNameLabel, characterTitleLabel, characterStatusLabel, weaponNameLabel,
        weaponLineLabel, coinsUnlockText, adsUnlockText, worldUnlockText, chestUnlockText;
    Ref<SceneObject> ownedPanel, unlockPanelsContainer;
    // Needs at least five entries, since CHEST is index 4. Index 3 isn't used here.
    std::vector<Ref<SceneObject>> unlockPanels;  // indexed by Panel; some fighters have several
    Ref<HeroCardView> hero;
};
REGISTER(HeroInfoView)

class HeroPreviewView : public BaseScreenView {
public:
    FIELDS(HeroPreviewView, BaseScreenView, skeletons, party)
    void UpdatePreview(CharacterNameType who) {
        for (const Ref<Skeleton>& skeleton : skeletons) {
            Fighters::ShowArmed(*skeleton, who, "spawn2");
            // Follows the entrance on the same track and repeats until another animation replaces
            // it.
            skeleton->Queue(0, Fighters::AlternateAnimation("select_main"), true);
        }
    }
    // A newly unlocked fighter bows under a rain of confetti.
    void Welcome() {
        for (const Ref<Skeleton>& skeleton : skeletons) {
            skeleton->Play(0, Fighters::AlternateAnimation("winning"), false);
            skeleton->Queue(0, Fighters::AlternateAnimation("select_main"), true);
        }
        party->Play();
    }

private:
    std::vector<Ref<Skeleton>> skeletons;
    Ref<ParticleEffect> party;
};
REGISTER(HeroPreviewView)

class CharacterChooseView : public BaseKestrevScreen {
    FIELDS(CharacterChooseView, BaseKestrevScreen, characterDatabase, characterSelectViewsContainer,
           selectViewBlueprint, heroInfoView, heroPreviewView, startGameButton, shutButton, scroll,
           leftButton, rightButton, characterCounter)
    CALLS(CharacterChooseView, MoveLeft, MoveRight, Choose, ShowHowHeJoins, AndroidBackButtonPressed)

    void OnEnable() override {
        // SelectCard is reached only through this event. Cards and arrows just ask the scroll to
        // move, so the subscription has to exist before the first ScrollTo below.
        Subscribe(scroll->OnSelect, [this](int index) { SelectCard(index); });
        Subscribe(scroll->OnScrollEnd,
                  [] { VibrationManager::Instance()->Vibrate(HapticKind::LightImpact); });
        // The cards are created once and kept when the screen is shown again.
        if (heroCardViews.empty()) CreateHeroViews();
        const CharacterNameType last = statisticsManager->LastCharacterNameType();
        // If the last fighter isn't among the cards, the first card is chosen.
        int index = 0;
        for (int i = 0; i < int(heroCardViews.size()); ++i)
            if (heroCardViews[std::size_t(i)]->Type() == last) index = i;
        scroll->ScrollTo(index, true);
        StartRoutine(ShowFaces(index));
    }
    void AndroidBackButtonPressed() override { GoToMenu(); }

private:
    // Shows the visible faces at once, the others in the following frames.
    Routine ShowFaces(int middle) {
        constexpr int FACES_PER_FRAME = 13;
        // A copy, because the order of heroCardViews must stay: the indices of the scroll refer to
        // it.
        std::vector<Ref<HeroCardView>> cards = heroCardViews;
        // Puts the cards around the middle first. For index 20 the row starts at card 14, so the
        // first batch is 14 to 26, and cards 0 to 13 come at the end. Near the left end, the start
        // is limited to card 0.
        std::rotate(cards.begin(), cards.begin() + std::max(0, middle - FACES_PER_FRAME / 2), cards.end());
        for (std::size_t i = 0; i < cards.size(); ++i) {
            if (i > 0 && i % FACES_PER_FRAME == 0) co_await NextFrame();
            cards[i]->ShowFace();
        }
    }
    void CreateHeroViews() {
        std::vector<Ref<Element>> cards;
        for (const auto& [type, data] : characterDatabase->CharacterDatas()) {
            Ref<HeroCardView> card =
                Scene::Instantiate(&selectViewBlueprint->Object(), characterSelectViewsContainer)
                    ->Get<HeroCardView>();
            card->Init(type, data);
            // Any card can report an unlocking, but the preview bows only if it shows that
            // fighter.
            card->OnUnlocked.Connect(this, [this, type] {
                UpdateStartGameButton();
                if (selectedView && selectedView->Type() == type) heroPreviewView->Welcome();
            });
            card->OnSelect.Connect(
                this, [this, index = int(cards.size())](HeroCardView*) { scroll->ScrollTo(index); });
            heroCardViews.push_back(card);
            cards.push_back(card->Get<Element>());
        }
        scroll->Init(cards);
    }
    void SelectCard(int index) {
        const Ref<HeroCardView>& card = heroCardViews[std::size_t(index)];
        // Selecting the same card again must not restart its entrance animation.
        if (card == selectedView) return;
        // The first selection has no card to shrink, and makes no sound.
        if (selectedView) {
            Sounds::PlayAudioWithKey("scroll");
            selectedView->SetSelected(false);
        }
        selectedView = card;
        selectedIndex = index;
        card->SetSelected(true);
        // The arrow that would lead beyond the row is hidden: with 12 cards, the right one
        // disappears at index 11.
        leftButton->SetActive(index > 0);
        rightButton->SetActive(index + 1 < int(heroCardViews.size()));
        characterCounter->SetText(Format("{}/{}", index + 1, heroCardViews.size()));
        // Must come before UpdateInfo. That call can find a newcomer and make the preview bow
        // through OnUnlocked; the entrance animation would otherwise replace the bow. For the same
        // reason, selectedView is already set by now.
        heroPreviewView->UpdatePreview(card->Type());
        heroInfoView->UpdateInfo(card);
        UpdateStartGameButton();
    }
    void UpdateStartGameButton() {
        // A card can report an unlocking before anything is selected.
        if (!selectedView) return;
        startGameButton->UpdateButton(selectedView->RefreshUnlocked());
        shutButton->SetActive(!selectedView->RefreshUnlocked());
    }
    void MoveLeft() { scroll->ScrollTo(selectedIndex - 1); }
    void MoveRight() { scroll->ScrollTo(selectedIndex + 1); }

    void ShowHowHeJoins() { heroInfoView->ShowHowHeJoins(); }
    void Choose() {
        // Stops a locked fighter from starting a duel, whatever the state of the button. Needs a
        // selected card.
        if (!selectedView->RefreshUnlocked()) return;
        Sounds::PlayAudioWithKey("choose_character");
        stagesManager->StartDuelAs(selectedView->Type(), CharacterAccessType::Free);
    }

    Ref<CharactersDatabase> characterDatabase;
    Ref<SceneObject> characterSelectViewsContainer, shutButton, leftButton, rightButton;
    Ref<HeroCardView> selectViewBlueprint, selectedView;
    Ref<HeroInfoView> heroInfoView;
    Ref<HeroPreviewView> heroPreviewView;
    Ref<ActiveButton> startGameButton;
    Ref<ScrollSelectBehaviour> scroll;
    Ref<Label> characterCounter;
    std::vector<Ref<HeroCardView>> heroCardViews;
    int selectedIndex = 0;
};
REGISTER(CharacterChooseView)
