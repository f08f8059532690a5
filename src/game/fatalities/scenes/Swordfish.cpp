#include "game/fatalities/Bleeding.h"
#include "sound/AudioManager.h"

// A gentleman: he draws himself out, salutes with his blade, thrusts once more, and bows. Only then one may
// fall.
class FatalitySwordfish : public FatalityBleeding {
    FIELDS(FatalitySwordfish, FatalityBleeding)
protected:
    Routine Notice(CollisionInfo blow) override {
        constexpr float STUCK = 0.45f, BACK = 190, OUT = 0.3f, SALUTE = 82, UP = 0.22f, HOLD = 0.35f,
                        LUNGE = 0.09f, BOW = -34, SIZE = 1.8f, PICTURE = 400;
        Ref<RigidBody> body = BodyOf(Body());
        if (body) body->SetKinematic(true);
        Pose("face_default");
        co_await Seconds(STUCK);
        Ref<SceneObject> fish = TakeOver(blow, SIZE);
        if (fish) {
            const float side = Towards(blow);
            const Vector3 hit = Body()->Position() + Vector3(-side * BACK / 2, 40, 0),
                          back = hit - Vector3(side * BACK, 0, 0);
            Pose("face_scream");
            AudioManager::PlayAudioWithKey("sawfish_shoot_1");
            StartRoutine(Turn(fish, 0, OUT));
            co_await MoveTo(fish, back, OUT, Ease::OutBack);
            co_await Turn(fish, side * SALUTE, UP);
            co_await Seconds(HOLD);
            co_await Turn(fish, 0, UP);
            co_await MoveTo(fish, hit, LUNGE, Ease::InQuad);
            AudioManager::PlayAudioWithKey("weapon_hit_blade");
            Blood(Body(), blow.position, AngleOf(Flat(blow.direction)) - 180);
            Shake(0.2f, 8);
            co_await MoveTo(fish, back, OUT, Ease::OutQuad);
            Collapse();
            Frame(PICTURE, -side * BACK / 2);
            Ref<SceneObject> middle = Own(Scene::Create("Middle", &Manager().GetLevel()->Object()));
            middle->SetPosition(Floor(-side * BACK / 2));
            Light(middle);
            co_await Turn(fish, side * BOW, UP);
            co_await Seconds(HOLD);
            co_await Turn(fish, 0, UP);
            Curtain();
        } else {
            Collapse();
        }
    }
};
REGISTER(FatalitySwordfish)
