/*
 * Turns a string into coloured letters, and these into a mesh with four vertices for each letter.
 * Format handles the text in a fixed order: localise, read colour tags, shorten numbers, group
 * digits, then fit the result to the maximum size by breaking, cutting or scaling. Its result
 * stays in formattedTextCache until that is emptied. Commit lays it out as quads once needsUpdate
 * is set, and DrawMesh draws from these quads and from `shown`, not from the text. The estimates
 * of bounds format anew and touch neither the cache nor the mesh.
 */
#include "dormant/sprites/TextMesh.h"

#include "engine/render/DrawList.h"
#include "engine/render/GlyphAtlas.h"
#include "engine/render/Text.h"
#include "ui/toolkit/LocalisationManager.h"
#include "utils/StringExtension.h"

REGISTER(Flat2DFont)
REGISTER(Flat2DTextMesh)

static constexpr char32_t GROUP_MARK = 0x11;  // separates thousands; lines aren't broken there

static bool IsDigit(const Flat2DLetter& letter) {
    return letter.sign >= '0' && letter.sign <= '9';
}

// --------------------------------------------------------------------------------------------------- letters

static float HexPart(std::string_view digits) {
    // "FF" gives 1, an empty or unreadable text gives 0. The copy is needed because strtol expects
    // a terminating zero, which a view doesn't guarantee.
    return float(std::strtol(std::string(digits).c_str(), nullptr, 16)) / 255;
}

// Appends a text to the letters. A tag such as "^CFF0000FF" sets the colour of the letters after it.
static void Append(Flat2DColoredText& letters, std::string_view text, Color& color) {
    // `color` is also a result: it carries the last tag over to the next call. The last two digits
    // of a tag are alpha, so "^CFF000080" gives red with alpha 128/255. Incomplete tags stay in
    // the text as letters.
    constexpr std::size_t TAG = 10;
    for (std::size_t i = 0; i < text.size();) {
        if (const std::string_view tag = text.substr(i, TAG);
            tag.size() == TAG && tag.starts_with("^C") &&
            tag.find_first_not_of("0123456789ABCDEFabcdef", 2) == tag.npos) {
            color = {HexPart(tag.substr(2, 2)), HexPart(tag.substr(4, 2)), HexPart(tag.substr(6, 2)),
                     HexPart(tag.substr(8, 2))};
            i += TAG;
            continue;
        }
        // Decodes UTF-8. The first byte tells how many follow, and each of those adds six bits: C3
        // A9 gives 3 << 6 | 0x29 = 0xE9. A character that is cut off at the end of the text
        // doesn't read beyond it.
        const auto first = static_cast<unsigned char>(text[i++]);
        int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : first >= 0xC0 ? 1 : 0;
        char32_t sign = more ? first & (0x3F >> more) : first;
        while (more-- > 0 && i < text.size()) sign = sign << 6 | (text[i++] & 0x3F);
        letters.push_back({sign, color});
    }
}

// Reads a colour such as "rgb(255;0;0)", "hex(FF;00;00)" or "flt(1;0;0)". Returns nothing for any other text.
static std::optional<Color> ParseColor(std::string_view name) {
    const std::size_t open = name.find('('), close = name.find(')');
    if (open == name.npos || close == name.npos || close < open) return {};
    const std::vector<std::string> parts = Split(name.substr(open + 1, close - open - 1), ';');
    const std::string_view kind = name.substr(0, open);
    if (parts.size() != 3 || (kind != "rgb" && kind != "hex" && kind != "flt")) return {};
    auto value = [&](const std::string& part) {
        if (kind == "flt") return StringExtension::ParseFloat(part);
        if (kind == "rgb") return float(StringExtension::ParseInt(part)) / 255;
        return HexPart(part);
    };
    return Color{value(parts[0]), value(parts[1]), value(parts[2]), 1};
}

// Splits the text at all angle brackets. Colour tags set the colour of the letters after them. All other
// pieces stay, but without their brackets.
static Flat2DColoredText ParseColorTags(const std::string& text, const Color& usual) {
    constexpr std::string_view COLOR = "color=";
    Flat2DColoredText letters;
    // "a<color=rgb(255;0;0)>b</color>c" becomes "a", "color=rgb(255;0;0)", "b", "/color" and "c".
    const std::vector<std::string> pieces = Split(Replaced(text, ">", "<"), '<');
    // A text without brackets starts with the default Color, not with `usual`.
    Color color = pieces.size() > 1 ? usual : Color();
    for (const std::string& piece : pieces) {
        // A colour that can't be read leaves the current one in force. Tags don't nest: "/color"
        // goes straight back to `usual`.
        if (piece.starts_with(COLOR))
            color = ParseColor(std::string_view(piece).substr(COLOR.size())).value_or(color);
        else if (piece == "/color")
            color = usual;
        else
            Append(letters, piece, color);
    }
    return letters;
}

