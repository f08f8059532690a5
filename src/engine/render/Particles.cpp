/*
 * Simulates paper effects as a list of sources, which emit, and a list of pieces, which fly, both
 * kept in one field per component. While the effect runs, the component passes its object's
 * transform to the field in each frame; the field then moves the sources, advances old pieces and
 * emits new ones in small steps. Drawing reads the same field through two renderers, one for each
 * side of the fighters. Sources and pieces point into the part lists that the effect lookup
 * returns, so those lists must stay in place while a field uses them.
 */
#include "engine/render/Particles.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/render/DrawList.h"
#include "engine/render/EffectData.h"
#include "engine/render/Text.h"
#include "engine/scene/Resources.h"

REGISTER(ParticleEffect)

namespace {

constexpr float LONGEST_STEP = 0.01f;  // seconds per simulation step; longer frames are split
constexpr float FOLD_SECONDS = 0.2f;   // seconds in which endless pieces fold up after Stop
constexpr float RESTING_HEIGHT = 3;    // units above the ground at which paper lies

// The sorting layer in which an effect in `layer` draws its pieces that are behind the fighters.
std::string BackLayerOf(const std::string& layer) {
    // Read once and kept for the whole run. A layer without an entry uses that of Default, and if
    // this is missing too, its own name.
    static const Json backs = Resources::ReadJson("settings/SortingLayers.json")["backs"];
    return backs.value(layer, backs.value("Default", layer));
}

// True if the effect, or another one that it starts, has pieces behind the fighters.
bool HasBack(const std::vector<EffectPart>& parts) {
    for (const EffectPart& part : parts) {
        // Pieces in orbit are behind for half of each turn, so an orbit counts even where isBehind
        // is false.
        if (part.isBehind || part.orbit) return true;
        for (const std::string& other : {part.effect, part.then})
            if (const auto* inner = other.empty() ? nullptr : Effects::Find(other); inner && HasBack(*inner))
                return true;
    }
    return false;
}

// Seconds until the last piece is gone.
float DurationOf(const std::vector<EffectPart>& parts) {
    auto durationOf = [](const std::string& name) {
        const auto* inner = name.empty() ? nullptr : Effects::Find(name);
        return inner ? DurationOf(*inner) : 0;
    };
    float length = 0;
    for (const EffectPart& part : parts) {
        // A part without a rate emits once, so its time doesn't count. With at 0.5, rate 10, time
        // 2 and a life of at most 1, the last piece is gone by 3.5 seconds.
        float last = part.at + (part.rate > 0 ? part.time : 0);
        last += part.effect.empty() ? (part.life ? part.life->high : INFINITE) + durationOf(part.then)
                                    : durationOf(part.effect);
        length = std::max(length, last);
    }
    return length;
}

}  // namespace

// Position, scale and direction of an effect.
struct EmitterTransform {
    Vector2 at{0};
    float scale = 1, heading = 0;
    bool isMirrored = false;
    std::optional<float> direction;
    float ground = 0;
};

// Simulates the pieces of one effect. Positions are in world space (or that of the canvas). Angles are those
// of the effect when it faces right.
class ParticleField {
public:
    struct Piece {
        const EffectPart* part;
        // Index of the part in its own effect, by which pieces are sorted. Effects started by
        // others count from 0 again, so their pieces mix with those of the outer effect.
        int order;
        const Art* art;  // null: shows the drawings of its part in turn
        // Age and life are in seconds, turn in degrees. Life is INFINITE for parts without one
        // until Stop sets an end. Phase is random, while share is the piece's even place in its
        // burst, used for orbits.
        float age, life, turn, spin, scale, phase, share;
        Vector2 at, speed, middle;
        float mirror;  // -1 if the effect faced left when the piece was emitted
        float facing;  // for pieces in orbit: -1 while they fly backwards
        bool isAtRest, isBehind;
    };
    struct PartChange {  // made by ParticleEffect::SetPart
        std::string name;
        float rate, scale;
    };

    void Start(const std::vector<EffectPart>& parts, Vector2 at, bool followsDirection, float delay = 0) {
        int order = 0;
        for (const EffectPart& part : parts) {
            float begin = time + delay + part.at;
            sources.push_back({&part, order++, at, followsDirection, begin, begin});
        }
    }

