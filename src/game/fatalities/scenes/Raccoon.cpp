// The raccoon hugs the victim, and its jetpack lifts them both. In the air, the raccoon steals the victim's
// hat, leaves him the jetpack and jumps off. The jetpack explodes.

#include "game/weapons/kinds/Raccoon.h"
#include "engine/render/Particles.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// Play goes through the stages in order: ClingToVictim ties the victim to the raccoon with
// springs, Rob swaps the thief for a separate figure, and the rest of the raccoon rises as the
// jetpack until it explodes. The explosion is reported through a static handler, which sets
// `hasExploded`. StopFatality has to undo what reaches beyond the scene: springs, handler and
// sound.
class FatalityRaccoon : public FatalityBase {
    FIELDS(FatalityRaccoon, FatalityBase, preFatalityAnimationDelay, fatalityAnimationDelay, springValue,
           springOffsetValue, parachuteBlueprint)
    void StopFatality() override {
        FatalityBase::StopFatality();
        LetGo();
        // The handler is shared by all raccoons, so it is cleared only if this scene has set it.
        if (isListening) Raccoon::OnRaccoonExplode = {};
        Sounds::StopAudioWithKey("raccoon_fatality_jetpack", 0.3f);
    }

protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float VIEW_HEIGHT = 430, HIGH = 230, HIGHER = 400, RISES = 0.8f, SOARS = 1,
                        SECONDS_AFTER = 4, AWAY = 400;
        PlayDrum();
        Victim().ForceNotRestore = true;
        Frame(VIEW_HEIGHT);
        Ref<Raccoon> raccoon = hit.collider ? hit.collider->Object().GetAbove<Raccoon>() : nullptr;
        // If no raccoon is found at the hit, the scene goes straight to the explosion.
        if (raccoon) {
            co_await ClingToVictim(raccoon, hit.otherCollider);
            co_await MoveTo(&raccoon->Object(), Floor() + Vector3(0, HIGH, 0), RISES);
            co_await Rob(raccoon);
            StartRoutine(MoveTo(&raccoon->Object(), Floor() + Vector3(0, HIGHER, 0), SOARS, Ease::InQuad));
            // Also ends the wait if the raccoon is gone without having reported an explosion.
            co_await Until([this, raccoon] { return hasExploded || !raccoon; });
        }
        // Cuts the springs before the burst, or they would still hold the body to the raccoon.
        LetGo();
        Burst({AWAY, 0, 0});  // to the right: the raccoon lands on the left
        for (const Ref<BoneFollower>& part : {Head(), Body()}) Gore(part, {1, 0, 0});
        Wound();
        Sounds::PlayAudioWithKey("raccoon_fatality_explode");
        currentTime = SECONDS_AFTER;
        co_await DropHead();
    }

