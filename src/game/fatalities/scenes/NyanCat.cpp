#include "engine/tween/Tween.h"
#include "game/characters/CharacterBase.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// The other sock has turned up, so it is washing day. It was a little too hot for him.
class FatalityNyanCat : public FatalityBase {
    FIELDS(FatalityNyanCat, FatalityBase, lineBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float HEIGHT = 440, REELS = 0.7f, LINE = 256, HUNG_UP = 0.35f, DROP = 0.4f, SWAY = 0.8f,
                        SMALLEST = 0.45f, SHRINKS = 0.2f, TUG = 0.13f, ASIDE = 90;
        Present(HEIGHT);
        co_await Seconds(REELS);
        Unfold(Leave(lineBlueprint, Floor()));
        Ref<SceneObject> sock = TakeOver(blow);
        AudioManager::PlayAudioWithKey("weapon_whoosh");
        Pose("scare");
        const Vector3 feet = Victim().Position(), line = Floor() + Vector3(0, LINE, 0);
        Tween::Run(this, HUNG_UP, [this, feet, line](float t) {
            Victim().Object().SetPosition(feet + (line - feet) * t);
            Victim().Object().SetAngle(180 * t);
        }).SetEase(Ease::OutBack);
        StartRoutine(Point(sock, -90, HUNG_UP));
        co_await MoveTo(sock, Floor(-ASIDE) + Vector3(0, LINE - 46, 0), HUNG_UP);
        AudioManager::PlayAudioWithKey("weapon_ground_wood");
        Victim().StartFaceKOAnimation();
        Cheer();
        Ref<SceneObject> hanging = &Victim().Object();
        Sway(hanging, 180, SWAY);
        Sway(sock, -90, SWAY * 0.8f);
        for (int drop = 0; drop < 2; ++drop) {
            Effect(AssetLink("effects/SmallSplash"), nullptr, Floor());
            AudioManager::PlayAudioWithKey("water_splash");
            co_await Seconds(DROP);
        }
        Pose("face_scream");
        for (float from = 1; from > SMALLEST; from -= SHRINKS) {
            AudioManager::Play("balloon_puff", {.pitch = 2.6f - from});
            Tween::Run(this, TUG, [this, from](float t) {
                const float size = from - SHRINKS * t;
                Victim().Object().SetLocalScale({size, size, 1});
            }).SetEase(Ease::OutBack);
            co_await Seconds(2 * TUG);
        }
        Curtain();
    }

private:
    // For good: there is always a little wind.
    static void Sway(const Ref<SceneObject>& washing, float angle, float seconds) {
        constexpr float LEAN = 6;
        if (washing)
            Tween::To(
                washing, seconds, [washing](float now) { washing->SetAngle(now); }, angle - LEAN,
                angle + LEAN)
                .SetEase(Ease::InOutSine)
                .Loops(-1, true);
    }
    Ref<SceneObject> lineBlueprint;
};
REGISTER(FatalityNyanCat)
