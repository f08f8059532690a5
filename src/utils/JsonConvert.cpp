/*
 * Reads JSON text into a Json tree by recursive descent, and writes a tree back as compact ASCII
 * text. A parser serves one text and shares one position among its methods: NextToken looks at
 * what comes next, ParseValue picks the method for it, and objects and arrays call ParseValue
 * again one level deeper. NextToken leaves opening characters unread, so the chosen method must
 * step over them itself. Dates and curves are stored as tagged objects; Converted unpacks them
 * while reading, and DateToJson and CurveToJson build them.
 */
#include "utils/JsonConvert.h"

#include <charconv>
#include <cmath>
#include <unordered_map>

#include "engine/core/Text.h"

namespace {

constexpr int MAX_DEPTH = 256;            // deeper texts would exhaust the stack
constexpr unsigned REPLACEMENT = 0xFFFD;  // replaces invalid characters

// NONE stands for the end of the text, for an unknown word, and for everything after the nesting
// became too deep.
enum class TOKEN {
    NONE,
    CURLY_OPEN,
    CURLY_CLOSE,
    SQUARED_OPEN,
    SQUARED_CLOSE,
    COLON,
    COMMA,
    STRING,
    NUMBER,
    TRUE_,
    FALSE_,
    NULL_
};

// The leading byte tells the length and each further byte carries six bits. For example, 0x20AC
// gives the bytes E2 82 AC.
void AppendUtf8(std::string& text, unsigned code) {
    if (code < 0x80) {
        text += char(code);
    } else if (code < 0x800) {
        text += char(0xC0 | code >> 6);
        text += char(0x80 | (code & 0x3F));
    } else if (code < 0x10000) {
        text += char(0xE0 | code >> 12);
        text += char(0x80 | (code >> 6 & 0x3F));
        text += char(0x80 | (code & 0x3F));
    } else {
        text += char(0xF0 | code >> 18);
        text += char(0x80 | (code >> 12 & 0x3F));
        text += char(0x80 | (code >> 6 & 0x3F));
        text += char(0x80 | (code & 0x3F));
    }
}

// Returns the length of the first character in bytes, or 0 if it isn't valid UTF-8.
std::size_t CharacterLength(std::string_view text) {
    // The text must not be empty. The cast matters because char may be signed, which would make
    // bytes from 0x80 up negative.
    const auto first = (unsigned char)(text[0]);
    if (first < 0x80) return 1;
    // Bytes from 0x80 to 0xBF only continue a character and can't begin one, and those from 0xF5
    // up would lead beyond 0x10FFFF.
    const std::size_t length = first < 0xC0 ? 0 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : first < 0xF5 ? 4 : 0;
    if (length == 0 || text.size() < length) return 0;
    // Keeps the data bits of the first byte: the mask is 0x1F for two bytes, 0x0F for three and
    // 0x07 for four.
    unsigned code = first & (0x7F >> length);
    for (std::size_t i = 1; i < length; ++i) {
        if ((text[i] & 0xC0) != 0x80) return 0;
        code = code << 6 | (text[i] & 0x3F);
    }
    // The lowest code that needs each length. It rejects longer forms than necessary: C0 80
    // decodes to 0, which is below 0x80.
    const unsigned least[] = {0, 0, 0x80, 0x800, 0x10000};
    const bool isSurrogate = code >= 0xD800 && code <= 0xDFFF;
    return code < least[length] || code > 0x10FFFF || isSurrogate ? 0 : length;
}

class JSONParser {
public:
    JSONParser(std::string_view json, bool has32BitNumbers) : json(json), has32BitNumbers(has32BitNumbers) {}

    Json Parse() {
        // Reads one value and ignores any text after it.
        Json value = ParseValue(NextToken(), 0);
        return isTooDeep ? Json() : value;
    }

private:
    static bool IsSpace(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }
    static bool IsWordBreak(char c) { return std::string_view("{}[],:\"").find(c) != std::string_view::npos; }

