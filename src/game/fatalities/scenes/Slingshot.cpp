#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// A locker comes down around him. When it opens again, he seems to be all right.
class FatalitySlingshot : public FatalityBase {
    FIELDS(FatalitySlingshot, FatalityBase, lockerBlueprint, lockerAppearDelay, lockerFallingHeight,
           lockerFallDuration, delayBeforeHeadSeparationNormal, groundEffectBlueprint)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float INSIDE = 0.6f, CAMERA_HEIGHT = 420, DOOR_OPEN = 1;
        Present(CAMERA_HEIGHT);
        co_await Seconds(lockerAppearDelay);
        Ref<SceneObject> locker = Bring(lockerBlueprint, Floor() + Vector3(0, lockerFallingHeight, 0));
        if (!locker) co_return BurstOpen();
        LookAt(locker);
        AudioManager::PlayAudioWithKey("satellite_flying");
        Tween::To(
            locker, lockerFallDuration, [locker](Vector3 place) { locker->SetPosition(place); },
            locker->Position(), Floor())
            .SetEase(Ease::InQuad);
        co_await Seconds(lockerFallDuration);
        LookAt(nullptr);
        AudioManager::PlayAudioWithKey("satellite_character_collision");
        Effect(groundEffectBlueprint, nullptr, Floor());
        Shake(0.4f, 10);
        Blood(Head(), Victim().HeadCollider()->Position(), 90);
        Ref<Skeleton> puppet = locker->GetBelow<Skeleton>();
        puppet->DrawWith(puppet->Slot("seat"), Victim().SkeletonAnimation());
        Victim().StartDefaultAnimation();
        co_await Seconds(INSIDE);
        AudioManager::PlayAudioWithKey("slingshot_fatality_door_creak");
        puppet->Play(0, "open", false);
        co_await Seconds(DOOR_OPEN + delayBeforeHeadSeparationNormal);
        Victim().ApplyCharacterRagdoll(false);
        TearOff(Head(), 60, 100);
        Gore(Head());
        Wound();
        if (Ref<RigidBody> head = BodyOf(Head())) head->SetVelocity({150, 120, 0});  // away from the door
        Cheer();
    }

private:
    Ref<SceneObject> lockerBlueprint;
    float lockerAppearDelay = 2, lockerFallingHeight = 700, lockerFallDuration = 0.5f;
    float delayBeforeHeadSeparationNormal = 1;  // seconds from the open door on
    AssetLink groundEffectBlueprint;
};
REGISTER(FatalitySlingshot)
