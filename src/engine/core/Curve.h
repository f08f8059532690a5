#pragma once
// An animation curve, given by keys or by a named easing.

#include <vector>

#include "engine/core/Class.h"
#include "engine/core/Ease.h"

// In content: an easing's name, or keys [[time, value], ...] or [[time, value, slope in, slope out], ...].
class Curve {
public:
    struct Key {
        float time = 0, value = 0, slopeIn = 0, slopeOut = 0;
    };
    Curve() = default;  // linear: At(time) returns time
    Curve(Ease ease) : ease(ease) {}
    explicit Curve(std::vector<Key> keys) : keys(std::move(keys)) {}

    float At(float time) const;  // constant before the first key and after the last one
    float Duration() const { return keys.empty() ? 1 : keys.back().time; }
    bool IsEmpty() const { return keys.empty() && ease == Ease::Linear; }

private:
    friend struct Value<Curve>;
    std::vector<Key> keys;
    Ease ease = Ease::Linear;
};

template <>
struct Value<Curve> : PlainValue<Curve> {
    static void Read(Curve& value, const Json& json, Reader& reader);
    static Json Write(const Curve& value);
};
