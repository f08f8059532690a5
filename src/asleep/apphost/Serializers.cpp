/*
 * Turns a JSON tree into data to be kept and back again, as JSON text or as BSON bytes, which can
 * also be wrapped in Base64 where only text fits.
 */
#include "asleep/apphost/Serializers.h"

#include <sstream>
#include <stdexcept>

#include "utils/Base64.h"

std::string JsonicJsonSerializer::Serialize(const Json& tree) const {
    return WriteJson(tree);
}

Json JsonicJsonSerializer::Deserialize(std::string_view data) const {
    std::string error;
    Json tree = ParseJson(data, &error);
    // The parser reports a failure through this text, so it becomes an exception here and no
    // half-read tree gets out.
    if (!error.empty()) throw std::runtime_error(error);
    return tree;
}

std::string JsonicBsonSerializer::Serialize(const Json& tree) const {
    std::string data;
    // BSON needs an object at the top: an array or a plain value throws here.
    Json::to_bson(tree, data);
    return data;
}

Json JsonicBsonSerializer::Deserialize(std::string_view data) const {
    return Json::from_bson(data);
}

std::string JsonicBsonSerializer::SerializeToText(const Json& tree) const {
    std::ostringstream text;
    Base64Writer writer(text);
    for (char byte : Serialize(tree)) writer.Write(std::uint8_t(byte));
    writer.Dispose();
    return text.str();
}

Json JsonicBsonSerializer::DeserializeText(std::string_view text) const {
    std::istringstream stream{std::string(text)};
    Base64Reader reader(stream);
    std::string data;
    // A negative number marks the end, so the byte stays an int until it is tested; as a signed
    // char, 0xFF would look like the end.
    for (int byte; (byte = reader.ReadByte()) >= 0;) data += char(byte);
    return Deserialize(data);
}
