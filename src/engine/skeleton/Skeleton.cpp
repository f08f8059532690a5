/*
 * Animates a skeleton and draws it. SetUp builds the pose from bone data and, if there is one, a
 * drawing; while there is no pose, lookups return neutral values and commands do nothing. Step
 * then moves the tracks on, applies them to the bones and raises events, and DrawPose goes through
 * the slots in drawing order. The pose itself is stored unflipped: methods that hand out or take
 * bone positions and angles mirror them. Event handlers may replace the pose or destroy the
 * skeleton, so code that runs after them checks for that first.
 */
#include "engine/skeleton/Skeleton.h"

#include "engine/core/Clock.h"
#include "engine/render/DrawList.h"
#include "engine/scene/Resources.h"
#include "engine/skeleton/SkeletonPose.h"

REGISTER(Skeleton)

Skeleton::Skeleton() = default;
// Defined here, where SkeletonPose is complete: the header only declares that class, and a
// unique_ptr can't delete an incomplete type.
Skeleton::~Skeleton() = default;

// Attached renderers and decals are dropped with the old pose, because they refer to its slots and
// pieces by index. If the data can't be loaded, the pose stays null.
void Skeleton::SetUp(std::string skeletonPath, std::string buildName, std::string artPath) {
    skeleton = skeletonPath.empty() ? "animation/skeleton" : std::move(skeletonPath);
    build = std::move(buildName);
    art = std::move(artPath);
    attachedRenderers.clear();
    decals.clear();
    pose = nullptr;

    // An explicit art path wins. Otherwise a drawing beside the skeleton is used if it exists:
    // "props/Crab" looks for "props/Crab.svg". With neither, the skeleton has bones but no drawing
    // of its own.
    Ref<Art> drawing;
    if (!art.empty())
        drawing = Art::Load(art);
    else if (Resources::Exists(skeleton + ".svg"))
        drawing = Art::Load(skeleton);
    // A copy, so that `build` keeps what the caller asked for, even if that was nothing.
    std::string wanted = build;
    if (wanted.empty() && drawing) wanted = drawing->Data("build");
    if (Ref<SkeletonData> data = SkeletonData::Load(skeleton, wanted)) {
        pose = std::make_unique<SkeletonPose>(data, drawing);
        // Gives the bones their positions now, so that they can be read before the first frame.
        Step(0);
    }
    // Raised even if loading failed. Bone indexes from the old data may be wrong now, so listeners
    // look them up again, as BoneFollower::FindBone does.
    OnRebuilt();
}

void Skeleton::OnWake() {
    // Keeps a pose that code has set up before waking. If neither path is set, it waits for a call
    // of SetUp instead of loading the default skeleton. SetUp takes its strings by value, so it
    // can be given the members that it overwrites.
    if (!pose && !(skeleton.empty() && art.empty())) SetUp(skeleton, build, art);
    if (!animation.empty() && !Playing(0)) {  // a parent wakes first, and may have started another animation
        Play(0, animation, loop);
        // Applies the start of the animation at once, so that the rest pose doesn't show first.
        Step(0);
    }
}

// The skeleton may be enabled again somewhere else, for example by an object pool. It mustn't blend from the
// old pose then.
void Skeleton::OnDisable() {
    Renderer::OnDisable();
    if (pose) pose->ResetBlending();
}

void Skeleton::OnFrame() {
    // Step multiplies by `speed`, so the plain frame time is passed here.
    if (!isManual) Step(Clock::DeltaTime());
}

Ref<SkeletonData> Skeleton::Data() const {
    return pose ? pose->data : nullptr;
}
Ref<Art> Skeleton::Drawing() const {
    return pose ? pose->drawing : nullptr;
}

// ---------------------------------------------------------------- playing

Ref<TrackEntry> Skeleton::Play(int track, std::string_view name, bool loops) {
    Ref<AnimationClip> clip = pose ? pose->data->Find(name) : nullptr;
    if (!clip) return {};
    Ref<TrackEntry> entry = pose->Play(track, clip, loops);
    // Handlers run before the caller gets the entry, so what the caller connects to it afterwards
    // misses events raised here.
    DispatchEvents();
    return entry;
}

Ref<TrackEntry> Skeleton::Queue(int track, std::string_view name, bool loops, float delay) {
    Ref<AnimationClip> clip = pose ? pose->data->Find(name) : nullptr;
    if (!clip) return {};
    Ref<TrackEntry> entry = pose->Queue(track, clip, loops, delay);
    DispatchEvents();  // on an empty track, the animation has started at once
    return entry;
}

