/*
 * Checks how values are stored and read back: the exact text that CustomPlayerPrefs leaves in
 * Preferences, what damaged entries turn into, and the file behind PersistentStorage. Tests of
 * stored forms write through CustomPlayerPrefs and read the raw entry from Preferences, so a
 * mistake made alike in writing and reading still shows. StorageTest resets the global
 * preferences, services and clock, while PersistentStorageTest works on real files in a temporary
 * folder.
 */
#include <gmock/gmock.h>

#include "engine/Logged.h"
#include "engine/TemporaryFolder.h"
#include "engine/core/Clock.h"
#include "engine/host/Files.h"
#include "engine/host/Preferences.h"
#include "framework/ioc/Services.h"
#include "framework/storage/PersistentStorage.h"
#include "framework/storage/StatisticsManager.h"

using testing::ElementsAre;

// Hearts is 7, so neither its value nor its position could be mistaken for the name that the
// stored text must contain.
ENUM(Suit, Clubs = 0, Hearts = 7)

namespace {

// The initial values show where a result comes from: "plain" means a fresh Deck, "default" the one
// that the caller passed.
struct Deck {
    static void Describe(Class<Deck>& c) {
        c.Field("name", &Deck::name);
        c.Field("cards", &Deck::cards);
        c.Field("weight", &Deck::weight);
    }
    std::string name = "plain";
    Dictionary<Suit, int> cards;
    float weight = 1;
};

class StorageTest : public testing::Test {
protected:
    StorageTest() { Preferences::Open(""); }
    ~StorageTest() override {
        Preferences::Open("");
        Services::Reset();
        Clock::Reset();
    }
};

class PersistentStorageTest : public testing::Test {
protected:
    PersistentStorageTest() { Files::SetUserFolder(folder.Path()); }
    TemporaryFolder folder;
    Logged log;
};

}  // namespace

// These formats must never change: other builds of the game read them.
TEST_F(StorageTest, KeepsTheStoredForms) {
    using Kind = DateTime::Kind;
    // A fixed zone makes 14:00 local the same instant as 12:00 universal below, whatever zone the
    // machine has.
    Clock::SetTimeZone(TimeSpan::FromHours(2));
    CustomPlayerPrefs::SetBool("bool", true);
    EXPECT_EQ(Preferences::GetInt("bool"), 1);

    // Up to 17 significant digits are written, so that reading gives back exactly the same double.
    // An exponent has a sign and at least two digits.
    const std::pair<double, const char*> numbers[] = {{0.1, "0.10000000000000001"},
                                                      {100000, "100000"},
                                                      {1e20, "1E+20"},
                                                      {-1.5e-7, "-1.4999999999999999E-07"}};
    for (const auto& [number, text] : numbers) {
        CustomPlayerPrefs::SetDouble("double", number);
        EXPECT_EQ(Preferences::GetText("double"), text);
        EXPECT_EQ(CustomPlayerPrefs::GetDouble("double"), number);
    }
    // The number holds ticks of 100 ns, with the kind in its top two bits. 12:00 without a kind is
    // 639132336000000000, and universal time adds 2^62. Local time is first turned into universal
    // time, here also 12:00, and then sets the highest bit, which makes the number negative.
    const std::pair<DateTime, const char*> dates[] = {
        {DateTime(2026, 5, 1, 12, 0, 0, Kind::Universal), "5250818354427387904"},
        {DateTime(2026, 5, 1, 14, 0, 0, Kind::Local), "-8584239700854775808"},
        {DateTime(2026, 5, 1, 12), "639132336000000000"},
        {DateTime(), "0"}};
    for (const auto& [date, text] : dates) {
        CustomPlayerPrefs::SetDateTime("date", date);
        EXPECT_EQ(Preferences::GetText("date"), text);
        // The default of one tick differs from all four dates, so a failed read can't pass for a
        // good one, not even for "0".
        EXPECT_EQ(CustomPlayerPrefs::GetDateTime("date", DateTime(1)), date);
        EXPECT_EQ(CustomPlayerPrefs::GetDateTime("date").GetKind(), date.GetKind());
    }
    // Enum keys are written by name and in the order of insertion, Hearts first. The float is
    // written as 0.1, without the extra digits it would show as a double.
    CustomPlayerPrefs::SetObjectValue("deck", Deck{"caf\u00e9", {{Suit::Hearts, 2}, {Suit::Clubs, 1}}, 0.1f});
    EXPECT_EQ(Preferences::GetText("deck"),
              "{\"name\":\"caf\u00e9\",\"cards\":{\"Hearts\":2,\"Clubs\":1},\"weight\":0.1}");
    CustomPlayerPrefs::SetObjectValue("deck", std::optional<Deck>());
    // Storing no value still leaves an entry, or "missing" would come back. Read as a Deck, it
    // gives the caller's default.
    EXPECT_EQ(Preferences::GetText("deck", "missing"), "");
    EXPECT_EQ(CustomPlayerPrefs::GetObjectValue("deck", Deck{"default", {}, 2}).name, "default");
}

