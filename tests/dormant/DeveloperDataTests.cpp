// Helpers for trying out a scene, assets that are loaded once, and the server's check of the player's
// country.

#include <filesystem>
#include <fstream>

#include "dormant/DeveloperData.h"
#include "dormant/NativeServices.h"
#include "dormant/StorageUtility.h"
#include "dormant/device/CountryIdentify.h"
#include "dormant/sound/AudioKeys.h"
#include "engine/SceneTest.h"
#include "engine/TemporaryFolder.h"

namespace {

using DeveloperDataTest = SceneTest;

TEST_F(DeveloperDataTest, SettingsSetterDeletesStoredData) {
    StorageUtility::Instance().Save("wish", "boat");
    EXPECT_EQ(StorageUtility::Instance().Load("wish"), "boat");
    // Adding the component is enough: it wipes the stored data and then leaves the tutorial marked
    // as finished.
    Scene::Create("settings")->Add<SettingsSetter>();
    EXPECT_EQ(StorageUtility::Instance().Load("wish"), "");
    EXPECT_TRUE(CustomPlayerPrefs::GetBool("is_vs_comp_tutorial_finished"));
    CustomPlayerPrefs::DeleteAll();
}

TEST_F(DeveloperDataTest, TheFrameRateIsMeasuredEveryHalfSecond) {
    Ref<SimpleFpsMonitor> monitor = Scene::Create("monitor")->Add<SimpleFpsMonitor>();
    // Ten frames make 0.4 seconds, less than one measuring period, so the rate is still 0. Twenty
    // more reach 1.2 seconds and give 1 / 0.04 = 25. The tolerance allows for periods that don't
    // end exactly on a frame.
    for (int i = 0; i < 10; ++i) Frame(0.04);
    EXPECT_EQ(monitor->CurrentFps(), 0);
    for (int i = 0; i < 20; ++i) Frame(0.04);
    EXPECT_NEAR(monitor->CurrentFps(), 25, 2);
}

TEST_F(DeveloperDataTest, AssetsAreLoadedOnceFromTheirPlaces) {
    const TemporaryFolder folder;
    // The root is global, so it is kept here and put back at the end for the tests that follow.
    const std::string assets = Resources::Root(),
                      file = folder / "settings/Data/AccessCharacters/Access\u0421haracters_Data.json";
    std::filesystem::create_directories(std::filesystem::path(file).parent_path());
    std::ofstream(file) << R"({"conditions": [{"name": "later"}]})";
    Resources::SetRoot(folder.Path());
    const Ref<AccessCharactersInfo> first = DataContainer::AccessCharacters();
    ASSERT_TRUE(first);
    EXPECT_EQ(first->conditions.at(0).name, "later");
    // The cache goes by type, not by path: a second request returns the same object even with a
    // path where nothing exists.
    EXPECT_EQ(DataContainer::GetData<AccessCharactersInfo>("Elsewhere"), first);
    EXPECT_FALSE(DataContainer::LevelSequences());
    Resources::SetRoot(assets);
}

TEST_F(DeveloperDataTest, OnlyTheAnswerFalseLocksAPlayerOut) {
    ServerSettings::Instance()->gameServer = "https://127.0.0.1";
    // Case and surrounding white space don't matter, so " False\n" counts as false. An error page
    // or an empty answer lets the player in.
    for (const auto& [answer, mayPlay] :
         {std::pair(" False\n", false), {"true", true}, {"<html>", true}, {"", true}}) {
        Http::SetFakeServer([answer](const HttpRequest& request) {
            EXPECT_EQ(request.address, "https://127.0.0.1/v1/info/checkcountry");
            HttpResponse response;
            response.status = 200;
            response.body = answer;
            return response;
        });
        std::optional<bool> result;
        CountryIdentify::CheckCountry([&](bool may) { result = may; });
        // The answer arrives during a Pump. The limit of 1000 rounds turns a lost answer into a
        // failed expectation instead of an endless loop.
        for (int i = 0; i < 1000 && !result; ++i) {
            Http::Pump();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_EQ(result, mayPlay) << answer;
    }
    Http::SetFakeServer(nullptr);
    Http::Stop();
}

TEST_F(DeveloperDataTest, SoundKeysAreTheirNamesInLowerCase) {
    EXPECT_STREQ(AudioKeys::InGame::APPLE_DESTROY, "apple_destroy");
}

}  // namespace
