// Renders real images without a display, and checks their pixels.

#include <GLES3/gl3.h>
#include <SDL.h>
#include <png.h>

#include "../SceneTest.h"
#include "../TemporaryFolder.h"
#include "engine/render/Device.h"
#include "engine/render/FrameList.h"
#include "engine/render/Renderer.h"
#include "engine/render/Text.h"
#include "engine/render/UiArt.h"

namespace {

// Reads a picture back through libpng as three bytes for each pixel, without opacity. If the file
// can't be opened, width and height stay 0 and `bytes` stays empty.
struct Png {
    explicit Png(const std::string& file) {
        png_image image{};
        // libpng refuses to read into an image whose version isn't set.
        image.version = PNG_IMAGE_VERSION;
        if (!png_image_begin_read_from_file(&image, file.c_str())) return;
        // Has to be set between the two read calls: the first one fills in the file's own format,
        // and both PNG_IMAGE_SIZE and the second one go by the format that they find here.
        image.format = PNG_FORMAT_RGB;
        width = int(image.width);
        height = int(image.height);
        bytes.resize(PNG_IMAGE_SIZE(image));
        png_image_finish_read(&image, nullptr, bytes.data(), 0, nullptr);
    }
    // Whether the pixel has this colour, apart from rounding. Coordinates count from the bottom left.
    testing::AssertionResult Is(int x, int y, const char* color) const {
        // Rows are stored from the top, so y is turned round. In a picture of 960 x 540, the pixel
        // 5, 5 is in row 534 and starts at byte (534 * 960 + 5) * 3.
        const std::uint8_t* pixel = &bytes[std::size_t(((height - 1 - y) * width + x) * 3)];
        Vector3 found(pixel[0], pixel[1], pixel[2]), wanted(0);
        Color c = Color::FromHex(color);
        wanted = Vector3(c.r, c.g, c.b) * 255.f;
        // This is the distance over all three channels together, so a single channel can be off by
        // 2 but not by 3.
        if (Length(found - wanted) < 3) return testing::AssertionSuccess();
        return testing::AssertionFailure()
               << found.x << " " << found.y << " " << found.z << " at " << x << ", " << y;
    }
    int width = 0, height = 0;
    std::vector<std::uint8_t> bytes;
};

// Calls the test's own function to draw.
class Painter : public Renderer {
public:
    static void Describe(Class<Painter>& c) { c.Extends<Renderer>(); }
    // The painter can't know what its function will draw, so it states no bounds. Its Draw is
    // called nevertheless.
    Rect Bounds() const override { return Rect::Nothing(); }
    void Draw(DrawList& list) const override { paint(list); }
    // Runs again for each frame, so variables that it captures by reference can change the next
    // picture. It must be set before the first frame, because calling an empty std::function
    // throws.
    std::function<void(DrawList&)> paint;
};

class DeviceTest : public SceneTest {
protected:
    // The picture is 960 pixels wide, while screen coordinates in these tests run to 1920 x 1080.
    // After View(Matrix4(1)), a pixel is therefore 2 units wide, and the expected pixels are half
    // the drawn coordinates.
    DeviceTest() {
        Scene::Create("Camera")->Add<Camera>()->background = Color::FromHex("#0F3B4D");
        EXPECT_TRUE(Device::Start(960, 540, true));
    }
    ~DeviceTest() override { Device::Stop(); }
    // Draws a new frame on each call and replaces the same file, so a test can change something
    // and take the next picture.
    Png Take() {
        Device::DrawFrame();
        EXPECT_TRUE(Device::SaveScreenshot(folder / "picture.png"));
        return Png(folder / "picture.png");
    }
    TemporaryFolder folder;
};

void DrawRectangle(DrawList& list, Vector2 min, Vector2 max, const char* color) {
    const std::uint32_t ink = PackColor(Color::FromHex(color));
    const ArtVertex corners[] = {{min, ink}, {{max.x, min.y}, ink}, {max, ink}, {{min.x, max.y}, ink}};
    // Two triangles that share the diagonal from `min` to `max`. Both have the same direction.
    const std::uint32_t indices[] = {0, 1, 2, 0, 2, 3};
    list.Triangles(corners, indices);
}

// A texture of 2 x 2 pixels: red and green above, half-transparent blue and nothing below.
void DrawTexture(DrawList& list, Vector2 min, Vector2 max, std::uint32_t upperInk = ~0u) {
    // Colours are already multiplied by their opacity, so half-transparent blue is 0, 0, 128, 128
    // and not 0, 0, 255, 128.
    const auto texture = std::make_shared<Texture2D>(
        Texture2D{2, 2, {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 128, 128, 0, 0, 0, 0}});
    // Texture coordinates count in pixels from the top, so the lower corners get 2 and the upper
    // ones 0. An ink of ~0u leaves the colours as they are; a different `upperInk` blends in
    // towards the top.
    const DrawList::GlyphVertex corners[] = {{min, {0, 2}, ~0u},
                                             {{max.x, min.y}, {2, 2}, ~0u},
                                             {max, {2, 0}, upperInk},
                                             {{min.x, max.y}, {0, 0}, upperInk}};
    list.Glyphs(corners, Matrix4(1), {}, texture);
}

}  // namespace

