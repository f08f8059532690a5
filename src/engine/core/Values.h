#pragma once
// Specialisations of Value<T> for common types: they read, write and copy the fields of these types. Included
// by Class.h.

template <class T>
struct PlainValue {
    static void Copy(T& to, const T& from, const CopyMap&) { to = from; }
};

template <>
struct Value<bool> : PlainValue<bool> {
    static void Read(bool& value, const Json& json, Reader& reader);
    static Json Write(bool value);
};
template <>
struct Value<std::string> : PlainValue<std::string> {
    static void Read(std::string& value, const Json& json, Reader& reader);
    static Json Write(const std::string& value);
};

// Reads a number, or a text that contains one, such as "12" or "infinity". For anything else, reports an
// error and returns false.
bool ReadNumber(double& value, const Json& json, Reader& reader);
bool ReadWholeNumber(long long& value, long long min, long long max, const Json& json, Reader& reader);
Json WriteNumber(long long value);
Json WriteNumber(unsigned long long value);
Json WriteNumber(double value);
Json WriteFloat(float value);  // in the shortest form: 0.1, not 0.10000000149
// Reads a list of up to `count` numbers. A single number sets all of them.
void ReadNumbers(float* values, int count, const Json& json, Reader& reader);
Json WriteNumbers(const float* values, int count);
// Reads an enumeration value by name or as a number. For anything else, reports an error and returns false.
bool ReadEnumValue(int& value, const EnumNames& names, const Json& json, Reader& reader);

template <class T>
requires std::is_arithmetic_v<T>
struct Value<T> : PlainValue<T> {
    static void Read(T& value, const Json& json, Reader& reader) {
        if constexpr (std::is_integral_v<T>) {
            using Limits = std::numeric_limits<T>;
            constexpr auto MOST = std::numeric_limits<long long>::max();
            constexpr long long MAX = sizeof(T) < sizeof(MOST) ? (long long)(Limits::max()) : MOST;
            long long number;
            if (ReadWholeNumber(number, (long long)(Limits::min()), MAX, json, reader)) value = T(number);
        } else {
            double number;
            if (ReadNumber(number, json, reader)) value = T(number);
        }
    }
    static Json Write(T value) {
        if constexpr (std::is_same_v<T, float>)
            return WriteFloat(value);
        else if constexpr (std::is_floating_point_v<T>)
            return WriteNumber(double(value));
        else if constexpr (std::is_signed_v<T>)
            return WriteNumber((long long)(value));
        else
            return WriteNumber((unsigned long long)(value));
    }
};

// Enumerations: read by name or as a number, written as a number.
template <NamedEnum T>
struct Value<T> : PlainValue<T> {
    static void Read(T& value, const Json& json, Reader& reader) {
        int number = 0;
        if (ReadEnumValue(number, NamesOf<T>(), json, reader)) value = T(number);
    }
    static Json Write(T value) { return Value<int>::Write(int(value)); }
};

template <int N>
struct Value<glm::vec<N, float>> : PlainValue<glm::vec<N, float>> {
    static void Read(glm::vec<N, float>& value, const Json& json, Reader& reader) {
        ReadNumbers(&value[0], N, json, reader);
    }
    static Json Write(const glm::vec<N, float>& value) { return WriteNumbers(&value[0], N); }
};
template <>
struct Value<Rect> : PlainValue<Rect> {  // [x0, y0, x1, y1]
    static void Read(Rect& value, const Json& json, Reader& reader);
    static Json Write(const Rect& value);
};
template <>
struct Value<Color> : PlainValue<Color> {  // "#RRGGBB", a colour's name, [r, g, b, a], or null: transparent
    static void Read(Color& value, const Json& json, Reader& reader);
    static Json Write(const Color& value);
};
template <>
struct Value<DateTime> : PlainValue<DateTime> {  // ISO 8601, such as "2026-05-01T12:00:00Z"
    static void Read(DateTime& value, const Json& json, Reader& reader);
    static Json Write(DateTime value);
};
template <>
struct Value<Json> : PlainValue<Json> {
    static void Read(Json& value, const Json& json, Reader&) { value = json; }
    static Json Write(const Json& value) { return value; }
};

// Values of one type that lie side by side in memory. Not a template, so all lists and arrays share its code.
struct Items {
    const ValueType& type;
    std::size_t size, count;  // bytes per value; number of values
    void Read(void* first, const Json& json, Reader& reader) const;
    Json Write(const void* first) const;
    void Copy(void* to, const void* from, const CopyMap& copies) const;
};
template <class T>
Items ItemsOf(std::size_t count) {
    return {TypeOf<T>(), sizeof(T), count};
}

