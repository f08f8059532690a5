// Whoever leaves a match always comes to something to play.

#include "WholeGame.h"
#include "flow/GameManager.h"
#include "game/match/LevelsManager.h"

namespace {

TEST_F(WholeGame, LeavingAMatchWithoutAMenuLeadsToTheNext) {
    Begin();
    Pass(4);
    Ref<Level> left = LevelsManager::Instance()->CurrentLevel();
    ASSERT_TRUE(left);
    ASSERT_FALSE(GameManager::Instance()->CanShowMenu());

    GameManager::Instance()->LeaveMatch();
    Pass(8);
    EXPECT_FALSE(left);
    EXPECT_TRUE(LevelsManager::Instance()->CurrentLevel());
    EXPECT_EQ(Host::State()["screens"], Json({"Game"}));
}

}  // namespace
