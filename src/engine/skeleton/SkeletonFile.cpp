/*
 * Turns skeleton JSON into builds of bones and slots, and animation JSON into flat lists of keys
 * that are sampled by time. SkeletonFile::Load reads a skeleton on the first request and keeps the
 * result, null included; SkeletonData::Load then picks one build out of it. Clips are read later,
 * on the first Find, and are kept in the same way, so the list of art names can still grow after
 * loading. The reading functions report bad content by throwing, and Load and Find turn that into
 * a log entry and a null.
 */
#include "engine/skeleton/SkeletonFile.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/scene/Resources.h"

namespace {

constexpr float BLEND_TIME = 0.1f;

// Never returns, so code after a failed check can rely on what was checked, such as an index that
// isn't negative.
[[noreturn]] void Fail(const std::string& what) {
    throw ContentError(what);
}

// A member that may be missing; null counts as missing.
const Json* Member(const Json& json, const char* name) {
    // The result points into `json` and is valid only as long as that document.
    auto found = json.find(name);
    return found == json.end() || found->is_null() ? nullptr : &*found;
}

// The fallback is for a member that is missing or null. One that is present goes through get<T>(),
// whatever its type.
template <class T>
T Get(const Json& json, const char* name, T fallback = {}) {
    const Json* found = Member(json, name);
    return found ? found->get<T>() : fallback;
}

// Returns the first match if a name occurs twice, and -1 if it doesn't occur.
template <class Named>
int IndexOf(const std::vector<Named>& list, std::string_view name) {
    for (std::size_t i = 0; i < list.size(); ++i)
        if (list[i].name == name) return int(i);
    return -1;
}

// Only the first * is a wildcard; a second one would have to occur in the name. The length check
// keeps the two ends from overlapping: "ab*ba" doesn't fit "aba", though that name starts with
// "ab" and ends with "ba".
bool Fits(std::string_view pattern, std::string_view name) {
    std::size_t star = pattern.find('*');
    if (star == std::string_view::npos) return pattern == name;
    std::string_view begin = pattern.substr(0, star), end = pattern.substr(star + 1);
    return name.size() >= begin.size() + end.size() && name.starts_with(begin) && name.ends_with(end);
}

std::vector<BoneData> ReadBones(const Json& json) {
    std::vector<BoneData> bones;
    for (const Json& entry : json) {
        BoneData bone;
        bone.name = entry.at("name").get<std::string>();
        if (std::string parent = Get<std::string>(entry, "parent"); !parent.empty()) {
            // Searches just the bones read so far, so a parent has a lower index than its
            // children. SkeletonPose depends on this order: it computes each bone from the
            // finished transform of its parent, in one pass.
            bone.parent = IndexOf(bones, parent);
            if (bone.parent < 0) Fail("the parent of bone \"" + bone.name + "\" must come before it");
        }
        bone.x = Get<float>(entry, "x");
        bone.y = Get<float>(entry, "y");
        bone.angle = Get<float>(entry, "angle");
        bone.length = Get<float>(entry, "length");
        bones.push_back(std::move(bone));
    }
    return bones;
}

// Checks one track's keys, from `first` to the end of the shared list, so it must run before the
// next track is appended. Equal times are refused as well, because At divides by the time between
// two keys. An empty track is refused because At and ArtAt read the first key without asking.
template <class Key>
void CheckTimes(const std::vector<Key>& keys, std::size_t first, const std::string& where) {
    if (first == keys.size()) Fail(where + " has no keys");
    for (std::size_t i = first + 1; i < keys.size(); ++i)
        if (!(keys[i].time > keys[i - 1].time)) Fail("the keys of " + where + " must be sorted by time");
}

}  // namespace

// ---------------------------------------------------------------- animations

