#pragma once
// Readable names of types, for messages: "Shop.Table<string, int>".

#include <string>
#include <typeinfo>

namespace TypeNameHelper {
// With `fullName`, includes namespaces and outer classes.
std::string GetTypeDisplayName(const std::type_info& type, bool fullName = true);
}  // namespace TypeNameHelper
