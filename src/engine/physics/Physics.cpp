/*
 * Runs the physics step in the scene's Solve phase and answers questions about layers. A layer
 * name becomes a bit number from 0 to 31, so a set of layers fits into one mask. The table of
 * colliding layers is read at the first question and then kept, so later edits of the settings
 * file have no effect while the program runs.
 */
#include "engine/physics/Physics.h"

#include "engine/core/Log.h"
#include "engine/physics/World.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Resources.h"

namespace {

constexpr int MAX_LAYERS = 32;

[[maybe_unused]] const bool isAdded =
    (Scene::AddWork(Scene::Phase::Solve, 0, [] { PhysicsWorld::Get().Step(); }), true);

// For each layer, a bit mask of the layers that it collides with.
std::array<unsigned, MAX_LAYERS> ReadMatrix() {
    std::array<unsigned, MAX_LAYERS> matrix{};
    Json json = Resources::ReadJson("settings/PhysicsLayers.json");
    if (!json.is_object() || !json.contains("touch")) return matrix;
    for (const auto& [name, others] : json["touch"].items()) {
        for (const Json& other : others) {
            int a = Physics::Layer(name), b = Physics::Layer(other.get<std::string>());
            // Sets the bit in both directions, so a pair has to be listed under only one of its
            // names.
            matrix[std::size_t(a)] |= 1u << b;
            matrix[std::size_t(b)] |= 1u << a;
        }
    }
    return matrix;
}

}  // namespace

int Physics::Layer(std::string_view name) {
    int layer = Layers::Find(name);
    if (layer >= 0 && layer < MAX_LAYERS) return layer;
    Log::WriteOnce(Log::Level::Error, Format("there is no physics layer \"{}\"", name));
    return 0;
}

std::string Physics::LayerName(int layer) {
    return Layers::NameOf(layer);
}

unsigned Physics::LayerMask(std::initializer_list<std::string_view> names) {
    unsigned mask = 0;
    for (std::string_view name : names) mask |= 1u << Layer(name);
    return mask;
}

unsigned CollisionMaskOf(int layer) {
    static const std::array<unsigned, MAX_LAYERS> matrix = ReadMatrix();
    return layer >= 0 && layer < MAX_LAYERS ? matrix[std::size_t(layer)] : 0;
}

bool Physics::LayersCollide(int a, int b) {
    // Checks b here because shifting by 32 or more is undefined; CollisionMaskOf checks a.
    return b >= 0 && b < MAX_LAYERS && (CollisionMaskOf(a) >> b & 1);
}

int Physics::BodyCount() {
    return PhysicsWorld::Get().BodyCount();
}

int Physics::ContactCount() {
    return PhysicsWorld::Get().ContactCount();
}
