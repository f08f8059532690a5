// Something crawls out of a hole above the victim, and likes his head. It has always wanted one.

#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

class FatalityCrowbar : public FatalityBase {
    FIELDS(FatalityCrowbar, FatalityBase, delayCrabAppear, timeBeforeHeadExplode, holeFatalityEffectBlueprint,
           explodeEffectBlueprint, portalOffset, crabBlueprint, eulersAngles)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float HURRY = 2.2f, CLOSES = 0.3f;
        Present(500);
        DeathClip("death_by_headcrab");
        Manager().CharacterAnimation()->speed = HURRY;
        const Vector3 hole = AboveHead(0) + portalOffset;
        Ref<SceneObject> edge =
            Own(Effect(holeFatalityEffectBlueprint, &Manager().GetLevel()->Object(), hole));
        AudioManager::PlayAudioWithKey("fire_shuriken_fatality_explode");
        co_await Seconds(delayCrabAppear / HURRY);
        AudioManager::StopAudioWithKey("fire_shuriken_fatality_explode", 0);
        Ref<SceneObject> crab = Bring(crabBlueprint, hole, Victim().IsFlipped());
        if (!crab) co_return;
        if (edge) FoldUp(edge, CLOSES);
        AudioManager::PlayAudioWithKey("crowbar_fatality_crab_crawl");
        crab->GetBelow<Skeleton>()->speed = HURRY;
        co_await Act(crab->GetBelow<Skeleton>(), "attack");
        Manager().CharacterAnimation()->speed = 1;
        co_await Seconds(timeBeforeHeadExplode);
        Effect(explodeEffectBlueprint, nullptr, crab->Position());
        crab->SetActive(false);
        PutAway(blow);  // it stuck in his head
        LoseHead();
        co_await Seconds(LIES_STILL);
        if (IsOldJoke()) co_return co_await StagehandsWord(blow);
        co_await DressUp();
    }

private:
    void LoseHead() {
        Ref<Skeleton> puppet = Manager().CharacterAnimation();
        AudioManager::PlayAudioWithKey("frozen_spear_fatality_explode_4");
        Gore(Head());
        Blood(Head(), Head()->Position(), eulersAngles.z);
        face = TakeFace();
        if (face) face->SetActive(false);
        puppet->SetBoneScale(puppet->Bone("head"), Vector2(0));
        Limp();
        Victim().Faint();
        Shake(1, 5);
        Cheer();
    }
    // Out of his collar it looks, dressed as he was, and goes home sideways.
    Routine DressUp() {
        constexpr float LOOKS = 0.7f, WINGS = 900, STEP = 110, GETS_DOWN = 0.3f, LARGE = 1.5f, CLOSER = 330;
        static constexpr Vector3 ON_TOP{0, 10, 0};
        Ref<SceneObject> crab =
            Bring(crabBlueprint, {Head()->Position().x, TopOfRemains(), 0}, Victim().IsFlipped());
        if (!crab || !face) co_return;
        crab->SetLocalScale(crab->LocalScale() * LARGE);
        Frame(CLOSER, Head()->Position().x - Victim().Position().x);
        face->SetActive(true);
        Wear(crab, face, ON_TOP, 1 / LARGE);
        crab->GetBelow<Skeleton>()->Play(0, "walk", true);
        AudioManager::PlayAudioWithKey("crowbar_fatality_crab_crawl");
        co_await Seconds(LOOKS);
        TurnRound(crab);  // the other way lives the winner
        const float side = Victim().IsFlipped() ? 1 : -1;
        co_await Toss(crab, FloorAt(crab->Position().x + side * STEP), STEP / 3, 0, GETS_DOWN);
        Curtain();
        co_await Hop(crab, WINGS);
    }

    float delayCrabAppear = 2, timeBeforeHeadExplode = 2;
    AssetLink holeFatalityEffectBlueprint, explodeEffectBlueprint;
    Vector3 portalOffset{0};  // from the head
    Ref<SceneObject> crabBlueprint, face;
    Vector3 eulersAngles{0, 0, 90};  // of the blood
};
REGISTER(FatalityCrowbar)
