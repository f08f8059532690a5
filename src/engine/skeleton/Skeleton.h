#pragma once
// Skeletal animation of fighters, props, some weapons and parts of the interface. The file format is
// described in tools/art/animation/format.md. At rest, a skeleton stands at 0,0 and faces right.

#include <map>
#include <memory>

#include "engine/render/ArtMesh.h"
#include "engine/render/Renderer.h"

class SkeletonFile;

// An animation, for all builds (body shapes) of a skeleton.
class AnimationClip : public Referable {
public:
    const std::string& Name() const { return name; }
    float Duration() const { return length; }
    const std::vector<std::pair<float, std::string>>& Events() const { return events; }

private:
    friend class SkeletonFile;
    friend class SkeletonPose;
    std::string name;
    float length = 0;
    std::vector<std::pair<float, std::string>> events;
    std::shared_ptr<const struct ClipTracks> tracks;
};

struct BoneData {
    std::string name;
    int parent = -1;
    float x = 0, y = 0, angle = 0, length = 0;
};
struct SlotData {
    std::string name;
    int bone = -1;
    std::string art;     // the part that it shows at rest
    bool shadow = true;  // true if that part casts a shadow
};

// The bones and slots of one build, shared by all skeletons that use it. A build is a body shape, such as
// "normal" or "beefy".
class SkeletonData : public Referable {
public:
    // Examples: "animation/skeleton" with build "normal", "props/Crab", "weapons/Phone",
    // "ui/skeletons/chest". Without a build, returns the first one.
    static Ref<SkeletonData> Load(std::string_view path, std::string_view build = "");

    const std::vector<BoneData>& Bones() const { return bones; }
    const std::vector<SlotData>& Slots() const { return slots; }
    int BoneIndex(std::string_view name) const;  // -1 when there is none
    int SlotIndex(std::string_view name) const;
    // The slot's collision shape: convex, in the space of its bone. Null if it has none.
    const std::vector<Vector2>* Box(std::string_view slot) const;
    // Finds an animation in the skeleton's own file or, if that has none, in assets/animation/animations and
    // assets/props. If it is missing, logs an error once and returns an empty reference.
    Ref<AnimationClip> Find(std::string_view animation) const;
    bool Has(std::string_view animation) const;
    const std::string& Build() const { return build; }

private:
    friend class SkeletonFile;
    friend class SkeletonPose;
    std::string build;
    std::vector<BoneData> bones;
    std::vector<SlotData> slots;
    std::map<std::string, std::vector<Vector2>, std::less<>> boxes;
    SkeletonFile* file = nullptr;
    int buildIndex = 0;
};

class Skeleton;

// An animation that plays on a track. Exists until it is replaced, has faded out or its track is cleared.
class TrackEntry : public Referable {
public:
    const std::string& Animation() const { return clip->Name(); }
    float Duration() const { return clip->Duration(); }
    int Track() const { return track; }

    // These values may be changed while it plays.
    // `time`: seconds since its start; in a loop, it grows beyond the duration. If code moves it forwards,
    // the events in between are still raised.
    float time = 0;
    float endTime = INFINITE;  // `time` at which it stops; without `loop`, it also stops at its duration
    float blendTime = 0;       // seconds of the blend from the previous pose
    float speed = 1;
    float strength = 1;  // weight: below 1, track 0 blends with the rest pose, and higher tracks add less
    bool loop = false;

    Event<const std::string&> OnEvent;
    Event<> OnComplete;  // at its end, and at the end of each round of a loop
    Event<> OnEnd;       // it was replaced or cleared, or has faded out

private:
    friend class Skeleton;
    friend class SkeletonPose;
    Ref<AnimationClip> clip;
    int track = 0;
    float raisedUntil = -1;  // events up to this time have been raised
    float secondsAtEnd = 0;  // seconds that have passed since it stopped at its end
    float blendElapsed = 0;  // seconds of its blend that have passed
    float fadeTime = 0, fadeLeft = 0;
    float startAt = 0;  // while it is queued: starts when the entry before it reaches this time
};

// Draws and animates a skeleton in the scene.
class Skeleton : public Renderer {
public:
    FIELDS(Skeleton, Renderer, skeleton, build, art, animation, loop, speed)
    static void DescribeMore(auto& c) { c.Field("manual", &Skeleton::isManual); }
    Skeleton();
    ~Skeleton() override;

    // Loads a skeleton and its drawing, and starts in the rest pose. Defaults for empty arguments: the
    // fighters' skeleton; the build for which the drawing was made; the drawing with the skeleton's name.
    void SetUp(std::string skeletonPath, std::string buildName, std::string artPath);
    Ref<SkeletonData> Data() const;
    Ref<Art> Drawing() const;

    // --- Playing. If an animation is missing, an error is logged, nothing changes, and the returned entry is
    // empty.
    Ref<TrackEntry> Play(int track, std::string_view animation, bool loop);
    // Plays an animation after the last one of the track: when that completes (if it loops: at the end of its
    // current round) or, with a delay, this many seconds after its start.
    Ref<TrackEntry> Queue(int track, std::string_view animation, bool loop, float delay = 0);
    void FadeOut(int track, float seconds);
    void ClearTrack(int track);  // track 0 leaves its pose as it is; others remove what they added
    void ClearTracks();
    Ref<TrackEntry> Playing(int track) const;
    std::string PlayingName(int track) const;
    bool Has(std::string_view animation) const;
    float DurationOf(std::string_view animation) const;  // 0 when there is none

