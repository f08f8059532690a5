// The hand that tutorials point with. It nods at something, or shows a drag that ends at its own position.

#include "engine/core/Clock.h"
#include "engine/core/Curve.h"
#include "engine/scene/Resources.h"
#include "engine/ui/Element.h"

class PointingHand : public DrawOffset {
public:
    FIELDS(PointingHand, DrawOffset, pullFrom)
    Vector2 Shift() const override;

private:
    Vector2 pullFrom{0};  // start of the drag, relative to the hand, in its parent's space; 0: it nods
};

REGISTER(PointingHand)

// Moves in real time, as the game is often paused meanwhile.
Vector2 PointingHand::Shift() const {
    constexpr float NOD = 12, NODS_PER_SECOND = 2;                            // pixels
    constexpr float TOUCH = 0.35f, PULL = 0.8f, AIM = 0.55f, RETURN = 0.35f;  // seconds
    const double time = Clock::RealTime();
    if (pullFrom == Vector2(0)) {
        const float near = 0.5f - 0.5f * float(std::cos(time * NODS_PER_SECOND * 2 * PI));
        return Vector2(Object().Up()) * NOD * near;
    }
    const float t = float(std::fmod(time, TOUCH + PULL + AIM + RETURN));
    float pulled = 1;
    if (t < TOUCH + PULL)
        pulled = Eased(Ease::InOutSine, std::max(0.f, (t - TOUCH) / PULL));
    else if (t > TOUCH + PULL + AIM)
        pulled = 1 - Eased(Ease::InOutSine, (t - TOUCH - PULL - AIM) / RETURN);
    return Vector2(Object().Parent()->DirectionToWorld(Vector3(pullFrom, 0))) * (1 - pulled);
}
