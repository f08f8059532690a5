/*
 * Turns the ID in a link into a path, and the path into a shared blueprint or the content of a
 * file. The getters go through Load, which asks ResourcePath first and StreamingAssetPath second;
 * both cut their part out of FullPath. FullPath in turn uses the ID itself if it is already a
 * path, and otherwise asks GUIDMapper. Results are kept in mutable members, so that even a const
 * link fills itself on first use.
 */
#include "utils/AssetLink.h"

#include "engine/host/Files.h"
#include "utils/CustomDebug.h"
#include "utils/PathUtils.h"

// --------------------------------------------------------------------------------------------------- table

static Dictionary<std::string, std::string>& GuidMap() {
    static Dictionary<std::string, std::string> map;
    return map;
}

void GUIDMapper::Parse() {
    static std::string parsed;  // the assets folder whose table was read last
    // The new root is stored before anything is read, so a missing or damaged table isn't tried
    // again until the assets folder changes.
    if (std::exchange(parsed, Resources::Root()) == Resources::Root()) return;
    GuidMap().Clear();
    if (!Resources::Exists("guids")) return;  // most content names its assets by their paths
    Reader reader(Resources::PathOf("guids"));
    // Read into a separate map first: after a complaint the shared map stays empty instead of half
    // filled.
    Dictionary<std::string, std::string> read;
    Value<Dictionary<std::string, std::string>>::Read(read, Resources::ReadJson("guids"), reader);
    if (!reader.Complaints()) GuidMap() = std::move(read);
}

// Effects and layouts are blueprints, but have no file in assets/blueprints.
static bool IsBlueprint(const std::string& path) {
    return path.starts_with("effects/") || path.starts_with("ui/") ||
           Resources::Exists("blueprints/" + path + ".json");
}

std::string GUIDMapper::GUIDToAssetPath(const std::string& guid) {
    Parse();
    // The table wins over a blueprint of the same name. Without an entry, "weapons/Brick" becomes
    // "Resources/weapons/Brick.json", the form that the table uses too.
    if (const std::string* path = GuidMap().Find(guid)) return *path;
    if (IsBlueprint(guid)) return std::string(AssetLink::RESOURCE_FOLDER) + guid + ".json";
    CustomDebug::Log("GUIDMapper.Log can't find path for Guid : " + guid);
    return "";
}

// ---------------------------------------------------------------------------------------------------- link

static std::string PartAfter(const std::string& path, std::string_view folder) {
    // The folder may stand anywhere in the path: "Assets/Resources/weapons/Brick.json" also gives
    // "weapons/Brick.json". The result is empty if the folder is missing or nothing follows it.
    const std::size_t at = path.find(folder);
    return at == path.npos ? "" : path.substr(at + folder.size());
}

const std::string& AssetLink::FullPath() const {
    // Only a path that was found is kept. After a failed lookup fullPath is still empty, so the
    // next call searches and logs again.
    if (!fullPath.empty() || IsEmpty()) return fullPath;
    const bool isPath = !PartAfter(assetGUID, RESOURCE_FOLDER).empty() ||
                        !PartAfter(assetGUID, STREAMING_ASSETS_FOLDER).empty();
    return fullPath = isPath ? assetGUID : GUIDMapper::GUIDToAssetPath(assetGUID);
}

std::string AssetLink::Name() const {
    const std::string path = PathUtils::RemovePathExtension(FullPath());
    // Without a slash, rfind returns npos, and npos + 1 is 0: the whole path is the name.
    return path.substr(path.rfind('/') + 1);
}

std::string AssetLink::ResourcePath() const {
    return PathUtils::RemovePathExtension(PartAfter(FullPath(), RESOURCE_FOLDER));
}

std::string AssetLink::StreamingAssetPath() const {
    const std::string file = PartAfter(FullPath(), STREAMING_ASSETS_FOLDER);
    return file.empty() ? "" : PathUtils::AppendPathComponent(PathUtils::GetDataRoot(), file);
}

std::string AssetLink::CachedWWWStreamingAssetPath() const {
    const std::string path = StreamingAssetPath();
    return path.empty() ? "" : PathUtils::AppendWwwJarPrefix(PathUtils::AppendWwwFilePrefix(path));
}

void AssetLink::Load() const {
    // While both results are null, each call tries to load again.
    if (IsLoaded()) return;
    if (std::string path = ResourcePath(); !path.empty()) {
        loadedAsset = Resources::Blueprint(path);
    } else if (std::string file = StreamingAssetPath(); !file.empty()) {
        if (std::optional<std::string> content = Files::Read(file))
            loadedWWW = std::make_shared<const std::string>(std::move(*content));
        else
            CustomDebug::LogError("AssetLink Error WWW :: " + file + " can't be read");
    }
}

void AssetLink::LoadAsync(const std::function<void()>& callback) const {
    Load();
    if (callback) callback();
}

bool AssetLink::Unload() {
    // Must be noted before the pointers are reset. Callers that still hold the pointer from GetWWW
    // keep the content alive.
    const bool isFreed = bool(loadedWWW);
    loadedAsset = nullptr;
    loadedWWW = nullptr;
    return isFreed;
}

Ref<SceneObject> AssetLink::GetAsset() const {
    Load();
    return loadedAsset;
}

Ref<SceneObject> AssetLink::GetInstance() const {
    Ref<SceneObject> asset = GetAsset();
    return asset ? Scene::Instantiate(asset) : nullptr;
}

std::shared_ptr<const std::string> AssetLink::GetWWW() const {
    Load();
    return loadedWWW;
}

void Value<AssetLink>::Read(AssetLink& value, const Json& json, Reader& reader) {
    // Also drops the path and asset cached for the previous ID, which would otherwise outlive it.
    value = {};
    if (json.is_null()) return;
    if (!json.is_string()) return reader.Complain("expected the path of a blueprint");
    value.assetGUID = json.get<std::string>();
    // "@effects/Hit" becomes "effects/Hit". This has to happen before the check below, which looks
    // up the ID and caches its path.
    if (value.assetGUID.starts_with("@")) value.assetGUID.erase(0, 1);
    if (!value.IsEmpty() && !value.IsAssetExists())
        reader.Complain("there is no blueprint \"" + value.assetGUID + "\"");
}