float ClipTracks::At(const Curve& curve, float time) const {
    const Key* begin = keys.data() + curve.first;
    const Key* end = begin + curve.count;
    // Holds the first value before the first key. This also makes sure that a key exists at
    // next[-1] below.
    if (time <= begin->time) return begin->value;
    const Key* next =
        std::upper_bound(begin, end, time, [](float t, const Key& key) { return t < key.time; });
    const Key& a = next[-1];
    if (next == end) return a.value;
    const Key& b = *next;
    // A cubic Hermite curve: it passes through both values with the given speeds. Speeds are per
    // second, hence the factor h. With values 0 at 0 s and 10 at 2 s, and both speeds 0, time 1
    // gives u = 0.5 and the result 5; a speed of 4 at the first key adds 0.5 * 0.25 * 2 * 4 = 1.
    float h = b.time - a.time, u = (time - a.time) / h, v = 1 - u;
    return (1 + 2 * u) * v * v * a.value + u * v * v * h * a.speed + u * u * (3 - 2 * u) * b.value -
           u * u * v * h * b.speed;
}

int ClipTracks::ArtAt(const SlotTrack& slot, float time) const {
    const SlotKey* keys = slotKeys.data() + slot.first;
    // Art doesn't blend: a key holds until the next one is reached. With keys at 0, 0.5 and 1,
    // time 0.7 gives the second. A time before the first key gives the first.
    std::uint32_t i = 0;
    while (i + 1 < slot.count && keys[i + 1].time <= time) ++i;
    return keys[i].art;
}

// Reads how an animation moves the bones of one build. The keys of all builds are in one list.
static void ReadBoneCurves(const Json& json, const SkeletonData& build, ClipTracks::Build& made,
                           std::vector<ClipTracks::Key>& allKeys) {
    static const std::pair<const char*, ClipTracks::Channel> CHANNELS[] = {
        {"angle", ClipTracks::Channel::Angle}, {"x", ClipTracks::Channel::X},
        {"y", ClipTracks::Channel::Y},         {"sx", ClipTracks::Channel::ScaleX},
        {"sy", ClipTracks::Channel::ScaleY},
    };
    for (const auto& [name, channels] : json.items()) {
        int bone = build.BoneIndex(name);
        if (bone < 0) Fail("there is no bone \"" + name + "\"");
        // Listed even if it has no channels. PoseBase sets the listed bones to rest, so such an
        // entry still brings a bone back from an earlier animation.
        made.bones.push_back(std::uint16_t(bone));
        for (const auto& [channel, keys] : channels.items()) {
            auto known = std::find_if(std::begin(CHANNELS), std::end(CHANNELS),
                                      [&](const auto& one) { return one.first == channel; });
            if (known == std::end(CHANNELS))
                Fail("bone \"" + name + "\" has \"" + channel + "\", which isn't angle, x, y, sx or sy");
            // The range starts at the current end of the shared list; its length is known once the
            // keys are appended.
            ClipTracks::Curve curve{std::uint16_t(bone), known->second, std::uint32_t(allKeys.size()), 0};
            for (const Json& key : keys)
                allKeys.push_back({key.at(0).get<float>(), key.at(1).get<float>(), key.at(2).get<float>()});
            CheckTimes(allKeys, curve.first, "bone \"" + name + "\"");
            curve.count = std::uint32_t(allKeys.size()) - curve.first;
            made.curves.push_back(curve);
        }
    }
}

std::unique_ptr<AnimationClip> SkeletonFile::ReadClip(std::string_view clipName, const Json& json) {
    auto clip = std::make_unique<AnimationClip>();
    auto tracks = std::make_shared<ClipTracks>();
    clip->name = clipName;
    clip->length = json.at("length").get<float>();
    // Zero is allowed, so code that divides by the length has to check it first. NaN would fail
    // the negated comparison, too.
    if (!(clip->length >= 0)) Fail("the length must be a time in seconds");

    if (const Json* events = Member(json, "events"))
        for (const Json& event : *events)
            clip->events.emplace_back(event.at(0).get<float>(), event.at(1).get<std::string>());
    // Stable, so that events at the same time are raised in the order of the file.
    std::stable_sort(clip->events.begin(), clip->events.end(),
                     [](const auto& a, const auto& b) { return a.first < b.first; });

    ReadSlotKeys(json, *tracks);
    const Json* moves = Member(json, "bones");
    for (const auto& build : builds) {
        // Added even when the animation has nothing for this build, because poses find their entry
        // by SkeletonData::buildIndex.
        ClipTracks::Build& made = tracks->builds.emplace_back();
        if (const Json* own = moves ? Member(*moves, build->build.c_str()) : nullptr)
            ReadBoneCurves(*own, *build, made, tracks->keys);
    }
    clip->tracks = std::move(tracks);
    return clip;
}

