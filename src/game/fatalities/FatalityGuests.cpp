#include "game/fatalities/FatalityGuests.h"

#include "engine/core/Clock.h"
#include "engine/tween/Tween.h"
#include "game/characters/Character.h"
#include "game/weapons/WeaponGeneral.h"
#include "sound/Sounds.h"

DEFINE_FIELDS(FatalityGuests)

Routine FatalityGuests::ComeToRest(float longest, Ref<BoneFollower> part) {
    // The part lies still when it has been slower than SLOW for QUIET seconds. One slow moment isn't enough:
    // that could be the top of its flight.
    constexpr float SLOW = 40, QUIET = 0.12f;
    Ref<RigidBody> body = BodyOf(part ? part : Body());
    for (float time = 0, quiet = 0; body && time < longest && quiet < QUIET; time += Clock::STEP) {
        quiet = Length(body->Velocity()) > SLOW ? 0 : quiet + Clock::STEP;
        co_await NextPhysicsStep();
    }
}

Vector3 FatalityGuests::Remains() const {
    constexpr float LONGEST = 200;  // units; a head that is farther away counts as torn off
    if (!Body()) return Floor();
    const float body = Body()->Position().x, head = Head() ? Head()->Position().x : body;
    const float middle = std::abs(head - body) < LONGEST ? (head + body) / 2 : body;
    return FloorAt(middle);
}

float FatalityGuests::TopOfRemains() const {
    constexpr float SOFT = 20;  // units that things on top of the victim sink in
    float top = Floor().y;
    if (Ref<RigidBody> trunk = BodyOf(Body()))
        for (const Ref<Collider>& side : trunk->Colliders()) top = std::max(top, side->Bounds().max.y - SOFT);
    return top;
}

Routine FatalityGuests::Drop(Ref<SceneObject> heavy, std::string sound) {
    constexpr float HEIGHT = 800;
    if (!heavy) co_return;
    const Vector3 place = heavy->Position();
    heavy->SetPosition(place + Vector3(0, HEIGHT, 0));
    co_await Land(heavy, place, sound);
}

Routine FatalityGuests::Land(Ref<SceneObject> guest, Vector3 place, std::string sound) {
    constexpr float SECONDS = 0.45f;
    if (!guest) co_return;
    Sounds::PlayAudioWithKey("satellite_flying");
    co_await MoveTo(guest, place, SECONDS, Ease::InQuad);
    Thud(place, sound);
}

void FatalityGuests::Thud(Vector3 place, const std::string& sound) {
    Sounds::StopAudioWithKey("satellite_flying", DOWN);
    Sounds::PlayAudioWithKey(sound);
    Effect("effects/Slam", FloorAt(place.x));  // on the floor, even if it has landed on the victim
    Shake(0.4f, 14);
}

void FatalityGuests::AttachPart(std::string_view part, const Ref<SceneObject>& guest, Vector3 place) {
    Ref<RigidBody> carried = BodyOf(Bone(part));
    if (!carried || !guest) return;
    BreakSelfJoint(carried);
    carried->SetKinematic(true);
    constexpr float STEPS_LATE = 2;  // frames by which the part would lag behind the guest
    // A tween, not a routine: it must go on if the scene ends before the guest has left the stage.
    Tween::Run(guest, 1, [carried, guest, place, last = guest->PointToWorld(place)](float) mutable {
        const Vector3 now = guest->PointToWorld(place);
        if (carried) carried->Object().SetPosition(now + STEPS_LATE * (now - last));
        last = now;
    }).Loops(-1);
}

Routine FatalityGuests::HopIntoView(Ref<SceneObject> guest, float ahead, std::string step) {
    if (!guest) co_return;
    const float way = PositionInView(ahead).x - guest->Position().x;
    if ((way < 0) != guest->IsMirrored()) TurnRound(guest);
    co_await Hop(guest, std::abs(way), step);
}

void FatalityGuests::DropOnWinnersHead(const Ref<SceneObject>& guest, float intoHat) {
    constexpr float COMES = 1.8f;
    if (Winner()) DropOnHead(*Winner(), guest, intoHat, COMES);
}

void FatalityGuests::DropOnHead(const CharacterBase& who, const Ref<SceneObject>& guest, float intoHat,
                                float delay) {
    constexpr float SKY = 500, DROP = 0.35f;
    Ref<Skeleton> puppet = who.SkeletonAnimation();
    const int head = puppet->Bone("head");
    if (!guest || head < 0) return;
    Ref<SceneObject> crown = CreateBoneAnchor(puppet, "head");
    Wear(crown, guest, {0, SKY, 0}, guest->LocalScale().y);
    guest->SetActive(false);
    Tween::Run(crown, DROP,
               [guest, top = std::max(0.f, puppet->BoneBounds(head).max.y) - intoHat](float t) {
                   guest->SetActive(true);
                   guest->SetLocalPosition({0, Lerp(SKY, top, t), 0});
               })
        .Delay(delay)
        .SetEase(Ease::InQuad)
        .OnComplete([] { Sounds::PlayAudioWithKey("weapon_hit_soft"); });
}

// --- The thrown weapon

Ref<WeaponGeneral> FatalityGuests::WeaponOf(const CollisionInfo& hit) {
    return hit.collider ? hit.collider->Object().GetAbove<WeaponGeneral>() : nullptr;
}

// A weapon that lies still can cut the victim, too. It has no direction, so it counts as coming from the
// front.
float FatalityGuests::FlightSide(const CollisionInfo& hit) const {
    constexpr float FLIES = 0.1f;
    if (std::abs(hit.direction.x) > FLIES) return hit.direction.x < 0 ? -1 : 1;
    return Victim().IsFlipped() ? 1 : -1;
}

void FatalityGuests::HideWeapon(const CollisionInfo& hit) {
    if (Ref<WeaponGeneral> thrown = WeaponOf(hit)) thrown->Object().SetActive(false);
}

// Copies only what is drawn of the weapon: neither physics nor the end of the turn affects the copy.
Ref<SceneObject> FatalityGuests::TakeWeapon(const CollisionInfo& hit, float size) {
    constexpr int IN_FRONT_OF_HIM = 60;
    Ref<WeaponGeneral> thrown = WeaponOf(hit);
    if (!thrown || !thrown->WeaponMesh()) return {};
    const SceneObject& seen = thrown->WeaponMesh()->Object();
    Ref<SceneObject> thing = LeaveProp(&thrown->WeaponMesh()->Object(), seen.Position());
    const float side = FlightSide(hit);
    thing->SetLocalScale({side * size, size, 1});
    thing->SetAngle(seen.Angle());
    Renderer::SetSortingLayerRecursively(*thing, LIT_LAYER);
    Renderer::SetOrderRecursively(*thing, IN_FRONT_OF_HIM);
    HideWeapon(hit);
    return thing;
}
