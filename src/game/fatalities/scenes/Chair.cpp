// The shooter falls from above with his chair, and sits down. It doesn't bear him. There is another
// chair, but that one is taken, and moves to the first row.

#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

class FatalityFoldingChair : public FatalityBase {
    FIELDS(FatalityFoldingChair, FatalityBase, delayBeforeStart, bloodEffectMultiplier, smokeEffectBlueprint,
           flashOffset, tavrekfallOffset, standUpDelay, tavrekFallingSound, bodyPartsAppearDelay,
           chairBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float BRISK = 2;
        Announce();
        Victim().ApplyCharacterRagdoll(false);
        Victim().TakeBlow(blow);
        Collapse();  // he lies, or nobody could sit down on him
        Frame(480);
        co_await Seconds(delayBeforeStart);
        AudioManager::PlayAudioWithKey(tavrekFallingSound);
        const float aside = Actor().IsFlipped() ? -tavrekfallOffset : tavrekfallOffset;
        Actor().Object().SetPosition(FloorAt(Body()->Position().x + aside));
        Actor().SkeletonAnimation()->speed = BRISK;
        co_await Act(Actor().SkeletonAnimation(), "tav_rek_fatality",
                     {{"Down_Fight", [this] { StartRoutine(Flatten()); }}});
        PutAway(blow);
        for (float way : {-flashOffset.x, flashOffset.x})
            Effect(smokeEffectBlueprint, nullptr, Actor().Position() + Vector3(way, 0, 0));
        AudioManager::PlayAudioWithKey("arrow_firework_main_explosion");
        AudioManager::PlayAudioWithKey("frozen_spear_fatality_explode_4", 0.5f);
        Cheer();
        co_await Seconds(standUpDelay);
        Actor().SkeletonAnimation()->speed = 1;
        co_await SitDown(Actor().IsFlipped() ? -1.f : 1.f);
        Actor().PlayStandUpAnimation();
    }

private:
    Routine SitDown(float side) {
        constexpr float HEIGHT = 340, ASIDE = 150, SKY = 700, CLEARS = 0.2f, QUIET = 0.3f, FALLS = 0.3f,
                        SEAT = 74, NEAR = 300;
        const float x = Actor().Position().x + side * ASIDE;
        Frame(HEIGHT, FloorAt(x - side * ASIDE / 2));
        co_await Seconds(CLEARS);
        Ref<SceneObject> chair = Leave(chairBlueprint, FloorAt(x)), head = TakeHead();
        if (!chair || !head) co_return Curtain();
        const Vector3 seat = chair->Position() + Vector3(0, SEAT + ChinOf(head), 0);
        head->SetPosition(seat + Vector3(0, SKY, 0));
        head->SetAngle(0);
        co_await Drop(chair);
        co_await Seconds(QUIET);
        co_await MoveTo(head, seat, FALLS, Ease::InQuad);
        AudioManager::PlayAudioWithKey("weapon_ground_soft");
        co_await Seconds(QUIET);
        head->SetParent(chair);
        Curtain();
        StartRoutine(HopToStar(chair, NEAR));
    }
    Routine Flatten() {
        AudioManager::PlayAudioWithKey("pickaxe_fatality_explode");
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
    Vector3 flashOffset{0};        // of the smoke to both sides, and of the burst from the head
    float tavrekfallOffset = -50;  // so far beside the victim he comes down
    float standUpDelay = 0;
    std::string tavrekFallingSound;
    float bodyPartsAppearDelay = 0.2f;
    Ref<SceneObject> chairBlueprint;
};
REGISTER(FatalityFoldingChair)
