/*
 * Turns the victim of a finishing scene into something that can be posed, dropped, burst, torn
 * apart and cut into props. Two models of him are kept in step: the skeleton, which knows bones,
 * slots and their parents, and the ragdoll, whose rigid bodies and hinges physics moves; BodyOf
 * links them by bone name. Taking a part off usually means lifting its freeze, setting its
 * velocity, spraying blood and breaking its hinges. Props are new objects, and what they replace
 * on the skeleton is hidden at the same moment. The ragdoll methods expect a victim who has a
 * ragdoll, while missing bones, animations and effects are mostly skipped.
 */
#include "game/fatalities/FatalityBody.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/tween/Tween.h"
#include "game/GameTime.h"
#include "game/characters/Gaze.h"
#include "game/characters/SkeletonRagdoll.h"
#include "sound/Sounds.h"
#include "utils/Scheduler.h"

DEFINE_FIELDS(FatalityBody)

static constexpr float MOST_SPIN = 15, TEAR_SHAKE_SECONDS = 0.3f, TEAR_SHAKE = 8, TORN_BOUNCINESS = 0.55f,
                       TORN_FRICTION = 0.6f;

// Hides what is drawn on a part that was hidden, such as wounds: it would hang in the air.
static void HideWhatSticksIn(const Ref<BoneFollower>& bone) {
    if (!bone) return;
    // The search also reaches pictures below nested bones. Only those whose own bone follower is
    // this one are hidden, so the wounds of a part further out stay on that part.
    for (const Ref<Picture>& stump : bone->Object().GetAllBelow<Picture>())
        if (stump->Object().GetAbove<BoneFollower>() == bone) stump->Object().SetActive(false);
}

Ref<RigidBody> FatalityBody::BodyOf(const Ref<BoneFollower>& bone) const {
    // Bone and rigid body share nothing but the name. A null bone or a victim without a ragdoll
    // gives null too, so callers test the result instead of both inputs.
    Ref<SkeletonRagdoll> ragdoll = Manager().CharacterRagdoll();
    return bone && ragdoll ? ragdoll->GetRigidbody(bone->BoneName()) : Ref<RigidBody>();
}

std::vector<Ref<RigidBody>> FatalityBody::Bodies() const {
    // This is a copy, so erasing the empty entries leaves the ragdoll's own array alone, and
    // callers can use each element without a null check.
    std::vector<Ref<RigidBody>> bodies = Manager().CharacterRagdoll()->GetRigidbodyArray();
    std::erase(bodies, nullptr);
    return bodies;
}

void FatalityBody::BreakSelfJoint(const Ref<RigidBody>& body) {
    if (!body) return;
    // The limbs of a falling body have no friction: on their own, they would slide for ever.
    for (const Ref<Collider>& each : body->Colliders()) each->SetFriction(TORN_FRICTION);
    // The hinge sits on the part that hangs, not on the one that carries it. Breaking it separates
    // the part from its parent, while whatever hangs on the part itself stays attached.
    if (Ref<HingeJoint> hinge = body->Get<HingeJoint>()) hinge->Break();
}

void FatalityBody::BreakAllJoint(const Ref<RigidBody>& body) {
    BreakSelfJoint(body);
    if (!body || !Manager().CharacterRagdoll()->IsActive()) return;
    // Iterates over a copy, because breaking hinges can change the list of joints. A joint listed
    // here whose Connected() is this body belongs to a part that hangs on it; such a part is cut
    // loose through its own hinge and also gets the friction it needs to come to rest.
    for (const Ref<Joint>& joint : std::vector(body->Joints()))
        if (Ref<HingeJoint> hinge = joint.As<HingeJoint>();
            hinge && hinge->IsRunning() && hinge->Connected() == body)
            BreakSelfJoint(hinge->Get<RigidBody>());
}

