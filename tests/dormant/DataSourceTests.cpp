/*
 * Checks that data models survive saving, damaged files, killed processes and failing neighbours.
 * A source loads a model, the test changes it, and a freshly opened source then shows what really
 * reached the storage. File sources keep the previous version as a backup, and much of the testing
 * is about which of the two files is used or replaced. Key-value sources are tested with text and
 * binary serializers, and a hub saves several sources together. Sources must be loaded before
 * their model is used, though Peek can read a stored one without that.
 */
#include "dormant/apphost/DataSource.h"

#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <random>

#include "dormant/apphost/AggregateError.h"
#include "dormant/apphost/StorageService.h"
#include "engine/Logged.h"
#include "engine/TemporaryFolder.h"
#include "engine/core/Math.h"
#include "engine/host/Files.h"
#include "engine/host/Preferences.h"

using testing::ElementsAre;

namespace {

// The fields listed in Describe are saved. The load counter isn't among them, so it starts at 0 in
// each new object. The list is not empty by default, which reveals a load that adds to the old
// lines instead of replacing them.
struct Diary : DataModel {
    static void Describe(Class<Diary>& c) {
        c.Field("page", &Diary::page);
        c.Field("lines", &Diary::lines);
        c.Field("ink", &Diary::ink);
    }
    void OnAfterLoad() override { ++loads; }
    int page = 0;
    std::vector<std::string> lines = {"first"};
    Color ink{0.1f, 0.25f, 1, 0.5f};
    int loads = 0;
};
struct Other : DataModel {
    static void Describe(Class<Other>&) {}
};

using Kind = DataSourceFileKind;

class DataSourceTest : public testing::Test {
protected:
    // Each call makes a new source, so its model comes from disk and not from an earlier object.
    // Without a file the model has its defaults, such as page 0.
    std::unique_ptr<FileSystemDataSource> Open() {
        auto source = std::make_unique<FileSystemDataSource>(
            "", DataModelType::Of<Diary>(), FileSystemDataSource::Options{folder / "Diary.dat"});
        source->Load();
        return source;
    }
    int SavedPage() { return Open()->Model<Diary>()->page; }
    static void SavePage(FileSystemDataSource& source, int page) {
        source.Model<Diary>()->page = page;
        // A failed ASSERT leaves only this function, and the calling test goes on.
        ASSERT_TRUE(source.Save());
    }
    // The file stays in place but its content breaks off, so it exists and yet can't be read.
    void Damage(const std::string& file) { std::filesystem::resize_file(folder / file, 9); }

    TemporaryFolder folder;
    Logged log;
};

}  // namespace

TEST_F(DataSourceTest, KeepsABackupOfThePreviousVersion) {
    auto source = Open();
    // There was no file, but OnAfterLoad is called for a model with defaults as well.
    EXPECT_EQ(source->Model<Diary>()->loads, 1);
    EXPECT_FALSE(source->IsExists());
    SavePage(*source, 1);
    // The first save had no earlier version to keep. The second one turns page 1 into the backup.
    EXPECT_FALSE(Files::Exists(folder / "Diary_bak.dat"));
    SavePage(*source, 2);
    EXPECT_EQ(dynamic_cast<Diary&>(*source->Peek(Kind::Backup)).page, 1);
    EXPECT_EQ(SavedPage(), 2);
    EXPECT_THAT(log.messages, ElementsAre());

    source->Close(false);
    EXPECT_FALSE(source->Save());
    source->Delete();
    // Delete also removes the backup, and no temporary file is left behind by the saves.
    EXPECT_TRUE(std::filesystem::is_empty(folder.Path()));
}

