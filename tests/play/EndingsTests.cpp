// Plays the finishing scene of every weapon, for victims of each build, in changing locations, with either
// team as the winner. Each must begin, harm the victim, end in time, log no error and leave nothing behind.

#include "engine/render/Particles.h"
#include "engine/scene/Resources.h"
#include "flow/WholeGame.h"
#include "game/WeaponType.h"
#include "game/characters/Character.h"
#include "game/characters/ShootingInfoUtility.h"
#include "game/fatalities/FatalityBase.h"
#include "game/fatalities/FatalityManager.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "game/weapons/WeaponGeneral.h"

namespace {

constexpr int PARTS = 6;  // tests that share the weapons, and can run in parallel

class Endings : public WholeGame, public testing::WithParamInterface<int> {};

TEST_P(Endings, PlayWithoutErrors) {
    Begin();
    Pass(1.5);
    const char* const victims[] = {"RobinHood", "ThorOdinson", "GrannyPurl",
                                   "KingKelp"};  // one of each build
    const std::vector<LocationType> places = AllOf<LocationType>();
    const std::vector<WeaponType> weapons = LevelsManager::Instance()->ObjectsSpawner()->WeaponsTypes();
    std::size_t round = 0;
    for (std::size_t i = std::size_t(GetParam()); i < weapons.size(); i += PARTS)
        for (const char* victim : victims) {
            const LocationType place = places[1 + round % (places.size() - 1)];
            Do(Format("rehearse {} {} {}{}", weapons[i], victim, place, ++round % 2 ? "" : " left"));
        }
}
// Plays all stagehands in the same way: they are other endings for scenes that were played a short while ago.
// The scenes before them leave different remains of the victim.
TEST_F(WholeGame, StagehandsPlayWithoutErrors) {
    Begin();
    Pass(1.5);
    bool isLeft = false;
    for (const Ref<FatalityBase>& one :
         Resources::Blueprint("Fatalities")->Get<Fatalities>()->StagehandBlueprints())
        for (const char* scene : {"Sword", "Watermelon", "Spear"})
            Do(Format("rehearse {}/{} GrannyPurl Camp{}", scene, one->Type().name,
                      std::exchange(isLeft, !isLeft) ? " left" : ""));
}
// A weapon starts the finishing scene. A second one of the same kind reaches the victim during the scene: it
// must remove itself without disturbing the scene.
TEST_F(WholeGame, ALateWeaponDoesNotDisturbTheScene) {
    constexpr float LONGEST = 4;  // seconds
    Begin();
    Pass(1.5);
    for (WeaponType kind : {WeaponType::Spinner, WeaponType::Raccoon}) {
        Do(Format("scene {}", kind));
        Do("until SceneStarted 90");
        Ref<Level> match = LevelsManager::Instance()->CurrentLevel();
        Ref<Character> winner = match->teams.ActiveCharacter();
        match->CreateWeapon(winner, kind);
        const Ref<WeaponGeneral> late = match->inPlay.GetWeapons(winner).front();
        late->SetShootingInfo(match->teams.fatalityTarget->BodyTransform()->Position() - Vector3(200, 0, 0),
                              {.velocity = late->MaxSpeed(), .ratio = 1});
        late->PrepareBeforeShoot(winner);
        late->Shoot();
        Pass(0.4);
        if (kind == WeaponType::Raccoon) late->Activate(WeaponActivationType::Tap);
        float seconds = 0;
        for (; late && seconds < LONGEST; seconds += 0.1f) Pass(0.1);
        EXPECT_LT(seconds, LONGEST) << ToText(kind);
    }
}
// If the player quits during a scene, its sounds and effects end, and nothing uses destroyed objects.
TEST_P(Endings, CanBeLeftInTheMiddle) {
    constexpr float INTO_SCENE = 1.7f;
    Begin();
    Pass(1.5);
    std::map<std::string, int> sounding;
    Host::AddObserver([&sounding](const std::string& event, const Json& line) {
        if (event == "SoundStarted") ++sounding[line.at("key")];
        if (event == "SoundStopped") --sounding[line.at("key")];
    });
    Logged log;
    const std::vector<WeaponType> weapons = LevelsManager::Instance()->ObjectsSpawner()->WeaponsTypes();
    for (std::size_t i = std::size_t(GetParam()); i < weapons.size(); i += PARTS) {
        Do(Format("scene {}", weapons[i]));
        Do("until SceneStarted 90");
        Pass(INTO_SCENE);
    }
    Do("debug Backstage");
    Pass(10);  // longer than any sound that isn't a loop
    EXPECT_FALSE(log.Has("empty reference"));
    for (const auto& [key, count] : sounding)
        EXPECT_TRUE(count <= 0 || key.starts_with("theme_")) << key << ": this sound still plays";
    for (SceneObject* object : Scene::Roots())
        EXPECT_FALSE(object->Get<ParticleEffect>()) << object->Name() << ": this effect still runs";
}
INSTANTIATE_TEST_SUITE_P(Part, Endings, testing::Range(0, PARTS));

}  // namespace
