// A flying teapot shoots forks at the victim, then fires its cannon. Only a drop of tea comes out, but he
// explodes. The blast costs the pot its lid, and his head becomes the new one.

#include "engine/core/Random.h"
#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// Runs the scene as one coroutine, Play, which brings the teapot in, lets its animation drive the
// attack and hands over to Close for the ending. Cues in the shooting animation call Shoot and
// Drip, while Aim corrects the guns after the skeleton has been posed. The aiming connection is
// shared: Play opens it, and Drip closes it as the cannon fires. The head has to be taken before
// Explode, because Close wears it as the lid. Without a teapot the victim simply bursts.
class FatalityAlienProbeUpgrade : public FatalityBase {
    FIELDS(FatalityAlienProbeUpgrade, FatalityBase, spaceShipBlueprint, bulletBlueprint, fatalityStartDelay,
           timeForCameraChangePosition, cameraVerticalOffset, bulletFlyTime, bigEffectBlueprint,
           smallEffectBlueprint, brutalityFinishDelay, dropBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float IN_A_HURRY = 5.5f, BRISK = 3.7f, TOP = 60, PUZZLED = 0.35f;
        PlayDrum();
        Pose("finish_him");
        Frame(cameraVerticalOffset + TOP, 0, timeForCameraChangePosition);
        co_await Seconds(fatalityStartDelay);
        Sounds::PlayAudioWithKey("devouer_brutality_ufo");
        Ref<SceneObject> ship =
            LeaveProp(spaceShipBlueprint, Floor() + Vector3(0, cameraVerticalOffset, 0), FlightSide(hit) > 0);
        if (!ship) co_return BurstOpen();
        LookAt(ship);
        Ref<Skeleton> puppet = ship->GetBelow<Skeleton>();
        puppet->speed = IN_A_HURRY;
        co_await PlayAnimation(puppet, "appear");

        Sounds::PlayAudioWithKey("devouer_brutality_weapons");
        // Posing moves the gun bones again, so the aim has to be renewed after it and can't be set
        // just once.
        aiming = puppet->OnPosed.Connect(this, [this, puppet] { Aim(*puppet); });
        // The cannon's cue fills this by reference while Play waits for the animation. It stays
        // null if the cue doesn't come or the drop can't be made, and the splash is then skipped.
        Ref<SceneObject> drop;
        const Cues cues = {
            {"Shoot_Gun1", [=, this] { Shoot(*puppet, "effect_shoot1"); }},
            {"Shoot_Gun2", [=, this] { Shoot(*puppet, "effect_shoot2"); }},
            {"Cannon_Charging",
             [this] { After(HESITATES, [] { Sounds::PlayAudioWithKey("devouer_brutality_boom"); }); }},
            {"Cannon_Shoot", [&, this] { drop = Drip(*puppet); }},
        };
        puppet->speed = BRISK;
        co_await PlayAnimation(puppet, "shoot", cues);
        puppet->speed = 1;
        puppet->Play(0, "idle", true);
        // The splash appears wherever the drop is when the animation ends, so FALLS in Drip has to
        // fit what is left after the cue. At speed BRISK, 0.41 s of falling spans about 1.5 s of
        // animation (0.41 * 3.7).
        if (drop) {
            Effect("effects/SplashTea", drop->Position());
            drop->SetActive(false);
        }
        Sounds::PlayAudioWithKey("button");
        co_await Seconds(PUZZLED);
        Ref<SceneObject> head = TakeHead();
        if (head) head->SetActive(false);  // hidden until Close drops it on the pot
        Explode();
        co_await Close(ship, head);
    }

private:
    static constexpr float DROP_SIZE = 3.5f;
    static constexpr float HESITATES = 0.08f;  // delay of the cannon's sound: it bangs as he explodes

