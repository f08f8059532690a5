/*
 * Hangs the limp victim on springs from an unseen hook and moves the hook upwards, so that he is
 * dragged along. LiftUp has to hook him up before it starts Raise, which then runs on by itself.
 */
#include "game/fatalities/Hoist.h"

DEFINE_FIELDS(FatalityHoist)

void FatalityHoist::StopFatality() {
    LetGo();
    FatalityBase::StopFatality();
}

Routine FatalityHoist::LiftUp(float delay, float height, float roomAbove) {
    PlayDrum();
    co_await Seconds(delay);
    Hook();
    Frame(height + roomAbove);
    StartRoutine(Raise(height));
}

void FatalityHoist::Hook() {
    constexpr float DAMPING = 0.4f;  // fraction of critical damping
    Victim().ForceNotRestore = true;
    GoLimp();
    Ref<RigidBody> body = Victim().RootRigidBody();
    if (!body) return;
    root = Own(Scene::Create("Hook", Stage()));
    root->SetPosition(body->Position());
    Ref<RigidBody> hook = root->Add<RigidBody>();
    hook->SetKinematic(true);
    // Damping grows with the root of strength times mass: a strength of 1,000,000 and a mass of 1
    // give 0.4 * 2 * 1000 = 800.
    for (const auto& [strength, anchor] :
         {std::pair(2 * springValue, springOffsetValue), {springValue, 0.f}}) {
        Ref<SpringJoint> spring = body->Object().Add<SpringJoint>();
        spring->Connect(hook);
        spring->Set(strength, DAMPING * 2 * std::sqrt(strength * body->Mass()), {0, anchor}, {0, anchor});
        springs.push_back(spring);
    }
}

void FatalityHoist::RaiseBy(float way) {
    if (root) root->SetPosition(root->Position() + Vector3(0, way, 0));
}

Routine FatalityHoist::Raise(float height) {
    // Whole steps only, so the hook may overshoot by less than one: a height of 100 takes 61 steps
    // of 1.65, or 100.65.
    for (float way = 0; way < height; way += jointSpeedPerFrame) {
        RaiseStep();
        co_await NextPhysicsStep();
    }
}

void FatalityHoist::LetGo() {
    for (const Ref<SpringJoint>& spring : std::exchange(springs, {}))
        if (spring) spring->Break();
}
