// Effects in a fighter's hand: one while the "idle" animation plays, and others that animation events start,
// such as spilled beer.

#include "game/characters/Character.h"
#include "game/weapons/Emission.h"
#include "game/world/GUIEffectController.h"

// Creates effects and hangs them on a body part. It keeps no reference to them: the caller owns
// the copy it gets, as GUIEffectCreator does below.
class EmissionCharacter : public Component {
public:
    FIELDS(EmissionCharacter, Component, rightArmEffect, rightArmByEventEffect, rightArmByEventSecondEffect,
           isBodyUnavailable)

    // The fields above say "right arm", but their effects belong to the skeleton's left hand, "hand_l".
    enum class IdleEffectPositionType {
        // Has no effect assigned: StartIdleEffect returns null for it.
        RightArm = 1,
        LeftArm = 2,
        LeftArmByEvent = 3,
        LeftArmByEventSecond = 4
    };

    Ref<SceneObject> StartIdleEffect(const Ref<SceneObject>& parent, Vector3 position, EmitType emitType,
                                     IdleEffectPositionType effect);
    void AddObjectToPartOfBody(const Ref<SceneObject>& object, const Ref<SceneObject>& parent,
                               Vector3 position, std::string_view bodyPartName);

private:
    AssetLink rightArmEffect, rightArmByEventEffect, rightArmByEventSecondEffect;
    // If true, the body part is looked up under this object even when the parent is a character.
    bool isBodyUnavailable = false;
};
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
    // A blueprint without EmittedSystemInfo is accepted for any event type.
    if (Ref<EmittedSystemInfo> info = blueprint->Get<EmittedSystemInfo>(); info && info->emitType != emitType)
        return {};
    Ref<SceneObject> copy = Scene::Instantiate(blueprint);
    AddObjectToPartOfBody(copy, parent, position, "hand_l");
    // Must come after AddObjectToPartOfBody, which resets the local transform. The blueprint's
    // offset from the hand thus replaces `position`.
    copy->SetLocalScale(blueprint->LocalScale());
    copy->SetLocalPosition(blueprint->LocalPosition());
    // Effects started by events get a fixed world rotation instead of that of the hand.
    // GUIEffectCreator sets it again after each frame.
    if (effect != Type::LeftArm) copy->SetRotation(Quaternion(1, 0, 0, 0));
    return copy;
}

void EmissionCharacter::AddObjectToPartOfBody(const Ref<SceneObject>& object, const Ref<SceneObject>& parent,
                                              Vector3 position, std::string_view bodyPartName) {
    if (!object) return;
    Ref<CharacterBase> character = parent ? parent->Get<CharacterBase>() : nullptr;
    // The character's skeleton is used if the parent has one and it is available, otherwise this
    // component's own object.
    const SceneObject& body = character && !isBodyUnavailable ? character->Object() : Object();
    // Bone followers are preferred if the body has a root for them; otherwise the part is searched
    // for in the body itself.
    Ref<SceneObject> followers = body.Find(CharacterBase::FollowBonesRootName);
    object->SetParent(followers ? followers->Find(bodyPartName) : body.Find(bodyPartName), false);
    // Clears the local transform first, because the world position set next would be lost the
    // other way round.
    object->ResetLocal();
    object->SetPosition(position);
}

// Shows the effects of the EmissionCharacter on the same object: one while "idle" plays, the others between
// their start and end events.
class GUIEffectCreator : public Component {
public:
    FIELDS(GUIEffectCreator, Component, skeletonAnimation, bodyTransform)
    Ref<SceneObject> BodyTransform() const { return bodyTransform; }
    void OnEnable() override;
    void OnAfterFrame() override;

private:
    // The values index both `effects` and TYPES in Show, so all three must keep the same order.
    // EFFECTS is the size of the array.
    enum Hand { IDLE, BY_EVENT, BY_EVENT_SECOND, EFFECTS };
    void Show(Hand which, bool isShown);
    void TrackChanged(TrackEntry* entry);
    void EventCame(const std::string& name);

    Ref<Skeleton> skeletonAnimation;
    Ref<SceneObject> bodyTransform;
    // Created when first shown, then switched on and off instead of being created again.
    Ref<SceneObject> effects[EFFECTS];
};
REGISTER(GUIEffectCreator)

void GUIEffectCreator::OnEnable() {
    // Without a skeleton there are no subscriptions, so no effect is ever created.
    if (!skeletonAnimation) return;
    Subscribe(skeletonAnimation->OnStart, &GUIEffectCreator::TrackChanged);
    Subscribe(skeletonAnimation->OnComplete, &GUIEffectCreator::TrackChanged);
    Subscribe(skeletonAnimation->OnEvent, &GUIEffectCreator::EventCame);
}

void GUIEffectCreator::Show(Hand which, bool isShown) {
    using Type = EmissionCharacter::IdleEffectPositionType;
    constexpr Type TYPES[] = {Type::LeftArm, Type::LeftArmByEvent, Type::LeftArmByEventSecond};
    Ref<EmissionCharacter> emission = Get<EmissionCharacter>();
    // Nothing is created just to be hidden. If creation returns null, the next request to show the
    // effect tries again.
    if (!effects[which] && isShown && emission) {
        effects[which] = emission->StartIdleEffect(&Object(), Vector3(0), EmitType::Shoot, TYPES[which]);
        // A new effect starts out inactive, so Switch below receives it hidden, whatever the state
        // of the blueprint.
        if (effects[which]) effects[which]->SetActive(false);
    }
    GUIEffectController::Switch(effects[which], isShown);
}

// Runs when an animation starts and when it completes. An idle animation that completes therefore
// keeps its effect.
void GUIEffectCreator::TrackChanged(TrackEntry* entry) {
    const bool isIdle = entry->Animation() == GUIEffectController::IDLE_ANIMATION;
    Show(IDLE, isIdle);
    // Effects started by events may go on during idle. Any other animation hides them, even if
    // their end event never came.
    if (isIdle) return;
    Show(BY_EVENT, false);
    Show(BY_EVENT_SECOND, false);
}

void GUIEffectCreator::EventCame(const std::string& name) {
    struct Spill {
        std::string_view begin, end;
        Hand which;
    };
    // Names are compared whole, so "Idle_Spill_Beer" doesn't also trigger "Idle_Spill". Three of
    // the pairs share one effect, and the end event of any of them hides it.
    constexpr Spill SPILLS[] = {{"Idle_Spill", "Idle_Spill_End", BY_EVENT},
                                {"Idle_Spill_Beer", "Idle_Spill_Beer_End", BY_EVENT},
                                {"Idle_Spill_Fries", "Idle_Spill_Fries_End", BY_EVENT_SECOND},
                                {"Money_start", "Money_end", BY_EVENT}};
    for (const Spill& spill : SPILLS)
        if (name == spill.begin || name == spill.end) Show(spill.which, name == spill.begin);
}

void GUIEffectCreator::OnAfterFrame() {
    // The effects are attached to the hand and would turn with it, so their world rotation is set
    // anew after each frame. The idle effect is left out and follows the hand.
    for (Hand which : {BY_EVENT, BY_EVENT_SECOND})
        if (effects[which]) effects[which]->SetRotation(Quaternion(1, 0, 0, 0));
}
