/*
 * Draws glyphs with FreeType when they are first asked for, and packs them in rows into one
 * greyscale image. All functions share a single State, created on first use. Find looks up the
 * font through FindInFonts, renders the glyph and lets Pack place it; Pack widens the range of
 * changed rows, which TakeChangedRows hands over and resets. Advance and Kerning work in ems,
 * independent of the atlas. MakeRoom belongs between frames, as it discards all places in the
 * atlas.
 */
#include "engine/render/GlyphAtlas.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H
#include <hb.h>

#include <unordered_map>
#include <utility>

#include "engine/core/Log.h"

namespace {

// From the packages fonts-lato and fonts-noto-cjk. The second provides the characters that the first lacks;
// its face 2 is for simplified Chinese.
constexpr struct {
    const char* file;
    int face;
} FONTS[] = {{"/usr/share/fonts/truetype/lato/Lato-Black.ttf", 0},
             {"/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc", 2}};

// These defaults remain if no font has the character: nothing is drawn, but the pen still moves by
// 0.6 em.
struct CodePoint {
    int font = -1;
    FT_UInt glyph = 0;
    float advance = 0.6f;
};

struct State {
    FT_Library library = nullptr;
    std::vector<FT_Face> faces;
    FT_Stroker stroker = nullptr;
    std::unordered_map<char32_t, CodePoint> codePoints;
    hb_font_t* lato = hb_font_create(hb_face_create(hb_blob_create_from_file(FONTS[0].file), 0));
    std::unordered_map<std::uint64_t, float> kernings;

    std::unordered_map<std::uint64_t, GlyphAtlas::Glyph> glyphs;
    std::vector<std::uint8_t> pixels = std::vector<std::uint8_t>(GlyphAtlas::SIDE * GlyphAtlas::SIDE);
    // Starting at 1 leaves an empty border, and Pack leaves a pixel between neighbours.
    int x = 1, y = 1, rowHeight = 0;  // where the next glyph goes
    // At first all rows count as changed, so the first TakeChangedRows reports the whole image.
    int firstChangedRow = 0, changedRowsEnd = GlyphAtlas::SIDE;
    bool isFull = false;

    State() {
        // After a failure `faces` stays empty, so FindInFonts finds no font and Find returns empty
        // glyphs.
        if (FT_Init_FreeType(&library) || FT_Stroker_New(library, &stroker)) {
            Log::Error("FreeType can't be started: no text will be shown");
            return;
        }
        for (const auto& font : FONTS) {
            FT_Face face = nullptr;
            if (FT_New_Face(library, font.file, font.face, &face))
                Log::Error("the font {} is missing", font.file);
            // A missing font is added as null, to keep the indices equal to those in FONTS.
            faces.push_back(face);
        }
    }
};

State& TheState() {
    static auto* state = new State;
    return *state;
}

const CodePoint& FindInFonts(char32_t code) {
    State& state = TheState();
    // Failed searches are remembered, too. References to the entries stay valid when the map
    // grows.
    auto [found, isNew] = state.codePoints.try_emplace(code);
    CodePoint& codePoint = found->second;
    for (std::size_t i = 0; isNew && i < state.faces.size(); ++i) {
        FT_Face face = state.faces[i];
        FT_UInt glyph = face ? FT_Get_Char_Index(face, code) : 0;
        // Glyph 0 means that the font lacks the character. Without scaling, the advance is in font
        // units: 1160 of 2000 per em gives 0.58.
        if (!glyph || FT_Load_Glyph(face, glyph, FT_LOAD_NO_SCALE)) continue;
        codePoint = {int(i), glyph, float(face->glyph->advance.x) / float(face->units_per_EM)};
        break;
    }
    return codePoint;
}

// Copies a bitmap into the atlas. Returns false if there is no room left.
bool Pack(const FT_Bitmap& bitmap, GlyphAtlas::Glyph& glyph) {
    State& state = TheState();
    constexpr int SIDE = GlyphAtlas::SIDE;
    int width = int(bitmap.width), height = int(bitmap.rows);
    // Starts a new row below the tallest glyph of this one: at x = 2000, a width of 60 would need
    // 2061 of 2048 pixels.
    if (state.x + width + 1 > SIDE) {
        state.x = 1;
        state.y += state.rowHeight + 1;
        state.rowHeight = 0;
    }
    if (state.y + height + 1 > SIDE || width + 2 > SIDE) return false;
    for (int row = 0; row < height; ++row)
        std::copy_n(bitmap.buffer + row * bitmap.pitch, width,
                    &state.pixels[std::size_t((state.y + row) * SIDE + state.x)]);
    glyph.texture = {state.x, state.y};
    glyph.size = {width, height};
    state.firstChangedRow = std::min(state.firstChangedRow, state.y);
    state.changedRowsEnd = std::max(state.changedRowsEnd, state.y + height);
    state.x += width + 1;
    state.rowHeight = std::max(state.rowHeight, height);
    return true;
}

}  // namespace

