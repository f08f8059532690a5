#include "game/fatalities/FatalityBase.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/tween/Tween.h"
#include "game/characters/Character.h"
#include "game/characters/Gaze.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/Bricks.h"
#include "game/match/GameTime.h"
#include "game/match/Teams.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/CameraController.h"
#include "game/world/EffectsManager.h"
#include "game/world/Location.h"
#include "sound/AudioManager.h"
#include "utils/Scheduler.h"

UNNAMED(FatalityBase)

static const std::string LIT = "FatalityDimIgnore";  // the layer before the dark

static constexpr float MOST_SPIN = 15, TEAR_SHAKE_SECONDS = 0.3f, TEAR_SHAKE = 8;
static constexpr float CLOSE = 360;                                      // a little more than the tallest hat
static constexpr float BREATH = 0.18f, SLOW_MOTION = 0.7f;               // real seconds after the last blow
static constexpr float SHORT_BREATH = 0.08f, SHORT_SLOW_MOTION = 0.35f;  // and when he bursts
static constexpr float STIFF = 0.2f;
static constexpr float TORN_BOUNCINESS = 0.55f;
static constexpr float HUM_FADES = 0.3f;  // seconds

void FatalityBase::StartFatality(CollisionInfo& info) {
    if (std::exchange(isActive, true)) return;
    currentTime = time;
    Victim().StartFaceKOAnimation();  // stiff from the blow, until he reels again
    Manager().CharacterAnimation()->Queue(0, "finish_him", true, STIFF);
    startFatalityUtilityBone = HitBone(info);
    Victim().DisableSlotsOnFatality();
    Victim().DisableEffectsOnFatality();
    GameTime::HoldBreath(BREATH, SLOW_MOTION);
    Frame(CLOSE);
    shooter = Manager().GetLevel()->teams.ActiveCharacter();
    if (shooter) shootersPlace = shooter->Position();
    hasCheered = false;
    begun = Clock::GameTime();
    StartRoutine(Play(info));
    // He has another pose now. What struck him is hung on a limb next, where that is then.
    Manager().CharacterAnimation()->Step(0);
}

void FatalityBase::StopFatality() {
    if (std::exchange(isActive, false))
        owned.insert(owned.end(), leftBehind.begin(), leftBehind.end());  // it is cut short
    leftBehind.clear();
    StopRoutines();
    for (const std::string& sound : std::exchange(humming, {}))
        AudioManager::StopAudioWithKey(sound, HUM_FADES);
    for (const Ref<CharacterBase>& who : std::vector(seated))
        if (who) Unseat(*who);
    SendShooterHome();
    for (const Ref<SceneObject>& made : std::exchange(owned, {}))
        if (made) FoldUp(made);
}

void FatalityBase::FreeHands() {
    for (const Ref<CharacterEquipment>& next : Actor().Held) {
        if (!next || !next->Object().IsActive()) continue;
        next->Object().SetActive(false);
        laidAside.push_back(&next->Object());
    }
}

// In a puff: the camera looks for the winner where he has won.
void FatalityBase::SendShooterHome() {
    if (!shooter) return;
    for (const Ref<SceneObject>& next : std::exchange(laidAside, {}))
        if (next) next->SetActive(true);
    shooter->SkeletonAnimation()->speed = 1;
    if (shooter->Position() == shootersPlace) return;
    Effect(AssetLink("effects/Dust"), nullptr, shooter->Position());
    shooter->Object().SetPosition(shootersPlace);
    shooter->Object().SetLocalScale(Vector3(1));
    shooter->SetIsFlipped(Manager().GetLevel()->teams.IsSecondTeamCharacter(shooter));
}

void FatalityBase::FoldUp(const Ref<SceneObject>& made) {
    constexpr float SECONDS = 0.25f;
    if (!made->GetBelow<Picture>() && !made->GetBelow<Skeleton>()) return Scene::Destroy(made);
    const Vector3 size = made->LocalScale();
    Tween::Run(made, SECONDS, [made, size](float t) {
        made->SetLocalScale({size.x, size.y * (1 - t), size.z});
    }).OnComplete([made] { Scene::Destroy(made); });
}

void FatalityBase::UpdateFatality(float deltaTime) {
    if (!isActive) return;
    currentTime -= deltaTime;
    if (currentTime >= 0) return;
    isActive = false;
    OnFatalityFinish(this);
}

Character& FatalityBase::Actor() const {
    return *Manager().GetLevel()->teams.ActiveCharacter();
}

// --- The victim's body