TEST_F(DeviceTest, DrawsColoursTintsAndShadows) {
    // The size is half the visible height: 540 pixels for 108 units.
    Camera::Main()->SetOrthographicSize(54);  // 5 pixels for each unit
    auto sheet = Art::FromSvg(
        "<svg viewBox='0 0 20 20'><rect width='10' height='20' fill='#FF4A1C'/>"
        "<rect x='10' width='10' height='20' fill='#FFF4DE' opacity='0.4'/></svg>",
        "sheet");
    auto picture = Scene::Create("sheet")->Add<Picture>();
    picture->SetDrawing(sheet.get());  // covers the pixels from 480, 170 to 580, 270
    Png png = Take();
    ASSERT_EQ(png.width, 960);
    EXPECT_TRUE(png.Is(5, 5, "#0F3B4D"));
    EXPECT_TRUE(png.Is(500, 220, "#FF4A1C"));
    // 40% of the pale colour over the background: for red, 0.4 * 255 + 0.6 * 15 = 111, or 6F.
    EXPECT_TRUE(png.Is(560, 220, "#6F8587"));
    EXPECT_TRUE(png.Is(500, 165, "#113545"));  // both shadows
    EXPECT_TRUE(png.Is(500, 153, "#10394A"));  // the fainter shadow alone
    EXPECT_TRUE(png.Is(500, 143, "#0F3B4D"));
    EXPECT_TRUE(png.Is(475, 220, "#113545"));  // the shadow to its left

    picture->SetTint({0.5f, 1, 1, 1});
    // Flipping mirrors the drawing at its origin, pixel 480, so it now covers 380 to 480. The
    // orange half is next to the origin, where the tint halves its red from FF to 80.
    picture->SetFlipped(true);  // now the shadow is to its right
    png = Take();
    EXPECT_TRUE(png.Is(460, 220, "#804A1C"));
    EXPECT_TRUE(png.Is(485, 220, "#113545"));
}

TEST_F(DeviceTest, ClipsShapesAndDrawsText) {
    auto painter = Scene::Create("painter")->Add<Painter>();
    painter->paint = [](DrawList& list) {
        list.View(Matrix4(1));
        const std::uint32_t ink = PackColor(Color::FromHex("#F2B33D"));
        const ArtVertex corners[] = {{{0, 0}, ink}, {{1920, 0}, ink}, {{0, 1080}, ink}};
        const std::uint32_t indices[] = {0, 1, 2};
        // In pixels, the clip goes from 50 to 100. The large triangle would cover 45 and 105 as
        // well, so these two show that it is really cut.
        list.Clip({{100, 100}, {200, 200}});
        list.Triangles(corners, indices);
        list.Clip(Rect::Nothing());
        TextStyle style;
        style.size = 300;
        style.hasRim = true;
        style.rim = Color::FromHex("#FF4A1C");
        Typesetter::Draw(list, Typesetter::Set("I", style, 0), style, Moved(Matrix4(1), {1000, 500}));
    };
    Png png = Take();
    EXPECT_TRUE(png.Is(75, 75, "#F2B33D"));
    EXPECT_TRUE(png.Is(45, 75, "#0F3B4D"));
    EXPECT_TRUE(png.Is(105, 75, "#0F3B4D"));
    EXPECT_TRUE(png.Is(500, 250, "#FFFFFF"));            // the letter's stem
    EXPECT_TRUE(png.Is(500, 250 + 54 + 9, "#FF4A1C"));   // its rim, above the stem
    EXPECT_TRUE(png.Is(500, 250 + 54 + 30, "#0F3B4D"));  // the background above the rim
    // Two calls must be enough for the triangle and the letter, so the rim may not add one of its
    // own.
    EXPECT_EQ(Device::LastFrameStatistics().drawCalls, 2);
}

