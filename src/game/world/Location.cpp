/*
 * Builds a location and keeps it running. Location::Init tiles the layers, hands the ground to the
 * IFloor component and starts the sounds; after that, UpdateLocation shifts the layers with the
 * camera and steps the moving objects and decorations. Questions about the floor are passed on to
 * IFloor. PredefinedFloor answers those about a range from the Ground pieces that it collects in
 * GenerateFloor, so they need Init first.
 */
#include "game/world/Location.h"

#include "engine/core/Random.h"
#include "engine/render/Renderer.h"
#include "sound/Sounds.h"

REGISTER(Ground)
REGISTER(PredefinedFloor)
REGISTER(LocationLayer)
REGISTER(LocationMovingObject)
REGISTER(EnvironmentObject)
REGISTER(EnvironmentDeer)
REGISTER(Location)

// --- Ground

Rect Ground::Span() const {
    Ref<BoxCollider> box = CachedCollider();
    const Vector2 size = box ? box->Bounds().Size() : Vector2(0);
    return Rect::Around(Flat(Position()), size);
}

Vector3 Ground::GroundPosition(float x) const {
    // A predefined height wins over the type and the collider.
    if (usePredefinedY) return {x, predefinedY, 0};
    const Rect span = Span();
    const float left = span.min.x, right = span.max.x, width = span.Size().x, height = span.Size().y;
    const float base = Position().y, top = base + height;
    // The ground slopes between the fractions `from` and `to` of the width, and is level on both sides.
    auto slope = [&](float from, float to, float yBefore, float yBetween, float yAfter) {
        // A boundary belongs to the part on its left. Nothing is clamped: an x outside the box
        // gets the level height of the nearer side.
        return x <= left + width * from ? yBefore : x <= left + width * to ? yBetween : yAfter;
    };
    float y = top;
    switch (type) {
        case FloorPartType::SkewRight:
            y = slope(2 / 7.f, 5 / 7.f, top, base + right - x, base + height / 3);
            break;
        case FloorPartType::SkewLeft:
            y = slope(2 / 7.f, 5 / 7.f, base + height / 3, base + x - left, top);
            break;
        case FloorPartType::SkewRightSmall:
            // Between the level parts the surface drops by 1 for each 1 of x. With left 0, width
            // 300 and height 200, it is base + 200 up to x = 100, base + 150 at x = 150, and base
            // + 100 from x = 200 on.
            y = slope(1 / 3.f, 2 / 3.f, top, base + right - x, base + height / 2);
            break;
        case FloorPartType::SkewLeftSmall:
            y = slope(1 / 3.f, 2 / 3.f, base + height / 2, base + x - left, top);
            break;
        default:
            break;
    }
    return {x, y, 0};
}

static bool IsSkew(FloorPartType type) {
    // Relies on the order of the enum: a new type that isn't a slope must come before SkewRight.
    return int(type) >= int(FloorPartType::SkewRight);
}
static bool FallsToTheLeft(FloorPartType type) {
    return type == FloorPartType::SkewLeft || type == FloorPartType::SkewLeftSmall;
}

// Returns zero for a piece that isn't a slope, which looks like a real point at the origin;
// GetHighChangePositionsForRange therefore checks the type first.
Vector3 Ground::GetHightChangePosition() const {
    if (!IsSkew(type)) return Vector3(0);
    const Rect span = Span();
    return {FallsToTheLeft(type) ? span.min.x : span.max.x, Position().y + span.Size().y, 0};
}

// A straight piece gives one point, at its centre. A slope gives the surface at its right end,
// then at its left end. Type None gives nothing.
std::vector<Vector3> Ground::FloorHeights() const {
    if (type == FloorPartType::Straight) return {GroundPosition(Position().x)};
    if (!IsSkew(type)) return {};
    return {GroundPosition(Span().max.x), GroundPosition(Span().min.x)};
}

// --- Floor

void PredefinedFloor::GenerateFloor(SceneObject&, const FloorSettings*, float) {
    // Creates nothing: the pieces already exist below this component's own object and are just
    // collected.
    groundElements = Object().GetAllBelow<Ground>();
}

void PredefinedFloor::RemoveColliderAtX(float x) {
    for (const Ref<Ground>& piece : groundElements) {
        const Rect span = piece->Span();
        // Both edges count as inside, so on an edge shared by two pieces the first in the list is
        // taken, and only that one loses its colliders. It stays in groundElements.
        if (x < span.min.x || x > span.max.x) continue;
        for (const Ref<Collider>& collider : piece->Object().GetAllBelow<Collider>())
            collider->SetEnabled(false);
        return;
    }
}

