#pragma once
// How records write their dates for as long as it stands: some readers know another form than the ISO text.

#include <utility>

#include "engine/core/DateTime.h"
#include "engine/core/Json.h"

class DateForm {
public:
    using Write = Json (*)(DateTime date);
    explicit DateForm(Write write) : before(std::exchange(current, write)) {}
    ~DateForm() { current = before; }
    DateForm(const DateForm&) = delete;
    static Write Current() { return current; }  // null: the ISO text

private:
    static inline Write current = nullptr;
    const Write before;
};
