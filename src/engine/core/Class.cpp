/*
 * Builds a table for each described class and uses it to read, write, copy and call objects whose
 * type is known only at run time. A table starts with the fields of its base; each field is an
 * offset plus functions for its type, so reading, writing and copying come down to pointer
 * arithmetic and a call. The registry maps types and names to functions that return tables. These
 * may register further classes, so they run only after the registry's lock is released.
 */
#include "engine/core/Class.h"

#include <cxxabi.h>

#include <atomic>
#include <mutex>
#include <typeindex>

#include "engine/core/JsonFormatScope.h"
#include "engine/core/Log.h"

static std::string SimpleName(const std::string& fullName) {
    return fullName.substr(fullName.rfind(':') + 1);
}

// ------------------------------------------------------------------------------------------------- reading

static std::atomic<long> allComplaints = 0;

long Reader::AllComplaints() {
    return allComplaints;
}

// Counts for this reader only. The program-wide total rises in LogComplaint, so an override that
// doesn't call the base version leaves that total unchanged.
void Reader::Complain(std::string_view what) {
    ++complaints;
    LogComplaint(what);
}

void Reader::LogComplaint(std::string_view complaint) {
    ++allComplaints;
    Log::Error("{}: {}{}{}", file, Join(path, "/"), path.empty() ? "" : ": ", complaint);
}

Ref<SceneObject> Reader::ResolveLink(const std::string&) {
    return {};
}

const FieldInfo* ClassInfo::FindField(std::string_view fieldName) const {
    // Backwards: a field of the class takes precedence over one of the same name in its base.
    for (auto field = fields.rbegin(); field != fields.rend(); ++field)
        if (field->name == fieldName) return &*field;
    return nullptr;
}

// The cast behind fromReferable is unchecked: the object must be of this class or derived from it.
// Records have no such cast, so calls on them return false.
bool ClassInfo::Call(Referable& object, const std::string& method) const {
    auto found = methods.find(method);
    if (found == methods.end() || !fromReferable) return false;
    found->second(fromReferable(&object));
    return true;
}

void ClassInfo::Read(void* object, const Json& json, Reader& reader) const {
    if (!json.is_object()) return reader.Complain("expected an object with the fields of " + name);
    for (const auto& [member, value] : json.items()) {
        // Entered before the lookup, so that a complaint about an unknown field also shows that
        // field's name in its path.
        Reader::PathScope inside(reader, member);
        if (const FieldInfo* field = FindField(member))
            field->type->read(static_cast<char*>(object) + field->offset, value, reader);
        else if (!reader.IgnoresUnknownMembers())
            reader.Complain(name + " has no such field");
    }
}

Json ClassInfo::Write(const void* object) const {
    Json json = Json::object();
    // Inherited fields come first, so a field of the class that reuses a name overwrites the
    // inherited value, in line with FindField.
    for (const FieldInfo& field : fields) {
        const void* member = static_cast<const char*>(object) + field.offset;
        Json value = field.type->write(member);
        if (!JsonFormatScope::Current() || !value.is_null()) json[field.name] = std::move(value);
    }
    return json;
}

void ClassInfo::Copy(void* to, const void* from, const CopyMap& copies) const {
    for (const FieldInfo& field : fields)
        field.type->copy(static_cast<char*>(to) + field.offset, static_cast<const char*>(from) + field.offset,
                         copies);
}

ClassInfo& ClassInfo::Make(const std::type_info& type) {
    auto* made = new ClassInfo;  // tables live as long as the program
    made->fullName = NameOf(type);
    made->name = SimpleName(made->fullName);
    return *made;
}

// `shift` is where the base starts inside the derived object: with a base at byte 8, its field at
// 16 is stored as 24. Must run before the class adds its own members, which keeps inherited fields
// first and lets own methods replace inherited ones.
void ClassInfo::Inherit(const ClassInfo& from, std::ptrdiff_t shift) {
    base = &from;
    for (FieldInfo field : from.fields) {
        field.offset += shift;
        fields.push_back(field);
    }
    // Inherited methods expect a pointer to the base, but callers pass the derived object, so each
    // is wrapped to add the shift first.
    for (const auto& [inherited, its] : from.methods)
        methods[inherited] = [method = its, shift](void* object) {
            method(static_cast<char*>(object) + shift);
        };
}

void ClassInfo::AddField(std::string_view fieldName, const ValueType& type, std::ptrdiff_t offset) {
    fields.push_back({std::string(fieldName), &type, offset});
}

// `names` is a list such as "height, legs.length". A nested member is stored under its last name: "length".
void ClassInfo::AddFields(std::string_view names, std::initializer_list<Member> members) {
    // Names and members must be in the same order. For "height, legs.length", the first pass cuts
    // at 6 and leaves " legs.length"; the second finds no comma, takes all 12 characters and
    // stores "length". Both limits to size() keep the last pass within the text.
    for (auto [type, offset] : members) {
        const std::size_t end = std::min(names.find(','), names.size());
        const std::string_view name = Trim(names.substr(0, end));
        AddField(name.substr(name.rfind('.') + 1), *type, offset);
        names.remove_prefix(std::min(end + 1, names.size()));
    }
}

