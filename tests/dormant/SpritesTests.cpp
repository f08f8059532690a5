// The older drawing kit: sprites, texts, tweens, textures, layouts, masks and baked scenery.

#include "dormant/sprites/Layouter.h"
#include "dormant/sprites/Masks.h"
#include "dormant/sprites/MeshBatcher.h"
#include "dormant/sprites/Tweeners.h"
#include "engine/SceneTest.h"
#include "engine/render/DrawRecorder.h"

using testing::ElementsAre;

namespace {

// Five sprites with ids 0 to 4 share one collection that lives in the fixture. Tests may change
// its definitions freely, because the next test gets a fixture of its own.
class SpritesTest : public SceneTest {
protected:
    SpritesTest() {
        ResetSingletons();
        Resources::SetRoot("assets");
        collection.spriteCollectionName = "signs";
        for (const char* name : {"a", "b", "c", "d", "e"}) {
            Flat2DSpriteDefinition sprite;
            sprite.name = name;
            // The corners reach from -2 to 2 and from -1 to 1, so the triangle fills a box of 4 by
            // 2 around the origin. The bounds below must agree with it, since the scale and layout
            // checks divide by that size.
            sprite.positions = {{-2, -1, 0}, {2, -1, 0}, {2, 1, 0}};
            sprite.indices = {0, 1, 2};
            sprite.boundsData = sprite.untrimmedBoundsData = {Vector3(0), {4, 2, 0}};
            collection.spriteDefinitions.push_back(sprite);
        }
    }
    // Hands out the collection through a reference that the sprite keeps, so its retain count
    // tells how many sprites are using it. The collection is a member of the fixture and outlives
    // the sprites that a test makes.
    Ref<Flat2DSprite> Sprite(int id = 0) {
        return Flat2DSprite::AddComponent(Scene::Create("sprite"), SpriteCollection(&collection), id);
    }
    // The images and glyphs that a mesh draws: four corners each, from the lower left.
    static std::vector<DrawList::GlyphVertex> Pieces(const Ref<MeshRenderer>& mesh) {
        // Each call replaces the pieces of the one before, so for a mesh that draws in several
        // calls the last one counts.
        struct : DrawRecorder {
            void Glyphs(std::span<const GlyphVertex> some, const Matrix4&, Color,
                        const TextureRef&) override {
                pieces.assign(some.begin(), some.end());
            }
            std::vector<GlyphVertex> pieces;
        } list;
        mesh->Draw(list);
        return list.pieces;
    }
    Flat2DSpriteCollectionData collection;
};

TEST_F(SpritesTest, SpritesShowWhatTheirCollectionHasAndFillTheirCells) {
    // Id 7 is beyond the five definitions and ends up as the last one, 4.
    Ref<Flat2DSprite> sprite = Sprite(7), other = Sprite(1);
    EXPECT_EQ(sprite->SpriteId(), 4);
    EXPECT_EQ(collection.RetainCount(), 2);
    int changes = 0;
    sprite->SpriteChanged.Connect(sprite, [&](Flat2DSprite*) { ++changes; });
    // The sprite has this scale already, so setting it again must not raise the event.
    sprite->SetScale(Vector3(1));
    EXPECT_EQ(changes, 0);
    // The cell is 8 by 6 and the sprite 4 by 2, so filling it takes a scale of 2 across and 3
    // upwards. The shown mesh has the scale worked in: its corner (2, 1) becomes (4, 3).
    sprite->RepositionForCell({GUILayouterType::Vertical, AnchorType::Top, {0, 0, 8, 6}});
    EXPECT_EQ(sprite->GetScale(), Vector3(2, 3, 1));
    EXPECT_EQ(sprite->ShownMesh().vertices[2], Vector3(4, 3, 0));
    sprite->SetScale(Vector3(1));
    // A locked sprite keeps its size and is moved to the anchor instead. The cell is centred on
    // the origin, so its top edge is at 3; less half the sprite's height of 1, the centre comes to
    // 2.
    sprite->isLayoutSizeLocked = true;
    sprite->RepositionForCell({GUILayouterType::Vertical, AnchorType::Top, {0, 0, 8, 6}});
    EXPECT_EQ(sprite->Object().LocalPosition(), Vector3(0, 2, 0));

    // An unknown name yields no component and one error. The failed attempt must not keep a hold
    // on the collection either, or the count at the end would be 2.
    EXPECT_FALSE(Flat2DSprite::AddComponent(Scene::Create("none"), SpriteCollection(&collection), "z"));
    EXPECT_EQ(TakeErrors(), (Texts{"Unable to find sprite named z in sprite collection signs"}));
    EXPECT_EQ(Flat2DSliceBordersCollector::GetSliceBordersForSrite(collection, 0).borderTop, 0.5f);
    Scene::DestroyNow(&other->Object());
    EXPECT_EQ(collection.RetainCount(), 1);
}

TEST_F(SpritesTest, SpritesShowDrawingsInTheirOwnColours) {
    // This definition has a name but no corners or indices of its own. The sprite then takes size,
    // corners and colours from the drawing that is stored under that name.
    collection.spriteDefinitions[0] = {};
    collection.spriteDefinitions[0].name = "ui/pieces/trophy";
    Ref<Flat2DSprite> sprite = Sprite();
    const Ref<Art> trophy = Art::Load("ui/pieces/trophy");
    EXPECT_EQ(sprite->GetBounds().size, Vector3(trophy->Bounds().Size(), 0));
    const Mesh& shown = sprite->ShownMesh();
    // More than two different colours show that the corners weren't all given the one tint of the
    // sprite.
    EXPECT_GT(std::set(shown.colors.begin(), shown.colors.end()).size(), 2u);
    ASSERT_EQ(shown.colors.size(), trophy->Vertices().size());
    EXPECT_EQ(shown.colors[0], trophy->Vertices()[0].color);
}

TEST_F(SpritesTest, TextsGroupShortenBreakAndColourThemselves) {
    Flat2DFont font;
    Ref<Flat2DTextMesh> mesh = Scene::Create("text")->Add<Flat2DTextMesh>();
    using Data = Flat2DTextMeshData;
    mesh->Set(&Data::font, Ref<Flat2DFont>(&font));
    struct Case {
        const char *text, *shown;
        bool isShort;
    };
    // Digits are grouped by threes in each run of digits, also after a point: 5678 becomes "5
    // 678". Short numbers are cut, not rounded, so 1999 gives 1.9k, and 999 stays as it is. "^C"
    // starts a colour only if eight hexadecimal digits follow, which is why "^Correct" remains
    // plain text.
    for (const Case& one : {Case{"1234567", "1 234 567", false},
                            {"123 of 12.5", "123 of 12.5", false},
                            {"1234.5678", "1 234.5 678", false},
                            {"1999", "1.9k", true},
                            {"12000 of 999", "12k of 999", true},
                            {"a^Correct answer", "a^Correct answer", false},
                            {"<color=rgb(255;0;0)>Très</color> ^C0000FFFFbien", "Très bien", false}}) {
        mesh->Set(&Data::useShortNumbers, one.isShort);
        mesh->Set(&Data::text, std::string(one.text));
        EXPECT_EQ(mesh->FormattedText(), one.shown);
    }
    // Indices count characters, not bytes: "è" takes two bytes in UTF-8, yet the space is at 4 and
    // the "b" at 5. The space after the closing tag is back to the default colour.
    EXPECT_EQ(mesh->FormattedColoredText()[0].color, (Color{1, 0, 0, 1}));
    EXPECT_EQ(mesh->FormattedColoredText()[4].color, Color());
    EXPECT_EQ(mesh->FormattedColoredText()[5].color, (Color{0, 0, 1, 1}));

    mesh->Set(&Data::text, std::string("one two 12345 four"));
    const float width = mesh->CurrentMeshBounds().size.x;
    // In the break mode that a new text has, a line that is too long is shrunk: half the width
    // gives a scale of 0.5.
    mesh->Set(&Data::maxTextLength, width / 2);
    EXPECT_NEAR(mesh->LineBreakScale(), 0.5f, 1e-4);
    const float height = mesh->CurrentMeshBounds().size.y;
    mesh->Set(&Data::maxTextHeight, height / 2);
    EXPECT_NEAR(mesh->CurrentMeshBounds().size.y, height / 2, 0.01);
    mesh->Set(&Data::maxTextHeight, 0.f);
    // Numbers are grouped before the lines are broken, so the text to lay out is "one two 12 345
    // four". The line breaks replace the spaces at which they fall.
    mesh->Set(&Data::breakMode, LineBreakMode::LineBreak);
    EXPECT_EQ(mesh->FormattedText(), "one two\n12 345\nfour");
    EXPECT_LE(mesh->CurrentMeshBounds().size.x, width / 2);
    // The dots count towards the permitted width, so more letters are dropped than the width alone
    // would demand.
    mesh->Set(&Data::breakMode, LineBreakMode::ThreeDots);
    EXPECT_TRUE(mesh->FormattedText().starts_with("one t") && mesh->FormattedText().ends_with("..."))
        << mesh->FormattedText();
    EXPECT_LE(mesh->CurrentMeshBounds().size.x, width / 2);

    // The mesh to draw is compared after a frame, whereas the bounds above were asked for
    // directly. Spaces get four corners as well, so the number of corners is four times the number
    // of characters.
    Frame();
    EXPECT_EQ(mesh->ShownMesh().vertices.size(), mesh->FormattedColoredText().size() * 4);
    EXPECT_NEAR(mesh->ShownMesh().bounds.size.x, mesh->CurrentMeshBounds().size.x, 0.01);

    mesh->Set(&Data::renderLayer, 3);
    EXPECT_EQ(mesh->Order(), 3);

    mesh->Set(&Data::text, std::string("I"));
    // The gradient has to be fine: from one corner to the next the shade may change by 10 of 255.
    // A single piece with four corners could reach 40 at most, so the letter must arrive cut into
    // several pieces. Black, white and the greys between have equal channels, which makes the
    // lowest byte enough to compare.
    mesh->Set(&Data::useGradient, true);
    mesh->Set(&Data::color2, Color{0, 0, 0, 1});
    Frame();
    int last = 0;
    for (const DrawList::GlyphVertex& corner : Pieces(mesh)) {  // from black below to white above
        EXPECT_NEAR(int(corner.color & 255), last, 10);
        last = int(corner.color & 255);
    }
    EXPECT_NEAR(last, 255, 10);
}

TEST_F(SpritesTest, TweensRunToTheirEndsAndCallBack) {
    Ref<Flat2DSprite> sprite = Sprite();
    Ref<SceneObject> object = &sprite->Object();
    // The tween lasts one second after a delay of half a second, so it runs from 0.5 to 1.5. The
    // passes stop at 0.48, still waiting; at 1.02, about halfway from 1 to 3; and at 1.62, past
    // the end.
    Ref<TweenScale> tween = TweenScale::SetScale(object, Vector3(3), 1);
    tween->SetDelay(0.5f);
    std::vector<std::string> calls;
    // Both callbacks use the same key, "half". The first one stays and the second is dropped, so
    // "half again" never shows up in the calls.
    for (const char* text : {"half", "half again"})
        tween->AddTimedCallback("half", 0.5f, [&calls, text](ITweener*) { calls.push_back(text); });
    tween->SetOnFinishedDelegate([&](ITweener* one) { calls.push_back(one->TargetName()); });
    Pass(0.48);
    EXPECT_EQ(object->LocalScale(), Vector3(1));
    Pass(0.54);
    EXPECT_NEAR(object->LocalScale().x, 2, 0.1);
    Pass(0.6);
    EXPECT_EQ(object->LocalScale(), Vector3(3));
    EXPECT_TRUE(tween->IsEndStateSet());
    EXPECT_EQ(calls, (Texts{"half", "sprite"}));
    // The way back is done within 1.1 seconds, less than delay and duration together. It calls
    // neither the timed callback nor the one for the end, so the count stays at 2.
    tween->SetBeginState();
    Pass(1.1);
    EXPECT_EQ(object->LocalScale(), Vector3(1));
    EXPECT_EQ(calls.size(), 2u);

    sprite->SetColor({0, 1, 0, 1});
    Ref<TweenColor> fade = TweenColor::SetColor(object, {1, 0, 0, 0}, 0);
    // The mask lets the tween write alpha alone. The sprite stays green although the target colour
    // is red, and with alpha at 0 it is no longer shown.
    fade->useChanelMask = {false, false, false, true};
    Frame();
    EXPECT_EQ(sprite->GetColor(), (Color{0, 1, 0, 0}));
    EXPECT_FALSE(sprite->isShown);

    // With the object inactive and no frame run, the end state must still be set. The call does so
    // immediately, callback included, in spite of the duration of 3.
    object->SetActive(false);
    tween->SetEndState(3, ITweener::TweenCallback([&](ITweener*) { calls.push_back("at once"); }));
    EXPECT_EQ(object->LocalScale(), Vector3(3));
    EXPECT_EQ(calls.back(), "at once");
}

TEST_F(SpritesTest, ATextureIsReadOnceForSeveralCallers) {
    TextureProviderResources icon("icon");
    int heard = 0;
    // A missing or empty texture adds 100 instead of 1, so a bad call can't be mistaken for a good
    // one in the sum.
    const auto hear = [&](const TextureRef& texture) { heard += texture && texture->width > 0 ? 1 : 100; };
    // Two requests during one load lead to a single call of the callback. After that the texture
    // is there, and a further request is answered inside LoadAsync, without waiting for a frame.
    icon.LoadAsync(hear);
    icon.LoadAsync(hear);
    EXPECT_TRUE(icon.InProgress());
    Pass(0.1);
    EXPECT_EQ(heard, 1);
    icon.LoadAsync(hear);
    EXPECT_EQ(heard, 2);
    EXPECT_EQ(icon.Load(), icon.Texture());

    icon.UnloadTexture();
    icon.LoadAsync(hear);
    // Stopping discards the waiting callback together with the load, so time passing afterwards
    // changes nothing.
    icon.StopLoading();
    Pass(0.1);
    EXPECT_EQ(heard, 2);
    EXPECT_FALSE(icon.IsLoaded());

    // A region of 4 by 3 pixels at scale 2 gives a sprite of 8 by 6, and the pivot in the middle
    // puts its lower left corner at (-4, -3). Texture coordinates are in pixels and run downwards,
    // so that corner reads from (0, 3) and the upper right one from (4, 0).
    Ref<SceneObject> shown = Flat2DSprite::CreateFromTexture(icon.Load(), 2, {{0, 0}, {4, 3}}, {0.5f, 0.5f});
    EXPECT_EQ(shown->Get<Flat2DSprite>()->GetBounds().size, Vector3(8, 6, 0));
    const auto pieces = Pieces(shown->Get<Flat2DSprite>());
    ASSERT_EQ(pieces.size(), 8u);
    EXPECT_EQ(pieces[0].position, Vector2(-4, -3));
    EXPECT_LT(Distance(pieces[0].texture, Vector2(0, 3)), 0.01f);
    EXPECT_LT(Distance(pieces[2].texture, Vector2(4, 0)), 0.01f);
    EXPECT_FALSE(TextureHelper::LoadImageToTexture("/nowhere.png"));
    EXPECT_EQ(TakeErrors(), (Texts{"File </nowhere.png> load error :: there is no such file"}));
}

// Makes fields accessible that are set by blueprints.
struct AtlasRender : tmTextureRender {
    static void Describe(Class<AtlasRender>& c) { c.Extends<tmTextureRender>(); }
    using tmTextureRender::mainTextureID, tmTextureRender::material;
};
TEST_F(SpritesTest, AtlasRendersShowTheirOwnParts) {
    Material paper;
    tmTextureCollectionPlatform atlas, other;
    // Both atlases use the same image; they differ in that one of them defines parts. A changed
    // result after the swap below therefore comes from the definitions and not from the picture.
    atlas.atlas = other.atlas = "icon";
    atlas.textureDefenitions = {{{{0, 0}, {0.5f, 0.25f}}, {}}, {{{0.5f, 0.5f}, {1, 1}}, {}}};
    const int side = TextureProviderResources("icon").Load()->width;
    std::vector<Ref<MeshRenderer>> shown;
    // The second and third renderer ask for the same part, which is what the comparison of
    // materials needs.
    for (int id : {0, 1, 1}) {
        shown.push_back(Scene::Create("sheet")->Add<MeshRenderer>());
        shown.back()->ownMesh.vertices = {{0, 0, 0}, {1, 0, 0}, {1, 1, 0}};
        shown.back()->ownMesh.uv = {{0, 0}, {1, 0}, {1, 1}};
        shown.back()->ownMesh.parts = {{{0, 1, 2}}};
        const Ref<AtlasRender> render = shown.back()->Object().Add<AtlasRender>();
        render->material = &paper;
        render->mainTextureID = id;
        render->SetMainTexCollection(&atlas);
    }
    Frame();
    // Takes the third corner of the first piece and turns pixels into fractions. Dividing both
    // axes by the width relies on the image being square.
    const auto upperRight = [&](int i) { return Pieces(shown[std::size_t(i)]).at(2).texture / float(side); };
    // Part 0 ends at 0.5 across and 0.25 up. As the drawn coordinates run downwards, the height
    // becomes 1 - 0.25 = 0.75; for part 1, which ends at the top, it becomes 0.
    EXPECT_EQ(upperRight(0), Vector2(0.5f, 0.75f));
    EXPECT_EQ(upperRight(1), Vector2(1, 0));
    EXPECT_NE(shown[0]->materials, shown[1]->materials);
    EXPECT_EQ(shown[1]->materials, shown[2]->materials) << "equal parts share a material";

    shown[0]->Get<AtlasRender>()->SetMainTexCollection(&other);
    Frame();
    EXPECT_EQ(upperRight(0), Vector2(1, 0)) << "without definitions of parts, the whole atlas is shown";
}

TEST(ScreenDimensionsTest, ConvertPixelsToTheKitsUnits) {
    using ScreenDimensions::Scaled;
    EXPECT_EQ(Scaled(1920, {1920, 1080}, false), 1136);
    // Results come out as even numbers: 1080 * 1136 / 1920 is 639 and gives 640. The longer side
    // of the screen is the one that is mapped to 1136.
    EXPECT_EQ(Scaled(1080, {1920, 1080}, false), 640);
    // The last argument doubles the units: 1136 becomes 2272.
    EXPECT_EQ(Scaled(1920, {1920, 1080}, true), 2272);
    EXPECT_EQ(Scaled(1080, {1080, 2400}, false), 562);  // tall: 1080 * 1136 / 2400 * 1.1
    EXPECT_EQ(Scaled(1900, {1900, 1000}, true), 2500);  // aspect ratio 1.9: just counts as tall
}

TEST_F(SpritesTest, LayoutsCutTheirRoomIntoCells) {
    Ref<GUILayouter> layouter = Scene::Create("row")->Add<GUILayouter>();
    std::vector<Ref<GUILayoutCell>> cells;
    for (float size : {100.f, 1.f, 3.f}) {
        cells.push_back(Scene::Create("cell", &layouter->Object())->Add<GUILayoutCell>());
        // The same value has two meanings: pixels for a fixed cell, and a weight for a flexible
        // one.
        cells.back()->type = size > 50 ? GUILayoutCellType::FixedSize : GUILayoutCellType::Flexible;
        cells.back()->SetFixedSizeValue(size);
    }
    Ref<Flat2DSprite> sprite = Sprite();
    cells[2]->layoutHandlerObjects = {&sprite->Object()};
    const auto places = [&] {
        std::vector<std::pair<float, float>> found;
        for (const auto& cell : cells) found.emplace_back(cell->ReceivedRect().x, cell->ReceivedRect().width);
        return found;
    };
    // The fixed cell takes 100 of 600 pixels. The other 500 are shared by weights 1 and 3, which
    // makes 125 and 375. Each x is the middle of a cell: 100 + 125 / 2 = 162.5 and 225 + 375 / 2 =
    // 412.5.
    layouter->SetOccupiedPixels({0, 0, 600, 50});
    EXPECT_THAT(places(), ElementsAre(std::pair(50, 100), std::pair(162.5, 125), std::pair(412.5, 375)));
    EXPECT_EQ(sprite->GetBounds().size, Vector3(375, 50, 0));
    // Reversed, the first cell lies at the far end, with its middle at 600 - 50 = 550.
    layouter->isInversed = true;
    layouter->UpdateLayout();
    EXPECT_EQ(places()[0].first, 550);
    // Weights of 0.25 each, 0.5 together, already count as 0 and are reported.
    cells[1]->SetFixedSizeValue(0.25f);
    cells[2]->SetFixedSizeValue(0.25f);
    layouter->UpdateLayout();
    EXPECT_EQ(TakeErrors(), (Texts{"row: Weights for flexible cells is 0!"}));

    using namespace SizeHelper;
    // Halves are rounded away from zero, in both directions. The factors of the next check apply
    // to x and y and leave z alone.
    EXPECT_EQ(Round({2.5f, -2.5f, 0}, RoundFloatEnum::RoundToInteger), Vector3(3, -3, 0));
    EXPECT_EQ(Apply({10, 10, 10}, SizeFactor::MirrorTwoFactor, {2, 3}), Vector3(20, 30, 10));
}

TEST_F(SpritesTest, PortraitSizesAreSwappedOnLandscapeScreens) {
    const Ref<SizeHelperSettings> made = SizeHelperSettings::Instance();
    made->baseHeight = 1136, made->baseWidth = 640;
    int turned = 0;
    Ref<SceneObject> screen = Scene::Create("screen");
    // Connected before the manager exists, so that its first report can't be missed.
    GUIOrientationManager::OnDeviceOrientationChanged.Connect(screen, [&](auto) { ++turned; });
    Ref<GUIOrientationManager> manager = screen->Add<GUIOrientationManager>();
    manager->OnFrame();
    EXPECT_EQ(turned, 1);
    EXPECT_EQ(Vector2(made->baseWidth, made->baseHeight), Vector2(1136, 640));
}

TEST_F(SpritesTest, SceneryIsBakedByMaterialAndShownAsItWasStored) {
    Mesh triangle;
    triangle.vertices = {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}};
    triangle.parts = {{{0, 1, 2}}};
    Material wall, glass;
    // The render queue puts glass behind wall in the baked order, although glass is added first.
    glass.renderQueue = 2450;
    Ref<MeshBatcher> batcher = Scene::Create("scenery")->Add<MeshBatcher>();
    batcher->scale = Vector3(2);
    for (Material* material : {&glass, &wall, &wall, static_cast<Material*>(nullptr), &glass}) {
        BatchedMesh part;
        part.type = material ? BatchedMesh::Type::FBXMesh : BatchedMesh::Type::EmptySceneObject;
        // The size is read before the part is added, so it equals the part's own index: the fifth
        // part gets the fourth, the empty one, as its parent.
        part.parentId = batcher->batchedSprites.size() == 4 ? 3 : -1;
        part.fbxMaterial = material;
        part.fbxMesh = &triangle;
        part.relativeMatrix[3] = Vector4(10, 0, 0, 1);
        batcher->batchedSprites.push_back(part);
    }
    // Building sorts the parts into wall, wall, glass, glass, empty. The parent id has to follow:
    // the empty part moves from 3 to 4, and its child now sits at 3.
    batcher->Build();
    EXPECT_EQ(batcher->batchedSprites[3].parentId, 4);
    EXPECT_EQ(batcher->materials, (std::vector<Ref<Material>>{&wall, &glass}));
    // The copy is never built, so what it shows comes from the stored data. Two wall triangles use
    // the corners 0 to 5, which leaves 6 to 11 for glass. A corner is moved by its matrix before
    // it is scaled: (1 + 10) * 2 = 22.
    Ref<MeshBatcher> copy = Scene::Instantiate(batcher);
    ASSERT_EQ(copy->ShownMesh().parts.size(), 2u);
    EXPECT_THAT(copy->ShownMesh().parts[1].triangles, ElementsAre(6, 7, 8, 9, 10, 11));
    EXPECT_EQ(copy->ShownMesh().vertices[1], Vector3(22, 0, 0));
}

