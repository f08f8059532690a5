/*
 * Shocks the victim, lets him fall, and then either hands over to the stagehand or goes on to
 * ScrewInBulb. There, one sign, `side`, mirrors the whole action: the bulb rolls in from that
 * side, and the head is tossed out to it.
 */
#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// An electric shock makes the victim toss up his own head and catch it, for as long as he can. Then an old
// light bulb replaces his head, and lights up.
class FatalityJellyFishBrutality : public FatalityBase {
    FIELDS(FatalityJellyFishBrutality, FatalityBase, bulbBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float TWITCHES = 1.1f, STIFF = 0.3f, TEMPO = 1.5f;
        PlayDrum();
        Victim().StartElectricityEffect();
        Pose("winning_2");
        Manager().CharacterAnimation()->speed = TEMPO;
        co_await Seconds(TWITCHES);
        // The speed belongs to the skeleton, not to the pose, so it is reset before the idle pose
        // starts.
        Manager().CharacterAnimation()->speed = 1;
        Victim().StopElectricityEffect(0);
        Pose("idle");
        co_await Seconds(STIFF);  // otherwise his fast head would hurl him out of view
        Effect(AssetLink("effects/Smoulder"), &Body()->Object(), Head()->Position());
        GoLimp();
        Hurl(Vector3(0));
        Cheer();
        Victim().Faint();
        Wound();
        co_await Seconds(LIES_STILL / 2);
        if (TryCallStagehand()) co_return co_await PlayStagehand(hit);
        co_await ScrewInBulb();
    }

private:
    Routine ScrewInBulb() {
        constexpr float OFFSCREEN = 620, BESIDE = 100, ROLL = 0.8f, RADIUS = 42, SHY = 0.15f,
                        VIEW_HEIGHT = 320, POPS_OUT = 0.4f, SCREW = 62;
        const float side = Victim().IsFlipped() ? 1 : -1;
        const Vector3 from = Remains() + Vector3(side * OFFSCREEN, RADIUS, 0),
                      to = Remains() + Vector3(side * BESIDE, RADIUS, 0);
        Frame(VIEW_HEIGHT, (Remains() + to) * 0.5f);
        Light(&Body()->Object());
        Ref<SceneObject> bulb = LeaveProp(bulbBlueprint, from);
        if (!bulb) co_return;
        // Degrees, rounded to whole turns so that the bulb stops upright. 520 units at a
        // circumference of about 264 are 1.97 turns, so 2, or 720 degrees. The tween negates the
        // value again: a bulb coming from the left turns clockwise.
        const float turns = -side * std::round((OFFSCREEN - BESIDE) / (2 * PI * RADIUS)) * 360;
        Tween::Run(bulb, ROLL, [=](float t) {
            bulb->SetPosition(from + (to - from) * t);
            bulb->SetAngle(-turns * t);
        }).SetEase(Ease::OutQuad);
        co_await Seconds(ROLL + SHY);
        // The bulb needs his neck as its socket, so his head pops out.
        const Vector3 neck = Head()->Position();
        Sounds::PlayAudioWithKey("fatality_pop");
        // The neck's position was read above, while the head was still on, as it is the target of
        // the bulb's toss.
        Ref<SceneObject> head = TakeHead();
        const float chin = head ? ChinHeight(head) : 0;
        // Not awaited, and as long as the bulb's toss, so head and bulb swap places at the same
        // time. RADIUS cancels out the height in `to`, which leaves the head resting on its chin.
        StartRoutine(
            Toss(head, to + Vector3(side * 2 * BESIDE, -RADIUS + chin, 0), 3 * RADIUS, -side, POPS_OUT));
        co_await Toss(bulb, Vector3(neck.x + side * SCREW, neck.y, 0), 2 * RADIUS, TurnsTo(bulb, side * 90),
                      POPS_OUT);
        Sounds::PlayAudioWithKey("jellyfish_shock");
        Effect("effects/Sparks", bulb->Position() - Vector3(side * RADIUS, 0, 0));
        bulb->GetBelow<Picture>()->ShowPart("dark", false);
        bulb->GetBelow<Picture>()->ShowPart("lit", true);
        // Sets the scale outright instead of multiplying it: the bulb is at 1.5 whenever `by` is
        // 0.
        Tween::Punch(bulb, 0.6f, [bulb](float by) { bulb->SetLocalScale(Vector3(1.5f + by)); }, 0.3f, 4);
        EndSoon();
    }

    Ref<SceneObject> bulbBlueprint;
};
REGISTER(FatalityJellyFishBrutality)
