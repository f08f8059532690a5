// The shooter falls from the sky with a chair, and sits down on the victim. When the shooter gets up, the
// victim's head sticks to his bottom. The free chair goes to the victim's ghost.

#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

class FatalityFoldingChair : public FatalityBase {
    FIELDS(FatalityFoldingChair, FatalityBase, delayBeforeStart, bloodEffectMultiplier, smokeEffectBlueprint,
           flashOffset, tavrekfallOffset, standUpDelay, tavrekFallingSound, bodyPartsAppearDelay,
           chairBlueprint, ghostBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float BRISK = 2.2f;
        PlayDrum();
        Victim().ApplyCharacterRagdoll(false);
        Victim().KnockBack(hit);
        Collapse();  // the shooter can only sit down on him if he lies
        Frame(400);
        co_await Seconds(delayBeforeStart);
        Sounds::PlayAudioWithKey(tavrekFallingSound);
        const float aside = Shooter().IsFlipped() ? -tavrekfallOffset : tavrekfallOffset;
        Shooter().Object().SetPosition(FloorAt(Body()->Position().x + aside));
        Shooter().SkeletonAnimation()->speed = BRISK;
        {
            const LargeChair chair(Shooter().SkeletonAnimation());
            co_await PlayAnimation(Shooter().SkeletonAnimation(), "tav_rek_fatality",
                                   {{"Down_Fight", [this] { StartRoutine(Flatten()); }}});
        }
        HideWeapon(hit);
        for (float way : {-flashOffset.x, flashOffset.x})
            Effect(smokeEffectBlueprint, nullptr, Shooter().Position() + Vector3(way, 0, 0));
        Sounds::PlayAudioWithKey("arrow_firework_main_explosion");
        Sounds::PlayAudioWithKey(PLANKS);
        Sounds::PlayAudioWithKey("frozen_spear_fatality_explode_4", 0.5f);
        Cheer();
        co_await Seconds(standUpDelay);
        co_await GetUp();
    }

private:
    // Enlarges the shooter's chair, which would hardly be seen below him, for as long as this object exists.
    struct LargeChair {
        explicit LargeChair(const Ref<Skeleton>& owner) : owner(owner) { Resize(1.45f); }
        ~LargeChair() { Resize(1); }
        void Resize(float size) {
            if (owner) owner->SetBoneScale(owner->Bone("thing"), Vector2(size));
        }
        Ref<Skeleton> owner;
    };
    // The shooter gets up, and turns after the head like a dog after its tail.
    Routine GetUp() {
        constexpr float HEIGHT = 320, STANDS = 0.55f, QUICK = 2.4f, LOOKS = 0.25f, LEAP = 260, SEAT = 74,
                        SOUL = 28, COMES = 0.45f;
        Frame(HEIGHT, Shooter().Position());
        Shooter().SkeletonAnimation()->speed = QUICK;
        Shooter().PlayStandUpAnimation();
        co_await Seconds(STANDS);
        for (int look = 0; look < 3; ++look) {
            Sounds::PlayAudioWithKey("weapon_whoosh");
            Shooter().SetIsFlipped(!Shooter().IsFlipped());
            co_await Seconds(LOOKS);
        }
        const Vector3 place = FloorAt(Shooter().Position().x);
        ReturnShooter(LEAP);
        Unfold(LeaveProp(chairBlueprint, place));
        Ref<SceneObject> ghost = LeaveProp(ghostBlueprint, place + Vector3(0, 4 * SEAT, 0));
        co_await MoveTo(ghost, place + Vector3(0, SEAT + SOUL, 0), COMES);
        Sounds::PlayAudioWithKey("weapon_ground_soft");
    }
    // Sticks the victim's head to the shooter's bottom, looking backwards.
    void Stick(const Ref<SceneObject>& head) {
        constexpr float SIZE = 0.8f;
        static constexpr Vector3 BOTTOM{-50, -44, 0};
        if (!head) return;
        Wear(CreateBoneAnchor(Shooter().SkeletonAnimation(), "body"), head, BOTTOM, SIZE);
        TurnRound(head);
    }
    Routine Flatten() {
        Sounds::PlayAudioWithKey("pickaxe_fatality_explode");
        Stick(TakeHead());
        HideBody();
        Ref<FatalityEffect> effects = Effects();
        effects->EmitBrainEffect(Victim().CharacterType(), &Object(), Head()->Position() + flashOffset, 0);
        MoreGuts(bloodEffectMultiplier);
        Shake(1, 5);
        co_await Seconds(bodyPartsAppearDelay);
        effects->EmitBrain(&Object(), Head()->Position(), {0, 1, 0});
        effects->EmitGuts(&Object(), Body()->Position(), {0, 1, 0});
    }

    float delayBeforeStart = 3;
    int bloodEffectMultiplier = 5;
    AssetLink smokeEffectBlueprint;
    // Offset from the victim's head to the gore. Its x is also the distance from the shooter to the smoke.
    Vector3 flashOffset{0};
    float tavrekfallOffset = -50;  // units beside the victim, where the shooter lands
    float standUpDelay = 0;
    std::string tavrekFallingSound;
    float bodyPartsAppearDelay = 0.2f;
    Ref<SceneObject> chairBlueprint, ghostBlueprint;
};
REGISTER(FatalityFoldingChair)