// Replaces each run of digits by its short form, in the colour of its first digit. Any other sign
// ends a run, so "12.500" is treated as 12 and 500.
static void ShortenNumbers(Flat2DColoredText& text) {
    Flat2DColoredText shorter;
    for (std::size_t i = 0; i < text.size();) {
        if (!IsDigit(text[i])) {
            shorter.push_back(text[i++]);
            continue;
        }
        Color color = text[i].color;
        std::string digits;
        while (i < text.size() && IsDigit(text[i])) digits += char(text[i++].sign);
        Append(shorter, StringExtension::GetShortNumberForm(digits), color);
    }
    text = std::move(shorter);
}

// Goes from right to left, because groups count from the last digit and an insertion then doesn't
// move the letters still to come. In 1234567 the 4 is the fourth digit: a mark goes in after it,
// and it becomes the first digit of the next group. The same happens at the 1, which gives 1 234
// 567.
static void GroupDigits(Flat2DColoredText& text) {
    int digits = 0;
    for (std::size_t i = text.size(); i-- > 0;) {
        if (!IsDigit(text[i])) {
            digits = 0;
        } else if (++digits > 3) {
            text.insert(text.begin() + std::ptrdiff_t(i) + 1, {GROUP_MARK, text[i].color});
            digits = 1;
        }
    }
}

// -------------------------------------------------------------------------------------------------- measures

float Flat2DTextMesh::Advance(const Flat2DColoredText& text, std::size_t index, float scale) const {
    // The mark is measured as the space that Format finally turns it into.
    const char32_t sign = text[index].sign == GROUP_MARK ? U' ' : text[index].sign;
    float ems = GlyphAtlas::Advance(sign);
    if (data.kerning && index + 1 < text.size()) ems += GlyphAtlas::Kerning(sign, text[index + 1].sign);
    const float spacing = data.spacing * (Flat2DSystem::IsRetina() ? 2.f : 1.f);
    // Half an em at font size 40 with a spacing of 1 gives 21, or 22 with the 4x sprites, before
    // both scales are applied. The font must not be null here or in the other measures.
    return (ems * data.font->size + spacing) * data.scale.x * scale;
}
float Flat2DTextMesh::LineStep(float scale) const {
    // lineSpacing is a percentage: 20 makes the step 1.2 times the line height.
    return data.font->lineHeight * data.scale.y * scale * (1 + data.lineSpacing / 100);
}

Vector2 Flat2DTextMesh::Measure(const Flat2DColoredText& text, float scale) const {
    // The first line counts with its plain height, the later ones with LineStep: three lines of
    // height 10 with 20 percent spacing give 10 + 12 + 12 = 34. An empty text is still one line
    // high.
    float widest = 0, width = 0, height = data.font->lineHeight * data.scale.y * scale;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i].sign == '\n') {
            width = 0;
            height += LineStep(scale);
        } else {
            widest = std::max(widest, width += Advance(text, i, scale));
        }
    }
    return {widest, height};
}

// ------------------------------------------------------------------------------------------------ formatting