void ClassInfo::AddMethod(const char* methodName, std::function<void(void*)> method) {
    methods[methodName] = std::move(method);
}

bool ClassInfo::IsA(const ClassInfo& other) const {
    for (const ClassInfo* one = this; one; one = one->base)
        if (one == &other) return true;
    return false;
}

// ------------------------------------------------------------------------------------------------ registry

namespace {

struct Registry {
    struct Entry {
        std::string fullName;
        const ClassInfo& (*info)();  // never called while `lock` is held, as it may register more classes
        bool isFoundByName = false;
    };
    std::mutex lock;
    std::map<std::type_index, Entry> classes;
    // The pointers stay valid because map entries don't move when others are added, and none are
    // removed.
    std::multimap<std::string, const Entry*> byName;          // key: the name without its namespace
    std::map<std::type_index, const ClassInfo*> classByType;  // cache for Of(), cleared by Register()
};

Registry& TheRegistry() {
    // Created on first use, as classes register during static initialization, in no fixed order
    // between source files. Never destroyed, so it also works during exit.
    static auto* registry = new Registry;
    return *registry;
}

}  // namespace

// A class may register twice, with and without a name, in either order. The first call adds the
// entry, and the name is added once, by the first call that asks for it.
void ClassInfo::Register(const std::type_info& type, const ClassInfo& (*info)(), bool isFoundByName) {
    Registry& registry = TheRegistry();
    std::lock_guard guard(registry.lock);
    auto [place, isNew] = registry.classes.try_emplace(type, Registry::Entry{NameOf(type), info, false});
    Registry::Entry& entry = place->second;
    if (isNew) registry.classByType.clear();
    if (!isFoundByName || std::exchange(entry.isFoundByName, true)) return;
    registry.byName.emplace(SimpleName(entry.fullName), &entry);
}

const ClassInfo* ClassInfo::Find(const std::string& name) {
    std::string wanted = name;  // "profile::StatisticsManager" or "profile.StatisticsManager"
    for (std::size_t dot; (dot = wanted.find('.')) != std::string::npos;) wanted.replace(dot, 1, "::");

    const Registry::Entry* found = nullptr;
    int candidates = 0;
    {
        Registry& registry = TheRegistry();
        std::lock_guard guard(registry.lock);
        auto [first, last] = registry.byName.equal_range(SimpleName(wanted));
        for (auto at = first; at != last; ++at) {
            bool isExact = at->second->fullName == wanted;
            // A name with a namespace must match in full; a simple name accepts any namespace.
            if (!isExact && wanted.find(':') != std::string::npos) continue;
            found = at->second;
            ++candidates;
            if (!isExact) continue;
            // An exact match settles it: with Trail and fx::Trail registered, "Trail" means the
            // one outside any namespace.
            candidates = 1;
            break;
        }
    }
    if (candidates > 1) Log::Error("there are several classes called {}: give the full name", name);
    return candidates == 1 ? &found->info() : nullptr;
}

const ClassInfo* ClassInfo::Of(const Referable& object) {
    Registry& registry = TheRegistry();
    std::type_index type = typeid(object);
    std::vector<const ClassInfo& (*)()> candidates;
    {
        std::lock_guard guard(registry.lock);
        if (auto known = registry.classByType.find(type); known != registry.classByType.end())
            return known->second;
        if (auto own = registry.classes.find(type); own != registry.classes.end())
            candidates.push_back(own->second.info);
        else
            for (const auto& [_, entry] : registry.classes) candidates.push_back(entry.info);
    }
    const ClassInfo* nearest = nullptr;
    for (auto candidate : candidates) {
        const ClassInfo& info = candidate();
        // For an unregistered subclass of Trail, both Renderer and Trail match; Trail wins in
        // either order because it IsA Renderer. Records have no isInstance and are skipped.
        if (info.isInstance && info.isInstance(object) && (!nearest || info.IsA(*nearest))) nearest = &info;
    }
    std::lock_guard guard(registry.lock);
    // Null is cached too, so a failed search isn't repeated until a new class registers.
    return registry.classByType[type] = nearest;
}

std::vector<const ClassInfo*> ClassInfo::All() {
    std::vector<const Registry::Entry*> entries;
    {
        Registry& registry = TheRegistry();
        std::lock_guard guard(registry.lock);
        for (const auto& [_, entry] : registry.byName) entries.push_back(entry);
    }
    std::vector<const ClassInfo*> all;
    for (const Registry::Entry* entry : entries) all.push_back(&entry->info());
    return all;
}

std::string ClassInfo::NameOf(const std::type_info& type) {
    int status = 0;
    // The demangled text is allocated with malloc, hence free. On failure the raw type name is
    // used.
    std::unique_ptr<char, void (*)(void*)> text(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                std::free);
    std::string name = status == 0 ? text.get() : type.name();
    constexpr std::string_view HIDDEN = "(anonymous namespace)::";
    for (std::size_t at; (at = name.find(HIDDEN)) != std::string::npos;) name.erase(at, HIDDEN.size());
    return name;
}
