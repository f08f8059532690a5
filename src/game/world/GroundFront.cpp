#include "engine/host/Host.h"
#include "engine/render/DrawList.h"
#include "engine/render/Renderer.h"
#include "game/world/CameraController.h"

// Draws the ground of a location a second time, in front of the fighters, from a little below the top of the
// grass: so it hides what sticks or sinks in it. The dark overlay of a finishing scene darkens it, too.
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
            if (Ref<SceneObject> sheets = Object().Parent()->Find(layer)) DrawBelow(*sheets, list);
        if (Ref<CameraController> stage = camera->Object().GetAbove<CameraController>())
            for (const Ref<Renderer>& sheet : stage->Object().GetAllBelow<Renderer>())
                if (sheet->SortingLayer() == "FatalityDim") sheet->Draw(list);
        list.Clip(Rect::Nothing());
    }

private:
    static void DrawBelow(SceneObject& sheets, DrawList& list) {
        for (const Ref<Renderer>& sheet : sheets.GetAllBelow<Renderer>()) sheet->Draw(list);
    }
};

REGISTER(GroundFront)
