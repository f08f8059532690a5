// The victim explodes. If the grenade hits his face, he swallows it first. Then his ghost looks into a
// jack-in-the-box. His own head jumps out, and the ghost dies of fright.

#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "game/weapons/kinds/Grenades.h"
#include "sound/Sounds.h"

// Play has two ways in, depending on whether the grenade struck the head, and both end in
// JackInTheBox. The grenade's own explosion is not used: Explode plays the sound and BurstOpen
// takes the body apart.
class FatalityJokerGrenade : public FatalityBase {
    FIELDS(FatalityJokerGrenade, FatalityBase, timeMoveGrenade, delayDropLegs, boxBlueprint, coilBlueprint,
           ghostBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float VIEW_HEIGHT = 440, BEFORE_CLIP_ENDS = 0.2f, BRISK = 2;
        PlayDrum();
        Ref<JokerGrenade> grenade = hit.collider ? hit.collider->Object().GetAbove<JokerGrenade>() : nullptr;
        // Also true when there is no collider, or when it doesn't belong to a JokerGrenade. He
        // then bursts at once, with nothing to swallow.
        if (!grenade || HitBone(hit) != Head()) {
            Explode();
            BurstOpen();
            co_return co_await JackInTheBox(hit);
        }
        // Switched off before it is swallowed, since the scene times the explosion itself.
        grenade->Disabled(true);
        grenade->DisableExplode = true;
        Pose("finish_him");
        Frame(VIEW_HEIGHT);
        Sounds::PlayAudioWithKey("joker_grenade_fatality_eat");
        co_await Swallow(grenade);
        Sounds::PlayAudioWithKey("joker_grenade_fatality_eat_finished");
        Sounds::PlayAudioWithKey("fatality_pulse");
        Manager().CharacterAnimation()->speed = BRISK;
        // The clip's length is divided by the speed it plays at, and the burst comes slightly
        // before its end. A clip of 2 seconds would give 2 / 2 - 0.2 = 0.8 seconds.
        co_await Seconds(PlayDeath(FatalityManager::DEATH_GRENADE) / BRISK - BEFORE_CLIP_ENDS);
        Manager().CharacterAnimation()->speed = 1;

        // Only his upper half bursts: his legs don't know yet.
        Explode();
        // Fetched before the burst, and used after it to hold up what is left. While the body is
        // kinematic, physics doesn't move it, so the legs stay standing for delayDropLegs seconds.
        Ref<RigidBody> body = BodyOf(Body());
        BurstOpen(Vector3(0), FatalityParts::Head | FatalityParts::Arms | FatalityParts::Body);
        if (body) body->SetKinematic(true);
        co_await Seconds(delayDropLegs);
        if (body) body->SetKinematic(false);
        co_await JackInTheBox(hit);
    }

private:
    void Explode() {
        Sounds::StopAudioWithKey("fatality_pulse", 0);
        Sounds::PlayAudioWithKey("joker_grenade_fatality_explode");
    }
    Routine Swallow(Ref<JokerGrenade> grenade) {
        Ref<Skeleton> puppet = Manager().CharacterAnimation();
        // Bone gives a negative index for a missing bone; puppets without a mouth use the head
        // instead.
        const int mouth = puppet->Bone("mouth") >= 0 ? puppet->Bone("mouth") : puppet->Bone("head");
        const Vector3 from = grenade->Position(), size = grenade->Object().LocalScale();
        // The mouth's position is read anew on each update, because the puppet is moving
        // meanwhile. Halfway, the grenade is midway to the mouth and half its size; at the end it
        // is in the mouth with size 0. The tween belongs to the scene, so it has to check that the
        // grenade still exists.
        Tween::Run(this, timeMoveGrenade, [grenade, puppet, mouth, from, size](float t) {
            if (!grenade) return;
            grenade->Object().SetPosition(from + (puppet->BoneWorldPosition(mouth) - from) * t);
            grenade->Object().SetLocalScale(size * (1 - t));
        }).SetEase(Ease::InQuad);
        co_await Seconds(timeMoveGrenade);
    }

