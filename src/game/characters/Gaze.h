#pragma once
// Turns a fighter's head after what flies, and back when nothing does.

#include "game/characters/CharacterBase.h"

class Gaze : public Component {
public:
    static void Describe(Class<Gaze>& c);
    void OnEnable() override;
    void OnDisable() override;

private:
    void TurnHead();
    float WantedAngle() const;

    Ref<CharacterBase> character;
    Connection posed;
    float turned = 0;  // degrees upwards
};
