#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"
#include "utils/ObserverPhysics.h"

// A flag is planted in the victim, with honours. It costs him a part, which declares itself independent.
class FatalityFlag : public FatalityBase {
    FIELDS(FatalityFlag, FatalityBase, blueprintSatelite, spawnHeight, bodyName, smallFlag)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float HEIGHT = 460, REELS = 0.5f;
        Announce();
        Frame(HEIGHT);
        co_await Seconds(REELS);
        PutAway(blow);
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
        Ref<BoneFollower> part = Manager().GetUtilityBone(bodyName);
        TearOff(part);
        Ref<RigidBody> trunk = BodyOf(Body());
        if (trunk) trunk->SetKinematic(true);
        co_await Plant();
        co_await Declare(part, Towards(blow));
    }
    void StopFatality() override {
        if (falling) falling->Get<ObserverPhysics>()->EventCollisionEnter = {};
        FatalityBase::StopFatality();
        Scene::Destroy(std::exchange(falling, nullptr));
    }

private:
    // In his collar, where there is room now. He stands at attention.
    Routine Plant() {
        constexpr float COLLAR = 54, POINT = 150, SECONDS = 0.07f, TREMBLES = 0.1f, LEAN = 5;
        Ref<SceneObject> flag = Leave(blueprintSatelite, falling->Position());
        falling->SetActive(false);
        flag->Get<RigidBody>()->SetKinematic(true);
        if (Head() && Head()->Position().x > Body()->Position().x)
            TurnRound(flag);  // or it would hide the head
        co_await MoveTo(flag, Body()->Position() + Vector3(0, COLLAR + POINT, 0), SECONDS, Ease::Linear);
        AudioManager::PlayAudioWithKey("weapon_ground_pierce");
        Shake(0.3f, 10);
        for (float angle : {LEAN, -LEAN, LEAN / 2, 0.f}) co_await Turn(flag, angle, TREMBLES);
    }
    // Flag in hat, it marches off to found a state.
    Routine Declare(Ref<BoneFollower> part, float away) {
        constexpr float ROLLS = 0.9f, HEIGHT = 34, SALUTES = 0.14f, LEAN = 10, WINGS = 620, HAT = 70;
        if (!smallFlag || !part) co_return;
        co_await Seconds(ROLLS);
        Ref<SceneObject> flag = Bring(smallFlag, part->Position() + Vector3(0, HEIGHT, 0));
        Unfold(flag);
        AudioManager::PlayAudioWithKey("tutorial_congratulations");
        Effect(AssetLink("effects/Party"), nullptr, flag->Position() + Vector3(0, 2 * HEIGHT, 0));
        for (float angle : {LEAN, -LEAN, LEAN, -LEAN, 0.f}) co_await Turn(flag, angle, SALUTES);
        Ref<SceneObject> head = TakeHead();
        if (!head) co_return;
        co_await Turn(head, 0, SALUTES);
        head->SetPosition(FloorAt(head->Position().x) +
                          Vector3(0, head->Position().y - head->GetBelow<Picture>()->Bounds().min.y, 0));
        flag->SetPosition(head->Position() + Vector3(0, HAT, 0));
        flag->SetParent(head);
        if (away < 0) TurnRound(head);
        StartRoutine(Hop(head, WINGS));
        Light(head);
        co_await Seconds(SALUTES);
        Curtain();
    }
    Ref<SceneObject> blueprintSatelite, falling;
    float spawnHeight = 0;
    std::string bodyName;  // of the ragdoll
    Ref<SceneObject> smallFlag;
};
REGISTER(FatalityFlag)