bool FatalityBody::HangsOnBody(std::string_view part) const {
    const SkeletonData& data = *Manager().CharacterAnimation()->Data();
    const int bone = data.BoneIndex(part);
    // True only for direct children of the trunk bone. A part further out, or a name the skeleton
    // lacks, gives false, so Burst and Fling don't spray blood from the trunk for it.
    return bone >= 0 && Body() &&
           data.Bones()[std::size_t(bone)].parent == data.BoneIndex(Body()->BoneName());
}

// --- Standing and falling

void FatalityBody::Pose(const char* name) {
    // If the victim lacks the pose, the animation that is running goes on unchanged.
    if (Ref<Skeleton> puppet = Manager().CharacterAnimation(); puppet->Has(name)) puppet->Play(0, name, true);
}

void FatalityBody::BeginScene(float height) {
    PlayDrum();
    Pose("finish_him");
    Frame(height);
}

float FatalityBody::PlayDeath(const char* name) {
    Ref<Skeleton> puppet = Manager().CharacterAnimation();
    // A caller that waits for the returned time goes on at once when the animation is missing.
    if (!puppet->Has(name)) return 0;
    puppet->Play(0, name, false);
    return puppet->DurationOf(name);
}

void FatalityBody::LookAt(const Ref<SceneObject>& what) {
    if (Ref<Gaze> gaze = Victim().Get<Gaze>()) gaze->Follow(what);
}

void FatalityBody::GoLimp() {
    Victim().StartDefaultAnimation();
    Victim().ApplyCharacterRagdoll(false);
}

void FatalityBody::Stiffen() {
    Victim().ApplyCharacterRagdoll(false);
    // Gravity and blows don't move kinematic bodies, so he keeps the pose he had when the ragdoll
    // took over. Collapse releases him again.
    for (const Ref<RigidBody>& part : Bodies()) part->SetKinematic(true);
}

Routine FatalityBody::NoticeAndFaint() {
    constexpr float UNAWARE = 0.45f, AGHAST = 0.4f;  // seconds
    Ref<RigidBody> body = BodyOf(Body());
    // Without a rigid body for the trunk there is nothing to hold up, so the routine ends at once
    // and Collapse is not called.
    if (!body) co_return;
    // Only the trunk is held. The other parts stay under physics and dangle from it, until
    // Collapse lets go 0.45 + 0.4 = 0.85 seconds later.
    body->SetKinematic(true);
    Pose("face_default");
    co_await Seconds(UNAWARE);
    Pose("face_scream");
    co_await Seconds(AGHAST);
    Collapse();
}

void FatalityBody::Collapse() {
    ZoomToVictim();
    Victim().StartFaceKOAnimation();
    // Undoes both ways of holding him: Stiffen makes all parts kinematic, NoticeAndFaint only the
    // trunk.
    for (const Ref<RigidBody>& part : Bodies()) part->SetKinematic(false);
    // Frozen axes are separate from the kinematic state. Without this line, a trunk whose rotation
    // was frozen would drop but stay upright.
    if (Ref<RigidBody> body = BodyOf(Body())) body->SetFrozen(FreezeAxes::None);
    Victim().Faint();
}

Routine FatalityBody::Succumb() {
    Victim().ApplyCharacterRagdoll(false);
    Collapse();
    Cheer();
    co_await Seconds(LIES_STILL);
    EndSoon();
}

Routine FatalityBody::WakeAndFaint() {
    constexpr float LOOKS = 0.5f, SCREAMS = 0.8f;
    Pose("face_default");
    co_await Seconds(LOOKS);
    Pose("face_scream");
    co_await Seconds(SCREAMS);
    Pose("face_ko");
}

// --- Bursting

