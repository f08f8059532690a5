#pragma once
// Base of everything that is drawn in the world. Draw order: sorting layer, then order, then depth (far
// first), then creation. The sorting layers are listed in assets/settings/SortingLayers.json, back to front.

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

    // World-space bounding box of what it shows; also works without a display. If it shows nothing: an empty
    // box at its position for pictures and skeletons, Rect::Nothing() for others.
    virtual Rect Bounds() const = 0;
    virtual void Draw(DrawList& list) const = 0;

    // Called in each frame that had physics steps. A renderer with a pose of its own, such as a skeleton,
    // saves it here, and draws a blend of the last two poses (see InterpolationFactor).
    virtual void RememberPose() {}

    // Lets another component draw this renderer: a skeleton that holds it, or an element of the canvas. With
    // null, or once that component is destroyed, the scene draws it again.
    void SetDrawnBy(const Ref<Component>& other) { drawnBy = other; }
    bool IsDrawnByOther() const { return bool(drawnBy); }
    const Ref<Component>& DrawnBy() const { return drawnBy; }

    Renderer();
    void OnEnable() override;
    void OnDisable() override;

    static int SortingLayerIndex(const std::string& layer);
    static void SetSortingLayerRecursively(SceneObject& object, const std::string& layer);
    static void SetOrderRecursively(SceneObject& object, int order);

    // The interpolated transform with which it is drawn in this frame, `flipped` included. Only call it in
    // Draw.
    Matrix4 InterpolatedTransform() const;
    static float InterpolationFactor();  // 0: the remembered pose before the last one, 1: the last one

protected:
    std::string sortingLayer = "Default";
    int order = 0;
    Color tint;
    bool flipped = false;

private:
    friend class RenderScene;
    int sortingIndex = -1;
    unsigned long creationNumber;
    Ref<Component> drawnBy;
};

// Shows a drawing, or one part of it. A part is placed with its joint on the object's position.
class Picture : public Renderer {
public:
    FIELDS(Picture, Renderer, art, part, shadow, scenery, size)
    Rect Bounds() const override;
    void Draw(DrawList& list) const override;

    Ref<Art> Drawing() const;
    void SetDrawing(const Ref<Art>& drawing, std::string partName = "");
    void SetArt(std::string path, std::string partName = "");
    const std::string& ArtPath() const { return art; }
    // Shows or hides a named part of the drawing, or rotates it about its joint (in degrees, from its rest
    // position).
    void ShowPart(std::string_view name, bool show);
    void TurnPart(std::string_view name, float angle);
    void MovePart(std::string_view name, Vector2 by);  // from its rest position, in the drawing's units
    void SetShadow(bool on) { shadow = on; }
    // For scenery layers: clips the drawing to its viewBox, which is then also its bounds, and gives it the
    // raised shadows of SCENERY_SHADOWS.
    void SetScenery(bool on);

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
    bool shadow = true, scenery = false;
    Vector2 size{0};  // to which the drawing's viewBox is scaled; 0: unscaled
    mutable Ref<Art> drawing;
    std::vector<PartChange> changes;
    std::size_t lastChanged = 0;  // index in `changes`
};

// A line through two or more points.
class LineRenderer : public Renderer {
public:
    FIELDS(LineRenderer, Renderer, points, width, endWidth)
    Rect Bounds() const override;
    void Draw(DrawList& list) const override;
    std::vector<Vector3> points;  // in the world
    float width = 2, endWidth = 2;
};

// The trail of a moving object: a strip that becomes narrower and more transparent with age.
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
    float edge = 0;  // width of the border on each side
    Color edgeTint{1, 1, 1, 1};
    bool isEmitting = true;

private:
    struct Point {
        Vector3 place;
        double born;
    };
    std::vector<Point> trail;
};

// Text in the world. For its fields, see TextStyle in engine/render/Text.h.
class WorldText : public Renderer {
public:
    FIELDS(WorldText, Renderer, text, size, rim, cutOutDigits)
    Rect Bounds() const override;
    void Draw(DrawList& list) const override;
    std::string text;
    float size = 40;
    std::string rim;            // colour of the outline, by name or as hex; "": no outline
    bool cutOutDigits = false;  // uses the cut-out digits (see TextStyle)

private:
    struct TextStyle Style() const;
};

// An orthographic camera. The world is shown by the one that was enabled last. With `canvas` set, it only
// converts coordinates of the canvas, which has 0, 0 in the middle of the screen.
class Camera : public Component {
public:
    FIELDS(Camera, Component, orthographicSize, background, canvas)
    float OrthographicSize() const { return orthographicSize; }  // half of the visible height
    void SetOrthographicSize(float size) { orthographicSize = size; }
    // How much of the screen's height the view fills, 0 to 1. It is centred between black bars.
    void SetViewportHeight(float share) { viewportHeight = std::clamp(share, 0.001f, 1.f); }
    Rect Viewport() const;  // the view's area on the screen, in virtual pixels
    Rect VisibleArea() const;
    // Screen coordinates are virtual pixels from the bottom left.
    Vector3 WorldToScreen(Vector3 world) const;
    Vector3 ScreenToWorld(Vector3 screen) const;
    static Ref<Camera> Main();
    void OnEnable() override;
    void OnDisable() override;
    Color background{0.06f, 0.23f, 0.3f, 1};

private:
    float orthographicSize = 540, viewportHeight = 1;
    bool canvas = false;
};
