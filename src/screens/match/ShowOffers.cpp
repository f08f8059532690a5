// What is offered in the middle of a show for points: to open a box that has been struck, and to stand up
// again after the zombies' meal.

#include "engine/scene/Resources.h"
#include "game/match/LevelsManager.h"
#include "game/modes/MisteryBox.h"
#include "game/modes/Zombies.h"
#include "ui/BaseKestrevPopup.h"

// Comes in the middle of the fight: whoever still pulls as it comes down hasn't answered.
class OfferInShow : public BaseKestrevPopup {
public:
    FIELDS(OfferInShow, BaseKestrevPopup)
    void OnEnable() override {
        constexpr float UNTIL_SEEN = 1;
        BaseKestrevPopup::OnEnable();
        mainCanvasGroup->interactable = false;
        Tween::Call(this, UNTIL_SEEN, [this] { mainCanvasGroup->interactable = !IsHiding(); }).RealTime();
    }
};
UNNAMED(OfferInShow)

class MisteryBoxPopup : public OfferInShow {
    FIELDS(MisteryBoxPopup, OfferInShow)
    CALLS(MisteryBoxPopup, Open, Decline)

    void OnAndroidBackButtonClicked() override {
        if (IsActivePopup()) Decline();
    }

private:
    Ref<LevelForPoints> Points() const { return levelsManager->CurrentLevel().As<LevelForPoints>(); }
    void Open() {
        if (Points() && Points()->Box()) Points()->Box()->GetAward();
        Hide();
    }
    void Decline() {
        if (Points()) Points()->RemoveBox();
        Hide();
    }
};
REGISTER(MisteryBoxPopup)

class ZombieRevivePopup : public OfferInShow {
    FIELDS(ZombieRevivePopup, OfferInShow, offer, noOffer)
    CALLS(ZombieRevivePopup, Revive, PlayAgain, Leave)

    void OnEnable() override {
        OfferInShow::OnEnable();
        const bool canRevive = Zombies() && Zombies()->CanRevive();
        offer->SetActive(canRevive);
        noOffer->SetActive(!canRevive);
    }
    void OnAndroidBackButtonClicked() override {
        if (IsActivePopup()) Leave();
    }

private:
    Ref<LevelZombies> Zombies() const { return levelsManager->CurrentLevel().As<LevelZombies>(); }
    void Revive() {
        ForVideo([this] {
            if (Zombies()) Zombies()->Revive();
            Hide();
        });
    }
    void PlayAgain() {
        if (Zombies()) Zombies()->IsEncoreWanted = true;
        Hide();
    }
    void Leave() { Hide(); }

    Ref<SceneObject> offer, noOffer;  // the ways on, with and without it
};
REGISTER(ZombieRevivePopup)