private:
    Routine ClingToVictim(Ref<Raccoon> raccoon, Ref<Collider> saddle) {
        constexpr float LARGE = 1.6f;  // scale: one has to see that it is a raccoon
        Stiffen();
        Pose("face_default");
        isListening = true;
        // Holds a Ref and tests it, because the handler may be called when this scene no longer
        // exists.
        Raccoon::OnRaccoonExplode = [self = Ref<FatalityRaccoon>(this)] {
            if (self) self->hasExploded = true;
        };
        // The raccoon is about to be placed right on the victim; with its colliders on, the two
        // would push each other apart.
        for (const Ref<Collider>& part : raccoon->Object().GetAllBelow<Collider>()) part->SetEnabled(false);
        // From here on MoveTo carries the raccoon, not physics.
        raccoon->CachedRigidbody()->SetKinematic(true);
        raccoon->EndTrails();
        raccoon->Object().SetAngle(0);
        if (Ref<Renderer> seen = raccoon->WeaponMesh()) seen->Object().SetLocalScale(Vector3(LARGE));
        if (saddle) raccoon->Object().SetPosition(saddle->Position());
        co_await Seconds(preFatalityAnimationDelay);
        raccoon->EnablePreFatalityAnimation();
        // Both delays count from the start of the routine, so only the difference is left to wait:
        // 0.9 s by default, which makes 1 s in all.
        co_await Seconds(fatalityAnimationDelay - preFatalityAnimationDelay);
        if (!raccoon) co_return;
        // The victim's bodies must be free to move, or the springs couldn't lift him.
        for (const Ref<RigidBody>& part : Bodies()) part->SetKinematic(false);
        Victim().RootRigidBody()->SetFrozen(FreezeAxes::Rotation);  // or he would whirl around the raccoon
        raccoon->EnableFatalityAnimation();
        // Two springs at different points, the first twice as stiff: 2,000,000 and 1,000,000 by
        // default.
        AttachSpring(raccoon->SpringJointRoot(), 2 * springValue, {springOffsetValue, 0});
        AttachSpring(raccoon->SpringJointSecondRoot(), springValue, {0, 0});
    }
    // The raccoon takes the victim's hat, and leaves him its jetpack: a bottle.
    Routine Rob(Ref<Raccoon> raccoon) {
        constexpr float TAKES = 0.3f, OVER = 40, LOOKS = 0.3f, SIZE = 0.75f;
        static constexpr Vector3 HANDS{-16, 72, 0}, BROW{0, -45, 0};
        Ref<Skeleton> puppet = raccoon->Object().GetBelow<Skeleton>();
        Ref<SceneObject> thief =
            LeaveProp(parachuteBlueprint, puppet->BoneWorldPosition(puppet->Bone("body")) + HANDS);
        if (!thief) co_return;
        for (const Ref<ParticleEffect>& smoke : raccoon->Object().GetAllBelow<ParticleEffect>())
            Scene::Destroy(&smoke->Object());
        const std::vector<SlotData>& slots = puppet->Data()->Slots();
        // Hides all of the raccoon's slots except bottle and flame. What remains is the jetpack,
        // while `thief` takes over as the raccoon.
        for (int slot = 0; slot < int(slots.size()); ++slot)
            if (const std::string& name = slots[std::size_t(slot)].name; name != "bottle" && name != "flame")
                puppet->HideSlot(slot);
        Ref<SceneObject> hat = TakeFace();
        Sounds::PlayAudioWithKey("character_snigger");
        // The hat flies to the same point where Wear then fastens it, so it doesn't jump when it
        // changes hands.
        co_await Toss(hat, thief->PointToWorld(BROW), OVER, 0, TAKES);
        Wear(thief, hat, BROW, SIZE);
        co_await Seconds(LOOKS);
        // Not awaited, so that the jetpack climbs on with the victim while the thief sails down.
        StartRoutine(BailOut(thief));
    }
    // The raccoon jumps off, with underpants as a parachute.
    Routine BailOut(Ref<SceneObject> thief) {
        constexpr float LEAPS = 0.25f, OVER = 30, SAILS = 1.2f, FEET = 125;
        static constexpr Vector3 ASIDE{-110, -20, 0};
        Light(thief);
        LookAt(thief);
        Pose("face_scream");
        co_await Toss(thief, thief->Position() + ASIDE, OVER, 0, LEAPS);
        Ref<SceneObject> parachute = thief->Find("Parachute");
        // The parachute is a child of the figure and has to be active before it can be seen
        // unfolding.
        parachute->SetActive(true);
        Unfold(parachute);
        // Aims 150 units left of the victim, and 125 above the floor so that the feet touch it.
        co_await FloatDown(thief, Floor(-BESIDE) + Vector3(0, FEET, 0), {.wide = 30, .lean = 10}, SAILS);
        FoldUp(parachute);
    }
    // The victim's head lands and looks at the raccoon.
    Routine DropHead() {
        constexpr float CLOSER = 300, HIGH = 60, FALLS = 0.7f, LOOKS = 0.8f;
        Ref<RigidBody> head = BodyOf(Head());
        if (!head) co_return;
        Ref<Skeleton> puppet = Manager().CharacterAnimation();
        // Distance from the head bone down to the chin: a lower edge at -30 gives 30, and the head
        // comes to rest with its chin on the floor.
        const float chin = -puppet->BoneBounds(puppet->Bone("head")).min.y,
                    turns = TurnsTo(&head->Object(), Victim().IsFlipped() ? 180 : 0);
        // Takes the head away from physics, which would otherwise disturb the toss.
        head->SetKinematic(true);
        Pose("face_default");
        // Centres the view 75 units to the left, halfway between the head and the raccoon.
        Frame(CLOSER, -BESIDE / 2);
        // One full turn more than is needed to end up at the right angle.
        co_await Toss(&head->Object(), Floor() + Vector3(0, chin, 0), HIGH, turns + 1, FALLS);
        Sounds::PlayAudioWithKey("weapon_ground_soft");
        co_await Seconds(LOOKS);
        EndSoon();
    }
    void AttachSpring(const Ref<RigidBody>& by, float spring, Vector2 anchor) {
        constexpr float DAMPING = 20'000;
        Ref<SpringJoint> joint = Victim().RootRigidBody()->Object().Add<SpringJoint>();
        joint->Set(spring, DAMPING, anchor);
        joint->Connect(by);
        springs.push_back(joint);
    }
    void LetGo() {
        // Empties the list before breaking the springs, so that a second call, from StopFatality
        // after Play, finds nothing left to do.
        for (const Ref<SpringJoint>& spring : std::exchange(springs, {}))
            if (spring) spring->Break();
    }

    static constexpr float BESIDE = 150;  // units from the victim to where the raccoon lands

    float preFatalityAnimationDelay = 0.1f, fatalityAnimationDelay = 1;
    float springValue = 1'000'000, springOffsetValue = 40;
    // The whole figure of the thief, with the parachute as its child "Parachute".
    Ref<SceneObject> parachuteBlueprint;
    std::vector<Ref<SpringJoint>> springs;
    bool isListening = false, hasExploded = false;
};
REGISTER(FatalityRaccoon)
