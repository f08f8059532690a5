/*
 * Eases the head angle a little in each step and adds it to the animated pose. OnStep updates
 * headAngle and decides whether TurnHead is connected; TurnHead then applies that angle each time
 * the skeleton has been posed.
 */
#include "game/characters/Gaze.h"

#include "engine/skeleton/Skeleton.h"
#include "game/Match.h"

REGISTER(Gaze)

namespace {
constexpr float HIGHEST = 32, LOWEST = -18;  // degrees
// From 0 towards 30 degrees, the first step turns 4.2 and the second about 3.6.
constexpr float SHARE_OF_A_STEP = 0.14f;     // fraction of the remaining angle that the head turns per step
// The easing only approaches 0, so this threshold in degrees is what ends the subscription.
constexpr float SMALLEST = 0.2f;
}  // namespace

void Gaze::OnStep() {
    Ref<CharacterBase> character = Get<CharacterBase>();
    const bool isFree = (followed || !character->IsDead()) && !character->IsInRagdoll();
    headAngle += ((isFree ? WantedAngle(*character) : 0) - headAngle) * SHARE_OF_A_STEP;
    // In a ragdoll the head is let go at once, while headAngle keeps easing to 0.
    const bool isTurned = isFree && std::abs(headAngle) >= SMALLEST;
    if (isTurned == posed.IsConnected()) return;
    posed.Disconnect();
    if (isTurned)
        posed = character->SkeletonAnimation()->OnPosed.Connect(Ref<const Referable>(this),
                                                                [this] { TurnHead(); });
}

void Gaze::OnDisable() {
    posed.Disconnect();
}

// Angle of the head towards what the fighter looks at; 0 if there is nothing, or if it is behind him.
float Gaze::WantedAngle(const CharacterBase& character) const {
    Ref<Match> level = character.GetLevel();
    const Ref<SceneObject> sight = followed && followed->IsLive() ? followed
                                   : level                        ? level->GazeTarget()
                                                                  : Ref<SceneObject>();
    if (!sight) return 0;
    const Vector2 way = Flat(sight->Position() - character.BodyTransform()->Position());
    // Measured in the facing direction: for a flipped fighter, a target 100 to the left is 100
    // ahead.
    const float ahead = character.IsFlipped() ? -way.x : way.x;
    return ahead > 0 ? std::clamp(ToDegrees(std::atan2(way.y, ahead)), LOWEST, HIGHEST) : 0;
}

void Gaze::TurnHead() {
    Skeleton& skeleton = *Get<CharacterBase>()->SkeletonAnimation();
    const int head = skeleton.Bone("head");
    const float up = skeleton.IsFlipped() ? -headAngle : headAngle;
    skeleton.PlaceBone(head, skeleton.BonePosition(head), skeleton.BoneAngle(head) + up);
}
