// A flying teapot has forks, a cannon, and one last drop. It does. There is always another last drop.

#include "engine/core/Random.h"
#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

class FatalityAlienProbeUpgrade : public FatalityBase {
    FIELDS(FatalityAlienProbeUpgrade, FatalityBase, spaceShipBlueprint, bulletBlueprint, fatalityStartDelay,
           timeForCameraChangePosition, cameraVerticalOffset, bulletFlyTime, bigEffectBlueprint,
           smallEffectBlueprint, brutalityFinishDelay, dropBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float IN_A_HURRY = 5.5f, AIMS = 3.7f, TOP = 60, PUZZLED = 0.35f, SEEN = 0.4f;
        Announce();
        Pose("finish_him");
        Frame(cameraVerticalOffset + TOP, 0, timeForCameraChangePosition);
        co_await Seconds(fatalityStartDelay);
        AudioManager::PlayAudioWithKey("devouer_brutality_ufo");
        Ref<SceneObject> ship =
            Leave(spaceShipBlueprint, Floor() + Vector3(0, cameraVerticalOffset, 0), Towards(blow) > 0);
        if (!ship) co_return BurstOpen();
        LookAt(ship);
        Ref<Skeleton> puppet = ship->GetBelow<Skeleton>();
        puppet->speed = IN_A_HURRY;
        co_await Act(puppet, "appear");

        AudioManager::PlayAudioWithKey("devouer_brutality_weapons");
        aiming = puppet->OnPosed.Connect(this, [this, puppet] { Aim(*puppet); });
        Ref<SceneObject> drop;
        const Cues cues = {
            {"Shoot_Gun1", [=, this] { Shoot(*puppet, "effect_shoot1"); }},
            {"Shoot_Gun2", [=, this] { Shoot(*puppet, "effect_shoot2"); }},
            {"Cannon_Charging", [] { AudioManager::PlayAudioWithKey("devouer_brutality_boom"); }},
            {"Cannon_Shoot", [&, this] { drop = Drip(*puppet); }},
        };
        puppet->speed = AIMS;
        co_await Act(puppet, "shoot", cues);
        puppet->speed = 1;
        puppet->Play(0, "idle", true);
        if (drop) {
            Effect("effects/SplashTea", drop->Position());
            drop->SetActive(false);
        }
        AudioManager::PlayAudioWithKey("button");
        co_await Seconds(PUZZLED);
        Explode();
        co_await Seconds(SEEN);
        if (IsOldJoke()) co_return co_await StagehandsWord(blow);
        co_await Visit(ship);
    }

private:
    static constexpr float DROP = 3.5f;  // its size

    // After all that, one drop. Plip.
    Ref<SceneObject> Drip(const Skeleton& ship) {
        constexpr float FALLS = 0.41f, CROWN = 70;
        aiming.End();
        Ref<SceneObject> drop = Leave(dropBlueprint, ship.BoneWorldPosition(ship.Bone("effect_shoot3")));
        if (!drop) return {};
        drop->SetAngle(-90);
        drop->SetLocalScale(Vector3(DROP));
        StartRoutine(MoveTo(drop, Head()->Position() + Vector3(0, CROWN, 0), FALLS, Ease::InQuad));
        return drop;
    }
    void Explode() {
        Effect(bigEffectBlueprint, nullptr, Body()->Position());
        BurstOpen();
        HideBody();
        ShowBrutalityEffect();
        Shake(0.8f, 24);
        currentTime = brutalityFinishDelay;
    }
    // Whoever has won is offered the next one.
    Routine Visit(Ref<SceneObject> ship) {
        static constexpr Vector3 LIP{12, -34, 0};
        constexpr float NEAR = 230, HOVERS = 30, FLIES = 1.6f, TREMBLES = 8, SECONDS = 0.12f;
        Light(ship);
        Ref<Skeleton> pot = ship->GetBelow<Skeleton>();
        const Vector3 place = BeforeStar(NEAR);
        if ((BeforeStar(0).x < place.x) != ship->IsMirrored()) TurnRound(ship);
        Ref<SceneObject> drop = Leave(dropBlueprint, ship->Position());
        Wear(PlaceOn(pot, "effect_shoot3"), drop, LIP, DROP);
        Wag(drop, -90, TREMBLES, SECONDS);
        const float low = pot->Bounds().min.y - ship->Position().y;
        Curtain();
        co_await MoveTo(ship, place + Vector3(0, HOVERS - low, 0), FLIES);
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
    Ref<SceneObject> spaceShipBlueprint, bulletBlueprint, dropBlueprint;
    float fatalityStartDelay = 0, timeForCameraChangePosition = 0;
    float cameraVerticalOffset = 0;  // how high the picture reaches, and the ship hangs
    float bulletFlyTime = 0.2f, brutalityFinishDelay = 3;
    AssetLink bigEffectBlueprint, smallEffectBlueprint;
    Connection aiming;
};
REGISTER(FatalityAlienProbeUpgrade)
