/*
 * Lays out UTF-8 text in lines and draws it either as glyph quads or, for cut-out digits, as
 * vector drawings. Set returns a TextLayout with the lines, their widths and a scale, and Draw
 * turns it into geometry centred on `middle`. The style passed to Draw should be the one used for
 * Set, because the widths depend on its size and spacing. Line breaking works in ems, without the
 * extra spacing, while the check against the available width uses the full style. Layouts and the
 * quad buffer are kept in static variables between calls.
 */
#include "engine/render/Text.h"

#include <map>
#include <tuple>

#include "engine/render/GlyphAtlas.h"
#include "engine/render/UiArt.h"

namespace {

using CodePoints = std::u32string;

CodePoints Decode(std::string_view text) {
    CodePoints codePoints;
    for (std::size_t i = 0; i < text.size();) {
        auto byte = static_cast<unsigned char>(text[i++]);
        // The first byte tells how many bytes follow, and the mask keeps its payload. For E4 BD
        // A0, two follow: E4 gives 4, BD makes it 0x13D, and A0 makes it 0x4F60.
        int more = byte >= 0xF0 ? 3 : byte >= 0xE0 ? 2 : byte >= 0xC0 ? 1 : 0;
        char32_t codePoint = more ? char32_t(byte & (0x3F >> more)) : byte;
        // Stops at a byte that doesn't continue the sequence and leaves it for the next round, so
        // a truncated character doesn't swallow the one after it.
        for (; more > 0 && i < text.size() && (text[i] & 0xC0) == 0x80; --more)
            codePoint = codePoint << 6 | char32_t(text[i++] & 0x3F);
        // If bytes are still due, or the sequence began with a continuation byte, the replacement
        // character is used.
        codePoints += more || (byte & 0xC0) == 0x80 ? U'\uFFFD' : codePoint;
    }
    return codePoints;
}

std::string Encode(const CodePoints& codePoints) {
    std::string text;
    for (char32_t codePoint : codePoints) {
        if (codePoint < 0x80) {
            text += char(codePoint);
            continue;
        }
        int more = codePoint < 0x800 ? 1 : codePoint < 0x10000 ? 2 : 3;
        // The shifted constant gives the marker of the first byte: 0xC0, 0xE0 or 0xF0 for one, two
        // or three more bytes. U+4F60 needs two more, so it starts with 0xE0 | 4 = 0xE4.
        text += char((0xFF00 >> (more + 1) & 0xFF) | codePoint >> 6 * more);
        while (more--) text += char(0x80 | (codePoint >> 6 * more & 0x3F));
    }
    return text;
}

// A part can end after a stop, and closers stay attached to what precedes them. Every stop must
// also be a closer: SplitUnbreakable takes the stop itself as a closer, and would loop forever on
// one that isn't.
constexpr std::u32string_view CHINESE_STOPS = U"，。！？、：；…", CHINESE_CLOSERS = U"，。！？、：；”）…";

bool IsIn(std::u32string_view set, char32_t codePoint) {
    return set.find(codePoint) != set.npos;
}
bool IsSpace(char32_t codePoint) {
    return codePoint == ' ' || codePoint == '\t' || codePoint == '\n' || codePoint == 0xA0;
}
bool IsCjk(char32_t codePoint) {
    return codePoint >= 0x2E80 && codePoint <= 0xFFEF;
}

CodePoints Trimmed(const CodePoints& text) {
    std::size_t first = 0, end = text.size();
    while (first < end && IsSpace(text[first])) ++first;
    while (end > first && IsSpace(text[end - 1])) --end;
    return text.substr(first, end - first);
}

// ------------------------------------------------------------------------------------------- widths, in ems

float WidthInEms(const CodePoints& line) {
    float width = 0;
    for (std::size_t i = 0; i < line.size(); ++i)
        width += GlyphAtlas::Advance(line[i]) + (i ? GlyphAtlas::Kerning(line[i - 1], line[i]) : 0);
    return width;
}

// The drawing of a cut-out digit or of +, - or x; null for other characters.
Ref<Art> DigitArt(char32_t codePoint) {
    std::string name = codePoint == '+'   ? "plus"
                       : codePoint == '-' ? "minus"
                       : codePoint == 'x' ? "times"
                                          : std::string(1, char(codePoint));
    // Tests the code point and not the name, because char() cuts larger code points short. Names
    // longer than one letter are those of the three signs.
    bool isCut = (codePoint >= '0' && codePoint <= '9') || name.size() > 1;
    return isCut ? Art::Load("ui/pieces/digit_" + name) : Ref<Art>();
}

constexpr float THOUSANDS_GAP = 0.18f;  // width of the thousands separator, in ems

float StyledWidth(const CodePoints& line, const TextStyle& style) {
    // Spacing is counted after each character, the last one included, just as Draw moves its pen.
    if (!style.cutOutDigits) return WidthInEms(line) * style.size + style.spacing * float(line.size());
    // Cut-out digits ignore the spacing, and characters without a drawing take no room. DrawDigits
    // uses the same size / 100 and the same gap, so the widths match.
    float width = 0;
    for (char32_t codePoint : line)
        if (codePoint == ' ')
            width += THOUSANDS_GAP * style.size;
        else if (Ref<Art> digit = DigitArt(codePoint))
            width += digit->Bounds().Size().x * style.size / 100;
    return width;
}

// ---------------------------------------------------------------------------------------------- line breaks

enum class Break { AfterSentences, BetweenWords, Anywhere };

// Splits a text into parts that must stay whole. Chinese text can be broken after its punctuation. If it has
// none, or with Break::Anywhere, it can be broken after any character.
std::vector<CodePoints> SplitUnbreakable(const CodePoints& text, Break where) {
    std::vector<CodePoints> parts;
    std::size_t i = 0;
    auto take = [&](auto&& belongs) {
        while (i < text.size() && belongs(text[i])) parts.back() += text[i++];
    };
    auto isCloser = [](char32_t codePoint) { return IsIn(CHINESE_CLOSERS, codePoint); };
    // Commas and other stops are break points only if the text has at least one of these four
    // marks.
    const bool hasStops = where != Break::Anywhere && text.find_first_of(U"，。！？") != text.npos;
    while (i < text.size()) {
        parts.emplace_back();
        if (hasStops) {
            take([](char32_t codePoint) { return !IsIn(CHINESE_STOPS, codePoint); });
            take(isCloser);
        } else if (where == Break::AfterSentences) {
            while (i < text.size()) {
                parts.back() += text[i++];
                // The end of a sentence needs a space after it, so 3.5 stays whole. That space
                // goes with the sentence and is trimmed from the line later.
                bool isEnd = IsIn(U".?!", text[i - 1]) && i < text.size() && IsSpace(text[i]);
                if (!isEnd) continue;
                parts.back() += text[i++];
                break;
            }
        } else if (IsSpace(text[i])) {
            take(IsSpace);
        } else {
            // An opening bracket never ends a line.
            take([](char32_t codePoint) { return codePoint == U'（'; });
            // A Chinese character is a part of its own, while other characters stay together up to
            // a space or a Chinese character.
            if (i < text.size() && IsCjk(text[i]))
                parts.back() += text[i++];
            else
                take([](char32_t codePoint) { return !IsSpace(codePoint) && !IsCjk(codePoint); });
            // Keeps closing punctuation from starting a line.
            take(isCloser);
        }
    }
    return parts;
}

std::vector<CodePoints> FillLines(const std::vector<CodePoints>& parts, float limit) {
    std::vector<CodePoints> lines(1);
    for (const CodePoints& part : parts) {
        // A part that is wider than the limit gets a line of its own and isn't cut, so callers
        // have to check the widths themselves. Blanks at the ends of a line don't count.
        if (!Trimmed(lines.back()).empty() && WidthInEms(Trimmed(lines.back() + part)) > limit)
            lines.emplace_back();
        lines.back() += part;
    }
    for (CodePoints& line : lines) line = Trimmed(line);
    std::erase_if(lines, [](const CodePoints& line) { return line.empty(); });
    return lines;
}

// Breaks a text into at most `count` lines of similar length: searches for the smallest width at which they
// fit.
std::vector<CodePoints> BreakEvenly(const CodePoints& text, int count, Break where) {
    const std::vector<CodePoints> parts = SplitUnbreakable(text, where);
    std::vector<CodePoints> best{text};
    // The margin keeps rounding errors from making the whole text seem too wide for its own width.
    float low = 0, high = WidthInEms(text) + 0.01f;
    // Each round halves the range, so after 24 rounds the width is known to about one part in 16
    // million. If no tried width fits, the text stays in one line.
    for (int i = 0; i < 24; ++i) {
        float limit = (low + high) / 2;
        std::vector<CodePoints> lines = FillLines(parts, limit);
        bool fits = int(lines.size()) <= count;
        for (const CodePoints& line : lines) fits = fits && WidthInEms(line) <= limit;
        (fits ? high : low) = limit;
        if (fits) best = std::move(lines);
    }
    return best;
}

float Widest(const std::vector<CodePoints>& lines, const TextStyle& style) {
    float width = 0;
    for (const CodePoints& line : lines) width = std::max(width, StyledWidth(line, style));
    return width;
}

std::vector<CodePoints> SplitLines(const CodePoints& text) {
    // There is always at least one line, so an empty text still has the height of one, and a final
    // line break adds an empty line.
    std::vector<CodePoints> lines(1);
    for (char32_t codePoint : text) {
        if (codePoint == '\n')
            lines.emplace_back();
        else
            lines.back() += codePoint;
    }
    return lines;
}

// Breaks a text into as few lines as fit the width, preferably between sentences.
std::vector<CodePoints> BreakToFit(const CodePoints& text, const TextStyle& style, float width) {
    // Without the end of a sentence, that way of breaking would only return the whole text again.
    const bool hasSentences = text.find_first_of(U"，。！？.?!") != text.npos;
    std::vector<CodePoints> lines;
    for (int count = 1; count <= style.lines; ++count) {
        // Fewer lines matter more than good breaks: two lines broken between words win over three
        // broken between sentences.
        for (Break where : {Break::AfterSentences, Break::BetweenWords}) {
            if (where == Break::AfterSentences && !hasSentences) continue;
            lines = BreakEvenly(text, count, where);
            if (Widest(lines, style) <= width) return lines;
        }
    }
    // Nothing fits, so the text will be scaled down. If that would make it hard to read, it is broken inside
    // sentences, too.
    constexpr float READABLE_SCALE = 0.8f;
    for (int count = 2; count <= style.lines && Widest(lines, style) * READABLE_SCALE > width; ++count)
        lines = BreakEvenly(text, count, Break::Anywhere);
    return lines;
}

// -------------------------------------------------------------------------------------------------- drawing

// The size at which glyphs are rasterised: as on the screen, but rounded up to larger steps above 64 pixels,
// so that fewer sizes are needed.
int PixelSize(float size) {
    // For example, 30.2 becomes 31, 101 becomes 104 in steps of 4, and 200 becomes 208 in steps of
    // 16.
    int step = size <= 64 ? 1 : size <= 160 ? 4 : 16;
    return std::clamp(int(std::ceil(size / float(step))) * step, 4, 480);
}

float StartOf(float lineWidth, float width, TextAlign align) {
    return align == TextAlign::Left    ? -width / 2
           : align == TextAlign::Right ? width / 2 - lineWidth
                                       : -lineWidth / 2;
}

void DrawDigits(DrawList& list, const TextLayout& layout, const TextStyle& style, const Matrix4& middle,
                float alpha) {
    // Draws the shadows of all digits first, so that none falls on a neighbouring digit.
    for (bool isShadow : {true, false}) {
        for (const TextLayout::Line& line : layout.lines) {
            float x = StartOf(line.width, layout.size.x, style.align);
            for (char32_t codePoint : Decode(line.text)) {
                if (codePoint == ' ') x += THOUSANDS_GAP * style.size * layout.scale;
                Ref<Art> digit = DigitArt(codePoint);
                if (!digit) continue;
                float scale = style.size * layout.scale / 100;
                // A drawing needn't start at 0, so its lower left corner is subtracted: its left
                // edge lands on x, and its middle on the height of `middle`.
                Vector2 size = digit->Bounds().Size() * scale, corner = digit->Bounds().min * scale;
                Matrix4 place = middle * Matrix4({scale, 0, 0, 0}, {0, scale, 0, 0}, {0, 0, 1, 0},
                                                 {x - corner.x, -size.y / 2 - corner.y, 0, 1});
                if (isShadow)
                    UiArt::Shadow(list, *digit, 0, place, 1 / scale, alpha);
                else
                    list.PartWithChildren(*digit, 0, place, style.color.WithAlpha(style.color.a * alpha));
                x += size.x;
            }
        }
    }
}

}  // namespace

