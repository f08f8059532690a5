#include "game/weapons/EmissionCharacter.h"

#include "game/characters/Character.h"
#include "game/weapons/Emission.h"

REGISTER(EmissionCharacter)

Ref<SceneObject> EmissionCharacter::StartIdleEffect(const Ref<SceneObject>& parent, Vector3 position,
                                                    EmitType emitType, IdleEffectPositionType effect) {
    using Type = IdleEffectPositionType;
    Ref<SceneObject> blueprint = effect == Type::LeftArm          ? rightArmEffect.GetAsset()
                                 : effect == Type::LeftArmByEvent ? rightArmByEventEffect.GetAsset()
                                 : effect == Type::LeftArmByEventSecond
                                     ? rightArmByEventSecondEffect.GetAsset()
                                     : Ref<SceneObject>();
    if (!blueprint) return {};
    if (Ref<EmittedSystemInfo> info = blueprint->Get<EmittedSystemInfo>(); info && info->emitType != emitType)
        return {};
    Ref<SceneObject> copy = Scene::Instantiate(blueprint);
    AddObjectToPartOfBody(copy, parent, position, "hand_l");
    copy->SetLocalScale(blueprint->LocalScale());
    copy->SetLocalPosition(blueprint->LocalPosition());
    if (effect != Type::LeftArm) copy->SetRotation(Quaternion(1, 0, 0, 0));
    return copy;
}

void EmissionCharacter::AddObjectToPartOfBody(const Ref<SceneObject>& object, const Ref<SceneObject>& parent,
                                              Vector3 position, std::string_view bodyPartName) {
    if (!object) return;
    Ref<CharacterBase> character = parent ? parent->Get<CharacterBase>() : nullptr;
    const SceneObject& body = character && !isBodyUnavailable ? character->Object() : Object();
    Ref<SceneObject> followers = body.Find(CharacterBase::FollowBonesRootName);
    object->SetParent(followers ? followers->Find(bodyPartName) : body.Find(bodyPartName), false);
    object->ResetLocal();
    object->SetPosition(position);
}
