// Lightning never strikes twice in the same place. It strikes as often as it likes. Then it clears up, and
// two boots know where to go.

#include "engine/tween/Tween.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

struct LightningParameters {
    float delay = 0;      // seconds before this one
    float jumpForce = 0;  // units a second, upwards
    float shakeAmplitude = 0;
    RECORD(LightningParameters, delay, jumpForce, shakeAmplitude)
};

class FatalityMjolnirUpgrade : public FatalityBase {
    FIELDS(FatalityMjolnirUpgrade, FatalityBase, lightning, lightningParameters, flyingBoneSystems,
           collidedBoneSystems, rainbowBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float CLEARS_UP = 0.7f, LOOKS = 0.3f, CLOSER = 310;
        Announce();
        Frame(560);
        for (const LightningParameters& bolt : lightningParameters) {
            co_await Seconds(bolt.delay);
            Strike(bolt);
        }
        PutAway(blow);
        const float away = Towards(blow);
        const std::vector<Ref<RigidBody>> boots = FallApart(away);
        StartRoutine(Smoulder());
        co_await Seconds(CLEARS_UP);
        Frame(CLOSER, -away * RADIUS);
        for (SceneObject* gore : Object().Children())
            Renderer::SetSortingLayerBelow(*gore, "FatalityDimIgnore_Back");
        Unfold(Leave(rainbowBlueprint, Floor(-away * RADIUS)));
        AudioManager::PlayAudioWithKey("win_additional");
        co_await Seconds(LOOKS);
        for (const Ref<RigidBody>& boot : boots) {
            StartRoutine(Cross(boot, away));
            co_await Seconds(LOOKS / 2);
        }
        co_await Seconds(OVER - 3 * LOOKS);
        Curtain();
    }

private:
    void Strike(const LightningParameters& bolt) {
        constexpr float ELECTRIC_SECONDS = 0.9f;
        Victim().ApplyCharacterRagdoll(false);
        AudioManager::PlayAudioWithKey("mjolnir_upgraded_brutality_lightning");
        // Through him, into the ground: that is where it leaves a mark.
        Effect(lightning, Marks(), FloorAt(BodyOf(Body())->Position().x));
        Hurl({0, bolt.jumpForce, 0});
        Victim().StartElectricityEffect();
        Victim().StopElectricityEffect(ELECTRIC_SECONDS);
        Shake(0.5f, bolt.shakeAmplitude);
    }
    std::vector<Ref<RigidBody>> FallApart(float away) {
        constexpr float DRIFT = 80;
        BurstOpen();
        Push({away * DRIFT, 0, 0});  // by then the boots have left
        Cover(flyingBoneSystems);
        AudioManager::PlayAudioWithKey("green_arrow_brutality_explode");
        ShowBrutalityEffect();
        return LeaveBoots();
    }
    // When the pieces have come down.
    Routine Smoulder() {
        constexpr float RISE = 0.5f, LOW = 60;  // seconds and units
        const float ground = Floor().y + LOW;
        co_await Seconds(RISE);
        co_await Until([=, this] { return Body()->Position().y < ground; });
        Cover(collidedBoneSystems);
    }
    // Up the rainbow step by step, a look from the top, and down in one go.
    Routine Cross(Ref<RigidBody> boot, float away) {
        constexpr float STEPS = 4, LIFT = 12, CLIMBS = 0.8f, LOOKS = 0.3f, SLIDES = OVER - CLIMBS - LOOKS;
        const float knee = boot->Position().y - Floor().y;
        const Vector3 middle = Floor(-away * RADIUS) + Vector3(0, knee, 0);
        auto put = [=](float way, float lift) {  // 0 to 2: a quarter each
            const float angle = PI / 2 * way;
            boot->Object().SetPosition(
                middle + Vector3(away * RADIUS * std::cos(angle), RADIUS * std::sin(angle) + lift, 0));
        };
        Tween::Run(boot, CLIMBS, [=](float t) {
            const float step = std::floor(STEPS * t), stride = std::min(1.f, 2 * (STEPS * t - step));
            put((step + stride) / STEPS, LIFT * std::sin(PI * stride));  // a step, and a rest
        }).SetEase(Ease::Linear);
        co_await Seconds(CLIMBS + LOOKS);
        AudioManager::PlayAudioWithKey("bowkiter_wohoo");
        Tween::Run(boot, SLIDES, [=](float t) {
            put(1 + t, 0);
            boot->Object().SetLocalAngle(-90 + away * 90 * t);
        }).SetEase(Ease::InQuad);
        co_await Seconds(SLIDES);
    }

    static constexpr float RADIUS = 162, OVER = 1.6f;  // of the rainbow; seconds until they are over it
    AssetLink lightning;
    Ref<SceneObject> rainbowBlueprint;
    std::vector<LightningParameters> lightningParameters;
    std::vector<BoneParticleSystem> flyingBoneSystems;    // of the pieces
    std::vector<BoneParticleSystem> collidedBoneSystems;  // when they have landed
};
REGISTER(FatalityMjolnirUpgrade)
