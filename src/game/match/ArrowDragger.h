#pragma once
// The player's aim: press, drag back as with a bow, release. While one of the player's weapons is in flight,
// a tap triggers its second stage instead.

#include "game/HitRecords.h"
#include "game/match/TrajectoryDrawer.h"

class Character;
class IDraggerGizmos;
class Level;
struct TouchInfo;

class ArrowDragger : public Component {
public:
    FIELDS(ArrowDragger, Component, trajectoryDrawerBlueprint, tutorialTrajectoryDrawerBlueprint, gizmoSize,
           gizmoVerticalOffset, greenColor, minStretch, maxStretch, tutorialTrajectoryDrawerAlpha)

    static Event<> OnStartTargeting;
    static Event<> OnStopTargetingAndNotShoot;

    bool IsDraggingEnabled() const { return isDraggingEnabled; }
    void SetIsDraggingEnabled(bool enabled);
    bool IsPlayerDragging() const { return reservedTouchId != NO_TOUCH; }
    // True if the player could have aimed for more than `patience` seconds, but hasn't. Then restarts the
    // count.
    bool ConsumeIdleTimeout(float patience);
    void CancelTouch();
    void SetCharactersCount(int count);  // fighters who throw together
    void CustomUpdate(float deltaTime);  // each physics step
    void SetIsGizmosEnabled(bool enabled);
    bool IsGizmosEnabled() const { return isGizmosEnabled; }
    void SetTrajectoryReach(float factor) { trajectoryReach = factor; }  // scales how far the dots reach
    // True while the aim matches the path that a tutorial shows.
    bool AlignedTutorialShot() const { return alignedTutorialShot; }

    void OnEnable() override;

private:
    static constexpr int NO_TOUCH = -1;

    void TouchBegan(const TouchInfo& touch);
    void TouchHeld(const TouchInfo& touch);
    void TouchMoved(const TouchInfo& touch);
    void TouchEnded(const TouchInfo& touch);
    bool TryBeginDrag(const TouchInfo& touch);  // starts the drag if aiming is possible now
    void BeginDrag(const TouchInfo& touch, Level& level);
    float FullStretch(Vector2 pull) const;  // drag length for full power, in pixels
    void ShowAim(Level& level, Vector2 pull, float stretch, float ratio);
    void CompareWithTutorial();
    void ReleaseArrow();
    void UpdateTrembling(float deltaTime);
    void SetAimHighlighted(bool isAligned);        // highlights an aim that matches the tutorial's
    Vector2 GizmoPosition(float shotAngle) const;  // takes degrees, returns pixels
    Ref<Level> CurrentLevel() const;
    static Ref<Character> LocalThrower(const Level& level);  // null if the team isn't played at this device
    Ref<::TrajectoryDrawer> TrajectoryDrawer();
    std::vector<Ref<::TrajectoryDrawer>> DotRows();
    Ref<::TrajectoryDrawer> TutorialTrajectoryDrawer();
    bool IsTutorialTrajectoryDrawerEnabled() const;
    IDraggerGizmos* Gizmos() const;

    // Settings of the blueprint.
    Ref<::TrajectoryDrawer> trajectoryDrawerBlueprint, tutorialTrajectoryDrawerBlueprint;
    Vector2 gizmoSize{0};             // pixels, of the label that shows power and angle
    float gizmoVerticalOffset = 250;  // world units from the thrower's body to the label
    Color greenColor;                 // of the label, while the aim matches the tutorial's
    float minStretch = 50;            // pixels; a shorter drag doesn't throw
    float maxStretch = 350;           // pixels for full power
    float tutorialTrajectoryDrawerAlpha = 0.6f;

    Ref<::TrajectoryDrawer> trajectoryDrawer, tutorialTrajectoryDrawer;
    Vector2 beginPosition{0};
    float trajectoryReach = 1;  // see SetTrajectoryReach
    float shownAngle = 0;       // degrees, on the label
    float idleSeconds = 0;      // time in which the player could have aimed, but didn't
    float secondsDrawn = 0;
    int reservedTouchId = NO_TOUCH;
    int waitingTouchId = NO_TOUCH;  // a touch that waits to start a drag until aiming is possible
    bool isStretchedEnough = false, isDraggingEnabled = false, isGizmosEnabled = false,
         alignedTutorialShot = false;
    ShootingInfo draggingShootingInfo, playerShootingInfo;
};
