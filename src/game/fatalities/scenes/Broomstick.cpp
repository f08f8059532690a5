// A skull opens its mouth above the victim, and he floats in. It has no manners.

#include "game/fatalities/Hoist.h"
#include "sound/AudioManager.h"

class FatalityBroom : public FatalityHoist {
    FIELDS(FatalityBroom, FatalityHoist, fatalityAnimationDelay, skullAnimationBlueprint, skullPositionOffset,
           skullMouthPositionOffset)
protected:
    Routine Play(CollisionInfo) override {
        Announce();
        AudioManager::PlayAudioWithKey("witch_fatality");
        Frame(skullPositionOffset + 340);
        Ref<SceneObject> skull =
            Bring(skullAnimationBlueprint, Body()->Position() + Vector3(0, skullPositionOffset, 0));
        Ref<Skeleton> jaws = skull->GetBelow<Skeleton>();
        LookAt(skull);
        co_await Act(jaws, "appear");
        jaws->Play(0, "idle", true);
        co_await Seconds(fatalityAnimationDelay);
        Hook();
        jaws->DrawWith(jaws->Slot("seat"), Victim().SkeletonAnimation());
        co_await Raise(SeatOf(skull).y - Root()->Position().y + skullMouthPositionOffset);
        co_await Act(jaws, "bite", {{"Omnomnom", [this] { Swallow(); }}});
        co_await Act(jaws, "belch", {{"Belch", [this, skull] { Belch(SeatOf(skull)); }}});
        jaws->Play(0, "idle", true);
    }

private:
    // But for the legs.
    void Swallow() {
        KeepOnly({"thigh_l", "thigh_r"});
        Victim().RemoveAllDriveIntoWeapon();
        LetGo();
        Gore(Head());
        Gore(Body());
        Wound();
        Shake(0.5f, 12);
        Cheer();
    }

    void Belch(Vector3 mouth) {
        Effect(AssetLink("effects/BurstBones"), nullptr, mouth);
        AudioManager::PlayAudioWithKey("joker_grenade_fatality_eat_finished");
        Shake(0.3f, 6);
    }

    float fatalityAnimationDelay = 2;
    Ref<SceneObject> skullAnimationBlueprint;
    float skullPositionOffset = 500;     // above him
    float skullMouthPositionOffset = 0;  // so far into the mouth he rises
};
REGISTER(FatalityBroom)
