/*
 * Runs a hunt against the clock, with birds and power-ups that cross the sky. PlayOpening comes
 * first and then starts three routines side by side, for waves of birds, for the rush when time is
 * short and for power-ups. They all create objects through CreateFlyingObject, which adds them to
 * flyObjects; UpdateLevel moves them and then the clock. Hits arrive by collision, trigger,
 * explosion or periodical damage and end in DamageApplied, where isFlying makes sure that an
 * object pays out once. Removed objects wait in removedFlyObjects until UpdateLevel takes them off
 * the list. When LevelTimer reaches 0, it calls TimeIsOver.
 */
#include "game/modes/BirdsHunt.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "game/GameTime.h"
#include "game/characters/Character.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/match/ObjectsSpawner.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/CameraController.h"
#include "game/world/EffectsManager.h"
#include "game/world/Location.h"
#include "game/world/TrailVertex.h"
#include "sound/Sounds.h"
#include "utils/CustomDebug.h"

DEFINE_FIELDS(FlyingObject)
REGISTER(LevelTimer)
REGISTER(Bird)
REGISTER(PowerUp)
REGISTER(LevelBirdsHunt)

Event<float> LevelTimer::OnTimerChanged;
Event<> LevelTimer::OnTimeAdd;

// --- The clock

void LevelTimer::UpdateTimer(float deltaTime, LevelBirdsHunt& level) {
    // A clock that stands at 0 does nothing more, so TimeIsOver isn't called again on later
    // updates.
    if (time <= 0) return;
    // The limit makes the time exactly 0 at the end, which the comparison below relies on: 0.01
    // left minus 0.016 gives 0, not -0.006.
    time = std::max(time - deltaTime, 0.f);
    if (time == 0) level.TimeIsOver();
    OnTimerChanged(time);
}

// There is no upper limit. Listeners of OnTimerChanged see the new time at the next UpdateTimer.
void LevelTimer::AddTime(float addTime) {
    if (addTime <= 0) return;
    time += addTime;
    OnTimeAdd();
}

// --- Flying objects

void FlyingObject::Init(const Ref<LevelBirdsHunt>& newLevel) {
    level = newLevel;
    isFlying = true;
    // Without kinds, the default one stays, whose factors of 1 and extra gold of 0 change nothing.
    if (!kinds.empty()) kind = Random().Element(kinds);
    // After 2 waves, a draw of 300 with an increase of 100 per wave and a kind.speed of 1.5 gives
    // 1.5 * (300 + 200) = 750. After 5 waves it would be 1200, which a velocityLimit of 1000 cuts
    // to 1000.
    currentVelocityX =
        std::min(velocityLimit, kind.speed * (Random().Number(velocityXMin, velocityXMax) +
                                              velocityIncreaseByWave * float(level->WavesCount())));
    isFlipped = Random().Number() > 0.5f;
    constexpr float HALF_WINGSPAN = 90;
    // Starts at least half a wingspan beyond the edge of the view, even if the drawn distance is
    // smaller, so that it doesn't pop up on screen.
    const float aside =
        std::max(Random().Number(spotPositionXMin, spotPositionXMax), level->HalfViewWidth() + HALF_WINGSPAN);
    // isFlipped objects start on the left, since they fly to the right.
    startPosition = {level->teams.CharacterFirst()->Position().x + (isFlipped ? -aside : aside),
                     Random().Number(spotPositionYMin, spotPositionYMax)};
    flyTime = 0;
    PickPeriod();
    currentGold = Random().Integer(goldMin, goldMax) + kind.gold;
    // Multiplies the scale that the object already has, so a second Init on the same object would
    // apply kind.size again.
    Object().SetLocalScale(Object().LocalScale() * kind.size);
    Object().SetPosition(Vector3(startPosition, 0));
    if (Ref<Skeleton> puppet = Puppet()) {
        if (!kind.look.empty()) puppet->SetUp(kind.look, "", "");
        puppet->SetFlipped(!isFlipped);  // drawings face right, and isFlipped objects fly to the right
        puppet->Play(0, "fly", true);
    }
}

