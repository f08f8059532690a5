// A location's sounds: its ambience, which lasts as long as the match, and splashes.

#include "engine/physics/Physics.h"
#include "flow/GameManager.h"
#include "flow/WholeGame.h"

namespace {

// Plays a custom match in the swamps and keeps two tallies by sound key, fed by the host's events:
// how often a sound has started, and how many of it are sounding now.
class Swamps : public WholeGame {
protected:
    void SetUp() override {
        Begin();
        // Listens before the match is started, so that the ambience, which begins with it, is
        // counted.
        Host::AddObserver([this](const std::string& event, const Json& line) {
            if (event == "SoundStarted") ++heard[line["key"]];
            if (event == "SoundStopped") --sounding[line["key"]];
            if (event == "SoundStarted") ++sounding[line["key"]];
        });
        for (const char* command :
             {"wait 1.5", "debug Backstage", "until ScreenOpened", "wait 1", "press placeSelector",
              "press SelectorList/Swamps", "press startCustomGameButton", "until OnTurnStart"})
            Do(command);
    }
    static void Drop(const char* name, const char* layer) {
        Ref<SceneObject> thing = Scene::Create(name);
        thing->SetLayer(layer);
        thing->SetPosition({0, 120, 0});
        thing->Add<RigidBody>();
        thing->Add<CircleCollider>();
        Pass(1);
        // Removes the thing after a second, before the next one falls.
        Scene::Destroy(thing);
    }
    std::map<std::string, int> heard, sounding;
};

TEST_F(Swamps, SplashUnderBodiesAndWeapons) {
    // The name matters as well as the layer: both bodies are CharacterParts, but hand_l falls
    // without a splash.
    Drop("hand_l", "CharacterParts");
    EXPECT_EQ(heard["water_splash"], 0);
    Drop("body", "CharacterParts");
    EXPECT_EQ(heard["water_splash"], 1);
    Drop("stone", "Weapon");
    EXPECT_EQ(heard["water_splash"], 2);
}

TEST_F(Swamps, FallSilentWithTheirMatch) {
    EXPECT_EQ(sounding["location_swamps"], 1);
    GameManager::Instance()->StopGame();
    Pass(0.1);
    EXPECT_EQ(sounding["location_swamps"], 0);
}

}  // namespace