TEST_F(DeviceTest, StretchesPiecesBetweenTheirSlices) {
    auto plate = Art::FromSvg(
        "<svg viewBox='0 0 40 40' data-slice='10 10 10 10'><rect width='40' height='40' fill='#2B4052'/>"
        "<rect x='10' y='10' width='20' height='20' fill='#FFF4DE'/></svg>",
        "plate");
    auto painter = Scene::Create("painter")->Add<Painter>();
    float fill = 1;
    painter->paint = [&](DrawList& list) {
        list.View(Matrix4(1));
        // Centred at 500, 500 with a size of 400 x 200, the plate covers the pixels from 150 to
        // 350 across. Its margins of 10 units are 5 pixels wide, so the pale area goes from 155 to
        // 345.
        UiArt::Draw(list, *plate, Moved(Matrix4(1), {500, 500}), {400, 200}, {}, fill);
    };
    Png png = Take();
    EXPECT_TRUE(png.Is(152, 250, "#2B4052"));  // the margin is still 10 wide
    EXPECT_TRUE(png.Is(157, 250, "#FFF4DE"));
    EXPECT_TRUE(png.Is(342, 250, "#FFF4DE"));
    EXPECT_TRUE(png.Is(347, 250, "#2B4052"));
    EXPECT_TRUE(png.Is(352, 250, "#0F3B4D"));
    // Half the fill leaves 200 units, up to pixel 250. The right margin moves along in full, to
    // 245 to 250, instead of being cut off.
    fill = 0.5f;
    png = Take();
    EXPECT_TRUE(png.Is(242, 250, "#FFF4DE"));
    EXPECT_TRUE(png.Is(247, 250, "#2B4052"));
    EXPECT_TRUE(png.Is(252, 250, "#0F3B4D"));
}

TEST_F(DeviceTest, ShowsTextures) {
    Scene::Create("painter")->Add<Painter>()->paint = [](DrawList& list) {
        list.View(Matrix4(1));
        DrawTexture(list, {0, 0}, {400, 400});
        DrawTexture(list, {1000, 0}, {1400, 400}, PackColor({1, 1, 1, 0}));
    };
    Png png = Take();
    EXPECT_TRUE(png.Is(50, 150, "#FF0000"));
    EXPECT_TRUE(png.Is(150, 150, "#00FF00"));
    EXPECT_TRUE(png.Is(50, 50, "#081DA6"));
    EXPECT_TRUE(png.Is(150, 50, "#0F3B4D"));
    // A quarter of the way down from the top, the ink has a quarter of its opacity: 0.25 * 255 +
    // 0.75 * 15 = 75, or 4B.
    EXPECT_TRUE(png.Is(550, 150, "#4B2C3A")) << "the texture must fade upwards";
}

TEST_F(DeviceTest, SaysWhenAPictureCantBeSaved) {
    Device::DrawFrame();
    // The folder doesn't exist. Failing means a false result and exactly one reported error.
    EXPECT_FALSE(Device::SaveScreenshot(folder / "no/such/folder.png"));
    EXPECT_EQ(TakeErrors().size(), 1u);
}

