#pragma once
// While a JsonFormatScope exists, records are written to JSON with its formats for dates and curves, and
// without members that are null. See utils/JsonConvert.h.

#include <utility>

#include "engine/core/DateTime.h"
#include "engine/core/Json.h"

class JsonFormatScope {
public:
    using WriteDate = Json (*)(DateTime date);
    using WriteCurve = Json (*)(const Json& keys);  // keys: [[time, value, slope in, slope out], ...]
    JsonFormatScope(WriteDate date, WriteCurve curve)
        : date(date), curve(curve), before(std::exchange(current, this)) {}
    ~JsonFormatScope() { current = before; }
    JsonFormatScope(const JsonFormatScope&) = delete;
    static const JsonFormatScope* Current() { return current; }  // null: the default formats

    const WriteDate date;
    const WriteCurve curve;

private:
    static inline const JsonFormatScope* current = nullptr;
    const JsonFormatScope* const before;
};
