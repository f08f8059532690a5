// Runes light up around the victim, who floats up among them; the last one takes him apart.

#include "engine/tween/Tween.h"
#include "game/fatalities/Hoist.h"
#include "sound/AudioManager.h"

class FatalityKunaiUpgrade : public FatalityHoist {
    FIELDS(FatalityKunaiUpgrade, FatalityHoist, startFatalityDelay, runeAnimationBlueprint,
           runePositionOffset, bigEffectBlueprint, smallEffectBlueprint, sealBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float UNTIL_SOUND = 1.35f;  // its last stroke is the blow
        Announce();
        co_await Seconds(startFatalityDelay);
        Hook();
        PutAway(blow);  // the first rune is made of it
        Frame(runePositionOffset + 320);
        Ref<SceneObject> circle = Bring(runeAnimationBlueprint, Root()->Position());
        Ref<Skeleton> runes = circle->GetBelow<Skeleton>();
        circle->SetPosition(2.f * Root()->Position() - SeatOf(circle));  // around him
        circle->SetParent(Root());
        runes->DrawWith(runes->Slot("seat"), Manager().CharacterAnimation());
        Effect(bigEffectBlueprint, circle, circle->Position());
        After(UNTIL_SOUND, [] { AudioManager::PlayAudioWithKey("neko_brutality"); });
        StartRoutine(Raise(runePositionOffset));
        StartRoutine(Quake());
        Cues cues = {{"fx_boom", [this] { Boom(); }}};
        for (const BoneData& bone : runes->Data()->Bones())
            if (bone.name.starts_with("fx_bone_"))
                cues["spawn_" + bone.name.substr(8)] = [this, runes, circle, name = bone.name] {
                    Effect(smallEffectBlueprint, circle, runes->BoneWorldPosition(runes->Bone(name)));
                };
        co_await Act(runes, "runes", cues);
    }

private:
    Routine Quake() {
        constexpr float GROWTH = 0.02f;  // a step
        for (float amplitude = 0; !hasBurst; amplitude += GROWTH) {
            Shake(0.1f, amplitude);
            co_await NextStep();
        }
    }
    void Boom() {
        hasBurst = true;
        LetGo();
        BurstOpen();
        ShowBrutalityEffect();
        Shake(0.5f, 14);
        StartRoutine(Accept());
    }

    // All in order.
    Routine Accept() {
        constexpr float FILED = 1.5f, STAMP = 0.12f, LARGE = 4, LEAN = -14;
        co_await Seconds(FILED);
        Ref<SceneObject> seal = Leave(sealBlueprint, {Remains().x, TopOfRemains(), 0});
        if (!seal) co_return;
        seal->SetAngle(LEAN);
        Tween::Run(seal, STAMP, [seal](float t) {
            seal->SetLocalScale(Lerp(LARGE, 1.5f, t));
        }).SetEase(Ease::InQuad);
        co_await Seconds(STAMP);
        AudioManager::PlayAudioWithKey("brutality_sign");
        Shake(0.2f, 8);
        Curtain();
    }

    float startFatalityDelay = 0, runePositionOffset = 500;  // seconds; so high he is lifted
    Ref<SceneObject> runeAnimationBlueprint, sealBlueprint;
    AssetLink bigEffectBlueprint, smallEffectBlueprint;
    bool hasBurst = false;
};
REGISTER(FatalityKunaiUpgrade)
