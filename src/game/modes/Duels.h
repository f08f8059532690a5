#pragma once
// The duel modes: player against computer, two players, computer against computer, and a single finishing
// scene.

#include "game/match/Level.h"
#include "game/world/FloorSettings.h"

enum class AimType : int;

// A computer player's throw: it waits, aims, waits again and lets go.
class ComputerShot {
public:
    // Does nothing if this team's throw is already being prepared.
    void Begin(Level& level, std::function<void()> aim);
    // Aims for the active fighter, and gives the same angle and speed to all who throw with him.
    static void Aim(Level& level, float hitProbability, bool autoActivation, AimType aimType);

private:
    RoutineHandle running;
    int side = 0;  // number of the team that throws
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

// Against the computer, on flat ground. All fighters have the health of their blueprints.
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

// Two players at one device.
class LevelVSHuman : public Level {
public:
    LevelVSHuman();
    FIELDS(LevelVSHuman, Level, firstHealth, secondHealth, maxShift)
    void EnableDragging() override;
    std::vector<Ref<CharacterBase>> CreateBaseCharacter(bool flipped, const Ref<Character>& selectedCharacter,
                                                        int count, float forcedHealth) override;

protected:
    Vector3 LeftArcherPosition() override;
    Vector3 RightArcherPosition() override;

private:
    // Health of each fighter. The second thrower has more, or he would lose two duels in three.
    float firstHealth = 0, secondHealth = 0;
    // How far, at most, each team may stand from its usual place, towards the middle or away from it. The
    // distance changes with every duel, so that players can't repeat a throw that they know.
    float maxShift = 0;
    const float aside;  // -1 to 1, times maxShift: the shift in this duel
};

// The computer plays both teams.
class LevelComputerVsComputer : public Level {
public:
    FIELDS(LevelComputerVsComputer, Level)
    void Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) override;
    void EnableDragging() override;

private:
    void Shooting();
    ComputerShot shot;
};

// Shows a finishing scene. It begins with an opponent who waits to be finished off. The space key or a click
// throws a weapon that hits; a weapon that was selected for the scene is thrown at once. The match never ends
// by itself.
class LevelFatalities : public Level {
public:
    FIELDS(LevelFatalities, Level)
    void Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) override;
    void SwitchActiveArcher() override;
    void EnableDragging() override;
    void EndLevel(const Ref<CharacterBase>&) override {}
    void OnFrame() override;

protected:
    void ReportDecision() override {}
    void CustomGUI_OnDebugGUI() override;

private:
    void MakeFatalityTarget(const Ref<Character>& target);
    void ShootEnemy();

    bool canShoot = false, hasShot = false;  // in this turn
    bool isAiming = false, isWeaponPicked = false;
};
