#pragma once
// A short, soft trail behind something that flies. Whoever moves that also steps the trail.

#include "engine/render/Renderer.h"

class TrailVertex : public Component {
public:
    FIELDS(TrailVertex, Component, trail, trailTime, offsetTrail, sortingLayerName)

    void InitTrail(const Ref<SceneObject>& parent) { InitTrail(parent, offsetTrail); }
    void InitTrail(const Ref<SceneObject>& parent, Vector3 offset);
    void UpdateTrail(float deltaTime, bool isAddVertex);  // with or without a new point
    void SetWidthTrail(float start, float end);

private:
    struct Vertex {
        Vector3 point;
        double time;  // game seconds, when it was added
    };
    std::vector<Vertex> vertices;  // the newest first
    Ref<LineRenderer> trail;
    float trailTime = 0.1f;  // seconds that a point stays
    Vector3 offsetTrail{0};  // from the parent
    std::string sortingLayerName;
};
