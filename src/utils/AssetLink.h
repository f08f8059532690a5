#pragma once
// A link to an asset, which is loaded when it is first needed. In content, it is the path of a blueprint
// ("effects/Hit") or an ID. The table assets/guids, if there is one, gives the path for each ID:
// "Resources/..." for a blueprint, "StreamingAssets/..." for any other file. An empty link is allowed, and
// gives no asset.

#include "engine/scene/Resources.h"

class Asset {
public:
    virtual ~Asset() = default;
    virtual bool IsLoaded() const = 0;
    virtual void Load() const = 0;
    // Loads the asset at once: the callback is called before this returns.
    virtual void LoadAsync(const std::function<void()>& callback) const = 0;
    virtual bool Unload() = 0;
};

class AssetLink : public Asset {
public:
    static constexpr std::string_view RESOURCE_FOLDER = "Resources/";
    static constexpr std::string_view STREAMING_ASSETS_FOLDER = "StreamingAssets/";

    AssetLink() = default;
    // `id` may also be a full path, as in the table.
    explicit AssetLink(std::string id) : assetGUID(std::move(id)) {}

    bool IsEmpty() const { return assetGUID.empty(); }
    const std::string& Id() const { return assetGUID; }
    bool operator==(const AssetLink& other) const { return assetGUID == other.assetGUID; }

    const std::string& FullPath() const;  // "Resources/weapons/Brick.json"; empty when there is no such asset
    bool IsAssetExists() const { return !FullPath().empty(); }
    std::string Name() const;                // "Brick"
    std::string ResourcePath() const;        // "weapons/Brick"; empty for other files
    std::string StreamingAssetPath() const;  // path on the disk; empty for blueprints
    bool IsResource() const { return !ResourcePath().empty(); }
    bool IsStreamingAsset() const { return !StreamingAssetPath().empty(); }

    // The blueprint. Returns an empty reference, and logs an error once, if it is missing.
    Ref<SceneObject> GetAsset() const;
    template <class T>
    Ref<T> GetAsset() const {
        Ref<SceneObject> object = GetAsset();
        return object ? object->Get<T>() : Ref<T>();
    }
    Ref<SceneObject> GetInstance() const;               // returns a new copy of the blueprint
    std::shared_ptr<const std::string> GetWWW() const;  // the file's content; null if there is none

    bool IsLoaded() const override { return loadedAsset || loadedWWW; }
    void Load() const override;
    void LoadAsync(const std::function<void()>& callback) const override;
    bool Unload() override;  // true if it freed a file's content; blueprints are shared and stay loaded

    // --- Not used by the game yet.
    std::string CachedWWWStreamingAssetPath() const;
    void GetAssetAsync(const std::function<void(Ref<SceneObject>)>& callback) const { callback(GetAsset()); }
    void GetInstanceAsync(const std::function<void(Ref<SceneObject>)>& callback) const {
        callback(GetInstance());
    }
    void GetWWWAsync(const std::function<void(std::shared_ptr<const std::string>)>& callback) const {
        callback(GetWWW());
    }

private:
    friend struct Value<AssetLink>;
    std::string assetGUID;
    // Filled in on first use.
    mutable std::string fullPath;
    mutable Ref<SceneObject> loadedAsset;
    mutable std::shared_ptr<const std::string> loadedWWW;
};

template <>
struct Value<AssetLink> : PlainValue<AssetLink> {
    static void Read(AssetLink& value, const Json& json, Reader& reader);
    static Json Write(const AssetLink& value) { return value.Id(); }
};

// Finds the path of a linked asset.
namespace GUIDMapper {
std::string GUIDToAssetPath(const std::string& guid);  // logs a message and returns "" if there is none
void Parse();                                          // reads the table once; ignores a damaged one
}  // namespace GUIDMapper

// An entry in a table that has a blueprint for each type.
class AssetLinkTypeBinding {
public:
    AssetLinkTypeBinding() = default;
    explicit AssetLinkTypeBinding(AssetLink blueprint) : blueprint(std::move(blueprint)) {}
    RECORD(AssetLinkTypeBinding, blueprint)
    const AssetLink& Blueprint() const { return blueprint; }

private:
    AssetLink blueprint;
};
