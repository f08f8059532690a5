#pragma once
// Keeps all enabled renderers and cameras of the world, and draws them in the right order.

#include "engine/render/Renderer.h"

class RenderScene {
public:
    static void Add(Renderer& renderer);
    static void Remove(Renderer& renderer);
    static void Add(Camera& camera);
    static void Remove(Camera& camera);
    static Camera* MainCamera();

    static void Draw(DrawList& list, Vector2 screenSize);  // draws nothing if there is no camera
};
