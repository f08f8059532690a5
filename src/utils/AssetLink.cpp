#include "utils/AssetLink.h"

void Value<AssetLink>::Read(AssetLink& value, const Json& json, Reader& reader) {
    if (json.is_null()) {
        value = {};
    } else if (!json.is_string()) {
        reader.Complain("the path of a blueprint is needed");
    } else {
        value.assetGUID = json.get<std::string>();
        if (value.assetGUID.starts_with("@")) value.assetGUID.erase(0, 1);
        // Effects and layouts are blueprints without a file of their own.
        const bool isMade = value.assetGUID.starts_with("effects/") || value.assetGUID.starts_with("ui/");
        if (!value.IsEmpty() && !isMade && !Resources::Exists("blueprints/" + value.assetGUID + ".json"))
            reader.Complain("there is no blueprint \"" + value.assetGUID + "\"");
    }
}
