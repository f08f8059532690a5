/*
 * Gives physics tests a scene that runs in fixed steps, short ways to make simple bodies, and a
 * component that records contacts. The fixture listens to the log from SetUp to TearDown, so an
 * error logged during a test makes it fail even if its own checks pass. Tests place objects,
 * advance time with Steps or Seconds, and then read the bodies or a ContactWitness.
 */
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Resources.h"

// Records an object's contact events as text: "begin Ball" etc.
class ContactWitness : public Component {
public:
    static void Describe(Class<ContactWitness>& c) { c.Extends<Component>(); }
    void OnContactBegin(const Contact& contact) override { Note("begin ", contact); }
    // Stays are only counted, as they can come in every step; the text would grow without end.
    void OnContactStay(const Contact&) override { ++stays; }
    void OnContactEnd(const Contact& contact) override { Note("end ", contact); }
    void OnTriggerBegin(const Contact& contact) override { Note("trigger begin ", contact); }
    void OnTriggerStay(const Contact&) override { ++triggerStays; }
    void OnTriggerEnd(const Contact& contact) override { Note("trigger end ", contact); }

    // Resets the text as well, so each call returns only what happened since the previous one.
    std::string TakeEvents() { return std::exchange(recorded, ""); }

    int stays = 0, triggerStays = 0;
    // Set by begins and ends, of triggers too, but not by stays. Until the first such event its
    // `other` is null, which tests use to wait for a hit.
    Contact last;
    std::function<void(const Contact&)> also;  // called at the begin and the end of each contact

private:
    void Note(const char* what, const Contact& contact) {
        recorded += (recorded.empty() ? "" : ", ") + std::string(what) + contact.other->Name();
        last = contact;
        // Comes last, so the callback already sees the new event in `last`.
        if (also) also(contact);
    }
    std::string recorded;
};

class PhysicsTest : public testing::Test {
protected:
    void SetUp() override {
        Clock::Reset();
        Log::SetListener([this](Log::Level level, const std::string& message) {
            if (level == Log::Level::Error) errors.push_back(message);
        });
    }
    void TearDown() override {
        EXPECT_THAT_NO_ERRORS();
        // The listener holds a pointer to this fixture and must be gone before the fixture is.
        // Errors logged while the scene closes are therefore not collected.
        Log::SetListener(nullptr);
        Scene::Close();
    }
    void EXPECT_THAT_NO_ERRORS() {
        for (const std::string& error : errors) ADD_FAILURE() << "logged: " << error;
    }

    static void Steps(int count) {
        for (int i = 0; i < count; ++i) Scene::RunFrame({Clock::STEP, {}, {}});
    }
    // Rounds, because a quotient that falls just short of a whole number would otherwise lose a
    // step.
    static void Seconds(float seconds) { Steps(int(std::lround(seconds / Clock::STEP))); }

    static Ref<SceneObject> Box(const char* name, Vector2 position, Vector2 size,
                                const char* layer = "Default") {
        Ref<SceneObject> object = Scene::Create(name);
        object->SetPosition(Vector3(position, 0));
        object->SetLayer(layer);
        object->Add<BoxCollider>()->Set(size);
        return object;
    }
    static Ref<SceneObject> Ball(const char* name, Vector2 position, float radius,
                                 const char* layer = "Default") {
        Ref<SceneObject> object = Scene::Create(name);
        object->SetPosition(Vector3(position, 0));
        object->SetLayer(layer);
        object->Add<CircleCollider>()->Set(radius);
        return object;
    }
    static Ref<SceneObject> Ground(float top = 0) {
        // The box is placed by its centre: 100 high and centred 50 below `top`, its upper edge
        // lies exactly at `top`.
        return Box("Ground", {0, top - 50}, {20000, 100}, "Ground");
    }

    std::vector<std::string> errors;
};