void Skeleton::FadeOut(int track, float seconds) {
    if (!pose) return;
    pose->FadeOut(track, seconds);
    DispatchEvents();
}
void Skeleton::ClearTrack(int track) {
    if (!pose) return;
    pose->Clear(track);
    DispatchEvents();
}
void Skeleton::ClearTracks() {
    if (!pose) return;
    pose->ClearAll();
    DispatchEvents();
}

Ref<TrackEntry> Skeleton::Playing(int track) const {
    return pose ? pose->Playing(track) : nullptr;
}
std::string Skeleton::PlayingName(int track) const {
    Ref<TrackEntry> entry = Playing(track);
    return entry ? entry->Animation() : "";
}
bool Skeleton::Has(std::string_view name) const {
    return pose && pose->data->Has(name);
}
float Skeleton::DurationOf(std::string_view name) const {
    // Has is asked first because Find logs an error for a missing animation.
    return Has(name) ? pose->data->Find(name)->Duration() : 0;
}

// The order matters: OnPosed handlers place bones between the base pose and the final one, and
// events come last, so that their handlers see final bone positions. With `speed` 0.5, a step of
// 0.02 seconds advances the tracks by 0.01.
void Skeleton::Step(float seconds) {
    if (!pose) return;
    Ref<Skeleton> self = this;
    // Handlers may destroy this skeleton, or set it up again.
    const SkeletonPose* stepped = pose.get();
    // SetUp replaces the pose object, so a different pointer means a new set-up. `stepped` is only
    // compared, since its pose may have been deleted.
    auto isGone = [&] { return !self || pose.get() != stepped; };

    pose->Advance(seconds * speed);
    // Asked once, so that PoseBase and the branch below act on the same answer.
    bool isPosedByOthers = OnPosed.HasSubscribers();
    pose->PoseBase(isPosedByOthers);
    if (isPosedByOthers) {
        OnPosed();
        if (isGone()) return;
    }
    pose->PoseShown();
    OnUpdated();
    if (!isGone()) DispatchEvents();
}

// Needs a pose; callers check that.
void Skeleton::DispatchEvents() {
    if (pose->pendingEvents.empty()) return;
    Ref<Skeleton> self = this;
    SkeletonPose* dispatchedPose = pose.get();
    // Takes the list out before calling handlers. If a handler calls Play, the new events go into
    // a fresh list and are raised inside that call, before the rest of this one, and the loop's
    // list doesn't change under it.
    std::vector<SkeletonPose::PendingEvent> pendingEvents = std::move(pose->pendingEvents);
    for (const SkeletonPose::PendingEvent& one : pendingEvents) {
        // A handler of an earlier event may have replaced this entry.
        TrackEntry& entry = *one.entry;
        if (!Referable::IsAlive(entry.GetObjectId())) continue;
        switch (one.kind) {
            case SkeletonPose::PendingEvent::Kind::Start:
                OnStart(&entry);
                break;
            case SkeletonPose::PendingEvent::Kind::Event:
                entry.OnEvent(*one.event);
                // The entry's own handlers come first and may destroy the skeleton, and this event
                // belongs to it.
                if (self) OnEvent(*one.event);
                break;
            case SkeletonPose::PendingEvent::Kind::Complete:
                entry.OnComplete();
                if (self) OnComplete(&entry);
                break;
            case SkeletonPose::PendingEvent::Kind::End:
                entry.OnEnd();
                // Comes after OnEnd, so that its handlers can still use their references to the
                // entry.
                entry.InvalidateRefs();
                break;
        }
        if (!self) return;
    }
    // If a handler has set up another pose, or events are waiting again, the old list is simply
    // dropped: moving it back would overwrite them.
    if (pose.get() == dispatchedPose && pose->pendingEvents.empty()) {
        pendingEvents.clear();
        pose->pendingEvents = std::move(pendingEvents);  // gives the empty list back, to reuse its memory
    }
}

void Skeleton::SetToRest() {
    SetBonesToRest();
    SetSlotsToRest();
}
void Skeleton::SetBonesToRest() {
    if (pose) pose->SetBonesToRest();
}
void Skeleton::SetSlotsToRest() {
    if (pose) pose->SetSlotsToRest();
}