float GlyphAtlas::Advance(char32_t codePoint) {
    return FindInFonts(codePoint).advance;
}

float GlyphAtlas::Kerning(char32_t left, char32_t right) {
    if (FindInFonts(left).font != 0 || FindInFonts(right).font != 0) return 0;  // no kerning for Chinese
    // Uses HarfBuzz, as FreeType doesn't read the kerning of newer fonts.
    State& state = TheState();
    // The entry starts as 0, which remains the result if the pair forms a ligature.
    auto [found, isNew] = state.kernings.try_emplace(std::uint64_t(left) << 32 | right);
    if (isNew) {
        const std::uint32_t codePoints[] = {left, right};
        hb_buffer_t* pair = hb_buffer_create();
        hb_buffer_add_utf32(pair, codePoints, 2, 0, 2);
        hb_buffer_guess_segment_properties(pair);
        // Shapes both characters together; the first one's advance then differs from its usual one
        // by the kerning. With 1100 instead of 1160 units, at 2000 per em, that is -0.03.
        hb_shape(state.lato, pair, nullptr, 0);
        unsigned count = 0;
        const hb_glyph_position_t* first = hb_buffer_get_glyph_positions(pair, &count);
        if (count == 2)  // no ligature
            found->second = float(first->x_advance) / float(state.faces[0]->units_per_EM) - Advance(left);
        hb_buffer_destroy(pair);
    }
    return found->second;
}

const GlyphAtlas::Glyph& GlyphAtlas::Find(char32_t code, int pixelSize, int rim) {
    State& state = TheState();
    // The key is unique as long as pixelSize and rim each fit into 16 bits. A glyph that can't be
    // drawn stays in the map with size 0, and isn't tried again until MakeRoom.
    auto [found, isNew] =
        state.glyphs.try_emplace(std::uint64_t(code) << 32 | std::uint64_t(pixelSize) << 16 | unsigned(rim));
    Glyph& glyph = found->second;
    const CodePoint& codePoint = FindInFonts(code);
    if (!isNew || codePoint.font < 0) return glyph;

    FT_Face face = state.faces[std::size_t(codePoint.font)];
    FT_Glyph shape = nullptr;
    if (FT_Set_Pixel_Sizes(face, 0, FT_UInt(pixelSize)) ||
        FT_Load_Glyph(face, codePoint.glyph, FT_LOAD_NO_HINTING) || FT_Get_Glyph(face->glyph, &shape))
        return glyph;
    if (rim) {
        // FreeType expects the radius in 64ths of a pixel, so a rim of 3 is passed as 192.
        FT_Stroker_Set(state.stroker, rim * 64, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&shape, state.stroker, false, true);
    }
    // Replaces the outline by a bitmap glyph, which makes the cast below valid.
    if (!FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, nullptr, true)) {
        auto* picture = reinterpret_cast<FT_BitmapGlyph>(shape);
        // `top` is the height of the upper edge above the baseline: 20 with 26 rows puts the lower
        // edge at -6.
        if (Pack(picture->bitmap, glyph))
            glyph.corner = {picture->left, picture->top - int(picture->bitmap.rows)};
        constexpr int SPARE = 256;  // rows that are kept free for the rest of the frame
        // Only sets a mark from row 1793 on, since glyphs already handed out in this frame must
        // keep their places.
        if (state.y > SIDE - SPARE) state.isFull = true;
    }
    FT_Done_Glyph(shape);
    return glyph;
}

const std::vector<std::uint8_t>& GlyphAtlas::Pixels() {
    return TheState().pixels;
}

bool GlyphAtlas::TakeChangedRows(int& first, int& end) {
    State& state = TheState();
    // Leaves an empty range, SIDE to 0, which Pack can widen with min and max.
    first = std::exchange(state.firstChangedRow, SIDE);
    end = std::exchange(state.changedRowsEnd, 0);
    return first < end;
}

void GlyphAtlas::MakeRoom() {
    State& state = TheState();
    if (!std::exchange(state.isFull, false)) return;
    // References from Find become invalid here. Code points and kernings are kept, as they don't
    // depend on the atlas.
    state.glyphs.clear();
    // Pack writes only a glyph's own pixels, so old ones would remain visible in the gaps.
    std::fill(state.pixels.begin(), state.pixels.end(), std::uint8_t(0));
    state.x = state.y = 1;
    state.rowHeight = 0;
    state.firstChangedRow = 0;
    state.changedRowsEnd = SIDE;
}
