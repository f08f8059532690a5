/*
 * Derives the turn and shift of each part from the time alone, keeping no state between calls.
 */
#include "engine/render/PartMotion.h"

#include "engine/render/Renderer.h"

void MoveParts(Picture& drawing, const std::vector<PartMotion>& motions, float time) {
    for (const PartMotion& motion : motions) {
        float wave = 0;
        if (motion.swing != 0 || motion.sway != Vector2(0)) {
            const float rounds = time / (motion.period + motion.rest) + motion.phase;
            // Exceeds 1 during the pause, where the cap below holds the wave at 0: with period 2
            // and rest 1, from two thirds of a round on.
            const float at = (rounds - std::floor(rounds)) * (1 + motion.rest / motion.period);
            const float angle = 2 * PI * std::min(at, 1.f);
            wave = motion.rest > 0 ? (1 - std::cos(angle)) / 2 : std::sin(angle);
        }
        if (motion.turn != 0 || motion.swing != 0)
            drawing.TurnPart(motion.part, motion.turn * time + motion.swing * wave);
        if (motion.sway != Vector2(0)) drawing.MovePart(motion.part, motion.sway * wave);
    }
}
