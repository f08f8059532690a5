/*
 * Plays the scene as one coroutine, Play, which waits out set delays between its steps, then
 * awaits WaitForImpact and Explode in turn. The two showers are dropped separately, and Play keeps
 * both, so that arrows stuck in the parasol can be hidden before the explosion. Both helpers use
 * the parasol that Play has created, so they may run only after Play's check of it. If the first
 * shower or the parasol is missing, the victim bursts open at once.
 */
#include "engine/core/Clock.h"
#include "game/fatalities/Bricks.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// Arrows rain on the victim, who puts up a parasol. It stops every single one, but the last one has a fuse.
class FatalityBurningArrows : public FatalityBase {
    FIELDS(FatalityBurningArrows, FatalityBase, fatalityArrowsBlueprint, fatalityExplosiveArrowsBlueprint,
           startFatalityDelay, lastArrowDelay, explodeEffectBlueprint, parasolBlueprint)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float OPENS = 0.3f, RELIEF = 0.5f, FIZZES = 0.45f;
        PlayDrum();
        Frame(VIEW_HEIGHT);
        co_await Seconds(startFatalityDelay);
        Pose("scare");
        Ref<FatalityBricks> rain = DropBricks(fatalityArrowsBlueprint);
        co_await Seconds(OPENS);
        parasol = LeaveProp(parasolBlueprint, Floor());
        if (!rain || !parasol) co_return BurstOpen();
        // Kinematic, so that neither gravity nor the arrows' impacts move it.
        parasol->Get<RigidBody>()->SetKinematic(true);
        Unfold(&parasol->GetBelow<Picture>()->Object());
        Sounds::PlayAudioWithKey("weapon_ground_paper");
        // lastArrowDelay counts from the first shower to the second, so the waits before and after
        // this one are taken off: by default 2 - 0.3 - 0.5 = 1.2 seconds. It has to be at least
        // 0.8.
        co_await Seconds(lastArrowDelay - OPENS - RELIEF);
        PlayDeath("relief");
        co_await Seconds(RELIEF);
        Ref<FatalityBricks> last = DropBricks(fatalityExplosiveArrowsBlueprint);
        if (!last) co_return;
        co_await WaitForImpact(last);
        PlayLoop("arrow_firework_idle");
        Pose("finish_him");
        co_await Seconds(FIZZES);
        Sounds::StopAudioWithKey("arrow_firework_idle", 0);
        // Explode hides the cloth, and arrows stuck in it would be left hanging in the air.
        for (const Ref<FatalityBricks>& shower : {rain, last})
            for (const Ref<FatalityBrick>& arrow : shower->Bricks())
                if (arrow && arrow->Object().IsBelow(*parasol)) arrow->Object().SetActive(false);
        co_await Explode();
    }

private:
    static constexpr float VIEW_HEIGHT = 480, TOP = 310;

    // Waits until the last arrow sticks in the parasol or in him.
    Routine WaitForImpact(Ref<FatalityBricks> last) {
        constexpr float LATEST = 2;
        bool hasStruck = false;
        // The time limit keeps a shower that hits nothing from holding up the scene.
        for (float waited = 0; !hasStruck && waited < LATEST; waited += Clock::STEP) {
            co_await NextPhysicsStep();
            for (const Ref<FatalityBrick>& arrow : last->Bricks()) {
                LookAt(&arrow->Object());
                // One arrow's hit is enough, and later arrows that have missed don't undo it.
                hasStruck |= arrow->HasStruckVictim() || arrow->Object().IsBelow(*parasol);
            }
        }
    }
    // The arrow explodes. His head flies highest of all, and comes down on the parasol's ribs.
    Routine Explode() {
        constexpr float QUIET = 0.35f, SKY = 600, FALLS = 0.35f, LEAN = 14, SWAYS = 0.13f, SIZE = 1.35f;
        const Vector3 top = Floor() + Vector3(0, TOP, 0);
        Effect(explodeEffectBlueprint, nullptr, top - Vector3(0, TOP / 3, 0));
        Sounds::PlayAudioWithKey("arrow_firework_main_explosion");
        Picture& art = *parasol->GetBelow<Picture>();
        art.ShowPart("cloth", false);
        art.ShowPart("ribs", true);
        Ref<SceneObject> head = TakeHead();
        if (head) head->SetActive(false);
        BurstOpen();
        HideBody();
        Shake(0.5f, 14);
        if (!head) co_return EndSoon();
        co_await Seconds(QUIET);
        head->SetActive(true);
        head->SetLocalAngle(0);
        head->SetLocalScale(Vector3(SIZE));
        // 310 + 600 = 910 units above the floor, so he drops in from far above the view.
        head->SetPosition(top + Vector3(0, SKY, 0));
        Light(head);
        co_await MoveTo(head, top, FALLS, Ease::InQuad);
        Sounds::PlayAudioWithKey("weapon_hit_wood");
        Shake(0.15f, 6);
        // Comes before the swaying, so that its 4 * 0.13 = 0.52 seconds don't put off the end.
        EndSoon();
        for (float angle : {LEAN, -LEAN, LEAN / 2, 0.f}) co_await Turn(head, angle, SWAYS);
    }
    Ref<FatalityBricks> fatalityArrowsBlueprint, fatalityExplosiveArrowsBlueprint;
    float startFatalityDelay = 2, lastArrowDelay = 2;
    AssetLink explodeEffectBlueprint;
    Ref<SceneObject> parasolBlueprint, parasol;
};
REGISTER(FatalityBurningArrows)
