// Every weapon ends a duel with its own finishing scene, at every place, for every build of body, whichever
// side wins: it begins, strikes, ends in time, logs no error and leaves nothing behind.

#include "flow/WholeGame.h"
#include "game/match/LevelsManager.h"

namespace {

constexpr int PARTS = 6;  // side by side

class Endings : public WholeGame, public testing::WithParamInterface<int> {};

TEST_P(Endings, PlayWell) {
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
INSTANTIATE_TEST_SUITE_P(Part, Endings, testing::Range(0, PARTS));

}  // namespace
