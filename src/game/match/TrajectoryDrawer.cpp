/*
 * Shows the predicted flight as a row of dots that are created once in Init and then moved, hidden
 * and scaled. UpdateTrajectory stores the aim and works out how many dots to show; the dots
 * themselves move in CustomUpdate, which computes each position from the flight formula with the
 * active weapon's gravity. The two other drawers have no dots of their own: they override Init and
 * pass the calls on to the rows they hold, one per thrower or a main row with parallel ones. Init
 * must run before the other calls have dots or rows to work on.
 */
#include "game/match/TrajectoryDrawer.h"

#include "engine/scene/Resources.h"
#include "game/match/Level.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/CameraController.h"
#include "game/world/Location.h"

REGISTER(TrajectoryDrawer)

void TrajectoryDrawer::Init() {
    constexpr float APART = 50;
    // The full pool is made up front, so later pulls just switch dots on and off. Without a
    // blueprint there are no dots, and the other methods find nothing to loop over. A second call
    // would add a second set.
    for (int i = 0; i < maxDotsCount && dotBlueprint; ++i) {
        Ref<SceneObject> dot = dots.emplace_back(Scene::Instantiate(dotBlueprint, &Object()));
        dot->SetLocalPosition({APART * float(i), 0, 0});
        dot->SetActive(false);
        if (!sortingLayer.empty()) Renderer::SetSortingLayerRecursively(*dot, sortingLayer);
    }
}

void TrajectoryDrawer::UpdateTrajectory(Vector3 newStart, float newAngle, float newStrength, float ratio) {
    startPosition = newStart;
    angle = newAngle;
    strength = newStrength;
    SetTrajectoryActive(true);
    // With 5 to 20 dots and a ratio of 0.5, `added` is 7.5: 12 dots are shown and the row is
    // shifted outwards by half a gap. As the pull grows, the shift nears 1 and falls back to 0
    // just as the count goes up by one. The old dots thus seem to stay in place, while the extra
    // one appears at the start of the path.
    const float added = float(maxDotsCount - minDotsCount) * ratio;
    dotsCount = minDotsCount + int(added);
    timeOffset = added - std::floor(added);
}

void TrajectoryDrawer::SetTrajectoryActive(bool active) {
    Object().SetActive(active);
}

