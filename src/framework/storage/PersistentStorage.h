#pragma once
// Stores a few texts separately from the player's data, such as the ID of this installation. Each change is
// on the disk when the function returns. The functions don't throw.

#include <string>

namespace PersistentStorage {
bool Set(const std::string& key, const std::string& value);  // false when it could not be written
std::string Get(const std::string& key);                     // empty when it is missing or can't be read
bool Remove(const std::string& key);
}  // namespace PersistentStorage