// A group is faded as one image: where things in it overlap, the lower ones don't shine through.
TEST_F(DeviceTest, FadesAGroupAsOnePicture) {
    auto painter = Scene::Create("painter")->Add<Painter>();
    painter->paint = [](DrawList& list) {
        list.View(Matrix4(1));
        auto square = [&](float x, float y, const char* color) {
            DrawRectangle(list, {x, y}, {x + 400, y + 400}, color);
        };
        square(0, 0, "#FFFFFF");
        list.BeginFade(0.5f);
        square(200, 200, "#FF0000");
        square(300, 300, "#0000FF");
        // Within the group, the half-transparent green mixes with the blue below it as usual, to
        // about 0, 128, 127. The fade of the whole then applies to this mixture, which gives
        // 80BFBF over white.
        square(300, 300, "#00FF0080");
        list.EndFade();
        square(600, 600, "#FFFFFF");
        list.BeginFade(0.25f);
        square(1000, 0, "#FFFFFF");
        list.EndFade();
    };
    Png png = Take();
    EXPECT_TRUE(png.Is(50, 50, "#FFFFFF"));
    EXPECT_TRUE(png.Is(125, 125, "#FF8080"));  // over white
    EXPECT_TRUE(png.Is(175, 175, "#80BFBF"));  // nothing red shines through
    EXPECT_TRUE(png.Is(225, 225, "#085E66"));  // over the background
    EXPECT_TRUE(png.Is(325, 325, "#FFFFFF"));  // drawn after the group
    EXPECT_TRUE(png.Is(600, 100, "#4B6C7A"));  // the second group, at 25%
    EXPECT_TRUE(png.Is(600, 300, "#0F3B4D"));
}

TEST_F(DeviceTest, DrawsOnlyWhatIsOnTheScreenAndKeepsTheOrder) {
    auto painter = Scene::Create("painter")->Add<Painter>();
    painter->paint = [](DrawList& list) {
        list.View(Matrix4(1));
        auto triangle = [&](Vector2 at, float size, const char* color) {
            const std::uint32_t ink = PackColor(Color::FromHex(color));
            const ArtVertex corners[] = {
                {at, ink}, {at + Vector2(size, 0), ink}, {at + Vector2(0, size), ink}};
            const std::uint32_t indices[] = {0, 1, 2};
            list.Triangles(corners, indices);
        };
        // Its long side runs where x + y = 3980, beyond the upper right corner at 1920 + 1080 =
        // 3000, so it covers the whole screen. If it were drawn after the blended ones, it would
        // hide them.
        triangle({-10, -10}, 4000, "#FFFFFF");  // opaque and large: not blended, unlike the others
        triangle({100, 100}, 1000, "#00000080");
        triangle({100, 100}, 100, "#FF0000");
        triangle({0, 500}, 1000, "#0000FF");
        triangle({0, 500}, 1000, "#FFFFFF80");
        triangle({-500, 0}, 400, "#FF0000");  // outside the screen
        triangle({0, 1090}, 400, "#FF0000");
    };
    Png png = Take();
    EXPECT_TRUE(png.Is(20, 20, "#FFFFFF"));
    EXPECT_TRUE(png.Is(60, 60, "#FF0000"));
    EXPECT_TRUE(png.Is(200, 100, "#7F7F7F"));
    EXPECT_TRUE(png.Is(100, 300, "#8080FF"));
    // Seven triangles are passed on. One ends left of the screen at x = -100 and one starts above
    // its upper edge at 1080, so both are left out.
    EXPECT_EQ(Device::LastFrameStatistics().triangles, 5);
}

TEST_F(DeviceTest, FadesAPopupWithItsVeil) {
    auto painter = Scene::Create("painter")->Add<Painter>();
    painter->paint = [](DrawList& list) {
        list.View(Matrix4(1));
        DrawRectangle(list, {0, 0}, {1920, 1080}, "#FFFFFF");
        list.BeginFade(0.5f);
        DrawRectangle(list, {0, 0}, {1920, 1080}, "#00000080");
        DrawRectangle(list, {200, 200}, {600, 600}, "#0000FF");
        DrawRectangle(list, {300, 300}, {500, 500}, "#FF0000");
        list.EndFade();
        // The first of these darkens everything by a quarter once more; the second is fully
        // transparent and must change nothing.
        for (const char* veil : {"#00000080", "#00000000"}) {  // two more fades, each of a veil alone
            list.BeginFade(0.5f);
            DrawRectangle(list, {-10, -10}, {1930, 1090}, veil);
            list.EndFade();
        }
    };
    Png png = Take();
    EXPECT_TRUE(png.Is(50, 50, "#8F8F8F"));    // two veils: three quarters of three quarters
    // The veil takes a quarter of the white, which leaves 191. The popup at half opacity gives 96,
    // 96, 223 over that, and the later veil takes a quarter again: 72, 72, 167. If veil and popup
    // were faded as one image, the popup would hide the veil and the result would be lighter.
    EXPECT_TRUE(png.Is(125, 125, "#4848A7"));  // the veil and all behind it show through the popup
    EXPECT_TRUE(png.Is(200, 200, "#A74848"));  // parts of the popup don't show through each other
}

