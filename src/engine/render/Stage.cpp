/*
 * Keeps lists of renderers and cameras, and draws the renderers from back to front as the camera
 * added last sees them. Draw first collects and sorts entries, then draws them with the camera's
 * view, and finally covers the edges with bars. The lists don't own their objects, so these must
 * be removed before they are destroyed.
 */
#include "engine/render/Stage.h"

#include "engine/render/DrawList.h"
#include "engine/render/Smoothing.h"

namespace {

std::vector<Renderer*> renderers;
std::vector<Camera*> cameras;

// From the world to virtual pixels of the screen.
Matrix4 ViewOf(Camera& camera, Vector2 screenSize) {
    // Virtual pixels per unit of the world: a band 600 high and a zoom of 5 give 600 / 2 / 5 = 60.
    float scale = camera.Band().Size().y / 2 / Smoothing::ZoomOf(camera);
    Matrix4 place = Smoothing::PlaceOf(camera.Object());
    Vector2 right = Normalized(Vector2(place[0]));
    Matrix4 view(1);
    view[0] = {right.x * scale, -right.y * scale, 0, 0};
    view[1] = {right.y * scale, right.x * scale, 0, 0};
    // The camera's position after rotation and scaling. Subtracting it from half the screen size
    // puts the camera at the centre of the screen.
    Vector4 eye = view * Vector4(Vector2(place[3]), 0, 0);
    view[3] = {screenSize.x / 2 - eye.x, screenSize.y / 2 - eye.y, 0, 1};
    return view;
}

// The black bars above and below the view (see Camera::SetBand).
void DrawBars(DrawList& list, const Rect& band, Vector2 screen) {
    const std::uint32_t black = PackColor({0, 0, 0, 1}), triangles[] = {0, 1, 2, 0, 2, 3};
    for (auto [low, high] : {std::pair(0.f, band.min.y), {band.max.y, screen.y}}) {
        const ArtVertex corners[] = {
            {{0, low}, black}, {{screen.x, low}, black}, {{screen.x, high}, black}, {{0, high}, black}};
        if (low < high) list.Triangles(corners, triangles);
    }
}

}  // namespace

void Stage::Add(Renderer& renderer) {
    renderers.push_back(&renderer);
}

void Stage::Remove(Renderer& renderer) {
    std::erase(renderers, &renderer);
}

void Stage::Add(Camera& camera) {
    cameras.push_back(&camera);
}

void Stage::Remove(Camera& camera) {
    std::erase(cameras, &camera);
}

Camera* Stage::MainCamera() {
    return cameras.empty() ? nullptr : cameras.back();
}

void Stage::Draw(DrawList& list, Vector2 screenSize) {
    Smoothing::Begin();
    if (cameras.empty()) return;

    struct Entry {
        int layer, order;
        float nearness;
        unsigned long created;
        Renderer* renderer;
        // A larger z is further back: z = 5 gives a nearness of -5 and is drawn before z = 0.
        // `created` settles ties, as std::sort may reorder equal entries.
        auto Key() const { return std::tie(layer, order, nearness, created); }
        bool operator<(const Entry& other) const { return Key() < other.Key(); }
    };
    static std::vector<Entry> entries;
    entries.clear();
    for (Renderer* renderer : renderers) {
        const Matrix4& place = Smoothing::PlaceOf(renderer->Object());
        // Must come before the check below, so that renderers drawn by others remember their pose
        // too.
        if (Smoothing::HasStepped()) renderer->RememberPose();
        if (renderer->IsDrawnByOther()) continue;
        if (renderer->sortingIndex < 0)
            renderer->sortingIndex = Renderer::SortingLayerIndex(renderer->sortingLayer);
        entries.push_back(
            {renderer->sortingIndex, renderer->order, -place[3].z, renderer->created, renderer});
    }
    std::sort(entries.begin(), entries.end());

    list.View(ViewOf(*cameras.back(), screenSize));
    for (const Entry& entry : entries) Guarded(entry.renderer->Name(), [&] { entry.renderer->Draw(list); });
    // The bars are in screen coordinates, and come last to cover what reaches beyond the band.
    list.View(Matrix4(1));
    DrawBars(list, cameras.back()->Band(), screenSize);
}
