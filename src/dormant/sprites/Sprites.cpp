/*
 * Turns the sprite definitions of a collection into meshes that are scaled, coloured and, on
 * request, rounded to whole units. Setters store a value and rebuild what depends on it: vertices,
 * colours, material or box collider. These steps get their definition from CurrentSprite, which
 * returns null if there is no valid sprite. Flat2DBaseMesh reports changes to the batch object, if
 * its object has one, and switches that on only while there are vertices and a material. Each
 * collection has a set of the components that show it, which OnWake, SetSprite and OnDestroy keep
 * up to date.
 */
#include "dormant/sprites/Sprites.h"

#include "engine/physics/Physics.h"
#include "utils/CustomDebug.h"

REGISTER(Flat2DSpriteCollectionData)
REGISTER(Flat2DSliceBordersCollector)
DEFINE_FIELDS(Flat2DBaseMesh)
REGISTER(Flat2DSprite)
REGISTER(SpriteRepresentation)

static constexpr float SQUARED_TOLERANCE = 1e-10f;  // square of the largest difference that is ignored

static bool AreEqual(const Color& a, const Color& b) {
    // Setters that find no difference keep the old value, so a fade in tiny steps still gets
    // through once the steps add up to more than the tolerance.
    const Vector4 apart(a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a);
    return glm::dot(apart, apart) < SQUARED_TOLERANCE;
}

// ----------------------------------------------------------------------------------------------- collections

int Flat2DSpriteCollectionData::IndexOf(std::string_view spriteName) const {
    for (int i = 0; i < Count(); ++i)
        if (spriteDefinitions[std::size_t(i)].name == spriteName) return i;
    return -1;
}
void Flat2DSpriteCollectionDataRetainCount::AddRetain(const SpriteCollection& collection,
                                                      const Component* component) {
    // The set holds a component once, so a single RemoveRetain undoes repeated calls.
    if (collection) collection->renderRefs.insert(component);
}
void Flat2DSpriteCollectionDataRetainCount::RemoveRetain(const SpriteCollection& collection,
                                                         const Component* component) {
    if (collection) collection->renderRefs.erase(component);
}
Flat2DSliceBorders Flat2DSliceBordersCollector::GetSliceBordersForSrite(
    const Flat2DSpriteCollectionData& collection, int sprite) {
    return Instance()->GetBordersForID(collection.spriteCollectionName + "+" +
                                       collection.spriteDefinitions.at(std::size_t(sprite)).name);
}

// ------------------------------------------------------------------------------------------------ all meshes

void Flat2DBaseMesh::SetCurrentMaterial(const Ref<Material>& material) {
    if (!materials.empty() && materials[0] == material) return;
    materials = {material};
    MarkMaterialModified();
}

Ref<tmBatchObject> Flat2DBaseMesh::BatchObject() {
    // The search happens once, and a missing batch object is remembered too. One that is added
    // later goes unnoticed.
    if (!batchObject) {
        batchObject = Get<tmBatchObject>();
        if (*batchObject) (*batchObject)->isForced = true;
    }
    return *batchObject;
}
bool Flat2DBaseMesh::BatchObjectIsActive() {
    return BatchObject() && BatchObject()->batchingType != tmBatchingType::None;
}
void Flat2DBaseMesh::SetBatchObjectIsActive(bool isActive) {
    if (BatchObject() && isActive != BatchObjectIsActive())
        BatchObject()->batchingType = isActive ? tmBatchingType::Skinning : tmBatchingType::None;
}
// Returns true if this call switched the batch object on or off. The two methods below then skip
// their own notice, which is for a batch object that was active before and still is.
bool Flat2DBaseMesh::UpdateBatchObjectIsActive() {
    const bool wasActive = BatchObjectIsActive();
    SetBatchObjectIsActive(!ownMesh.vertices.empty() && CurrentMaterial());
    return wasActive != BatchObjectIsActive();
}
void Flat2DBaseMesh::MarkMeshModified() {
    if (!UpdateBatchObjectIsActive() && BatchObjectIsActive()) BatchObject()->MeshChanged();
}
void Flat2DBaseMesh::MarkMaterialModified() {
    if (!UpdateBatchObjectIsActive() && BatchObjectIsActive()) BatchObject()->Rebuild();
}

