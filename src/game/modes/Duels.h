#pragma once
// The kinds of duel: against the computer, between two people, between two computers, and the one that is
// only a finishing scene.

#include "game/match/Level.h"
#include "game/world/FloorSettings.h"

enum class AimType : int;

// What the computer does in its turn: it waits, aims, waits again and lets go.
class ComputerShot {
public:
    // Once a turn; later calls do nothing until the weapon has left.
    void Begin(Level& level, std::function<void()> aim);
    // Gives the aim of the one in the middle to all who shoot, each with its own way to the target.
    static void Aim(Level& level, float hitProbability, bool autoActivation, AimType aimType);

private:
    RoutineHandle running;
    int side = 0;  // whose shot it is
};

// The campaign's duel.
class LevelVSComputer : public Level {
public:
    FIELDS(LevelVSComputer, Level, playerHealthPercentForLoseInEasyMatches)
    void Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) override;
    void EnableDragging() override;
    void SwitchActiveArcher() override;

private:
    void EnemyShooting();

    int playerHealthPercentForLoseInEasyMatches = 60;
    ComputerShot shot;
};

// Against the computer, on plain ground, with the health that each fighter has by nature.
class LevelTournament : public LevelVSComputer {
public:
    FIELDS(LevelTournament, LevelVSComputer)
    const std::vector<FloorSettings>& LevelFloorSettings() const override {
        static const std::vector<FloorSettings> none;
        return none;
    }
    std::vector<Ref<CharacterBase>> CreateBaseCharacter(bool flipped, const Ref<Character>& selectedCharacter,
                                                        int count, float forcedHealth) override;
};

// Two people at one device.
class LevelVSHuman : public Level {
public:
    LevelVSHuman();
    FIELDS(LevelVSHuman, Level, firstHealth, secondHealth, mostAside)
    void EnableDragging() override;
    std::vector<Ref<CharacterBase>> CreateBaseCharacter(bool flipped, const Ref<Character>& selectedCharacter,
                                                        int count, float forcedHealth) override;

protected:
    Vector3 LeftArcherPosition() override;
    Vector3 RightArcherPosition() override;

private:
    // Of each fighter. Whoever throws second has more, or he would lose two duels in three.
    float firstHealth = 0, secondHealth = 0;
    // How much nearer to the middle than elsewhere, or further from it, both sides may stand. Each duel has a
    // distance of its own, or both would know the throw.
    float mostAside = 0;
    const float aside;  // this time: a part of that
};

// Plays a stage by itself.
class LevelComputerVsComputer : public Level {
public:
    FIELDS(LevelComputerVsComputer, Level)
    void Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) override;
    void EnableDragging() override;

private:
    void Shooting();
    ComputerShot shot;
};

// Begins with an opponent who waits to be finished off. Each press of the space key or of the pointer sends a
// shot that hits; a weapon that was picked for it flies at once. It ends only when somebody leaves it.
class LevelFatalities : public Level {
public:
    FIELDS(LevelFatalities, Level)
    void Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) override;
    void SwitchActiveArcher() override;
    void EnableDragging() override;
    void EndLevel(const Ref<CharacterBase>&) override {}
    void OnFrame() override;

protected:
    void TellDecision() override {}
    void CustomGUI_OnDebugGUI() override;

private:
    void HoldOpponent(const Ref<Character>& target);
    void ShootEnemy();

    bool canShoot = false, hasShot = false;  // in this turn
    bool isAiming = false, isWeaponPicked = false;
};
