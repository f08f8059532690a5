/*
 * Freezes the victim, lets the falling scene it is built on drop the van, and then serves his head
 * in a cone. Play creates the ice and StrikeVictim destroys it, so the ice lasts just until the
 * blow. StrikeVictim also takes the head, hides it and passes it to Serve, which runs on as a
 * routine of its own.
 */
#include "game/fatalities/Falling.h"
#include "sound/Sounds.h"

// The victim freezes, and has to watch an ice-cream van come down on him. It serves his head in a cone.
class FatalitySubZeroIce : public FatalitySatelite {
    FIELDS(FatalitySubZeroIce, FatalitySatelite, frostEffectBlueprint, crackEffectBlueprint, coneBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float VIEW_HEIGHT = 470;
        Sounds::PlayAudioWithKey("frozen_spear_fatality_start_1");
        Sounds::PlayAudioWithKey("frozen_spear_fatality_start_2");
        After(1, [] {
            Sounds::StopAudioWithKey("frozen_spear_fatality_start_2", 0.5f);
            Sounds::PlayAudioWithKey("frozen_spear_fatality_freeze");
        });
        PlayDeath(FatalityManager::DEATH_FREEZE);
        ice = Own(Effect(frostEffectBlueprint, nullptr, Floor()));
        Frame(VIEW_HEIGHT);
        co_await FatalitySatelite::Play(hit);
    }
    void Launch() override {
        FatalitySatelite::Launch();
        KeepUpright();
    }
    void StrikeVictim() override {
        PlayShatterSounds();
        Scene::Destroy(ice);
        Effect(crackEffectBlueprint, nullptr, Body()->Position());
        // May be null, which Serve checks before it uses the head.
        Ref<SceneObject> head = TakeHead();
        if (head) head->SetActive(false);  // until it is served
        FatalitySatelite::StrikeVictim();
        StartRoutine(Serve(head));
    }

private:
    Routine Serve(Ref<SceneObject> head) {
        constexpr float WAITS = 0.8f, ASIDE = 190, HATCH = 130, FLIES = 0.45f, ARC = 130, CLOSE = 320,
                        SCOOP = 74, DEEP = 24, ABOVE = 15;
        co_await Seconds(WAITS);
        const float side = Victim().IsFlipped() ? -1 : 1;
        Ref<SceneObject> cone = LeaveProp(coneBlueprint, Satelite()->Position() + Vector3(0, HATCH, 0));
        if (!cone || !head) co_return EndSoon();
        head->SetActive(true);
        // A long chin raises the head so that it sinks in by only DEEP: a chin height of 40 gives
        // 74 + 16 = 90. Below 24 it stays at 74.
        Wear(cone, head, {0, SCOOP + std::max(0.f, ChinHeight(head) - DEEP), 0}, 1);
        // Measured once the head is in place, from the foot of the cone. A tall head then widens
        // the view: a top of 330 gives 345 instead of 320.
        const float top = head->Get<Picture>()->Bounds().max.y - cone->Position().y;
        Frame(std::max(CLOSE, top + ABOVE), side * ASIDE * 0.75f, FLIES);
        Sounds::PlayAudioWithKey("coins_get_little");
        co_await Toss(cone, Floor(side * ASIDE), ARC, 0, FLIES);
        Sounds::PlayAudioWithKey("weapon_ground_soft");
        EndSoon();
        // Wobbles less and less, and ends upright.
        for (float angle : {9.f, -9.f, 5.f, 0.f}) co_await Turn(cone, angle, 0.12f);
    }
    AssetLink frostEffectBlueprint, crackEffectBlueprint;
    Ref<SceneObject> ice, coneBlueprint;
};
REGISTER(FatalitySubZeroIce)