void Flat2DBaseMesh::OnFrame() {
    if (globalDisableRoundShift || isRoundShiftDisabled) return;
    // Stores the new version while comparing the old one, so the walk up the parents is skipped as
    // long as the transform stays the same.
    if (std::exchange(seenTransformVersion, Object().TransformVersion()) == Object().TransformVersion())
        return;
    Vector3 shift(0);
    for (Ref<SceneObject> at = &Object(); at; at = at->Parent()) {
        const Vector3 place = at->LocalPosition();
        // Adds up the fractions of the whole chain: 2.25 below a parent at 10.5 gives 0.75.
        // Because floor rounds down, -0.25 counts as 0.75 too.
        shift += Vector3(place.x - std::floor(place.x), place.y - std::floor(place.y), 0);
    }
    if (SquaredLength(shift - totalShift) < SQUARED_TOLERANCE) return;
    totalShift = shift;
    RoundShiftChanged();
}
Vector3 Flat2DBaseMesh::Rounded(Vector3 vertex) const {
    if (isRoundShiftDisabled) return vertex;
    // Subtracting the shift cancels the fractions of the parents. With positions 2.25 and 10.5, a
    // vertex at 3.6 becomes 3 - 0.75 = 2.25 and ends up at 15, provided that nothing in the chain
    // is rotated or scaled.
    return Vector3(std::floor(vertex.x), std::floor(vertex.y), vertex.z) - totalShift;
}
Bounds Flat2DBaseMesh::AdjustedMeshBounds(::Bounds bounds, int renderLayer) {
    // Layer 5 gets its centre at z = -0.05, so higher layers have a lower z. The vertices stay
    // where they are.
    bounds.center.z = float(-renderLayer) * 0.01f;
    return bounds;
}

// ------------------------------------------------------------------------------------------------ one sprite

void Flat2DSprite::OnWake() {
    SetOrder(renderLayer);
    Flat2DSpriteCollectionDataRetainCount::AddRetain(collection, this);
    if (!collection) return;
    // A stored id that the collection doesn't have falls back to the first sprite.
    if (spriteId < 0 || spriteId >= collection->Count()) spriteId = 0;
    Build();
}
void Flat2DSprite::OnDestroy() {
    // Without this, the collection would keep a pointer to a component that is gone.
    Flat2DSpriteCollectionDataRetainCount::RemoveRetain(collection, this);
}

// Fills the definition inside the collection, so one load serves all sprites that show it. If the
// drawing isn't found, the definition stays empty and CurrentSprite tries again at its next call.
static void LoadDrawing(Flat2DSpriteDefinition& sprite) {
    Ref<Art> art = Art::Load(sprite.name);
    if (!art) return;
    for (const ArtVertex& corner : art->Vertices()) {
        sprite.positions.emplace_back(corner.position, 0);
        sprite.colors.push_back(FromColor32(corner.color));
    }
    // Indices refer to the whole vertex list, so the vertices of hidden parts stay and only their
    // triangles are left out.
    for (const Art::Run& run : art->Runs())
        if (art->Parts()[std::size_t(run.part)].hiddenBy < 0)
            sprite.indices.insert(sprite.indices.end(), art->Indices().begin() + run.first,
                                  art->Indices().begin() + run.first + run.count);
    sprite.boundsData =
        sprite.untrimmedBoundsData = {Vector3(art->Bounds().Center(), 0), Vector3(art->Bounds().Size(), 0)};
}

const Flat2DSpriteDefinition* Flat2DSprite::CurrentSprite() const {
    if (!collection || spriteId < 0 || spriteId >= collection->Count()) return nullptr;
    Flat2DSpriteDefinition& sprite = collection->spriteDefinitions[std::size_t(spriteId)];
    if (sprite.positions.empty() && sprite.name.find('/') != std::string::npos) LoadDrawing(sprite);
    return &sprite;
}

void Flat2DSprite::SetColor(const Color& color) {
    if (AreEqual(spriteColor, color)) return;
    spriteColor = color;
    UpdateColors();
}
void Flat2DSprite::SetScale(Vector3 scale) {
    if (SquaredLength(spriteScale - scale) < SQUARED_TOLERANCE) return;
    spriteScale = scale;
    UpdateVertices();
    UpdateCollider();
    // Comes last, so that listeners find the new mesh and collider.
    SpriteChanged(this);
}

void Flat2DSprite::SetSprite(const SpriteCollection& newCollection, int id) {
    if (collection == newCollection) return SetSpriteId(id);
    Flat2DSpriteCollectionDataRetainCount::RemoveRetain(collection, this);
    Flat2DSpriteCollectionDataRetainCount::AddRetain(newCollection, this);
    collection = newCollection;
    // An id that no sprite has. Otherwise SetSpriteId would return early if the new id equals the
    // old one, and the mesh of the old collection would stay.
    spriteId = -1;
    SetSpriteId(id);
    UpdateMaterial();
}
void Flat2DSprite::SetSpriteId(int id) {
    if (id == spriteId) return;
    // In a collection of 10, id 12 becomes 9. An empty collection gives 0, for which CurrentSprite
    // returns null.
    spriteId = collection ? std::clamp(id, 0, std::max(collection->Count() - 1, 0)) : id;
    Build();
    UpdateCollider();
    SpriteChanged(this);
}

