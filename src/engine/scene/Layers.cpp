/*
 * Maps physics layers to names: a name's position in the file's list is its layer number, and the
 * first lookup reads the file.
 */
#include "engine/scene/Layers.h"

#include "engine/scene/Resources.h"

namespace {

std::vector<std::string> names;
bool isRead = false;

const std::vector<std::string>& Names() {
    if (isRead) return names;
    // Set before reading, so a missing file isn't tried again until Clear.
    isRead = true;
    Json json = Resources::ReadJson("settings/PhysicsLayers.json");
    // Entries that aren't strings keep their place, or later layers would shift.
    if (json.is_object() && json["layers"].is_array())
        for (const Json& name : json["layers"])
            names.push_back(name.is_string() ? name.get<std::string>() : "");
    return names;
}

}  // namespace

int Layers::Find(std::string_view name) {
    auto found = std::find(Names().begin(), Names().end(), name);
    return found == Names().end() ? -1 : int(found - Names().begin());
}

std::string Layers::NameOf(int layer) {
    return layer >= 0 && std::size_t(layer) < Names().size() ? Names()[std::size_t(layer)] : ToText(layer);
}

void Layers::Clear() {
    names.clear();
    isRead = false;
}
