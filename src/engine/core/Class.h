#pragma once
// Reflection: each class has a table of its fields and methods. It is used to read content, to copy objects,
// to read and write JSON, and to call methods by name.
//
//     class Trail : public Renderer {
//     public:
//         FIELDS(Trail, Renderer, time, width)
//     };
//     REGISTER(Trail)           // in the .cpp, in the same namespace: content can name the class
//     DEFINE_FIELDS(Renderer)   // instead of REGISTER, for a class that content can't name
//
//     struct Wave {
//         RECORD(Wave, height, length)     // a plain struct needs no more
//     };
//
// Methods, and fields that are stored under another name, are listed in DescribeMore, below FIELDS or RECORD:
//
//     static void DescribeMore(auto& c) {
//         c.Field("seconds", &Trail::time);    // stored under another name
//         c.Method("Clear", &Trail::Clear);    // called by name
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

// Passed along while JSON is read into objects. Reports errors, each with the file and the path of the member
// that is being read, and resolves links.
class Reader {
public:
    explicit Reader(std::string file) : file(std::move(file)) {}
    virtual ~Reader() = default;

    // Logs an error with its file and path. The member keeps its default, and the content check fails.
    void Complain(std::string_view what);
    int Complaints() const { return complaints; }
    // For stored data that may be older than its class: skips members that the class no longer has.
    void IgnoreUnknownMembers() { ignoresUnknown = true; }
    bool IgnoresUnknownMembers() const { return ignoresUnknown; }
    static long AllComplaints();  // number of errors that all readers have reported since the program started
    const std::string& File() const { return file; }

    // Resolves a link: an object's name or path in the same blueprint, or "@path" for another blueprint.
    virtual Ref<SceneObject> ResolveLink(const std::string& link);

    // Scope guard: adds a member's name to the path in error messages.
    class PathScope {
    public:
        PathScope(Reader& reader, std::string_view name) : reader(reader) { reader.path.emplace_back(name); }
        ~PathScope() { reader.path.pop_back(); }
        PathScope(const PathScope&) = delete;

    private:
        Reader& reader;
    };

protected:
    virtual void LogComplaint(std::string_view complaint);

private:
    std::string file;
    std::vector<std::string> path;
    int complaints = 0;
    bool ignoresUnknown = false;
};

// Maps each original to its copy while a tree of objects is copied.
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

// Reads, writes and copies fields of type T. Specialise it for each new type.
template <class T>
struct Value;

struct ValueType {
    void (*read)(void* value, const Json& json, Reader& reader);
    Json (*write)(const void* value);
    void (*copy)(void* to, const void* from, const CopyMap& copies);
    // Makes the reference in `value` refer to `element`, or to the component of `element` that has the
    // reference's type. If the field is a list, `index` selects the reference. Returns false if there is no
    // such component. This pointer is null for types that hold no references.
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
    std::ptrdiff_t offset;  // in bytes, from the start of an object of this class
};

class ClassInfo {
public:
    std::string name;      // "Molotov"
    std::string fullName;  // with its namespace: "profile::StatisticsManager"
    const ClassInfo* base = nullptr;
    std::vector<FieldInfo> fields;  // inherited ones first
    std::map<std::string, std::function<void(void*)>> methods;
    Referable* (*create)() = nullptr;              // null for abstract classes and records
    void* (*fromReferable)(Referable*) = nullptr;  // casts an object to this class
    bool (*isInstance)(const Referable&) = nullptr;
    unsigned hooks = 0;  // components only: flags of the hooks that the class overrides

    const FieldInfo* FindField(std::string_view fieldName) const;
    // Calls a method by name. Returns false if there is none.
    bool Call(Referable& object, const std::string& method) const;
    // Reads each member of the JSON object into the field of that name. All other fields keep their values.
    void Read(void* object, const Json& json, Reader& reader) const;
    Json Write(const void* object) const;
    void Copy(void* to, const void* from, const CopyMap& copies) const;
    bool IsA(const ClassInfo& other) const;

