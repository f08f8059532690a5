/*
 * Runs what surrounds a finishing scene: the shooter's whereabouts, the camera, the drum and the
 * crowd, and the props on stage. Open has to come first, because it stores the shooter, his place
 * and the start time, on which Close, Cheer and PositionInView rely. During the scene the helpers
 * note what they change in lists: props, seated fighters, looping sounds and hidden weapons. Close
 * works through these lists in a fixed order: sounds fade, fighters leave their seats, the shooter
 * goes home, and then the props fold up.
 */
#include "game/fatalities/FatalityTheatre.h"

#include "engine/core/Clock.h"
#include "engine/tween/Tween.h"
#include "game/Match.h"
#include "game/MatchDirector.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterEquipment.h"
#include "game/characters/Teams.h"
#include "game/world/CameraController.h"
#include "game/world/EffectsManager.h"
#include "game/world/Location.h"
#include "sound/Sounds.h"

DEFINE_FIELDS(FatalityTheatre)

void FatalityTheatre::Open() {
    shooter = Manager().GetLevel()->teams.ActiveCharacter();
    // Has to be read before the scene moves him: SendShooterHome puts him back exactly here.
    if (shooter) shootersPlace = shooter->Position();
    hasCheered = false;
    startTime = Clock::GameTime();
}

void FatalityTheatre::Close(bool isCutShort) {
    constexpr float UNTIL_ALL_LOOK_AT_THE_WINNER = 1.1f, HUM_FADES = 0.3f;  // seconds
    // After a full scene, props from LeaveProp stay on stage and are merely forgotten here. If the
    // scene is cut short, they join the owned ones and fold up with them, without delay.
    if (isCutShort) owned.insert(owned.end(), leftBehind.begin(), leftBehind.end());
    leftBehind.clear();
    for (const std::string& sound : std::exchange(loopingSounds, {}))
        Sounds::StopAudioWithKey(sound, HUM_FADES);
    // Read before the loop, since Unseat changes his position. The loop runs over a copy of the
    // list because Unseat erases from the original.
    const Vector3 saddle = shooter ? shooter->Position() : Vector3(0);
    for (const Ref<CharacterBase>& who : std::vector(seated))
        if (who) Unseat(*who);
    // Unseat has put the shooter on the ground. Put him back on the seat, to be pulled up from there.
    if (shooter) shooter->Object().SetPosition(saddle);
    // Adds to the flag rather than setting it, so that a true from ReturnShooter survives until
    // SendShooterHome uses it up.
    skipsPullUp |= isCutShort;
    SendShooterHome();
    for (const Ref<SceneObject>& made : std::exchange(owned, {}))
        if (made) FoldUp(made, isCutShort ? 0 : UNTIL_ALL_LOOK_AT_THE_WINNER);
}

// --- The match around the scene

Ref<SceneObject> FatalityTheatre::Stage() const {
    return &Manager().GetLevel()->Object();
}
Ref<SceneObject> FatalityTheatre::Marks() const {
    return Manager().GetLevel()->FXsTransform();
}
Ref<WeaponGeneral> FatalityTheatre::ThrownWeapon() const {
    return Manager().GetLevel()->ActiveWeapon();
}

// --- The shooter

CharacterBase& FatalityTheatre::Shooter() const {
    return *Manager().GetLevel()->teams.ActiveCharacter();
}

// The winner is the centre fighter of the team that the victim isn't in. If that team has none, it
// is the shooter whom Open stored.
Ref<Character> FatalityTheatre::Winner() const {
    const Teams& teams = Manager().GetLevel()->teams;
    const int winning = teams.IsFirstTeamCharacter(Manager().CurrentCharacter()) ? 2 : 1;
    return teams.Team(winning).center ? teams.Team(winning).center : shooter;
}

// Tosses the shooter back to his place in view of the camera, so no copy of him may be pulled up
// afterwards. The flag also keeps SendShooterHome from returning early when he has landed exactly
// there: his scale and facing still have to be reset.
void FatalityTheatre::ReturnShooter(float height, float turns) {
    constexpr float SECONDS = 0.5f;
    skipsPullUp = true;
    EndSoon();
    StartRoutine(Toss(&Shooter().Object(), shootersPlace, height, turns, SECONDS));
}

