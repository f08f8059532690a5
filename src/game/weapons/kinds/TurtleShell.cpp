/*
 * A shell with two phases: it flies like any cutting weapon until OnHitActivation sets isActivate,
 * and from then on UpdatePhysicalWeapon drives it along the floor at groundSpeed. Triggers find
 * the fighters in its way, who are thrown upwards and then hit through Collided. The roll ends
 * when it has lasted too long or the shell is stuck. The rolling sound runs beside this: ground
 * contact starts it, and slowness, time in the air, disabling or destruction stops it.
 */
#include "game/Match.h"
#include "game/abilities/AbilityType.h"
#include "game/characters/Character.h"
#include "game/weapons/kinds/CuttingWeapon.h"
#include "game/world/Location.h"
#include "sound/Sounds.h"

// After it has hit the ground, it slides along, away from the thrower, and tosses up fighters in its way.
class TurtleShell : public CuttingWeapon {
public:
    FIELDS(TurtleShell, CuttingWeapon, groundSpeed, liftPosition, mainCollider)
    void PrepareBeforeShoot(const Ref<Character>& shootCharacter) override;
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void Disabled(bool forced) override;
    void OnHitActivation() override;
    void UpdateWeapon(float deltaTime) override;
    void OnContactBegin(const Contact& contact) override;
    void OnContactStay(const Contact& contact) override;
    void OnTriggerBegin(const Contact& contact) override;
    void OnDestroy() override;

protected:
    void UpdatePhysicalWeapon(float deltaTime) override;

private:
    void SetIsRollSoundPlaying(bool playing);
    bool CheckStuck(float deltaTime);
    float groundSpeed = 0, liftPosition = 0;
    Ref<Collider> mainCollider;
    // The fighter tossed last, kept so that his other colliders don't toss him again.
    Ref<Character> thrown;
    bool isActivate = false, isRollSoundPlaying = false;
    float direction = 1;  // 1: to the right, -1: to the left
    // Seconds since the last ground contact, x at the last check for being stuck, seconds without
    // enough progress, and seconds since the roll began.
    float timeAboveGround = 0, lastPlace = 0, secondsStuck = 0, secondsRolling = 0;
};

REGISTER(TurtleShell)

void TurtleShell::SetIsRollSoundPlaying(bool playing) {
    // Does nothing if the state stays the same, so callers may repeat the call at every update
    // without restarting the sounds.
    if (std::exchange(isRollSoundPlaying, playing) == playing) return;
    for (const char* sound : {"turtle_shell_ground_roll1", "turtle_shell_ground_roll2",
                              "turtle_shell_ground_roll3", "turtle_shell_ground_hit"}) {
        if (playing)
            Sounds::PlayAudioWithKey(sound);
        else
            Sounds::StopAudioWithKey(sound, 0);
    }
}

void TurtleShell::PrepareBeforeShoot(const Ref<Character>& shootCharacter) {
    CuttingWeapon::PrepareBeforeShoot(shootCharacter);
    // Puts the shell back into its flying phase for the next throw.
    isActivate = false;
    secondsRolling = 0;
}

void TurtleShell::OnContactBegin(const Contact& contact) {
    CuttingWeapon::OnContactBegin(contact);
    // IsActive is asked after the base call, which may have ended the weapon at this contact.
    if (!IsActive() || !contact.other || !contact.other->Object().GetAbove<Ground>(false)) return;
    timeAboveGround = 0;
    SetIsRollSoundPlaying(true);
}

void TurtleShell::OnContactStay(const Contact& contact) {
    constexpr float SLOWEST_ROLL = 20;
    if (!contact.other->Object().GetAbove<Ground>(false)) return;
    timeAboveGround = 0;
    // A slow shell falls silent though it still touches the ground. Only a new contact starts the
    // sound again.
    if (Length(contact.relativeVelocity) < SLOWEST_ROLL) SetIsRollSoundPlaying(false);
}

void TurtleShell::UpdateWeapon(float deltaTime) {
    constexpr float SECONDS_OF_SOUND = 0.2f;
    CuttingWeapon::UpdateWeapon(deltaTime);
    timeAboveGround += deltaTime;
    // Contacts reset the timer, so hops of up to 0.2 seconds don't interrupt the sound.
    if (timeAboveGround > SECONDS_OF_SOUND) SetIsRollSoundPlaying(false);
}

