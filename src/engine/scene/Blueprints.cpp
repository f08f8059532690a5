/*
 * Turns JSON into blueprint objects and keeps them in one store until Clear. A path that isn't
 * stored yet is read from its file and given to a Builder, which creates the objects and
 * components, following copies into other files, and fills in the component fields afterwards.
 * While fields are read, a link that starts with @ can request a further blueprint, so loading can
 * nest. The store therefore has to keep its entries in place while it grows.
 */
#include "engine/scene/Blueprints.h"

#include "engine/scene/Keeper.h"
#include "engine/scene/Layers.h"

namespace {

struct Store {
    std::map<std::string, std::unique_ptr<SceneObject>, std::less<>> blueprints;  // null: could not be read
    // Builders hold pointers into these values. Adding to a std::map doesn't move its entries, so
    // they stay valid while nested loads add more files.
    std::map<std::string, Json, std::less<>> files;
    std::vector<std::unique_ptr<SceneObject>> others;  // made from JSON or by code
    std::function<Ref<SceneObject>(const std::string& name)> layouts;
};

Store& TheStore() {
    static auto* store = new Store;  // outlives every static object
    return *store;
}

std::string FileOf(std::string_view path) {
    return Resources::PathOf("blueprints/" + std::string(path) + ".json");
}

// The JSON of a blueprint, read once. Null if the file is missing or damaged.
const Json& FileContent(std::string_view path) {
    auto& files = TheStore().files;
    auto found = files.find(path);
    if (found != files.end()) return found->second;
    Json json;
    std::string file = "blueprints/" + std::string(path) + ".json";
    if (path.starts_with("effects/") && !Resources::Exists(file)) {
        // An effect needs no file of its own: "effects/Hit" is blueprints/Effect.json with the effect "Hit".
        Json effect = {{"component", "ParticleEffect"}, {"effect", path.substr(path.find('/') + 1)}};
        json = {{"copy", "Effect"}, {"components", Json::array({effect})}};
    } else {
        json = ReadContent(file);
    }
    // A null is stored too, so a missing file isn't looked for again until Clear.
    return files.emplace(path, std::move(json)).first->second;
}

// Builds a blueprint in two passes: first all objects and components, then their fields. So links find their
// target wherever it is, even if two blueprints link to each other.
class Builder {
public:
    // `path`: the path of the blueprint itself, if it has one, so that a blueprint that copies itself is
    // reported.
    explicit Builder(std::string_view path = "") : copying{std::string(path)} {}
    // Can run inside itself, through CopyFrom, with the same object as `top`. The component fields
    // are still unread afterwards.
    void Build(SceneObject& top, const Json& json, const std::string& file) {
        ContentReader& reader = ReaderFor(file, top, json);
        ApplyJson(top, json, reader);
    }
    // Call it once, after the outermost Build.
    void ReadFields();

private:
    // The part of a component's fields that comes from one file.
    struct Members {
        // Points into the JSON given to Build, which must therefore live until ReadFields is done.
        const Json* json;
        ContentReader* reader;
    };

    ContentReader& ReaderFor(const std::string& file, SceneObject& top, const Json& json);
    void ApplyJson(SceneObject& object, const Json& json, ContentReader& reader);
    void CopyFrom(SceneObject& object, const Json& link, ContentReader& reader);
    void AddComponents(SceneObject& object, const Json& list, ContentReader& reader);
    void AddChildren(SceneObject& object, const Json& list, ContentReader& reader);

