#pragma once
// A forgiving reader of JSON, for texts from servers, plugins and old saves, and a compact writer. What is
// malformed gives nothing, or the part before it; it never raises an error. Use ParseJson for our own files:
// it says what is wrong.

#include <optional>

#include "engine/core/Class.h"
#include "engine/core/RecordForm.h"

namespace JsonConvert {

// As a loose tree. Its numbers have 32 bits: 1e5 and 3000000000 read as 0. Null for malformed texts.
Json DeserializeObject(std::string_view json);

Json ReadTree(std::string_view json);  // the same with numbers as they are
Json DateToJson(DateTime date);        // {"__type":"DateTime","iso":"2026-05-01T12:00:00Z"}
Json CurveToJson(const Json& keys);    // {"__type":"AnimationCurve","keys":[{"time":0,"value":1,...}]}
std::string WriteTree(const Json& tree);

class ForgivingReader : public Reader {
public:
    ForgivingReader() : Reader("JSON") { IgnoreUnknownMembers(); }

protected:
    void Tell(std::string_view) override {}
};

// As a value of a type. Members that a record doesn't have are left out, and those that don't fit keep their
// defaults. None for malformed texts.
template <class T>
std::optional<T> DeserializeObject(std::string_view json) {
    Json tree = ReadTree(json);
    if (tree.is_null()) return std::nullopt;
    T value{};
    ForgivingReader reader;
    Value<T>::Read(value, tree, reader);
    return value;
}

template <class T>
Json ToTree(const T& value) {
    const RecordForm form(DateToJson, CurveToJson);
    return Value<T>::Write(value);
}

// Without any white space; everything but plain ASCII as \u escapes.
template <class T>
std::string SerializeObject(const T& value) {
    return WriteTree(ToTree(value));
}

}  // namespace JsonConvert
