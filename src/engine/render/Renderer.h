#pragma once
// What can be seen in the world. Draw order: sorting layer, then order, then depth (far first), then
// creation. Sorting layers, back to front, stand in assets/settings/SortingLayers.json.

#include "engine/render/Art.h"
#include "engine/scene/Scene.h"

class DrawList;

class Renderer : public Component {
public:
    FIELDS(Renderer, Component, sortingLayer, order, tint, flipped)

    const std::string& SortingLayer() const { return sortingLayer; }
    void SetSortingLayer(std::string layer);
    int Order() const { return order; }
    void SetOrder(int newOrder) { order = newOrder; }
    Color Tint() const { return tint; }  // all colours are multiplied by it
    void SetTint(Color color) { tint = color; }
    bool IsFlipped() const { return flipped; }  // mirrored about its own y axis
    void SetFlipped(bool flip) { flipped = flip; }

    // Around all that it shows, in the world; also without a screen. Of a picture or a skeleton that shows
    // nothing its place alone, of others Nothing().
    virtual Rect Bounds() const = 0;
    virtual void Draw(DrawList& list) const = 0;

    // Drawing lies between the last two physics steps. The places of objects are seen to (ShownPlace); what
    // has a pose of its own keeps the last two that it was told to remember, once in each frame that had
    // steps, after all hooks, and draws itself at StepBlend() between them.
    virtual void RememberPose() {}

    // Somebody else draws it from now on: a puppet that holds it, an element of the canvas. Null, or when
    // that one is gone: it is drawn by itself again.
    void DrawBy(const Ref<Component>& other) { drawnBy = other; }
    bool IsDrawnByOther() const { return bool(drawnBy); }
    const Ref<Component>& DrawnBy() const { return drawnBy; }

    Renderer();
    void OnEnable() override;
    void OnDisable() override;

    static int SortingLayerIndex(const std::string& layer);
    static void SetSortingLayerBelow(SceneObject& object, const std::string& layer);
    static void SetOrderBelow(SceneObject& object, int order);

    // Where its object is drawn in this frame, `flipped` included; for Draw alone.
    Matrix4 ShownPlace() const;
    static float StepBlend();  // 0: the remembered pose before the last, 1: the last

protected:
    std::string sortingLayer = "Default";
    int order = 0;
    Color tint;
    bool flipped = false;

private:
    friend class Stage;
    int sortingIndex = -1;
    unsigned long created;
    Ref<Component> drawnBy;
};

// One drawing, or one part of it, which then stands with its joint on the object.
class Picture : public Renderer {
public:
    FIELDS(Picture, Renderer, art, part, shadow, sheet, size)
    Rect Bounds() const override;
    void Draw(DrawList& list) const override;

    Ref<Art> Drawing() const;
    void SetDrawing(const Ref<Art>& drawing, std::string partName = "");
    void SetArt(std::string path, std::string partName = "");
    const std::string& ArtPath() const { return art; }
    // Shows or hides a named group inside it, or turns it about its joint (degrees, from where it is at
    // rest).
    void ShowPart(std::string_view name, bool show);
    void TurnPart(std::string_view name, float angle);
    void MovePart(std::string_view name, Vector2 by);  // from where it is at rest, in its drawing's units
    void SetShadow(bool on) { shadow = on; }
    // A sheet of a place: it covers its drawing's whole area, nothing sticks out of it, and its shadow is the
    // raised one.
    void SetSheet(bool on);

private:
    struct PartChange {
        std::string name;
        bool isShown;
        float angle = 0;
        Vector2 by{0};
    };
    PartChange& Change(std::string_view name);
    int PartIndex(const Art& drawn) const;
    Matrix4 PlaceInObject(const Art& drawn, int index) const;

    std::string art, part;
    bool shadow = true, sheet = false;
    Vector2 size{0};  // of the drawing's whole area; 0: as drawn
    mutable Ref<Art> drawing;
    std::vector<PartChange> changes;
    std::size_t lastChanged = 0;  // in there
};

// A string between two points or through several.
class LineRenderer : public Renderer {
public:
    FIELDS(LineRenderer, Renderer, points, width, endWidth)
    Rect Bounds() const override;
    void Draw(DrawList& list) const override;
    std::vector<Vector3> points;  // in the world
    float width = 2, endWidth = 2;
};

// What a moving thing leaves behind it: a strip that narrows and goes with its age.
class Trail : public Renderer {
public:
    FIELDS(Trail, Renderer, time, width, endWidth, endTint, edge, edgeTint, isEmitting)
    Rect Bounds() const override;
    void Draw(DrawList& list) const override;
    void OnEnable() override;
    void OnAfterFrame() override;
    void Clear();
    float time = 0.3f;  // seconds that a point stays
    float width = 8, endWidth = 0;
    Color endTint{1, 1, 1, 0};
    float edge = 0;  // on both sides, in a colour of its own
    Color edgeTint{1, 1, 1, 1};
    bool isEmitting = true;

private:
    struct Point {
        Vector3 place;
        double born;
    };
    std::vector<Point> trail;
};

// Writing in the world; see TextStyle in engine/render/Text.h.
class WorldText : public Renderer {
public:
    FIELDS(WorldText, Renderer, text, size, rim, figures)
    Rect Bounds() const override;
    void Draw(DrawList& list) const override;
    std::string text;
    float size = 40;
    std::string rim;       // an ink around the letters, or none
    bool figures = false;  // in the cut-out alphabet

private:
    struct TextStyle Style() const;
};

// The orthographic camera of the world: the last one that was enabled. One with `canvas` set only answers for
// the canvas, whose world has 0, 0 in the middle of the screen.
class Camera : public Component {
public:
    FIELDS(Camera, Component, orthographicSize, background, canvas)
    float OrthographicSize() const { return orthographicSize; }  // half of the visible height
    void SetOrthographicSize(float size) { orthographicSize = size; }
    // Its picture takes so much of the screen's height, in the middle; the rest is black.
    void SetBand(float share) { band = std::clamp(share, 0.001f, 1.f); }
    Rect Band() const;  // on the screen
    Rect VisibleArea() const;
    // Virtual pixels of the screen, from the bottom left.
    Vector3 WorldToScreen(Vector3 world) const;
    Vector3 ScreenToWorld(Vector3 screen) const;
    static Ref<Camera> Main();
    void OnEnable() override;
    void OnDisable() override;
    Color background{0.06f, 0.23f, 0.3f, 1};

private:
    float orthographicSize = 540, band = 1;
    bool canvas = false;
};
