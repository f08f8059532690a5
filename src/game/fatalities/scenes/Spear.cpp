#include "engine/skeleton/Skeleton.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// He sways. From his corner somebody throws the towel.
class FatalitySpear : public FatalityBase {
    FIELDS(FatalitySpear, FatalityBase, towelBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float SWAYS = 1.1f, FAR = 560, HEIGHT = 160, FLIES = 0.55f, ARC = 150, UNDER_IT = 0.7f;
        const float away = Towards(blow);
        Announce();
        AudioManager::PlayAudioWithKey("fatality_break");
        co_await Seconds(SWAYS);
        Ref<SceneObject> towel = Leave(towelBlueprint, Floor(away * FAR) + Vector3(0, HEIGHT, 0));
        if (!towel) co_return;
        AudioManager::PlayAudioWithKey("weapon_whoosh");
        co_await Toss(towel, Head()->Position(), ARC, -away, FLIES);
        AudioManager::PlayAudioWithKey("weapon_hit_soft");
        towel->Add<BoneFollower>()->Follow(Manager().CharacterAnimation(), "head");
        Pose("idle");
        co_await Seconds(UNDER_IT);
        AudioManager::PlayAudioWithKey("knockout");
        co_await Succumb();
    }

private:
    Ref<SceneObject> towelBlueprint;
};
REGISTER(FatalitySpear)