Flat2DTextMesh::Formatted Flat2DTextMesh::Format(const std::string& text) const {
    Formatted formatted;
    Flat2DColoredText& letters = formatted.text;
    // Localising comes first, so that tags within the translation take effect as well.
    letters = ParseColorTags(LocalisationManager::LocalizedStringOrSource(text), data.colorS);
    if (data.useShortNumbers) ShortenNumbers(letters);
    if (!data.disableNumberGrouping) GroupDigits(letters);

    if (data.font) {
        // The size on unbroken lines. It decides whether the text is too long and is used again
        // for shouldScaleInCellSize.
        const Vector2 whole = Measure(letters, 1);
        const bool isTooLong = data.maxTextLength > 0 && whole.x > data.maxTextLength;
        if (isTooLong && data.breakMode == LineBreakMode::ScaleDown)
            formatted.scale = data.maxTextLength / whole.x;
        if (isTooLong && data.breakMode == LineBreakMode::LineBreak) BreakLines(letters);
        if (isTooLong && data.breakMode == LineBreakMode::ThreeDots) Ellipsize(letters);

        // Measured again, because breaking adds lines and ScaleDown makes them lower. The height
        // limit then multiplies the scale: a text 100 high with a limit of 50 is halved once more.
        const float height = std::abs(Measure(letters, formatted.scale).y);
        if (data.maxTextHeight > 0 && height > data.maxTextHeight)
            formatted.scale *= data.maxTextHeight / height;
        // Replaces the scale found so far and can also enlarge: 200 x 50 within 300 x 100 gives
        // min(1.5, 2) = 1.5. The condition keeps out missing limits and a width of 0.
        if (data.shouldScaleInCellSize && std::min({whole.x, data.maxTextLength, data.maxTextHeight}) > 0)
            formatted.scale = std::min(data.maxTextLength / whole.x, data.maxTextHeight / whole.y);
    }
    // Only now, because BreakLines would otherwise take the marks for spaces and split numbers.
    for (Flat2DLetter& letter : letters)
        if (letter.sign == GROUP_MARK) letter.sign = ' ';
    return formatted;
}

// Puts as many words on each line as fit, but at least one.
void Flat2DTextMesh::BreakLines(Flat2DColoredText& text) const {
    // With a limit of five letters, "aa bb cc" fits up to its second space, but not as a whole.
    // That space becomes a line feed, and the search starts again at "cc". The loop runs one step
    // past the text in order to check the last line too.
    std::size_t lineStart = 0, lastSpace = 0;  // lastSpace 0: no space on this line yet
    for (std::size_t i = 0; i <= text.size(); ++i) {
        const bool isEnd = i == text.size() || text[i].sign == '\n';
        if (!isEnd && text[i].sign != ' ') continue;
        const auto start = text.begin() + std::ptrdiff_t(lineStart);
        const float width = Measure(Flat2DColoredText(start, text.begin() + std::ptrdiff_t(i)), 1).x;
        // Without an earlier space on the line, a word that is too long stays whole, and the line
        // can only break after it.
        if (width > data.maxTextLength && lastSpace > lineStart) {
            text[lastSpace].sign = '\n';
            i = lineStart = lastSpace + 1;
            --i;  // the loop's ++i returns it to the start of the line
            lastSpace = 0;
        } else if (isEnd) {
            lineStart = i + 1;
            lastSpace = 0;
        } else {
            lastSpace = i;
        }
    }
}

void Flat2DTextMesh::Ellipsize(Flat2DColoredText& text) const {
    Color color = text.empty() ? Color() : text.back().color;
    // The dots take the colour of the last letter. Letters are then removed just before them until
    // the text fits; the dots stay even if they alone are too wide.
    Append(text, "...", color);
    while (text.size() > 3 && Measure(text, 1).x > data.maxTextLength) text.erase(text.end() - 4);
}

const Flat2DColoredText& Flat2DTextMesh::FormattedColoredText() {
    // The reference that is returned points into the cache and is only good until that is emptied.
    if (!formattedTextCache) formattedTextCache = Format(data.text);
    return formattedTextCache->text;
}
std::string Flat2DTextMesh::FormattedText() {
    std::string text;
    for (const Flat2DLetter& letter : FormattedColoredText()) {
        const char32_t sign = letter.sign;
        // Encodes UTF-8, the reverse of Append: 0xE9 needs one further byte and becomes C3 A9.
        const int more = sign < 0x80 ? 0 : sign < 0x800 ? 1 : sign < 0x10000 ? 2 : 3;
        text += more == 0 ? char(sign) : char((0xFF00 >> (more + 1) & 0xFF) | sign >> 6 * more);
        for (int i = more; i-- > 0;) text += char(0x80 | (sign >> 6 * i & 0x3F));
    }
    return text;
}
float Flat2DTextMesh::LineBreakScale() {
    // Called for its effect: it fills the cache, which the next line reads.
    FormattedColoredText();
    return formattedTextCache->scale;
}

// -------------------------------------------------------------------------------------------------- the mesh

static Vector2 Share(TextAnchor anchor) {  // fractions of the text to the left of its position and below it
    // UpperLeft is 0 and gives 0, 1: nothing lies to the left and everything below. MiddleCenter
    // is 4 and gives 0.5, 0.5. The division by 3 must stay one of integers, as it yields the row.
    return {float(int(anchor) % 3) / 2, 1 - float(int(anchor) / 3) / 2};
}

