// Deleting a player's personal data on request.

#include "dormant/analytics/PersonalData.h"

#include <filesystem>
#include <regex>
#include <set>

#include "dormant/ads/AdDefaults.h"
#include "engine/host/Files.h"
#include "flow/WholeGame.h"
#include "framework/storage/CustomPlayerPrefs.h"

namespace {

// All texts in the player's folder that look like an ID by which a player can be recognised.
std::set<std::string> FindPlayerIds() {
    // Matches 32 or more lowercase hex digits in a row, or the dashed form of 8-4-4-4-12 digits.
    // An ID in capitals would not be found.
    static const std::regex ID_PATTERN("[0-9a-f]{32,}|[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}");
    std::set<std::string> ids;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(Files::UserFolder())) {
        // The iterator yields folders too; whatever can't be read counts as empty text.
        const std::string text = Files::Read(entry.path()).value_or("");
        for (std::sregex_iterator found(text.begin(), text.end(), ID_PATTERN), end; found != end; ++found)
            ids.insert(found->str());
    }
    return ids;
}

class PersonalData : public WholeGame {
protected:
    std::set<std::string> Stored() {
        // The keys are to come from the file, not from memory, so saving and finishing the write
        // go before the read.
        CustomPlayerPrefs::Save();
        Pass(0.1);
        Preferences::FinishWriting();
        std::set<std::string> keys;
        const Json all = ParseJson(*Files::Read(File()));
        for (const auto& [key, value] : all.items()) keys.insert(key);
        return keys;
    }
};

TEST_F(PersonalData, IsDeletedAndNothingElse) {
    Begin(R"({"matches_count": 12, "country_code": "de"})");
    Pass(5);
    AdsNecessaryInfoServiceImplementation adverts;
    int detections = 0;
    adverts.OnPersonalDataDeletingDetect.Connect(&adverts, [&] { ++detections; });
    std::set<std::string> stored = Stored();
    EXPECT_GE(FindPlayerIds().size(), 4u);
    // A second copy of the player file, holding the same IDs. The search at the end covers the
    // whole folder, so deleting has to reach this copy as well.
    Files::WriteAtomically(Files::UserFolder() + "/player.json.damaged-1", *Files::Read(File()));

    DeletePersonalData();
    EXPECT_EQ(detections, 1);
    // Erasing must return 1, which proves that the key was stored before. What remains in the set
    // is what deletion must leave alone.
    for (const char* gone : {"device_uuid", "deviceIdKey", "adjustIdKey", "country_code"})
        EXPECT_EQ(stored.erase(gone), 1u) << gone;
    EXPECT_EQ(Stored(), stored);
    // Saving once more shows that a later write doesn't bring the IDs back.
    CustomPlayerPrefs::SetInt("matches_count", 13);
    Stored();
    EXPECT_THAT(FindPlayerIds(), testing::IsEmpty());
}

}  // namespace
