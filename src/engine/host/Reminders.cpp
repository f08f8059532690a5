#include "engine/host/Reminders.h"

#include <map>

#include "engine/host/Host.h"

namespace {
struct Reminder {
    DateTime date;
    std::string title, text;
};
std::map<int, Reminder> reminders;
int lastNumber = 0;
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
}
int Reminders::Count() {
    return int(reminders.size());
}

void Reminders::Step() {
    const DateTime now = DateTime::Now();
    std::erase_if(reminders, [&](const auto& entry) {
        const Reminder& one = entry.second;
        if (one.date > now) return false;
        Host::Report("Reminder", {{"title", one.title}, {"text", one.text}});
        Host::CallAttention();
        return true;
    });
}
