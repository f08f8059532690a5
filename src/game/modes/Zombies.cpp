/*
 * Runs a show in which a small team stands in the middle and shoots waves of zombies. The
 * PlayWaves routine is the main thread of control: it spawns the units of each wave and moves on
 * once none is alive, while UpdateLevel advances the timers every frame and starts the air strike
 * when a wave drags on. Zombies report their kills and attacks through static events, whose
 * handlers score, blow things up or kill fighters. OnCharacterDead stops PlayWaves when the whole
 * team is down and hands over to Lose, and Revive starts PlayWaves again. These paths share
 * waveIndex, allZombies, isAirStrikePending and the handle playing, which also tells whether the
 * show is already lost.
 */
#include "game/modes/Zombies.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "game/IGameScreen.h"
#include "game/characters/Footwork.h"
#include "game/characters/MaskManager.h"
#include "game/fatalities/FatalityManager.h"
#include "game/match/ArrowDragger.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/CameraController.h"
#include "game/world/EffectsManager.h"
#include "game/world/Location.h"
#include "services/ads/CustomAdvertisingManager.h"
#include "sound/Sounds.h"

REGISTER(LevelZombies)

void LevelZombies::OnEnable() {
    LevelForPoints::OnEnable();
    // Both events are static members of Zombie, so subscribing once covers zombies that are
    // spawned later.
    Subscribe(Zombie::OnZombieKilled, &LevelZombies::Zombie_OnZombieKilled);
    Subscribe(Zombie::OnZombieApproachedPlayer, &LevelZombies::Zombie_OnZombieApproachedPlayer);
}

void LevelZombies::Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) {
    LevelForPoints::Init(spawner, controller);
    CameraController->SetPosition(teams.GetOriginPosition(true) + cameraSettings.characterOffset);
    CameraController->SetOrthographicSize(cameraSettings.minOrthoGraphicSizeResults, 0);
    // Taken before anyone can fall. The order is that of teams.ActiveCharacters(), because
    // TakePlaces pairs the two by index.
    for (const Ref<Character>& one : teams.ActiveCharacters()) places.push_back(one->Position().x);
    StartRoutine(PlayOpening());
}

// The team stands in the middle, as zombies come from both sides.
Vector3 LevelZombies::LeftArcherPosition() {
    return location->GetPositionOnFloor(0);
}

// --- Waves

Routine LevelZombies::PlayOpening() {
    constexpr float UNTIL_START = 1, ZOOM_SECONDS = 1;
    co_await Seconds(UNTIL_START);
    ZoomOut(ZOOM_SECONDS);
    co_await Seconds(ZOOM_SECONDS);
    NextTurn(false);
    // The handle is kept so that OnCharacterDead can stop the waves and see whether they were
    // still running.
    playing = StartRoutine(PlayWaves());
}

// The loop starts from the member waveIndex instead of 0, so a call after a revival repeats the
// interrupted wave from its first unit, including the wait for the box if it is that wave.
Routine LevelZombies::PlayWaves() {
    constexpr float BOX_ASIDE = 560;
    for (; waveIndex < int(waves.size()); ++waveIndex) {
        const Wave& wave = waves[std::size_t(waveIndex)];
        if (waveIndex == waveOfBox) co_await DropBoxAndWait(teams.GetOriginPosition(true).x + BOX_ASIDE);
        Announce();
        OnWaveStarted(waveIndex);
        // The air strike is timed from here, so wave.timeBeforeWave is part of its countdown. The
        // timer is reset before the flag is set, and no frame passes between the two.
        waveTimer = 0;
        isAirStrikePending = true;
        co_await Seconds(wave.timeBeforeWave);
        for (std::size_t i = 0; i < wave.units.size(); ++i) {
            // The next zombie comes at once when none is left to shoot at.
            const double due = Clock::GameTime() + wave.units[i].timeBeforeUnit;
            while (Clock::GameTime() < due && !AliveTargets().empty()) co_await NextFrame();
            Spawn(wave.units[i]);
            ShowProgress(float(i + 1) / float(wave.units.size()));
        }
        while (!AliveTargets().empty()) co_await NextFrame();
        // Without this, the old waveTimer would be measured against the next wave's times while
        // the box before that wave is awaited.
        isAirStrikePending = false;
    }
    for (const Ref<Character>& survivor : teams.AliveActiveCharacters())
        survivor->PlayRandomizedWinAnimation();
    CloseShow(true);
}

