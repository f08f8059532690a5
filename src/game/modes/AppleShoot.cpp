/*
 * Runs a throwing mode, turn by turn, with fruit on a friend's head as the target.
 * CreateObjectsForTurn settles the last turn's result and puts up new fruit if the old is gone;
 * UpdateLevel then keeps the fruit on the moving head. A smashed Apple reports through
 * IncreaseScore, which sets wasAppleDestroyed and starts the thrower's move. CountMisses reads and
 * clears that flag at the next turn, and CreateWeapon ends the show once there are too many
 * misses. The camera, the sneaking and the thrower's distance all work from boyX, the friend's
 * home position.
 */
#include "game/modes/AppleShoot.h"

#include "engine/core/Random.h"
#include "game/GameTime.h"
#include "game/IGameScreen.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterAnimationCache.h"
#include "game/characters/Footwork.h"
#include "game/match/ArrowDragger.h"
#include "game/match/ObjectsSpawner.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/CameraController.h"
#include "game/world/EffectsManager.h"
#include "game/world/Location.h"
#include "sound/Sounds.h"

REGISTER(Apple)
REGISTER(LevelAppleShoot)

// --- The fruit

void Apple::OnTriggerBegin(const Contact& contact) {
    if (Ref<WeaponGeneral> weapon = contact.other->Object().GetAbove<WeaponGeneral>();
        weapon && weapon->IsActive())
        ApplyDamage();
}

// Plays a sound when a fallen fruit lands.
void Apple::OnContactBegin(const Contact& contact) {
    // The test of onHead comes first, so a contact on the head doesn't use up hasLanded and the
    // one landing sound with it.
    if (!onHead && !std::exchange(hasLanded, true))
        Sounds::Play("weapon_ground_soft", {.place = contact.point});
}

// The apple doesn't stop the weapon.
bool Apple::OnCollision(CollisionInfo&) {
    ApplyDamage();
    return false;
}

bool Apple::IsAffectedInRadius(Vector3 position, float radius) {
    return !AffectedObjects(position, radius).empty();
}

// Returns at most one collider, the first whose bounds come within the radius. That is enough for
// IsAffectedInRadius, which only asks whether the list is empty.
std::vector<Ref<Collider>> Apple::AffectedObjects(Vector3 position, float radius) {
    for (const Ref<Collider>& part : Object().GetAll<Collider>())
        if (Distance(part->ClosestPointOnBounds(position), position) <= radius) return {part};
    return {};
}

Vector3 Apple::Middle() const {
    return Vector3(Object().GetBelow<Renderer>()->Bounds().Center(), 0);
}
float Apple::Height() const {
    return Object().GetBelow<Renderer>()->Bounds().Size().y;
}

void Apple::ApplyDamage() {
    constexpr float HIT_STOP_SECONDS = 0.07f;
    // One weapon can reach this through both OnTriggerBegin and OnCollision. The flag is set
    // before anything else, so score and coins are given once.
    if (std::exchange(isDestroyed, true)) return;
    // CarryFruit takes this as lost support and lets the fruit above fall.
    onHead = false;
    level->IncreaseScore(1);
    Level::OnCoinsFound(Random().Integer(coinsMin, coinsMax));
    EffectsManager::ShowAt(appleDestroyEffectBlueprint.GetAsset(), Middle());
    Sounds::PlayAudioWithKey("apple_destroy");
    GameTime::StartHitStop(HIT_STOP_SECONDS);
    Scene::Destroy(&Object());
}

void Apple::DestroyJoint() {
    // DropFruit calls this on every update while the friend is a ragdoll. Without this test the
    // velocity would be set again each time and the fruit would never come down.
    if (!std::exchange(onHead, false)) return;
    for (const Ref<Collider>& part : Object().GetAll<Collider>()) part->SetTrigger(false);
    Ref<RigidBody> body = Get<RigidBody>();
    body->SetKinematic(false);
    // With forceCoeficent 300 and forceDivider 100, the fruit leaves at 300 to the right and 300
    // up, with a spin of -3.
    body->SetVelocity({forceCoeficent, forceCoeficent, 0});
    body->SetSpin(-forceCoeficent / forceDivider);
}

// --- The thrower and his friend

void LevelAppleShoot::Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) {
    LevelForPoints::Init(spawner, controller);
    SetCharactersAsAi(2);
    Subscribe(ArrowDragger::OnStartTargeting, &LevelAppleShoot::StartleBoy);
    // SneakOff waits at least 1.5 seconds before it first uses targetCharacter.
    StartRoutine(SneakOff());
}

std::vector<Ref<CharacterBase>> LevelAppleShoot::CreateBaseCharacter(bool flipped,
                                                                     const Ref<Character>& selectedCharacter,
                                                                     int count, float forcedHealth) {
    auto made = LevelForPoints::CreateBaseCharacter(flipped, flipped ? appleBoyBlueprint : selectedCharacter,
                                                    count, forcedHealth);
    // The flipped side is the friend's. His place at creation becomes boyX, which stays the same
    // however far he sneaks or hops later.
    if (flipped && !made.empty()) {
        targetCharacter = made.front();
        boyX = targetCharacter->Position().x;
    }
    return made;
}

