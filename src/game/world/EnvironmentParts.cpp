#include "game/world/EnvironmentParts.h"

#include "engine/core/Random.h"
#include "engine/render/Renderer.h"

REGISTER(EnvironmentParts)

// Sheets that lie side by side don't move in step.
void EnvironmentParts::StartEnvironment() {
    time = LooksRandom().Number(0, 60);
}

void EnvironmentParts::UpdateEnvironment(float deltaTime) {
    time += deltaTime;
    Ref<Picture> sheet = Get<Picture>();
    for (const PartMotion& motion : motions) {
        const float wave = std::sin(ToRadians(360 * (time / motion.period + motion.phase)));
        if (motion.turn != 0 || motion.swing != 0)
            sheet->TurnPart(motion.part, motion.turn * time + motion.swing * wave);
        if (motion.sway != Vector2(0)) sheet->MovePart(motion.part, motion.sway * wave);
    }
}
