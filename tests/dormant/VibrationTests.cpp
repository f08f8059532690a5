/*
 * Checks which vibration types have a preset and how the switches take it away. A preset is looked
 * up by type, and a null result means that the device stays still.
 */
#include "dormant/device/Vibration.h"
#include "engine/SceneTest.h"
#include "engine/host/Preferences.h"

namespace {

using Vibration = SceneTest;

TEST_F(Vibration, KeepsToItsSwitchesAndPresets) {
    using namespace ZQVibrationManager;
    const Ref<ZQVibrationSettings> settings = ZQVibrationSettings::Instance();
    ASSERT_TRUE(PresetFor(VibrationType::ImpactHeavy));
    EXPECT_EQ(PresetFor(VibrationType::ImpactHeavy)->milliseconds, 35);
    EXPECT_EQ(PresetFor(VibrationType::ImpactHeavy)->amplitude, 200);
    for (const VibrationType type : AllOf<VibrationType>())
        EXPECT_EQ(PresetFor(type) != nullptr, type != VibrationType::None) << ToText(type);

    // The first entry of the list belongs to Pop; disabling it affects this type's lookup.
    settings->vibrationSettingsList[0].disabled = true;
    EXPECT_FALSE(PresetFor(VibrationType::Pop));
    settings->vibrationSettingsList[0].disabled = false;
    settings->isVibrationOn = false;
    EXPECT_FALSE(PresetFor(VibrationType::Alert));
    settings->isVibrationOn = true;
    // This switch is separate from isVibrationOn, which is on again here: either one suffices to
    // silence Alert.
    SetIsVibrationEnabled(false);
    EXPECT_FALSE(PresetFor(VibrationType::Alert));
    Preferences::DeleteAll();
}

}  // namespace
