/*
 * Plays animations on numbered tracks and turns them into transforms for bones, pieces of art for
 * slots and a draw order. Advance moves the entries on in time and collects their events. PoseBase
 * then writes track 0 into `base`, where code can still place bones, and PoseShown layers the
 * higher tracks on top and computes the final transforms. Bones are handled in one pass from
 * parents to children. Slots refer to art by the number of a piece, which is searched for once per
 * art name and then remembered.
 */
#include "engine/skeleton/SkeletonPose.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"

namespace {

// Must differ from -1, which stands for art that was searched for and not found.
constexpr int UNKNOWN = -2;     // art that hasn't been looked up yet
constexpr float TIMING = 1e-6;  // seconds by which slots change early, so that rounding can't skip a key

// Zero counts as positive, so a bone with scale 0 gets scale 1 where this restores its size.
float Sign(float value) {
    return value < 0 ? -1.f : 1.f;
}

// The time at which an entry stops.
float EndOf(const TrackEntry& entry) {
    // A loop can run on for many rounds, so the length of the animation limits only entries that
    // don't loop.
    return entry.loop ? entry.endTime : std::min(entry.endTime, entry.Duration());
}

// The time within the animation that an entry shows.
float ClipTimeOf(const TrackEntry& entry) {
    float time = std::min(entry.time, EndOf(entry)), round = entry.Duration();
    // The end of the first round still shows the last moment, not the first: in a loop of 2
    // seconds, time 2 stays 2, while time 5 becomes 1.
    return entry.loop && round > 0 && time > round ? std::fmod(time, round) : time;
}

}  // namespace

Affine Affine::Inverse() const {
    float k = Determinant();
    // A bone with scale 0 has no inverse. The limit keeps the result finite, so that no NaN
    // spreads to its children.
    k = 1 / (std::abs(k) < 1e-9f ? 1e-9f : k);
    Affine inverse{Vector2(y.y, -x.y) * k, Vector2(-y.x, x.x) * k, Vector2(0)};
    // Chosen so that the inverse takes `at` back to the origin; it needs the inverted axes, so it
    // comes last.
    inverse.at = -inverse.TransformDirection(at);
    return inverse;
}

// Also interpolates the lengths of the axes. Otherwise, what rotates fast would shrink between two poses.
Affine Affine::Interpolate(const Affine& a, const Affine& b, float t) {
    auto turned = [t](Vector2 from, Vector2 to) {
        // Halfway between (1, 0) and (0, 1) this is (0.5, 0.5), with a length of about 0.71.
        // Normalizing it and applying the interpolated length makes it 1 again.
        Vector2 axis = from + (to - from) * t;
        float length = Length(from) + (Length(to) - Length(from)) * t;
        return Normalized(axis) * length;
    };
    return {turned(a.x, b.x), turned(a.y, b.y), a.at + (b.at - a.at) * t};
}

SkeletonPose::SkeletonPose(const Ref<SkeletonData>& data, const Ref<Art>& drawing)
    : data(data), drawing(drawing), file(*data->file) {
    for (const BoneData& bone : data->Bones()) rest.push_back({bone.angle, bone.x, bone.y, 1, 1});
    base = shown = lastBase = rest;
    std::size_t bones = rest.size();
    placed.resize(bones);
    codeScales.assign(bones, Vector2(1));
    world.resize(bones);
    mirrored.resize(bones);
    // Fills `world` with the rest pose for the line below. The inverses lead from a place at rest
    // to the bone's own space; the current transform of the bone then carries it along.
    ComputeTransforms(rest, false);
    for (const Affine& place : world) fromRest.push_back(place.Inverse());

    slots.resize(data->Slots().size());
    order.reserve(slots.size());
    UpdateDrawOrder(nullptr);
    for (const std::string& thing : file.SharedArt()) fallbackArt.push_back(Art::Load(thing));
    // Needs the fallback art above. PieceOf remembers failures too, so art looked up earlier would
    // stay missing.
    SetSlotsToRest();
}

// ---------------------------------------------------------------- tracks

