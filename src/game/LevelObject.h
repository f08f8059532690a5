#pragma once
// Base of everything that stands or flies in a match.

#include "engine/scene/Scene.h"

ENUM(LevelObjectType, None = 0, Character = 1, Weapon = 2, Bird = 4, Target = 5, Apple = 7, AppleBoy = 8,
     PowerUp = 9, AppleGreen = 10, Lemon = 11, Orange = 12, Pear = 13, Pineapple = 14, Pumpkin = 15,
     Zombie = 16, Equipment = 17)

class LevelObject : public Component {
public:
    FIELDS(LevelObject, Component, type)
    static inline Event<Vector3> OnJumpingOtOfWaterSplash;  // where a fighter has jumped out of the water

    LevelObjectType Type() const { return type; }
    // Moves all renderers of the target (by default this object) in front of the dark overlay of a finishing
    // scene. The second function puts them behind everything else there.
    void SetFatalityIgnoreLayer(const Ref<SceneObject>& target = nullptr);
    void SetFatalityDimIgnoreLayerBack(const Ref<SceneObject>& target = nullptr);

protected:
    LevelObjectType type = LevelObjectType::None;
};