// Reads what the slots show, and which of them are drawn last.
void SkeletonFile::ReadSlotKeys(const Json& json, ClipTracks& tracks) {
    auto slotNumber = [&](const std::string& slot) {
        // The first build can answer for all: Read gives them the same slots in the same order,
        // and refuses a skeleton without builds.
        int index = builds.front()->SlotIndex(slot);
        if (index < 0) Fail("there is no slot \"" + slot + "\"");
        return std::uint16_t(index);
    };
    if (const Json* slotKeys = Member(json, "slots"))
        for (const auto& [slot, keys] : slotKeys->items()) {
            ClipTracks::SlotTrack track{slotNumber(slot), std::uint32_t(tracks.slotKeys.size()), 0};
            for (const Json& key : keys) {
                int art = ClipTracks::NOTHING;
                // Null empties the slot and "rest" stands for REST; other names get an art number,
                // which may be a new one.
                if (!key.at(1).is_null()) {
                    std::string shown = key.at(1).get<std::string>();
                    art = shown == "rest" ? ClipTracks::REST : ArtNumber(shown);
                }
                tracks.slotKeys.push_back({key.at(0).get<float>(), art});
            }
            CheckTimes(tracks.slotKeys, track.first, "slot \"" + slot + "\"");
            track.count = std::uint32_t(tracks.slotKeys.size()) - track.first;
            tracks.slots.push_back(track);
        }
    if (const Json* front = Member(json, "front"))
        for (const Json& key : *front) {
            // The order of the slots is kept, since it is also the order in which they are drawn
            // at the front.
            ClipTracks::FrontKey& made = tracks.front.emplace_back();
            made.time = key.at(0).get<float>();
            for (const Json& slot : key.at(1)) made.slots.push_back(slotNumber(slot.get<std::string>()));
        }
}

std::string SkeletonFile::ClipPath(std::string_view animation) const {
    // A skeleton with animations in its own file doesn't look in the folders at all.
    if (!ownAnimations.is_null() || animation.empty()) return "";
    // Animations for a single finishing scene or game mode are in the folder of its props.
    for (const char* folder : {"animation/animations/", "props/"})
        if (std::string file = folder + std::string(animation) + ".json"; Resources::Exists(file))
            return file;
    return "";
}

bool SkeletonFile::Has(std::string_view animation) const {
    // A clip that was already tried answers by its result. Otherwise this only checks that a
    // source exists, so Find can still return null if the content turns out to be damaged.
    if (auto found = clips.find(animation); found != clips.end()) return bool(found->second);
    return ownAnimations.contains(animation) || !ClipPath(animation).empty();
}

Ref<AnimationClip> SkeletonFile::Find(std::string_view animation) {
    auto found = clips.find(animation);
    if (found == clips.end()) {
        std::unique_ptr<AnimationClip> clip;
        std::string file = ClipPath(animation);
        try {
            if (!file.empty())
                clip = ReadClip(animation, Resources::ReadJson(file));
            else if (ownAnimations.contains(animation))
                clip = ReadClip(animation, ownAnimations.at(std::string(animation)));
            else
                Log::Error("{}: there is no animation \"{}\"", path, animation);
        } catch (const std::exception& error) {
            Log::Error("{}: animation \"{}\" is damaged: {}", file.empty() ? path : file, animation,
                       error.what());
        }
        // Null is stored as well, so a missing or damaged animation is read and logged once.
        found = clips.emplace(animation, std::move(clip)).first;
    }
    return found->second.get();
}

float SkeletonFile::BlendTime(std::string_view from, std::string_view to) const {
    // The first fitting entry wins, so special pairs must come before general ones in the file.
    // `from` is empty when nothing played before, which "*" fits.
    for (const Blend& blend : blends)
        if (Fits(blend.from, from) && Fits(blend.to, to)) return blend.seconds;
    return BLEND_TIME;
}

// ---------------------------------------------------------------- skeletons

int SkeletonFile::ArtNumber(std::string_view name) {
    // Names are only appended, because clips, restArt and the lookups of poses keep these numbers.
    auto found = std::find(artNames.begin(), artNames.end(), name);
    if (found == artNames.end()) found = artNames.insert(found, std::string(name));
    return int(found - artNames.begin());
}

