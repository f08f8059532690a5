/*
 * Turns the text of server answers into values, and checks each step of the way so that a
 * malformed answer gives none instead of a wrong value. The three functions are independent and
 * keep no state.
 */
#include "services/device/ServerResponses.h"

#include <algorithm>
#include <cctype>

#include "engine/core/Json.h"

std::optional<DateTime> ServerResponses::ServerTime(std::string_view answer) {
    std::string error;
    const Json text = ParseJson(answer, &error);
    if (!text.is_string()) return std::nullopt;
    return DateTime::Parse(text.get<std::string>(), "yyyy-MM-ddTHH:mm:ss.fffZ", DateTime::Kind::Universal);
}

std::optional<std::string> ServerResponses::CountryCode(std::string_view answer) {
    constexpr int SUCCESS = 1;
    std::string error;
    const Json json = ParseJson(answer, &error);
    const auto status = json.is_object() ? json.find("status") : json.end();
    if (!json.is_object() || status == json.end() || !status->is_number_integer()) return std::nullopt;
    // An answer that can be read but reports no success means an unknown country, not an error.
    if (*status != SUCCESS) return "";
    const Json* at = &json;
    // Goes down one level per name: {"status":1,"place":{"address":{"country_code":"us"}}} gives
    // "us". A missing level counts as unknown.
    for (const char* name : {"place", "address", "country_code"}) {
        if (!at->is_object() || !at->contains(name)) return "";
        at = &(*at)[name];
    }
    const auto isLetter = [](unsigned char c) { return std::isalpha(c) != 0; };
    const std::string code = at->is_string() ? at->get<std::string>() : "";
    // A code that is present but malformed, such as "USA" or a number, gives none.
    return code.size() == 2 && std::ranges::all_of(code, isLetter) ? std::optional(code) : std::nullopt;
}

std::optional<std::string> ServerResponses::StoreVersion(std::string_view page) {
    constexpr std::string_view BEFORE = "[[[\"", AFTER = "\"]]";
    for (std::size_t at = 0; (at = page.find(BEFORE, at)) != std::string_view::npos; ++at) {
        const std::string_view rest = page.substr(at + BEFORE.size());
        std::size_t end = 0;
        int parts = 0;
        for (; parts < 3; ++parts) {
            if (parts > 0 && (end >= rest.size() || rest[end++] != '.')) break;
            const std::size_t from = end;
            while (end < rest.size() && end - from < 3 && std::isdigit(static_cast<unsigned char>(rest[end])))
                ++end;
            if (end == from) break;
        }
        if (parts == 3 && rest.substr(end).starts_with(AFTER)) return std::string(rest.substr(0, end));
    }
    return std::nullopt;
}
