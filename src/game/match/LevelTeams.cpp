// Who is who in a match, and its table of fields.

#include "engine/core/Random.h"
#include "flow/Managers.h"
#include "game/characters/Character.h"
#include "game/match/DistanceMarkController.h"
#include "game/match/IGameScreen.h"
#include "game/match/Level.h"
#include "game/weapons/ArrowDragger.h"
#include "game/weapons/WeaponGeneral.h"
#include "meta/StatisticsManager.h"
#include "ui/ScreenManager.h"

// Answers who is who by filtering the two teams' lists anew at each call, so a returned list is a
// snapshot that doesn't follow later deaths or thaws. A few helpers do the filtering and summing,
// and the methods differ in the list and the test they pass. While a finishing throw is ready, its
// executor stands in for the whole acting team. TurnAction, at the end, lets other code tell the
// level that something is still going on, by a count that goes up and down.
REGISTER(Level)

Event<> Level::OnStageLevelStart;
// These events are static members, so one set serves all levels, and a subscription is not bound
// to a single match.
Event<> Level::OnPlayerTurnStart;
Event<> Level::OnCameraReachedPlayerOnTurnStart;
Event<> Level::OnEnemyTurnStart;
Event<int> Level::OnPlayerChanged;
Event<> Level::OnPlayerShoot;
Event<bool> Level::OnStageLevelEnd;

Level::Level() = default;
Level::~Level() = default;

namespace {

using CharacterList = Level::CharacterList;

// Held for finishing counts as alive, though the health is gone.
bool IsInPlay(const Ref<Character>& character) {
    return character && (character->Health() > 0 || character->IsFinishHim);
}

// Null entries are dropped before the test runs, so tests may use the character without checking.
// The order of the list is kept.
template <class Test>
CharacterList Those(const CharacterList& list, Test test) {
    CharacterList found;
    for (const Ref<Character>& character : list)
        if (character && test(character)) found.push_back(character);
    return found;
}

// Returns an empty reference if nobody passes, so callers can use the result as a yes or no.
template <class Test>
Ref<Character> FirstOf(const CharacterList& list, Test test) {
    for (const Ref<Character>& character : list)
        if (character && test(character)) return character;
    return {};
}

float HealthSum(const CharacterList& list) {
    float sum = 0;
    for (const Ref<Character>& character : list)
        if (character) sum += character->Health();
    return sum;
}

float MaxHealthSum(const CharacterList& list) {
    float sum = 0;
    for (const Ref<Character>& character : list)
        if (character) sum += character->MaxHealth();
    return sum;
}

// Compares the objects themselves, which lets a list of Character be searched for a CharacterBase.
// A null item is never found, even if the list has empty entries.
template <class List, class Item>
bool Holds(const List& list, const Item& item) {
    return item &&
           std::any_of(list.begin(), list.end(), [&](const auto& one) { return one.Get() == item.Get(); });
}

}  // namespace

// Leaves out the frozen, unlike the list for the inactive team. Of three healthy fighters with one
// frozen, this gives two while they act, and AliveInactiveCharacters gives three while they wait.
CharacterList Level::AliveActiveCharacters() const {
    return Those(ActiveCharacters(), [](const auto& c) { return IsInPlay(c) && !c->IsFrozen(); });
}
CharacterList Level::AliveInactiveCharacters() const {
    return Those(InactiveCharacters(), IsInPlay);
}
CharacterList Level::AliveFirstCharacters() const {
    return Those(Team(1).characters, IsInPlay);
}
CharacterList Level::AliveSecondCharacters() const {
    return Those(Team(2).characters, IsInPlay);
}
// Tests only for ice, not for health. A caller that needs living fighters has to check that as
// well.
CharacterList Level::AliveFrozenCharacters() const {
    return Those(ActiveCharacters(), [](const auto& c) { return c->IsFrozen(); });
}

CharacterList Level::ShootingActiveCharacters() const {
    return IsFatalityExecutingReady() ? CharacterList{fatalityExecutor} : AliveActiveCharacters();
}

bool Level::IsFatalityExecutingReady() const {
    // The executor must also be able to act: in the acting team, in play and not frozen. This asks
    // AliveActiveCharacters, because ShootingActiveCharacters calls this method and the two would
    // never return.
    return fatalityState == ::FatalityState::FinishHimScreen &&
           Holds(AliveActiveCharacters(), fatalityExecutor);
}

