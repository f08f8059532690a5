#pragma once
// A skeleton's file and its animations, read once and kept in flat lists: what playing needs has no texts.

#include "engine/skeleton/Skeleton.h"

// One animation. Bones, slots and art are numbers of the skeleton and its file.
struct ClipTracks {
    static constexpr int NOTHING = -1;  // art of an empty slot
    static constexpr int REST = -2;     // what the lower track shows

    enum class Channel : std::uint8_t { Angle, X, Y, ScaleX, ScaleY };
    struct Key {
        float time, value, speed;
    };
    struct Curve {
        std::uint16_t bone;
        Channel channel;
        std::uint32_t first, count;  // of keys
    };
    struct Build {
        std::vector<std::uint16_t> bones;  // all that it names
        std::vector<Curve> curves;
    };
    struct SlotKey {
        float time;
        int art;
    };
    struct SlotTrack {
        std::uint16_t slot;
        std::uint32_t first, count;  // of slotKeys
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
    // Null, and logged, when it is missing or damaged.
    static SkeletonFile* Load(std::string_view path);

    const std::string& Path() const { return path; }
    const std::vector<std::unique_ptr<SkeletonData>>& Builds() const { return builds; }
    Ref<AnimationClip> Find(std::string_view animation);
    bool Has(std::string_view animation) const;
    // Seconds that an animation takes out of the pose of the one before it.
    float BlendTime(std::string_view from, std::string_view to) const;

    // All art that slots and animations name, by number.
    const std::vector<std::string>& ArtNames() const { return artNames; }
    int ArtNumber(std::string_view name);                        // a new one gets a number
    const std::vector<int>& RestArt() const { return restArt; }  // for each slot
    // Drawings of things that belong to all who have this skeleton.
    const std::vector<std::string>& Things() const { return things; }

private:
    struct Blend {
        std::string from, to;  // with one "*": any that begins and ends so
        float seconds;
    };

    void Read(const Json& json);
    std::unique_ptr<AnimationClip> ReadClip(std::string_view name, const Json& json);
    void ReadSlotKeys(const Json& json, ClipTracks& tracks);
    std::string ClipPath(std::string_view animation) const;  // "" when it is in no file of its own

    std::string path;
    std::vector<std::unique_ptr<SkeletonData>> builds;
    std::vector<std::string> artNames, things;
    std::vector<int> restArt;
    std::vector<Blend> blends;
    Json ownAnimations;
    std::map<std::string, std::unique_ptr<AnimationClip>, std::less<>> clips;  // null: missing or damaged
};
