#pragma once
// Pictures of the older kit: providers load one by its path and hand it to everybody who waits; renders share
// one material for each combination of atlases, and unload a mesh when the last of them has gone.

#include <map>
#include <set>

#include "asleep/CallbackCache.h"
#include "asleep/SceneObjectExtensions.h"
#include "asleep/kit/Mesh.h"
#include "utils/SingletonSceneBehaviour.h"

ENUM(TextureState, NotLoaded = 0, Loading = 1, Loaded = 2)
ENUM(TextureDataSource, WWW = 1, Resources = 2, StreamingAssets = 3)
ENUM(TextureFormat, Alpha8 = 1, RGB24 = 3, RGBA32 = 4, ARGB32 = 5, RGB565 = 7)

// Reads PNG files.
class TextureHelper : public SingletonSceneBehaviour<TextureHelper> {
public:
    FIELDS(TextureHelper, SingletonSceneBehaviour<TextureHelper>)
    using Callback = std::function<void(const TextureRef&)>;

    // With alpha multiplied in for the formats that have it. None, and a message, when it can't be read.
    static TextureRef LoadImageToTexture(const std::string& path, bool mipMaps = false,
                                         TextureFormat format = TextureFormat::RGBA32);
    // Calls back at once; the key is empty.
    std::string LoadImageToTextureAsync(const std::string& path, const Callback& callback,
                                        bool mipMaps = false, TextureFormat format = TextureFormat::RGBA32);
    void CancelLoadAsync(const std::string& key) { requests.erase(key); }
    static int TextureFormatToInternal(TextureFormat format);

private:
    std::set<std::string> requests;
};

class TextureProvider : public Referable {
public:
    using Callback = CallbackCache<TextureRef>::Callback;
    explicit TextureProvider(std::string url, TextureFormat format = TextureFormat::RGBA32,
                             bool mipMaps = false)
        : url(std::move(url)), format(format), mipMaps(mipMaps) {}

    bool InProgress() const { return state == TextureState::Loading; }
    bool IsLoaded() const { return state == TextureState::Loaded; }
    const TextureRef& Texture() const { return texture; }

    TextureRef Load();                  // inside this call
    void LoadAsync(Callback callback);  // only the first who asks while it isn't there hears of it
    void StopLoading();
    void UnloadTexture();

protected:
    virtual TextureRef Read() const = 0;
    virtual bool IsStillThere() const { return true; }
    virtual void StartLoading() = 0;  // ends in Complete
    virtual void CancelLoading() = 0;
    void Complete(const TextureRef& loaded);

    std::string url;
    TextureFormat format;
    bool mipMaps;
    TextureRef texture;
    TextureState state = TextureState::NotLoaded;

private:
    CallbackCache<TextureRef> callbacks;
};

// From assets/, without the ending: "icon". Arrives a frame later.
class TextureProviderResources : public TextureProvider {
    using TextureProvider::TextureProvider;
    TextureRef Read() const override;
    void StartLoading() override;
    void CancelLoading() override { AsyncOperationExtension::StopTimedTask(task); }
    AsyncOperationExtension::TimedTask task;
};

// From any file.
class TextureProviderStream : public TextureProvider {
    using TextureProvider::TextureProvider;
    TextureRef Read() const override;
    bool IsStillThere() const override { return bool(texture); }
    void StartLoading() override;
    void CancelLoading() override { TextureHelper::Instance()->CancelLoadAsync(loadingKey); }
    std::string loadingKey;
};

// ------------------------------------------------------------------------------------------ shared materials

ENUM(tmBatchingType, None = 0, Dynamic = 1, Static = 4, Skinning = 8)
FLAGS(ModifiedFlags, None = 0, ModifiedMesh = 1, ModifiedMaterial = 2, ModifiedUV1 = 4, ModifiedUV2 = 8)

namespace tmBatchingManager {
inline constexpr int DYNAMIC_BATCHING_LIMIT = 1024, VERTEX_LIMIT = 65535, VERTEX_PER_FRAME_LIMIT = 1;
}

