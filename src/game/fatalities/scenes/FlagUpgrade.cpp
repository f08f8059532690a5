// The moon falls from the sky, with the shooter on it, and rolls over the victim. Flat as he is now, he makes
// a fine flag.

#include "engine/tween/Tween.h"
#include "game/fatalities/Falling.h"
#include "game/world/CameraController.h"
#include "sound/Sounds.h"

class FatalityFlagUpgrade : public FatalitySatelite {
    FIELDS(FatalityFlagUpgrade, FatalitySatelite, groundEffectBlueprint, groundEffectsCount,
           groundEffectLength, characterTweenerDuration, moonStartShakeAmplitude, moonMovementDuration,
           movementGroundEffectsDuration, moonSpeed, poleBlueprint)
protected:
    void Launch() override {
        Frame(700);
        FatalitySatelite::Launch();
        KeepUpright();
        LookAt(Satelite());
        HideHeldWeapons();
        Seat(Shooter(), Satelite(), "cosmonaut");
        StartRoutine(Flutter(Shooter().SkeletonAnimation()));
        Shake(10, moonStartShakeAmplitude);
        Sounds::PlayAudioWithKey("flag_upgraded_moon_flying");
    }
    // The moon keeps falling, and leaves him as flat as paper.
    void StrikeVictim() override {
        constexpr float FALL_ON = -1200, FLAT = 0.1f;
        FatalitySatelite::StrikeVictim();
        // Brain and eyes are children of the victim, and would flutter with him.
        for (const Ref<RigidBody>& gore : Object().GetAllBelow<RigidBody>())
            gore->Object().SetParent(Marks());
        Satelite()->Get<RigidBody>()->SetVelocity({0, FALL_ON, 0});
        ShowBrutalityEffect(0.1f);
        Sounds::PlayAudioWithKey("flag_upgraded_moon_collision");
        Sounds::StopAudioWithKey("flag_upgraded_moon_flying", 0.2f);
        Victim().stuck.DropFromBody();
        Victim().SetColliders(false);
        Tween::Run(this, characterTweenerDuration,
                   [this](float t) { Victim().Object().SetLocalScale({1 + 0.4f * t, Lerp(1, FLAT, t), 1}); });
    }
    void StrikeGround() override {
        if (std::exchange(hasLanded, true)) return;
        FatalitySatelite::StrikeGround();
        for (int i = 0; i < groundEffectsCount; ++i)
            Effect(groundEffectBlueprint, nullptr,
                   Floor(groundEffectLength * float(i - groundEffectsCount / 2)));
        PlayLoop("turtle_shell_ground_roll1");
        StartRoutine(Roll());
    }

private:
    static constexpr int WIND = 7;  // animation track on which the shooter flutters

    // The shooter plants a flag on the moon. A gust lifts her off her feet, and she flutters on the pole like
    // a second flag.
    Routine Flutter(Ref<Skeleton> rider) {
        const Cues cues = {{"Flag", [rider] { rider->Play(WIND, "fatality_flag_loop", true); }}};
        co_await PlayAnimation(rider, "fatality_flag", cues);
    }
    // The moon rolls on, ever slower, and breaks up the ground. Then it leaves.
    Routine Roll() {
        constexpr float LEAVES = 0.9f, FAR = 1100;
        Satelite()->Get<RigidBody>()->SetKinematic(true);
        const float side = Satelite()->Position().x < Victim().Position().x ? 1 : -1;
        const float start = Satelite()->Position().x, way = side * moonSpeed * moonMovementDuration / 2;
        Tween::Run(Satelite(), moonMovementDuration, [moon = Satelite(), start, way, y = Floor().y](float t) {
            moon->SetPosition({start + way * t, y, 0});
        }).SetEase(Ease::OutQuad);
        for (float t = 0; t < moonMovementDuration; t += movementGroundEffectsDuration) {
            Effect(groundEffectBlueprint, nullptr, FloorAt(Satelite()->Position().x));
            co_await Seconds(movementGroundEffectsDuration);
        }
        Tween::Run(Satelite(), LEAVES, [moon = Satelite(), from = Satelite()->Position(), side](float t) {
            moon->SetPosition(from + Vector3(side * FAR * t, 0, 0));
        }).SetEase(Ease::InQuad);
        co_await Hoist(-side);
    }
    // Hoists him on a pole, where he flutters like a flag. His feet are at the pole.
    Routine Hoist(float side) {
        constexpr float HEIGHT = 250, RISES = 0.7f, LARGE = 1.4f, WAVES = 0.3f, LEAN = 12, FLIES = 0.4f,
                        CLOSER = 420, ASIDE = 110;
        Ref<SceneObject> flatVictim = &Victim().Object();
        Shooter().SkeletonAnimation()->ClearTrack(WIND);
        Shooter().PlayWinAnimation();
        Frame(CLOSER, side * ASIDE);
        Unfold(LeaveProp(poleBlueprint, Floor()));
        Sounds::PlayAudioWithKey("tutorial_congratulations");
        const Vector3 size = flatVictim->LocalScale(), place = flatVictim->Position();
        const float flat = -side * 90;
        Tween::Run(flatVictim, RISES, [=](float t) {
            const float unfolded = std::min(1.f, 2 * t);
            flatVictim->SetPosition(place + Vector3(0, HEIGHT * t, 0));
            flatVictim->SetAngle(flat * unfolded);
            flatVictim->SetLocalScale({Lerp(size.x, LARGE, unfolded), Lerp(size.y, LARGE, unfolded), 1});
        }).SetEase(Ease::InOutSine);
        co_await Seconds(RISES);
        Wag(flatVictim, flat, LEAN, WAVES);
        co_await Seconds(FLIES);
        EndSoon();
    }

    AssetLink groundEffectBlueprint;
    Ref<SceneObject> poleBlueprint;
    int groundEffectsCount = 0;  // number of effects in a row, where the moon lands
    float groundEffectLength = 100;
    float characterTweenerDuration = 0;  // seconds in which he is pressed flat
    float moonStartShakeAmplitude = 0, moonMovementDuration = 0, movementGroundEffectsDuration = 0.2f;
    float moonSpeed = 0;  // units per second, just after the landing
    bool hasLanded = false;
};
REGISTER(FatalityFlagUpgrade)
