#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// Three chords, and he is gone but for the hand that beats time. No encore.
class FatalityAxeGuitar : public FatalityBase {
    FIELDS(FatalityAxeGuitar, FatalityBase, chordBlueprint, guitarBlueprint)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float REELS = 0.5f, BEAT = 0.45f, FALLS = 0.35f, WAVES = 0.22f, LEAN = 24, SIZE = 1.8f,
                        UP = 90;
        constexpr int BEATS = 6;
        Present(440);
        co_await Seconds(REELS);
        Pose("winning_3");
        for (const char* part : {"thigh_l", "thigh_r"}) Strike(part);
        co_await Seconds(BEAT);
        Strike("head");
        co_await Seconds(BEAT);
        // His fist stays up.
        Ref<SceneObject> arm = CutOut("arm_r");
        Strike("body");
        Burst({}, Remnant::Nothing);
        if (arm) arm->SetLocalScale(arm->LocalScale() * SIZE);
        StartRoutine(Point(arm, UP, FALLS));
        co_await MoveTo(arm, Floor(), FALLS, Ease::InQuad);
        for (int beat = 0; beat < BEATS; ++beat) {
            AudioManager::PlayAudioWithKey("character_hit_body");
            co_await Point(arm, UP + (beat % 2 ? LEAN : -LEAN), WAVES, Ease::OutQuad);
        }
        co_await Drop(Leave(guitarBlueprint, Floor()));
        if (arm) arm->SetActive(false);
        Curtain();
    }

private:
    void Strike(const char* part) {
        Ref<BoneFollower> bone = Manager().GetUtilityBone(part);
        if (!bone) return;
        Effect(chordBlueprint, nullptr, bone->Position());
        AudioManager::PlayAudioWithKey("fatality_pop");
        AudioManager::PlayAudioWithKey("dubstep_grenade_explosion");
        Shake(0.25f, 9);
        Ref<Skeleton> puppet = Manager().CharacterAnimation();
        puppet->SetBoneScale(puppet->Bone(part), Vector2(0));
    }
    AssetLink chordBlueprint;
    Ref<SceneObject> guitarBlueprint;
};
REGISTER(FatalityAxeGuitar)
