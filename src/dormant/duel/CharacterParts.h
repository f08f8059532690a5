#pragma once
// Small helpers for fighters: profile keys, a link from effects to their fighter, and flying body parts.

#include "engine/scene/Scene.h"

class Character;
class CharacterBase;

// Suffixes of keys in the player's profile, for fighters and abilities.
struct CharacterKeys {
    static constexpr const char* SELECTED_CHARCTER_POSTFIX = "_selected";
    static constexpr const char* UNLOCKED_CHARACTER_POSTFIX = "_unlocked";
    static constexpr const char* CHARACTER_LEVEL_POSTFIX = "_level";
};

// Added to a fighter's effects: holds a reference to that fighter.
class CharacterReferenceHolder : public Component {
public:
    FIELDS(CharacterReferenceHolder, Component, character)
    Ref<CharacterBase> Character() const { return character; }
    void SetCharacter(const Ref<CharacterBase>& newCharacter) { character = newCharacter; }

private:
    Ref<CharacterBase> character;
};

// Gives its body part a random velocity and a spin as soon as it is created.
class BodyPartVelocitySetter : public Component {
public:
    FIELDS(BodyPartVelocitySetter, Component, velocityMinX, velocityMaxX, velocityMinY, velocityMaxY,
           angleVelocity)
    void OnStart() override;

private:
    float velocityMinX = -500, velocityMaxX = 500, velocityMinY = 400, velocityMaxY = 500;
    float angleVelocity = 20;  // radians per second
};
