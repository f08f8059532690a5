// Answers of servers, A/B tests, and desktop notifications.

#include <dbus/dbus.h>
#include <signal.h>

#include <mutex>
#include <thread>

#include "engine/SceneTest.h"
#include "engine/TemporaryFolder.h"
#include "engine/host/Files.h"
#include "engine/host/Http.h"
#include "engine/host/Reminders.h"
#include "flow/WholeGame.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "framework/storage/StatisticsManager.h"
#include "services/device/HttpClient.h"
#include "services/device/NotificationManager.h"
#include "services/device/ServerResponses.h"
#include "services/device/ServerTime.h"
#include "services/experiments/AbTestService.h"
#include "utils/UtilityFunctions.h"

namespace {

TEST(ServerResponses, AreReadOrRefused) {
    // Three outcomes are kept apart: a country code, an empty text for a valid answer that knows
    // no country, and no value for an answer that cannot be read. A status of "1" as text is
    // already refused, and so is a code that is not made like one.
    const std::pair<const char*, std::optional<std::string>> countries[] = {
        {R"({"status": 1, "place": {"address": {"country_code": "De"}}})", "De"},
        {R"({"status": 0, "place": null})", ""},
        {R"({"status": 1})", ""},
        {R"({"status": 1, "place": {"address": {"country_code": "<script>"}}})", std::nullopt},
        {R"({"status": "1"})", std::nullopt},
        {"[]", std::nullopt},
        {"", std::nullopt},
        {"<html>", std::nullopt}};
    for (const auto& [answer, code] : countries)
        EXPECT_EQ(ServerResponses::CountryCode(answer), code) << answer;

    // The version must follow three brackets and a quote. In the first page "1.2.3" has only two
    // brackets before it and is passed over, so 12.0.345 is found. The others are refused for too
    // few brackets, only two parts, a last part of four digits, or a page that breaks off.
    const std::pair<const char*, std::optional<std::string>> versions[] = {
        {R"(x[["1.2.3"]][[["12.0.345"]]x)", "12.0.345"},
        {R"([["1.2.3"]])", std::nullopt},
        {R"([[["1.2"]])", std::nullopt},
        {R"([[["1.2.3456"]])", std::nullopt},
        {R"([[["1.2.3)", std::nullopt},
        {R"([[[")", std::nullopt}};
    for (const auto& [page, version] : versions)
        EXPECT_EQ(ServerResponses::StoreVersion(page), version) << page;

    EXPECT_EQ(ServerResponses::ServerTime(R"("2024-05-01T12:00:00.250Z")")->Millisecond(), 250);
    // The time must be a JSON string, so the same text without its quotes is refused, as are a
    // thirteenth month and other JSON values.
    for (const char* text : {"2024-05-01T12:00:00.000Z", R"("2024-13-01T12:00:00.000Z")", "null", "7", ""})
        EXPECT_FALSE(ServerResponses::ServerTime(text)) << text;
}

TEST(HttpClient, SendsItsHeadersToItsOwnServerAlone) {
    // The two slashes at the end and the one that begins "/geo" must come out as a single slash in
    // the address.
    LoomHttpClient client("https://host/api//");
    client.SetBasicAuthorizationToken("SECRET");
    HttpRequest request = client.Get("/geo");
    // The first parameter is joined with a question mark and the next with an ampersand. Signs
    // with a meaning in addresses are escaped, so "1&2" becomes 1%262, and "ü" becomes its two
    // UTF-8 bytes, %C3%BC.
    HttpRequests::SetParameter(request, "a b", "1&2");
    HttpRequests::SetParameter(request, "c", "ü");
    EXPECT_EQ(request.address, "https://host/api/geo?a%20b=1%262&c=%C3%BC");
    EXPECT_EQ(request.headers.size(), 1u);
    HttpRequests::IfNonMatch(request, "7");
    EXPECT_EQ(client.Get("/geo").headers.size(), 1u) << "headers must not carry over to the next request";
    // A full address leads to another server, which must not receive the token.
    EXPECT_TRUE(client.Get("https://other/").headers.empty());
    EXPECT_TRUE(LoomHttpClient("").Get("/geo").address.empty());
    EXPECT_EQ(client.Post("/a", "{}").headers.back().second, "application/json");
    // Replaces all headers, the token included. The name in small letters must still count as a
    // content type, so that Post does not add its JSON one.
    client.Headers = {{"content-type", "text/plain"}};
    EXPECT_EQ(client.Post("/a", "text").headers, client.Headers);
    EXPECT_EQ(HttpRequests::ETag({200, false, "", {{"etag", "\"7\""}}, ""}), "7");
}

// ------------------------------------------------------------------------------------------------ A/B tests

struct Waves {
    float height = 3;
    std::vector<int> steps = {1, 2};
    std::string name = "sea";
    RECORD(Waves, height, steps, name)
};
struct Boats {
    int count = 2;
    // Has the same name as a field of Waves, so a single value in the configuration is meant for
    // both records.
    std::string name = "ark";
    RECORD(Boats, count, name)
};

// Runs the A/B test service against a server inside the test. `answer` is what that server replies
// next, and `asked` keeps the last request it got.
class AbTestServiceTest : public SceneTest {
protected:
    AbTestServiceTest() {
        settings->Endpoint = "https://127.0.0.1";
        Http::SetFakeServer([this](const HttpRequest& request) {
            asked = request;
            return answer;
        });
    }
    // The server's function writes to this fixture, so it is removed before the members are
    // destroyed. The preferences are deleted because they would carry the chosen group into the
    // next test.
    ~AbTestServiceTest() override {
        settings->Endpoint = "";
        settings->ProjectName = "300kestrev";
        Http::SetFakeServer(nullptr);
        Http::Stop();
        Preferences::DeleteAll();
    }
    // Starts the game. Returns the name of its test group.
    std::string Start(const std::string& manifest, int status = 200) {
        // Status 0 stands for a server that cannot be reached.
        answer = {status, status == 0, "", {{"ETag", "\"tag\""}}, manifest};
        // A new service for each call, as in a new run of the game, so the group has to be found
        // again from what was saved.
        AbTestService service;
        ServiceContainer container;
        bool isDone = false;
        service.InitializeService(container, [&] { isDone = true; }, {});
        // Checked before the first Pump: the service must report that it is ready within
        // InitializeService, before any answer can arrive.
        EXPECT_TRUE(isDone) << "the game must never wait for the server";
        for (int i = 0; i < 200; ++i) {  // long enough for a second attempt
            Http::Pump();
            Frame();
        }
        TakeErrors();
        return service.CurrentGroupName();
    }

    Ref<AbTestServiceSettings> settings = AbTestServiceSettings::Instance();
    HttpResponse answer;
    HttpRequest asked;
    // References to the shared records, so they show the new values after each Start without being
    // fetched again.
    const Waves& waves = AbTestData<Waves>();
    const Boats& boats = AbTestData<Boats>();
};

TEST_F(AbTestServiceTest, ABadValueSpoilsOnlyItsOwnObject) {
    // "HEIGHT" shows that names match in any case, and [7] that a list is replaced and not
    // extended. "many" is no number, so Boats keeps all its defaults, even though "bay" would fit
    // its name; Waves takes the same "bay".
    Start(
        R"({"config": {"Version": "1", "Data": {"HEIGHT": 5, "steps": [7], "count": "many", "name": "bay"}}})");
    EXPECT_EQ(waves.height, 5);
    EXPECT_EQ(waves.steps, std::vector{7});
    EXPECT_EQ(waves.name, "bay");
    EXPECT_EQ(boats.count, 2);
    EXPECT_EQ(boats.name, "ark");
}

TEST_F(AbTestServiceTest, GroupsStayAsTheyWereChosen) {
    // The version is also used as the height, so `waves.height` tells which manifest is in use.
    // The group gets 100 percent, so joining it does not depend on chance. Doubled braces are
    // plain braces to Format.
    const auto manifest = [](const char* group, const char* version) {
        return Format(R"({{"config": {{"Version": "{1}", "Data": {{"count": 4, "height": {1}}}}},
                          "ab_test": {{"percent": 100, "data": {{"{0}": {{"distributionPercent": 100, "count": 9}}}}}}}})",
                      group, version);
    };
    EXPECT_EQ(Start(manifest("A", "1")), "A");
    EXPECT_EQ(boats.count, 9) << "the group's value must win over the general one";
    EXPECT_EQ(waves.height, 1);

    // Without a server, or with invalid answers, all stays as it was.
    for (const auto& [status, body] :
         {std::pair(0, ""), {304, ""}, {500, "<html>"}, {200, "<html>"}, {200, "[]"}}) {
        EXPECT_EQ(Start(body, status), "A") << status << body;
        EXPECT_EQ(boats.count, 9);
    }
    EXPECT_EQ(asked.address, "https://127.0.0.1/android/300kestrev.json");
    // The tag of an earlier answer must go out with the request, so that the server can reply 304
    // when nothing has changed.
    EXPECT_NE(
        std::ranges::find(asked.headers, std::pair<std::string, std::string>("If-None-Match", "\"tag\"")),
        asked.headers.end());

    EXPECT_EQ(Start(manifest("B", "1")), "hardcoded") << "the group is gone; no other is joined";
    // The inner search gives the place where the outer one begins, so config_change must come
    // after ab_test_exit. If the exit event is absent, the outer search starts at npos and finds
    // nothing either.
    const std::string queued = CustomPlayerPrefs::GetString("analytics_event_cache");
    EXPECT_NE(queued.find("config_change", queued.find("ab_test_exit")), std::string::npos)
        << "leaving the group must be reported, and then the change to the general configuration";
    // The new manifest itself is accepted, and its general count of 4 applies; only joining its
    // group is refused.
    EXPECT_TRUE(AbTestService::RemoteManifestModel()->Groups.contains("B"));
    EXPECT_EQ(boats.count, 4);
    // Group A is back, but a player who has left it does not return. The height of 2 shows that
    // the newer manifest is used all the same.
    EXPECT_EQ(Start(manifest("A", "2")), "hardcoded");
    EXPECT_EQ(waves.height, 2);

    // A space in the project name becomes an underscore in the address.
    settings->ProjectName = "my game";
    Start("", 304);
    EXPECT_EQ(asked.address, "https://127.0.0.1/android/my_game.json");
}

