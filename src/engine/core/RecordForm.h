#pragma once
// While one of these exists, records are written for readers who know other forms of dates and curves, and
// want absent members left out.

#include <utility>

#include "engine/core/DateTime.h"
#include "engine/core/Json.h"

class RecordForm {
public:
    using WriteDate = Json (*)(DateTime date);
    explicit RecordForm(WriteDate write) : before(std::exchange(current, write)) {}
    ~RecordForm() { current = before; }
    RecordForm(const RecordForm&) = delete;
    static WriteDate Current() { return current; }  // null: the usual form

private:
    static inline WriteDate current = nullptr;
    const WriteDate before;
};
