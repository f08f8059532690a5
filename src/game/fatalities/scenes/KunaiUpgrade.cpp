// Runes light up around the victim, who floats up among them; the last one takes him apart.

#include "game/fatalities/Hoist.h"
#include "game/weapons/WeaponGeneral.h"
#include "sound/AudioManager.h"

class FatalityKunaiUpgrade : public FatalityHoist {
    FIELDS(FatalityKunaiUpgrade, FatalityHoist, startFatalityDelay, runeAnimationBlueprint,
           runePositionOffset, bigEffectBlueprint, smallEffectBlueprint)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float UNTIL_SOUND = 1.35f;  // its last stroke is the blow
        Announce();
        ShowBrutalityEffect(1, true, true);
        co_await Seconds(startFatalityDelay);
        Hook();
        if (Ref<WeaponGeneral> thrown = Manager().GetLevel()->ActiveWeapon())
            thrown->Object().SetActive(false);  // the first rune is made of it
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
        Shake(0.5f, 14);
    }

    float startFatalityDelay = 0, runePositionOffset = 500;  // seconds; so high he is lifted
    Ref<SceneObject> runeAnimationBlueprint;
    AssetLink bigEffectBlueprint, smallEffectBlueprint;
    bool hasBurst = false;
};
REGISTER(FatalityKunaiUpgrade)
