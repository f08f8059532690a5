/*
 * Moves scene objects by tweens. The routines read the starting position or angle at the call,
 * hand the object to a tween that sets it anew for each t from 0 to 1, and then wait until the
 * movement is over. No state is shared between calls: what a movement needs is captured in its
 * lambda. Two movements of the same object can therefore run together only if they set different
 * things, such as position and angle. The remaining functions return at once, with a tween left
 * running, or only calculate.
 */
#include "game/fatalities/Moves.h"

#include "engine/physics/Physics.h"
#include "engine/render/Renderer.h"
#include "engine/skeleton/Skeleton.h"
#include "sound/Sounds.h"

Routine Moves::MoveTo(Ref<SceneObject> guest, Vector3 place, float seconds, Ease ease) {
    if (!guest) co_return;
    Tween::To(
        guest, seconds, [guest](Vector3 at) { guest->SetPosition(at); }, guest->Position(), place)
        .SetEase(ease);
    co_await Seconds(seconds);
}

Routine Moves::Hop(Ref<SceneObject> guest, float way, std::string step) {
    constexpr float LENGTH = 120, HEIGHT = 45, SPEED = 520, SOFT = 0.5f;
    if (!guest) co_return;
    // Rounded up, so that a hop is never longer than LENGTH and the last one ends exactly at
    // `way`. 300 units make 3 hops of 100 each. The sign of the horizontal scale tells which way
    // the guest faces.
    const float hops = std::ceil(way / LENGTH), side = guest->LocalScale().x < 0 ? -1 : 1;
    const Vector3 from = guest->Position();
    Tween::Run(guest, way / SPEED, [=, landed = 0.f](float t) mutable {
        // The absolute sine makes one arch per hop and touches the ground at t = 1/3, 2/3 and 1
        // when there are 3 hops.
        guest->SetPosition(from + Vector3(side * way * t, HEIGHT * std::abs(std::sin(PI * hops * t)), 0));
        // `landed` remembers the number of finished hops from the last update, which is why the
        // lambda is mutable. The sound plays only when that number has grown.
        if (std::exchange(landed, std::floor(hops * t)) < std::floor(hops * t))
            Sounds::Play(step, {.volume = SOFT, .place = guest->Position()});
    }).SetEase(Ease::Linear);
    co_await Seconds(way / SPEED);
}

Routine Moves::Toss(Ref<SceneObject> thing, Vector3 place, float height, float turns, float seconds) {
    if (!thing) co_return;
    const Vector3 from = thing->Position();
    const float angle = thing->Angle();
    TweenHandle flight =
        Tween::Run(thing, seconds, [=](float t) {
            // 4t(1 - t) is 0 at both ends and 1 in the middle, so the arc doesn't shift the start
            // or the landing. With a height of 100, the object is 75 above the line at t = 0.25.
            thing->SetPosition(from + (place - from) * t + Vector3(0, height * 4 * t * (1 - t), 0));
            thing->SetAngle(angle + 360 * turns * t);
        }).SetEase(Ease::Linear);
    // Waits for the tween, not for `seconds`: the caller may attach the object to something next, and the
    // tween must not move it any more.
    co_await Until([flight] { return !flight.IsPlaying(); });
}

Routine Moves::FloatDown(Ref<SceneObject> leaf, Vector3 place, Sway sway, float seconds, Ease ease) {
    if (!leaf) co_return;
    const Vector3 from = leaf->Position();
    Tween::Run(leaf, seconds, [=](float t) {
        // The factor 1 - t brings both the sway and the lean to 0 at the end. The leaf thus lands
        // exactly at `place` with angle 0, even if `times` is not a whole number.
        const float side = std::sin(2 * PI * sway.times * t) * (1 - t);
        leaf->SetPosition(from + (place - from) * t + Vector3(sway.wide * side, 0, 0));
        leaf->SetAngle(sway.lean * side);
    }).SetEase(ease);
    co_await Seconds(seconds);
}

