#pragma once
// A link to a blueprint that is loaded when it is first needed: in content, its path ("effects/Hit"). Empty
// links are allowed and give none.

#include "engine/scene/Resources.h"

class AssetLink {
public:
    AssetLink() = default;
    explicit AssetLink(std::string id) : assetGUID(std::move(id)) {}

    bool IsEmpty() const { return assetGUID.empty(); }
    const std::string& Id() const { return assetGUID; }
    // The blueprint, or none; a missing one is logged once.
    Ref<SceneObject> GetAsset() const { return IsEmpty() ? nullptr : Resources::Blueprint(assetGUID); }
    template <class T>
    Ref<T> GetAsset() const {
        Ref<SceneObject> object = GetAsset();
        return object ? object->Get<T>() : Ref<T>();
    }
    bool operator==(const AssetLink&) const = default;

private:
    friend struct Value<AssetLink>;
    std::string assetGUID;
};

template <>
struct Value<AssetLink> : PlainValue<AssetLink> {
    static void Read(AssetLink& value, const Json& json, Reader& reader);
    static Json Write(const AssetLink& value) { return value.Id(); }
};