// The centre is a stored value, not a fresh search, so it is only as recent as the last update of
// the centres. It can be empty.
Ref<Character> Level::ActiveCharacter() const {
    return IsFatalityExecutingReady() ? fatalityExecutor : Acting().center;
}
// The first in the list who can throw, who need not be the centre fighter that ActiveCharacter
// returns.
Ref<Character> Level::ActiveShootingCharacter() const {
    CharacterList shooting = ShootingActiveCharacters();
    return shooting.empty() ? Ref<Character>() : shooting.front();
}
// Takes the first member without any test, so he may be dead or frozen. Good for asking what holds
// for the whole team, such as who controls it.
Ref<Character> Level::ActiveTeamCharacterAny() const {
    return ActiveCharacters().empty() ? Ref<Character>() : ActiveCharacters().front();
}
Ref<Character> Level::SecondTeamCharacterAny() const {
    return Team(2).characters.empty() ? Ref<Character>() : Team(2).characters.front();
}
Ref<Character> Level::CharacterFirst() const {
    return FirstOf(Team(1).characters, IsInPlay);
}
Ref<Character> Level::CharacterSecond() const {
    return FirstOf(Team(2).characters, IsInPlay);
}
// A character who is in neither team, or null, is treated like one of the second team and gets the
// first team's fighter.
Ref<Character> Level::AnotherCharacter(const Ref<CharacterBase>& character) const {
    return IsFirstTeamCharacter(character) ? CharacterSecond() : CharacterFirst();
}

// With several shooters or weapons, only the first weapon of the first shooter counts. Empty if
// nobody can throw or his hands are empty.
Ref<WeaponGeneral> Level::ActiveWeapon() const {
    Ref<Character> shooter = ActiveShootingCharacter();
    const WeaponList* weapons = shooter ? GetWeapons(shooter) : nullptr;
    return weapons && !weapons->empty() ? weapons->front() : Ref<WeaponGeneral>();
}

float Level::ActiveCharactersHealthSum() const {
    return HealthSum(ActiveCharacters());
}
float Level::InActiveCharactersHealthSum() const {
    return HealthSum(InactiveCharacters());
}
float Level::FirstCharactersHealthSum() const {
    return HealthSum(Team(1).characters);
}
float Level::SecondCharactersHealthSum() const {
    return HealthSum(Team(2).characters);
}
float Level::FirstCharactersMaxHealthSum() const {
    return MaxHealthSum(Team(1).characters);
}
float Level::SecondCharactersMaxHealthSum() const {
    return MaxHealthSum(Team(2).characters);
}

static bool WaitsForFinishing(const Ref<Character>& character) {
    return character->IsFinishHim;
}

bool Level::HasInactiveFinishHim() const {
    return bool(GetFinishHimCharacter());
}
Ref<Character> Level::GetFinishHimCharacter() const {
    return FirstOf(InactiveCharacters(), WaitsForFinishing);
}
bool Level::IsAnyFinishHim() const {
    return GetFinishHimCharacter() || FirstOf(ActiveCharacters(), WaitsForFinishing);
}

// Returns 0 for null and for anyone in neither list, so callers can use the number as a yes or no.
int Level::TeamOf(const Ref<CharacterBase>& character) const {
    for (int number : {1, 2})
        if (Holds(Team(number).characters, character)) return number;
    return 0;
}
bool Level::IsFirstTeamCharacter(const Ref<CharacterBase>& character) const {
    return TeamOf(character) == 1;
}
bool Level::IsSecondTeamCharacter(const Ref<CharacterBase>& character) const {
    return TeamOf(character) == 2;
}
bool Level::IsDeadBody(const Ref<CharacterBase>& character) const {
    return Holds(deadCharacters, character);
}
bool Level::IsFatalityTarget(const Ref<CharacterBase>& character) const {
    // The null test comes first, as otherwise a null character would match while there is no
    // target.
    return character && character == fatalityTarget;
}