void TrajectoryDrawer::CustomUpdate(float deltaTime) {
    constexpr float SIZE = 50, SHRINKING = 0.02f, TUTORIAL_SIZE = 60;
    // World units from the start of the path: there are no dots within HIDDEN, and over the next GROWING
    // units they grow to full size.
    constexpr float HIDDEN = 45, GROWING = 50;
    Ref<Level> level = Object().GetAbove<Level>();
    Ref<WeaponGeneral> weapon = level ? level->ActiveWeapon() : nullptr;
    // The path can't be computed without the weapon's gravity. While the row is hidden, its flow
    // also pauses, because moveTimeOffset is not advanced.
    if (!weapon || !Object().IsActive()) return;
    moveTimeOffset += dotsMoveSpeed * deltaTime;
    // Dots are one unit apart in `place`, so after the wrap each dot stands where the one before
    // it was, and the flow looks unbroken. One subtraction is enough as long as a step moves the
    // dots by less than one gap.
    if (moveTimeOffset >= 1) moveTimeOffset -= 1;
    // Dots keep their size on the screen, however far the camera zooms out.
    const float zoom = level->CameraController ? level->CameraController->RelativeViewSize() : 1;
    const Ref<::Location> ground = level->Location();
    const Vector2 velocity = Vector2(std::cos(angle), std::sin(angle)) * strength;
    // A tutorial row ends at the horizontal distance of the aim target. Without a target the
    // distance is 0, which hides every dot that is not straight above or below the start.
    const float way = IsTutorialDrawer && level->teams.AimTargetCharacter()
                          ? std::abs(level->AimTarget().x - startPosition.x)
                          : 0;
    for (int i = 0; i < int(dots.size()); ++i) {
        const Ref<SceneObject>& dot = dots[std::size_t(i)];
        if (!dot) continue;
        // Switching the dot on again here lets one that was hidden at the end of the path in an
        // earlier step come back once it is in range.
        dot->SetActive(i < dotsCount);
        if (i >= dotsCount) continue;
        // The added 1 keeps the first dot at least one interval ahead of the start. With an
        // interval of 0.05, a reach of 1 and no offsets, dot 3 is at time 0.2. For a velocity of
        // (500, 500) and a gravity of 1000 it stands 100 to the side and 100 - 20 = 80 up.
        const float place = timeOffset + float(i) + moveTimeOffset,
                    time = dotsTimeInterval * reach * (place + 1);
        const Vector2 at =
            Flat(startPosition) + velocity * time - Vector2(0, weapon->Gravity() / 2 * time * time);
        const bool isPast = IsTutorialDrawer && std::abs(at.x - startPosition.x) > way;
        if (isPast || (ground && at.y < ground->GetPositionOnFloor(at.x).y)) {  // beyond the end of the path
            dot->SetActive(false);
            continue;
        }
        dot->SetPosition(Vector3(at, 0));
        // Sets the depth to that of the parent. This has to follow SetPosition, because it keeps
        // the local x and y which that call has just produced.
        dot->SetLocalPosition({dot->LocalPosition().x, dot->LocalPosition().y, 0});
        // The first dots are small, so that the weapon can be seen.
        const float grown = std::clamp((Distance(at, Flat(startPosition)) - HIDDEN) / GROWING, 0.f, 1.f);
        // `grown` is 0 up to a distance of 45, 0.5 at 70 and 1 from 95 on. Dots also shrink by 2%
        // of full size per place, so at place 10 with a zoom of 1 the size is 50 * 0.8 = 40. From
        // place 50 on, max keeps the scale from turning negative.
        const float size = zoom * SIZE * grown * std::max(1 - SHRINKING * place, 0.f);
        dot->SetLocalScale(IsTutorialDrawer ? size * TUTORIAL_SIZE : size);
    }
}

void TrajectoryDrawer::PaintDots(Color color) {
    for (const Ref<SceneObject>& dot : dots)
        if (dot)
            for (const Ref<Renderer>& renderer : dot->GetAllBelow<Renderer>(true)) renderer->SetTint(color);
}

void TrajectoryDrawer::SetTrajectoryReach(float factor) {
    // Stretches the time between dots, so a factor of 2 doubles both the gaps and the reach in
    // flight time while the curve stays the same.
    reach = factor;
}

void TrajectoryDrawer::SyncDotsWith(const TrajectoryDrawer& other) {
    // Copies just the offsets, not the aim or the number of dots. Call it after this row's
    // UpdateTrajectory, which would overwrite timeOffset.
    timeOffset = other.timeOffset;
    moveTimeOffset = other.moveTimeOffset;
}

void TrajectoryDrawer::SetAimHighlighted(bool isAligned) {
    // exchange stores the new state and returns the old one, so repeated calls with the same value
    // don't set the art again.
    if (std::exchange(isAimHighlighted, isAligned) == isAligned) return;
    for (const Ref<SceneObject>& dot : dots)
        if (Ref<Picture> picture = dot ? dot->GetBelow<Picture>(true) : nullptr)
            picture->SetArt(isAligned ? "effects/pieces/AimDotRight" : "effects/pieces/AimDot");
}

// ------------------------------------------------------------------------------------ one row per thrower

REGISTER(MultipleTrajectoryDrawer)

void MultipleTrajectoryDrawer::Init() {
    for (int i = 0; i < count; ++i)
        trajectories.push_back(Scene::Instantiate(trajectoryBlueprint, &Object()));
    for (const Ref<TrajectoryDrawer>& row : trajectories) row->Init();
}

