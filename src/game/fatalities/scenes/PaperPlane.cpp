#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// The teacher's pen is still in it, and there is something to mark.
class FatalityPaperPlane : public FatalityBase {
    FIELDS(FatalityPaperPlane, FatalityBase, markBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float REELS = 0.6f, BETWEEN = 0.25f, AGHAST = 0.6f;
        Announce();
        Pose("finish_him");
        co_await Seconds(REELS);
        Ref<SceneObject> pen = TakeOver(blow), mark = Leave(markBlueprint, Body()->Position());
        if (!mark) co_return;
        Pose("idle");
        for (const char* stroke : {"down", "up"}) {
            co_await Draw(pen, mark->Find(stroke));
            co_await Seconds(BETWEEN);
        }
        co_await Seconds(DeathClip("look_down"));
        Pose("scare");
        co_await Seconds(AGHAST);
        mark->Add<BoneFollower>()->Follow(Manager().CharacterAnimation(), "body");  // it falls with him
        AudioManager::PlayAudioWithKey("lose");
        co_await Succumb();
        if (IsOldJoke()) co_return co_await StagehandsWord(blow);
    }

private:
    Routine Draw(Ref<SceneObject> pen, Ref<SceneObject> stroke) {
        constexpr float LENGTH = 360, SECONDS = 0.18f;
        if (!stroke) co_return;
        const Vector3 size = stroke->LocalScale(), start = stroke->Position();
        const Vector3 way(Direction(stroke->Angle()) * LENGTH, 0);
        AudioManager::PlayAudioWithKey("weapon_whoosh");
        stroke->SetActive(true);
        Tween::Run(stroke, SECONDS, [=](float t) {
            stroke->SetLocalScale({size.x * t, size.y, 1});
            if (pen) pen->SetPosition(start + way * t);
        }).SetEase(Ease::Linear);
        co_await Seconds(SECONDS);
        AudioManager::PlayAudioWithKey("weapon_hit_blade");
        Shake(0.15f, 7);
    }
    Ref<SceneObject> markBlueprint;
};
REGISTER(FatalityPaperPlane)