void FlyingObject::PickPeriod() {
    constexpr float LEAST = 0.1f;
    // The period is a divisor in UpdateObject and in PowerUp's fmod, so it must stay above 0
    // whatever the settings are.
    currentPeriod = std::max(Random().Number(periodMin, periodMax), LEAST);
    currentAmplitude = Random().Number(amplitudeMin, amplitudeMax) * kind.wave;
}

// The height follows from flyTime alone, while x adds up from frame to frame. Subclasses must
// advance flyTime before they call this. A quarter of the way through a period, the sine is 1 and
// the object is a full amplitude above its start, unless the limits cut the wave flat.
void FlyingObject::UpdateObject(float deltaTime) {
    const float wave = std::sin(2 * PI * flyTime / currentPeriod);
    const float height =
        std::clamp(startPosition.y + currentAmplitude * wave, spotPositionYMin, spotPositionYMax);
    const float x = Position().x + (isFlipped ? currentVelocityX : -currentVelocityX) * deltaTime;
    Object().SetPosition({x, height, 0});
    // edgeWidth must be larger than the starting distance, or the object is removed on its first
    // update.
    if (std::abs(x - level->teams.CharacterFirst()->Position().x) > edgeWidth) Remove();
}

// RemoveFlyObject only puts the object in a queue, so this can be called while flyObjects is being
// walked.
void FlyingObject::Remove() {
    isFlying = false;
    level->RemoveFlyObject(this);
    Scene::Destroy(&Object());
}

bool FlyingObject::IsAffectedInRadius(Vector3 position, float radius) {
    return !AffectedObjects(position, radius).empty();
}

// Depth is left out of both distances. The object counts as hit if either the nearest point of the
// collider's bounds or the collider's own position is within the radius. Birds that are already
// falling can be found, too.
std::vector<Ref<Collider>> FlyingObject::AffectedObjects(Vector3 position, float radius) {
    if (!bodyCollider) {
        CustomDebug::Log("bodyCollider is NULL");
        return {};
    }
    const Vector2 from = Flat(position);
    const bool isNear = Distance(Flat(bodyCollider->ClosestPointOnBounds(position)), from) <= radius ||
                        Distance(Flat(bodyCollider->Position()), from) <= radius;
    return isNear ? std::vector{bodyCollider} : std::vector<Ref<Collider>>();
}

// --- Birds

void Bird::Init(const Ref<LevelBirdsHunt>& newLevel) {
    FlyingObject::Init(newLevel);
    deadBird->Object().SetActive(false);
}

void Bird::UpdateObject(float deltaTime) {
    // From the hit on, the ragdoll moves the bird. Stopping here also keeps the edge test from
    // removing it before BecomeMeat has paid its coins.
    if (!isFlying) return;
    flyTime += deltaTime;
    // A new period and amplitude are drawn when a wave is complete and the sine is near 0, so the
    // height hardly jumps. The rest is carried over: 2.01 seconds in a period of 2 leave 0.01.
    if (flyTime > currentPeriod) {
        flyTime -= currentPeriod;
        PickPeriod();
    }
    FlyingObject::UpdateObject(deltaTime);
}

void Bird::ApplyDamage(CollisionInfo& info) {
    DamageApplied(FlyingObjectDamageType::None, Flat(info.direction));
}

void Bird::DamageApplied(FlyingObjectDamageType kind, Vector2 direction) {
    constexpr float HIT_STOP_SECONDS = 0.05f;
    // Only the first hit gives score and time and starts the fall. Later ones, such as fire
    // reaching a bird on its way down, just change the dead bird's animation. The parameter kind
    // hides the member of the same name.
    if (std::exchange(isFlying, false)) {
        level->IncreaseScore(1);
        level->Timer()->AddTime(Random().Number(timeAddMin, timeAddMax));
        EffectsManager::ShowAt(bloodEffectBlueprint.GetAsset(), Position());
        Sounds::PlayAudioWithKey("character_hit_body");
        GameTime::StartHitStop(HIT_STOP_SECONDS);
        Fall(direction);
        StartRoutine(BecomeMeat());
    }
    if (kind == FlyingObjectDamageType::Electricity) deadBird->Play(0, "shock", true);
    if (kind == FlyingObjectDamageType::Fire) deadBird->Play(0, "fire", false);
}

