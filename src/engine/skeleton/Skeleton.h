#pragma once
// Skeletal puppets: fighters, props, weapons that move, skeletons of the interface. The files' format is
// tools/art/animation/format.md. A puppet stands at 0,0 and faces right.

#include <map>
#include <memory>

#include "engine/render/Renderer.h"
#include "engine/render/Snippet.h"

class SkeletonFile;

// One animation, for all builds.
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
    bool shadow = true;  // whether that throws one
};

// Bones and slots of one build, shared by all who have it.
class SkeletonData : public Referable {
public:
    // "animation/skeleton" with build "normal", "props/Crab", "weapons/Phone", "ui/skeletons/chest". Without
    // a build: the first.
    static Ref<SkeletonData> Load(std::string_view path, std::string_view build = "");

    const std::vector<BoneData>& Bones() const { return bones; }
    const std::vector<SlotData>& Slots() const { return slots; }
    int BoneIndex(std::string_view name) const;  // -1 when there is none
    int SlotIndex(std::string_view name) const;
    const std::vector<Vector2>* Box(std::string_view slot) const;  // convex, on the slot's bone
    // From its own file, or from assets/animation/animations. None, logged once, when there is none.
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

// One playing of an animation on a track. It lives until it is replaced, has ended or its track is cleared.
class TrackEntry : public Referable {
public:
    const std::string& Animation() const { return clip->Name(); }
    float Duration() const { return clip->Duration(); }
    int Track() const { return track; }

    // All writable while it plays.
    // Seconds since its start; grows beyond the duration in loops. What code skips forwards is still told:
    // events on the way, and the end.
    float time = 0;
    float endTime = INFINITE;  // it stands still there; no later than the duration when it doesn't loop
    float blendTime = 0;       // seconds that it takes out of the pose before it
    float speed = 1;
    float strength = 1;  // of what a higher track adds
    bool loop = false;

    Event<const std::string&> OnEvent;
    Event<> OnComplete;  // at its end, and at the end of each round of a loop
    Event<> OnEnd;       // it was replaced or cleared, or has faded out

private:
    friend class Skeleton;
    friend class SkeletonPose;
    Ref<AnimationClip> clip;
    int track = 0;
    float told = -1;    // events up to this time have been told
    float stood = 0;    // seconds that it has stood at its end
    float blended = 0;  // seconds of its blend that have passed
    float fadeTime = 0, fadeLeft = 0;
    float startAt = 0;  // while it waits: the time of the one before it at which it starts
};

// A puppet in the scene: its pose, its tracks and how it is drawn.
class Skeleton : public Renderer {
public:
    FIELDS(Skeleton, Renderer, skeleton, build, art, animation, loop, speed)
    static void DescribeMore(auto& c) { c.Field("manual", &Skeleton::isManual); }
    Skeleton();
    ~Skeleton() override;

    // Loads skeleton and drawing anew and starts in the pose of rest. Left empty: the fighters' skeleton, the
    // build that the drawing was made for, the drawing that has the name of the skeleton.
    void SetUp(std::string skeletonPath, std::string buildName, std::string artPath);
    Ref<SkeletonData> Data() const;
    Ref<Art> Drawing() const;

    // --- Playing. A missing animation is logged and changes nothing, and the entry is empty then.
    Ref<TrackEntry> Play(int track, std::string_view animation, bool loop);
    // After the last one of its track: when that completes (a loop: at the end of its running round), or so
    // many seconds after that one's start.
    Ref<TrackEntry> Queue(int track, std::string_view animation, bool loop, float delay = 0);
    void FadeOut(int track, float seconds);
    void ClearTrack(int track);  // 0: the pose stays as it is; others take back what they added
    void ClearTracks();
    Ref<TrackEntry> Playing(int track) const;
    std::string PlayingName(int track) const;
    bool Has(std::string_view animation) const;
    float DurationOf(std::string_view animation) const;  // 0 when there is none

    // Moves it on. By itself it steps each frame; with SetManual the game steps it. 0 seconds pose it.
    void Step(float seconds);
    void SetManual(bool manual) { isManual = manual; }
    float speed = 1;
    // What animations, a ragdoll and ShowInSlot did. Scales, tints and other switches of code stay.
    void SetToRest();
    void SetBonesToRest();
    void SetSlotsToRest();

