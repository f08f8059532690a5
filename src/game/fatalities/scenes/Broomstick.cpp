// The skull on the broom grows, opens its mouth above the victim, and he floats in. It has no manners, but
// then it is a broom again, cleans up, and goes home.

#include "engine/tween/Tween.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/Hoist.h"
#include "sound/AudioManager.h"

class FatalityBroom : public FatalityHoist {
    FIELDS(FatalityBroom, FatalityHoist, fatalityAnimationDelay, skullAnimationBlueprint, skullPositionOffset,
           skullMouthPositionOffset, broomBlueprint, carpetBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float GROWS = 0.35f, HUNGRY = 2.5f;
        Announce();
        AudioManager::PlayAudioWithKey("witch_fatality");
        Frame(skullPositionOffset + 420);
        Ref<SceneObject> skull =
            Bring(skullAnimationBlueprint, Body()->Position() + Vector3(0, skullPositionOffset, 0));
        Ref<Skeleton> jaws = skull->GetBelow<Skeleton>();
        LookAt(skull);
        jaws->speed = HUNGRY;
        Tween::Run(
            skull, GROWS,
            [skull, from = blow.position, to = skull->Position(), size = skull->LocalScale()](float t) {
                skull->SetPosition(from + (to - from) * t);
                skull->SetLocalScale(size * Lerp(AS_ON_BROOM, 1, t));
            });
        co_await Act(jaws, "appear");
        jaws->Play(0, "idle", true);
        co_await Seconds(fatalityAnimationDelay);
        Hook();
        jaws->DrawWith(jaws->Slot("seat"), Victim().SkeletonAnimation());
        co_await Raise(SeatOf(skull).y - Root()->Position().y + skullMouthPositionOffset);
        co_await Act(jaws, "bite", {{"Omnomnom", [this] { Swallow(); }}});
        jaws->Play(0, "idle", true);
        PutAway(blow);
        if (IsOldJoke()) co_return co_await StagehandsWord(blow);
        co_await Sweep(skull, Towards(blow));
    }

private:
    static constexpr float AS_ON_BROOM = 0.12f;  // of its size

    // It has had enough.
    void Shrink(const Ref<SceneObject>& skull, const Ref<SceneObject>& broom) {
        constexpr float SECONDS = 0.35f;
        static constexpr Vector3 TOP{0, 130, 0};
        Tween::Run(skull, SECONDS, [=, from = skull->Position(), size = skull->LocalScale()](float t) {
            skull->SetPosition(from + (broom->PointToWorld(TOP) - from) * t);
            skull->SetLocalScale(size * Lerp(1, AS_ON_BROOM, t));
        }).OnComplete([skull] { skull->SetActive(false); });
    }
    // All in a heap, and the carpet over it. It was never seen again.
    Routine Sweep(Ref<SceneObject> skull, float side) {
        constexpr float FROM = -420, STROKE = 140, SECONDS = 0.2f, REACH = 190, LEAN = 16, KICK = 620,
                        UP = 120, PICTURE = 430, ASIDE = 60, FLAT = 0.25f, PATS = 0.16f, HIGH = 90,
                        NEAR = 290;
        Frame(PICTURE);
        Light(&Object());
        Ref<SceneObject> carpet = Leave(carpetBlueprint, Floor(side * ASIDE), side < 0);
        Ref<SceneObject> broom = Leave(broomBlueprint, Floor(side * FROM), side < 0);
        if (!carpet || !broom) co_return;
        Shrink(skull, broom);
        Unfold(carpet);
        std::vector<Ref<RigidBody>> dirt = Bodies();
        for (const Ref<RigidBody>& piece : Object().GetAllBelow<RigidBody>()) dirt.push_back(piece);
        for (float x = FROM + STROKE; x < 0; x += STROKE) {
            AudioManager::PlayAudioWithKey("weapon_whoosh");
            StartRoutine(Turn(broom, side * LEAN, SECONDS));
            co_await MoveTo(broom, Floor(side * x), SECONDS, Ease::InQuad);
            Effect("effects/Dust", Floor(side * x));
            for (const Ref<RigidBody>& part : dirt)
                if (part && std::abs(part->Position().x - Floor(side * x).x) < REACH)
                    part->SetVelocity({side * KICK, UP, 0});
            co_await Turn(broom, -side * LEAN, SECONDS / 2);
        }
        KeepOnly({});
        for (const Ref<RigidBody>& piece : Object().GetAllBelow<RigidBody>())
            piece->Object().SetActive(false);
        Ref<Picture> looks = carpet->Get<Picture>();
        looks->ShowPart("lifted", false);
        looks->ShowPart("flat", true);
        AudioManager::PlayAudioWithKey("weapon_ground_soft");
        co_await Turn(broom, 0, FLAT);
        const Vector3 heap = Floor(side * ASIDE);
        co_await MoveTo(broom, heap + Vector3(0, 2 * HIGH, 0), PATS, Ease::OutQuad);
        co_await MoveTo(broom, heap + Vector3(0, HIGH / 2, 0), PATS / 2, Ease::InQuad);
        AudioManager::PlayAudioWithKey("weapon_hit_soft");
        Shake(0.1f, 6);
        co_await Toss(broom, heap, 0, 0, PATS);
        Curtain();
        StartRoutine(HopToStar(broom, NEAR));
        co_await Seconds(FLAT);
        looks->ShowPart("eyes", true);  // is she gone?
    }
    // The broom swallows the victim, but for his legs.
    void Swallow() {
        KeepOnly({"thigh_l", "thigh_r"});
        AudioManager::PlayAudioWithKey("candy_trident_shark_bite");
        Victim().RemoveAllDriveIntoWeapon();
        LetGo();
        Spill();
        Shake(0.5f, 12);
        Cheer();
    }

    float fatalityAnimationDelay = 2;
    Ref<SceneObject> skullAnimationBlueprint, broomBlueprint, carpetBlueprint;
    float skullPositionOffset = 500;     // above him
    float skullMouthPositionOffset = 0;  // so far into the mouth he rises
};
REGISTER(FatalityBroom)