// Expects start <= end. A piece that merely touches the range adds all its heights, even those of
// an end outside it. Duplicates are found by exact comparison, so 100 and 100.01 are both kept.
std::vector<float> PredefinedFloor::GetFloorHeightsForRange(float start, float end) const {
    std::vector<float> heights;
    for (const Ref<Ground>& piece : groundElements) {
        if (start > piece->Span().max.x || end < piece->Span().min.x) continue;
        for (Vector3 point : piece->FloorHeights())
            if (std::find(heights.begin(), heights.end(), point.y) == heights.end())
                heights.push_back(point.y);
    }
    return heights;
}

std::vector<Vector3> PredefinedFloor::GetHighChangePositionsForRange(float start, float end) const {
    std::vector<Vector3> points;
    for (const Ref<Ground>& piece : groundElements) {
        if (!IsSkew(piece->Type())) continue;
        const Vector3 point = piece->GetHightChangePosition();
        // Accepts the two limits in either order, and leaves out points exactly on them.
        if (point.x > std::min(start, end) && point.x < std::max(start, end)) points.push_back(point);
    }
    return points;
}

// Considers straight pieces that lie wholly within the range. If there are none, x is drawn from
// the whole range. The height is positionY in both cases, not that of the piece.
Vector3 PredefinedFloor::GetCharacterPositionForRange(float start, float end) const {
    std::vector<Rect> free;
    for (const Ref<Ground>& piece : groundElements)
        if (piece->Type() == FloorPartType::Straight && piece->Span().min.x >= start &&
            piece->Span().max.x <= end)
            free.push_back(piece->Span());
    if (free.empty()) return {Random().Number(start, end), positionY, 0};
    const Rect& span = isFirstPieceTaken ? free.front() : Random().Element(free);
    return {Random().Number(span.min.x, span.max.x), positionY, 0};
}

// --- Layers

float LocationLayer::LayerWidth(SceneObject& part) const {
    // Measures the union of all the renderers' bounds, so gaps between them count. Without
    // renderers the result is 0, and Init then makes a single tile.
    Rect all = Rect::Nothing();
    for (const Ref<Renderer>& renderer : part.GetAllBelow<Renderer>(true)) all.Add(renderer->Bounds());
    return all.IsNothing() ? 0 : all.Size().x;
}

void LocationLayer::Init(float locationWidth, float) {
    if (!layerBlueprint) return;
    // The first tile is made before the count is known, because its width decides the count; the
    // loop reuses it as tile 0.
    Ref<SceneObject> first = Scene::Instantiate(layerBlueprint, &Object());
    const float tileWidth = LayerWidth(*first);
    const int count = tileWidth > 0 ? int(std::ceil(locationWidth / tileWidth)) : 1;
    for (int i = 0; i < count; ++i) {
        Ref<SceneObject> tile = i == 0 ? first : Scene::Instantiate(layerBlueprint, &Object());
        tile->SetName(Format("Part_{0}", i));
        // Centres the row on the layer: a location 2500 wide with tiles of 1000 gets three, at
        // -1000, 0 and 1000.
        tile->SetLocalPosition({tileWidth * (float(i) - float(count - 1) / 2), 0, 0});
    }
    movingObjects = Object().GetAllBelow<LocationMovingObject>();
    // Objects cross the full tiled width, 3000 in that example, not just the width of the
    // location.
    for (const Ref<LocationMovingObject>& object : movingObjects) object->Init(tileWidth * float(count));
}

void LocationLayer::UpdateLayer(float deltaTime) {
    for (const Ref<LocationMovingObject>& object : movingObjects)
        if (object) object->UpdateObject(deltaTime);
}

// --- Moving objects and decorations

void LocationMovingObject::Init(float locationWidth) {
    isMoving = true;
    PickVelocity();
    leftPosition = -locationWidth / 2;
    rightPosition = locationWidth / 2;
    if (Ref<Skeleton> skeleton = Get<Skeleton>()) skeleton->SetManual(true);
}

void LocationMovingObject::PickVelocity() {
    RandomSource& random = CosmeticRandom();
    for (int i = 0; i < 3; ++i) velocity[i] = random.Number(minVelocity[i], maxVelocity[i]);
}

void LocationMovingObject::UpdateObject(float deltaTime) {
    if (!isMoving) return;
    Vector3 place = Position() + velocity * deltaTime;
    // The direction is tested too, so an object outside an edge but heading inwards isn't thrown
    // to the other side. With the right edge at 1500, a step from 1499 to 1502 puts it at the left
    // edge, and the extra 2 are dropped.
    const bool isOutRight = velocity.x > 0 && place.x > rightPosition;
    const bool isOutLeft = velocity.x < 0 && place.x < leftPosition;
    if (isOutRight || isOutLeft) {
        place.x = isOutRight ? leftPosition : rightPosition;
        PickVelocity();
    }
    Object().SetPosition(place);
    if (Ref<Skeleton> skeleton = Get<Skeleton>()) skeleton->Step(deltaTime);
}

