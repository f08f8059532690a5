/*
 * Turns JSON layouts into blueprints and makes objects from them. `Layouts::Load` reads a file
 * once and hands it to a `LayoutLoader`, which first joins copied layouts, then builds the whole
 * tree of elements, and at last fills the fields of the named classes and checks the calls of
 * buttons. This order matters, as fields and calls refer to elements and classes anywhere in the
 * tree. The finished blueprints are shared through a static map, and `Make` instantiates them.
 */
#include "engine/ui/Layout.h"

#include <set>

#include "engine/render/Particles.h"
#include "engine/scene/Resources.h"
#include "engine/skeleton/Skeleton.h"

namespace {

// Resolves the names in `set`: elements of this layout, other layouts and blueprints.
class LayoutReader : public Reader {
public:
    using Reader::Reader;
    Ref<SceneObject> ResolveLink(const std::string& link) override;
    // Where the search for element names starts. It must be set before a link is resolved.
    Ref<SceneObject> top;
};

// Compares whole words: the names "ok button" match "ok" and "button", but not "but".
bool HasName(const Element& element, std::string_view name) {
    const std::vector<std::string> names = Split(element.Names(), ' ', false);
    return std::find(names.begin(), names.end(), name) != names.end();
}

// Finds an element by its name: this one, or the first one below it, depth first.
SceneObject* FindNamed(SceneObject& object, std::string_view name) {
    if (const Element* element = Element::Of(object); element && HasName(*element, name)) return &object;
    for (SceneObject* child : object.Children())
        if (SceneObject* found = FindNamed(*child, name)) return found;
    return nullptr;
}

// Tries three meanings in turn: "@name" is a blueprint, then comes an element of this layout, then
// another layout. An element therefore hides a layout of the same name. If nothing fits, the link
// is null.
Ref<SceneObject> LayoutReader::ResolveLink(const std::string& link) {
    if (link.starts_with('@')) return Resources::Blueprint(std::string_view(link).substr(1));
    if (SceneObject* element = FindNamed(*top, link)) return element;
    return Resources::Exists("ui/layouts/" + link + ".json") ? Layouts::Load(link) : nullptr;
}

}  // namespace

// Builds one layout as a blueprint.
class LayoutLoader {
public:
    explicit LayoutLoader(const std::string& name)
        : reader("ui/layouts/" + name + ".json"), blueprint(Resources::NewBlueprint(name)) {
        reader.top = blueprint;
    }
    const Ref<SceneObject>& Blueprint() const { return blueprint; }
    void Load(const Json& json) {
        // `Build` gets the joined JSON and doesn't deal with `copy` itself.
        Build(*blueprint, MergeCopied(json));
        // Fields may link to any element, so they are set after all elements exist.
        for (const Owner& owner : owners) Fill(owner);
        CheckCalls();
    }

private:
    // An element with at least one created class, kept from `AddClasses` until `Fill`. `set` is a
    // copy, as the JSON of a child doesn't outlive its turn in `Build`.
    struct Owner {
        Ref<SceneObject> object;
        std::vector<Ref<Component>> components;  // the classes that the layout names
        // At least one name in `class` wasn't found, so a leftover field may belong to that class.
        bool lacksClass = false;
        Json set;
    };

    // Merges a layout with the one that its `copy` names.
    Json MergeCopied(const Json& own) {
        if (!own.is_object() || !own.contains("copy")) return own;
        const std::string name = own["copy"].is_string() ? own["copy"].get<std::string>() : "";
        Reader::PathScope inside(reader, "copy " + name);
        // `copying` holds the names on the current chain. If A copies B and B copies A, the chain
        // from A is B, A, and the second B stops it. Names are removed on the way back, so two
        // elements may copy the same layout.
        if (std::find(copying.begin(), copying.end(), name) != copying.end()) {
            reader.Complain("a layout can't copy itself");
            return Json::object();
        }
        copying.push_back(name);
        Json joined = MergeCopied(Resources::ReadJson("ui/layouts/" + name + ".json"));
        copying.pop_back();
        // A file that can't be read as an object counts as an empty layout, so the element's own
        // members still apply.
        if (!joined.is_object()) joined = Json::object();
        // Set after the inner merge, so it names the nearest copied layout: if A copies B and B
        // copies C, A gets "B". `NameOf` falls back to it.
        joined["copied"] = name;
        // Own members replace copied ones, with three exceptions. Names are joined with the own
        // ones first: "ok" copying "button" becomes "ok button". `set` is merged field by field,
        // and own children follow the copied ones.
        for (const auto& [key, value] : own.items()) {
            if (key == "name" && joined.contains("name"))
                joined[key] = value.get<std::string>() + " " + joined[key].get<std::string>();
            else if (key == "set" && joined.contains("set"))
                joined[key].update(value);
            else if (key == "children" && joined.contains("children"))
                joined[key].insert(joined[key].end(), value.begin(), value.end());
            else if (key != "copy")
                joined[key] = value;
        }
        return joined;
    }

