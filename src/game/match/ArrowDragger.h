#pragma once
// The player's aim: touch, pull away as from a bow, let go. While a weapon of the player flies, a touch
// triggers its second stage instead.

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
    // For so many seconds somebody might have pulled, and nobody has. Told once; then they begin anew.
    bool IsForgotten(float patience);
    void CancelTouch();
    void SetCharactersCount(int count);  // of those who shoot together
    void CustomUpdate(float deltaTime);  // each physics step
    void SetIsGizmosEnabled(bool enabled);
    bool IsGizmosEnabled() const { return isGizmosEnabled; }
    void SeeAhead(float factor) { foresight = factor; }  // the dots lead so much further than usual
    // The pull is that of the path that a tutorial shows.
    bool AlignedTutorialShot() const { return alignedTutorialShot; }

    void OnEnable() override;

private:
    static constexpr int NO_TOUCH = -1;

    void TouchBegan(const TouchInfo& touch);
    void TouchHeld(const TouchInfo& touch);
    void TouchMoved(const TouchInfo& touch);
    void TouchEnded(const TouchInfo& touch);
    bool BeginWaitingDrag(const TouchInfo& touch);  // once somebody can aim
    void BeginDrag(const TouchInfo& touch, Level& level);
    float FullStretch(Vector2 pull) const;  // pixels
    void ShowAim(Level& level, Vector2 pull, float stretch, float ratio);
    void CompareWithTutorial();
    void ReleaseArrow();
    void TireArms(float deltaTime);
    void Praise(bool isAligned);                   // as the tutorial has it
    Vector2 GizmoPosition(float shotAngle) const;  // degrees; in pixels
    Ref<Level> CurrentLevel() const;
    static Ref<Character> WhoAims(const Level& level);  // none while nobody here plays the acting team
    Ref<::TrajectoryDrawer> TrajectoryDrawer();
    std::vector<Ref<::TrajectoryDrawer>> Rows();  // of its dots
    Ref<::TrajectoryDrawer> TutorialTrajectoryDrawer();
    bool IsTutorialTrajectoryDrawerEnabled() const;
    IDraggerGizmos* Gizmos() const;

    // Settings of the blueprint.
    Ref<::TrajectoryDrawer> trajectoryDrawerBlueprint, tutorialTrajectoryDrawerBlueprint;
    Vector2 gizmoSize{0};             // of the tag that follows the pull, in pixels
    float gizmoVerticalOffset = 250;  // units from the shooter's body
    Color greenColor;                 // of a shot that is as the tutorial has it
    float minStretch = 50;            // pixels that arm a shot
    float maxStretch = 350;           // pixels of full power
    float tutorialTrajectoryDrawerAlpha = 0.6f;

    Ref<::TrajectoryDrawer> trajectoryDrawer, tutorialTrajectoryDrawer;
    Vector2 beginPosition{0};
    float foresight = 1;      // as SeeAhead has it
    float shownAngle = 0;     // on the tag
    float secondsAtRest = 0;  // while it could be drawn
    float secondsDrawn = 0;
    int reservedTouchId = NO_TOUCH;
    int waitingTouchId = NO_TOUCH;  // it came down before anybody could aim, and pulls as soon as one can
    bool isStretchedEnough = false, isDraggingEnabled = false, isGizmosEnabled = false,
         alignedTutorialShot = false;
    ShootingInfo draggingShootingInfo, playerShootingInfo;
};
