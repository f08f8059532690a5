// The victim freezes in mid-air. Ice grows towards him out of the ground, until it pierces him. In the ice is
// a fridge, with his head in it.

#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// A block of ice that grows; the last one pierces the victim.
struct IceBlocksInfo {
    AssetLink blueprint;
    float offsetFromCharacter = 0;  // units from him, away from the shooter
    float delay = 0;                // seconds since the start
    RECORD(IceBlocksInfo, blueprint, offsetFromCharacter, delay)
};

class FatalityIceBlocks : public FatalityBase {
    FIELDS(FatalityIceBlocks, FatalityBase, iceBlocks, characterIceBlockBlueprints, fxIceAppear, fxIceBlock,
           throwHeight, fridgeBlueprint)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float THROW = 0.35f, VIEW_HEIGHT = 530;
        PlayDrum();
        Frame(VIEW_HEIGHT);
        Pose("scare");
        const Vector3 floor = Victim().Position();
        Tween::Run(this, THROW, [this, floor](float t) {
            Victim().Object().SetPosition(floor + Vector3(0, throwHeight * t, 0));
        });
        co_await Seconds(THROW);

        Sounds::PlayAudioWithKey("ice_lord_brutality_freeze");
        Ref<Skeleton> puppet = Manager().CharacterAnimation();
        puppet->speed = 0;
        const Vector3 hips = Body()->Position();
        Ref<SceneObject> coat = CoatWithIce(hips);
        Effect(fxIceAppear, nullptr, hips);
        Shake(0.2f, 5);
        co_await GrowBlocks(THROW);
        puppet->speed = 1;
        Scene::Destroy(coat);
        PlayShatterSounds();
        Effect(fxIceAppear, nullptr, hips);
        Ref<SceneObject> head = TakeHead();
        if (head) head->SetActive(false);  // it turns up in the fridge
        BurstOpen();
        Shake(0.6f, 14);
        ShowBrutalityEffect();
        co_await OpenFridge(head);
    }

private:
    Ref<SceneObject> CoatWithIce(Vector3 hips) {
        constexpr float SECONDS = 0.25f, SIZE = 1.5f;
        const AssetLink* link = characterIceBlockBlueprints.Find(Victim().CharacterType());
        Ref<SceneObject> coat = link ? BringProp(link->GetAsset(), hips, Victim().IsFlipped()) : nullptr;
        if (coat)
            Tween::Run(coat, SECONDS, [coat, size = coat->LocalScale() * SIZE](float t) {
                coat->SetLocalScale(size * t);
            }).SetEase(Ease::OutBack);
        return coat;
    }
    // Blocks of ice grow towards him, one after the other. `passed`: seconds since the scene began.
    Routine GrowBlocks(float passed) {
        const float away = Shooter().Position().x < Victim().Position().x ? 1 : -1;
        for (const IceBlocksInfo& info : iceBlocks) {
            co_await Seconds(info.delay - std::exchange(passed, info.delay));
            Ref<SceneObject> block =
                BringProp(info.blueprint.GetAsset(), Floor(info.offsetFromCharacter * away), away < 0);
            if (!block) continue;
            blocks.push_back(block);
            Effect(fxIceBlock, nullptr, block->Position());
            Sounds::PlayAudioWithKey("ice_lord_brutality_boom");
            Shake(0.25f, 6);
            Ref<Skeleton> ice = block->GetBelow<Skeleton>();
            if (&info != &iceBlocks.back())
                ice->Play(0, "appear", false);
            else
                co_await PlayAnimation(ice, "appear");
        }
    }
    // There was a fridge in the ice, with his head in it. It brings the winner his supper.
    Routine OpenFridge(Ref<SceneObject> head) {
        constexpr float SETTLES = 0.35f, HEIGHT = 330, THAWS = 0.4f, WAITS = 0.3f, SHELF = 82, STARES = 0.5f,
                        SHIVERS = 0.06f, LEAN = 7, NEAR = 230, GOES_ALONG = 1.6f;
        co_await Seconds(SETTLES);
        if (blocks.size() < 2) co_return;
        const Vector3 place = blocks[blocks.size() - 2]->Position();
        Frame(HEIGHT, place, THAWS);
        Effect(fxIceAppear, nullptr, place);
        Sounds::PlayAudioWithKey("frozen_spear_fatality_explode_2");
        for (const Ref<SceneObject>& block : blocks) block->SetActive(false);
        Ref<SceneObject> fridge = LeaveProp(fridgeBlueprint, place, PositionInView(NEAR).x < place.x);
        if (!fridge) co_return;
        Light(fridge);
        co_await Seconds(WAITS);
        Picture& art = *fridge->Get<Picture>();
        art.ShowPart("door", false);
        art.ShowPart("open", true);
        Sounds::PlayAudioWithKey("chest_lock_open");
        if (head) head->SetActive(true);
        Wear(fridge, head, {-4, SHELF, 0}, 0.8f);
        Wag(head, 0, LEAN, SHIVERS);
        co_await Seconds(STARES);
        EndSoon();
        Frame(HEIGHT, PositionInView(NEAR), GOES_ALONG);
        co_await HopIntoView(fridge, NEAR, "weapon_ground_metal");
    }

    std::vector<IceBlocksInfo> iceBlocks;
    FatalityEffects characterIceBlockBlueprints;  // the ice around him, by character type
    AssetLink fxIceAppear, fxIceBlock;
    float throwHeight = 0;
    Ref<SceneObject> fridgeBlueprint;
    std::vector<Ref<SceneObject>> blocks;
};
REGISTER(FatalityIceBlocks)