void FatalityBody::Burst(Vector3 way, FatalityParts parts) {
    constexpr float HIT_STOP_SECONDS = 0.08f, SLOW_MOTION = 0.35f;  // real seconds
    Victim().DisableSlotsOnFatality();
    GoLimp();
    Ref<BoneFollower> center = Body();
    Ref<RigidBody> body = BodyOf(center);
    // Without a trunk there is no centre to fly away from. He has gone limp by now, but nothing
    // bursts.
    if (!body) return;
    GameTime::StartHitStop(HIT_STOP_SECONDS, SLOW_MOTION);
    Sounds::PlayAudioWithKey("fatality_pop");
    Cheer();
    body->SetFrozen(FreezeAxes::None);
    // With no direction given, the trunk is thrown straight up: an explodeForce of 400 gives (0,
    // 400, 0). Otherwise it moves with `way` alone.
    body->SetVelocity(way + Vector3(0, way == Vector3(0) ? explodeForce : 0, 0));
    const std::vector<Ref<BoneFollower>> legs = Manager().GetUtilityBonesLegs();
    for (const Ref<RigidBody>& part : Bodies()) {
        const bool isLeg = std::any_of(legs.begin(), legs.end(), [&part](const Ref<BoneFollower>& leg) {
            return leg && leg->BoneName() == part->Name();
        });
        // A skipped leg keeps its hinge, its frozen axes and its velocity, so it goes along with
        // the trunk.
        if (isLeg && !Has(parts, FatalityParts::Legs)) continue;
        if (part != body) {
            // At a right angle to the line from the body to the part, so that the parts whirl around.
            const Vector3 away = part->Position() - body->Position();
            part->SetFrozen(FreezeAxes::None);
            // Example: a part at (3, 4) from the trunk gets the direction (-0.8, 0.6), which with
            // an explodeForce of 500 is (-400, 300), plus `way`. A part to the right of the trunk
            // therefore goes up and one above it goes left, so all turn the same way.
            part->SetVelocity(way + Normalized(Vector3(-away.y, away.x, 0)) * explodeForce);
            // Only parts that sat directly on the trunk leave a bleeding stump there.
            if (HangsOnBody(part->Name())) Blood(center, part->Position(), AngleOf(Flat(away)));
            if (part->Name() == "head") FitHeadCollider(part);
        }
        // Breaking each part's own hinge is enough, since the loop visits every part.
        // BreakAllJoint would also cut the legs that are meant to stay on.
        BreakSelfJoint(part);
    }
    Light(&Object());  // the spotlight stays where the victim stood
}

void FatalityBody::BurstOpen(Vector3 way, FatalityParts parts) {
    Burst(way, parts);
    Spill();
}

void FatalityBody::KeepOnly(PartNames parts) {
    Ref<Skeleton> puppet = Manager().CharacterAnimation();
    const SkeletonData& data = *puppet->Data();
    // A bone is kept if it or one of its ancestors is named in `parts`, so naming an arm also
    // keeps all that hangs on it. The climb ends at a match or, past the root, at a negative
    // index.
    auto isKept = [&](int bone) {
        while (bone >= 0 &&
               std::find(parts.begin(), parts.end(), data.Bones()[std::size_t(bone)].name) == parts.end())
            bone = data.Bones()[std::size_t(bone)].parent;
        return bone >= 0;
    };
    for (int slot = 0; slot < int(data.Slots().size()); ++slot)
        if (!isKept(data.Slots()[std::size_t(slot)].bone)) puppet->HideSlot(slot);
    // Wounds are pictures on the bone followers, not slots of the skeleton, so hiding the slots
    // doesn't hide them.
    for (const Ref<BoneFollower>& bone : Manager().CachedUtilityBones())
        if (bone && !isKept(data.BoneIndex(bone->BoneName()))) HideWhatSticksIn(bone);
    // With an empty list nothing of him is left to see, and only then is the trunk moved.
    if (parts.size() > 0) return;
    // The camera may look for the victim's body later, and must find it where he stood.
    if (Ref<RigidBody> trunk = BodyOf(Body())) {
        // Kinematic, or it would fall or drift from the place it is given here.
        trunk->SetKinematic(true);
        trunk->Object().SetPosition(Floor());
    }
}

