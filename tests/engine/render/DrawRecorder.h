/*
 * Keeps the drawing calls as data, so that a test can draw something and then look at what
 * arrived. Parts, silhouettes and writing go into one list in drawing order, while triangles only
 * widen a rectangle. The fade that is set when a call arrives is multiplied into its recorded
 * alpha. Clips and views are ignored, so places stay as the caller gave them.
 */
#pragma once
// Records what is drawn instead of drawing it.

#include "engine/render/DrawList.h"

class DrawRecorder : public DrawList {
public:
    struct Call {
        std::string name;  // the part's name; silhouettes have a "~" in front
        Matrix4 place;
        Color color;
    };
    std::vector<Call> calls;
    Rect loose = Rect::Nothing();  // bounds of all that Triangles has drawn

    // The names of the parts in drawing order, without their shadows.
    std::string Parts() const {
        std::string names;
        for (const Call& call : calls)
            if (call.name[0] != '~') names += call.name + " ";
        return names;
    }
    // Returns the first match in drawing order, or null. The pointer goes into the vector, so it's
    // invalid once more calls are recorded.
    const Call* Find(std::string_view name) const {
        for (const Call& call : calls)
            if (call.name == name) return &call;
        return nullptr;
    }

    void Part(const Art& art, int part, const Matrix4& place, Color tint) override {
        calls.push_back({NameOf(art, part), place, Faded(tint)});
    }
    // Makes one entry for the part itself; the poses of its children aren't recorded.
    void PartWithChildren(const Art& art, int part, const Matrix4& place, Color tint,
                          std::span<const PartPose>) override {
        calls.push_back({NameOf(art, part), place, Faded(tint)});
    }
    void Silhouette(const Art& art, int part, const Matrix4& place, Color color,
                    std::span<const int>) override {
        calls.push_back({"~" + NameOf(art, part), place, Faded(color)});
    }
    void Triangles(std::span<const ArtVertex> corners, std::span<const std::uint32_t> indices,
                   const Matrix4& place, Color) override {
        for (std::uint32_t i : indices) loose.Add(Vector2(place * Vector4(corners[i].position, 0, 1)));
    }
    void Glyphs(std::span<const GlyphVertex>, const Matrix4& place, Color tint, const TextureRef&) override {
        calls.push_back({"writing", place, Faded(tint)});
    }
    void Clip(const Rect&) override {}
    // Fades don't nest: a second one replaces the first, and EndFade always goes back to 1.
    void BeginFade(float alpha) override { fade = alpha; }
    void EndFade() override { fade = 1; }
    void View(const Matrix4&) override {}
    Matrix4 ToPixels(const Matrix4& place) const override { return place; }

private:
    // An alpha of 0.8 within a fade of 0.5 is recorded as 0.4.
    Color Faded(const Color& color) const { return color.WithAlpha(color.a * fade); }
    static std::string NameOf(const Art& art, int part) {
        // Part 0 or a negative number stands for the art itself and gives its path.
        return part > 0 ? art.Parts()[std::size_t(part)].name : art.Path();
    }
    float fade = 1;
};