// The strike is due once the wave's planned length has passed. With 3 seconds before the wave,
// units after 0, 2 and 5 seconds and 10 additional seconds, that is 20, so a waveTimer of 5 gives
// 0.25. The first test is needed because waveIndex equals waves.size() after the last wave.
float LevelZombies::CurrentAirStrikeProgress() const {
    if (waveIndex >= int(waves.size())) return 0;
    const Wave& wave = waves[std::size_t(waveIndex)];
    float time = wave.timeBeforeWave + wave.additionalTimeBeforeAirStrike;
    for (const WaveUnitInfo& unit : wave.units) time += unit.timeBeforeUnit;
    return isAirStrikePending && !IsLevelFinished ? std::min(waveTimer / time, 1.f) : 0;
}

void LevelZombies::Announce() {
    constexpr int MOST = 9;
    constexpr float ABOVE = 290;
    // The wave signs must follow ZombiesWave1 without gaps in EffectType, as the wave number is
    // added to it. Waves from index 9 on share the last sign and sound: index 12 gives number 9
    // and "wave_10".
    const int first = int(EffectType::ZombiesWave1), number = std::min(waveIndex, MOST);
    if (Ref<SceneObject> sign =
            EffectsManager::Instance()->CreateEffect(EffectType(first + number), fxsTransform))
        sign->SetPosition(Vector3(CameraController->Position() + Vector2(0, ABOVE), 0));
    Sounds::PlayAudioWithKey("wave_" + ToText(number + 1));
}

// Uses the first blueprint of the unit's type, and throws if the level has none.
void LevelZombies::Spawn(const WaveUnitInfo& unit) {
    for (const Ref<Zombie>& blueprint : zombiesBlueprints)
        if (blueprint->Kind().zombieType == unit.type) {
            Ref<Zombie> zombie = Scene::Instantiate(blueprint, zombiesParent);
            // A new zombie counts as alive at once, since its state isn't Dead, so PlayWaves waits
            // for it even while it is still appearing.
            allZombies.push_back(zombie);
            zombie->stuck.most = drivenIntoWeaponsCacheSize;
            return zombie->Appear(this, unit.appearState);
        }
    throw std::runtime_error("Missing zombie with TYPE : " + ToText(unit.type));
}

// Each wave takes an equal share of the progress bar.
void LevelZombies::ShowProgress(float ofWave) {
    // Counts zombies that have come, not those killed. With 5 waves, half of the units of the wave
    // at index 1 give (0.5 + 1) / 5 = 0.3.
    if (IGameScreen* screen = GameScreen())
        screen->SetZombiesProgressBarValue((ofWave + float(waveIndex)) / float(waves.size()));
}

void LevelZombies::UpdateLevel(float deltaTime) {
    LevelForPoints::UpdateLevel(deltaTime);
    if (!IsLevelFinished) {
        sessionTimer += deltaTime;
        waveTimer += deltaTime;
    }
    constexpr std::size_t MIN_ZOMBIES = 2;  // a single zombie is beaten before the rockets arrive
    // The exchange must stay last: it clears the flag only when all other conditions hold. A
    // strike that is due thus waits until enough zombies are alive, and then starts once per run
    // of the wave.
    if (CurrentAirStrikeProgress() >= 1 && AliveTargets().size() >= MIN_ZOMBIES &&
        !teams.AliveActiveCharacters().empty() && std::exchange(isAirStrikePending, false))
        StartRoutine(AirStrike());
    // While the player isn't aiming, the fighters face the nearest zombie.
    if (ArrowDragger->IsDraggingEnabled() && !ArrowDragger->IsPlayerDragging())
        for (const Ref<Character>& one : teams.AliveActiveCharacters())
            if (Ref<Character> nearest = Teams::Nearest(AliveTargets(), one->Position()))
                one->SetIsFlipped(nearest->Position().x < one->Position().x);
    // The loop below uses its zombies without a null test, so null entries have to go first. It
    // walks over a copy, which stays valid if an update changes allZombies.
    std::erase(allZombies, nullptr);
    for (const Ref<Zombie>& zombie : std::vector(allZombies)) {
        TryRun("body", [&] { zombie->UpdateBody(deltaTime); });
        TryRun("zombie", [&] { zombie->UpdateAnimations(deltaTime); });
    }
}