Ref<RigidBody> FatalityBase::BodyOf(const Ref<BoneFollower>& bone) const {
    Ref<SkeletonRagdoll> ragdoll = cachedManager->CharacterRagdoll();
    return bone && ragdoll ? ragdoll->GetRigidbody(bone->BoneName()) : Ref<RigidBody>();
}

void FatalityBase::BreakSelfJoint(const Ref<RigidBody>& body) {
    if (body)
        if (Ref<HingeJoint> hinge = body->Get<HingeJoint>()) hinge->Break();
}
void FatalityBase::BreakAllJoint(const Ref<RigidBody>& body) {
    BreakSelfJoint(body);
    if (!body || !Manager().CharacterRagdoll()->IsActive()) return;
    for (const Ref<Joint>& joint : std::vector(body->Joints()))
        if (Ref<HingeJoint> hinge = joint.As<HingeJoint>();
            hinge && hinge->IsRunning() && hinge->Connected() == body)
            hinge->Break();
}

bool FatalityBase::HangsOnBody(std::string_view part) const {
    const SkeletonData& data = *Manager().CharacterAnimation()->Data();
    const int bone = data.BoneIndex(part);
    return bone >= 0 && Body() &&
           data.Bones()[std::size_t(bone)].parent == data.BoneIndex(Body()->BoneName());
}

void FatalityBase::Burst(Vector3 way, Remnant remnant, FatalityParts parts) {
    Victim().DisableSlotsOnFatality();
    Limp();
    Ref<BoneFollower> center = Body();
    Ref<RigidBody> body = BodyOf(center);
    if (!body) return;
    GameTime::HoldBreath(SHORT_BREATH, SHORT_SLOW_MOTION);
    AudioManager::PlayAudioWithKey("fatality_pop");
    Cheer();
    body->SetFrozen(FreezeAxes::None);
    body->SetVelocity(way + Vector3(0, way == Vector3(0) ? explodeForce : 0, 0));
    const std::vector<Ref<BoneFollower>> legs = Manager().GetUtilityBonesLegs();
    for (const Ref<RigidBody>& part : Manager().CharacterRagdoll()->GetRigidbodyArray()) {
        if (!part) continue;
        const bool isLeg = std::any_of(legs.begin(), legs.end(), [&part](const Ref<BoneFollower>& leg) {
            return leg && leg->BoneName() == part->Name();
        });
        if (isLeg && !Has(parts, FatalityParts::Legs)) continue;
        if (part != body) {
            // Apart at a right angle to where they were, so that they whirl.
            const Vector3 away = part->Position() - body->Position();
            part->SetFrozen(FreezeAxes::None);
            part->SetVelocity(way + Normalized(Vector3(-away.y, away.x, 0)) * explodeForce);
            if (HangsOnBody(part->Name())) Blood(center, part->Position(), AngleOf(Flat(away)));
        }
        BreakSelfJoint(part);
    }
    Light(&Object());  // the show is where he stood
    if (remnant == Remnant::Nothing) HideBody();
    if (remnant == Remnant::Boots) StartRoutine(Topple(LeaveBoots()));
    if (remnant == Remnant::Hat) LetHatSink();
}

void FatalityBase::BurstOpen(Vector3 way, Remnant remnant, FatalityParts parts) {
    Burst(way, remnant, parts);
    Gore(Head());
    Gore(Body());
    Wound();
}

// The trunk is confetti, the limbs lie about, and it comes down like a leaf.
void FatalityBase::LetHatSink() {
    constexpr float UP = 170, RISE = 0.35f, SINK = 1.7f, SWAYS = 2.5f, WIDE = 46, LEAN = 16;
    Ref<SceneObject> hat = TakeFace();
    KeepOnly({"arm_l", "arm_r", "thigh_l", "thigh_r"});
    if (!hat) return;
    const Vector3 from = hat->Position(), top = from + Vector3(0, UP, 0);
    const Vector3 ground(from.x, Floor().y + hat->Position().y - hat->GetBelow<Picture>()->Bounds().min.y, 0);
    Tween::Run(hat, RISE, [=](float t) { hat->SetPosition(from + (top - from) * t); });
    Tween::Run(hat, SINK,
               [=](float t) {
                   const float sway = std::sin(SWAYS * 2 * PI * t) * (1 - t);
                   hat->SetPosition(top + (ground - top) * t + Vector3(WIDE * sway, 0, 0));
                   hat->SetAngle(LEAN * sway);
               })
        .SetEase(Ease::InOutSine)
        .Delay(RISE);
}

