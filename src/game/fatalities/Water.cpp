// Scenes with a guest from the water.

#include "game/characters/MaskManager.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// The magician's greatest trick: the victim hangs over an aquarium, and the assistants are hungry.
class FatalityCardUpgrade : public FatalityBase {
    FIELDS(FatalityCardUpgrade, FatalityBase, appearEffect, biteEffectBlueprint, aquariumBlueprint,
           piranhaBlueprint, legcuffsBlueprint)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float HEIGHT = 130;
        Announce();
        ShowBrutalityEffect(1, true, true);
        Frame(480);
        Effect(appearEffect, &Object(), Victim().Position() + Vector3(0, 215, 0));
        AudioManager::PlayAudioWithKey("magician_upgraded_brutality_boom");
        co_await Seconds(0.1f);
        // Taken once, before the victim is lifted, so that tank, victim and chain line up on the
        // same spot.
        const Vector3 floor = Floor();
        Ref<SceneObject> aquarium = Bring(aquariumBlueprint, floor);
        Pose("brutality_ron_reaction");
        Victim().Object().SetPosition(floor + Vector3(0, HEIGHT, 0));
        Ref<Skeleton> tank = aquarium->GetBelow<Skeleton>();
        // The victim is drawn by the tank's skeleton, at its "seat" slot, so his place among the
        // tank's layers comes from that slot.
        tank->DrawWith(tank->Slot("seat"), Manager().CharacterAnimation());
        std::vector<Ref<Skeleton>> piranhas;
        // Each name serves twice, as the seat where the fish is put and as the slot where it is
        // drawn, so the aquarium needs both under the same name.
        for (const std::string place : {"piranha_1", "piranha_2", "piranha_3"}) {
            Ref<SceneObject> fish = Bring(piranhaBlueprint, SeatOf(aquarium, place));
            piranhas.push_back(fish->GetBelow<Skeleton>());
            tank->DrawWith(tank->Slot(place), piranhas.back());
        }
        if (Ref<SceneObject> chain = Bring(legcuffsBlueprint, floor);
            chain && Manager().GetUtilityBone("shin_r")) {
            Ref<BoneFollower> cuff = chain->Add<BoneFollower>();
            // The chain takes only its position from the shin, so it does not turn or flip with
            // the leg.
            cuff->followAngle = cuff->followMirror = false;
            cuff->Follow(Manager().CharacterAnimation(), "shin_r");
            tank->DrawWith(tank->Slot("weed"), chain->GetBelow<Skeleton>());
        }
        co_await Seconds(0.5f);
        // All fish start to eat together, but the cues below hang on the first one alone.
        // Otherwise Feed and FallApart would run once per fish.
        for (const Ref<Skeleton>& fish : piranhas) fish->Play(0, "eat", false);
        const Cues cues = {
            {"mouth_open", [] { AudioManager::PlayAudioWithKey("magician_upgraded_brutality_open"); }},
            {"start_eat", [this] { StartRoutine(Feed()); }},
            {"end_eat", [this] { FallApart(); }}};
        co_await Act(piranhas.front(), "eat", cues);
        for (const Ref<Skeleton>& fish : piranhas) fish->Play(0, "swim", true);
    }

private:
    // From the feet up, to the bone.
    Routine Feed() {
        constexpr float BITE = 0.45f;
        AudioManager::PlayAudioWithKey("magician_upgraded_brutality_eat");
        for (const char* part : {"shin_l", "shin_r", "thigh_l", "thigh_r", "body"}) {
            Ref<BoneFollower> bone = Manager().GetUtilityBone(part);
            if (bone) Effect(biteEffectBlueprint, nullptr, bone->Position());
            // The damaged look is set even when the bone is not found; only the bite effect needs
            // a position.
            Manager().CharacterMaskManager()->SetAttachmentToDamaged(part);
            Shake(0.1f, 3);
            co_await Seconds(BITE);
        }
    }
    // The sound that Feed started is cut here, so its length follows the animation. The shins are
    // not in the list below: they stay on the thighs.
    void FallApart() {
        AudioManager::StopAudioWithKey("magician_upgraded_brutality_eat", 0);
        Limp();
        for (const char* part : {"arm_l", "arm_r", "thigh_l", "thigh_r", "head"})
            BreakSelfJoint(BodyOf(Manager().GetUtilityBone(part)));
        Gore(Body());
        Wound();
        Cheer();
    }

    AssetLink appearEffect, biteEffectBlueprint;
    Ref<SceneObject> aquariumBlueprint, piranhaBlueprint, legcuffsBlueprint;
};
REGISTER(FatalityCardUpgrade)

