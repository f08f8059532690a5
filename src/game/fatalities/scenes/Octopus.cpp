#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// The ship's boy slaps the victim, who doesn't mind. The captain shows him how it is done. He learns fast.
class FatalityJellyFishUpgraded : public FatalityBase {
    FIELDS(FatalityJellyFishUpgraded, FatalityBase, tentacleBlueprint, smallTentacleBlueprint, capBlueprint,
           groundEffectBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float CAMERA_HEIGHT = 500, BESIDE = 120, SWINGS = 30, TRIES = 0.35f, SEEN = 0.5f;
        Present(CAMERA_HEIGHT);
        Frame(CAMERA_HEIGHT, CAPTAIN / 3);
        Shake(0.8f, 4);
        Ref<SceneObject> captain = Bring(tentacleBlueprint, Floor(CAPTAIN)),
                         boy = Bring(smallTentacleBlueprint, Floor(-BESIDE), true);
        if (!captain || !boy) co_return BurstOpen();
        StartRoutine(Rise(captain));
        co_await Rise(boy);
        co_await Turn(boy, SWINGS, TRIES);
        co_await Slap(boy, STRIKES);
        AudioManager::PlayAudioWithKey("weapon_hit_soft");
        PutAway(blow);  // that is all he has hit
        LookAt(boy);
        co_await Turn(boy, 0, TRIES);
        co_await Seconds(SEEN);
        captain->SetLocalScale({1, 1.1f, 1});
        co_await Turn(captain, LEAN, STRIKES, Ease::InQuad);
        BurstOpen();
        HideBody();
        ShowBrutalityEffect();
        Shake(0.5f, 16);
        Effect(groundEffectBlueprint, nullptr, Floor());
        AudioManager::PlayAudioWithKey("satellite_character_collision");
        FoldUp(boy, SEEN / 2);
        co_await Turn(captain, 0, 4 * STRIKES);
        if (IsOldJoke()) {
            FoldUp(captain);
            co_return co_await StagehandsWord(blow);
        }
        co_await Mutiny(captain);
    }

private:
    static constexpr float CAPTAIN = 300, STRIKES = 0.2f, LEAN = 72;

    Routine Rise(Ref<SceneObject> tentacle) {
        constexpr float BRISK = 2.5f;
        Ref<Skeleton> puppet = tentacle->GetBelow<Skeleton>();
        puppet->speed = BRISK;
        co_await Act(puppet, "appear");
        puppet->speed = 1;
        puppet->Play(0, "idle", true);
    }
    Routine Slap(Ref<SceneObject> boy, float seconds) { return Turn(boy, -LEAN, seconds, Ease::InQuad); }

    Routine Mutiny(Ref<SceneObject> captain) {
        constexpr float PICTURE = 430, BEHIND = 130, QUIET = 0.3f, HIGH = 60, FLIES = 0.9f, CLOSER = 300,
                        PROUD = 0.5f;
        Frame(PICTURE, CAPTAIN);
        Ref<SceneObject> boy = Leave(smallTentacleBlueprint, Floor(CAPTAIN - BEHIND), true);
        if (!boy) co_return;
        Light(boy);
        co_await Rise(boy);
        co_await Seconds(QUIET);
        Ref<Skeleton> fallen = captain->GetBelow<Skeleton>(), risen = boy->GetBelow<Skeleton>();
        const Vector3 top = risen->BoneWorldPosition(risen->Bone("hat"));
        co_await Slap(boy, STRIKES);
        AudioManager::PlayAudioWithKey("meat_character_hit");
        Shake(0.2f, 10);
        fallen->HideSlot(fallen->Slot("cap"));
        Ref<SceneObject> cap = Leave(capBlueprint, fallen->BoneWorldPosition(fallen->Bone("cap")));
        StartRoutine(Turn(boy, 0, STRIKES));
        StartRoutine(Fall(captain));
        co_await Toss(cap, top, HIGH, 1, FLIES);
        risen->HideSlot(risen->Slot("hat"));
        cap->Add<BoneFollower>()->Follow(risen, "hat");
        AudioManager::PlayAudioWithKey("weapon_ground_soft");
        AudioManager::PlayAudioWithKey("win_additional");
        Frame(CLOSER, CAPTAIN - BEHIND);
        co_await Seconds(PROUD);
        Curtain();
    }
    Routine Fall(Ref<SceneObject> captain) {
        constexpr float SECONDS = 0.5f, FLAT = -86, LONG = 300;
        co_await Turn(captain, FLAT, SECONDS, Ease::InQuad);
        Thud(Floor(CAPTAIN + LONG));
        FoldUp(captain);
    }

    Ref<SceneObject> tentacleBlueprint, smallTentacleBlueprint, capBlueprint;
    AssetLink groundEffectBlueprint;
};
REGISTER(FatalityJellyFishUpgraded)
