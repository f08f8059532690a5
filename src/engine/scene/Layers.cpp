#include "engine/scene/Layers.h"

#include "engine/scene/Resources.h"

namespace {

const std::vector<std::string>& Names() {
    static const std::vector<std::string> names = [] {
        std::vector<std::string> read;
        Json json = Resources::ReadJson("settings/PhysicsLayers.json");
        if (json.is_object() && json["layers"].is_array())
            for (const Json& name : json["layers"])
                read.push_back(name.is_string() ? name.get<std::string>() : "");
        return read;
    }();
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
