/*
 * Evaluates curves and converts them from and to JSON. With keys, a curve is a chain of cubic
 * Hermite segments shaped by the values and slopes at their ends; without keys, the easing
 * decides. Read() computes the slopes that content leaves out, so At() treats straight and curved
 * segments alike.
 */
#include "engine/core/Curve.h"

#include "engine/core/JsonFormatScope.h"

float Curve::At(float time) const {
    // Linear bypasses Eased(), which would clamp: At(2) is 2 here, not 1.
    if (keys.empty()) return ease == Ease::Linear ? time : Eased(ease, time);
    if (time <= keys.front().time) return keys.front().value;
    if (time >= keys.back().time) return keys.back().value;

    // The first key later than `time`. The two returns above ensure that it exists and has a key
    // before it.
    auto next = std::upper_bound(keys.begin(), keys.end(), time,
                                 [](float t, const Key& key) { return t < key.time; });
    const Key &a = next[-1], &b = *next;
    float length = b.time - a.time, t = (time - a.time) / length, t2 = t * t, t3 = t2 * t;
    // Slopes are per unit of time while t runs from 0 to 1, so they are multiplied by the
    // segment's length.
    return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * length * a.slopeOut +
           (3 * t2 - 2 * t3) * b.value + (t3 - t2) * length * b.slopeIn;
}

void Value<Curve>::Read(Curve& value, const Json& json, Reader& reader) {
    if (json.is_string()) {
        Ease ease{};
        Value<Ease>::Read(ease, json, reader);
        value = ease;
        return;
    }
    std::vector<std::vector<float>> rows;
    Value<std::vector<std::vector<float>>>::Read(rows, json, reader);
    std::vector<Curve::Key> keys;
    for (const auto& row : rows) {
        if (row.size() != 2 && row.size() != 4)
            return reader.Complain("each key must be [time, value] or [time, value, slope in, slope out]");
        // Equal times are refused too, or slope() below would divide by zero.
        if (!keys.empty() && row[0] <= keys.back().time)
            return reader.Complain(
                Format("the keys must be sorted by time, but {} follows {}", row[0], keys.back().time));
        keys.push_back({row[0], row[1], row.size() == 4 ? row[2] : 0, row.size() == 4 ? row[3] : 0});
    }
    // Keys without slopes are joined by straight lines.
    for (std::size_t i = 0; i < keys.size(); ++i) {
        if (rows[i].size() == 4) continue;
        auto slope = [&](std::size_t a, std::size_t b) {
            return (keys[b].value - keys[a].value) / (keys[b].time - keys[a].time);
        };
        // [0, 0] and [2, 4] get slope 2 between them, so At(1) is 2. The outer slopes of the first
        // and last key stay 0.
        if (i > 0) keys[i].slopeIn = slope(i - 1, i);
        if (i + 1 < keys.size()) keys[i].slopeOut = slope(i, i + 1);
    }
    value = Curve(std::move(keys));
}

Json Value<Curve>::Write(const Curve& value) {
    if (value.keys.empty()) return ToText(value.ease);
    Json list = Json::array();
    for (const Curve::Key& key : value.keys)
        list.push_back(
            {WriteFloat(key.time), WriteFloat(key.value), WriteFloat(key.slopeIn), WriteFloat(key.slopeOut)});
    const JsonFormatScope* form = JsonFormatScope::Current();
    return form ? form->curve(list) : list;
}