    // Held by pointer, because `components` refers to the readers while this list grows.
    std::vector<std::unique_ptr<ContentReader>> readers;  // one for each time that a file is used
    std::vector<std::string> copying;                     // paths of the files being copied, to detect cycles
    // The members of a component are in the order of the files: the copied one first, the one that
    // copies it after. ReadFields relies on this.
    std::vector<std::pair<Ref<Component>, std::vector<Members>>> components;
};

// Links in a copied file start from the object it is copied into. `topName` keeps the name that
// the file gives itself: if "Boss" copies a file that is named "Enemy", a link to "Enemy" in that
// file still finds the top.
ContentReader& Builder::ReaderFor(const std::string& file, SceneObject& top, const Json& json) {
    auto reader = std::make_unique<ContentReader>(file);
    reader->top = &top;
    if (json.is_object() && json.contains("name") && json["name"].is_string())
        reader->topName = json["name"].get<std::string>();
    readers.push_back(std::move(reader));
    return *readers.back();
}

bool IsRemoved(const Json& json) {
    return json.contains("remove") && json["remove"] == true;
}

template <class T>
void ReadMember(T& value, const std::string& name, const Json& json, Reader& reader) {
    Reader::PathScope inside(reader, name);
    Value<T>::Read(value, json, reader);
}

void Builder::ApplyJson(SceneObject& object, const Json& json, ContentReader& reader) {
    if (!json.is_object()) return reader.Complain("expected an object with name, components and children");
    // Comes before the loop, wherever "copy" stands in the JSON, so that the object's own members
    // replace the copied ones. Members that aren't given leave the copied values alone.
    if (json.contains("copy")) CopyFrom(object, json["copy"], reader);
    for (const auto& [member, value] : json.items()) {
        // The type of the argument decides how the value is read, and the argument itself is the
        // result if the reader leaves it unchanged.
        const auto read = [&]<class T>(T fallback) {
            ReadMember(fallback, member, value, reader);
            return fallback;
        };
        if (member == "name") {
            object.SetName(read(std::string()));
        } else if (member == "tag") {
            object.SetTag(read(std::string()));
        } else if (member == "layer") {
            const std::string layer = read(std::string());
            Reader::PathScope inside(reader, member);
            if (const int number = Layers::Find(layer); number >= 0)
                object.SetLayer(number);
            else
                reader.Complain("there is no physics layer \"" + layer + "\"");
        } else if (member == "active") {
            object.SetActive(read(true));
        } else if (member == "position") {
            object.SetLocalPosition(read(Vector3(0)));
        } else if (member == "scale") {
            object.SetLocalScale(read(Vector3(1)));
        } else if (member == "angle") {
            object.SetLocalAngle(read(0.f));
        } else if (member == "rotation") {
            object.SetLocalEuler(read(Vector3(0)));
        } else if (member == "components") {
            AddComponents(object, value, reader);
        } else if (member == "children") {
            // "copy" is done by now, and "remove" is handled by AddChildren before it gets here.
            AddChildren(object, value, reader);
        } else if (member != "copy" && member != "remove") {
            reader.Complain("unknown member \"" + member + "\"");
        }
    }
}

void Builder::CopyFrom(SceneObject& object, const Json& link, ContentReader& reader) {
    Reader::PathScope inside(reader, "copy");
    if (!link.is_string()) return reader.Complain("expected the name of a blueprint");
    std::string path = link.get<std::string>();
    if (path.starts_with('@')) path.erase(0, 1);
    // `copying` holds the whole chain of files in progress. If A copies B and a child in B copies
    // A, the chain is A, B, and A is found in it. Without this test the recursion wouldn't end.
    if (std::find(copying.begin(), copying.end(), path) != copying.end())
        return reader.Complain("\"" + path + "\" would copy itself");
    const Json& json = FileContent(path);
    if (json.is_null()) return reader.Complain("the blueprint \"" + path + "\" is missing or damaged");
    copying.push_back(path);
    Build(object, json, FileOf(path));
    // Removed again once it is built, so two siblings can copy the same blueprint.
    copying.pop_back();
}

void Builder::AddComponents(SceneObject& object, const Json& list, ContentReader& reader) {
    Reader::PathScope inside(reader, "components");
    if (!list.is_array()) return reader.Complain("expected a list");
    // Taken before anything is added, so entries match only components that were there before this
    // list. Two entries of a new class make two components, instead of the second changing the
    // first.
    std::vector<Component*> copied = object.Components();
    std::vector<Component*> removed;
    for (const Json& json : list) {
        if (!json.is_object() || !json.contains("component") || !json["component"].is_string()) {
            reader.Complain("each component needs its class: {\"component\": \"NAME\", ...}");
            continue;
        }
        std::string name = json["component"].get<std::string>();
        Reader::PathScope insideComponent(reader, name);
        const ClassInfo* type = ClassInfo::Find(name);
        if (!type || !type->IsA(ClassOf<Component>()) || !type->create) {
            reader.Complain("there is no component class of this name");
            continue;
        }
        // Counts only copied components of the same class. With Sprite, Collider, Sprite, index 1
        // skips the first Sprite, ignores the Collider and takes the last one. An index beyond the
        // end finds nothing, and a new component is made.
        int index = 0;
        if (json.contains("index")) ReadMember(index, "index", json["index"], reader);
        Component* component = nullptr;
        for (Component* one : copied)
            if (&one->Type() == type && index-- == 0) component = one;
        if (IsRemoved(json)) {
            if (component)
                removed.push_back(component);
            else
                reader.Complain("the copied blueprint has no such component to remove");
            continue;
        }
        if (!component) {
            component = SceneKeeper::NewComponent(object, *type);
            components.emplace_back(component, std::vector<Members>());
        }
        // A copied component already has its record, as the same Builder made it. This file's
        // fields are appended to it and so take precedence.
        for (auto& [known, members] : components)
            if (known == component) members.push_back({&json, &reader});
    }
    // Removed only after the loop, so the pointers in `copied` stay valid and the indices don't
    // shift between entries.
    for (Component* component : removed) SceneKeeper::RemoveFromBlueprint(*component);
}

void Builder::AddChildren(SceneObject& object, const Json& list, ContentReader& reader) {
    Reader::PathScope inside(reader, "children");
    if (!list.is_array()) return reader.Complain("expected a list");
    // As with components, entries match only children that were there before, the first one of the
    // same name. So {"name": "Arm", "active": false} switches off a copied Arm and keeps the rest
    // of it.
    std::vector<SceneObject*> copied = object.Children();
    std::vector<SceneObject*> removed;
    for (std::size_t i = 0; i < list.size(); ++i) {
        const Json& json = list[i];
        std::string name;
        if (json.is_object() && json.contains("name") && json["name"].is_string())
            name = json["name"].get<std::string>();
        // A child without a name appears in messages by its position in the list, counted from 0.
        Reader::PathScope insideChild(reader, name.empty() ? ToText(i) : name);
        SceneObject* child = nullptr;
        for (SceneObject* one : copied)
            if (one->Name() == name && !child) child = one;
        if (json.is_object() && IsRemoved(json)) {
            if (child)
                removed.push_back(child);
            else
                reader.Complain("the copied blueprint has no such child to remove");
            continue;
        }
        if (!child) child = SceneKeeper::NewObject(name, &object);
        ApplyJson(*child, json, reader);
    }
    // Delayed until the list is done, as `copied` still points to these children.
    for (SceneObject* child : removed) SceneKeeper::RemoveFromBlueprint(*child);
}

void Builder::ReadFields() {
    for (auto& [component, members] : components) {
        if (!component) continue;  // removed by another file
        const ClassInfo& type = component->Type();
        for (std::size_t i = 0; i < members.size(); ++i) {
            auto [json, reader] = members[i];
            // Collects the fields that no later file gives again. If the copied file has size 10
            // and a color, and the copying one size 20, the first round reads just the color and
            // the second the size. Each value thus goes through the reader of its own file, which
            // its links and messages depend on.
            Json fields = Json::object();
            for (const auto& [name, value] : json->items()) {
                bool isReplaced = false;
                for (std::size_t later = i + 1; later < members.size(); ++later)
                    isReplaced |= members[later].json->contains(name);
                if (!isReplaced && name != "component" && name != "index" && name != "enabled")
                    fields[name] = value;
            }
            Reader::PathScope insideObject(*reader, component->Object().Path());
            Reader::PathScope insideComponent(*reader, type.name);
            // Not part of the merging above: it is applied file by file, so the last file that has
            // it decides.
            if (json->contains("enabled")) {
                bool enabled = true;
                ReadMember(enabled, "enabled", (*json)["enabled"], *reader);
                component->SetEnabled(enabled);
            }
            reader->ReadFields(type, *component, fields);
        }
    }
}

}  // namespace

