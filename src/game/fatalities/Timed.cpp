// Scenes in several steps.

#include "engine/core/Clock.h"
#include "engine/core/Curve.h"
#include "engine/core/Random.h"
#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "game/weapons/WeaponGeneral.h"
#include "sound/AudioManager.h"

// Into a hole in the air, and out in pieces.
class FatalityHole : public FatalityBase {
    FIELDS(FatalityHole, FatalityBase, delayBeforeStart, holeEffectBlueprint, bloodEffectMultiplier)
protected:
    // With the default delay of 5 and a clip of 2.2 seconds, `seconds` is 2 and `outside` is 5 - 2
    // - 0.4 = 2.6. The body vanishes at 2 seconds and CrashCharacter starts at 4.6. A longer clip
    // shortens `outside` by as much, so the crash keeps its time. The clip may last at most
    // delayBeforeStart - 1.2 seconds, or less than the one second waited for below would be left.
    Routine Play(CollisionInfo) override {
        constexpr float BEFORE_CLIP_ENDS = 0.2f;
        for (const char* sound : {"fatality_start", "turtle_shell_activation", "magic_arrow_activation_1",
                                  "magic_arrow_fatality_2"})
            AudioManager::PlayAudioWithKey(sound);
        if (Ref<Collider> head = Victim().HeadCollider())
            Own(Effect(holeEffectBlueprint, &Manager().GetLevel()->Object(), head->Position()));
        const float seconds = DeathClip(FatalityManager::DEATH_HOLE) - BEFORE_CLIP_ENDS;
        const float outside = delayBeforeStart - seconds - 2 * BEFORE_CLIP_ENDS;
        // This counts from the start of the clip, not from the moment when the body vanishes.
        After(outside, [] { AudioManager::StopAudioWithKey("magic_arrow_fatality_2", 0); });
        co_await Seconds(seconds);
        HideBody();
        Shake(outside, 4);  // it chews
        co_await Seconds(1);
        AudioManager::PlayAudioWithKey("magic_arrow_fatality_1");
        co_await Seconds(outside - 1);
        co_await CrashCharacter();
    }
    // Play awaits this as its last step, with the body already hidden. A subclass overrides it to
    // change how he comes out and keeps the way in.
    virtual Routine CrashCharacter() {
        AudioManager::PlayAudioWithKey("turtle_shell_activation");
        AudioManager::PlayAudioWithKey("frozen_spear_fatality_explode_4", 0.5f);
        Gore(Head());
        Gore(Body());
        // The loop starts at 1, so a multiplier of 5 adds four bursts of guts to the Gore above,
        // and 1 or less adds none.
        if (Ref<FatalityEffect> effects = Effects(); effects && Body())
            for (int more = 1; more < bloodEffectMultiplier; ++more)
                effects->EmitGutsEffect(Victim().CharacterType(), &Object(), Body()->Position(),
                                        Body()->Object().Angle());
        Shake(1, 5);
        co_await Seconds(0.1f);
        Cheer();
    }

    AssetLink holeEffectBlueprint;

private:
    float delayBeforeStart = 5;  // seconds until he comes out
    int bloodEffectMultiplier = 5;
};
REGISTER(FatalityHole)

// Swallowed in one piece, he comes out of another hole as what a master folds of him.
class FatalityFireShuriken : public FatalityHole {
    FIELDS(FatalityFireShuriken, FatalityHole, partsOfBody, bloodEffectBlueprint, portalOffset,
           timeBetweenBodiesPartsAppear)
protected:
    // Replaces the base's ending without calling it, so the extra guts and the final shake do not
    // happen here.
    Routine CrashCharacter() override {
        const Vector3 hole = AboveHead(0) + portalOffset;
        Own(Effect(holeEffectBlueprint, &Manager().GetLevel()->Object(), hole));
        AudioManager::PlayAudioWithKey("fire_shuriken_fatality_explode");
        for (const Ref<SceneObject>& part : partsOfBody) {
            // Release starts a flight and returns at once. With the default 0.1 seconds between
            // parts, many birds share the air, and the cheer comes while the last ones still fly.
            Release(part, hole);
            Effect(bloodEffectBlueprint, nullptr, hole);
            co_await Seconds(timeBetweenBodiesPartsAppear);
        }
        Gore(Head());
        Cheer();
        AudioManager::StopAudioWithKey("fire_shuriken_fatality_explode", 0);
    }

private:
    // Paper beats its wings by growing narrow.
    void Release(const Ref<SceneObject>& crane, Vector3 from) {
        constexpr float SECONDS = 2, FAR = 1100, BEATS = 8, NARROW = 0.55f;
        Ref<SceneObject> bird = Bring(crane, from);
        if (!bird) return;
        // Between 15 and 165 degrees the way leads upwards, to either side: at 90 the bird flies
        // straight up, at 165 far to the left and a little up.
        const Vector3 way(Direction(Random().Number(15, 165)) * FAR, 0);
        // A bird that flies left is mirrored by a negative width. The beat below multiplies this
        // size, so the mirroring lasts for the whole flight.
        const Vector3 size = bird->LocalScale() * Vector3(way.x < 0 ? -1 : 1, 1, 1);
        Tween::Run(bird, SECONDS, [=](float t) {
            bird->SetPosition(from + way * t);
            // The absolute cosine is 1 at t = 0, falls to 0 at t = 1/16 and is back at 1 at t =
            // 1/8, which makes eight beats from full width to full width. As t is eased, the beats
            // quicken along with the flight.
            const float beat = std::abs(std::cos(BEATS * PI * t));
            bird->SetLocalScale(size * Vector3(1, Lerp(NARROW, 1, beat), 1));
        }).SetEase(Ease::InSine);
    }

