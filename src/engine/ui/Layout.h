#pragma once
// Creates screens, popups and parts of them from layout files, which tools/art/ui/format.md describes. Fields
// of the components are linked to elements of the same name. If there is none, an error is logged.

#include "engine/ui/Widgets.h"

namespace Layouts {
// Returns the layout as a blueprint, for Scene::Instantiate. Content files call it "@ui/NAME".
Ref<SceneObject> Load(std::string_view name);
// Creates a live copy in the parent, or by default in the canvas's safe area.
Ref<SceneObject> Make(std::string_view name, const Ref<SceneObject>& parent = nullptr);
template <class T>
Ref<T> Make(std::string_view name, const Ref<SceneObject>& parent = nullptr) {
    return Make(name, parent)->template Get<T>();
}
Ref<SceneObject> Root();           // the canvas itself, made on first use from the layout "Root"
Color Ink(std::string_view name);  // a colour from assets/ui/inks.json
}  // namespace Layouts
