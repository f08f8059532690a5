// How much of each location's scenery moves while a player aims.

#include <algorithm>
#include <cstdlib>
#include <string>

#include "Figure.h"
#include "engine/core/Clock.h"
#include "engine/render/Device.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Resources.h"
#include "game/world/Location.h"
#include "game/world/LocationType.h"

namespace {

constexpr int SECONDS = 6, FRAMES = 60;
constexpr int SEEN = 10;  // of 255: a smaller change goes unnoticed

// Draws first, so that the picture shows the scene as it is now and not as it was at the last
// drawing.
Device::Pixels PictureNow() {
    Device::DrawFrame();
    return Device::ReadPicture();
}

// Returns the percentage of pixels that never change, seen by the camera as during an aim.
double ShareThatStandsStill(const std::string& name) {
    Ref<SceneObject> camera = Scene::Create("Camera");
    camera->Add<Camera>();
    camera->SetPosition({0, 390, -500});
    Ref<Location> place = Scene::Instantiate(Resources::Blueprint<Location>("locations/" + name));
    place->Init(nullptr);
    Device::Pixels first;
    std::vector<bool> hasMoved;
    // Runs one frame more than 6 × 60, so that the picture at the very end of the last second is
    // compared too.
    for (int frame = 0; frame <= SECONDS * FRAMES; ++frame) {
        Scene::RunFrame({});
        place->UpdateLocation(1.f / FRAMES);
        // Takes a picture every 30 frames, at frames 0, 30 … 360: 13 pictures, of which the first
        // is the reference.
        if (frame % (FRAMES / 2)) continue;
        const Device::Pixels now = PictureNow();
        if (!frame) first = now, hasMoved.resize(now.colors.size() / 4);
        // Each pixel has four values, so value 9 belongs to pixel 2. One value that differs by
        // more than SEEN is enough, and a pixel that has moved once stays marked even if it
        // returns to its first colour.
        for (std::size_t i = 0; i < now.colors.size(); ++i)
            if (std::abs(now.colors[i] - first.colors[i]) > SEEN) hasMoved[i / 4] = true;
    }
    Scene::Close();
    return 100. * double(std::count(hasMoved.begin(), hasMoved.end(), false)) / double(hasMoved.size());
}

void Places(benchmark::State& state, const std::string& name) {
    for (auto _ : state) {
        if (!Device::Start(960, 540, true)) return state.SkipWithError("nothing can be drawn");
        Figure(state, ShareThatStandsStill(name), 97);
        Device::Stop();
    }
}

// The initializer registers one benchmark for each location except None. One iteration is enough,
// as it already simulates all the seconds.
const bool ARE_REGISTERED = [] {
    for (LocationType place : AllOf<LocationType>())
        if (place != LocationType::None)
            benchmark::RegisterBenchmark(("percent_that_stands_still_in_" + ToText(place)).c_str(), Places,
                                         ToText(place))
                ->Iterations(1);
    return true;
}();

}  // namespace