void FatalityBase::KeepOnly(std::initializer_list<std::string_view> parts) {
    Ref<Skeleton> puppet = Manager().CharacterAnimation();
    const SkeletonData& data = *puppet->Data();
    for (int slot = 0; slot < int(data.Slots().size()); ++slot) {
        int bone = data.Slots()[std::size_t(slot)].bone;
        auto isKept = [&] {
            return std::find(parts.begin(), parts.end(), data.Bones()[std::size_t(bone)].name) != parts.end();
        };
        while (bone >= 0 && !isKept()) bone = data.Bones()[std::size_t(bone)].parent;
        if (bone < 0) puppet->HideSlot(slot);
    }
}

std::vector<Ref<RigidBody>> FatalityBase::LeaveBoots() {
    Ref<Skeleton> puppet = Manager().CharacterAnimation();
    const std::vector<BoneData>& bones = puppet->Data()->Bones();
    std::vector<Ref<RigidBody>> boots;
    for (const std::string leg : {"_r", "_l"}) {
        Ref<RigidBody> boot = Manager().CharacterRagdoll()->GetRigidbody("shin" + leg);
        const int shin = puppet->Bone("shin" + leg), foot = puppet->Bone("foot" + leg);
        if (!boot || foot < 0) continue;
        const float knee = bones[std::size_t(puppet->Bone("body"))].y - bones[std::size_t(shin)].x;
        boot->SetKinematic(true);
        boot->Object().SetLocalPosition({puppet->BonePosition(foot).x, knee, 0});
        boot->Object().SetLocalAngle(-90);
        boots.push_back(boot);
    }
    return boots;
}

Routine FatalityBase::Topple(std::vector<Ref<RigidBody>> boots) {
    constexpr float STAND = 1.3f, APART = 0.4f, SPIN = 3;
    co_await Seconds(STAND);
    for (const Ref<RigidBody>& boot : boots) {
        boot->SetKinematic(false);
        boot->SetSpin(Victim().IsFlipped() ? SPIN : -SPIN);
        co_await Seconds(APART);
    }
}

void FatalityBase::Push(Vector3 velocity) {
    for (const Ref<RigidBody>& part : Manager().CharacterRagdoll()->GetRigidbodyArray())
        if (part) part->SetVelocity(part->Velocity() + velocity);
}

void FatalityBase::Hurl(Vector3 velocity) {
    for (const Ref<RigidBody>& part : Manager().CharacterRagdoll()->GetRigidbodyArray())
        if (part) part->SetVelocity(velocity);
}

// On its own, a head lies on all that is drawn of it. Not at once: the chest is still in the way.
void FatalityBase::WrapInHatAndBeard(const Ref<RigidBody>& head) {
    constexpr float AFTER = 0.3f, INSET = 0.06f, CUT = 0.3f;  // seconds; shares of its size
    Ref<Skeleton> puppet = Manager().CharacterAnimation();
    Ref<PolygonCollider> shape = head->Object().GetBelow<PolygonCollider>();
    const Rect drawn = puppet->DrawnOn(puppet->Bone("head"));
    if (!shape || drawn.IsNothing()) return;
    const Vector2 from = drawn.min + drawn.Size() * INSET, to = drawn.max - drawn.Size() * INSET;
    const float cut = CUT * std::min(to.x - from.x, to.y - from.y);
    const std::vector<Vector2> corners = {{from.x + cut, from.y}, {to.x - cut, from.y},  {to.x, from.y + cut},
                                          {to.x, to.y - cut},     {to.x - cut, to.y},    {from.x + cut, to.y},
                                          {from.x, to.y - cut},   {from.x, from.y + cut}};
    auto wrap = [head, shape, corners] {
        constexpr float SPIN_LEFT = 0.2f, BOUNCINESS = 0.2f;  // a long beard would hurl it out of the picture
        shape->Set(corners);
        shape->SetBounciness(BOUNCINESS);
        head->SetSpin(head->Spin() * SPIN_LEFT);
    };
    Scheduler::Instance()->CallMethodWithDelay(shape, wrap, AFTER, false);
}

// Several parts that come off in one step make one sound.
void FatalityBase::Rip() {
    Cheer();
    if (std::exchange(ripped, Clock::GameTime()) < Clock::GameTime())
        AudioManager::PlayAudioWithKey("fatality_rip");
}

void FatalityBase::TearOff(const Ref<BoneFollower>& bone, float minSpeed, float maxSpeed) {
    if (!bone || !Body()) return;
    const Vector3 flight = BodyOf(Body()) ? BodyOf(Body())->Velocity() : Vector3(0);
    TearOff(bone,
            flight + Normalized(bone->Position() - Body()->Position()) * Random().Number(minSpeed, maxSpeed));
}

