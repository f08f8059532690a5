// Who is hit in the face swallows the grenade. It doesn't agree with him.

#include "engine/tween/Tween.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityBase.h"
#include "game/weapons/kinds/Grenades.h"
#include "sound/AudioManager.h"

class FatalityJokerGrenade : public FatalityBase {
    FIELDS(FatalityJokerGrenade, FatalityBase, timeMoveGrenade, delayDropLegs)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float CAMERA_HEIGHT = 440, BEFORE_CLIP_ENDS = 0.2f, SECONDS_AFTER = 1.6f;
        Announce();
        Ref<JokerGrenade> grenade =
            blow.collider ? blow.collider->Object().GetAbove<JokerGrenade>() : nullptr;
        if (!grenade || HitBone(blow) != Head()) {
            Explode();
            BurstOpen();
            currentTime = SECONDS_AFTER;
            co_return;
        }
        grenade->Disabled(true);
        grenade->DisableExplode = true;
        Pose("finish_him");
        Frame(CAMERA_HEIGHT);
        AudioManager::PlayAudioWithKey("joker_grenade_fatality_eat");
        co_await Swallow(grenade);
        AudioManager::PlayAudioWithKey("joker_grenade_fatality_eat_finished");
        AudioManager::PlayAudioWithKey("fatality_pulse");
        co_await Seconds(DeathClip(FatalityManager::DEATH_GRENADE) - BEFORE_CLIP_ENDS);

        // His legs don't know yet.
        Explode();
        Ref<RigidBody> body = BodyOf(Body());
        BurstOpen(Vector3(0), Remnant::Trunk,
                  FatalityParts::Head | FatalityParts::Arms | FatalityParts::Body);
        if (body) body->SetKinematic(true);
        co_await Seconds(delayDropLegs);
        if (body) body->SetKinematic(false);
        currentTime = SECONDS_AFTER;
    }

private:
    void Explode() { AudioManager::PlayAudioWithKey("joker_grenade_fatality_explode"); }
    Routine Swallow(Ref<JokerGrenade> grenade) {
        Ref<Skeleton> puppet = Manager().CharacterAnimation();
        const int mouth = puppet->Bone("mouth") >= 0 ? puppet->Bone("mouth") : puppet->Bone("head");
        const Vector3 from = grenade->Position(), size = grenade->Object().LocalScale();
        Tween::Run(this, timeMoveGrenade, [grenade, puppet, mouth, from, size](float t) {
            if (!grenade) return;
            grenade->Object().SetPosition(from + (puppet->BoneWorldPosition(mouth) - from) * t);
            grenade->Object().SetLocalScale(size * (1 - t));
        }).SetEase(Ease::InQuad);
        co_await Seconds(timeMoveGrenade);
    }

    float timeMoveGrenade = 1, delayDropLegs = 0;
};
REGISTER(FatalityJokerGrenade)
