/*
 * Rains money on the victim while the falling scene underneath drops the suitcase, then lets his
 * ghost tug at a bundle of money. Play starts RainMoney beside the base routine instead of waiting
 * for it. StrikeVictim adds gore and starts ComeBack, which needs the hit that Play has stored in
 * weaponHit.
 */
#include "engine/tween/Tween.h"
#include "game/fatalities/Falling.h"
#include "sound/Sounds.h"

// Money rains on the victim, more and more of it, and last comes the suitcase, which kills him. They say you
// can't take it with you, but his ghost tries.
class FatalitySuiteCase : public FatalityDumpedSign {
    FIELDS(FatalitySuiteCase, FatalityDumpedSign, fatalitiesBricksBlueprints, moneyFlightEffectBlueprint,
           fatalityDelay, delayBetweenBricks, moneyEffectHeight, effectMultiplier, bundleBlueprint,
           ghostBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float VIEW_HEIGHT = 600;
        Pose("finish_him");
        Frame(VIEW_HEIGHT);
        // StrikeVictim is given no hit, so it is kept here for ComeBack.
        weaponHit = hit;
        StartRoutine(RainMoney());
        co_await FatalityDumpedSign::Play(hit);
    }
    void StrikeVictim() override {
        constexpr float SECONDS = 0.6f, SHAKE = 16;
        FatalityDumpedSign::StrikeVictim();
        // Only what goes beyond the base class's share is added: a multiplier of 1 adds nothing.
        MoreGuts(effectMultiplier - 1);
        Effect(moneyFlightEffectBlueprint, nullptr, Body()->Position());
        Shake(SECONDS, SHAKE);
        StartRoutine(ComeBack());
    }

private:
    // His ghost comes back for one bundle of money, and can't lift it.
    Routine ComeBack() {
        constexpr float SETTLES = 0.7f, HEIGHT = 400, ASIDE = 225, SKY = 480, LOW = 70, SINKS = 0.55f,
                        SIZE = 1.6f, RISES = 0.28f, HIGH = 130, FALLS = 0.14f, TUG = 26, BREATH = 0.1f;
        static constexpr Vector3 ARMS{16, -34, 0};
        co_await Seconds(SETTLES);
        HideWeapon(weaponHit);  // the thrown suitcase would be in the way
        const float side = Victim().IsFlipped() ? -1 : 1;
        Frame(HEIGHT, side * ASIDE / 2);
        // Done before the ghost and the bundle are created, so that they are not sent to the back
        // layer too.
        for (SceneObject* gore : Object().Children())
            Renderer::SetSortingLayerRecursively(*gore, "FatalityDimIgnore_Back");
        const Vector3 ground = Floor(side * ASIDE) + Vector3(0, LOW, 0);
        Ref<SceneObject> ghost = LeaveProp(ghostBlueprint, ground + Vector3(0, SKY, 0), side < 0);
        if (!ghost) co_return;
        ghost->SetLocalScale(ghost->LocalScale() * SIZE);
        co_await MoveTo(ghost, ground, SINKS);
        Sounds::PlayAudioWithKey("money_box_filling");
        // The ghost is enlarged by SIZE, so the bundle it carries is scaled by 1 / 1.6 = 0.625 to
        // keep its own size.
        Wear(ghost, LeaveProp(bundleBlueprint, ground), ARMS, 1 / SIZE);
        co_await Seconds(BREATH);
        Sounds::PlayAudioWithKey("character_haul");
        co_await MoveTo(ghost, ground + Vector3(0, HIGH, 0), RISES, Ease::OutQuad);
        co_await MoveTo(ghost, ground, FALLS, Ease::InQuad);
        Sounds::PlayAudioWithKey("coins_get_little");
        Shake(FALLS, 4);
        EndSoon();
        Sounds::PlayAudioWithKey("character_haul");
        // Goes up and down without end, and so outlives this routine. That is why the lambda holds
        // copies of the ghost and the position, not references.
        Tween::Run(ghost, RISES,
                   [=](float t) {  // the ghost keeps pulling
                       ghost->SetPosition(ground + Vector3(0, TUG * t, 0));
                   })
            .SetEase(Ease::OutQuad)
            .Loops(-1, true);
    }
    // Waits before each shower, the first included: with a fatalityDelay of 1, a
    // delayBetweenBricks of 0.5 and three showers, the last one drops after 2.5 seconds. The
    // winning pose follows at once.
    Routine RainMoney() {
        co_await Seconds(fatalityDelay);
        Effect(moneyFlightEffectBlueprint, nullptr, Body()->Position() + Vector3(0, moneyEffectHeight, 0));
        for (const Ref<FatalityBricks>& shower : fatalitiesBricksBlueprints) {
            co_await Seconds(delayBetweenBricks);
            DropBricks(shower);
        }
        Pose("win");
    }

    std::vector<Ref<FatalityBricks>> fatalitiesBricksBlueprints;  // dropped one after the other
    AssetLink moneyFlightEffectBlueprint;
    float fatalityDelay = 0, delayBetweenBricks = 0, moneyEffectHeight = 0;
    int effectMultiplier = 1;
    CollisionInfo weaponHit;
    Ref<SceneObject> bundleBlueprint, ghostBlueprint;
};
REGISTER(FatalitySuiteCase)
