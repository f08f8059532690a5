#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/LastWord.h"

// The sword sticks in the victim like Excalibur in the stone: whoever draws it is king. His ghost can't. A
// duck can.
class FatalitySword : public FatalityLastWord {
    FIELDS(FatalitySword, FatalityLastWord, ghostBlueprint, duckBlueprint, crownBlueprint)
    void Cut(const CollisionInfo&) override {}  // his body is the stone: nothing more comes off

protected:
    Routine LastWord(CollisionInfo hit) override {
        constexpr float BLADE = 96, DEEP = 24, SIZE = 1.3f, RISES = 0.3f, OFFSCREEN = 420, PERCH = 56,
                        LEAPS = 0.3f, BREATH = 0.2f, SKY = 420, GREETS = 0.22f, STEPS_DOWN = 0.1f, NEAR = 290;
        static constexpr Vector3 BEAK{52, 42, 0}, BROW{24, 74, 0};
        co_await TipOver();
        const Vector3 top(Body()->Position().x, TopOfRemains(), 0);
        Ref<SceneObject> sword = WeaponProp(hit);
        if (!sword) co_return;
        for (const Ref<RigidBody>& part : Manager().CharacterRagdoll()->AttachedRigidbodies())
            part->SetKinematic(true);
        sword->SetLocalScale({away * SIZE, SIZE, 1});
        Renderer::SetOrderRecursively(*sword, -1);  // drawn behind the victim: its point is inside him
        StartRoutine(PointTipTo(sword, -90, RISES));
        co_await MoveTo(sword, top + Vector3(0, BLADE * SIZE - DEEP, 0), RISES);
        Sounds::PlayAudioWithKey("weapon_ground_pierce");
        co_await Seconds(BREATH);
        co_await PullAtSword(sword);

        Ref<SceneObject> duck = LeaveProp(duckBlueprint, FloorAt(top.x - away * OFFSCREEN), away < 0);
        if (!duck) co_return;
        co_await Hop(duck, OFFSCREEN - PERCH);
        co_await Toss(duck, top - Vector3(away * PERCH, 0, 0), 40, 0, LEAPS);
        Sounds::PlayAudioWithKey("duck_quack");
        co_await Seconds(BREATH);
        Sounds::PlayAudioWithKey("fatality_pop");
        Renderer::SetOrderRecursively(*sword, 62);
        Wear(duck, sword, BEAK, 1);
        sword->SetLocalAngle(60);
        co_await Seconds(BREATH);
        EndSoon();
        Ref<SceneObject> crown = LeaveProp(crownBlueprint, duck->PointToWorld(BROW) + Vector3(0, SKY, 0));
        co_await MoveTo(crown, duck->PointToWorld(BROW), LEAPS, Ease::InQuad);
        Sounds::PlayAudioWithKey("achievement");
        Wear(duck, crown, BROW, 1);
        Wag(sword, 72, 12, GREETS);
        co_await Toss(duck, FloorAt(duck->Position().x), 0, 0, STEPS_DOWN);
        StartRoutine(HopIntoView(duck, NEAR));
    }

private:
    // Tips him over if he sits: he would hide the sword, and leave the duck no place to stand.
    Routine TipOver() {
        constexpr float UPRIGHT = 0.6f, SPIN = 10, FALLS = 0.3f, SLIDES = 0.5f, VIEW_HEIGHT = 340;
        Ref<RigidBody> trunk = BodyOf(Body());
        // Round fighters may roll on until they stand on their heads: tip them again, more gently.
        for (float turn = SPIN; turn > 1 && trunk && std::abs(trunk->Object().Up().y) > UPRIGHT; turn /= 2) {
            // Turn him about a point on the ground. Otherwise, with his legs apart, he would only slide along
            // upright.
            const Vector3 up = trunk->Object().Up();
            const float spin = (up.x < 0) == (up.y > 0) ? turn : -turn;
            for (const Ref<RigidBody>& part : Manager().CharacterRagdoll()->AttachedRigidbodies()) {
                part->SetVelocity({-spin * (part->Position().y - Floor().y), 0, 0});
                part->SetSpin(spin);
            }
            co_await Seconds(FALLS);
            co_await ComeToRest(SLIDES);
            Frame(VIEW_HEIGHT, Remains());
        }
    }

    // His ghost pulls at the sword, which moves a little, and no further.
    Routine PullAtSword(Ref<SceneObject> sword) {
        constexpr float BESIDE = 46, LOW = 60, RISES = 0.35f, PULL = 0.14f, WAY = 14, SKY = 600,
                        LEAVES = 0.7f;
        const Vector3 hilt = sword->Position(), stands = hilt + Vector3(away * BESIDE, 0, 0);
        Ref<SceneObject> ghost = BringProp(ghostBlueprint, stands - Vector3(0, LOW, 0), away > 0);
        Unfold(ghost);
        Sounds::PlayAudioWithKey("magic_skull_fatality_ghost");
        co_await MoveTo(ghost, stands, RISES);
        for (float way : {WAY, 0.f, 2 * WAY, 0.f}) {
            if (way > 0) Sounds::PlayAudioWithKey("cleaver_idle");
            StartRoutine(MoveTo(ghost, stands + Vector3(0, 2 * way, 0), PULL));
            co_await MoveTo(sword, hilt + Vector3(0, way / 2, 0), PULL);
        }
        StartRoutine(MoveTo(ghost, stands + Vector3(0, SKY, 0), LEAVES, Ease::InQuad));
    }

    Ref<SceneObject> ghostBlueprint, duckBlueprint, crownBlueprint;
};
REGISTER(FatalitySword)
