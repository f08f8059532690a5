// The player's data come back as they were, whatever happens to the program or the file.

#include "engine/host/Preferences.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <random>

#include "engine/TemporaryFolder.h"
#include "engine/core/Log.h"
#include "engine/host/Files.h"
#include "engine/host/Signals.h"

namespace {

class PreferencesTest : public testing::Test {
protected:
    // Leaves the test's file before the folder is destroyed, and drops a listener that may refer
    // to variables of the finished test.
    void TearDown() override {
        Preferences::Open("");
        Log::SetListener(nullptr);
    }
    TemporaryFolder folder;
    std::string file = folder / "player.json";
};

TEST_F(PreferencesTest, KeepsValuesAndTheirKinds) {
    const std::string odd = "line\n\"quoted\" \\ 出 \x01";
    Preferences::Open(file);
    // The lowest int has to be written as a difference, because 2147483648 alone doesn't fit into
    // an int.
    Preferences::SetInt("int", -2147483647 - 1);
    Preferences::SetFloat("float", 0.1f);
    // A whole number set as a float must stay a float in the file, or GetInt would later return 3
    // instead of its fallback.
    Preferences::SetFloat("whole", 3);
    Preferences::SetText("text", odd);
    Preferences::SetText("3", "3");
    ASSERT_TRUE(Preferences::Save());

    // Opening again reads the file, so the values below come from the disk and not from memory.
    Preferences::Open(file);
    EXPECT_EQ(Preferences::GetInt("int"), -2147483647 - 1);
    EXPECT_EQ(Preferences::GetFloat("float"), 0.1f);
    EXPECT_EQ(Preferences::GetFloat("whole"), 3);
    EXPECT_EQ(Preferences::GetText("text"), odd);
    // A value of another type reads as the fallback.
    EXPECT_EQ(Preferences::GetInt("whole", 7), 7);
    EXPECT_EQ(Preferences::GetFloat("int", 7), 7);
    EXPECT_EQ(Preferences::GetInt("3", 7), 7);
    EXPECT_EQ(Preferences::GetText("float", "none"), "none");

    Preferences::Delete("int");
    EXPECT_FALSE(Preferences::Has("int"));
    ASSERT_TRUE(Preferences::Save());
    Preferences::Open(file);
    // Five keys were set and one was deleted, and the deletion must have reached the file as well.
    EXPECT_EQ(Preferences::Keys().size(), 4u);
}

TEST_F(PreferencesTest, TextThatIsNoUnicodeDoesNotSpoilTheRest) {
    Preferences::Open(file);
    // The byte 0xff never occurs in UTF-8. What becomes of this text is left open: the save must
    // succeed and the other value must survive.
    Preferences::SetText("broken", "a\xff");
    Preferences::SetInt("coins", 5);
    ASSERT_TRUE(Preferences::Save());
    Preferences::Open(file);
    EXPECT_EQ(Preferences::GetInt("coins"), 5);
}

TEST_F(PreferencesTest, TakesTheLastGoodCopyOfADamagedFile) {
    Preferences::Open(file);
    Preferences::SetInt("coins", 1);
    ASSERT_TRUE(Preferences::Save());
    // The second save turns the first into the previous copy, so the file now holds 2 and the copy
    // 1.
    Preferences::SetInt("coins", 2);
    ASSERT_TRUE(Preferences::Save());

    const std::string damaged = Files::Read(file)->substr(0, 9);
    Files::WriteAtomically(file, damaged);
    std::string log;
    Log::SetListener([&](Log::Level, const std::string& message) { log += message + "\n"; });
    Preferences::Open(file);
    // The shortened file yields no value any more, so the 1 comes from the copy. The damaged bytes
    // are kept unchanged under a name of their own, which the log mentions.
    EXPECT_EQ(Preferences::GetInt("coins"), 1);
    EXPECT_NE(log.find(file + ".damaged-1"), std::string::npos) << log;
    EXPECT_EQ(Files::Read(file + ".damaged-1"), damaged);

    ASSERT_TRUE(Preferences::Save());
    Preferences::Open(file);
    EXPECT_EQ(Preferences::GetInt("coins"), 1);
}

TEST_F(PreferencesTest, OneDamagedLineCostsOneValueWhenTheCopyIsDamagedToo) {
    // The text of "worlds" has no closing quote, so this isn't valid JSON as a whole. The lines
    // around it must still be read one by one.
    Files::WriteAtomically(file, "{\n\"coins\": 7,\n\"worlds\": \"{\\\"a,\n\"stage\": 3\n}\n");
    Files::WriteAtomically(file + ".last", "{\n\"coins\": 6,\n\"worlds\": \"two\",\n\"ga");
    Preferences::Open(file);
    // Both files have this key, and the newer one wins: 7, not 6. The copy only fills the gaps.
    EXPECT_EQ(Preferences::GetInt("coins"), 7);
    EXPECT_EQ(Preferences::GetInt("stage"), 3);
    EXPECT_EQ(Preferences::GetText("worlds"), "two") << "the older copy still has this value";
    ASSERT_TRUE(Preferences::Save());
    Preferences::Open(file);
    EXPECT_EQ(Preferences::GetInt("stage"), 3);
}

TEST_F(PreferencesTest, NoticesLinesMissingFromTheFile) {
    Preferences::Open(file);
    for (const char* key : {"coins", "level", "stage", "worlds"}) Preferences::SetInt(key, 7);
    ASSERT_TRUE(Preferences::Save());
    // After this second save, the previous copy has all four keys as well, and can replace what is
    // cut out of the file below.
    Preferences::SetInt("coins", 8);
    ASSERT_TRUE(Preferences::Save());
    std::string text = *Files::Read(file);
    // Cuts out "level" and "stage" together, which relies on the keys being written in this order.
    // What remains is well formed, so the loss can't be noticed by its syntax.
    const std::size_t start = text.find("\"level\""), end = text.find("\"worlds\"");
    Files::WriteAtomically(file, text.erase(start, end - start));
    Preferences::Open(file);
    EXPECT_TRUE(Preferences::WereDamaged());
    EXPECT_EQ(Preferences::GetInt("stage"), 7) << "the previous copy still has this line";
    EXPECT_EQ(Preferences::Keys().size(), 4u);
}

// The file may belong to another user, or the disk may have failed for a moment. Here a folder is in its
// place, which can't be read either.
TEST_F(PreferencesTest, LeavesUnreadableFilesAlone) {
    std::filesystem::create_directories(file + "/inside");
    // Open returns the path of what it couldn't read, here the file itself and further down the
    // copy.
    EXPECT_EQ(Preferences::Open(file), file);
    Preferences::SetInt("coins", 3);
    // The result doesn't matter here. What counts is that saving neither replaces the folder nor
    // moves it aside.
    Preferences::Save();
    EXPECT_TRUE(std::filesystem::exists(file + "/inside"));
    EXPECT_FALSE(Files::Exists(file + ".damaged-1"));

    const std::string other = folder / "other.json";
    Files::WriteAtomically(other, "{\n\"coins\": 7,\n\"sta");
    std::filesystem::create_directories(other + ".last");
    EXPECT_EQ(Preferences::Open(other), other + ".last");
    EXPECT_TRUE(Files::Exists(other)) << "the file must stay, as its copy may be intact";

    const std::string pipe = folder / "pipe.json";
    ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
    EXPECT_EQ(Preferences::Open(pipe), pipe) << "a pipe must not be read: that could take forever";
}

TEST_F(PreferencesTest, SavesAllChangesOfAFrameAtItsEnd) {
    Preferences::Open(file);
    Preferences::SetInt("coins", 3);
    Preferences::OnFrameEnd();
    EXPECT_FALSE(Files::Exists(file)) << "nothing may be written before SaveAfterFrame is called";
    // This only asks for a save at the end of the frame, so a value set after it is still
    // included. The sum of 3 and 4 below shows that both were written.
    Preferences::SaveAfterFrame();
    Preferences::SetInt("stage", 4);
    EXPECT_FALSE(Files::Exists(file));
    Preferences::OnFrameEnd();
    Preferences::Open(file);
    EXPECT_EQ(Preferences::GetInt("coins") + Preferences::GetInt("stage"), 7);
}

TEST_F(PreferencesTest, ReadsOtherFormsAndRefusesNumbersThatDoNotFit) {
    // Several values share a line here. The numbers are too large for a float or an int, and a
    // list is no kind of value that can be kept, so two of the six keys remain.
    Files::WriteAtomically(
        file,
        R"({"coins": 7, "huge": 1e300, "long": 99999999999, "longest": 18446744073709551615, "list": [1],
        "last": "word"})");
    Preferences::Open(file);
    EXPECT_EQ(Preferences::GetInt("coins"), 7);
    EXPECT_EQ(Preferences::GetText("last"), "word");
    EXPECT_EQ(Preferences::Keys().size(), 2u);
}

