#include "game/modes/Zombies.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "game/match/IGameScreen.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/CameraController.h"
#include "game/world/EffectsManager.h"
#include "game/world/Location.h"
#include "sound/AudioManager.h"

REGISTER(LevelZombies)

void LevelZombies::OnEnable() {
    LevelForPoints::OnEnable();
    Hear(Zombie::OnZombieKilled, &LevelZombies::Zombie_OnZombieKilled);
    Hear(Zombie::OnZombieApproachedPlayer, &LevelZombies::Zombie_OnZombieApproachedPlayer);
}

void LevelZombies::Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) {
    LevelForPoints::Init(spawner, controller);
    CameraController->SetPosition(GetOriginPosition(true) + cameraSettings.characterOffset);
    CameraController->SetOrthographicSize(cameraSettings.minOrthoGraphicSizeResults, 0);
    StartRoutine(PlayWaves());
}

// In the middle: they come from both sides.
Vector3 LevelZombies::LeftArcherPosition() {
    return location->GetPositionOnFloor(0);
}

// --- Waves

Routine LevelZombies::PlayWaves() {
    constexpr float UNTIL_START = 1, GROWS = 1;
    co_await Seconds(UNTIL_START);
    CameraController->SetOrthographicSize(heightOfPicture / 2, GROWS);
    co_await Seconds(GROWS);
    NextTurn(false);
    for (waveIndex = 0; waveIndex < int(waves.size()); ++waveIndex) {
        const Wave& wave = waves[std::size_t(waveIndex)];
        Announce();
        co_await Seconds(wave.timeBeforeWave);
        for (std::size_t i = 0; i < wave.units.size(); ++i) {
            co_await Seconds(wave.units[i].timeBeforeUnit);
            Spawn(wave.units[i]);
            ShowProgress(float(i + 1) / float(wave.units.size()));
        }
        bool isHelpDue = true;
        const double help = Clock::GameTime() + wave.additionalTimeBeforeAirStrike;
        while (IsAnyZombieAlive()) {
            co_await NextFrame();
            if (IsLevelFinished) co_return;
            if (Clock::GameTime() >= help && std::exchange(isHelpDue, false)) StartRoutine(AirStrike());
        }
    }
    for (const Ref<Character>& survivor : AliveActiveCharacters()) survivor->PlayRandomizedWinAnimation();
    CloseShow();
}

void LevelZombies::Announce() {
    const int first = int(EffectType::ZombiesWave1), most = 9;
    const int number = std::min(waveIndex, most);
    if (Ref<SceneObject> sign =
            EffectsManager::Instance()->CreateEffect(EffectType(first + number), fxsTransform))
        sign->SetPosition(Vector3(CameraController->Position() + Vector2(0, heightOfPicture / 4), 0));
    AudioManager::PlayAudioWithKey("wave_" + ToText(number + 1));
}

void LevelZombies::Spawn(const WaveUnitInfo& unit) {
    for (const Ref<Zombie>& blueprint : zombiesBlueprints)
        if (blueprint->Kind().zombieType == unit.type) {
            Ref<Zombie> zombie = Scene::Instantiate(blueprint, zombiesParent);
            allZombies.push_back(zombie);
            return zombie->Appear(this, unit.appearState);
        }
    throw std::runtime_error("Missing zombie with TYPE : " + ToText(unit.type));
}

// An equal share of the bar for each wave.
void LevelZombies::ShowProgress(float ofWave) {
    if (IGameScreen* screen = GameScreen())
        screen->SetZombiesProgressBarValue((ofWave + float(waveIndex)) / float(waves.size()));
}

bool LevelZombies::IsAnyZombieAlive() const {
    return std::any_of(allZombies.begin(), allZombies.end(),
                       [](const auto& one) { return one && one->IsAlive(); });
}

void LevelZombies::UpdateLevel(float deltaTime) {
    LevelForPoints::UpdateLevel(deltaTime);
    std::erase(allZombies, nullptr);
    for (const Ref<Zombie>& zombie : std::vector(allZombies)) {
        Guarded("body", [&] { zombie->UpdateBody(deltaTime); });
        Guarded("zombie", [&] { zombie->UpdateAnimations(deltaTime); });
    }
}

// --- What the team does to them

void LevelZombies::Zombie_OnZombieKilled(Zombie* zombie, bool isByHead) {
    if (!IsLevelFinished) IncreaseScore(isByHead ? 2 : 1);
    const float seconds = Random().Number(deadZombieDelayBeforeRemovingMin, deadZombieDelayBeforeRemovingMax);
    StartRoutine([](Ref<Zombie> body, float delay) -> Routine {
        co_await Seconds(delay);
        if (body) Scene::Destroy(&body->Object());
    }(zombie, seconds));
}

void LevelZombies::Explode(const ExplosionInfo& explosionInfo) {
    ExplosionInfo blast = explosionInfo;
    int thrown = 0;
    for (const Ref<Zombie>& zombie : std::vector(allZombies)) {
        if (!zombie || !zombie->IsAlive() || !zombie->IsAffectedInRadius(blast.position, blast.radius))
            continue;
        blast.shouldntApplyRagdoll |= thrown++ >= zombiesWithRagdollAfterExplosion;
        zombie->ApplyExplosionForce(blast);
    }
}