// --------------------------------------------------------------------------------------------------- links

Ref<SceneObject> ContentReader::ResolveLink(const std::string& link) {
    // May load another blueprint in the middle of reading this one.
    if (link.starts_with('@')) return Resources::Blueprint(std::string_view(link).substr(1));
    if (!top) return {};
    if (link == ".") return top;
    // What is found from the top takes precedence over the top's own name, which is tried last.
    if (Ref<SceneObject> found = top->Find(link)) return found;
    return link == topName || link == top->Name() ? top : nullptr;
}

// An exception ends the reading of this one object and becomes a complaint, so the caller can go
// on with the next component.
void ContentReader::ReadFields(const ClassInfo& type, Referable& object, const Json& fields) {
    try {
        type.Read(type.fromReferable(&object), fields, *this);
    } catch (const std::exception& error) {
        Complain(error.what());
    }
}

// ---------------------------------------------------------------------------------------------- blueprints

Ref<SceneObject> Resources::Blueprint(std::string_view path) {
    Store& store = TheStore();
    // While a loader is set, it answers all paths with "ui/", without that prefix: "ui/Menu" asks
    // it for "Menu". The result isn't stored here.
    if (path.starts_with("ui/") && store.layouts) return store.layouts(std::string(path.substr(3)));
    auto found = store.blueprints.find(path);
    if (found != store.blueprints.end()) return found->second.get();

    const Json& json = FileContent(path);
    // The entry is made before the JSON is checked. For a missing file it stays null, and later
    // requests return that null at once.
    std::unique_ptr<SceneObject>& blueprint = store.blueprints[std::string(path)];
    if (json.is_null()) return {};
    // The part after the last slash: "enemies/Bat" gives "Bat". Without a slash, rfind returns
    // npos, npos + 1 is 0, and the whole path is the name.
    std::string name(path.substr(path.rfind('/') + 1));
    // Stored before it is built, so that a blueprint that links back to this one gets this object
    // instead of loading it again without end. Such a link can therefore point to an object whose
    // fields aren't read yet.
    blueprint.reset(SceneKeeper::NewBlueprint(name));
    Builder builder(path);
    builder.Build(*blueprint, json, FileOf(path));
    // A copied file may have set its own name on the object. This restores the name from the path,
    // before ReadFields uses names for links and messages.
    if (!json.is_object() || !json.contains("name")) blueprint->SetName(name);
    builder.ReadFields();
    return blueprint.get();
}

// Makes a new object at each call, even for equal JSON, and the store keeps it until Clear. `json`
// is needed only during the call.
Ref<SceneObject> Resources::MakeBlueprint(const Json& json, const std::string& nameForMessages) {
    Ref<SceneObject> blueprint = NewBlueprint("");
    Builder builder;
    builder.Build(*blueprint, json, nameForMessages);
    builder.ReadFields();
    return blueprint;
}

Ref<SceneObject> Resources::NewBlueprint(std::string name) {
    return TheStore().others.emplace_back(SceneKeeper::NewBlueprint(std::move(name))).get();
}

void Resources::SetLayoutLoader(std::function<Ref<SceneObject>(const std::string& name)> loader) {
    TheStore().layouts = std::move(loader);
}

// Destroys the blueprints and forgets the files, so the next request reads them anew; the layout
// loader stays. Must not run while a Builder is at work, because its members point into `files`.
void Blueprints::Clear() {
    Store& store = TheStore();
    store.blueprints.clear();
    store.files.clear();
    store.others.clear();
}