    void Step(float seconds, const EmitterTransform& now) {
        const Vector2 way = now.at - emitter.at;
        // 0.035 seconds become 4 steps of 0.00875. 0 seconds still make one step, with which Play
        // emits what is due at the start. Only the position is spread over the steps; scale and
        // direction apply at once.
        const int parts = std::max(int(std::ceil(seconds / LONGEST_STEP)), 1);
        emitter = now;
        for (int i = 0; i < parts; ++i) {  // in small steps, so that new pieces are spread along the path
            MoveWithEmitter(way / float(parts));
            time += seconds / float(parts);
            // Old pieces advance first, so new ones start at age 0, and effects begun by expired
            // pieces can emit in this same step.
            AdvancePieces(seconds / float(parts));
            EmitDuePieces();
        }
    }

    void Place(const EmitterTransform& now) { emitter = now; }
    void Stop() {
        sources.clear();
        for (Piece& piece : pieces)
            if (piece.life == INFINITE) piece.life = piece.age + FOLD_SECONDS;
    }
    void Clear() {
        sources.clear();
        pieces.clear();
    }
    bool IsAlive() const { return !sources.empty() || !pieces.empty(); }

    void Draw(DrawList& list, bool behind, Color effectTint, Vector2 interpolationOffset,
              const std::string& number) const;
    Rect Bounds() const;

    std::vector<PartChange> changes;
    Vector2 EmitterPosition() const { return emitter.at; }

private:
    struct Source {
        const EffectPart* part;
        int order;
        Vector2 at;
        bool followsDirection;
        // In the field's own time. Begin stays fixed as the start of the emission period; next
        // moves on and becomes INFINITE after the last burst.
        double begin, next;
    };

    void MoveWithEmitter(Vector2 by) {
        for (Source& source : sources) source.at += by;
        for (Piece& piece : pieces)
            if (piece.part->stick) {
                piece.at += by;
                // Without this, an orbiting piece would return to its old centre in the next step.
                piece.middle += by;
            }
    }
    const PartChange* ChangeOf(const EffectPart& part) const {
        if (!part.name.empty())
            for (const PartChange& change : changes)
                if (change.name == part.name) return &change;
        return nullptr;
    }
    float DirectionOf(const EffectPart& part) const {
        return emitter.direction.value_or(part.IsDirected() ? emitter.heading : 0);
    }

    // Emits the pieces that are due, or starts the effect that a part has instead.
    void EmitDuePieces() {
        for (std::size_t i = 0; i < sources.size(); ++i) {
            // The margin absorbs rounding in the summed time, so that a burst isn't put off to the
            // next step.
            while (sources[i].next < time + 1e-6) {
                // A copy, because Emit may append sources, which can invalidate references into
                // the vector.
                Source source = sources[i];
                const PartChange* change = ChangeOf(*source.part);
                float rate = change ? change->rate : source.part->rate;
                // A rate of 0 gives a single burst. With rate 10 and time 0.25, bursts come 0, 0.1
                // and 0.2 seconds after the beginning, as 0.3 is past the end.
                double next = rate > 0 ? source.next + 1 / rate : INFINITE;
                if (next > source.begin + source.part->time) next = INFINITE;
                sources[i].next = next;
                Emit(source, change ? change->scale : 1);
            }
        }
        std::erase_if(sources, [](const Source& source) { return source.next == INFINITE; });
    }

    void Emit(const Source& source, float size) {
        const EffectPart& part = *source.part;
        float mirror = emitter.isMirrored ? -1.f : 1.f, way = source.followsDirection ? DirectionOf(part) : 0;
        int count = int(std::lround(part.count.Choose()));
        for (int i = 0; i < count; ++i) {
            // Each piece gets its own slice of the range, so a burst can't clump on one side. With
            // 4 pieces over 0 to 90 degrees, the first gets 2.25 to 20.25 degrees.
            float share = (float(i) + CosmeticRandom().Number(0.1f, 0.9f)) / float(count);
            float degrees = part.angle.low + (part.angle.high - part.angle.low) * share + way;
            Vector2 heading = Direction(degrees), flip(mirror, 1);
            Vector2 around(CosmeticRandom().Number(-0.5f, 0.5f), CosmeticRandom().Number(-0.5f, 0.5f));
            Vector2 at = source.at + flip * emitter.scale *
                                         (part.place + part.area * around + heading * part.ring.Choose());
            if (!part.effect.empty()) {
                if (const auto* parts = Effects::Find(part.effect))
                    Start(*parts, at, source.followsDirection);
                continue;
            }
            Piece piece{};
            piece.part = &part;
            piece.order = source.order;
            if (part.frames == 0) piece.art = CosmeticRandom().Element(part.art).Get();
            if (part.frames == 0 && !piece.art) continue;
            piece.life = part.life ? part.life->Choose() : INFINITE;
            piece.at = piece.middle = at;
            piece.speed = flip * heading * part.speed.Choose() * emitter.scale;
            piece.turn = part.turn.Choose() + (part.aim ? degrees : 0);
            piece.spin = part.spin.Choose();
            piece.scale = part.scale.Choose() * size * emitter.scale;
            piece.phase = CosmeticRandom().Number();
            piece.share = float(i) / float(count);
            piece.mirror = mirror;
            piece.facing = 1;
            piece.isBehind = part.isBehind;
            // Moves nothing in 0 seconds, but puts an orbiting piece on its orbit and sets its
            // side, so that its first drawing is right.
            Move(piece, 0);
            // Inserts after pieces of the same order: the list stays sorted back to front, and
            // newer pieces of a part lie over older ones.
            pieces.insert(std::upper_bound(pieces.begin(), pieces.end(), piece.order,
                                           [](int order, const Piece& other) { return order < other.order; }),
                          piece);
        }
    }

