/*
 * Fills in the LastWord step of its base class with a ghost, a phone and a receiver. LastWord lets
 * the ghost rise, rings the phone, brings the ghost over to it and gives it the receiver;
 * HandOverReceiver then carries that to the victim's head. Ring and PickUp belong together: the
 * first starts sound, animation and the Rattle routine, the second ends them. Rattle runs beside
 * the main sequence and learns of the end only through `isRinging`.
 */
#include "game/fatalities/LastWord.h"

// The victim's ghost is already rising when a phone rings. It turns back and answers. The call is for the
// body.
class FatalityPhone : public FatalityLastWord {
    FIELDS(FatalityPhone, FatalityLastWord, phoneBlueprint, receiverBlueprint, ghostBlueprint)
protected:
    Routine LastWord(CollisionInfo hit) override {
        constexpr float ASIDE = 300, HEIGHT = 320, LOW = 30, HIGH = 190, RISES = 0.45f, HEARS = 0.4f,
                        COMES = 0.35f, OVER = 90, NODS = 0.15f, LEAN = 10;
        static constexpr Vector3 EAR{30, 4, 0};
        Ref<SceneObject> phone = LeaveProp(phoneBlueprint, Remains() - Vector3(away * ASIDE, 0, 0), away < 0),
                         ghost = LeaveProp(ghostBlueprint, Remains() + Vector3(0, LOW, 0), away > 0);
        if (!phone || !ghost) co_return;
        HideWeapon(hit);
        Frame(HEIGHT, Remains() - Vector3(away * ASIDE / 3, 0, 0));
        Unfold(phone);
        Light(ghost);
        Sounds::PlayAudioWithKey("magic_skull_fatality_ghost");
        co_await MoveTo(ghost, Remains() + Vector3(0, HIGH, 0), RISES, Ease::OutSine);
        Ring(phone);
        co_await Seconds(HEARS);
        co_await MoveTo(ghost, phone->Position() + Vector3(away * OVER, OVER, 0), COMES);
        PickUp(phone);
        Ref<SceneObject> receiver = LeaveProp(receiverBlueprint, ghost->Position());
        // Once worn, the receiver travels with the ghost, so the flight back to the body needs no
        // movement of its own for it.
        Wear(ghost, receiver, EAR, RECEIVER_SIZE);
        for (float lean : {LEAN, 0.f}) co_await Turn(ghost, lean, NODS);
        co_await HandOverReceiver(ghost, receiver);
    }

private:
    static constexpr float RECEIVER_SIZE = 1.3f;

    Routine HandOverReceiver(Ref<SceneObject> ghost, Ref<SceneObject> receiver) {
        constexpr float RETURNS = 0.35f, ASIDE = 95, OVER = 100, HOLDS_OUT = 0.2f, BOW = 18, HEIGHT = 320;
        // Read once, before the ghost sets off: the framing, the ghost's flight and the receiver
        // all aim at this one point.
        const Vector3 ear = Victim().HeadCollider()->Position();  // wherever his head lies
        Frame(HEIGHT, Lerp(ghost->Position(), ear, 0.5f));
        TurnRound(ghost);
        co_await MoveTo(ghost, ear + Vector3(-away * ASIDE, OVER, 0), RETURNS);
        // The bow isn't waited for: it and the receiver's way to the ear take the same 0.2 s and
        // end together.
        StartRoutine(Turn(ghost, -away * BOW, HOLDS_OUT));
        co_await MoveTo(receiver, ear, HOLDS_OUT);
        Sounds::PlayAudioWithKey("button");
        Pose("face_default");
        EndSoon();
    }
    void Ring(const Ref<SceneObject>& phone) {
        phone->GetBelow<Skeleton>()->Play(0, "ring", true);
        Sounds::PlayAudioWithKey("alarm_ring");
        // Must be set before Rattle starts, since its loop tests the flag first and would
        // otherwise end without a single swing.
        isRinging = true;
        StartRoutine(Rattle(phone));
    }
    void PickUp(const Ref<SceneObject>& phone) {
        isRinging = false;
        Sounds::StopAudioWithKey("alarm_ring", 0);
        Ref<Skeleton> puppet = phone->GetBelow<Skeleton>();
        // The ring animation was started as a loop and would go on by itself, so it is cleared
        // here along with the sound.
        puppet->ClearTrack(0);
        for (const char* part : {"base", "cord"}) puppet->HideSlot(puppet->Slot(part));
        Sounds::PlayAudioWithKey("button");
    }
    Routine Rattle(Ref<SceneObject> phone) {
        constexpr float ANGLE = 9, SECONDS = 0.06f, TOP = 90;
        const Vector3 top = phone->Position() + Vector3(0, TOP, 0);
        Ref<SceneObject> notes = Own(Effect("effects/HighNotes", top));
        // The flag is tested only after a full swing to both sides, so the phone may rattle on for
        // up to 0.12 s after PickUp. The last turn brings it back upright from -9 degrees.
        while (isRinging) {
            co_await Turn(phone, ANGLE, SECONDS);
            co_await Turn(phone, -ANGLE, SECONDS);
        }
        FoldUp(notes);
        co_await Turn(phone, 0, SECONDS);
    }
    Ref<SceneObject> phoneBlueprint, receiverBlueprint, ghostBlueprint;
    bool isRinging = false;
};
REGISTER(FatalityPhone)