// --- What the team does to the zombies

void LevelZombies::Zombie_OnZombieKilled(Zombie* zombie, bool isByHead) {
    // No points for zombies that are killed to revive the team.
    if (!teams.AliveActiveCharacters().empty()) IncreaseScore(zombie->Kind().points + isByHead);
    if (isByHead) Sounds::PlayAudioWithKey("headshot");
    constexpr float OUT_OF_VIEW = 1;  // seconds; an exploded zombie is out of view by then
    const float seconds = zombie->IsKamikaze() ? OUT_OF_VIEW
                                               : Random().Number(deadZombieDelayBeforeRemovingMin,
                                                                 deadZombieDelayBeforeRemovingMax);
    // The lambda is handed over uncalled. A coroutine lambda reads its captures from the closure
    // object, not from its own frame, so the closure must outlive the wait; calling a temporary
    // one here would leave the captures dangling.
    StartRoutine([body = Ref(zombie), seconds]() -> Routine {
        co_await Seconds(seconds);
        if (body) Scene::Destroy(&body->Object());
    });
    if (zombie->IsKamikaze()) Burst(*zombie);
}

// An exploding zombie kills all others near it.
void LevelZombies::Burst(const Zombie& kamikaze) {
    constexpr float KAMIKAZE_EXPLOSION_DAMAGE = 100000, SHAKE_SECONDS = 0.5f, SHAKE = 8;
    ExplosionInfo explosion;
    explosion.position = kamikaze.BoyPosition();
    explosion.radius = explosionRange;
    explosion.damage = KAMIKAZE_EXPLOSION_DAMAGE;
    explosion.minForce = 1;
    EffectsManager::ShowAt(explosionEffectBlueprint.GetAsset(), explosion.position);
    Sounds::PlayAudioWithKey("rocket_explosion");
    CameraController->ApplyShakeWithDuration(SHAKE_SECONDS, SHAKE);
    Explode(explosion);
}

// Dead zombies stay in allZombies until their bodies are removed, and entries can be null until
// the next UpdateLevel, hence both tests. The result is a separate list, so callers can loop over
// it while zombies die.
Level::CharacterList LevelZombies::AliveTargets() const {
    CharacterList alive;
    for (const Ref<Zombie>& zombie : allZombies)
        if (zombie && zombie->IsAlive()) alive.push_back(zombie);
    return alive;
}

void LevelZombies::Explode(const ExplosionInfo& explosionInfo) {
    ExplosionInfo blast = explosionInfo;
    int thrown = 0;
    // The list was made before the first hit, so death is tested again: a kamikaze hit here may
    // explode in turn and kill zombies that come later in the list.
    for (const Ref<Character>& zombie : AliveTargets()) {
        if (zombie->IsDead() || !zombie->IsAffectedInRadius(blast.position, blast.radius)) continue;
        // Only zombies within the radius are counted. With a limit of 2, the first two see 0 and 1
        // and are thrown; the third sees 2, which sets the flag for it and the rest. A flag
        // already set by the caller stays set.
        blast.shouldntApplyRagdoll |= thrown++ >= zombiesWithRagdollAfterExplosion;
        zombie->ApplyExplosionForce(blast);
    }
}

void LevelZombies::ApplyPeriodicalDamage(const PeriodicalDamageInfo& damageInfo, bool) {
    for (const Ref<Character>& zombie : AliveTargets()) ApplyPeriodicalDamageToCharacter(zombie, damageInfo);
}

