/*
 * Collects recent positions of the object, smooths them and copies them to a line renderer. Points
 * age and the line changes only during UpdateTrail.
 */
#include "game/world/TrailVertex.h"

#include "engine/core/Clock.h"
#include "engine/scene/Resources.h"

REGISTER(TrailVertex)

void TrailVertex::InitTrail(const Ref<SceneObject>& parent, Vector3 offset) {
    Object().SetParent(parent);
    Object().SetLocalPosition(offset);
    if (trail && !sortingLayerName.empty()) trail->SetSortingLayer(sortingLayerName);
}

void TrailVertex::UpdateTrail(float, bool isAddVertex) {
    if (!trail) return;
    const double now = Clock::GameTime();
    std::erase_if(vertices, [&](const Vertex& vertex) { return now - vertex.time > trailTime; });
    if (isAddVertex) vertices.insert(vertices.begin(), {Position(), now});
    // Works in place from the newest point, so each mean uses a neighbour that is already
    // smoothed: 0, 6, 2, 8 becomes 0, 1, 4.5, 8. Both ends stay put. The condition adds to i
    // because subtracting from the size of an empty list would wrap around.
    for (std::size_t i = 1; i + 1 < vertices.size(); ++i)
        vertices[i].point = (vertices[i - 1].point + vertices[i + 1].point) / 2.f;
    trail->points.clear();
    for (const Vertex& vertex : vertices) trail->points.push_back(vertex.point);
}

void TrailVertex::SetWidthTrail(float start, float end) {
    if (!trail) return;
    trail->width = start;
    trail->endWidth = end;
}
