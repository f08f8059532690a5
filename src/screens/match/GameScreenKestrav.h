/*
 * Gives match code one interface to drive and the screen system one screen to show. Health, misses
 * and the winner arrive through the screen's own methods, while the getters hand out the timer,
 * aim label and distance mark so that match code can update those parts directly. The private
 * handlers turn match events into signs and news. Two fields carry state between these calls:
 * newsStayUntil holds back the dismissal of news, and areTargetsDismissed records that the
 * progress targets have gone.
 */
#pragma once
// The match's HUD: both teams' health, whose turn it is, the aim, the distance to opponents out of view, and
// the call to finish an opponent off. While the match is paused, the HUD is hidden but stays open.

#include "engine/render/Particles.h"
#include "game/IGameScreen.h"
#include "screens/match/GameScreenHealthBar.h"
#include "screens/match/MatchSigns.h"
#include "screens/match/TurnTimer.h"
#include "ui/BaseKestrevScreen.h"

class GameScreenKestrav : public BaseKestrevScreen, public IGameScreen {
public:
    // These are text keys rather than text to display, and they are public so that code outside
    // the class can use the same ones.
    static constexpr const char* PLAYER_FIRST = "ui.game.turn.player_first";
    static constexpr const char* PLAYER_SECOND = "ui.game.turn.player_second";
    // The names here must match the members declared below, so renaming a member means changing
    // this list too. The turnTimer member is left out because DescribeMore registers it under
    // another name.
    FIELDS(GameScreenKestrav, BaseKestrevScreen, playerIcon, enemyIcon, headerRectTransform, playerHealthBar,
           enemyHealthBar, turnsLabel, powerAngleLabel, distanceMark, finishHimContainer, finishHimImage,
           finishHerImage, finishingThrowHint, winnerContainer, winnerImage, winnerLabel, arrowAnimation,
           progressDotsContainer, progressDots, duelLabel, currentLevelColor, completedLevelColor,
           increasedScale, brutalitySign)
    static void DescribeMore(auto& c) {
        // The registered name starts with a capital and so differs from the member's own name.
        // Data that refers to the field has to use "TurnTimer".
        c.Field("TurnTimer", &GameScreenKestrav::turnTimer);
        c.Method("Pause", &GameScreenKestrav::Pause);
    }

    void Show(Action onFinished, bool immediately, float delay) override;
    void Pause();
    // The back button pauses the match and does not leave it. Leaving takes a further choice in
    // the pause menu.
    void AndroidBackButtonPressed() override { Pause(); }
    IGameScreen* AsGameScreen() override { return this; }

    // The leading :: is needed because inside this class the plain name TurnTimer means this
    // method, which hides the type.
    Ref<::TurnTimer> TurnTimer() const override { return turnTimer; }
    // This is a plain pointer to a part that the screen holds, so the caller gets no share in its
    // ownership.
    IDraggerGizmos* DraggerGizmos() const override { return powerAngleLabel.Get(); }
    IDistanceMark* DistanceMark() const override { return distanceMark.Get(); }
    Ref<SceneObject> CurrentSceneObject() const override { return &Object(); }
    void SetFirstPlayerHealthFill(float value, float barSize, bool immediately) override;
    void SetSecondPlayerHealthFill(float value, float barSize, bool immediately) override;
    void SetTurnTimerFill(float value, bool immediately) override;
    // The call goes straight to the timer without a check, so turnTimer must be set before the
    // first call.
    void SetIsTurnTimeRunningOut(bool isRinging) override { turnTimer->SetIsClockRinging(isRinging); }
    void HideHeader(float duration, std::function<void()> callback) override;
    void ShowFinishHim(bool isMan) override;
    void ShowWinner(int team) override;
    bool IsTouchOnGameField(const TouchInfo& touch) const override;  // false on UI elements

    void UpdateAppleMisses(int missCount) override;
    void SetZombiesProgressBarValue(float value) override;

    void OnEnable() override;
    void OnFrame() override;

private:
    void ShowTeams();
    void ShowModeSigns();
    void ShowProgress();
    void DropHeader();
    TweenSequence PopOut(const Ref<SceneObject>& sign);
    std::string NameOf(int team) const;
    void Level_OnPlayerChanged(int team);
    void Level_OnPlayerTurnStart();
    void ShowTurn(int team);
    void ShowGoal();
    std::optional<GameScreenTurnsLabel::News> WeakTeamNews() const;
    void ExplainWeakTeam();
    void ExplainTapInFlight();
    bool NeedsFinishingThrowHint() const;
    void Level_OnStageLevelStart();
    void Level_OnDecided(bool isWon);
    void ShootStageArrow();
    void ShowLastingNews(const GameScreenTurnsLabel::News& news);
    void DismissNews();
    void DismissTargets(float seconds, float delay);
    void ArrowDragger_OnStartTargeting();
    void FatalityBase_OnBrutalityShowed(float delay, bool withAnnouncer, bool withCrowd);
    void OnArrowsAnimationEvent(const std::string& name);

    Ref<Image> playerIcon, enemyIcon;
    Ref<Element> headerRectTransform;
    Ref<GameScreenHealthBar> playerHealthBar, enemyHealthBar;
    Ref<GameScreenTurnsLabel> turnsLabel;
    Ref<GameScreenPowerAngleLabel> powerAngleLabel;
    Ref<DistanceMarkKestrav> distanceMark;
    Ref<SceneObject> finishHimContainer, finishingThrowHint;
    Ref<Image> finishHimImage, finishHerImage;
    Ref<SceneObject> winnerContainer;
    Ref<Image> winnerImage;
    Ref<Label> winnerLabel;
    Ref<Skeleton> arrowAnimation;  // hits the target of the current duel
    Ref<Element> progressDotsContainer;
    std::vector<Ref<Image>> progressDots;  // targets that show the stage's progress, one for each duel
    Ref<Label> duelLabel;                  // "Duel 1 of 3"
    Color currentLevelColor, completedLevelColor;
    Vector3 increasedScale{1};
    Ref<ParticleEffect> brutalitySign;
    Ref<::TurnTimer> turnTimer;
    TweenHandle headerMoving, targetsLeaving;
    bool areTargetsDismissed = false;  // true once the player has aimed, which hides the progress targets
    // It starts at 0, a time already reached, so news can be dismissed at once until a later time
    // is set.
    double newsStayUntil = 0;          // game time until which DismissNews has no effect
};
