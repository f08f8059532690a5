/*
 * Checks how text is broken into lines, how it shrinks to fit a width, and whether the reported
 * size matches what is drawn. Text, style and width go through Typesetter::Set, which returns a
 * layout with lines, scale and size; the last test hands such a layout to Draw and collects the
 * glyph corners. The expected breaks follow from the glyph widths of the default style, so a
 * change to that style can move them.
 */
#include "engine/render/Text.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/render/DrawRecorder.h"

namespace {

// The bar goes in once some text is there, so an empty first line would leave no trace in the
// result.
std::string Lines(const TextLayout& layout) {
    std::string all;
    for (const TextLayout::Line& line : layout.lines) all += (all.empty() ? "" : "|") + line.text;
    return all;
}

}  // namespace

TEST(Typesetter, BreaksLinesEvenlyWhereNeeded) {
    // Chinese characters are 40 wide, so eight of them need 320: at a width of 200 they become two
    // lines of four, 160 each.
    struct {
        const char* text;
        float width;
        int lines;
        const char* expected;
    } cases[] = {
        {"One two three four", 999, 4, "One two three four"},
        {"One two three four", 220, 1, "One two three four"},
        {"One two three four", 220, 4, "One two|three four"},
        {"One two three four", 0, 4, "One two three four"},  // 0: no limit
        {"Stop! Who goes there with that hat?", 560, 4, "Stop!|Who goes there with that hat?"},
        {"Stop! Who goes there with that hat?", 400, 4, "Stop! Who goes|there with that hat?"},
        {"Set by\nhand", 999, 4, "Set by|hand"},
        {"弓箭手瞄准了敌人。他射出一支箭", 330, 3, "弓箭手瞄准了敌人。|他射出一支箭"},
        {"弓箭手瞄准了敌人", 200, 3, "弓箭手瞄|准了敌人"},
        {"弓箭手，瞄准了所有的敌人", 270, 2, "弓箭手，|瞄准了所有的敌人"},  // fits if it shrinks a little
        {"弓箭手，瞄准了所有的敌人", 170, 4, "弓箭手，|瞄准了所|有的敌人"},
        {"选择Otto为你的英雄", 240, 3, "选择Otto|为你的英雄"},
        {"弓箭手（Otto）", 170, 3, "弓箭手|（Otto）"},
        {"", 100, 2, ""},
    };
    for (const auto& one : cases) {
        TextStyle style;
        style.lines = one.lines;
        EXPECT_EQ(Lines(Typesetter::Set(one.text, style, one.width)), one.expected) << one.width;
    }
}

TEST(Typesetter, ShrinksWhatIsTooWide) {
    TextStyle style;
    const float wide = Typesetter::Width("Much too long", style);
    EXPECT_GT(wide, 200);
    TextLayout layout = Typesetter::Set("Much too long", style, wide / 2);
    EXPECT_FLOAT_EQ(layout.scale, 0.5f);
    EXPECT_FLOAT_EQ(layout.lines[0].width, wide / 2);
    EXPECT_FLOAT_EQ(layout.size.y, 24);
    EXPECT_EQ(Typesetter::Set("Much too long", style, wide + 1).scale, 1);

    style.spacing = 10;
    // The text has 13 characters, so a spacing of 10 adds 130: the last character gets its
    // spacing, too.
    EXPECT_FLOAT_EQ(Typesetter::Width("Much too long", style), wide + 130);
    EXPECT_LT(Typesetter::Width("AVAVA", TextStyle{}),
              2 * Typesetter::Width("AVA", TextStyle{}) - Typesetter::Width("A", TextStyle{}) + 0.01f);
    EXPECT_FLOAT_EQ(Typesetter::Width("箭", TextStyle{}), 40);  // Chinese characters are square
}

TEST(Typesetter, FillsTheSizeThatItReports) {
    struct : DrawRecorder {
        void Glyphs(std::span<const GlyphVertex> some, const Matrix4&, Color, const TextureRef&) override {
            for (const GlyphVertex& corner : some) written.Add(corner.position);
        }
        // Starts from nothing, so that the bounds hold just the corners that were drawn.
        Rect written = Rect::Nothing();
    } list;
    TextStyle style;
    style.lines = 3;
    const TextLayout layout = Typesetter::Set("Higgledy\npiggledy\nmy black hen", style, 0);
    Typesetter::Draw(list, layout, style, Matrix4(1));
    // The glyphs fill between 85 and 100 percent of the height, and lie centred on the origin.
    EXPECT_LT(list.written.Size().y, layout.size.y);
    EXPECT_GT(list.written.Size().y, layout.size.y * 0.85f);
    EXPECT_NEAR(list.written.Size().x, layout.size.x, 5);
    EXPECT_LT(Length(list.written.Center()), 5);
}