SkeletonPose::Track& SkeletonPose::At(int number) {
    // Keeps the tracks sorted by number, which is the order in which PoseShown layers them. They
    // are held by pointer, so a Track& stays valid when another track is inserted.
    auto found = std::lower_bound(tracks.begin(), tracks.end(), number,
                                  [](const auto& track, int n) { return track->number < n; });
    if (found == tracks.end() || (*found)->number != number) {
        auto track = std::make_unique<Track>();
        track->number = number;
        track->from.resize(rest.size());
        track->added.resize(rest.size());
        found = tracks.insert(found, std::move(track));
    }
    return **found;
}

// Unlike At, this doesn't create the track.
TrackEntry* SkeletonPose::Playing(int number) const {
    for (const auto& track : tracks)
        if (track->number == number) return track->entry.get();
    return nullptr;
}

std::shared_ptr<TrackEntry> SkeletonPose::Make(int track, const Ref<AnimationClip>& clip, bool loop) const {
    auto entry = std::make_shared<TrackEntry>();
    entry->clip = clip;
    entry->track = track;
    entry->loop = loop;
    return entry;
}

Ref<TrackEntry> SkeletonPose::Play(int number, const Ref<AnimationClip>& clip, bool loop) {
    Track& track = At(number);
    DropWaiting(track);
    Start(track, Make(number, clip, loop));
    return track.entry.get();
}

Ref<TrackEntry> SkeletonPose::Queue(int number, const Ref<AnimationClip>& clip, bool loop, float delay) {
    Track& track = At(number);
    // With nothing to wait for, it starts at once and the delay is ignored.
    if (!track.entry) return Play(number, clip, loop);
    const TrackEntry& last = track.waiting.empty() ? *track.entry : *track.waiting.back();
    float round = last.Duration();
    std::shared_ptr<TrackEntry> entry = Make(number, clip, loop);
    // startAt is counted in the running time of the entry before this one. Without a delay it is
    // the end of that entry's current round: for a loop of 2 seconds that is at 5, floor(2.5) + 1
    // = 3 rounds, so 6.
    if (delay > 0)
        entry->startAt = delay;
    else
        entry->startAt = last.loop && round > 0 ? (std::floor(last.time / round) + 1) * round : round;
    track.waiting.push_back(entry);
    return entry.get();
}

void SkeletonPose::DropWaiting(Track& track) {
    // These entries never started, so they get no End event; whoever holds a Ref to one learns of
    // it this way.
    for (const auto& entry : track.waiting) entry->InvalidateRefs();
    track.waiting.clear();
}

void SkeletonPose::Start(Track& track, std::shared_ptr<TrackEntry> entry) {
    const TrackEntry* last = track.entry.get();
    if (track.number != 0 && last && last->clip == entry->clip && last->fadeTime == 0) {
        // The same animation again, as when the player moves the finger to aim: continues the current blend.
        entry->blendTime = last->blendTime;
        entry->blendElapsed = last->blendElapsed;
    } else if (track.number != 0 || hasMoved) {
        // Track 0 blends from its whole last pose, the others from the changes they added last.
        // The very first animation on track 0 has no earlier pose and starts without a blend.
        track.from = track.number == 0 ? lastBase : track.added;
        entry->blendTime = file.BlendTime(last ? last->Animation() : "", entry->Animation());
    }
    // Must come after the lines above, since `last` points to the entry that is given away here.
    // It also puts the End event before the Start event of the new entry.
    End(track);
    track.entry = std::move(entry);
    pendingEvents.push_back({PendingEvent::Kind::Start, track.entry, nullptr});
}

void SkeletonPose::End(Track& track) {
    // The event takes over the entry and keeps it alive until it has been handled.
    if (track.entry) pendingEvents.push_back({PendingEvent::Kind::End, std::move(track.entry), nullptr});
    track.entry = nullptr;
}

void SkeletonPose::FadeOut(int number, float seconds) {
    // Asks Playing first, so that At doesn't create a track just to fade it out.
    if (!Playing(number)) return;
    if (seconds <= 0) return Clear(number);
    Track& track = At(number);
    DropWaiting(track);
    // Run counts fadeLeft down and clears the track at 0, while WeightOf turns the part that is
    // left into a weight.
    track.entry->fadeTime = track.entry->fadeLeft = seconds;
}

