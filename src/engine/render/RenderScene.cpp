/*
 * Collects the enabled renderers and cameras as plain pointers that it doesn't own, and draws a
 * frame from them. OnEnable adds and OnDisable removes, so both must stay paired. In a frame,
 * transforms and remembered poses are brought up to date first; then the renderers that no other
 * component draws are sorted and drawn through the camera added last, and the black bars go on
 * top.
 */
#include "engine/render/RenderScene.h"

#include "engine/render/DrawList.h"
#include "engine/render/Interpolation.h"

namespace {

std::vector<Renderer*> renderers;
std::vector<Camera*> cameras;

// Returns the transform from the world to virtual pixels of the screen.
Matrix4 ViewOf(Camera& camera, Vector2 screenSize) {
    // Pixels per world unit: a viewport 1080 high gives 1 at an orthographic size of 540, and 2 at
    // 270.
    float scale = camera.Viewport().Size().y / 2 / Interpolation::OrthographicSizeOf(camera);
    Matrix4 place = Interpolation::TransformOf(camera.Object());
    Vector2 right = Normalized(Vector2(place[0]));
    Matrix4 view(1);
    // Turns the world against the camera's rotation. `right` is normalized, so the camera's own
    // scale has no effect.
    view[0] = {right.x * scale, -right.y * scale, 0, 0};
    view[1] = {right.y * scale, right.x * scale, 0, 0};
    Vector4 eye = view * Vector4(Vector2(place[3]), 0, 0);
    view[3] = {screenSize.x / 2 - eye.x, screenSize.y / 2 - eye.y, 0, 1};
    return view;
}

// The black bars above and below the view (see Camera::SetViewportHeight).
void DrawBars(DrawList& list, const Rect& viewport, Vector2 screen) {
    const std::uint32_t black = PackColor({0, 0, 0, 1}), triangles[] = {0, 1, 2, 0, 2, 3};
    for (auto [low, high] : {std::pair(0.f, viewport.min.y), {viewport.max.y, screen.y}}) {
        const ArtVertex corners[] = {
            {{0, low}, black}, {{screen.x, low}, black}, {{screen.x, high}, black}, {{0, high}, black}};
        if (low < high) list.Triangles(corners, triangles);
    }
}

}  // namespace

void RenderScene::Add(Renderer& renderer) {
    renderers.push_back(&renderer);
}

void RenderScene::Remove(Renderer& renderer) {
    std::erase(renderers, &renderer);
}

void RenderScene::Add(Camera& camera) {
    cameras.push_back(&camera);
}

void RenderScene::Remove(Camera& camera) {
    std::erase(cameras, &camera);
}

Camera* RenderScene::MainCamera() {
    return cameras.empty() ? nullptr : cameras.back();
}

void RenderScene::Draw(DrawList& list, Vector2 screenSize) {
    Interpolation::Begin();
    if (cameras.empty()) return;

    struct Entry {
        int layer, order;
        float nearness;
        unsigned long creationNumber;
        Renderer* renderer;
        auto Key() const { return std::tie(layer, order, nearness, creationNumber); }
        bool operator<(const Entry& other) const { return Key() < other.Key(); }
    };
    static std::vector<Entry> entries;
    entries.clear();
    for (Renderer* renderer : renderers) {
        // Comes before the skip below, so renderers that others draw also get their transform
        // looked up and their pose remembered.
        const Matrix4& place = Interpolation::TransformOf(renderer->Object());
        if (Interpolation::HasStepped()) renderer->RememberPose();
        if (renderer->IsDrawnByOther()) continue;
        if (renderer->sortingIndex < 0)
            renderer->sortingIndex = Renderer::SortingLayerIndex(renderer->sortingLayer);
        // Depth is negated so that a greater z is drawn first: z 10 gives -10, which sorts before
        // 0. The creation number settles ties the same way in each frame.
        entries.push_back(
            {renderer->sortingIndex, renderer->order, -place[3].z, renderer->creationNumber, renderer});
    }
    std::sort(entries.begin(), entries.end());

    list.View(ViewOf(*cameras.back(), screenSize));
    for (const Entry& entry : entries) TryRun(entry.renderer->Name(), [&] { entry.renderer->Draw(list); });
    // The bars are in screen pixels, so the camera's view must be off again.
    list.View(Matrix4(1));
    DrawBars(list, cameras.back()->Viewport(), screenSize);
}
