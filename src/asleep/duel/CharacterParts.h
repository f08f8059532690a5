#pragma once
// Small things that belong to fighters.

#include "engine/scene/Scene.h"

class Character;
class CharacterBase;

// Endings of the keys under which the player's profile keeps something about a fighter or an ability.
struct CharacterKeys {
    static constexpr const char* SELECTED_CHARCTER_POSTFIX = "_selected";
    static constexpr const char* UNLOCKED_CHARACTER_POSTFIX = "_unlocked";
    static constexpr const char* CHARACTER_LEVEL_POSTFIX = "_level";
};

// On effects of a fighter: says whose they are.
class CharacterReferenceHolder : public Component {
public:
    FIELDS(CharacterReferenceHolder, Component, character)
    Ref<CharacterBase> Character() const { return character; }
    void SetCharacter(const Ref<CharacterBase>& newCharacter) { character = newCharacter; }

private:
    Ref<CharacterBase> character;
};

// Throws its body part as soon as it is there.
class BodyPartVelocitySetter : public Component {
public:
    FIELDS(BodyPartVelocitySetter, Component, velocityMinX, velocityMaxX, velocityMinY, velocityMaxY,
           angleVelocity)
    void OnStart() override;

private:
    float velocityMinX = -500, velocityMaxX = 500, velocityMinY = 400, velocityMaxY = 500;
    float angleVelocity = 20;  // radians a second
};
