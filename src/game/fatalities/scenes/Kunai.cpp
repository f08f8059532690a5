#include "engine/core/Clock.h"
#include "engine/tween/Tween.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/LastWord.h"

// The tail goes on wagging, and takes its catch home: to whoever has thrown it.
class FatalityKunai : public FatalityLastWord {
    FIELDS(FatalityKunai, FatalityLastWord)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float SLOW = 0.2f, FAST = 0.06f, WONDERS = 0.4f, SPEED = 850, DUST = 0.12f, STARTS = 0.6f,
                        AT_HOME = 170, PICTURE = 360, SIZE = 2, HEARTS = 110, PRAISE = 1.2f;
        Ref<SceneObject> tail = Thing(blow);
        Ref<RigidBody> trunk = BodyOf(Body());
        if (!tail || !trunk) co_return;
        tail->SetLocalScale(tail->LocalScale() * SIZE);
        Ref<BoneFollower> stuck = tail->Add<BoneFollower>();
        stuck->followAngle = stuck->followMirror = false;  // it wags
        stuck->Follow(Manager().CharacterAnimation(), "body");
        TweenHandle wagging = Wag(tail, SLOW);
        co_await Seconds(WONDERS);
        wagging.Kill();
        Wag(tail, FAST);
        Pose("face_scream");
        Hum("character_ground_drag");
        Cheer();
        // All the way home, and the picture with them.
        const float way = away * (trunk->Position().x - Actor().Position().x) - AT_HOME;
        const float seconds = way / SPEED + STARTS / 2, home = Actor().Position().x + away * AT_HOME;
        currentTime = seconds + PRAISE;
        Frame(PICTURE, home - Victim().Position().x, seconds);
        for (float time = 0, dust = 0; time < seconds; time += Clock::STEP) {
            if (time >= dust) {
                Effect(AssetLink("effects/Dust"), nullptr, FloorAt(trunk->Position().x));
                dust += DUST;
            }
            const float speed = SPEED * std::min(1.f, time / STARTS);
            Manager().CharacterRagdoll()->ApplyOffset({-away * speed * Clock::STEP, 0, 0});
            co_await NextStep();
        }
        // Good tail.
        AudioManager::PlayAudioWithKey("win_additional");
        Effect(AssetLink("effects/ExplosionHearts"), nullptr, trunk->Position() + Vector3(0, HEARTS, 0));
        currentTime = PRAISE;
        co_await Seconds(PRAISE);
    }
    void BreakFirst(const CollisionInfo&) override {}  // he stays whole: there is more to drag

private:
    // Its point is in him.
    TweenHandle Wag(const Ref<SceneObject>& tail, float seconds) {
        constexpr float STUCK = 62, WIDE = 22;
        const float middle = away > 0 ? -STUCK : STUCK - 180;
        return Tween::To(
                   tail, seconds, [tail](float angle) { tail->SetAngle(angle); }, middle - WIDE,
                   middle + WIDE)
            .SetEase(Ease::InOutSine)
            .Loops(-1, true);
    }
};
REGISTER(FatalityKunai)