    // Returns the registered class with this simple or full name. Null if there is none, or if several
    // classes share the simple name.
    static const ClassInfo* Find(const std::string& name);
    // Returns the table of the object's class, or of its nearest base class that has one. Null if there is
    // none.
    static const ClassInfo* Of(const Referable& object);
    static std::vector<const ClassInfo*> All();
    // Without `isFoundByName`, only Of() finds the class, not Find() or All().
    static void Register(const std::type_info& type, const ClassInfo& (*info)(), bool isFoundByName = true);
    static std::string NameOf(const std::type_info& type);

private:
    // The parts of Class and MakeTable that don't depend on the type: compiled only once.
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
        info.Inherit(ClassOf<Base>(), OffsetOf(static_cast<Base*>(ImaginaryObject())));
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
    // Adds several members to the table. `names` lists their names, such as "height, length".
    template <class... M>
    void Fields(const char* names, const M&... members) {
        info.AddFields(names, {{&TypeOf<M>(), OffsetOf(&members)}...});
    }
    // Adds the members that FIELDS or RECORD and DescribeMore list. No vptr check: the sanitizer would look
    // for a real object at ImaginaryObject().
    __attribute__((no_sanitize("vptr"))) void AddListedMembers() {
        if constexpr (requires { ImaginaryObject()->ListFields(*this); })
            ImaginaryObject()->ListFields(*this);
        if constexpr (requires { T::DescribeMore(*this); }) T::DescribeMore(*this);
    }

private:
    // The address of an imaginary object, to compute the offsets of its bases and members. Any address but
    // null will do.
    static T* ImaginaryObject() { return reinterpret_cast<T*>(std::uintptr_t(4096)); }
    static std::ptrdiff_t OffsetOf(const void* part) {
        return static_cast<const char*>(part) - reinterpret_cast<const char*>(ImaginaryObject());
    }

    ClassInfo& info;
};

template <class T>
concept Described = requires(Class<T>& c) { T::Describe(c); };

// True for classes with FIELDS: their table is compiled only in the file that has their REGISTER or
// DEFINE_FIELDS.
template <class T>
concept HasExternalTable = requires(T& object, Class<T>& c) {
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
    if constexpr (HasExternalTable<T>)
        return TableOf(static_cast<Class<T>*>(nullptr));
    else
        return MakeTable<T>();
}

// Use FIELDS inside a class, with its name, its base class, and the members for its table. Members that are
// declared after it are public.
#define FIELDS(TYPE, BASE, ...)                            \
public:                                                    \
    friend const ClassInfo& TableOf(Class<TYPE>*);         \
    template <std::same_as<TYPE> Self>                     \
    static void Describe(Class<Self>& c) {                 \
        c.AddListedMembers();                              \
    }                                                      \
    template <std::same_as<Class<TYPE>> Table>             \
    void ListFields(Table& c) {                            \
        c.template Extends<BASE>();                        \
        c.Fields(#__VA_ARGS__ __VA_OPT__(, ) __VA_ARGS__); \
    }

// Use RECORD inside a plain struct, with its name and the members for its table.
#define RECORD(TYPE, ...)                      \
    template <std::same_as<TYPE> Self>         \
    static void Describe(Class<Self>& c) {     \
        c.AddListedMembers();                  \
    }                                          \
    template <std::same_as<Class<TYPE>> Table> \
    void ListFields(Table& c) {                \
        c.Fields(#__VA_ARGS__, __VA_ARGS__);   \
    }

#define DEFINE_FIELDS(TYPE)                                          \
    static_assert(Described<TYPE>, "give " #TYPE " its own FIELDS"); \
    [[maybe_unused]] const ClassInfo& TableOf(Class<TYPE>*) {        \
        return MakeTable<TYPE>();                                    \
    }

#define REGISTER_JOIN2(a, b) a##b
#define REGISTER_JOIN(a, b) REGISTER_JOIN2(a, b)
#define REGISTER(TYPE)                                                          \
    DEFINE_FIELDS(TYPE)                                                         \
    [[maybe_unused]] static const bool REGISTER_JOIN(registered, __COUNTER__) = \
        (ClassInfo::Register(typeid(TYPE), &ClassOf<TYPE>), true);

#include "engine/core/Values.h"