void SkeletonPose::Clear(int number) {
    if (!Playing(number)) return;
    Track& track = At(number);
    DropWaiting(track);
    End(track);
    // The next animation on this track then blends in from no change. On track 0 the bones keep
    // their last pose, because `base` isn't touched.
    track.added.assign(rest.size(), Move());
}

void SkeletonPose::ClearAll() {
    for (const auto& track : tracks) Clear(track->number);
}

void SkeletonPose::Advance(float seconds) {
    for (const auto& track : tracks)
        if (track->entry) Run(*track, seconds);
}

void SkeletonPose::Run(Track& track, float seconds) {
    // Each pass handles one entry. What is left of the step goes to the entry that replaces it, so
    // a chain of short animations loses no time within a long frame.
    while (true) {
        TrackEntry& entry = *track.entry;
        float speed = std::max(entry.speed, 0.f), ahead = seconds * speed;
        // The time stops at the end, so the wait there is counted separately. Without it, a delay
        // longer than the animation would never be reached: after 1 second of animation, a delay
        // of 1.5 needs another 0.5 here. Moving the time back starts the count anew.
        if (entry.time < EndOf(entry)) entry.secondsAtEnd = 0;
        float ran = entry.time + entry.secondsAtEnd;
        bool isReplaced = !track.waiting.empty() && ran + ahead >= track.waiting.front()->startAt;
        if (isReplaced) ahead = std::max(track.waiting.front()->startAt - ran, 0.f);

        float to = std::min(entry.time + ahead, EndOf(entry));
        entry.secondsAtEnd += std::max(entry.time + ahead - to, 0.f);
        // Blends and fades run in real seconds, whatever the speed of the entry.
        entry.blendElapsed += seconds;
        // Must run before the time is set, because it compares the old time with raisedUntil to
        // notice that code has moved it back.
        QueueEventsUntil(track.entry, to);
        entry.time = to;
        // Clearing also drops the waiting entries, so a faded track doesn't go on to the next one.
        if (entry.fadeTime > 0 && (entry.fadeLeft -= seconds) <= 0) return Clear(track.number);
        if (!isReplaced) return;

        // Converts back to real seconds: at speed 2, the last 0.05 of an animation takes 0.025 of
        // a step of 0.1 and leaves 0.075. At speed 0 nothing was spent.
        if (speed > 0) seconds = std::max(seconds - ahead / speed, 0.f);
        std::shared_ptr<TrackEntry> next = std::move(track.waiting.front());
        track.waiting.pop_front();
        Start(track, std::move(next));
    }
}

void SkeletonPose::QueueEventsUntil(const std::shared_ptr<TrackEntry>& entry, float time) {
    // In a loop, the time grows with each round. So each event has a time of its own in every round, and is
    // raised only once.
    float& raisedUntil = entry->raisedUntil;
    // The value just below the new time, since isDue needs a later time than raisedUntil. An event
    // exactly at the new time is thus raised again.
    if (entry->time < raisedUntil)
        raisedUntil = std::nextafter(entry->time, -1.f);  // code has moved the time back
    const auto& events = entry->clip->events;
    float round = entry->Duration();
    bool isLoop = entry->loop && round > 0;
    constexpr float MOST_ROUNDS = 16;  // limits the events if code moves the time far ahead
    // Begins one round early, which does no harm because isDue passes over what was raised before.
    float first = isLoop ? std::floor(std::max(raisedUntil, 0.f) / round) - 1 : 0;
    // If the time of a loop of 1 second jumps from 0 to 100, the rounds before 84 are skipped and
    // their events are never raised.
    if (isLoop) first = std::max({first, std::floor(time / round) - MOST_ROUNDS, 0.f});
    for (float i = first; i * round <= time; ++i) {
        auto isDue = [&](float at) { return i * round + at > raisedUntil && i * round + at <= time; };
        for (const auto& [at, name] : events)
            if (isDue(at)) pendingEvents.push_back({PendingEvent::Kind::Event, entry, &name});
        // Comes after the events of the round, so one at the very end is still raised before
        // Complete.
        if (isDue(round)) pendingEvents.push_back({PendingEvent::Kind::Complete, entry, nullptr});
        // Also ends the loop for an animation of length 0, where i * round would never pass the
        // time.
        if (!isLoop) break;
    }
    raisedUntil = time;
}

