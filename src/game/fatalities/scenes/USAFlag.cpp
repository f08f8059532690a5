#include "engine/tween/Tween.h"
#include "game/fatalities/Falling.h"
#include "sound/AudioManager.h"

// A sound, so many seconds after something.
struct SoundElement {
    std::string soundName;
    float time = 0;
    RECORD(SoundElement, soundName, time)
};

// A flagpole comes without a flag. He will do. The fireworks are him, too.
class FatalityUSAFlag : public FatalitySatelite {
    FIELDS(FatalityUSAFlag, FatalitySatelite, jumpForce, fireworksDelay, jetEffectBlueprint,
           fireworksEffectBlueprint, sounds)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float CAMERA_HEIGHT = 480;
        Pose("finish_him");
        Frame(CAMERA_HEIGHT);
        thrown = blow;
        co_await FatalitySatelite::Play(blow);
    }
    void Launch() override {
        FatalitySatelite::Launch();
        KeepUpright();
        Ref<Skeleton> flag = Satelite()->GetBelow<Skeleton>();
        for (const char* fold : {"cloth_1", "cloth_2", "cloth_3", "cloth_4", "cloth_5"})
            flag->HideSlot(flag->Slot(fold));
    }
    Vector3 LaunchVelocity() const override { return {0, FatalitySatelite::LaunchVelocity().y, 0}; }
    void StrikeVictim() override {
        AudioManager::PlayAudioWithKey("satellite_character_collision");
        Shake(0.4f, 10);
        StartRoutine(Plant());
        StartRoutine(Hoist());
    }

private:
    Routine Plant() {
        constexpr float HEIGHT = 130, SECONDS = 0.12f;
        Satelite()->SetLayerOfAll("CharacterGuts");
        if (Ref<RigidBody> pole = Satelite()->Get<RigidBody>()) pole->SetKinematic(true);
        co_await MoveTo(Satelite(), Floor() + Vector3(0, HEIGHT, 0), SECONDS, Ease::InQuad);
        AudioManager::PlayAudioWithKey("weapon_ground_pierce");
    }
    // Head at the pole, feet in the wind.
    Routine Hoist() {
        constexpr float LOW = 100, HIGH = 195, LONG = 235, TURNS = 0.2f, WIND = 9, BLOWS = 3, JET = 1.6f;
        const float side = Victim().IsFlipped() ? -1 : 1, hoists = (HIGH - LOW) / jumpForce;
        const Vector3 floor = Floor();
        auto hang = [=, this](float height, float angle) {
            Victim().Object().SetAngle(angle);
            Victim().Object().SetPosition(floor + Vector3(0, height, 0) -
                                          Vector3(Direction(angle + 90) * LONG, 0));
        };
        Pose("scare");
        Tween::Run(this, TURNS, [=](float t) { hang(Lerp(LONG, LOW, t), side * 90 * t); });
        co_await Seconds(TURNS);
        AudioManager::PlayAudioWithKey("achievement_bull_head");
        Tween::Run(this, hoists, [=](float t) { hang(Lerp(LOW, HIGH, t), side * 90); });
        co_await Seconds(hoists);
        Ref<SceneObject> fuse = Own(Effect(jetEffectBlueprint, &Victim().Object(), Victim().Position()));
        if (fuse) fuse->SetLocalScale(Vector3(JET));
        Tween::Run(this, fireworksDelay, [=](float t) {
            hang(HIGH, side * 90 + WIND * std::sin(2 * PI * BLOWS * t));
        }).SetEase(Ease::Linear);
        co_await Seconds(fireworksDelay);
        Scene::Destroy(fuse);
        co_await GoOff();
    }
    Routine GoOff() {
        Effect(fireworksEffectBlueprint, nullptr, Body()->Position());
        for (const SoundElement& sound : sounds)
            After(sound.time, [name = sound.soundName] { AudioManager::PlayAudioWithKey(name); });
        Victim().RemoveAllDriveIntoWeapon();
        BurstOpen();
        if (IsOldJoke()) co_return co_await StagehandsWord(thrown);
        if (Ref<RigidBody> trunk = BodyOf(Body())) trunk->SetKinematic(true);  // it is confetti
        KeepOnly(LIMBS);
        Shake(0.5f, 10);
        co_await Crown(TakeHead());
    }
    // His head comes down between the horns.
    Routine Crown(Ref<SceneObject> head) {
        constexpr float BROW = 94, FALLS = 0.6f, CLOSER = 400, ROCKS = 0.11f, LEAN = 12;
        if (!head) co_return;
        Frame(CLOSER, Satelite()->Position(), FALLS);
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
