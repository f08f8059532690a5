// A skull opens its mouth above the victim, and he floats in. It has no manners, but somebody cleans up.

#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/Hoist.h"
#include "sound/AudioManager.h"

class FatalityBroom : public FatalityHoist {
    FIELDS(FatalityBroom, FatalityHoist, fatalityAnimationDelay, skullAnimationBlueprint, skullPositionOffset,
           skullMouthPositionOffset, broomBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float SKY = 700, LEAVES = 0.7f;
        Announce();
        AudioManager::PlayAudioWithKey("witch_fatality");
        Frame(skullPositionOffset + 420);
        Ref<SceneObject> skull =
            Bring(skullAnimationBlueprint, Body()->Position() + Vector3(0, skullPositionOffset, 0));
        Ref<Skeleton> jaws = skull->GetBelow<Skeleton>();
        LookAt(skull);
        co_await Act(jaws, "appear");
        jaws->Play(0, "idle", true);
        co_await Seconds(fatalityAnimationDelay);
        Hook();
        jaws->DrawWith(jaws->Slot("seat"), Victim().SkeletonAnimation());
        co_await Raise(SeatOf(skull).y - Root()->Position().y + skullMouthPositionOffset);
        co_await Act(jaws, "bite", {{"Omnomnom", [this] { Swallow(); }}});
        co_await Act(jaws, "belch", {{"Belch", [this, skull] { Belch(SeatOf(skull)); }}});
        jaws->Play(0, "idle", true);
        PutAway(blow);
        if (IsOldJoke()) co_return co_await StagehandsWord(blow);
        // It has had enough.
        StartRoutine(MoveTo(skull, skull->Position() + Vector3(0, SKY, 0), LEAVES, Ease::InBack));
        co_await Sweep(Towards(blow));
    }

private:
    // Stroke by stroke out of the picture, with all that still lies about.
    Routine Sweep(float side) {
        constexpr float FROM = -480, LAST = 720, STROKE = 240, SECONDS = 0.24f, REACH = 190, LEAN = 16,
                        KICK = 820, UP = 160, PICTURE = 330;
        Ref<SceneObject> broom = Bring(broomBlueprint, Floor(side * FROM), side < 0);
        Light(&Object());
        Frame(PICTURE);
        std::vector<Ref<RigidBody>> dirt = Manager().CharacterRagdoll()->GetRigidbodyArray();
        for (const Ref<RigidBody>& piece : Object().GetAllBelow<RigidBody>()) dirt.push_back(piece);
        for (float x = FROM; x < LAST; x += STROKE) {
            if (x >= 0) Curtain();
            AudioManager::PlayAudioWithKey("weapon_whoosh");
            StartRoutine(Turn(broom, side * LEAN, SECONDS));
            co_await MoveTo(broom, Floor(side * (x + STROKE)), SECONDS, Ease::InQuad);
            Effect(AssetLink("effects/Dust"), nullptr, Floor(side * (x + STROKE)));
            for (const Ref<RigidBody>& part : dirt)
                if (part && std::abs(part->Position().x - Floor(side * (x + STROKE)).x) < REACH)
                    part->SetVelocity({side * KICK, UP, 0});
            co_await Turn(broom, -side * LEAN, SECONDS / 2);
        }
    }
    // The broom swallows the victim, but for his legs.
    void Swallow() {
        KeepOnly({"thigh_l", "thigh_r"});
        Victim().RemoveAllDriveIntoWeapon();
        LetGo();
        Gore(Head());
        Gore(Body());
        Wound();
        Shake(0.5f, 12);
        Cheer();
    }

    void Belch(Vector3 mouth) {
        Effect(AssetLink("effects/BurstBones"), nullptr, mouth);
        AudioManager::PlayAudioWithKey("joker_grenade_fatality_eat_finished");
        Shake(0.3f, 6);
    }

    float fatalityAnimationDelay = 2;
    Ref<SceneObject> skullAnimationBlueprint, broomBlueprint;
    float skullPositionOffset = 500;     // above him
    float skullMouthPositionOffset = 0;  // so far into the mouth he rises
};
REGISTER(FatalityBroom)
