#pragma once
// The two teams of a match, and which of them is active. Team 1 stands on the left, team 2 on the right.

#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Ref.h"
#include "game/world/LevelCameraSettings.h"

class Character;
class CharacterBase;
class CharacterPlacer;

// FinishHimScreen: the winner has the finishing throw. FatalityOrKill: it has missed.
ENUM(FatalityState, None = 0, FinishHimScreen = 1, FatalityOrKill = 2)

class Teams {
public:
    using CharacterList = std::vector<Ref<Character>>;
    static constexpr float REACH = 1700;  // distance that every weapon can fly; the teams stay within it

    // Lists are in the team's order. A fighter who waits to be finished off counts as alive. TeamMembersOf
    // includes the fighter himself.
    const CharacterList& ActiveCharacters() const { return ActiveTeam().characters; }
    const CharacterList& InactiveCharacters() const { return InactiveTeam().characters; }
    CharacterList AliveActiveCharacters() const;    // without the frozen
    CharacterList AliveInactiveCharacters() const;  // including the frozen
    CharacterList AliveFirstCharacters() const { return AliveCharacters(1); }
    CharacterList AliveSecondCharacters() const { return AliveCharacters(2); }
    CharacterList AliveFrozenCharacters() const;  // of the active team, dead or alive
    CharacterList ShootingActiveCharacters() const;
    bool IsFatalityExecutingReady() const;  // true in the turn of the finishing throw
    Ref<Character> ActiveCharacter() const;
    Ref<Character> InactiveCharacter() const { return InactiveTeam().center; }
    Ref<Character> AimTargetCharacter() const { return InactiveTeam().center; }
    Ref<Character> ActiveShootingCharacter() const;
    Ref<Character> ActiveTeamCharacterAny() const;
    Ref<Character> SecondTeamCharacterAny() const;
    Ref<Character> CharacterFirst() const;                                       // first living one of team 1
    Ref<Character> CharacterSecond() const;                                      // first living one of team 2
    static Ref<Character> Nearest(const CharacterList& characters, Vector3 to);  // if equally near, the first

    float InActiveCharactersHealthSum() const { return HealthSum(InactiveTeam()); }
    float FirstCharactersHealthSum() const { return HealthSum(Team(1)); }
    float SecondCharactersHealthSum() const { return HealthSum(Team(2)); }
    float FirstCharactersMaxHealthSum() const { return MaxHealthSum(Team(1)); }
    float SecondCharactersMaxHealthSum() const { return MaxHealthSum(Team(2)); }

    bool HasInactiveFinishHim() const { return bool(GetFinishHimCharacter()); }
    Ref<Character> GetFinishHimCharacter() const;
    bool IsAnyFinishHim() const;
    bool IsDefeated(int number) const;  // it had fighters, and none is left
    bool IsAllTeamArchersDefeated(const Ref<const CharacterBase>& character) const;
    bool IsActiveFirstTeam() const { return numberPlayer == 1; }
    int ActiveTeamNumber() const { return numberPlayer; }
    bool IsFirstTeamCharacter(const Ref<const CharacterBase>& character) const {
        return TeamNumberOf(character) == 1;
    }
    bool IsSecondTeamCharacter(const Ref<const CharacterBase>& character) const {
        return TeamNumberOf(character) == 2;
    }
    const CharacterList& TeamMembersOf(const Ref<const CharacterBase>& character) const {
        return Team(IsFirstTeamCharacter(character) ? 1 : 2).characters;
    }
    bool IsInActiveTeam(const Ref<const CharacterBase>& character) const {
        return TeamNumberOf(character) == numberPlayer;
    }
    bool IsDeadBody(const Ref<const CharacterBase>& character) const;
    bool IsFatalityTarget(const Ref<const CharacterBase>& character) const;
    int LocalPlayerCount() const;  // how many teams are played by people at this device
    // True if the fallen fighter belongs to the only person at this device: then the crowd doesn't cheer.
    bool IsOnlyPlayersFighter(const Ref<Character>& fallen) const;

    // Position of the formation, no matter who is left of it.
    Vector2 GetOriginPosition(const Ref<const CharacterBase>& character) const;
    Vector2 GetOriginPosition(bool isFirstTeam) const { return Team(isFirstTeam ? 1 : 2).origin; }
    Vector2 GetOriginPosition(const void*) const = delete;  // a pointer would convert to the bool above
    float FatalityTargetX() const;                          // x for the fighter who waits to be finished off
    // x of the nearest opponent still alive; if there is none, of the opponents' formation.
    float NearestOpponentX(const CharacterBase& fighter) const;
    void UpdateCenterCharacters();

    struct TeamState {
        CharacterList characters;
        std::vector<Ref<CharacterPlacer>> placers;
        int placerIndex = 0;
        Vector2 origin{0};  // of the formation
        Ref<Character> center;
        DimensionBounds bounds;
    };
    TeamState& Team(int number) { return sides[number - 1]; }
    const TeamState& Team(int number) const { return sides[number - 1]; }
    const TeamState& ActiveTeam() const { return Team(numberPlayer); }
    const TeamState& InactiveTeam() const { return Team(3 - numberPlayer); }
    int TeamNumberOf(const Ref<const CharacterBase>& character) const;  // 0 if in neither team
    CharacterList AliveCharacters(int number) const;
    static float HealthSum(const TeamState& team);
    static float MaxHealthSum(const TeamState& team);
    Ref<Character> ClosestToOrigin(const CharacterList& characters) const;
    // Returns the winner in the middle of the front row, who makes the finishing throw.
    static Ref<Character> CalculateFatalityExecutorCharacter(const CharacterList& winners);

    TeamState sides[2];
    int numberPlayer = 1;  // the active team: 1 or 2
    CharacterList deadCharacters;
    // The last fighter of the losing team, who waits to be finished off, and the winner who is to do it.
    Ref<CharacterBase> fatalityTarget;
    Ref<Character> fatalityExecutor;
    ::FatalityState fatalityState = ::FatalityState::None;
};
