/*
 * Runs a scripted finisher with three heart props and a single pad prop that is used again for
 * each strike. Play creates them and then awaits its helpers one after the other, so a strike
 * never begins while the pad is still moving. TakeLife wraps Strike with the loss of a heart,
 * while the miss calls Strike alone and so costs nothing. The heart that is left goes to
 * DropHeart.
 */
#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// The victim has three lives, shown as hearts. A giant gamepad takes two of them, and misses the third time.
// Then he has a heart attack: the last heart falls on him.
class FatalityGamepad : public FatalityBase {
    FIELDS(FatalityGamepad, FatalityBase, lifeBlueprint, padBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float HEIGHT = 460, REELS = 0.2f, ABOVE = 330, APART = 84, COUNTS = 0.08f, BESIDE = 190,
                        HAPPY = 0.35f;
        BeginScene(HEIGHT);
        co_await Seconds(REELS);
        std::vector<Ref<SceneObject>> lives;
        // The middle heart is made last, so that lives.back() is the one straight above him. The
        // loop below takes the outer two, indices 0 and 1.
        for (float place : {-APART, APART, 0.f}) {
            lives.push_back(LeaveProp(lifeBlueprint, Floor(place) + Vector3(0, ABOVE, 0)));
            Unfold(lives.back());
            Sounds::PlayAudioWithKey("coins_get_little");
            co_await Seconds(COUNTS);
        }
        Ref<SceneObject> pad = LeaveProp(padBlueprint, Floor() + Vector3(0, SKY, 0));
        for (int i = 0; i < 2; ++i) co_await TakeLife(pad, lives[std::size_t(i)]);
        co_await Strike(pad, Floor(-FlightSide(hit) * BESIDE));
        Sounds::PlayAudioWithKey("respawn");
        Pose("taunt");
        co_await Seconds(HAPPY);
        co_await MoveTo(pad, pad->Position() + Vector3(0, SKY, 0), LEAVES, Ease::InQuad);
        co_await DropHeart(lives.back());
    }

private:
    static constexpr float SKY = 800, LEAVES = 0.25f;

    // Sets the pad high above the target first, so it can strike anywhere regardless of where it
    // was. It stays on the ground afterwards: the caller has to lift it.
    Routine Strike(Ref<SceneObject> pad, Vector3 place) {
        constexpr float FALLS = 0.25f;
        pad->SetPosition(place + Vector3(0, SKY, 0));
        co_await MoveTo(pad, place, FALLS, Ease::InQuad);
        Thud(place);
    }
    Routine TakeLife(Ref<SceneObject> pad, Ref<SceneObject> life) {
        constexpr float RESTS = 0.1f, BLINKS = 0.07f, FAINT = 0.2f;
        constexpr int TIMES = 3;
        co_await Strike(pad, Floor());
        Show(0);
        Sounds::PlayAudioWithKey("vs_screen_defeat_avatar");
        Effect("effects/HitSmall", life->Position());
        life->SetActive(false);
        co_await Seconds(RESTS);
        co_await MoveTo(pad, Floor() + Vector3(0, SKY, 0), LEAVES, Ease::InQuad);
        // TIMES has to be odd, so that the last step leaves him fully visible: 1, 0.2, 1.
        for (int i = 1; i <= TIMES; ++i) {
            Show(i % 2 == 1 ? 1 : FAINT);
            co_await Seconds(BLINKS);
        }
    }
    void Show(float share) { Manager().CharacterAnimation()->SetTint({1, 1, 1, share}); }
    // The last heart swells with every beat, and falls on him. It still beats when he lies there.
    Routine DropHeart(Ref<SceneObject> heart) {
        constexpr float LARGE = 1.45f, FALLS = 0.22f, HEAD = 70, ASIDE = 90, LOW = 46, HOP = 110;
        for (int i = 0; i < 2; ++i) co_await Beat(heart, LARGE);
        co_await MoveTo(heart, AboveHead(HEAD), FALLS, Ease::InQuad);
        Effect("effects/Hit", heart->Position());
        Sounds::PlayAudioWithKey("character_hit_body");
        Sounds::PlayAudioWithKey("knockout");
        Shake(0.3f, 12);
        GoLimp();
        Collapse();
        Cheer();
        co_await Toss(heart, Floor(Victim().IsFlipped() ? -ASIDE : ASIDE) + Vector3(0, LOW, 0), HOP, 0);
        EndSoon();
        for (int i = 0; i < 2; ++i) co_await Beat(heart, 1);
    }
    // The sine term is 0 at both ends, so a beat ends at exactly `growth` times the size it began
    // with. With growth 1.45 the factor is 1.525 halfway and 1.45 at the end; two such beats give
    // about 2.1. With growth 1 the heart swells to 1.3 and returns.
    Routine Beat(Ref<SceneObject> heart, float growth) {
        constexpr float SECONDS = 0.25f, STROKE = 0.3f;
        const Vector3 size = heart->LocalScale();
        Sounds::Play("weapon_hit_soft", {.volume = 0.5f});
        Tween::Run(heart, SECONDS, [=](float t) {
            heart->SetLocalScale(size * (1 + (growth - 1) * t + STROKE * std::sin(PI * t)));
        });
        // Waits as long as the tween runs, because the next beat reads its starting size from the
        // heart.
        co_await Seconds(SECONDS);
    }

    Ref<SceneObject> lifeBlueprint, padBlueprint;
};
REGISTER(FatalityGamepad)
