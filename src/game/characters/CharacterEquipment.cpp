/*
 * Finds a held thing's grip offset, from its mesh or else from a fixed offset, and applies it when
 * hanging the thing on a pivot.
 */
#include "game/characters/CharacterEquipment.h"

#include "engine/scene/Resources.h"

REGISTER(CharacterEquipment)

Vector2 CharacterEquipment::AnchorPointOffset() {
    if (anchorPointOffset) return *anchorPointOffset;
    if (!weaponMesh) {
        anchorPointOffset = anchorPointInPixels;
    } else {
        const Rect bounds = weaponMesh->Bounds();  // empty if the drawing is missing
        // An anchorPoint of 0.5 gives no offset; 0.75 across a width of 200 gives 50.
        anchorPointOffset = bounds.IsNothing() ? Vector2(0) : (anchorPoint - 0.5f) * bounds.Size();
    }
    return *anchorPointOffset;
}

void CharacterEquipment::SetPositionInHands(const Ref<SceneObject>& pivot) {
    Object().SetParent(pivot, false);
    Object().ResetLocal();
    Object().SetLocalPosition(Vector3(AnchorPointOffset(), 0));
}
