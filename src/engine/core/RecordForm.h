#pragma once
// While a RecordForm exists, records are written to JSON with its formats for dates and curves, and without
// members that are null. See utils/JsonConvert.h.

#include <utility>

#include "engine/core/DateTime.h"
#include "engine/core/Json.h"

class RecordForm {
public:
    using WriteDate = Json (*)(DateTime date);
    using WriteCurve = Json (*)(const Json& keys);  // keys: [[time, value, slope in, slope out], ...]
    RecordForm(WriteDate date, WriteCurve curve)
        : date(date), curve(curve), before(std::exchange(current, this)) {}
    ~RecordForm() { current = before; }
    RecordForm(const RecordForm&) = delete;
    static const RecordForm* Current() { return current; }  // null: the default formats

    const WriteDate date;
    const WriteCurve curve;

private:
    static inline const RecordForm* current = nullptr;
    const RecordForm* const before;
};
