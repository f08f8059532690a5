#pragma once
// Everything that lies in assets/: blueprints, settings, texts. Loaded on first use and shared from then on.
// A missing or damaged file is logged with its name and place, once, and gives none.

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Scene.h"

// Base of settings assets: data of one type, read from assets/settings/. A type of which there is one lies in
// the file of its own name.
class SettingsAsset : public Referable {
public:
    static void Describe(Class<SettingsAsset>&) {}
    const std::string& Name() const { return name; }  // "Village_1"
    const std::string& Path() const { return path; }  // "levels/Village_1"

private:
    friend class ResourceStore;
    std::string name, path;
};

namespace Resources {

void SetRoot(const std::string& assetsFolder);
const std::string& Root();
std::string PathOf(std::string_view relative);  // on the disk

bool Exists(std::string_view relative);       // "texts/English.csv"
std::string Text(std::string_view relative);  // whole file; empty and logged when missing
Json ReadJson(std::string_view relative);     // null and logged when missing or damaged
// All files in a folder and below it, sorted, as Text() takes them.
std::vector<std::string> List(std::string_view folder, std::string_view extension = "");

// assets/blueprints/PATH.json: the format is in assets/README.md.
Ref<SceneObject> Blueprint(std::string_view path);
template <class T>
Ref<T> Blueprint(std::string_view path) {
    Ref<SceneObject> object = Blueprint(path);
    return object ? object->Get<T>() : Ref<T>();
}
// A blueprint from JSON, for tests and generated content.
Ref<SceneObject> MakeBlueprint(const Json& json, const std::string& nameForMessages = "json");
// An empty one to be built by code: what is created in it or added to it never wakes.
Ref<SceneObject> NewBlueprint(std::string name);
// Where "@ui/NAME" comes from: the canvas sets it.
void SetLayoutLoader(std::function<Ref<SceneObject>(const std::string& name)> loader);

// assets/settings/PATH.json, made as the class that its "class" names (T when it names none).
Ref<SettingsAsset> Settings(std::string_view path, const ClassInfo& type);
template <class T>
Ref<T> Settings(std::string_view path) {
    return Settings(path, ClassOf<T>()).template As<T>();
}
template <class T>
Ref<T> Settings() {
    return Settings<T>(ClassOf<T>().name);
}

// Reads every blueprint, setting and layout there is and answers the number of complaints.
int CheckAll();
void Clear();  // forgets all; references become empty

}  // namespace Resources

// Links in content. An object or component: by name or path inside the same blueprint, or "@path" for another
// blueprint. A settings asset: by its path.
std::string ReadLink(const Json& json, Reader& reader);  // empty for none, also after a complaint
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
