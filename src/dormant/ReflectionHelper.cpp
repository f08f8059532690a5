/*
 * Wraps a method, looked up by name, in a function without parameters.
 */
#include "dormant/ReflectionHelper.h"

std::function<void()> ReflectionHelper::CreateDelegateToMethod(const ClassInfo& type, const std::string& name,
                                                               const Ref<Referable>& instance,
                                                               bool throwOnBindFailure) {
    // Only type is captured by reference, so it must outlive the returned function.
    if (type.methods.contains(name)) return [&type, name, instance] { type.Call(*instance, name); };
    if (throwOnBindFailure) throw std::invalid_argument(type.name + " has no method " + name);
    return {};
}
