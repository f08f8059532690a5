#include "engine/host/Reminders.h"

#include <dbus/dbus.h>
#include <spawn.h>
#include <sys/wait.h>

#include <cstdlib>
#include <map>
#include <optional>
#include <string_view>

#include "engine/core/Log.h"
#include "engine/host/Host.h"
#include "engine/scene/Resources.h"

namespace {
struct Reminder {
    DateTime date;
    std::string title, text;
};
std::vector<Reminder> reminders;

// -------------------------------------------------------------------------------------------- notifications

dbus_uint32_t shown = 0;  // the notification's ID, so that the next one replaces it; 0: none

// The connection to the desktop session, or null and an error if there is none.
DBusConnection* Desktop(DBusError* error) {
    DBusConnection* bus = dbus_bus_get(DBUS_BUS_SESSION, error);
    if (bus) dbus_connection_set_exit_on_disconnect(bus, false);
    return bus;
}

constexpr const char* NAME = "org.freedesktop.Notifications";
constexpr int REPLY_TIMEOUT_MILLISECONDS = 1000;

DBusMessage* Call(const char* operation) {
    return dbus_message_new_method_call(NAME, "/org/freedesktop/Notifications", NAME, operation);
}

bool IsGnome() {  // false for two variants that show notifications like all other desktops
    const char* variable = std::getenv("XDG_CURRENT_DESKTOP");
    const std::string_view desktop = variable ? variable : "";
    return desktop.find("GNOME") != desktop.npos && !desktop.starts_with("GNOME-Flashback") &&
           !desktop.starts_with("Budgie");
}

void HandleClicks() {
    DBusConnection* desktop = shown ? Desktop(nullptr) : nullptr;
    if (!desktop) return;
    dbus_connection_read_write(desktop, 0);
    while (DBusMessage* message = dbus_connection_pop_message(desktop)) {
        dbus_uint32_t number = 0;
        const bool isClick =
            dbus_message_is_signal(message, NAME, "ActionInvoked") &&
            dbus_message_get_args(message, nullptr, DBUS_TYPE_UINT32, &number, DBUS_TYPE_INVALID) &&
            number == shown;
        dbus_message_unref(message);
        if (!isClick) continue;
        Host::Report("ReminderClicked");
        Host::BringToFront();
    }
}

void Show(const Reminder& one) {
    const std::string icon = Resources::PathOf("icon.png");
    DBusError error = DBUS_ERROR_INIT;
    if (DBusConnection* desktop = Desktop(&error)) {
        DBusMessage* call = Call("Notify");
        DBusMessageIter arguments, list;
        dbus_message_iter_init_append(call, &arguments);
        const auto add = [&](int type, auto value) {
            dbus_message_iter_append_basic(&arguments, type, &value);
        };
        add(DBUS_TYPE_STRING, one.title.c_str());  // application name
        add(DBUS_TYPE_UINT32, shown);
        // D-Bus ends the program if a text isn't valid UTF-8.
        add(DBUS_TYPE_STRING, dbus_validate_utf8(icon.c_str(), nullptr) ? icon.c_str() : "");
        add(DBUS_TYPE_STRING, one.title.c_str());
        add(DBUS_TYPE_STRING, one.text.c_str());
        dbus_message_iter_open_container(&arguments, DBUS_TYPE_ARRAY, "s", &list);
        if (!IsGnome()) {  // GNOME restores the window on a click by itself, but only if there are no actions
            dbus_bus_add_match(desktop, "interface='org.freedesktop.Notifications'", nullptr);
            // An action and its label. XFCE shows them as a button.
            for (const char* word : {"default", one.title.c_str()})
                dbus_message_iter_append_basic(&list, DBUS_TYPE_STRING, &word);
        }
        dbus_message_iter_close_container(&arguments, &list);
        dbus_message_iter_open_container(&arguments, DBUS_TYPE_ARRAY, "{sv}", &list);  // no hints
        dbus_message_iter_close_container(&arguments, &list);
        add(DBUS_TYPE_INT32, dbus_int32_t(-1));  // the desktop's default duration
        DBusMessage* answer =
            dbus_connection_send_with_reply_and_block(desktop, call, REPLY_TIMEOUT_MILLISECONDS, &error);
        dbus_message_unref(call);
        if (answer) {
            dbus_message_get_args(answer, &error, DBUS_TYPE_UINT32, &shown, DBUS_TYPE_INVALID);
            dbus_message_unref(answer);
        }
    }
    if (dbus_error_is_set(&error)) Log::Warning("the desktop doesn't show reminders: {}", error.message);
    dbus_error_free(&error);
}

void HideNotification() {
    if (!shown) return;
    if (DBusConnection* desktop = Desktop(nullptr)) {
        DBusMessage* call = Call("CloseNotification");
        dbus_message_append_args(call, DBUS_TYPE_UINT32, &shown, DBUS_TYPE_INVALID);
        dbus_connection_send(desktop, call, nullptr);
        dbus_connection_flush(desktop);
        dbus_message_unref(call);
    }
    shown = 0;
}

// Runs a command in the background and ignores its errors, as there may be no systemd session.
void Run(std::vector<std::string> words) {
    words.insert(words.begin(), {"sh", "-c", R"("$@" >/dev/null 2>&1 &)", "sh"});
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    pid_t shell;
    if (posix_spawnp(&shell, "sh", nullptr, nullptr, arguments.data(), environ) == 0)
        waitpid(shell, nullptr, 0);
}

}  // namespace

