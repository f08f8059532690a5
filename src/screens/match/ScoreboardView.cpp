// A panel with the result of a side show: the score, the record and a comment. After a match for two
// players, it shows the winner.

#include "engine/scene/Resources.h"
#include "flow/GameManager.h"
#include "game/match/LevelsManager.h"
#include "game/modes/LevelForPoints.h"
#include "meta/RewardsManager.h"
#include "meta/StatisticsManager.h"
#include "screens/BankView.h"
#include "ui/BaseScreenView.h"
#include "ui/toolkit/Entrance.h"
#include "ui/toolkit/LocalisationManager.h"
#include "utils/StringExtension.h"

namespace {
struct Kind {
    GameType type;
    const char* piece;
    int good, great;  // points needed for a better comment
};
constexpr Kind KINDS[] = {{GameType::AppleShoot, "apple", 6, 15},
                          {GameType::BirdsHunt, "bird", 12, 30},
                          {GameType::Zombies, "zombie", 40, 110}};
}  // namespace

class ScoreboardView : public BaseScreenView {
public:
    FIELDS(ScoreboardView, BaseScreenView, scores, titleLabel, scoreImage, scoreLabel, recordLabel,
           recordSign, commentLabel, prizeLabel)

    void OnEnable() override {
        const GameType type = gameManager->CurrentGameType;
        const int score = statisticsManager->Score();
        const std::string key = "mode." + StringExtension::PascalToSnakeCase(ToText(type));
        if (type == GameType::VSHuman) return ShowWinner();
        titleLabel->SetText(LocalisationManager::LocalizedStringOrSource(key + ".name"));
        scoreLabel->SetText("0");
        recordLabel->SetText(ToText(statisticsManager->HighScore(type)));
        recordSign->SetActive(false);
        const bool isRecord = statisticsManager->IsRecordBroken;
        BankView::Count(scoreLabel, 0, score, [this](int points) {
            scoreLabel->SetText(ToText(points));
        }).OnComplete([this, isRecord] {
            if (isRecord) Entrance::StampIn(*recordSign);
        });
        // A popup in the middle of the side show also shows the coins won so far. On the result screen, they
        // have a place of their own.
        auto show = levelsManager->CurrentLevel().As<LevelForPoints>();
        prizeLabel->Object().Parent()->SetActive(show && show->Prize() > 0);
        if (show) prizeLabel->SetText(BankView::GainText(RewardsManager::ScaleReward(show->Prize())));
        for (const Kind& kind : KINDS) {
            if (kind.type != type) continue;
            scoreImage->SetPiece(kind.piece);
            // The top comment says that the zombies stay dead, so a team that was eaten never gets it.
            const bool isEaten = show && type == GameType::Zombies;
            const char* rank = score >= kind.great && !isEaten  ? ".great"
                               : score >= kind.good || isRecord ? ".good"
                                                                : ".poor";
            commentLabel->SetText(LocalisationManager::LocalizedStringOrSource(key + rank));
        }
    }

private:
    // With two players there is no score, only a winner.
    void ShowWinner() {
        scores->SetActive(false);
        titleLabel->SetKey("ui.game.winner.player", {ToText(gameManager->TwoPlayerWinner)});
        commentLabel->SetKey("mode.v_s_human.line");
        constexpr float LARGE = 1.7f, LARGER = 1.25f;  // scales; the missing scores leave room
        titleLabel->Object().SetLocalScale(LARGE);
        commentLabel->Object().SetLocalScale(LARGER);
        Element::Of(titleLabel->Object())->SetAnchoredPosition({0, 50});
        Element::Of(commentLabel->Object())->SetAnchoredPosition({0, -80});
    }

    Ref<SceneObject> scores;
    Ref<Label> titleLabel, scoreLabel, recordLabel, commentLabel, prizeLabel;
    Ref<Image> scoreImage;
    Ref<SceneObject> recordSign;
};
REGISTER(ScoreboardView)
