// Pauses effects on fighters, and on the weapons in their hands, while the fighters get up.

#include "dormant/duel/CharacterParts.h"
#include "game/characters/Character.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/ParticleUtilities.h"

class PauseWhenGettingUp : public Component {
    FIELDS(PauseWhenGettingUp, Component)

    void OnEnable() override {
        Subscribe(CharacterBase::OnGetUpStart, [this](CharacterBase* character) {
            if (!fighter) fighter = FindFighter();
            if (IsFighter(character)) PauseEffect();
        });
        Subscribe(CharacterBase::OnGetUpEnd, [this](CharacterBase* character) {
            if (!IsFighter(character)) return;
            StartRoutine([this]() -> Routine {
                co_await Seconds(0.5);
                ResumeEffect();
            });
        });
    }

protected:
    virtual Ref<CharacterReferenceHolder> FindFighter() const = 0;
    virtual void PauseEffect() = 0;
    virtual void ResumeEffect() = 0;
    Ref<CharacterReferenceHolder> fighter;

private:
    bool IsFighter(CharacterBase* character) const { return fighter && fighter->Character() == character; }
};
DEFINE_FIELDS(PauseWhenGettingUp)

// Pauses a particle effect on a fighter while he gets up.
class PauseParticlesWhenGettingUp : public PauseWhenGettingUp {
    FIELDS(PauseParticlesWhenGettingUp, PauseWhenGettingUp, particles)

    void OnStart() override {
        fighter = FindFighter();
        if (fighter && fighter->Character() && particles)
            particles->SetOrder(fighter->Character()->SkeletonAnimation()->Order() + 1);
    }

protected:
    Ref<CharacterReferenceHolder> FindFighter() const override {
        Ref<SceneObject> parent = Object().Parent();
        return parent ? parent->Get<CharacterReferenceHolder>() : nullptr;
    }
    void PauseEffect() override {
        if (particles) particles->StopAndClear();
    }
    void ResumeEffect() override {
        if (!particles) return;
        particles->destroyWhenDone = true;
        particles->Play();
    }

private:
    Ref<ParticleEffect> particles;
};
REGISTER(PauseParticlesWhenGettingUp)

// Pauses a particle effect on a weapon while its fighter gets up. The fighter is looked up later, as the
// weapon isn't in his hand yet when the effect is created.
class PauseWeaponParticlesWhenGettingUp : public PauseWhenGettingUp {
    FIELDS(PauseWeaponParticlesWhenGettingUp, PauseWhenGettingUp, particles)

protected:
    Ref<CharacterReferenceHolder> FindFighter() const override {
        Ref<WeaponGeneral> weapon = Object().GetAbove<WeaponGeneral>();
        return weapon ? weapon->Object().GetAbove<CharacterReferenceHolder>() : nullptr;
    }
    void PauseEffect() override {
        if (!particles) return;
        particles->Pause();
        particles->Clear();
    }
    void ResumeEffect() override {
        if (particles) particles->Play(true);
    }

private:
    Ref<ParticleSystemHandler> particles;
};
REGISTER(PauseWeaponParticlesWhenGettingUp)
