/*
 * Holds the one current level, from blueprint to removal. CreateLevel picks the blueprint by game
 * type and gives the new level the shared spawner; the update calls pass on to it and do nothing
 * while there is none. RemoveLevel cancels scheduled calls before it destroys anything, so none of
 * them reaches a dead object.
 */
#include "game/flow/LevelsManager.h"

#include "game/characters/Character.h"
#include "game/fatalities/FatalityBase.h"
#include "game/fatalities/FatalityManager.h"
#include "game/flow/Managers.h"
#include "game/world/LocationsManager.h"
#include "ui/screens/IGameScreen.h"
#include "ui/screens/ScreenManager.h"
#include "utils/Scheduler.h"

REGISTER(LevelsManager)

void LevelsManager::Describe(Class<LevelsManager>& c) {
    c.Extends<SingletonSceneBehaviour<LevelsManager>>();
    c.Field("objectsSpawnerBlueprint", &LevelsManager::objectsSpawnerBlueprint);
    c.Field("levelsBlueprints", &LevelsManager::levelsBlueprints);
}

void LevelsManager::OnWake() {
    SingletonSceneBehaviour::OnWake();
    Managers::Instance()->CachedLocationsManager()->Init();
}

Ref<::ObjectsSpawner> LevelsManager::ObjectsSpawner() {
    // Made on first use, then kept: the spawner belongs to the manager's object, not to a level,
    // and outlives RemoveLevel.
    if (!objectsSpawner) {
        objectsSpawner = Scene::Instantiate(objectsSpawnerBlueprint, &Object());
        objectsSpawner->Init();
    }
    return objectsSpawner;
}

Ref<Level> LevelsManager::GetLevel(GameType type) const {
    // Empty slots are skipped, and the first match wins. No match throws, so callers need not
    // check for null.
    for (const Ref<Level>& blueprint : levelsBlueprints)
        if (blueprint && blueprint->GameType() == type) return blueprint;
    throw std::runtime_error("Missing level with TYPE : " + ToText(type));
}

void LevelsManager::CreateLevel(GameType type, const Ref<CameraController>& cameraController) {
    // Replaces the reference without destroying an earlier level, so call RemoveLevel first.
    currentLevel = Scene::Instantiate(GetLevel(type), &Object());
    currentLevel->Init(ObjectsSpawner(), cameraController);
}

void LevelsManager::UpdateLevel(float deltaTime) {
    if (currentLevel) currentLevel->UpdateLevel(deltaTime);
}
void LevelsManager::UpdateLevelLocation(float deltaTime) {
    if (currentLevel) currentLevel->UpdateLevelLocation(deltaTime);
}

void LevelsManager::RemoveLevel() {
    Ref<Scheduler> scheduler = Scheduler::Instance();
    // Done even without a level. The cast crosses from the screen interface to Referable, the type
    // by which the scheduler is given its target.
    if (IGameScreen* screen = Managers::Instance()->CachedScreenManager()->GameScreen())
        scheduler->UnscheduleAllMethodForTarget(dynamic_cast<const Referable*>(screen));
    if (!currentLevel) return;
    scheduler->UnscheduleAllMethodForTarget(currentLevel);
    // Has to come before the level's own RemoveLevel, while its lists of characters are still
    // there to walk through.
    for (const auto* team : {&currentLevel->ActiveCharacters(), &currentLevel->InactiveCharacters()})
        for (const Ref<Character>& character : *team) {
            if (!character) continue;
            scheduler->UnscheduleAllMethodForTarget(character);
            if (character->FatalityManager())
                scheduler->UnscheduleAllMethodForTarget(character->FatalityManager()->ActiveFatality());
        }
    currentLevel->RemoveLevel();
    Scene::Destroy(&currentLevel->Object());
    currentLevel = nullptr;
}

// SPRITE_OF(First, Portrait) defines FirstCharacterSpritePortrait(). With no character selected on
// that side it returns an empty sprite.
#define SPRITE_OF(SIDE, KIND)                                                                            \
    CharacterSprite LevelsManager::SIDE##CharacterSprite##KIND() {                                       \
        if (!SIDE##SelectedCharacter) return {};                                                         \
        return ObjectsSpawner()->GetCharacterSprite##KIND(SIDE##SelectedCharacter->CharacterNameType()); \
    }
SPRITE_OF(First, Portrait)
SPRITE_OF(Second, Portrait)
SPRITE_OF(First, DistancePortrait)
SPRITE_OF(Second, DistancePortrait)
SPRITE_OF(First, FullBody)
SPRITE_OF(Second, FullBody)
#undef SPRITE_OF
