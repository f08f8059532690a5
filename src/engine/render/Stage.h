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
