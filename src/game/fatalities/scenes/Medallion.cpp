// A loudspeaker drops from the sky, between two old ladies who have waited for it all evening. The victim
// can't help dancing, with or without his head, until he bursts. The head likes the song.

#include "engine/core/Random.h"
#include "engine/render/Particles.h"
#include "game/fatalities/Falling.h"
#include "game/weapons/WeaponGeneral.h"
#include "sound/AudioManager.h"

class FatalityMedallion : public FatalitySatelite {
    FIELDS(FatalityMedallion, FatalitySatelite, soundEffectBlueprint, bloodEffectBlueprint,
           medallionDisappearEffecctBlueprint, moneyRainEffectBlueprint, delay, delayBreakUpCharacter,
           womansCount, womansBlueprints, womenOffsetX, womenOffsetY, songName, columnDropSoundName)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float PICTURE = 480;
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
        co_await Stick();
        for (const Ref<SceneObject>& fountain : fountains) Scene::Destroy(fountain);
        if (IsOldJoke()) {
            column->speed = 0;
            AudioManager::StopAudioWithKey(songName, 0);
            BurstOpen();
            co_return co_await StagehandsWord(blow);
        }
        co_await DanceOn();
    }
    void Launch() override {
        FatalitySatelite::Launch();
        KeepUpright();
        money = Effect(moneyRainEffectBlueprint, nullptr, Floor() + Vector3(0, 900, 0));
    }
    Vector3 LaunchVelocity() const override { return {0, FatalitySatelite::LaunchVelocity().y, 0}; }
    void StrikeGround() override {
        if (!std::exchange(hasLanded, true)) AudioManager::PlayAudioWithKey(columnDropSoundName);
        FatalitySatelite::StrikeGround();
    }

private:
    // His head comes off first. It nods, and the rest dances on for a few beats more.
    Routine DanceOn() {
        constexpr float CLOSER = 420, HIGH = 230, ASIDE = 165, FLIES = 0.6f, DANCES = 0.75f;
        const float side = Victim().IsFlipped() ? -1 : 1;  // there is no column on that one
        AudioManager::PlayAudioWithKey("fatality_pop");
        Cheer();
        Frame(CLOSER);
        if (Ref<SceneObject> head = TakeHead()) {
            co_await Toss(head, Floor(-side * ASIDE) + Vector3(0, ChinOf(head), 0), HIGH, side, FLIES);
            AudioManager::PlayAudioWithKey("weapon_ground_soft");
            StartRoutine(Nod(head));
        }
        co_await Seconds(DANCES);
        BurstOpen();
        Shake(0.5f, 5);
        Light(Satelite());
        Curtain();
    }
    Routine Nod(Ref<SceneObject> head) {
        constexpr float LEAN = 14, BEAT = 0.25f;
        for (float lean = LEAN;; lean = -lean) co_await Turn(head, lean, BEAT);
    }
    // The record has a scratch.
    Routine Stick() {
        constexpr float JERK = 0.24f;
        std::vector<std::pair<Ref<TrackEntry>, float>> moments;
        for (const Ref<Skeleton>& dancer : dancers)
            if (Ref<TrackEntry> dance = dancer->Playing(0)) moments.emplace_back(dance, dance->time);
        if (money) money->GetBelow<ParticleEffect>()->Stop();
        for (int jerk = 0; jerk < 2; ++jerk) {
            co_await Seconds(JERK);
            AudioManager::PlayAudioWithKey("ability_card_turn");
            for (const auto& [dance, time] : moments) dance->time = time;
        }
    }
    void StartMusic() {
        constexpr float MIDDLE = 180;  // of the column
        sound = Own(Effect(soundEffectBlueprint, nullptr, Satelite()->Position() + Vector3(0, MIDDLE, 0)));
        Hum(songName);
        for (const Ref<Skeleton>& dancer : dancers) dancer->Play(0, "twerk", true);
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
                Bring(next, Floor(isLeft ? -x : x) + Vector3(0, womenOffsetY, 0), !isLeft);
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
    Ref<SceneObject> sound, money;  // as one sees it
    bool hasLanded = false;
};
REGISTER(FatalityMedallion)
