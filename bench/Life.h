#pragma once
// Somebody who plays the campaign, and its side shows, as people do: quick one evening and slow the next, now
// by the large button and now by the small arrow, with taps in flight, abilities, purchases and detours, and
// now and then he closes the game in the middle, or it is killed. An Onlooker sits beside him. He himself
// complains when he
// - sees nobody act, struck or killed for more than 7 s of a duel,
// - finds nothing that leads on, or a match without an end,
// - stands in another duel than the one that should follow, or with more or fewer than stood before,
// - has less than was his before, and hasn't bought anything,
// - still hears a duel in the menu.

#include <map>
#include <string>
#include <vector>

#include "Onlooker.h"
#include "Thrower.h"
#include "engine/core/Json.h"
#include "engine/core/Random.h"
#include "game/characters/CharacterNameType.h"

class Life : public Referable {
public:
    Life(std::string profile, std::uint64_t seed) : profile(std::move(profile)), whim(seed) {}
    ~Life() override;

    void Play(int duels);  // until so many more are over, or he can't go on

    Person person{"somebody", 5, 0.4f, 1.2f, 0.5f, 0.3f};

    // --- What he has seen.
    std::vector<std::string> complaints;
    int duels = 0, won = 0;
    int laps = 0;  // through the whole campaign
    int closed = 0, killed = 0;
    double seconds = 0;                 // played
    double longestWait = 0;             // for somebody to act
    std::map<int, int> begun;           // stages, by world
    std::map<std::string, int> played;  // matches, by kind
    // Where he fights in the campaign, and with how many of whom.
    struct Place {
        int stage = -1, duel = 0, team = 0;  // the stage through all worlds; none at first
        CharacterNameType leader{};
    } here;

private:
    // One evening's mood.
    struct Mood {
        float haste = 1;         // seconds before he presses
        float aimSeconds = 1;    // that he pulls
        float curiosity = 0.1f;  // how often he presses something else
        float taps = 0.5f, tricks = 0.3f;
    };

    void Start();
    void Stop(bool isKilled);
    void Pass(double time);
    void Watch();
    void Complain(const std::string& what);
    std::string Where() const;

    void Throw(Level& match);
    void WaitForTap(Level& match);
    void Touch(Vector2 from, Vector2 to, float time);
    void UseTrick();
    bool PressSomething();
    bool LeadsOn(const std::string& path) const;
    bool SeeAdvertThrough();

    int Wealth() const;
    void CheckBooks();
    void CheckSounds();
    void BeginDuel();
    void EndDuel(bool isWon);

    const std::string profile;
    RandomSource whim;
    Mood mood;
    bool isRunning = false, isStuck = false;
    double lastAct = 0, lastNews = 0, calmSince = 0, begunAt = 0;
    double longestNow = 0;  // the running wait, and where it became too long
    std::string waitedAt;
    int lastShots = 0, richest = 0;
    int losses = 0;   // at the stage where he is
    float error = 0;  // of what he thinks the right angle to be, in degrees
    std::string lastLook, lastPressed;
    Place next;
    bool isStartingAgain = false;  // with the first duel of the stage
    Ref<Level> match;
    std::unique_ptr<Onlooker> onlooker;  // of this evening
};