template <class T>
struct Value<std::vector<T>> {
    static void Read(std::vector<T>& value, const Json& json, Reader& reader) {
        if (json.is_null()) return value.clear();
        if (!json.is_array()) return reader.Complain("expected a list");
        value = std::vector<T>(json.size());
        ItemsOf<T>(value.size()).Read(value.data(), json, reader);
    }
    static Json Write(const std::vector<T>& value) { return ItemsOf<T>(value.size()).Write(value.data()); }
    static void Copy(std::vector<T>& to, const std::vector<T>& from, const CopyMap& copies) {
        to.resize(from.size());
        ItemsOf<T>(from.size()).Copy(to.data(), from.data(), copies);
    }
    static bool Link(std::vector<T>& value, int index, SceneObject& element)
    requires requires(T& t) { Value<T>::Link(t, 0, element); }
    {
        if (value.size() <= std::size_t(index)) value.resize(std::size_t(index) + 1);
        return Value<T>::Link(value[std::size_t(index)], 0, element);
    }
};

template <class T, std::size_t N>
struct Value<std::array<T, N>> {
    static void Read(std::array<T, N>& value, const Json& json, Reader& reader) {
        if (!json.is_array() || json.size() > N)
            return reader.Complain("expected a list of at most " + ToText(N) + " values");
        ItemsOf<T>(json.size()).Read(value.data(), json, reader);
    }
    static Json Write(const std::array<T, N>& value) { return ItemsOf<T>(N).Write(value.data()); }
    static void Copy(std::array<T, N>& to, const std::array<T, N>& from, const CopyMap& copies) {
        ItemsOf<T>(N).Copy(to.data(), from.data(), copies);
    }
    static bool Link(std::array<T, N>& value, int index, SceneObject& element)
    requires requires(T& t) { Value<T>::Link(t, 0, element); }
    {
        return index >= 0 && std::size_t(index) < N && Value<T>::Link(value[std::size_t(index)], 0, element);
    }
};

template <class T>
struct Value<std::optional<T>> {
    static void Read(std::optional<T>& value, const Json& json, Reader& reader) {
        value.reset();
        if (!json.is_null()) Value<T>::Read(value.emplace(), json, reader);
    }
    static Json Write(const std::optional<T>& value) { return value ? Value<T>::Write(*value) : Json(); }
    static void Copy(std::optional<T>& to, const std::optional<T>& from, const CopyMap& copies) {
        to.reset();
        if (from) Value<T>::Copy(to.emplace(), *from, copies);
    }
};

// A JSON object whose member names are the keys, or a list of [key, value] pairs.
template <class K, class V>
struct Value<Dictionary<K, V>> {
    // Skips an entry whose key can't be read: its value would be stored under the default key.
    static void ReadEntry(Dictionary<K, V>& value, const Json& keyJson, const Json& json, Reader& reader) {
        K key{};
        const int complaints = reader.Complaints();
        Value<K>::Read(key, keyJson, reader);
        if (reader.Complaints() == complaints) Value<V>::Read(value[key], json, reader);
    }
    static void Read(Dictionary<K, V>& value, const Json& json, Reader& reader) {
        if (!json.is_structured() && !json.is_null())
            return reader.Complain("expected an object or a list of [key, value]");
        value.Clear();
        if (json.is_object()) {
            for (const auto& [name, one] : json.items()) {
                Reader::PathScope inside(reader, name);
                ReadEntry(value, Json(name), one, reader);
            }
            return;
        }
        for (const Json& pair : json) {
            if (!pair.is_array() || pair.size() != 2)
                return reader.Complain("each entry of the list must be [key, value]");
            ReadEntry(value, pair[0], pair[1], reader);
        }
    }
    static Json Write(const Dictionary<K, V>& value) {
        Json object = Json::object();
        for (const auto& [key, one] : value) object[ToText(key)] = Value<V>::Write(one);
        return object;
    }
    static void Copy(Dictionary<K, V>& to, const Dictionary<K, V>& from, const CopyMap& copies) {
        to.Clear();
        for (const auto& [key, one] : from) Value<V>::Copy(to[key], one, copies);
    }
};

// Records: structs with a table of fields.
template <class T>
requires(Described<T> && !std::is_base_of_v<Referable, T>)
struct Value<T> {
    static void Read(T& value, const Json& json, Reader& reader) { ClassOf<T>().Read(&value, json, reader); }
    static Json Write(const T& value) { return ClassOf<T>().Write(&value); }
    static void Copy(T& to, const T& from, const CopyMap& copies) {
        to = from;  // also copies members that RECORD doesn't list
        ClassOf<T>().Copy(&to, &from, copies);
    }
};
