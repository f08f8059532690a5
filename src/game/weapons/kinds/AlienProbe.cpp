/*
 * Flies a saucer that is thrown like other weapons until a tap switches off its gravity and levels
 * its flight. From then on UpdateWeapon drives it: first a delay in which the speed changes from
 * glideSpeed to cruiseSpeed, then pauses and bursts in turn. These phases share currentActionTime,
 * so each change of phase sets it back to 0. During a burst the ray is stretched down to the floor
 * and burns the fighters under it. After the last burst SetIsShooting gives the saucer back to
 * gravity.
 */
#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterDamageHandler.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/CameraController.h"
#include "game/world/EffectType.h"
#include "game/world/EffectsManager.h"
#include "game/world/Location.h"
#include "sound/Sounds.h"

// A flying saucer. After a tap, it flies on horizontally and fires several bursts of a ray at fighters below.
class WeaponAlienProbe : public WeaponGeneral {
public:
    FIELDS(WeaponAlienProbe, WeaponGeneral, activationDelay, activatedSpeed, shotDuration, shotsDelay,
           rayDamage, rayScaler, maxShotsCount, fireDuration, upperEffectType, bottomEffectType,
           periodicalDamageType)
    void Shoot() override;
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void OnTapActivation() override;
    void UpdateWeapon(float deltaTime) override;
    void OnEnable() override;

private:
    void SetIsShooting(bool shooting);
    Vector3 RayStart() const;
    float RayLength() const;
    void BurnAllBelow(float deltaTime);
    void Burn(const Ref<CharacterBase>& character, float deltaTime);

    float activationDelay = 0, activatedSpeed = 0;
    float shotDuration = 0, shotsDelay = 0;  // seconds of a burst, and between bursts
    float rayDamage = 0;                     // per second
    Ref<SceneObject> rayScaler;
    int maxShotsCount = 5, curShotsCount = 0;
    float fireDuration = 3;
    EffectType upperEffectType = EffectType::None, bottomEffectType = EffectType::None;
    PeriodicalDamageType periodicalDamageType = PeriodicalDamageType::None;

    bool isShooting = false, isPreActivatedDelay = false;
    float currentActionTime = 0, curDelayBetweenPeriodicalDamage = 0;
    float glideSpeed = 0, cruiseSpeed = 0;         // horizontal: at the tap, and after activationDelay
    std::vector<Ref<Collider>> affectedColliders;  // each part burns once
    Ref<SceneObject> upperEffect, bottomEffect;
};

REGISTER(WeaponAlienProbe)

void WeaponAlienProbe::OnEnable() {
    WeaponGeneral::OnEnable();
    Ref<EffectsManager> effects = EffectsManager::Instance();
    // The effects hang below the saucer and stay hidden until a burst shows them.
    auto make = [&](EffectType type) {
        Ref<SceneObject> effect = effects->CreateEffect(type, &Object());
        if (effect) effect->SetActive(false);
        return effect;
    };
    // Enabling may happen more than once. The effects are made the first time and then reused,
    // while the list of burnt parts and the count start afresh.
    if (!upperEffect) upperEffect = make(upperEffectType);
    if (!bottomEffect) bottomEffect = make(bottomEffectType);
    if (upperEffect) upperEffect->SetLocalPosition(RayStart());
    affectedColliders.clear();
    isShooting = true;  // makes SetIsShooting(false) take effect
    SetIsShooting(false);
    // Must follow SetIsShooting(false), which counts a finished burst. Otherwise the count would
    // start at 1, and of 5 bursts only 4 would be fired.
    curShotsCount = 0;
}

void WeaponAlienProbe::Shoot() {
    // Levels the saucer before the throw, because the ray and its lower effect are placed straight
    // down in local coordinates.
    Object().SetAngle(0);
    WeaponGeneral::Shoot();
}

void WeaponAlienProbe::OnTapActivation() {
    constexpr float SLOWEST = 10;
    CachedRigidbody()->SetUseGravity(false);
    glideSpeed = velocity.x;
    // Only the horizontal share of the direction counts: a velocity of (30, 40) gives 0.6, and
    // with activatedSpeed 500 a speed of 300.
    const float speed = Normalized(velocity).x * activatedSpeed;
    // A steep throw would leave the saucer nearly standing still, so it gets at least 10 in its
    // own direction. Straight up counts as to the right.
    cruiseSpeed = speed >= 0 ? std::max(speed, SLOWEST) : std::min(speed, -SLOWEST);
    currentActionTime = 0;
    isPreActivatedDelay = true;
}