Vector3 LevelAppleShoot::RightArcherPosition() {
    const float shooter = LeftArcherPosition().x;
    return location->GetCharacterPositionForRange(shooter + minEnemySpotDistance,
                                                  shooter + maxEnemySpotDistance);
}

// Ends the friend's emotes, which move his head: the fruit must stay where the player aims. If he hops to
// another place, the hop has ended them already.
void LevelAppleShoot::StartleBoy() {
    const Ref<Character> boy = targetCharacter.As<Character>();
    if (!boy || boy->IsInRagdoll() || boy->Get<Footwork>()->IsHopping()) return;
    boy->SetAnimation(CharacterAnimationCache::BODY_TRACK, "idle", true);
    boy->Flinch();
}

// Keeps the thrower, his friend and everything that flies between them in view.
Routine LevelAppleShoot::CameraMove() {
    constexpr float SECONDS = 0.8f, ASIDE = 250;
    const float shooter = teams.ActiveCharacter()->Position().x, boy = boyX;
    const Vector2 screen = CameraController->NativeResolution();
    // Half the distance plus ASIDE is the half width to show, and the screen's proportions turn it
    // into a half height. At a distance of 1000 on a 1920 by 1080 screen, this is (500 + 250) *
    // 0.5625, about 422.
    const float height = (std::abs(boy - shooter) / 2 + ASIDE) * screen.y / screen.x;
    CameraController->TweenMoveToPosition(
        {(shooter + boy) / 2, camera.DefaultCameraPositionForCharacter(teams.ActiveCharacter()).y}, SECONDS);
    CameraController->SetOrthographicSize(std::max(height, cameraSettings.minOrthographicSize), SECONDS);
    co_await Seconds(SECONDS);
}

// --- A turn

void LevelAppleShoot::CreateObjectsForTurn() {
    // This must come before the test of appleMissesCount below, so that the turn just played is
    // included.
    CountMisses();
    targetCharacter->ForceHealth(targetCharacter->InitialHealth());
    // SneakOff picks places up to sneakingStep from boyX, so a smaller distance is left alone.
    // With a step of 120, he stays if he is 90 away and goes home if he is 200 away.
    if (std::abs(targetCharacter->Position().x - boyX) > sneakingStep)
        targetCharacter->Get<Footwork>()->MoveTo(boyX);
    if (appleMissesCount >= MISSES_FOR_LOSE) return;  // the show is over
    // CreateApple raises turnsCount further down, so here it is still the number of fruit sets put
    // up before this turn.
    if (turnsCount == turnOfBox) DropBox((teams.ActiveCharacter()->Position().x + boyX) / 2);
    CreateApple();
}

void LevelAppleShoot::CountMisses() {
    // The exchange also clears the flag for the new turn. The first call finds it false and takes
    // the count from -1 to 0.
    if (!std::exchange(wasAppleDestroyed, false)) ++appleMissesCount;
    if (IGameScreen* screen = GameScreen()) screen->UpdateAppleMisses(appleMissesCount);
}

// Picks from a window of kindsAtOnce entries that stops at the end of the list. With 5 types, 3 at
// once and 3 points per kind, a score of 7 gives first = 2 and a choice among entries 2 to 4; a
// score of 20 gives the same. If there are fewer types than kindsAtOnce, all of them are in the
// window. appleTypes must not be empty, and pointsPerKind must not be 0.
LevelObjectType LevelAppleShoot::NextKind() const {
    const int last = int(appleTypes.size()) - 1,
              first = std::clamp(Score() / pointsPerKind, 0, std::max(last - kindsAtOnce + 1, 0));
    return appleTypes[std::size_t(Random().Integer(first, std::min(first + kindsAtOnce - 1, last) + 1))];
}

void LevelAppleShoot::CreateApple() {
    // After a miss that left the bottom fruit in place, the same fruit is used again and
    // turnsCount doesn't change.
    if (CurrentApple() && CurrentApple()->OnHead()) return;
    for (const Ref<Apple>& old : std::exchange(fruit, {}))
        if (old) Scene::Destroy(&old->Object());
    // With turnsPerTower 5, the fifth and tenth sets are towers. turnsPerTower must not be 0.
    const int count = ++turnsCount % turnsPerTower == 0 ? towerHeight : 1;
    for (int i = 0; i < count; ++i) {
        Ref<Apple> next = ObjectsSpawner->CreateObject(NextKind()).As<Apple>();
        next->Init(this);
        next->Object().SetParent(applesParent);
        fruit.push_back(next);
    }
    // Puts the new fruit in place now instead of at the next update.
    CarryFruit();
}

