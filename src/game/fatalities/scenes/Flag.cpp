#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"
#include "utils/ObserverPhysics.h"

// A flag falls from the sky, tears off the victim's head and sticks in his neck. Now he looks like a hole on
// a golf course, and a club plays his head into it.
class FatalityFlag : public FatalityBase {
    FIELDS(FatalityFlag, FatalityBase, blueprintSatelite, spawnHeight, bodyName, clubBlueprint,
           scoreBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float HEIGHT = 460, REELS = 0.2f;
        PlayDrum();
        Frame(HEIGHT);
        co_await Seconds(REELS);
        HideWeapon(hit);
        if (!blueprintSatelite) co_return;
        falling = Scene::Instantiate(blueprintSatelite);
        falling->SetPosition(Object().PointToWorld({0, spawnHeight, 0}));
        bool isStruck = false;
        falling->Add<ObserverPhysics>()->EventCollisionEnter = [this, &isStruck](const Contact& contact) {
            isStruck |= Manager().WithCharacterCollision(contact.other);
        };
        co_await Until([&isStruck] { return isStruck; });
        falling->Get<ObserverPhysics>()->EventCollisionEnter = {};
        Victim().ApplyCharacterRagdoll(false);
        TearOff(Bone(bodyName));
        Ref<RigidBody> trunk = BodyOf(Body());
        if (trunk) trunk->SetKinematic(true);
        co_await PlantFlag();
        co_await Putt();
    }
    void StopFatality() override {
        if (falling) falling->Get<ObserverPhysics>()->EventCollisionEnter = {};
        FatalityBase::StopFatality();
        Scene::Destroy(std::exchange(falling, nullptr));
    }

private:
    // The flag sticks in his collar, where his head was. He stands at attention.
    Routine PlantFlag() {
        constexpr float COLLAR = 54, POINT = 150, SECONDS = 0.07f, TREMBLES = 0.1f, LEAN = 5;
        Ref<SceneObject> flag = LeaveProp(blueprintSatelite, falling->Position());
        falling->SetActive(false);
        flag->Get<RigidBody>()->SetKinematic(true);
        if (Head() && Head()->Position().x > Body()->Position().x)
            TurnRound(flag);  // or it would hide the head
        co_await MoveTo(flag, Body()->Position() + Vector3(0, COLLAR + POINT, 0), SECONDS, Ease::Linear);
        Sounds::PlayAudioWithKey("weapon_ground_pierce");
        Shake(0.3f, 10);
        for (float angle : {LEAN, -LEAN, LEAN / 2, 0.f}) co_await Turn(flag, angle, TREMBLES);
    }
    // A golf club plays his head into the hole: his collar, beside the flag.
    Routine Putt() {
        constexpr float ROLLS = 0.3f, NEAR = 130, FAR = 230, STANDS_UP = 0.25f, SKY = 500, HANDS = 252,
                        BEHIND = 78, COMES = 0.3f, WAGGLE = 9, WAGGLES = 0.13f, AIMS = 0.2f, BACK = 40,
                        THROUGH = 42, SWINGS = 0.25f, STRIKES = 0.07f, HIGH = 520, FLIES = 0.95f,
                        BESIDE_POLE = 18;
        constexpr int IN_THE_HOLE = -1;
        co_await Seconds(ROLLS);
        Ref<SceneObject> ball = TakeHead();
        if (!ball || !Body()) co_return EndSoon();
        const float side = ball->Position().x < Body()->Position().x ? -1 : 1;
        const Vector3 hole(Body()->Position().x + side * BESIDE_POLE, AboveHead(0).y, 0);
        const Vector3 tee =
            FloorAt(hole.x + side * std::clamp(std::abs(ball->Position().x - hole.x), NEAR, FAR));
        const float chin = ChinHeight(ball);
        // The ball is the victim's head: turn its face to the flag.
        if ((side > 0) != ball->IsMirrored()) TurnRound(ball);
        co_await Toss(ball, tee + Vector3(0, chin, 0), chin, 0, STANDS_UP);
        const Vector3 hands = tee + Vector3(side * BEHIND, HANDS, 0);
        Ref<SceneObject> club = BringProp(clubBlueprint, hands + Vector3(0, SKY, 0));
        co_await MoveTo(club, hands, COMES, Ease::OutQuad);
        for (float angle : {WAGGLE, 0.f}) co_await Turn(club, side * angle, WAGGLES);
        co_await Seconds(AIMS);
        co_await Turn(club, side * BACK, SWINGS, Ease::OutQuad);
        Sounds::PlayAudioWithKey("weapon_whoosh_heavy");
        co_await Turn(club, 0, STRIKES, Ease::InQuad);
        Sounds::PlayAudioWithKey("weapon_hit_wood");
        Shake(0.15f, 7);
        StartRoutine(Turn(club, -side * THROUGH, SWINGS, Ease::OutQuad));
        After(FLIES / 2, [ball] { ball->Get<Picture>()->SetOrder(IN_THE_HOLE); });
        co_await Toss(ball, hole, HIGH, side, FLIES);
        TurnRound(ball);  // turn the face away from the flag, which would hide it
        Sounds::PlayAudioWithKey("bullseye");
        Sounds::PlayAudioWithKey("crowd_glee_low_volume");
        if (Ref<SceneObject> score = LeaveProp(scoreBlueprint, FloorAt(hole.x + side * NEAR))) {
            score->Get<Picture>()->ShowPart("ten", false);
            score->Get<Picture>()->ShowPart("one", true);  // a hole in one
            Unfold(score);
        }
        StartRoutine(MoveTo(club, hands + Vector3(0, SKY, 0), COMES, Ease::InQuad));
        EndSoon();
    }
    Ref<SceneObject> blueprintSatelite, clubBlueprint, scoreBlueprint, falling;
    float spawnHeight = 0;
    std::string bodyName;  // bone that the flag tears off
};
REGISTER(FatalityFlag)
