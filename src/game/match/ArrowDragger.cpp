#include "game/match/ArrowDragger.h"

#include "engine/host/Host.h"
#include "engine/host/Overlay.h"
#include "game/IGameScreen.h"
#include "game/characters/Character.h"
#include "game/characters/ShootingInfoUtility.h"
#include "game/match/Level.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/CameraController.h"
#include "game/world/TouchManager.h"
#include "sound/Sounds.h"

Event<> ArrowDragger::OnStartTargeting;
Event<> ArrowDragger::OnStopTargetingAndNotShoot;

namespace {
const Color GIZMO_COLOR{0.4745098f, 0.23529412f, 0.5176471f, 1};
constexpr float TUTORIAL_REACH = 2;  // factor for SetTrajectoryReach: the dots then reach the ground

// Returns the fighter whose aim is shown: the middle one, who throws without deflection, or another one if
// the middle one is frozen.
Ref<Character> Thrower(const Level& level) {
    Ref<Character> middle = level.teams.ActiveCharacter();
    return middle && middle->IsFrozen() ? level.teams.ActiveShootingCharacter() : middle;
}
}  // namespace

REGISTER(ArrowDragger)

void ArrowDragger::OnEnable() {
    Subscribe(TouchManager::TouchBeganEvent, &ArrowDragger::TouchBegan);
    Subscribe(TouchManager::TouchMoveEvent, &ArrowDragger::TouchMoved);
    Subscribe(TouchManager::TouchHoldEvent, &ArrowDragger::TouchHeld);
    Subscribe(TouchManager::TouchEndedEvent, &ArrowDragger::TouchEnded);
}

Ref<Level> ArrowDragger::CurrentLevel() const {
    return Object().GetAbove<Level>();
}

// -------------------------------------------------------------------------------------------------- display

Ref<::TrajectoryDrawer> ArrowDragger::TrajectoryDrawer() {
    if (trajectoryDrawer) return trajectoryDrawer;
    trajectoryDrawer = Scene::Instantiate(trajectoryDrawerBlueprint, &Object());
    trajectoryDrawer->Init();
    return trajectoryDrawer;
}

std::vector<Ref<::TrajectoryDrawer>> ArrowDragger::DotRows() {
    return TrajectoryDrawer()->Object().GetAllBelow<::TrajectoryDrawer>(true);
}

Ref<::TrajectoryDrawer> ArrowDragger::TutorialTrajectoryDrawer() {
    if (tutorialTrajectoryDrawer) return tutorialTrajectoryDrawer;
    tutorialTrajectoryDrawer = Scene::Instantiate(tutorialTrajectoryDrawerBlueprint, &Object());
    tutorialTrajectoryDrawer->IsTutorialDrawer = true;
    tutorialTrajectoryDrawer->Object().SetName("tutorialTrajectoryDrawer");
    tutorialTrajectoryDrawer->Init();
    tutorialTrajectoryDrawer->SetTrajectoryReach(TUTORIAL_REACH);
    tutorialTrajectoryDrawer->PaintDots({1, 1, 1, tutorialTrajectoryDrawerAlpha});
    return tutorialTrajectoryDrawer;
}

bool ArrowDragger::IsTutorialTrajectoryDrawerEnabled() const {
    Ref<Level> level = CurrentLevel();
    return level && level->CurrentSettings().isAimTaught;
}

IDraggerGizmos* ArrowDragger::Gizmos() const {
    Ref<Level> level = CurrentLevel();
    IGameScreen* screen = level ? level->GameScreen() : nullptr;
    return screen ? screen->DraggerGizmos() : nullptr;
}

void ArrowDragger::SetIsGizmosEnabled(bool enabled) {
    if (isGizmosEnabled == enabled) return;
    Ref<Level> level = CurrentLevel();
    if (!level) return;
    isGizmosEnabled = enabled;
    if (IDraggerGizmos* gizmos = Gizmos())
        gizmos->CurrentSceneObject()->SetActive(enabled && level->ShouldUseGizmos());
    if (enabled) return;
    if (trajectoryDrawer) trajectoryDrawer->SetTrajectoryActive(false);
    if (tutorialTrajectoryDrawer) tutorialTrajectoryDrawer->SetTrajectoryActive(false);
}

