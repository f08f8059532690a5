// Services of the device and its store: saved games, achievements, sharing, popups and callbacks.

#include <atomic>
#include <thread>

#include "dormant/apphost/NativeCallbacks.h"
#include "dormant/device/Activity.h"
#include "dormant/device/CloudGames.h"
#include "dormant/device/NativeEventsWrapper.h"
#include "dormant/device/Sharing.h"
#include "dormant/device/Splash.h"
#include "engine/SceneTest.h"
#include "engine/host/Files.h"
#include "engine/host/Host.h"
#include "engine/host/Overlay.h"

using testing::ElementsAre;

namespace Gpgs {
namespace {

// A store that keeps what is saved. The next `failures` attempts to save fail.
class Store : public GpgsPlugin {
public:
    // Records unlocked achievements and loaded scores in order, so a test can tell which requests
    // really reached the store.
    std::vector<std::string> calls;
    std::string saved;
    int failures = 0;
    bool isIn = false;
    BoolCallback onSaved;
    JsonCallback onLoaded;

    void Init(const std::string&) override {}
    void SignOut() override { isIn = false; }
    std::string GetServerAuthCode() override { return "code"; }
    bool HasPermission(GooglePermission) override { return isIn; }
    void RequestPermission(GooglePermission, const BoolCallback& done) override { done(true); }
    void UnlockAchievement(const std::string& id, const BoolCallback& done) override {
        calls.push_back("unlock " + id);
        done(true);
    }
    void LoadAchievements(const JsonCallback& done) override {
        // One of four steps is done, which the caller should see as 25 percent.
        done(R"([{"id": "a", "type": 1, "currentSteps": 1, "totalSteps": 4, "lastUpdatedTimestamp": 1000}])");
    }
    void ShowAchievementsUI() override {}
    void ShowLeaderboardUI() override {}
    void SubmitScore(std::int64_t, const std::string&, const BoolCallback& done) override { done(true); }
    void LoadScores(const std::string&, Gpgs::LeaderboardType type, LeaderboardTimeSpan span, int,
                    const JsonCallback& done) override {
        calls.push_back("scores " + ::ToText(span));
        // The score is too large for 32 bits, so it shows whether values stay 64 bits wide. Other
        // kinds of leaderboard get text that isn't JSON.
        done(type == LeaderboardType::CurrentPlayer ? R"({"score": 5000000000})" : "nonsense");
    }
    // The flag is set before the callback runs, so code called from it already sees the user as
    // signed in.
    void Authenticate(const BoolCallback& done) override { done(isIn = true); }
    bool IsAuthenticated() override { return isIn; }
    bool IsUnderage() override { return false; }
    std::string GetCurrentPlayerJSON() override { return R"({"id": "7", "displayName": "Chips"})"; }
    void InitSavedGames() override {}
    void SetCallbacks(const BoolCallback& whenSaved, const JsonCallback& whenLoaded) override {
        onSaved = whenSaved;
        onLoaded = whenLoaded;
    }
    // Answers before it returns. After a deletion the text is empty, which the caller has to treat
    // as a failed load.
    void LoadGameProgress() override { onLoaded(saved); }
    void SaveGameProgress(const std::string& json) override {
        // The comma expression counts the failure down and reports it, and `saved` keeps its
        // earlier content.
        if (failures > 0) return --failures, onSaved(false);
        saved = json;
        onSaved(true);
    }
    void DeleteGameProgress() override { saved.clear(); }
};

class DeviceTest : public SceneTest {
protected:
    // Singletons outlive a test, so each test starts by dropping those an earlier one may have
    // changed.
    DeviceTest() { ResetSingletons(); }
};

TEST_F(DeviceTest, AStoreKeepsProgressAwardsAndScores) {
    auto made = std::make_unique<Store>();
    // The manager takes ownership in the next line. This reference stays valid as long as `games`
    // lives and lets the test steer the store.
    Store& store = *made;
    GpgsManager games(std::move(made));
    SavedGamesGpgsDummy& progress = games.SavedGames();
    std::vector<bool> results;
    // Saves and loads share one list, so `results.back()` is the outcome of whichever came last.
    progress.OnProgressSaved.Connect(&progress, [&](bool isSaved) { results.push_back(isSaved); });
    progress.OnProgressLoad.Connect(&progress, [&](bool isLoaded) { results.push_back(isLoaded); });
    progress.Initialize();
    EXPECT_EQ(games.LocalUser().userName, "Chips");

    // Three attempts give two results: the first attempt for "coins" fails and is repeated without
    // being reported, then "name" is saved at once.
    store.failures = 1;
    progress.Set("coins", 120, true);
    progress.Set("name", std::string("Kelp"), true);
    EXPECT_THAT(results, ElementsAre(true, true)) << "a failed save is repeated";
    // Two failures use up the first attempt and its one repeat, so this time false is reported.
    store.failures = 2;
    progress.Set("coins", 130, true);
    EXPECT_EQ(progress.Get("coins", 0), 130) << "the value is kept, although saving failed";
    EXPECT_FALSE(results.back());
    // Sends the 130 that was kept in memory. Without this the store would still hold 120, and
    // loading would bring that back.
    progress.Save();
    progress.LoadGameProgress();
    EXPECT_TRUE(progress.IsLoaded());
    // Numbers convert to other number types, but not to text, and text doesn't convert to a
    // number: both mismatches return the default.
    EXPECT_EQ(progress.Get("coins", 0.f), 130);
    EXPECT_EQ(progress.Get("coins", std::string("none")), "none");
    EXPECT_EQ(progress.Get("name", 5), 5);
    progress.DeleteGameProgress();
    progress.LoadGameProgress();
    EXPECT_FALSE(results.back());
    EXPECT_FALSE(progress.HasKey("coins"));

    int answers = 0;
    // Adds 1 for a success and 100 for a failure, so one sum tells how many there were of each.
    const BoolCallback count = [&](bool isRight) { answers += isRight ? 1 : 100; };
    // Anything below 100 percent is answered with false and never reaches the store, whose log has
    // a single unlock. Together the two calls give 100 + 1 = 101.
    games.Social().ReportProgress("a", 99.9, count);
    games.Social().ReportProgress("a", 100, count);
    EXPECT_EQ(answers, 101);
    games.Social().LoadAchievements([](const auto& all) { EXPECT_EQ(all.at(0).percentCompleted, 25); });
    // An unreadable answer becomes an empty list. The log shows that a request without a time span
    // asks for AllTime, while a new leaderboard object asks for Daily.
    games.Social().LoadScores("best", LeaderboardType::Top, 5, 10,
                              [](const auto& scores) { EXPECT_TRUE(scores.empty()); });
    LeaderboardGpgs board = games.Social().CreateLeaderboard();
    board.LoadScores(count);
    EXPECT_EQ(answers, 102);
    EXPECT_EQ(board.scores.at(0).value, 5'000'000'000);
    EXPECT_EQ(store.calls, (Texts{"unlock a", "scores AllTime", "scores Daily"}));
}

TEST_F(DeviceTest, WithoutAStoreNothingSucceeds) {
    GpgsManager& games = GpgsManager::Instance();
    EXPECT_FALSE(GpgsManager::IsGpgsAvailable());
    games.LocalUser().Authenticate([](bool isIn) { EXPECT_FALSE(isIn); });
    games.Social().ReportProgress("a", 100, [](bool isDone) { EXPECT_FALSE(isDone); });
    // Without a store the value isn't even kept in memory, unlike after a failed save to a store
    // that exists.
    games.SavedGames().Set("coins", 5, true);
    EXPECT_FALSE(games.SavedGames().HasKey("coins"));
}

TEST(Sharing, ReportsWhetherSomethingWasShared) {
    ResetSingletons();
    // This test starts a host of its own, without a window, and has to end it again. The missing
    // window is also why there is no clipboard.
    Host::Game game;
    game.name = "Sharing";
    ASSERT_TRUE(Host::Begin({"--headless"}, game));
    std::vector<std::string> events;
    Ref<SceneObject> ear = Scene::Create("ear");
    ZQSharingManager::OnShareComplete.Connect(ear, [&](int) { events.push_back("shared"); });
    ZQSharingManager::OnShareDismiss.Connect(ear, [&](int) { events.push_back("dismissed"); });
    ZQSharingManager::OnSeriveOpened.Connect(
        ear, [&](bool isOpen) { events.push_back(isOpen ? "open" : "shut"); });
    // The name of a known service in the query doesn't make an address acceptable, and neither
    // does a file address.
    EXPECT_FALSE(ZQSharingManager::OpenService("https://evil.example/?instagram"));
    EXPECT_FALSE(ZQSharingManager::OpenService("file:///etc/passwd"));
    ZQSharingManager::ShareAll("Look", "https://example.org");
    EXPECT_EQ(events, (Texts{"shut", "dismissed"})) << "without a window, there is no clipboard to share to";
    // A picture is written to the user folder byte for byte, even when there is no window.
    ZQSharingManager::ShareAll("Look", "https://example.org", {'P', 'N', 'G'});
    EXPECT_EQ(Files::Read(Files::UserFolder() + "/shared.png"), "PNG");
    Host::End();
}

TEST_F(DeviceTest, AMemoryWarningReachesListenersAndFreesArt) {
    Ref<NativeEventsWrapper> wrapper = Scene::Create("device")->Add<NativeEventsWrapper>();
    int warnings = 0;
    NativeEventsWrapper::OnApplicationDidReceiveMemoryWarning.Connect(wrapper, [&] { ++warnings; });
    Ref<Picture> hill = Scene::Create("hill")->Add<Picture>();
    hill->SetArt("places/Village/mid");
    hill->SetScenery(true);
    // Neither reference keeps its image alive. The first image survives because `hill` shows it,
    // while the second has no user and is freed by the warning.
    const Ref<Art> shown = hill->Drawing(), left = Art::Load("places/Village/sky", true);
    wrapper->ReceiveMemoryWarning("");
    EXPECT_EQ(warnings, 1);
    EXPECT_TRUE(shown);
    EXPECT_FALSE(left) << "nothing shows this image any more";
    // Freeing is not final: the same image can be loaded again afterwards.
    EXPECT_TRUE(Art::Load("places/Village/sky", true));
    EXPECT_TRUE(ClassOf<NativeEventsWrapper>().Call(*wrapper, NativeEventsWrapper::Unload));
}

TEST_F(DeviceTest, ShowsPopupsWithAndWithoutButtons) {
    std::string answer;
    // The inner function copies `what`, which is gone once `say` returns, but refers to `answer`,
    // which lasts until the end of the test.
    const auto say = [&](const char* what) { return [&answer, what] { answer += what; }; };
    // Each kind of button has one place, and a later button takes it over: "Yes" replaces "Sure".
    // The positive button comes first whatever the order given, so index 1 is "Maybe".
    ZQActivity::ShowPopup("Title", "Text", false,
                          {{"Maybe", say("maybe"), ButtonIndex::Neutral},
                           {"Sure", say("sure"), ButtonIndex::Positive},
                           {"Yes", say("yes"), ButtonIndex::Positive}});
    ASSERT_TRUE(Overlay::Top());
    EXPECT_EQ(Overlay::Top()->buttons, (Texts{"Yes", "Maybe"}));
    Overlay::Press(1);
    EXPECT_EQ(answer, "maybe");

    // Initialize has to come first. Showing this popup earlier is a programming error and throws.
    EXPECT_THROW(ZQSystemPopupManager::ShowPopupWithoutButtons("", ""), std::logic_error);
    ZQSystemPopupManager::Initialize();
    ZQSystemPopupManager::ShowPopupWithoutButtons("Title", "Wait");
    EXPECT_TRUE(Overlay::IsOpen());
    ZQSystemPopupManager::HidePopupWithoutButtons();
    EXPECT_FALSE(Overlay::IsOpen());
}

TEST(Splash, IsScaledToTheScreenByItsMode) {
    using namespace SplashHelperUtility;
    // Fit leaves a picture that is small enough alone. Inside enlarges it until the first side
    // touches, 500 to 1080. Fill goes on until the screen is covered, 500 to 1920, which is a
    // factor of 3.84.
    const Vector2 screen(1080, 1920), square(500);
    EXPECT_EQ(CalculateSplashSize(Mode::Fit, square, screen), square);
    EXPECT_EQ(CalculateSplashSize(Mode::Inside, square, screen), Vector2(1080));
    EXPECT_NEAR(CalculateSplashSize(Mode::Fill, square, screen).x, 1920, 0.01);
    // Fit only ever shrinks here: 1080 x 1920 on a screen of half that size becomes 540 x 960.
    EXPECT_EQ(CalculateSplashSize(Mode::Fit, screen, screen * 0.5f), screen * 0.5f);
}

TEST(NativeCallbacks, WorkOnceOrUntilTheirWrapperIsDestroyed) {
    int sum = 0;
    auto once = std::make_shared<Int32CallbackWrapper>([&](int value) { sum += value; });
    auto often = std::make_shared<Int32CallbackWrapper>([&](int value) { sum += value; },
                                                        CallbackWrapperOptions::None);
    const auto first = once->GetCallback(), second = often->GetCallback();
    EXPECT_EQ(once->ToIntPtr(), first.context);
    often.reset();
    for (int i = 0; i < 2; ++i) {
        first.callback(first.context, 1);
        second.callback(second.context, 10);
    }
    EXPECT_EQ(sum, 21);
    BooleanCallbackWrapper::Invoke(second.context, true);  // that context belongs to another callback type
    second.callback(second.context, 10);
    second.callback(nullptr, 10);
    EXPECT_EQ(sum, 21);

    std::vector<int> list;
    // Native code passes text, and the wrapper parses it into the type of its template argument
    // before it calls the function.
    const auto json =
        JsonCallbackWrapper<std::vector<int>>([&](const std::vector<int>& read) { list = read; });
    const auto native = json->GetCallback();
    native.callback(native.context, "[1, 2]");
    EXPECT_THAT(list, ElementsAre(1, 2));
}

TEST(NativeCallbacks, ComeFromAnyThread) {
    constexpr int THREADS = 4, CALLS = 2000;
    // The functions run on the threads that call them, so a plain int would lose additions.
    std::atomic<int> sum = 0;
    std::vector<std::thread> library;
    for (int i = 0; i < THREADS; ++i)
        library.emplace_back([&sum] {
            for (int call = 0; call < CALLS; ++call) {
                // The only shared pointer in sight is gone at the end of this statement, before
                // the call below. All 4 * 2000 = 8000 calls must still arrive, so a wrapper for
                // one call has to stay alive until then. Creating and finishing them on several
                // threads at once also tests whatever the wrappers share.
                const auto native = std::make_shared<Int32CallbackWrapper>([&sum](int value) {
                                        sum += value;
                                    })->GetCallback();
                native.callback(native.context, 1);
            }
        });
    for (std::thread& thread : library) thread.join();
    EXPECT_EQ(sum, THREADS * CALLS);
}

}  // namespace
}  // namespace Gpgs