std::vector<Ref<RigidBody>> FatalityBody::LeaveBoots() {
    Ref<Skeleton> puppet = Manager().CharacterAnimation();
    const std::vector<BoneData>& bones = puppet->Data()->Bones();
    std::vector<Ref<RigidBody>> boots;
    for (const std::string leg : {"_r", "_l"}) {
        Ref<RigidBody> boot = Manager().CharacterRagdoll()->GetRigidbody("shin" + leg);
        const int shin = puppet->Bone("shin" + leg), foot = puppet->Bone("foot" + leg);
        // A leg that lacks a shin body or a foot bone is left out, so the result may hold fewer
        // than two boots.
        if (!boot || foot < 0) continue;
        // Bone data holds offsets from the parent bone, and the shin's x runs along the thigh. For
        // a leg that hangs straight down, the knee is that far below the body bone: a body y of
        // 100 and a shin x of 40 put it at 60.
        const float knee = bones[std::size_t(puppet->Bone("body"))].y - bones[std::size_t(shin)].x;
        // Takes the shin back from the burst: a kinematic body stands still until Topple releases
        // it.
        boot->SetKinematic(true);
        boot->Object().SetLocalPosition({puppet->BonePosition(foot).x, knee, 0});
        // A bone points along its x axis, so -90 degrees turns the shin straight down, from the
        // knee to the foot.
        boot->Object().SetLocalAngle(-90);
        boots.push_back(boot);
    }
    return boots;
}

// Takes the boots by value, because the routine goes on long after the caller's list may be gone.
// The first boot tips after 1.3 seconds and the second after 1.7, and the spin depends on which
// way the victim faces.
Routine FatalityBody::Topple(std::vector<Ref<RigidBody>> boots) {
    constexpr float STAND = 1.3f, WAITS = 0.4f, SPIN = 3;
    co_await Seconds(STAND);
    for (const Ref<RigidBody>& boot : boots) {
        boot->SetKinematic(false);
        boot->SetSpin(Victim().IsFlipped() ? SPIN : -SPIN);
        co_await Seconds(WAITS);
    }
}

void FatalityBody::Push(Vector3 velocity) {
    for (const Ref<RigidBody>& part : Bodies()) part->SetVelocity(part->Velocity() + velocity);
}

// Unlike Push, this wipes out the differences between the parts, so they travel together instead
// of drifting apart.
void FatalityBody::Hurl(Vector3 velocity) {
    for (const Ref<RigidBody>& part : Bodies()) part->SetVelocity(velocity);
}

// --- Parts come off

// Several parts that come off in one step make one sound.
void FatalityBody::PlayRipSound() {
    Cheer();
    // Game time stands still within a step. If two parts come off at 12.5, the first call finds an
    // earlier time and plays the sound; the second finds 12.5, which is not less, and stays
    // silent.
    if (std::exchange(lastRipTime, Clock::GameTime()) < Clock::GameTime())
        Sounds::PlayAudioWithKey("fatality_rip");
}

void FatalityBody::TearOff(const Ref<BoneFollower>& bone, float minSpeed, float maxSpeed) {
    // The trunk can't be torn off itself: there would be no direction for it to fly in.
    if (!bone || !Body() || bone == Body()) return;
    // Adds the trunk's own motion, so that the part also leaves a body that is moving. With the
    // trunk at (100, 0, 0) and a part straight above it, a speed of 400 gives (100, 400, 0).
    const Vector3 flight = BodyOf(Body()) ? BodyOf(Body())->Velocity() : Vector3(0);
    TearOff(bone,
            flight + Normalized(bone->Position() - Body()->Position()) * Random().Number(minSpeed, maxSpeed));
}

