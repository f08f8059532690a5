#include "game/modes/LevelForPoints.h"

#include "engine/core/Random.h"
#include "game/characters/Character.h"
#include "game/match/IGameScreen.h"
#include "game/weapons/ArrowDragger.h"
#include "game/world/CameraController.h"

UNNAMED(LevelForPoints)

void LevelForPoints::Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) {
    Level::Init(spawner, controller);
    for (const Ref<Character>& shooter : ActiveCharacters()) {
        shooter->IsInvinsible = true;
        shooter->UpdateColliders();
    }
}

std::vector<WeaponType> LevelForPoints::AvailableWeapons() const {
    std::vector<WeaponType> weapons;
    for (WeaponType type : availableWeapons)
        if (std::find(numbers.weapons.begin(), numbers.weapons.end(), type) != numbers.weapons.end())
            weapons.push_back(type);
    if (weapons.empty() && ActiveCharacter()) weapons = ActiveCharacter()->AvailableWeapons();
    return weapons;
}

WeaponType LevelForPoints::CurrentWeaponType() {
    const std::vector<WeaponType> weapons = AvailableWeapons();
    return weapons.empty() ? WeaponType::None : Random().Element(weapons);
}

WeaponType LevelForPoints::CreateWeapon(const Ref<Character>& character, WeaponType type) {
    IGameScreen* screen = GameScreen();
    if (screen) screen->ShowWeapons(false);
    type = Level::CreateWeapon(character, type);
    if (screen && type != WeaponType::None) screen->SetFirstWeapon(type);
    return type;
}

void LevelForPoints::IncreaseScore(int value) {
    score += value;
    Level::IncreaseScore(value);
}

void LevelForPoints::WeaponReparent(const Ref<WeaponGeneral>& weapon) {
    Level::WeaponReparent(weapon);
    if (secondsBetweenShots > 0) TurnFinished(secondsBetweenShots);
}

void LevelForPoints::CloseShow() {
    constexpr float CLOSER_SECONDS = 1.5f;
    if (IsLevelFinished) return;
    IsFirstTeamWin = score > numbers.record;
    Finish();
    ArrowDragger->CancelTouch();
    ArrowDragger->SetIsDraggingEnabled(false);
    Ref<Character> shooter = ActiveCharacter();
    if (shooter->IsDead())
        NavigateToCharacter(shooter, CLOSER_SECONDS);
    else if (IsFirstTeamWin)
        shooter->PlayRandomizedWinAnimation();
    else
        shooter->PlayIdleAnimation();
    NavigateToCharacter(shooter, CLOSER_SECONDS);
    CameraController->SetOrthographicSize(cameraSettings.minOrthoGraphicSizeResults, CLOSER_SECONDS);
    StartRoutine([this, shooter]() -> Routine {
        co_await Seconds(secondsOfBow);
        EndLevel(shooter);
    });
}
