/*
 * Runs the whole scene as one coroutine: Play awaits the beats in turn, while moves and sounds
 * that should overlap are started with StartRoutine or After and not awaited. LineUpParts cuts out
 * the limbs and the head and returns them in the order in which they stand. FallInARow depends on
 * that order: it takes the last entry as the head and tips the others towards it.
 */
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// The knife dices the victim and serves him on a board, in order of size. It would have been a still life,
// but the pieces fall like dominoes.
class FatalityBigKnife : public FatalityBase {
    FIELDS(FatalityBigKnife, FatalityBase, boardBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float HEIGHT = 440, REELS = 0.35f, BETWEEN = 0.07f, LANDS = 0.35f, BRISK = 1.4f;
        constexpr float WIDE = 265, CLOSER = 330, MIDDLE = 35;
        constexpr int CUTS = 5;
        PlayDrum();
        Frame(HEIGHT);
        co_await Seconds(REELS);
        Ref<SceneObject> knife = TakeWeapon(hit);
        for (int cut = 0; cut < CUTS; ++cut) {
            // Even cuts go to the left and odd ones to the right, 25 units lower each time: (-90,
            // 190), (90, 165), (-90, 140), (90, 115), (-90, 90). The turn isn't awaited, so it
            // runs during the move, which takes equally long.
            const Vector3 place = Floor(cut % 2 ? 90 : -90) + Vector3(0, 190 - 25 * cut, 0);
            StartRoutine(PointTipTo(knife, cut % 2 ? 180 : 0, BETWEEN, Ease::Linear));
            co_await MoveTo(knife, place, BETWEEN, Ease::Linear);
            Sounds::PlayAudioWithKey("weapon_hit_blade");
            Shake(BETWEEN, 6);
        }
        StartRoutine(Toss(knife, Floor(-WIDE) + Vector3(0, 100, 0), 80, TurnsTo(knife, -90), LANDS));
        After(LANDS, [this] {
            Sounds::PlayAudioWithKey("weapon_ground_pierce");
            Shake(0.2f, 8);
        });
        Manager().CharacterAnimation()->speed = BRISK;
        // The length that PlayDeath returns is divided by the speed set above: a length of 1.4 is
        // waited out in 1 second.
        co_await Seconds(PlayDeath("look_down") / BRISK);  // he looks down, puzzled: he seems unhurt
        Unfold(LeaveProp(boardBlueprint, Floor()));
        Sounds::PlayAudioWithKey("fatality_rip");
        const std::vector<Ref<SceneObject>> row = LineUpParts(LANDS);
        co_await Seconds(LANDS);
        Sounds::PlayAudioWithKey("weapon_ground_wood");
        Cheer();
        Frame(CLOSER, MIDDLE);
        co_await Seconds(LANDS);
        co_await FallInARow(row);
    }

private:
    // Lines up his parts on the board, joints on top. The pictures of limbs are horizontal, so they are
    // turned upright.
    std::vector<Ref<SceneObject>> LineUpParts(float seconds) {
        std::vector<Ref<SceneObject>> row;
        constexpr float STEP = 47, FIRST = -208, LARGE = 1.25f, BOARD = 24, JUMP = 60, NECK = 4;
        float x = FIRST;
        for (const char* part :
             {"forearm_l", "forearm_r", "arm_l", "arm_r", "shin_l", "shin_r", "thigh_l", "thigh_r"}) {
            Ref<SceneObject> piece = CutOut(part, true);
            // A missing piece doesn't advance x, so the row closes up without a gap. With all
            // eight, x runs from -208 to 121, and the head lands at 168 + 23.5 = 191.5.
            if (!piece) continue;
            piece->SetLocalScale(piece->LocalScale() * LARGE);
            // Measured after the scaling and before the turn: the width is the later height only
            // while the picture still lies flat.
            const float length = HeightWhenUpright(piece);
            piece->SetAngle(-90);
            StartRoutine(Toss(piece, Floor(x) + Vector3(0, BOARD + length, 0), JUMP, 0, seconds));
            row.push_back(piece);
            x += STEP;
        }
        Ref<SceneObject> head = CutOut("head");
        HideBody();
        StartRoutine(Toss(head, Floor(x + STEP / 2) + Vector3(0, BOARD + NECK, 0), JUMP, 0, seconds));
        // Pushed even if it is null, because FallInARow pops the last entry as the head.
        row.push_back(head);
        return row;
    }
    // Each piece falls against the next one, and the last one against his head.
    Routine FallInARow(std::vector<Ref<SceneObject>> row) {
        constexpr float LEAN = 62, SECONDS = 0.16f, NEXT = 0.09f, WOBBLES = 0.3f, CHEEK = 30;
        Ref<SceneObject> head = row.back();
        row.pop_back();
        for (const Ref<SceneObject>& piece : row) {
            const float length = ChinHeight(piece), angle = ToRadians(LEAN);
            const Vector3 foot = piece->Position() - Vector3(0, length, 0);
            // The piece tips about its foot: with length 100, the pivot ends 88 to the right of
            // the foot and 47 above it.
            const Vector3 leans = foot + length * Vector3(std::sin(angle), std::cos(angle), 0);
            StartRoutine(Toss(piece, leans, 0, -LEAN / 360, SECONDS));
            Sounds::PlayAudioWithKey("weapon_hit_wood", 0.6f);
            // Shorter than the fall of 0.16 seconds, so the next piece starts before this one has
            // come to rest.
            co_await Seconds(NEXT);
        }
        if (!head) co_return;
        co_await Seconds(WOBBLES);  // only the head still stands
        EndSoon();
        co_await Toss(head, head->Position() + Vector3(CHEEK, CHEEK, 0), 0, -0.25f, 2 * SECONDS);
        Sounds::PlayAudioWithKey("weapon_ground_soft");
        Shake(0.1f, 5);
    }
    static float HeightWhenUpright(const Ref<SceneObject>& limb) {
        Ref<Picture> drawn = limb->Get<Picture>();
        const Rect area = drawn ? drawn->Bounds() : Rect();
        // The edge farther from the pivot counts: a pivot at 100 with edges at 90 and 150 gives
        // 50.
        return std::abs(area.max.x - limb->Position().x) > std::abs(area.min.x - limb->Position().x)
                   ? std::abs(area.max.x - limb->Position().x)
                   : std::abs(area.min.x - limb->Position().x);
    }
    Ref<SceneObject> boardBlueprint;
};
REGISTER(FatalityBigKnife)