// ---------------------------------------------------------------- bones

// Adds the changes of an animation to `moves`.
void SkeletonPose::Evaluate(const TrackEntry& entry, std::vector<Move>& moves) const {
    // Adds to angles and positions but multiplies scales. So it works on a pose at rest, as for
    // track 0, and on neutral moves, as for the tracks above.
    const ClipTracks& clip = *entry.clip->tracks;
    float time = ClipTimeOf(entry);
    for (const ClipTracks::Curve& curve : clip.builds[std::size_t(data->buildIndex)].curves) {
        Move& move = moves[curve.bone];
        float value = clip.At(curve, time);
        switch (curve.channel) {
            case ClipTracks::Channel::Angle:
                move.angle += value;
                break;
            case ClipTracks::Channel::X:
                move.x += value;
                break;
            case ClipTracks::Channel::Y:
                move.y += value;
                break;
            case ClipTracks::Channel::ScaleX:
                move.sx *= value;
                break;
            case ClipTracks::Channel::ScaleY:
                move.sy *= value;
                break;
        }
    }
}

// A scale that changes its sign does so quickly, in the middle quarter of the blend, because the bone can
// hardly be seen near 0.
static float InterpolateScale(float a, float b, float t) {
    constexpr float FLIP_SPEED = 4;
    // From 1 to -1, the scale stays 1 until t = 0.375, is 0 at 0.5 and reaches -1 at 0.625.
    return Lerp(a, b, a * b < 0 ? std::clamp((t - 0.5f) * FLIP_SPEED + 0.5f, 0.f, 1.f) : t);
}

SkeletonPose::Move SkeletonPose::Interpolate(const Move& a, const Move& b, float t) {
    return {a.angle + AngleBetween(a.angle, b.angle) * t, a.x + (b.x - a.x) * t, a.y + (b.y - a.y) * t,
            InterpolateScale(a.sx, b.sx, t), InterpolateScale(a.sy, b.sy, t)};
}

void SkeletonPose::PoseBase(bool withPlaces) {
    if (const TrackEntry* entry = Playing(0)) {
        // Track 0 comes first because the tracks are sorted, which requires that no track has a
        // negative number.
        const Track& track = *tracks.front();
        const auto& bones = entry->clip->tracks->builds[std::size_t(data->buildIndex)].bones;
        // Evaluate adds to what is there, so without this the movement would pile up with each
        // call. Bones that the animation doesn't move keep their pose from before.
        for (std::uint16_t bone : bones) base[bone] = rest[bone];
        Evaluate(*entry, base);
        if (entry->blendElapsed < entry->blendTime)
            for (std::uint16_t bone : bones)
                base[bone] =
                    Interpolate(track.from[bone], base[bone], entry->blendElapsed / entry->blendTime);
        // A fading or weak entry on track 0 has no track below it, so it moves towards the rest
        // pose instead.
        if (float left = WeightOf(*entry); left < 1)
            for (std::uint16_t bone : bones) base[bone] = Interpolate(rest[bone], base[bone], left);
        hasMoved = true;
    }
    // Needed if code reads the places of bones before PoseShown, which computes them again.
    if (withPlaces) ComputeTransforms(base, false);
}

float SkeletonPose::WeightOf(const TrackEntry& entry) {
    // With strength 1, and 0.2 seconds left of a fade of 0.5, the weight is 0.4.
    return entry.strength * (entry.fadeTime > 0 ? std::max(entry.fadeLeft / entry.fadeTime, 0.f) : 1);
}

