// The main menu's offers beside the campaign: a free chest, a fighter to try, duels for two players, and side
// shows.

#include "engine/core/Random.h"
#include "engine/scene/Resources.h"
#include "flow/GameManager.h"
#include "flow/campaign/StagesManager.h"
#include "game/WeaponType.h"
#include "game/match/GameType.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "game/world/LocationType.h"
#include "meta/ProposalManager.h"
#include "meta/RewardsManager.h"
#include "meta/ShopManager.h"
#include "meta/StatisticsManager.h"
#include "screens/BankView.h"
#include "screens/Fighters.h"
#include "sound/Sounds.h"
#include "ui/BaseKestrevPopup.h"
#include "ui/PopupManager.h"

static Ref<ProposalManager> Offers() {
    return ProposalManager::Instance();
}

// "59:59", or "2:00:00".
static std::string TimeLeft(int seconds) {
    const auto twoDigits = [](int number) { return (number < 10 ? "0" : "") + ToText(number); };
    const int hours = seconds / 3600, minutes = seconds / 60 % 60;
    return (hours > 0 ? ToText(hours) + ":" + twoDigits(minutes) : ToText(minutes)) + ":" +
           twoDigits(seconds % 60);
}

class ProposalMenuView : public BaseScreenView {
    FIELDS(ProposalMenuView, BaseScreenView, chest, chestAnimation, chestLabel, chestAlert, star, starImage)
    CALLS(ProposalMenuView, OpenChest, AskForStar)

    void OnEnable() override {
        Offers()->GenerateProposalMenu();
        Subscribe(Offers()->FreeChestTimer().OnTimerChanged, [this](int) {
            if (!isOpening) Update();
        });
        Close();
    }

private:
    void Close() {
        isOpening = false;
        chestAnimation->SetToRest();
        chestAnimation->Play(0, "idle", true);
        Update();
    }
    void Update() {
        Ref<ProposalManager> offers = Offers();
        const bool isFighterOffered = offers->CurrentProposalMenu() == ProposalMenuType::TryNew &&
                                      offers->IsTryCharacterAvailable() &&
                                      stagesManager->IsCurrentWorldOpened();
        const bool isFree = offers->IsFreeChestAvailable();
        star->SetActive(isFighterOffered);
        if (isFighterOffered) Fighters::ShowHead(*starImage, offers->TryCharacter()->CurrentCharacter());
        chest->Object().SetActive(!isFighterOffered && offers->HasFreeChests());
        chest->SetInteractable(isFree);
        chestAlert->SetActive(isFree);
        if (isFree)
            chestLabel->SetKey("ui.start.free");
        else
            chestLabel->SetText(TimeLeft(int(std::ceil(offers->FreeChestTimer().TimerInSeconds()))));
    }

    // Grants the coins at once; the animation only shows it.
    void OpenChest() {
        constexpr int COINS = 120;
        if (isOpening || !Offers()->IsFreeChestAvailable()) return;
        isOpening = true;
        Offers()->TakeFreeChest(RewardsManager::ScaleReward(COINS));
        chestAlert->SetActive(false);
        StartRoutine([this]() -> Routine {
            constexpr float OPENS = 0.3f, OPEN = 1.2f;  // seconds
            chestAnimation->Play(0, "open", false);
            Sounds::PlayAudioWithKey("chest_open");
            co_await Seconds(OPENS);
            BankView::PlayCoinFlight(chest->Object());
            co_await Seconds(OPEN);
            Close();
        });
    }
    void AskForStar() {
        popupManager->ShowPopup(PopupType::TryCharacter)->OnPopupHide.Connect(this, [this](auto*) {
            Update();
        });
    }

    Ref<Button> chest;
    Ref<Skeleton> chestAnimation;
    Ref<Label> chestLabel;
    Ref<SceneObject> chestAlert;
    Ref<SceneObject> star;  // the button that offers a fighter to try
    Ref<Image> starImage;
    bool isOpening = false;
};
REGISTER(ProposalMenuView)

// Base class of the buttons for game modes beside the campaign. The button shakes from time to time until the
// player has tried its mode.
class SideButtonView : public BaseScreenView {
    FIELDS(SideButtonView, BaseScreenView, newMark, firstCall)