void Flat2DTextMesh::Commit() {
    needsUpdate = false;
    if (!data.font) return;
    const Flat2DColoredText& text = FormattedColoredText();
    const float scale = formattedTextCache->scale;
    // The mesh keeps its number of quads when the text gets shorter, so the triangles need
    // rebuilding only when it grows. Spare quads have all corners at 0 and cover no area.
    const std::size_t needed = std::max(
        {ownMesh.vertices.size() / 4, text.size(), std::size_t(std::max(data.prewarmedCharactersCount, 0))});
    if (needed * 4 != ownMesh.vertices.size()) {
        ownMesh.parts.assign(1, {});
        // Corners are upper left, upper right, lower left and lower right, so the triangles are 0,
        // 1, 3 and 2, 0, 3.
        for (std::uint32_t v = 0; v < needed * 4; v += 4)
            for (std::uint32_t corner : {v, v + 1, v + 3, v + 2, v, v + 3})
                ownMesh.parts[0].triangles.push_back(corner);
    }
    ownMesh.vertices.assign(needed * 4, Vector3(0));
    ownMesh.colors.assign(needed * 4, 0);
    shown.assign(needed, 0);

    const Vector2 share = Share(data.anchor), size = Measure(text, scale);
    const Color lower = data.useGradient ? data.color2 : data.color;
    // The part of the text above its position: 0 for an upper anchor, the full height for a lower
    // one.
    float top = size.y * (1 - share.y);
    std::size_t quad = 0;
    for (std::size_t i = 0; i < text.size();) {
        std::size_t end = i;
        while (end < text.size() && text[end].sign != '\n') ++end;
        const auto at = [&](std::size_t index) { return text.begin() + std::ptrdiff_t(index); };
        float left = -share.x * Measure(Flat2DColoredText(at(i), at(end)), scale).x;
        for (; i < end; ++i, ++quad) {
            const float width = Advance(text, i, scale),
                        height = data.font->lineHeight * data.scale.y * scale;
            Vector3* corners = &ownMesh.vertices[quad * 4];
            corners[0] = {left, top, 0}, corners[1] = {left + width, top, 0};
            corners[2] = {left, top - height, 0}, corners[3] = {left + width, top - height, 0};
            // Corners 0 and 1 are the upper ones and get `color`, the others the lower colour,
            // each multiplied by the letter's own. The font's offset is added after rounding, so
            // it stays exact.
            for (int corner = 0; corner < 4; ++corner) {
                corners[corner] = Rounded(corners[corner]) + data.font->resultMeshCustomOffset;
                ownMesh.colors[quad * 4 + std::size_t(corner)] =
                    ToColor32(text[i].color * (corner < 2 ? data.color : lower));
            }
            shown[quad] = text[i].sign;
            left += width;
        }
        ++i;  // skips the line feed
        top -= LineStep(scale);
    }
    ownMesh.RecalculateBounds();
    ownMesh.bounds = AdjustedMeshBounds(ownMesh.bounds, data.renderLayer);
    MarkMeshModified();
}

// Draws the engine's glyphs, each from the left end of its quad. Capitals are vertically centred in the line.
void Flat2DTextMesh::DrawMesh(DrawList& list) const {
    if (!data.font) return;
    constexpr int PIXELS_PER_EM = 64;
    std::vector<DrawList::GlyphVertex> quads;
    for (std::size_t i = 0; i < shown.size(); ++i) {
        // A spare quad.
        if (shown[i] == 0) continue;
        const Vector3* corners = &ownMesh.vertices[i * 4];
        const std::uint32_t* colors = &ownMesh.colors[i * 4];
        // Quad height divided by unscaled line height recovers the scale from Format: 20 / 40
        // means that the glyphs are drawn at half size.
        const Vector2 em =
            Vector2(data.scale.x, data.scale.y) *
            (data.font->size * (corners[0].y - corners[2].y) / (data.font->lineHeight * data.scale.y));
        const GlyphAtlas::Glyph& glyph = GlyphAtlas::Find(shown[i], PIXELS_PER_EM);
        const Vector2 pen(corners[0].x, (corners[0].y + corners[2].y) / 2 - Typesetter::BASELINE * em.y);
        const Vector2 low = pen + glyph.corner * em / float(PIXELS_PER_EM),
                      high = low + glyph.size * em / float(PIXELS_PER_EM);
        const Vector2 from = glyph.texture, to = from + glyph.size;
        // Each quad has a single colour, so a gradient is drawn in strips.
        const int strips = colors[0] == colors[2] ? 1 : int(glyph.size.y);
        for (int strip = 0; strip < strips; ++strip) {
            // Each strip takes the colour at its middle: with four strips, the lowest lies 1/8 of
            // the way from the lower to the upper colour. A glyph without height has no strips in
            // a gradient, so nothing is divided by 0.
            const float bottom = float(strip) / float(strips), top = float(strip + 1) / float(strips);
            const Color ink = Lerp(FromColor32(colors[2]), FromColor32(colors[0]), (bottom + top) / 2);
            for (Vector2 at : {Vector2(0, bottom), {1, bottom}, {1, top}, {0, top}})
                quads.push_back(
                    {low + at * (high - low), from + Vector2(at.x, 1 - at.y) * (to - from), ToColor32(ink)});
        }
    }
    list.Glyphs(quads, InterpolatedTransform(), Tint());
}

