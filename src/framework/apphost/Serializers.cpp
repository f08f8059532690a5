/*
 * Converts JSON trees to text or BSON and back; BSON can also travel as Base64 text. Input that
 * can't be read ends in an exception.
 */
#include "framework/apphost/Serializers.h"

#include <stdexcept>

#include "utils/Base64.h"

std::string JsonicJsonSerializer::Serialize(const Json& tree) const {
    return WriteJson(tree);
}

Json JsonicJsonSerializer::Deserialize(std::string_view data) const {
    std::string error;
    Json tree = ParseJson(data, &error);
    // ParseJson reports a failure through the string, so a non-empty one becomes an exception.
    if (!error.empty()) throw std::runtime_error(error);
    return tree;
}

std::string JsonicBsonSerializer::Serialize(const Json& tree) const {
    std::string data;
    // Throws unless the tree is an object, the only top-level value BSON allows.
    Json::to_bson(tree, data);
    return data;
}

Json JsonicBsonSerializer::Deserialize(std::string_view data) const {
    return Json::from_bson(data);
}

std::string JsonicBsonSerializer::SerializeToText(const Json& tree) const {
    return Base64::Encode(Serialize(tree));
}

Json JsonicBsonSerializer::DeserializeText(std::string_view text) const {
    std::optional<std::string> data = Base64::Decode(text);
    if (!data) throw std::runtime_error("this is no Base64");
    return Deserialize(*data);
}
