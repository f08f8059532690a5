/*
 * Plays a duel on two devices, where the one whose fighter has the turn leads and the other is
 * secondary. CreateObjectsForTurn assigns these roles each turn. The leading device reports aim,
 * health, falls and limb positions as they happen, while the ApplyRemote methods put such data
 * into effect. Both devices must advance RandomSeed in the same steps, or their random results
 * drift apart.
 */
#include "dormant/duel/LevelMultiplayer.h"

#include "engine/core/Random.h"
#include "game/characters/Character.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/match/ArrowDragger.h"
#include "game/weapons/WeaponGeneral.h"
#include "meta/StatisticsManager.h"
#include "ui/BaseKestrevPopup.h"
#include "ui/PopupManager.h"

DEFINE_FIELDS(LevelMultiplayer)

void LevelMultiplayer::Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) {
    Level::Init(spawner, controller);
    // Needs the fighters of both teams to exist already.
    EnemyCharacter()->IsMultiplayerEnemy = true;
}

void LevelMultiplayer::OnEnable() {
    Level::OnEnable();
    // Whichever fighter the event is about, the health of all of them is reported.
    Subscribe(CharacterBase::OnHealthChanged, [this] {
        if (isMultiplayerSecondaryPlayer) return;
        for (int team : {1, 2})
            for (const Ref<Character>& one : teams.Team(team).characters) HealthChanged(one, one->Health());
    });
    Subscribe(CharacterBase::OnGetUpEnd, [this](CharacterBase* one) {
        // Reports where the fighter will stand, as ApplyRemoteGettingUp needs that x.
        if (!isMultiplayerSecondaryPlayer)
            CharacterWasRestored(Ref<CharacterBase>(one).As<Character>(), one->DestinationX());
    });
}

void LevelMultiplayer::OnDestroy() {
    Level::OnDestroy();
    SetMenuSelectedCharacterID();
}

Ref<Character> LevelMultiplayer::EnemyCharacter() const {
    // Teams are numbered 1 and 2, so 3 minus one gives the other.
    const int other = 3 - teams.TeamNumberOf(LocalPlayerCharacter());
    return teams.Team(other).characters.front();
}

// --- Turns

void LevelMultiplayer::EnableDragging() {
    ArrowDragger->SetIsDraggingEnabled(!isMultiplayerSecondaryPlayer);
}
void LevelMultiplayer::DisableDragging() {
    ArrowDragger->SetIsDraggingEnabled(false);
}

void LevelMultiplayer::SetIsMultiplayerSecondaryPlayer(bool isSecondary) {
    isMultiplayerSecondaryPlayer = isSecondary;
    // Runs after the flag is set, because EnableDragging reads it.
    if (!isSecondary) EnableDragging();
    turnActiveActions = 0;
}

void LevelMultiplayer::CreateObjectsForTurn() {
    Random().Seed(RandomSeed++);  // so that both devices create the same weapons
    SetIsMultiplayerSecondaryPlayer(!teams.ActiveTeamCharacterAny()->HasLocalPlayer());
}

void LevelMultiplayer::SwitchCharacter() {
    // Only the leading device reports a timeout.
    if (isMultiplayerSecondaryPlayer)
        TurnFinished(0);
    else
        TimeOut();
}

ShootingInfo LevelMultiplayer::Aim() const {
    const Ref<WeaponGeneral> weapon = ActiveWeapon();
    return {.angle = weapon->EmissionAngle(),
            .velocity = weapon->StartVelocity(),
            .ratio = weapon->StartVelocity() / weapon->MaxSpeed()};
}

void LevelMultiplayer::ReleaseWeapon() {
    if (!isMultiplayerSecondaryPlayer) WeaponAiming();
    // A new seed at the throw makes both devices agree from here on, however many numbers each
    // drew while aiming. If a turn starts with seed 7, its throw uses 8 and the next turn 9.
    Random().Seed(RandomSeed++);
    Level::ReleaseWeapon();
}

