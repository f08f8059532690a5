#include "game/fatalities/Breaking.h"
#include "sound/AudioManager.h"

ENUM(Entrance, Falls = 0, Hops = 1)

// He has fainted, and all seems over. Then somebody comes about the thing that was thrown.
class FatalityEncore : public FatalityBreak {
    FIELDS(FatalityEncore, FatalityBreak, guest, entrance, wakes, lastSound)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float FAINTED = 0.75f, OFF_HIS_FEET = 1.4f, WINGS = 620, BESIDE = 190, SITS = 0.35f;
        co_await FatalityBreak::Play(blow);
        co_await Seconds(isOffHisFeet ? OFF_HIS_FEET : FAINTED);
        if (entrance == Entrance::Falls) {
            After(0.4f, [this, blow] { PutAway(blow); });
            co_await Drop(guest, Remains());
            co_return;
        }
        const float side = blow.direction.x < 0 ? -1 : 1;  // from where it was thrown
        Ref<SceneObject> made = Bring(guest, Remains() - Vector3(side * WINGS, 0, 0), side < 0);
        PutAway(blow);
        if (wakes) StartRoutine(WakeOnceMore());
        co_await Hop(made, WINGS - BESIDE);
        if (!made) co_return;
        if (Ref<SceneObject> brought = made->Find("Thing")) {
            brought->SetParent(&Manager().GetLevel()->Object());
            Own(brought)->Add<RigidBody>()->SetVelocity({side * 60, 160, 0});
        }
        co_await Seconds(SITS);
        made->SetLocalScale(made->LocalScale() * Vector3(-1, 1, 1));  // once more!
        AudioManager::PlayAudioWithKey(lastSound);
    }

private:
    // The lying man opens his eyes, sees who comes, and faints for good.
    Routine WakeOnceMore() {
        constexpr float LOOKS = 0.5f, SCREAMS = 0.8f;
        Pose("face_default");
        co_await Seconds(LOOKS);
        Pose("face_scream");
        co_await Seconds(SCREAMS);
        Pose("face_ko");
    }

    Ref<SceneObject> guest;
    bool wakes = false;
    Entrance entrance = Entrance::Falls;
    std::string lastSound;
};
REGISTER(FatalityEncore)
