// Which events analytics gets, and when.

#include "engine/core/Clock.h"
#include "engine/host/Files.h"
#include "engine/host/Http.h"
#include "flow/WholeGame.h"
#include "framework/ioc/Services.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/analytics/EventsSampling.h"
#include "services/analytics/Sessions.h"
#include "services/device/Reachability.h"
#include "services/device/ServerTime.h"
#include "services/experiments/AbTestService.h"
#include "ui/ScreenManager.h"
#include "utils/Scheduler.h"

namespace {

// Collects the names of sent events in order. The list belongs to the fixture and not to the game,
// so it adds up over several starts in one test unless the test clears it, and it can still be
// read after End.
class Analytics : public WholeGame {
protected:
    ~Analytics() override { End(); }  // before `sentEvents` is destroyed: the observer still writes to it
    void Start(const std::string& stored = "") {
        Begin(stored);
        // Added anew for each game, once it has begun. The exact counts in the tests rely on a
        // single observer being active at a time.
        Host::AddObserver([this](const std::string& event, const Json& line) {
            // Only lines with a receiver count as sent. An event that is merely waiting in the
            // cache must not appear in the list.
            if (line.contains("to")) sentEvents.push_back(event);
        });
    }
    int Times(const std::string& event) const { return int(std::ranges::count(sentEvents, event)); }
    std::vector<std::string> sentEvents;
};

TEST_F(Analytics, EventsWaitForTheBackEndsAlsoFromTheLastSession) {
    // The cache is a JSON text inside a JSON string, as the game stores it, and holds one event
    // left by an earlier session.
    Start(R"({"matches_count": 1, "first_launch": "0", "analytics_event_cache":
              "[{\"type\":\"\",\"eventName\":\"old\",\"parameters\":{\"a\":\"1\"}}]"})");
    // Sent before the back ends are ready, so it has to queue up behind the stored event. The
    // order is checked below.
    AnalyticsManager::Instance()->SendEvent("early");
    EXPECT_TRUE(sentEvents.empty());
    Do("wait 3");
    // An assertion, because the next lines index into the list.
    ASSERT_GE(sentEvents.size(), 3u);
    EXPECT_EQ(sentEvents[0], "old");
    EXPECT_EQ(sentEvents[1], "early");
    EXPECT_EQ(Times("session_start"), 1);
    EXPECT_EQ(Times("app_start"), 1);
    EXPECT_EQ(Files::Read(File())->find("analytics_event_cache"), std::string::npos)
        << "events that were sent must be gone from the file, or they are sent again after a crash";

    Do("background");
    // A minute in the background is enough to finish the session, so the return starts a second
    // one.
    Do("wait 60");
    Do("foreground");
    EXPECT_EQ(Times("session_finish"), 1);
    EXPECT_EQ(Times("session_start"), 2);
    Do("wait 301");
    EXPECT_EQ(Times("playtime"), 1);
    End();
    EXPECT_EQ(Times("session_finish"), 2) << "also when the window is closed";
}