TEST_F(SpritesTest, AMaskedSpriteIsSeenOnlyWhereItsMasksLie) {
    auto square = [](float size) {
        Ref<MeshRenderer> sprite = Scene::Create("square")->Add<MeshRenderer>();
        sprite->ownMesh.vertices = {{0, 0, 0}, {size, 0, 0}, {size, size, 0}, {0, size, 0}};
        sprite->ownMesh.uv = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
        sprite->ownMesh.parts = {{{0, 1, 2, 0, 2, 3}}};
        return sprite;
    };
    const Ref<MeshRenderer> sprite = square(10);
    std::vector<Ref<Mask>> masks;
    // Each mask is 4 by 4 and starts at this x. The first covers 0 to 2 of the sprite, the second
    // 8 to 10, and the third lies beside it. Together they span the full width, but just 4 of the
    // height.
    for (float x : {-2.f, 8.f, 20.f, 4.f}) {
        masks.push_back(square(4)->Object().Add<Mask>());
        masks.back()->Object().SetPosition({x, 0, 0});
    }
    const Ref<MaskedMaterial> masked = sprite->Object().Add<MaskedMaterial>();
    EXPECT_EQ(sprite->Bounds(), (Rect{{0, 0}, {10, 10}})) << "without masks, all of it is visible";
    masked->SetMasks(masks);
    EXPECT_EQ(sprite->Bounds(), (Rect{{0, 0}, {10, 4}}));
    const unsigned corners = unsigned(sprite->ShownMesh().vertices.size());
    for (unsigned i = 0; i < corners; ++i)  // the texture keeps its place
        EXPECT_LT(Distance(sprite->ShownMesh().uv[i] * 10.f, Flat(sprite->ShownMesh().vertices[i])), 0.01f);
    // If the fourth mask counted, the visible part would now reach up to 10.
    masks[3]->Object().SetPosition({4, 6, 0});
    Frame();
    EXPECT_EQ(sprite->Bounds(), (Rect{{0, 0}, {10, 4}})) << "only three masks count";
    EXPECT_EQ(sprite->ShownMesh().vertices.size(), corners);

    masks[1]->Object().SetPosition({3, 5, 0});
    // Mirrored, the mask extends to the left of its position and covers -1 to 3 across and 5 to 9
    // upwards. Mirroring also reverses the order of its corners, which must not make it lose its
    // effect.
    masks[1]->Object().SetLocalScale({-1, 1, 1});
    Frame();
    EXPECT_EQ(sprite->Bounds(), (Rect{{0, 0}, {3, 9}}));
    // A destroyed mask stops showing anything but doesn't make room for the fourth, which would
    // widen the visible part to 8.
    Scene::DestroyNow(&masks[0]->Object());
    Frame();
    EXPECT_EQ(sprite->Bounds(), (Rect{{0, 5}, {3, 9}}));
    masked->SetEnabled(false);
    EXPECT_EQ(sprite->Bounds(), (Rect{{0, 0}, {10, 10}}));
}