    void AdvancePieces(float seconds) {
        std::size_t kept = 0;
        for (std::size_t i = 0; i < pieces.size(); ++i) {
            Piece& piece = pieces[i];
            piece.age += seconds;
            if (piece.age > piece.life - 1e-6f) {
                // Such an effect ignores the direction. Start adds only sources, so the reference
                // to the piece stays valid.
                if (!piece.part->then.empty())
                    if (const auto* parts = Effects::Find(piece.part->then)) Start(*parts, piece.at, false);
                continue;
            }
            if (!piece.isAtRest) Move(piece, seconds);
            if (kept != i) pieces[kept] = piece;
            ++kept;
        }
        pieces.resize(kept);
    }

    void Move(Piece& piece, float seconds) {
        const EffectPart& part = *piece.part;
        float unit = emitter.scale;
        piece.speed.y += part.gravity * unit * seconds;
        // Exponential, so that the decay doesn't depend on the number of steps: drag 1 leaves 37
        // percent of the speed after a second.
        piece.speed *= std::exp(-part.drag * seconds);
        piece.at += piece.speed * seconds;
        piece.turn += piece.spin * seconds;
        if (part.flutter || part.sway) {
            float swing = std::sin(PI * (piece.age * part.flutter.value_or(1) + 2 * piece.phase));
            piece.at.x += part.sway.value_or(46) * unit * std::min(1.f, piece.age * 2) * swing * seconds;
        }
        // With gravity, the turn follows the curved path and overrides spin. The speed is mirrored
        // back first, as angles are those of an effect that faces right.
        if (part.aim && part.gravity != 0) piece.turn = AngleOf(piece.speed * Vector2(piece.mirror, 1));
        if (part.orbit) {
            // The x and y of an orbit are its half axes, z is turns per second. Share spaces a
            // burst evenly: 4 pieces start at 0, 90, 180 and 270 degrees.
            float turns = part.orbit->z, angle = 2 * PI * (piece.age * turns + piece.share);
            Vector2 way(std::cos(angle), std::sin(angle));
            piece.at = piece.middle + Vector2(piece.mirror, 1) * Vector2(*part.orbit) * way * unit;
            piece.isBehind = way.y > 0;
            piece.facing = way.y * turns > 0 ? -1.f : 1.f;
        }
        float floor = emitter.ground + RESTING_HEIGHT * unit;
        if (part.land && piece.at.y < floor && piece.speed.y < 0) {
            piece.at.y = floor;
            // Only a fast fall bounces: at scale 1 and with land 0.4, a piece falling at 200 units
            // per second rises at 80. Without drag it comes back at about 80, less than 90, and
            // rests.
            if (*part.land > 0 && piece.speed.y < -90 * unit) {
                piece.speed *= Vector2(0.7f, -*part.land);
                piece.spin *= -0.6f;
            } else {  // comes to rest nearly flat
                piece.isAtRest = true;
                // Turn 200 and phase 0.75, for example, give 180 + 10 = 190 degrees.
                piece.turn = 180 * std::round(piece.turn / 180) + (piece.phase - 0.5f) * 40;
            }
        }
    }

    // Returns the current scale of a piece in x and y.
    Vector2 SizeOf(const Piece& piece) const {
        const EffectPart& part = *piece.part;
        // The curve runs over the share of life that has passed or, for parts without a life, over
        // seconds.
        Vector2 size = part.size.At(part.life ? piece.age / piece.life : piece.age) * piece.scale;
        // True only for endless pieces after Stop. If stopped at age 3, such a piece has life 3.2,
        // and at age 3.1 half its height.
        if (!part.life && piece.life != INFINITE)
            size.y *= std::max((piece.life - piece.age) / FOLD_SECONDS, 0.f);
        size.x *= piece.facing;
        if (part.flutter && !piece.isAtRest)
            size.x *= std::cos(2 * PI * (piece.age * *part.flutter + piece.phase));
        return size;
    }
    static const Art* ArtOf(const Piece& piece) {
        const auto& art = piece.part->art;
        // With 3 drawings and frames 8, a piece of age 0.5 shows index 4 % 3 = 1. A part with
        // frames needs at least one drawing.
        return piece.art ? piece.art : art[std::size_t(piece.age * piece.part->frames) % art.size()].Get();
    }

