// A drill comes up under the victim, and an alarm clock replaces his head. It wakes the mole in the drill,
// who flattens it and sleeps on.

#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "game/weapons/WeaponGeneral.h"
#include "sound/Sounds.h"

class FatalityJackhammer : public FatalityBase {
    FIELDS(FatalityJackhammer, FatalityBase, boerBlueprint, headBlueprint, boerDelay, bloodEffectBlueprint,
           groundEffectBlueprint)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float VIEW_HEIGHT = 480, TEMPO = 1.2f;
        constexpr int IN_FRONT_OF_GUTS = 90;
        BeginScene(VIEW_HEIGHT);
        Shake(boerDelay, 4);  // the ground trembles before the drill comes
        co_await Seconds(boerDelay);
        Ref<SceneObject> boer = BringProp(boerBlueprint, Floor());
        if (!boer) co_return BurstOpen();
        if (Ref<WeaponGeneral> hammer = ThrownWeapon()) hammer->Object().SetActive(false);
        PlayLoop("fatality_jackhammer_boer");
        Effect(groundEffectBlueprint, nullptr, Floor());
        Ref<Skeleton> puppet = boer->GetBelow<Skeleton>();
        puppet->AttachRenderer(puppet->Slot("seat"), Victim().SkeletonAnimation());
        PlayDeath("death_by_bur");
        for (const Ref<Skeleton>& each : {puppet, Victim().SkeletonAnimation()}) each->speed = TEMPO;
        const Cues cues = {{"FX_Blood", [this] { Bleed(); }},
                           {"Get_Up", [this] { Shake(2, 6); }},
                           {"Character_Explode",
                            [this, boer] {
                                LoseHead();
                                Renderer::SetOrderRecursively(*boer, IN_FRONT_OF_GUTS);
                            }},
                           {"Ring", [this] { Ring(); }},
                           {"Hush", [this] { Hush(); }}};
        co_await PlayAnimation(puppet, "boer", cues);
        EndSoon();
    }

private:
    static constexpr Vector3 HAT{0, 34, 0};  // place of the victim's hat on the alarm clock

    void Ring() {
        Sounds::PlayAudioWithKey("alarm_ring");
        if (newHead) newHead->GetBelow<Skeleton>()->Play(0, "ring", true);
    }
    // The mole hits the alarm clock and sleeps on. Five more minutes.
    void Hush() {
        constexpr float SECONDS = 0.06f, WIDE = 1.3f, FLAT = 0.5f, LOW = 0.2f, TURNS_OVER = 0.25f;
        Sounds::StopAudioWithKey("alarm_ring", 0);
        EndSoon();
        After(TURNS_OVER, [this] {
            Sounds::PlayAudioWithKey("snore");
            Effect("effects/Snoring", Floor() + Vector3(70, 170, 0));
        });
        Sounds::PlayAudioWithKey("weapon_hit_metal");
        Shake(0.25f, 12);
        if (!newHead) return;
        newHead->GetBelow<Skeleton>()->speed = 0;
        Tween::Run(newHead, SECONDS, [head = newHead](float t) {
            head->SetLocalScale({Lerp(1, WIDE, t), Lerp(1, FLAT, t), 1});
        });
        if (hat) hat->SetLocalPosition(HAT * LOW);
    }
    void Bleed() {
        PlayLoop("blood_fountain_loop");
        Own(Effect(bloodEffectBlueprint, &Object(), Body()->Position()));
    }
    // The victim bursts. His new head, an alarm clock, sits on the tip of the drill.
    void LoseHead() {
        constexpr float TIP = 285;
        Victim().SkeletonAnimation()->SetDrawnBy(nullptr);
        BurstOpen();
        HideBody();  // or it would cover the mole's window
        Shake(0.5f, 12);
        Sounds::StopAudioWithKey("fatality_jackhammer_boer", 0.2f);
        Sounds::StopAudioWithKey("blood_fountain_loop", 0.3f);
        Resize("head", 0);
        newHead = LeaveProp(headBlueprint, Floor() + Vector3(0, TIP, 0), Victim().IsFlipped());
        hat = TakeFace();
        Wear(CreateBoneAnchor(newHead->GetBelow<Skeleton>(), "head"), hat, HAT, 0.75f);
    }

    Ref<SceneObject> boerBlueprint, headBlueprint, newHead, hat;
    float boerDelay = 0;
    AssetLink bloodEffectBlueprint, groundEffectBlueprint;
};
REGISTER(FatalityJackhammer)