// A single timer for all reminders: if several were missed while the machine slept, only the latest one is
// shown, as in Step.
void Reminders::ScheduleInDesktopSession() {
    if (reminders.empty()) return;
    constexpr const char* SHOW =
        R"(now=$(date '+%F %T')
        while [ "$4" ] && ! [ "$4" \> "$now" ]; do shift 3; done
        exec busctl --user call org.freedesktop.Notifications /org/freedesktop/Notifications \
            org.freedesktop.Notifications Notify 'susssasa{sv}i' -- "$2" 0 "$0" "$2" "$3" 0 0 -1)";
    std::map<std::string, Reminder> byDate;
    for (const Reminder& one : reminders) byDate[one.date.ToText("yyyy-MM-dd HH:mm:ss")] = one;
    std::vector<std::string> words{"systemd-run", "--user", "--collect", "--unit=kestrev-reminder",
                                   "--description=Reminder to play Kestrev"};
    for (const auto& [date, one] : byDate) words.push_back("--on-calendar=" + date);
    words.insert(words.end(), {"sh", "-c", SHOW, Resources::PathOf("icon.png")});
    for (const auto& [date, one] : byDate) words.insert(words.end(), {date, one.title, one.text});
    Run(words);
}
void Reminders::CancelInDesktopSession() {
    Run({"systemctl", "--user", "stop", "kestrev-reminder.timer"});
}

void Reminders::Schedule(DateTime local, const std::string& title, const std::string& text) {
    reminders.push_back({local, title, text});
}
void Reminders::CancelAll() {
    reminders.clear();
    HideNotification();
}
int Reminders::Count() {
    return int(reminders.size());
}

// If several reminders were missed while the machine slept, only the latest one is shown.
void Reminders::Step() {
    HandleClicks();
    const DateTime now = DateTime::Now();
    std::optional<Reminder> latest;
    std::erase_if(reminders, [&](const Reminder& one) {
        if (one.date > now) return false;
        if (!latest || latest->date < one.date) latest = one;
        return true;
    });
    if (!latest) return;
    Host::Report("Reminder", {{"title", latest->title}, {"text", latest->text}});
    if (!IsGnome()) Host::RequestAttention();  // GNOME would add a notification that "Kestrev is ready"
    if (!Host::IsHeadless()) Show(*latest);
}