void SkeletonPose::PlaceBone(int bone, Vector2 position, float angle) {
    // Takes effect in the next PoseShown, and for that pose only. The position and angle are in
    // the space of the whole skeleton.
    placed[std::size_t(bone)] = {true, position, angle};
    hasPlaced = true;
}

// Writes the positions from PlaceBone into `base`, parents first. If a bone and its parent were both placed,
// a ragdoll moves the skeleton: the bones above them get their full scale, even if the fighter was just
// turning round.
void SkeletonPose::ApplyPlacedBones() {
    for (std::size_t i = 0; i < base.size(); ++i) {
        const int parent = data->Bones()[i].parent;
        if (!placed[i].isPlaced || parent < 0 || !placed[std::size_t(parent)].isPlaced) continue;
        for (int above = parent; above >= 0; above = data->Bones()[std::size_t(above)].parent) {
            base[std::size_t(above)].sx = Sign(base[std::size_t(above)].sx);
            base[std::size_t(above)].sy = Sign(base[std::size_t(above)].sy);
        }
        break;
    }
    for (std::size_t i = 0; i < base.size(); ++i) {
        int parent = data->Bones()[i].parent;
        // The transform of the parent was written earlier in this loop, so it already includes a
        // new place for the parent.
        const Affine around = parent < 0 ? Affine() : world[std::size_t(parent)];
        Move& move = base[i];
        if (placed[i].isPlaced) {
            placed[i].isPlaced = false;
            // Gives the bone its full size but keeps the side it is turned to.
            move.sx = Sign(move.sx);
            move.sy = Sign(move.sy);
            Affine back = around.Inverse();
            Vector2 at = back * placed[i].position;
            move.x = at.x;
            move.y = at.y;
            // With sx = -1 the x axis points backwards, so the direction is reversed before the
            // angle is taken. The scale turns it round again, and the bone ends up at the angle
            // that was asked for.
            move.angle = AngleOf(back.TransformDirection(Direction(placed[i].angle)) * move.sx);
        }
        world[i] = around * Affine::Of(move.angle, {move.sx, move.sy}, {move.x, move.y});
    }
    hasPlaced = false;
    hasMoved = true;
}

void SkeletonPose::PoseShown() {
    if (hasPlaced) ApplyPlacedBones();
    // Saved before the higher tracks are added, since they would otherwise be blended into the
    // next animation of track 0. Placed bones are included.
    lastBase = base;

    for (SlotState& slot : slots)
        if (!slot.frozen) slot.shown = slot.base;
    const std::vector<Move>* pose = &base;
    for (const auto& track : tracks) {
        if (!track->entry) continue;
        const TrackEntry& entry = *track->entry;
        ShowSlots(entry, track->number == 0);
        if (track->number == 0) continue;

        std::vector<Move>& added = track->added;
        // Evaluate accumulates, so it has to start from neutral moves.
        std::fill(added.begin(), added.end(), Move());
        Evaluate(entry, added);
        float blend = entry.blendElapsed < entry.blendTime ? entry.blendElapsed / entry.blendTime : 1,
              left = WeightOf(entry);
        // Copies the base once, for the first higher track; later tracks add to the same copy.
        // Without higher tracks, `base` is used directly.
        if (pose == &base) shown = base;
        pose = &shown;
        for (std::size_t i = 0; i < added.size(); ++i) {
            Move& more = added[i];
            if (blend < 1) more = Interpolate(track->from[i], more, blend);
            // Weakens the change towards neutral, which is 0 for angles and positions but 1 for
            // scales: 1.5 at weight 0.4 becomes 1.2. The weakened change stays in `added`, so the
            // next animation blends from what was really visible.
            if (left != 1)
                more = {more.angle * left, more.x * left, more.y * left, 1 + (more.sx - 1) * left,
                        1 + (more.sy - 1) * left};
            Move& move = shown[i];
            move = {move.angle + more.angle, move.x + more.x, move.y + more.y, move.sx * more.sx,
                    move.sy * more.sy};
        }
    }
    ComputeTransforms(*pose, true);
    isNewer = true;
}

