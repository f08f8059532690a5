// How much of each location's scenery moves while a player aims.

#include <algorithm>
#include <cstdlib>
#include <string>

#include "Benchmarks.h"
#include "engine/core/Clock.h"
#include "engine/render/Device.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Resources.h"
#include "game/world/Location.h"
#include "game/world/LocationType.h"

namespace {

// Registers a benchmark for each location except None, which shows the location for six simulated
// seconds and reports how many percent of the pixels stayed as they were. A picture is taken every
// half second, 13 in all, and compared with the first one. A pixel that has once differed visibly
// counts as moved for good, even if it returns to its first colour.
constexpr int SECONDS = 6, FRAMES_PER_SECOND = 60;
constexpr int VISIBLE_CHANGE = 10;  // of 255: a smaller change goes unnoticed

Device::Pixels CaptureFrame() {
    Device::DrawFrame();
    return Device::ReadFrame();
}

// Returns the percentage of pixels that never change, seen by the camera as during an aim.
double StillPercentage(const std::string& name) {
    Ref<SceneObject> camera = Scene::Create("Camera");
    camera->Add<Camera>();
    camera->SetPosition({0, 390, -500});
    Ref<Location> place = Scene::Instantiate(Resources::Blueprint<Location>("locations/" + name));
    place->Init(nullptr);
    Device::Pixels first;
    std::vector<bool> hasMoved;
    for (int frame = 0; frame <= SECONDS * FRAMES_PER_SECOND; ++frame) {
        Scene::RunFrame({});
        place->UpdateLocation(1.f / FRAMES_PER_SECOND);
        if (frame % (FRAMES_PER_SECOND / 2)) continue;
        const Device::Pixels now = CaptureFrame();
        if (!frame) first = now, hasMoved.resize(now.colors.size() / 4);
        // Comparing with the first picture, not the previous one, lets slow changes add up until
        // they are visible. Each pixel has four values, so values 4 to 7 all mark pixel 1.
        for (std::size_t i = 0; i < now.colors.size(); ++i)
            if (std::abs(now.colors[i] - first.colors[i]) > VISIBLE_CHANGE) hasMoved[i / 4] = true;
    }
    Scene::Close();
    return 100. * double(std::count(hasMoved.begin(), hasMoved.end(), false)) / double(hasMoved.size());
}

void StillScenery(benchmark::State& state, const std::string& name) {
    for (auto _ : state) {
        if (!Device::Start(960, 540, true)) return state.SkipWithError("OpenGL ES 3 isn't available");
        // At most 97 % may stand still, so at least 3 % of the picture has to move.
        ReportAtMost(state, StillPercentage(name), 97);
        Device::Stop();
    }
}

// The initializer runs before main, so the benchmarks are known when main starts those that were
// asked for.
const bool ARE_REGISTERED = [] {
    for (LocationType place : AllOf<LocationType>())
        if (place != LocationType::None)
            benchmark::RegisterBenchmark(("scenery_percent_that_never_moves_in_" + ToText(place)).c_str(),
                                         StillScenery, ToText(place))
                ->Iterations(1);
    return true;
}();

}  // namespace
