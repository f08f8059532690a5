/*
 * Checks that the device identifier is a salted hash of the stored UUID, made once and then kept,
 * and that the build has a name and a version.
 */
#include "services/device/DeviceInfo.h"

#include "engine/SceneTest.h"
#include "engine/host/Preferences.h"
#include "utils/HashUtilities.h"
#include "utils/TargetSettings.h"

using DeviceInfoTest = SceneTest;

TEST_F(DeviceInfoTest, TheIdentifierIsMadeOnceAndStays) {
    Preferences::Open("");
    // Stored in capitals, while the expected hash is that of "ab12": letter case must not matter.
    Preferences::SetText("device_uuid", "AB12");
    const std::string id = DeviceInfo::RequestDeviceIdAsync().get();
    EXPECT_EQ(id, HashUtilities::Sha1Hash("ab12", DeviceIdSettings::DeviceIdHashSalt()));
    EXPECT_EQ(DeviceIdSettings::DeviceIdHashSalt().size(), 32u);

    // A changed UUID must not alter an identifier that already exists; only deleting the
    // preferences does.
    Preferences::SetText("device_uuid", "another");
    std::string again;
    DeviceInfo::RequestDeviceId([&](const std::string& known) { again = known; });
    EXPECT_EQ(again, id);

    Preferences::DeleteAll();
    EXPECT_EQ(DeviceInfo::UUID().size(), 32u);
    EXPECT_EQ(DeviceInfo::UUID(), DeviceInfo::UUID());
    // An empty callback must be accepted.
    DeviceInfo::RequestDeviceId({});
    EXPECT_NE(DeviceInfo::RequestDeviceIdAsync().get(), id);
}

TEST_F(DeviceInfoTest, TheBuildKnowsItsNameAndVersion) {
    EXPECT_EQ(TargetSettings::ApplicationName(), "Kestrev");
    EXPECT_NE(TargetSettings::VersionName(), "");
    EXPECT_EQ(TargetSettings::LoomProjectId(), "");
}
