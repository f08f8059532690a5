// Lightning strikes the victim again and again. Then it clears up, and his boots cross a rainbow to the pot
// of gold at its end. Gold conducts rather well: lightning strikes the pot, too.

#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

struct LightningParameters {
    float delay = 0;      // seconds since the last lightning
    float jumpForce = 0;  // units per second, upwards
    float shakeAmplitude = 0;
    RECORD(LightningParameters, delay, jumpForce, shakeAmplitude)
};

class FatalityMjolnirUpgrade : public FatalityBase {
    FIELDS(FatalityMjolnirUpgrade, FatalityBase, lightning, lightningParameters, flyingBoneSystems,
           collidedBoneSystems, rainbowBlueprint, potBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float CLEARS_UP = 0.55f, LOOKS = 0.3f, CLOSER = 310, ASIDE = 60, BLISS = 0.5f,
                        LISTENS = 0.3f;
        PlayDrum();
        Frame(560);
        for (const LightningParameters& bolt : lightningParameters) {
            co_await Seconds(bolt.delay);
            Strike(bolt);
        }
        HideWeapon(hit);
        away = FlightSide(hit);
        const std::vector<Ref<SceneObject>> boots = {CutOut("shin_r"), CutOut("shin_l")};
        FallApart();
        for (const Ref<SceneObject>& boot : boots) PutDown(boot, boot == boots.front() ? APART : -APART);
        StartRoutine(Smoulder());
        co_await Seconds(CLEARS_UP);
        rainbowCenter = Floor(-away * RADIUS);
        Frame(CLOSER, rainbowCenter - Vector3(away * ASIDE, 0, 0));
        for (SceneObject* gore : Object().Children())
            Renderer::SetSortingLayerRecursively(*gore, "FatalityDimIgnore_Back");
        Unfold(LeaveProp(rainbowBlueprint, rainbowCenter));
        pot = LeaveProp(potBlueprint, rainbowCenter - Vector3(away * RADIUS, 0, 0));
        if (!pot) co_return EndSoon();
        Unfold(pot);
        Light(pot);
        Sounds::PlayAudioWithKey("win_additional");
        co_await Seconds(LOOKS);
        StartRoutine(CrossRainbow(boots.front(), APART));
        co_await Seconds(LOOKS / 2);
        co_await CrossRainbow(boots.back(), -APART);
        co_await Seconds(BLISS);
        for (TweenHandle& kick : kicks) kick.Kill();
        co_await Seconds(LISTENS);  // the boots hold still, and listen
        StrikePot(boots);
        co_await Seconds(LOOKS);
        EndSoon();
    }

private:
    void Strike(const LightningParameters& bolt) {
        constexpr float ELECTRIC_SECONDS = 0.9f;
        Victim().ApplyCharacterRagdoll(false);
        Sounds::PlayAudioWithKey("mjolnir_upgraded_brutality_lightning");
        // The lightning goes through him into the ground, and leaves its mark there.
        Effect(lightning, Marks(), FloorAt(BodyOf(Body())->Position().x));
        Hurl({0, bolt.jumpForce, 0});
        Victim().StartElectricityEffect();
        Victim().StopElectricityEffect(ELECTRIC_SECONDS);
        Shake(0.5f, bolt.shakeAmplitude);
    }
    void FallApart() {
        constexpr float DRIFT = 80;
        BurstOpen();
        Push({away * DRIFT, 0, 0});  // the boots stay: they were cut out before
        AddBoneEffects(flyingBoneSystems);
        Sounds::PlayAudioWithKey("green_arrow_brutality_explode");
        ShowBrutalityEffect();
    }
    // Puts the collidedBoneSystems on his parts when they have landed.
    Routine Smoulder() {
        constexpr float RISE = 0.5f, LOW = 60;  // seconds and units
        const float ground = Floor().y + LOW;
        co_await Seconds(RISE);
        co_await Until([=, this] { return Body()->Position().y < ground; });
        AddBoneEffects(collidedBoneSystems);
    }
    // Stands a boot where he stood, `aside` units from the middle.
    void PutDown(const Ref<SceneObject>& boot, float aside) {
        if (!boot) return;
        boot->SetLocalScale(boot->LocalScale() * LARGE);
        boot->SetLocalAngle(UprightAngle(boot));
        boot->SetPosition(Floor(aside) + Vector3(0, KneeHeight(boot), 0));
    }
    // Height of a boot from sole to knee: some fighters have short legs.
    static float KneeHeight(const Ref<SceneObject>& boot) {
        float sole = boot->Position().y;
        for (const Ref<Picture>& part : boot->GetAllBelow<Picture>())
            sole = std::min(sole, part->Bounds().min.y);
        return boot->Position().y - sole;
    }
    static float UprightAngle(const Ref<SceneObject>& boot) { return boot->IsMirrored() ? 90 : -90; }
    // The boot climbs the rainbow step by step, looks around at the top, slides down in one go, and dives
    // into the pot.
    Routine CrossRainbow(Ref<SceneObject> boot, float aside) {
        constexpr float STEPS = 4, LIFT = 12, CLIMBS = 0.6f, LOOKS = 0.25f, SLIDES = 0.35f, SLIDE_WAY = 0.7f,
                        HIGH = 45, DIVES = 0.25f, MOUTH = 72, VISIBLE = 58, LEAN = 16, KICKS = 0.09f;
        if (!boot) co_return;
        const float knee = KneeHeight(boot);
        auto put = [=, this](float way, float lift) {  // way: 0 start, 1 top, 2 end of the rainbow
            const float angle = PI / 2 * way;
            boot->SetPosition(rainbowCenter + Vector3(away * RADIUS * std::cos(angle),
                                                      RADIUS * std::sin(angle) + knee + lift, 0));
        };
        Tween::Run(boot, CLIMBS, [=](float t) {
            const float step = std::floor(STEPS * t), stride = std::min(1.f, 2 * (STEPS * t - step));
            put((step + stride) / STEPS, LIFT * std::sin(PI * stride));  // a step, and a rest
        }).SetEase(Ease::Linear);
        co_await Seconds(CLIMBS + LOOKS);
        Sounds::PlayAudioWithKey("bowkiter_wohoo");
        Tween::Run(boot, SLIDES, [=](float t) { put(1 + SLIDE_WAY * t, 0); }).SetEase(Ease::InQuad);
        co_await Seconds(SLIDES);
        co_await Toss(boot, pot->Position() + Vector3(aside, MOUTH + VISIBLE - knee, 0), HIGH, away / 2,
                      DIVES);
        Sounds::PlayAudioWithKey("coins_power_up_destroy");
        Effect("effects/FlyingGold", pot->Position() + Vector3(0, MOUTH, 0));
        kicks.push_back(Wag(boot, -UprightAngle(boot), LEAN, KICKS));
    }
    // Lightning strikes the pot, too. Black boots look out of a black pot.
    void StrikePot(const std::vector<Ref<SceneObject>>& boots) {
        constexpr Color SOOT{0.27f, 0.25f, 0.3f, 1};
        constexpr float SOLE = 60;
        Effect(lightning, Marks(), pot->Position());
        Sounds::PlayAudioWithKey("mjolnir_upgraded_brutality_lightning");
        Shake(0.5f, 16);
        std::vector<Ref<SceneObject>> struck = boots;
        struck.push_back(pot);
        for (const Ref<SceneObject>& each : struck)
            if (each)
                for (const Ref<Renderer>& seen : each->GetAllBelow<Renderer>()) seen->SetTint(SOOT);
        for (const Ref<SceneObject>& boot : boots)
            if (boot) Effect("effects/Smoulder", boot->Position() + Vector3(0, SOLE, 0));
    }

    static constexpr float RADIUS = 158;              // of the rainbow
    static constexpr float LARGE = 1.5f, APART = 17;  // of the boots: scale; units from the middle
    float away = 1;
    Vector3 rainbowCenter{0};
    std::vector<TweenHandle> kicks;
    Ref<SceneObject> pot;
    AssetLink lightning;
    Ref<SceneObject> rainbowBlueprint, potBlueprint;
    std::vector<LightningParameters> lightningParameters;
    std::vector<BoneParticleSystem> flyingBoneSystems;    // effects on his flying parts
    std::vector<BoneParticleSystem> collidedBoneSystems;  // effects on the parts that have landed
};
REGISTER(FatalityMjolnirUpgrade)