TEST_F(DataSourceTest, ADamagedFileNeverReplacesTheGoodOne) {
    SavePage(*Open(), 1);
    SavePage(*Open(), 2);
    Damage("Diary.dat");
    auto source = Open();
    EXPECT_EQ(source->Model<Diary>()->page, 1);
    EXPECT_TRUE(log.Has("Failed to deserialize object from file"));
    // The damaged file must not become the backup here, or page 1, the last good version, would be
    // lost. So the backup stays at 1 while the new file gets 3.
    SavePage(*source, 3);
    EXPECT_EQ(dynamic_cast<Diary&>(*source->Peek(Kind::Backup)).page, 1);
    EXPECT_EQ(SavedPage(), 3);

    Damage("Diary.dat");
    Damage("Diary_bak.dat");
    // With both files unreadable the model falls back to its defaults.
    EXPECT_EQ(SavedPage(), 0);
}

// Kills a process at random moments while it saves over and over. After some kills, the newest file is
// damaged, too.
TEST_F(DataSourceTest, AKillCostsNothingThatWasSaved) {
    std::mt19937 random(5);
    int last = 0;  // the page that is certainly on disk
    for (int round = 0; round < 150; ++round) {
        int pages[2];
        ASSERT_EQ(pipe(pages), 0);
        const pid_t writer = fork();
        if (writer == 0) {
            auto source = Open();
            for (int page = source->Model<Diary>()->page + 1;; ++page) {
                source->Model<Diary>()->page = page;
                // A page is reported only after Save has succeeded, so any number in the pipe is
                // already stored. _exit skips the destructors and the test framework, which belong
                // to the parent; the child would otherwise delete the shared folder.
                if (!source->Save() || write(pages[1], &page, sizeof(page)) != sizeof(page)) _exit(1);
            }
        }
        // While the parent holds its own writing end, the pipe never ends, and the loop below
        // would wait forever.
        close(pages[1]);
        int page = 0;
        // Waiting for one report makes sure that each round has saved at least once before the
        // kill.
        ASSERT_EQ(read(pages[0], &page, sizeof(page)), ssize_t(sizeof(page)));
        usleep(random() % 3000);
        kill(writer, SIGKILL);
        // Reads what was reported before the kill, so that page ends as the last number.
        while (read(pages[0], &page, sizeof(page)) == sizeof(page)) {
        }
        close(pages[0]);
        int status = 0;
        waitpid(writer, &status, 0);
        // A child that stopped by itself after a failed save would have exited normally, and the
        // round would prove nothing.
        ASSERT_TRUE(WIFSIGNALED(status));

        ASSERT_GE(page, last);
        const int saved = SavedPage();
        ASSERT_GE(saved, page);
        // The kill can fall between saving and reporting. If 41 was the last report, the disk
        // holds 41 or 42.
        ASSERT_LE(saved, page + 1);
        last = saved;
        const bool hasBoth = Files::Exists(folder / "Diary.dat") && Files::Exists(folder / "Diary_bak.dat");
        // Damage is done only if a second file exists, because otherwise the sole copy would be
        // destroyed. The backup is one version older than the file, so at most one reported page
        // is lost.
        if (hasBoth && random() % 3 == 0) {
            Damage("Diary.dat");
            last = SavedPage();
            ASSERT_GE(last, page - 1);
            ASSERT_GT(last, 0);
        }
    }
}

TEST_F(DataSourceTest, WritesTheSameModelInEachForm) {
    const std::pair<std::shared_ptr<ISerializer>, std::string> cases[] = {
        {std::make_shared<JsonicJsonSerializer>(),
         R"({"page":0,"lines":["second"],"ink":{"a":0.5,"r":0.1,"g":0.25,"b":1.0}})"},
        {std::make_shared<JsonicBsonSerializer>(), ""}};
    Preferences::Open("");
    for (const auto& [serializer, text] : cases) {
        KeyValueDataSource source("", DataModelType::Of<Diary>(), "diary", serializer);
        source.Load();
        // The model belongs to the source and saves itself through it, so the source has to
        // outlive this reference.
        Diary& diary = *source.Model<Diary>();
        diary.lines = {"second"};
        EXPECT_TRUE(diary.Save());
        if (!text.empty()) {
            EXPECT_EQ(Preferences::GetText("diary"), text);
        }

        KeyValueDataSource again("", DataModelType::Of<Diary>(), "diary", serializer);
        EXPECT_THAT(dynamic_cast<Diary&>(*again.Peek()).lines, ElementsAre("second"));
        // Peek gave back a separate model and left the source unloaded.
        EXPECT_FALSE(again.IsLoaded());
        again.Load();
        EXPECT_EQ(again.Model<Diary>()->lines, (Texts{"second"}));
        EXPECT_EQ(again.Model<Diary>()->ink, diary.ink);
        source.Delete();
        // Both sources use the same key, so deleting through one is seen by the other.
        EXPECT_FALSE(again.IsExists());
    }
}