    double time = 0;
    EmitterTransform emitter;
    std::vector<Source> sources;
    std::vector<Piece> pieces;  // back to front
};

void ParticleField::Draw(DrawList& list, bool behind, Color effectTint, Vector2 interpolationOffset,
                         const std::string& number) const {
    for (const Piece& piece : pieces) {
        const Art* art = piece.isBehind == behind ? ArtOf(piece) : nullptr;
        const EffectPart& part = *piece.part;
        const bool isWriting = part.text.size > 0;
        Vector2 size = SizeOf(piece);
        if (!art || std::abs(size.x) < 0.01f || std::abs(size.y) < 0.01f || (isWriting && number.empty()))
            continue;
        float opacity = part.opacity.At(part.life ? piece.age / piece.life : piece.age).x;
        Color color = effectTint * Color{1, 1, 1, opacity};

        auto placed = [&](float turn, float mirror) {
            Vector2 x = Direction(turn), y(-x.y, x.x),
                    at = piece.at + (part.stick ? interpolationOffset : Vector2(0));
            // The offset could otherwise draw a landed piece below the ground.
            if (part.stick && part.land) at.y = std::max(at.y, emitter.ground);
            x *= Vector2(mirror, 1) * size.x;
            y *= Vector2(mirror, 1) * size.y;
            return Matrix4({x, 0, 0}, {y, 0, 0}, {0, 0, 1, 0}, {at, 0, 1});
        };
        Matrix4 place = placed(piece.turn, piece.mirror);
        if (part.shadow) list.Shadow(*art, 0, place, color.a, emitter.scale, {}, piece.mirror < 0);
        list.PartWithChildren(*art, 0, place, color);
        if (isWriting) {
            TextStyle style;
            style.size = part.text.size;
            style.color = part.text.color;
            // The text is rotated like its mirrored piece, but not mirrored itself.
            Typesetter::Draw(list, Typesetter::Set(number, style, 0), style,
                             placed(piece.turn * piece.mirror, 1), color.a);
        }
    }
}

Rect ParticleField::Bounds() const {
    Rect bounds = Rect::Nothing();
    for (const Piece& piece : pieces)
        if (const Art* art = ArtOf(piece)) {
            // The diagonal times the larger scale covers the piece at any rotation.
            Vector2 size = glm::abs(SizeOf(piece)) * Length(art->Bounds().Size());
            bounds.Add(Rect::Around(piece.at, Vector2(std::max(size.x, size.y))));
        }
    return bounds;
}

// ---------------------------------------------------------------- the component

// Draws those pieces of an effect that are behind the fighters, as they need a sorting layer of their own.
class BackOfEffect : public Renderer {
public:
    FIELDS(BackOfEffect, Renderer)
    Rect Bounds() const override { return Rect::Nothing(); }
    void Draw(DrawList& list) const override {
        if (owner && owner->field && owner->IsRunning())
            owner->field->Draw(list, true, owner->tint, owner->InterpolationOffset(), owner->number);
    }
    Ref<ParticleEffect> owner;
};
REGISTER(BackOfEffect)

ParticleEffect::ParticleEffect() = default;
// Defined here, where ParticleField is a complete type, as the unique_ptr needs that to delete it.
ParticleEffect::~ParticleEffect() = default;

EmitterTransform ParticleEffect::CurrentTransform() const {
    const Matrix4& place = Object().ToWorld();
    EmitterTransform now;
    now.at = Flat(place[3]);
    now.scale = Length(Vector3(place[1]));
    now.isMirrored = Object().IsMirrored() != flipped;
    float heading = AngleOf(Flat(place[0]) * (flipped ? -1.f : 1.f));
    // Converts the world angle to that of an effect facing right, since Emit mirrors the result
    // again. A mirrored object whose x axis points left has 180 - 180 = 0, which is forwards.
    now.heading = now.isMirrored ? 180 - heading : heading;
    now.direction = direction;
    now.ground = ground;
    return now;
}

void ParticleEffect::SetEffect(std::string name) {
    // The field is kept once Play or SetPart has made it, so a finished effect also counts as
    // busy.
    bool isBusy = field != nullptr;
    effect = std::move(name);
    if (isBusy) Play();
}