TEST_F(DeviceTest, FadesAPopupWhoseClippedPartHasTheColourOfItsVeil) {
    auto painter = Scene::Create("painter")->Add<Painter>();
    painter->paint = [](DrawList& list) {
        list.View(Matrix4(1));
        DrawRectangle(list, {0, 0}, {1920, 1080}, "#FFFFFF");
        list.BeginFade(0.5f);
        DrawRectangle(list, {0, 0}, {1920, 1080}, "#00000080");
        list.Clip({{200, 200}, {600, 600}});
        // It has the same corners and colour as the veil, and differs by its clip alone. Taken for
        // a second veil, it would darken pixel 50, 50 too.
        DrawRectangle(list, {0, 0}, {1920, 1080}, "#00000080");
        list.Clip(Rect::Nothing());
        list.EndFade();
    };
    Png png = Take();
    EXPECT_TRUE(png.Is(50, 50, "#BFBFBF"));
    EXPECT_TRUE(png.Is(200, 200, "#8F8F8F"));  // three quarters of three quarters
}

// A fade continues no batch of an earlier one. The result would look the same, so this checks the batches.
TEST(FrameListTest, FadesAVeilAfterAFadeThatDrewNothing) {
    const auto art = Art::FromSvg(
        "<svg viewBox='0 0 1920 1080'><g id='all'><rect width='1920' height='1080' "
        "fill='#FF0000'/></g></svg>",
        "test.svg");
    FrameList list;
    list.Begin({1920, 1080}, 1);
    list.BeginFade(0.5f);
    // Leaves out part 1, the group that holds the only shape, so this silhouette is empty and the
    // first fade has nothing to draw.
    list.Silhouette(*art, 0, Matrix4(1), Color::FromHex("#000000"), std::array{1});
    list.EndFade();
    list.BeginFade(0.5f);
    DrawRectangle(list, {0, 0}, {1920, 1080}, "#00000080");
    list.EndFade();
    // Two triangles for the veil, and nothing from the first fade.
    ASSERT_EQ(list.Indices().size(), 6u);
    for (const FrameList::Batch& batch : list.Batches())
        EXPECT_EQ(batch.count, batch.isInFade ? 0u : 6u) << "the veil is drawn without the render target";
}

// Without a graphics card, the CPU renders the window.
class PaintedWindowTest : public SceneTest {
protected:
    // A third of 1920 x 1080 in each direction, so a pixel is 3 units wide here.
    static constexpr int WIDTH = 640, HEIGHT = 360;

    PaintedWindowTest() {
        // SDL reads this when it starts its video part, so it has to be set before SDL_Init.
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        EXPECT_EQ(SDL_Init(SDL_INIT_VIDEO), 0);
        window = SDL_CreateWindow("", 0, 0, WIDTH, HEIGHT, 0);
        EXPECT_TRUE(window && Device::Start(WIDTH, HEIGHT, false, window));
    }
    ~PaintedWindowTest() override {
        // The reverse order of the constructor: the device draws into the window, and the window
        // needs SDL.
        Device::Stop();
        SDL_DestroyWindow(window);
        SDL_Quit();
    }
    std::vector<std::uint8_t> Take() const {  // what the window shows, rows from the top, blue first
        Device::DrawFrame();
        // This surface belongs to the window and must not be freed. The pixels are copied below,
        // so that a result stays as it is when the next frame is painted.
        const SDL_Surface* shown = SDL_GetWindowSurface(window);
        const auto* pixels = static_cast<const std::uint8_t*>(shown->pixels);
        return {pixels, pixels + shown->pitch * shown->h};
    }
    SDL_Window* window = nullptr;
};

