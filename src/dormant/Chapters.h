/*
 * Nested records inside two settings assets. AccessCharactersInfo lists named conditions, each
 * holding two alternatives and a type that picks one. LevelSequencesData maps a chapter to its
 * matches in order. The code only stores and selects: it neither tests whether a condition is met
 * nor starts a match.
 */
#pragma once
// Settings for a campaign in chapters: the chapter that unlocks each character, and the matches of each
// chapter. DataContainer (DeveloperData.h) loads them.

#include "engine/scene/Resources.h"
#include "game/characters/CharacterNameType.h"

// The numbers are explicit, so reordering the names doesn't change their values.
ENUM(ConditionType, Default = 0, Chapter = 1)
ENUM(ChapterType, Tutorial = 0, Chapter1 = 1, Chapter2 = 2, Chapter3 = 3, Chapter4 = 4, Chapter5 = 5,
     Chapter6 = 6)
ENUM(BackgroundType, Default = 0, Random = 1)
ENUM(PreloaderType, Default = 0, BossFight = 1)
ENUM(SpecialLevelType, None = 0, Coins = 1, Gems = 2, Boss = 3)

struct AccessCondition {
    RECORD(AccessCondition, characters, numberChapter)
    std::vector<CharacterNameType> characters;
    int numberChapter = 0;  // only for ConditionType::Chapter
};

// Both conditions are kept whatever the type is, so switching the type loses neither.
struct ConditionData {
    RECORD(ConditionData, type, defaultAccessCondition, chapterAccessCondition)
    ConditionType type = ConditionType::Default;
    ::AccessCondition defaultAccessCondition, chapterAccessCondition;
    // Returns the condition that `type` selects.
    const ::AccessCondition& AccessCondition() const {
        // Every type other than Chapter gets the default condition.
        return type == ConditionType::Chapter ? chapterAccessCondition : defaultAccessCondition;
    }
};

// Items form a list, so nothing here stops two of them from sharing a name.
struct ConditionItem {
    RECORD(ConditionItem, name, condition)
    std::string name;
    ConditionData condition;
};

class AccessCharactersInfo : public SettingsAsset {
public:
    FIELDS(AccessCharactersInfo, SettingsAsset, conditions)
    std::vector<ConditionItem> conditions;
};

struct LevelSequenceElement {
    RECORD(LevelSequenceElement, enemyName, backgroundType, preloaderType, specialLevelType,
           specialLevelRewardAmount)
    CharacterNameType enemyName = CharacterNameType::None;
    BackgroundType backgroundType = BackgroundType::Default;
    PreloaderType preloaderType = PreloaderType::Default;
    // With None and a reward of 0, an element left at its defaults is a match without special type
    // or reward.
    SpecialLevelType specialLevelType = SpecialLevelType::None;
    int specialLevelRewardAmount = 0;
};

struct LevelSequenceData {
    RECORD(LevelSequenceData, sequenceElements)
    std::vector<LevelSequenceElement> sequenceElements;
};

class LevelSequencesData : public SettingsAsset {
public:
    FIELDS(LevelSequencesData, SettingsAsset, levelSequenceData)
    const LevelSequenceData* GetLevelSequenceData(ChapterType chapter) const {
        // The result is a pointer, not a copy, so it mustn't be used after this asset is gone.
        return levelSequenceData.Find(chapter);
    }

private:
    Dictionary<ChapterType, LevelSequenceData> levelSequenceData;
};
