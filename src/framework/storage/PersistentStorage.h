#pragma once
// A few texts that are kept apart from the player's data, such as the identity of this installation. Each
// change is on the disk when the call returns. Nothing here raises an error.

#include <string>

namespace PersistentStorage {
bool Set(const std::string& key, const std::string& value);  // false when it could not be written
std::string Get(const std::string& key);                     // empty when it is missing or can't be read
bool Remove(const std::string& key);
}  // namespace PersistentStorage
