/*
 * Shows pictures and openings on a body part by giving them as decals to the skeleton's slot that
 * bears this object's name. UpdateMask builds their meshes from fills and cuts, on enabling, after
 * the skeleton is rebuilt and when something is added while running. AddCutDecal creates a wound
 * from a blueprint, and its cut and fill take the same path.
 */
#include "dormant/duel/MaskArmature.h"

#include "engine/core/Random.h"
#include "engine/render/DrawList.h"
#include "engine/render/Tessellator.h"
#include "game/characters/MaskManager.h"

REGISTER(MaskedArmature)
REGISTER(CutDecal)
REGISTER(MaskArmature)

void MaskArmature::OnEnable() {
    if (Ref<Skeleton> puppet = Puppet()) Subscribe(puppet->OnRebuilt, &MaskArmature::UpdateMask);
    UpdateMask();
}

void MaskArmature::OnDisable() {
    // Only the decals are taken off the skeleton. The lists keep their entries, so OnEnable can
    // show them again.
    for (const Masked& all : {fills, cuts})
        for (const Ref<MaskedArmature>& one : all)
            if (Ref<Skeleton> puppet = Puppet()) puppet->SetDecal(-1, {}, one);
}

void MaskArmature::Add(Masked& to, const Ref<MaskedArmature>& one) {
    // Empty entries go first, so that they don't count towards MAX_MASKED.
    std::erase(to, nullptr);
    if (!one || to.size() >= MAX_MASKED || std::find(to.begin(), to.end(), one) != to.end()) return;
    to.push_back(one);
    if (IsRunning()) UpdateMask();
}

void MaskArmature::Remove(Masked& from, const Ref<MaskedArmature>& one) {
    if (Ref<Skeleton> puppet = Puppet(); puppet && std::erase(from, one) > 0) puppet->SetDecal(-1, {}, one);
}

// Adds the openings last, so that they are on top of the fills.
void MaskArmature::UpdateMask() {
    Ref<Skeleton> puppet = Puppet();
    const int slot = puppet ? puppet->Slot(Name()) : -1;
    if (slot < 0) return;
    for (const Ref<MaskedArmature>& picture : fills) {
        if (!picture || !picture->Drawing()) continue;
        ArtMesh drawn;
        // Goes from the picture's space through the world to the space of this part. Without
        // rotation or scaling, a picture at x = 130 on a part at x = 100 is drawn at x = 30.
        drawn.Add(*picture->Drawing(), 0, glm::inverse(Object().ToWorld()) * picture->Object().ToWorld());
        puppet->SetDecal(slot, std::move(drawn), picture);
    }
    for (const Ref<MaskedArmature>& shape : cuts)
        if (shape && shape->Drawing()) puppet->SetDecal(slot, MakeOpening(*shape), shape);
}

// The inside of the body part: its bone on a dark background, clipped to the opening's shape.
ArtMesh MaskArmature::MakeOpening(const MaskedArmature& shape) const {
    const Matrix4 place = glm::inverse(Object().ToWorld()) * shape.Object().ToWorld();
    const std::span<const Ring> drawn = shape.Drawing()->ContoursOf(0);
    std::vector<Ring> edges(drawn.begin(), drawn.end());
    // The outline must be in the part's space too, as it gives both the background's size and the
    // clipping shape.
    for (Ring& ring : edges)
        for (Vector2& corner : ring) corner = Vector2(place * Vector4(corner, 0, 1));

    const Rect area = Tessellator::BoundsOf(edges);
    const std::uint32_t dark = PackColor(SHADOW_INK);
    ArtMesh opening{{{area.min, dark},
                     {{area.max.x, area.min.y}, dark},
                     {area.max, dark},
                     {{area.min.x, area.max.y}, dark}},
                    {0, 1, 2, 0, 2, 3}};
    const Ref<Art> bones = Art::Load(skeletonArt);
    if (const int bone = bones ? bones->PartIndex(Name()) : -1; bone >= 0)
        opening.Add(*bones, bone, glm::inverse(bones->Parts()[std::size_t(bone)].place));
    // Clips last, so that the background and the bone are both cut to the shape.
    opening.ClipTo(Tessellator().Outline({&edges}));
    return opening;
}

void MaskArmature::AddCutDecal(float directionX) {
    Ref<MaskBase> part = Get<MaskBase>();
    Ref<Skeleton> puppet = Puppet();
    const Ref<Art> bones = Art::Load(skeletonArt);
    const int bone = bones ? bones->PartIndex(Name()) : -1;
    if (!part || !puppet || bone < 0 || blueprintsCutDecal.empty()) return;
    if (!CanAddCutDecal()) return part->FadeOut();

    // From here on CanAddCutDecal is false while the wound exists, and the next call fades the
    // part out.
    cutDecal = Scene::Instantiate(CosmeticRandom().Element(blueprintsCutDecal), &Object());
    const Vector4 middle(bones->BoundsOf(bone).Center(), 0, 1);
    cutDecal->Object().SetLocalPosition(
        Vector3(glm::inverse(bones->Parts()[std::size_t(bone)].place) * middle));
    AddMaskedCut(cutDecal->maskedCut);
    AddMaskedFill(cutDecal->maskedFill);
    part->CreateMeat(directionX);
    for (const std::string& slot : additionalCutSlots) puppet->HideSlot(puppet->Slot(slot));
}
