#pragma once
// The row of dots that shows where the shot will fly.

#include "engine/render/Renderer.h"

class TrajectoryDrawer : public Component {
public:
    FIELDS(TrajectoryDrawer, Component, dotsTimeInterval, minDotsCount, maxDotsCount, dotsMoveSpeed,
           dotBlueprint, sortingLayer)

    virtual void Init();
    // `angle` is in radians. `ratio`, the pull from 0 to 1, determines how many dots are shown.
    virtual void UpdateTrajectory(Vector3 startPosition, float angle, float strength, float ratio);
    virtual void SetTrajectoryActive(bool active);
    virtual void CustomUpdate(float deltaTime);  // each physics step
    virtual void PaintDots(Color color);
    void SetTrajectoryReach(float factor);  // multiplies how far ahead the dots reach
    void SyncDotsWith(const TrajectoryDrawer& other);
    // If true, the dots are larger and golden, because the aim matches a tutorial's.
    void SetAimHighlighted(bool isAligned);

    bool IsTutorialDrawer = false;

protected:
    float dotsTimeInterval = 0.05f;          // seconds of flight from dot to dot
    int minDotsCount = 0, maxDotsCount = 0;  // at the weakest and at the full pull
    float dotsMoveSpeed = 1;                 // dots per second
    Ref<SceneObject> dotBlueprint;
    std::string sortingLayer;

private:
    int dotsCount = 0;
    float reach = 1;
    float moveTimeOffset = 0, timeOffset = 0;  // fractions of the distance between two dots
    Vector3 startPosition{0};
    float angle = 0, strength = 0;
    bool isAimHighlighted = false;
    std::vector<Ref<SceneObject>> dots;
};

// A row of dots for each thrower, up to `count` rows.
class MultipleTrajectoryDrawer : public TrajectoryDrawer {
public:
    FIELDS(MultipleTrajectoryDrawer, TrajectoryDrawer, count, trajectoryBlueprint)
    void Init() override;
    using TrajectoryDrawer::UpdateTrajectory;
    void UpdateTrajectory(const std::vector<Vector3>& startPositions, float angle, float strength,
                          float ratio);
    void SetTrajectoryActive(bool active) override;
    void CustomUpdate(float deltaTime) override;
    void PaintDots(Color color) override;

private:
    int count = 1;
    Ref<TrajectoryDrawer> trajectoryBlueprint;
    std::vector<Ref<TrajectoryDrawer>> trajectories;
};

// A main row of dots, with parallel rows on both sides while several fighters throw.
class TrajectoryWithSatellitesDrawer : public TrajectoryDrawer {
public:
    FIELDS(TrajectoryWithSatellitesDrawer, TrajectoryDrawer, gap, trajectories)
    void Init() override;
    void UpdateTrajectory(Vector3 startPosition, float angle, float strength, float ratio) override;
    void SetTrajectoryActive(bool active) override;
    void CustomUpdate(float deltaTime) override;
    void PaintDots(Color color) override;
    void SetSatellites(bool isEnable) { isSatellitesEnable = isEnable; }

private:
    std::size_t ShownCount() const;

    float gap = 50;
    std::vector<Ref<TrajectoryDrawer>> trajectories;  // the first is the main one
    bool isSatellitesEnable = false;
};