// ---------------------------------------------------------------- bones

// Bone positions and angles are in the object's space, so they are mirrored if the skeleton is flipped.

int Skeleton::Bone(std::string_view name) const {
    // The index holds only for the current data, so look it up again after OnRebuilt.
    return pose ? pose->data->BoneIndex(name) : -1;
}

// Lets callers pass on the -1 of a failed lookup: BonePosition then gives 0,0, BoneAngle 0 and
// BoneToWorld the object's own matrix. The sign is tested before the cast, which would turn -1
// into a huge number.
bool Skeleton::HasBone(int bone) const {
    return pose && bone >= 0 && std::size_t(bone) < pose->world.size();
}

Vector2 Skeleton::BonePosition(int bone) const {
    if (!HasBone(bone)) return Vector2(0);
    Vector2 at = pose->world[std::size_t(bone)].at;
    return {flipped ? -at.x : at.x, at.y};
}

float Skeleton::BoneAngle(int bone) const {
    if (!HasBone(bone)) return 0;
    float heading = pose->Heading(bone);
    // Mirrors the direction left to right: 30 degrees becomes 150. The result isn't wrapped: -90
    // becomes 270.
    return flipped ? 180 - heading : heading;
}

bool Skeleton::IsBoneMirrored(int bone) const {
    // A flip reverses the answer, so a mirrored bone in a flipped skeleton counts as not mirrored.
    return HasBone(bone) && (pose->mirrored[std::size_t(bone)] < 0) != flipped;
}

Matrix4 Skeleton::BoneToWorld(int bone) const {
    if (!HasBone(bone)) return Object().ToWorld();
    Affine place = pose->world[std::size_t(bone)];
    // Multiplied from the left, this negates the x of both axes and of the position: a bone at 3,2
    // moves to -3,2.
    if (flipped) place = Affine{{-1, 0}, {0, 1}, {0, 0}} * place;
    const Matrix4& world = Object().ToWorld();
    // Leaves out the object's position, which must be added to the bone's position but not to its
    // axes.
    auto turned = [&world](Vector2 way) { return world[0] * way.x + world[1] * way.y; };
    return {turned(place.x), turned(place.y), world[2], turned(place.at) + world[3]};
}

Vector3 Skeleton::BoneWorldPosition(int bone) const {
    return Object().PointToWorld(Vector3(BonePosition(bone), 0));
}

float Skeleton::BoneWorldAngle(int bone) const {
    // Turns a direction instead of adding angles, so that scaling and mirroring of the object
    // count too. The last 0 keeps the object's position out of it.
    return WrapAngle(AngleOf(Flat(Object().ToWorld() * Vector4(Direction(BoneAngle(bone)), 0, 0))));
}

void Skeleton::PlaceBone(int bone, Vector2 position, float angle) {
    if (!HasBone(bone)) return;
    // The same mirroring as in BonePosition and BoneAngle, which undoes itself: 30 was reported as
    // 150, and 180 - 150 is 30 again. So a bone can be placed with the values that were read from
    // it.
    if (flipped) {
        position.x = -position.x;
        angle = 180 - angle;
    }
    pose->PlaceBone(bone, position, angle);
}

void Skeleton::SetBoneScale(int bone, Vector2 scale) {
    if (HasBone(bone)) pose->codeScales[std::size_t(bone)] = scale;
}

// ---------------------------------------------------------------- slots

int Skeleton::Slot(std::string_view name) const {
    return pose ? pose->data->SlotIndex(name) : -1;
}

bool Skeleton::HasSlot(int slot) const {
    return pose && slot >= 0 && std::size_t(slot) < pose->slots.size();
}

void Skeleton::ShowInSlot(int slot, std::string_view artPart) {
    if (HasSlot(slot)) pose->Show(slot, artPart.empty() ? -1 : pose->FindPiece(artPart));
}

void Skeleton::ShowInSlot(int slot, const Ref<Art>& other, std::string_view artPart) {
    if (!HasSlot(slot)) return;
    // A missing drawing or part gives -1, which empties the slot instead of leaving the old part
    // there.
    int part = other ? other->PartIndex(artPart) : -1;
    pose->Show(slot, part < 0 ? -1 : pose->AddPiece(other, part));
}

void Skeleton::AddFallbackArt(const Ref<Art>& fallbackArt) {
    if (pose && fallbackArt) pose->AddFallbackArt(fallbackArt);
}