// Also triggers weapons from earlier throws, and emitted weapons.
void LevelZombies::TapFlyingWeapons() {
    // The braces copy both lists, so the loops stay valid if a tapped weapon emits others or is
    // removed. Weapons emitted by this tap aren't tapped themselves.
    for (const WeaponsInPlay::WeaponList& list : {inPlay.Weapons, inPlay.EmittedWeapons})
        for (const Ref<WeaponGeneral>& weapon : list)
            if (weapon && weapon->IsActive()) weapon->Activate(WeaponActivationType::Tap);
}

// --- What the zombies do to the team

Ref<CharacterBase> LevelZombies::GetClosestCharacter(Vector3 point) const {
    return Teams::Nearest(teams.AliveActiveCharacters(), point);
}

void LevelZombies::Zombie_OnZombieApproachedPlayer(Zombie* killer, CharacterBase* victim) {
    constexpr int BEFORE = 50;
    Ref<Character> eaten = Ref<CharacterBase>(victim).As<Character>();
    if (!eaten || IsLevelFinished) return;
    killer->SkeletonAnimation()->SetOrder(eaten->SkeletonAnimation()->Order() + BEFORE);
    // Only weapons not yet shot are taken away; those already in flight can still hit.
    for (const Ref<WeaponGeneral>& weapon : inPlay.GetWeapons(eaten))
        if (weapon && !weapon->IsShooted) inPlay.RemoveWeapon(weapon);
    eaten->StopAimAnimation();
    // Must come before the checks below, which look for living fighters and have to leave this one
    // out.
    eaten->ForceHealth(0);
    eaten->SetIsFlipped(killer->Position().x < eaten->Position().x);
    if (teams.AliveActiveCharacters().empty()) ArrowDragger->CancelTouch();
    // Only the last fighter gets a finishing scene, and only if the team can't be revived. The others' deaths
    // must not take the camera away from those who still fight.
    if (!CanRevive() && teams.AliveActiveCharacters().empty())
        FinishOff(*eaten, killer->IsKamikaze() ? WeaponType::ZombieKamikaze : WeaponType::Arrow);
    else if (killer->IsKamikaze())
        BlowUpVictim(*eaten, *killer);
    else
        eaten->KillFinishHimCharacter("eaten");
    // If other fighters live, this kill scores like any other. If the kamikaze took the last one,
    // Zombie_OnZombieKilled adds no points.
    if (killer->IsKamikaze()) killer->KillZombie();
}

// Builds the collision that StartFatality takes by hand, as if something had struck the victim's
// head from above. The weapon type passed in stands for the kind of death, so a plain bite counts
// as an arrow.
void LevelZombies::FinishOff(Character& victim, WeaponType by) {
    CollisionInfo bite;
    bite.otherCollider = victim.HeadCollider();
    bite.boneName = bite.otherCollider->Name();
    bite.position = victim.HeadCollider()->Position();
    bite.direction = {0, -1, 0};
    bite.fatality = by;
    bite.fatalityActvationType = FatalityActivationType::AnyType;
    victim.FatalityManager()->StartFatality(bite);
}

// Leaves only the victim's bones, boots and head.
void LevelZombies::BlowUpVictim(Character& victim, const Zombie& kamikaze) {
    constexpr float FORCE = 3e6f;
    const Ref<MaskManager> masks = victim.MasksManager();
    // A victim without masks gives an empty list. The conditional yields a copy, so damaging a
    // part can't disturb the loop.
    for (const Ref<MaskBase>& part : masks ? masks->CurrentMasks() : std::vector<Ref<MaskBase>>())
        if (part->SlotName() != "head" && !part->SlotName().starts_with("shin"))
            masks->SetAttachmentToDamaged(part->SlotName());
    // The victim is blown up directly, because Explode in this class reaches only zombies.
    ExplosionInfo blast;
    blast.position = kamikaze.Position();
    blast.force = FORCE;
    victim.BlowUp(blast);
}

