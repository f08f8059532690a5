#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// Pumped up, he rises like a balloon. Somebody has forgotten the knot. A plaster comes for what is left,
// rather late.
class FatalitySyringe : public FatalityBase {
    FIELDS(FatalitySyringe, FatalityBase, plasterBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float PICTURE = 560, HIGH = 190, SWELLS = 1.5f, ZIG = 0.2f, SPEED = 1500, DROP = 0.75f;
        Present(PICTURE);
        AudioManager::PlayAudioWithKey("fatality_pulse");
        DeathClip(FatalityManager::DEATH_GRENADE);
        const Vector3 floor = Victim().Position();
        Tween::Run(this, SWELLS, [this, floor](float t) {
            Victim().Object().SetPosition(floor + Vector3(0, HIGH * t, 0));
        }).SetEase(Ease::InQuad);
        for (float tight : {0.8f, 1.f, 1.25f, 1.6f}) {
            co_await Seconds(SWELLS / 5);
            AudioManager::Play("balloon_puff", {.pitch = tight});
        }
        co_await Seconds(SWELLS / 5);

        AudioManager::PlayAudioWithKey("balloon_leak");
        Limp();
        Cheer();
        PutAway(blow);  // what was the knot
        GoFlat();
        float side = Victim().IsFlipped() ? 1 : -1;
        for (float up : {0.35f, -0.1f, 0.4f, -0.5f, 0.5f, 0.1f, -0.4f, 0.2f}) {
            Hurl({side * SPEED, up * SPEED, 0});
            BodyOf(Body())->SetSpin(side * 15);
            Effect(AssetLink("effects/Leak"), nullptr, Body()->Position());
            side = -side;
            co_await Seconds(ZIG);
        }
        Hurl({0, -300, 0});
        AudioManager::Play("weapon_whoosh_heavy", {.pitch = 0.8f, .place = Body()->Position()});
        co_await Seconds(DROP);
        AudioManager::Play("character_hit_body", {.place = Body()->Position()});
        Victim().StartFaceKOAnimation();
        if (IsOldJoke()) co_return co_await StagehandsWord(blow);
        co_await Treat();
    }

private:
    // With the air all that filled him goes.
    void GoFlat() {
        constexpr float SECONDS = 1.6f, LEFT = 0.6f;
        Ref<Skeleton> puppet = Manager().CharacterAnimation();
        Tween::Run(this, SECONDS, [=](float t) {
            for (const char* part : {"head", "body", "arm_l", "arm_r", "forearm_l", "forearm_r", "thigh_l",
                                     "thigh_r", "shin_l", "shin_r"})
                puppet->SetBoneScale(puppet->Bone(part), Vector2(1, Lerp(1, LEFT, t)));
        }).SetEase(Ease::Linear);
    }
    Routine Treat() {
        constexpr float CLOSER = 300, SKY = 420, SAIL = 0.75f, SWAY = 50;
        auto wound = [this] { return Vector3(Body()->Position().x, TopOfRemains() - 12, 0); };
        Ref<SceneObject> plaster = Leave(plasterBlueprint, wound() + Vector3(0, SKY, 0));
        if (!plaster) co_return;
        Frame(CLOSER, Body()->Position().x - Victim().Position().x);
        AudioManager::Play("weapon_whoosh", {.pitch = 1.5f, .place = wound()});
        Tween::Run(plaster, SAIL, [=](float t) {
            const float sway = std::sin(3 * PI * t) * (1 - t);
            plaster->SetPosition(wound() + Vector3(SWAY * sway, SKY * (1 - t), 0));
            plaster->SetAngle(30 * sway);
        }).SetEase(Ease::InOutSine);
        Curtain();
        co_await Seconds(SAIL);
        AudioManager::PlayAudioWithKey("ability_card_turn");
    }

    Ref<SceneObject> plasterBlueprint;
};
REGISTER(FatalitySyringe)
