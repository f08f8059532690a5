/*
 * LastWord awaits its helpers one by one: FallOut uncovers the set, Flush empties it and ComeUp
 * ends the joke. A single head object passes through all of this. It is hidden at first, then worn
 * by the reader, and at last by the loo. Flush and ComeUp share SEAT, a point measured from the
 * loo's origin.
 */
#include "engine/tween/Tween.h"
#include "game/fatalities/LastWord.h"

// A toilet door lands on the victim and falls over: there he sits, with his newspaper. He is flushed down,
// but his head comes up again.
class FatalityDoor : public FatalityLastWord {
    FIELDS(FatalityDoor, FatalityLastWord, doorBlueprint, doorwayBlueprint, looBlueprint, readerBlueprint)
protected:
    Routine LastWord(CollisionInfo hit) override {
        constexpr float WAITS = 0.2f, STRAINS = 0.18f, JUMP = 16, VIEW_HEIGHT = 340, STARES = 0.6f,
                        GONE = 0.3f, MIDDLE = -38, CHIN = 140, SIZE = 1.2f;
        constexpr int IN_FRONT_OF_ALL = 66;
        HideWeapon(hit);
        const Vector3 place = Remains();
        Frame(VIEW_HEIGHT, place);
        Ref<SceneObject> door = LeaveProp(doorBlueprint, place);
        Light(door);
        co_await Drop(door, WOOD);
        // The head is taken before KeepOnly, whose empty list spares no part of the body.
        Ref<SceneObject> head = TakeHead();
        KeepOnly({});
        if (!door || !head) co_return;
        head->SetActive(false);
        // The door is drawn in front, so that the doorway, the loo and the reader can be set up
        // behind it unseen.
        Renderer::SetOrderRecursively(*door, IN_FRONT_OF_ALL);
        LeaveProp(doorwayBlueprint, place);
        Ref<SceneObject> loo = LeaveProp(looBlueprint, place + Vector3(MIDDLE, 0, 0)),
                         reader = LeaveProp(readerBlueprint, loo->Position());
        co_await Seconds(WAITS);
        Sounds::PlayAudioWithKey("balloon_puff");
        co_await Toss(door, place, JUMP, 0, STRAINS);
        // The head goes on while the door still stands before the reader, so FallOut reveals the
        // two together.
        Wear(reader, head, {0, CHIN, 0}, SIZE);
        head->SetActive(true);
        co_await FallOut(door);
        co_await Seconds(STARES);
        co_await Flush(loo, reader);
        co_await Seconds(GONE);
        EndSoon();
        co_await ComeUp(head, loo);
    }

private:
    // The door falls off its hinges, towards the audience.
    Routine FallOut(Ref<SceneObject> door) {
        constexpr float FALLS = 0.35f, FLAT = 0.08f, NEARER = 24;
        const Vector3 size = door->LocalScale(), place = door->Position();
        Sounds::PlayAudioWithKey("slingshot_fatality_door_creak");
        // Each step is computed from the size and place at the start, not from the step before. At
        // t = 0.5 the door has 0.54 of its height and is 12 units lower.
        Tween::Run(door, FALLS, [=](float t) {
            door->SetLocalScale({size.x, size.y * Lerp(1, FLAT, t), 1});
            door->SetPosition(place - Vector3(0, NEARER * t, 0));
        }).SetEase(Ease::InQuad);
        co_await Seconds(FALLS);
        Sounds::StopAudioWithKey("slingshot_fatality_door_creak", DOWN);
        Thud(place, WOOD);
    }
    Routine Flush(Ref<SceneObject> loo, Ref<SceneObject> reader) {
        constexpr float SECONDS = 0.6f, TURNS = 2.5f;
        Ref<SceneObject> whirl = Scene::Create("Whirl", loo);
        whirl->SetLocalPosition(SEAT);
        // The offset -SEAT cancels the whirl's own position, so the reader stays where he was (72
        // - 72 = 0). But he now turns and shrinks around the seat, not around his feet.
        Wear(whirl, reader, -SEAT, 1);
        Sounds::PlayAudioWithKey("water_splash");
        PlayLoop("candy_trident_bubbles");
        Tween::Run(whirl, SECONDS, [whirl](float t) {
            whirl->SetLocalAngle(-360 * TURNS * t);
            whirl->SetLocalScale(Vector3(1 - t));
        }).SetEase(Ease::InSine);
        co_await Seconds(SECONDS);
    }
    Routine ComeUp(Ref<SceneObject> head, Ref<SceneObject> loo) {
        constexpr float LOW = 60, RISES = 0.3f, SIZE = 1.2f, LEAN = 5, SECONDS = 0.5f;
        // The head must leave the reader here, because the whirl that carries him has shrunk to
        // nothing. It starts at height 72 - 60 = 12 and rises to 72.
        Wear(loo, head, SEAT - Vector3(0, LOW, 0), SIZE);
        Sounds::StopAudioWithKey("candy_trident_bubbles", 0.1f);
        Sounds::PlayAudioWithKey("fatality_pop");
        Effect("effects/Splash", loo->PointToWorld(SEAT));
        co_await MoveTo(head, loo->PointToWorld(SEAT), RISES, Ease::OutBack);
        Wag(head, 0, LEAN, SECONDS);
    }

    static constexpr Vector3 SEAT{0, 72, 0};

    Ref<SceneObject> doorBlueprint, doorwayBlueprint, looBlueprint, readerBlueprint;
};
REGISTER(FatalityDoor)
