#pragma once
// Fields and methods by name, as far as the table of a class has them.

#include "engine/core/Class.h"

namespace ReflectionHelper {

inline const FieldInfo* GetFieldInfo(const ClassInfo* type, const std::string& name) {
    return type ? type->FindField(name) : nullptr;
}

// The field itself. Null when there is none; an error when it is of another type.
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

// A call of that method on that object. Without such a method: an error, or an empty function.
std::function<void()> CreateDelegateToMethod(const ClassInfo& type, const std::string& name,
                                             const Ref<Referable>& instance, bool throwOnBindFailure = true);

}  // namespace ReflectionHelper