void FatalityBase::TearOff(const Ref<BoneFollower>& bone, Vector3 velocity) {
    Ref<BoneFollower> center = Body();
    Ref<RigidBody> part = BodyOf(bone);
    if (!bone || !center) return;
    const Vector3 away = bone->Position() - center->Position();
    Rip();
    if (part) {
        part->SetFrozen(FreezeAxes::None);
        part->SetMaxSpin(MOST_SPIN);
        part->SetVelocity(velocity);
        part->SetSpin(Random().Number(5, MOST_SPIN));
        for (const Ref<Collider>& each : part->Colliders()) each->SetBounciness(TORN_BOUNCINESS);
        if (bone->BoneName() == "head") WrapInHatAndBeard(part);
    }
    const auto& data = *Manager().CharacterAnimation()->Data();
    const int index = data.BoneIndex(bone->BoneName());
    const int parent = index >= 0 ? data.Bones()[std::size_t(index)].parent : -1;
    Ref<BoneFollower> stump =
        parent >= 0 ? Manager().GetUtilityBone(data.Bones()[std::size_t(parent)].name) : center;
    Blood(stump ? stump : center, bone->Position(), AngleOf(Flat(away)));
    Wound(bone);
    BreakAllJoint(part);
    Shake(TEAR_SHAKE_SECONDS, TEAR_SHAKE);
}

// --- Gore

Vector3 FatalityBase::UpAlong(Vector3 shot) {
    return Normalized(Vector3(shot.x >= 0 ? 1 : -1, 5, 0));
}

void FatalityBase::Blood(const Ref<BoneFollower>& at, Vector3 position, float angle) {
    if (Ref<FatalityEffect> effects = Effects())
        effects->EmitBloodEffect(Victim().CharacterType(), at ? &at->Object() : &Object(), position, angle);
}

