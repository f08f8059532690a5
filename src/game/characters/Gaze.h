#pragma once
// Turns a fighter's head towards flying weapons and falling fighters, and back when there are none. It
// subscribes to OnPosed only while the head is turned, because a skeleton without subscribers is posed
// faster.

#include "game/characters/CharacterBase.h"

class Gaze : public Component {
public:
    FIELDS(Gaze, Component)
    void Follow(const Ref<SceneObject>& what) { followed = what; }  // until it is destroyed or replaced
    void OnStep() override;
    void OnDisable() override;

private:
    void TurnHead();
    float WantedAngle(const CharacterBase& character) const;

    Ref<SceneObject> followed;
    Connection posed;
    float headAngle = 0;  // degrees upwards
};
