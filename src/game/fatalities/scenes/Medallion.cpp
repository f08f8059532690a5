// A loudspeaker drops from the sky, between two old ladies who have waited for it all evening. The victim
// can't help dancing, until he bursts. Silence. What he is hit with suits one of them.

#include "engine/core/Random.h"
#include "engine/render/Particles.h"
#include "game/fatalities/Falling.h"
#include "game/weapons/WeaponGeneral.h"
#include "sound/AudioManager.h"

class FatalityMedallion : public FatalitySatelite {
    FIELDS(FatalityMedallion, FatalitySatelite, soundEffectBlueprint, bloodEffectBlueprint,
           medallionDisappearEffecctBlueprint, moneyRainEffectBlueprint, delay, delayBreakUpCharacter,
           womansCount, womansBlueprints, womenOffsetX, womenOffsetY, songName, columnDropSoundName,
           medalBlueprint)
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
        dancers.push_back(Manager().CharacterAnimation());  // he can't help it
        Ref<Skeleton> column = Satelite()->GetBelow<Skeleton>();
        co_await Act(column, "twerk", {{"music", [this] { StartMusic(); }}});
        column->Play(0, "twerk", true);
        co_await Seconds(delayBreakUpCharacter);
        co_await Stick();
        for (const Ref<SceneObject>& fountain : fountains) Scene::Destroy(fountain);
        BurstOpen();
        HideBody();
        Shake(0.5f, 5);
        co_await Inherit(blow);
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
    Routine Inherit(CollisionInfo blow) {
        constexpr float STARES = 0.7f, CLOSE = 330, SKY = 600, FALLS = 0.4f, THINKS = 0.5f, DANCES = 0.9f;
        AudioManager::StopAudioWithKey(songName, 0);
        if (sound) Scene::Destroy(sound);
        Satelite()->GetBelow<Skeleton>()->speed = 0;
        for (const Ref<SceneObject>& lady : ladies) lady->GetBelow<Skeleton>()->Play(0, "idle", true);
        co_await Seconds(STARES);
        if (IsOldJoke()) co_return co_await StagehandsWord(blow);
        Ref<SceneObject> heiress = Victim().IsFlipped() ? ladies.back() : ladies.front();  // beside no column
        Ref<Skeleton> puppet = heiress->GetBelow<Skeleton>();
        const Vector3 chest = puppet->BoneWorldPosition(puppet->Bone("body"));
        Frame(CLOSE, heiress->Position());
        Light(heiress);
        Ref<SceneObject> medal = Leave(medalBlueprint, chest + Vector3(0, SKY, 0));
        co_await MoveTo(medal, chest, FALLS, Ease::InQuad);
        if (medal) medal->Add<BoneFollower>()->Follow(puppet, "body");
        AudioManager::PlayAudioWithKey("weapon_hit_metal");
        co_await Seconds(THINKS);
        Hum(songName);
        puppet->Play(0, "twerk", true);
        co_await Seconds(DANCES);
        Curtain();
    }
    // The record has a scratch.
    Routine Stick() {
        constexpr float JERK = 0.24f;
        std::vector<std::pair<Ref<TrackEntry>, float>> moments;
        for (const Ref<Skeleton>& dancer : dancers)
            if (Ref<TrackEntry> dance = dancer->Playing(0)) moments.emplace_back(dance, dance->time);
        if (money) money->GetBelow<ParticleEffect>()->Stop();
        for (int jerk = 0; jerk < 3; ++jerk) {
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
            ladies.push_back(dancer);
            std::erase(waiting, next);
        }
    }

    Ref<SceneObject> medalBlueprint;
    AssetLink soundEffectBlueprint, bloodEffectBlueprint, medallionDisappearEffecctBlueprint,
        moneyRainEffectBlueprint;
    float delay = 0;                  // seconds from its landing to its dance
    float delayBreakUpCharacter = 0;  // seconds of the song that the victim stands
    int womansCount = 0;
    std::vector<Ref<SceneObject>> womansBlueprints;
    float womenOffsetX = 0, womenOffsetY = 0;  // of the outermost, from the victim
    std::string songName, columnDropSoundName;
    std::vector<Ref<Skeleton>> dancers;
    std::vector<Ref<SceneObject>> ladies, fountains;
    Ref<SceneObject> sound, money;  // as one sees it
    bool hasLanded = false;
};
REGISTER(FatalityMedallion)