TEST_F(SpritesTest, RendersATreeOfMeshesSomewhereElse) {
    struct Places : DrawRecorder {
        // Notes where the point (1, 0) of each mesh lands, which shows position, rotation and
        // scale in one value.
        void Triangles(std::span<const ArtVertex>, std::span<const std::uint32_t>, const Matrix4& place,
                       Color) override {
            corners.push_back(Flat(Vector3(place * Vector4(1, 0, 0, 1))));
        }
        std::vector<Vector2> corners;
    } list;
    const Ref<SceneObject> tree = Scene::Create("tree"), leaf = Scene::Create("leaf", tree);
    tree->SetPosition({50, 0, 0});
    leaf->SetPosition({50, 30, 0});
    leaf->SetLocalScale(2);
    // An empty part is enough to make a mesh issue its draw call.
    for (const Ref<SceneObject>& one : {tree, leaf}) one->Add<MeshRenderer>()->ownMesh.parts.emplace_back();
    // The given place replaces the tree's own position. A quarter turn points (1, 0) upwards, so
    // the tree gives 100 + 3. The leaf's offset of 30 is added as it is, neither turned nor
    // scaled, while its own scale counts: 100 + 30 + 3 * 2 = 136.
    Render(list, *tree, {0, 100, 0}, glm::angleAxis(PI / 2, Vector3(0, 0, 1)), Vector3(3));
    ASSERT_EQ(list.corners.size(), 2u);
    EXPECT_LT(Distance(list.corners[0], Vector2(0, 103)), 0.01f);
    EXPECT_LT(Distance(list.corners[1], Vector2(0, 136)), 0.01f);
}

}  // namespace