    std::vector<Ref<SceneObject>> partsOfBody;
    AssetLink bloodEffectBlueprint;
    Vector3 portalOffset{0};  // of the second hole, from his head
    float timeBetweenBodiesPartsAppear = 0.1f;
};
REGISTER(FatalityFireShuriken)

// Parts swell until they burst, and he stands there for as long as his head is on.
class FatalityPulse : public FatalityBase {
    FIELDS(FatalityPulse, FatalityBase, pulseCurve, timePulse, randomDelay, pulseParts)
protected:
    Routine Play(CollisionInfo) override {
        AudioManager::PlayAudioWithKey("fatality_start");
        AudioManager::PlayAudioWithKey("fatality_pulse");
        Victim().ApplyCharacterRagdoll(false);
        Ref<RigidBody> trunk = BodyOf(Body());
        // Held still by being kinematic, the trunk does not fall while parts burst. The same body
        // must be released after the loop.
        if (trunk) trunk->SetKinematic(true);
        // With the time of their pulse; below 0 they wait. The head bursts last.
        std::vector<std::pair<Ref<BoneFollower>, float>> swelling;
        // The head gets the longest wait, and the others a random share of it. With a randomDelay
        // of 1, an arm at -0.3 starts to swell after 0.3 seconds and the head after 1. As all
        // pulses last equally long, no part bursts later than the head.
        for (const Ref<BoneFollower>& bone : Manager().GetUtilityBones(pulseParts))
            if (bone)
                swelling.emplace_back(bone, bone == Head() ? -randomDelay : -Random().Number(0, randomDelay));
        bool hasBurst = false;
        while (!swelling.empty()) {
            co_await NextStep();
            for (auto& [bone, now] : swelling) {
                now += Clock::STEP;
                // Dividing by timePulse gives the curve a position from 0 to 1. From the end of
                // the pulse on, the size is 0, so the part is gone when its explosion appears. A
                // timePulse of 0 never reaches the division.
                if (now > 0) Scale(bone, now < timePulse ? pulseCurve.At(now / timePulse) : 0);
                if (now < timePulse) continue;
                ExplodePart(bone);
                // Only the first burst of the scene draws a cheer.
                if (!std::exchange(hasBurst, true)) Cheer();
            }
            // Parts are removed after the loop, since erasing inside it would invalidate the
            // iteration. The test matches the one for bursting, so a part explodes just once.
            std::erase_if(swelling, [this](const auto& part) { return part.second >= timePulse; });
        }
        if (trunk) trunk->SetKinematic(false);
    }
    // Called once for each part, after it has shrunk to nothing. The head adds brain and guts,
    // thrown up and down, and the wound.
    virtual void ExplodePart(const Ref<BoneFollower>& bone) {
        Ref<FatalityEffect> effects = Effects();
        if (!effects) return;
        const CharacterType type = Victim().CharacterType();
        effects->EmitExplodeEffect(type, &Object(), bone->Position(), bone->Object().Angle());
        if (bone == Head()) {
            Blood(Body(), Body()->Position(), Body()->Object().Angle());
            effects->EmitBrainEffect(type, &Object(), Body()->Position(), Body()->Object().Angle());
            effects->EmitGutsEffect(type, &Object(), bone->Position(), bone->Object().Angle());
            effects->EmitBrain(&Object(), bone->Position(), {0, 1, 0});
            effects->EmitGuts(&Object(), bone->Position(), {0, -1, 0});
            Wound();
        }
        // This is not limited to the head, so the first part to burst already costs him the
        // weapon.
        if (Ref<WeaponGeneral> weapon = Manager().GetLevel()->ActiveWeapon()) weapon->RemoveFromCharacter();
    }

private:
    void Scale(const Ref<BoneFollower>& bone, float scale) {
        Ref<Skeleton> puppet = Manager().CharacterAnimation();
        puppet->SetBoneScale(puppet->Bone(bone->BoneName()), Vector2(scale));
    }
    Curve pulseCurve;  // size of a part over its pulse
    float timePulse = 1, randomDelay = 0;
    FatalityParts pulseParts = FatalityParts::None;
};
REGISTER(FatalityPulse)

// The bass takes the head off altogether.
class FatalityDubStepGrenade : public FatalityPulse {
    FIELDS(FatalityDubStepGrenade, FatalityPulse)
protected:
    // The base shows the burst for all parts; what follows is for the head alone. It also runs
    // when the base has returned early for want of effects.
    void ExplodePart(const Ref<BoneFollower>& bone) override {
        FatalityPulse::ExplodePart(bone);
        if (bone != Head()) return;
        BreakAllJoint(BodyOf(bone));
        Blood(Body(), bone->Position(), Body()->Object().Angle() + 90);
    }
};
REGISTER(FatalityDubStepGrenade)
