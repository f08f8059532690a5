#include "engine/tween/Tween.h"
#include "game/characters/CharacterBase.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// To a woodpecker he is a tree. Off with the branches, and timber!
class FatalityChainsaw : public FatalityBase {
    FIELDS(FatalityChainsaw, FatalityBase, leavesBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float HEIGHT = 460, REELS = 0.5f, WAITS = 0.7f, FALLS = 1.1f, PERCH = 30;
        const float away = Towards(blow);
        Announce();
        Frame(HEIGHT, away * 90);
        co_await Seconds(REELS);
        Ref<SceneObject> bird = TakeOver(blow);
        Ref<Skeleton> tree = Manager().CharacterAnimation();
        Pose("scare");
        float side = -1;
        for (const char* branch : {"arm_r", "arm_l", "head"}) {
            co_await Peck(bird, branch, side * away);
            side = -side;
        }
        Pose("idle");
        tree->speed = 0;  // stiff as a board
        co_await MoveTo(bird, AboveHead(PERCH), 0.25f, Ease::OutQuad);
        co_await Seconds(WAITS);
        AudioManager::PlayAudioWithKey("slingshot_fatality_door_creak");
        if (bird) StartRoutine(MoveTo(bird, AboveHead(PERCH * 3), 0.3f, Ease::OutQuad));
        const float straight = Victim().Object().Angle();
        Tween::Run(this, FALLS, [this, straight, away](float t) {
            Victim().Object().SetAngle(straight - away * 90 * t);
        }).SetEase(Ease::InCubic);
        co_await Seconds(FALLS);
        AudioManager::PlayAudioWithKey("crate_ground_collision");
        Effect(AssetLink("effects/Slam"), nullptr, Floor(away * 100));
        Effect(leavesBlueprint, nullptr, Floor(away * 100));
        Shake(0.5f, 14);
        Cheer();
        tree->speed = 1;
        Limp();
    }

private:
    // Tock.
    Routine Peck(Ref<SceneObject> bird, const char* branch, float side) {
        constexpr float GETS_THERE = 0.16f, OFF = 0.22f, ASIDE = 170;
        Ref<BoneFollower> joint = Manager().GetUtilityBone(branch);
        if (!joint) co_return;
        co_await MoveTo(bird, joint->Position(), GETS_THERE, Ease::InQuad);
        Ref<SceneObject> log = CutOut(branch);
        Blood(Body(), joint->Position(), AngleOf(Flat(joint->Position() - Body()->Position())));
        AudioManager::PlayAudioWithKey("weapon_hit_wood");
        AudioManager::PlayAudioWithKey("chainsaw_character_pierce");
        Effect(AssetLink("effects/Splinters"), nullptr, joint->Position());
        Shake(0.15f, 8);
        StartRoutine(Toss(log, Floor(side * ASIDE) + Vector3(0, 14, 0), 70, side * 0.75f));
        co_await Seconds(OFF);
    }
    AssetLink leavesBlueprint;
};
REGISTER(FatalityChainsaw)
