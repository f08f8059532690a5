#include "engine/host/Host.h"
#include "engine/render/DrawList.h"
#include "engine/render/Renderer.h"
#include "game/world/CameraController.h"

// Draws the ground of a location a second time, in front of the fighters, starting a little below the top of
// the grass. This hides what is stuck in the ground or sinks into it. The dark overlay of a finishing scene
// darkens it, too.
class GroundFront : public Renderer {
public:
    FIELDS(GroundFront, Renderer)
    Rect Bounds() const override { return Rect::Nothing(); }

    void Draw(DrawList& list) const override {
        constexpr float BELOW_GRASS = 9;
        Ref<Camera> camera = Camera::Main();
        if (!camera || !Object().Parent()) return;
        const float top = camera->WorldToScreen({0, Position().y - BELOW_GRASS, 0}).y;
        if (top <= 0) return;
        list.Clip({{0, 0}, {Host::ScreenSize().x, top}});
        for (const char* layer : {"ground", "buried"})
            if (Ref<SceneObject> parent = Object().Parent()->Find(layer)) DrawBelow(*parent, list);
        if (Ref<CameraController> stage = camera->Object().GetAbove<CameraController>())
            for (const Ref<Renderer>& renderer : stage->Object().GetAllBelow<Renderer>())
                if (renderer->SortingLayer() == "FatalityDim") renderer->Draw(list);
        list.Clip(Rect::Nothing());
    }

private:
    static void DrawBelow(SceneObject& parent, DrawList& list) {
        for (const Ref<Renderer>& renderer : parent.GetAllBelow<Renderer>()) renderer->Draw(list);
    }
};

REGISTER(GroundFront)