void WeaponAlienProbe::UpdateWeapon(float deltaTime) {
    if (isPreActivatedDelay && IsActive()) {
        // The time in seconds is the blend factor: from 100 to 300, after 0.5 seconds, it is 200.
        // The vertical speed is held at 0.
        SetFlightVelocity({Lerp(glideSpeed, cruiseSpeed, currentActionTime), 0, 0});
        currentActionTime += deltaTime;
        if (currentActionTime >= activationDelay) {
            currentActionTime = 0;
            isPreActivatedDelay = false;
            // Sets the exact cruising speed, whatever the blend had reached.
            SetFlightVelocity({cruiseSpeed, 0, 0});
        }
        // The base update is left out during the delay, but activations must still go on.
        return UpdateActivations(deltaTime);
    }
    WeaponGeneral::UpdateWeapon(deltaTime);
    // Checked after the base update, because that may have switched the weapon off. Before the tap
    // nothing below runs.
    if (!IsActive() || !isActivated) return;
    currentActionTime += deltaTime;
    if (isShooting) {
        constexpr float DRAWN_LENGTH = 100;
        // Measured anew in each step, since the floor below may rise or fall as the saucer moves
        // on. A length of 250 gives a scale of 2.5.
        const float length = RayLength();
        if (rayScaler) rayScaler->SetLocalScale({1, length / DRAWN_LENGTH, 1});
        if (bottomEffect) bottomEffect->SetLocalPosition(RayStart() - Vector3(0, length, 0));
        // Comes before the check of the time, so the last step of a burst burns too.
        BurnAllBelow(deltaTime);
        if (currentActionTime >= shotDuration) SetIsShooting(false);
    } else if (currentActionTime >= shotsDelay) {
        SetIsShooting(true);
        level->CameraController->ApplyShakeWithDuration(0.1f, 5);
    }
}

void WeaponAlienProbe::SetIsShooting(bool shooting) {
    // Without a real change nothing happens, so a repeated call neither restarts the timer nor
    // counts a burst twice.
    if (std::exchange(isShooting, shooting) == shooting) return;
    currentActionTime = 0;
    for (const Ref<SceneObject>& effect : {upperEffect, bottomEffect})
        if (effect) effect->SetActive(shooting);
    if (shooting) return Sounds::PlayAudioWithKey("alien_probe_shot");
    if (rayScaler) rayScaler->SetLocalScale({1, 0, 1});
    // Bursts are counted when they end, so the saucer falls only after the last one is complete.
    if (++curShotsCount != maxShotsCount) return;
    CachedRigidbody()->SetUseGravity(true);
    RemoveAllActivations();
    Sounds::StopAudioWithKey(activationFlyingSound, 1);
}

// Where the ray starts, below the saucer's centre, in local coordinates.
Vector3 WeaponAlienProbe::RayStart() const {
    return rayScaler ? rayScaler->LocalPosition() : Vector3(0);
}

float WeaponAlienProbe::RayLength() const {
    const Vector3 start = Object().PointToWorld(RayStart());
    return std::abs(start.y - level->Location()->GetPositionOnFloor(start.x).y);
}

void WeaponAlienProbe::BurnAllBelow(float deltaTime) {
    for (const Ref<Character>& character : level->AliveTargets())
        if (!character->CanDodge) Burn(character, deltaTime);
}

void WeaponAlienProbe::Burn(const Ref<CharacterBase>& character, float deltaTime) {
    constexpr float HALF_WIDTH = 50, SECONDS_BETWEEN_PARTS = 0.1f, FAR_DOWN = 10000;
    const Vector3 start = Object().PointToWorld(RayStart());
    // Measured from the fighter's position, not his outline, so an outstretched arm under the ray
    // isn't enough.
    if (std::abs(character->Position().x - start.x) >= HALF_WIDTH) return;
    PeriodicalDamageInfo burning;
    burning.weaponType = weaponType;
    // Scaled by the step's length, so the total doesn't depend on the step rate: 60 per second and
    // a step of 0.02 give 1.2.
    burning.damage = rayDamage * deltaTime;
    burning.duration = fireDuration;
    burning.type = periodicalDamageType;
    character->ApplyPeriodicalDamage(burning);

    // The damage above is applied in every step; this countdown only spaces out the marking of
    // body parts. It is shared by all fighters under the ray.
    curDelayBetweenPeriodicalDamage -= deltaTime;
    if (curDelayBetweenPeriodicalDamage > 0) return;
    CastFilter parts;
    // Accepts just this fighter's colliders, without those of the "CharacterParts" layer.
    parts.accept = [&, ragdoll = Physics::Layer("CharacterParts")](Collider& collider) {
        return collider.Object().IsBelow(character->Object()) && collider.Object().Layer() != ragdoll;
    };
    const std::vector<CastHit> crossed = Physics::RayAll(start, {0, -1}, FAR_DOWN, parts);
    // If the ray crosses no part, there is no wait and the next step tries again.
    if (!crossed.empty()) curDelayBetweenPeriodicalDamage = SECONDS_BETWEEN_PARTS;
    for (const CastHit& hit : crossed) {
        if (std::find(affectedColliders.begin(), affectedColliders.end(), hit.collider) !=
            affectedColliders.end())
            continue;
        // The list is kept across bursts until OnEnable clears it, so later bursts add only parts
        // that haven't been crossed yet.
        affectedColliders.push_back(hit.collider);
        if (Ref<CharacterDamageHandler> handler = character->DamageHandler())
            handler->AddDamage(burning, hit.collider);
    }
}

Ref<ICollidable> WeaponAlienProbe::Collided(CollisionInfo& info) {
    Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
    // Breaks up only after the base class has dealt with the hit, so the damage is done first.
    // Other receivers, such as power-ups, leave the saucer whole.
    if (receiver.As<Character>() || IsGround(receiver) || IsBird(receiver)) BreakUp();
    return receiver;
}
