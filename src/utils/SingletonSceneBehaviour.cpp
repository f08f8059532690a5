/*
 * Creates managers on demand and keeps the functions that make manager types forget their
 * component. LoomSingleton adds such a function when its last counted component is destroyed, and
 * ResetSingletons runs them.
 */
#include "utils/SingletonSceneBehaviour.h"

#include "utils/CustomDebug.h"

static std::vector<void (*)()> resets;

void ResetSingletons() {
    // The list is emptied before the first reset runs, so no entry runs twice.
    for (void (*reset)() : std::exchange(resets, {})) reset();
}

void AddSingletonReset(void (*reset)()) {
    resets.push_back(reset);
}

void WarnOfSingleton(const std::string& message) {
    CustomDebug::LogWarning(message);
}

Ref<Component> MakeSingleton(const ClassInfo& type) {
    Ref<SceneObject> root = Scene::FindLive("AutoSingletons");
    if (!root) root = Scene::Create("AutoSingletons");
    const std::string blueprint = "managers/" + type.name;
    if (Resources::Exists("blueprints/" + blueprint + ".json")) {
        Ref<SceneObject> manager = Scene::Instantiate(Resources::Blueprint(blueprint), root);
        // Only a component of exactly this type counts, not a subclass. Without one, a bare object
        // is made below.
        for (const Ref<Component>& part : manager->GetAll<Component>())
            if (ClassInfo::Of(*part) == &type) return part;
    }
    Ref<Component> made = Scene::Create(type.name, root)->Add(type);
    CustomDebug::LogWarning("Create singleton : " + type.name);
    return made;
}