using Closure = WholeGame;

TEST_F(Closure, TheServerCanDisableAndEnableTheGame) {
    AbTestServiceSettings::Instance()->Endpoint = "https://127.0.0.1";
    // The last round proves that a closed game still asks the server at its next start and can be
    // opened again.
    for (bool isOpen : {true, false, true}) {
        Http::SetFakeServer([isOpen](const HttpRequest&) {
            const std::string data = Format(R"({{"IsApplicationEnabled": {}}})", isOpen);
            return HttpResponse{200, false, "", {}, R"({"config": {"Data": )" + data + "}}"};
        });
        Begin();
        // A closed game gets far more time, to show that it does not start after all.
        Do(isOpen ? "wait 3" : "wait 20");
        EXPECT_EQ(Host::State().contains("panel"), !isOpen);
        EXPECT_EQ(Host::State()["screens"].empty(), !isOpen) << "only an enabled game may start";
        End();
    }
    AbTestServiceSettings::Instance()->Endpoint = "";
    Http::SetFakeServer(nullptr);
}

// ---------------------------------------------------------------------------------------------- reminders

// Starts a D-Bus session that all tests share: libdbus reads its address only once per process, and SDL may
// be the first to need it.
void StartDBusSession() {
    // A local static is built at the first call only and destroyed when the process exits, which
    // then stops the daemon.
    static const struct Session {
        Session() {
            // With --fork the started command returns while the daemon lives on, so the daemon has
            // to print its process number for it to be stopped later. Reading at most 299
            // characters leaves room for the closing zero.
            std::FILE* bus = popen("dbus-daemon --session --fork --print-address=1 --print-pid=1", "r");
            char address[300] = "";
            EXPECT_EQ(std::fscanf(bus, "%299s %d", address, &pid), 2);
            pclose(bus);
            setenv("DBUS_SESSION_BUS_ADDRESS", address, true);
        }
        ~Session() {
            // The number stays 0 if it could not be read, and kill with 0 would signal the whole
            // process group of the tests.
            if (pid > 0) kill(pid, SIGTERM);
        }
        int pid = 0;
    } session;
}