void EnvironmentObject::OnWake() {
    if (Ref<Skeleton> skeleton = Animation()) skeleton->SetManual(true);
    // This call is virtual, so a deer also draws its first delay here.
    StartEnvironment();
}
void EnvironmentObject::StartEnvironment() {
    if (Ref<Skeleton> skeleton = Animation()) skeleton->Play(0, "idle", true);
}
void EnvironmentObject::UpdateEnvironment(float deltaTime) {
    if (Ref<Skeleton> skeleton = Animation()) skeleton->Step(deltaTime);
}

void EnvironmentDeer::StartEnvironment() {
    if (Ref<Skeleton> skeleton = Animation()) skeleton->Play(0, "idle", false);
    currentDelay = CosmeticRandom().Number(delayBetweenAnimationsMin, delayBetweenAnimationsMax);
}

// The delay runs from one start to the next, not from the end of the animation: with a delay of 7,
// "idle" begins again 7 seconds after it last began.
void EnvironmentDeer::UpdateEnvironment(float deltaTime) {
    EnvironmentObject::UpdateEnvironment(deltaTime);
    currentDelay -= deltaTime;
    if (currentDelay < 0) StartEnvironment();
}

// --- Location

void Location::Init(const FloorSettings* settings) {
    layers = Object().GetAllBelow<LocationLayer>();
    for (const Ref<LocationLayer>& layer : layers) layer->Init(width, height);
    // Collected after the layers are initialised, so that decorations inside the new tiles are
    // found as well.
    environmentObjects = Object().GetAllBelow<EnvironmentObject>();
    GenerateFloor(settings);
    Sounds::PlayAudioWithKey(locationSound);
    if (!locationSound.empty()) StartRoutine(PlayOccasionalSounds());
}

// Plays the sounds of the location's inhabitants from time to time, at random positions.
Routine Location::PlayOccasionalSounds() const {
    constexpr float SOONEST = 0.7f, LATEST = 5, SOFTEST = 0.4f;
    const std::string guests = locationSound + "_guests";
    while (true) {
        // This wait hands control back in each round; without it the endless loop would never
        // return to the game.
        co_await Seconds(CosmeticRandom().Number(SOONEST, LATEST));
        const float x = CosmeticRandom().Number(leftArchersPositionX, rightArchersPositionX);
        Sounds::Play(guests, {.volume = CosmeticRandom().Number(SOFTEST, 1), .place = {x, 0, 0}});
    }
}

void Location::OnDestroy() {
    Sounds::StopAudioWithKey(locationSound, 0);
}

void Location::GenerateFloor(const FloorSettings* settings) {
    Ref<IFloor> floor = Get<IFloor>();
    if (!floor || !ground) return;
    const Vector3 place = ground->LocalPosition();
    // Moves the ground's origin to the left edge, since a location is centred on 0: a width of
    // 3000 gives x = -1500.
    ground->SetLocalPosition({-width / 2, place.y, place.z});
    floor->GenerateFloor(*ground, settings, width);
}

void Location::UpdateLocation(float deltaTime) {
    Ref<Camera> camera = Camera::Main();
    const float x = camera ? camera->Position().x : 0;
    for (const Ref<LocationLayer>& layer : layers) {
        // A layer may have been destroyed since Init collected it.
        if (!layer) continue;
        const Vector3 place = layer->Object().Position();
        // Sets x from the camera instead of adding to it, so no error builds up and the layer's
        // own x is overwritten. A camera at 400 and a multiplier of 0.25 give 100.
        layer->Object().SetPosition({x * layer->ParallaxMultiplier(), place.y, place.z});
        layer->UpdateLayer(deltaTime);
    }
    for (const Ref<EnvironmentObject>& object : environmentObjects)
        if (object) object->UpdateEnvironment(deltaTime);
}

Vector3 Location::GetPredefinedCharactersPosition(bool isLeft) const {
    // Uses the location's own groundPositionY and doesn't ask the floor.
    return {isLeft ? leftArchersPositionX : rightArchersPositionX, groundPositionY, 0};
}

Vector3 Location::GetPositionOnFloor(float x) const {
    Ref<IFloor> floor = Get<IFloor>();
    return floor ? floor->GroundPositionAtX(x) : Vector3(0);
}
void Location::RemoveColliderAtX(float x) {
    if (Ref<IFloor> floor = Get<IFloor>()) floor->RemoveColliderAtX(x);
}
std::vector<float> Location::GetFloorHeightsForRange(float start, float end) const {
    Ref<IFloor> floor = Get<IFloor>();
    return floor ? floor->GetFloorHeightsForRange(start, end) : std::vector<float>();
}
std::vector<Vector3> Location::GetHighChangePositionsForRange(float start, float end) const {
    Ref<IFloor> floor = Get<IFloor>();
    return floor ? floor->GetHighChangePositionsForRange(start, end) : std::vector<Vector3>();
}
Vector3 Location::GetCharacterPositionForRange(float start, float end) const {
    Ref<IFloor> floor = Get<IFloor>();
    return floor ? floor->GetCharacterPositionForRange(start, end) : Vector3(0);
}
