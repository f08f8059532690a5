#pragma once
// The row of dots that shows where the shot will fly.

#include "engine/render/Renderer.h"

class TrajectoryDrawer : public Component {
public:
    FIELDS(TrajectoryDrawer, Component, dotsTimeInterval, minDotsCount, maxDotsCount, dotsMoveSpeed,
           dotBlueprint, sortingLayer)

    virtual void Init();
    // The angle in radians; the ratio of the pull says how many dots are shown.
    virtual void UpdateTrajectory(Vector3 startPosition, float angle, float strength, float ratio);
    virtual void SetTrajectoryActive(bool active);
    virtual void CustomUpdate(float deltaTime);  // each physics step
    virtual void PaintDots(Color color);
    void SeeAhead(float factor);                       // so much further than usual
    void KeepStepWith(const TrajectoryDrawer& other);  // as its dots move
    void Praise(bool isRight);                         // gold and large while the aim is as a tutorial has it

    bool IsTutorialDrawer = false;

protected:
    float dotsTimeInterval = 0.05f;          // seconds of flight from dot to dot
    int minDotsCount = 0, maxDotsCount = 0;  // at the weakest and at the full pull
    float dotsMoveSpeed = 1;                 // dots a second
    Ref<SceneObject> dotBlueprint;
    std::string sortingLayer;

private:
    int dotsCount = 0;
    float reach = 1;
    float moveTimeOffset = 0, timeOffset = 0;  // parts of a dot
    Vector3 startPosition{0};
    float angle = 0, strength = 0;
    bool isPraised = false;
    std::vector<Ref<SceneObject>> dots;
};

// A row for each of those who shoot, as far as there are rows.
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

// One row, and more on both sides of it while several shoot.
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
