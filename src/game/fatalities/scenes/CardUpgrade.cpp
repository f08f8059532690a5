/*
 * Lets piranhas eat the victim in an aquarium and then plays one of two endings. Play builds the
 * set, attaches the victim and the fish to slots of the aquarium's skeleton, and awaits the eating
 * animation of the first piranha. Cues in that animation drive the meal: HideAquarium, Feed and
 * FallApart start from them, not from timers in Play. Afterwards either Swim or Reveal takes over
 * and brings the scene to its end.
 */
#include "game/characters/MaskManager.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// The magician's greatest trick: the victim hangs over an aquarium with hungry piranhas. The end depends on
// which field is set:
// - latecomerBlueprint: one more fish comes too late, and gets only his hat.
// - cardBlueprint: two cards hide the meal. When they rise, he has eaten the fish.
class FatalityCardUpgrade : public FatalityBase {
    FIELDS(FatalityCardUpgrade, FatalityBase, appearEffect, biteEffectBlueprint, aquariumBlueprint,
           piranhaBlueprint, legcuffsBlueprint, latecomerBlueprint, cardBlueprint, bonesBlueprint)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float HEIGHT = 130, HUNGRY = 2.4f, STARVING = 3.2f;
        PlayDrum();
        Frame(420);
        Effect(appearEffect, &Object(), Victim().Position() + Vector3(0, 215, 0));
        Sounds::PlayAudioWithKey("magician_upgraded_brutality_boom");
        co_await Seconds(0.1f);
        // Read once, before the victim is lifted, so that he, the aquarium and the chain share one
        // base point.
        const Vector3 floor = Floor();
        Ref<SceneObject> aquarium = LeaveProp(aquariumBlueprint, floor);
        Pose("brutality_ron_reaction");
        Victim().Object().SetPosition(floor + Vector3(0, HEIGHT, 0));
        Ref<Skeleton> tank = aquarium->GetBelow<Skeleton>();
        tank->AttachRenderer(tank->Slot("seat"), Manager().CharacterAnimation());
        std::vector<Ref<Skeleton>> piranhas;
        // One name serves twice: as the seat where the fish is placed and as the slot that it is
        // attached to.
        for (const std::string place : {"piranha_1", "piranha_2", "piranha_3"}) {
            Ref<SceneObject> fish = LeaveProp(piranhaBlueprint, SeatOf(aquarium, place));
            piranhas.push_back(fish->GetBelow<Skeleton>());
            tank->AttachRenderer(tank->Slot(place), piranhas.back());
        }
        Ref<SceneObject> chain = BringProp(legcuffsBlueprint, floor);
        if (chain && Bone("shin_r")) {
            Ref<BoneFollower> cuff = chain->Add<BoneFollower>();
            // The cuff follows the position of the shin but not its angle or mirroring, so the
            // chain keeps its own direction when the leg swings.
            cuff->followAngle = cuff->followMirror = false;
            cuff->Follow(Manager().CharacterAnimation(), "shin_r");
            tank->AttachRenderer(tank->Slot("weed"), chain->GetBelow<Skeleton>());
        }
        co_await Seconds(0.1f);
        // All three eat, but just the first gets the cues below; otherwise the meal would start
        // and end three times.
        for (const Ref<Skeleton>& fish : piranhas) {
            fish->speed = latecomerBlueprint ? STARVING : HUNGRY;
            fish->Play(0, "eat", false);
        }
        const Cues cues = {{"mouth_open",
                            [this, aquarium] {
                                Sounds::PlayAudioWithKey("magician_upgraded_brutality_open");
                                if (cardBlueprint) HideAquarium(aquarium->Position());
                            }},
                           {"start_eat", [this] { StartRoutine(Feed()); }},
                           {"end_eat", [this] { FallApart(); }}};
        co_await PlayAnimation(piranhas.front(), "eat", cues);
        for (const Ref<Skeleton>& fish : piranhas) fish->Play(0, "swim", true);
        // The latecomer is checked first, and his ending leaves the piranhas swimming. In the
        // other one the fish and the chain vanish before the cards rise.
        if (latecomerBlueprint) co_return co_await Swim(aquarium);
        for (const Ref<Skeleton>& fish : piranhas) fish->Object().SetActive(false);
        if (chain) chain->SetActive(false);
        tank->HideSlot(tank->Slot("weed"));
        co_await Reveal(aquarium->Position());
    }

