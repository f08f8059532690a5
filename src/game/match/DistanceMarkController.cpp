#include "game/match/DistanceMarkController.h"

#include "game/IGameScreen.h"
#include "game/characters/Character.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/CameraController.h"

namespace {
constexpr float UNITS_PER_STEP = 100;  // world units per unit of the displayed distance
constexpr float FAR = 0.4f;            // fraction of the view's width; there is no mark for nearer opponents
// World units from the edge of the view to the opponent. If he is nearer, the mark would cover him.
constexpr float HIDDEN = 25;
}  // namespace

DistanceMarkController::DistanceMarkController(IDistanceMark* mark, Vector2 offset,
                                               const Ref<CameraController>& controller,
                                               const Ref<Level>& match)
    : distanceMark(mark), characterOffset(offset), cameraController(controller), level(match) {
    if (!distanceMark) return;
    markObject = distanceMark->CurrentSceneObject();
    distanceMark->SetMainCam(cameraController->CachedCamera());
}

void DistanceMarkController::Update() {
    if (!markObject) return;
    SetActive(IsLevelStateReady());
    if (isActive) UpdatePosition();
}

bool DistanceMarkController::IsLevelStateReady() const {
    if (level->teams.IsFatalityExecutingReady()) return false;  // both fighters are in view by then
    const auto& acting = level->teams.ActiveCharacters();
    if (std::none_of(acting.begin(), acting.end(), [](const auto& c) { return c && !c->IsDead(); }))
        return false;
    Ref<WeaponGeneral> weapon = level->ActiveWeapon();
    return weapon && (weapon->IsFlying() || !weapon->IsShooted) &&
           !level->teams.AliveInactiveCharacters().empty();
}

void DistanceMarkController::SetActive(bool active) {
    if (active == isActive) return;
    isActive = active;
    distanceMark->SetIsVisible(active);
}

void DistanceMarkController::UpdatePosition() {
    Ref<WeaponGeneral> weapon = level->ActiveWeapon();
    // The distance from the flying weapon, or from the active fighter, to the nearest opponent.
    const Vector3 start =
        weapon->IsFlying() ? weapon->Position() : level->teams.ActiveCharacter()->Position();
    const float from = start.x,
                opponentX = Teams::Nearest(level->teams.AliveInactiveCharacters(), start)->BoyPosition().x;
    // The mark's side depends on the camera, not on the weapon, which may have rolled far past the opponents.
    const float cameraX = cameraController->Position().x - characterOffset.x,
                distance = std::abs(from - opponentX);
    distanceMark->SetIsFlipped(cameraX > opponentX);
    distanceMark->SetDistance(int(distance / UNITS_PER_STEP));
    distanceMark->SetPosition();
    // Once the weapon has reached the opponents there is no distance to show, even if the camera follows a
    // victim who was knocked away from them.
    const Rect seen = cameraController->CachedCamera()->VisibleArea();
    distanceMark->SetIsVisible(distance > FAR * seen.Size().x &&
                               (opponentX < seen.min.x - HIDDEN || opponentX > seen.max.x + HIDDEN));
}

void DistanceMarkController::ForceDisable() {
    if (markObject) markObject->SetActive(false);
}
