#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// The victim sings into the microphone. The audience throws tomatoes, and a hook drags his head off the
// stage. The applause is for the microphone.
class FatalityMicrophone : public FatalityBase {
    FIELDS(FatalityMicrophone, FatalityBase, singerBlueprint, tomatoBlueprint, hookBlueprint,
           applauseBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float VIEW_HEIGHT = 430, UPRIGHT = 90, UP = 0.3f, REELS = 0.3f;
        away = FlightSide(hit);
        BeginScene(VIEW_HEIGHT);
        co_await Seconds(REELS);
        HideWeapon(hit);
        Ref<SceneObject> singer = LeaveProp(singerBlueprint, Floor(-away * BESIDE), away < 0);
        co_await Turn(singer, away * UPRIGHT, UP, Ease::OutBack);
        Pose("face_scream");
        for (float pitch : {1.f, 1.26f, 1.5f}) co_await Sing(pitch);
        co_await DragHeadOff();
        co_await TakeBow(singer);
    }

private:
    Routine Sing(float pitch) {
        constexpr float NOTE = 0.42f, FLIGHT = 0.3f, OFFSCREEN = 620, HIGH = 120, MOUTH = 30, SPIN = 2,
                        LOUD = 0.45f;
        static constexpr Vector3 LIPS{70, 40, 0};
        Sounds::PlaySoundForDuration("opera_note", 1, NOTE, pitch);
        Effect("effects/SungNote", AboveHead(0) + LIPS * Vector3(-away, 1, 1));
        Tween::Run(this, NOTE, [this](float t) {  // his head swells: he sings at the top of his voice
            Resize("head", 1 + LOUD * std::sin(PI * t));
        });
        co_await Seconds(NOTE - FLIGHT);
        Ref<SceneObject> tomato = BringProp(tomatoBlueprint, Floor(-away * OFFSCREEN) + Vector3(0, HIGH, 0));
        if (!tomato) co_return;
        co_await Toss(tomato, AboveHead(MOUTH), HIGH, SPIN, FLIGHT);
        tomato->SetActive(false);
        Sounds::PlayAudioWithKey("watermelon_collision_1");
        Effect("effects/BurstTomato", AboveHead(MOUTH));
        Shake(0.15f, 6);
    }
    // A hook catches him by the neck and drags his head off the stage; the body stays.
    Routine DragHeadOff() {
        constexpr float OFFSCREEN = 760, ARRIVES = 0.4f, WAITS = 0.25f, PULLS = 0.5f;
        const Vector3 neck = AboveHead(4), offscreen = neck + Vector3(away * OFFSCREEN, 0, 0);
        Ref<SceneObject> hook = BringProp(hookBlueprint, offscreen, away < 0);
        if (!hook) co_return;
        co_await MoveTo(hook, neck, ARRIVES, Ease::OutQuad);
        co_await Seconds(WAITS);
        if (Ref<SceneObject> head = CutOut("head")) head->SetParent(hook);
        Sounds::PlayAudioWithKey("fatality_rip");
        Ref<Skeleton> puppet = Manager().CharacterAnimation();
        const float shoulders = puppet->BoneBounds(puppet->Bone("body")).max.y;  // lower if he wears a hood
        Blood(Body(), {neck.x, std::min(neck.y, Body()->Position().y + shoulders), 0}, 90);
        Shake(0.3f, 10);
        Cheer();
        co_await MoveTo(hook, offscreen, PULLS, Ease::InQuad);
    }
    Routine TakeBow(Ref<SceneObject> singer) {
        constexpr float SILENCE = 0.25f, PUSH = 120, UPRIGHT = 90, BOW = 25, DOWN = 0.3f;
        GoLimp();
        Hurl({away * PUSH, 0, 0});
        co_await Seconds(SILENCE);
        Effect(applauseBlueprint, nullptr, Floor(-away * BESIDE));
        Sounds::PlayAudioWithKey("win_additional");
        for (int bow = 0; bow < 2; ++bow) {
            if (bow == 1) EndSoon();
            co_await Turn(singer, away * BOW, DOWN);
            co_await Turn(singer, away * UPRIGHT, DOWN);
        }
    }

    static constexpr float BESIDE = 120;  // units from the victim to the microphone
    float away = 1;                       // direction away from the shooter: 1 or -1
    Ref<SceneObject> singerBlueprint, tomatoBlueprint, hookBlueprint;
    AssetLink applauseBlueprint;
};
REGISTER(FatalityMicrophone)