TEST_F(StorageTest, DamagedValuesReadAsDefaultsAndStay) {
    Logged log;
    // No number, a number with a rest, one too large for 64 bits, and 2^62 - 1, which fits but has
    // more ticks than the latest possible date.
    for (const char* damaged : {"soon", "12x", "99999999999999999999", "4611686018427387903"}) {
        Preferences::SetText("damaged date", damaged);
        EXPECT_EQ(CustomPlayerPrefs::GetDateTime("damaged date", DateTime(5)), DateTime(5)) << damaged;
        EXPECT_EQ(Preferences::GetText("damaged date"), damaged);
    }
    EXPECT_TRUE(log.Has("damaged date"));
    Preferences::SetText("damaged double", "1,5");
    EXPECT_EQ(CustomPlayerPrefs::GetDouble("damaged double", 3), 3);
    EXPECT_TRUE(log.Has("damaged double"));
    Preferences::SetInt("two", 2);
    // Only 1 reads as true. The 2 is still a stored value, so the default true isn't used, whereas
    // GetString doesn't accept an int and returns its default.
    EXPECT_FALSE(CustomPlayerPrefs::GetBool("two", true));
    EXPECT_EQ(CustomPlayerPrefs::GetString("two", "default"), "default");

    // Each case holds the stored text, the expected name and whether a message is logged. Damage
    // in one field keeps the rest, so "odd" survives, but torn text or a bare number gives the
    // caller's default. The text null counts as a fresh Deck.
    const std::tuple<const char*, std::string, bool> decks[] = {
        {R"({"name":"old","colour":"red"})", "old", false},  // a field that no longer exists
        {R"({"name":"loose" "weight":3})", "loose", false},  // without a comma, as in older builds
        {R"({"name":"odd","weight":[]})", "odd", true},
        {R"({"name":"torn","wei)", "default", true},
        {"17", "default", true},
        {"null", "plain", false},
    };
    for (const auto& [text, name, isTold] : decks) {
        // The text is its own key, which gives each case a separate entry.
        Preferences::SetText(text, text);
        log.messages.clear();
        EXPECT_EQ(CustomPlayerPrefs::GetObjectValue(text, Deck{"default", {}, 2}).name, name) << text;
        // Reading must not overwrite a damaged entry, or its content would be lost.
        EXPECT_EQ(Preferences::GetText(text), text);
        EXPECT_EQ(!log.messages.empty(), isTold) << text;
    }
}

TEST_F(StorageTest, ChangedLevelsRaiseAnEvent) {
    General::StatisticsManager statistics;
    std::vector<int> levels;
    statistics.OnCurrentLevelChanged.Connect(&statistics, [&](int level) { levels.push_back(level); });
    // Level 1 is what the manager starts with, so this is no change: nothing is stored and no
    // event is raised.
    statistics.SetCurrentLevelNumber(1);
    EXPECT_FALSE(Preferences::Has("current_level_number"));
    statistics.SetCurrentLevelNumber(2);
    statistics.SetCurrentLevelNumber(2);
    EXPECT_THAT(levels, ElementsAre(2));
    EXPECT_EQ(Preferences::GetInt("current_level_number"), 2);
}

TEST_F(PersistentStorageTest, IsOnTheDiskAtOnce) {
    EXPECT_EQ(PersistentStorage::Get("id"), "");
    // The line break and the accented letter must survive the file format.
    EXPECT_TRUE(PersistentStorage::Set("id", "5f\n\u00e9"));
    EXPECT_TRUE(PersistentStorage::Set("date", "05/01/2026 12:00:00"));
    EXPECT_EQ(PersistentStorage::Get("id"), "5f\n\u00e9");
    EXPECT_FALSE(log.Has("5f")) << "values must not be logged: they may identify the player";
    EXPECT_TRUE(PersistentStorage::Remove("id"));
    EXPECT_EQ(PersistentStorage::Get("id"), "");
    // Cuts the file off after 9 bytes. The entry then reads as empty, and the damaged file is kept
    // under another name.
    std::filesystem::resize_file(folder / "persistent_storage", 9);
    EXPECT_EQ(PersistentStorage::Get("date"), "");
    EXPECT_TRUE(Files::Exists(folder / "persistent_storage.damaged-1"));
}

TEST_F(PersistentStorageTest, LeavesUnreadableFilesAlone) {
    const std::string unreadable = folder / "persistent_storage";
    // A directory in the file's place can't be read as a file, whatever rights the test runs with.
    std::filesystem::create_directory(unreadable);
    EXPECT_EQ(PersistentStorage::Get("id"), "");
    // Writing must fail here, because replacing something that couldn't be read might lose what it
    // holds.
    EXPECT_FALSE(PersistentStorage::Set("id", "new"));
    EXPECT_FALSE(PersistentStorage::Remove("id"));
    EXPECT_TRUE(std::filesystem::is_directory(unreadable));
}
