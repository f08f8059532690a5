/*
 * Builds a small battlefield by hand: the managers that fighters rely on, flat ground, a level
 * with a location, and one fighter for each team. The fixture's constructor does this in a fixed
 * order, since fighters are initialised with the level and the level needs its spawner and
 * location. Tests add fighters with Join, make hits with Hit or Strike, and let frames pass to
 * watch the outcome. ArenaLevel gives them direct access to the teams, so they can set up a turn
 * without playing up to it.
 */
#pragma once
// Base of tests that need fighters, but no whole match: two teams on flat ground.

#include "engine/SceneTest.h"
#include "game/GameTime.h"
#include "game/characters/Character.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "game/world/EffectsManager.h"
#include "game/world/Location.h"
#include "game/world/LocationsManager.h"
#include "meta/AbilitiesManager.h"
#include "meta/StatisticsManager.h"

class ArenaLevel : public Level {
public:
    static void Describe(Class<ArenaLevel>& c) { c.Extends<Level>(); }
    void Join(int team, const Ref<Character>& fighter) { teams.Team(team).characters.push_back(fighter); }
    // Changes the number alone. Tests that also need the reactions to a new turn raise
    // Level::OnPlayerChanged themselves.
    void SetActiveTeam(int team) { teams.numberPlayer = team; }
    void AddPlacer(int team, const Ref<CharacterPlacer>& placer) {
        teams.Team(team).placers.push_back(placer);
    }
    void SetLocation(const Ref<::Location>& place) { location = place; }
    // Makes the fighter the fatality target, who waits for the active team's finishing throw.
    void HoldForFinishing(const Ref<Character>& fighter) {
        // The executor is the first fighter of the team that is active now, so set the active team
        // before this call and make sure that it isn't empty.
        fighter->ForceHealth(0);
        fighter->IsFinishHim = true;
        teams.fatalityTarget = fighter;
        teams.fatalityExecutor = teams.ActiveCharacters().front();
        teams.fatalityState = FatalityState::FinishHimScreen;
    }
    void EnableDragging() override { ++draggingEnabled; }
    // Advances the level by one fixed step.
    void OnStep() override { UpdateLevel(Clock::STEP); }
    int draggingEnabled = 0;
};

class ArenaTest : public SceneTest {
protected:
    ArenaTest() {
        GameTime::Reset();  // without hit stops, as no GameManager would end them
        Start<PoolManager>();
        Start<EffectsManager>();
        Start<AbilitiesManager>();
        Start<StatisticsManager>();
        Start<LocationsManager>();
        LoomSingleton<LevelsManager>::Reset();
        Scene::Create("LevelsManager")->Add<LevelsManager>();  // no game modes configured
        Ref<SceneObject> ground = Scene::Create("Ground");
        ground->SetLayer("Ground");
        // The box is 200 high and centred at -100, so its top lies at y = 0, where Join puts the
        // fighters. Its width of 8000 spans the location's range from -4000 to 4000.
        ground->Add<BoxCollider>()->Set({8000, 200}, {0, -100});
        level = Scene::Create("Level")->Add<ArenaLevel>();
        level->ObjectsSpawner = Scene::Instantiate(Resources::Blueprint<ObjectsSpawner>("ObjectsSpawner"));
        level->SetLocation(Scene::Instantiate(Resources::MakeBlueprint(ParseJson(R"({"components": [
            {"component": "Location", "minXPosition": -4000, "maxXPosition": 4000,
             "cameraFollowCharacterLimits": {"min": -3000, "max": 3000}},
            {"component": "PredefinedFloor"}]})")))
                               ->Get<Location>());
        own = Join(1, "RobinHood", -600);
        other = Join(2, "RobinHood", 600);
        // Team 2 stands on the right and faces left, towards team 1.
        other->SetIsFlipped(true);
    }

    template <class T>
    static void Start() {
        // Drops the instance of an earlier test before the blueprint, found by the class name,
        // creates a new one.
        LoomSingleton<T>::Reset();
        Scene::Instantiate(Resources::Blueprint("managers/" + ClassOf<T>().name));
    }
    Ref<Character> Join(int team, const char* name, float x) {
        Ref<Character> fighter =
            Scene::Instantiate(Resources::Blueprint<Character>(std::string("characters/") + name));
        fighter->Object().SetPosition({x, 0, 0});
        level->Join(team, fighter);
        // Comes last, when the fighter already has his place and his team. He starts with 100
        // health points.
        fighter->Init(level, 100);
        return fighter;
    }

    // Describes a hit without applying it, so that tests can change it first. It pushes away from
    // the opponents: to the right for a flipped victim, to the left for others. A bone name that
    // matches no collider, such as an empty one, leaves otherCollider unset.
    static CollisionInfo Hit(const Ref<Character>& victim, const char* bone, float damage) {
        CollisionInfo info;
        info.boneName = bone;
        info.damage.part = damage;
        info.direction = {victim->IsFlipped() ? 1 : -1, 0, 0};
        info.speedRatio = 0.8f;
        info.position = victim->BodyTransform()->Position();
        for (const Ref<Collider>& part : victim->PartsColliders())
            if (part->Name() == bone) info.otherCollider = part;
        return info;
    }
    // Reports the contact first and then applies the damage, with the same info passed through
    // both.
    static void Strike(const Ref<Character>& victim, const char* bone, float damage) {
        CollisionInfo info = Hit(victim, bone, damage);
        victim->OnCollision(info);
        victim->ApplyDamage(info);
    }
    static Vector2 Hips(const Ref<Character>& fighter) { return Flat(fighter->BodyTransform()->Position()); }

    Ref<ArenaLevel> level;
    Ref<Character> own, other;  // of team 1, which is active at first, and of team 2
};
