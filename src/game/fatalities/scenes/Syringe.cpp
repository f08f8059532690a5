/*
 * Pumps the victim up, lets him whizz about until he is empty, and then either hands over to the
 * stagehand or applies a plaster that doesn't hold. Inflate shapes him in both the pumping and the
 * flight. The syringe is taken once he is full, and is kept in a field because PopOut plants it in
 * the ground and DropHatOnSyringe later needs it there.
 */
#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// The syringe pumps up the victim like a balloon. When it pops out, he whizzes around until he is empty. A
// plaster closes the hole, but not for long.
class FatalitySyringe : public FatalityBase {
    FIELDS(FatalitySyringe, FatalityBase, plasterBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float VIEW_HEIGHT = 560, HIGH = 160, PUFF = 0.26f, TIGHT = 0.2f, DROP = 0.6f;
        BeginScene(VIEW_HEIGHT);
        Sounds::PlayAudioWithKey("fatality_pulse");
        PlayDeath(FatalityManager::DEATH_GRENADE);
        const Vector3 floor = Victim().Position();
        // Rises during all four puffs and the pause after them, 4 * 0.26 + 0.2 = 1.24 seconds. It
        // has to be over when Whizz starts, which takes his position as its start and then sets it
        // itself.
        Tween::Run(this, 4 * PUFF + TIGHT, [this, floor](float t) {
            Victim().Object().SetPosition(floor + Vector3(0, HIGH * t, 0));
        }).SetEase(Ease::InQuad);
        for (float puff : {1.f, 2.f, 3.f, 4.f}) {
            Sounds::Play("balloon_puff", {.pitch = 0.6f + puff / 4});
            // Each puff adds a quarter, the second going from 0.25 to 0.5. The easing overshoots,
            // so he swells a little too far and springs back.
            Tween::To(
                this, PUFF, [this](float air) { Inflate(air); }, (puff - 1) / 4, puff / 4)
                .SetEase(Ease::OutBack);
            co_await Seconds(PUFF);
        }
        co_await Seconds(TIGHT);

        Sounds::StopAudioWithKey("fatality_pulse", 0.1f);
        Sounds::PlayAudioWithKey("balloon_leak");
        Cheer();
        syringe = TakeWeapon(hit);
        // Runs beside the flight and is shorter, 0.55 against 1.3 seconds, so the syringe stands
        // in the ground before he comes down.
        StartRoutine(PopOut());
        co_await Whizz();
        GoLimp();
        Sounds::Play("weapon_whoosh_heavy", {.pitch = 0.8f, .place = Body()->Position()});
        co_await Seconds(DROP);
        Sounds::Play("character_hit_body", {.place = Body()->Position()});
        Victim().StartFaceKOAnimation();
        if (TryCallStagehand()) co_return co_await PlayStagehand(hit);
        co_await ApplyPlaster();
    }

private:
    // Inflates him: 0 is his own shape, 1 a ball with hands and feet; below 0 he is thinner than before.
    void Inflate(float air) {
        constexpr float ROUND = 0.85f, SMALL = 0.35f;
        Resize("body", 1 + ROUND * air);
        for (std::string_view part : HEAD_AND_LIMBS) Resize(part, 1 - SMALL * std::max(air, 0.f));
    }
    // The syringe pops out, and sticks in the ground.
    Routine PopOut() {
        constexpr float ASIDE = 190, HIGH = 160, FLIES = 0.55f, ABOVE = 72;
        Sounds::PlayAudioWithKey("fatality_pop");
        // One full turn on top of what it takes to point down.
        co_await Toss(syringe, Floor(Victim().IsFlipped() ? -ASIDE : ASIDE) + Vector3(0, ABOVE, 0), HIGH,
                      1 + TurnsTo(syringe, -90), FLIES);
        Sounds::PlayAudioWithKey("weapon_ground_pierce");
    }
    // He whizzes all over the stage, head first, until he is empty.
    Routine Whizz() {
        constexpr float SECONDS = 1.3f, WIDE = 330, TALL = 110, MIDDLE = 90, EMPTY = -0.1f,
                        SLOWDOWN_START = 0.85f;
        const Vector3 start = Victim().Position() + Vector3(0, MIDDLE, 0);
        const float side = Victim().IsFlipped() ? 1 : -1;
        Vector3 last = start;
        float nextPuff = 0;
        // Both sines are zero at t = 0 and t = 1, so he ends where he began. The lambda is mutable
        // because last and nextPuff change from call to call in its own copies.
        Tween::Run(this, SECONDS, [=, this](float t) mutable {
            const Vector3 now =
                start + Vector3(side * WIDE * std::sin(5 * PI * t), -TALL * std::sin(8 * PI * t), 0);
            // Stays 1 until t = 0.85, then falls to 0, so that he is upright at the end: at 0.925
            // half of the tilt is left.
            const float upright = std::min(1.f, (1 - t) / (1 - SLOWDOWN_START));
            // Points his head along the path. The remainder keeps the angle within half a turn,
            // -225 becoming 135, so that he rights himself the short way.
            const float angle = upright * std::remainder(AngleOf(Flat(now - last)) - 90, 360.f);
            Inflate(Lerp(1, EMPTY, t));
            Victim().Object().SetAngle(angle);
            // His position is MIDDLE below the point that follows the path, so this offset turns
            // with him and he spins about his middle, not his feet.
            Victim().Object().SetPosition(now - Vector3(Direction(angle + 90) * MIDDLE, 0));
            if (t > nextPuff) {
                Effect("effects/Leak", last);
                nextPuff += 0.06f;
            }
            last = now;
        }).SetEase(Ease::OutSine);
        co_await Seconds(SECONDS);
    }
    Routine ApplyPlaster() {
        constexpr float CLOSER = 300, SKY = 420, SAIL = 0.5f, SWAY = 50, HOLDS = 0.35f, FALLS = 0.9f,
                        THICK = 8;
        static constexpr Vector3 BELLY{8, 26, 0};
        // Worked out anew at each call, so the plaster follows the body if it still moves.
        auto wound = [this] { return Body()->Object().PointToWorld(BELLY); };
        Ref<SceneObject> plaster = LeaveProp(plasterBlueprint, wound() + Vector3(0, SKY, 0));
        if (!plaster) co_return;
        Frame(CLOSER, Body()->Position());
        Sounds::Play("weapon_whoosh", {.pitch = 1.5f, .place = wound()});
        Tween::Run(plaster, SAIL, [=](float t) {
            // One and a half swings that die away. Sway and height both reach zero at t = 1, which
            // leaves the plaster straight and on the spot.
            const float sway = std::sin(3 * PI * t) * (1 - t);
            plaster->SetPosition(wound() + Vector3(SWAY * sway, SKY * (1 - t), 0));
            plaster->SetAngle(30 * sway);
        }).SetEase(Ease::InOutSine);
        co_await Seconds(SAIL);
        Sounds::PlayAudioWithKey("ability_card_turn");
        co_await Seconds(HOLDS);
        // Not awaited, so the plaster is still sinking when he shoots off.
        StartRoutine(FloatDown(plaster, FloorAt(plaster->Position().x) + Vector3(0, THICK, 0),
                               {SWAY, 40, 1.5f}, FALLS));
        co_await ShootOff();
    }
    // The plaster comes off, and he shoots out of view.
    Routine ShootOff() {
        constexpr float FAST = 900, STEEP = 1100, PUFF = 0.05f;
        constexpr int PUFFS = 8;
        Sounds::PlayAudioWithKey("balloon_leak");
        // TakeFace runs before he is hurled, so the hat starts from where he still lies. He then
        // flies to the side away from the syringe.
        StartRoutine(DropHatOnSyringe(TakeFace()));
        Hurl({Victim().IsFlipped() ? FAST : -FAST, STEEP, 0});
        for (int i = 0; i < PUFFS; ++i) {
            Effect("effects/Leak", Body()->Position());
            co_await Seconds(PUFF);
        }
    }

    // He was faster than his hat, which lands on the syringe.
    Routine DropHatOnSyringe(Ref<SceneObject> hat) {
        constexpr float HIGH = 150, SINKS = 0.55f, BRIM = 62;
        // With either of them missing there is nothing to land, so the scene is ended right here.
        if (!hat || !syringe) co_return EndSoon();
        const Rect stands = syringe->GetBelow<Renderer>()->Bounds();
        Light(syringe);
        // Aims BRIM below the top of the syringe, so that the hat sits over its end instead of
        // balancing on it.
        co_await Toss(hat, {stands.Center().x, stands.max.y - BRIM, 0}, HIGH, 0, SINKS);
        Sounds::PlayAudioWithKey("weapon_ground_soft");
        EndSoon();
    }

    Ref<SceneObject> plasterBlueprint, syringe;
};
REGISTER(FatalitySyringe)
