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
        const bool isOld = IsOldJoke();
        BurstOpen();
        if (!isOld) HideBody();
        ShowBrutalityEffect();
        Shake(0.5f, 14);
        StartRoutine(isOld ? Tidy(blow) : PlayWithHim());
    }

    Routine Tidy(CollisionInfo blow) {
        constexpr float FALLS = 1.5f;
        co_await Seconds(FALLS);
        co_await StagehandsWord(blow);
    }
    // All those signs were for her: fish, mouse, milk. Now she plays.
    Routine PlayWithHim() {
        constexpr float CLEARS = 0.8f, SKY = 900, FALLS = 0.35f, CHIN = 6, SIZE = 1.3f, PICTURE = 440,
                        COMES = 0.25f, WAITS = 0.35f, HAT = 140, PAT = 60, PATS = 0.12f, HOP = 34, ASIDE = 44,
                        STRIKES = 0.08f, HOLDS = 0.3f, LEAVES = 0.4f, LOOKS = 0.4f, PRINT = 40;
        co_await Seconds(CLEARS);
        Ref<SceneObject> head = TakeHead();
        Ref<SceneObject> paw = Bring(pawBlueprint, Floor() + Vector3(0, SKY, 0));
        if (!head || !paw) co_return Curtain();
        Frame(PICTURE);
        const Vector3 place = Floor() + Vector3(0, CHIN, 0);
        head->SetPosition(place + Vector3(0, SKY, 0));
        head->SetAngle(0);
        head->SetLocalScale(head->LocalScale() * SIZE);
        co_await MoveTo(head, place, FALLS, Ease::InQuad);
        AudioManager::PlayAudioWithKey("weapon_ground_soft");
        const float top = std::min(head->GetBelow<Picture>()->Bounds().max.y, place.y + HAT);
        const Vector3 crown(place.x, top, 0), above = crown + Vector3(0, PAT, 0);
        AudioManager::PlayAudioWithKey("nyan_cat_create_1");
        co_await MoveTo(paw, above, COMES);
        co_await Seconds(WAITS);
        for (float side : {1.f, -1.f}) {
            co_await MoveTo(paw, crown, PATS, Ease::InQuad);
            AudioManager::PlayAudioWithKey("weapon_hit_soft");
            StartRoutine(MoveTo(paw, above, 2 * PATS));
            co_await Toss(head, place + Vector3(side > 0 ? ASIDE : 0, 0, 0), HOP, 0, 3 * PATS);
        }
        co_await Seconds(WAITS);
        co_await MoveTo(paw, place, STRIKES, Ease::InQuad);
        Thud(place);
        head->SetActive(false);
        co_await Seconds(HOLDS);
        Leave(printBlueprint, place + Vector3(0, PRINT, 0));
        co_await MoveTo(paw, place + Vector3(0, SKY, 0), LEAVES, Ease::InQuad);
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