void LevelZombies::ApplyPeriodicalDamage(const PeriodicalDamageInfo& damageInfo, bool) {
    for (const Ref<Zombie>& zombie : std::vector(allZombies))
        if (zombie && zombie->IsAlive()) ApplyPeriodicalDamageToCharacter(zombie, damageInfo);
}

void LevelZombies::PullOut(const Ref<WeaponGeneral>& weapon) {
    LevelForPoints::PullOut(weapon);
    for (const Ref<Zombie>& zombie : allZombies)
        if (zombie) zombie->RemoveDriveIntoWeapon(weapon);
}

// --- What they do to the team

Ref<CharacterBase> LevelZombies::GetClosestCharacter(Vector3 point) const {
    Ref<CharacterBase> best;
    float least = INFINITE;
    for (const Ref<Character>& one : AliveActiveCharacters())
        if (const float distance = Distance(one->BodyTransform()->Position(), point); distance < least) {
            least = distance;
            best = one;
        }
    return best;
}

void LevelZombies::Zombie_OnZombieApproachedPlayer(Zombie* killer, CharacterBase* victim) {
    constexpr int BEFORE = 50;
    Ref<Character> eaten = Ref<CharacterBase>(victim).As<Character>();
    if (!eaten || IsLevelFinished) return;
    killer->SkeletonAnimation()->SetOrder(eaten->SkeletonAnimation()->Order() + BEFORE);
    for (const Ref<WeaponGeneral>& weapon : CharacterWeapons.Get(eaten))
        if (weapon && !weapon->IsShooted) RemoveWeapon(weapon);
    eaten->ForceHealth(0);
    eaten->KillFinishHimCharacter();
}

void LevelZombies::OnCharacterDead(const Ref<Character>& character) {
    LevelForPoints::OnCharacterDead(character);
    UpdateCenterCharacters();
    if (!AliveActiveCharacters().empty() || IsLevelFinished) return;
    ShowZombality();
    CloseShow();
}

void LevelZombies::ShowZombality() {
    constexpr float SHAKE_SECONDS = 0.6f, SHAKE = 12;
    if (Ref<SceneObject> sign =
            EffectsManager::Instance()->CreateEffect(EffectType::ZombalityLandscape, fxsTransform))
        sign->SetPosition(Vector3(CameraController->Position() + Vector2(0, -40), 0));
    AudioManager::PlayAudioWithKey("brutality_sign");
    CameraController->ApplyShakeWithDuration(SHAKE_SECONDS, SHAKE);
}

// --- Help from above

Routine LevelZombies::AirStrike() {
    constexpr float UNTIL_ROCKETS = 1.2f, BETWEEN = 0.1f, PLANE_SPEED = 1600, PLANE_HEIGHT = 820,
                    PLANE_FROM = 1800;
    AudioManager::PlayAudioWithKey("air_strike_plane");
    const float player = GetOriginPosition(true).x;
    StartRoutine([](Ref<SceneObject> plane, float from) -> Routine {
        for (float way = 0; plane && way < 2 * PLANE_FROM; way += PLANE_SPEED * Clock::DeltaTime()) {
            plane->SetPosition({from + way, PLANE_HEIGHT, 0});
            co_await NextFrame();
        }
        if (plane) Scene::Destroy(plane);
    }(Scene::Instantiate(planeBlueprint, fxsTransform), player - PLANE_FROM));
    co_await Seconds(UNTIL_ROCKETS);

    // In a row before the team, and one behind it for every one before it.
    const float aside = rocketStartHeight * std::tan(ToRadians(rocketStartAngle - 270));
    const float spacing =
        rocketsCount > 1 ? (maxDistanceToCharacter - minDistanceToCharacter) / float(rocketsCount - 1) : 0;
    for (int i = 0; i < rocketsCount; ++i)
        for (float side : {1.f, -1.f}) {
            const float x = player + side * (minDistanceToCharacter + spacing * float(i));
            StartRoutine(FlyRocket({x - aside, rocketStartHeight, 0}));
            co_await Seconds(BETWEEN / 2);
        }
}

Routine LevelZombies::FlyRocket(Vector3 from) {
    constexpr float SHAKE_SECONDS = 0.5f, SHAKE = 5, EFFECT_SECONDS = 5;
    AudioManager::PlayAudioWithKey("rocket_activation");
    Ref<SceneObject> rocket = Scene::Instantiate(rocketBlueprint, fxsTransform);
    rocket->SetLocalAngle(rocketStartAngle);
    const Vector3 velocity(Direction(rocketStartAngle) * rocketStartSpeed, 0);
    for (Vector3 place = from; place.y > location->GetPositionOnFloor(place.x).y;
         place += velocity * Clock::DeltaTime()) {
        rocket->SetPosition(place);
        co_await NextFrame();
    }
    const Vector3 place = location->GetPositionOnFloor(rocket->Position().x);
    Scene::Destroy(rocket);
    EffectsManager::Instance()->CreateEffect(Resources::Blueprint("effects/Explosion"), fxsTransform, place,
                                             EFFECT_SECONDS, true);
    AudioManager::PlayAudioWithKey("rocket_explosion");
    CameraController->ApplyShakeWithDuration(SHAKE_SECONDS, SHAKE);
    for (const Ref<Zombie>& zombie : std::vector(allZombies))
        if (zombie && std::abs(zombie->Position().x - place.x) < rocketRadius) zombie->KillZombie();
}