void Flat2DTextMesh::OnWake() {
    SetOrder(data.renderLayer);
    if (data.font) SetCurrentMaterial(data.font->material);
}
void Flat2DTextMesh::OnAfterFrame() {
    // Several changes before this point cost only one Commit.
    if (needsUpdate) Commit();
}

Bounds Flat2DTextMesh::GetEstimatedMeshBoundsForString(const std::string& text) {
    if (!data.font) return {};
    const Formatted formatted = Format(text);
    // An upper left anchor puts the centre to the right and below: a text of 100 x 20 has it at
    // 50, -10.
    const Vector2 size = Measure(formatted.text, formatted.scale);
    return {Vector3(size * (0.5f - Share(data.anchor)), 0), Vector3(size, 0)};
}
Bounds Flat2DTextMesh::CurrentMeshBounds() {
    // Uses the current text, so the result is up to date even before Commit. Each call formats the
    // text again.
    return GetEstimatedMeshBoundsForString(data.text);
}
std::array<Vector3, 4> Flat2DTextMesh::LastLetterVertices() const {
    std::array<Vector3, 4> corners{};
    if (ownMesh.vertices.size() >= 4)
        std::copy(ownMesh.vertices.end() - 4, ownMesh.vertices.end(), corners.begin());
    return corners;
}

void Flat2DTextMesh::MakePixelPerfect() {
    if (!data.font) return;
    Ref<Camera> camera = Camera::Main();
    const float size = camera ? camera->OrthographicSize() * data.font->invOrthoSize : 1;
    // Only the signs of the old scale survive, so mirrored texts stay mirrored: -3, 2, 1 with size
    // 0.5 becomes -0.5, 0.5, 0.5.
    Set(&Flat2DTextMeshData::scale, glm::sign(data.scale) * size);
}
bool Flat2DTextMesh::UsesSpriteCollection(const SpriteCollection& collection) const {
    // A text without a font, or whose font has no collection, counts as using any collection.
    return !data.font || !data.font->spriteCollection || data.font->spriteCollection == collection;
}
void Flat2DTextMesh::SetTweenedColor(const Color& color) {
    // This colour multiplies those of the letters, so tagged letters fade along with the rest.
    Set(&Flat2DTextMeshData::color, color);
    if (!Get<tmBatchObject>()) isShown = color.a > 0.01f;
}

void Flat2DTextMesh::RepositionForCell(const LayoutCellInfo& cell) {
    // The anchor follows the side of the cell: x = -1 and y = 1 give 4 - 3 - 1 = 0, which is
    // UpperLeft.
    const Vector2 side = cell.Side();
    Set(&Flat2DTextMeshData::maxTextLength, cell.cellRect.width);
    Set(&Flat2DTextMeshData::maxTextHeight, cell.cellRect.height);
    // TextAnchor lists its values in rows of three, from the top.
    Set(&Flat2DTextMeshData::anchor,
        TextAnchor(int(TextAnchor::MiddleCenter) - 3 * int(side.y) + int(side.x)));
    // Half of the whole cell, without subtracting the size of the text: the anchor set above
    // already makes the text extend inwards from that edge.
    Object().SetLocalPosition(cell.AlignToAnchor(Object().LocalPosition(), cell.CellSize() * 0.5f));
}
