/*
 * Turns animation types and names into names that the fighter's skeleton really has, and picks
 * random variants. The lookups go through Existing, so an animation that the skeleton lacks comes
 * back as an empty string, which means that there is nothing to play. The lists of variants are
 * filled on first use and kept for later draws. Only SetAnimation starts anything; the other
 * methods just return names for the caller to play.
 */
#include "game/characters/CharacterAnimationCache.h"

#include "engine/core/Random.h"
#include "utils/CustomDebug.h"

std::string CharacterAnimationCache::Existing(std::string_view name) const {
    return skeleton && skeleton->Has(name) ? std::string(name) : std::string();
}

std::string CharacterAnimationCache::CurrentAnimation() const {
    return skeleton ? skeleton->PlayingName(BODY_TRACK) : std::string();
}

// Only bows and hand weapons have a draw animation; other launch types get an empty name.
std::string CharacterAnimationCache::DrawAnimation(WeaponLaunchType kind) const {
    if (kind == WeaponLaunchType::Bow) return Existing("bow_draw");
    if (kind == WeaponLaunchType::Hand) return Existing("grenade_draw");
    return {};
}

std::string CharacterAnimationCache::ShotAnimation(WeaponLaunchType kind) const {
    if (kind == WeaponLaunchType::Bow) return Existing("bow_shot");
    if (kind == WeaponLaunchType::Hand) return Existing("grenade_shot");
    return {};
}

// ---------------------------------------------------------------- variants

std::string CharacterAnimationCache::Variant(std::vector<std::string>& variants, const char* base,
                                             std::initializer_list<const char*> others) {
    // The list is built once, so `base` and `others` count only until something has been found. If
    // nothing was, the list stays empty and the next call searches again.
    if (variants.empty()) {
        auto add = [&](std::string_view name) {
            if (!Existing(name).empty()) variants.emplace_back(name);
        };
        for (const char* other : others) add(other);
        // Gaps in the numbering do no harm: with only winning_1 and winning_3 in the skeleton, the
        // list holds these two.
        for (int number = 1; number <= 5; ++number) add(Format("{0}_{1}", base, number));
    }
    return variants.empty() ? std::string() : CosmeticRandom().Element(variants);
}

// Starts from the fixed name "idle", not from IdleAnimationName, so changing that field doesn't
// affect the variants.
std::string CharacterAnimationCache::IdleVariant() {
    return Variant(idleVariants, "idle", {"idle", "taunt", "win", "anger"});
}
// Only numbered names such as get_skill_1 count. A skeleton without them falls back to an idle
// variant.
std::string CharacterAnimationCache::GetSkillVariant() {
    std::string variant = Variant(getSkillVariants, "get_skill");
    return variant.empty() ? IdleVariant() : variant;
}
std::string CharacterAnimationCache::WinAnimationVariant() {
    std::string variant = Variant(winVariants, "winning");
    return variant.empty() ? IdleVariant() : variant;
}

// The draw comes before the lookup, so the result can be empty even if the skeleton has the other
// animation.
std::string CharacterAnimationCache::FatalityAnimation() const {
    return Existing(CosmeticRandom().Chance(0.5f) ? "death_by_fire" : "death_by_shock");
}

// ---------------------------------------------------------------- by type and name

std::string CharacterAnimationCache::AnimationByType(CharacterAnimationType type) {
    switch (type) {
        case CharacterAnimationType::None:
            return {};
        case CharacterAnimationType::Idle:
            return IdleAnimation();
        case CharacterAnimationType::IdleVariant:
            return IdleVariant();
        case CharacterAnimationType::Spawn:
            return Existing("spawn");
        case CharacterAnimationType::EmoteScare:
            return Existing("scare");
        case CharacterAnimationType::EmoteTaunt:
            return Existing("taunt");
        case CharacterAnimationType::EmoteAnger:
            return Existing("anger");
        case CharacterAnimationType::Win:
            return Existing("win");
        case CharacterAnimationType::Lose:
            return Existing("lose");
        // GetSkillVariant ends up here too: it has meaning only as the `next` of SetAnimation.
        default:
            CustomDebug::LogWarning("Can't find animation: " + ToText(type));
            return {};
    }
}

// The list tells a misspelt name from an animation that this skeleton merely lacks: the first is
// logged, the second quietly returns empty. A new animation must be added here to be found by
// name.
std::string CharacterAnimationCache::AnimationByName(std::string_view name) const {
    static constexpr std::string_view KNOWN[] = {"win",
                                                 "face_hit",
                                                 "shock_idle",
                                                 "aim",
                                                 "spawn",
                                                 "face_scream",
                                                 "death_by_fire",
                                                 "face_ko",
                                                 "face_default",
                                                 "scare",
                                                 "fire",
                                                 "stand_up",
                                                 "default",
                                                 "anger",
                                                 "shock",
                                                 "taunt",
                                                 "death_by_shock",
                                                 "lose",
                                                 "death_by_freeze",
                                                 "fatality_small_shark",
                                                 "finish_him"};
    if (name.empty()) return {};
    // Handled apart from the list because IdleAnimationName may stand for another animation.
    if (name == "idle") return IdleAnimation();
    if (std::find(std::begin(KNOWN), std::end(KNOWN), name) != std::end(KNOWN)) return Existing(name);
    CustomDebug::LogWarning("Can't find animation: " + std::string(name));
    return {};
}

bool CharacterAnimationCache::SetAnimation(CharacterAnimationType type, float probability,
                                           CharacterAnimationType next) {
    // With a probability of 30, a draw of 30 still plays and 31 doesn't; at 100 no draw is too
    // high.
    if (probability < float(CosmeticRandom().Integer(0, 100))) return false;
    const std::string animation = AnimationByType(type);
    // A name that isn't empty also proves that the skeleton exists, so it is used below without a
    // check.
    if (animation.empty()) return false;
    skeleton->Play(BODY_TRACK, animation, false);

    // Other values of `next` queue nothing, and the result is true all the same.
    std::string following;
    if (next == CharacterAnimationType::Idle) following = IdleAnimation();
    if (next == CharacterAnimationType::IdleVariant) following = IdleVariant();
    if (next == CharacterAnimationType::GetSkillVariant) following = GetSkillVariant();
    if (!following.empty()) skeleton->Queue(BODY_TRACK, following, true);
    return true;
}
