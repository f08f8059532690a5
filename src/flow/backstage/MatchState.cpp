/*
 * Gives observers two views of a match: a snapshot on request and a stream of events. DumpMatch
 * reads the current level of LevelsManager and sorts what it finds into teams, targets and weapons
 * in flight. ReportMatchEvents connects one listener to the static events of the game and passes
 * their values on to Host::Report. The two share no state, so a snapshot can be taken whether or
 * not events are reported.
 */
#include "flow/backstage/MatchState.h"

#include "engine/host/Host.h"
#include "flow/GameManager.h"
#include "game/WeaponType.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterNameType.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/match/ArrowDragger.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/modes/Zombies.h"
#include "game/weapons/WeaponGeneral.h"

// The fighter must not be null; DumpMatch filters out empty references before it calls this. Of
// several weapons in play only the first is named, and a fighter without one gets an empty text.
static Json FighterState(const Ref<Character>& one) {
    const Level::WeaponList weapons = WeaponsInPlay::GetWeapons(one);
    const Vector3 position = one->BoyPosition();
    return {{"name", one->Object().Name()},
            {"character", ToText(one->CharacterNameType())},
            {"health", one->Health()},
            {"maxHealth", one->MaxHealth()},
            {"x", position.x},
            {"y", position.y},
            {"ragdoll", one->Ragdoll() && one->Ragdoll()->IsActive()},
            {"finishHim", one->IsFinishHim},
            {"frozen", one->IsFrozen()},
            {"weapon", !weapons.empty() ? ToText(weapons.front()->WeaponType()) : ""}};
}

void DumpMatch(Json& state) {
    // Without a manager or a level this returns before state["level"] is touched, so an observer
    // can tell "no match" by the absence of that key.
    Ref<LevelsManager> levels = LevelsManager::InstanceIfExist();
    Ref<Level> match = levels ? levels->CurrentLevel() : nullptr;
    if (!match) return;
    Json& out = state["level"];
    out = {{"type", ToText(match->GameType())},
           {"actingTeam", match->teams.ActiveTeamNumber()},
           {"pendingActions", match->TurnActiveActions()},
           {"finished", match->IsLevelFinished},
           {"canAim", match->ArrowDragger && match->ArrowDragger->IsDraggingEnabled()},
           {"teams", {Json::array(), Json::array()}},
           {"weapons", Json::array()},
           {"targets", Json::array()}};
    // Active and inactive change with the turn, but the output must not: index 0 is the first team
    // whoever acts. When the second team acts, its fighters come first in this loop and still land
    // in teams[1].
    for (const auto* team : {&match->teams.ActiveCharacters(), &match->teams.InactiveCharacters()})
        for (const Ref<Character>& one : *team)
            if (one)
                out["teams"][match->teams.IsFirstTeamCharacter(one) ? 0 : 1].push_back(FighterState(one));
    // Targets of side shows: birds, fruit and zombies.
    for (const Ref<LevelObject>& one : match->Object().GetAllBelow<LevelObject>())
        if (int(one->Type()) > int(LevelObjectType::Weapon) && one->Type() != LevelObjectType::Equipment) {
            // A target that isn't a CharacterBase has no health to read, so it is listed with 1.
            const Ref<CharacterBase> body = one.As<CharacterBase>();
            out["targets"].push_back({{"type", ToText(one->Type())},
                                      {"name", one->Object().Name()},
                                      {"x", one->Position().x},
                                      {"y", one->Position().y},
                                      {"health", body ? body->Health() : 1}});
        }
    for (const Ref<WeaponGeneral>& weapon : match->inPlay.Weapons)
        if (weapon)
            out["weapons"].push_back({{"type", ToText(weapon->WeaponType())},
                                      {"x", weapon->Object().Position().x},
                                      {"y", weapon->Object().Position().y},
                                      {"vx", weapon->Velocity().x},
                                      {"vy", weapon->Velocity().y},
                                      {"active", weapon->IsActive()}});
}

void ReportMatchEvents() {
    // Static, because the connections below belong to this object and have to outlast the call.
    static std::optional<Referable> listener;
    listener.emplace();  // unsubscribes the listener of an earlier game in this process
    // The events differ in their parameters, hence the generic lambda: an event without values is
    // reported by name alone, one with a value as "value".
    auto pass = [](auto& event, const char* name) {
        event.Connect(&*listener, [name](auto... values) {
            if constexpr (sizeof...(values) == 0)
                Host::Report(name);
            else
                Host::Report(name, {{"value", values...}});
        });
    };
    pass(GameManager::OnGameStart, "OnGameStart");
    pass(GameManager::OnGameStop, "OnGameStop");
    pass(GameManager::OnGamePause, "OnGamePause");
    pass(Level::OnStageLevelStart, "OnStageLevelStart");
    pass(Level::OnPlayerChanged, "OnPlayerChanged");
    pass(Level::OnCameraReachedPlayerOnTurnStart, "OnCameraReachedPlayerOnTurnStart");
    pass(Level::OnPlayerShoot, "OnPlayerShoot");
    pass(Level::OnDecided, "OnDecided");
    pass(Level::OnStageLevelEnd, "OnStageLevelEnd");
    pass(LevelZombies::OnWaveStarted, "OnWaveStarted");
    // This event carries two values, so it gets a handler of its own that names each of them.
    LevelZombies::OnZombalityShowed.Connect(&*listener, [](float delay, CharacterBase* victim) {
        Host::Report("OnZombalityShowed", {{"delay", delay}, {"victim", victim->Name()}});
    });
}