// The ground bubbles, and dinner is served.
class FatalityCandyTrident : public FatalityBase {
    FIELDS(FatalityCandyTrident, FatalityBase, explodeDelay, bigSharkBlueprint, waterEffectBlueprint,
           geyserDelay, gayserEffectsCount, gayserEffectLength, gayserEffectBlueprint, gayserShakeDuration,
           gayserShakeAmplitude)
protected:
    Routine Play(CollisionInfo blow) override {
        Announce();
        ShowBrutalityEffect(1, true, true);
        Victim().ApplyCharacterRagdoll(false);
        Victim().TakeBlow(blow);
        // The blow gets this time to play out before the victim is restored for the shark's scene.
        co_await Seconds(geyserDelay);
        Victim().RestoreActionFatality();
        Frame(560);
        Hum("candy_trident_bubbles");
        Shake(gayserShakeDuration, gayserShakeAmplitude);
        // Spreads the geysers evenly around the middle: four of them at a distance of 100 stand at
        // -150, -50, 50 and 150, three at -100, 0 and 100. The division must be in float, or an
        // even number would stand off centre.
        for (int i = 0; i < gayserEffectsCount; ++i)
            Own(Effect(gayserEffectBlueprint, nullptr,
                       Floor(gayserEffectLength * (float(i) - float(gayserEffectsCount - 1) / 2))));
        co_await Seconds(explodeDelay);
        Ref<SceneObject> shark = Bring(bigSharkBlueprint, Floor());
        Ref<Skeleton> jaws = shark->GetBelow<Skeleton>();
        jaws->DrawWith(jaws->Slot("seat"), Manager().CharacterAnimation());
        // The victim's clip has the same name as the shark's and starts just before it, with no
        // wait between them. A pause here would put the two out of step.
        DeathClip("fatality_small_shark");
        AudioManager::PlayAudioWithKey("candy_trident_shark_jump");
        Effect(waterEffectBlueprint, nullptr, Floor());
        // The cue holds a reference to this counter, which lives in the coroutine's frame and so
        // outlasts the awaited Act.
        int bites = 0;
        const Cues cues = {{"Contact", [] { AudioManager::PlayAudioWithKey("candy_trident_shark_bite"); }},
                           {"Omnomnom", [this, &bites] { Bite(++bites); }}};
        co_await Act(jaws, "fatality_small_shark", cues);
        shark->SetActive(false);
    }

private:
    // The first bite only draws blood, and a later one finishes him. The clip therefore needs
    // exactly two "Omnomnom" events: with one he would not be torn apart, and a third would repeat
    // the finale.
    void Bite(int number) {
        if (number == 1) return Blood(Body(), Body()->Position(), 0);
        Limp();
        Gore(Head());
        Gore(Body());
        Wound();
        HideBody();
        Shake(0.5f, 14);
        Cheer();
    }

    float explodeDelay = 0;  // seconds of bubbles
    Ref<SceneObject> bigSharkBlueprint;
    AssetLink waterEffectBlueprint;
    float geyserDelay = 1;
    int gayserEffectsCount = 0;
    // The distance between neighbouring geysers, not the size of one.
    float gayserEffectLength = 100;
    AssetLink gayserEffectBlueprint;
    float gayserShakeDuration = 0, gayserShakeAmplitude = 0;
};
REGISTER(FatalityCandyTrident)