void ArrowDragger::SetIsDraggingEnabled(bool enabled) {
    if (isDraggingEnabled == enabled) return;
    isDraggingEnabled = enabled;
    if (!enabled && trajectoryDrawer) trajectoryDrawer->SetTrajectoryActive(false);
}

void ArrowDragger::SetCharactersCount(int count) {
    if (Ref<TrajectoryWithSatellitesDrawer> drawer = TrajectoryDrawer().As<TrajectoryWithSatellitesDrawer>())
        drawer->SetSatellites(count != 1);
}

bool ArrowDragger::ConsumeIdleTimeout(float patience) {
    if (idleSeconds <= patience) return false;
    idleSeconds = 0;
    return true;
}

void ArrowDragger::CustomUpdate(float deltaTime) {
    idleSeconds = isDraggingEnabled && !IsPlayerDragging() ? idleSeconds + deltaTime : 0;
    UpdateTrembling(deltaTime);
    // Move the label even if the finger rests: the camera may be moving.
    if (IDraggerGizmos* gizmos = isGizmosEnabled ? Gizmos() : nullptr)
        gizmos->SetPosition(GizmoPosition(shownAngle));
    if (trajectoryDrawer) trajectoryDrawer->CustomUpdate(deltaTime);
    if (tutorialTrajectoryDrawer && IsTutorialTrajectoryDrawerEnabled())
        tutorialTrajectoryDrawer->CustomUpdate(deltaTime);
}

// Fighters begin to tremble when they have held a drawn bow for a while.
void ArrowDragger::UpdateTrembling(float deltaTime) {
    constexpr float SECONDS_UNTIL_TIRED = 2.5f;
    const bool wereTired = secondsDrawn >= SECONDS_UNTIL_TIRED;
    secondsDrawn = isGizmosEnabled && isDraggingEnabled ? secondsDrawn + deltaTime : 0;
    const bool areTired = secondsDrawn >= SECONDS_UNTIL_TIRED;
    if (areTired == wereTired) return;
    for (const Ref<Character>& character : CurrentLevel()->teams.ShootingActiveCharacters())
        character->PlayTwitchAnimation(areTired);
}

void ArrowDragger::CancelTouch() {
    reservedTouchId = waitingTouchId = NO_TOUCH;
    isStretchedEnough = false;
    SetIsGizmosEnabled(false);
}

void ArrowDragger::SetAimHighlighted(bool isAligned) {
    alignedTutorialShot = isAligned;
    TrajectoryDrawer()->PaintDots({});
    for (const Ref<::TrajectoryDrawer>& row : DotRows()) row->SetAimHighlighted(isAligned);
    IDraggerGizmos* gizmos = Gizmos();
    if (!gizmos) return;
    gizmos->SetColor(isAligned ? greenColor : GIZMO_COLOR);
    gizmos->SetAimHighlighted(isAligned);
}

// -------------------------------------------------------------------------------------------------- touches

void ArrowDragger::TouchBegan(const TouchInfo& touch) {
    Ref<Level> level = CurrentLevel();
    IGameScreen* screen = level ? level->GameScreen() : nullptr;
    // Ignore touches on buttons.
    if (!screen || !screen->IsTouchOnGameField(touch) || level->IsLevelFinished) return;
    waitingTouchId = touch.id;
    const bool isPull = TryBeginDrag(touch);
    // Against zombies, the same touch can start the next aim and trigger the weapons that are still in
    // flight.
    if ((!isPull || level->IsAgainstCrowd()) && LocalThrower(*level)) level->TapFlyingWeapons();
}

Ref<Character> ArrowDragger::LocalThrower(const Level& level) {
    Ref<Character> acting = level.teams.ActiveTeamCharacterAny();
    return acting && acting->HasLocalPlayer() ? acting : nullptr;
}

bool ArrowDragger::TryBeginDrag(const TouchInfo& touch) {
    if (touch.id != waitingTouchId || !isDraggingEnabled) return false;
    Ref<Level> level = CurrentLevel();
    if (!level || level->IsLevelFinished || !LocalThrower(*level)) return false;
    BeginDrag(touch, *level);
    return true;
}

