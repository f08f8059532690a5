// A flying teapot takes the victim for a guest: sugar first, then tea.

#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// Reframes the picture, brings in a ship and lets its "shoot" animation kill the victim. Play runs
// the steps in order; events in that animation call Shoot, whose tween carries a bullet to the
// body and then calls Hit. A small shot leaves its bullet in him, while the fatal one bursts him.
// From the end of "appear" until the fatal hit, the `aiming` connection lets Aim correct the gun
// bones whenever the skeleton has been posed.
class FatalityAlienProbeUpgrade : public FatalityBase {
    FIELDS(FatalityAlienProbeUpgrade, FatalityBase, spaceShipBlueprint, bulletBlueprint, fatalityStartDelay,
           timeForCameraChangePosition, cameraVerticalOffset, bulletFlyTime, bigEffectBlueprint,
           smallEffectBlueprint, brutalityFinishDelay)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float IN_A_HURRY = 1.5f;
        Announce();
        Pose("finish_him");
        co_await Seconds(fatalityStartDelay);
        Frame(cameraVerticalOffset, 0, timeForCameraChangePosition);
        co_await Seconds(timeForCameraChangePosition);
        AudioManager::PlayAudioWithKey("devouer_brutality_ufo");
        Ref<SceneObject> ship = Bring(spaceShipBlueprint, Floor() + Vector3(0, cameraVerticalOffset, 0));
        if (!ship) co_return BurstOpen();
        LookAt(ship);
        Ref<Skeleton> puppet = ship->GetBelow<Skeleton>();
        // The speed is not set back, so "shoot" and "idle" run faster too. The bullets' flight is
        // timed by its own tween and does not change.
        puppet->speed = IN_A_HURRY;
        co_await Act(puppet, "appear");

        AudioManager::PlayAudioWithKey("devouer_brutality_weapons");
        aiming = puppet->OnPosed.Connect(this, [this, puppet] { Aim(*puppet); });
        // Each shot waits for its event in the animation. Only "Cannon_Shoot" is fatal, so without
        // that event the victim would not burst.
        const Cues cues = {
            {"Shoot_Gun1", [=, this] { Shoot(*puppet, "effect_shoot1", false); }},
            {"Shoot_Gun2", [=, this] { Shoot(*puppet, "effect_shoot2", false); }},
            {"Cannon_Charging", [] { AudioManager::PlayAudioWithKey("devouer_brutality_boom"); }},
            {"Cannon_Shoot", [=, this] { Shoot(*puppet, "effect_shoot3", true); }},
        };
        co_await Act(puppet, "shoot", cues);
        puppet->Play(0, "idle", true);
    }

private:
    void Aim(Skeleton& ship) {
        // The bones are placed in the ship's own space, so the victim's position has to be
        // converted first.
        const Vector2 victim = Flat(ship.Object().PointToLocal(Body()->Position()));
        for (const char* name : {"gun1_ik", "cannon_ik"})
            if (const int bone = ship.Bone(name); bone >= 0) ship.PlaceBone(bone, victim, 0);
    }
    void Shoot(const Skeleton& ship, const char* muzzle, bool isFatal) {
        const Vector3 from = ship.BoneWorldPosition(ship.Bone(muzzle));
        Effect(isFatal ? bigEffectBlueprint : smallEffectBlueprint, nullptr, from);
        if (!isFatal) {
            AudioManager::StopAudioWithKey("devouer_brutality_shot", 0);
            AudioManager::PlayAudioWithKey("devouer_brutality_shot");
        }
        Ref<SceneObject> bullet = Bring(bulletBlueprint, from);
        if (!bullet) return Hit(nullptr, isFatal);
        bullet->SetAngle(AngleOf(Flat(Body()->Position() - from)));
        // The target is read again at each update: at t = 0.5 the bullet is halfway to where the
        // body is now, and at t = 1 it meets the body even if that has moved. The angle is set
        // once, at the start.
        Tween::Run(
            bullet, bulletFlyTime,
            [this, bullet, from](float t) { bullet->SetPosition(from + (Body()->Position() - from) * t); })
            .SetEase(Ease::Linear)
            .OnComplete([this, bullet, isFatal] { Hit(bullet, isFatal); });
    }
    // Sugar sticks in him; the tea is too hot.
    void Hit(const Ref<SceneObject>& bullet, bool isFatal) {
        if (!IsActive()) return;
        if (!isFatal) {
            if (bullet) bullet->SetParent(&Body()->Object());
            Blood(Body(), Body()->Position(), 90);
            Shake(0.12f, 4);
            return;
        }
        aiming.End();
        Scene::Destroy(bullet);
        BurstOpen();
        ShowBrutalityEffect(1.7f, true, true);
        Shake(0.8f, 16);
        currentTime = brutalityFinishDelay;
    }

    Ref<SceneObject> spaceShipBlueprint, bulletBlueprint;
    float fatalityStartDelay = 0, timeForCameraChangePosition = 0;
    float cameraVerticalOffset = 0;  // how high the picture reaches, and the ship hangs
    float bulletFlyTime = 0.2f, brutalityFinishDelay = 3;
    AssetLink bigEffectBlueprint, smallEffectBlueprint;
    Connection aiming;
};
REGISTER(FatalityAlienProbeUpgrade)