Routine Moves::Turn(Ref<SceneObject> guest, float angle, float seconds, Ease ease) {
    if (!guest) co_return;
    // Shifts the start by full turns until it is within 180 degrees of the target. From 350 to 10
    // the remainder of 340 is -20, so the tween runs from -10 to 10 instead of back through 340
    // degrees.
    const float from = angle + std::remainder(guest->LocalEuler().z - angle, 360.f);  // the shorter way
    Tween::To(guest, seconds, [guest](float now) { guest->SetLocalAngle(now); }, from, angle).SetEase(ease);
    co_await Seconds(seconds);
}

Routine Moves::PointTipTo(Ref<SceneObject> guest, float angle, float seconds, Ease ease) {
    return Turn(guest, guest && guest->IsMirrored() ? angle + 180 : angle, seconds, ease);
}

// Endless, so the caller has to keep the handle to stop it. The swing begins at angle - lean, to
// which the guest jumps from any other angle.
TweenHandle Moves::Wag(const Ref<SceneObject>& guest, float angle, float lean, float seconds) {
    if (!guest) return {};
    return Tween::To(
               guest, seconds, [guest](float now) { guest->SetLocalAngle(now); }, angle - lean, angle + lean)
        .SetEase(Ease::InOutSine)
        .Loops(-1, true);
}

float Moves::TurnsTo(const Ref<SceneObject>& thing, float angle) {
    // Between -0.5 and 0.5, negative for a turn the other way. From 350 to 10 it is 20 / 360,
    // which Toss multiplies by 360 again.
    return thing ? std::remainder(angle - thing->Angle(), 360.f) / 360 : 0;
}

void Moves::TurnRound(const Ref<SceneObject>& guest) {
    if (guest) guest->SetLocalScale(guest->LocalScale() * Vector3(-1, 1, 1));
}

void Moves::Unfold(const Ref<SceneObject>& made) {
    constexpr float SECONDS = 0.3f;
    if (!made) return;
    Sounds::PlayAudioWithKey("ability_card_turn");
    // The full size has to be read before the object is flattened, as the tween scales back up to
    // it. OutBack makes it shoot a little beyond that height before it settles.
    const Vector3 size = made->LocalScale();
    made->SetLocalScale({size.x, 0, size.z});
    Tween::Run(made, SECONDS, [made, size](float t) {
        made->SetLocalScale({size.x, size.y * t, size.z});
    }).SetEase(Ease::OutBack);
}

void Moves::FoldUp(const Ref<SceneObject>& made, float delay) {
    constexpr float SECONDS = 0.25f;
    // Without a picture or a skeleton there is nothing to be seen folding, so the object goes at
    // once, without the delay.
    if (!made->GetBelow<Picture>() && !made->GetBelow<Skeleton>()) return Scene::Destroy(made);
    const Vector3 size = made->LocalScale();
    Tween::Run(made, SECONDS,
               [made, size](float t) { made->SetLocalScale({size.x, size.y * (1 - t), size.z}); })
        .Delay(delay)
        .OnComplete([made] { Scene::Destroy(made); });
}

void Moves::Wear(const Ref<SceneObject>& guest, const Ref<SceneObject>& face, Vector3 place, float size) {
    if (!guest || !face) return;
    // The parent comes first, because the local values below are relative to it.
    face->SetParent(guest);
    face->SetLocalPosition(place);
    face->SetLocalAngle(0);
    face->SetLocalScale(Vector3(size));
}

float Moves::FallTime(float height, float speed) {
    // Solves height + speed * t + g * t * t / 2 = 0 and takes the smaller positive root. If g were
    // -1000, a height of 200 and a speed of 300 would give a square root of 700 and the solutions
    // -0.4 and 1, so 1 second. A negative `root` means that the level is never reached.
    const float g = Physics::GRAVITY, root = speed * speed - 2 * g * height;
    if (root < 0) return INFINITE;
    const float a = (std::sqrt(root) - speed) / g, b = (-std::sqrt(root) - speed) / g;
    return std::min(a > 0 ? a : INFINITE, b > 0 ? b : INFINITE);
}