void ParticleEffect::Play() {
    std::vector<ParticleField::PartChange> changes;
    // Changes made by SetPart live in the field, so they are carried over to the new one.
    if (field) changes = std::move(field->changes);
    field = std::make_unique<ParticleField>();
    field->changes = std::move(changes);
    field->Place(CurrentTransform());
    isPaused = isDone = false;
    const std::vector<EffectPart>* parts = effect.empty() ? nullptr : Effects::Find(effect);
    // With an empty or unknown name the field stays empty, so the next Step finds nothing alive
    // and reports the effect as done.
    if (!parts) return;
    if (HasBack(*parts)) ShowBack();
    field->Start(*parts, field->EmitterPosition(), true, delay);
    field->Step(0, CurrentTransform());
    versionAtPlay = Object().TransformVersion();
}

void ParticleEffect::Stop() {
    // Otherwise OnFrame could start the stopped effect again if the object has moved since Play.
    versionAtPlay.reset();
    if (field) field->Stop();
}
void ParticleEffect::StopAndClear() {
    versionAtPlay.reset();
    if (field) field->Clear();
}
bool ParticleEffect::IsAlive() const {
    return field && field->IsAlive();
}

float ParticleEffect::Duration() const {
    const std::vector<EffectPart>* parts = effect.empty() ? nullptr : Effects::Find(effect);
    return parts ? delay + DurationOf(*parts) : 0;
}

void ParticleEffect::SetPart(std::string_view name, float rate, float width) {
    constexpr float WIDTH = 100;  // units; the drawings of such parts are this wide
    if (!field) field = std::make_unique<ParticleField>();
    // Keeps one change per name, so the latest counts. It applies from the next burst on; a width
    // of 150 gives scale 1.5.
    std::erase_if(field->changes, [&](const auto& change) { return change.name == name; });
    field->changes.push_back({std::string(name), rate, width / WIDTH});
}

void ParticleEffect::Step(float seconds) {
    // Only Play clears isDone, after it has made a field, so the field can't be null below.
    if (isDone || isPaused) return;
    field->Step(seconds * speed, CurrentTransform());
    if (field->IsAlive()) return;
    // Set before OnDone, so that a handler which calls Play isn't overruled afterwards.
    isDone = true;
    if (destroyWhenDone) Scene::Destroy(&Object());
    OnDone(this);
}

void ParticleEffect::OnEnable() {
    Renderer::OnEnable();
    if (playOnEnable) Play();
}

void ParticleEffect::OnDisable() {
    Renderer::OnDisable();
    StopAndClear();
    // Keeps Step from raising OnDone or destroying the object because of the cleared field. Only
    // Play gets the effect going again.
    isDone = true;
}

void ParticleEffect::OnFrame() {
    // If the object was moved between Play and its first frame, the effect starts again at the new position.
    if (std::optional<unsigned> begun = std::exchange(versionAtPlay, {});
        begun && *begun != Object().TransformVersion()) {
        Play();
        // Play has just set it again. If it stayed, an object in constant motion would restart its
        // effect in each frame.
        versionAtPlay.reset();
    }
    Step(Clock::DeltaTime());
    // Other code may have set one sorting layer for all renderers of this object. If so, moves the pieces
    // behind the fighters back to their own layer.
    if (back && back->SortingLayer() == sortingLayer) ShowBack();
}

void ParticleEffect::ShowBack() {
    Ref<BackOfEffect> drawer = Get<BackOfEffect>();
    if (!drawer) drawer = Object().Add<BackOfEffect>();
    drawer->owner = this;
    drawer->SetSortingLayer(BackLayerOf(sortingLayer));
    drawer->SetOrder(order);
    back = drawer;
}

// Returns the offset from the current position of the effect to the interpolated one at which it is drawn.
// Pieces that stick to the effect are drawn with the same offset.
Vector2 ParticleEffect::InterpolationOffset() const {
    // Measured from where the last Step left the emitter, as the pieces' positions date from then.
    // Callers must check that there is a field.
    return Flat(InterpolatedTransform()[3]) - field->EmitterPosition();
}

void ParticleEffect::Draw(DrawList& list) const {
    if (field) field->Draw(list, false, tint, InterpolationOffset(), number);
}

void ParticleEffect::DrawAll(DrawList& list, Color effectTint) const {
    for (bool behind : {true, false})
        if (field) field->Draw(list, behind, effectTint, Vector2(0), number);
}

Rect ParticleEffect::Bounds() const {
    return field ? field->Bounds() : Rect::Nothing();
}
