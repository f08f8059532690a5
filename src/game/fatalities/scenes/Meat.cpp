/*
 * Brings the mammoth on from the side away points to, lets it stop on the remains, and then tosses
 * the weapon up to it as its missing leg. Without a mammoth the scene ends at once.
 */
#include "game/fatalities/LastWord.h"

// The meat is a mammoth's leg. The mammoth comes to get it back, and treads on the victim.
class FatalityMeat : public FatalityLastWord {
    FIELDS(FatalityMeat, FatalityLastWord, mammothBlueprint)
protected:
    Routine LastWord(CollisionInfo hit) override {
        constexpr float OFFSCREEN = 760, SPEED = 620, SNIFFS = 0.3f, FITS = 0.35f, JUMPS = 0.4f,
                        STRIDE = 0.35f, HIP = 78, KNEE = 70;
        Ref<SceneObject> mammoth =
            LeaveProp(mammothBlueprint, Remains() + Vector3(away * OFFSCREEN, 0, 0), away > 0);
        if (!mammoth) co_return;
        Ref<Skeleton> puppet = mammoth->GetBelow<Skeleton>();
        Ref<SceneObject> leg = WeaponProp(hit);
        puppet->Play(0, "limp", true);
        Shake(OFFSCREEN / SPEED, 3);
        // The walk takes 760 / 620 = about 1.23 seconds, so steps sound at 0, 0.35, 0.7 and 1.05.
        for (float step = 0; step < OFFSCREEN / SPEED; step += STRIDE)
            After(step, [] { Sounds::Play("brick_ground_hit", {.pitch = 0.6f}); });
        co_await MoveTo(mammoth, Remains(), OFFSCREEN / SPEED, Ease::Linear);
        puppet->Play(0, "stand", true);
        Thud(Remains(), BODY);
        HideBody();
        co_await Seconds(SNIFFS);
        // With away at 1 the leg lands 78 units left of the mammoth's position and 70 above it.
        co_await Toss(leg, mammoth->Position() + Vector3(-away * HIP, KNEE, 0), 90, -away, FITS);
        if (leg) leg->SetActive(false);
        Sounds::PlayAudioWithKey("buy_character");
        puppet->Play(0, "glad", true);
        co_await Seconds(JUMPS);
    }

private:
    Ref<SceneObject> mammothBlueprint;
};
REGISTER(FatalityMeat)
