#pragma once
// Screens, popups and parts of them from layout files; tools/art/ui/format.md tells what they say. Elements
// are put into the fields of their components by name; a field that gets none is one line in the log.

#include "engine/ui/Widgets.h"

namespace Layouts {
// As a blueprint, also under "@ui/NAME": Scene::Instantiate makes living copies.
Ref<SceneObject> Load(std::string_view name);
// A living copy in a parent, or in the canvas's safe area.
Ref<SceneObject> Make(std::string_view name, const Ref<SceneObject>& parent = nullptr);
template <class T>
Ref<T> Make(std::string_view name, const Ref<SceneObject>& parent = nullptr) {
    return Make(name, parent)->template Get<T>();
}
Ref<SceneObject> Root();           // the canvas itself, made on first use from the layout "Root"
Color Ink(std::string_view name);  // of assets/ui/inks.json
}  // namespace Layouts
