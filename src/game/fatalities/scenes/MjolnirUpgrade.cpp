// Lightning never strikes twice in the same place. It strikes as often as it likes. Then it clears up, over
// two smoking boots.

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
        constexpr float RISE = 0.5f, LOW = 60;  // seconds until the pieces come down, and units
        constexpr float CLEARS_UP = 0.3f, LOOKS = 0.4f, CLOSER = 330;
        Announce();
        Frame(560);
        for (const LightningParameters& bolt : lightningParameters) {
            co_await Seconds(bolt.delay);
            Strike(bolt);
        }
        PutAway(blow);
        FallApart(Towards(blow));
        const float ground = Floor().y + LOW;
        co_await Seconds(RISE);
        co_await Until([=, this] { return Body()->Position().y < ground; });
        Cover(collidedBoneSystems);
        co_await Seconds(CLEARS_UP);
        Frame(CLOSER);
        Unfold(Leave(rainbowBlueprint, Floor()));
        AudioManager::PlayAudioWithKey("win_additional");
        co_await Seconds(LOOKS);
        Curtain();
    }

private:
    void Strike(const LightningParameters& bolt) {
        constexpr float ELECTRIC_SECONDS = 0.9f;
        Victim().ApplyCharacterRagdoll(false);
        AudioManager::PlayAudioWithKey("mjolnir_upgraded_brutality_lightning");
        Effect(lightning, Manager().GetLevel()->FXsTransform(), BodyOf(Body())->Position());
        Hurl({0, bolt.jumpForce, 0});
        Victim().StartElectricityEffect();
        Victim().StopElectricityEffect(ELECTRIC_SECONDS);
        Shake(0.5f, bolt.shakeAmplitude);
    }
    void FallApart(float away) {
        constexpr float DRIFT = 330;
        BurstOpen();
        Push({away * DRIFT, 0, 0});  // or all would come down on the boots
        LeaveBoots();
        Cover(flyingBoneSystems);
        AudioManager::PlayAudioWithKey("green_arrow_brutality_explode");
        ShowBrutalityEffect();
    }

    AssetLink lightning;
    Ref<SceneObject> rainbowBlueprint;
    std::vector<LightningParameters> lightningParameters;
    std::vector<BoneParticleSystem> flyingBoneSystems,
        collidedBoneSystems;  // of the pieces; when they have landed
};
REGISTER(FatalityMjolnirUpgrade)
