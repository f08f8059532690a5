#pragma once
// A short, smooth trail behind a flying object. The code that moves the object must also call UpdateTrail.

#include "engine/render/Renderer.h"

class TrailVertex : public Component {
public:
    FIELDS(TrailVertex, Component, trail, trailTime, offsetTrail, sortingLayerName)

    void InitTrail(const Ref<SceneObject>& parent) { InitTrail(parent, offsetTrail); }
    void InitTrail(const Ref<SceneObject>& parent, Vector3 offset);
    void UpdateTrail(float deltaTime, bool isAddVertex);  // isAddVertex: adds the current position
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
