#include "game/characters/MaskManager.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// The magician's greatest trick: the victim hangs over an aquarium, and the assistants are hungry. Who comes
// late gets the hat.
class FatalityCardUpgrade : public FatalityBase {
    FIELDS(FatalityCardUpgrade, FatalityBase, appearEffect, biteEffectBlueprint, aquariumBlueprint,
           piranhaBlueprint, legcuffsBlueprint, latecomerBlueprint)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float HEIGHT = 130, HUNGRY = 1.6f;
        Announce();
        Frame(420);
        Effect(appearEffect, &Object(), Victim().Position() + Vector3(0, 215, 0));
        AudioManager::PlayAudioWithKey("magician_upgraded_brutality_boom");
        co_await Seconds(0.1f);
        const Vector3 floor = Floor();
        Ref<SceneObject> aquarium = Bring(aquariumBlueprint, floor);
        Pose("brutality_ron_reaction");
        Victim().Object().SetPosition(floor + Vector3(0, HEIGHT, 0));
        Ref<Skeleton> tank = aquarium->GetBelow<Skeleton>();
        tank->DrawWith(tank->Slot("seat"), Manager().CharacterAnimation());
        std::vector<Ref<Skeleton>> piranhas;
        for (const std::string place : {"piranha_1", "piranha_2", "piranha_3"}) {
            Ref<SceneObject> fish = Bring(piranhaBlueprint, SeatOf(aquarium, place));
            piranhas.push_back(fish->GetBelow<Skeleton>());
            tank->DrawWith(tank->Slot(place), piranhas.back());
        }
        if (Ref<SceneObject> chain = Bring(legcuffsBlueprint, floor);
            chain && Manager().GetUtilityBone("shin_r")) {
            Ref<BoneFollower> cuff = chain->Add<BoneFollower>();
            cuff->followAngle = cuff->followMirror = false;
            cuff->Follow(Manager().CharacterAnimation(), "shin_r");
            tank->DrawWith(tank->Slot("weed"), chain->GetBelow<Skeleton>());
        }
        co_await Seconds(0.1f);
        for (const Ref<Skeleton>& fish : piranhas) {
            fish->speed = HUNGRY;
            fish->Play(0, "eat", false);
        }
        const Cues cues = {
            {"mouth_open", [] { AudioManager::PlayAudioWithKey("magician_upgraded_brutality_open"); }},
            {"start_eat", [this] { StartRoutine(Feed()); }},
            {"end_eat", [this] { FallApart(); }}};
        co_await Act(piranhas.front(), "eat", cues);
        for (const Ref<Skeleton>& fish : piranhas) fish->Play(0, "swim", true);
        if (latecomerBlueprint)
            co_await Swim(aquarium);
        else
            co_await Inherit(piranhas.front());
    }

private:
    // Something is left over that can't be eaten.
    Routine Inherit(Ref<Skeleton> heir) {
        constexpr float SINKS = 0.7f, SIZE = 0.9f;
        static constexpr Vector3 FITS{10, 0, 0};
        Ref<SceneObject> hat = TakeFace();
        if (!hat) co_return;
        hat->SetAngle(0);
        co_await MoveTo(hat, heir->Object().PointToWorld(FITS), SINKS);
        Wear(&heir->Object(), hat, FITS, SIZE);
        AudioManager::PlayAudioWithKey("candy_trident_bubbles");
        Curtain();
    }
    // Round and round, in his hat.
    Routine Swim(Ref<SceneObject> aquarium) {
        constexpr float WIDE = 105, HEIGHT = 95, WAY = 0.8f, FACE = 0.9f;
        const Vector3 middle = aquarium->Position() + Vector3(0, HEIGHT, 0);
        Ref<SceneObject> fish = Bring(latecomerBlueprint, middle - Vector3(WIDE, 0, 0));
        Disguise(fish, {4, -12, 0}, FACE);
        AudioManager::PlayAudioWithKey("candy_trident_bubbles");
        for (float side : {1.f, -1.f, 1.f, -1.f}) {
            co_await MoveTo(fish, middle + Vector3(side * WIDE, 0, 0), WAY);
            TurnRound(fish);
            if (side < 0) Curtain();
        }
    }
    // From the feet up, to the bone.
    Routine Feed() {
        constexpr float BITE = 0.28f;
        AudioManager::PlayAudioWithKey("magician_upgraded_brutality_eat");
        for (const char* part : {"shin_l", "shin_r", "thigh_l", "thigh_r", "body"}) {
            Ref<BoneFollower> bone = Manager().GetUtilityBone(part);
            if (bone) Effect(biteEffectBlueprint, nullptr, bone->Position());
            Manager().CharacterMaskManager()->SetAttachmentToDamaged(part);
            Shake(0.1f, 3);
            co_await Seconds(BITE);
        }
    }
    void FallApart() {
        AudioManager::StopAudioWithKey("magician_upgraded_brutality_eat", 0);
        Limp();
        for (const char* part : {"arm_l", "arm_r", "thigh_l", "thigh_r", "head"})
            BreakSelfJoint(BodyOf(Manager().GetUtilityBone(part)));
        Gore(Body());
        Wound();
        Cheer();
        ShowBrutalityEffect();
    }

    AssetLink appearEffect, biteEffectBlueprint;
    Ref<SceneObject> latecomerBlueprint, aquariumBlueprint, piranhaBlueprint, legcuffsBlueprint;
};
REGISTER(FatalityCardUpgrade)
