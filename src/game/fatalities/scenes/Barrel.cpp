#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// A second barrel drops over the victim, and his head, arms and boots pop out of it. The barrel tips over and
// leaks. He holds the hole shut, so the wine comes out of his mouth.
class FatalityBarrel : public FatalityBase {
    FIELDS(FatalityBarrel, FatalityBase, barrelBlueprint, bungBlueprint, wineBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float HEIGHT = 400, REELS = 0.3f, INSIDE = 0.35f, BETWEEN = 0.12f;
        BeginScene(HEIGHT);
        HideWeapon(hit);  // another barrel takes its place
        co_await Seconds(REELS);
        Ref<SceneObject> barrel = LeaveProp(barrelBlueprint, Floor() + Vector3(0, UP, 0));
        if (!barrel) co_return BurstOpen();
        LookAt(barrel);
        co_await Drop(barrel, PLANKS);
        Cheer();
        Ref<SceneObject> head = TakeHead();
        const std::vector<Ref<SceneObject>> arms = {CutOut("arm_l"), CutOut("arm_r")},
                                            boots = {CutOut("shin_l"), CutOut("shin_r")};
        for (const Ref<SceneObject>& part : {head, arms[0], arms[1], boots[0], boots[1]})
            if (part) part->SetActive(false);
        HideBody();
        co_await Seconds(INSIDE);
        for (std::size_t i : {0, 1}) Stick(boots[i], barrel, {i == 0 ? -24 : 24, 14, 0}, -90, 1.2f);
        co_await Seconds(BETWEEN);
        for (std::size_t i : {0, 1}) {
            Stick(arms[i], barrel, {i == 0 ? -56 : 56, 92, 0}, i == 0 ? 160 : 20, 1.2f);
            co_await Seconds(BETWEEN);
        }
        Stick(head, barrel, {0, 130, 0}, 0, 1.25f);
        co_await Leak(barrel, head, arms[FlightSide(hit) > 0 ? 0 : 1], FlightSide(hit));
    }

private:
    static constexpr float UP = 46;  // units above the ground: the barrel stands on his boots

    // A part of him pops out of the barrel.
    void Stick(const Ref<SceneObject>& part, const Ref<SceneObject>& barrel, Vector3 place, float angle,
               float size) {
        if (!part) return;
        part->SetActive(true);
        part->SetParent(barrel);
        part->SetLocalScale(Vector3(size));
        part->SetLocalPosition(place);
        part->SetLocalAngle(angle);
        Sounds::PlayAudioWithKey("fatality_pop");
        Shake(0.1f, 4);
    }
    // The barrel tips over and leaks. The hole is on top then, beside `arm`, which covers it.
    Routine Leak(Ref<SceneObject> barrel, Ref<SceneObject> head, Ref<SceneObject> arm, float away) {
        constexpr float LEAN = 13, SWAYS = 0.22f, TIPS = 0.35f, RADIUS = 66, QUIET = 0.25f, POPS = 0.5f,
                        WIDE = 170, SHUTS = 0.14f, HOLDS = 0.35f, MOUTH = 34, CLOSER = 340;
        constexpr int IN_FRONT_OF_BARREL = 62;
        const Vector3 hole(-away * 60, 22, 0);
        co_await Turn(barrel, LEAN * away, SWAYS);
        co_await Turn(barrel, -LEAN * away, SWAYS);
        StartRoutine(Turn(barrel, -90 * away, TIPS, Ease::InQuad));
        co_await MoveTo(barrel, Floor() + Vector3(-away * RADIUS, RADIUS, 0), TIPS, Ease::InQuad);
        Thud(Floor(), PLANKS);
        Frame(CLOSER);
        co_await Seconds(QUIET);
        Ref<SceneObject> bung = LeaveProp(bungBlueprint, barrel->PointToWorld(hole));
        Sounds::PlayAudioWithKey("fatality_pop");
        StartRoutine(Toss(bung, Floor(-away * WIDE) + Vector3(0, 10, 0), 2 * WIDE, 2, POPS));
        After(POPS, [] { Sounds::Play("weapon_ground_wood", {.pitch = 1.4f}); });
        co_await Spurt(barrel, hole);
        if (arm) Renderer::SetOrderRecursively(*arm, IN_FRONT_OF_BARREL);
        co_await Turn(arm, -90, SHUTS, Ease::InQuad);
        Sounds::PlayAudioWithKey("weapon_hit_soft");
        Shake(0.1f, 5);
        co_await Seconds(HOLDS);
        EndSoon();
        if (head) co_await Spurt(head, {0, MOUTH, 0});
    }
    Routine Spurt(Ref<SceneObject> from, Vector3 place) {
        constexpr int TIMES = 6;
        constexpr float WAITS = 0.12f;
        Sounds::PlayAudioWithKey("water_splash");
        for (int i = 0; i < TIMES; ++i) {
            Effect(wineBlueprint, nullptr, from->PointToWorld(place));
            co_await Seconds(WAITS);
        }
    }
    Ref<SceneObject> barrelBlueprint, bungBlueprint;
    AssetLink wineBlueprint;
};
REGISTER(FatalityBarrel)