// Stands for a mesh that is drawn together with others. Nothing is merged here: the engine gathers all that a
// frame draws anyway. It tells whoever merges them some day what has changed.
class tmBatchObject : public Component {
public:
    FIELDS(tmBatchObject, Component, batchingType, isForced)
    tmBatchingType batchingType = tmBatchingType::None;
    bool isForced = false, isBatched = false;
    Event<> OnMeshChanged, OnRebuild;
    void Batch() { isBatched = batchingType != tmBatchingType::None; }
    void Unbatch() { isBatched = false; }
    void MeshChanged() const { OnMeshChanged(); }
    void Rebuild() {
        Unbatch();
        Batch();
        OnRebuild();
    }
};

struct tmTextureDefenition {
    Rect uv, offset;
    RECORD(tmTextureDefenition, uv, offset)
};

class tmTextureRenderBase;

// An atlas in the size for one kind of device: settings/atlases/Village@2x.json.
class tmTextureCollectionPlatform : public SettingsAsset {
public:
    FIELDS(tmTextureCollectionPlatform, SettingsAsset, platform, atlas, textureDefenitions)
    std::string platform, atlas;
    std::vector<tmTextureDefenition> textureDefenitions;
    std::set<const tmTextureRenderBase*> renderRefs;
    int RetainCount() const { return int(renderRefs.size()); }
    std::string CollectionGuid() const { return Path().substr(0, Path().find('@')); }
};
using tmCollection = Ref<tmTextureCollectionPlatform>;

namespace tmManager {
tmCollection PlatformCollection(const std::string& guid);
// The material under the key, or a new copy of the source with the atlases in it; and whether it is new.
std::pair<Ref<Material>, bool> GetSharedMaterial(const Material& source, const tmCollection& main,
                                                 const tmCollection& lightmap, const std::string& key);
}  // namespace tmManager

// Shows the mesh on its object with parts of two atlases.
class tmTextureRenderBase : public Component {
public:
    FIELDS(tmTextureRenderBase, Component, material, mainTexCollectionGUID, mainTextureID,
           lightmapCollectionGUID, lightmapTextureID)
    Ref<Mesh> RenderSharedMesh() const;
    tmCollection MainTexCollection() { return CollectionOf(mainTexCollection, mainTexCollectionGUID); }
    tmCollection LightmapCollection() { return CollectionOf(lightmapCollection, lightmapCollectionGUID); }
    void SetMainTexCollection(const tmCollection& collection);
    void SetLightmapCollection(const tmCollection& collection);
    std::optional<tmTextureDefenition> MainTextureDefenition();
    ModifiedFlags modifiedFlag = ModifiedFlags::None;

    virtual void Rebuild();

    void OnWake() override;
    void OnFrame() override {
        if (modifiedFlag != ModifiedFlags::None) Rebuild();
    }
    void OnDestroy() override { LeaveCollections(); }

protected:
    void JoinCollections();
    void LeaveCollections();
    Ref<Material> MaterialInstance();
    virtual int RenderQueue() const { return material->renderQueue; }
    Rect MainTextureRect();

    Ref<Material> material;
    std::string mainTexCollectionGUID, lightmapCollectionGUID;
    int mainTextureID = 0, lightmapTextureID = 0;

private:
    tmCollection CollectionOf(tmCollection& kept, const std::string& guid);
    void Set(tmCollection& kept, std::string& guid, const tmCollection& collection);
    tmCollection mainTexCollection, lightmapCollection;
};

class tmTextureRender : public tmTextureRenderBase {
public:
    FIELDS(tmTextureRender, tmTextureRenderBase)
    Ref<tmBatchObject> BatchObject();
    void Rebuild() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<tmBatchObject> batchObject;
};

class tmBatchRender : public tmTextureRenderBase {
public:
    FIELDS(tmBatchRender, tmTextureRenderBase)
    static inline std::map<const Mesh*, int> meshRetainCount;
    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<Mesh> retained;
};

class tmParticleSystemRender : public tmTextureRenderBase {
public:
    FIELDS(tmParticleSystemRender, tmTextureRenderBase, useRenderQueue, renderQueue)
    void OnWake() override;

private:
    int RenderQueue() const override { return useRenderQueue ? renderQueue : material->renderQueue; }
    bool useRenderQueue = false;
    int renderQueue = Material::GEOMETRY;
};
