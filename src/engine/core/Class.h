#pragma once
// One table of fields for each class. It serves the reading of content, copying, JSON, methods called by name
// and the state dump.
//
//     class Molotov : public WeaponGeneral {
//     public:
//         FIELDS(Molotov, WeaponGeneral, minDistanceBetweenFires, fireLayers)
//     };
//     REGISTER(Molotov)       // in the .cpp, in the same namespace: content can name it
//     UNNAMED(FatalityBase)   // there, for a class that content can't name
//
//     struct Wave {
//         RECORD(Wave, height, length)     // a plain struct needs no more
//     };
//
// What else a table may say stands below FIELDS or RECORD:
//
//     static void DescribeMore(auto& c) {
//         c.Field("area", &Molotov::fireArea);                       // stored under another name
//         c.Method("OnTapActivation", &Molotov::OnTapActivation);    // called by name
//     }

#include <concepts>
#include <cstring>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <typeinfo>
#include <vector>

#include "engine/core/DateTime.h"
#include "engine/core/Dictionary.h"
#include "engine/core/Enum.h"
#include "engine/core/Json.h"
#include "engine/core/Math.h"
#include "engine/core/Ref.h"
#include "engine/core/Text.h"

class SceneObject;
class ClassInfo;

// Knows where we are while content is read, so that every complaint names file and place.
class Reader {
public:
    explicit Reader(std::string file) : file(std::move(file)) {}
    virtual ~Reader() = default;

    // Logs what is wrong, with the place. The field keeps its default; a check of the content fails.
    void Complain(std::string_view what);
    int Complaints() const { return complaints; }
    // Stored values may be older than their classes: members that these no longer have are left out then.
    void IgnoreUnknownMembers() { ignoresUnknown = true; }
    bool IgnoresUnknownMembers() const { return ignoresUnknown; }
    static long AllComplaints();  // of all readers since the start
    const std::string& File() const { return file; }

    // What a link names: an object of the same blueprint by name or path, or "@path" for another blueprint.
    virtual Ref<SceneObject> ObjectNamed(const std::string& link);

    // Names the member that is being read, for as long as this stands.
    class Inside {
    public:
        Inside(Reader& reader, std::string_view name) : reader(reader) { reader.path.emplace_back(name); }
        ~Inside() { reader.path.pop_back(); }
        Inside(const Inside&) = delete;

    private:
        Reader& reader;
    };

protected:
    virtual void Tell(std::string_view complaint);

private:
    std::string file;
    std::vector<std::string> path;
    int complaints = 0;
    bool ignoresUnknown = false;
};

// While a tree is copied: which copy stands for which original.
class CopyMap {
public:
    void Add(const Referable& original, Referable& copy) { copies[&original] = &copy; }
    Referable* Find(const Referable* original) const {
        auto found = copies.find(original);
        return found == copies.end() ? nullptr : found->second;
    }

private:
    std::map<const Referable*, Referable*> copies;
};

// What the tables do with a type of value. Specialise Value<T> for a new one.
template <class T>
struct Value;

struct ValueType {
    void (*read)(void* value, const Json& json, Reader& reader);
    Json (*write)(const void* value);
    void (*copy)(void* to, const void* from, const CopyMap& copies);
    // Puts an element of a layout into a field that refers to objects (the index counts in lists). Null for
    // all other types; false when the element has no such component.
    bool (*link)(void* value, int index, SceneObject& element);
};

template <class T>
const ValueType& TypeOf() {
    static constexpr ValueType type{
        [](void* value, const Json& json, Reader& reader) {
            Value<T>::Read(*static_cast<T*>(value), json, reader);
        },
        [](const void* value) { return Value<T>::Write(*static_cast<const T*>(value)); },
        [](void* to, const void* from, const CopyMap& copies) {
            Value<T>::Copy(*static_cast<T*>(to), *static_cast<const T*>(from), copies);
        },
        [] {
            bool (*link)(void*, int, SceneObject&) = nullptr;
            if constexpr (requires(T& t, SceneObject& o) { Value<T>::Link(t, 0, o); })
                link = [](void* value, int index, SceneObject& element) {
                    return Value<T>::Link(*static_cast<T*>(value), index, element);
                };
            return link;
        }()};
    return type;
}

struct FieldInfo {
    std::string name;
    const ValueType* type;
    std::ptrdiff_t offset;  // from the start of the class that was asked
};

class ClassInfo {
public:
    std::string name;      // "Molotov"
    std::string fullName;  // with its namespace: "profile::StatisticsManager"
    const ClassInfo* base = nullptr;
    std::vector<FieldInfo> fields;  // inherited ones first
    std::map<std::string, std::function<void(void*)>> methods;
    Referable* (*create)() = nullptr;              // null for abstract classes and records
    void* (*fromReferable)(Referable*) = nullptr;  // the start of the class in one of its objects
    bool (*isInstance)(const Referable&) = nullptr;
    unsigned hooks = 0;  // for components: which life-cycle hooks it has

    const FieldInfo* FindField(std::string_view fieldName) const;
    // Calls a method by name; false when there is none.
    bool Call(Referable& object, const std::string& method) const;
    // Fills the fields that the JSON object has.
    void Read(void* object, const Json& json, Reader& reader) const;
    Json Write(const void* object) const;
    void Copy(void* to, const void* from, const CopyMap& copies) const;
    bool IsA(const ClassInfo& other) const;