    // Advances the animation. Called every frame, unless SetManual(true) leaves that to the game. Step(0)
    // only applies the current pose.
    void Step(float seconds);
    void SetManual(bool manual) { isManual = manual; }
    float speed = 1;
    // Undoes what animations, a ragdoll and ShowInSlot have changed. Scales, tints, and hidden or frozen
    // slots stay as they are.
    void SetToRest();
    void SetBonesToRest();
    void SetSlotsToRest();

    // For entries of all tracks.
    Event<TrackEntry*> OnStart, OnComplete;
    Event<const std::string&> OnEvent;
    Event<> OnRebuilt;  // after SetUp
    // Raised after track 0 was applied, but before the final positions of the bones are known: a ragdoll
    // places its bones here. Changes by higher tracks are added afterwards.
    Event<> OnPosed;
    Event<> OnUpdated;  // all bones are in their final positions

    // --- Bones. Positions and angles are in this object's space, unless the name says World.
    int Bone(std::string_view name) const;
    Vector2 BonePosition(int bone) const;
    float BoneAngle(int bone) const;      // degrees; direction of its x axis, even if its scale is 0
    bool IsBoneMirrored(int bone) const;  // in the space of this object
    Matrix4 BoneToWorld(int bone) const;
    Vector3 BoneWorldPosition(int bone) const;
    float BoneWorldAngle(int bone) const;
    // Places a bone, for this pose only. Call it in OnPosed; the order of the bones doesn't matter.
    void PlaceBone(int bone, Vector2 position, float angle);
    // An additional scale, which stays until it is changed. 0 hides everything that is attached to the bone.
    void SetBoneScale(int bone, Vector2 scale);

    // --- Slots. What code shows in a slot stays until an animation changes that slot, or until it is reset.
    int Slot(std::string_view name) const;
    // Shows a part of its own drawing or, if that lacks it, of fallback or shared art. "" empties the slot.
    void ShowInSlot(int slot, std::string_view artPart);
    // Shows a part of another drawing, with that part's origin on the slot's bone. If it is a fighter's
    // drawing, the part is placed as on that fighter.
    void ShowInSlot(int slot, const Ref<Art>& other, std::string_view artPart);
    // Adds a drawing whose parts animations can show if the skeleton's own drawing lacks them. It comes
    // before the drawings that all skeletons from the same file share.
    void AddFallbackArt(const Ref<Art>& fallbackArt);
    std::string ShownInSlot(int slot) const;
    void TintSlot(int slot, Color color);
    void HideSlot(int slot, bool hide = true);      // animations can't show it again
    void FreezeSlot(int slot, bool freeze = true);  // animations can't change what it shows

    // Draws another renderer in front of a slot or behind it, at that renderer's own position: a weapon in
    // the hand, a rider on a seat. Ends when the renderer is destroyed, or drawn by another component.
    void AttachRenderer(int slot, const Ref<Renderer>& renderer, bool inFront = true);
    // Draws a decal, such as a wound, on the part that a slot shows. It is clipped to the part's outline, and
    // moves, fades and disappears with the part. `picture` is in the space of the slot's bone. Each owner has
    // one decal: a new one replaces it, slot -1 only removes it, and it disappears with its owner. Returns
    // the visible fraction of its area.
    float SetDecal(int slot, ArtMesh picture, const Ref<const Referable>& owner);

    Rect Bounds() const override;
    Rect BoneBounds(int bone) const;  // bounds of its own drawing on this bone, in the bone's space
    void Draw(DrawList& list) const override;
    void DrawAt(DrawList& list, Matrix4 place, Color all) const;  // for the canvas
    void RememberPose() override;
    void OnWake() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    struct AttachedRenderer {
        int slot;
        bool inFront;
        Ref<Renderer> renderer;
    };
    struct Decal {
        int slot, piece;
        Ref<const Referable> owner;
        ArtMesh picture;  // in the drawing's space
    };
    void DispatchEvents();
    bool HasBone(int bone) const;
    bool HasSlot(int slot) const;
    void DrawPose(DrawList& list, const Matrix4& place, Color all) const;
    void DrawAttachedRenderers(DrawList& list, int slot, bool inFront) const;

    std::string skeleton, build, art, animation;
    bool loop = true, isManual = false;
    std::unique_ptr<class SkeletonPose> pose;
    std::vector<AttachedRenderer> attachedRenderers;
    std::vector<Decal> decals;
};

// Moves its object along with a bone.
class BoneFollower : public Component {
public:
    FIELDS(BoneFollower, Component, skeleton, bone, followAngle, followScale, followMirror)
    void Follow(const Ref<Skeleton>& newSkeleton, std::string boneName);
    const std::string& BoneName() const { return bone; }
    Ref<Skeleton> Puppet() const { return skeleton; }
    void Place();  // follows the bone at once; called after each pose
    void OnEnable() override;
    void OnDisable() override;
    void OnAfterFrame() override;

    bool followAngle = true, followScale = false, followMirror = true;

private:
    void FindBone();

    Ref<Skeleton> skeleton;
    std::string bone;
    int index = -1;
    unsigned transformVersion = 0;
    Connection updated, rebuilt;
};
