#pragma once
// A lenient JSON parser, for data from servers and plugins and for old saves, and a compact writer. Malformed
// JSON never throws: the result is null, or what could still be read. Use ParseJson for our own files,
// because it reports errors.

#include <optional>

#include "engine/core/Class.h"
#include "engine/core/JsonFormatScope.h"

namespace JsonConvert {

// Returns a tree with 32-bit numbers: 1e5 and 3000000000 are read as 0. Null if the text is malformed.
Json DeserializeObject(std::string_view json);

Json ReadTree(std::string_view json);  // the same, with 64-bit numbers
Json DateToJson(DateTime date);        // {"__type":"DateTime","iso":"2026-05-01T12:00:00Z"}
Json CurveToJson(const Json& keys);    // {"__type":"AnimationCurve","keys":[{"time":0,"value":1,...}]}
std::string WriteTree(const Json& tree);

class ForgivingReader : public Reader {
public:
    ForgivingReader() : Reader("JSON") { IgnoreUnknownMembers(); }

protected:
    void LogComplaint(std::string_view) override {}
};

// Reads a value of type T. Members that T doesn't have are ignored; members with a wrong type keep their
// defaults. Returns nullopt if the text is malformed.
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
    const JsonFormatScope form(DateToJson, CurveToJson);
    return Value<T>::Write(value);
}

// Writes no white space, and \u escapes for all characters beyond ASCII.
template <class T>
std::string SerializeObject(const T& value) {
    return WriteTree(ToTree(value));
}

}  // namespace JsonConvert