    // A registered class by simple or full name, or null.
    static const ClassInfo* Find(const std::string& name);
    // The class of an object, or the nearest base that has a table; null when there is none.
    static const ClassInfo* Of(const Referable& object);
    static std::vector<const ClassInfo*> All();
    // Unnamed ones are found by Of() alone.
    static void Register(const std::type_info& type, const ClassInfo& (*info)(), bool isNamed = true);
    static std::string NameOf(const std::type_info& type);

private:
    // What Class and MakeTable do without knowing the type: compiled once, not for every class.
    template <class T>
    friend class Class;
    template <class T>
    friend const ClassInfo& MakeTable();
    static ClassInfo& Make(const std::type_info& type);
    void Inherit(const ClassInfo& from, std::ptrdiff_t shift);
    void AddField(std::string_view fieldName, const ValueType& type, std::ptrdiff_t offset);
    using Member = std::pair<const ValueType*, std::ptrdiff_t>;
    void AddFields(std::string_view names, std::initializer_list<Member> members);
    void AddMethod(const char* methodName, std::function<void(void*)> method);
};

template <class T>
const ClassInfo& ClassOf();

template <class T>
class Class {
public:
    explicit Class(ClassInfo& info) : info(info) {}

    template <class Base>
    void Extends() {
        info.Inherit(ClassOf<Base>(), OffsetOf(static_cast<Base*>(Here())));
    }
    template <class M, class Owner>
    void Field(const char* name, M Owner::* member) {
        M T::* own = member;
        std::ptrdiff_t offset;
        static_assert(sizeof(own) == sizeof(offset));
        std::memcpy(&offset, &own, sizeof(offset));
        info.AddField(name, TypeOf<M>(), offset);
    }
    template <class R, class Owner>
    void Method(const char* name, R (Owner::*method)()) {
        info.AddMethod(name, [method](void* object) { (static_cast<T*>(object)->*method)(); });
    }
    // Members by their own names: "height, length".
    template <class... M>
    void Fields(const char* names, const M&... members) {
        info.AddFields(names, {{&TypeOf<M>(), OffsetOf(&members)}...});
    }
    // What FIELDS or RECORD and DescribeMore say. The sanitizer would look for an object at Here().
    __attribute__((no_sanitize("vptr"))) void Listed() {
        if constexpr (requires { Here()->ListFields(*this); }) Here()->ListFields(*this);
        if constexpr (requires { T::DescribeMore(*this); }) T::DescribeMore(*this);
    }

private:
    // Any non-null address serves to measure how far a base or a member lies inside.
    static T* Here() { return reinterpret_cast<T*>(std::uintptr_t(4096)); }
    static std::ptrdiff_t OffsetOf(const void* part) {
        return static_cast<const char*>(part) - reinterpret_cast<const char*>(Here());
    }

    ClassInfo& info;
};

template <class T>
concept Described = requires(Class<T>& c) { T::Describe(c); };

// What FIELDS gives a class: REGISTER or UNNAMED makes its table, once, and nobody else compiles it.
template <class T>
concept MadeElsewhere = requires(T& object, Class<T>& c) {
    object.ListFields(c);
    TableOf(&c);
};

template <class T>
const ClassInfo& MakeTable() {
    static const ClassInfo& info = []() -> const ClassInfo& {
        ClassInfo& made = ClassInfo::Make(typeid(T));
        if constexpr (std::is_base_of_v<Referable, T>) {
            ClassInfo::Register(typeid(T), &ClassOf<T>, false);
            made.fromReferable = [](Referable* object) -> void* { return static_cast<T*>(object); };
            made.isInstance = [](const Referable& object) {
                return dynamic_cast<const T*>(&object) != nullptr;
            };
            if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>)
                made.create = []() -> Referable* { return new T; };
        }
        if constexpr (requires { T::template HooksOf<T>(); }) made.hooks = T::template HooksOf<T>();
        Class<T> c(made);
        T::Describe(c);
        return made;
    }();
    return info;
}

template <class T>
const ClassInfo& ClassOf() {
    if constexpr (MadeElsewhere<T>)
        return TableOf(static_cast<Class<T>*>(nullptr));
    else
        return MakeTable<T>();
}

// Inside a class: what it extends, and which of its members are stored. What follows is public.
#define FIELDS(TYPE, BASE, ...)                            \
public:                                                    \
    friend const ClassInfo& TableOf(Class<TYPE>*);         \
    template <std::same_as<TYPE> Self>                     \
    static void Describe(Class<Self>& c) {                 \
        c.Listed();                                        \
    }                                                      \
    template <std::same_as<Class<TYPE>> Table>             \
    void ListFields(Table& c) {                            \
        c.template Extends<BASE>();                        \
        c.Fields(#__VA_ARGS__ __VA_OPT__(, ) __VA_ARGS__); \
    }

// Inside a plain struct: which of its members are stored.
#define RECORD(TYPE, ...)                      \
    template <std::same_as<TYPE> Self>         \
    static void Describe(Class<Self>& c) {     \
        c.Listed();                            \
    }                                          \
    template <std::same_as<Class<TYPE>> Table> \
    void ListFields(Table& c) {                \
        c.Fields(#__VA_ARGS__, __VA_ARGS__);   \
    }

#define UNNAMED(TYPE)                                                \
    static_assert(Described<TYPE>, "give " #TYPE " its own FIELDS"); \
    [[maybe_unused]] const ClassInfo& TableOf(Class<TYPE>*) {        \
        return MakeTable<TYPE>();                                    \
    }

#define REGISTER_JOIN2(a, b) a##b
#define REGISTER_JOIN(a, b) REGISTER_JOIN2(a, b)
#define REGISTER(TYPE)                                                          \
    UNNAMED(TYPE)                                                               \
    [[maybe_unused]] static const bool REGISTER_JOIN(registered, __COUNTER__) = \
        (ClassInfo::Register(typeid(TYPE), &ClassOf<TYPE>), true);

#include "engine/core/Values.h"