    // Returns `fallback` if the member is missing. Otherwise the value is read over it, with the
    // key in the path of messages.
    template <class T>
    T Get(const Json& json, const char* key, T fallback) {
        auto found = json.find(key);
        if (found == json.end()) return fallback;
        Reader::PathScope inside(reader, key);
        Value<T>::Read(fallback, *found, reader);
        return fallback;
    }
    std::string Word(const Json& json, const char* key) { return Get<std::string>(json, key, ""); }

    // Builds an element and then, recursively, its children. Unknown members are reported but
    // don't stop the building.
    void Build(SceneObject& object, const Json& json) {
        if (!json.is_object()) return reader.Complain("expected an object with the members of an element");
        // A new member must be added here too, or it is reported as unknown. "copy" isn't in the
        // list because `MergeCopied` removes it, while "copied" is there because it adds that.
        static const std::set<std::string, std::less<>> KEYS = {
            "name",         "anchor", "pivot",  "position", "size",     "scale",  "angle",     "row",
            "column",       "align",  "pad",    "piece",    "skeleton", "skin",   "animation", "text",
            "effect",       "ink",    "alpha",  "font",     "spacing",  "lines",  "shade",     "rim",
            "cutOutDigits", "off",    "order",  "group",    "on",       "touch",  "hole",      "disabled",
            "sound",        "call",   "scroll", "class",    "set",      "copied", "children"};
        for (const auto& [key, value] : json.items())
            if (!KEYS.contains(key)) reader.Complain("unknown member \"" + key + "\"");

        // Must come first: it adds the `Element`, which `SetPiece` in `AddGraphics` needs to store
        // the size of the piece.
        Place(object, json);
        AddGraphics(object, json);
        AddTouch(object, json);
        AddClasses(object, json);
        object.SetActive(!Get(json, "off", false));
        if (json.contains("children")) {
            for (const Json& one : json["children"]) {
                // Children are merged one by one here, so each can copy a layout of its own.
                const Json child = MergeCopied(one);
                std::string name = child.is_object() ? NameOf(child) : "";
                Reader::PathScope inside(reader, name.empty() ? "an element" : name);
                Build(*Scene::Create(name, &object), child);
            }
        }
    }

    // Returns the element's first name or, if it has none, the name of the layout that it copies.
    std::string NameOf(const Json& json) {
        const std::string names = Word(json, "name");
        // The first word becomes the object's name: "ok button" gives "ok". The other names stay
        // in `Element::names`, where `FindNamed` finds them.
        return names.empty() ? Word(json, "copied") : names.substr(0, names.find(' '));
    }

    // Without members, the element sits in the middle of its parent's anchors with a size delta of
    // 0.
    void Place(SceneObject& object, const Json& json) {
        Ref<Element> element = object.Add<Element>();
        const Vector4 anchor = Anchors(json);
        element->names = Word(json, "name");
        element->anchorMin = {anchor.x, anchor.y};
        element->anchorMax = {anchor.z, anchor.w};
        element->pivot = Get(json, "pivot", Vector2(0.5f));
        element->position = Get(json, "position", Vector2(0));
        element->sizeDelta = Get(json, "size", Vector2(0));
        const Vector2 scale = Get(json, "scale", Vector2(1));
        object.SetLocalScale({scale, 1});
        object.SetLocalAngle(Get(json, "angle", 0.f));

        if (json.contains("order")) object.Add<Canvas>()->SetOrder(Get(json, "order", 0));
        if (Get(json, "group", false)) object.Add<CanvasGroup>();
        if (json.contains("on")) object.Add<SkeletonFollower>()->on = Split(Word(json, "on"), ' ', false);
        // `column` wins if both are given. The value of `row` or `column` is itself the gap
        // between the children.
        const bool isColumn = json.contains("column");
        if (!isColumn && !json.contains("row")) return;
        Ref<LayoutGroup> group = object.Add<LayoutGroup>();
        group->vertical = isColumn;
        group->gap = Get(json, isColumn ? "column" : "row", 0.f);
        group->pad = Get(json, "pad", 0.f);
        group->align = Align(json);
    }