void FatalityBody::TearOff(const Ref<BoneFollower>& bone, Vector3 velocity) {
    Ref<BoneFollower> center = Body();
    Ref<RigidBody> part = BodyOf(bone);
    if (!bone || !center) return;
    const Vector3 away = bone->Position() - center->Position();
    PlayRipSound();
    // The rigid body is optional. Without one nothing flies, but the blood, the wound, the sound
    // and the shake still come.
    if (part) {
        part->SetFrozen(FreezeAxes::None);
        part->SetMaxSpin(MOST_SPIN);
        part->SetVelocity(velocity);
        part->SetSpin(Random().Number(5, MOST_SPIN));
        for (const Ref<Collider>& each : part->Colliders()) each->SetBounciness(TORN_BOUNCINESS);
        if (bone->BoneName() == "head") FitHeadCollider(part);
    }
    const auto& data = *Manager().CharacterAnimation()->Data();
    const int index = data.BoneIndex(bone->BoneName());
    const int parent = index >= 0 ? data.Bones()[std::size_t(index)].parent : -1;
    // The blood belongs to what the part was attached to, which is its parent bone. If that has no
    // follower, the trunk takes its place.
    Ref<BoneFollower> stump = parent >= 0 ? Bone(data.Bones()[std::size_t(parent)].name) : center;
    Blood(stump ? stump : center, bone->Position(), AngleOf(Flat(away)));
    Wound(bone);
    // Also frees whatever hung on the part. Those pieces keep their own velocity, as only the part
    // itself was given the new one.
    BreakAllJoint(part);
    Shake(TEAR_SHAKE_SECONDS, TEAR_SHAKE);
}

void FatalityBody::Fling(std::string_view name, Vector3 velocity) {
    Ref<BoneFollower> bone = Bone(name);
    Ref<RigidBody> part = BodyOf(bone);
    // Unlike TearOff, this needs a rigid body: without one, not even the sound is played.
    if (!part) return;
    PlayRipSound();
    part->SetFrozen(FreezeAxes::None);
    part->SetVelocity(velocity);
    BreakAllJoint(part);
    if (HangsOnBody(name))
        Blood(Body(), part->Position(), AngleOf(Flat(part->Position() - Body()->Position())));
}

// Fits the collider of a torn-off head to all that is drawn of the head, so that it lies on its hat or beard.
// Waits a moment, because the chest is still in the way.
void FatalityBody::FitHeadCollider(const Ref<RigidBody>& head) {
    constexpr float AFTER = 0.3f, INSET = 0.06f, CUT = 0.3f;  // seconds; fractions of the head's size
    Ref<Skeleton> puppet = Manager().CharacterAnimation();
    Ref<PolygonCollider> shape = head->Object().GetBelow<PolygonCollider>();
    const Rect drawn = puppet->BoneBounds(puppet->Bone("head"));
    if (!shape || drawn.IsNothing()) return;
    // The corners form an octagon inside the drawn bounds. For a head drawn from 0 to 100 both
    // ways, the inset leaves 6 to 94, and the cut is 0.3 * 88 = 26.4, so the bottom edge runs from
    // 32.4 to 67.6.
    const Vector2 from = drawn.min + drawn.Size() * INSET, to = drawn.max - drawn.Size() * INSET;
    const float cut = CUT * std::min(to.x - from.x, to.y - from.y);
    const std::vector<Vector2> corners = {{from.x + cut, from.y}, {to.x - cut, from.y},  {to.x, from.y + cut},
                                          {to.x, to.y - cut},     {to.x - cut, to.y},    {from.x + cut, to.y},
                                          {from.x, to.y - cut},   {from.x, from.y + cut}};
    // Runs after this method has returned, so it holds copies of the references and corners.
    auto wrap = [head, shape, corners] {
        constexpr float SPIN_LEFT = 0.2f, BOUNCINESS = 0.2f;  // otherwise long beards hurl the head away
        shape->Set(corners);
        // Replaces the higher bounciness that TearOff gave the head for its flight.
        shape->SetBounciness(BOUNCINESS);
        head->SetSpin(head->Spin() * SPIN_LEFT);
    };
    Later(shape, AFTER, wrap);
}

// --- Blood and bones