bool Level::IsAllTeamArchersDefeated(const Ref<CharacterBase>& character) const {
    int number = TeamOf(character);
    // Looks at health alone, so a fighter held for finishing at 0 health counts as defeated here,
    // though IsInPlay accepts him. No team also counts as defeated, which IsMainBattleFinished
    // needs: with nobody in play, it passes an empty reference.
    return !number || !FirstOf(Team(number).characters, [](const auto& c) { return c->Health() > 0; });
}
bool Level::IsMainBattleFinished() const {
    return IsLevelFinished || IsAllTeamArchersDefeated(CharacterFirst()) ||
           IsAllTeamArchersDefeated(CharacterSecond());
}

// More weapons than shooters leave the hands when a trick adds some.
bool Level::IsAllWeaponsReleased() const {
    return turn.shots > 0 &&
           turn.shots >= int(AliveActiveCharacters().size()) - int(AliveFrozenCharacters().size());
}
bool Level::CanShowAbilitiesPanel() const {
    return IsActiveFirstTeam() && !IsFatalityExecutingReady() && FirstCharactersHealthSum() > 0;
}
float Level::GetRandomDeflection() const {
    float most = IsActiveFirstTeam() ? firstTeamDeflection : secondTeamDeflection;
    // Spreads evenly to both sides of the aim: a limit of 3 allows anything from -3 to 3, and a
    // limit of 0 makes the throw exact.
    return Random().Number(-most, most);
}

int Level::MatchesForFloorSettings() const {
    Ref<StatisticsManager> profile = CachedManagers()->CachedStatisticsManager();
    return profile->WinsCount() + profile->MatchesCountVSHuman();
}

Ref<Managers> Level::CachedManagers() const {
    return Managers::Instance();
}

// Null while there is no screen manager or no game screen, so callers must test the result.
IGameScreen* Level::GameScreen() const {
    Ref<ScreenManager> screens = CachedManagers()->CachedScreenManager();
    return screens ? screens->GameScreen() : nullptr;
}

void Level::UpdateHealthBar() {
    IGameScreen* screen = GameScreen();
    if (!screen) return;
    // The bar is as long as the team is strong, measured in its first member.
    auto show = [&](const CharacterList& team, int count, auto fill) {
        if (team.empty() || !team.front()) return;
        float most = MaxHealthSum(team), first = team.front()->InitialHealth() * float(count);
        // Two fighters with 100 initial health, maximums of 100 and 150, and 50 and 75 left give a
        // fill of 125 / 250 = 0.5 and a length of 250 / 200 = 1.25.
        if (most > 0 && first > 0) (screen->*fill)(HealthSum(team) / most, most / first, false);
    };
    show(Team(1).characters, leftArchersCount, &IGameScreen::SetFirstPlayerHealthFill);
    if (isSecondArcherEnabled)
        show(Team(2).characters, rightArchersCount, &IGameScreen::SetSecondPlayerHealthFill);
}

void Level::IncreaseScore(int value) {
    Ref<StatisticsManager> profile = CachedManagers()->CachedStatisticsManager();
    profile->SetScore(profile->Score() + value);
}

// --- Pending actions

TurnAction::TurnAction(const Ref<Level>& newLevel, const Component* component)
    : level(newLevel), isHeld(true) {
    // Each held action adds one to the level's count, and its release takes one away. The turn
    // waits while the count is above zero.
    if (level) level->TurnActionsChangeCount(1, component);
}
// The action changes hands without touching the count: the source is no longer held, so releasing
// it later does nothing.
TurnAction::TurnAction(TurnAction&& other) noexcept
    : level(other.level), isHeld(std::exchange(other.isHeld, false)) {}
TurnAction& TurnAction::operator=(TurnAction&& other) noexcept {
    // Without this test, assigning an action to itself would release it and leave it no longer
    // held.
    if (this == &other) return *this;
    // The old action must end before the new one is taken over. Its share of the count would
    // otherwise never be removed, and the turn would wait until its deadline.
    Release();
    level = other.level;
    isHeld = std::exchange(other.isHeld, false);
    return *this;
}
void TurnAction::Release() {
    // Clears the flag and reads its old value in one step, so a second call has no effect and the
    // count falls just once.
    if (!std::exchange(isHeld, false)) return;
    if (level) level->TurnActionsChangeCount(-1, nullptr);
}
