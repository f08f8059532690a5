// A loudspeaker drops from the sky, between two old ladies who have waited for it all evening. The victim
// can't help dancing, until the bass takes him apart. They turn their backs on him, and keep his head in
// play.

#include "engine/core/Random.h"
#include "engine/tween/Tween.h"
#include "game/fatalities/Falling.h"
#include "game/weapons/WeaponGeneral.h"
#include "sound/AudioManager.h"

class FatalityMedallion : public FatalitySatelite {
    FIELDS(FatalityMedallion, FatalitySatelite, soundEffectBlueprint, bloodEffectBlueprint,
           medallionDisappearEffecctBlueprint, moneyRainEffectBlueprint, delay, delayBreakUpCharacter,
           womansCount, womansBlueprints, womenOffsetX, womenOffsetY, songName, columnDropSoundName)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float PICTURE = 480, CLOSER = 430, HIGH = 260, FLIES = 0.5f, RALLY = 0.8f;
        Pose("finish_him");
        Effect(medallionDisappearEffecctBlueprint, nullptr, blow.position);
        if (Ref<WeaponGeneral> medallion = Manager().GetLevel()->ActiveWeapon())
            medallion->RemoveFromCharacter();
        BringDancers();
        Frame(PICTURE);
        co_await FatalitySatelite::Play(blow);
        co_await Until([this] { return hasLanded; });
        co_await Seconds(delay);
        Ref<Skeleton> column = Satelite()->GetBelow<Skeleton>();
        co_await Act(column, "twerk", {{"music", [this] { StartMusic(); }}});
        column->Play(0, "twerk", true);
        co_await Seconds(delayBreakUpCharacter);
        for (const Ref<SceneObject>& fountain : fountains) Scene::Destroy(fountain);
        if (IsOldJoke()) {
            column->speed = 0;
            AudioManager::StopAudioWithKey(songName, 0);
            BurstOpen();
            co_return co_await StagehandsWord(blow);
        }
        Shake(0.5f, 12);
        AudioManager::PlayAudioWithKey("rocket_explosion");
        Frame(CLOSER);
        Ref<SceneObject> head = TakeHead();
        Burst();
        Light(Satelite());
        if (head && dancers.size() > 1) {
            co_await Toss(head, HipsOf(dancers.front(), 1), HIGH, 1, FLIES);
            PlayOn(head);
        }
        co_await Seconds(RALLY);
        Curtain();
    }
    void Launch() override {
        FatalitySatelite::Launch();
        KeepUpright();
        Effect(moneyRainEffectBlueprint, nullptr, Floor() + Vector3(0, 900, 0));
    }
    Vector3 LaunchVelocity() const override { return {0, FatalitySatelite::LaunchVelocity().y, 0}; }
    void StrikeGround() override {
        if (!std::exchange(hasLanded, true)) AudioManager::PlayAudioWithKey(columnDropSoundName);
        FatalitySatelite::StrikeGround();
    }

private:
    // Of one who shows him her back.
    static Vector3 HipsOf(const Ref<Skeleton>& dancer, float inwards) {
        constexpr float HIPS = 105, BACK = 40;
        return dancer->Object().Position() + Vector3(inwards * BACK, HIPS, 0);
    }
    // The old ladies keep up the rally, on every beat.
    void PlayOn(Ref<SceneObject> head) {
        constexpr float HIGH = 190, BEAT = 0.5f;
        const Vector3 from = HipsOf(dancers.front(), 1), way = HipsOf(dancers.back(), -1) - from;
        Tween::Run(head, BEAT,
                   [=](float t) {
                       head->SetPosition(from + way * t + Vector3(0, HIGH * 4 * t * (1 - t), 0));
                       head->SetAngle(360 * t);
                   })
            .SetEase(Ease::Linear)
            .Loops(-1, true);
        StartRoutine([]() -> Routine {
            for (;;) {
                AudioManager::PlayAudioWithKey("weapon_hit_soft");
                co_await Seconds(BEAT);
            }
        });
    }
    void StartMusic() {
        constexpr float MIDDLE = 180;  // of the column
        Own(Effect(soundEffectBlueprint, nullptr, Satelite()->Position() + Vector3(0, MIDDLE, 0)));
        Hum(songName);
        for (const Ref<Skeleton>& dancer : dancers) {
            TurnRound(&dancer->Object());
            dancer->Play(0, "twerk", true);
        }
        Pose("winning_1");
        Spout();
    }
    // His hat isn't on tight enough for such music.
    void Spout() {
        constexpr float APART = 24, HAT = 70, UP = 90;
        for (const float x : {-APART, APART}) {
            Ref<SceneObject> fountain =
                Effect(bloodEffectBlueprint, &Head()->Object(), Head()->Position() + Vector3(x, HAT, 0));
            if (!fountain) continue;
            fountain->SetAngle(UP - x / 2);
            fountains.push_back(Own(fountain));
        }
    }
    // By turns on the left and on the right, from the outside in.
    void BringDancers() {
        constexpr float APART = 150;
        std::vector<Ref<SceneObject>> waiting = womansBlueprints;
        for (int i = 0; i < womansCount && !waiting.empty(); ++i) {
            const Ref<SceneObject> next = Random().Element(waiting);
            const float x = womenOffsetX - APART * float(i / 2);
            const bool isLeft = i % 2 == 0;
            Ref<SceneObject> dancer =
                Leave(next, Floor(isLeft ? -x : x) + Vector3(0, womenOffsetY, 0), !isLeft);
            Unfold(dancer);
            dancers.push_back(dancer->GetBelow<Skeleton>());
            std::erase(waiting, next);
        }
    }

    AssetLink soundEffectBlueprint, bloodEffectBlueprint, medallionDisappearEffecctBlueprint,
        moneyRainEffectBlueprint;
    float delay = 0;                  // seconds from its landing to its dance
    float delayBreakUpCharacter = 0;  // seconds of the song that the victim stands
    int womansCount = 0;
    std::vector<Ref<SceneObject>> womansBlueprints;
    float womenOffsetX = 0, womenOffsetY = 0;  // of the outermost, from the victim
    std::string songName, columnDropSoundName;
    std::vector<Ref<Skeleton>> dancers;
    std::vector<Ref<SceneObject>> fountains;
    bool hasLanded = false;
};
REGISTER(FatalityMedallion)