    // Of any track.
    Event<TrackEntry*> OnStart, OnComplete;
    Event<const std::string&> OnEvent;
    Event<> OnRebuilt;  // after SetUp
    // Between the animation of track 0 and the final places of the bones: a ragdoll writes its bones here.
    // What higher tracks add comes on top.
    Event<> OnPosed;
    Event<> OnUpdated;  // all bones stand

    // --- Bones. Places are in the space of this object unless they say world.
    int Bone(std::string_view name) const;
    Vector2 BonePosition(int bone) const;
    float BoneAngle(int bone) const;      // where its x axis points, also while its scale is 0
    bool IsBoneMirrored(int bone) const;  // in the space of this object
    Matrix4 BoneToWorld(int bone) const;
    Vector3 BoneWorldPosition(int bone) const;
    float BoneWorldAngle(int bone) const;
    // Puts a bone somewhere for this pose alone; call it in OnPosed, in any order. In the space of this
    // object.
    void PlaceBone(int bone, Vector2 position, float angle);
    // A factor that stays until it is changed: 0 hides what hangs on the bone.
    void SetBoneScale(int bone, Vector2 scale);

    // --- Slots. What code puts there stays until an animation keys that slot or it is reset.
    int Slot(std::string_view name) const;
    void ShowInSlot(int slot, std::string_view artPart);  // a part of its own drawing, "" for nothing
    // Parts of another drawing stand with their own 0,0 on the slot's bone; those of a figure as on that
    // figure.
    void ShowInSlot(int slot, const Ref<Art>& other, std::string_view artPart);
    // What its animations show and its own drawing lacks comes from there, rather than from what all have.
    void Lend(const Ref<Art>& things);
    std::string ShownInSlot(int slot) const;
    void TintSlot(int slot, Color color);
    void HideSlot(int slot, bool hide = true);      // whatever animations say
    void FreezeSlot(int slot, bool freeze = true);  // keeps what it shows, whatever animations say

    // Another thing drawn between the slots, at its own place: a weapon in the hand, a rider on a seat. It
    // ends with that thing, or when somebody else draws it.
    void DrawWith(int slot, const Ref<Renderer>& renderer, bool inFront = true);
    // Prints a picture, such as a wound, on the part that a slot shows: it ends at the part's edge, and
    // moves, fades and goes with it. It lies in the space of the slot's bone, and stays until its owner is
    // gone or prints another (in no slot, -1: none). Returns how much of it is seen.
    float Print(int slot, Snippet picture, const Ref<const Referable>& owner);

    Rect Bounds() const override;
    Rect DrawnOn(int bone) const;  // what is seen of its own drawing there, in the bone's space
    void Draw(DrawList& list) const override;
    void DrawAt(DrawList& list, Matrix4 place, Color all) const;  // for the canvas
    void RememberPose() override;
    void OnWake() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    struct Held {
        int slot;
        bool inFront;
        Ref<Renderer> renderer;
    };
    struct Printed {
        int slot, piece;
        Ref<const Referable> owner;
        Snippet picture;  // in the drawing's space
    };
    void TellNews();
    bool HasBone(int bone) const;
    bool HasSlot(int slot) const;
    void DrawPose(DrawList& list, const Matrix4& place, Color all) const;
    void DrawHeld(DrawList& list, int slot, bool inFront) const;

    std::string skeleton, build, art, animation;
    bool loop = true, isManual = false;
    std::unique_ptr<class SkeletonPose> pose;
    std::vector<Held> held;
    std::vector<Printed> prints;
};

// Keeps its object where a bone is, in the world.
class BoneFollower : public Component {
public:
    FIELDS(BoneFollower, Component, skeleton, bone, followAngle, followScale, followMirror)
    void Follow(const Ref<Skeleton>& newSkeleton, std::string boneName);
    const std::string& BoneName() const { return bone; }
    Ref<Skeleton> Puppet() const { return skeleton; }
    void Place();  // at once, not only after the next pose
    void OnEnable() override;
    void OnDisable() override;
    void OnAfterFrame() override;

    bool followAngle = true, followScale = false, followMirror = true;

private:
    void FindBone();

    Ref<Skeleton> skeleton;
    std::string bone;
    int index = -1;
    unsigned placeVersion = 0;
    Connection updated, rebuilt;
};
