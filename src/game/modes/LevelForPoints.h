#pragma once
// A show for points: one shooter, what the player's cast throws, and a record to beat. Once in a while a box
// turns up in it, which holds coins and something heavy to throw.

#include "game/WeaponType.h"
#include "game/match/Level.h"

class MisteryBox;

class LevelForPoints : public Level {
public:
    FIELDS(LevelForPoints, Level, availableWeapons, keepsWeapon, secondsOfBow, secondsBetweenShots,
           heightOfPicture, secondsOfRow, coinsPerPoint, coinsForRecord, misteryBoxBlueprint, giftWeapons,
           giftShots, giftCoins)
    void Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) override;
    WeaponType CreateWeapon(const Ref<Character>& character, WeaponType type) override;
    WeaponType CurrentWeaponType() override;
    void IncreaseScore(int value) override;
    void WeaponReparent(const Ref<WeaponGeneral>& weapon) override;
    void Aimed(float) override {}  // all that matters is in the picture
    bool IsDuel() const override { return false; }

    // Those that the show allows and the player has; his shooter's own when that leaves none.
    std::vector<WeaponType> AvailableWeapons() const;
    int Score() const { return score; }
    bool IsNewRecord() const { return score > numbers.record; }
    int Prize() const;            // coins, when it is over
    float EdgeOfPicture() const;  // from its middle
    Ref<MisteryBox> Box() const { return misteryBox; }
    void RemoveBox();

    bool IsEncoreWanted = false;  // the same once more, as soon as it is over

protected:
    Routine CameraMove() override { co_return; }
    void OpenPicture(float seconds);  // from the shooter to all of the show
    void DropBox(float x);            // when one is due
    Routine ShowBox(float x);         // for a moment, in which there is nothing else to shoot at
    virtual void BoxStruck() {}
    virtual Routine AfterOffer() { co_return; }
    void CloseShow(bool isWon);  // the shooter takes his bow, and the result is told

private:
    Routine OfferBox();
    void OpenGift();

    std::vector<WeaponType> availableWeapons;
    bool keepsWeapon = false;  // until it has hit: each flies along its own path, and that wants to be learnt
    float secondsOfBow = 2;
    // So soon the next weapon is at hand, whatever still flies; 0: when all of it has come down.
    float secondsBetweenShots = 0;
    float heightOfPicture = 1180;
    float secondsOfRow = 3;  // between two hits that count as one run
    int coinsPerPoint = 0, coinsForRecord = 0;
    Ref<MisteryBox> misteryBoxBlueprint;
    std::vector<WeaponType> giftWeapons;  // one of them is in the box, for so many shots
    int giftShots = 5, giftCoins = 100;

    int score = 0, hitsInARow = 0;
    WeaponType kept = WeaponType::None;
    int scoreOfKept = 0;  // when it was drawn
    double lastHit = -INFINITE;
    Ref<MisteryBox> misteryBox;
    RoutineHandle offering;  // what is in it
    WeaponType gift = WeaponType::None;
    int giftShotsLeft = 0;
};
