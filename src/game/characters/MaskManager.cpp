/*
 * Turns a collision into visible wounds on one body part. ApplyDamage finds the part by its
 * collider, adds a random unused decal of the right type, and for a strong hit swaps the flesh for
 * bones. OnStart has to run first: it gives each part the skeleton and its stock of decals, and
 * without them AddDecal does nothing. The name of a part's object links everything, as it is also
 * used to look up its slot, its bone and its piece of the bone drawing.
 */
#include "game/characters/MaskManager.h"

#include "engine/core/Random.h"
#include "engine/scene/Resources.h"

REGISTER(Decal)
REGISTER(MaskBase)
REGISTER(MaskManager)

// ---------------------------------------------------------------- one part

void MaskBase::AddDecal(DecalType type, float x, float y) {
    // Holds indices instead of decals, so that the chosen one can be erased from unusedDecals
    // below.
    std::vector<std::size_t> fitting;
    for (std::size_t i = 0; i < unusedDecals.size(); ++i)
        if (unusedDecals[i] && unusedDecals[i]->DecalType() == type) fitting.push_back(i);
    // The stock is not refilled, so once a type is used up, further hits of that type leave no new
    // mark and remove no old one.
    if (fitting.empty() || !skeleton) return;
    const std::size_t chosen = CosmeticRandom().Element(fitting);
    // New wounds go to the back, so the front is the oldest. With 3 present, a fourth replaces the
    // first.
    if (currentDecals.size() >= MAX_DECALS) {
        if (currentDecals.front()) Scene::Destroy(&currentDecals.front()->Object());
        currentDecals.erase(currentDecals.begin());
    }

    // Must come before the erase, after which the index stands for another blueprint or none.
    Ref<Decal> decal = Scene::Instantiate(unusedDecals[chosen], &Object());
    unusedDecals.erase(unusedDecals.begin() + std::ptrdiff_t(chosen));
    currentDecals.push_back(decal);
    decal->Object().SetLocalAngle(CosmeticRandom().Number(0, 360));

    Vector2 place(x, y), middle = place;
    if (Ref<Collider> part = CachedMaskCollider()) {
        const std::vector<Vector2> outline = part->Outline();
        middle = Vector2(0);
        // The average of the corners, so a side with many corners pulls this point towards it.
        for (Vector2 corner : outline) middle += corner / float(outline.size());
        // A hit beside the part is first brought to the nearest point of its collider.
        place = Flat(part->ClosestPoint({place, 0}));
    }
    // Moves the wound from the hit towards the part's centre, until most of it is visible.
    constexpr float MOST = 0.8f;
    constexpr int STEPS = 8;
    const Ref<Art> drawing = decal->Drawing();
    float seen = 0;
    // Tries up to nine places, from step 0 at the hit to step 8 at the centre. If a hit at x = 10
    // has its centre at x = 2, step 2 tries x = 8. If too little is visible even at the centre,
    // the wound stays there.
    for (int step = 0; drawing && seen < MOST && step <= STEPS; ++step) {
        decal->Object().SetPosition({place + (middle - place) * (float(step) / STEPS), Position().z});
        ArtMesh picture;
        // Converts the drawing from the decal's space to the world and from there to the part's
        // space. It is rebuilt in each step because the decal has moved.
        picture.Add(*drawing, 0, glm::inverse(Object().ToWorld()) * decal->Object().ToWorld());
        seen = skeleton->SetDecal(skeleton->Slot(SlotName()), std::move(picture), decal);
    }
}

void MaskBase::RemoveDecals() {
    // Removed decals do not return to unusedDecals, so healing does not make them available again.
    for (const Ref<Decal>& decal : std::exchange(currentDecals, {}))
        if (decal) Scene::Destroy(&decal->Object());
    FadeIn();
}