void LevelMultiplayer::UpdateLevel(float deltaTime) {
    Level::UpdateLevel(deltaTime);
    if (isMultiplayerSecondaryPlayer) return;
    for (int team : {1, 2})
        for (const Ref<Character>& one : teams.Team(team).characters) {
            if (!one->IsInRagdoll()) {
                // Forgets a fighter who is up again, so that the next fall is reported anew.
                std::erase(fallen, one);
                continue;
            }
            // The fall itself is reported once, the limbs at every update until the fighter is up.
            if (std::ranges::find(fallen, one) == fallen.end()) {
                fallen.push_back(one);
                ApplyCharacterRagdoll(one);
            }
            std::vector<Vector3> places;
            std::vector<float> degrees;
            for (const Ref<RigidBody>& limb : one->Ragdoll()->GetRigidbodyArray()) {
                places.push_back(limb->Object().Position());
                degrees.push_back(limb->Object().Angle());
            }
            RagdollPositionChanged(one, places, degrees);
        }
}

void LevelMultiplayer::ApplyRemoteThrow(const ShootingInfo& aim) {
    // The remote player's fighter is the enemy here. Its aim must be set before the release, which
    // uses it.
    EnemyCharacter()->SetCurrentAngleAndVelocity(aim, aim.ratio, false);
    ReleaseWeapon();
}

void LevelMultiplayer::ApplyRemotePose(const Ref<Character>& character, const std::vector<Vector3>& positions,
                                       const std::vector<float>& rotations) {
    character->ApplyCharacterRagdoll(true);  // on this device, the fighter may still be standing
    const auto& limbs = character->Ragdoll()->GetRigidbodyArray();
    // Limbs are matched by index, in the order in which UpdateLevel lists them. Surplus entries on
    // either side are ignored.
    for (std::size_t i = 0; i < std::min({limbs.size(), positions.size(), rotations.size()}); ++i) {
        limbs[i]->Object().SetPosition(positions[i]);
        limbs[i]->Object().SetAngle(rotations[i]);
    }
}

void LevelMultiplayer::ApplyRemoteGettingUp(const Ref<Character>& character, float x) {
    if (character->IsInRagdoll()) character->GetUp();
    // Also done for a fighter who is already standing, so that the position agrees with the other
    // device.
    character->CarryTo(x);
}

// --- Positions

float LevelMultiplayer::GenerateLeftCharacterXPosition() const {
    return Random().Number(leftCharacterPositionLeftBorder, leftCharacterPositionRightBorder);
}
float LevelMultiplayer::GenerateRightCharacterXPosition(float leftCharacterXPosition) const {
    // Measured from the left fighter, whose position must therefore be drawn first.
    return leftCharacterXPosition + Random().Number(minEnemySpotDistance, maxEnemySpotDistance);
}

// --- End

// The player who disconnects loses, unless the opponent's fighter is already dead.
void LevelMultiplayer::MultiplayerManager_OnPlayerDisconnected(bool isLocalPlayerDisconnected) {
    if (IsLevelFinished) return;
    const Ref<Character> own = LocalPlayerCharacter(), other = EnemyCharacter();
    // If the local player drops out while the enemy has 30 health, the own fighter loses; at 0,
    // the enemy does.
    const bool isOwnLoss = isLocalPlayerDisconnected ? other->Health() > 0 : own->Health() <= 0;
    const Ref<Character> loser = isOwnLoss ? own : other;
    // True means that the loser belongs to the second team.
    Finish(teams.IsSecondTeamCharacter(loser));

    Ref<PopupManager> popups = PopupManager::Instance();
    popups->HideActivePopupImmediately();
    Ref<BaseKestrevPopup> notice =
        popups->ShowPopup(isLocalPlayerDisconnected ? PopupType::NoInternet : PopupType::NoInternetOpponent);
    // With no notice to wait for, the level ends at once; otherwise it ends when the notice is
    // hidden.
    if (!notice) return EndLevel(loser);
    notice->OnPopupHide.Connect(this, [this, loser](BaseKestrevPopup*) { EndLevel(loser); });
}

void LevelMultiplayer::EndLevel(const Ref<CharacterBase>& loserCharacter) {
    SetMenuSelectedCharacterID();
    Ref<StatisticsManager> profile = StatisticsManager::InstanceIfExist();
    // Counts the match whoever won it.
    profile->SetMatchesCountMultiplayer(profile->MatchesCountMultiplayer() + 1);
    PopupManager::Instance()->HideActivePopupImmediately();
    Level::EndLevel(loserCharacter);
}
