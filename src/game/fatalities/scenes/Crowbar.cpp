// A hermit crab crawls out of a hole above the victim, and likes his head. It has been looking for a house.

#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

class FatalityCrowbar : public FatalityBase {
    FIELDS(FatalityCrowbar, FatalityBase, delayCrabAppear, timeBeforeHeadExplode, holeFatalityEffectBlueprint,
           explodeEffectBlueprint, portalOffset, crabBlueprint, tinBlueprint, eulersAngles)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float HURRY = 3.4f, CLOSES = 0.3f, FALLS = 0.45f;
        Present(500);
        PutAway(blow);  // it has opened the hole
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
        LoseHead();
        co_await Seconds(FALLS);
        if (IsOldJoke()) co_return co_await StagehandsWord(blow);
        co_await MoveHouse();
    }

private:
    void LoseHead() {
        AudioManager::PlayAudioWithKey("frozen_spear_fatality_explode_4");
        Gore(Head());
        Blood(Head(), Head()->Position(), eulersAngles.z);
        house = TakeHead();
        if (house) house->SetActive(false);
        Limp();
        Victim().Faint();
        Shake(1, 5);
        Cheer();
    }
    // It has outgrown its tin. This one has windows. The old one goes to whoever needs it now.
    Routine MoveHouse() {
        constexpr float CLOSER = 320, ASIDE = 120, CHEEK = 26, LARGE = 1.5f, ARRIVES = 0.35f, LOOKS = 0.4f,
                        ARC = 110, NEAR = 190, SETTLES = 0.2f;
        static constexpr Vector3 ON_BACK{-34, 16, 0};
        const float front = Victim().IsFlipped() ? -1 : 1;
        const Vector3 neck = Head()->Position(), door = FloorAt(neck.x + front * ASIDE);
        Ref<SceneObject> crab = Leave(crabBlueprint, FloorAt(neck.x - front * 20), front < 0);
        if (!crab || !house) co_return;
        crab->SetLocalScale(crab->LocalScale() * LARGE);
        Ref<Skeleton> puppet = crab->GetBelow<Skeleton>();
        puppet->Play(0, "walk", true);
        Frame(CLOSER, neck + Vector3(front * ASIDE / 2, 0, 0));
        Light(crab);
        house->SetActive(true);
        co_await Toss(house, door + Vector3(0, 2, 0), ARC, 0, ARRIVES);
        AudioManager::PlayAudioWithKey("weapon_hit_soft");
        co_await Seconds(LOOKS);
        puppet->HideSlot(puppet->Slot("tin"));
        Ref<SceneObject> tin = Leave(tinBlueprint, crab->PointToWorld(ON_BACK), front < 0);
        AudioManager::PlayAudioWithKey("weapon_hit_metal");
        co_await Toss(tin, Head()->Position() - Vector3(0, CHEEK, 0), ARC, front, ARRIVES);
        AudioManager::PlayAudioWithKey("weapon_ground_metal");
        co_await Toss(crab, door, ARC, 0, ARRIVES);
        Wear(crab, house, ON_BACK, 1 / LARGE);
        AudioManager::PlayAudioWithKey("joker_grenade_fatality_eat_finished");
        Curtain();
        co_await Seconds(SETTLES);
        AudioManager::PlayAudioWithKey("crowbar_fatality_crab_crawl");
        Light(tin);
        co_await HopToStar(crab, NEAR);
    }

    float delayCrabAppear = 2, timeBeforeHeadExplode = 2;
    AssetLink holeFatalityEffectBlueprint, explodeEffectBlueprint;
    Vector3 portalOffset{0};  // from the head
    Ref<SceneObject> crabBlueprint, tinBlueprint, house;
    Vector3 eulersAngles{0, 0, 90};  // of the blood
};
REGISTER(FatalityCrowbar)
