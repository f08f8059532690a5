// A loudspeaker drops from the sky, between two old ladies who have waited for it all evening, and money
// rains on them. His head swells with every beat, until it comes off. Now it is on a record, and he dances to
// himself. When the music stops, all stand still at once. He has no ears any more, and is out.

#include "engine/core/Random.h"
#include "engine/render/Particles.h"
#include "engine/tween/Tween.h"
#include "game/fatalities/Falling.h"
#include "game/weapons/WeaponGeneral.h"
#include "sound/AudioManager.h"

class FatalityMedallion : public FatalitySatelite {
    FIELDS(FatalityMedallion, FatalitySatelite, soundEffectBlueprint, medallionBlueprint,
           medallionDisappearEffecctBlueprint, moneyRainEffectBlueprint, delay, delayBreakUpCharacter,
           womansCount, womansBlueprints, womenOffsetX, womenOffsetY, songName, columnDropSoundName)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float PICTURE = 440, DANCES = 0.85f, DANCES_ON = 0.5f, SEEN = 0.25f;
        Pose("finish_him");
        Effect(medallionDisappearEffecctBlueprint, nullptr, blow.position);
        if (Ref<WeaponGeneral> medallion = Thrown()) medallion->RemoveFromCharacter();
        BringDancers();
        Frame(PICTURE);
        co_await FatalitySatelite::Play(blow);
        co_await Until([this] { return hasLanded; });
        co_await Seconds(delay);
        StartRoutine(Dance(Satelite()->GetBelow<Skeleton>()));
        co_await Until([this] { return isLoud; });
        co_await Throb();
        if (IsOldJoke()) {
            StopMusic();
            BurstOpen();
            for (const Ref<Skeleton>& dancer : dancers) FoldUp(&dancer->Object());
            for (const Ref<SceneObject>& done : {medallion, Satelite()})
                if (done) FoldUp(done);
            co_return co_await StagehandsWord(blow);
        }
        AudioManager::PlayAudioWithKey("fatality_pop");
        Shake(0.3f, 12);
        Blood(Body(), AboveHead(0), 90);
        Light(&Body()->Object());
        co_await Mount(TakeHead());
        co_await Seconds(DANCES);
        StopMusic();
        co_await Seconds(DANCES_ON);
        Burst();
        Gore(Body());
        Wound();
        Shake(0.5f, 12);
        co_await Seconds(SEEN);
        Curtain();
    }
    void Launch() override {
        FatalitySatelite::Launch();
        KeepUpright();
        constexpr float NECK = 92, SIZE = 2.5f, SKY = 600;
        Effect(moneyRainEffectBlueprint, nullptr, Floor() + Vector3(0, SKY, 0));
        medallion = Leave(medallionBlueprint, Satelite()->Position());
        Wear(PlaceOn(Satelite()->GetBelow<Skeleton>(), "box_mid"), medallion, {0, NECK, 0}, SIZE);
    }
    Vector3 LaunchVelocity() const override { return {0, FatalitySatelite::LaunchVelocity().y, 0}; }
    void StrikeGround() override {
        if (!std::exchange(hasLanded, true)) AudioManager::PlayAudioWithKey(columnDropSoundName);
        FatalitySatelite::StrikeGround();
    }

private:
    Routine Throb() {
        constexpr float SWELLS = 0.25f;
        constexpr int BEATS = 3;
        for (int beat = 1; beat <= BEATS; ++beat) {
            Shake(0.1f, 6);
            TweenHandle swollen = Tween::Run(&Object(), delayBreakUpCharacter / BEATS, [this, beat](float t) {
                Resize("head", 1 + SWELLS * (float(beat) + 1 - t));
            });
            co_await Until([swollen] { return !swollen.IsPlaying(); });
        }
    }
    // In the middle of the medallion, as if it had been made for him. There it turns.
    Routine Mount(Ref<SceneObject> head) {
        constexpr float HIGH = 120, FLIES = 0.4f, MIDDLE = 58.5f, CHIN = 17, SIZE = 0.42f, SWOLLEN = 1.75f,
                        ROUND = 0.55f;
        if (!head || !medallion) co_return;
        Ref<SceneObject> hub = Scene::Create("Hub", medallion);
        hub->SetLocalPosition({0, -MIDDLE, 0});
        Tween::Run(head, FLIES, [head](float t) { head->SetLocalScale(Vector3(Lerp(SWOLLEN, 1, t))); });
        co_await Toss(head, hub->PointToWorld({0, -CHIN, 0}), HIGH, 1, FLIES);
        Wear(hub, head, {0, -CHIN, 0}, SIZE);
        AudioManager::PlayAudioWithKey("weapon_hit_soft");
        record = Tween::Run(hub, ROUND, [hub](float t) { hub->SetLocalAngle(-360 * t); })
                     .SetEase(Ease::Linear)
                     .Loops(-1);
    }
    void StopMusic() {
        AudioManager::StopAudioWithKey(songName, 0);
        AudioManager::PlayAudioWithKey("lightsaber_off");
        record.Pause();
        if (waves) waves->Get<ParticleEffect>()->Stop();
        Satelite()->GetBelow<Skeleton>()->speed = 0;
        for (const Ref<Skeleton>& dancer : dancers) dancer->speed = 0;
    }
    Routine Dance(Ref<Skeleton> column) {
        co_await Act(column, "twerk", {{"music", [this] { StartMusic(); }}});
        column->Play(0, "twerk", true);
    }
    void StartMusic() {
        constexpr float MIDDLE = 180;  // of the column
        waves = Own(Effect(soundEffectBlueprint, nullptr, Satelite()->Position() + Vector3(0, MIDDLE, 0)));
        Hum(songName);
        isLoud = true;
        for (const Ref<Skeleton>& dancer : dancers) {
            TurnRound(&dancer->Object());
            dancer->Play(0, "twerk", true);
        }
        Pose("winning_1");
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

    AssetLink soundEffectBlueprint, medallionDisappearEffecctBlueprint, moneyRainEffectBlueprint;
    Ref<SceneObject> medallionBlueprint, medallion;  // of the loudspeaker
    Ref<SceneObject> waves;
    float delay = 0;                  // seconds from its landing to its dance
    float delayBreakUpCharacter = 0;  // seconds of the song that the victim stands
    int womansCount = 0;
    std::vector<Ref<SceneObject>> womansBlueprints;
    float womenOffsetX = 0, womenOffsetY = 0;  // of the outermost, from the victim
    std::string songName, columnDropSoundName;
    std::vector<Ref<Skeleton>> dancers;
    TweenHandle record;
    bool hasLanded = false, isLoud = false;
};
REGISTER(FatalityMedallion)
