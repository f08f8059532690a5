#pragma once
// Finds a fighter's animations by type or name, and chooses among variants. The names that it returns are
// empty if the skeleton has no such animation.

#include "engine/skeleton/Skeleton.h"
#include "game/HitRecords.h"

ENUM(CharacterAnimationType, None = 0, Idle = 1, Spawn = 2, EmoteScare = 3, EmoteTaunt = 4, EmoteAnger = 5,
     Win = 6, Lose = 7, IdleVariant = 8, GetSkillVariant = 9)

class CharacterAnimationCache {
public:
    // Animation tracks. The body track includes the face; winding up for a throw is added to the aim.
    static constexpr int BODY_TRACK = 0, AIM_TRACK = 1, WIND_UP_TRACK = 2, SHOCK_IDLE_TRACK = 3,
                         SHOCK_TRACK = 6;

    explicit CharacterAnimationCache(const Ref<Skeleton>& skeleton) : skeleton(skeleton) {}

    std::string Existing(std::string_view name) const;  // returns the name if the skeleton has this animation
    std::string CurrentAnimation() const;               // on the body track
    std::string IdleAnimationName = "idle";
    std::string IdleAnimation() const { return Existing(IdleAnimationName); }
    std::string DrawAnimation(WeaponLaunchType kind) const;
    std::string ShotAnimation(WeaponLaunchType kind) const;

    // Return a random variant.
    std::string IdleVariant();
    std::string GetSkillVariant();
    std::string WinAnimationVariant();
    std::string FatalityAnimation() const;  // death by fire or by a shock, chosen at random

    std::string AnimationByType(CharacterAnimationType type);
    std::string AnimationByName(std::string_view name) const;  // unknown names are logged, and return empty

    // Plays the animation with that chance in percent, followed by `next` in a loop. Returns false if the
    // animation isn't played this time.
    bool SetAnimation(CharacterAnimationType type, float probability, CharacterAnimationType next);

private:
    std::string Variant(std::vector<std::string>& variants, const char* base,
                        std::initializer_list<const char*> others = {});

    Ref<Skeleton> skeleton;
    std::vector<std::string> idleVariants, getSkillVariants, winVariants;
};
