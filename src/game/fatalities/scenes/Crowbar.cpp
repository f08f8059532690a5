// Something crawls out of a hole above the victim, and likes his head.

#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

class FatalityCrowbar : public FatalityBase {
    FIELDS(FatalityCrowbar, FatalityBase, delayCrabAppear, timeBeforeHeadExplode, holeFatalityEffectBlueprint,
           explodeEffectBlueprint, portalOffset, crabBlueprint, eulersAngles)
protected:
    Routine Play(CollisionInfo) override {
        Announce();
        DeathClip("death_by_headcrab");
        Frame(500);
        const Vector3 hole = AboveHead(0) + portalOffset;
        Own(Effect(holeFatalityEffectBlueprint, &Manager().GetLevel()->Object(), hole));
        AudioManager::PlayAudioWithKey("fire_shuriken_fatality_explode");
        co_await Seconds(delayCrabAppear);
        AudioManager::StopAudioWithKey("fire_shuriken_fatality_explode", 0);
        Ref<SceneObject> crab = Bring(crabBlueprint, hole, Victim().IsFlipped());
        if (!crab) co_return;
        AudioManager::PlayAudioWithKey("crowbar_fatality_crab_crawl");
        co_await Act(crab->GetBelow<Skeleton>(), "attack");
        co_await Seconds(timeBeforeHeadExplode);
        Effect(explodeEffectBlueprint, nullptr, crab->Position());
        crab->SetActive(false);
        LoseHead();
    }

private:
    void LoseHead() {
        Ref<Skeleton> puppet = Manager().CharacterAnimation();
        AudioManager::PlayAudioWithKey("frozen_spear_fatality_explode_4");
        Gore(Head());
        Blood(Head(), Head()->Position(), eulersAngles.z);
        puppet->SetBoneScale(puppet->Bone("head"), Vector2(0));
        Limp();
        Shake(1, 5);
        Cheer();
    }

    float delayCrabAppear = 2, timeBeforeHeadExplode = 2;
    AssetLink holeFatalityEffectBlueprint, explodeEffectBlueprint;
    Vector3 portalOffset{0};  // from the head
    Ref<SceneObject> crabBlueprint;
    Vector3 eulersAngles{0, 0, 90};  // of the blood
};
REGISTER(FatalityCrowbar)
