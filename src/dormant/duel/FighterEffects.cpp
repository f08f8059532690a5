/*
 * Fits effects to a fighter by scaling them or choosing their variant, and starts some on
 * creation.
 */
#include "dormant/duel/FighterEffects.h"

#include "dormant/SceneObjectExtensions.h"

REGISTER(GUIEffectsScale)
REGISTER(FreezeEffectMeshSelector)

void GUIEffectsScale::SetScalingTranform(const Ref<SceneObject>& fighter) {
    if (scalingTranform || !fighter) return;
    // Remembered even if nothing is scaled, so later calls do nothing.
    scalingTranform = fighter;
    if (!isParentTransformScale) return;
    const float factor = std::max(fighter->LocalScale().x, fighter->LocalScale().y);
    Object().SetLocalScale(Object().LocalScale() * Vector3(factor, factor, isZScale ? factor : 1));
    for (const Ref<ParticleEffect>& effect : Object().GetAllBelow<ParticleEffect>(true)) {
        SceneObject& place = effect->Object();
        // Cancels the parent's scaling: at factor 2, a child at 10 moves to 5, which is 10 again
        // once doubled.
        if (!isChildrenPositionScale && &place != &Object())
            place.SetLocalPosition(place.LocalPosition() / factor);
        // Effects already playing are started again after the change.
        if (effect->IsPlaying()) effect->Play();
    }
}

void FreezeEffectMeshSelector::SetMesh(CharacterType build) {
    // A build without an entry keeps the present effects, but they are still shown.
    const std::string mesh = meshesDictionary.Get(build, "");
    for (const Ref<ParticleEffect>& effect : particleSystems)
        if (effect && !mesh.empty()) effect->SetEffect(mesh);
    if (particlesObject) particlesObject->SetActive(true);
}

class GUIEffectPlayOnAwake : public Component {
    FIELDS(GUIEffectPlayOnAwake, Component)
    void OnWake() override { SceneObjectAnimationExtension::PlayFX(&Object()); }
};
REGISTER(GUIEffectPlayOnAwake)
