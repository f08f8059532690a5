// The shooter knocks the victim up to a rope, and beats him there like a pinata, until he bursts. His head
// swings away on the rope, comes back, and hits the shooter.

#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

class FatalityCrossbarArrow : public FatalityBase {
    FIELDS(FatalityCrossbarArrow, FatalityBase, delayBeforeStart, breakUpDelay, throwUpDirection,
           smokeEffectBlueprint, slashEffectBlueprint, ropeBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float HANGING_SPEED = 10, VIEW_HEIGHT = 440, BRISK = 3.2f;
        BeginScene(VIEW_HEIGHT);
        HideWeapon(hit);  // the shooter brings another one
        Shooter().SkeletonAnimation()->speed = BRISK;
        co_await Seconds(delayBeforeStart);
        // The shooter's animations already contain the distance from the victim.
        Shooter().Object().SetPosition(Victim().Position());
        const Cues cues = {{"Fatallity_Down", [this] { ThrowIntoAir(); }}};
        co_await PlayAnimation(Shooter().SkeletonAnimation(), "fatality_appear", cues);
        Ref<RigidBody> root = Victim().RootRigidBody();
        co_await Until([&root] { return root->Velocity().y < HANGING_SPEED; });
        Freeze(FreezeAxes::X | FreezeAxes::Y | FreezeAxes::Rotation);
        Ref<SceneObject> rope = HangUp();
        co_await PlayAnimation(Shooter().SkeletonAnimation(), "fatality",
                               {{"Fatallity_Sword_Hit", [this] { Slash(); }}});
        co_await Seconds(breakUpDelay);
        Freeze(FreezeAxes::None);
        Ref<SceneObject> head = TakeHead();
        Burst();
        Wound();
        Shake(0.5f, 12);
        Shooter().SkeletonAnimation()->speed = 1;
        Shooter().PlayWinAnimation();
        co_await SwingBack(rope, head, FlightSide(hit));
    }

private:
    static constexpr float ROPE = 600;  // units from its hook to the point that it swings about

    Ref<SceneObject> HangUp() {
        constexpr float SKY = 300, COMES = 0.12f, COLLAR = 20;
        if (!Head()) return {};
        const Vector3 place = Head()->Position() + Vector3(0, ROPE + COLLAR, 0);
        Ref<SceneObject> rope = LeaveProp(ropeBlueprint, place + Vector3(0, SKY, 0));
        StartRoutine(MoveTo(rope, place, COMES));
        return rope;
    }
    // His head swings back on the rope and hits the shooter, who is already cheering to the audience.
    Routine SwingBack(Ref<SceneObject> rope, Ref<SceneObject> head, float away) {
        constexpr float HEIGHT = 420, SIZE = 1.4f, LOW = 50, ASIDE = 170, SWING = 30, GOES = 0.4f,
                        HANGS = 0.1f, COMES = 0.45f, HITS = 0.27f, LEAP = 300, SWAY = 14, SWAYS = 0.7f,
                        SCALP = 70;
        if (!rope || !head) co_return EndSoon();
        KeepOnly({});
        Frame(HEIGHT);
        // The hook holds him by the hair, even below a tall hat.
        const float hair = std::min(head->GetBelow<Picture>()->Bounds().max.y - head->Position().y, SCALP),
                    chin = ChinHeight(head);
        Wear(rope, head, {0, -ROPE - hair * SIZE, 0}, SIZE);
        Light(head);
        Shooter().Object().SetPosition(Floor(-away * ASIDE));
        Shooter().SetIsFlipped(away > 0);
        StartRoutine(MoveTo(rope, Floor() + Vector3(0, LOW + (hair + chin) * SIZE + ROPE, 0), GOES));
        co_await Turn(rope, away * SWING, GOES, Ease::OutSine);
        co_await Seconds(HANGS);
        Sounds::PlayAudioWithKey("weapon_whoosh_heavy");
        StartRoutine(Turn(rope, -away * SWING, COMES));
        co_await Seconds(HITS);
        Effect("effects/Hit", Shooter().Position() + Vector3(away * ASIDE / 4, ASIDE, 0));
        Sounds::PlayAudioWithKey("axe_brutality_collision");
        Sounds::PlayAudioWithKey("crowd_glee");
        Shake(0.3f, 14);
        Shooter().SkeletonAnimation()->Play(0, "scare", true);
        ReturnShooter(LEAP, 2 * away);
        co_await Seconds(COMES - HITS);
        Wag(rope, 0, away * SWAY, SWAYS);
    }
    void ThrowIntoAir() {
        Effect(smokeEffectBlueprint, &Object(), Victim().Position());
        Sounds::PlayAudioWithKey("weapon_hit_wood");
        Victim().ApplyCharacterRagdoll(false);
        Hurl(throwUpDirection);
    }
    void Slash() {
        Effect(slashEffectBlueprint, nullptr, Body()->Position());
        Effect("effects/Hit", Body()->Position());
        Sounds::PlayAudioWithKey("axe_brutality_collision");
        Shake(0.15f, 6);
    }
    void Freeze(FreezeAxes axes) {
        for (const Ref<RigidBody>& part : Bodies()) part->SetFrozen(axes);
    }

    float delayBeforeStart = 0, breakUpDelay = 0;
    Vector3 throwUpDirection{0};
    AssetLink smokeEffectBlueprint, slashEffectBlueprint;
    Ref<SceneObject> ropeBlueprint;
};
REGISTER(FatalityCrossbarArrow)