    // A single drop falls out of the cannon onto his head. Plip.
    Ref<SceneObject> Drip(const Skeleton& ship) {
        constexpr float FALLS = 0.41f, CROWN = 70;
        // Comes before the drop is made, so that aiming ends even if there is no drop.
        aiming.Disconnect();
        Ref<SceneObject> drop = LeaveProp(dropBlueprint, ship.BoneWorldPosition(ship.Bone("effect_shoot3")));
        if (!drop) return {};
        drop->SetAngle(-90);
        drop->SetLocalScale(Vector3(DROP_SIZE));
        // Started but not awaited, because Play's cue needs the drop back at once.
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
    // His head falls from the sky, and becomes the teapot's new lid.
    Routine Close(Ref<SceneObject> ship, Ref<SceneObject> head) {
        constexpr float HIGH = 8, HEIGHT = 480, LANDS = 0.5f, SIZE = 1.2f, DEEP = 40, SKY = 500,
                        FALLS = 0.35f, SEEN = 0.4f, SMALLER = 0.68f, NEAR = 205, FLIES = 1.6f;
        constexpr int IN_FRONT_OF_POT = 3;
        Ref<Skeleton> pot = ship->GetBelow<Skeleton>();
        for (const char* part : {"lid", "pilot"}) pot->HideSlot(pot->Slot(part));
        // Height of the ship's origin at which the pot's lowest point is HIGH above the floor.
        // With the origin at y 300 and the lowest point at 260, this is 8 + 300 - 260 = 48.
        const Vector3 hover{0, HIGH + ship->Position().y - pot->Bounds().min.y, 0};
        Frame(HEIGHT);
        co_await MoveTo(ship, Floor() + hover, LANDS);
        if (head) {
            head->SetActive(true);
            // The head is first put in its final place, so that the spot can be read back as the
            // end of the fall. ChinHeight is multiplied by SIZE because the head is enlarged too;
            // a height of 50 gives 60 - 40 = 20.
            Wear(CreateBoneAnchor(pot, "lid"), head, {0, ChinHeight(head) * SIZE - DEEP, 0}, SIZE);
            Renderer::SetOrderRecursively(*head, IN_FRONT_OF_POT);
            const Vector3 place = head->Position();
            head->SetPosition(place + Vector3(0, SKY, 0));
            co_await MoveTo(head, place, FALLS, Ease::InQuad);
            Sounds::PlayAudioWithKey("weapon_hit_soft");
            Shake(0.15f, 6);
        }
        co_await Seconds(SEEN);
        EndSoon();
        Tween::Run(ship, FLIES, [ship, size = ship->LocalScale()](float t) {
            ship->SetLocalScale(size * Lerp(1.f, SMALLER, t));
        });
        // The pot shrinks around its origin during the flight, so the hover height shrinks with
        // it: 48 becomes about 33.
        co_await MoveTo(ship, PositionInView(NEAR) + hover * SMALLER, FLIES);
    }
    void Aim(Skeleton& ship) {
        const Vector2 victim = Flat(ship.Object().PointToLocal(Body()->Position()));
        for (const char* name : {"gun1_ik", "cannon_ik"})
            if (const int bone = ship.Bone(name); bone >= 0) ship.PlaceBone(bone, victim, 0);
    }
    // Shoots a fork with cake into a random part of him.
    void Shoot(const Skeleton& ship, const char* muzzle) {
        constexpr float LENGTH = 45;
        const Vector3 from = ship.BoneWorldPosition(ship.Bone(muzzle));
        Effect(smallEffectBlueprint, nullptr, from);
        Sounds::StopAudioWithKey("devouer_brutality_shot", 0);
        Sounds::PlayAudioWithKey("devouer_brutality_shot");
        Ref<SceneObject> fork = BringProp(bulletBlueprint, from);
        std::vector<Ref<BoneFollower>> parts =
            Manager().GetUtilityBones(FatalityParts::Head | FatalityParts::Arms | FatalityParts::Body);
        Ref<BoneFollower> part = Random().Element(parts);
        if (!fork || !part) return;
        // Fixed when the fork is fired, so it flies to where the part was then. It stops LENGTH
        // short of that point: from 345 units away it travels 300. Only on arrival is it attached,
        // and from then on it moves with the part.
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
    float cameraVerticalOffset = 0;  // height of the teapot; the view reaches a little higher
    float bulletFlyTime = 0.2f, brutalityFinishDelay = 3;
    AssetLink bigEffectBlueprint, smallEffectBlueprint;
    Connection aiming;
};
REGISTER(FatalityAlienProbeUpgrade)
