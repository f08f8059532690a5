#pragma once
// Formats of stored data models: JSON, or BSON, which is binary JSON.

#include <string>
#include <string_view>

#include "engine/core/Json.h"

class ISerializer {
public:
    virtual ~ISerializer() = default;
    virtual std::string Serialize(const Json& tree) const = 0;
    virtual Json Deserialize(std::string_view data) const = 0;  // throws if the data are damaged
    // For storage that only holds texts.
    virtual std::string SerializeToText(const Json& tree) const { return Serialize(tree); }
    virtual Json DeserializeText(std::string_view text) const { return Deserialize(text); }
};

class JsonicJsonSerializer : public ISerializer {
public:
    std::string Serialize(const Json& tree) const override;
    Json Deserialize(std::string_view data) const override;
};

class JsonicBsonSerializer : public ISerializer {
public:
    std::string Serialize(const Json& tree) const override;
    Json Deserialize(std::string_view data) const override;
    std::string SerializeToText(const Json& tree) const override;  // as Base64
    Json DeserializeText(std::string_view text) const override;
};
