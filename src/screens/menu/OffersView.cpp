// What the menu offers beside the campaign: a free chest, a star on trial, the duel for two, and a show.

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
        Hear(Offers()->FreeChestTimer().OnTimerChanged, [this](int) {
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
        const bool isStar = offers->CurrentProposalMenu() == ProposalMenuType::TryNew &&
                            offers->IsTryCharacterAvailable() && stagesManager->IsCurrentWorldOpened();
        const bool isFree = offers->IsFreeChestAvailable();
        star->SetActive(isStar);
        if (isStar) Fighters::ShowHead(*starImage, offers->TryCharacter()->CurrentCharacter());
        chest->Object().SetActive(!isStar && offers->HasFreeChests());
        chest->SetInteractable(isFree);
        chestAlert->SetActive(isFree);
        if (isFree)
            chestLabel->SetKey("ui.start.free");
        else
            chestLabel->SetText(TimeLeft(int(std::ceil(offers->FreeChestTimer().TimerInSeconds()))));
    }

    // The coins are his at once; the rest is for the eye.
    void OpenChest() {
        constexpr int COINS = 120;
        if (isOpening || !Offers()->IsFreeChestAvailable()) return;
        isOpening = true;
        Offers()->TakeFreeChest(RewardsManager::Worth(COINS));
        chestAlert->SetActive(false);
        StartRoutine([this]() -> Routine {
            constexpr float OPENS = 0.3f, OPEN = 1.2f;  // seconds
            chestAnimation->Play(0, "open", false);
            Sounds::PlayAudioWithKey("chest_open");
            co_await Seconds(OPENS);
            BankView::SendCoins(chest->Object());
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
    Ref<SceneObject> chestAlert, star;
    Ref<Image> starImage;
    bool isOpening = false;
};
REGISTER(ProposalMenuView)

// The way to what is played beside the campaign. Whoever has never been there is called.
class SideButtonView : public BaseScreenView {
    FIELDS(SideButtonView, BaseScreenView, newMark, firstCall)

    void OnEnable() override {
        Update();
        StartRoutine(Call());
    }

protected:
    virtual bool IsNew() const = 0;
    virtual void Update() { newMark->SetActive(IsNew()); }
    // With whom he played last, against anybody.
    static void PickFighters() {
        constexpr int FRIENDS = 3;
        Ref<ObjectsSpawner> spawner = levelsManager->ObjectsSpawner();
        levelsManager->FirstSelectedCharacter =
            spawner->GetCharacterOrAnother(statisticsManager->LastCharacterNameType());
        levelsManager->SecondSelectedCharacter =
            spawner->GetCharacterOrAnother(Random().Element(spawner->CharactersNameTypes()));
        levelsManager->FirstSelectedCount = levelsManager->SecondSelectedCount = FRIENDS;
        levelsManager->SelectedPlace = LocationType::None;
        levelsManager->SelectedWeapon = WeaponType::None;
    }

private:
    // The buttons take turns.
    Routine Call() {
        constexpr float APART = 12, SECONDS = 0.7f, DEGREES = 7;
        for (co_await Seconds(firstCall);; co_await Seconds(APART)) {
            if (!IsNew()) continue;
            SceneObject* button = &Object();
            Tween::Punch(this, SECONDS, [button](float angle) { button->SetLocalAngle(angle); }, DEGREES);
        }
    }

    Ref<SceneObject> newMark;
    float firstCall = 6;  // seconds
};
UNNAMED(SideButtonView)

class TwoPlayersButtonView : public SideButtonView {
    FIELDS(TwoPlayersButtonView, SideButtonView)
    CALLS(TwoPlayersButtonView, Choose)

private:
    // Whoever has played so long alone has nobody beside him.
    bool IsNew() const override {
        constexpr int LONG = 40;  // matches
        return statisticsManager->MatchesCountVSHuman() == 0 && statisticsManager->MatchesCount() < LONG;
    }
    // Those two once more, or others.
    void Choose() {
        if (gameManager->CurrentGameType != GameType::VSHuman) PickFighters();
        popupManager->ShowPopup(PopupType::LiveOpsEntrance);
    }
};
REGISTER(TwoPlayersButtonView)

// The shows take turns on it.
class ModeButtonView : public SideButtonView {
    FIELDS(ModeButtonView, SideButtonView, icon, titleLabel)
    CALLS(ModeButtonView, Begin, LeafOn)

    void OnEnable() override {
        if (Show().mode == GameType::None) LeafOn();
        // Whoever comes back from a show finds it again.
        const std::vector<GameType> shows = Offers()->ModesCombinedInMultipleModesButton();
        const auto last =
            std::find(shows.begin(), shows.end(), std::exchange(gameManager->LastShow, GameType::None));
        if (last != shows.end()) Offers()->SetModeForMultipleModesButton(int(last - shows.begin()));
        Hear(ProposalManager::OnCurrentModeButtonIndexChanged, [this] { Update(); });
        SideButtonView::OnEnable();
    }

private:
    static ModeButtonInfo Show() { return Offers()->CurrentModeButtonInfo(); }
    bool IsNew() const override { return statisticsManager->HighScore(Show().mode) == 0; }
    void Update() override {
        SideButtonView::Update();
        icon->SetPiece(Show().iconName);
        titleLabel->SetKey(Show().modeTitleKey);
    }

    // To the next show, for who doesn't want to wait for it.
    void LeafOn() { Offers()->SetNextModeForMultipleModesButton(); }
    void Begin() {
        PickFighters();
        gameManager->StartShow(Show().mode);
    }

    Ref<Image> icon;
    Ref<Label> titleLabel;
};
REGISTER(ModeButtonView)
