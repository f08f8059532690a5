// Runes light up around the victim, who floats up among them; the last one takes him apart. That has called
// somebody.

#include "game/fatalities/Hoist.h"
#include "sound/AudioManager.h"

class FatalityKunaiUpgrade : public FatalityHoist {
    FIELDS(FatalityKunaiUpgrade, FatalityHoist, startFatalityDelay, runeAnimationBlueprint,
           runePositionOffset, bigEffectBlueprint, smallEffectBlueprint, pawBlueprint, printBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float UNTIL_SOUND = 0.45f;  // its last stroke is the blow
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
        Cues cues = {{"fx_boom", [this, blow] { Boom(blow); }}};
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
    void Boom(const CollisionInfo& blow) {
        hasBurst = true;
        LetGo();
        BurstOpen();
        ShowBrutalityEffect();
        Shake(0.5f, 14);
        StartRoutine(PlayWithHim(blow));
    }

    // All those signs were for her: fish, mouse, milk. Now she plays.
    Routine PlayWithHim(CollisionInfo blow) {
        constexpr float FALLS = 1.5f, SKY = 900, STRIKES = 0.16f, HEAVY = 0.25f, PAT = 70, PATS = 0.13f,
                        LOOKS = 0.1f, LEAVES = 0.4f, PICTURE = 400;
        co_await Seconds(FALLS);
        if (IsOldJoke()) co_return co_await StagehandsWord(blow);
        const Vector3 toy = Remains() + Vector3(0, 30, 0);
        Frame(PICTURE, toy.x - Victim().Position().x);
        AudioManager::PlayAudioWithKey("nyan_cat_create_1");
        Ref<SceneObject> paw = Bring(pawBlueprint, toy + Vector3(0, SKY, 0));
        if (!paw) co_return;
        co_await MoveTo(paw, toy + Vector3(0, 2 * PAT, 0), HEAVY);
        co_await Seconds(HEAVY);
        for (int pat = 0; pat < 2; ++pat) {
            co_await MoveTo(paw, toy + Vector3(0, PAT / 3, 0), PATS, Ease::InQuad);
            AudioManager::PlayAudioWithKey("weapon_hit_soft");
            if (Ref<RigidBody> trunk = BodyOf(Body())) trunk->SetVelocity({0, 3 * PAT, 0});
            co_await MoveTo(paw, toy + Vector3(0, 2 * PAT, 0), 2 * PATS);
        }
        co_await Seconds(HEAVY);
        co_await MoveTo(paw, toy, STRIKES / 2, Ease::InQuad);
        Thud(Remains());
        HideBody();
        Leave(printBlueprint, toy);
        co_await Seconds(HEAVY);
        co_await MoveTo(paw, toy + Vector3(0, SKY, 0), LEAVES, Ease::InQuad);
        AudioManager::PlayAudioWithKey("nyan_cat_activation_2");
        co_await Seconds(LOOKS);
        Curtain();
    }

    float startFatalityDelay = 0, runePositionOffset = 500;  // seconds; so high he is lifted
    Ref<SceneObject> runeAnimationBlueprint, pawBlueprint, printBlueprint;
    AssetLink bigEffectBlueprint, smallEffectBlueprint;
    bool hasBurst = false;
};
REGISTER(FatalityKunaiUpgrade)