    Vector4 Anchors(const Json& json) {
        Vector4 anchor = Get(json, "anchor", Vector4(0.5f));
        // Two numbers mean a point, used as both minimum and maximum: [0, 1] becomes (0, 1, 0, 1).
        if (json.contains("anchor") && json["anchor"].size() == 2)
            anchor = {anchor.x, anchor.y, anchor.x, anchor.y};
        return anchor;
    }

    TextAlign Align(const Json& json) {
        const std::string word = Word(json, "align");
        // A missing or unknown word means the middle.
        return word == "left" ? TextAlign::Left : word == "right" ? TextAlign::Right : TextAlign::Middle;
    }

    // ------------------------------------------------------------------------------------------- graphics

    void AddGraphics(SceneObject& object, const Json& json) {
        // An element gets at most one graphic: the first that is present of piece, skeleton, text
        // and effect. Without any of them, ink and alpha aren't read.
        Ref<Graphic> graphic;
        std::string ink = "white";
        if (json.contains("piece")) {
            Ref<Image> image = object.Add<Image>();
            image->SetPiece(Word(json, "piece"));
            graphic = image;
        } else if (json.contains("skeleton")) {
            graphic = AddSkeleton(object, json);
        } else if (json.contains("text")) {
            graphic = AddText(object, json);
            ink = "paper";
        } else if (json.contains("effect")) {
            Ref<ParticleEffect> effect = object.Add<ParticleEffect>();
            effect->SetEffect(Word(json, "effect"));
            effect->playOnEnable = effect->Duration() == INFINITE;  // code starts the effects that end
            graphic = object.Add<EffectGraphic>();
        } else {
            return;
        }
        if (json.contains("ink")) ink = Word(json, "ink");
        graphic->SetInk(ink);
        // `SetInk` keeps the alpha that the tint had, so the alpha is set separately, to 1 if the
        // layout gives none.
        graphic->SetAlpha(Get(json, "alpha", 1.f));
    }

    Ref<Graphic> AddSkeleton(SceneObject& object, const Json& json) {
        Ref<Skeleton> skeleton = object.Add<Skeleton>();
        if (const std::string name = Word(json, "skeleton"); !name.empty()) {
            const std::string skin = Word(json, "skin");
            const Json fields{{"skeleton", "ui/skeletons/" + name},
                              {"art", "ui/skeletons/" + (skin.empty() ? name : skin)},
                              {"animation", Word(json, "animation")}};
            // Uses the general field reader of the class, so problems are reported through this
            // layout's reader. With an empty name it is skipped, and the component is added
            // without a skeleton.
            ClassOf<Skeleton>().Read(skeleton.Get(), fields, reader);
        }
        return object.Add<SkeletonGraphic>();
    }

    Ref<Graphic> AddText(SceneObject& object, const Json& json) {
        Ref<Label> label = object.Add<Label>();
        TextStyle& style = label->style;
        style.size = Get(json, "font", 40.f);
        style.spacing = Get(json, "spacing", 0.f);
        style.lines = Get(json, "lines", 1);
        style.align = Align(json);
        style.cutOutDigits = Get(json, "cutOutDigits", false);
        // The presence of the member switches the shade on, whatever its ink, and the rim works
        // the same way.
        style.hasShade = json.contains("shade");
        style.hasRim = json.contains("rim");
        if (style.hasShade) style.shade = Layouts::Ink(Word(json, "shade"));
        if (style.hasRim) style.rim = Layouts::Ink(Word(json, "rim"));
        // The first part is the key and the others are its values: "score|5|10" gives the key
        // "score" with "5" and "10". `front` relies on `Split` returning at least one part.
        std::vector<std::string> parts = Split(Word(json, "text"), '|');
        label->SetKey(parts.front(), {parts.begin() + 1, parts.end()});
        return label;
    }