void Bird::Fall(Vector2 direction) {
    Puppet()->Object().SetActive(false);
    // Init has hidden the dead bird, so it has to be shown before the ragdoll takes over.
    deadBird->Object().SetActive(true);
    deadBird->SetFlipped(!isFlipped);
    deadBird->Step(0);
    Ref<SkeletonRagdoll> body = deadBird->Get<SkeletonRagdoll>();
    body->Activate();
    const float speed = Random().Number(velocityImpulseMin, velocityImpulseMax);
    // Only the direction of the hit counts here; the speed is drawn from the bird's own range.
    body->RootRigidbody()->SetVelocity(Vector3(Normalized(direction) * speed, 0));
    // The collider moves with the dead bird, and with it the weapon that sticks in it.
    bodyCollider->Object().SetParent(&body->RootRigidbody()->Object());
}

Routine Bird::BecomeMeat() {
    co_await Seconds(destroyBirdDelay);
    // The bird's own object stopped where it was hit, so the place of the effect and the sound
    // comes from the ragdoll.
    const Vector3 place = deadBird->Get<SkeletonRagdoll>()->RootRigidbody()->Position();
    Level::OnCoinsFound(currentGold);
    EffectsManager::ShowAt(birdMeatEffectBlueprint.GetAsset(), place);
    Sounds::Play("weapon_ground_soft", {.place = place});
    // Comes last because it destroys the object whose data the lines above use.
    Remove();
}

// --- Power-ups

void PowerUp::Init(const Ref<LevelBirdsHunt>& newLevel) {
    // The base class may set up the look of the chosen kind, so the look for the power-up's type
    // has to be set after it.
    FlyingObject::Init(newLevel);
    TypePowerUp = Random().Number() > 0.5f ? PowerUpType::Gold : PowerUpType::Time;
    Puppet()->SetUp("props/PowerUp" + ToText(TypePowerUp), "", "");
    Puppet()->Play(0, "fly", true);
    currentTimeAdd = Random().Number(timeAddMin, timeAddMax);
}

void PowerUp::UpdateObject(float deltaTime) {
    // Keeps flyTime within one period. Unlike a bird, a power-up keeps its first period and
    // amplitude for the whole flight.
    flyTime = std::fmod(flyTime + deltaTime, currentPeriod);
    FlyingObject::UpdateObject(deltaTime);
    // The call above may have removed the power-up at the edge; the trail then gets false for
    // isFlying.
    if (Ref<TrailVertex> trail = Object().GetBelow<TrailVertex>()) trail->UpdateTrail(deltaTime, isFlying);
}

void PowerUp::OnTriggerBegin(const Contact& contact) {
    Ref<WeaponGeneral> weapon = contact.other->Object().GetAbove<WeaponGeneral>();
    if (weapon && weapon->IsActive()) DamageApplied(FlyingObjectDamageType::None, Vector2(0));
}

void PowerUp::DamageApplied(FlyingObjectDamageType, Vector2) {
    // Remove clears isFlying, so a weapon that both collides and sets off the trigger gets one
    // reward.
    if (!isFlying) return;
    if (TypePowerUp == PowerUpType::Time) {
        level->Timer()->AddTime(currentTimeAdd);
        Sounds::PlayAudioWithKey("reward_received");
        EffectsManager::ShowAt(destroyTimeEffectBlueprint.GetAsset(), Position());
    } else {
        Level::OnCoinsFound(currentGold);
        Sounds::PlayAudioWithKey("coins_power_up_destroy");
        EffectsManager::ShowAt(destroyGoldEffectBlueprint.GetAsset(), Position());
    }
    Remove();
}