    // Reads up to white space or punctuation. NextToken calls this only at some other character,
    // so an unknown word is skipped and the position moves on.
    std::string_view NextWord() {
        std::size_t start = at;
        while (at < json.size() && !IsSpace(json[at]) && !IsWordBreak(json[at])) ++at;
        return json.substr(start, at - start);
    }

    // Returns the next token and skips it, except for colons and what begins an object, array, string or
    // number.
    TOKEN NextToken() {
        while (at < json.size() && IsSpace(json[at])) ++at;
        // Once the nesting was too deep, every caller gets NONE, so the open objects and arrays
        // return at once without reading the rest.
        if (at == json.size() || isTooDeep) return TOKEN::NONE;
        switch (json[at]) {
            case '{':
                return TOKEN::CURLY_OPEN;
            case '}':
                return ++at, TOKEN::CURLY_CLOSE;
            case '[':
                return TOKEN::SQUARED_OPEN;
            case ']':
                return ++at, TOKEN::SQUARED_CLOSE;
            case ',':
                return ++at, TOKEN::COMMA;
            case ':':
                return TOKEN::COLON;
            case '"':
                return TOKEN::STRING;
            case '-':
                return TOKEN::NUMBER;
            default:
                if (json[at] >= '0' && json[at] <= '9') return TOKEN::NUMBER;
        }
        std::string_view word = NextWord();
        return word == "false"  ? TOKEN::FALSE_
               : word == "true" ? TOKEN::TRUE_
               : word == "null" ? TOKEN::NULL_
                                : TOKEN::NONE;
    }

    // A token that begins no value gives null, so {"a":,"b":1} is read with a null "a" and "b" as
    // 1.
    Json ParseValue(TOKEN token, int depth) {
        // The outermost value has depth 0. Any value at depth 257, even a plain number, makes
        // Parse return null for the whole text.
        if (depth > MAX_DEPTH) {
            isTooDeep = true;
            return nullptr;
        }
        switch (token) {
            case TOKEN::CURLY_OPEN:
                return ParseObject(depth);
            case TOKEN::SQUARED_OPEN:
                return ParseArray(depth);
            case TOKEN::STRING:
                return ParseString();
            case TOKEN::NUMBER:
                return ParseNumber();
            case TOKEN::TRUE_:
                return true;
            case TOKEN::FALSE_:
                return false;
            default:
                return nullptr;
        }
    }

    Json ParseObject(int depth) {
        Json object = Json::object();
        // The JSON library searches all members to find one, which is too slow in large objects.
        Json::object_t::Container& members = object.get_ref<Json::object_t&>();
        // Maps each name to its index in members. An index stays valid when the vector grows,
        // whereas a pointer would not.
        std::unordered_map<std::string, std::size_t> places;
        ++at;
        while (true) {
            TOKEN token = NextToken();
            if (token == TOKEN::COMMA) continue;
            if (token == TOKEN::CURLY_CLOSE) return Converted(std::move(object));
            // The text ended before the closing brace, or an unknown word stands where a name
            // should be.
            if (token == TOKEN::NONE) return nullptr;

            Json key = ParseValue(token, depth + 1);
            // Names may be unquoted numbers or booleans: {1:2} gets a member named "1". NextToken
            // doesn't skip the colon, so the step below does.
            if (!key.is_primitive() || key.is_null() || NextToken() != TOKEN::COLON) return nullptr;
            ++at;
            Json value = ParseValue(NextToken(), depth + 1);
            std::string name = key.is_string() ? key.get<std::string>() : key.dump();
            // A repeated name keeps its first place but takes the last value: {"a":1,"b":2,"a":3}
            // gives "a" as 3, then "b" as 2. The map copies the name, so it can still be moved
            // into members.
            auto [place, isNew] = places.try_emplace(name, members.size());
            if (isNew)
                members.emplace_back(std::move(name), std::move(value));
            else
                members[place->second].second = std::move(value);
        }
    }