    // ---------------------------------------------------------------------------------------------- touches

    void AddTouch(SceneObject& object, const Json& json) {
        const std::string touch = Word(json, "touch");
        if (touch == "button" || touch == "toggle") {
            // The conversion gives both branches the type `Ref<Button>`, so toggles share the
            // settings below.
            Ref<Button> button = touch == "button" ? object.Add<Button>() : Ref<Button>(object.Add<Toggle>());
            button->SetInteractable(!Get(json, "disabled", false));
            button->sound = Get<std::string>(json, "sound", "button");
            button->call = Word(json, "call");
        } else if (touch == "block") {
            object.Add<TouchTarget>()->hole = Get(json, "hole", Vector2(0));
        } else if (!touch.empty()) {
            reader.Complain("touch must be button, toggle or block, not \"" + touch + "\"");
        }
        // Independent of `touch`: an element can be a button and scroll as well.
        if (Get(json, "scroll", false)) object.Add<ScrollView>();
    }

    // ---------------------------------------------------------------------------------------------- classes

    void AddClasses(SceneObject& object, const Json& json) {
        Owner owner{&object, {}, false, json.value("set", Json::object())};
        for (const std::string& name : Split(Word(json, "class"), ' ', false)) {
            const ClassInfo* type = ClassInfo::Find(name);
            // The name must belong to a component class that can be created.
            if (type && type->IsA(ClassOf<Component>()) && type->create) {
                owner.components.push_back(object.Add(*type));
                continue;
            }
            // Two marks are set: the one of the element silences complaints about leftover fields
            // in `Fill`, and the one of the loader skips `CheckCalls` for the whole layout.
            owner.lacksClass = lacksClasses = true;
            Log::WriteOnce(Log::Level::Warning, "layouts name a component that doesn't exist: " + name);
        }
        if (!owner.components.empty()) owners.push_back(std::move(owner));
    }

    // Hands each class the members of `set` that it knows as fields. A field that two classes of
    // the element share goes to both. What no class took is reported at the end.
    void Fill(const Owner& owner) {
        Json unused = owner.set;
        for (const Ref<Component>& component : owner.components) {
            const ClassInfo& type = component->Type();
            Reader::PathScope inside(reader, type.name);
            Json own = Json::object();
            for (const auto& [field, value] : owner.set.items())
                if (type.FindField(field)) own[field] = value, unused.erase(field);
            // Field offsets count from the start of the object as its own class, which can differ
            // from the address of the `Component`.
            void* start = type.fromReferable(component.Get());
            type.Read(start, own, reader);
            std::set<std::string> done;
            // Link fields that `set` doesn't mention are linked to elements with the field's name.
            // A field set to null counts as mentioned and is left alone. `done` keeps a name that
            // occurs twice in the list from being linked twice.
            for (const FieldInfo& field : type.fields)
                if (field.type->link && !own.contains(field.name) && done.insert(field.name).second)
                    Link(static_cast<char*>(start) + field.offset, field, *owner.object);
        }
        // The leftover fields may be meant for the class that wasn't found.
        if (owner.lacksClass) return;
        for (const auto& [field, value] : unused.items())
            reader.Complain("no class of " + owner.object->Path() + " has a field \"" + field + "\"");
    }

    // Looks for the element at `from` and below it, not in the rest of the layout.
    void Link(void* value, const FieldInfo& field, SceneObject& from) {
        Reader::PathScope inside(reader, field.name);
        int linked = 0;
        auto link = [&](const std::string& name, int index) {
            SceneObject* element = FindNamed(from, name);
            if (!element) return false;
            // Counts elements that were found, even if they have the wrong type. That way the
            // numbering goes on, and the message about a missing name isn't added to the one about
            // the type.
            ++linked;
            if (!field.type->link(value, index, *element))
                reader.Complain("the element " + name + " doesn't have the field's type");
            return true;
        };
        if (link(field.name, 0)) return;
        // Otherwise the field is a list: the elements "slot[0]", "slot[1]" and so on fill "slot"
        // until a number is missing. With 0, 1 and 3, two are linked. `linked` grows inside the
        // lambda, which moves the loop on.
        while (link(field.name + "[" + ToText(linked) + "]", linked)) {
        }
        if (linked == 0)
            reader.Complain("there is no element of this name. To leave the field empty, set it to null");
    }