void SkeletonPose::ComputeTransforms(const std::vector<Move>& pose, bool withCodeScales) {
    for (std::size_t i = 0; i < pose.size(); ++i) {
        const Move& move = pose[i];
        Vector2 scale(move.sx, move.sy);
        if (withCodeScales) scale *= codeScales[i];
        Affine own = Affine::Of(move.angle, scale, {move.x, move.y});
        int parent = data->Bones()[i].parent;
        // Relies on parents coming before their children.
        world[i] = parent < 0 ? own : world[std::size_t(parent)] * own;
        // Two mirrored axes cancel each other out, as do a mirrored bone and its mirrored parent.
        mirrored[i] =
            std::int8_t((parent < 0 ? 1 : mirrored[std::size_t(parent)]) * Sign(scale.x) * Sign(scale.y));
    }
    // Keeps a pointer for Heading, not a copy, so `pose` must be a member that lives as long as
    // this object.
    angles = &pose;
}

float SkeletonPose::Heading(int bone) const {
    std::size_t i = std::size_t(bone);
    // An axis shorter than 0.001 gives no usable direction, as when a bone is scaled to almost
    // nothing. The angle is then put together from the moves of the bone and its parents.
    if (SquaredLength(world[i].x) > 1e-6f) return AngleOf(world[i].x);
    const Move& move = (*angles)[i];
    int parent = data->Bones()[i].parent;
    float angle = move.angle + (move.sx * codeScales[i].x < 0 ? 180 : 0);
    // Angles run the other way inside a mirrored parent: with a parent at 90 and an own angle of
    // 30, the result is 60, not 120.
    return parent < 0 ? angle : Heading(parent) + angle * mirrored[std::size_t(parent)];
}

void SkeletonPose::SetBonesToRest() {
    base = rest;
}

// ---------------------------------------------------------------- slots

void SkeletonPose::ShowSlots(const TrackEntry& entry, bool isBase) {
    const ClipTracks& clip = *entry.clip->tracks;
    float time = ClipTimeOf(entry) + TIMING;
    for (const ClipTracks::SlotTrack& track : clip.slots) {
        SlotState& slot = slots[track.slot];
        int art = clip.ArtAt(track, time);
        // REST on a higher track leaves the slot as the tracks below have set it.
        if (slot.frozen || (art == ClipTracks::REST && !isBase)) continue;
        slot.shown = PieceOf(art == ClipTracks::REST ? file.RestArt()[track.slot] : art);
        // Written to the base as well, so the slot keeps this after the animation has ended.
        if (isBase) slot.base = slot.shown;
    }
    if (clip.front.empty()) {
        // A higher track without keys for the front leaves the order of the tracks below alone.
        if (isBase) UpdateDrawOrder(nullptr);
        return;
    }
    std::size_t key = 0;
    while (key + 1 < clip.front.size() && clip.front[key + 1].time <= time) ++key;
    UpdateDrawOrder(&clip.front[key].slots);
}

void SkeletonPose::UpdateDrawOrder(const std::vector<std::uint16_t>* inFront) {
    // Compares the pointers, so the order is rebuilt only when another list comes up. The check
    // for an empty order lets the first call through, when there is no list yet.
    if (inFront == front && !order.empty()) return;
    front = inFront;
    order.clear();
    // The other slots keep their own order and the front ones follow in theirs: four slots with 1
    // and 0 in front give 2, 3, 1, 0.
    for (std::uint16_t i = 0; i < slots.size(); ++i)
        if (!front || std::find(front->begin(), front->end(), i) == front->end()) order.push_back(i);
    if (front) order.insert(order.end(), front->begin(), front->end());
}

void SkeletonPose::SetSlotsToRest() {
    // Changes frozen slots, too.
    for (std::size_t i = 0; i < slots.size(); ++i)
        slots[i].base = slots[i].shown = PieceOf(file.RestArt()[i]);
}

void SkeletonPose::Show(int slot, int piece) {
    SlotState& state = slots[std::size_t(slot)];
    // Sets the base as well, because PoseShown would otherwise undo it for a slot that isn't
    // frozen. A negative piece empties the slot.
    state.base = state.shown = piece;
}