void Flat2DSprite::Build() {
    // The updates return early if there is no current sprite, so the old mesh has to go first. On
    // the first build the batch object can only become active in UpdateMaterial, when vertices and
    // material are both there.
    ownMesh.Clear();
    UpdateVertices();
    UpdateColors();
    UpdateMaterial();
}

void Flat2DSprite::UpdateVertices() {
    const Flat2DSpriteDefinition* sprite = CurrentSprite();
    if (!sprite) return;
    ownMesh.vertices.clear();
    for (Vector3 position : sprite->positions) ownMesh.vertices.push_back(Rounded(position * spriteScale));
    ownMesh.normals = sprite->normals;
    ownMesh.tangents = sprite->tangents;
    ownMesh.uv = sprite->uvs;
    ownMesh.parts = {{sprite->indices}};
    ownMesh.bounds = AdjustedMeshBounds(GetBounds(), renderLayer);
    MarkMeshModified();
}

void Flat2DSprite::UpdateColors() {
    const Flat2DSpriteDefinition* sprite = CurrentSprite();
    if (!sprite) return;
    // Vertices without a colour of their own count as white and get spriteColor alone. The others
    // get the product: 0.5 and 0.5 give 0.25 in a channel.
    ownMesh.colors.assign(sprite->positions.size(), ToColor32(spriteColor));
    for (std::size_t i = 0; i < std::min(sprite->colors.size(), ownMesh.colors.size()); ++i)
        ownMesh.colors[i] = ToColor32(sprite->colors[i] * spriteColor);
    MarkMeshModified();
}

void Flat2DSprite::UpdateMaterial() {
    if (const Flat2DSpriteDefinition* sprite = CurrentSprite()) SetCurrentMaterial(sprite->materialInst);
}
void Flat2DSprite::UpdateCollider() {
    const ::Bounds bounds = GetUntrimmedBounds();
    if (Ref<BoxCollider> box = Get<BoxCollider>()) box->Set(Flat(bounds.size), Flat(bounds.center));
}

static Bounds Scaled(const Bounds& bounds, Vector3 scale) {
    // A negative scale mirrors the centre but must not make the size negative: centre 3 and size
    // 4, scaled by -2, become -6 and 8.
    return {bounds.center * scale, bounds.size * glm::abs(scale)};
}
Bounds Flat2DSprite::GetBounds() const {
    return CurrentSprite() ? Scaled(CurrentSprite()->boundsData, spriteScale) : ::Bounds();
}
Bounds Flat2DSprite::GetUntrimmedBounds() const {
    return CurrentSprite() ? Scaled(CurrentSprite()->untrimmedBoundsData, spriteScale) : ::Bounds();
}

// Treats each axis alone. For a size of 4 around 0 at scale 1, dMin 1 and dMax 0 give size 3 and
// scale 0.75. Scaling alone would put the lower corner at -1.5, so the object moves by 0.5: the
// corner reaches -1 and the opposite one stays at 2.
void Flat2DSprite::ReshapeBounds(Vector3 dMin, Vector3 dMax) {
    constexpr float MIN_SIZE = 0.1f;
    if (!CurrentSprite()) return;
    const ::Bounds old = GetUntrimmedBounds();
    Vector3 scale = spriteScale, corner = old.center - old.size * 0.5f;
    for (int axis = 0; axis < 3; ++axis) {
        const float size = old.size[axis] + dMax[axis] - dMin[axis];
        if (size < MIN_SIZE) {
            // An axis that would become too small keeps its scale, so its corner mustn't move
            // either. The depth of a flat sprite ends here too if dMin and dMax have no z.
            dMin[axis] = 0;
            continue;
        }
        scale[axis] = std::abs(old.size[axis]) < 1e-6f ? 0 : scale[axis] * size / old.size[axis];
    }
    corner += dMin;
    SetScale(scale);
    const ::Bounds now = GetUntrimmedBounds();
    Object().SetLocalPosition(Object().LocalPosition() + corner - (now.center - now.size * 0.5f));
}

