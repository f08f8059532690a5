// What moves within a sheet of a place: sails turn, wings beat, boats rock.

#include "engine/core/Random.h"
#include "engine/render/Renderer.h"
#include "game/world/Location.h"

// One named part of the drawing. It turns all the time, or swings and sways to and fro about where it rests.
// With a pause between its rounds it only goes out and back.
struct PartMotion {
    RECORD(PartMotion, part, turn, swing, sway, period, rest, phase)
    std::string part;
    float turn = 0;              // degrees a second
    float swing = 0;             // degrees to either side
    Vector2 sway{0};             // units to either side
    float period = 2, rest = 0;  // seconds of a round, and of the pause after it
    float phase = 0;             // share of both

    float Wave(float time) const {
        const float at = std::fmod(time + phase * (period + rest), period + rest);
        const float angle = ToRadians(360 * std::min(at / period, 1.f));
        return rest > 0 ? (1 - std::cos(angle)) / 2 : std::sin(angle);
    }
};

class EnvironmentParts : public EnvironmentObject {
public:
    FIELDS(EnvironmentParts, EnvironmentObject, motions)
    void StartEnvironment() override;
    void UpdateEnvironment(float deltaTime) override;

private:
    std::vector<PartMotion> motions;
    float time = 0;
};

REGISTER(EnvironmentParts)

// Each layer begins at another moment, or neighbours would move in step.
void EnvironmentParts::StartEnvironment() {
    time = LooksRandom().Number(0, 60);
}

void EnvironmentParts::UpdateEnvironment(float deltaTime) {
    time += deltaTime;
    Ref<Picture> sheet = Get<Picture>();
    for (const PartMotion& motion : motions) {
        const float wave = motion.Wave(time);
        if (motion.turn != 0 || motion.swing != 0)
            sheet->TurnPart(motion.part, motion.turn * time + motion.swing * wave);
        if (motion.sway != Vector2(0)) sheet->MovePart(motion.part, motion.sway * wave);
    }
}
