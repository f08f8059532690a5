#pragma once
// Textures for sprites. A TextureProvider loads a texture by its path. The render components (tm...Render)
// share one material for each combination of texture atlases; tmBatchRender also unloads meshes that nothing
// shows any more.

#include <map>
#include <set>

#include "dormant/CallbackCache.h"
#include "dormant/SceneObjectExtensions.h"
#include "dormant/sprites/Mesh.h"
#include "utils/SingletonSceneBehaviour.h"

ENUM(TextureState, NotLoaded = 0, Loading = 1, Loaded = 2)
ENUM(TextureDataSource, WWW = 1, Resources = 2, StreamingAssets = 3)
ENUM(TextureFormat, Alpha8 = 1, RGB24 = 3, RGBA32 = 4, ARGB32 = 5, RGB565 = 7)

// Reads PNG files.
class TextureHelper : public SingletonSceneBehaviour<TextureHelper> {
public:
    FIELDS(TextureHelper, SingletonSceneBehaviour<TextureHelper>)
    using Callback = std::function<void(const TextureRef&)>;

    // Premultiplies alpha for RGBA32 and ARGB32. If the file can't be read, logs an error and returns null.
    static TextureRef LoadImageToTexture(const std::string& path, bool mipMaps = false,
                                         TextureFormat format = TextureFormat::RGBA32);
    // Calls back before it returns, and returns an empty key.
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

    TextureRef Load();                  // returns when it is loaded; cancels LoadAsync
    void LoadAsync(Callback callback);  // if it is loading already, `callback` is never called
    void StopLoading();
    void UnloadTexture();

protected:
    virtual TextureRef Read() const = 0;
    virtual bool IsTextureValid() const { return true; }
    virtual void StartLoading() = 0;  // must lead to a call of Complete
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

// Loads a PNG file from assets/. Its url has no extension: "icon". LoadAsync calls back in the next frame.
class TextureProviderResources : public TextureProvider {
    using TextureProvider::TextureProvider;
    TextureRef Read() const override;
    void StartLoading() override;
    void CancelLoading() override { AsyncOperationExtension::StopTimedTask(task); }
    AsyncOperationExtension::TimedTask task;
};

// Loads a PNG file from anywhere; its url is the path.
class TextureProviderStream : public TextureProvider {
    using TextureProvider::TextureProvider;
    TextureRef Read() const override;
    bool IsTextureValid() const override { return bool(texture); }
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

// Marks a mesh that could be merged with others into one draw call, and reports its changes. Nothing merges
// these meshes yet: the engine combines everything that a frame draws anyway.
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

// A texture atlas in one resolution. Example path: settings/atlases/Village@2x.json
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
// Returns the shared material with this key. If there is none yet, copies `source`, gives the copy the
// textures of the atlases, and returns true as the second value.
std::pair<Ref<Material>, bool> GetSharedMaterial(const Material& source, const tmCollection& main,
                                                 const tmCollection& lightmap, const std::string& key);
}  // namespace tmManager

// Gives the mesh on its object a shared material, which shows a region of a texture atlas.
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