void ArrowDragger::BeginDrag(const TouchInfo& touch, Level& level) {
    isStretchedEnough = false;
    reservedTouchId = touch.id;
    waitingTouchId = NO_TOUCH;
    beginPosition = touch.startPosition;
    SetAimHighlighted(false);
    if (IDraggerGizmos* gizmos = Gizmos()) {
        shownAngle = 0;
        gizmos->SetPosition(GizmoPosition(shownAngle));
        gizmos->SetParameters(0, 0);
    }
    for (const Ref<Character>& character : level.teams.ShootingActiveCharacters())
        character->UserAimingActionDetected();
    OnStartTargeting();
}

void ArrowDragger::TouchHeld(const TouchInfo& touch) {
    // The target of the tutorial's path may move while the finger rests.
    if (TryBeginDrag(touch) || IsTutorialTrajectoryDrawerEnabled()) TouchMoved(touch);
}

void ArrowDragger::TouchMoved(const TouchInfo& touch) {
    TryBeginDrag(touch);
    Ref<Level> level = CurrentLevel();
    Ref<WeaponGeneral> weapon = level ? level->ActiveWeapon() : nullptr;
    if (touch.id != reservedTouchId || !weapon || !isDraggingEnabled) return;

    const Vector2 pull = touch.position - beginPosition;
    const float full = FullStretch(pull), stretch = std::min(Length(pull), full), ratio = stretch / full;
    const bool wasStretchedEnough = std::exchange(isStretchedEnough, stretch >= minStretch);
    if (isStretchedEnough && !wasStretchedEnough && weapon->LaunchType() == WeaponLaunchType::Bow)
        Sounds::PlayAudioWithKey("weapon_draw_bow");
    // Ignore the direction of a drag that is too short, or a mere click would turn the fighters round. Until
    // it is long enough, they face their opponents in a duel, and keep their direction in other modes.
    const bool isFlipped = level->IsDuel() ? !level->teams.IsActiveFirstTeam() : Thrower(*level)->IsFlipped();
    const Vector2 drawn = isStretchedEnough ? pull : Vector2(isFlipped ? 1 : -1, 0);
    draggingShootingInfo = {.angle = -(ToDegrees(std::atan2(drawn.x, drawn.y)) + 90),
                            .velocity = ratio * weapon->MaxSpeed(),
                            .ratio = ratio};
    for (const Ref<Character>& character : level->teams.ShootingActiveCharacters())
        character->SetCurrentAngleAndVelocity(draggingShootingInfo, ratio, false);

    SetIsGizmosEnabled(isStretchedEnough);
    if (isStretchedEnough) ShowAim(*level, pull, stretch, ratio);
    if (IsTutorialTrajectoryDrawerEnabled()) CompareWithTutorial();
}

// Returns the drag length for full power. Near the edge of the screen there is less room to drag, so full
// power is reached at the edge.
float ArrowDragger::FullStretch(Vector2 pull) const {
    constexpr float LEAST = 200;
    const Vector2 end = Host::ScreenSize(), way = glm::max(glm::abs(pull), 1.f),
                  room(pull.x < 0 ? beginPosition.x : end.x - beginPosition.x,
                       pull.y < 0 ? beginPosition.y : end.y - beginPosition.y);
    return std::clamp(Length(pull) * std::min(room.x / way.x, room.y / way.y), LEAST, maxStretch);
}