Vector3 LevelAppleShoot::TopOfHead() const {
    return targetCharacter->HeadCollider()->Position() + Vector3(0, targetCharacter->AppleHeightOffset(), 0);
}
// Aims at the bottom fruit, or where the base class aims if that fruit is gone.
Vector3 LevelAppleShoot::AimTarget() const {
    return CurrentApple() ? CurrentApple()->Middle() : Level::AimTarget();
}

// Keeps the fruit stacked on the friend's head. A fruit that has lost its support falls.
void LevelAppleShoot::CarryFruit() {
    // Each fruit sinks a little into the one below: above a fruit 50 high, the next sits 43
    // higher.
    constexpr float NESTLING = 0.86f;
    Vector3 place = TopOfHead();
    bool isCarried = true;
    for (const Ref<Apple>& one : fruit) {
        // Once false, isCarried stays false for the rest of the stack. If the middle one of three
        // is smashed, the bottom one stays and the top one falls.
        isCarried &= one && one->OnHead();
        if (!isCarried && one) one->DestroyJoint();
        if (!isCarried) continue;
        one->Object().SetPosition(place);
        place.y += one->Height() * NESTLING;
    }
}

void LevelAppleShoot::DropFruit() {
    for (const Ref<Apple>& one : fruit)
        if (one) one->DestroyJoint();
}

void LevelAppleShoot::UpdateLevel(float deltaTime) {
    LevelForPoints::UpdateLevel(deltaTime);
    if (targetCharacter->IsInRagdoll())
        DropFruit();
    else
        CarryFruit();
}

// From a certain score on, the friend no longer stands still: he has seen what happens to the fruit.
Routine LevelAppleShoot::SneakOff() {
    constexpr float SOON = 1.5f, LATE = 3.5f;
    while (!IsLevelFinished) {
        co_await Seconds(Random().Number(SOON, LATE));
        if (Score() < pointsUntilSneaking || targetCharacter->IsInRagdoll()) continue;
        // The new place is measured from boyX and not from where he stands, so repeated moves
        // don't add up.
        targetCharacter->Get<Footwork>()->MoveTo(boyX + Random().Number(-sneakingStep, sneakingStep));
    }
}

WeaponType LevelAppleShoot::CreateWeapon(const Ref<Character>& character, WeaponType type) {
    if (appleMissesCount < MISSES_FOR_LOSE) return LevelForPoints::CreateWeapon(character, type);
    // With no misses left, the request for the next weapon ends the show, and None is returned in
    // place of a weapon.
    CloseShow(IsNewRecord());
    return WeaponType::None;
}

void LevelAppleShoot::Explode(const ExplosionInfo& explosionInfo) {
    LevelForPoints::Explode(explosionInfo);
    // Walks a copy, so the loop doesn't depend on fruit staying unchanged while hits are handled.
    // Each fruit in range scores for itself.
    for (const Ref<Apple>& one : std::vector(fruit))
        if (one && one->IsAffectedInRadius(explosionInfo.position, explosionInfo.radius)) one->ApplyDamage();
}

// --- A hit

void LevelAppleShoot::IncreaseScore(int value) {
    LevelForPoints::IncreaseScore(value);
    matchSettings.isAimTaught = false;
    // Only the first success of a turn moves the thrower. Three fruits smashed by one explosion
    // give three points but one move.
    if (!std::exchange(wasAppleDestroyed, true)) MovePlayer();
}

// Expects the thrower to the left of the friend. With the friend at 1000, a smallest distance of
// 300 and a largest of 900, a step of 200 from 600 would end at 800, past the limit of 700, so he
// goes to 400 instead. The largest distance stays sneakingStep short of Teams::REACH, because the
// friend may sneak that much further away.
float LevelAppleShoot::NextThrowerX(float from, float boy, float step) const {
    if (boy - from <= characterDistanceMinBorder) return from - characterStepValue;
    const float to = from + step, reach = Teams::REACH - sneakingStep,
                farthest = std::min(characterDistanceMaxBorder + distancePerPoint * float(Score()), reach);
    const bool isOutside = to > boy - characterDistanceMinBorder || to < boy - farthest;
    return isOutside ? from - step : to;
}

void LevelAppleShoot::MovePlayer() {
    constexpr float FOLLOW_THROUGH = 0.6f;
    const float size = Random().Number(characterWithinBorderMinStep, characterWithinBorderMaxStep);
    const float step = Random().Number() < 0.5f ? size : -size;
    StartRoutine([this, step]() -> Routine {
        // Lives until the routine ends, so it spans both the delay and the whole hop.
        const TurnAction busy(this, this);
        co_await Seconds(FOLLOW_THROUGH);
        Ref<Character> shooter = teams.ActiveCharacter();
        Ref<Footwork> feet = shooter->Get<Footwork>();
        // Worked out after the delay, so it uses the score and the thrower's position of that
        // moment.
        feet->MoveTo(NextThrowerX(shooter->Position().x, boyX, step));
        while (feet->IsHopping()) co_await NextFrame();
    });
}
