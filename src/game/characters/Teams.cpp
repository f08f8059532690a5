/*
 * Answers questions about the two teams from the state kept in `sides`, `numberPlayer` and the
 * fatality fields: who is alive, who may shoot, who is nearest, who has lost. Filter and FirstOf
 * do the searching; they skip empty references and keep the team's order, and filtered lists are
 * built anew at each call. UpdateCenterCharacters is the one method here that changes state.
 * ActiveCharacter hands out the center it stored, which stays as it was until the next update,
 * even if that fighter has moved or fallen.
 */
#include "game/characters/Teams.h"

#include "game/characters/Character.h"

namespace {

using CharacterList = Teams::CharacterList;

// A fighter who waits to be finished off counts as alive, though he has no health left.
bool IsInPlay(const Ref<Character>& character) {
    return character->Health() > 0 || character->IsFinishHim;
}
bool WaitsForFinishing(const Ref<Character>& character) {
    return character->IsFinishHim;
}

template <class Test>
CharacterList Filter(const CharacterList& list, Test test) {
    CharacterList found;
    for (const Ref<Character>& character : list)
        if (character && test(character)) found.push_back(character);
    return found;
}

template <class Test>
Ref<Character> FirstOf(const CharacterList& list, Test test) {
    for (const Ref<Character>& character : list)
        if (character && test(character)) return character;
    return {};
}

// Compares addresses, so that a list of Ref<Character> can be searched for a Ref<const
// CharacterBase>. An empty item is never found, even if the list holds empty references.
template <class List, class Item>
bool Contains(const List& list, const Item& item) {
    return item &&
           std::any_of(list.begin(), list.end(), [&](const auto& one) { return one.Get() == item.Get(); });
}

Vector2 BodyOf(const Ref<Character>& character) {
    return Flat(character->BodyTransform()->Position());
}

// Reads each entry without a test, so the list must hold no empty references; an empty list gives
// an empty result. Of equally near fighters the first wins, because a later one must be strictly
// nearer.
Ref<Character> Closest(const CharacterList& characters, Vector2 origin) {
    Ref<Character> closest;
    float least = INFINITE;
    for (const Ref<Character>& character : characters) {
        const float distance = Distance(Vector3(origin, 0), character->BodyTransform()->Position());
        if (distance >= least) continue;
        least = distance;
        closest = character;
    }
    return closest;
}

// Returns the bounding box of the fighters' positions, at least one unit wide.
Rect BoxAround(const CharacterList& characters) {
    // The list must not be empty: its first fighter starts the box.
    Rect box = Rect::Around(BodyOf(characters.front()), Vector2(1));
    for (const Ref<Character>& character : characters) box.Add(BodyOf(character));
    return box;
}

}  // namespace

CharacterList Teams::AliveActiveCharacters() const {
    return Filter(ActiveCharacters(), [](const auto& c) { return IsInPlay(c) && !c->IsFrozen(); });
}
CharacterList Teams::AliveInactiveCharacters() const {
    // 3 - 1 is 2 and 3 - 2 is 1, so this is always the other team.
    return AliveCharacters(3 - numberPlayer);
}
CharacterList Teams::AliveCharacters(int number) const {
    return Filter(Team(number).characters, IsInPlay);
}
CharacterList Teams::AliveFrozenCharacters() const {
    return Filter(ActiveCharacters(), [](const auto& c) { return c->IsFrozen(); });
}

CharacterList Teams::ShootingActiveCharacters() const {
    return IsFatalityExecutingReady() ? CharacterList{fatalityExecutor} : AliveActiveCharacters();
}
// True only while the executor himself is in the active team, in play and not frozen; otherwise
// the usual rules for shooting apply. It must not ask ShootingActiveCharacters, which calls this
// method and would recurse endlessly.
bool Teams::IsFatalityExecutingReady() const {
    return fatalityState == ::FatalityState::FinishHimScreen &&
           Contains(AliveActiveCharacters(), fatalityExecutor);
}

Ref<Character> Teams::ActiveCharacter() const {
    return IsFatalityExecutingReady() ? fatalityExecutor : ActiveTeam().center;
}
Ref<Character> Teams::ActiveShootingCharacter() const {
    CharacterList shooting = ShootingActiveCharacters();
    return shooting.empty() ? Ref<Character>() : shooting.front();
}
Ref<Character> Teams::ActiveTeamCharacterAny() const {
    return ActiveCharacters().empty() ? Ref<Character>() : ActiveCharacters().front();
}
Ref<Character> Teams::SecondTeamCharacterAny() const {
    return Team(2).characters.empty() ? Ref<Character>() : Team(2).characters.front();
}
Ref<Character> Teams::CharacterFirst() const {
    return FirstOf(Team(1).characters, IsInPlay);
}
Ref<Character> Teams::CharacterSecond() const {
    return FirstOf(Team(2).characters, IsInPlay);
}

