#pragma once
// Base class of the side shows: game modes that are played for points and a record instead of against an
// opponent. A mystery box with coins and a strong weapon may appear.

#include "game/WeaponType.h"
#include "game/match/Level.h"

class MisteryBox;

class LevelForPoints : public Level {
public:
    FIELDS(LevelForPoints, Level, availableWeapons, keepsWeapon, closingSeconds, secondsBetweenShots,
           viewHeight, streakSeconds, coinsPerPoint, coinsForRecord, misteryBoxBlueprint, giftWeapons,
           giftShots, giftCoins)
    void Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) override;
    WeaponType CreateWeapon(const Ref<Character>& character, WeaponType type) override;
    WeaponType CurrentWeaponType() override;
    void IncreaseScore(int value) override;
    void WeaponReparent(const Ref<WeaponGeneral>& weapon) override;
    void MoveCameraForAim(float) override {}  // no camera move: everything is in view
    bool IsDuel() const override { return false; }

    // The weapons that the show allows and the player owns. If there are none, the thrower's own.
    std::vector<WeaponType> AvailableWeapons() const;
    int Score() const { return score; }
    bool IsNewRecord() const { return score > matchSettings.record; }
    int Prize() const;            // coins for the score, and for a new record
    float HalfViewWidth() const;  // world units
    Ref<MisteryBox> Box() const { return misteryBox; }
    void RemoveBox();

    bool IsReplayRequested = false;  // the player wants to play the same show again

protected:
    Routine CameraMove() override { co_return; }
    void ZoomOut(float seconds);      // zooms out until the whole show is in view
    void DropBox(float x);            // drops the mystery box, if one is due
    Routine DropBoxAndWait(float x);  // drops the box, and waits some seconds for a hit
    virtual void BoxStruck() {}
    virtual Routine AfterOffer() { co_return; }
    void CloseShow(bool isWon);  // the thrower cheers if the show was won; then comes the result

private:
    Routine OfferBox();
    void OpenGift();

    std::vector<WeaponType> availableWeapons;
    // If true, the thrower keeps a weapon until it has hit: players must learn how each weapon flies.
    bool keepsWeapon = false;
    float closingSeconds = 2;
    // Seconds until the next weapon is ready, even if others still fly. 0: only when all have landed.
    float secondsBetweenShots = 0;
    float viewHeight = 1180;
    float streakSeconds = 3;  // longest time between two hits of a streak
    int coinsPerPoint = 0, coinsForRecord = 0;
    Ref<MisteryBox> misteryBoxBlueprint;
    std::vector<WeaponType> giftWeapons;  // the box holds one of them, for giftShots throws
    int giftShots = 5, giftCoins = 100;

    int score = 0, hitsInARow = 0;
    WeaponType keptWeapon = WeaponType::None;
    int scoreWhenChosen = 0;  // the score when keptWeapon was chosen
    double lastHit = -INFINITE;
    Ref<MisteryBox> misteryBox;
    RoutineHandle offering;  // runs OfferBox
    WeaponType gift = WeaponType::None;
    int giftShotsLeft = 0;
};
