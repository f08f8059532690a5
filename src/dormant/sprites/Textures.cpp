/*
 * Reads PNG files into textures, tracks the loading state of the providers, and hands out
 * materials that render components share. A provider either reads at once in Load, or goes from
 * LoadAsync through StartLoading to Complete, which stores the texture and runs the callbacks.
 * Render components only set bits in modifiedFlag when something changes; the next OnFrame sees
 * them and calls Rebuild, which puts a material from the shared cache on the renderer. While a
 * component uses an atlas it is listed in that atlas's renderRefs as a plain pointer, so it has to
 * leave before it is destroyed.
 */
#include "dormant/sprites/Textures.h"

#include <png.h>

#include "dormant/sprites/ScreenDimensions.h"
#include "engine/host/Files.h"
#include "utils/CustomDebug.h"

REGISTER(TextureHelper)
REGISTER(tmBatchObject)
REGISTER(tmTextureCollectionPlatform)
DEFINE_FIELDS(tmTextureRenderBase)
REGISTER(tmTextureRender)
REGISTER(tmBatchRender)
REGISTER(tmParticleSystemRender)

// ----------------------------------------------------------------------------------------------- image files

static std::string ReadPng(const std::string& file, Texture2D& texture) {  // returns the error, or ""
    if (!Files::Exists(file)) return "there is no such file";
    const auto content = Files::Read(file);
    if (!content) return "it can't be read";
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (png_image_begin_read_from_memory(&image, content->data(), content->size())) {
        constexpr std::uint64_t MAX_BYTES = 1 << 26;  // a damaged header may claim any size
        image.format = PNG_FORMAT_RGBA;
        // The product is taken in 64 bits, so that large sizes can't wrap around and pass. 4096 x
        // 4096 x 4 is exactly 1 << 26 and is still accepted.
        if (std::uint64_t(image.width) * image.height * 4 > MAX_BYTES) {
            // png_image_finish_read would release libpng's state, but this path returns before it.
            png_image_free(&image);
            return "it is too large";
        }
        texture.width = int(image.width), texture.height = int(image.height);
        texture.pixels.resize(PNG_IMAGE_SIZE(image));
        // The result needs no check here: a failure is recorded in `image`, where PNG_IMAGE_FAILED
        // finds it below. Mere warnings don't count as failures.
        png_image_finish_read(&image, nullptr, texture.pixels.data(), 0, nullptr);
    }
    return PNG_IMAGE_FAILED(image) ? image.message : "";
}

TextureRef TextureHelper::LoadImageToTexture(const std::string& path, bool, TextureFormat format) {
    TextureRef texture = std::make_shared<Texture2D>();
    const std::string wrong = ReadPng(Replaced(path, "file://", ""), *texture);
    if (!wrong.empty()) {
        CustomDebug::LogError("File <" + path + "> load error :: " + wrong);
        return {};
    }
    // ReadPng delivers RGBA bytes whatever the format, so alpha is at i + 3. A channel of 200 with
    // alpha 128 becomes 200 * 128 / 255 = 100. Other formats keep their colours unmultiplied.
    if (format == TextureFormat::RGBA32 || format == TextureFormat::ARGB32)
        for (std::size_t i = 0; i < texture->pixels.size(); i += 4)
            for (std::size_t channel = i; channel < i + 3; ++channel)
                texture->pixels[channel] =
                    std::uint8_t(texture->pixels[channel] * texture->pixels[i + 3] / 255);
    return texture;
}
std::string TextureHelper::LoadImageToTextureAsync(const std::string& path, const Callback& callback,
                                                   bool mipMaps, TextureFormat format) {
    callback(LoadImageToTexture(path, mipMaps, format));
    return "";
}
int TextureHelper::TextureFormatToInternal(TextureFormat format) {
    return format == TextureFormat::Alpha8 ? 16 : format == TextureFormat::RGB565 ? 8 : 0;
}

// ------------------------------------------------------------------------------------------------- providers

TextureRef TextureProvider::Load() {
    StopLoading();
    // A null texture from a failed read also counts as loaded. TextureProviderResources then keeps
    // returning null until UnloadTexture, while TextureProviderStream reads the file again,
    // because its IsTextureValid rejects null.
    if (IsLoaded() && IsTextureValid()) return texture;
    texture = Read();
    state = TextureState::Loaded;
    return texture;
}

void TextureProvider::LoadAsync(Callback callback) {
    if (IsLoaded()) return callback(texture);
    if (InProgress()) return;
    // The state and the callback must be in place before StartLoading: TextureProviderStream calls
    // Complete from inside it, and Complete ignores results unless the state is Loading.
    state = TextureState::Loading;
    callbacks.AddCallback(url, std::move(callback));
    StartLoading();
}

