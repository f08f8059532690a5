#pragma once
// All that can be seen in the world, and the order in which it is drawn.

#include "engine/render/Renderer.h"

class Stage {
public:
    static void Add(Renderer& renderer);
    static void Remove(Renderer& renderer);
    static void Add(Camera& camera);
    static void Remove(Camera& camera);
    static Camera* MainCamera();

    static void Draw(DrawList& list, Vector2 screenSize);  // nothing without a camera
};

// The shadows of a place's sheets: how far up they are raised, in units, and how dark they are.
inline constexpr std::pair<float, float> SHEET_SHADOWS[] = {{15.f, 0.05f}, {9.f, 0.06f}, {4.f, 0.08f}};