void ArrowDragger::ShowAim(Level& level, Vector2 pull, float stretch, float ratio) {
    // The shortest valid drag moves the camera a little, too: the formula for longer ones would give 0.
    level.MoveCameraForAim(stretch == minStretch ? ratio
                                                 : (stretch - minStretch) / (FullStretch(pull) - minStretch));

    const Ref<Character> shooter = Thrower(level);
    const WeaponsInPlay::WeaponList held = WeaponsInPlay::GetWeapons(shooter);
    Ref<WeaponGeneral> weapon = !held.empty() ? held.front() : level.ActiveWeapon();
    const float angle = ToRadians(weapon->EmissionAngle()), strength = weapon->StartVelocity();
    const Vector3 start = shooter->WeaponReleasePosition(weapon->LaunchType());
    // In a tutorial the whole path is shown, however short the drag.
    const bool isTaught = IsTutorialTrajectoryDrawerEnabled();
    const float shown = isTaught ? 1 : ratio;
    for (const Ref<::TrajectoryDrawer>& row : DotRows())
        row->SetTrajectoryReach(isTaught ? TUTORIAL_REACH : trajectoryReach);
    if (Ref<MultipleTrajectoryDrawer> rows = TrajectoryDrawer().As<MultipleTrajectoryDrawer>()) {
        std::vector<Vector3> starts;
        for (const Ref<Character>& character : level.teams.ShootingActiveCharacters())
            starts.push_back(character->WeaponReleasePosition(weapon->LaunchType()));
        rows->UpdateTrajectory(starts, angle, strength, shown);
    } else {
        TrajectoryDrawer()->UpdateTrajectory(start, angle, strength, shown);
    }
    if (isTaught && level.teams.AimTargetCharacter()) {
        // Calculated anew each time, as the drawn bow moves with the aim.
        playerShootingInfo =
            ShootingInfoUtility::GetShootingInfoByVelocity(start, level.AimTarget(), weapon->MaxSpeed());
        // Fade in the tutorial's path only after half the drag. Before that, the player's own path has so few
        // dots that players would take the tutorial's for theirs.
        TutorialTrajectoryDrawer()->UpdateTrajectory(start, ToRadians(playerShootingInfo.angle),
                                                     playerShootingInfo.velocity,
                                                     std::clamp((ratio - 0.5f) * 10, 0.f, 1.f));
        TutorialTrajectoryDrawer()->SyncDotsWith(*TrajectoryDrawer());
    }
    if (IDraggerGizmos* gizmos = Gizmos()) {
        shownAngle = AngleOf(pull) + 180;  // 0 to 360
        gizmos->SetScale(ratio);
        gizmos->SetParameters(ratio, int(std::lround(shownAngle)));  // the label mirrors it for team 2
    }
}

void ArrowDragger::CompareWithTutorial() {
    constexpr float ANGLE = 1, SPEED = 50;
    SetAimHighlighted(std::abs(draggingShootingInfo.angle - playerShootingInfo.angle) < ANGLE &&
                      std::abs(draggingShootingInfo.velocity - playerShootingInfo.velocity) < SPEED);
    TutorialTrajectoryDrawer()->SetTrajectoryActive(isStretchedEnough && !alignedTutorialShot);
}

// Returns the label's position: above the thrower, offset at right angles to the shot.
Vector2 ArrowDragger::GizmoPosition(float shotAngle) const {
    Ref<Level> level = CurrentLevel();
    Ref<Character> acting = level ? Thrower(*level) : nullptr;
    if (!acting) return {0, 0};
    const bool isToTheLeft = shotAngle > 90 && shotAngle < 270;
    const Vector2 aside = Direction(shotAngle + (isToTheLeft ? -90.f : 90.f)) * gizmoSize;
    const Vector3 above(0, gizmoVerticalOffset - Length(aside), 0);
    return Flat(level->CameraController->CachedCamera()->WorldToScreen(acting->BodyTransform()->Position() +
                                                                       above)) +
           aside;
}

void ArrowDragger::TouchEnded(const TouchInfo& touch) {
    if (touch.id == waitingTouchId) waitingTouchId = NO_TOUCH;
    if (touch.id == reservedTouchId) {
        reservedTouchId = NO_TOUCH;
        // An overlay panel ends the touch when it opens: the player hasn't let go, so don't throw.
        if (isStretchedEnough && isDraggingEnabled && !Overlay::IsOpen()) {
            ReleaseArrow();
        } else {
            if (Ref<Level> level = CurrentLevel()) level->MoveCameraForAim(0);
            OnStopTargetingAndNotShoot();
        }
    }
    SetIsGizmosEnabled(false);
}

void ArrowDragger::ReleaseArrow() {
    isStretchedEnough = isDraggingEnabled = false;
    if (Ref<Level> level = CurrentLevel()) level->ReleaseWeapon();
}
