#pragma once
// A show for points: one shooter, what the player's cast throws, and a record to beat. It is won by a new
// record.

#include "game/match/Level.h"

class LevelForPoints : public Level {
public:
    FIELDS(LevelForPoints, Level, availableWeapons, secondsOfBow)
    void Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) override;
    WeaponType CreateWeapon(const Ref<Character>& character, WeaponType type) override;
    WeaponType CurrentWeaponType() override;
    void IncreaseScore(int value) override;
    bool IsDuel() const override { return false; }

    // Those that the show allows and the player has; his shooter's own when that leaves none.
    std::vector<WeaponType> AvailableWeapons() const;
    int Score() const { return score; }

protected:
    void CloseShow();  // the shooter takes his bow, and the result is told

private:
    std::vector<WeaponType> availableWeapons;
    float secondsOfBow = 4;
    int score = 0;
};