float Teams::HealthSum(const TeamState& team) {
    float sum = 0;
    for (const Ref<Character>& character : team.characters)
        if (character) sum += character->Health();
    return sum;
}
float Teams::MaxHealthSum(const TeamState& team) {
    float sum = 0;
    for (const Ref<Character>& character : team.characters)
        if (character) sum += character->MaxHealth();
    return sum;
}

bool Teams::IsDefeated(int number) const {
    return !Team(number).characters.empty() && AliveCharacters(number).empty();
}

Ref<Character> Teams::GetFinishHimCharacter() const {
    return FirstOf(InactiveCharacters(), WaitsForFinishing);
}
bool Teams::IsAnyFinishHim() const {
    return HasInactiveFinishHim() || FirstOf(ActiveCharacters(), WaitsForFinishing);
}

int Teams::TeamNumberOf(const Ref<const CharacterBase>& character) const {
    for (int number : {1, 2})
        if (Contains(Team(number).characters, character)) return number;
    return 0;
}
bool Teams::IsDeadBody(const Ref<const CharacterBase>& character) const {
    return Contains(deadCharacters, character);
}
bool Teams::IsFatalityTarget(const Ref<const CharacterBase>& character) const {
    // Without the first test, an empty reference would match while there is no target.
    return character && character == fatalityTarget;
}
bool Teams::IsAllTeamArchersDefeated(const Ref<const CharacterBase>& character) const {
    const int number = TeamNumberOf(character);
    // Counts health alone, unlike IsDefeated: a last fighter who waits to be finished off no
    // longer holds this back. Also true for someone in neither team.
    return !number || !FirstOf(Team(number).characters, [](const auto& c) { return c->Health() > 0; });
}
int Teams::LocalPlayerCount() const {
    return int(std::count_if(std::begin(sides), std::end(sides), [](const TeamState& team) {
        // A team counts once, however many of its fighters have a local player.
        return bool(FirstOf(team.characters, [](const auto& c) { return c->HasLocalPlayer(); }));
    }));
}
bool Teams::IsOnlyPlayersFighter(const Ref<Character>& fallen) const {
    // The team number is 0 for an empty reference, so this test has to come before `fallen` is
    // used.
    return TeamNumberOf(fallen) && fallen->HasLocalPlayer() && LocalPlayerCount() == 1;
}

// --- Positions

Vector2 Teams::GetOriginPosition(const Ref<const CharacterBase>& character) const {
    const int number = TeamNumberOf(character);
    return number ? GetOriginPosition(number == 1) : Vector2(0);
}

// Puts the victim near enough to be seen large and to be hit, and far enough away for a throw.
float Teams::FatalityTargetX() const {
    constexpr float DISTANCE = 1000;  // units from the winner, wherever he stands or lies
    const bool isFirst = IsFirstTeamCharacter(fatalityTarget);
    const Ref<Character> one = fatalityExecutor;
    // With no executor, the formation of the team opposite the target takes his place.
    const float winner = !one                 ? GetOriginPosition(!isFirst).x
                         : one->IsInRagdoll() ? one->BoyPosition().x
                                              : one->DestinationX();
    // The victim is put on his own team's side: with the winner at -400, a victim of team 2 gets
    // 600; with the winner at 400, one of team 1 gets -600.
    return winner + (isFirst ? -DISTANCE : DISTANCE);
}

float Teams::NearestOpponentX(const CharacterBase& fighter) const {
    const bool isFirst = IsFirstTeamCharacter(&fighter);
    // The choice goes by present positions, frozen opponents included, though the result is the
    // chosen one's DestinationX.
    const Ref<Character> nearest = Nearest(AliveCharacters(isFirst ? 2 : 1), fighter.Position());
    return nearest ? nearest->DestinationX() : GetOriginPosition(!isFirst).x;
}

void Teams::UpdateCenterCharacters() {
    for (int number : {1, 2}) {
        CharacterList alive = AliveCharacters(number);
        // Takes the fighter nearest the middle of the team's extent: with fighters at x = 0, 100
        // and 400 on one level, the middle is about 200 and the one at 100 is chosen. A team with
        // nobody left keeps its last center.
        if (!alive.empty()) Team(number).center = Closest(alive, BoxAround(alive).Center());
    }
}

Ref<Character> Teams::ClosestToOrigin(const CharacterList& characters) const {
    // The first fighter decides whose formation is measured from, so the list should hold one team
    // only.
    return characters.empty() ? Ref<Character>() : Closest(characters, GetOriginPosition(characters.front()));
}
Ref<Character> Teams::Nearest(const CharacterList& characters, Vector3 to) {
    return characters.empty() ? Ref<Character>() : Closest(characters, Flat(to));
}

Ref<Character> Teams::CalculateFatalityExecutorCharacter(const CharacterList& winners) {
    if (winners.empty()) return {};
    const Rect box = BoxAround(winners);
    // Measures from the middle of the box's lower edge, which favours the front row. With winners
    // at (0, 0), (60, 0), (100, 0) and (50, 60), the point is about (50, 0) and the second is
    // chosen; from the box's center, about (50, 30), the one behind would be slightly nearer.
    return Closest(winners, {box.Center().x, box.min.y});
}
