// A stagehand has the last word in a scene that was played a short while ago. Each does something to the
// fallen victim, with props that a theatre has lying about.

#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

namespace {

class Stagehand : public FatalityBase {
    FIELDS(Stagehand, FatalityBase, prop, another, height)
protected:
    Routine Play(CollisionInfo hit) override {
        away = FlightSide(hit);
        const Vector3 place = MiddleOfTrunk();
        Frame(height, place);
        return Perform(place);
    }
    virtual Routine Perform(Vector3 place) = 0;  // `place`: where the victim lies

    Ref<SceneObject> prop, another;
    float height = 300;  // units above the ground that the camera shows
    float away = 1;      // direction away from the thrower: 1 or -1

private:
    // Not Remains(), which also considers the head: that may lie beside the body.
    Vector3 MiddleOfTrunk() const {
        Ref<RigidBody> trunk = BodyOf(Body());
        const auto shapes = trunk ? trunk->Colliders() : std::vector<Ref<Collider>>();
        return shapes.empty() ? Remains() : FloorAt(shapes.front()->Bounds().Center().x);
    }
};
DEFINE_FIELDS(Stagehand)

// A long hook pulls the victim off the stage, like an act that goes on for too long.
class StagehandHook : public Stagehand {
    FIELDS(StagehandHook, Stagehand)
protected:
    Routine Perform(Vector3 place) override {
        constexpr float OFFSCREEN = 900, HIGH = 110, COMES = 0.5f, LOOKS = 0.35f, GRABS = 0.14f,
                        HOLDS = 0.45f, PULLS = 0.7f;
        const Vector3 offscreen(away * OFFSCREEN, HIGH, 0);
        Ref<SceneObject> hook = BringProp(prop, place + offscreen, away > 0);
        if (!hook) co_return;
        Sounds::PlayAudioWithKey("weapon_whoosh_heavy");
        co_await MoveTo(hook, place + Vector3(0, HIGH, 0), COMES, Ease::OutBack);
        co_await Seconds(LOOKS);
        co_await MoveTo(hook, place, GRABS, Ease::InQuad);
        Sounds::PlayAudioWithKey("weapon_hit_wood");
        StartRoutine(WakeAndFaint());
        co_await Seconds(HOLDS);
        Light(&Object());  // the spotlight stays: the victim's head may still lie here
        AttachPart("body", hook, {-8, 34, 0});
        Sounds::PlayAudioWithKey("character_ground_drag");
        StartRoutine(MoveTo(hook, place + Vector3(away * OFFSCREEN, 0, 0), PULLS, Ease::InBack));
        co_await Seconds(PULLS / 3);
    }
};
REGISTER(StagehandHook)

// Three judges hold up their marks. Ten. Ten. The third one has seen better.
class StagehandJury : public Stagehand {
    FIELDS(StagehandJury, Stagehand)
protected:
    Routine Perform(Vector3 place) override {
        constexpr float APART = 118, ONE_BY_ONE = 0.3f, CONSIDERS = 0.6f, SEEN = 0.2f;
        for (int judge : {-1, 0, 1}) {
            if (judge == 1) co_await Seconds(CONSIDERS);
            Ref<SceneObject> paddle = LeaveProp(prop, place + Vector3(float(judge) * APART, 0, 0));
            if (!paddle) co_return;
            if (judge == 1) {
                paddle->Get<Picture>()->ShowPart("ten", false);
                paddle->Get<Picture>()->ShowPart("one", true);
            }
            Unfold(paddle);
            Sounds::PlayAudioWithKey(judge == 1 ? "no_money" : "reward_received");
            co_await Seconds(ONE_BY_ONE);
        }
        co_await Seconds(SEEN);
    }
};
REGISTER(StagehandJury)

// The audience throws roses. The last one is still in its flower pot.
class StagehandFlowers : public Stagehand {
    FIELDS(StagehandFlowers, Stagehand)
protected:
    Routine Perform(Vector3 place) override {
        constexpr float ROW = 420, TALL = 190, FLIGHT = 0.55f, ONE_BY_ONE = 0.16f, ENOUGH = 0.45f,
                        SEEN = 0.2f, DEEP = 24;
        for (float x : {-70.f, 90.f, 10.f}) {
            Ref<SceneObject> rose = LeaveProp(prop, place + Vector3(x < 50 ? -ROW : ROW, -ROW / 2, 0));
            StartRoutine(Toss(rose, place + Vector3(x, 16, 0), TALL, x < 50 ? 1 : -1, FLIGHT));
            Sounds::PlayAudioWithKey("weapon_ground_paper");
            co_await Seconds(ONE_BY_ONE);
        }
        co_await Seconds(FLIGHT + ENOUGH);
        co_await Drop(LeaveProp(another, place + Vector3(0, DEEP, 0)), "weapon_hit_stone");
        co_await Seconds(SEEN);
    }
};
REGISTER(StagehandFlowers)

// A "wet floor" sign hops on stage, slips and falls over.
class StagehandWetFloor : public Stagehand {
    FIELDS(StagehandWetFloor, Stagehand)
protected:
    Routine Perform(Vector3 place) override {
        constexpr float OFFSCREEN = 620, NECK = 45, FARTHEST = 180, CLEAR = 145, STANDS = 0.55f,
                        SLIPS = 0.42f, WAY = 20, UP = 70, SEEN = 0.2f;
        // The sign stands clear of the victim's head, even if that has come off.
        const float head = Head() ? away * (Head()->Position().x - place.x) : NECK,
                    beside = std::clamp(head, NECK, FARTHEST) + CLEAR;
        Frame(height, place + Vector3(away * beside / 3, 0, 0));
        Ref<SceneObject> sign = LeaveProp(prop, place + Vector3(away * OFFSCREEN, 0, 0), away > 0);
        co_await Hop(sign, OFFSCREEN - beside, "weapon_ground_wood");
        if (!sign) co_return;
        co_await Seconds(STANDS);
        Sounds::PlayAudioWithKey("character_man_normal_gasp");
        // Height of the sign's middle when the sign lies on its side.
        const float lyingHeight = sign->GetBelow<Picture>()->Bounds().Size().x / 2;
        StartRoutine(Toss(sign, place + Vector3(away * (beside - WAY), lyingHeight, 0), UP, 0, SLIPS));
        co_await Turn(sign, -away * 90, SLIPS, Ease::InQuad);
        Sounds::PlayAudioWithKey("weapon_ground_wood");
        Sounds::PlayAudioWithKey("character_snigger");
        Effect("effects/Dust", sign->Position());
        Shake(0.2f, 6);
        co_await Seconds(SEEN);
    }
};
REGISTER(StagehandWetFloor)

// A rope pulls the victim up, with a sandbag as its counterweight. The sandbag is too heavy: he shoots into
// the sky, and only a boot comes back.
class StagehandSandbag : public Stagehand {
    FIELDS(StagehandSandbag, Stagehand)
protected:
    Routine Perform(Vector3 place) override {
        constexpr float SKY = 760, COMES = 0.45f, TIES = 0.4f, BESIDE = 130, GOES_UP = 0.32f, GONE = 0.7f,
                        ASIDE = 90, BOOT_FALLS = 0.5f;
        const Vector3 knot(place.x, TopOfRemains(), 0);
        Ref<SceneObject> rope = BringProp(prop, knot + Vector3(0, SKY, 0));
        if (!rope) co_return;
        Sounds::PlayAudioWithKey("character_haul");
        co_await MoveTo(rope, knot, COMES, Ease::OutQuad);
        StartRoutine(WakeAndFaint());
        co_await Seconds(TIES);
        Ref<SceneObject> boot = CutOut("shin_r");
        if (boot) boot->SetActive(false);
        AttachPart("body", rope, {0, -8, 0});
        After(GOES_UP, [this, rope, knot] {
            StartRoutine(MoveTo(rope, knot + Vector3(0, SKY, 0), GOES_UP, Ease::InQuad));
        });
        co_await Drop(LeaveProp(another, place + Vector3(away * BESIDE, 0, 0)), "weapon_hit_soft");
        co_await Seconds(GONE);
        if (!boot) co_return;
        boot->SetActive(true);
        boot->SetPosition(place + Vector3(-away * ASIDE, SKY, 0));
        boot->SetAngle(-90);
        co_await MoveTo(boot, place + Vector3(-away * ASIDE, 40, 0), BOOT_FALLS, Ease::InQuad);
        Sounds::PlayAudioWithKey("weapon_ground_soft");
    }
};
REGISTER(StagehandSandbag)

// The victim's head becomes a portrait between two candles. In loving memory. It hangs crooked.
class StagehandPortrait : public Stagehand {
    FIELDS(StagehandPortrait, Stagehand)
protected:
    Routine Perform(Vector3 place) override {
        constexpr float BESIDE = 150, MOURNS = 0.8f, TILTS = 0.25f, ANGLE = 14, SEEN = 0.3f, NAIL = 190;
        const Vector3 beside = place + Vector3(-away * BESIDE, 0, 0);
        Ref<SceneObject> easel = LeaveProp(prop, beside), portrait = LeaveProp(prop, beside);
        if (!portrait) co_return;
        for (const char* part : {"frame", "ribbon"}) easel->GetBelow<Picture>()->ShowPart(part, false);
        for (const char* part : {"easel", "candle_l", "candle_r"})
            portrait->GetBelow<Picture>()->ShowPart(part, false);
        Frame(height, place - Vector3(away * BESIDE / 2, 0, 0));
        Wear(portrait, TakeHead(), {-4, 94, 0}, 1.05f);
        for (const Ref<SceneObject>& each : {easel, portrait}) Unfold(each);
        Sounds::PlayAudioWithKey("opera_note");
        co_await Seconds(MOURNS);
        Sounds::PlayAudioWithKey("slingshot_fatality_door_creak");
        const Vector3 nail = portrait->Position() + Vector3(0, NAIL, 0);
        const Vector3 fromNail(Direction(away * ANGLE - 90) * NAIL, 0);
        StartRoutine(MoveTo(portrait, nail + fromNail, TILTS, Ease::OutBack));
        co_await Turn(portrait, away * ANGLE, TILTS, Ease::OutBack);
        co_await Seconds(SEEN);
    }
};
REGISTER(StagehandPortrait)

// A stage lamp comes down, sways and falls on the victim. It has lit him all the time, and wanted to see him
// from near by.
class StagehandLamp : public Stagehand {
    FIELDS(StagehandLamp, Stagehand)
protected:
    Routine Perform(Vector3 place) override {
        constexpr float SKY = 900, ABOVE = 330, COMES = 0.4f, SWAY = 9, SWAYS = 0.22f, FALLS = 0.26f,
                        SEEN = 0.3f;
        const float top = TopOfRemains() - place.y;
        Ref<SceneObject> lamp = LeaveProp(prop, place + Vector3(0, SKY, 0));
        if (!lamp) co_return;
        co_await MoveTo(lamp, place + Vector3(0, ABOVE, 0), COMES, Ease::OutBack);
        Sounds::PlayAudioWithKey("slingshot_fatality_door_creak");
        for (float angle : {SWAY, -SWAY, SWAY / 2}) co_await Turn(lamp, angle, SWAYS);
        Sounds::PlayAudioWithKey("chain_drop");
        co_await MoveTo(lamp, place + Vector3(0, top + 92, 0), FALLS, Ease::InQuad);
        Sounds::PlayAudioWithKey("weapon_hit_glass");
        Thud(place);
        StartRoutine(Turn(lamp, SWAY * 2, SWAYS, Ease::OutBack));
        co_await Seconds(SEEN);
    }
};
REGISTER(StagehandLamp)

// A no-parking sign drops beside the victim, and his leg gets a wheel clamp. Here one may not even lie.
class StagehandNoParking : public Stagehand {
    FIELDS(StagehandNoParking, Stagehand)
protected:
    Routine Perform(Vector3 place) override {
        constexpr float BESIDE = 130, READS = 0.45f, FLIGHT = 0.4f, SHIN = 32, SIZE = 0.7f, SEEN = 0.4f;
        co_await Drop(LeaveProp(prop, place - Vector3(away * BESIDE, 0, 0)));
        co_await Seconds(READS);
        Ref<BoneFollower> leg = Bone("shin_r");
        Vector3 ankle = leg ? leg->Object().PointToWorld({SHIN, 0, 0}) : place;
        if (std::abs(ankle.x - place.x) > BESIDE) ankle = place;  // the leg was torn off and lies elsewhere
        Ref<SceneObject> clamp = LeaveProp(another, place + Vector3(away * 600, 300, 0), away < 0);
        if (!clamp) co_return;
        clamp->SetLocalScale(clamp->LocalScale() * SIZE);
        co_await Toss(clamp, Vector3(ankle.x, std::max(ankle.y, place.y + 26), 0), 120, away, FLIGHT);
        Sounds::PlayAudioWithKey("weapon_hit_metal");
        StartRoutine(WakeAndFaint());
        Shake(0.15f, 5);
        co_await Seconds(SEEN);
    }
};
REGISTER(StagehandNoParking)

// A detective's numbered markers lead to the culprit: a banana skin, which hops away.
class StagehandDetective : public Stagehand {
    FIELDS(StagehandDetective, Stagehand)
protected:
    Routine Perform(Vector3 place) override {
        constexpr float APART = 120, ONE_BY_ONE = 0.42f, FLASH = 110, SLIPPERY = 66, SEEN = 0.5f, FAR = 900;
        const Vector3 culprit = place - Vector3(away * (APART + SLIPPERY), 0, 0);
        Ref<SceneObject> skin = LeaveProp(another, culprit + Vector3(0, 10, 0), away > 0);
        float x = APART;
        for (const char* number : {"one", "two", "three"}) {
            Ref<SceneObject> mark = LeaveProp(prop, place + Vector3(away * x, 0, 0));
            if (!mark) co_return;
            mark->Get<Picture>()->ShowPart("one", false);
            mark->Get<Picture>()->ShowPart(number, true);
            Unfold(mark);
            Sounds::PlayAudioWithKey("weapon_ground_paper");
            Effect("effects/CameraFlash", mark->Position() + Vector3(0, FLASH, 0));
            co_await Seconds(ONE_BY_ONE);
            x -= APART;
        }
        if (!skin) co_return;
        co_await Toss(skin, skin->Position(), SLIPPERY, 0, ONE_BY_ONE);  // the culprit is caught and jumps up
        Sounds::PlayAudioWithKey("character_snigger");
        StartRoutine(Hop(skin, FAR));
        co_await Seconds(SEEN);
    }
};
REGISTER(StagehandDetective)

// A vacuum cleaner sucks in the victim, part by part, and chokes on his hat. The theatre wants to close.
class StagehandVacuum : public Stagehand {
    FIELDS(StagehandVacuum, Stagehand)
protected:
    Routine Perform(Vector3 place) override {
        constexpr float OFFSCREEN = 720, BESIDE = 250, ROLLS = 0.55f, BETWEEN = 0.16f, CHOKES = 0.08f,
                        LEAN = 5, BRIM = 34;
        static constexpr Vector3 MOUTH{118, 24, 0};
        PlayLoop("spinner_fatality_idle");
        Ref<SceneObject> vacuum = LeaveProp(prop, place - Vector3(away * OFFSCREEN, 0, 0), away < 0);
        co_await MoveTo(vacuum, place - Vector3(away * BESIDE, 0, 0), ROLLS, Ease::OutQuad);
        if (!vacuum) co_return;
        const Vector3 mouth = vacuum->PointToWorld(MOUTH);
        Ref<SceneObject> hat = TakeFace();
        for (const char* part : {"arm_l", "arm_r", "head", "thigh_l", "thigh_r"}) {
            Ref<SceneObject> cut = CutOut(part);
            if (Ref<Picture> drawn = cut ? cut->Get<Picture>() : nullptr)
                drawn->ShowPart("head_front", false);  // the victim's hat comes last, on its own
            StartRoutine(Swallow(cut, mouth));
            co_await Seconds(BETWEEN);
        }
        StartRoutine(Swallow(CutOut("body", true), mouth));
        HideBody();
        co_await Seconds(2 * BETWEEN);
        co_await Toss(hat, mouth - Vector3(0, BRIM, 0), BESIDE / 4, -away, 2 * BETWEEN);
        Sounds::PlayAudioWithKey("fatality_pop");
        Sounds::StopAudioWithKey("spinner_fatality_idle", 0.3f);
        for (float angle : {LEAN, -LEAN, LEAN, -LEAN, 0.f}) co_await Turn(vacuum, angle, CHOKES);
    }

private:
    Routine Swallow(Ref<SceneObject> part, Vector3 mouth) {
        constexpr float SECONDS = 0.24f, THIN = 0.15f;
        if (!part) co_return;
        const Vector3 from = part->Position(), size = part->LocalScale();
        Tween::Run(part, SECONDS, [=](float t) {
            part->SetPosition(from + (mouth - from) * t);
            part->SetLocalScale(size * Lerp(1, THIN, t));
        }).SetEase(Ease::InQuad);
        co_await Seconds(SECONDS);
        part->SetActive(false);
        Sounds::PlayAudioWithKey("gulp");
    }
};
REGISTER(StagehandVacuum)

}  // namespace
