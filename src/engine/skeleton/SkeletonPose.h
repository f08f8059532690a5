#pragma once
// The pose of one puppet: what plays on its tracks, where its bones are and what its slots show. Flat lists:
// a step neither compares texts nor takes memory.

#include <deque>

#include "engine/skeleton/SkeletonFile.h"

// A place in the plane with its scales: a point p lies at x * p.x + y * p.y + at.
struct Affine {
    Vector2 x{1, 0}, y{0, 1}, at{0};

    static Affine Of(float angle, Vector2 scale, Vector2 at) {
        Vector2 heading = Direction(angle);
        return {heading * scale.x, Vector2(-heading.y, heading.x) * scale.y, at};
    }
    static Affine Of(const Matrix4& place) { return {Flat(place[0]), Flat(place[1]), Flat(place[3])}; }
    Vector2 Turned(Vector2 v) const { return x * v.x + y * v.y; }
    Vector2 operator*(Vector2 point) const { return Turned(point) + at; }
    Affine operator*(const Affine& o) const { return {Turned(o.x), Turned(o.y), Turned(o.at) + at}; }
    float Determinant() const { return x.x * y.y - x.y * y.x; }
    Affine Inverse() const;
    static Affine Between(const Affine& a, const Affine& b, float t);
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

    // --- A step, in this order. What it has to tell is in `news`.
    void Advance(float seconds);
    void PoseBase(bool withPlaces);  // without what higher tracks add
    void PlaceBone(int bone, Vector2 position, float angle);
    void PoseShown();

    // What happened to an entry.
    struct News {
        enum class Kind { Start, Event, Complete, End };
        Kind kind;
        std::shared_ptr<TrackEntry> entry;  // its Ref is empty when it was replaced meanwhile
        const std::string* event;
    };
    std::vector<News> news;

    void Forget() {  // what was seen before
        hasMoved = false;
        remembered = 0;
        for (const auto& track : tracks)
            if (track->entry) track->entry->blended = track->entry->blendTime;
    }
    void SetBonesToRest();
    void SetSlotsToRest();
    float Heading(int bone) const;  // where its x axis points, also at scale 0

    // --- Slots.
    void Show(int slot, int piece);        // -1: nothing
    int FindPiece(std::string_view name);  // -1 when nothing is called so
    int AddPiece(const Ref<Art>& art, int part);
    void Lend(const Ref<Art>& art);  // before what all who have this skeleton can show

    // What a slot can show.
    struct Piece {
        Ref<Art> art;
        int part = -1;
        bool asAtRest = false;     // moves as its bone has moved from where it is at rest
        Affine fromArt;            // else: from the drawing's space to the part's own
        std::vector<int> without;  // parts inside it that have slots of their own
        std::vector<int> parts;    // when there are such: what it draws instead of all
    };
    struct SlotState {
        int base = -1, shown = -1;  // pieces; what track 0 or code put there, and what is seen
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
    std::vector<std::uint16_t> order;   // of slots, back to front
    std::vector<Vector2> codeScales;    // of bones
    std::vector<Affine> world;          // of bones, in the puppet's own space
    std::vector<std::int8_t> mirrored;  // of bones: 1 or -1
    std::vector<Affine> before, now;    // the last two that were remembered
    int remembered = 0;                 // how many of them hold something
    bool isNewer = false;               // world has changed since

private:
    struct Move {
        float angle = 0, x = 0, y = 0, sx = 1, sy = 1;
    };
    struct Track {
        int number = 0;
        std::shared_ptr<TrackEntry> entry;
        std::deque<std::shared_ptr<TrackEntry>> waiting;
        std::vector<Move> from;   // what its animation blends out of
        std::vector<Move> added;  // of higher tracks: what they add now
    };

    Track& At(int number);
    std::shared_ptr<TrackEntry> Make(int track, const Ref<AnimationClip>& clip, bool loop) const;
    void Start(Track& track, std::shared_ptr<TrackEntry> entry);
    static void DropWaiting(Track& track);
    void End(Track& track);
    void Run(Track& track, float seconds);
    void TellUntil(const std::shared_ptr<TrackEntry>& entry, float time);
    static Move Between(const Move& a, const Move& b, float t);
    static float Left(const TrackEntry& entry);  // of its strength
    void Evaluate(const TrackEntry& entry, std::vector<Move>& moves) const;
    void TakePlaced();
    void ShowSlots(const TrackEntry& entry, bool isBase);
    void FindPlaces(const std::vector<Move>& pose, bool withCodeScales);
    void PutInOrder(const std::vector<std::uint16_t>* inFront);
    int PieceOf(int artNumber);

    SkeletonFile& file;
    std::vector<std::unique_ptr<Track>> tracks;  // by number
    // Of the bones, in their parents. The base is what track 0 or a ragdoll left; were higher tracks added to
    // it, they would pile up.
    std::vector<Move> rest, base, shown;
    std::vector<Move> seenBase;               // of the last step: blends begin there
    const std::vector<Move>* angles = &base;  // the one that `world` was made of
    bool hasMoved = false;                    // from rest, so that there is something to blend out of
    std::vector<Affine> fromRest;             // from the puppet's space to each bone's at rest
    struct Placed {
        bool isPlaced = false;
        Vector2 position{0};
        float angle = 0;
    };
    std::vector<Placed> placed;
    bool hasPlaced = false;
    std::vector<Piece> pieces;
    std::vector<int> wardrobe;     // for each art number its piece; UNKNOWN until it is first shown
    std::vector<Ref<Art>> things;  // drawings whose parts all who have this skeleton can show
    const std::vector<std::uint16_t>* front = nullptr;  // slots that are drawn last
};