// Stands in for the desktop. Records which notifications it is told to show or close.
class Desktop {
public:
    Desktop() {
        StartDBusSession();
        // A private connection, because libdbus does not allow a shared one to be closed, and the
        // code under test may be using that.
        connection = dbus_bus_get_private(DBUS_BUS_SESSION, nullptr);
        // By default libdbus ends the process when a bus connection is lost, which would end the
        // test run.
        dbus_connection_set_exit_on_disconnect(connection, false);
        dbus_bus_request_name(connection, "org.freedesktop.Notifications", 0, nullptr);
        listener = std::jthread([this](const std::stop_token& end) {
            // Blocks for at most 10 milliseconds, so a request to stop is soon noticed. The result
            // is false once the connection is lost, which ends the thread too.
            while (!end.stop_requested() && dbus_connection_read_write(connection, 10))
                while (DBusMessage* message = dbus_connection_pop_message(connection)) {
                    HandleMessage(message);
                    dbus_message_unref(message);
                }
        });
    }
    ~Desktop() {
        // Assigning an empty thread asks the running one to stop and joins it. This must come
        // first, as the thread uses the connection that is closed next.
        listener = {};
        dbus_connection_close(connection);
        dbus_connection_unref(connection);
    }
    void Click() {
        const char* button = "default";
        DBusMessage* signal = dbus_message_new_signal("/org/freedesktop/Notifications",
                                                      "org.freedesktop.Notifications", "ActionInvoked");
        // The number that HandleMessage gives to every notification, so the click belongs to the
        // one last shown.
        const dbus_uint32_t number = 7;
        dbus_message_append_args(signal, DBUS_TYPE_UINT32, &number, DBUS_TYPE_STRING, &button,
                                 DBUS_TYPE_INVALID);
        dbus_connection_send(connection, signal, nullptr);
        dbus_connection_flush(connection);
        dbus_message_unref(signal);
    }
    // Waits for the next notification.
    std::string WaitForNotifications() {
        std::unique_lock guard(lock);
        // Gives up after 20 seconds and returns an empty text, so a notification that never comes
        // fails the comparison instead of blocking the tests. The text is taken out, so the next
        // call waits for new messages only.
        hasNotifications.wait_for(guard, std::chrono::seconds(20), [this] { return !received.empty(); });
        return std::exchange(received, "");
    }

private:
    // Runs on the listener's thread, so it holds the lock while it changes `received`. Messages
    // other than the two known calls change nothing, and a waiting test then simply goes on
    // waiting.
    void HandleMessage(DBusMessage* message) {
        const char *program, *icon, *title, *text;
        char** buttons;
        int words = 0;  // two for each button
        dbus_uint32_t number = 7;
        std::lock_guard guard(lock);
        if (dbus_message_is_method_call(message, "org.freedesktop.Notifications", "Notify")) {
            // Stands for the program, the number to replace, icon, title, text, buttons, hints and
            // display time. The last two are not read below.
            EXPECT_STREQ(dbus_message_get_signature(message), "susssasa{sv}i");
            dbus_message_get_args(message, nullptr, DBUS_TYPE_STRING, &program, DBUS_TYPE_UINT32, &number,
                                  DBUS_TYPE_STRING, &icon, DBUS_TYPE_STRING, &title, DBUS_TYPE_STRING, &text,
                                  DBUS_TYPE_ARRAY, DBUS_TYPE_STRING, &buttons, &words, DBUS_TYPE_INVALID);
            EXPECT_TRUE(std::filesystem::exists(icon));
            // The array is a copy that the caller must free, while the single strings belong to
            // the message.
            dbus_free_string_array(buttons);
            // The number is the one to be replaced: 0 asks for a new notification and 7 replaces
            // the one shown before.
            received += Format("{}: {} ({}{})", title, text, number, words == 2 ? ", a button" : "");
            DBusMessage* answer = dbus_message_new_method_return(message);
            // The reply gives every notification the number 7. It is set only here, after the
            // number that came with the call has been recorded.
            dbus_message_append_args(answer, DBUS_TYPE_UINT32, &(number = 7), DBUS_TYPE_INVALID);
            dbus_connection_send(connection, answer, nullptr);
            dbus_message_unref(answer);
        } else if (dbus_message_is_method_call(message, "org.freedesktop.Notifications",
                                               "CloseNotification")) {
            dbus_message_get_args(message, nullptr, DBUS_TYPE_UINT32, &number, DBUS_TYPE_INVALID);
            received += Format("not {}", number);
        }
        hasNotifications.notify_all();
    }

