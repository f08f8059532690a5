// A cactus grows out of the seed, and hugs the victim until he bursts. That has consequences: a little
// cactus, with his hat on.

#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// The tree's animation sets the pace: its "Break" event calls Squeeze, which destroys the victim
// and, 0.7 s later, lets the little cactus appear.
class FatalitySpikySeed : public FatalityBase {
    FIELDS(FatalitySpikySeed, FatalityBase, spikyTreeBlueprint, treeAppearDelay, bloodEffectsDelay)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float HIGH = 60, SEES_HIM = 0.95f;
        BeginScene(VIEW_HEIGHT);
        if (Ref<SceneObject> seed = TakeWeapon(hit)) {
            // The toss lasts as long as treeAppearDelay, so the tree shoots up just when the seed
            // lands. Without a seed it appears at once.
            co_await Toss(seed, Floor(), HIGH, 1, treeAppearDelay);
            seed->SetActive(false);
        }
        Shake(0.3f, 3);
        Ref<SceneObject> tree = LeaveProp(spikyTreeBlueprint, Floor());
        if (!tree) co_return BurstOpen();
        Sounds::PlayAudioWithKey("crate_ground_collision");
        After(SEES_HIM, [] { Sounds::PlayAudioWithKey("character_woman_cheer"); });
        After(bloodEffectsDelay, [this] {
            Sounds::PlayAudioWithKey("weapon_ground_pierce");
            Blood(Head(), Victim().HeadCollider()->Position(), 90);
        });
        Seat(Victim(), tree);
        // Turns him by where the shooter stands. GrowLittleCactus reads this flag later to choose
        // its side.
        Victim().SetIsFlipped(Shooter().Position().x < Victim().Position().x);
        const Cues cues = {{"Break", [this] { Squeeze(); }}};
        co_await PlayAnimation(tree->GetBelow<Skeleton>(), GrowingClip(), cues);
    }

private:
    static constexpr float VIEW_HEIGHT = 450;

    // Picks the clip by the victim's build. Both the big tree and the little one use it.
    std::string GrowingClip() const {
        switch (Victim().CharacterType()) {
            case CharacterType::Beefy:
                return "grow_up_skeleton_beefy";
            case CharacterType::Plumpy:
            case CharacterType::BigPlumpy:
                return "grow_up_skeleton_plumpy";
            default:
                return "grow_up_skeleton";
        }
    }
    // A little cactus appears, with his hat on.
    void GrowLittleCactus() {
        constexpr float ASIDE = 185, SIZE = 0.5f, FACE_SIZE = 1.5f;
        static constexpr Vector3 NECK{0, 208, 0};
        // Stands on the shooter's side: if the shooter is to the left, the victim is flipped and
        // the cactus is 185 units to the left.
        Ref<SceneObject> little = LeaveProp(spikyTreeBlueprint, Floor(Victim().IsFlipped() ? -ASIDE : ASIDE));
        little->SetLocalScale(little->LocalScale() * Vector3(SIZE, SIZE, 1));
        Ref<TrackEntry> grown = little->GetBelow<Skeleton>()->Play(0, GrowingClip(), false);
        // Jumps to the end of the clip, so the little cactus is fully grown from the start.
        grown->time = grown->Duration();
        Disguise(little, NECK, FACE_SIZE);
        Unfold(little);
        Sounds::Play("balloon_puff", {.pitch = 2});
        // Centres the view between the two, 92.5 units from the victim towards the little cactus.
        Frame(VIEW_HEIGHT, little->Position().x - Victim().Position().x < 0 ? -ASIDE / 2 : ASIDE / 2);
    }
    void Squeeze() {
        constexpr float LATER = 0.7f;
        Gore(Head());
        Gore(Body());
        // Needs the body's position, so it comes before HideBody.
        if (Ref<FatalityEffect> effects = Effects())
            effects->EmitExplodeEffect(Victim().CharacterType(), &Object(), Body()->Position(), 0);
        HideBody();
        After(LATER, [this] { GrowLittleCactus(); });
        Shake(0.4f, 9);
        PlayLoop("blood_fountain_loop");
        Cheer();
    }

    Ref<SceneObject> spikyTreeBlueprint;
    float treeAppearDelay = 0, bloodEffectsDelay = 0;  // seconds until the tree; from there until the blood
};
REGISTER(FatalitySpikySeed)
