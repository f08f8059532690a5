#include "engine/core/Random.h"
#include "engine/tween/Tween.h"
#include "game/fatalities/Hole.h"
#include "sound/AudioManager.h"

// Swallowed in one piece, he comes out of another hole as what a master folds of him.
class FatalityFireShuriken : public FatalityHole {
    FIELDS(FatalityFireShuriken, FatalityHole, partsOfBody, bloodEffectBlueprint, portalOffset,
           timeBetweenBodiesPartsAppear)
protected:
    Routine CrashCharacter() override {
        const Vector3 hole = AboveHead(0) + portalOffset;
        Own(Effect(holeEffectBlueprint, &Manager().GetLevel()->Object(), hole));
        AudioManager::PlayAudioWithKey("fire_shuriken_fatality_explode");
        for (const Ref<SceneObject>& part : partsOfBody) {
            Release(part, hole);
            Effect(bloodEffectBlueprint, nullptr, hole);
            co_await Seconds(timeBetweenBodiesPartsAppear);
        }
        Gore(Head());
        Cheer();
        AudioManager::StopAudioWithKey("fire_shuriken_fatality_explode", 0);
    }

private:
    // Paper beats its wings by growing narrow.
    void Release(const Ref<SceneObject>& crane, Vector3 from) {
        constexpr float SECONDS = 2, FAR = 1100, BEATS = 8, NARROW = 0.55f;
        Ref<SceneObject> bird = Bring(crane, from);
        if (!bird) return;
        const Vector3 way(Direction(Random().Number(15, 165)) * FAR, 0);
        const Vector3 size = bird->LocalScale() * Vector3(way.x < 0 ? -1 : 1, 1, 1);
        Tween::Run(bird, SECONDS, [=](float t) {
            bird->SetPosition(from + way * t);
            const float beat = std::abs(std::cos(BEATS * PI * t));
            bird->SetLocalScale(size * Vector3(1, Lerp(NARROW, 1, beat), 1));
        }).SetEase(Ease::InSine);
    }

    std::vector<Ref<SceneObject>> partsOfBody;
    AssetLink bloodEffectBlueprint;
    Vector3 portalOffset{0};  // of the second hole, from his head
    float timeBetweenBodiesPartsAppear = 0.1f;
};
REGISTER(FatalityFireShuriken)
