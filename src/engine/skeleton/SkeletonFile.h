#pragma once
// A skeleton file with its animations. It is read once, into flat lists that refer to bones, slots and art by
// index, so that playing an animation needs no strings.

#include "engine/skeleton/Skeleton.h"

// The movements of one animation. Bones and slots are indices in SkeletonData, art is an index in
// SkeletonFile::ArtNames().
struct ClipTracks {
    static constexpr int NOTHING = -1;  // art of an empty slot
    static constexpr int REST = -2;     // what the lower track shows; on track 0 the art at rest

    enum class Channel : std::uint8_t { Angle, X, Y, ScaleX, ScaleY };
    struct Key {
        float time, value, speed;
    };
    struct Curve {
        std::uint16_t bone;
        Channel channel;
        std::uint32_t first, count;  // range in `keys`
    };
    struct Build {
        std::vector<std::uint16_t> bones;  // all bones that the animation moves
        std::vector<Curve> curves;
    };
    struct SlotKey {
        float time;
        int art;
    };
    struct SlotTrack {
        std::uint16_t slot;
        std::uint32_t first, count;  // range in `slotKeys`
    };
    struct FrontKey {
        float time;
        std::vector<std::uint16_t> slots;
    };

    std::vector<Build> builds;
    std::vector<Key> keys;
    std::vector<SlotTrack> slots;
    std::vector<SlotKey> slotKeys;
    std::vector<FrontKey> front;

    float At(const Curve& curve, float time) const;
    int ArtAt(const SlotTrack& slot, float time) const;
};

class SkeletonFile {
public:
    // Returns null and logs an error if the file is missing or damaged.
    static SkeletonFile* Load(std::string_view path);

    const std::string& Path() const { return path; }
    const std::vector<std::unique_ptr<SkeletonData>>& Builds() const { return builds; }
    Ref<AnimationClip> Find(std::string_view animation);
    bool Has(std::string_view animation) const;
    // Seconds of the blend from one animation to another.
    float BlendTime(std::string_view from, std::string_view to) const;

    // The names of all art that slots and animations use.
    const std::vector<std::string>& ArtNames() const { return artNames; }
    int ArtNumber(std::string_view name);                        // index in ArtNames(); adds new names
    const std::vector<int>& RestArt() const { return restArt; }  // index for each slot, or NOTHING
    // Paths of drawings whose parts all skeletons from this file can show.
    const std::vector<std::string>& SharedArt() const { return sharedArt; }

private:
    struct Blend {
        std::string from, to;  // names of animations; one * stands for any text
        float seconds;
    };

    void Read(const Json& json);
    std::unique_ptr<AnimationClip> ReadClip(std::string_view name, const Json& json);
    void ReadSlotKeys(const Json& json, ClipTracks& tracks);
    std::string ClipPath(std::string_view animation) const;  // "" when it is in no file of its own

    std::string path;
    std::vector<std::unique_ptr<SkeletonData>> builds;
    std::vector<std::string> artNames, sharedArt;
    std::vector<int> restArt;
    std::vector<Blend> blends;
    Json ownAnimations;
    std::map<std::string, std::unique_ptr<AnimationClip>, std::less<>> clips;  // null: missing or damaged
};
