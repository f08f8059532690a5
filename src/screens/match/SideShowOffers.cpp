// Offers in the middle of a side show: to open a mystery box that was hit, and to revive the team after
// the zombies have eaten it.

#include "engine/scene/Resources.h"
#include "game/match/LevelsManager.h"
#include "game/modes/MisteryBox.h"
#include "game/modes/Zombies.h"
#include "ui/BaseKestrevPopup.h"

class MisteryBoxPopup : public BaseKestrevPopup {
    FIELDS(MisteryBoxPopup, BaseKestrevPopup)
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

class ZombieRevivePopup : public BaseKestrevPopup {
    FIELDS(ZombieRevivePopup, BaseKestrevPopup, offer, noOffer)
    CALLS(ZombieRevivePopup, Revive, PlayAgain, Leave)

    void OnEnable() override {
        BaseKestrevPopup::OnEnable();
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
        if (Zombies()) Zombies()->IsReplayRequested = true;
        Hide();
    }
    void Leave() { Hide(); }

    Ref<SceneObject> offer, noOffer;  // buttons with and without the offer to revive
};
REGISTER(ZombieRevivePopup)