void LevelZombies::OnCharacterDead(const Ref<Character>& character) {
    LevelForPoints::OnCharacterDead(character);
    teams.UpdateCenterCharacters();
    // The routine has also ended after the last wave, so a fighter who dies then doesn't turn the
    // win into a defeat.
    const bool isLost = !playing.IsRunning();  // already lost: two fighters may die at once
    // Fighters take different times to die. The show is lost once each of them is dead, or hidden during a
    // teammate's finishing scene.
    const CharacterList team = teams.ActiveCharacters();
    const bool areAllDown = std::all_of(team.begin(), team.end(), [this](const auto& one) {
        return teams.IsDeadBody(one) ||
               (!one->Object().IsActive() && !one->FatalityManager()->ActiveFatality());
    });
    if (!areAllDown || IsLevelFinished || isLost) return;
    // Stopping the routine leaves waveIndex as it is, which lets Revive repeat the same wave.
    playing.Stop();
    turns.Stop();
    StartRoutine(Lose(character));
}

Routine LevelZombies::Lose(Ref<Character> last) {
    constexpr float UNTIL_OFFER = 2.5f;
    ArrowDragger->CancelTouch();
    ArrowDragger->SetIsDraggingEnabled(false);
    ShowZombality(*last);
    co_await Seconds(UNTIL_OFFER);
    if (director) co_await director->OfferZombieRevive(*this);
    // A revival isn't reported by a return value. Living fighters show that Revive was called
    // during the offer and that the waves are running again.
    if (!teams.AliveActiveCharacters().empty()) co_return;
    Finish(false);
    EndLevel(teams.ActiveCharacter());  // without a closing scene: the defeat has been shown
}

// Also asked when a zombie reaches a fighter, to choose the death scene, so the answer matters
// before any offer is made.
bool LevelZombies::CanRevive() const {
    return !isRevivalUsed && CustomAdvertisingManager::CanShowVideo();
}

void LevelZombies::Revive() {
    if (std::exchange(isRevivalUsed, true)) return;
    // Done while the team is still dead, so that these kills score nothing, and before PlayWaves
    // restarts, so that the wave begins without old zombies.
    KillAllZombies();
    teams.deadCharacters.clear();
    for (const Ref<Character>& one : teams.ActiveCharacters()) {
        one->ForceHealth(one->InitialHealth());
        one->SetIsKnockoutSoundPlayed(false);
        one->GetUp();
    }
    teams.UpdateCenterCharacters();
    // The new handle makes the show count as running again; otherwise OnCharacterDead would take
    // the next defeat for one already handled.
    playing = StartRoutine(PlayWaves());
    StartRoutine(TakePlaces());
}

// After a revival, sends fighters who have fallen over each other back to their places.
Routine LevelZombies::TakePlaces() {
    // NextTurn therefore comes 1.9 seconds after the revival, when the fighters have had time to
    // rise and walk back. The wave's own waiting time runs meanwhile.
    constexpr float UNTIL_UP = 1, UNTIL_THERE = 0.9f;
    co_await Seconds(UNTIL_UP);
    for (std::size_t i = 0; i < places.size(); ++i)
        if (const Ref<Character>& one = teams.ActiveCharacters()[i]) one->Get<Footwork>()->MoveTo(places[i]);
    co_await Seconds(UNTIL_THERE);
    NextTurn(false);
}

void LevelZombies::KillAllZombies() {
    // KillZombie can set off the handlers above, including a kamikaze's burst, so the loop walks
    // over a copy.
    for (const Ref<Zombie>& zombie : std::vector(allZombies))
        if (zombie) zombie->KillZombie();
}

void LevelZombies::ShowZombality(Character& victim) {
    constexpr float SHAKE_SECONDS = 0.6f, SHAKE = 12, ZOOM_SECONDS = 0.4f;
    // The delay is 0 because the sign appears right away.
    OnZombalityShowed(0, &victim);
    ZoomOut(ZOOM_SECONDS);
    if (Ref<SceneObject> sign =
            EffectsManager::Instance()->CreateEffect(EffectType::ZombalityLandscape, fxsTransform))
        sign->SetPosition(Vector3(CameraController->Position() + Vector2(0, -40), 0));
    Sounds::PlayAudioWithKey("brutality_sign");
    CameraController->ApplyShakeWithDuration(SHAKE_SECONDS, SHAKE);
}

