#include "game/fatalities/FatalityBase.h"
#include "utils/ObserverPhysics.h"

// Something falls on the victim and knocks a part off.
class FatalityFlag : public FatalityBase {
    FIELDS(FatalityFlag, FatalityBase, blueprintSatelite, spawnHeight, bodyName)
protected:
    Routine Play(CollisionInfo) override {
        Announce();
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
        TearOff(Manager().GetUtilityBone(bodyName));
    }
    void StopFatality() override {
        if (falling) falling->Get<ObserverPhysics>()->EventCollisionEnter = {};
        FatalityBase::StopFatality();
        Scene::Destroy(std::exchange(falling, nullptr));
    }

private:
    Ref<SceneObject> blueprintSatelite, falling;
    float spawnHeight = 0;
    std::string bodyName;  // of the ragdoll
};
REGISTER(FatalityFlag)