const SkeletonPose::Piece* SkeletonPose::Shown(int slot) const {
    const SlotState& state = slots[std::size_t(slot)];
    return state.shown < 0 ? nullptr : &pieces[std::size_t(state.shown)];
}

int SkeletonPose::PieceOf(int artNumber) {
    // REST is negative too, so callers must replace it by the art at rest before they get here.
    if (artNumber < 0) return -1;
    std::size_t number = std::size_t(artNumber);
    // Clips read since the last call may have added names. Results found earlier stay as they are.
    if (number >= pieceOfArt.size()) pieceOfArt.resize(file.ArtNames().size(), UNKNOWN);
    if (pieceOfArt[number] == UNKNOWN) pieceOfArt[number] = FindPiece(file.ArtNames()[number]);
    return pieceOfArt[number];
}

void SkeletonPose::AddFallbackArt(const Ref<Art>& art) {
    // Moves art that is already in the list to the end, where FindPiece looks first.
    std::erase(fallbackArt, art);
    fallbackArt.push_back(art);
    // The new art may have a better match for any name. The pieces themselves stay, so numbers
    // held by slots remain valid.
    std::fill(pieceOfArt.begin(), pieceOfArt.end(), UNKNOWN);
}

int SkeletonPose::FindPiece(std::string_view name) {
    if (drawing) {
        // An exact name comes first, even if that part is hidden. Part 0 never counts as a match.
        if (int part = drawing->PartIndex(name); part > 0) return AddPiece(drawing, part);
        // Variants: for "eyes", the one of eyes_open, eyes_shut, ... that isn't hidden.
        std::string begin = std::string(name) + "_";
        for (std::size_t i = 1; i < drawing->Parts().size(); ++i)
            if (const ArtPart& part = drawing->Parts()[i]; !part.hidden && part.name.starts_with(begin))
                return AddPiece(drawing, int(i));
    }
    // Searches from the latest addition to the earliest, by exact name only. Entries can be null
    // and are passed over.
    for (auto thing = fallbackArt.rbegin(); thing != fallbackArt.rend(); ++thing)
        if (int part = *thing ? (*thing)->PartIndex(name) : -1; part > 0) return AddPiece(*thing, part);
    return -1;
}

int SkeletonPose::AddPiece(const Ref<Art>& art, int part) {
    // The same part of the same art keeps its number, however many names lead to it.
    for (std::size_t i = 0; i < pieces.size(); ++i)
        if (pieces[i].art == art && pieces[i].part == part) return int(i);

    Piece piece;
    piece.art = art;
    piece.part = part;
    piece.asAtRest = art == drawing || !art->Data("build").empty();
    piece.fromArt = Affine::Of(art->Parts()[std::size_t(part)].place).Inverse();
    // Tells whether a part has a slot of its own. A variant counts only if the art lacks the plain
    // name, the same preference as in FindPiece.
    auto hasSlot = [&](const std::string& name) {
        for (const SlotData& slot : data->Slots()) {
            if (slot.art.empty()) continue;
            if (name == slot.art) return true;
            // Variants count, too: eyes_open for "eyes".
            if (name.starts_with(slot.art + "_") && art->PartIndex(slot.art) < 0) return true;
        }
        return false;
    };
    piece.parts.push_back(part);
    const auto& parts = art->Parts();
    // Nested parts follow their parent in the list, up to its `end`. If part 3 ends at 8 and part
    // 5, which has its own slot, ends at 7, then 3, 4 and 7 are drawn here and 5 is excluded.
    for (int i = part + 1, end = parts[std::size_t(part)].end; i < end;) {
        const ArtPart& inner = parts[std::size_t(i)];
        bool isApart = hasSlot(inner.name);
        if (isApart) piece.excludedParts.push_back(i);
        if (!isApart && !inner.hidden) piece.parts.push_back(i);
        // Skips everything inside a part that is drawn elsewhere or hidden.
        i = isApart || inner.hidden ? inner.end : i + 1;
    }
    pieces.push_back(std::move(piece));
    return int(pieces.size()) - 1;
}
