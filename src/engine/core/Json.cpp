#include "engine/core/Json.h"

#include "engine/core/Log.h"

template class nlohmann::basic_json<nlohmann::ordered_map>;

namespace {
constexpr int MAX_DEPTH = 256;       // deeper nesting could overflow the stack of recursive functions
constexpr int MAX_MEMBERS = 10'000;  // per object: a new member is compared with all others, which gets slow
}  // namespace

Json ParseJson(std::string_view text, std::string* error) {
    if (error) error->clear();
    std::string message;
    try {
        std::vector<int> members;  // number of members so far, for each object that is still open
        auto checkSize = [&](int depth, Json::parse_event_t event, Json&) {
            if (depth > MAX_DEPTH)
                throw std::length_error(Format("lists and objects are nested more than {} deep", MAX_DEPTH));
            if (event == Json::parse_event_t::object_start) members.push_back(0);
            if (event == Json::parse_event_t::object_end) members.pop_back();
            if (event == Json::parse_event_t::key && ++members.back() > MAX_MEMBERS)
                throw std::length_error(Format("an object has more than {} members", MAX_MEMBERS));
            return true;
        };
        return Json::parse(text, checkSize, true, true);
    } catch (const Json::exception& e) {
        message = e.what();
        message.erase(0, message.find("] ") + 2);  // removes "[json.exception.parse_error.101] "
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