Vector3 FatalityBody::UpAlong(Vector3 shot) {
    // Normalized, (1, 5) is about (0.2, 0.98), some 11 degrees off the vertical. Only the sign of
    // the shot's x matters, and a shot straight up or down counts as going right.
    return Normalized(Vector3(shot.x >= 0 ? 1 : -1, 5, 0));
}

void FatalityBody::Blood(const Ref<BoneFollower>& at, Vector3 position, float angle) {
    if (Ref<FatalityEffect> effects = Effects())
        effects->EmitBloodEffect(Victim().CharacterType(), at ? &at->Object() : &Object(), position, angle);
}

void FatalityBody::Gore(const Ref<BoneFollower>& bone, Vector3 direction) {
    Ref<FatalityEffect> effects = Effects();
    // The null check also matters for the comparisons below: a null bone would equal the Head() of
    // a victim who has none.
    if (!bone || !effects) return;
    const Vector3 place = bone->Position();
    const float angle = bone->Object().Angle();
    if (bone == Head()) {
        effects->EmitBrainEffect(Victim().CharacterType(), &Object(), place, angle);
        effects->EmitBrain(&Object(), place, direction);
    } else if (bone == Body()) {
        effects->EmitGutsEffect(Victim().CharacterType(), &Object(), place, angle);
        effects->EmitGuts(&Object(), place, direction);
    }
}

void FatalityBody::Spill() {
    Gore(Head());
    Gore(Body());
    Wound();
}

void FatalityBody::MoreGuts(int portions) {
    Ref<FatalityEffect> effects = Effects();
    for (int i = 0; effects && Body() && i < portions; ++i)
        effects->EmitGutsEffect(Victim().CharacterType(), &Object(), Body()->Position(),
                                Body()->Object().Angle());
}

void FatalityBody::Wound(const Ref<BoneFollower>& bone) {
    if (Ref<FatalityMask> masks = Get<FatalityMask>()) masks->Activate({}, bone);
}

void FatalityBody::AddBoneEffects(const std::vector<BoneParticleSystem>& systems) {
    for (const BoneParticleSystem& system : systems)
        if (Ref<SceneObject> bone = Manager().GetBone(system.boneName))
            Own(Effect(system.particleEffectBlueprint, bone, bone->Position()));
}

void FatalityBody::PlayShatterSounds() {
    for (int piece = 1; piece <= 5; ++piece)
        Sounds::PlayAudioWithKey(Format("frozen_spear_fatality_explode_{0}", piece));
}

void FatalityBody::Resize(std::string_view part, float size) {
    Ref<Skeleton> puppet = Manager().CharacterAnimation();
    puppet->SetBoneScale(puppet->Bone(part), Vector2(size));
}

void FatalityBody::HideBody() {
    Manager().CharacterAnimation()->Object().SetActive(false);
}

// --- Parts as props

Ref<SceneObject> FatalityBody::TakePart(const std::string& art, const Vector3& place) {
    // The prop uses the victim's own drawing, so it looks like the part it replaces. The caller
    // must hide the original, or it is seen twice.
    constexpr int IN_FRONT_OF_GUESTS = 62;
    Ref<SceneObject> part = Scene::Create(art, Leftovers());
    part->SetPosition(place);
    Ref<Picture> seen = part->Add<Picture>();
    seen->SetDrawing(Manager().CharacterAnimation()->Drawing(), art);
    seen->SetSortingLayer(LIT_LAYER);
    seen->SetOrder(IN_FRONT_OF_GUESTS);
    leftBehind.push_back(part);
    return part;
}

Ref<SceneObject> FatalityBody::TakeFace() {
    Ref<Skeleton> puppet = Manager().CharacterAnimation();
    const int slot = puppet->Slot("head_front"), head = puppet->Bone("head");
    if (slot < 0 || head < 0 || !puppet->Drawing()) return {};
    // Fighters without a hat in head_front have a part "keepsake", which adds their hair or what else they
    // wear on the head.
    const bool hasKeepsake = puppet->Drawing()->Part("keepsake");
    // The crest is hidden only if the keepsake is taken. Otherwise the prop doesn't show it, and
    // it stays on his head.
    for (const int worn : {slot, puppet->Slot("hat"), hasKeepsake ? puppet->Slot("crest") : -1})
        if (worn >= 0) puppet->HideSlot(worn);
    return TakePart(hasKeepsake ? "keepsake" : "head_front", puppet->BoneWorldPosition(head));
}

