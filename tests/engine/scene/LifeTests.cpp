// When objects and components wake, start, run, rest and end.

#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/scene/Resources.h"

namespace {

std::string told;

void Tell(const Component& component, const char* hook) {
    told += component.Name() + "." + hook + " ";
}

// Tells of every hook.
class Witness : public Component {
public:
    static void Describe(Class<Witness>& c) { c.Extends<Component>(); }
    void OnWake() override { Tell(*this, "wake"); }
    void OnEnable() override { Tell(*this, "enable"); }
    void OnStart() override { Tell(*this, "start"); }
    void OnStep() override { Tell(*this, "step"); }
    void OnFrame() override { Tell(*this, "frame"); }
    void OnAfterFrame() override { Tell(*this, "after"); }
    void OnDisable() override { Tell(*this, "disable"); }
    void OnDestroy() override { Tell(*this, "destroy"); }
    void OnAppQuit() override { Tell(*this, "quit"); }
};
REGISTER(Witness)

class Life : public testing::Test {
protected:
    void SetUp() override { told.clear(); }
    void TearDown() override {
        Scene::Close();
        Resources::Clear();
        Clock::Reset();
    }
    static void Frame(double seconds = Clock::STEP) { Scene::RunFrame({seconds, {}, {}}); }
    static std::string Told() { return std::exchange(told, ""); }
};

TEST_F(Life, CallsEachHookInItsPlace) {
    Ref<SceneObject> object = Scene::Create("a");
    Ref<Witness> witness = object->Add<Witness>();
    EXPECT_EQ(Told(), "a.wake a.enable ");
    Frame();
    EXPECT_EQ(Told(), "a.start a.step a.frame a.after ");
    Scene::Destroy(object);
    EXPECT_TRUE(witness);
    Frame();
    EXPECT_EQ(Told(), "a.step a.frame a.after a.disable a.destroy ");
    EXPECT_FALSE(witness);
    EXPECT_FALSE(object);
}

}  // namespace
