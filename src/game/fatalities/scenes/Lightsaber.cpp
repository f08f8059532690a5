/*
 * Moves two props, the weapon as a sign and a ghost, through a fixed series of moves and waits in
 * LastWord. Moves that are started without waiting run alongside the next awaited one, which is
 * how the sign turns while it travels. Angles steer the sign's tip: 0 is right, 90 up, 180 left.
 * Without the weapon or the ghost, the scene stops there.
 */
#include "game/fatalities/LastWord.h"

// The thrown weapon is an exit sign. It shows the victim's ghost the way out. No, not that way: up. Then it
// points at the winner.
class FatalityLightsaber : public FatalityLastWord {
    FIELDS(FatalityLightsaber, FatalityLastWord, ghostBlueprint)
protected:
    Routine LastWord(CollisionInfo hit) override {
        constexpr float SIZE = 1.7f, LARGE = 1.4f, HEIGHT = 190, RISES = 0.5f, POINTS = 0.5f, TURNS = 0.2f,
                        GETS_OUT = 0.4f, CONSIDERS = 0.4f, SKY = 700, LEAVES = 1.1f, SEES_OFF = 0.35f,
                        GOES = 1, NEAR = 250, CHEST = 85;
        Ref<SceneObject> sign = WeaponProp(hit);
        if (!sign) co_return;
        const Vector3 place = Remains() + Vector3(-away * 60, HEIGHT, 0);
        sign->SetLocalScale(sign->LocalScale() * SIZE);
        StartRoutine(PointTipTo(sign, away > 0 ? 0 : 180, RISES));
        co_await MoveTo(sign, place, RISES);
        co_await Flicker(sign);
        // The ghost appears on the side that the sign points to, and then drifts further that way.
        Ref<SceneObject> ghost = BringProp(ghostBlueprint, Remains() + Vector3(away * 60, 20, 0), away < 0);
        if (!ghost) co_return;
        ghost->SetLocalScale(ghost->LocalScale() * LARGE);
        Unfold(ghost);
        Sounds::PlayAudioWithKey("magic_skull_fatality_ghost");
        co_await MoveTo(ghost, ghost->Position() + Vector3(away * 70, 60, 0), GETS_OUT);
        co_await Seconds(POINTS);
        co_await PointTipTo(sign, 90, TURNS, Ease::OutBack);
        co_await Flicker(sign);
        co_await Seconds(CONSIDERS);
        // Not awaited: the sign sets off for the winner after 0.35 seconds, while the ghost is
        // still rising.
        StartRoutine(MoveTo(ghost, ghost->Position() + Vector3(0, SKY, 0), LEAVES, Ease::InQuad));
        EndSoon();
        co_await Seconds(SEES_OFF);
        const Vector3 winnerPosition = PositionInView(0),
                      beside = PositionInView(NEAR) + Vector3(0, CHEST, 0);
        // Points from the sign's new place back to the winner: if it ends up on the left of the
        // winner, the tip turns right.
        StartRoutine(PointTipTo(sign, beside.x < winnerPosition.x ? 0 : 180, GOES));
        co_await MoveTo(sign, beside, GOES);
    }

private:
    Routine Flicker(Ref<SceneObject> sign) {
        constexpr float BLINK = 0.07f;
        Sounds::PlayAudioWithKey("lightsaber_off");
        // Has to end with true, or the sign would stay hidden. One flicker takes 4 * 0.07 = 0.28
        // seconds.
        for (bool isOn : {false, true, false, true}) {
            sign->SetActive(isOn);
            co_await Seconds(BLINK);
        }
    }
    Ref<SceneObject> ghostBlueprint;
};
REGISTER(FatalityLightsaber)
