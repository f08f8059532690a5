/*
 * Starts a match by copying the blueprint that fits the game mode, hands it the time steps and
 * finally takes it down together with its delayed calls. LevelsData finds and copies the
 * blueprint, and LevelsManager keeps the copy in `currentLevel`, which is empty between matches.
 * The objects spawner is made once and kept from match to match, so the images of the selected
 * fighters can be had without a running match. CreateLevel doesn't remove an earlier match, so
 * RemoveLevel has to be called before it.
 */
#include "game/match/LevelsManager.h"

#include "game/IFatalityManager.h"
#include "game/IGameScreen.h"
#include "game/characters/Character.h"
#include "game/fatalities/FatalityBase.h"
#include "game/match/Level.h"
#include "game/match/ObjectsSpawner.h"
#include "utils/Scheduler.h"

REGISTER(LevelsData)
REGISTER(LevelsManager)

Ref<Level> LevelsData::GetLevel(GameType type) const {
    for (const Ref<Level>& blueprint : levelsBlueprints)
        if (blueprint && blueprint->GameType() == type) return blueprint;
    // Throwing here means that callers never have to test the result for null.
    throw std::runtime_error("Missing level with TYPE : " + ToText(type));
}

Ref<Level> LevelsData::CreateLevel(GameType type) const {
    // Matches change only their copy, so the blueprint can serve for the next one.
    return Scene::Instantiate(GetLevel(type));
}

Ref<::ObjectsSpawner> LevelsManager::ObjectsSpawner() {
    if (!objectsSpawner) {
        objectsSpawner = Scene::Instantiate(objectsSpawnerBlueprint, &Object());
        objectsSpawner->Init();
    }
    return objectsSpawner;
}

void LevelsManager::CreateLevel(GameType type, const Ref<CameraController>& cameraController,
                                const Ref<MatchDirector>& director) {
    // Set before anything can throw, and kept after RemoveLevel.
    lastGameType = type;
    currentLevel = levelsData->CreateLevel(type);
    currentLevel->Object().SetParent(&Object());
    // Comes before Init, so that the director is already known there. It may be null.
    currentLevel->SetDirector(director);
    currentLevel->Init(ObjectsSpawner(), cameraController);
}

void LevelsManager::UpdateLevel(float deltaTime) {
    if (currentLevel) currentLevel->UpdateLevel(deltaTime);
}
void LevelsManager::UpdateLevelLocation(float deltaTime) {
    if (currentLevel) currentLevel->UpdateLevelLocation(deltaTime);
}

// Does nothing without a match, so it can be called twice.
void LevelsManager::RemoveLevel() {
    Ref<Scheduler> scheduler = Scheduler::Instance();
    if (!currentLevel) return;
    // The scheduler knows its targets as Referable, which the screen's interface doesn't offer,
    // hence the cast across.
    if (IGameScreen* screen = currentLevel->GameScreen())
        scheduler->UnscheduleAllMethodForTarget(dynamic_cast<const Referable*>(screen));
    scheduler->UnscheduleAllMethodForTarget(currentLevel);
    // Calls are cancelled per target, so cancelling those of the level isn't enough: each fighter
    // and his active fatality need it too. This has to happen while the level still exists,
    // because they are reached through it.
    for (const auto* team :
         {&currentLevel->teams.ActiveCharacters(), &currentLevel->teams.InactiveCharacters()})
        for (const Ref<Character>& character : *team) {
            if (!character) continue;
            scheduler->UnscheduleAllMethodForTarget(character);
            if (character->FatalityManager())
                scheduler->UnscheduleAllMethodForTarget(character->FatalityManager()->ActiveFatality());
        }
    currentLevel->RemoveLevel();
    Scene::Destroy(&currentLevel->Object());
    // From now on the update methods skip the match.
    currentLevel = nullptr;
}

// --- Images of the selected fighters

static CharacterSprite SpriteOf(const Ref<Character>& chosen,
                                CharacterSprite (ObjectsSpawner::*get)(CharacterNameType) const) {
    // No fighter chosen yet: an empty sprite instead of an error.
    if (!chosen) return {};
    // The inner parentheses are needed, since a call binds more tightly than `.*`.
    return ((*LevelsManager::Instance()->ObjectsSpawner()).*get)(chosen->CharacterNameType());
}
// Within the class, ObjectsSpawner is the method, so the type needs the leading `::`.
CharacterSprite LevelsManager::FirstCharacterSpritePortrait() {
    return SpriteOf(FirstSelectedCharacter, &::ObjectsSpawner::GetCharacterSpritePortrait);
}
CharacterSprite LevelsManager::SecondCharacterSpritePortrait() {
    return SpriteOf(SecondSelectedCharacter, &::ObjectsSpawner::GetCharacterSpritePortrait);
}
CharacterSprite LevelsManager::FirstCharacterSpriteDistancePortrait() {
    return SpriteOf(FirstSelectedCharacter, &::ObjectsSpawner::GetCharacterSpriteDistancePortrait);
}
CharacterSprite LevelsManager::SecondCharacterSpriteDistancePortrait() {
    return SpriteOf(SecondSelectedCharacter, &::ObjectsSpawner::GetCharacterSpriteDistancePortrait);
}
CharacterSprite LevelsManager::FirstCharacterSpriteFullBody() {
    return SpriteOf(FirstSelectedCharacter, &::ObjectsSpawner::GetCharacterSpriteFullBody);
}
CharacterSprite LevelsManager::SecondCharacterSpriteFullBody() {
    return SpriteOf(SecondSelectedCharacter, &::ObjectsSpawner::GetCharacterSpriteFullBody);
}
