// A flying teapot takes the victim for a guest: cake first, then tea.

#include "engine/core/Random.h"
#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

class FatalityAlienProbeUpgrade : public FatalityBase {
    FIELDS(FatalityAlienProbeUpgrade, FatalityBase, spaceShipBlueprint, bulletBlueprint, fatalityStartDelay,
           timeForCameraChangePosition, cameraVerticalOffset, bulletFlyTime, bigEffectBlueprint,
           smallEffectBlueprint, brutalityFinishDelay, stringBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float IN_A_HURRY = 5.5f, LID = 130, SHOWS = 0.15f;  // above where it hangs
        Announce();
        Pose("finish_him");
        co_await Seconds(fatalityStartDelay);
        Frame(cameraVerticalOffset + LID, 0, timeForCameraChangePosition);
        co_await Seconds(timeForCameraChangePosition);
        AudioManager::PlayAudioWithKey("devouer_brutality_ufo");
        Ref<SceneObject> ship = Leave(spaceShipBlueprint, Floor() + Vector3(0, cameraVerticalOffset, 0));
        if (!ship) co_return BurstOpen();
        LookAt(ship);
        Ref<Skeleton> puppet = ship->GetBelow<Skeleton>();
        puppet->speed = IN_A_HURRY;
        co_await Act(puppet, "appear");

        AudioManager::PlayAudioWithKey("devouer_brutality_weapons");
        aiming = puppet->OnPosed.Connect(this, [this, puppet] { Aim(*puppet); });
        const Cues cues = {
            {"Shoot_Gun1", [=, this] { Shoot(*puppet, "effect_shoot1"); }},
            {"Shoot_Gun2", [=, this] { Shoot(*puppet, "effect_shoot2"); }},
            {"Cannon_Charging", [] { AudioManager::PlayAudioWithKey("devouer_brutality_boom"); }},
            {"Cannon_Shoot", [=, this] { Pour(*puppet); }},
        };
        co_await Act(puppet, "shoot", cues);
        puppet->Play(0, "idle", true);
        co_await Seconds(SHOWS);
        if (IsOldJoke()) co_return co_await StagehandsWord(blow);
        co_await Brew(ship);
    }

private:
    // Now for the tea. It has to draw for a while.
    Routine Brew(Ref<SceneObject> ship) {
        constexpr float PICTURE = 500, LANDS = 0.35f, SKY = 520, CROWN = 66, SIZE = 1.3f, ARRIVES = 0.35f,
                        OVER = 130, DEEP = 150, DIPS = 0.15f, LIFTS = 0.2f, DRAWS = 60;
        constexpr int BEHIND_POT = 1;
        static constexpr Vector3 LID{-14, -110, 0};
        Ref<SceneObject> bag = TakeHead();
        if (!bag) co_return;
        KeepOnly({});
        Frame(PICTURE);
        Light(ship);
        const float high = ship->GetBelow<Skeleton>()->Bounds().min.y - Floor().y;
        co_await MoveTo(ship, ship->Position() - Vector3(0, high, 0), LANDS);
        AudioManager::PlayAudioWithKey("weapon_hit_glass");
        Ref<Skeleton> pot = ship->GetBelow<Skeleton>();
        pot->SetBoneScale(pot->Bone("lid"), Vector2(0));  // open
        const Vector3 lid = ship->PointToWorld(LID) + Vector3(0, OVER, 0);
        bag->SetPosition(lid + Vector3(0, SKY, 0));
        bag->SetAngle(0);
        Ref<SceneObject> string = Leave(stringBlueprint, bag->Position() + Vector3(0, CROWN, 0));
        if (string) string->SetParent(bag);
        bag->SetLocalScale(Vector3(SIZE));
        Renderer::SetOrderBelow(*bag, BEHIND_POT);
        co_await MoveTo(bag, lid, ARRIVES);
        for (int dip = 0; dip < 2; ++dip) {
            co_await MoveTo(bag, lid - Vector3(0, DEEP, 0), DIPS, Ease::InQuad);
            AudioManager::PlayAudioWithKey("water_splash");
            Effect("effects/BurstTea", lid - Vector3(0, OVER, 0));
            co_await MoveTo(bag, lid, LIFTS);
        }
        Curtain();
        co_await MoveTo(bag, lid - Vector3(0, DRAWS, 0), LIFTS);  // and there it stays
        AudioManager::PlayAudioWithKey("joker_grenade_fatality_eat_finished");
    }
    void Aim(Skeleton& ship) {
        const Vector2 victim = Flat(ship.Object().PointToLocal(Body()->Position()));
        for (const char* name : {"gun1_ik", "cannon_ik"})
            if (const int bone = ship.Bone(name); bone >= 0) ship.PlaceBone(bone, victim, 0);
    }
    // A fork with cake sticks in any part of him.
    void Shoot(const Skeleton& ship, const char* muzzle) {
        constexpr float LENGTH = 45;
        const Vector3 from = ship.BoneWorldPosition(ship.Bone(muzzle));
        Effect(smallEffectBlueprint, nullptr, from);
        AudioManager::StopAudioWithKey("devouer_brutality_shot", 0);
        AudioManager::PlayAudioWithKey("devouer_brutality_shot");
        Ref<SceneObject> fork = Bring(bulletBlueprint, from);
        std::vector<Ref<BoneFollower>> parts =
            Manager().GetUtilityBones(FatalityParts::Head | FatalityParts::Arms | FatalityParts::Body);
        Ref<BoneFollower> part = Random().Element(parts);
        if (!fork || !part) return;
        const Vector3 way = part->Position() - from;
        fork->SetAngle(AngleOf(Flat(way)));
        Tween::Run(fork, bulletFlyTime,
                   [=](float t) { fork->SetPosition(from + (way - Normalized(way) * LENGTH) * t); })
            .SetEase(Ease::Linear)
            .OnComplete([this, fork, part] {
                fork->SetParent(&part->Object());
                Effect("effects/HitSmall", part->Position());
                Shake(0.12f, 4);
            });
    }
    void Pour(const Skeleton& ship) {
        Effect(bigEffectBlueprint, nullptr, ship.BoneWorldPosition(ship.Bone("effect_shoot3")));
        After(2 * bulletFlyTime, [this] { Scald(); });
    }
    void Scald() {
        aiming.End();
        BurstOpen();
        ShowBrutalityEffect();
        Shake(0.8f, 16);
        currentTime = brutalityFinishDelay;
    }

    Ref<SceneObject> spaceShipBlueprint, bulletBlueprint, stringBlueprint;
    float fatalityStartDelay = 0, timeForCameraChangePosition = 0;
    float cameraVerticalOffset = 0;  // how high the picture reaches, and the ship hangs
    float bulletFlyTime = 0.2f, brutalityFinishDelay = 3;
    AssetLink bigEffectBlueprint, smallEffectBlueprint;
    Connection aiming;
};
REGISTER(FatalityAlienProbeUpgrade)