    void OnEnable() override {
        Update();
        StartRoutine(ShakeWhileNew());
    }

protected:
    virtual bool IsNew() const = 0;
    virtual void Update() { newMark->SetActive(IsNew()); }
    // Selects the player's last fighter, and a random opponent.
    static void PickFighters() {
        constexpr int FIGHTERS_PER_TEAM = 3;
        Ref<ObjectsSpawner> spawner = levelsManager->ObjectsSpawner();
        levelsManager->FirstSelectedCharacter =
            spawner->GetCharacterOrAnother(statisticsManager->LastCharacterNameType());
        levelsManager->SecondSelectedCharacter =
            spawner->GetCharacterOrAnother(Random().Element(spawner->CharactersNameTypes()));
        levelsManager->FirstSelectedCount = levelsManager->SecondSelectedCount = FIGHTERS_PER_TEAM;
        levelsManager->SelectedPlace = LocationType::None;
        levelsManager->SelectedWeapon = WeaponType::None;
    }

private:
    // With different values of firstCall, the buttons take turns.
    Routine ShakeWhileNew() {
        constexpr float APART = 12, SECONDS = 0.7f, DEGREES = 7;
        for (co_await Seconds(firstCall);; co_await Seconds(APART)) {
            if (!IsNew()) continue;
            SceneObject* button = &Object();
            Tween::Punch(this, SECONDS, [button](float angle) { button->SetLocalAngle(angle); }, DEGREES);
        }
    }

    Ref<SceneObject> newMark;
    float firstCall = 6;  // seconds until the button first shakes
};
DEFINE_FIELDS(SideButtonView)

class TwoPlayersButtonView : public SideButtonView {
    FIELDS(TwoPlayersButtonView, SideButtonView)
    CALLS(TwoPlayersButtonView, Choose)

private:
    // The mode is new until the first duel for two players, or until the player has played many matches: by
    // then, they probably have nobody to play with.
    bool IsNew() const override {
        constexpr int LONG = 40;  // matches
        return statisticsManager->MatchesCountVSHuman() == 0 && statisticsManager->MatchesCount() < LONG;
    }
    // Keeps both fighters if the last match was for two players, otherwise picks new ones.
    void Choose() {
        if (gameManager->CurrentGameType != GameType::VSHuman) PickFighters();
        popupManager->ShowPopup(PopupType::LiveOpsEntrance);
    }
};
REGISTER(TwoPlayersButtonView)

// Starts a side show. The button offers a different one from time to time.
class ModeButtonView : public SideButtonView {
    FIELDS(ModeButtonView, SideButtonView, icon, titleLabel)
    CALLS(ModeButtonView, Begin, ShowNext)

    void OnEnable() override {
        if (CurrentShow().mode == GameType::None) ShowNext();
        // After a side show, offer the same one again.
        const std::vector<GameType> shows = Offers()->ModesCombinedInMultipleModesButton();
        const auto last = std::find(shows.begin(), shows.end(),
                                    std::exchange(gameManager->LastStartedMode, GameType::None));
        if (last != shows.end()) Offers()->SetModeForMultipleModesButton(int(last - shows.begin()));
        Subscribe(ProposalManager::OnCurrentModeButtonIndexChanged, [this] { Update(); });
        SideButtonView::OnEnable();
    }

private:
    static ModeButtonInfo CurrentShow() { return Offers()->CurrentModeButtonInfo(); }
    bool IsNew() const override { return statisticsManager->HighScore(CurrentShow().mode) == 0; }
    void Update() override {
        SideButtonView::Update();
        icon->SetPiece(CurrentShow().iconName);
        titleLabel->SetKey(CurrentShow().modeTitleKey);
    }

    // Offers the next side show at once.
    void ShowNext() { Offers()->SetNextModeForMultipleModesButton(); }
    void Begin() {
        PickFighters();
        gameManager->StartMode(CurrentShow().mode);
    }

    Ref<Image> icon;
    Ref<Label> titleLabel;
};
REGISTER(ModeButtonView)