void FatalityTheatre::HideHeldWeapons() {
    for (const Ref<CharacterEquipment>& next : Manager().GetLevel()->teams.ActiveCharacter()->Held) {
        // Weapons that are already hidden aren't noted, or SendShooterHome would show them
        // although they were hidden before the scene.
        if (!next || !next->Object().IsActive()) continue;
        next->Object().SetActive(false);
        hiddenWeapons.push_back(&next->Object());
    }
}

// Pulls a copy of a fighter up into the sky, like a puppet on its strings, and destroys it.
static void PullUp(const Ref<SceneObject>& twin, const SceneObject& like) {
    // The rise speeds up: halfway through the 0.45 seconds the copy has covered a quarter of the
    // way, 275 of 1100 units.
    constexpr float SKY = 1100, SECONDS = 0.45f;
    const Vector3 from = like.Position();
    twin->SetPosition(from);
    twin->SetLocalScale(like.Scale());
    Sounds::PlayAudioWithKey("character_haul");
    Tween::Run(twin, SECONDS, [twin, from](float t) { twin->SetPosition(from + Vector3(0, SKY * t, 0)); })
        .SetEase(Ease::InQuad)
        .OnComplete([twin] { Scene::Destroy(twin); });
}

// Puts the shooter back at his place at once, as the camera may show him there next as the winner. A copy of
// him is pulled up on strings.
void FatalityTheatre::SendShooterHome() {
    if (!shooter) return;
    for (const Ref<SceneObject>& next : std::exchange(hiddenWeapons, {}))
        if (next) next->SetActive(true);
    shooter->SkeletonAnimation()->speed = 1;
    // A shooter who never left his place needs no return. Exact comparison works here because the
    // place is a copy of his own position.
    if (shooter->Position() == shootersPlace && !skipsPullUp) return;
    // The copy has to be made before he is moved, as it starts from where his skeleton is now.
    // Reading the flag also clears it for the next scene.
    if (!std::exchange(skipsPullUp, false))
        PullUp(Scene::Instantiate(&shooter->SkeletonAnimation()->Object(), Stage()),
               shooter->SkeletonAnimation()->Object());
    shooter->Object().SetPosition(shootersPlace);
    shooter->Object().SetLocalScale(Vector3(1));
    shooter->SetIsFlipped(Manager().GetLevel()->teams.IsSecondTeamCharacter(shooter));
}

// Disconnects when the routine that holds it ends or is stopped.
struct ScopedConnection {
    Connection connection;
    ~ScopedConnection() { connection.Disconnect(); }
};

// Plays a clip once and calls the cue named like each event in it; events without a cue are
// ignored. The lambda refers to `cues` in the routine's own frame, so the connection must end
// before that frame does.
Routine FatalityTheatre::PlayAnimation(Ref<Skeleton> puppet, std::string clip, Cues cues) {
    Ref<TrackEntry> playing = puppet->Play(0, clip, false);
    if (!playing) co_return;
    puppet->Step(0);  // apply the first pose: a new puppet would be seen in its rest pose
    ScopedConnection hearing{playing->OnEvent.Connect(this, [&cues](const std::string& event) {
        if (auto cue = cues.find(event); cue != cues.end()) cue->second();
    })};
    // A clip of 2 seconds at speed 0.5 takes 4 seconds. The speed is read once, so a later change
    // doesn't alter the wait.
    co_await Seconds(playing->Duration() / puppet->speed);
}

// --- The order of events

// The drum starts a moment after the hit, so that the hit is heard alone.
void FatalityTheatre::PlayDrum() {
    constexpr float LIGHTS_DOWN = 0.25f;
    After(LIGHTS_DOWN, [] { Sounds::PlayAudioWithKey("fatality_start"); });
}

// The crowd doesn't cheer if the only player at this device has lost. Else it waits until the drum is over.
void FatalityTheatre::Cheer() {
    constexpr float UNDERSTANDS = 0.4f, DRUM = 1;
    Ref<Character> victim = Manager().CurrentCharacter().As<Character>();
    Ref<Match> level = Manager().GetLevel();
    // The flag is set even if the crowd stays silent for a beaten player. ShowBrutalityEffect then
    // doesn't ask for happy sounds either.
    if (std::exchange(hasCheered, true) || (level && level->teams.IsOnlyPlayersFighter(victim))) return;
    // Called 0.2 seconds after Open, it waits the remaining 0.8 of the drum. Called after 0.7
    // seconds, it still waits 0.4.
    After(std::max(UNDERSTANDS, DRUM - float(Clock::GameTime() - startTime)), [] {
        Sounds::PlayAudioWithKey("crowd_glee");
        Sounds::PlayAudioWithKey("crowd_loop");
    });
}