void Flat2DSprite::RepositionForCell(const LayoutCellInfo& cell) {
    const Vector2 room = cell.CellSize();
    Vector3 place = Object().LocalPosition();
    // A locked sprite keeps its scale and is aligned with half of the room that it leaves free. If
    // the anchor is the centre, it also keeps its height.
    if (isLayoutSizeLocked) {
        const float height = place.y;
        place = cell.AlignToAnchor(place, (room - Flat(GetUntrimmedBounds().size)) * 0.5f);
        if (cell.anchor == AnchorType::Center) place.y = height;
        return Object().SetLocalPosition(place);
    }
    // The unscaled size, so that repeated calls agree: a sprite 50 wide in a cell of 200 gets
    // scale 4 each time. It is 0 if there is no sprite, which must not reach the division.
    const Vector3 size = CurrentSprite() ? CurrentSprite()->untrimmedBoundsData.size : Vector3(0);
    if (size.x == 0 || size.y == 0) return;
    SetScale({room.x / size.x, room.y / size.y, spriteScale.z});
    Object().SetLocalPosition({0, 0, place.z});
}

void Flat2DSprite::SetTweenedColor(const Color& color) {
    SetColor(color);
    // A nearly transparent sprite isn't drawn at all. With a batch object, isShown is left alone.
    if (!Get<tmBatchObject>()) isShown = color.a > 0.01f;
}

// ------------------------------------------------------------------------------------------ creating sprites

Ref<Flat2DSprite> Flat2DSprite::AddComponent(const Ref<SceneObject>& object,
                                             const SpriteCollection& collection, int id) {
    Ref<Flat2DSprite> sprite = object->Add<Flat2DSprite>();
    sprite->SetSprite(collection, id);
    return sprite;
}
Ref<Flat2DSprite> Flat2DSprite::AddComponent(const Ref<SceneObject>& object,
                                             const SpriteCollection& collection,
                                             const std::string& spriteName) {
    // The search comes before anything is added, so an unknown name leaves the object unchanged.
    // The collection must not be null.
    const int id = collection->IndexOf(spriteName);
    if (id >= 0) return AddComponent(object, collection, id);
    CustomDebug::LogErrorFormat("Unable to find sprite named {0} in sprite collection {1}", spriteName,
                                collection->spriteCollectionName);
    return {};
}

Ref<SceneObject> Flat2DSprite::CreateFromTexture(const TextureRef& texture, float unitsPerPixel,
                                                 const Rect& region, Vector2 anchor) {
    const Vector2 whole(texture->width, texture->height);
    // Clips the region to the texture. Size and anchor then refer to what is left.
    const Vector2 from = glm::max(region.min, Vector2(0)), size = glm::min(region.max, whole) - from;
    if (size.x <= 0 || size.y <= 0) return {};

    Flat2DSpriteDefinition sprite;
    for (Vector2 corner : {Vector2(0, 0), {1, 0}, {1, 1}, {0, 1}}) {
        sprite.positions.emplace_back((corner - anchor) * size * unitsPerPixel, 0);
        // The region counts y from the top, texture coordinates count it from the bottom. In a
        // texture 100 high, a region from 20 to 60 gets 0.4 at its lower corners and 0.8 at its
        // upper ones.
        const Vector2 spot = from + Vector2(corner.x, 1 - corner.y) * size;
        sprite.uvs.emplace_back(spot.x / whole.x, 1 - spot.y / whole.y);
    }
    sprite.indices = {0, 1, 2, 0, 2, 3};
    const Vector3 extent(size * unitsPerPixel, 0);
    sprite.boundsData = sprite.untrimmedBoundsData = {extent * (0.5f - Vector3(anchor, 0)), extent};
    auto material = std::make_unique<Material>();
    material->ownTexture = texture;
    sprite.materialInst = material.get();

    auto made = std::make_unique<Flat2DSpriteCollectionData>();
    made->spriteDefinitions.push_back(std::move(sprite));
    Ref<SceneObject> object = Scene::Create("Sprite");
    Ref<Flat2DSprite> shown = AddComponent(object, SpriteCollection(made.get()), 0);
    // The component takes over the collection and the material, which are otherwise only referred
    // to. Moving the pointers doesn't move the objects, so those references stay valid.
    shown->ownCollection = std::move(made);
    shown->ownMaterial = std::move(material);
    return object;
}

void SpriteRepresentation::OnStart() {
    // This replaces the scale that a sprite had, it doesn't multiply it.
    const float scale = Flat2DSystem::IsRetina() ? 0.5f : 1;
    for (const Ref<Flat2DSprite>& sprite : Object().GetAllBelow<Flat2DSprite>(true))
        sprite->SetScale(Vector3(scale));
}
