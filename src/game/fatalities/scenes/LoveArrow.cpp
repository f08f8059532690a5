/*
 * LastWord first picks a place for the letter, which depends on whether the head was hit, and
 * everything else is laid out from there: the pigeon stops above it, the letter sinks to it, and
 * the glove springs from it. Punch then knocks the head away. The winner's letter runs on its own
 * timer and opens well after LastWord has finished. Without a trunk or a head, nothing is played.
 */
#include "engine/tween/Tween.h"
#include "game/fatalities/LastWord.h"

// A pigeon brings the victim the answer to his love letter: a boxing glove, which punches his head off. The
// winner gets a kinder answer.
class FatalityLoveArrow : public FatalityLastWord {
    FIELDS(FatalityLoveArrow, FatalityLastWord, postmanBlueprint, letterBlueprint, gloveBlueprint)
protected:
    Routine LastWord(CollisionInfo hit) override {
        constexpr float OFFSCREEN = 620, HEIGHT = 150, ARRIVES = 0.5f, SINKS = 0.35f, LEAVES = 2.8f,
                        HOPES = 0.3f, NEAR = 180, LOW = 45;
        static constexpr Vector3 BEAK{54, 10, 0};
        Ref<RigidBody> trunk = BodyOf(Body());
        if (!trunk || !Head()) co_return;
        // If the head was hit, it lies apart from the body and the letter goes beside it.
        // Otherwise the letter lands just above what is left of him.
        const Vector3 lap = HitBone(hit) == Head() ? StopHeadAndFindPlace(trunk->Position().x)
                                                   : Vector3(trunk->Position().x, TopOfRemains() + 16, 0),
                      above = lap + Vector3(0, HEIGHT, 0);
        Ref<SceneObject> postman =
            LeaveProp(postmanBlueprint, above + Vector3(away * OFFSCREEN, 60, 0), away > 0);
        HideWeapon(hit);  // the thrown letter has been posted
        Pose("face_default");
        LookAt(postman);
        co_await MoveTo(postman, above, ARRIVES);
        Ref<SceneObject> letter = LeaveProp(letterBlueprint, above);
        if (!postman || !letter) co_return;
        Ref<SceneObject> second = LeaveProp(letterBlueprint, above);
        Wear(postman, second, BEAK, 0.9f);
        // Not awaited, so the pigeon flies on to the winner while the victim reads his letter.
        StartRoutine(Toss(postman, PositionInView(NEAR) + Vector3(0, LOW, 0), HEIGHT, 0, LEAVES));
        // Opens 2.8 + 0.3 = 3.1 seconds after the pigeon leaves, when it has landed.
        Tween::Call(second, LEAVES + HOPES, [this, second] {
            OpenLetter(second);
            Effect("effects/ExplosionHearts", second->Position() + Vector3(0, HEIGHT / 2, 0));
        });
        co_await MoveTo(letter, lap, SINKS, Ease::InOutSine);
        Sounds::PlayAudioWithKey("buy_character");
        Effect("effects/SmallHearts", Head()->Position());
        co_await Seconds(HOPES);
        OpenLetter(letter);
        co_await Seconds(HOPES);
        co_await Punch(lap);
    }

private:
    // Serves both letters. The letter's own object needs a Picture with the parts "flap" and
    // "open".
    static void OpenLetter(const Ref<SceneObject>& letter) {
        Picture& art = *letter->Get<Picture>();
        art.ShowPart("flap", false);
        art.ShowPart("open", true);
        Sounds::PlayAudioWithKey("weapon_ground_paper");
    }
    // Called if his head was torn off: stops it, moves the camera to it, and returns a place beside it, for
    // the letter.
    Vector3 StopHeadAndFindPlace(float trunk) {
        constexpr float ASIDE = 100, LOW = 30, VIEW_HEIGHT = 360, BRAKE = 10;
        const float head = Head()->Position().x;
        // Strong drag brings the rolling head to rest. Punch must take it off again, or the head
        // would hardly fly.
        if (Ref<RigidBody> rolling = BodyOf(Head())) rolling->SetDrag(BRAKE, BRAKE);
        Light(&Head()->Object());
        Frame(VIEW_HEIGHT, Head()->Position());
        // On the side of the head that faces the trunk, so that the punch drives it away from the
        // body. With the head at 300 and the trunk at 500, the letter lies at 400.
        return FloorAt(head + (head < trunk ? ASIDE : -ASIDE)) + Vector3(0, LOW, 0);
    }
    Routine Punch(Vector3 from) {
        constexpr float SHORT = 0.1f, SECONDS = 0.6f, HARD = 620, UP = 900, STAYS = 0.15f, VIEW_HEIGHT = 440;
        constexpr float STEEP = 0.15f;  // steepest slope downwards: the glove mustn't hit the ground
        Vector3 way = Head()->Position() - from;
        // Limits only the downward slope: a way of (100, -40) becomes (100, -15), while upward
        // ones stay as they are.
        way.y = std::max(way.y, -STEEP * std::abs(way.x));
        way = Normalized(way);
        Ref<SceneObject> glove = LeaveProp(gloveBlueprint, from);
        if (!glove) co_return;
        // A glove that points left is turned by about 180 degrees, which would leave it upside
        // down without this mirroring.
        const Vector3 size = glove->LocalScale() * Vector3(1, way.x < 0 ? -1 : 1, 1);  // never upside down
        glove->SetAngle(AngleOf(Flat(way)));
        // Stretches only the length, from a tenth to full, and springs beyond it on the way. The
        // tween holds copies, as it runs longer than this routine.
        Tween::Run(glove, SECONDS, [=](float t) {
            glove->SetLocalScale({size.x * Lerp(SHORT, 1, t), size.y, 1});
        }).SetEase(Ease::OutElastic);
        Sounds::PlayAudioWithKey("character_hit_body");
        Sounds::PlayAudioWithKey("knockout");
        Shake(0.3f, 12);
        Pose("face_ko");
        Frame(VIEW_HEIGHT, Head()->Position());
        if (Ref<RigidBody> head = BodyOf(Head())) head->SetDrag(0, 0);
        // The sideways push follows the glove, but the upward one is fixed, so the head flies up
        // even after a downward punch.
        TearOff(Head(), {way.x * HARD, UP, 0});
        Effect("effects/ExplosionHearts", Head()->Position() + Vector3(0, 60, 0));
        co_await Seconds(STAYS);
    }
    Ref<SceneObject> postmanBlueprint, letterBlueprint, gloveBlueprint;
};
REGISTER(FatalityLoveArrow)
