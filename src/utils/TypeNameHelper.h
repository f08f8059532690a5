#pragma once
// Names of types as people write them, for messages: "Shop.Table<string, int>".

#include <string>
#include <typeinfo>

namespace TypeNameHelper {
// Full names have their namespaces and outer classes before them.
std::string GetTypeDisplayName(const std::type_info& type, bool fullName = true);
}  // namespace TypeNameHelper