TEST_F(DataSourceTest, ANullFieldDoesntSpoilTheOthers) {
    Preferences::Open("");
    Preferences::SetText("diary", R"({"page":3,"lines":null,"ink":null})");
    KeyValueDataSource source("", DataModelType::Of<Diary>(), "diary");
    source.Load();
    const Diary& diary = *source.Model<Diary>();
    EXPECT_EQ(diary.page, 3);
    // A null empties the list instead of leaving the default "first", and a null colour becomes
    // all zeros, not the default ink.
    EXPECT_THAT(diary.lines, ElementsAre());
    EXPECT_EQ(diary.ink, (Color{0, 0, 0, 0}));
}

TEST_F(DataSourceTest, RefusesRecordsNestedTooDeeply) {
    const JsonicBsonSerializer serializer;
    const auto nested = [](int levels) {
        Json tree = {{"text", "x"}, {"number", 5}, {"list", {1.5, true, nullptr}}};
        for (int i = 0; i < levels; ++i) tree = {{"a", std::move(tree)}};
        return tree;
    };
    EXPECT_EQ(serializer.Deserialize(serializer.Serialize(nested(150))), nested(150));
    std::string deep;  // malicious data: endlessly nested records
    // The length 7 is given because the text contains a zero byte, where it would otherwise end.
    // The literal is split because the letter a is a hex digit and would be read as part of \x03.
    for (int i = 0; i < 200'000; ++i)
        deep += std::string(
            "\xff\xff\xff\x7f\x03"
            "a\0",
            7);
    // This has to end in an exception. Recursion through 200,000 levels could exhaust the stack,
    // which no caller can catch.
    EXPECT_THROW(serializer.Deserialize(deep), std::exception);
    EXPECT_THROW(serializer.Deserialize("\x05"), std::exception);
}

TEST_F(DataSourceTest, TheHubSavesTheOthersWhenOneFails) {
    Files::SetUserFolder(folder.Path());
    DataSourceHub hub;
    auto broken = std::make_shared<FileSystemDataSource>("broken", DataModelType::Of<Other>(),
                                                         FileSystemDataSource::Options{folder / "blocked"});
    std::filesystem::create_directories(folder / "blocked/x");
    hub.Add(broken);
    hub.Add(DataSourceFactory::CreateDefaultDataSource<Diary>());
    // The default name is that of the model type, and a name can be used once in a hub.
    EXPECT_THROW(hub.Add(DataSourceFactory::CreateDefaultDataSource<Diary>()), std::invalid_argument);
    EXPECT_THROW(hub.GetDataSource<Other>("Diary"), std::logic_error);
    std::vector<std::string> names;
    for (const auto& [name, source] : hub) names.push_back(name);
    // The order is that of adding: by character codes, "Diary" would come before "broken".
    EXPECT_THAT(names, ElementsAre("broken", "Diary"));
    broken->Load();
    hub.GetDataSource<Diary>()->Load();
    std::filesystem::create_directories(folder / "blocked_bak/x");  // a folder in the way: saving fails
    EXPECT_THROW(hub.SaveAll(), AggregateError);
    // The broken source is saved first, so this file shows that SaveAll went on after the failure
    // and threw only at the end.
    EXPECT_TRUE(Files::Exists(folder / "Roaming/Diary.dat"));
}