TEST_F(PaintedWindowTest, MatchesTheGraphicsDriversOutput) {
    Scene::Create("Camera")->Add<Camera>()->background = Color::FromHex("#0F3B4D");
    auto painter = Scene::Create("Painter")->Add<Painter>();
    painter->paint = [](DrawList& list) {
        list.View(Matrix4(1));
        DrawRectangle(list, {100, 50}, {1500, 1000}, "#FF4A1C");
        DrawRectangle(list, {0, 500}, {1920, 700}, "#FFF4DE80");
        const ArtVertex corners[] = {{{-200, 0}, PackColor(Color::FromHex("#FFFFFF"))},
                                     {{1700, 300}, PackColor(Color::FromHex("#0F3B4D40"))},
                                     {{900, 1300}, PackColor(Color::FromHex("#FF000080"))}};
        // The same triangle, but starting at another corner. Its three corners differ in colour
        // and opacity, so both renderers must blend these alike over the area.
        const std::uint32_t indices[] = {2, 0, 1};
        list.Triangles(corners, indices);
        list.BeginFade(0.6f);
        DrawRectangle(list, {1200, 200}, {1800, 900}, "#2B4052");
        DrawRectangle(list, {1300, 300}, {1900, 600}, "#F2B33D");
        list.EndFade();
        DrawTexture(list, {200, 500}, {900, 1000}, PackColor(Color::FromHex("#F2B33D40")));
        // The right edge, 1333 / 3 = 444.3, falls between two pixels, so both ways of rendering
        // have to round the clip to the same one.
        list.Clip({{300, 100}, {1333, 900}});
        TextStyle style;
        style.size = 400;
        style.hasRim = true;
        style.rim = Color::FromHex("#15242F");
        // The matrix turns the text by about 12.5 degrees and shrinks it to 92%, so that its edges
        // don't run along the rows of pixels.
        Typesetter::Draw(list, Typesetter::Set("Paper", style, 0), style,
                         Moved(Matrix4(1), {960, 540}) *
                             Matrix4({0.9f, 0.2f, 0, 0}, {-0.2f, 0.9f, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}));
        list.Clip(Rect::Nothing());
    };
    const std::vector<std::uint8_t> painted = Take();
    // The scene stays as it is; only the device is replaced, this time without the window, and
    // draws the same objects again.
    Device::Stop();
    ASSERT_TRUE(Device::Start(WIDTH, HEIGHT, true));
    Device::DrawFrame();
    const std::vector<std::uint8_t> drawn = Device::ReadFrame().colors;
    // Also makes sure that the window's rows have no padding at their ends, which the index below
    // depends on.
    ASSERT_EQ(painted.size(), drawn.size());
    int different = 0;
    for (std::size_t i = 0; i < drawn.size(); i += 4) {
        // The window's rows count from the top and those of ReadFrame from the bottom, so row 0 is
        // compared with row 359. For rows in the upper half the difference is negative and wraps
        // around, but the unsigned sum still comes out right.
        const std::size_t row = i / (4 * WIDTH), other = i + (HEIGHT - 1 - 2 * row) * 4 * WIDTH;
        // Red is first in the one and third in the other, so `2 - part` swaps red and blue.
        // Opacity isn't compared.
        for (std::size_t part : {0, 1, 2})
            different += std::abs(painted[other + 2 - part] - drawn[i + part]) > 3;
    }
    // This counts channels, not pixels: 2% of 640 * 360 * 4 is about 18,400.
    EXPECT_LT(different, 0.02 * double(drawn.size())) << "only the edges may differ: no antialiasing here";
}

