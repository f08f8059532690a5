#pragma once
// Access to fields, methods and properties by name. Fields and methods are those that the class describes
// (engine/core/Class.h). Properties need a function of their own:
//
//     static void DescribeProperties(Properties<Archer>& c) {
//         c.Add("Health", &Archer::Health, &Archer::SetHealth);
//     }

#include <any>

#include "engine/core/Class.h"

struct PropertyInfo {
    std::function<std::any(const void* object)> get;
    std::function<void(void* object, const std::any& value)> set;  // empty if read-only
};

template <class T>
class Properties {
public:
    template <class V>
    void Add(const std::string& name, V (T::*get)() const) {
        all[name].get = [get](const void* object) {
            return std::any(std::decay_t<V>((static_cast<const T*>(object)->*get)()));
        };
    }
    template <class V, class Argument>
    void Add(const std::string& name, V (T::*get)() const, void (T::*set)(Argument)) {
        Add(name, get);
        all[name].set = [set](void* object, const std::any& value) {
            (static_cast<T*>(object)->*set)(std::any_cast<std::decay_t<V>>(value));
        };
    }
    static const PropertyInfo* Find(const std::string& name) {
        static const Properties described = [] {
            Properties properties;
            T::DescribeProperties(properties);
            return properties;
        }();
        auto found = described.all.find(name);
        return found == described.all.end() ? nullptr : &found->second;
    }

private:
    std::map<std::string, PropertyInfo> all;
};

namespace ReflectionHelper {

inline const FieldInfo* GetFieldInfo(const ClassInfo* type, const std::string& name) {
    return type ? type->FindField(name) : nullptr;
}

// Returns a pointer to the field, or null if there is none. Throws if the field has another type.
template <class T>
T* GetFieldValue(const ClassInfo* type, Referable& object, const std::string& name) {
    const FieldInfo* field = GetFieldInfo(type, name);
    if (!field) return nullptr;
    if (field->type != &TypeOf<T>()) throw std::bad_cast();
    return reinterpret_cast<T*>(static_cast<char*>(type->fromReferable(&object)) + field->offset);
}
template <class T>
void SetFieldValue(const ClassInfo* type, Referable& object, const std::string& name, T value) {
    if (T* field = GetFieldValue<T>(type, object, name)) *field = std::move(value);
}

// Returns a function that calls the method on `instance`. If there is no such method, throws or, without
// throwOnBindFailure, returns an empty function.
std::function<void()> CreateDelegateToMethod(const ClassInfo& type, const std::string& name,
                                             const Ref<Referable>& instance, bool throwOnBindFailure = true);

template <class T>
const PropertyInfo* GetPropertyInfo(const std::string& name) {
    return Properties<T>::Find(name);
}
// Returns nullopt if there is no such property. Throws if it has another type.
template <class V, class T>
std::optional<V> GetPropertyValue(const T& object, const std::string& name) {
    const PropertyInfo* property = GetPropertyInfo<T>(name);
    return property ? std::optional(std::any_cast<V>(property->get(&object))) : std::nullopt;
}
template <class V, class T>
void SetPropertyValue(T& object, const std::string& name, V value) {
    const PropertyInfo* property = GetPropertyInfo<T>(name);
    if (property && property->set) property->set(&object, std::move(value));
}
// These return a function that reads or sets a property of `object`. If there is no such property, they throw
// or return an empty function, like CreateDelegateToMethod.
template <class V, class T>
std::function<V()> CreateDelegateToPropertyGet(const Ref<T>& object, const std::string& name,
                                               bool throwOnBindFailure = true) {
    if (const PropertyInfo* property = GetPropertyInfo<T>(name))
        return [property, object] { return std::any_cast<V>(property->get(&*object)); };
    if (throwOnBindFailure) throw std::invalid_argument("there is no property " + name);
    return {};
}
template <class V, class T>
std::function<void(V)> CreateDelegateToPropertySet(const Ref<T>& object, const std::string& name,
                                                   bool throwOnBindFailure = true) {
    const PropertyInfo* property = GetPropertyInfo<T>(name);
    if (property && property->set)
        return [property, object](V value) { property->set(&*object, std::move(value)); };
    if (throwOnBindFailure) throw std::invalid_argument("there is no property " + name + " that can be set");
    return {};
}

}  // namespace ReflectionHelper
