/*
 * Turns a Json tree into stored bytes and back, either as JSON text or as BSON. BSON input is
 * first scanned for its nesting depth, and the JSON library parses it after that. The text form of
 * BSON wraps the same bytes in Base64, so reading it ends in the binary Deserialize and passes the
 * same depth check.
 */
#include "dormant/apphost/Serializers.h"

#include <cstring>
#include <sstream>
#include <stdexcept>

#include "dormant/Base64.h"

std::string JsonicJsonSerializer::Serialize(const Json& tree) const {
    return WriteJson(tree);
}

Json JsonicJsonSerializer::Deserialize(std::string_view data) const {
    std::string error;
    Json tree = ParseJson(data, &error);
    // ParseJson reports a failure through the string; here it becomes the exception that
    // ISerializer promises.
    if (!error.empty()) throw std::runtime_error(error);
    return tree;
}

std::string JsonicBsonSerializer::Serialize(const Json& tree) const {
    std::string data;
    Json::to_bson(tree, data);
    return data;
}

// The JSON library reads nested documents recursively: very deep ones could overflow the stack.
static bool IsTooDeep(std::string_view data) {
    constexpr std::size_t MAX_DEPTH = 200, SIZE = 4;
    // Starts behind the root's own size field with the root as level 1, so 199 levels below it
    // pass and the 200th is refused.
    std::size_t at = SIZE, level = 1;
    const auto sizeHere = [&] {
        std::uint32_t size = 0;
        if (at + SIZE <= data.size()) std::memcpy(&size, data.data() + at, SIZE);
        return std::size_t(size);
    };
    while (at < data.size() && level > 0 && level <= MAX_DEPTH) {
        const char type = data[at++];
        if (type == 0) {
            --level;
            continue;
        }
        // If no zero byte is left, find returns npos and the minimum leads to the end of the data,
        // which ends the loop.
        at = std::min(data.find('\0', at), data.size() - 1) + 1;  // skips the name
        switch (type) {
            case 0x03:
            case 0x04:
                ++level;
                at += SIZE;
                break;
            case 0x02:
                // The stored size counts the closing zero: "ab" has size 3 and takes 4 + 3 bytes.
                at += SIZE + sizeHere();
                break;
            case 0x05:
                at += SIZE + 1 + sizeHere();
                break;
            case 0x08:
                at += 1;
                break;
            case 0x0A:
                break;
            case 0x10:
                at += 4;
                break;
            default:
                at += 8;
        }
    }
    return level > MAX_DEPTH;
}

Json JsonicBsonSerializer::Deserialize(std::string_view data) const {
    if (IsTooDeep(data)) throw std::runtime_error("the BSON documents are nested too deeply");
    return Json::from_bson(data);
}

std::string JsonicBsonSerializer::SerializeToText(const Json& tree) const {
    std::ostringstream text;
    Base64Writer writer(text);
    for (char byte : Serialize(tree)) writer.Write(std::uint8_t(byte));
    // Base64 packs three bytes at a time, so a shorter last group can't be written before the end
    // is known.
    writer.Dispose();
    return text.str();
}

Json JsonicBsonSerializer::DeserializeText(std::string_view text) const {
    std::istringstream stream{std::string(text)};
    Base64Reader reader(stream);
    std::string data;
    // The end is a negative number, tested as an int because a char of 0xFF could be negative as
    // well.
    for (int byte; (byte = reader.ReadByte()) >= 0;) data += char(byte);
    return Deserialize(data);
}
