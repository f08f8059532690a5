#include "engine/tween/Tween.h"
#include "game/fatalities/Hole.h"
#include "sound/Sounds.h"

// A hole swallows the victim. He comes out of another one neatly folded: as throwing stars, and as a toy
// windmill with his face. There is no wind, so his ghost blows.
class FatalityFireShuriken : public FatalityHole {
    FIELDS(FatalityFireShuriken, FatalityHole, partsOfBody, bloodEffectBlueprint, portalOffset,
           timeBetweenBodiesPartsAppear, wheelBlueprint, stickBlueprint, ghostBlueprint)
protected:
    Routine CrashCharacter() override {
        constexpr float VIEW_HEIGHT = 360, FACE_SIZE = 0.13f, PIN = 180, HOP = 30, STANDS = 0.2f,
                        STILL = 0.4f;
        side = Victim().IsFlipped() ? -1 : 1;  // where he looks: 1 right, -1 left
        hole = AboveHead(0) + portalOffset * Vector3(side, 1, 1);
        Frame(VIEW_HEIGHT);
        Own(Effect(holeEffectBlueprint, Stage(), hole));
        Sounds::PlayAudioWithKey("fire_shuriken_fatality_explode");
        StartRoutine(Bleed());
        float apart = 230;
        for (const Ref<SceneObject>& part : partsOfBody) {  // right and left of where he stood, ever closer
            StartRoutine(Stick(LeaveProp(part, hole), Floor(apart) + Vector3(0, LOW, 0)));
            apart = apart > 0 ? -apart : -apart - 65;
            co_await Seconds(timeBetweenBodiesPartsAppear);
        }
        StartRoutine(Bleed());
        Cheer();
        Ref<SceneObject> stick = LeaveProp(stickBlueprint, hole), wheel = LeaveProp(wheelBlueprint, hole),
                         face = TakeHead();
        if (!stick || !wheel || !face) co_return EndSoon();
        Wear(wheel, face, {0, -5, 0}, FACE_SIZE);
        face->SetLocalScale(face->LocalScale() * Vector3(side, 1, 1));
        wheel->SetActive(false);
        co_await Toss(stick, Floor(), HOP, -side, STANDS);
        Sounds::PlayAudioWithKey("weapon_ground_pierce");
        wheel->SetActive(true);
        Sounds::StopAudioWithKey("fire_shuriken_fatality_explode", 0);
        Light(wheel);
        co_await Stick(wheel, Floor() + Vector3(0, PIN, 0));
        Thud(Floor(), "weapon_hit_wood");
        co_await Seconds(STILL);
        co_await BlowAtWheel(wheel);
        EndSoon();
    }

private:
    static constexpr float LOW = 22;  // height of a star's middle when it sticks in the ground

    // Blood gushes out of the hole, alternately down and up.
    Routine Bleed() {
        for (int gush = 0; gush < BloodEffects(); ++gush) {
            if (Ref<SceneObject> blood = Effect(bloodEffectBlueprint, nullptr, hole))
                blood->SetAngle(gush % 2 ? 90 : -90);
            co_await Seconds(timeBetweenBodiesPartsAppear);
        }
    }
    // A star flies to `place`, spinning, and sticks there, trembling.
    Routine Stick(Ref<SceneObject> star, Vector3 place) {
        constexpr float FLIES = 0.22f, TURNS = 2, TREMBLES = 0.45f, LEAN = 12, TIMES = 4;
        if (!star) co_return;
        Sounds::PlayAudioWithKey("card_activation");
        co_await Toss(star, place, 0, -side * TURNS, FLIES);
        Sounds::PlayAudioWithKey("weapon_ground_pierce");
        Tween::Run(star, TREMBLES, [star](float t) {
            star->SetLocalAngle(LEAN * (1 - t) * std::sin(2 * PI * TIMES * t));
        }).SetEase(Ease::Linear);
    }

    // His ghost comes out of the hole, fills its cheeks, and blows the windmill round with its last breath.
    Routine BlowAtWheel(Ref<SceneObject> wheel) {
        constexpr float ASIDE = 235, HIGH = 150, COMES = 0.4f, FILLS = 0.3f, LARGE = 1.45f, EMPTY = 0.75f,
                        BLOWS = 0.12f, ROUND = 0.3f, ENJOYS = 0.4f;
        Ref<SceneObject> ghost = LeaveProp(ghostBlueprint, hole, side > 0);
        if (!ghost) co_return;
        Sounds::PlayAudioWithKey("magic_skull_fatality_ghost");
        Unfold(ghost);
        co_await MoveTo(ghost, Floor(side * ASIDE) + Vector3(0, HIGH, 0), COMES);
        const Vector3 size = ghost->LocalScale();
        auto swell = [=](float from, float to, float seconds) {
            Tween::To(
                ghost, seconds, [=](float now) { ghost->SetLocalScale(size * Vector3(now, now, 1)); }, from,
                to);
            return Seconds(seconds);
        };
        Sounds::PlayAudioWithKey("balloon_puff");
        co_await swell(1, LARGE, FILLS);
        Sounds::PlayAudioWithKey("weapon_whoosh_heavy");
        for (float way : {0.3f, 0.45f, 0.6f})
            Effect("effects/Leak", ghost->Position() + (wheel->Position() - ghost->Position()) * way);
        co_await swell(LARGE, EMPTY, BLOWS);
        Tween::Run(wheel, ROUND, [=, this](float t) { wheel->SetLocalAngle(side * 360 * t); })
            .SetEase(Ease::Linear)
            .Loops(-1);
        Sounds::PlayAudioWithKey("bowkiter_wohoo");
        co_await Seconds(ENJOYS);
    }

    std::vector<Ref<SceneObject>> partsOfBody;
    Ref<SceneObject> wheelBlueprint, stickBlueprint, ghostBlueprint;
    AssetLink bloodEffectBlueprint;
    // `portalOffset`: from his neck to the second hole, x in the direction that he faces. `hole`: the place
    // of that hole.
    Vector3 portalOffset{0}, hole{0};
    float timeBetweenBodiesPartsAppear = 0.1f, side = 1;
};
REGISTER(FatalityFireShuriken)
