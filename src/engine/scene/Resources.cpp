/*
 * Reads content files below the root folder, turns links to objects into references, and caches
 * the settings assets made from JSON. Settings goes through SettingsStore::Load, which reads a
 * file at the first request and keeps the outcome, even a failure, until Clear. Problems in
 * settings go to Reader as complaints, so that CheckAll can return their number, while Text and
 * ReadJson write to the log. SetRoot should come before the first read, because it doesn't empty
 * the caches.
 */
#include "engine/scene/Resources.h"

#include <filesystem>
#include <fstream>
#include <iterator>

#include "engine/scene/Blueprints.h"
#include "engine/scene/Layers.h"

namespace {

struct StoredSettings {
    std::unique_ptr<SettingsAsset> asset;  // null: could not be read
    // The class that was really created, which may differ from the one a caller asks for. Set only
    // together with the asset.
    const ClassInfo* type = nullptr;
};

std::string root = "assets";

auto& SettingsCache() {
    static auto* stored = new std::map<std::string, StoredSettings, std::less<>>;  // outlives static objects
    return *stored;
}

long complaintsBefore = 0;  // number of complaints before the last Clear()

}  // namespace

// --------------------------------------------------------------------------------------------------- links

std::string ReadLink(const Json& json, Reader& reader) {
    std::string link;
    Value<std::string>::Read(link, json, reader);
    return link;
}

void ComplainOfLink(const std::string& link, Reader& reader) {
    reader.Complain("\"" + link + "\" doesn't exist or has another type");
}

// An empty link leaves the reference as it is, without a complaint. Otherwise the link must lead
// to an object and type.link must accept it.
void ReadObjectLink(void* ref, const ValueType& type, const Json& json, Reader& reader) {
    const std::string link = ReadLink(json, reader);
    if (link.empty()) return;
    Ref<SceneObject> object = reader.ResolveLink(link);
    if (!object || !type.link(ref, 0, *object)) ComplainOfLink(link, reader);
}

Json WriteLink(const Referable* target) {
    if (!target) return nullptr;
    if (auto asset = dynamic_cast<const SettingsAsset*>(target)) return asset->Path();
    if (auto object = dynamic_cast<const SceneObject*>(target)) return object->Name();
    if (auto component = dynamic_cast<const Component*>(target)) return component->Name();
    // Targets of other types have no name to write, but the result still differs from that of a
    // null reference.
    return true;
}

// --------------------------------------------------------------------------------------------------- files

void Resources::SetRoot(const std::string& assetsFolder) {
    root = assetsFolder;
}

const std::string& Resources::Root() {
    return root;
}

std::string Resources::PathOf(std::string_view relative) {
    return root + "/" + std::string(relative);
}

bool Resources::Exists(std::string_view relative) {
    std::error_code error;
    return std::filesystem::is_regular_file(PathOf(relative), error);
}

std::string Resources::Text(std::string_view relative) {
    if (Exists(relative)) {  // an ifstream can open a folder, too
        // Opened at its end, so that tellg gives the size; the read then starts again from 0. An
        // empty file is read successfully and gives an empty text without an error in the log.
        std::ifstream file(PathOf(relative), std::ios::binary | std::ios::ate);
        std::string text(file ? std::size_t(file.tellg()) : 0, '\0');
        if (file.seekg(0).read(text.data(), std::streamsize(text.size()))) return text;
    }
    Log::WriteOnce(Log::Level::Error, Format("{} is missing or can't be read", PathOf(relative)));
    return "";
}

Json Resources::ReadJson(std::string_view relative) {
    std::string text = Text(relative), error;
    if (text.empty()) return {};
    Json json = ParseJson(text, &error);
    if (!error.empty()) Log::WriteOnce(Log::Level::Error, Format("{}: {}", PathOf(relative), error));
    return json;
}

std::vector<std::string> Resources::List(std::string_view folder, std::string_view extension) {
    std::vector<std::string> files;
    std::error_code error;
    // The error code replaces exceptions: a folder that doesn't exist gives an empty list.
    for (std::filesystem::recursive_directory_iterator at(PathOf(folder), error), end; !error && at != end;
         at.increment(error))
        if (at->is_regular_file(error) && at->path().string().ends_with(extension))
            files.push_back(at->path().lexically_relative(root).generic_string());
    // The order in which a folder is listed isn't specified, so sorting makes the result the same
    // everywhere.
    std::sort(files.begin(), files.end());
    return files;
}

// Sets the loader during static initialisation. The file is read when the loader is called, so
// SetRoot can still take effect before that.
[[maybe_unused]] static const bool isInkLoaderSet = [] {
    Color::loadNamed = [] {
        const Json inks = Resources::ReadJson("ui/inks.json");
        for (const auto& [name, hex] : inks.items())
            if (hex.is_string()) Color::SetNamed(name, Color::FromHex(hex.get<std::string>()));
    };
    return true;
}();

