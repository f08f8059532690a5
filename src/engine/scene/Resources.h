#pragma once
// Access to the files in assets/: blueprints, settings, texts. Blueprints and settings are loaded on first
// use and then shared. A missing or damaged file is logged once and gives an empty result.

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Scene.h"

// Base class of settings, which are read from assets/settings/. If a type has only one file, that is named
// after the type.
class SettingsAsset : public Referable {
public:
    static void Describe(Class<SettingsAsset>&) {}
    const std::string& Name() const { return name; }  // "5.8_1"
    const std::string& Path() const { return path; }  // "levels/5.8_1"

private:
    friend class SettingsStore;
    std::string name, path;
};

namespace Resources {

void SetRoot(const std::string& assetsFolder);
const std::string& Root();
std::string PathOf(std::string_view relative);  // path on the disk

bool Exists(std::string_view relative);       // relative to assets/, such as "texts/English.csv"
std::string Text(std::string_view relative);  // the whole file; if it is missing, logs that and returns ""
Json ReadJson(std::string_view relative);     // if the file is missing or damaged, logs that and returns null
// The paths of all files in a folder and its subfolders, sorted. They are relative to assets/, too.
std::vector<std::string> List(std::string_view folder, std::string_view extension = "");

// Loads assets/blueprints/PATH.json. Its format is described in assets/README.md.
Ref<SceneObject> Blueprint(std::string_view path);
template <class T>
Ref<T> Blueprint(std::string_view path) {
    Ref<SceneObject> object = Blueprint(path);
    return object ? object->Get<T>() : Ref<T>();
}
// A blueprint from JSON, for tests and generated content.
Ref<SceneObject> MakeBlueprint(const Json& json, const std::string& nameForMessages = "json");
// An empty blueprint to be built by code. Objects and components that are added to it never wake.
Ref<SceneObject> NewBlueprint(std::string name);
// Sets the function that loads layouts, for links such as "@ui/NAME".
void SetLayoutLoader(std::function<Ref<SceneObject>(const std::string& name)> loader);

// Loads assets/settings/PATH.json. Its "class" names the type; without it, the file is read as `type` or T.
Ref<SettingsAsset> Settings(std::string_view path, const ClassInfo& type);
template <class T>
Ref<T> Settings(std::string_view path) {
    return Settings(path, ClassOf<T>()).template As<T>();
}
template <class T>
Ref<T> Settings() {
    return Settings<T>(ClassOf<T>().name);
}

// Loads all blueprints, layouts and settings. Returns the number of complaints.
int CheckAll();
void Clear();  // unloads everything; references become empty

}  // namespace Resources

// Links in content. An object or component: by name or path inside the same blueprint, or "@path" for another
// blueprint. A settings asset: by its path.
std::string ReadLink(const Json& json, Reader& reader);  // returns "" for null, and after reporting an error
void ComplainOfLink(const std::string& link, Reader& reader);
void ReadObjectLink(void* ref, const ValueType& type, const Json& json, Reader& reader);
Json WriteLink(const Referable* target);
template <class T>
struct Value<Ref<T>> {
    static void Read(Ref<T>& value, const Json& json, Reader& reader) {
        value = nullptr;
        if constexpr (std::is_base_of_v<SettingsAsset, T>) {
            const std::string link = ReadLink(json, reader);
            if (!link.empty() && !(value = Resources::Settings<T>(link))) ComplainOfLink(link, reader);
        } else {
            ReadObjectLink(&value, TypeOf<Ref<T>>(), json, reader);
        }
    }
    static Json Write(const Ref<T>& value) {
        if constexpr (std::is_base_of_v<Referable, T>)
            return WriteLink(value.Get());
        else
            return value ? Json(true) : Json();
    }
    static void Copy(Ref<T>& to, const Ref<T>& from, const CopyMap& copies) {
        to = from;
        if constexpr (!std::is_base_of_v<SettingsAsset, T>)
            if (from)
                if (Referable* copy = copies.Find(dynamic_cast<const Referable*>(from.Get())))
                    to = Ref<T>(dynamic_cast<T*>(copy));
    }
    static bool Link(Ref<T>& value, int, SceneObject& element)
    requires(!std::is_base_of_v<SettingsAsset, T>)
    {
        if constexpr (std::is_same_v<T, SceneObject>)
            value = &element;
        else
            value = element.Get<T>();
        return bool(value);
    }
};