TEST_F(Analytics, GetsNoEventsWithoutConsent) {
    // Nothing is expected to answer at this address, so the country stays unknown. The former
    // address is kept and put back at the end of the test.
    const std::string server = std::exchange(ServerSettings::Instance()->geoServer, "https://127.0.0.1:1");
    Start(R"({"matches_count": 1})");
    Do("until OnStageLevelStart");
    EXPECT_TRUE(sentEvents.empty()) << "nothing may be sent while the country is unknown";
    End();
    // Answers every request with one country, for example {"status": 1, "place": {"address":
    // {"country_code": "us"}}}.
    const auto live = [](const std::string& country) {
        Http::SetFakeServer([country](const HttpRequest&) {
            const std::string address = R"({"address": {"country_code": ")" + country + "\"}}";
            return HttpResponse{200, false, "", {}, R"({"status": 1, "place": )" + address + "}"};
        });
    };
    live("us");
    // Starts without new stored data, so the game goes on from what the first run saved, including
    // its waiting events.
    Start();
    Do("wait 3");
    EXPECT_EQ(Times("app_start"), 2) << "the event of the first run must have waited for the country";
    End();

    // The capital letter is deliberate: the country must be recognised in either case. Unlike the
    // run before, this one has to ask for consent.
    live("De");
    // Panel/0 consents, which releases two app_start events: the one kept from the first run and
    // the one of the second. Panel/1 refuses, and then neither may go out.
    for (const auto& [answer, starts] : {std::pair("Panel/0", 2), {"Panel/1", 0}}) {
        sentEvents.clear();
        Start(R"({"matches_count": 1})");
        Do("wait 3");
        EXPECT_TRUE(sentEvents.empty()) << "nothing may be sent before the player has consented";
        End();
        Start();
        Do("wait 20");
        EXPECT_EQ(Host::State()["screens"], Json::array()) << "the start waits for the player's answer";
        Do(Format("press {}", answer));
        Do("wait 3");
        EXPECT_EQ(Times("app_start"), starts);
        End();
    }
    Http::SetFakeServer(nullptr);
    // Goes on from the last round, in which the player refused. That answer must be remembered
    // just as consent would be.
    Begin();
    Do("wait 3");
    EXPECT_FALSE(Host::State().contains("panel")) << "the player must be asked only once";

    ScreenManager::Instance()->HideCurrentAndShow(GUIScreenType::Settings);
    Do("wait 2");
    ReachabilityHandler::Instance()->SetNetworkStatus(NetworkStatus::NotReachable);
    Do("press privacyButton");
    EXPECT_FALSE(Host::State().contains("panel")) << "offline, the player must not be asked";
    EXPECT_EQ(Host::State()["popups"], Json({"NoInternet"}));
    ServerSettings::Instance()->geoServer = server;
}

TEST_F(Analytics, SamplingHoldsBackEvents) {
    Start(R"({"matches_count": 1})");
    Do("wait 3");
    EXPECT_TRUE(AbTestData<ModulesSamplingAbTestData>().SamplingTestDataPerModule.IsEmpty())
        << "no events may be held back from our own log";
    const std::string module = "Modules.Firebase.FirebaseAnalyticsServiceImplementor";
    // At 100 percent the draw is certain to hold back the listed event, so the test does not
    // depend on chance. "news" is not listed and must pass.
    AbTestData<ModulesSamplingAbTestData>().SamplingTestDataPerModule = {{module, {100, {"gossip"}}}};
    SamplingService service;
    // The game made its own draw at the start, before these settings existed, so the service is
    // initialised once more to draw for this module.
    service.InitializeService(Services::Container(), [] {}, {});
    AnalyticsManager::Instance()->SendEvent("gossip");
    AnalyticsManager::Instance()->SendEvent("news");
    EXPECT_EQ(Times("gossip"), 0);
    EXPECT_EQ(Times("news"), 1);
    // Even 0 percent must not free the event: a module's draw is made once and kept, so that an
    // installation does not switch sides.
    AbTestData<ModulesSamplingAbTestData>().SamplingTestDataPerModule[module].SamplingDropPercent = 0;
    service.InitializeService(Services::Container(), [] {}, {});
    EXPECT_TRUE(SamplingService::IsBlocked(module, "gossip")) << "the first choice must stay";
}

