/*
 * Checks that a manager, once reset, is built with its settings by the first Instance call and
 * then shared.
 */
#include "engine/SceneTest.h"
#include "meta/AbilitiesManager.h"

using ManagersTest = SceneTest;

TEST_F(ManagersTest, AreCreatedFromBlueprintsOnFirstUse) {
    ResetSingletons();
    LoomSingleton<AbilitiesManager>::Reset();
    Ref<AbilitiesManager> abilities = AbilitiesManager::Instance();
    EXPECT_EQ(abilities->AbilitySettings().size(), 10u);
    EXPECT_EQ(AbilitiesManager::Instance(), abilities);
}