void TextureProvider::Complete(const TextureRef& loaded) {
    // Drops a result that arrives after StopLoading or Load has ended the asynchronous request.
    if (!InProgress()) return;
    texture = loaded;
    // Set before the callbacks run, so that a callback which calls Load gets this texture instead
    // of cancelling the request and reading again.
    state = TextureState::Loaded;
    if (!callbacks.Call(url, texture)) UnloadTexture();
}

void TextureProvider::StopLoading() {
    if (!InProgress()) return;
    CancelLoading();
    callbacks.RemoveAll(url);
    state = TextureState::NotLoaded;
}
// Drops only the provider's own reference; others who hold the TextureRef keep the texture.
void TextureProvider::UnloadTexture() {
    StopLoading();
    texture = nullptr;
    state = TextureState::NotLoaded;
}

TextureRef TextureProviderResources::Read() const {
    const std::string file = url + ".png";
    // A missing resource gives null without a logged error, unlike a missing file in
    // TextureProviderStream.
    return Resources::Exists(file)
               ? TextureHelper::LoadImageToTexture(Resources::PathOf(file), mipMaps, format)
               : nullptr;
}
void TextureProviderResources::StartLoading() {
    const auto nextFrame = []() -> Routine { co_await NextFrame(); };
    task = AsyncOperationExtension::StartTimedTask(nextFrame(), [self = Ref<TextureProviderResources>(this)] {
        // The provider may be gone by the next frame, so the reference is tested before use.
        if (self) self->Complete(self->Read());
    });
}

TextureRef TextureProviderStream::Read() const {
    return TextureHelper::LoadImageToTexture(url, mipMaps, format);
}
void TextureProviderStream::StartLoading() {
    loadingKey = TextureHelper::Instance()->LoadImageToTextureAsync(
        url, [this](const TextureRef& loaded) { Complete(loaded); }, mipMaps, format);
}

// ------------------------------------------------------------------------------------------ shared materials

tmCollection tmManager::PlatformCollection(const std::string& guid) {
    if (guid.empty()) return {};
    // "settings/atlases/Village" becomes "settings/atlases/Village@2x", or "@4x" on a retina
    // screen. CollectionGuid does the reverse by cutting the path at '@'.
    return Resources::Settings<tmTextureCollectionPlatform>(guid +
                                                            (Flat2DSystem::IsRetina() ? "@4x" : "@2x"));
}

std::pair<Ref<Material>, bool> tmManager::GetSharedMaterial(const Material& source, const tmCollection& main,
                                                            const tmCollection& lightmap,
                                                            const std::string& key) {
    // Entries stay until the program ends. `source` matters only for the first call with a key, so
    // the key must contain everything in which two materials may differ.
    static std::map<std::string, std::unique_ptr<Material>> materials;
    std::unique_ptr<Material>& shared = materials[key];
    if (shared) return {shared.get(), false};
    shared = std::make_unique<Material>();
    shared->renderQueue = source.renderQueue;
    shared->color = source.color;
    shared->mainTexture = main ? main->atlas : source.mainTexture;
    shared->lightmap = lightmap ? lightmap->atlas : source.lightmap;
    return {shared.get(), true};
}

void tmTextureRenderBase::OnWake() {
    modifiedFlag = ModifiedFlags::ModifiedMesh | ModifiedFlags::ModifiedMaterial |
                   ModifiedFlags::ModifiedUV1 | ModifiedFlags::ModifiedUV2;
}
Ref<Mesh> tmTextureRenderBase::RenderSharedMesh() const {
    Ref<MeshRenderer> renderer = Get<MeshRenderer>();
    return renderer ? renderer->sharedMesh : nullptr;
}

// Looks the atlas up on first use and keeps it. As long as the lookup gives null, each call tries
// again.
tmCollection tmTextureRenderBase::CollectionOf(tmCollection& kept, const std::string& guid) {
    if (!kept && !guid.empty()) {
        kept = tmManager::PlatformCollection(guid);
        modifiedFlag = modifiedFlag | ModifiedFlags::ModifiedMaterial;
    }
    return kept;
}
void tmTextureRenderBase::Set(tmCollection& kept, std::string& guid, const tmCollection& collection) {
    if (kept == collection) return;
    kept = collection;
    // The guid must follow the collection: if it stayed after a change to null, CollectionOf would
    // bring the old atlas back.
    guid = collection ? collection->CollectionGuid() : "";
    modifiedFlag = modifiedFlag | ModifiedFlags::ModifiedMaterial;
}
void tmTextureRenderBase::SetMainTexCollection(const tmCollection& collection) {
    Set(mainTexCollection, mainTexCollectionGUID, collection);
}
void tmTextureRenderBase::SetLightmapCollection(const tmCollection& collection) {
    Set(lightmapCollection, lightmapCollectionGUID, collection);
}

