#include "game/characters/Ice.h"

#include "engine/scene/Resources.h"
#include "engine/tween/Tween.h"
#include "game/Match.h"
#include "game/characters/CharacterBase.h"
#include "game/characters/DamageFactors.h"
#include "game/world/EffectType.h"
#include "game/world/EffectsManager.h"
#include "sound/Sounds.h"
#include "utils/ObjectPool.h"
#include "utils/Scheduler.h"

static constexpr const char* STIFF_POSE = "death_by_freeze";

void Ice::Freeze(const CollisionInfo& hit) {
    if (fighter.IsDead() || IsFrozen() || fighter.Health() <= DamageOf(hit)) return;
    fighter.SetAnimation(0, STIFF_POSE, false);
    state = State::Struck;
    Sounds::PlayAudioWithKey("character_freeze");
}

// The ice closes around a fighter who still stands; one who was knocked over is only stiff. If he dies, the
// ice bursts.
void Ice::AfterHit() {
    if (fighter.IsDead()) {
        state = State::None;
        if (effect) Burst(std::exchange(effect, nullptr));
    } else if (state == State::Struck) {
        state = fighter.IsInRagdoll() ? State::Stiff : State::Encasing;
        if (IsEncasing()) effect = fighter.ShowEffect(InGameCharactersVfxType::Freeze, 0);
    }
}

void Ice::Burst(const Ref<SceneObject>& ice) const {
    constexpr float SECONDS = 2;
    if (ice) ObjectPoolHelper::ReturnToPool(ice);
    fighter.ShowEffect(InGameCharactersVfxType::UnFreeze, SECONDS);
}

// Ice doesn't stop explosions and fires: a third of the weapons do little else, and would be useless against
// a frozen fighter.
bool Ice::Stops(const CollisionInfo& hit) const {
    return IsEncasing() && (hit.collider || hit.fatalityActvationType == FatalityActivationType::AnyType);
}

void Ice::Melt() {
    Unfreeze();
    state = State::None;
}

// The ice cracks and shakes, then bursts. A little later, the fighter moves again.
void Ice::Unfreeze() {
    constexpr float CRACKING_SECONDS = 0.9f, EFFECT_SECONDS = 2, SHIVER = 4;  // degrees
    constexpr float THAW_SECONDS = 2.1f;  // until the fighter moves again, in real time
    constexpr Vector3 LABEL_HEIGHT(0, 200, 0);
    if (!IsEncasing()) return;
    state = State::Stiff;
    const Ref<SceneObject> ice = std::exchange(effect, nullptr);
    fighter.GetLevel()->ShowLabel(InGameUiVfxType::Frozen, fighter.BodyPosition() + LABEL_HEIGHT);
    EffectsManager::ShowAt(Resources::Blueprint("effects/IceCracks"), fighter.BodyPosition(), EFFECT_SECONDS);
    Tween::To(
        &fighter, CRACKING_SECONDS,
        [ice](float time) {
            if (ice) ice->SetLocalAngle(SHIVER * time * std::sin(time * 50));
        },
        0.f, 1.f);
    Later(&fighter, CRACKING_SECONDS, [this, ice] { Burst(ice); });
    LaterInRealTime(&fighter, THAW_SECONDS, [&fighter = fighter] {
        if (fighter.SkeletonAnimation()->PlayingName(0) != STIFF_POSE) return;  // another animation started
        Sounds::PlayAudioWithKey("character_freeze");
        fighter.SetAnimation(0, "idle", true);
    });
}