Ref<SceneObject> FatalityBody::TakeHead() {
    Ref<Skeleton> puppet = Manager().CharacterAnimation();
    const int head = puppet->Bone("head");
    if (head < 0) return {};
    const Vector3 place = puppet->BoneWorldPosition(head);
    // Scaling the bone to nothing hides the head and all slots on it in one go, without listing
    // them.
    puppet->SetBoneScale(head, Vector2(0));
    puppet->Step(0);  // apply it now, or both heads are seen for one frame
    HideWhatSticksIn(Head());
    Ref<SceneObject> taken = TakePart("head", place);
    // The prop is not part of the skeleton and doesn't inherit its flip, so it is mirrored here.
    if (Victim().IsFlipped()) taken->SetLocalScale({-1, 1, 1});
    return taken;
}

float FatalityBody::ChinHeight(const Ref<SceneObject>& head) {
    // With the origin at y 200 and the lowest drawn point at 170, the result is 30. The object
    // needs a Picture, as the props from TakeHead and TakeFace have.
    return head->Position().y - head->GetBelow<Picture>()->Bounds().min.y;
}

Ref<SceneObject> FatalityBody::CutOut(std::string_view part, bool isAlone) {
    Ref<Skeleton> puppet = Manager().CharacterAnimation();
    const int bone = puppet->Bone(part);
    if (bone < 0) return {};
    Ref<SceneObject> made = CutOut(bone, isAlone, Leftovers());
    // Place and mirroring are set on the outermost piece only; the pieces nested in it follow. Its
    // angle stays 0, whatever the limb's angle was.
    made->SetPosition(puppet->BoneWorldPosition(bone));
    if (Victim().IsFlipped()) made->SetLocalScale({-1, 1, 1});
    leftBehind.push_back(made);
    return made;
}

Ref<SceneObject> FatalityBody::CutOut(int bone, bool isAlone, const Ref<SceneObject>& parent) {
    Ref<Skeleton> puppet = Manager().CharacterAnimation();
    const std::vector<BoneData>& bones = puppet->Data()->Bones();
    const BoneData& own = bones[std::size_t(bone)];
    Ref<SceneObject> made = Scene::Create(own.name, parent);
    Ref<Art> figure = puppet->Drawing();
    const ArtPart* part = figure ? figure->Part(own.name) : nullptr;
    if (part && part->parent <= 0) {  // nested parts are drawn with their parent
        Ref<Picture> drawn = made->Add<Picture>();
        drawn->SetDrawing(figure, own.name);
        drawn->SetSortingLayer(LIT_LAYER);
    }
    // Hides only the slots of this bone. With `isAlone`, whatever hangs on it stays visible on the
    // victim.
    for (int slot = 0; slot < int(puppet->Data()->Slots().size()); ++slot)
        if (puppet->Data()->Slots()[std::size_t(slot)].bone == bone) puppet->HideSlot(slot);
    HideWhatSticksIn(Bone(own.name));
    // The search starts after the bone itself, which relies on the list holding parents before
    // their children.
    for (int child = bone + 1; child < int(bones.size()); ++child) {
        const BoneData& next = bones[std::size_t(child)];
        if (isAlone || next.parent != bone) continue;
        Ref<SceneObject> hanging = CutOut(child, false, made);
        // Place and angle come from the bone data, not from the running animation, so a limb comes
        // out in its rest pose however it was bent.
        hanging->SetLocalPosition({next.x, next.y, 0});
        hanging->SetLocalAngle(next.angle);
    }
    return made;
}
