#pragma once
// Who is who in a match: two teams, one of which acts. Team 1 stands on the left, team 2 on the right.

#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Ref.h"
#include "game/world/LevelCameraSettings.h"

class Character;
class CharacterBase;
class CharacterPlacer;

ENUM(FatalityState, None = 0, FinishHimScreen = 1, FatalityOrKill = 2)

class Teams {
public:
    using CharacterList = std::vector<Ref<Character>>;
    static constexpr float REACH = 1700;  // units that every weapon flies: both sides stay within

    // Lists are in the order of the team. Who waits to be finished off counts as alive.
    const CharacterList& ActiveCharacters() const { return Acting().characters; }
    const CharacterList& InactiveCharacters() const { return Waiting().characters; }
    CharacterList AliveActiveCharacters() const;    // without the frozen
    CharacterList AliveInactiveCharacters() const;  // the frozen too
    CharacterList AliveFirstCharacters() const { return AliveCharacters(1); }
    CharacterList AliveSecondCharacters() const { return AliveCharacters(2); }
    CharacterList AliveFrozenCharacters() const;  // of the acting team, alive or not
    CharacterList ShootingActiveCharacters() const;
    bool IsFatalityExecutingReady() const;
    Ref<Character> ActiveCharacter() const;
    Ref<Character> InactiveCharacter() const { return Waiting().center; }
    Ref<Character> AimTargetCharacter() const { return Waiting().center; }
    Ref<Character> ActiveShootingCharacter() const;
    Ref<Character> ActiveTeamCharacterAny() const;
    Ref<Character> SecondTeamCharacterAny() const;
    Ref<Character> CharacterFirst() const;                                       // first living one of team 1
    Ref<Character> CharacterSecond() const;                                      // of team 2
    static Ref<Character> Nearest(const CharacterList& characters, Vector3 to);  // the first of equals

    float InActiveCharactersHealthSum() const { return HealthSum(Waiting()); }
    float FirstCharactersHealthSum() const { return HealthSum(Team(1)); }
    float SecondCharactersHealthSum() const { return HealthSum(Team(2)); }
    float FirstCharactersMaxHealthSum() const { return MaxHealthSum(Team(1)); }
    float SecondCharactersMaxHealthSum() const { return MaxHealthSum(Team(2)); }

    bool HasInactiveFinishHim() const { return bool(GetFinishHimCharacter()); }
    Ref<Character> GetFinishHimCharacter() const;
    bool IsAnyFinishHim() const;
    bool IsDown(int number) const;  // it had fighters, and none is left
    bool IsAllTeamArchersDefeated(const Ref<const CharacterBase>& character) const;
    bool IsActiveFirstTeam() const { return numberPlayer == 1; }
    int NumberPlayer() const { return numberPlayer; }
    bool IsFirstTeamCharacter(const Ref<const CharacterBase>& character) const {
        return TeamOf(character) == 1;
    }
    bool IsSecondTeamCharacter(const Ref<const CharacterBase>& character) const {
        return TeamOf(character) == 2;
    }
    const CharacterList& SideOf(const Ref<const CharacterBase>& character) const {  // himself too
        return Team(IsFirstTeamCharacter(character) ? 1 : 2).characters;
    }
    bool IsActing(const Ref<const CharacterBase>& character) const {
        return TeamOf(character) == numberPlayer;
    }
    bool IsDeadBody(const Ref<const CharacterBase>& character) const;
    bool IsFatalityTarget(const Ref<const CharacterBase>& character) const;
    int SidesPlayedHere() const;  // by somebody at this device
    // Played by somebody at this device, against nobody else at it: no one cheers when he falls.
    bool IsMourned(const Ref<Character>& fallen) const;

    // Where the formation stands, not who is left of it.
    Vector2 GetOriginPosition(const Ref<const CharacterBase>& character) const;
    Vector2 GetOriginPosition(bool isFirstTeam) const { return Team(isFirstTeam ? 1 : 2).origin; }
    Vector2 GetOriginPosition(const void*) const = delete;  // would be taken for a team
    float PlaceOfHeld() const;                              // x, of who waits to be finished off
    // x, of the nearest who still stands against him; if nobody does, of their formation.
    float PlaceOfNearestOpponent(const CharacterBase& fighter) const;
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
    const TeamState& Acting() const { return Team(numberPlayer); }
    const TeamState& Waiting() const { return Team(3 - numberPlayer); }
    int TeamOf(const Ref<const CharacterBase>& character) const;  // 0 for strangers
    CharacterList AliveCharacters(int number) const;
    static float HealthSum(const TeamState& team);
    static float MaxHealthSum(const TeamState& team);
    Ref<Character> ClosestToOrigin(const CharacterList& characters) const;
    // Of the winners, the one in the middle of the front.
    static Ref<Character> CalculateFatalityExecutorCharacter(const CharacterList& winners);

    TeamState sides[2];
    int numberPlayer = 1;  // whose turn it is
    CharacterList deadCharacters;
    // The last one of the beaten side is held, and one of the others is to finish him off.
    Ref<CharacterBase> fatalityTarget;
    Ref<Character> fatalityExecutor;
    ::FatalityState fatalityState = ::FatalityState::None;
};