void TurtleShell::OnHitActivation() {
    if (std::exchange(isActivate, true)) return;
    Sounds::PlayAudioWithKey("turtle_shell_activation");  // only once, though it keeps touching the ground
    // A shell at x 400 thrown from x 100 goes right. It also goes right if there is no thrower or
    // both have the same x.
    direction = shootingCharacter && Position().x < shootingCharacter->Position().x ? -1.f : 1.f;
    Object().SetLocalAngle(0);
}

// True if a wall or a body has stopped it.
bool TurtleShell::CheckStuck(float deltaTime) {
    constexpr float LEAST = 0.2f, PATIENCE = 0.6f;  // fraction of groundSpeed; seconds
    const float way = std::abs(Position().x - std::exchange(lastPlace, Position().x));
    // With a groundSpeed of 1000 and a step of 0.02 seconds, a full step is 20 units, and less
    // than 4 counts as stuck. One longer step resets the sum, so the 0.6 seconds must pass without
    // a break.
    secondsStuck = way < LEAST * groundSpeed * deltaTime ? secondsStuck + deltaTime : 0;
    return secondsStuck > PATIENCE;
}

// Once it has hit the ground, it follows the floor.
void TurtleShell::UpdatePhysicalWeapon(float deltaTime) {
    if (!isActivate) return CuttingWeapon::UpdatePhysicalWeapon(deltaTime);
    if (!IsActive()) return;
    constexpr float LONGEST_ROLL = 3;  // seconds; enough to reach the other end of any duel
    secondsRolling += deltaTime;
    if (secondsRolling > LONGEST_ROLL || CheckStuck(deltaTime)) return MakeHarmless();
    Ref<RigidBody> body = CachedRigidbody();
    // The horizontal speed is set anew at each step, so bumps don't slow the shell for long; the
    // vertical speed is left to physics.
    SetFlightVelocity({direction * groundSpeed, body->Velocity().y, 0});
    // Lifts the shell, then sets it down on what the sweep finds, so it can climb as well as
    // descend. With a liftPosition of 10, a floor found after 7 units leaves it 3 higher than
    // before, and one after 16 leaves it 6 lower. If nothing lies within 20, it returns to its old
    // height.
    Object().SetPositionAndAngle(Flat(Position()) + Vector2(0, liftPosition), 0);
    if (std::optional<CastHit> below = body->Sweep({0, -1}, 2 * liftPosition))
        Object().SetPosition(Position() - Vector3(0, below->distance, 0));
    else
        Object().SetPosition(Position() - Vector3(0, liftPosition, 0));
}

void TurtleShell::OnTriggerBegin(const Contact& contact) {
    constexpr float LIFT = 2500, SPIN = 5;
    if (!isCollideEnabled) return;
    CuttingWeapon::OnTriggerBegin(contact);
    CollisionInfo info = DescribeTriggerHit(mainCollider, contact.other);
    // Replaces the direction of the described hit with that of the flight.
    info.direction = Normalized(velocity);
    if (Ref<Character> character = HittableFighter(contact.other)) {
        if (std::exchange(thrown, character) == character) return;  // another part of the same fighter
        // Such a fighter isn't turned into a ragdoll, but his root body still gets the push below.
        const bool staysOnHisFeet = level->IsAgainstCrowd() || activatedAbility == AbilityType::Freezing;
        if (!staysOnHisFeet) character->ApplyCharacterRagdoll(false);
        if (Ref<RigidBody> body = character->RootRigidBody()) {
            body->AddForce({0, LIFT, 0}, ForceMode::VelocityChange);
            body->AddTorque(SPIN, ForceMode::VelocityChange);
        }
        Collided(info);
    } else if (Ref<ICollidable> receiver = contact.other->Object().GetAbove<ICollidable>(false);
               !isActivate && !IsGround(receiver) && !receiver.As<Character>()) {  // not a fighter who dodges
        // Only while the shell still flies; once it slides, it passes such objects without a hit.
        Collided(info);
    }
}

Ref<ICollidable> TurtleShell::Collided(CollisionInfo& info) {
    Ref<ICollidable> receiver = CuttingWeapon::Collided(info);
    if (receiver.As<Character>()) StopInteractingWithPlayer();
    // Set after the base call, so that an active shell can go on to hit the next fighter.
    isCollideEnabled = IsActive();
    return receiver;
}

void TurtleShell::Disabled(bool forced) {
    CuttingWeapon::Disabled(forced);
    SetIsRollSoundPlaying(false);
}

void TurtleShell::OnDestroy() {
    CuttingWeapon::OnDestroy();
    // Covers a shell that is destroyed without having been disabled.
    SetIsRollSoundPlaying(false);
}
