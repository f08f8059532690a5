#include "utils/SingletonSceneBehaviour.h"

Ref<Component> MakeSingleton(const ClassInfo& type) {
    // A manager with a blueprint of its own must come from it; an empty one beside it would be kept for good.
    if (Resources::Exists("blueprints/managers/" + type.name + ".json"))
        throw std::logic_error(type.name + " was asked for before its blueprint was made");
    Ref<SceneObject> root = Scene::FindLive("AutoSingletons");
    if (!root) root = Scene::Create("AutoSingletons");
    Ref<Component> made = Scene::Create(type.name, root)->Add(type);
    CustomDebug::LogWarning("Create singleton : " + type.name);
    return made;
}
