/*
 * Moves a pen about the scene and lets lines appear as if it drew them. Play takes the weapon as
 * the pen, crosses the victim out with two calls of DrawStroke, and has DrawCorrection build up a
 * figure beside him before he falls. The cross is a prop whose strokes are found by name; the
 * figure is a Picture whose parts are shown one by one. The cross is tied to the victim while he
 * moves.
 */
#include "engine/tween/Tween.h"
#include "game/fatalities/PaperFigure.h"
#include "sound/Sounds.h"

// A teacher's pen is still in the paper plane. It crosses out the victim, and draws beside him how he should
// have been. He falls over.
class FatalityPaperPlane : public FatalityPaperFigure {
    FIELDS(FatalityPaperPlane, FatalityPaperFigure, markBlueprint, correctionBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float HEIGHT = 340, ASIDE = 190, REELS = 0.3f, BETWEEN = 0.2f, COMPARES = 0.45f,
                        GLANCE = 0.6f;
        const float away = FlightSide(hit);
        BeginScene(HEIGHT);
        co_await Seconds(REELS);
        Ref<SceneObject> pen = TakeWeapon(hit), mark = LeaveProp(markBlueprint, Body()->Position());
        if (!mark) co_return;
        Pose("idle");
        for (const char* stroke : {"down", "up"}) {
            co_await DrawStroke(pen, mark->Find(stroke));
            co_await Seconds(BETWEEN);
        }
        const Ref<SceneObject> stage = mark->Parent();
        // Hangs the cross on the victim so that it goes with him when he looks down and falls. The
        // old parent is kept above and gets the cross back once he lies flat.
        mark->SetParent(&Victim().Object());
        // Waits for 0.6 of the time PlayDeath returns, then the idle pose cuts in: of 2 s, 1.2 s
        // would be seen.
        co_await Seconds(GLANCE * PlayDeath("look_down"));
        Pose("idle");
        // The drawing stands on the side opposite to his fall, so he doesn't come down on it.
        co_await DrawCorrection(pen, Floor(-away * ASIDE));
        co_await Seconds(COMPARES);
        Sounds::PlayAudioWithKey("no_money");
        co_await FallFlat(away);
        mark->SetParent(stage);
        co_await Seconds(BETWEEN);
        EndSoon();
    }

private:
    Routine DrawStroke(Ref<SceneObject> pen, Ref<SceneObject> stroke) {
        constexpr float LENGTH = 360, SECONDS = 0.18f;
        if (!stroke) co_return;
        const Vector3 size = stroke->LocalScale(), start = stroke->Position();
        const Vector3 way(Direction(stroke->Angle()) * LENGTH, 0);
        Sounds::PlayAudioWithKey("weapon_whoosh");
        stroke->SetActive(true);
        Tween::Run(stroke, SECONDS, [=](float t) {
            // Line and pen both advance evenly with t: halfway, the stroke has half its length and
            // the pen has gone 180 of 360 units. LENGTH must match the stroke's full length, or
            // the pen leaves the end of the line.
            stroke->SetLocalScale({size.x * t, size.y, 1});
            if (pen) pen->SetPosition(start + way * t);
        }).SetEase(Ease::Linear);
        co_await Seconds(SECONDS);
        Sounds::PlayAudioWithKey("weapon_hit_blade");
        Shake(0.15f, 7);
    }
    // Draws the correct figure from head to feet, and a tick.
    Routine DrawCorrection(Ref<SceneObject> pen, Vector3 place) {
        constexpr float GOES = 0.3f, STROKE = 0.13f;
        // Each entry pairs a part with the point where the pen finishes it, measured from the foot
        // of the drawing. Their order is the order of drawing.
        static constexpr std::pair<const char*, Vector2> STROKES[] = {
            {"trunk", {0, 60}}, {"arms", {44, 136}}, {"legs", {32, 0}}, {"tick", {130, 120}}};
        co_await MoveTo(pen, place + Vector3(0, 180, 0), GOES);
        Ref<SceneObject> drawing = LeaveProp(correctionBlueprint, place);
        if (!drawing) co_return;
        Sounds::PlayAudioWithKey("weapon_ground_paper");
        LookAt(drawing);
        for (const auto& [part, end] : STROKES) {
            co_await MoveTo(pen, place + Vector3(end, 0), STROKE);
            // The part appears whole once the pen has arrived, not little by little. Four parts at
            // 0.13 s take about half a second.
            drawing->Get<Picture>()->ShowPart(part, true);
            Sounds::PlayAudioWithKey("weapon_ground_paper");
        }
        Sounds::PlayAudioWithKey("reward_received");
    }
    Ref<SceneObject> markBlueprint, correctionBlueprint;
};
REGISTER(FatalityPaperPlane)