private:
    // Two cards hide the aquarium. What flies out at the top are fishbones.
    void HideAquarium(Vector3 place) {
        constexpr float HALF = 96, COVERS = 0.25f, BETWEEN = 0.28f, TOP = 190, ASIDE = 210, HIGH = 330;
        for (float side : {-1.f, 1.f}) {
            cards.push_back(BringProp(cardBlueprint, place + Vector3(side * HALF, SKY, 0)));
            StartRoutine(MoveTo(cards.back(), place + Vector3(side * HALF, 0, 0), COVERS, Ease::InQuad));
        }
        After(COVERS, [] { Sounds::PlayAudioWithKey("weapon_ground_paper"); });
        // The cards land at 0.25 seconds, and the burps follow at 0.53, 0.81 and 1.09. The bones
        // fly 210 units to the left, 240 to the right and 270 to the left. The values are captured
        // by copy, because the calls come after HideAquarium has returned.
        for (int fish = 0; fish < 3; ++fish)
            After(COVERS + BETWEEN * float(fish + 1), [=, this] {
                const float side = fish % 2 ? 1 : -1, way = side * (ASIDE + 30 * float(fish));
                Sounds::PlayAudioWithKey("belch");
                for (const Ref<SceneObject>& card : cards) StartRoutine(Shiver(card, side));
                StartRoutine(Toss(LeaveProp(bonesBlueprint, place + Vector3(0, TOP, 0)),
                                  FloorAt(place.x + way) + Vector3(0, 14, 0), HIGH, -side));
            });
    }
    Routine Shiver(Ref<SceneObject> card, float side) {
        constexpr float LEAN = 4, SECONDS = 0.1f;
        co_await Turn(card, side * LEAN, SECONDS);
        co_await Turn(card, 0, SECONDS);
    }
    Routine Reveal(Vector3 place) {
        constexpr float LEAVES = 0.3f, FLOOR = 44, ROOM = 215, SIZE = 2.2f, FAT = 1.2f, CLOSER = 330;
        Ref<SceneObject> head = TakeHead();
        HideBody();
        if (head) {
            // Straightened before Bounds is read, since a tilted head would give a different
            // height.
            head->SetLocalAngle(0);
            const Rect drawn = head->GetBelow<Picture>()->Bounds();  // with the beard, if he has one
            // Enlarged 2.2 times, or less if it would be taller than 215 units: a height of 80
            // would allow 2.69 and gets 2.2, while one of 125 gets 1.72.
            const float size = std::min(SIZE, ROOM / drawn.Size().y);
            // Puts the lowest drawn point 44 units above the aquarium's base: if the pivot was 30
            // above that point and the size is 2, the pivot goes to 44 + 60 = 104.
            head->SetPosition(place + Vector3(0, FLOOR + size * (head->Position().y - drawn.min.y), 0));
            head->SetLocalScale({FAT * size, size, 1});
        }
        for (const Ref<SceneObject>& card : cards)
            StartRoutine(MoveTo(card, card->Position() + Vector3(0, SKY, 0), LEAVES, Ease::InQuad));
        Frame(CLOSER);
        co_await Seconds(LEAVES);
        EndSoon();
        co_await Chew(head);
    }
    // He chews the last fish, whose bones stick out of his mouth.
    Routine Chew(Ref<SceneObject> head) {
        constexpr float ANGLE = 30, LEAN = 16, BITE = 0.14f;
        constexpr int IN_FRONT_OF_FACE = 64;
        static constexpr Vector3 MOUTH{24, 12, 0};
        if (!head) co_return;
        Ref<SceneObject> tail = LeaveProp(bonesBlueprint, head->PointToWorld(MOUTH));
        Renderer::SetOrderRecursively(*tail, IN_FRONT_OF_FACE);
        for (int bite = 0; bite < 4; ++bite) {
            Sounds::Play("turkey_egg_hit", {.volume = 0.5f});
            // The bones swing between 14 and 46 degrees, for 0.56 seconds in all.
            co_await Turn(tail, ANGLE + (bite % 2 ? LEAN : -LEAN), BITE);
        }
    }
    // The late fish puts on his hat, swims about, and hops home to the winner.
    Routine Swim(Ref<SceneObject> aquarium) {
        constexpr float WIDE = 105, HEIGHT = 95, SWIMS = 0.5f, FACE_SIZE = 0.9f, LARGE = 1.4f, HIGH = 150,
                        SINKS = 0.3f, LEAPS = 0.4f, NEAR = 170, BELLY = 44;
        static constexpr Vector3 BROW{4, -12, 0};
        const Vector3 middle = aquarium->Position() + Vector3(0, HEIGHT, 0);
        Ref<SceneObject> fish = LeaveProp(latecomerBlueprint, middle - Vector3(WIDE, 0, 0));
        // The hat drifts to the brow before Wear fastens it there, so it doesn't jump. Without a
        // hat or a fish the step is skipped.
        if (Ref<SceneObject> hat = TakeFace(); hat && fish) {
            co_await Toss(hat, fish->PointToWorld(BROW), 0, 0, SINKS);
            Wear(fish, hat, BROW, FACE_SIZE);
        }
        PlayLoop("candy_trident_bubbles");
        const float winnerSide = PositionInView(NEAR).x < middle.x ? -1 : 1;
        for (float side : {1.f, -1.f, 1.f}) {
            co_await MoveTo(fish, middle + Vector3(side * WIDE, 0, 0), SWIMS);
            // The fish leaves at the winner's end: on the right after one length, on the left
            // after it has turned and swum back. The break comes before TurnRound, so it leaps out
            // in the direction in which it swam.
            if (side == winnerSide) break;
            TurnRound(fish);
        }
        Sounds::PlayAudioWithKey("water_splash");
        EndSoon();
        if (fish) fish->SetLocalScale(fish->LocalScale() * LARGE);
        co_await Toss(fish, Floor(winnerSide * 2 * WIDE) + Vector3(0, BELLY, 0), HIGH, 0, LEAPS);
        co_await HopIntoView(fish, NEAR, "weapon_ground_wet");
    }
    // The piranhas gnaw him to the bone, from his feet up.
    Routine Feed() {
        constexpr float BITE = 0.13f;
        Sounds::PlayAudioWithKey("magician_upgraded_brutality_eat");
        // Five bites of 0.13 seconds take 0.65 in all. A part without a bone gets no bite effect,
        // but is still set to damaged.
        for (const char* part : {"shin_l", "shin_r", "thigh_l", "thigh_r", "body"}) {
            Ref<BoneFollower> bone = Bone(part);
            if (bone) Effect(biteEffectBlueprint, nullptr, bone->Position());
            Manager().CharacterMaskManager()->SetAttachmentToDamaged(part);
            Shake(0.1f, 3);
            co_await Seconds(BITE);
        }
    }
    void FallApart() {
        // Stopped by hand, because the end comes from the fish's cue and not from the length of
        // the sound.
        Sounds::StopAudioWithKey("magician_upgraded_brutality_eat", 0);
        GoLimp();
        for (std::string_view part : HEAD_AND_LIMBS) BreakSelfJoint(BodyOf(Bone(part)));
        Wound();
        Cheer();
        ShowBrutalityEffect();
    }

    static constexpr float SKY = 760;  // the cards appear this many units above the aquarium

    AssetLink appearEffect, biteEffectBlueprint;
    Ref<SceneObject> latecomerBlueprint, cardBlueprint, bonesBlueprint, aquariumBlueprint, piranhaBlueprint,
        legcuffsBlueprint;
    // Filled by HideAquarium and read again by the burps and by Reveal. Without cardBlueprint it
    // stays empty, and Reveal has nothing to lift.
    std::vector<Ref<SceneObject>> cards;
};
REGISTER(FatalityCardUpgrade)