void FatalityTheatre::ShowBrutalityEffect(float delay, bool isNeedToPlayAnnouncer,
                                          bool isNeedToPlayCrowdHappySound) {
    // Without subscribers the effect doesn't count as shown, so a later call can still show it.
    if (isBrutalityShowed || !OnBrutalityShowed.HasSubscribers()) return;
    isBrutalityShowed = true;
    OnBrutalityShowed(delay, isNeedToPlayAnnouncer, isNeedToPlayCrowdHappySound && !hasCheered);
    if (Ref<FatalityEffect> effects = Effects()) effects->EmitGUICameraEffects(BrutalityEffectType::Finished);
}

void FatalityTheatre::After(float seconds, std::function<void()> step) {
    // The lambda is handed over, not called here: a coroutine reads its captures from the lambda
    // object, which therefore has to outlive the routine.
    StartRoutine([seconds, step = std::move(step)]() -> Routine {
        co_await Seconds(seconds);
        step();
    });
}

void FatalityTheatre::PlayLoop(const std::string& sound) {
    Sounds::PlaySingleAudioWithKey(sound);
    loopingSounds.push_back(sound);
}

// --- Camera and light

void FatalityTheatre::Frame(float height, float aside, float seconds) {
    Frame(height, Victim().Position() + Vector3(aside, 0, 0), seconds);
}

// Only the x of `place` counts; the height comes from the floor there.
void FatalityTheatre::Frame(float height, Vector3 place, float seconds) {
    Ref<Match> level = Manager().GetLevel();
    if (!level || !level->CameraController) return;
    level->IsNeedFollowArcherOrWeapon = false;
    level->CameraController->Show(Flat(FloorAt(place.x)), height, seconds);
}

void FatalityTheatre::ZoomToVictim() {
    constexpr float LYING = 300, SECONDS = 1.2f, BACK = 70;
    // Aims 70 units to the side on which he lies: with his body at x = 400, an unflipped victim is
    // framed at 330, a flipped one at 470.
    const float falls = Victim().IsFlipped() ? BACK : -BACK;
    Frame(LYING, Body() ? Body()->Position() + Vector3(falls, 0, 0) : Floor(), SECONDS);
}

void FatalityTheatre::Light(const Ref<SceneObject>& what) {
    if (Ref<Match> level = Manager().GetLevel(); level && level->CameraController)
        level->CameraController->Light(what);
}

void FatalityTheatre::Shake(float seconds, float amplitude, bool isSideways) {
    using Axis = CameraController::ShakeAxis;
    if (Ref<Match> level = Manager().GetLevel(); level && level->CameraController)
        level->CameraController->ApplyShakeWithDuration(seconds, amplitude,
                                                        isSideways ? Axis::Horizontal : Axis::Both);
}

Vector3 FatalityTheatre::Floor(float aside) const {
    return FloorAt(Victim().Position().x + aside);
}

Vector3 FatalityTheatre::FloorAt(float x) const {
    Ref<Location> place = Manager().GetLevel()->Location();
    return {x, place ? place->GetPositionOnFloor(x).y : Victim().Position().y, 0};
}

// Returns a point on the floor, `ahead` units from one fighter towards the other. With the victim
// at 900, the winner at 100 and `ahead` 200, it is 300, in front of the winner. If the player's
// side has lost in the campaign, it is 700, in front of the victim.
Vector3 FatalityTheatre::PositionInView(float ahead) const {
    Ref<Match> level = Manager().GetLevel();
    const Ref<Character> star = Winner();
    const float victim = (Body() ? Body()->Position() : Victim().Position()).x,
                winner = (star == shooter ? shootersPlace : star->Position()).x,
                way = victim < winner ? ahead : -ahead;
    const bool isPlayerBeaten = level->CurrentSettings().isCampaign &&
                                level->teams.IsFirstTeamCharacter(Manager().CurrentCharacter());
    return FloorAt(isPlayerBeaten ? victim + way : winner - way);
}

Vector3 FatalityTheatre::AboveHead(float height) const {
    constexpr float NECK = 134;  // units above the ground, the same for all fighters
    return Victim().Position() + Vector3(0, NECK + height, 0);
}

// --- Props

