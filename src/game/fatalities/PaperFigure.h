/*
 * Gives derived scenes a fall in one piece, which they await with the side to fall to, 1 for right
 * or -1 for left.
 */
#pragma once
// Scenes in which the victim falls over in one piece, like a paper figure.

#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

class FatalityPaperFigure : public FatalityBase {
    FIELDS(FatalityPaperFigure, FatalityBase)
protected:
    Routine FallFlat(float side) {
        constexpr float STIFFENS = 0.15f, SECONDS = 0.45f, SLIP = 40, THICK = 48;
        Ref<SceneObject> him = &Victim().Object();
        LookAt({});
        Victim().StartFaceKOAnimation();
        Cheer();
        co_await Seconds(STIFFENS);
        // Stops the animation, so that he tips over stiffly in the pose he has reached.
        Manager().CharacterAnimation()->speed = 0;
        const Vector3 place = FloorAt(him->Position().x + side * SLIP) + Vector3(0, THICK, 0);
        // Not awaited: slide and turn share duration and ease, so both end together.
        StartRoutine(MoveTo(him, place, SECONDS, Ease::InQuad));
        co_await Turn(him, -side * 90, SECONDS, Ease::InQuad);
        Sounds::PlayAudioWithKey("weapon_ground_paper");
        Effect("effects/Dust", place);
        Shake(0.15f, 7);
    }
};
