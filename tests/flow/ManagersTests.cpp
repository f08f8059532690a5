#include "engine/SceneTest.h"
#include "meta/AbilitiesManager.h"

using ManagersTest = SceneTest;

TEST_F(ManagersTest, AreCreatedFromBlueprintsOnFirstUse) {
    ResetSingletons();
    LoomSingleton<AbilitiesManager>::Reset();
    Ref<AbilitiesManager> tricks = AbilitiesManager::Instance();
    EXPECT_EQ(tricks->AbilitySettings().size(), 10u);
    EXPECT_EQ(AbilitiesManager::Instance(), tricks);
}
