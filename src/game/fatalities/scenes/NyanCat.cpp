#include "engine/tween/Tween.h"
#include "game/characters/CharacterBase.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// It is washing day, for the sock as for him, and it was a little too hot. The sock is a cat, and he is as
// small as a mouse.
class FatalityNyanCat : public FatalityBase {
    FIELDS(FatalityNyanCat, FatalityBase, machineBlueprint, catBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float HEIGHT = 300, CLOSER = 235, REELS = 0.3f, SILENCE = 0.25f, SQUEAKS = 0.4f;
        side = -Towards(blow);
        Present(HEIGHT);
        Frame(HEIGHT, side * ASIDE / 2);
        co_await Seconds(REELS);
        PutAway(blow);
        floor = Floor();
        Ref<SceneObject> machine = Leave(machineBlueprint, floor);
        Unfold(machine);
        Pose("scare");
        co_await Wash();
        AudioManager::PlayAudioWithKey("bullseye");
        co_await Seconds(SILENCE);
        if (machine) Renderer::SetOrderBelow(*machine, -1);
        Frame(CLOSER, side * ASIDE * 0.8f);
        co_await ComeOut(&Victim().Object(), ASIDE);
        co_await Seconds(SILENCE);
        Pose("face_scream");
        AudioManager::Play("balloon_puff", {.pitch = 2.4f});
        co_await Seconds(SQUEAKS);
        co_await Pounce();
    }

private:
    static constexpr float SMALL = 0.45f;  // his size
    static constexpr float WINDOW = 92;    // how high
    static constexpr float ASIDE = 165;    // of the machine: there he gets out
    static constexpr float LEAPS_ON = 75;  // from the cat's middle to its mouth

    // Round and round, ever faster, about his own middle.
    Routine Wash() {
        constexpr float SECONDS = 1.3f, GOES_IN = 0.17f, TURNS = 4, WAIST = 100;
        Ref<SceneObject> him = &Victim().Object();
        const Vector3 middle = floor + Vector3(0, WINDOW, 0), feet = him->Position();
        AudioManager::PlaySoundForDuration("spinner_idle", 1, SECONDS, 1);
        AudioManager::PlayAudioWithKey("candy_trident_bubbles");
        Shake(SECONDS, 3);
        Tween::Run(him, SECONDS, [=](float t) {
            const float in = std::min(1.f, t / GOES_IN), angle = 360 * TURNS * t * t,
                        size = Lerp(1, SMALL, in);
            const Vector3 up(Direction(angle + 90), 0);
            him->SetLocalScale({size, size, 1});
            him->SetAngle(angle);
            him->SetPosition(feet + (middle - up * WAIST * size - feet) * in);
        }).SetEase(Ease::Linear);
        co_await Seconds(SECONDS);
    }
    Routine ComeOut(Ref<SceneObject> who, float aside) {
        constexpr float HIGH = 60, SECONDS = 0.4f;
        AudioManager::PlayAudioWithKey("fatality_pop");
        co_await Toss(who, floor + Vector3(side * aside, 0, 0), HIGH, -side, SECONDS);
        AudioManager::PlayAudioWithKey("weapon_ground_wet");
        Effect("effects/SmallSplash", floor + Vector3(side * aside, 0, 0));
    }
    // Behind his back. It has him in one gulp.
    Routine Pounce() {
        constexpr float BEHIND = 150, SEES = 0.4f, LEAPS = 0.25f, HIGH = 50, GULP = 0.2f, FULL = 1.25f,
                        FITS = 0.35f, SIZE = 0.3f;
        static constexpr Vector3 CROWN{34, 24, 0};
        Ref<SceneObject> cat =
            Leave(catBlueprint, floor + Vector3(0, WINDOW, 0), side > 0);  // it looks at him
        if (!cat) co_return Curtain();
        co_await ComeOut(cat, ASIDE + BEHIND);
        LookAt(cat);
        co_await Seconds(SEES);
        AudioManager::PlayAudioWithKey("nyan_cat_activation_1");
        co_await Toss(cat, floor + Vector3(side * (ASIDE + LEAPS_ON), 0, 0), HIGH, 0, LEAPS);
        Ref<SceneObject> hat = TakeFace();
        HideBody();
        if (hat) hat->SetActive(false);
        Cheer();
        AudioManager::PlayAudioWithKey("joker_grenade_fatality_eat");
        Shake(GULP, 6);
        const Vector3 size = cat->LocalScale();
        Tween::Run(cat, GULP, [=](float t) {
            cat->SetLocalScale(size * Vector3(Lerp(1, FULL, t), Lerp(1, FULL, t), 1));
        }).SetEase(Ease::OutBack);
        co_await Seconds(SEES);
        AudioManager::PlayAudioWithKey("joker_grenade_fatality_eat_finished");
        Own(Effect("effects/Bubbles", floor + Vector3(side * ASIDE, WINDOW, 0)));
        if (hat) {  // that doesn't agree with it, but it suits it
            hat->SetActive(true);
            hat->SetLocalScale(Vector3(SMALL));
            co_await Toss(hat, cat->PointToWorld(CROWN), HIGH, 1, FITS);
            Wear(cat, hat, CROWN, SIZE);
        }
        Curtain();
    }

    Ref<SceneObject> machineBlueprint, catBlueprint;
    Vector3 floor{0};  // below the machine
    float side = 1;    // of it, on which they get out
};
REGISTER(FatalityNyanCat)