    DBusConnection* connection = nullptr;
    std::mutex lock;
    std::condition_variable hasNotifications;
    std::string received;
    std::jthread listener;
};

using NotificationTest = SceneTest;

TEST_F(NotificationTest, ComeByDayAndOnlyWhileThePlayerIsAway) {
    Desktop desktop;
    // Translates the key "text" to "words", so the notifications show whether their text was
    // looked up. The former function is put back at the end.
    const auto language = std::exchange(UtilityFunctions::localizedText,
                                        [](const std::string& key) { return key == "text" ? "words" : key; });
    Clock::SetDate(DateTime(2026, 5, 1, 12, 0, 0));
    Ref<NotificationManager> notifications = NotificationManager::Instance();
    notifications->SetAreNotificationsEnabled(true);
    const auto add = [&](const char* id, int day, int hour, int minute, int days = 1) {
        return notifications->RegisterLocalNotification(
            {id, "text", DateTime(2026, 5, day, hour, minute, 0), days});
    };
    EXPECT_TRUE(add("morning", 2, 10, 0, 3));
    EXPECT_FALSE(add("morning", 9, 10, 0)) << "its name is taken";
    // Only 59 minutes after the second "morning" reminder, on 3 May at 10:00. Reminders need a
    // full hour between them.
    EXPECT_FALSE(add("near", 3, 10, 59));
    EXPECT_TRUE(add("night", 1, 23, 15)) << "moves to the morning, an hour after the other one";
    EXPECT_FALSE(add("past", 1, 11, 0));
    // Covers 10 and 11 May, so "instead" would collide with its second day if cancelling did not
    // free it.
    EXPECT_TRUE(add("cancelled", 10, 12, 0, 2));
    notifications->UnregisterLocalNotification("cancelled");
    EXPECT_TRUE(add("instead", 11, 12, 0)) << "the cancelled reminder's days are free again";
    notifications->UnregisterLocalNotification("instead");

    setenv("XDG_CURRENT_DESKTOP", "ubuntu:GNOME", true);
    Scene::NotifyPause(true);
    // Three mornings, on 2, 3 and 4 May at 10:00, and the night reminder that was moved to 2 May
    // at 11:00.
    EXPECT_EQ(Reminders::Count(), 4);
    // By now 10:00 and 11:00 have both passed, which leaves the mornings of 3 and 4 May.
    Clock::SetDate(DateTime(2026, 5, 2, 11, 15, 0));
    Reminders::Step();
    EXPECT_EQ(Reminders::Count(), 2);
    EXPECT_EQ(desktop.WaitForNotifications(), "Kestrev: words (0)")
        << "one for both reminders missed during sleep";
    // The desktop's name decides about the button: under the earlier name there is none, under
    // this one there is. It is read anew for each notification.
    setenv("XDG_CURRENT_DESKTOP", "Budgie:GNOME", true);
    Clock::SetDate(DateTime(2026, 5, 3, 10, 0, 0));
    Reminders::Step();
    EXPECT_EQ(desktop.WaitForNotifications(), "Kestrev: words (7, a button)")
        << "it replaces the first notification";
    static bool isClicked;  // static, as the observer outlives this test
    isClicked = false;
    Host::AddObserver([](const std::string& event, const Json&) {
        if (event == "ReminderClicked") isClicked = true;
    });
    desktop.Click();
    // The click travels through the bus daemon, so it takes a while to arrive. Step is what
    // receives it, and the loop gives up after 1000 turns of 5 milliseconds.
    for (int wait = 0; wait < 1000 && !isClicked;
         ++wait, std::this_thread::sleep_for(std::chrono::milliseconds(5)))
        Reminders::Step();
    EXPECT_TRUE(isClicked);
    // Coming back cancels the reminder that is left and closes the notification that is still on
    // the screen.
    Scene::NotifyPause(false);
    EXPECT_EQ(Reminders::Count(), 0);
    EXPECT_EQ(desktop.WaitForNotifications(), "not 7");
    // The clock stands at 3 May 10:00, so of the three mornings only that of 4 May can still be
    // scheduled.
    notifications->OnAppQuit();
    EXPECT_EQ(Reminders::Count(), 1) << "quitting must schedule reminders for afterwards";
    notifications->SetAreNotificationsEnabled(false);
    Scene::NotifyPause(true);
    EXPECT_EQ(Reminders::Count(), 0);
    notifications->SetAreNotificationsEnabled(true);
    Scene::NotifyPause(true);
    // Called while reminders are already scheduled, so it has to withdraw them as well as forget
    // the name.
    notifications->UnregisterLocalNotification("morning");
    EXPECT_EQ(Reminders::Count(), 0) << "no other reminder may be left";
    Preferences::DeleteAll();
    UtilityFunctions::localizedText = language;
}