Ref<SceneObject> FatalityTheatre::Effect(const char* name, Vector3 place) {
    return Effect(AssetLink(name), nullptr, place);
}
Ref<SceneObject> FatalityTheatre::Effect(const AssetLink& link, const Ref<SceneObject>& parent,
                                         Vector3 position) {
    if (link.IsEmpty()) return {};
    Ref<EffectsManager> effects = EffectsManager::Instance();
    Ref<SceneObject> effect =
        effects->CreateEffect(link, parent ? parent : effects->MatchParent, position, {});
    FatalityEffect::Light(effect);
    return effect;
}

Ref<SceneObject> FatalityTheatre::Own(const Ref<SceneObject>& made) {
    owned.push_back(made);
    return made;
}

Ref<SceneObject> FatalityTheatre::BringProp(const Ref<SceneObject>& blueprint, Vector3 place,
                                            bool isMirrored) {
    if (!blueprint) return {};
    Ref<SceneObject> made = Scene::Instantiate(blueprint, Stage());
    made->SetPosition(place);
    // Multiplies instead of setting the scale, so the blueprint's own size is kept: 2 becomes -2.
    if (isMirrored) made->SetLocalScale(made->LocalScale() * Vector3(-1, 1, 1));
    return Own(made);
}

Ref<SceneObject> FatalityTheatre::LeaveProp(const Ref<SceneObject>& blueprint, Vector3 place,
                                            bool isMirrored) {
    Ref<SceneObject> made = BringProp(blueprint, place, isMirrored);
    // BringProp has listed it as owned, and Close would fold it up. It moves to the other list,
    // which matters only if the scene is cut short.
    std::erase(owned, made);
    if (!made) return {};
    made->SetParent(Leftovers());
    leftBehind.push_back(made);
    return made;
}

Ref<SceneObject> FatalityTheatre::Leftovers() const {
    Ref<SceneObject> place = Stage()->Find(LEFTOVERS_NAME);
    return place ? place : Scene::Create(LEFTOVERS_NAME, Stage());
}

// Ties a fighter to a bone of the prop in two ways: his object follows the bone, and the slot of
// the same name draws him among the prop's parts. Unseat has to undo both.
void FatalityTheatre::Seat(CharacterBase& who, const Ref<SceneObject>& prop, const std::string& seat) {
    Ref<Skeleton> puppet = prop ? prop->GetBelow<Skeleton>() : nullptr;
    if (!puppet) return;
    Ref<BoneFollower> follower = who.Object().Add<BoneFollower>();
    follower->Follow(puppet, seat);
    who.SetIsFlipped(false);  // a mirrored prop mirrors the fighter, too
    puppet->AttachRenderer(puppet->Slot(seat), who.SkeletonAnimation());
    seated.push_back(&who);
}

void FatalityTheatre::Unseat(CharacterBase& who) {
    // Does nothing for a fighter who isn't seated, so a scene may unseat him itself before Close
    // does.
    if (std::erase(seated, Ref<CharacterBase>(&who)) == 0) return;
    Ref<BoneFollower> follower = who.Get<BoneFollower>();
    // Disabled first, so that it can't pull him back to the seat if its destruction takes effect
    // later.
    follower->SetEnabled(false);
    Scene::Destroy(Ref<Component>(follower));
    who.SkeletonAnimation()->SetDrawnBy(nullptr);
    // Removes mirroring taken over from the prop: an x scale of -1 becomes 1.
    who.Object().SetLocalScale(glm::abs(who.Object().LocalScale()));
    Ref<Location> place = Manager().GetLevel()->Location();
    if (place) who.Object().SetPosition(place->GetPositionOnFloor(who.Position().x));
    who.Object().SetAngle(0);
}

Vector3 FatalityTheatre::SeatOf(const Ref<SceneObject>& prop, const std::string& seat) {
    Ref<Skeleton> puppet = prop->GetBelow<Skeleton>();
    return puppet->BoneWorldPosition(puppet->Bone(seat));
}

// The anchor is in neither prop list, so Close doesn't remove it, and what hangs on it keeps
// following the bone after the scene.
Ref<SceneObject> FatalityTheatre::CreateBoneAnchor(const Ref<Skeleton>& puppet,
                                                   const std::string& bone) const {
    Ref<SceneObject> place = Scene::Create(bone, Leftovers());
    place->Add<BoneFollower>()->Follow(puppet, bone);
    return place;
}
