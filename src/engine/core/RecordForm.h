#pragma once
// While one of these exists, records are written for readers who know other forms of dates and curves, and
// want absent members left out.

#include <utility>

#include "engine/core/DateTime.h"
#include "engine/core/Json.h"

class RecordForm {
public:
    using WriteDate = Json (*)(DateTime date);
    using WriteCurve = Json (*)(const Json& keys);  // out of the usual form
    RecordForm(WriteDate date, WriteCurve curve)
        : date(date), curve(curve), before(std::exchange(current, this)) {}
    ~RecordForm() { current = before; }
    RecordForm(const RecordForm&) = delete;
    static const RecordForm* Current() { return current; }  // null: the usual form

    const WriteDate date;
    const WriteCurve curve;

private:
    static inline const RecordForm* current = nullptr;
    const RecordForm* const before;
};