// These scripts replace the system's programs: systemd-run runs its command at once, the others write down
// their arguments.
TEST(Reminders, OutliveTheGame) {
    const TemporaryFolder folder;
    // $0 is the script's own path, so the results land beside it in the folder. systemd-run drops
    // its own options up to "sh" and runs the rest at once. busctl skips eight arguments and ends
    // each remaining one with a bar; it writes to another file and renames it, so the waiting test
    // cannot read half a result.
    for (const auto& [name, program] :
         {std::pair("systemctl", R"(echo "$@" >"$0.said")"),
          {"systemd-run", R"(while [ "$1" != sh ]; do shift; done; exec "$@")"},
          {"busctl", R"(shift 8; printf '%s|' "$@" >"$0.new"; mv "$0.new" "$0.said")"}}) {
        Files::WriteAtomically(folder / name, Format("#!/bin/sh\n{}\n", program));
        std::filesystem::permissions(folder / name, std::filesystem::perms::owner_all);
    }
    const std::string path = std::getenv("PATH");
    // The folder goes in front, so its scripts are found first, while the rest of the path still
    // provides tools such as mv.
    setenv("PATH", (folder.Path() + ":" + path).c_str(), true);
    setenv("XDG_DATA_HOME", folder.Path().c_str(), true);
    // Together with the silent audio driver this lets the game start on a machine without a
    // display or a sound device.
    setenv("SDL_VIDEODRIVER", "offscreen", true);
    setenv("ALSOFT_DRIVERS", "null", true);
    Files::SetUserFolder("");  // forgets the folder of the last test, and reads XDG_DATA_HOME
    StartDBusSession();
    Host::Game game;
    game.name = "Tested";
    ASSERT_TRUE(Host::Begin({}, game));
    Reminders::Schedule(DateTime(2999, 1, 1), "Kestrev", "later");
    // Holds characters that a shell or systemd would expand, and some beyond ASCII; all must
    // arrive unchanged. Of the three texts the check below expects this one, so of two missed
    // reminders the later one is shown.
    Reminders::Schedule(DateTime(2002, 1, 1), "Kestrev", R"(100 % "$HOME" `sh` 战斗)");
    Reminders::Schedule(DateTime(2001, 1, 1), "Kestrev", "slept through");
    Host::End();
    const auto hasSaid = [&](const char* name) { return Files::Exists(folder / name + ".said"); };
    // The programs run as processes of their own and may finish after End has returned, so their
    // files are awaited for up to 4000 turns of 5 milliseconds.
    for (int wait = 0; wait < 4000 && !(hasSaid("systemctl") && hasSaid("busctl")); ++wait)
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    EXPECT_TRUE(hasSaid("systemctl")) << "the game's start must cancel the reminders that its last run left";
    const std::string icon = Resources::PathOf("icon.png");
    // After the text come the lengths of the empty button and hint lists, and then -1, which
    // leaves the display time to the desktop.
    EXPECT_EQ(Files::Read(folder / "busctl.said"),
              "Kestrev|0|" + icon + R"(|Kestrev|100 % "$HOME" `sh` 战斗|0|0|-1|)");
    setenv("PATH", path.c_str(), true);
}

}  // namespace
