#include "engine/core/Random.h"
#include "engine/tween/Tween.h"
#include "game/fatalities/Hole.h"
#include "sound/AudioManager.h"

// Swallowed in one piece, he comes out of another hole as what a master folds of him: many small cranes, and
// one that takes after him. Its head is too heavy. It makes a good perch, though.
class FatalityFireShuriken : public FatalityHole {
    FIELDS(FatalityFireShuriken, FatalityHole, partsOfBody, bloodEffectBlueprint, portalOffset,
           timeBetweenBodiesPartsAppear, heirBlueprint, perchingBlueprint)
protected:
    Routine CrashCharacter() override {
        constexpr float LATE = 0.15f, FACE = 0.2f, FLIES = 0.55f, SINKS = 20, NOTICES = 0.25f, DIVE = 40,
                        DEEP = 28, FALLS = 0.3f, CLOSER = 320, PICTURE = 360;
        const float side = Victim().IsFlipped() ? -1 : 1;  // before him
        const Vector3 hole = AboveHead(0) + portalOffset * Vector3(side, 1, 1), floor = FloorAt(hole.x);
        Frame(PICTURE, side * portalOffset.x / 2);
        Own(Effect(holeEffectBlueprint, &Manager().GetLevel()->Object(), hole));
        AudioManager::PlayAudioWithKey("fire_shuriken_fatality_explode");
        for (const Ref<SceneObject>& part : partsOfBody) {
            Release(part, hole);
            Effect(bloodEffectBlueprint, nullptr, hole);
            co_await Seconds(timeBetweenBodiesPartsAppear);
        }
        Cheer();
        co_await Seconds(LATE);
        Ref<SceneObject> heir = Leave(heirBlueprint, hole, Victim().IsFlipped());
        Ref<SceneObject> face = TakeHead();
        Wear(heir, face, {12, -4, 0}, FACE);
        if (!face) co_return Curtain();
        AudioManager::PlayAudioWithKey("fatality_pop");
        AudioManager::StopAudioWithKey("fire_shuriken_fatality_explode", 0);
        Light(heir);
        Flap(heir, {0, -SINKS}, FLIES);
        co_await Seconds(FLIES + NOTICES);
        const float dive = heir->IsMirrored() ? DIVE : -DIVE;
        heir->SetLocalAngle(dive);
        const Vector3 ground =
            floor + Vector3(0, heir->Position().y - face->Position().y + ChinOf(face) - DEEP, 0);
        heir->SetLocalAngle(0);
        StartRoutine(Turn(heir, dive, FALLS, Ease::InQuad));
        co_await MoveTo(heir, ground, FALLS, Ease::InQuad);
        Thud(floor);
        Frame(CLOSER, floor);
        co_await Perch(heir);
        Curtain();
    }

private:
    // They come back, and sit down in a row.
    Routine Perch(Ref<SceneObject> heir) {
        constexpr float FEET = 2, SKY = 260, LANDS = 0.3f, ONE_BY_ONE = 0.16f;
        static constexpr Vector3 TIPS[] = {{-16, 3, 0}, {-10, 21, 0}, {4, 17, 0}};  // tail and wings
        float pitch = 1.8f;
        for (const Vector3& tip : TIPS) {
            const Vector3 perch = heir->PointToWorld(tip) + Vector3(0, FEET, 0);
            Ref<SceneObject> bird = Leave(perchingBlueprint, perch + Vector3(0, SKY, 0), heir->IsMirrored());
            StartRoutine(MoveTo(bird, perch, LANDS, Ease::OutQuad));
            co_await Seconds(ONE_BY_ONE);
            AudioManager::Play("balloon_puff", {.pitch = pitch += 0.3f});
        }
    }
    void Release(const Ref<SceneObject>& crane, Vector3 from) {
        constexpr float SECONDS = 2, FAR = 1100;
        Flap(Bring(crane, from), Direction(Random().Number(15, 165)) * FAR, SECONDS);
    }
    // Paper beats its wings by growing narrow.
    static void Flap(const Ref<SceneObject>& bird, Vector2 way, float seconds) {
        constexpr float BEATS = 4, NARROW = 0.55f;  // a second
        if (!bird) return;
        const Vector3 from = bird->Position(), size = bird->LocalScale() * Vector3(way.x < -1 ? -1 : 1, 1, 1);
        Tween::Run(bird, seconds, [=](float t) {
            bird->SetPosition(from + Vector3(way * t, 0));
            const float beat = std::abs(std::cos(BEATS * seconds * PI * t));
            bird->SetLocalScale(size * Vector3(1, Lerp(NARROW, 1, beat), 1));
        }).SetEase(Ease::InSine);
    }

    std::vector<Ref<SceneObject>> partsOfBody;
    Ref<SceneObject> heirBlueprint, perchingBlueprint;
    AssetLink bloodEffectBlueprint;
    Vector3 portalOffset{0};  // of the second hole, from his head to where he looks
    float timeBetweenBodiesPartsAppear = 0.1f;
};
REGISTER(FatalityFireShuriken)
