#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// A locker comes down around him. When it opens again, he seems to be all right. But there is an apple on top
// of it, and the slingshot has one shot left.
class FatalitySlingshot : public FatalityBase {
    FIELDS(FatalitySlingshot, FatalityBase, lockerBlueprint, lockerAppearDelay, lockerFallingHeight,
           lockerFallDuration, delayBeforeHeadSeparationNormal, groundEffectBlueprint, appleBlueprint,
           pebbleBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float INSIDE = 0.4f, CAMERA_HEIGHT = 420, BRISK = 1.5f, DOOR_OPEN = 1 / BRISK;
        Present(CAMERA_HEIGHT);
        co_await Seconds(lockerAppearDelay);
        Ref<SceneObject> locker =
            Bring(lockerBlueprint, Floor() + Vector3(0, lockerFallingHeight, 0), !Victim().IsFlipped());
        if (!locker) co_return BurstOpen();
        LookAt(locker);
        const bool isOld = IsOldJoke();
        if (!isOld) {
            apple = Leave(appleBlueprint, Floor());
            Wear(locker, apple, {-18, 246, 0}, 1.5f);
        }
        AudioManager::PlayAudioWithKey("satellite_flying");
        co_await MoveTo(locker, Floor(), lockerFallDuration, Ease::InQuad);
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
        puppet->speed = BRISK;
        puppet->Play(0, "open", false);
        co_await Seconds(DOOR_OPEN + delayBeforeHeadSeparationNormal);
        if (isOld) {
            FoldUp(locker);
            Victim().ApplyCharacterRagdoll(false);
            TearOff(Head(), 60, 100);
            Collapse();
            co_return co_await StagehandsWord(blow);
        }
        co_await Shoot(-Towards(blow));
        co_await DropApple();
        Curtain();
    }

private:
    Routine Shoot(float from) {
        constexpr float WINGS = 620, MIDDLE = 20, FLIES = 0.22f, HIGH = 160, FALLS = 0.7f;
        const Vector3 target = apple->Position() + Vector3(0, MIDDLE, 0);
        Ref<SceneObject> pebble = Bring(pebbleBlueprint, target + Vector3(from * WINGS, 0, 0));
        AudioManager::PlayAudioWithKey("weapon_shoot_bow");
        co_await MoveTo(pebble, target, FLIES, Ease::Linear);
        AudioManager::PlayAudioWithKey("bullseye");
        Effect("effects/HitSoft", target);
        StartRoutine(Toss(pebble, Floor(from * WINGS / 2), HIGH, from, FALLS));
    }
    Routine DropApple() {
        constexpr float ROCKS = 0.12f, FALLS = 0.25f, TOP = 62, BOUNCE = 70, ASIDE = 150, ROLLS = 0.5f,
                        STARES = 0.3f;
        const float side = Victim().IsFlipped() ? -1 : 1;
        const Vector3 neck = AboveHead(0);
        for (float angle : {12.f, -12.f, 0.f}) co_await Turn(apple, angle, ROCKS);
        Stiffen();
        Ref<SceneObject> head = TakeHead();
        apple->SetParent(head->Parent());
        co_await MoveTo(apple, neck + Vector3(0, TOP, 0), FALLS, Ease::InQuad);
        AudioManager::PlayAudioWithKey("headshot");
        StartRoutine(Toss(apple, neck, BOUNCE, side, ROLLS));
        AudioManager::PlayAudioWithKey("fatality_rip");
        Cheer();
        co_await Toss(head, Floor(side * ASIDE) + Vector3(0, ChinOf(head), 0), BOUNCE, -side, ROLLS);
        AudioManager::PlayAudioWithKey("weapon_ground_soft");
        co_await Seconds(STARES);
        // With an apple for a head one doesn't stand for long.
        Ref<SceneObject> collar = PlaceOn(Manager().CharacterAnimation(), "body");
        co_await NextStep();
        apple->SetParent(collar);
        Collapse();
        co_await Seconds(STARES);
    }
    Ref<SceneObject> lockerBlueprint, appleBlueprint, pebbleBlueprint, apple;
    float lockerAppearDelay = 2, lockerFallingHeight = 700, lockerFallDuration = 0.5f;
    float delayBeforeHeadSeparationNormal = 1;  // seconds from the open door on
    AssetLink groundEffectBlueprint;
};
REGISTER(FatalitySlingshot)