// --- The air strike

Routine LevelZombies::AirStrike() {
    // The plane starts 1800 to the left of the team and covers 3600 in 2.25 seconds. It is above
    // the team after 1.125 seconds, just before the first rocket is launched at 1.2.
    constexpr float UNTIL_ROCKETS = 1.2f, BETWEEN = 0.1f, PLANE_SPEED = 1600, PLANE_HEIGHT = 820,
                    PLANE_FROM = 1800;
    OnAirStrikeReady();
    Sounds::PlayAudioWithKey("air_strike_plane");
    const float player = teams.GetOriginPosition(true).x;
    const Ref<SceneObject> plane = Scene::Instantiate(planeBlueprint, fxsTransform);
    // Flies in a routine of its own, so that the rockets can start while the plane is still
    // crossing.
    StartRoutine([plane, from = player - PLANE_FROM]() -> Routine {
        for (float way = 0; plane && way < 2 * PLANE_FROM; way += PLANE_SPEED * Clock::DeltaTime()) {
            plane->SetPosition({from + way, PLANE_HEIGHT, 0});
            co_await NextFrame();
        }
        if (plane) Scene::Destroy(plane);
    });
    co_await Seconds(UNTIL_ROCKETS);

    // The rockets fall on both sides of the team alternately, from near to far.
    const float aside = rocketStartHeight * std::tan(ToRadians(rocketStartAngle - 270));
    // With 15 rockets between 200 and 3000 the spacing is 2800 / 14 = 200. A single rocket would
    // divide by zero, so it gets 0 and falls at the minimum distance.
    const float spacing =
        rocketsCount > 1 ? (maxDistanceToCharacter - minDistanceToCharacter) / float(rocketsCount - 1) : 0;
    // rocketsCount is per side: 15 means 30 rockets, one every 0.05 seconds. Their flights
    // overlap, as FlyRocket is started without being awaited.
    for (int i = 0; i < rocketsCount; ++i)
        for (float side : {1.f, -1.f}) {
            const float x = player + side * (minDistanceToCharacter + spacing * float(i));
            StartRoutine(FlyRocket({x - aside, rocketStartHeight, 0}));
            co_await Seconds(BETWEEN / 2);
        }
}

Routine LevelZombies::FlyRocket(Vector3 from) {
    constexpr float SHAKE_SECONDS = 0.5f, SHAKE = 5;
    Sounds::PlaySingleAudioWithKey("rocket_activation");  // one sound for all rockets
    Ref<SceneObject> rocket = Scene::Instantiate(rocketBlueprint, fxsTransform);
    rocket->SetLocalAngle(rocketStartAngle);
    const Vector3 velocity(Direction(rocketStartAngle) * rocketStartSpeed, 0);
    for (Vector3 place = from; place.y > location->GetPositionOnFloor(place.x).y;
         place += velocity * Clock::DeltaTime()) {
        rocket->SetPosition(place);
        co_await NextFrame();
    }
    // The loop ends before it shows a position at or below the floor, so the rocket is still
    // slightly above it. Only its x is used, and the blast is set on the floor there.
    const Vector3 place = location->GetPositionOnFloor(rocket->Position().x);
    Scene::Destroy(rocket);
    EffectsManager::ShowAt(Resources::Blueprint("effects/Explosion"), place);
    Sounds::PlayAudioWithKey("rocket_explosion");
    CameraController->ApplyShakeWithDuration(SHAKE_SECONDS, SHAKE);
    // Only the horizontal distance counts, so zombies in the air are hit too, whatever their
    // health. The comparison is strict: a rocketRadius of 0 hits none. The team isn't touched.
    for (const Ref<Zombie>& zombie : std::vector(allZombies))
        if (zombie && std::abs(zombie->Position().x - place.x) < rocketRadius) zombie->KillZombie();
}
