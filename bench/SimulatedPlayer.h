#pragma once
// Simulates a person who plays the campaign and the side shows (shooting fruit, birds and zombies): fast in
// one session and slow in the next. The player presses main buttons and small ones, taps weapons in flight,
// uses abilities and buys things. Now and then the player quits, or the game is killed. A DuelChecker checks
// the duels. SimulatedPlayer itself complains if
// - nobody acts, is hit or dies for more than 7 s of a duel,
// - no button leads on, or a match doesn't end,
// - the wrong duel follows, or the team has more or fewer fighters than survived the last one,
// - coins are missing that weren't spent,
// - sounds of a duel still play in the menu.

#include <map>
#include <string>
#include <vector>

#include "DuelChecker.h"
#include "SimulatedThrower.h"
#include "engine/core/Json.h"
#include "engine/core/Random.h"
#include "game/characters/CharacterNameType.h"

class SimulatedPlayer : public Referable {
public:
    SimulatedPlayer(std::string profile, std::uint64_t seed)
        : profile(std::move(profile)), randomSource(seed) {}
    ~SimulatedPlayer() override;

    void Play(int duels);  // until this many more duels have begun, or no button leads on

    PlayerSkill playerSkill{"somebody", 5, 0.4f, 1.2f, 0.5f, 0.3f};

    // --- Results.
    std::vector<std::string> complaints;
    int duels = 0, won = 0;
    int laps = 0;  // through the whole campaign
    int closed = 0, killed = 0;
    double seconds = 0;                        // played
    double longestWait = 0;                    // seconds in which nobody acted
    std::map<int, int> stagesBegun;            // by world
    std::map<std::string, int> matchesPlayed;  // by game mode
    // The player's current duel in the campaign, and the team.
    struct Place {
        // stage: counted through all worlds; -1: none yet. team: number of fighters; 0: unknown.
        int stage = -1, duel = 0, team = 0;
        CharacterNameType leader{};
    } currentDuel;

private:
    // How the player behaves in this session.
    struct Mood {
        float reactionSeconds = 1;  // seconds before pressing a button
        float aimSeconds = 1;       // seconds of dragging
        float curiosity = 0.1f;     // chance to press a button that doesn't lead on
        float tapChance = 0.5f, abilityChance = 0.3f;
    };

    void Start();
    void Stop(bool isKilled);
    void WaitSeconds(double time);
    void Watch();
    void Complain(const std::string& what);
    std::string DescribeState() const;

    void Throw(Level& match);
    void WaitForTap(Level& match);
    void Touch(Vector2 from, Vector2 to, float time);
    void UseAbility();
    bool PressRandomButton();
    bool IsProgressButton(const std::string& path) const;
    bool CloseOverlay();

    int EarnedCoins() const;
    void CheckCoins();
    void CheckSounds();
    void BeginDuel();
    void EndDuel(bool isWon);

    const std::string profile;
    RandomSource randomSource;
    Mood mood;
    bool isRunning = false, isStuck = false;
    double lastActionTime = 0, lastScreenChange = 0, inMenuSince = 0, matchStartTime = 0;
    double currentWait = 0;  // seconds since anybody acted; if too many, longWaitState is set
    std::string longWaitState;
    int lastShots = 0, lastEarnedCoins = 0;
    int losses = 0;   // in the current stage
    float error = 0;  // degrees by which the player misjudges the angle
    std::string lastScreenState, lastPressed;
    Place expectedDuel;
    bool isStartingAgain = false;  // the stage starts again with its first duel
    Ref<Level> match;
    std::unique_ptr<DuelChecker> duelChecker;  // of this session
};
