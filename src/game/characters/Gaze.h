#pragma once
// Turns a fighter's head after what flies, and back when nothing does.
//
// It has a say in his pose only as long as the head is turned: a puppet that nobody leads is posed faster.

#include "game/characters/CharacterBase.h"

class Gaze : public Component {
public:
    FIELDS(Gaze, Component)
    void Follow(const Ref<SceneObject>& what) { followed = what; }  // until it is gone, or another one comes
    void OnStep() override;
    void OnDisable() override;

private:
    void TurnHead();
    float WantedAngle(const CharacterBase& character) const;

    Ref<SceneObject> followed;
    Connection posed;
    float turned = 0;  // degrees upwards
};
