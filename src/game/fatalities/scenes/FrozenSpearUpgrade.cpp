// The victim freezes in mid-air. Ice grows towards him out of the ground, and the last piece has a point.

#include "engine/tween/Tween.h"
#include "game/characters/Character.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// A block of ice that grows; the last one pierces the victim.
struct IceBlocksInfo {
    AssetLink blueprint;
    float offsetFromCharacter = 0;  // away from the shooter
    float delay = 0;                // seconds since the start
    RECORD(IceBlocksInfo, blueprint, offsetFromCharacter, delay)
};

class FatalityIceBlocks : public FatalityBase {
    FIELDS(FatalityIceBlocks, FatalityBase, iceBlocks, characterIceBlockBlueprints, fxIceAppear, fxIceBlock,
           throwHeight)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float THROW = 0.35f, COAT = 0.25f, CAMERA_HEIGHT = 680, COAT_SIZE = 1.5f;
        Announce();
        const float away = Actor().Position().x < Victim().Position().x ? 1 : -1;
        Frame(CAMERA_HEIGHT);
        Pose("scare");
        const Vector3 floor = Victim().Position();
        Tween::Run(this, THROW, [this, floor](float t) {
            Victim().Object().SetPosition(floor + Vector3(0, throwHeight * t, 0));
        });
        co_await Seconds(THROW);

        AudioManager::PlayAudioWithKey("ice_lord_brutality_freeze");
        Ref<Skeleton> puppet = Manager().CharacterAnimation();
        puppet->speed = 0;
        const Vector3 hips = Body()->Position();
        const AssetLink* link = characterIceBlockBlueprints.Find(Victim().CharacterType());
        Ref<SceneObject> coat = link ? Bring(link->GetAsset(), hips, Victim().IsFlipped()) : nullptr;
        if (coat)
            Tween::Run(coat, COAT, [coat, size = coat->LocalScale() * COAT_SIZE](float t) {
                coat->SetLocalScale(size * t);
            }).SetEase(Ease::OutBack);
        Effect(fxIceAppear, nullptr, hips);
        Shake(0.2f, 5);

        float passed = THROW;
        for (const IceBlocksInfo& info : iceBlocks) {
            co_await Seconds(info.delay - std::exchange(passed, info.delay));
            Ref<SceneObject> block =
                Bring(info.blueprint.GetAsset(), Floor(info.offsetFromCharacter * away), away < 0);
            if (!block) continue;
            Effect(fxIceBlock, nullptr, block->Position());
            AudioManager::PlayAudioWithKey("ice_lord_brutality_boom");
            Shake(0.25f, 6);
            Ref<Skeleton> ice = block->GetBelow<Skeleton>();
            if (&info != &iceBlocks.back())
                ice->Play(0, "appear", false);
            else
                co_await Act(ice, "appear");
        }
        puppet->speed = 1;
        Scene::Destroy(coat);
        for (int sound = 1; sound <= 5; ++sound)
            AudioManager::PlayAudioWithKey(Format("frozen_spear_fatality_explode_{0}", sound));
        Effect(fxIceAppear, nullptr, hips);
        BurstOpen();
        Shake(0.6f, 14);
        ShowBrutalityEffect();
    }

private:
    std::vector<IceBlocksInfo> iceBlocks;
    FatalityEffects characterIceBlockBlueprints;  // the ice around each build
    AssetLink fxIceAppear, fxIceBlock;
    float throwHeight = 0;
};
REGISTER(FatalityIceBlocks)
