#pragma once
// A show for points: one shooter, what the player's cast throws, and a record to beat. It is won by a new
// record.

#include "game/match/Level.h"

class LevelForPoints : public Level {
public:
    FIELDS(LevelForPoints, Level, availableWeapons, secondsOfBow, secondsBetweenShots)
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

protected:
    Routine CameraMove() override { co_return; }
    void CloseShow();  // the shooter takes his bow, and the result is told

private:
    std::vector<WeaponType> availableWeapons;
    float secondsOfBow = 4;
    // So soon the next weapon is at hand, whatever still flies; 0: when all of it has come down.
    float secondsBetweenShots = 0;
    int score = 0;
};