    // Two turns of the crank, and his head jumps out of the box. His ghost dies of fright.
    Routine JackInTheBox(CollisionInfo hit) {
        constexpr float SETTLES = 0.3f, HEIGHT = 520, TURN = 0.13f, LEAN = 7, LEANS_OVER = 0.25f,
                        BESIDE = 205, HIGH = 150, RISES = 0.6f, CURIOUS = 28, NEARER = 45, LARGE = 1.9f;
        currentTime = time;  // the scene's time starts again, for the box
        co_await Seconds(SETTLES);
        if (TryCallStagehand()) co_return co_await PlayStagehand(hit);
        // The head is taken before KeepOnly({}) clears away the body, as it is needed again later.
        // It stays hidden until the box opens.
        Ref<SceneObject> head = TakeHead(), box = LeaveProp(boxBlueprint, Floor());
        KeepOnly({});
        Frame(HEIGHT);
        const Vector3 place = Floor(BESIDE) + Vector3(0, HIGH, 0);
        Ref<SceneObject> ghost = LeaveProp(ghostBlueprint, Floor(BESIDE / 2), true);
        if (!box || !head || !ghost) co_return;
        head->SetActive(false);
        ghost->SetLocalScale(ghost->LocalScale() * LARGE);
        Unfold(ghost);
        Sounds::PlayAudioWithKey("magic_skull_fatality_ghost");
        StartRoutine(MoveTo(ghost, place, RISES, Ease::OutSine));
        co_await Drop(box, PLANKS);
        // Ends at 0, so the box stands straight when its opening is converted to world space for
        // the coil.
        for (float angle : {-LEAN, LEAN, -LEAN, 0.f}) {
            Sounds::PlayAudioWithKey("proposal_timer_tick");
            co_await Turn(box, angle, TURN);
        }
        StartRoutine(Turn(ghost, CURIOUS, LEANS_OVER));
        co_await MoveTo(ghost, place - Vector3(NEARER, 0, 0), LEANS_OVER);
        Picture& art = *box->Get<Picture>();
        art.ShowPart("lid", false);
        art.ShowPart("open", true);
        Sounds::PlayAudioWithKey("fatality_pop");
        Sounds::PlayAudioWithKey("character_snigger");
        Shake(0.3f, 12);
        head->SetActive(true);
        Bob(LeaveProp(coilBlueprint, box->PointToWorld(MOUTH)), head);
        co_await DieOfFright(ghost);
    }
    // The ghost falls over, and its own ghost rises from it.
    Routine DieOfFright(Ref<SceneObject> ghost) {
        constexpr float JUMP = 60, JUMPS = 0.25f, STIFF = 0.25f, FALLS = 0.3f, LOW = 26, SMALL = 0.9f,
                        SKY = 420, RISES = 1.8f;
        // The box is to the left of the ghost, so this jump leads up and away from it. The fall
        // then goes straight down from there.
        co_await MoveTo(ghost, ghost->Position() + Vector3(JUMP, JUMP, 0), JUMPS, Ease::OutBack);
        co_await Seconds(STIFF);
        const Vector3 place = FloorAt(ghost->Position().x) + Vector3(0, LOW, 0);
        StartRoutine(Turn(ghost, -90, FALLS, Ease::InQuad));
        co_await MoveTo(ghost, place, FALLS, Ease::InQuad);
        Sounds::PlayAudioWithKey("weapon_ground_paper");
        Effect("effects/Dust", place);
        // Made from the same blueprint at 0.9 of its size, while the ghost has 1.9, so the soul is
        // about half as large.
        Ref<SceneObject> soul = LeaveProp(ghostBlueprint, place, true);
        soul->SetLocalScale(soul->LocalScale() * SMALL);
        Unfold(soul);
        Sounds::PlayAudioWithKey("magic_skull_fatality_ghost");
        // Not awaited: the scene asks for its end after STIFF, while the soul is still rising.
        StartRoutine(MoveTo(soul, place + Vector3(0, SKY, 0), RISES));
        co_await Seconds(STIFF);
        EndSoon();
    }
    // His head bobs on its spring, less and less. A tween, not a routine: it goes on when the scene is over.
    static void Bob(Ref<SceneObject> coil, Ref<SceneObject> head) {
        constexpr float LENGTH = 96, STRETCH = 0.4f, LEAN = 16, WIDE = 1.8f, SIZE = 1.4f, HEAD_SIZE = 2,
                        SECONDS = 2.2f, TIMES = 6;
        head->SetLocalScale(Vector3(HEAD_SIZE));
        // `rest` fades from 1 to 0, and `swing` runs through six full cycles, each about 0.37
        // seconds. The factor 12 * t lets the coil shoot out to full length in the first twelfth,
        // about 0.18 seconds. At t = 0.5 its height is 1.4 * (1 + 0.4 * 0.25) = 1.54; at the end
        // it is 1.4, with no lean.
        Tween::Run(coil, SECONDS, [=](float t) {
            const float rest = (1 - t) * (1 - t), swing = 2 * PI * TIMES * t;
            coil->SetLocalScale(
                {WIDE, SIZE * std::min(1.f, 12 * t) * (1 + STRETCH * rest * std::cos(swing)), 1});
            coil->SetAngle(LEAN * rest * std::sin(swing * 0.7f));
            // Has to follow the coil's new scale and angle, as the head's place is computed from
            // them.
            head->SetPosition(coil->PointToWorld({0, LENGTH, 0}));
            // Angles above 180 are made negative before scaling, so a small lean to the other side
            // stays small: 350 becomes -10, and the head gets -15 instead of 525.
            head->SetAngle(1.5f * (coil->Angle() > 180 ? coil->Angle() - 360 : coil->Angle()));
        }).SetEase(Ease::Linear);
    }

    static constexpr Vector3 MOUTH{-3, 88, 0};  // the opening of the box, in its local space

    float timeMoveGrenade = 1, delayDropLegs = 0;
    Ref<SceneObject> boxBlueprint, coilBlueprint, ghostBlueprint;
};
REGISTER(FatalityJokerGrenade)