float Typesetter::Width(std::string_view text, const TextStyle& style) {
    return Widest(SplitLines(Decode(text)), style);
}

static TextLayout MakeLayout(std::string_view text, const TextStyle& style, float width) {
    const CodePoints codePoints = Decode(text);
    std::vector<CodePoints> lines = SplitLines(codePoints);
    // Breaks lines only if the text has no line breaks of its own. Cut-out digits are never
    // broken, just scaled down.
    if (width > 0 && style.lines > 1 && lines.size() == 1 && !style.cutOutDigits)
        lines = BreakToFit(codePoints, style, width);
    TextLayout layout;
    const float widest = Widest(lines, style);
    if (width > 0 && widest > width) layout.scale = width / widest;
    for (const CodePoints& line : lines)
        layout.lines.push_back({Encode(line), StyledWidth(line, style) * layout.scale});
    layout.size = {width > 0 ? width : widest,
                   Typesetter::LINE_HEIGHT * style.size * layout.scale * float(lines.size())};
    return layout;
}

// Layouts are cached: most texts stay the same for many frames, and finding lines of similar length is slow.
TextLayout Typesetter::Set(std::string_view text, const TextStyle& style, float width) {
    static std::map<std::tuple<std::string, float, float, int, bool, float>, TextLayout> known;
    // Texts that keep changing, such as counters, would otherwise let the cache grow without end.
    // Clearing it is harmless to callers, since they get copies.
    if (known.size() > 1000) known.clear();
    // The key must contain each style value that MakeLayout and its helpers read; with one
    // missing, a text could get the layout of another style. Colours and alignment matter only in
    // Draw.
    auto [found, isNew] = known.try_emplace(
        {std::string(text), style.size, style.spacing, style.lines, style.cutOutDigits, width});
    if (isNew) found->second = MakeLayout(text, style, width);
    return found->second;
}

