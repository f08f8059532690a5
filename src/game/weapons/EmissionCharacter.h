#pragma once
// What glows in a fighter's hand while nothing happens.

#include "game/HitRecords.h"
#include "utils/AssetLink.h"

class EmissionCharacter : public Component {
public:
    FIELDS(EmissionCharacter, Component, rightArmEffect, rightArmByEventEffect, rightArmByEventSecondEffect,
           isUnflippedWithScale, isBodyUnavailable)

    // Fighters look right, so what the fields call the right arm is the left one of the puppet.
    enum class IdleEffectPositionType {
        RightArm = 1,
        LeftArm = 2,
        LeftArmByEvent = 3,
        LeftArmByEventSecond = 4
    };

    Ref<SceneObject> StartIdleEffect(const Ref<SceneObject>& parent, Vector3 position, EmitType emitType,
                                     IdleEffectPositionType effect);
    void AddObjectToPartOfBody(const Ref<SceneObject>& object, const Ref<SceneObject>& parent,
                               Vector3 position, std::string_view bodyPartName);
    // Parts that are marked so stay as they are when the fighter looks left.
    bool IsUnflippedWithScale() const { return isUnflippedWithScale; }

private:
    AssetLink rightArmEffect, rightArmByEventEffect, rightArmByEventSecondEffect;
    bool isUnflippedWithScale = false, isBodyUnavailable = false;
};