    // Checks that the `call` of each button names a method of a class above it. A part without a class of its
    // own isn't checked: the layout that contains it has the method.
    void CheckCalls() {
        // A class that wasn't found could have the missing method, so nothing can be said about
        // any call.
        if (lacksClasses) return;
        for (const Ref<Button>& button : blueprint->GetAllBelow<Button>(true)) {
            if (button->call.empty()) continue;
            // `hasOwner` is set by classes that this layout names, while `isThere` accepts a
            // method of any component on the way up, including those added for members such as
            // `touch`.
            bool hasOwner = false, isThere = false;
            for (const SceneObject* at = &button->Object(); at; at = at->Parent().Get())
                for (const Component* component : at->Components()) {
                    hasOwner |= IsNamed(*component);
                    isThere |= component->Type().methods.contains(button->call);
                }
            if (hasOwner && !isThere)
                reader.Complain(button->Object().Path() +
                                ": no class of the button or its parents has a method " + button->call);
        }
    }
    // Compares addresses, not types: a `Button` added for `touch` doesn't count as named by the
    // layout.
    bool IsNamed(const Component& component) const {
        for (const Owner& owner : owners)
            for (const Ref<Component>& one : owner.components)
                if (one == &component) return true;
        return false;
    }

    LayoutReader reader;
    Ref<SceneObject> blueprint;
    std::vector<Owner> owners;
    bool lacksClasses = false;
    std::vector<std::string> copying;
};

// ---------------------------------------------------------------------------------------------------- files

Ref<SceneObject> Layouts::Load(std::string_view name) {
    static std::map<std::string, Ref<SceneObject>, std::less<>> loaded;
    // An entry with an empty `Ref` is loaded again.
    if (auto found = loaded.find(name); found != loaded.end() && found->second) return found->second;
    const std::string file = Format("ui/layouts/{}.json", name);
    const Json json = Resources::ReadJson(file);
    // Nothing is stored for a layout without JSON, so the next call reads the file again.
    if (json.is_null()) return {};
    LayoutLoader loader((std::string(name)));
    loaded[std::string(name)] = loader.Blueprint();  // before it is loaded, as layouts may name each other
    // Fills the stored blueprint in place. If a link asks for the same name meanwhile, it gets
    // this object unfinished, and the link still holds once loading is done.
    loader.Load(json);
    return loader.Blueprint();
}

// Instantiates the blueprint below `parent` or, without one, below the first child of the root.
// Unlike `Load`, it throws if there is no such layout.
Ref<SceneObject> Layouts::Make(std::string_view name, const Ref<SceneObject>& parent) {
    Ref<SceneObject> layout = Load(name);
    if (!layout) throw std::runtime_error(Format("there is no layout {}", name));
    return Scene::Instantiate(layout, parent ? parent : Root()->Child(0));
}

Ref<SceneObject> Layouts::Root() {
    static Ref<SceneObject> root;
    // Made at the first use, and again whenever the reference has become empty.
    if (!root) root = Scene::Instantiate(Load("Root"));
    return root;
}

Color Layouts::Ink(std::string_view name) {
    if (const Color* ink = Color::Named(name)) return *ink;
    // An unknown ink is logged once and gives a default `Color`, so a wrong name in a layout
    // doesn't stop the loading.
    Log::WriteOnce(Log::Level::Error, Format("there is no ink {}", name));
    return {};
}

// Runs during static initialisation, so that `Resources` can load layouts through this function.
// The comma expression gives the call a value to initialise the variable with.
[[maybe_unused]] static const bool isLoaderSet =
    (Resources::SetLayoutLoader([](const std::string& name) { return Layouts::Load(name); }), true);