    Json ParseArray(int depth) {
        Json array = Json::array();
        ++at;
        while (true) {
            TOKEN token = NextToken();
            // Commas are merely skipped, so [1,,2,] is read as [1,2].
            if (token == TOKEN::COMMA) continue;
            if (token == TOKEN::SQUARED_CLOSE) return array;
            // NextToken doesn't move past a colon, so accepting one here would add nulls forever.
            if (token == TOKEN::NONE || token == TOKEN::COLON) return nullptr;
            array.push_back(ParseValue(token, depth + 1));
        }
    }

    // Goes through whole characters, so that a quote or backslash is only recognised as a
    // character of its own. Without a closing quote, the result is the text up to the end.
    std::string ParseString() {
        std::string text;
        for (++at; at < json.size();) {
            const std::size_t length = CharacterLength(json.substr(at));
            // An invalid byte adds one replacement character. The view below is then empty and
            // adds nothing, and the position moves on by one byte.
            if (length == 0) AppendUtf8(text, REPLACEMENT);
            const std::string_view character = json.substr(at, length);
            at += std::max<std::size_t>(length, 1);
            if (character == "\"") break;
            if (character != "\\") {
                text += character;
                continue;
            }
            if (at == json.size()) break;
            const char c = json[at];
            // Skips the whole character after the backslash, because it may have several bytes. An
            // unknown escape is dropped: "a\qb" gives "ab".
            at += std::max<std::size_t>(CharacterLength(json.substr(at)), 1);
            switch (c) {
                case '"':
                case '\\':
                case '/':
                    text += c;
                    break;
                case 'b':
                    text += '\b';
                    break;
                case 'f':
                    text += '\f';
                    break;
                case 'n':
                    text += '\n';
                    break;
                case 'r':
                    text += '\r';
                    break;
                case 't':
                    text += '\t';
                    break;
                case 'u':
                    AppendUtf8(text, ParseEscaped());
                    break;
                default:
                    break;
            }
        }
        return text;
    }

    // Reads a character after "\u". It may need a second escape (a surrogate pair). An invalid one gives
    // REPLACEMENT.
    unsigned ParseEscaped() {
        auto unit = ParseUnit();
        if (!unit) return REPLACEMENT;
        if (*unit < 0xD800 || *unit > 0xDFFF) return *unit;
        // Only a high surrogate, 0xD800 to 0xDBFF, can begin a pair, and the low one must follow
        // directly as another escape.
        if (*unit > 0xDBFF || json.substr(at, 2) != "\\u") return REPLACEMENT;
        std::size_t second = at;
        at += 2;
        auto low = ParseUnit();
        // Each half carries ten bits. For D83D and DE00 the sum is 0x10000 + 0xF400 + 0x200 =
        // 0x1F600.
        if (low && *low >= 0xDC00 && *low <= 0xDFFF)
            return 0x10000 + ((*unit - 0xD800) << 10) + (*low - 0xDC00);
        at = second;
        return REPLACEMENT;
    }
    std::optional<unsigned> ParseUnit() {
        unsigned unit = 0;
        std::string_view digits = json.substr(at, 4);
        auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), unit, 16);
        if (error != std::errc() || end != digits.data() + 4) return std::nullopt;
        at += 4;
        return unit;
    }

    // Returns 0 if the number is invalid.
    Json ParseNumber() {
        std::string_view word = NextWord();
        // Parses the word as the type of the argument, whose value doesn't matter. The whole word
        // must fit, so 12abc is invalid.
        auto parsed = [&](auto number) -> std::optional<Json> {
            auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
            if (error != std::errc() || end != word.data() + word.size()) return std::nullopt;
            // from_chars accepts "-inf" and "-nan", which JSON can't express.
            if constexpr (std::is_floating_point_v<decltype(number)>)
                if (!std::isfinite(number)) return std::nullopt;
            return Value<decltype(number)>::Write(number);
        };
        if (has32BitNumbers)
            return (word.find('.') != word.npos ? parsed(float()) : parsed(std::int32_t())).value_or(0);
        // Integers are tried first because a double would round large ones. 9223372036854775808 is
        // too large for the signed type but fits the unsigned one; 1e5 and 1.5 fit neither and
        // become doubles.
        if (auto whole = parsed(std::int64_t())) return *whole;
        if (auto large = parsed(std::uint64_t())) return *large;
        return parsed(double()).value_or(0);
    }

    // ParseObject passes each finished object through here. A tagged date becomes its "iso" text,
    // and a tagged curve becomes an array of [time, value, inTangent, outTangent]. Any other
    // object, including one with a third member, is returned as it is.
    static Json Converted(Json object) {
        if (object.size() != 2) return object;
        auto type = object.find("__type"), date = object.find("iso"), keys = object.find("keys");
        if (type == object.end()) return object;
        if (*type == "DateTime" && date != object.end() && date->is_string()) return Json(*date);
        if (*type != "AnimationCurve" || keys == object.end() || !keys->is_array()) return object;
        Json curve = Json::array();
        // Items that aren't objects are left out, and a missing number counts as 0.
        for (const Json& key : *keys)
            if (key.is_object())
                curve.push_back({key.value("time", Json(0)), key.value("value", Json(0)),
                                 key.value("inTangent", Json(0)), key.value("outTangent", Json(0))});
        return curve;
    }

    // Only a view: the text must outlive the parser.
    std::string_view json;
    std::size_t at = 0;
    bool has32BitNumbers, isTooDeep = false;
};