void SkeletonFile::Read(const Json& json) {
    std::vector<SlotData> slots;
    // Kept by name at first, because the same bone can have a different index in each build.
    std::vector<std::string> slotBones;
    for (const Json& entry : json.at("slots")) {
        SlotData slot;
        slot.name = entry.at("name").get<std::string>();
        slot.art = Get<std::string>(entry, "art");
        slot.shadow = Get<bool>(entry, "shadow", true);
        slotBones.push_back(entry.at("bone").get<std::string>());
        restArt.push_back(slot.art.empty() ? ClipTracks::NOTHING : ArtNumber(slot.art));
        slots.push_back(std::move(slot));
    }
    for (const auto& [name, build] : json.at("builds").items()) {
        auto data = std::make_unique<SkeletonData>();
        // The builds point back to this object, so it must stay at its address; Load keeps it in a
        // unique_ptr.
        data->file = this;
        data->build = name;
        data->buildIndex = int(builds.size());
        data->bones = ReadBones(build.at("bones"));
        data->slots = slots;
        for (std::size_t i = 0; i < slots.size(); ++i) {
            data->slots[i].bone = data->BoneIndex(slotBones[i]);
            if (data->slots[i].bone < 0)
                Fail(Format("there is no bone \"{}\" for slot \"{}\"", slotBones[i], slots[i].name));
        }
        if (const Json* boxes = Member(build, "boxes"))
            for (const auto& [slot, numbers] : boxes->items()) {
                std::vector<Vector2>& box = data->boxes[slot];
                // Takes the numbers in pairs and stops at the last full one: five numbers give two
                // points.
                for (std::size_t i = 0; i + 1 < numbers.size(); i += 2)
                    box.emplace_back(numbers[i].get<float>(), numbers[i + 1].get<float>());
            }
        builds.push_back(std::move(data));
    }
    if (builds.empty()) Fail("the skeleton has no builds");
    sharedArt = Get<std::vector<std::string>>(json, "things");
    if (const Json* list = Member(json, "blends"))
        for (const Json& blend : *list)
            blends.push_back(
                {blend.at(0).get<std::string>(), blend.at(1).get<std::string>(), blend.at(2).get<float>()});
    // Kept as JSON until Find needs a clip. By then `builds` is complete, which ReadClip requires.
    if (const Json* animations = Member(json, "animations")) ownAnimations = *animations;
}

SkeletonFile* SkeletonFile::Load(std::string_view path) {
    static std::map<std::string, std::unique_ptr<SkeletonFile>, std::less<>> files;
    auto found = files.find(path);
    if (found == files.end()) {
        auto file = std::make_unique<SkeletonFile>();
        file->path = path;
        Json json = Resources::ReadJson(file->path + ".json");
        try {
            if (!json.is_null()) file->Read(json);
        } catch (const std::exception& error) {
            Log::Error("{}.json: {}", path, error.what());
            // Makes the next check drop the half-read file, just as if there had been no JSON.
            json = nullptr;
        }
        if (json.is_null()) file = nullptr;
        found = files.emplace(path, std::move(file)).first;
    }
    return found->second.get();
}

Ref<SkeletonData> SkeletonData::Load(std::string_view path, std::string_view build) {
    SkeletonFile* file = SkeletonFile::Load(path);
    // Load has already logged this, so nothing is added here.
    if (!file) return {};
    for (const auto& data : file->Builds())
        if (build.empty() || data->build == build) return data.get();
    Log::WriteOnce(Log::Level::Error, Format("{}: there is no build \"{}\"", path, build));
    return {};
}

int SkeletonData::BoneIndex(std::string_view name) const {
    return IndexOf(bones, name);
}
int SkeletonData::SlotIndex(std::string_view name) const {
    return IndexOf(slots, name);
}
const std::vector<Vector2>* SkeletonData::Box(std::string_view slot) const {
    auto found = boxes.find(slot);
    return found == boxes.end() ? nullptr : &found->second;
}
Ref<AnimationClip> SkeletonData::Find(std::string_view animation) const {
    // Clips belong to the file and serve all its builds; each holds the curves for every one of
    // them.
    return file->Find(animation);
}
bool SkeletonData::Has(std::string_view animation) const {
    return file->Has(animation);
}