void Typesetter::Draw(DrawList& list, const TextLayout& layout, const TextStyle& style, const Matrix4& middle,
                      float alpha) {
    if (style.cutOutDigits) return DrawDigits(list, layout, style, middle, alpha);
    const float size = style.size * layout.scale;
    const Matrix4 toPixels = list.ToPixels(middle);
    // The length of the second column is the number of pixels per unit of height, which also holds
    // for rotated text.
    const int pixelSize = PixelSize(size * Length(Vector2(toPixels[1])));
    const float unit = size / float(pixelSize);  // units per pixel of a glyph
    static std::vector<DrawList::GlyphVertex> quads;
    quads.clear();

    // Adds the quads of the whole text in one colour. `lower` moves it down, in ems, and `rim` is
    // passed on to the atlas to choose the glyph.
    auto write = [&](const Color& color, float lower, int rim) {
        const std::uint32_t ink = PackColor(color);
        for (std::size_t i = 0; i < layout.lines.size(); ++i) {
            const TextLayout::Line& line = layout.lines[i];
            // Centres the lines around 0: two lines are at -0.5 and 0.5, three at -1, 0 and 1.
            const float linesDown = float(i) - float(layout.lines.size() - 1) / 2;
            Vector2 pen(StartOf(line.width, layout.size.x, style.align),
                        -size * (Typesetter::BASELINE + Typesetter::LINE_HEIGHT * linesDown + lower));
            // Text that isn't rotated has its baselines on whole pixels, which makes it sharper.
            if (toPixels[0].y == 0 && toPixels[1].x == 0) {
                // Finds the baseline in pixels, and converts the distance to the nearest whole
                // pixel back to units.
                float height = toPixels[1].y * pen.y + toPixels[3].y;
                pen.y += (std::round(height) - height) / toPixels[1].y;
            }
            char32_t before = 0;
            for (char32_t codePoint : Decode(line.text)) {
                if (before) pen.x += GlyphAtlas::Kerning(before, codePoint) * size;
                const GlyphAtlas::Glyph& glyph = GlyphAtlas::Find(codePoint, pixelSize, rim);
                // Glyphs without a picture only move the pen.
                if (glyph.size.x > 0) {
                    Vector2 low = pen + glyph.corner * unit, high = low + glyph.size * unit;
                    Vector2 from = glyph.texture, to = from + glyph.size;
                    // The texture runs downwards and the text upwards, so the lower corners use
                    // to.y and the upper ones from.y.
                    quads.push_back({low, {from.x, to.y}, ink});
                    quads.push_back({{high.x, low.y}, to, ink});
                    quads.push_back({high, {to.x, from.y}, ink});
                    quads.push_back({{low.x, high.y}, from, ink});
                }
                pen.x += GlyphAtlas::Advance(codePoint) * size + style.spacing * layout.scale;
                before = codePoint;
            }
        }
    };
    // The rim, the shade and the text share one list in this order, so the text comes last and
    // covers the others. The rim is 12% of the glyph size, such as 5 pixels at 40, but at least 1,
    // so it doesn't vanish in small text.
    if (style.hasRim) write(style.rim, 0, std::max(1, int(std::lround(0.12f * float(pixelSize)))));
    if (style.hasShade) write(style.shade, 0.055f, 0);
    write(style.color, 0, 0);
    list.Glyphs(quads, middle, Color{1, 1, 1, alpha});
}