std::string Skeleton::ShownInSlot(int slot) const {
    const SkeletonPose::Piece* piece = HasSlot(slot) ? pose->Shown(slot) : nullptr;
    return piece && piece->art ? piece->art->Parts()[std::size_t(piece->part)].name : "";
}

void Skeleton::TintSlot(int slot, Color color) {
    if (HasSlot(slot)) pose->slots[std::size_t(slot)].tint = color;
}
void Skeleton::HideSlot(int slot, bool hide) {
    if (HasSlot(slot)) pose->slots[std::size_t(slot)].hidden = hide;
}
void Skeleton::FreezeSlot(int slot, bool freeze) {
    if (HasSlot(slot)) pose->slots[std::size_t(slot)].frozen = freeze;
}

// ---------------------------------------------------------------- drawing

void Skeleton::AttachRenderer(int slot, const Ref<Renderer>& renderer, bool inFront) {
    if (!HasSlot(slot) || !renderer) return;
    // A renderer is listed once at most, so attaching it again moves it to the new slot or side.
    // Entries of destroyed renderers are removed on the way.
    std::erase_if(attachedRenderers,
                  [&](const AttachedRenderer& one) { return !one.renderer || one.renderer == renderer; });
    attachedRenderers.push_back({slot, inFront, renderer});
    // DrawAttachedRenderers compares this with itself. When another component takes the renderer
    // over, the entry stays in the list but no longer draws.
    renderer->SetDrawnBy(Ref<Component>(this));
}

void Skeleton::DrawAttachedRenderers(DrawList& list, int slot, bool inFront) const {
    for (const AttachedRenderer& one : attachedRenderers)
        if (one.slot == slot && one.inFront == inFront && one.renderer && one.renderer->IsRunning() &&
            one.renderer->DrawnBy() == this)
            one.renderer->Draw(list);
}

float Skeleton::SetDecal(int slot, ArtMesh picture, const Ref<const Referable>& owner) {
    // Comes before the checks below, so that slot -1 or an empty slot still removes the owner's
    // old decal.
    std::erase_if(decals, [&](const Decal& one) { return !one.owner || one.owner == owner; });
    const SkeletonPose::Piece* piece = HasSlot(slot) ? pose->Shown(slot) : nullptr;
    if (!piece || !piece->art) return 0;
    // With a default Affine as the bone's place, PlaceOf gives the part's place in the bone's
    // space. Its inverse takes the picture from there to the drawing's space, and DrawPose can
    // then draw it with the part's matrix.
    const Affine toArt = pose->PlaceOf(*piece, pose->data->Slots()[std::size_t(slot)].bone, {}).Inverse();
    for (ArtVertex& corner : picture.corners) corner.position = toArt * corner.position;
    const float seen = picture.ClipTo(piece->art->ContoursOf(piece->part, piece->excludedParts));
    // Remembers the shown piece: the decal isn't drawn while the slot shows another one, and
    // returns with its own.
    decals.push_back({slot, pose->slots[std::size_t(slot)].shown, owner, std::move(picture)});
    return seen;
}

void Skeleton::Draw(DrawList& list) const {
    DrawPose(list, InterpolatedTransform(), tint);
}

void Skeleton::DrawAt(DrawList& list, Matrix4 place, Color all) const {
    // DrawPose doesn't look at `flipped`, so the matrix must contain the flip.
    if (flipped) place[0] = -place[0];
    DrawPose(list, place, all);
}

