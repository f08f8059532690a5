#include "game/fatalities/FatalityBase.h"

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

static constexpr float MOST_SPIN = 15, TEAR_SHAKE_SECONDS = 0.3f, TEAR_SHAKE = 8;
static constexpr float CLOSE = 420;                                      // a little more than the tallest hat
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
    StartRoutine(Play(info));
}

void FatalityBase::StopFatality() {
    isActive = false;
    StopRoutines();
    for (const std::string& sound : std::exchange(humming, {}))
        AudioManager::StopAudioWithKey(sound, HUM_FADES);
    for (const Ref<CharacterBase>& who : std::vector(seated))
        if (who) Unseat(*who);
    SendShooterHome();
    for (const Ref<SceneObject>& made : std::exchange(owned, {}))
        if (made) FoldUp(made);
}

// In a puff: the camera looks for the winner where he has won.
void FatalityBase::SendShooterHome() {
    if (!shooter || shooter->Position() == shootersPlace) return;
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

void FatalityBase::Burst(bool withBlood, FatalityParts parts) {
    Victim().DisableSlotsOnFatality();
    Limp();
    Ref<BoneFollower> center = Body();
    Ref<RigidBody> body = BodyOf(center);
    if (!body) return;
    GameTime::HoldBreath(SHORT_BREATH, SHORT_SLOW_MOTION);
    body->SetFrozen(FreezeAxes::None);
    body->SetVelocity({0, explodeForce, 0});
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
            part->SetVelocity(Normalized(Vector3(-away.y, away.x, 0)) * explodeForce);
            if (withBlood && HangsOnBody(part->Name())) Blood(center, part->Position(), AngleOf(Flat(away)));
        }
        BreakSelfJoint(part);
    }
}

void FatalityBase::BurstOpen(FatalityParts parts) {
    Burst(true, parts);
    Gore(Head());
    Gore(Body());
    Wound();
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

void FatalityBase::TearOff(const Ref<BoneFollower>& bone, float minSpeed, float maxSpeed) {
    Ref<BoneFollower> center = Body();
    Ref<RigidBody> part = BodyOf(bone);
    if (!bone || !center) return;
    const Vector3 away = bone->Position() - center->Position();
    if (part) {
        part->SetFrozen(FreezeAxes::None);
        part->SetMaxSpin(MOST_SPIN);
        const Vector3 flight = BodyOf(center) ? BodyOf(center)->Velocity() : Vector3(0);
        part->SetVelocity(flight + Normalized(away) * Random().Number(minSpeed, maxSpeed));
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
    OnBrutalityShowed(delay, isNeedToPlayAnnouncer, isNeedToPlayCrowdHappySound);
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

Routine FatalityBase::Drop(Ref<SceneObject> blueprint, Vector3 place) {
    constexpr float HEIGHT = 800, SECONDS = 0.45f;
    Ref<SceneObject> made = Bring(blueprint, place + Vector3(0, HEIGHT, 0));
    if (!made) co_return;
    Tween::To(
        made, SECONDS, [made](Vector3 at) { made->SetPosition(at); }, made->Position(), place)
        .SetEase(Ease::InQuad);
    AudioManager::PlayAudioWithKey("satellite_flying");
    co_await Seconds(SECONDS);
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

void FatalityBase::Disguise(const Ref<SceneObject>& guest, Vector3 place, float size) {
    Ref<Skeleton> puppet = Manager().CharacterAnimation();
    const int slot = puppet->Slot("head_front");
    if (!guest || slot < 0) return;
    puppet->HideSlot(slot);
    Ref<SceneObject> face = Scene::Create("Face", guest);
    face->SetLocalPosition(place);
    face->SetLocalScale(Vector3(size));
    Ref<Picture> worn = face->Add<Picture>();
    worn->SetDrawing(puppet->Drawing(), "head_front");
    worn->SetSortingLayer("FatalityDimIgnore");
    worn->SetOrder(62);
}

void FatalityBase::PutAway(const CollisionInfo& blow) {
    Ref<WeaponGeneral> thrown = blow.collider ? blow.collider->Object().GetAbove<WeaponGeneral>() : nullptr;
    if (thrown) thrown->Object().SetActive(false);
}

void FatalityBase::Frame(float height, float aside, float seconds) {
    Ref<Match> level = Manager().GetLevel();
    if (!level || !level->CameraController) return;
    level->IsNeedFollowArcherOrWeapon = false;
    level->CameraController->Show(Flat(Floor(aside)), height, seconds);
}

Vector3 FatalityBase::Floor(float aside) const {
    const float x = Victim().Position().x + aside;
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
    Victim().StartFaceKOAnimation();
    body->SetKinematic(false);
    body->SetFrozen(FreezeAxes::None);
    Victim().Faint();
}

float FatalityBase::DeathClip(const char* name) {
    Ref<Skeleton> puppet = Manager().CharacterAnimation();
    if (!puppet->Has(name)) return 0;
    puppet->Play(0, name, false);
    return puppet->DurationOf(name);
}

// The blow is heard alone, then the house holds its breath, then it understands.
void FatalityBase::Announce() {
    constexpr float LIGHTS_DOWN = 0.25f;
    After(LIGHTS_DOWN, [] { AudioManager::PlayAudioWithKey("fatality_start"); });
    Cheer();
}

void FatalityBase::Present(float height) {
    Announce();
    Pose("finish_him");
    Frame(height);
}

void FatalityBase::Cheer() {
    Ref<Character> victim = Manager().CurrentCharacter().As<Character>();
    Ref<Match> level = Manager().GetLevel();
    if (level && level->teams.IsMourned(victim)) return;
    constexpr float UNDERSTANDS = 1;
    After(UNDERSTANDS, [] {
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
    part->SetFrozen(FreezeAxes::None);
    part->SetVelocity(velocity);
    BreakAllJoint(part);
    if (HangsOnBody(name))
        Blood(Body(), part->Position(), AngleOf(Flat(part->Position() - Body()->Position())));
}
