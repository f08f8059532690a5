// The victim is glad of a like: a giant thumb. Then it falls on him. His head and the thumb pose for a photo.

#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// Play runs one animation of the thumb, and its cues do the rest: "Crash" takes the head and
// flattens it, "Leave" sends the thumb back and lets the head recover. TakeSelfie then mounts both
// on a photo, unless the stagehand takes over.
class FatalityTeoZarkWeapon : public FatalityBase {
    FIELDS(FatalityTeoZarkWeapon, FatalityBase, delayBeforeStart, likeAnimation, likeEffectBlueprint,
           photoBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        PlayDrum();
        constexpr float HEIGHT = 560, BESIDE = 190, BRISK = 1.4f, LIKES = 1 / BRISK, OVER_HIM = 0.25f,
                        CLOSER = 420;
        Frame(HEIGHT);
        co_await Seconds(delayBeforeStart);
        const float ahead = Victim().IsFlipped() ? -BESIDE : BESIDE;
        Ref<SceneObject> sign = LeaveProp(likeAnimation, Floor(ahead), Victim().IsFlipped());
        if (!sign) co_return;
        LookAt(sign);
        Pose("winning_1");
        // Runs beside the animation started below. LIKES is one second of the clip at its own
        // pace: at speed 1.4 that is about 0.71 s, so with the slide of 0.25 s the thumb is over
        // him after about 0.96 s.
        After(LIKES, [this, sign] { StartRoutine(MoveTo(sign, Floor(), OVER_HIM)); });
        const Cues cues = {{"Crash", [this] { Crash(); }},
                           {"Leave", [=, this] {
                                StartRoutine(MoveTo(sign, Floor(ahead), OVER_HIM));
                                Frame(CLOSER);
                                Recover();
                            }}};
        Ref<Skeleton> thumb = sign->GetBelow<Skeleton>();
        thumb->speed = BRISK;
        co_await PlayAnimation(thumb, "like_fatality", cues);
        if (TryCallStagehand()) co_return co_await PlayStagehand(hit);
        co_await TakeSelfie(hit, sign, ahead);
    }

private:
    static constexpr Vector3 FLAT{1.5f, 0.25f, 1};

    void Crash() {
        // Taken before the burst, and kept for Recover and the photo.
        head = TakeHead();
        BurstOpen();
        if (head) {
            head->SetLocalScale(FLAT);
            head->SetPosition(Floor());
        }
        Shake(0.5f, 12);
        Sounds::PlayAudioWithKey(WOOD);
    }
    // His flattened head springs back into shape, in time for the photo that ends the scene.
    void Recover() {
        constexpr float SECONDS = 0.5f;
        if (!head) return;
        // Back to full size first, so that the chin is measured on an unflattened head; the tween
        // then sets the scale anew.
        head->SetLocalScale(1);
        const float chin = ChinHeight(head);
        Tween::Run(head, SECONDS, [this, chin](float t) {
            // At t = 0.5 the scale is 1.25 by 0.625. OutElastic overshoots 1: at t = 1.1 the head
            // is 0.95 wide and 1.075 high for a moment.
            head->SetLocalScale(FLAT + (Vector3(1) - FLAT) * t);
            head->SetPosition(Floor() + Vector3(0, chin * t, 0));
        }).SetEase(Ease::OutElastic);
    }
    Routine TakeSelfie(CollisionInfo hit, Ref<SceneObject> sign, float ahead) {
        constexpr float SIZE = 1.7f, RISES = 0.3f, HIGH = 130, POSES = 0.2f, LEAN = 5, SWINGS = 0.3f,
                        BESIDE_IT = 310;
        Ref<SceneObject> phone = TakeWeapon(hit, SIZE);
        if (phone) {
            // Not awaited: the phone turns while it rises, and both take RISES. Without a phone
            // the flash and the photo still come.
            StartRoutine(PointTipTo(phone, 90, RISES, Ease::OutBack));
            // The side opposite to the thumb.
            co_await MoveTo(phone, Floor(-ahead) + Vector3(0, HIGH, 0), RISES);
            co_await Seconds(POSES);
            phone->SetActive(false);
        }
        Effect("effects/CameraFlash", Floor() + Vector3(0, HIGH, 0));
        Sounds::PlayAudioWithKey("ability_card_turn");
        Ref<SceneObject> photo = LeaveProp(photoBlueprint, Floor());
        Mount(photo, head, -80, 200);
        Mount(photo, sign, 90, 260);
        Effect(likeEffectBlueprint, nullptr, Floor(BESIDE_IT));
        EndSoon();
        co_await Turn(photo, LEAN, SWINGS, Ease::OutBack);
    }
    static void Mount(const Ref<SceneObject>& photo, const Ref<SceneObject>& who, float x, float tall) {
        constexpr float RIM = 64;
        if (!who) return;
        const Rect seen = who->GetBelow<Renderer>()->Bounds();
        // Shrinks to fit `tall`, but enlarges to 1.3 at most: 260 for a thumb 520 high gives 0.5,
        // while 200 for a head 100 high would give 2 and is cut to 1.3.
        const float size = std::min(1.3f, tall / seen.Size().y);
        // Adds the scaled distance from the lower edge to the origin, so the lower edge rests on
        // RIM whatever the size. An origin 50 above the edge, at size 1.3, lands at 64 + 65 = 129.
        Moves::Wear(photo, who, {x, RIM + size * (who->Position().y - seen.min.y), 0}, size);
    }

    float delayBeforeStart = 0;
    // The first two are set from data; `head` is filled by Crash and stays null if there was none
    // to take, which Recover and Mount allow for.
    Ref<SceneObject> likeAnimation, photoBlueprint, head;
    AssetLink likeEffectBlueprint;
};
REGISTER(FatalityTeoZarkWeapon)