void FatalityBase::Gore(const Ref<BoneFollower>& bone, Vector3 direction) {
    Ref<FatalityEffect> effects = Effects();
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

void FatalityBase::Wound(const Ref<BoneFollower>& bone) {
    if (Ref<FatalityMask> masks = Get<FatalityMask>()) masks->Activate({}, bone);
}

// --- Stage

void FatalityBase::Cover(const std::vector<BoneParticleSystem>& systems) {
    for (const BoneParticleSystem& system : systems)
        if (Ref<SceneObject> bone = Manager().GetBone(system.boneName))
            Own(Effect(system.particleEffectBlueprint, bone, bone->Position()));
}

void FatalityBase::HideBody() {
    Manager().CharacterAnimation()->Object().SetActive(false);
}

void FatalityBase::Shake(float seconds, float amplitude) {
    if (Ref<Match> level = Manager().GetLevel(); level && level->CameraController)
        level->CameraController->ApplyShakeWithDuration(seconds, amplitude);
}

void FatalityBase::ShowBrutalityEffect(float delay, bool isNeedToPlayAnnouncer,
                                       bool isNeedToPlayCrowdHappySound) {
    if (isBrutalityShowed || !OnBrutalityShowed.HasSubscribers()) return;
    isBrutalityShowed = true;
    OnBrutalityShowed(delay, isNeedToPlayAnnouncer, isNeedToPlayCrowdHappySound && !hasCheered);
}

void FatalityBase::After(float seconds, std::function<void()> step) {
    StartRoutine([seconds, step = std::move(step)]() -> Routine {
        co_await Seconds(seconds);
        step();
    });
}

void FatalityBase::Hum(const std::string& sound) {
    AudioManager::PlaySingleAudioWithKey(sound);
    humming.push_back(sound);
}

Ref<SceneObject> FatalityBase::Effect(const AssetLink& link, const Ref<SceneObject>& parent,
                                      Vector3 position) {
    if (link.IsEmpty()) return {};
    Ref<EffectsManager> effects = EffectsManager::Instance();
    Ref<SceneObject> effect =
        effects->CreateEffect(link, parent ? parent : effects->MatchParent, position, {});
    FatalityEffect::Light(effect);
    return effect;
}

Ref<SceneObject> FatalityBase::Own(const Ref<SceneObject>& made) {
    owned.push_back(made);
    return made;
}

Ref<SceneObject> FatalityBase::Bring(const Ref<SceneObject>& blueprint, Vector3 place, bool isMirrored) {
    if (!blueprint) return {};
    Ref<SceneObject> made = Scene::Instantiate(blueprint, &Manager().GetLevel()->Object());
    made->SetPosition(place);
    if (isMirrored) made->SetLocalScale(made->LocalScale() * Vector3(-1, 1, 1));
    return Own(made);
}

Ref<SceneObject> FatalityBase::Leave(const Ref<SceneObject>& blueprint, Vector3 place, bool isMirrored) {
    Ref<SceneObject> made = Bring(blueprint, place, isMirrored);
    std::erase(owned, made);
    if (!made) return {};
    made->SetParent(Leftovers());
    leftBehind.push_back(made);
    return made;
}

Ref<SceneObject> FatalityBase::Leftovers() const {
    SceneObject& level = Manager().GetLevel()->Object();
    Ref<SceneObject> place = level.Find(LAST_WORD);
    return place ? place : Scene::Create(LAST_WORD, &level);
}

void FatalityBase::Light(const Ref<SceneObject>& what) {
    if (Ref<Match> level = Manager().GetLevel(); level && level->CameraController)
        level->CameraController->Light(what);
}

void FatalityBase::Unfold(const Ref<SceneObject>& made) {
    constexpr float SECONDS = 0.3f;
    if (!made) return;
    const Vector3 size = made->LocalScale();
    made->SetLocalScale({size.x, 0, size.z});
    Tween::Run(made, SECONDS, [made, size](float t) {
        made->SetLocalScale({size.x, size.y * t, size.z});
    }).SetEase(Ease::OutBack);
}

void FatalityBase::Seat(CharacterBase& who, const Ref<SceneObject>& prop, const std::string& seat) {
    Ref<Skeleton> puppet = prop ? prop->GetBelow<Skeleton>() : nullptr;
    if (!puppet) return;
    Ref<BoneFollower> follower = who.Object().Add<BoneFollower>();
    follower->Follow(puppet, seat);
    who.SetIsFlipped(false);  // the prop mirrors him with itself
    puppet->DrawWith(puppet->Slot(seat), who.SkeletonAnimation());
    seated.push_back(&who);
}

void FatalityBase::Unseat(CharacterBase& who) {
    if (std::erase(seated, Ref<CharacterBase>(&who)) == 0) return;
    Ref<BoneFollower> follower = who.Get<BoneFollower>();
    follower->SetEnabled(false);
    Scene::Destroy(Ref<Component>(follower));
    who.SkeletonAnimation()->DrawBy(nullptr);
    who.Object().SetLocalScale(glm::abs(who.Object().LocalScale()));
    Ref<Location> place = Manager().GetLevel()->Location();
    if (place) who.Object().SetPosition(place->GetPositionOnFloor(who.Position().x));
    who.Object().SetAngle(0);
}

Vector3 FatalityBase::SeatOf(const Ref<SceneObject>& prop, const std::string& seat) {
    Ref<Skeleton> puppet = prop->GetBelow<Skeleton>();
    return puppet->BoneWorldPosition(puppet->Bone(seat));
}

Vector3 FatalityBase::AboveHead(float height) const {
    constexpr float NECK = 134;  // of every build
    return Victim().Position() + Vector3(0, NECK + height, 0);
}

Ref<FatalityBricks> FatalityBase::Shower(const Ref<FatalityBricks>& dropper) {
    if (!dropper) return {};
    Ref<FatalityBricks> shower = Scene::Instantiate(dropper, &Object());
    shower->StartFatality(*this);
    Own(&shower->Object());
    return shower;
}

void FatalityBase::LookAt(const Ref<SceneObject>& what) {
    if (Ref<Gaze> gaze = Victim().Get<Gaze>()) gaze->Follow(what);
}

Vector3 FatalityBase::Remains() const {
    constexpr float LONGEST = 200;  // a head that is farther off has left him
    if (!Body()) return Floor();
    const float body = Body()->Position().x, head = Head() ? Head()->Position().x : body;
    const float middle = std::abs(head - body) < LONGEST ? (head + body) / 2 : body;
    return Floor(middle - Victim().Position().x);
}

float FatalityBase::TopOfRemains() const {
    constexpr float BACK = 16;  // from the middle of a lying trunk
    return Body() ? std::max(Body()->Position().y, Floor().y) + BACK : Floor().y;
}

Routine FatalityBase::Drop(Ref<SceneObject> heavy) {
    constexpr float HEIGHT = 800;
    if (!heavy) co_return;
    const Vector3 place = heavy->Position();
    heavy->SetPosition(place + Vector3(0, HEIGHT, 0));
    co_await Land(heavy, place);
}

Routine FatalityBase::Land(Ref<SceneObject> guest, Vector3 place) {
    constexpr float SECONDS = 0.45f;
    if (!guest) co_return;
    AudioManager::PlayAudioWithKey("satellite_flying");
    co_await MoveTo(guest, place, SECONDS, Ease::InQuad);
    Thud(place);
}

void FatalityBase::Thud(Vector3 place) {
    AudioManager::PlayAudioWithKey("satellite_character_collision");
    Effect(AssetLink("effects/Slam"), nullptr, place);
    Shake(0.4f, 14);
}

Routine FatalityBase::Hop(Ref<SceneObject> guest, float way) {
    constexpr float LENGTH = 120, HEIGHT = 45, SPEED = 520;
    if (!guest) co_return;
    const float hops = std::ceil(way / LENGTH), side = guest->LocalScale().x < 0 ? -1 : 1;
    const Vector3 from = guest->Position();
    Tween::Run(guest, way / SPEED, [=](float t) {
        guest->SetPosition(from + Vector3(side * way * t, HEIGHT * std::abs(std::sin(PI * hops * t)), 0));
    }).SetEase(Ease::Linear);
    co_await Seconds(way / SPEED);
}

Routine FatalityBase::MoveTo(Ref<SceneObject> guest, Vector3 place, float seconds, Ease ease) {
    if (!guest) co_return;
    Tween::To(
        guest, seconds, [guest](Vector3 at) { guest->SetPosition(at); }, guest->Position(), place)
        .SetEase(ease);
    co_await Seconds(seconds);
}

Routine FatalityBase::Turn(Ref<SceneObject> guest, float angle, float seconds, Ease ease) {
    if (!guest) co_return;
    const float from = angle + std::remainder(guest->LocalEuler().z - angle, 360.f);  // the shorter way
    Tween::To(
        guest, seconds, [guest](float now) { guest->SetLocalAngle(now); }, from, angle)
        .SetEase(ease);
    co_await Seconds(seconds);
}

Routine FatalityBase::Point(Ref<SceneObject> guest, float angle, float seconds, Ease ease) {
    return Turn(guest, guest && guest->IsMirrored() ? angle + 180 : angle, seconds, ease);
}

void FatalityBase::TurnRound(const Ref<SceneObject>& guest) {
    if (guest) guest->SetLocalScale(guest->LocalScale() * Vector3(-1, 1, 1));
}

void FatalityBase::Carry(std::string_view part, const Ref<SceneObject>& guest, Vector3 place) {
    Ref<RigidBody> carried = BodyOf(Manager().GetUtilityBone(part));
    if (!carried || !guest) return;
    BreakSelfJoint(carried);
    carried->SetKinematic(true);
    StartRoutine([carried, guest, place]() -> Routine {
        while (carried && guest) {
            carried->Object().SetPosition(guest->PointToWorld(place));
            co_await NextStep();
        }
    });
}

Routine FatalityBase::Wake() {
    constexpr float LOOKS = 0.5f, SCREAMS = 0.8f;
    Pose("face_default");
    co_await Seconds(LOOKS);
    Pose("face_scream");
    co_await Seconds(SCREAMS);
    Pose("face_ko");
}

Ref<SceneObject> FatalityBase::TakePart(const std::string& art, const Vector3& place) {
    constexpr int BEFORE_GUESTS = 62;
    Ref<SceneObject> part = Scene::Create(art, Leftovers());
    part->SetPosition(place);
    Ref<Picture> seen = part->Add<Picture>();
    seen->SetDrawing(Manager().CharacterAnimation()->Drawing(), art);
    seen->SetSortingLayer(LIT);
    seen->SetOrder(BEFORE_GUESTS);
    leftBehind.push_back(part);
    return part;
}

Ref<SceneObject> FatalityBase::TakeFace() {
    Ref<Skeleton> puppet = Manager().CharacterAnimation();
    const int slot = puppet->Slot("head_front"), head = puppet->Bone("head");
    if (slot < 0 || head < 0) return {};
    puppet->HideSlot(slot);
    if (const int hat = puppet->Slot("hat"); hat >= 0) puppet->HideSlot(hat);
    return TakePart("head_front", puppet->BoneWorldPosition(head));
}

Ref<SceneObject> FatalityBase::TakeHead() {
    Ref<Skeleton> puppet = Manager().CharacterAnimation();
    const int head = puppet->Bone("head");
    if (head < 0) return {};
    puppet->SetBoneScale(head, Vector2(0));
    return TakePart("head", puppet->BoneWorldPosition(head));
}

void FatalityBase::Wear(const Ref<SceneObject>& guest, const Ref<SceneObject>& face, Vector3 place,
                        float size) {
    if (!guest || !face) return;
    face->SetParent(guest);
    face->SetLocalPosition(place);
    face->SetLocalAngle(0);
    face->SetLocalScale(Vector3(size));
}

Ref<SceneObject> FatalityBase::CutOut(std::string_view part, bool isAlone) {
    Ref<Skeleton> puppet = Manager().CharacterAnimation();
    const int bone = puppet->Bone(part);
    if (bone < 0) return {};
    Ref<SceneObject> made = CutOut(bone, isAlone, Leftovers());
    made->SetPosition(puppet->BoneWorldPosition(bone));
    if (Victim().IsFlipped()) made->SetLocalScale({-1, 1, 1});
    leftBehind.push_back(made);
    return made;
}

Ref<SceneObject> FatalityBase::CutOut(int bone, bool isAlone, const Ref<SceneObject>& parent) {
    Ref<Skeleton> puppet = Manager().CharacterAnimation();
    const std::vector<BoneData>& bones = puppet->Data()->Bones();
    const BoneData& own = bones[std::size_t(bone)];
    Ref<SceneObject> made = Scene::Create(own.name, parent);
    Ref<Art> figure = puppet->Drawing();
    const ArtPart* part = figure ? figure->Part(own.name) : nullptr;
    if (part && part->parent <= 0) {  // what lies inside another part is drawn with that
        Ref<Picture> drawn = made->Add<Picture>();
        drawn->SetDrawing(figure, own.name);
        drawn->SetSortingLayer(LIT);
    }
    for (int slot = 0; slot < int(puppet->Data()->Slots().size()); ++slot)
        if (puppet->Data()->Slots()[std::size_t(slot)].bone == bone) puppet->HideSlot(slot);
    for (int child = bone + 1; child < int(bones.size()); ++child) {
        const BoneData& next = bones[std::size_t(child)];
        if (isAlone || next.parent != bone) continue;
        Ref<SceneObject> hanging = CutOut(child, false, made);
        hanging->SetLocalPosition({next.x, next.y, 0});
        hanging->SetLocalAngle(next.angle);
    }
    return made;
}

Routine FatalityBase::Toss(Ref<SceneObject> thing, Vector3 place, float height, float turns, float seconds) {
    if (!thing) co_return;
    const Vector3 from = thing->Position();
    const float angle = thing->Angle();
    Tween::Run(thing, seconds, [=](float t) {
        thing->SetPosition(from + (place - from) * t + Vector3(0, height * 4 * t * (1 - t), 0));
        thing->SetAngle(angle + 360 * turns * t);
    }).SetEase(Ease::Linear);
    co_await Seconds(seconds);
}

static Ref<WeaponGeneral> ThrownIn(const CollisionInfo& blow) {
    return blow.collider ? blow.collider->Object().GetAbove<WeaponGeneral>() : nullptr;
}

void FatalityBase::PutAway(const CollisionInfo& blow) {
    if (Ref<WeaponGeneral> thrown = ThrownIn(blow)) thrown->Object().SetActive(false);
}

// A copy of what is seen of it: no physics disturbs that one, nor does the end of the turn.
Ref<SceneObject> FatalityBase::TakeOver(const CollisionInfo& blow, float size) {
    constexpr int BEFORE_HIM = 60;
    Ref<WeaponGeneral> thrown = ThrownIn(blow);
    if (!thrown || !thrown->WeaponMesh()) return {};
    const SceneObject& seen = thrown->WeaponMesh()->Object();
    Ref<SceneObject> thing = Leave(&thrown->WeaponMesh()->Object(), seen.Position());
    const float side = Towards(blow);
    thing->SetLocalScale({side * size, size, 1});
    thing->SetAngle(seen.Angle());
    Renderer::SetSortingLayerBelow(*thing, LIT);
    Renderer::SetOrderBelow(*thing, BEFORE_HIM);
    PutAway(blow);
    return thing;
}

void FatalityBase::Frame(float height, float aside, float seconds) {
    Ref<Match> level = Manager().GetLevel();
    if (!level || !level->CameraController) return;
    level->IsNeedFollowArcherOrWeapon = false;
    level->CameraController->Show(Flat(Floor(aside)), height, seconds);
}

Vector3 FatalityBase::Floor(float aside) const {
    return FloorAt(Victim().Position().x + aside);
}

Vector3 FatalityBase::FloorAt(float x) const {
    Ref<Location> place = Manager().GetLevel()->Location();
    return {x, place ? place->GetPositionOnFloor(x).y : Victim().Position().y, 0};
}

void FatalityBase::Limp() {
    Victim().StartDefaultAnimation();
    Victim().ApplyCharacterRagdoll(false);
}

void FatalityBase::Pose(const char* name) {
    if (Ref<Skeleton> puppet = Manager().CharacterAnimation(); puppet->Has(name)) puppet->Play(0, name, true);
}

Routine FatalityBase::NoticeLate() {
    constexpr float UNAWARE = 0.65f, AGHAST = 0.5f;  // seconds
    Ref<RigidBody> body = BodyOf(Body());
    if (!body) co_return;
    body->SetKinematic(true);
    Pose("face_default");
    co_await Seconds(UNAWARE);
    Pose("face_scream");
    co_await Seconds(AGHAST);
    Collapse();
}

void FatalityBase::ComeCloser() {
    constexpr float LYING = 300, SECONDS = 1.2f, BACK = 70;
    const float falls = Victim().IsFlipped() ? BACK : -BACK;
    Frame(LYING, Body() ? Body()->Position().x - Victim().Position().x + falls : 0, SECONDS);
}

void FatalityBase::Collapse() {
    ComeCloser();
    Victim().StartFaceKOAnimation();
    for (const Ref<RigidBody>& part : Manager().CharacterRagdoll()->GetRigidbodyArray())
        if (part) part->SetKinematic(false);
    if (Ref<RigidBody> body = BodyOf(Body())) body->SetFrozen(FreezeAxes::None);
    Victim().Faint();
}

Routine FatalityBase::Succumb() {
    Victim().ApplyCharacterRagdoll(false);
    Collapse();
    Cheer();
    co_await Seconds(LIES_STILL);
    Curtain();
}

float FatalityBase::DeathClip(const char* name) {
    Ref<Skeleton> puppet = Manager().CharacterAnimation();
    if (!puppet->Has(name)) return 0;
    puppet->Play(0, name, false);
    return puppet->DurationOf(name);
}

// The blow is heard alone, then the house holds its breath.
void FatalityBase::Announce() {
    constexpr float LIGHTS_DOWN = 0.25f;
    After(LIGHTS_DOWN, [] { AudioManager::PlayAudioWithKey("fatality_start"); });
}

void FatalityBase::Present(float height) {
    Announce();
    Pose("finish_him");
    Frame(height);
}

// For people, not for machines. Never into the drum that has just begun.
void FatalityBase::Cheer() {
    constexpr float UNDERSTANDS = 0.4f, DRUM = 1;
    Ref<Character> victim = Manager().CurrentCharacter().As<Character>();
    Ref<Match> level = Manager().GetLevel();
    if (std::exchange(hasCheered, true) || (level && level->teams.IsMourned(victim))) return;
    After(std::max(UNDERSTANDS, DRUM - float(Clock::GameTime() - begun)), [] {
        AudioManager::PlayAudioWithKey("crowd_glee");
        AudioManager::PlayAudioWithKey("crowd_loop");
    });
}

float FatalityBase::FallTime(float height, float speed) {
    const float g = Physics::GRAVITY, root = speed * speed - 2 * g * height;
    if (root < 0) return INFINITE;
    const float a = (std::sqrt(root) - speed) / g, b = (-std::sqrt(root) - speed) / g;
    return std::min(a > 0 ? a : INFINITE, b > 0 ? b : INFINITE);
}

// Hears nothing any more when its routine has gone, however that ended.
struct Hearing {
    Connection connection;
    ~Hearing() { connection.End(); }
};

Routine FatalityBase::Act(Ref<Skeleton> puppet, std::string clip, Cues cues) {
    Ref<TrackEntry> playing = puppet->Play(0, clip, false);
    if (!playing) co_return;
    Hearing hearing{playing->OnEvent.Connect(this, [&cues](const std::string& event) {
        if (auto cue = cues.find(event); cue != cues.end()) cue->second();
    })};
    co_await Seconds(playing->Duration() / puppet->speed);
}

void FatalityBase::Fling(std::string_view name, Vector3 velocity) {
    Ref<BoneFollower> bone = Manager().GetUtilityBone(name);
    Ref<RigidBody> part = BodyOf(bone);
    if (!part) return;
    Rip();
    part->SetFrozen(FreezeAxes::None);
    part->SetVelocity(velocity);
    BreakAllJoint(part);
    if (HangsOnBody(name))
        Blood(Body(), part->Position(), AngleOf(Flat(part->Position() - Body()->Position())));
}