void WriteValue(std::string& text, const Json& value) {
    if (value.is_object()) {
        text += '{';
        for (const auto& [name, member] : value.items()) {
            // No written value ends with an opening brace, so finding one here means that this is
            // the first member. Arrays use the same test with their bracket.
            if (text.back() != '{') text += ',';
            WriteValue(text, name);
            text += ':';
            WriteValue(text, member);
        }
        text += '}';
    } else if (value.is_array()) {
        text += '[';
        for (const Json& item : value) {
            if (text.back() != '[') text += ',';
            WriteValue(text, item);
        }
        text += ']';
    } else if (value.is_number_float() && std::isfinite(value.get<double>())) {
        text += ToText(value.get<double>());
    } else {
        // Strings, integers, booleans and null end up here. Numbers that aren't finite do too, and
        // are written as null. Invalid UTF-8 is replaced, where the default setting would throw.
        text += value.dump(-1, ' ', true, Json::error_handler_t::replace);
    }
}

}  // namespace

Json JsonConvert::DeserializeObject(std::string_view json) {
    return JSONParser(json, true).Parse();
}

Json JsonConvert::ReadTree(std::string_view json) {
    return JSONParser(json, false).Parse();
}

Json JsonConvert::DateToJson(DateTime date) {
    // Converts to universal time first, because the final Z declares the text to be UTC.
    return {{"__type", "DateTime"}, {"iso", date.ToUniversal().ToText("yyyy-MM-ddTHH:mm:ssZ")}};
}

// The reverse of the curve case in Converted, so the order of the items must agree: [0,1,2,3]
// means time 0, value 1, inTangent 2 and outTangent 3. Each key needs all four, since indexing a
// const array doesn't check the range.
Json JsonConvert::CurveToJson(const Json& keys) {
    Json named = Json::array();
    for (const Json& key : keys)
        named.push_back({{"inTangent", key[2]},
                         {"outTangent", key[3]},
                         {"inWeight", 0},
                         {"outWeight", 0},
                         {"weightedMode", 0},
                         {"time", key[0]},
                         {"value", key[1]}});
    return {{"__type", "AnimationCurve"}, {"keys", named}};
}

std::string JsonConvert::WriteTree(const Json& tree) {
    std::string text;
    WriteValue(text, tree);
    return text;
}