// If there are more throwers than rows, the rows are spread evenly over the throwers.
void MultipleTrajectoryDrawer::UpdateTrajectory(const std::vector<Vector3>& startPositions, float angle,
                                                float strength, float ratio) {
    const std::size_t rows = trajectories.size(), shooters = startPositions.size();
    std::vector<Vector3> shown;
    int last = -1;
    for (std::size_t i = 0; i < shooters && rows > 0; ++i) {
        // With 3 rows and 5 throwers the factor is 0.4, so throwers 0 to 4 get rows 0, 1, 1, 2, 2.
        // The first thrower of each row is shown: 0, 1 and 3. The result never exceeds rows - 1,
        // so `shown` fits the rows. The loop's check for zero rows matters because rows - 1 would
        // wrap around.
        const int row = int(std::ceil(float(rows - 1) / float(shooters) * float(i)));
        if (shooters <= rows || row != last) shown.push_back(startPositions[i]);
        last = row;
    }
    for (std::size_t i = 0; i < std::min(rows, shown.size()); ++i)
        trajectories[i]->UpdateTrajectory(shown[i], angle, strength, ratio);
}

void MultipleTrajectoryDrawer::SetTrajectoryActive(bool active) {
    for (const Ref<TrajectoryDrawer>& row : trajectories) row->SetTrajectoryActive(active);
}

void MultipleTrajectoryDrawer::CustomUpdate(float deltaTime) {
    for (const Ref<TrajectoryDrawer>& row : trajectories) row->CustomUpdate(deltaTime);
}

void MultipleTrajectoryDrawer::PaintDots(Color color) {
    for (const Ref<TrajectoryDrawer>& row : trajectories) row->PaintDots(color);
}

// --------------------------------------------------------------------------- a main row and its satellites

REGISTER(TrajectoryWithSatellitesDrawer)

std::size_t TrajectoryWithSatellitesDrawer::ShownCount() const {
    // The min gives 0 for an empty list, so the loops below never touch a missing main row. With
    // satellites off, the other rows are out of reach of these loops, so hide them before calling
    // SetSatellites(false).
    return std::min(trajectories.size(), isSatellitesEnable ? trajectories.size() : 1);
}

void TrajectoryWithSatellitesDrawer::Init() {
    // All rows are prepared, even while satellites are off, so they have their dots when they are
    // enabled later.
    for (const Ref<TrajectoryDrawer>& row : trajectories) row->Init();
}

// Places the rows at these distances from the main row, in multiples of `gap`: 0, +1, -1, +2, -2, ...
void TrajectoryWithSatellitesDrawer::UpdateTrajectory(Vector3 startPosition, float angle, float strength,
                                                      float ratio) {
    // A unit vector at right angles to the aim: for an angle of 0 it points straight up, and the
    // rows lie above and below each other.
    const Vector3 aside(-std::sin(angle), std::cos(angle), 0);
    for (std::size_t i = 0; i < ShownCount(); ++i) {
        // Integer division pairs the rows up: indices 1 and 2 give 1, 3 and 4 give 2. Odd ones go
        // to the positive side, so with a gap of 50 index 3 is at +100 and index 4 at -100.
        const float gaps = float((i + 1) / 2) * (i % 2 == 1 ? 1.f : -1.f);
        trajectories[i]->UpdateTrajectory(startPosition + aside * gaps * gap, angle, strength, ratio);
    }
}

void TrajectoryWithSatellitesDrawer::SetTrajectoryActive(bool active) {
    for (std::size_t i = 0; i < ShownCount(); ++i) trajectories[i]->SetTrajectoryActive(active);
}

void TrajectoryWithSatellitesDrawer::CustomUpdate(float deltaTime) {
    for (std::size_t i = 0; i < ShownCount(); ++i) trajectories[i]->CustomUpdate(deltaTime);
}

void TrajectoryWithSatellitesDrawer::PaintDots(Color color) {
    // Satellites that are off are not painted and keep their earlier colour until the next call
    // after they are enabled.
    for (std::size_t i = 0; i < ShownCount(); ++i) trajectories[i]->PaintDots(color);
}
