#pragma once
// Names of the physics layers, from assets/settings/PhysicsLayers.json.

#include <string>
#include <string_view>

namespace Layers {
int Find(std::string_view name);  // -1 when there is none
std::string NameOf(int layer);    // its number when it has no name
void Clear();                     // the file is read again at the next call
}  // namespace Layers
