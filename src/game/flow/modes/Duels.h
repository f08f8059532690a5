#pragma once
// The kinds of duel: against the computer, between two people, between two computers.

#include "game/flow/match/Level.h"

// What the computer does in its turn: it waits a second, aims, waits a second, lets go.
class ComputerShot {
public:
    // Once a turn; later calls do nothing until the weapon has left.
    void Begin(Level& level, std::function<void()> aim);
    void Done() { isBegun = false; }
    // Gives the aim of the one in the middle to all who shoot, each with its own way to the target.
    static void Aim(Level& level, float hitProbability, bool autoActivation, AimType aimType);

private:
    bool isBegun = false;
};

// The campaign's duel.
class LevelVSComputer : public Level {
public:
    static void Describe(Class<LevelVSComputer>& c);
    void Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) override;
    void EnableDragging() override;
    void ReleaseWeapon() override;

protected:
    void SendFirebaseLevelStartAnalytics() override;
    void SendFirebaseLevelEndAnalytics() override;

private:
    void EnemyShooting();

    int playerHealthPercentForLoseInEasyMatches = 60;
    ComputerShot shot;
};

// Two people at one device.
class LevelVSHuman : public Level {
public:
    static void Describe(Class<LevelVSHuman>& c);
    void EnableDragging() override;
    void EndLevel(const Ref<CharacterBase>& loserCharacter) override;

protected:
    void SendFirebaseLevelStartAnalytics() override;
    void SendFirebaseLevelEndAnalytics() override;
};

// Plays a stage by itself.
class LevelComputerVsComputer : public Level {
public:
    static void Describe(Class<LevelComputerVsComputer>& c);
    void Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) override;
    void EnableDragging() override;
    void ReleaseWeapon() override;

private:
    void Shooting();
    ComputerShot shot;
};
