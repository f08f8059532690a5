#include "engine/tween/Tween.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// The mirror ball comes down, and all that he was goes on dancing.
class FatalityTronDisk : public FatalityBase {
    FIELDS(FatalityTronDisk, FatalityBase, ballBlueprint, lightBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float LIES = 1.3f, SKY = 400, HEIGHT = 330, ARRIVES = 0.5f, BEAT = 0.7f, JUMP = 400,
                        BALL = 130;
        constexpr int BEATS = 5;
        Announce();
        AudioManager::PlayAudioWithKey("lightsaber_character_hit");
        const std::string all[] = {"head", "arm_l", "arm_r", "thigh_l", "thigh_r"};
        Victim().ApplyCharacterRagdoll(false);
        Victim().TakeBlow(blow);
        for (const std::string& part : all) {
            TearOff(Manager().GetUtilityBone(part), 160, 260);
            co_await Seconds(BETWEEN_CUTS);
        }
        co_await Seconds(LIES);
        const Vector3 place = Floor() + Vector3(0, HEIGHT, 0);
        Frame(HEIGHT + BALL);
        Ref<SceneObject> ball = Bring(ballBlueprint, place + Vector3(0, SKY, 0));
        co_await MoveTo(ball, place, ARRIVES, Ease::OutBack);
        Light(ball);
        PutAway(blow);
        Own(Effect(lightBlueprint, nullptr, place));
        Hum("theme_menu_screen_radio");
        for (int beat = 0; beat < BEATS; ++beat) {
            const auto& parts = Manager().CharacterRagdoll()->GetRigidbodyArray();
            for (std::size_t i = 0; i < parts.size(); ++i)
                if (parts[i])
                    parts[i]->SetVelocity({(beat + int(i)) % 2 ? 40.f : -40.f,
                                           JUMP * (i % 2 == std::size_t(beat % 2) ? 1 : 0.7f), 0});
            co_await Seconds(BEAT);
        }
    }

private:
    static constexpr float BETWEEN_CUTS = 0.08f;
    Ref<SceneObject> ballBlueprint;
    AssetLink lightBlueprint;
};
REGISTER(FatalityTronDisk)
