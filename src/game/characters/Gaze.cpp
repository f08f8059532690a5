#include "game/characters/Gaze.h"

#include "engine/skeleton/Skeleton.h"
#include "game/flow/match/Level.h"
#include "game/weapons/WeaponGeneral.h"

REGISTER(Gaze)

namespace {
constexpr float HIGHEST = 32, LOWEST = -18;  // degrees
constexpr float SHARE_OF_A_STEP = 0.14f;     // of the way that is left
constexpr float SMALLEST = 0.2f;
}  // namespace

void Gaze::Describe(Class<Gaze>& c) {
    c.Extends<Component>();
}

void Gaze::OnEnable() {
    character = Get<CharacterBase>();
    if (!character || !character->SkeletonAnimation()) return;
    Ref<const Referable> self = this;
    posed = character->SkeletonAnimation()->OnPosed.Connect(self, [this] { TurnHead(); });
}

void Gaze::OnDisable() {
    posed.End();
}

// To what the camera follows, as long as it is in front of him.
float Gaze::WantedAngle() const {
    Ref<Level> level = character->GetLevel();
    if (!level || !level->CameraTargetWeapon || !level->CameraTargetWeapon->IsActive()) return 0;
    const Vector2 way = Flat(level->CameraTargetWeapon->Position() - character->BodyTransform()->Position());
    const float ahead = character->IsFlipped() ? -way.x : way.x;
    return ahead > 0 ? std::clamp(ToDegrees(std::atan2(way.y, ahead)), LOWEST, HIGHEST) : 0;
}

void Gaze::TurnHead() {
    const bool isFree = character && !character->IsDead() && !character->IsInRagdoll();
    turned += ((isFree ? WantedAngle() : 0) - turned) * SHARE_OF_A_STEP;
    if (!isFree || std::abs(turned) < SMALLEST) return;
    Skeleton& skeleton = *character->SkeletonAnimation();
    const int head = skeleton.Bone("head");
    if (head < 0) return;
    const float up = skeleton.IsFlipped() ? -turned : turned;
    skeleton.PlaceBone(head, skeleton.BonePosition(head), skeleton.BoneAngle(head) + up);
}
