/*
 * Stages the scene in three steps: Play lets the cat grow beside the victim, Gulp makes it leap
 * over him and back, and CoughUpHairball throws out the ball. The steps run strictly one after
 * another, since each starts from the place and scale in which the last one left the cat. They
 * share `side`, which mirrors the distances, and `head`, which Gulp takes and hides and
 * CoughUpHairball shows again.
 */
#include "engine/tween/Tween.h"
#include "game/characters/CharacterBase.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// The thrown sock turns into a huge cat, which swallows the victim in one gulp. Soon it coughs up a hairball
// with his head in it, as cats do.
class FatalityNyanCat : public FatalityBase {
    FIELDS(FatalityNyanCat, FatalityBase, catBlueprint, hairballBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float HEIGHT = 380, REELS = 0.15f, GROWS = 0.35f, SEES = 0.35f;
        side = -FlightSide(hit);
        BeginScene(HEIGHT);
        Frame(HEIGHT, side * ASIDE / 2);
        co_await Seconds(REELS);
        HideWeapon(hit);
        Ref<SceneObject> cat = LeaveProp(catBlueprint, Floor(side * ASIDE), side > 0);  // it looks at him
        if (!cat) co_return EndSoon();
        Sounds::PlayAudioWithKey("nyan_cat_activation_1");
        LookAt(cat);
        Swell(cat, 0.2f, 1, GROWS);
        co_await Seconds(GROWS);
        Pose("scare");
        Pose("face_scream");
        co_await Seconds(SEES);
        co_await Gulp(cat);
        co_await CoughUpHairball(cat);
    }

private:
    static constexpr float ASIDE = 260;  // units between him and the cat

    // The factors apply to the scale the cat has at the call, not to its first scale. Growing from
    // 1 to 1.12 in Gulp therefore leaves it 12 percent bigger for the rest of the scene.
    static void Swell(Ref<SceneObject> cat, float from, float to, float seconds) {
        const Vector3 size = cat->LocalScale();
        Tween::Run(cat, seconds, [=](float t) {
            cat->SetLocalScale(size * Vector3(Lerp(from, to, t), Lerp(from, to, t), 1));
        }).SetEase(Ease::OutBack);
    }
    Routine Gulp(Ref<SceneObject> cat) {
        constexpr float LEAPS = 0.22f, HIGH = 70, OVER_HIM = 110, RETURNS = 0.3f, FULL = 1.12f;
        const Vector3 place = cat->Position();
        co_await Toss(cat, Floor(side * OVER_HIM), HIGH, 0, LEAPS);
        // The head is taken before the body is hidden, and kept inactive until the hairball needs
        // it. It may be empty; then the hairball comes out without a head.
        head = TakeHead();
        if (head) head->SetActive(false);
        HideBody();
        Cheer();
        Shake(RETURNS, 8);
        Sounds::PlayAudioWithKey("gulp");
        Swell(cat, 1, FULL, RETURNS);
        co_await Toss(cat, place, HIGH / 2, 0, RETURNS);
    }
    // The cat heaves three times, and out comes the hairball.
    Routine CoughUpHairball(Ref<SceneObject> cat) {
        constexpr float QUIET = 0.35f, HEAVES = 0.24f, LOW = 0.82f, ROLLS = 0.5f, SIZE = 1.2f, CLOSER = 340,
                        RADIUS = 72, BESIDE = 110, HIGH = 60;
        static constexpr Vector3 MOUTH{62, 26, 0};
        co_await Seconds(QUIET);
        // Read after the pause, when the swelling from Gulp is over. Read earlier, a half-swollen
        // size would become the base of the heaves.
        const Vector3 size = cat->LocalScale();
        Frame(CLOSER, side * ASIDE / 3);
        for (int heave = 0; heave < 3; ++heave) {
            Sounds::Play("balloon_leak", {.pitch = 0.6f + 0.15f * float(heave)});
            Tween::Run(cat, HEAVES, [=](float t) {
                // At half time the cat is 0.82 high and 1.18 wide, and at the end it is back at 1
                // by 1, so the heaves don't add up.
                const float low = 1 - (1 - LOW) * std::sin(PI * t);
                cat->SetLocalScale(size * Vector3(2 - low, low, 1));
            }).SetEase(Ease::Linear);
            co_await Seconds(HEAVES);
        }
        Sounds::PlayAudioWithKey("belch");
        // MOUTH is a point in the cat's own space, so the world point takes account of where the
        // cat sits and how much it has swollen.
        const Vector3 mouth = cat->PointToWorld(MOUTH);
        Ref<SceneObject> hairball = LeaveProp(hairballBlueprint, mouth, Victim().IsFlipped());
        if (head) {
            head->SetActive(true);
            // Shifts the head by its scaled chin height less the ball's radius, but no lower than
            // -38. A chin height of 40 gives 48 - 72 = -24; one of 20 would give -48 and is held
            // at -38.
            Wear(hairball, head, {0, std::max(-38.f, ChinHeight(head) * SIZE - RADIUS), 0}, SIZE);
        }
        Light(hairball);
        co_await Toss(hairball, Floor(-side * BESIDE) + Vector3(0, RADIUS, 0), HIGH, side, ROLLS);
        Sounds::PlayAudioWithKey("weapon_ground_wet");
        Effect("effects/SmallSplash", Floor());
        EndSoon();
    }

    Ref<SceneObject> catBlueprint, hairballBlueprint, head;
    float side = 1;  // 1: the cat sits to the right of him, -1: to the left
};
REGISTER(FatalityNyanCat)