void MaskBase::TintSlots(Color color) {
    if (!skeleton || !skeleton->Data()) return;
    const std::vector<SlotData>& slots = skeleton->Data()->Slots();
    const int bone = skeleton->Bone(SlotName());
    for (int slot = 0; slot < int(slots.size()); ++slot) {
        const std::string& name = slots[std::size_t(slot)].name;
        // Linked slots are tinted whatever their bone or name. Others must be on the part's own
        // bone, and there the prefix spares the bare bones: for "head", "skeleton_head" keeps its
        // colour.
        const bool isLinked = std::find(additionalFadeSlots.begin(), additionalFadeSlots.end(), name) !=
                              additionalFadeSlots.end();
        if (isLinked || (slots[std::size_t(slot)].bone == bone && !name.starts_with("skeleton_")))
            skeleton->TintSlot(slot, color);
    }
}
void MaskBase::FadeOut() {
    TintSlots(Color().WithAlpha(0));
}
void MaskBase::FadeIn() {
    TintSlots({});
}

void MaskBase::CreateMeat(float directionX) {
    if (!fxMeatDrop) return;
    Ref<SceneObject> meat = Scene::Instantiate(fxMeatDrop, &Object());
    meat->SetLocalPosition(Vector3(0));
    // Half a turn about the vertical axis mirrors the drop for hits to the left. A direction of 0
    // counts as right.
    meat->SetEuler({0, directionX < 0 ? 180 : 0, 0});
}

// ---------------------------------------------------------------- all parts

void MaskManager::OnStart() {
    currentMasks = Object().GetAllBelow<MaskBase>();
    for (const Ref<MaskBase>& mask : currentMasks) {
        mask->skeleton = characterAnimation;
        // A copy, because AddDecal uses up unusedDecals while the blueprints stay complete.
        mask->unusedDecals = mask->blueprintsDecal;
    }
}

Ref<MaskBase> MaskManager::GetMask(std::string_view slotName) const {
    for (const Ref<MaskBase>& mask : currentMasks)
        if (mask && mask->SlotName() == slotName) return mask;
    return {};
}
Ref<MaskBase> MaskManager::FindMaskWithCollider(const Ref<Collider>& collider) const {
    // Without the check of collider, a null one would match the first part that has no collider.
    for (const Ref<MaskBase>& mask : currentMasks)
        if (mask && collider && mask->CachedMaskCollider() == collider) return mask;
    return {};
}
void MaskManager::AddDecal(const Ref<MaskBase>& mask, DecalType type, float x, float y) {
    if (mask) mask->AddDecal(type, x, y);
}

void MaskManager::ApplyDamage(const CollisionInfo& info) {
    Ref<MaskBase> mask = FindMaskWithCollider(info.otherCollider);
    AddDecal(mask, info.decalType, info.position.x, info.position.y);
    // The wound above is added even if no cut follows. The limit itself does not cut: with
    // collisionForceCut = 10, a force of 10 leaves just the decal.
    if (info.shouldDisableCuts || info.boneName.empty() || !mask || info.force <= collisionForceCut) return;
    CutToTheBone(mask, info.direction.x);
}

void MaskManager::CutToTheBone(const Ref<MaskBase>& mask, float directionX) {
    if (!mask) return;
    mask->CreateMeat(directionX);
    SetAttachmentToDamaged(mask->SlotName());
    for (const std::string& name : mask->additionalFadeSlots)
        characterAnimation->HideSlot(characterAnimation->Slot(name));
}

void MaskManager::SetAttachmentToDamaged(const std::string& slotName) {
    const int flesh = characterAnimation->Slot(slotName),
              bones = characterAnimation->Slot("skeleton_" + slotName);
    Ref<Art> skeleton = Art::Load(skeletonArt);
    // Everything is checked before the first change, so a part that lacks a bone slot or a bone
    // drawing keeps its flesh instead of leaving a gap.
    if (flesh < 0 || bones < 0 || !skeleton || skeleton->PartIndex(slotName) < 0) return;
    characterAnimation->HideSlot(flesh);
    characterAnimation->ShowInSlot(bones, skeleton, slotName);
    characterAnimation->FreezeSlot(bones);
}