TEST_F(Analytics, ANewInstallationUsesTheServersSamplingPercentages) {
    const Ref<AbTestServiceSettings> settings = AbTestServiceSettings::Instance();
    // Must be set before the game starts, because the configuration is requested during the start.
    settings->Endpoint = "https://127.0.0.1";
    Http::SetFakeServer([](const HttpRequest&) {
        return HttpResponse{200, false, "", {}, R"({"config": {"Data": {"SamplingTestDataPerModule":
            {"a": {"SamplingDropPercent": 100, "SamplingDropEvents": ["gossip"]}}}}})"};
    });
    Start(R"({"matches_count": 1})");
    Do("wait 3");
    EXPECT_TRUE(SamplingService::IsBlocked("a", "gossip"));
    // The stored draws must not name a module from the built-in settings, which would show that
    // the draw came before the server's answer.
    EXPECT_EQ(CustomPlayerPrefs::GetString("app.sampling.new").find("Firebase"), std::string::npos)
        << "nothing may be drawn before the server's percentages are known";
    End();
    settings->Endpoint = "";
    Http::SetFakeServer(nullptr);
}

TEST_F(Analytics, InstallationsThatSendAllAreDrawnOnceMore) {
    // The saved result of a draw that let a module send everything. Its quotes are escaped because
    // it is placed inside a JSON string.
    const std::string isSent = R"({\"EventSamplingData\":[],\"IsEventSamplingEnabled\":false})";
    Start(R"({"matches_count": 1, "app.sampling.new": "{\"DataPerModule\":{\"a\":)" + isSent + R"(,\"b\":)" +
          isSent + R"(}}"})");
    ModulesSamplingAbTestData& settings = AbTestData<ModulesSamplingAbTestData>();
    settings = {false, {{"a", {100, {"gossip"}}}, {"b", {100, {"gossip"}}}}};
    SamplingService service;
    service.InitializeService(Services::Container(), [] {}, {});
    // The saved draw wins over the new 100 percent as long as drawing again is not allowed.
    EXPECT_FALSE(SamplingService::IsBlocked("a", "gossip"));
    settings.IsSamplingMigrationAllowed = true;
    // The first start draws "a" again, with a certain result at 100 percent. The second start must
    // not go on to "b".
    for (int start = 0; start < 2; ++start) {
        service.InitializeService(Services::Container(), [] {}, {});
        EXPECT_TRUE(SamplingService::IsBlocked("a", "gossip"));
        EXPECT_FALSE(SamplingService::IsBlocked("b", "gossip")) << "only one module may be drawn again";
    }
    settings = {};
}

TEST_F(Analytics, TheLogBeginsAnewOnceItIsLong) {
    Start(R"({"matches_count": 1})");
    Do("wait 3");
    // The filling is 2 << 20 = 2,097,152 characters long. The next event must move all of it to
    // the .old file and begin a short log.
    const std::string log = Files::UserFolder() + "/events.log", filled(2 << 20, 'x');
    Files::WriteAtomically(log, filled);
    AnalyticsManager::Instance()->SendEvent("news");
    EXPECT_EQ(Files::Read(log + ".old"), filled);
    const std::string begun = Files::Read(log).value_or("");
    EXPECT_NE(begun.find("news"), begun.npos);
    EXPECT_LT(begun.size(), 10000u);
}

TEST_F(Analytics, CountsDaysFromTheFirstMidnight) {
    // Days are counted by midnights and not by hours: 4 May 00:00 is only 49 hours after the
    // launch on 1 May at 23:00, yet it is day 3. A result of -1 means no retention day, as on 5
    // May, which would be day 4.
    const std::pair<DateTime, int> cases[] = {{DateTime(2026, 5, 2, 2, 0, 0), -1},  // still the first day
                                              {DateTime(2026, 5, 2, 4, 0, 0), 1},
                                              {DateTime(2026, 5, 4, 0, 0, 0), 3},
                                              {DateTime(2026, 5, 5, 0, 0, 0), -1},
                                              {DateTime(2026, 5, 8, 23, 0, 0), 7}};
    Start();
    CustomPlayerPrefs::SetDateTime("first_launch", DateTime(2026, 5, 1, 23, 0, 0, DateTime::Kind::Local));
    for (const auto& [date, day] : cases) {
        Clock::SetDate(date);
        EXPECT_EQ(CommonGameAnalyticsTracker::CurrentRetentionDay(), day) << date.ToIso();
    }
}

}  // namespace