void Skeleton::DrawPose(DrawList& list, const Matrix4& place, Color all) const {
    if (!pose) return;
    // Interpolates between the last two poses if they were made in physics steps. Otherwise draws the current
    // pose.
    bool isInterpolated = !pose->isNewer && pose->rememberedPoses == 2;
    float blend = InterpolationFactor(), unit = Length(Vector3(place[1]));
    bool isMirrored = IsMirrored(place);
    for (std::uint16_t slot : pose->order) {
        const int holder = pose->data->Slots()[slot].bone;
        if (pose->codeScales[std::size_t(holder)] == Vector2(0)) continue;  // also hides attached renderers
        if (!attachedRenderers.empty()) DrawAttachedRenderers(list, slot, false);
        const SkeletonPose::SlotState& state = pose->slots[slot];
        const SkeletonPose::Piece* piece = state.hidden ? nullptr : pose->Shown(slot);
        const Art* shown = piece ? piece->art.Get() : nullptr;
        Color color = all * state.tint;
        // With an alpha of 0, the part, its shadow and its decals are skipped, but attached
        // renderers are still drawn.
        if (shown && color.a > 0) {
            const SlotData& data = pose->data->Slots()[slot];
            std::size_t bone = std::size_t(data.bone);
            Affine now = isInterpolated ? Affine::Interpolate(pose->before[bone], pose->now[bone], blend)
                                        : pose->world[bone];
            // The determinant is 0 if the bone is squashed to a line or a point, which leaves no
            // area to draw.
            if (now.Determinant() != 0) {
                Matrix4 at = place * pose->PlaceOf(*piece, data.bone, now).ToMatrix();
                if (data.shadow)
                    list.Shadow(*shown, piece->part, at, color.a, unit, piece->excludedParts, isMirrored);
                // Without exclusions, one call draws the part and its children. Otherwise only the
                // parts listed in the piece are drawn.
                if (piece->excludedParts.empty())
                    list.PartWithChildren(*shown, piece->part, at, color);
                else
                    for (int part : piece->parts) list.Part(*shown, part, at, color);
                for (const Decal& decal : decals)
                    if (decal.slot == slot && decal.piece == state.shown && decal.owner)
                        list.Triangles(decal.picture.corners, decal.picture.indices, at, color);
            }
        }
        if (!attachedRenderers.empty()) DrawAttachedRenderers(list, slot, true);
    }
}

void Skeleton::RememberPose() {
    if (!pose) return;
    if (!isManual) {
        // Makes DrawPose use the current pose. If the skeleton becomes manual later, it needs two
        // new poses before it interpolates, so it never blends from an outdated one.
        pose->rememberedPoses = 0;
        return;
    }
    // The last pose becomes the one before, and the oldest list is overwritten, which reuses its
    // memory.
    std::swap(pose->before, pose->now);
    pose->now = pose->world;
    pose->rememberedPoses = std::min(pose->rememberedPoses + 1, 2);
    pose->isNewer = false;
}

Rect Skeleton::BoneBounds(int bone) const {
    Rect bounds = Rect::Nothing();
    if (!HasBone(bone)) return bounds;
    for (std::size_t i = 0; i < pose->slots.size(); ++i) {
        const SkeletonPose::Piece* piece = pose->slots[i].hidden ? nullptr : pose->Shown(int(i));
        if (!piece || !piece->art || !piece->asAtRest || pose->data->Slots()[i].bone != bone) continue;
        const Rect part = piece->art->BoundsOf(piece->part);
        if (part.IsNothing()) continue;
        // A default Affine stands in for the bone's place, so the result doesn't depend on the
        // current pose.
        const Affine place = pose->PlaceOf(*piece, bone, Affine());
        // All four corners are needed because the part may be turned: a square with sides of 2,
        // turned by 45 degrees, is about 2.83 wide.
        for (Vector2 corner :
             {part.min, part.max, Vector2(part.min.x, part.max.y), Vector2(part.max.x, part.min.y)})
            bounds.Add(place * corner);
    }
    return bounds;
}

Rect Skeleton::Bounds() const {
    Rect bounds = Rect::Nothing();
    if (!pose) return bounds;
    Affine object = Affine::Of(Object().ToWorld());
    // Only the axis is negated, so the drawing is mirrored about the object's position, which
    // stays where it is.
    if (flipped) object.x = -object.x;
    for (std::size_t i = 0; i < pose->slots.size(); ++i) {
        const SkeletonPose::Piece* piece = pose->slots[i].hidden ? nullptr : pose->Shown(int(i));
        if (!piece || !piece->art) continue;
        int bone = pose->data->Slots()[i].bone;
        Affine place = object * pose->PlaceOf(*piece, bone, pose->world[std::size_t(bone)]);
        // Parts on a bone that is scaled to nothing would otherwise stretch the bounds to a point
        // where nothing is seen.
        if (place.Determinant() == 0) continue;
        Rect part = piece->art->BoundsOf(piece->part);
        if (part.IsNothing()) continue;
        for (Vector2 corner :
             {part.min, part.max, Vector2(part.min.x, part.max.y), Vector2(part.max.x, part.min.y)})
            bounds.Add(place * corner);
    }
    if (bounds.IsNothing()) bounds.Add(object.at);  // it shows nothing: return its position
    return bounds;
}
