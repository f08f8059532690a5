#include "engine/host/Reminders.h"

#include <dbus/dbus.h>

#include <map>
#include <optional>

#include "engine/core/Log.h"
#include "engine/host/Host.h"
#include "engine/scene/Resources.h"

namespace {
struct Reminder {
    DateTime date;
    std::string title, text;
};
std::map<int, Reminder> reminders;
int lastNumber = 0;

// ----------------------------------------------------------------------------------- what the desktop shows

dbus_uint32_t shown = 0;  // its number there; the next one takes its place

// Null, and the error, when there is no desktop to speak to.
DBusConnection* Desktop(DBusError* error) {
    DBusConnection* bus = dbus_bus_get(DBUS_BUS_SESSION, error);
    if (bus) dbus_connection_set_exit_on_disconnect(bus, false);
    return bus;
}

DBusMessage* Call(const char* operation) {
    constexpr const char* NAME = "org.freedesktop.Notifications";
    return dbus_message_new_method_call(NAME, "/org/freedesktop/Notifications", NAME, operation);
}

void Show(const Reminder& one) {
    constexpr int MILLISECONDS = 1000;  // at most, until it answers
    const std::string icon = Resources::PathOf("icon.png");
    DBusError error = DBUS_ERROR_INIT;
    if (DBusConnection* desktop = Desktop(&error)) {
        DBusMessage* call = Call("Notify");
        DBusMessageIter arguments, list;
        dbus_message_iter_init_append(call, &arguments);
        const auto add = [&](int type, auto value) {
            dbus_message_iter_append_basic(&arguments, type, &value);
        };
        add(DBUS_TYPE_STRING, one.title.c_str());  // the program
        add(DBUS_TYPE_UINT32, shown);
        add(DBUS_TYPE_STRING, dbus_validate_utf8(icon.c_str(), nullptr) ? icon.c_str() : "");  // or it aborts
        add(DBUS_TYPE_STRING, one.title.c_str());
        add(DBUS_TYPE_STRING, one.text.c_str());
        // No buttons: a desktop that brings the game back at a click does so only without any. No hints.
        for (const char* empty : {"s", "{sv}"}) {
            dbus_message_iter_open_container(&arguments, DBUS_TYPE_ARRAY, empty, &list);
            dbus_message_iter_close_container(&arguments, &list);
        }
        add(DBUS_TYPE_INT32, dbus_int32_t(-1));  // for as long as it likes
        DBusMessage* answer = dbus_connection_send_with_reply_and_block(desktop, call, MILLISECONDS, &error);
        dbus_message_unref(call);
        if (answer) {
            dbus_message_get_args(answer, &error, DBUS_TYPE_UINT32, &shown, DBUS_TYPE_INVALID);
            dbus_message_unref(answer);
        }
    }
    if (dbus_error_is_set(&error)) Log::Warning("the desktop doesn't show reminders: {}", error.message);
    dbus_error_free(&error);
}

void TakeBack() {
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

}  // namespace

int Reminders::Schedule(DateTime local, const std::string& title, const std::string& text) {
    reminders[++lastNumber] = {local, title, text};
    return lastNumber;
}
void Reminders::Cancel(int number) {
    reminders.erase(number);
}
void Reminders::CancelAll() {
    reminders.clear();
    TakeBack();
}
int Reminders::Count() {
    return int(reminders.size());
}

// Of those that were missed while the machine slept, only the latest still makes sense.
void Reminders::Step() {
    const DateTime now = DateTime::Now();
    std::optional<Reminder> latest;
    std::erase_if(reminders, [&](const auto& entry) {
        const Reminder& one = entry.second;
        if (one.date > now) return false;
        if (!latest || latest->date < one.date) latest = one;
        return true;
    });
    if (!latest) return;
    Host::Report("Reminder", {{"title", latest->title}, {"text", latest->text}});
    Host::CallAttention();
    if (!Host::IsHeadless()) Show(*latest);
}