// --- The hunt

void LevelBirdsHunt::Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) {
    LevelForPoints::Init(spawner, controller);
    StartRoutine(PlayOpening());
}

// The thrower stands in the middle of the location, with sky on both sides.
Vector3 LevelBirdsHunt::LeftArcherPosition() {
    constexpr float ASIDE = 300;
    return location->GetCharacterPositionForRange(-ASIDE, ASIDE);
}

// The thrower cheers, the camera zooms out to show the sky, and a countdown follows.
Routine LevelBirdsHunt::PlayOpening() {
    constexpr float GREETING = 3, ZOOM_SECONDS = 1, UNTIL_CLOCK = 2;
    Ref<Character> shooter = teams.ActiveCharacter();
    shooter->PlayRandomizedWinAnimation();
    camera.NavigateToCharacter(shooter, 0);
    CameraController->SetOrthographicSize(cameraSettings.minOrthoGraphicSizeResults, 0);
    // A tap clears isOpening through TapFlyingWeapons and ends the wait early. Otherwise it lasts
    // 3 seconds, and the next line clears the flag so that later taps reach the weapons.
    for (float t = 0; t < GREETING && isOpening; t += Clock::DeltaTime()) co_await NextFrame();
    isOpening = false;

    ZoomOut(ZOOM_SECONDS);
    if (director) co_await director->CountDown();
    StartRoutine(SpawnBirds());
    StartRoutine(SpawnRush());
    StartRoutine(SpawnPowerUps());
    NextTurn(false);
    // The first birds are on their way for 2 seconds before the clock starts to run.
    co_await Seconds(UNTIL_CLOCK);
    isTimeCounting = true;
}

// After the offer to open the mystery box, the hunt resumes with a new countdown.
Routine LevelBirdsHunt::AfterOffer() {
    GameTime::SetIsPaused(true);  // the countdown resumes the game
    if (director) co_await director->CountDown();
}

// While the thrower greets the audience, a tap only cuts that short.
void LevelBirdsHunt::TapFlyingWeapons() {
    if (!std::exchange(isOpening, false)) LevelForPoints::TapFlyingWeapons();
}

template <class T>
Ref<T> LevelBirdsHunt::CreateFlyingObject(LevelObjectType type, const Ref<SceneObject>& parent) {
    Ref<T> made = ObjectsSpawner->CreateObject(type).As<T>();
    made->Object().SetParent(parent);
    // Init sets position and scale, so it follows the change of parent. It also needs the level's
    // first character, whose position is the centre of the flight.
    made->Init(this);
    flyObjects.push_back(made);
    return made;
}

// Falling birds and power-ups don't count, so the next wave waits neither for BecomeMeat nor for a
// power-up to pass. Birds of a rush do count.
bool LevelBirdsHunt::IsAnyBirdFlying() const {
    return std::any_of(flyObjects.begin(), flyObjects.end(),
                       [](const auto& one) { return one && one->IsFlying() && one.template As<Bird>(); });
}

Routine LevelBirdsHunt::SpawnBirds() {
    constexpr int WAVES_UNTIL_BOX = 2;
    constexpr float BOX_ASIDE = 560;
    while (!IsLevelFinished) {
        const WaveParametrs& wave = waves[std::size_t(currentWave)];
        // The upper bound of Integer is left out, hence the + 1: counts of 1 to 2 call Integer(1,
        // 3) and give 1 or 2.
        for (int left = Random().Integer(wave.birdsCountMin, wave.birdsCountMax + 1); left > 0; --left) {
            CreateFlyingObject<Bird>(LevelObjectType::Bird, birdsParent);
            co_await Seconds(Random().Number(wave.birdsDelayMin, wave.birdsDelayMax));
        }
        while (IsAnyBirdFlying()) co_await NextFrame();
        if (++wavesCount == WAVES_UNTIL_BOX) DropBox(teams.CharacterFirst()->Position().x + BOX_ASIDE);
        // The last entry of waves repeats: three entries are used as 0, 1, 2, 2 and so on.
        // wavesCount keeps rising, so birds still get faster up to their limit. waves must have at
        // least one entry.
        currentWave = std::min(currentWave + 1, int(waves.size()) - 1);
    }
}

