// A loudspeaker drops from the sky, between old ladies who have waited for it all evening. It is all too
// much, for everybody.

#include "engine/core/Random.h"
#include "game/characters/Character.h"
#include "game/fatalities/Falling.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/CameraController.h"
#include "sound/AudioManager.h"

class FatalityMedallion : public FatalitySatelite {
    FIELDS(FatalityMedallion, FatalitySatelite, soundEffectBlueprint, bloodEffectBlueprint,
           medallionDisappearEffecctBlueprint, moneyRainEffectBlueprint, delay, delayBreakUpCharacter,
           womansCount, womansBlueprints, womenOffsetX, womenOffsetY, songName, columnDropSoundName)
protected:
    Routine Play(CollisionInfo blow) override {
        Pose("finish_him");
        Effect(medallionDisappearEffecctBlueprint, nullptr, blow.position);
        if (Ref<WeaponGeneral> medallion = Manager().GetLevel()->ActiveWeapon())
            medallion->RemoveFromCharacter();
        BringDancers();
        Frame(560);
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
        Shake(0.5f, 5);
        co_await Swoon(blow);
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
    // One after the other, as it was in their youth.
    Routine Swoon(CollisionInfo blow) {
        constexpr float LOOK = 0.7f, BETWEEN = 0.25f, FALLS = 0.35f, FLAT = 90, LIE = 0.4f, TEETERS = 5,
                        TALL = 300;
        co_await Seconds(LOOK);
        if (IsOldJoke()) co_return co_await StagehandsWord(blow);
        AudioManager::StopAudioWithKey(songName, LOOK / 2);
        if (sound) Scene::Destroy(sound);
        for (const Ref<SceneObject>& lady : ladies) {
            AudioManager::PlayAudioWithKey("character_woman_gasp");
            lady->GetBelow<Skeleton>()->Play(0, "idle", true);
            After(FALLS, [this, lady] {
                AudioManager::PlayAudioWithKey("weapon_ground_soft");
                Effect(AssetLink("effects/Dust"), nullptr, lady->Position());
                Shake(0.12f, 5);
            });
            StartRoutine(Turn(lady, lady->IsMirrored() ? -FLAT : FLAT, FALLS, Ease::InQuad));
            co_await Seconds(BETWEEN);
        }
        co_await Seconds(LIE);
        // Nobody listens any more?
        Ref<SceneObject> column = Satelite();
        if (Ref<RigidBody> body = column->Get<RigidBody>()) body->SetKinematic(true);
        const float side = column->Position().x < Victim().Position().x ? 1 : -1;
        co_await Turn(column, side * TEETERS, LIE);
        co_await Turn(column, -side * FLAT, 2 * FALLS, Ease::InQuad);
        Thud(column->Position() + Vector3(side * TALL / 2, 0, 0));
        Curtain();
    }
    // The record has a scratch.
    Routine Stick() {
        constexpr float JERK = 0.24f;
        std::vector<std::pair<Ref<TrackEntry>, float>> moments;
        for (const Ref<Skeleton>& dancer : dancers)
            if (Ref<TrackEntry> dance = dancer->Playing(0)) moments.emplace_back(dance, dance->time);
        for (int jerk = 0; jerk < 5; ++jerk) {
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
        constexpr float APART = 36, HAT = 70, UP = 90;
        for (const float x : {-APART, 0.f, APART}) {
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
    Ref<SceneObject> sound;  // as one sees it
    bool hasLanded = false;
};
REGISTER(FatalityMedallion)
