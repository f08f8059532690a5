#pragma once
// A curve through keys, for authored motion.

#include <vector>

#include "engine/core/Class.h"
#include "engine/core/Ease.h"

// In content: an easing's name, or keys [[time, value], ...] or [[time, value, slope in, slope out], ...].
class Curve {
public:
    struct Key {
        float time = 0, value = 0, slopeIn = 0, slopeOut = 0;
    };
    Curve() = default;  // empty: answers its argument
    Curve(Ease ease) : ease(ease) {}
    explicit Curve(std::vector<Key> keys) : keys(std::move(keys)) {}

    float At(float time) const;  // before the first and after the last key the value stays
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
