#include "engine/tween/Tween.h"
#include "game/fatalities/Hole.h"
#include "sound/AudioManager.h"

// Swallowed in one piece, he comes out of another hole as what a master folds of him: throwing stars. One of
// them takes after him, and the last one likes his hat.
class FatalityFireShuriken : public FatalityHole {
    FIELDS(FatalityFireShuriken, FatalityHole, partsOfBody, bloodEffectBlueprint, portalOffset,
           timeBetweenBodiesPartsAppear, heirBlueprint)
protected:
    Routine CrashCharacter() override {
        constexpr float PICTURE = 340, CLOSER = 270, FACE = 0.13f, HIGH = 105, BREATHES = 0.4f, INTO_HAT = 26;
        side = Victim().IsFlipped() ? -1 : 1;  // before him
        hole = AboveHead(0) + portalOffset * Vector3(side, 1, 1);
        Frame(PICTURE);
        Own(Effect(holeEffectBlueprint, Stage(), hole));
        AudioManager::PlayAudioWithKey("fire_shuriken_fatality_explode");
        float apart = 230;
        for (const Ref<SceneObject>& part : partsOfBody) {  // ever nearer, on both sides of where he stood
            StartRoutine(Stick(Leave(part, hole), Floor(apart) + Vector3(0, SMALL, 0)));
            Effect(bloodEffectBlueprint, nullptr, hole);
            apart = apart > 0 ? -apart : -apart - 65;
            co_await Seconds(timeBetweenBodiesPartsAppear);
        }
        Cheer();
        Ref<SceneObject> heir = Leave(heirBlueprint, hole, Victim().IsFlipped());
        Ref<SceneObject> face = TakeHead();
        Wear(heir, face, {0, -5, 0}, FACE);
        if (!face) co_return Curtain();
        AudioManager::StopAudioWithKey("fire_shuriken_fatality_explode", 0);
        Light(heir);
        co_await Stick(heir, Floor() + Vector3(0, HIGH, 0));
        Thud(Floor(), "weapon_hit_wood");
        Frame(CLOSER);
        co_await Seconds(BREATHES);  // and that was all of them
        Ref<SceneObject> last = Leave(partsOfBody.front(), hole);
        if (last) Renderer::SetOrderBelow(*last, BEFORE_HIM);
        const Rect worn = face->GetBelow<Picture>()->Bounds();
        co_await Stick(last, {worn.Center().x, worn.max.y - INTO_HAT, 0});
        Curtain();
    }

private:
    static constexpr int BEFORE_HIM = 63;
    static constexpr float SMALL = 22;  // so high is the middle of one that sticks in the ground

    // It whirls there, sticks, and trembles.
    Routine Stick(Ref<SceneObject> star, Vector3 place) {
        constexpr float FLIES = 0.22f, TURNS = 2, TREMBLES = 0.45f, LEAN = 12, TIMES = 4;
        if (!star) co_return;
        AudioManager::PlayAudioWithKey("card_activation");
        co_await Toss(star, place, 0, -side * TURNS, FLIES);
        AudioManager::PlayAudioWithKey("weapon_ground_pierce");
        Tween::Run(star, TREMBLES, [star](float t) {
            star->SetLocalAngle(LEAN * (1 - t) * std::sin(2 * PI * TIMES * t));
        }).SetEase(Ease::Linear);
    }

    std::vector<Ref<SceneObject>> partsOfBody;
    Ref<SceneObject> heirBlueprint;
    AssetLink bloodEffectBlueprint;
    Vector3 portalOffset{0}, hole{0};  // the second one, from his head to where he looks
    float timeBetweenBodiesPartsAppear = 0.1f, side = 1;
};
REGISTER(FatalityFireShuriken)