std::optional<tmTextureDefenition> tmTextureRenderBase::MainTextureDefenition() {
    const tmCollection main = MainTexCollection();
    if (!main || mainTextureID < 0 || mainTextureID >= int(main->textureDefenitions.size())) return {};
    return main->textureDefenitions[std::size_t(mainTextureID)];
}
Rect tmTextureRenderBase::MainTextureRect() {
    const auto found = MainTextureDefenition();
    if (!found) return {{0, 0}, {1, 1}};
    // Offsets add to the centre and the size. A uv with centre 0.25 and size 0.5, and an offset
    // with centre 0.01 and size 0.02, give centre 0.26 and size 0.52, which spans 0 to 0.52.
    return Rect::Around(found->uv.Center() + found->offset.Center(), found->uv.Size() + found->offset.Size());
}

void tmTextureRenderBase::JoinCollections() {
    for (const tmCollection& one : {MainTexCollection(), LightmapCollection()})
        if (one) one->renderRefs.insert(this);
}
void tmTextureRenderBase::LeaveCollections() {
    // Uses the fields, not the getters, so that leaving doesn't load an atlas. Leaving twice, on
    // disable and again on destroy, does no harm.
    for (const tmCollection& one : {mainTexCollection, lightmapCollection})
        if (one) one->renderRefs.erase(this);
}

Ref<Material> tmTextureRenderBase::MaterialInstance() {
    if (!material) return {};
    const tmCollection main = MainTexCollection(), lightmap = LightmapCollection();
    const Rect area = MainTextureRect();
    const auto [shared, isNew] = tmManager::GetSharedMaterial(
        *material, main, lightmap,
        Join({"mat", material->Path(), mainTexCollectionGUID, lightmapCollectionGUID, ToText(RenderQueue()),
              ToText(area.min.x), ToText(area.min.y), ToText(area.Size().x), ToText(area.Size().y)},
             "|"));
    // Region and queue are part of the key, so a material that already exists has the right
    // values. A new one still has the queue of `material`, which RenderQueue() may override.
    if (isNew) {
        shared->title =
            material->Name() + "_" + (main ? main->Name() : "") + (lightmap ? lightmap->Name() : "");
        shared->textureOffset = area.min;
        shared->textureScale = area.Size();
        shared->renderQueue = RenderQueue();
    }
    return shared;
}
void tmTextureRenderBase::Rebuild() {
    if (Ref<MeshRenderer> renderer = Get<MeshRenderer>()) renderer->materials = {MaterialInstance()};
    // Cleared last, because MaterialInstance can set ModifiedMaterial while it looks up an atlas,
    // and that would cause another rebuild in the next frame.
    modifiedFlag = ModifiedFlags::None;
}

// ----------------------------------------------------------------------------------------- render components

Ref<tmBatchObject> tmTextureRender::BatchObject() {
    return SceneObjectExtension::GetRequiredComponent(&Object(), batchObject);
}
void tmTextureRender::OnEnable() {
    JoinCollections();
    modifiedFlag = modifiedFlag | ModifiedFlags::ModifiedMaterial;
}
void tmTextureRender::OnDisable() {
    if (batchObject) batchObject->Unbatch();
    LeaveCollections();
}
void tmTextureRender::Rebuild() {
    // The material comes first, so that listeners of OnRebuild find the new one on the renderer.
    tmTextureRenderBase::Rebuild();
    BatchObject()->Rebuild();
}

void tmBatchRender::OnEnable() {
    retained = RenderSharedMesh();
    // Readable meshes are left out of the counting, so they are neither loaded nor cleared here.
    if (retained && retained->isReadable) retained = nullptr;
    // Only the first user loads the mesh, and only if it has no vertices yet.
    if (retained && ++meshRetainCount[retained.Get()] == 1 && retained->vertices.empty()) retained->Load();
    JoinCollections();
    modifiedFlag = modifiedFlag | ModifiedFlags::ModifiedMaterial;
}
void tmBatchRender::OnDisable() {
    // With two users the count goes 2, 1, 0, and the mesh is cleared at 0. `retained` remembers
    // the mesh counted in OnEnable, even if the renderer shows another one by now.
    if (retained && --meshRetainCount[retained.Get()] == 0) {
        meshRetainCount.erase(retained.Get());
        retained->Clear();
    }
    retained = nullptr;
    LeaveCollections();
}

// Joins on waking rather than on enabling, so a disabled particle system stays listed in its
// atlases until OnDestroy.
void tmParticleSystemRender::OnWake() {
    LeaveCollections();
    JoinCollections();
    tmTextureRenderBase::OnWake();
}