// When the time is nearly up, many birds come at once: a chance to win time back.
Routine LevelBirdsHunt::SpawnRush() {
    constexpr float BETWEEN = 0.25f;
    while (!IsLevelFinished) {
        // The test of isTimeCounting keeps a rush from starting before the clock does.
        co_await Until([this] { return isTimeCounting && Timer()->Time() < secondsOfRush; });
        Sounds::PlayAudioWithKey("crowd_glee");
        for (int left = birdsOfRush; left > 0 && !IsLevelFinished; --left) {
            CreateFlyingObject<Bird>(LevelObjectType::Bird, birdsParent);
            co_await Seconds(BETWEEN);
        }
        // A new rush needs the time to recover first. With secondsOfRush 8, one starts below 8
        // seconds, and the next can come only after the clock has been above 16 and has fallen
        // below 8 again.
        co_await Until([this] { return Timer()->Time() > 2 * secondsOfRush; });
    }
}

Routine LevelBirdsHunt::SpawnPowerUps() {
    co_await Seconds(Random().Number(timeNextWaveMin, timeNextWaveMax));
    while (!IsLevelFinished) {
        // Read anew each time, so the pauses follow the wave that the birds have reached.
        const WaveParametrs& wave = waves[std::size_t(currentWave)];
        co_await Seconds(Random().Number(wave.timeSpawnPowerUpMin, wave.timeSpawnPowerUpMax));
        CreateFlyingObject<PowerUp>(LevelObjectType::PowerUp, powerUpParent);
    }
}

void LevelBirdsHunt::UpdateLevel(float deltaTime) {
    LevelForPoints::UpdateLevel(deltaTime);
    // Walks a copy, so that objects can be added to flyObjects meanwhile. Those removed are erased
    // only after the loop, in one go.
    for (const Ref<FlyingObject>& one : std::vector(flyObjects))
        if (one) one->UpdateObject(deltaTime);
    for (const Ref<FlyingObject>& one : std::exchange(removedFlyObjects, {})) std::erase(flyObjects, one);
    if (isTimeCounting) Timer()->UpdateTimer(deltaTime, *this);
}

void LevelBirdsHunt::Explode(const ExplosionInfo& explosionInfo) {
    LevelForPoints::Explode(explosionInfo);
    // ApplyExlosionForce turns the blast into fire damage with an upward direction, so it scores
    // like any other hit.
    for (const Ref<FlyingObject>& one : std::vector(flyObjects))
        if (one && one->IsAffectedInRadius(explosionInfo.position, explosionInfo.radius))
            one->ApplyExlosionForce(explosionInfo);
}

void LevelBirdsHunt::ApplyPeriodicalDamage(const PeriodicalDamageInfo& damageInfo, bool) {
    using Kind = FlyingObjectDamageType;
    // Damage of other types still brings a bird down, but without a fire or shock animation.
    const Kind kind = damageInfo.type == PeriodicalDamageType::Fire          ? Kind::Fire
                      : damageInfo.type == PeriodicalDamageType::Electricity ? Kind::Electricity
                                                                             : Kind::None;
    for (const Ref<FlyingObject>& one : std::vector(flyObjects))
        if (one && one->IsAffectedInRadius(damageInfo.position, damageInfo.radius))
            one->DamageApplied(kind, Vector2(0));
}

void LevelBirdsHunt::TimeIsOver() {
    // Stops UpdateLevel from running the clock, so time won by a late hit can't start it again.
    // SpawnRush also waits on this flag and starts no further rush.
    isTimeCounting = false;
    CloseShow(IsNewRecord());
}
