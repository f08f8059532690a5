#include "engine/core/Json.h"

#include "engine/core/Log.h"

namespace {
constexpr int MAX_DEPTH = 256;  // deeper texts would exhaust the stack of whoever walks them
}

Json ParseJson(std::string_view text, std::string* error) {
    if (error) error->clear();
    std::string message;
    try {
        auto checkDepth = [](int depth, Json::parse_event_t, Json&) {
            if (depth > MAX_DEPTH) throw std::length_error("nested too deeply");
            return true;
        };
        return Json::parse(text, checkDepth, true, true);
    } catch (const Json::exception& e) {
        message = e.what();
        message.erase(0, message.find("] ") + 2);  // the library's own number
    } catch (const std::length_error& e) {
        message = e.what();
    }
    if (error)
        *error = message;
    else
        Log::Error("JSON: {}", message);
    return nullptr;
}

std::string WriteJson(const Json& json) {
    return json.dump(-1, ' ', false, Json::error_handler_t::replace);
}
