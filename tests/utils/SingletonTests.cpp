/*
 * Checks when singletons come into being: on demand in the scene, from an instance that was added
 * by hand, or with default values where no asset exists.
 */
#include "engine/SceneTest.h"
#include "utils/AssetBackedSingleton.h"
#include "utils/SingletonSceneBehaviour.h"

namespace {

// Each N is a class with static state of its own, so an instance destroyed in one test can't
// affect another test.
template <int N>
class Keeper : public SingletonSceneBehaviour<Keeper<N>> {
public:
    static void Describe(Class<Keeper>& c) { c.template Extends<SingletonSceneBehaviour<Keeper>>(); }
};

class MissingSettings : public AssetBackedSingleton<MissingSettings> {
public:
    static void Describe(Class<MissingSettings>& c) { c.Extends<AssetBackedSingleton<MissingSettings>>(); }
    int number = 7;
};

using SingletonTest = SceneTest;

}  // namespace

TEST_F(SingletonTest, IsCreatedOnDemandButNotAfterItWasDestroyed) {
    using One = Keeper<1>;
    // Asking this way must not create the instance, or the next lines would prove nothing.
    EXPECT_FALSE(One::InstanceIfExist());
    Ref<One> one = One::Instance();
    ASSERT_TRUE(one);
    EXPECT_EQ(one->Object().Parent()->Name(), "AutoSingletons");
    EXPECT_EQ(One::Instance(), one);

    Scene::DestroyNow(&one->Object());
    // After the destruction, asking gives null instead of a new instance.
    EXPECT_FALSE(One::Instance());
    EXPECT_FALSE(One::HasFoundInstance());
    // An instance that is added to the scene is still accepted.
    Ref<One> authored = Scene::Create("authored")->Add<One>();
    EXPECT_EQ(One::Instance(), authored);
}

TEST_F(SingletonTest, TheFirstInstanceIsUsed) {
    using Two = Keeper<2>;
    Ref<Two> first = Scene::Create("first")->Add<Two>(), second = Scene::Create("second")->Add<Two>();
    EXPECT_EQ(Two::Instance(), first);
    Scene::DestroyNow(&second->Object());
    EXPECT_EQ(Two::Instance(), first);
}

TEST_F(SingletonTest, SettingsWithoutAFileHaveTheirDefaults) {
    // Must come before Instance(), which creates the settings and turns the answer to true.
    EXPECT_FALSE(MissingSettings::DoesInstanceExist());
    EXPECT_EQ(MissingSettings::Instance()->number, 7);
    EXPECT_TRUE(MissingSettings::DoesInstanceExist());
}
