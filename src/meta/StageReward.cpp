/*
 * Builds the line that tells the player what a reward is. The reward type picks both the text
 * pattern and the one field that fills its {0}.
 */
#include "meta/StageReward.h"

#include "game/abilities/AbilityType.h"
#include "game/characters/CharacterNameType.h"
#include "ui/toolkit/LocalisationManager.h"
#include "utils/StringExtension.h"

std::string StageRewardItem::Text() const {
    auto format = [](const char* text, const auto& what) {
        return FormatTexts(LocalisationManager::LocalizedStringOrSource(text), {ToText(what)});
    };
    switch (rewardType) {
        case ::RewardType::Coins:
            return format("{0} coins", StringExtension::GroupDigits(count));
        case ::RewardType::AbilityUnlock:
            return format("{0} unlocked", abilityType);
        case ::RewardType::Character:
            return format("{0} unlocked", character);
        // None lands here too, so an item without a reward shows no text.
        default:
            return "";
    }
}
