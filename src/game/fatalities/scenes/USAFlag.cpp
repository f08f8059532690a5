#include "engine/tween/Tween.h"
#include "game/fatalities/Falling.h"
#include "sound/AudioManager.h"

// A sound, so many seconds after something.
struct SoundElement {
    std::string soundName;
    float time = 0;
    RECORD(SoundElement, soundName, time)
};

// There is a steer on top of that flagpole, and it takes him on its horns, ever higher. In the end they suit
// him.
class FatalityUSAFlag : public FatalitySatelite {
    FIELDS(FatalityUSAFlag, FatalitySatelite, jumpForce, fireworksDelay, jetEffectBlueprint,
           fireworksEffectBlueprint, sounds)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float CAMERA_HEIGHT = 700;
        Pose("finish_him");
        Frame(CAMERA_HEIGHT);
        thrown = blow;
        co_await FatalitySatelite::Play(blow);
    }
    void Launch() override {
        FatalitySatelite::Launch();
        KeepUpright();
    }
    Vector3 LaunchVelocity() const override { return {0, FatalitySatelite::LaunchVelocity().y, 0}; }
    void StrikeVictim() override {
        AudioManager::PlayAudioWithKey("satellite_character_collision");
        Shake(0.4f, 10);
        StartRoutine(Plant());
        StartRoutine(Rodeo());
    }

private:
    Routine Plant() {
        constexpr float HEIGHT = 130, SECONDS = 0.12f;
        Satelite()->SetLayerOfAll("CharacterGuts");
        if (Ref<RigidBody> pole = Satelite()->Get<RigidBody>()) pole->SetKinematic(true);
        co_await MoveTo(Satelite(), Floor() + Vector3(0, HEIGHT, 0), SECONDS, Ease::InQuad);
        AudioManager::PlayAudioWithKey("weapon_ground_pierce");
    }
    Routine Rodeo() {
        constexpr float JET = 2, FIRST = 0.85f, HORNS = 160;
        Limp();
        Butt(FIRST);
        co_await Until([this] {
            return BodyOf(Body())->Velocity().y < 0 &&
                   Body()->Position().y < Satelite()->Position().y + HORNS;
        });
        Butt(1);
        Ref<SceneObject> jet = Own(Effect(jetEffectBlueprint, &Body()->Object(), Body()->Position()));
        if (jet) {
            jet->SetLocalScale(Vector3(JET));
            jet->SetAngle(90);
        }
        co_await Seconds(fireworksDelay);
        Effect(fireworksEffectBlueprint, nullptr, Head()->Position());
        for (const SoundElement& sound : sounds)
            After(sound.time, [name = sound.soundName] { AudioManager::PlayAudioWithKey(name); });
        Scene::Destroy(jet);
        Victim().RemoveAllDriveIntoWeapon();
        BurstOpen();
        if (IsOldJoke()) co_return co_await StagehandsWord(thrown);
        if (Ref<RigidBody> trunk = BodyOf(Body())) trunk->SetKinematic(true);  // it is confetti
        KeepOnly(LIMBS);
        Shake(0.5f, 10);
        co_await Crown(TakeHead());
    }
    void Butt(float force) {
        constexpr float SECONDS = 0.5f, LEAN = 16, SPIN = 7;
        Hurl({0, jumpForce * force, 0});
        if (Ref<RigidBody> trunk = BodyOf(Body())) trunk->SetSpin(Victim().IsFlipped() ? SPIN : -SPIN);
        Tween::Punch(
            Satelite(), SECONDS, [pole = Satelite()](float angle) { pole->SetAngle(angle); }, LEAN, 4);
        AudioManager::PlayAudioWithKey("character_hit_body");
        AudioManager::PlayAudioWithKey("achievement_bull_head");
        Effect("effects/HitSoft", Body()->Position());
        Shake(0.2f, 8);
    }
    // His head comes down between the horns.
    Routine Crown(Ref<SceneObject> head) {
        constexpr float BROW = 94, FALLS = 0.6f, CLOSER = 440, ROCKS = 0.11f, LEAN = 12;
        if (!head) co_return;
        Frame(CLOSER, 0, FALLS);
        const Vector3 place = Satelite()->Position() + Vector3(0, BROW, 0);
        head->SetAngle(0);
        co_await Toss(head, place, 60, 1, FALLS);
        AudioManager::PlayAudioWithKey("bullseye");
        head->SetParent(Satelite());
        Curtain();
        for (float angle : {LEAN, -LEAN, LEAN / 2, 0.f}) co_await Turn(Satelite(), angle, ROCKS);
    }

    float jumpForce = 0, fireworksDelay = 1;
    AssetLink jetEffectBlueprint, fireworksEffectBlueprint;
    std::vector<SoundElement> sounds;
    CollisionInfo thrown;
};
REGISTER(FatalityUSAFlag)