// Unlike ReadJson, reports a failure as a complaint, which CheckAll counts.
Json ReadContent(const std::string& file) {
    std::string error = "the file is missing";
    Json json = Resources::Exists(file) ? ParseJson(Resources::Text(file), &error) : Json();
    if (json.is_null())
        Reader(Resources::PathOf(file)).Complain(error.empty() ? "the file contains only null" : error);
    return json;
}

// ------------------------------------------------------------------------------------------------ settings

class SettingsStore {
public:
    static StoredSettings& Load(std::string_view path, const ClassInfo* type) {
        auto found = SettingsCache().find(path);
        if (found != SettingsCache().end()) return found->second;
        // The entry exists before anything is read, so a failure leaves a null asset behind and
        // isn't read or reported again. The reference stays valid when other settings are added,
        // as a map doesn't move its elements.
        StoredSettings& stored = SettingsCache()[std::string(path)];

        std::string file = "settings/" + std::string(path) + ".json";
        Json json = ReadContent(file);
        if (json.is_null()) return stored;
        ContentReader reader(Resources::PathOf(file));
        if (!json.is_object()) {
            reader.Complain("expected an object with the fields of the settings");
            return stored;
        }
        if (json.contains("class")) {
            Reader::PathScope inside(reader, "class");
            std::string name;
            Value<std::string>::Read(name, json["class"], reader);
            // Replaces the type that the caller passed. If the name is unknown, there is no return
            // to that type and the asset stays null.
            type = ClassInfo::Find(name);
            // Removed so that ReadFields doesn't take it for a field.
            json.erase("class");
            if (!type) reader.Complain("there is no class \"" + name + "\"");
        }
        if (!type) return stored;
        Referable* made = type->create ? type->create() : nullptr;
        stored.asset.reset(dynamic_cast<SettingsAsset*>(made));
        if (!stored.asset) {
            // The asset didn't take ownership, because the cast failed, so the object has to be
            // deleted here.
            delete made;
            reader.Complain(type->name + " isn't a class of settings: \"class\" must name one");
            return stored;
        }
        stored.type = type;
        stored.asset->path = path;
        // For "a/b" this gives "b". Without a slash, rfind returns npos, npos + 1 is 0, and the
        // whole path is the name.
        stored.asset->name = path.substr(path.rfind('/') + 1);
        reader.ReadFields(*type, *stored.asset, json);
        return stored;
    }
};

Ref<SettingsAsset> Resources::Settings(std::string_view path, const ClassInfo& type) {
    StoredSettings& stored = SettingsStore::Load(path, &type);
    if (!stored.asset) return {};
    // Checked at every call, because the cached asset may have been loaded for another type. A
    // base class of the stored type is accepted.
    if (stored.type->IsA(type)) return stored.asset.get();
    Log::WriteOnce(Log::Level::Error,
                   Format("settings/{}.json is a {}, not a {}", path, stored.type->name, type.name));
    return {};
}

// --------------------------------------------------------------------------------------------------- check

static std::vector<std::string> NamesIn(const std::string& folder) {
    std::vector<std::string> names;
    // Cuts off the folder, its slash and ".json". For "settings/PhysicsLayers.json" that is
    // substr(9, 27 - 8 - 6), the 13 characters of "PhysicsLayers".
    for (const std::string& file : Resources::List(folder, ".json"))
        names.push_back(file.substr(folder.size() + 1, file.size() - folder.size() - 6));
    return names;
}

// Loads the content just for the complaints this causes. What is already cached isn't read again,
// but its complaints since the last Clear are included.
int Resources::CheckAll() {
    for (const std::string& name : NamesIn("blueprints")) Blueprint(name);
    for (const std::string& name : NamesIn("ui/layouts")) Blueprint("ui/" + name);
    for (const std::string& name : NamesIn("settings")) {
        // A file without "class" is named after its type. If there is no such type, it is a plain table, such
        // as PhysicsLayers.json.
        const ClassInfo* type = ClassInfo::Find(name);
        Json json = type ? Json() : ReadContent("settings/" + name + ".json");
        // For a plain table, the check ends with ReadContent. With "class", Load gets a null type
        // and takes it from the file.
        if (type || (json.is_object() && json.contains("class"))) SettingsStore::Load(name, type);
    }
    return int(Reader::AllComplaints() - complaintsBefore);
}

// Destroys the cached settings assets and starts a new count of complaints, so CheckAll reads the
// settings afresh.
void Resources::Clear() {
    SettingsCache().clear();
    Layers::Clear();
    Blueprints::Clear();
    complaintsBefore = Reader::AllComplaints();
}
