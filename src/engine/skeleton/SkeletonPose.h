#pragma once
// The state of one skeleton: what plays on its tracks, where its bones are and what its slots show. It is
// kept in flat lists, so that a step neither compares strings nor allocates memory.

#include <deque>

#include "engine/skeleton/SkeletonFile.h"

// An affine 2D transform: moves a point p to x * p.x + y * p.y + at.
struct Affine {
    Vector2 x{1, 0}, y{0, 1}, at{0};

    static Affine Of(float angle, Vector2 scale, Vector2 at) {
        Vector2 heading = Direction(angle);
        return {heading * scale.x, Vector2(-heading.y, heading.x) * scale.y, at};
    }
    static Affine Of(const Matrix4& place) { return {Flat(place[0]), Flat(place[1]), Flat(place[3])}; }
    Vector2 TransformDirection(Vector2 v) const { return x * v.x + y * v.y; }
    Vector2 operator*(Vector2 point) const { return TransformDirection(point) + at; }
    Affine operator*(const Affine& o) const {
        return {TransformDirection(o.x), TransformDirection(o.y), TransformDirection(o.at) + at};
    }
    float Determinant() const { return x.x * y.y - x.y * y.x; }
    Affine Inverse() const;
    static Affine Interpolate(const Affine& a, const Affine& b, float t);
    Matrix4 ToMatrix() const { return {{x, 0, 0}, {y, 0, 0}, {0, 0, 1, 0}, {at, 0, 1}}; }
};

class SkeletonPose {
public:
    SkeletonPose(const Ref<SkeletonData>& data, const Ref<Art>& drawing);

    // --- Tracks.
    Ref<TrackEntry> Play(int track, const Ref<AnimationClip>& clip, bool loop);
    Ref<TrackEntry> Queue(int track, const Ref<AnimationClip>& clip, bool loop, float delay);
    void FadeOut(int track, float seconds);
    void Clear(int track);
    void ClearAll();
    TrackEntry* Playing(int track) const;

    // --- A step: call these in this order. Afterwards, `pendingEvents` has the events to raise.
    void Advance(float seconds);
    void PoseBase(bool withPlaces);  // applies track 0 only; `withPlaces` also updates `world`
    void PlaceBone(int bone, Vector2 position, float angle);
    void PoseShown();

    // An event of an entry, which Skeleton raises after the step.
    struct PendingEvent {
        enum class Kind { Start, Event, Complete, End };
        Kind kind;
        std::shared_ptr<TrackEntry> entry;  // Refs to it are empty if it was replaced in the meantime
        const std::string* event;
    };
    std::vector<PendingEvent> pendingEvents;

    void ResetBlending() {  // the next pose isn't blended or interpolated with the last one
        hasMoved = false;
        rememberedPoses = 0;
        for (const auto& track : tracks)
            if (track->entry) track->entry->blendElapsed = track->entry->blendTime;
    }
    void SetBonesToRest();
    void SetSlotsToRest();
    float Heading(int bone) const;  // degrees; direction of its x axis, even if its scale is 0

    // --- Slots.
    void Show(int slot, int piece);        // -1: nothing
    int FindPiece(std::string_view name);  // -1 if there is none
    int AddPiece(const Ref<Art>& art, int part);
    void AddFallbackArt(const Ref<Art>& art);  // its parts come before those of the shared drawings

    // A part of a drawing that a slot can show.
    struct Piece {
        Ref<Art> art;
        int part = -1;
        bool asAtRest = false;           // drawn where it is in the rest pose; moves with the bone from there
        Affine fromArt;                  // if not asAtRest: from the drawing's space to the part's own
        std::vector<int> excludedParts;  // nested parts that have slots of their own
        std::vector<int> parts;          // parts to draw one by one, if some are excluded
    };
    struct SlotState {
        int base = -1, shown = -1;  // in `pieces`; base: set by track 0 or code; shown: after all tracks
        Color tint;
        bool hidden = false, frozen = false;
    };
    const Piece* Shown(int slot) const;
    Affine PlaceOf(const Piece& piece, int bone, const Affine& boneNow) const {
        return boneNow * (piece.asAtRest ? fromRest[std::size_t(bone)] : piece.fromArt);
    }

    Ref<SkeletonData> data;
    Ref<Art> drawing;
    std::vector<SlotState> slots;
    std::vector<std::uint16_t> order;   // slots from back to front
    std::vector<Vector2> codeScales;    // factors from SetBoneScale
    std::vector<Affine> world;          // transforms of the bones, in the skeleton's own space
    std::vector<std::int8_t> mirrored;  // for each bone: -1 if it is mirrored, else 1
    std::vector<Affine> before, now;    // `world` at the last two calls of RememberPose
    int rememberedPoses = 0;            // how many of these two are valid
    bool isNewer = false;               // `world` has changed since the last RememberPose

private:
    struct Move {
        float angle = 0, x = 0, y = 0, sx = 1, sy = 1;
    };
    struct Track {
        int number = 0;
        std::shared_ptr<TrackEntry> entry;
        std::deque<std::shared_ptr<TrackEntry>> waiting;
        std::vector<Move> from;   // the pose from which its animation is blended
        std::vector<Move> added;  // higher tracks only: what they add to the pose
    };

    Track& At(int number);
    std::shared_ptr<TrackEntry> Make(int track, const Ref<AnimationClip>& clip, bool loop) const;
    void Start(Track& track, std::shared_ptr<TrackEntry> entry);
    static void DropWaiting(Track& track);
    void End(Track& track);
    void Run(Track& track, float seconds);
    void QueueEventsUntil(const std::shared_ptr<TrackEntry>& entry, float time);
    static Move Interpolate(const Move& a, const Move& b, float t);
    static float WeightOf(const TrackEntry& entry);  // from its strength and fading
    void Evaluate(const TrackEntry& entry, std::vector<Move>& moves) const;
    void ApplyPlacedBones();
    void ShowSlots(const TrackEntry& entry, bool isBase);
    void ComputeTransforms(const std::vector<Move>& pose, bool withCodeScales);
    void UpdateDrawOrder(const std::vector<std::uint16_t>* inFront);
    int PieceOf(int artNumber);

    SkeletonFile& file;
    std::vector<std::unique_ptr<Track>> tracks;  // sorted by number
    // Bones relative to their parents. `base` is the pose from track 0 or a ragdoll. The changes of higher
    // tracks are added to `shown`, because in `base` they would accumulate.
    std::vector<Move> rest, base, shown;
    std::vector<Move> lastBase;               // `base` in the last step: blends start from it
    const std::vector<Move>* angles = &base;  // the list from which `world` was computed
    bool hasMoved = false;                    // false: still in the rest pose, with nothing to blend from
    std::vector<Affine> fromRest;             // from the skeleton's space to that of each bone at rest
    struct Placed {
        bool isPlaced = false;
        Vector2 position{0};
        float angle = 0;
    };
    std::vector<Placed> placed;
    bool hasPlaced = false;
    std::vector<Piece> pieces;
    std::vector<int> pieceOfArt;        // the piece for each art number; UNKNOWN until it is needed
    std::vector<Ref<Art>> fallbackArt;  // searched from the end: shared art, then that of AddFallbackArt
    const std::vector<std::uint16_t>* front = nullptr;  // slots that are drawn last
};
