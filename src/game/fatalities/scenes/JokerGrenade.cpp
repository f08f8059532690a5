// Who is hit in the face swallows the grenade. It doesn't agree with him. Then a box comes, and he isn't in
// it.

#include "engine/tween/Tween.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityBase.h"
#include "game/weapons/kinds/Grenades.h"
#include "sound/AudioManager.h"

class FatalityJokerGrenade : public FatalityBase {
    FIELDS(FatalityJokerGrenade, FatalityBase, timeMoveGrenade, delayDropLegs, boxBlueprint, coilBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float CAMERA_HEIGHT = 440, BEFORE_CLIP_ENDS = 0.2f;
        Announce();
        Ref<JokerGrenade> grenade =
            blow.collider ? blow.collider->Object().GetAbove<JokerGrenade>() : nullptr;
        if (!grenade || HitBone(blow) != Head()) {
            Explode();
            BurstOpen();
            co_return co_await JackInTheBox(blow);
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
        BurstOpen(Vector3(0), FatalityParts::Head | FatalityParts::Arms | FatalityParts::Body);
        if (body) body->SetKinematic(true);
        co_await Seconds(delayDropLegs);
        if (body) body->SetKinematic(false);
        co_await JackInTheBox(blow);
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

    // Two turns of the crank. One knows what comes. It doesn't. It comes from somewhere else.
    Routine JackInTheBox(CollisionInfo blow) {
        constexpr float SETTLES = 0.7f, HEIGHT = 430, TURN = 0.17f, LEAN = 7, WAITS = 0.2f, EMPTY = 0.55f,
                        BEFORE_US = 190, BELOW = 150, BOWS = 1.1f, SEEN = 0.4f;
        currentTime = time;  // all of it is for this
        co_await Seconds(SETTLES);
        if (IsOldJoke()) co_return co_await StagehandsWord(blow);
        Ref<SceneObject> head = TakeHead(), box = Leave(boxBlueprint, Floor());
        KeepOnly(LIMBS);
        Frame(HEIGHT);
        co_await Drop(box);
        if (!box || !head) co_return;
        head->SetActive(false);
        for (float angle : {-LEAN, LEAN, 0.f}) {
            AudioManager::PlayAudioWithKey("proposal_timer_tick");
            co_await Turn(box, angle, TURN);
        }
        co_await Seconds(WAITS);
        Picture& art = *box->Get<Picture>();
        art.ShowPart("lid", false);
        art.ShowPart("open", true);
        AudioManager::PlayAudioWithKey("chest_lock_open");
        co_await Seconds(EMPTY);
        AudioManager::PlayAudioWithKey("fatality_pop");
        AudioManager::PlayAudioWithKey("character_snigger");
        Shake(0.3f, 12);
        head->SetActive(true);
        Bob(Leave(coilBlueprint, Floor(BEFORE_US) - Vector3(0, BELOW, 0)), head, BOWS);
        co_await Seconds(SEEN);
        Curtain();
    }
    // It goes on after the scene, ever less.
    static void Bob(Ref<SceneObject> coil, Ref<SceneObject> head, float seconds) {
        constexpr float LENGTH = 96, STRETCH = 0.4f, LEAN = 16, SIZE = 2.6f, RUNS_OUT = 2;
        head->SetLocalScale(Vector3(SIZE));
        Tween::Run(coil, RUNS_OUT * seconds, [=](float t) {
            const float rest = (1 - t) * (1 - t), swing = 2 * PI * 3 * RUNS_OUT * t;
            coil->SetLocalScale(
                {SIZE, SIZE * std::min(1.f, 12 * t) * (1 + STRETCH * rest * std::cos(swing)), 1});
            coil->SetAngle(LEAN * rest * std::sin(swing * 0.7f));
            head->SetPosition(coil->PointToWorld({0, LENGTH, 0}));
            head->SetAngle(1.5f * (coil->Angle() > 180 ? coil->Angle() - 360 : coil->Angle()));
        }).SetEase(Ease::Linear);
    }

    float timeMoveGrenade = 1, delayDropLegs = 0;
    Ref<SceneObject> boxBlueprint, coilBlueprint;
};
REGISTER(FatalityJokerGrenade)
