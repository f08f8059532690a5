#include "engine/tween/Tween.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// The skull drinks his soul through a straw that isn't there. His hat comes down on it. It nods: a good fit.
class FatalityMagicSkull : public FatalityBase {
    FIELDS(FatalityMagicSkull, FatalityBase, delayBeforeStart, explodeDelay, skullBlueprint, ghostBlueprint,
           burningBodyEffectBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float PICTURE = 480, ABOVE = 130, RISE = 0.45f, FALL = 0.35f, NODS = 24, NOD = 0.16f,
                        QUIET = 0.6f, SIZE = 1.6f, CLOSER = 320;
        static constexpr Vector3 FITS{0, -34, 0};
        Present(PICTURE);
        AudioManager::PlayAudioWithKey("magic_skull_fatality_ghost");
        PutAway(blow);
        Ref<SceneObject> skull = Leave(skullBlueprint, blow.position, Victim().IsFlipped());
        if (!skull) co_return BurstOpen();
        LookAt(skull);
        const Vector3 above = AboveHead(ABOVE);
        co_await MoveTo(skull, above, RISE, Ease::OutBack);
        co_await Seconds(delayBeforeStart);
        DeathClip("death_by_skull");
        AudioManager::PlayAudioWithKey("magic_skull_fatality_explode");
        Ref<SceneObject> ghost = Bring(ghostBlueprint, AboveHead(0));
        co_await Drink(ghost, above);
        Ref<SceneObject> hat = TakeFace();
        Burst();
        KeepOnly({"arm_l", "arm_r", "thigh_l", "thigh_r"});
        for (const char* part : {"arm_l", "arm_r", "thigh_l", "thigh_r"})
            if (Ref<BoneFollower> limb = Manager().GetUtilityBone(part))
                Own(Effect(burningBodyEffectBlueprint, &limb->Object(), limb->Position()));
        Wound();
        AudioManager::StopAudioWithKey("magic_skull_fatality_explode", 0);
        AudioManager::PlayAudioWithKey("rocket_explosion");
        AudioManager::PlayAudioWithKey("frozen_spear_fatality_explode_4");
        co_await Seconds(QUIET / 2);
        Frame(CLOSER);
        co_await MoveTo(skull, Floor() + Vector3(0, 40, 0), FALL, Ease::InQuad);
        AudioManager::PlayAudioWithKey("weapon_ground_wood");
        co_await MoveTo(hat, skull->Position() + FITS, QUIET, Ease::InQuad);
        Wear(skull, hat, FITS / SIZE, 1 / SIZE);
        co_await Seconds(QUIET / 2);
        Curtain();
        for (int nod = 0; nod < 2; ++nod) {
            co_await Turn(skull, Victim().IsFlipped() ? NODS : -NODS, NOD);
            AudioManager::PlayAudioWithKey("character_hit_bones", 0.4f);
            co_await Turn(skull, 0, NOD);
        }
    }

private:
    // Up it goes, long and thin, and holds on to him by its tail.
    Routine Drink(Ref<SceneObject> ghost, Vector3 mouth) {
        constexpr float THIN = 0.4f, LONG = 1.9f, SWALLOWED = 0.16f;
        if (!ghost) co_return;
        const Vector3 from = ghost->Position();
        Tween::Run(ghost, explodeDelay, [=](float t) {
            ghost->SetPosition(from + (mouth - from) * t * 0.5f);
            ghost->SetLocalScale({Lerp(1, THIN, t), Lerp(0.2f, LONG, t), 1});
        }).SetEase(Ease::InOutSine);
        co_await Seconds(explodeDelay);
        Tween::Run(ghost, SWALLOWED, [=, now = ghost->Position()](float t) {
            ghost->SetPosition(now + (mouth - now) * t);
            ghost->SetLocalScale(Vector3(THIN * (1 - t), LONG * (1 - t), 1));
        });
        co_await Seconds(SWALLOWED);
        AudioManager::PlayAudioWithKey("joker_grenade_fatality_eat_finished");
        ghost->SetActive(false);
    }

    float delayBeforeStart = 0, explodeDelay = 0;
    Ref<SceneObject> skullBlueprint, ghostBlueprint;
    AssetLink burningBodyEffectBlueprint;
};
REGISTER(FatalityMagicSkull)