TEST_F(PaintedWindowTest, ScreenshotsAreAntialiasedUnlikeTheWindow) {
    Scene::Create("Camera")->Add<Camera>()->background = Color::FromHex("#000000");
    Scene::Create("Painter")->Add<Painter>()->paint = [](DrawList& list) {
        const ArtVertex corners[] = {{{100, 100}, ~0u}, {{1800, 400}, ~0u}, {{500, 1000}, ~0u}};
        const std::uint32_t indices[] = {0, 1, 2};
        list.View(Matrix4(1));
        list.Triangles(corners, indices);
    };
    auto count = [](const std::vector<std::uint8_t>& pixels) {
        // The scene is pure black and white, so values between the two can only come from smoothed
        // edges.
        return std::count_if(pixels.begin(), pixels.end(), [](int part) { return part > 20 && part < 235; });
    };
    EXPECT_EQ(count(Take()), 0);
    // No new frame is drawn in between: the same one is read without the window, and comes out
    // with smooth edges.
    EXPECT_GT(count(Device::ReadFrame().colors), 1000);
}

TEST_F(PaintedWindowTest, ShowsAnotherTextureAtOnce) {
    Scene::Create("Camera")->Add<Camera>();
    std::uint8_t grey = 0;
    Scene::Create("Painter")->Add<Painter>()->paint = [&](DrawList& list) {
        // A new texture for each frame. It may well get the memory of the last one, so its address
        // alone wouldn't show that its content is different.
        const auto texture = std::make_shared<Texture2D>(Texture2D{1, 1, {grey, grey, grey, 255}});
        // A glyph has four corners. The last two are the same here, which leaves a triangle that
        // covers the lower left corner of the window.
        const DrawList::GlyphVertex corners[] = {
            {{0, 0}, {0, 0}, ~0u}, {{900, 0}, {0, 0}, ~0u}, {{0, 900}, {0, 0}, ~0u}, {{0, 900}, {0, 0}, ~0u}};
        list.View(Matrix4(1));
        list.Glyphs(corners, Matrix4(1), {}, texture);
    };
    // Goes through 0, 50, 100, 150 and 200. The 250 that ends the loop still fits into a byte.
    for (; grey < 250; grey += 50) {
        const std::vector<std::uint8_t> shown = Take();
        // Rows start at the top, so this is the first byte of the last row.
        EXPECT_EQ(shown[std::size_t(WIDTH * (HEIGHT - 1) * 4)], grey) << "in the lower left corner";
    }
}

// Tiles where nothing has changed aren't painted again. That must never be visible.
TEST_F(PaintedWindowTest, ShowsEachChangeAtOnce) {
    Ref<Camera> camera = Scene::Create("Camera")->Add<Camera>();
    // `still` places the background and differs only between rounds; `moving` places a
    // half-transparent rectangle over it that can differ in each frame.
    float still = 100, moving = 0;
    auto painter = Scene::Create("Painter")->Add<Painter>();
    painter->paint = [&](DrawList& list) {
        list.View(Matrix4(1));
        DrawRectangle(list, {still, 50}, {still + 900, 1000}, "#FF4A1C");
        DrawRectangle(list, {0, 500}, {1920, 700}, "#FFF4DE80");
        list.Clip({{0, 0}, {1800, 900}});
        DrawRectangle(list, {moving, 300}, {moving + 300, 600}, "#0F3B4D80");
        list.Clip(Rect::Nothing());
    };
    // Draws `pictures` frames, the last of them with the rectangle at 200. So look(1) and look(40)
    // end with the same scene, but the second one gets there after 39 frames in which the
    // rectangle moves over the background.
    auto look = [&](int pictures) {
        for (int i = 1; i < pictures; ++i) {
            moving = float(i);
            Take();
        }
        moving = 200;
        return Take();
    };
    // Each change in the background shows at once, and lasts.
    std::vector<std::uint8_t> before;
    // The + turns each lambda into a plain function pointer, because the list needs elements of
    // one type. The first change does nothing and provides the picture that the next one is
    // compared with.
    for (auto change : {+[](float&, Camera&) {}, +[](float& x, Camera&) { x = 400; },
                        +[](float&, Camera& c) { c.background = Color::FromHex("#F2B33D"); }}) {
        change(still, *camera);
        const auto fresh = look(1);
        // In the first round `before` is still empty, so this holds for any picture. After that it
        // would fail if a changed background were left unpainted.
        EXPECT_NE(fresh, before);
        // Traces of the moving rectangle, or tiles that still show an older background, would make
        // these two differ.
        EXPECT_EQ(look(40), fresh);
        before = fresh;
    }
}
