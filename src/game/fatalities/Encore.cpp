/*
 * Plays the scene of FatalityBreak to its end, then brings in a guest, who either falls on the
 * remains or hops in from the side the weapon was thrown from. After a fall the scene closes at
 * once; after the hops the guest first drops what it brought and turns round.
 */
#include "game/fatalities/Breaking.h"
#include "sound/AudioManager.h"

ENUM(Entrance, Falls = 0, Hops = 1)

// He has fainted, and all seems over. Then somebody comes about the thing that was thrown.
class FatalityEncore : public FatalityBreak {
    FIELDS(FatalityEncore, FatalityBreak, guest, entrance, wakes, lastSound)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float WINGS = 620, BESIDE = 190, SITS = 0.35f;
        co_await FatalityBreak::Play(blow);
        co_await Seconds(LIES_STILL);
        if (entrance == Entrance::Falls) {
            After(0.4f, [this, blow] { PutAway(blow); });
            co_await Drop(Leave(guest, Remains()));
            Curtain();
            co_return;
        }
        const float side = Towards(blow);  // from where it was thrown
        // With side = 1 the guest starts 620 to the left of the remains and hops 430, which leaves
        // it 190 short of them.
        Ref<SceneObject> made = Leave(guest, Remains() - Vector3(side * WINGS, 0, 0), side < 0);
        PutAway(blow);
        if (wakes) StartRoutine(Wake());
        co_await Hop(made, WINGS - BESIDE);
        if (!made) co_return;
        if (Ref<SceneObject> brought = made->Find("Thing")) {
            // Moved out of the guest first, or it would turn round with it.
            brought->SetParent(made->Parent());
            brought->Add<RigidBody>()->SetVelocity({side * 60, 160, 0});
        }
        co_await Seconds(SITS);
        TurnRound(made);  // once more!
        AudioManager::PlayAudioWithKey(lastSound);
        Curtain();
    }

private:
    Ref<SceneObject> guest;
    bool wakes = false;
    Entrance entrance = Entrance::Falls;
    std::string lastSound;
};
REGISTER(FatalityEncore)