TEST_F(PreferencesTest, HasNoLimitOfKeys) {
    Preferences::Open(file);
    for (int i = 0; i < 20'000; ++i) Preferences::SetInt("key" + std::to_string(i), i);
    ASSERT_TRUE(Preferences::Save());
    Preferences::Open(file);
    EXPECT_EQ(Preferences::GetInt("key19999"), 19'999);
}

TEST_F(PreferencesTest, LosesNothingWhenTheFolderCannotBeWritten) {
    // Not even the superuser can create a folder in /proc, so the save fails whoever runs the
    // test.
    Preferences::Open("/proc/nowhere/player.json");
    Preferences::SetInt("coins", 3);
    EXPECT_FALSE(Preferences::Save());
    EXPECT_EQ(Preferences::GetInt("coins"), 3);
    EXPECT_FALSE(Preferences::Save());  // still fails: the value is still unsaved
}

TEST_F(PreferencesTest, ASaveBeyondTheSizeLimitIsLoggedOnce) {
    Preferences::Open(file);
    Preferences::SetInt("coins", 3);
    ASSERT_TRUE(Preferences::Save());
    // The size limit holds for a whole process and its hard part can't simply be raised again, so
    // a child process takes it on.
    pid_t writer = fork();
    if (writer == 0) {
        // Writing beyond the limit raises SIGXFSZ, which ends a process by default. The child has
        // to live on to report its count, so this comes before the limit is set.
        Signals::Listen();
        int complaints = 0;
        Log::SetListener([&](Log::Level, const std::string&) { ++complaints; });
        rlimit limit{100, 100};
        setrlimit(RLIMIT_FSIZE, &limit);
        Preferences::SetText("filler", std::string(1000, 'x'));
        // The second save runs only if the first has failed. Two failures must cause one
        // complaint, and 100 stands for a save that succeeded against expectation.
        const bool isSaved = Preferences::Save() || Preferences::Save();
        // Leaves at once, without the teardown and exit handlers that belong to the parent's test
        // run.
        _exit(isSaved ? 100 : complaints);
    }
    int status = 0;
    waitpid(writer, &status, 0);
    ASSERT_TRUE(WIFEXITED(status));
    EXPECT_EQ(WEXITSTATUS(status), 1);
    Preferences::Open(file);
    EXPECT_EQ(Preferences::GetInt("coins"), 3);
}

TEST_F(PreferencesTest, SavesInTheBackground) {
    Preferences::Open(file);
    Preferences::SetInt("coins", 3);
    // The background save takes the values as they are at this call. The 4 set afterwards isn't
    // part of it and is lost when the file is opened again.
    Preferences::SaveAsync();
    Preferences::SetInt("coins", 4);
    Preferences::Open(file);  // waits until the save has finished
    EXPECT_EQ(Preferences::GetInt("coins"), 3);
    Preferences::Open("/proc/nowhere/player.json");
    Preferences::SetInt("coins", 3);
    Preferences::SaveAsync();
    EXPECT_FALSE(Preferences::Save()) << "what failed in the background must be tried again";
}

TEST_F(PreferencesTest, TriesAgainWhatCouldNotBeWritten) {
    const std::string place = file + ".place";
    // A background save shows its outcome only later, so this keeps starting saves until CanSave
    // has the wanted value. It gives up after 10'000 rounds of half a millisecond, about five
    // seconds.
    const auto waitFor = [](bool canSave) {  // a busy disk may take a while
        for (int i = 0; i < 10'000 && Preferences::CanSave() != canSave; ++i) {
            Preferences::SaveAsync();
            usleep(500);
        }
    };
    // With a file in the folder's place, the folder can't be created and each save fails. Once the
    // file is deleted, the next try can succeed without the value being set again.
    Files::WriteAtomically(place, "a file where the folder should be");
    Preferences::Open(place + "/player.json");
    Preferences::SetInt("coins", 3);
    waitFor(false);
    EXPECT_FALSE(Preferences::CanSave());
    Files::Delete(place);
    waitFor(true);
    EXPECT_TRUE(Preferences::CanSave());
    EXPECT_TRUE(Files::Exists(place + "/player.json"));
}

// Saves ever higher numbers, each under two keys. Reports each one through the pipe once it is saved.
[[noreturn]] void SaveForever(const std::string& file, int pipe) {
    Preferences::Open(file);
    // Goes on from the number that the previous writer left, so the numbers keep rising from one
    // kill to the next.
    for (int i = Preferences::GetInt("first") + 1;; ++i) {
        Preferences::SetInt("first", i);
        // The length changes with each number, from 20'000 up to 38'000 characters, so old and new
        // contents differ in size. A mixture of two saves would show as different first and last
        // numbers.
        Preferences::SetText("filler", std::string(std::size_t(20'000 + i % 7 * 3000), 'x'));
        Preferences::SetInt("last", i);
        // The number is reported only after Save has returned, so the parent may rely on finding
        // it in the file.
        if (!Preferences::Save() || write(pipe, &i, sizeof(i)) != sizeof(i)) _exit(1);
    }
}

TEST_F(PreferencesTest, SurvivesAKillAtAnyMoment) {
    std::mt19937 random(1);
    int saved = 0, kills = 0, begun = 0;
    for (; kills < 150; ++kills) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        pid_t writer = fork();
        if (writer == 0) {
            close(ends[0]);
            SaveForever(file, ends[1]);
        }
        // The parent must give up its own writing end, or the reading loop below would never see
        // the end of the pipe.
        close(ends[1]);
        int number = 0;  // the first report says that the writer is running
        ASSERT_EQ(read(ends[0], &number, sizeof(number)), ssize_t(sizeof(number)));
        usleep(random() % 3000);
        kill(writer, SIGKILL);
        int status = 0;
        waitpid(writer, &status, 0);
        // A writer that gave up by itself would have exited normally, which must not pass for a
        // kill.
        ASSERT_TRUE(WIFSIGNALED(status));
        // Empties the pipe of the reports sent before the kill and keeps the last one. The loop
        // stores first and reads afterwards, because one number has already been read.
        do saved = number;
        while (read(ends[0], &number, sizeof(number)) == sizeof(number));
        close(ends[0]);

        std::string log;
        Log::SetListener([&](Log::Level, const std::string& message) { log += message; });
        Preferences::Open(file);
        // A damaged file would be mentioned in the log, so silence means that the file was intact
        // without any recovery.
        ASSERT_EQ(log, "");
        int first = Preferences::GetInt("first");
        ASSERT_EQ(first, Preferences::GetInt("last"));
        // All numbers reported are there, and maybe one more that was saved but not reported yet.
        ASSERT_GE(first, saved);
        ASSERT_LE(first, saved + 1);
        // A leftover of this name means that the kill came in the middle of a save.
        begun += std::filesystem::exists(file + ".new");
    }
    EXPECT_GT(begun, 0) << "no process was killed while it was writing, so this has tested nothing";
}

}  // namespace
