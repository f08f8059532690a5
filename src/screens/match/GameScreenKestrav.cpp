#include "screens/match/GameScreenKestrav.h"

#include "engine/core/Clock.h"
#include "engine/host/Host.h"
#include "engine/scene/Resources.h"
#include "flow/GameManager.h"
#include "flow/campaign/StagesManager.h"
#include "game/fatalities/FatalityBase.h"
#include "game/match/ArrowDragger.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "game/modes/Zombies.h"
#include "game/weapons/WeaponActivation.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/TouchManager.h"
#include "meta/StatisticsManager.h"
#include "screens/Fighters.h"
#include "screens/match/PointsSigns.h"
#include "sound/Sounds.h"
#include "ui/PopupManager.h"
#include "ui/ScreenManager.h"
#include "ui/toolkit/LocalisationManager.h"
#include "ui/toolkit/Portraits.h"
#include "utils/Scheduler.h"

static constexpr float TARGET_SPACING = 150;  // pixels

REGISTER(GameScreenKestrav)

void GameScreenKestrav::OnEnable() {
    Subscribe(Level::OnPlayerChanged, &GameScreenKestrav::Level_OnPlayerChanged);
    Subscribe(Level::OnPlayerTurnStart, &GameScreenKestrav::Level_OnPlayerTurnStart);
    Subscribe(Level::OnStageLevelStart, &GameScreenKestrav::Level_OnStageLevelStart);
    Subscribe(Level::OnDecided, &GameScreenKestrav::Level_OnDecided);
    Subscribe(Level::OnCameraReachedPlayerOnTurnStart, &GameScreenKestrav::ExplainTapInFlight);
    Subscribe(Level::OnWeaponTapped, [] { statisticsManager->SetHasTappedWeapon(true); });
    Subscribe(Level::OnThrow, [] {
        const Teams& teams = levelsManager->CurrentLevel()->teams;
        if (teams.IsFatalityExecutingReady() && teams.fatalityExecutor->HasLocalPlayer())
            statisticsManager->SetHasMadeFinishingThrow(true);
    });
    Subscribe(ArrowDragger::OnStartTargeting, &GameScreenKestrav::ArrowDragger_OnStartTargeting);
    Subscribe(Level::OnThrow, [this] {
        // Hide whose turn it is, but keep news, such as the ability that the computer uses.
        if (!turnsLabel->IsShowingNews()) DismissNews();
    });
    Subscribe(CharacterBase::OnHurt, [this](CharacterBase*, float) {
        if (turnsLabel->IsShowingNews()) DismissNews();  // the sign could cover the damage number
    });
    Subscribe(FatalityManager::OnFatalityStart, [this] { DismissNews(); });
    Subscribe(FatalityBase::OnBrutalityShowed, &GameScreenKestrav::FatalityBase_OnBrutalityShowed);
    Subscribe(LevelZombies::OnAirStrikeReady,
              [this] { ShowLastingNews({"plane", "mode.zombies.help", "mode.zombies.help.line", {}}); });
    // Announces a new record as soon as it is reached, in the middle of the show.
    Subscribe(StatisticsManager::OnScoreChanged, [this,
                                                  before = statisticsManager->Score()](int score) mutable {
        Ref<Level> level = levelsManager->CurrentLevel();
        const int last = std::exchange(before, score), record = level ? level->CurrentSettings().record : 0;
        if (record == 0 || last > record || score <= record) return;
        ShowLastingNews({"trophy", "ui.show.record", "ui.game.record", {ToText(score)}});
        Sounds::PlayAudioWithKey("crowd_glee");
    });
    if (arrowAnimation) Subscribe(arrowAnimation->OnEvent, &GameScreenKestrav::OnArrowsAnimationEvent);
}

void GameScreenKestrav::Pause() {
    if (!gameManager->IsGameRunning()) return;
    if (gameManager->CurrentGameType != GameType::Multiplayer) {
        gameManager->SetIsGamePaused(true);
        screenManager->HideCurrentScreen(false);
    }
    popupManager->ShowPopup(PopupType::Pause);
}

// ------------------------------------------------------------------------------------------------- opening

void GameScreenKestrav::Show(Action onFinished, bool immediately, float delay) {
    gameManager->SetIsGamePaused(false);
    ShowTeams();
    ShowModeSigns();
    ShowProgress();
    if (!immediately) DropHeader();
    BaseKestrevScreen::Show(std::move(onFinished), immediately, delay);
}

void GameScreenKestrav::ShowTeams() {
    auto introduce = [](const CharacterSprite& portrait, Image& icon, const std::string& name,
                        GameScreenHealthBar& bar) {
        Portraits::Show(icon, portrait.art, portrait.part);
        if (!name.empty()) bar.SetName(name);
    };
    introduce(levelsManager->FirstCharacterSpritePortrait(), *playerIcon, NameOf(1), *playerHealthBar);
    introduce(levelsManager->SecondCharacterSpritePortrait(), *enemyIcon, NameOf(2), *enemyHealthBar);
    distanceMark->SetSprite(false);
}

// Each side show has a HUD of its own, in a child named after its GameType. It replaces the health
// bars.
void GameScreenKestrav::ShowModeSigns() {
    bool hasOwn = false;
    for (GameType type : {GameType::AppleShoot, GameType::BirdsHunt, GameType::Zombies})
        if (Ref<SceneObject> signs = Object().Find(ToText(type))) {
            const bool isPlayed = gameManager->CurrentGameType == type;
            signs->SetActive(isPlayed);
            hasOwn |= isPlayed;
        }
    for (const Ref<GameScreenHealthBar>& bar : {playerHealthBar, enemyHealthBar})
        bar->Object().SetActive(!hasOwn);
}

// Localisation key of the fighter's short name.
std::string GameScreenKestrav::NameOf(int team) const {
    const Ref<Character>& fighter = levelsManager->SelectedCharacter(team);
    return fighter ? Fighters::ShortName(fighter->CharacterNameType()) : "";
}

void GameScreenKestrav::ShowProgress() {
    const Ref<StageConfiguration> stage = stagesManager->StageConfig();
    // A row of targets shows the stage's progress, one for each duel. It is hidden if there is only one duel,
    // as a single target looks like something to hit.
    const bool isInStage = stage && stagesManager->IsActive && stage->LevelsCount() > 1;
    progressDotsContainer->Object().SetActive(isInStage);
    if (!isInStage) return;
    const int current = stagesManager->LevelIndex();
    duelLabel->SetKey("ui.game.duel", {ToText(current + 1), ToText(stage->LevelsCount())});
    if (current > 0 && arrowAnimation) {
        arrowAnimation->Object().SetActive(true);
        arrowAnimation->Play(0, Format("idle_stage{}", current), false);
    }
    // Centre the row if it has fewer targets than the layout, and move the arrow along.
    const float aside = 0.5f * float(int(progressDots.size()) - stage->LevelsCount()) * TARGET_SPACING;
    auto shift = [aside](const SceneObject& object) {
        Element* element = Element::Of(object);
        element->SetAnchoredPosition(element->AnchoredPosition() + Vector2(aside, 0));
    };
    if (arrowAnimation) shift(arrowAnimation->Object());
    for (int i = 0; i < int(progressDots.size()); ++i) {
        const Ref<Image>& dot = progressDots[std::size_t(i)];
        shift(dot->Object());
        dot->Object().SetActive(i < stage->LevelsCount());
        if (i < current) dot->SetTint(completedLevelColor);
        if (i != current) continue;
        dot->SetTint(currentLevelColor);
        dot->Object().SetLocalScale(increasedScale);
    }
}

void GameScreenKestrav::DropHeader() {
    constexpr float SECONDS = 0.6f;
    const Vector2 place = headerRectTransform->AnchoredPosition();
    headerMoving = Tween::To(
        this, SECONDS, [this](Vector2 now) { headerRectTransform->SetAnchoredPosition(now); },
        place + Vector2(0, 1.5f * headerRectTransform->Size().y), place);
    headerMoving.SetEase(Ease::OutBack);
}

// ---------------------------------------------------------------------------------------------- level start

void GameScreenKestrav::Level_OnStageLevelStart() {
    constexpr float DELAY = 1.5f;
    Later(this, DELAY, [this] { ShootStageArrow(); });
    ShowGoal();
}

static constexpr float TRANSITION_SECONDS = 0.7f;

// While the screen transition opens, shows the goal of a side show and what ends it. Duels have none: they
// only explain a weak team.
void GameScreenKestrav::ShowGoal() {
    static const std::map<GameType, std::pair<const char*, std::string>> GOALS{
        {GameType::AppleShoot, {"apple", "mode.apple_shoot"}},
        {GameType::BirdsHunt, {"bird", "mode.birds_hunt"}},
        {GameType::Zombies, {"zombie", "mode.zombies"}}};
    const auto goal = GOALS.find(gameManager->CurrentGameType);
    if (goal == GOALS.end()) return ExplainWeakTeam();
    Later(this, TRANSITION_SECONDS, [this, &goalInfo = goal->second] {
        turnsLabel->ShowNews({goalInfo.first, goalInfo.second + ".goal", goalInfo.second + ".end", {}}, true);
    });
}

// Returns what a player may take for a bug when a duel begins: less health than usual or, for a new player,
// missing fighters. Nothing in the stage's first duel, which the versus screen announces.
std::optional<GameScreenTurnsLabel::News> GameScreenKestrav::WeakTeamNews() const {
    constexpr int NEW_PLAYER_MATCHES = 40;  // matches after which players know that the fallen stay away
    using News = GameScreenTurnsLabel::News;
    const Ref<LevelConfiguration> duel = stagesManager->LevelConfig();
    if (!stagesManager->IsActive || !duel || stagesManager->LevelIndex() == 0) return {};
    if (duel->HasLessHealth())
        return News{"", "ui.game.less_health", "ui.game.less_health.line", {ToText(duel->Health())}};
    if (stagesManager->FallenCount() > 0 && statisticsManager->MatchesCount() <= NEW_PLAYER_MATCHES)
        return News{"", "ui.game.missing", "ui.game.missing.line", {}};
    return {};
}
void GameScreenKestrav::ExplainWeakTeam() {
    if (const auto news = WeakTeamNews())
        Later(this, TRANSITION_SECONDS, [this, news] { turnsLabel->ShowNews(*news, true); });
}

// Before a team's first throw, explains that some weapons can be tapped in flight. A single player sees this
// until the first such tap; two players always do, as one of them may be new to the game. Not shown if the
// message about a weak team is.
void GameScreenKestrav::ExplainTapInFlight() {
    Ref<Level> level = levelsManager->CurrentLevel();
    Ref<WeaponGeneral> weapon = level->ActiveWeapon();
    const bool areTwo = level->teams.LocalPlayerCount() == 2;
    if (!weapon || !level->IsDuel() || level->teams.fatalityTarget ||
        level->teams.ActiveShootingCharacter()->ShotsCount() > 0 ||
        (!areTwo && statisticsManager->HasTappedWeapon()) || WeakTeamNews())
        return;
    const auto& all = weapon->Activations();
    if (std::none_of(all.begin(), all.end(),
                     [](const auto& one) { return one && one->Type() == WeaponActivationType::Tap; }))
        return;
    // With two players, the title still says whose turn it is.
    if (areTwo) {
        const int team = level->teams.ActiveTeamNumber();
        const std::string turn = LocalisationManager::LocalizedStringOrSource("ui.game.turn.player");
        return turnsLabel->ShowNews({"", Format(turn, team), "ui.game.second_act.line", {}}, team == 1);
    }
    // If a tutorial begins now, wait for it: its page pauses the match, and the ability that it asks for is
    // shown on the same sign.
    StartRoutine([this, level]() -> Routine {
        constexpr float SOON = 0.4f;
        co_await Seconds(SOON);
        co_await Until([this] { return !turnsLabel->Object().IsLive(); });
        if (level && level->FirstTeamShotsCount == 0 && !level->ArrowDragger->IsPlayerDragging())
            turnsLabel->ShowNews({"", "ui.game.second_act", "ui.game.second_act.line", {}}, true);
    });
}

void GameScreenKestrav::ShootStageArrow() {
    constexpr float TARGETS_LEAVE = 1, TARGETS_STAY = 3;
    if (!arrowAnimation || areTargetsDismissed || !progressDotsContainer->Object().IsLive()) return;
    arrowAnimation->Object().SetActive(true);
    arrowAnimation->Play(0, Format("stage{}", stagesManager->LevelIndex() + 1), false);
    DismissTargets(TARGETS_LEAVE, TARGETS_STAY);
}

void GameScreenKestrav::DismissTargets(float seconds, float delay) {
    if (!progressDotsContainer->Object().IsLive()) return;
    targetsLeaving.Kill();
    const Ref<Element> targets = progressDotsContainer;
    const Vector2 place = targets->AnchoredPosition();
    const float scale = targets->Object().LocalScale().x;
    targetsLeaving = Tween::Run(this, seconds, [=](float t) {
        targets->SetAnchoredPosition(place * (1 - t));
        targets->Object().SetLocalScale(scale * (1 - t));
    });
    targetsLeaving.SetEase(Ease::InBack).Delay(delay);
}

// Signs leave while a player aims: they would cover the aim and the weapon's path.
void GameScreenKestrav::ArrowDragger_OnStartTargeting() {
    constexpr float SECONDS = 0.3f;
    if (!std::exchange(areTargetsDismissed, true)) DismissTargets(SECONDS, 0);
    DismissNews();
}

// Shows news that stays for a while even if the player throws.
void GameScreenKestrav::ShowLastingNews(const GameScreenTurnsLabel::News& news) {
    constexpr float MIN_SHOWN = 2.5f;  // seconds
    turnsLabel->ShowNews(news, true);
    newsStayUntil = Clock::GameTime() + MIN_SHOWN;
}

void GameScreenKestrav::DismissNews() {
    if (Clock::GameTime() >= newsStayUntil) turnsLabel->SlideOut();
}

void GameScreenKestrav::OnArrowsAnimationEvent(const std::string& name) {
    if (name == "hit") Sounds::PlayAudioWithKey("arrow_hit_target_in_game_ui");
}

// ---------------------------------------------------------------------------------------------- in the match

void GameScreenKestrav::Level_OnPlayerChanged(int team) {
    Ref<Level> level = levelsManager->CurrentLevel();
    if (level && level->teams.FirstCharactersHealthSum() > 0 &&
        level->teams.SecondCharactersHealthSum() > 0 &&
        !level->teams.ShootingActiveCharacters().empty())  // all may be frozen
        ShowTurn(team);
    distanceMark->SetSprite(team != 1);
}

// With two players the first turn is announced too, so that both know who begins.
void GameScreenKestrav::Level_OnPlayerTurnStart() {
    Ref<Level> level = levelsManager->CurrentLevel();
    if (level && level->teams.LocalPlayerCount() == 2 &&
        level->FirstTeamShotsCount + level->SecondTeamShotsCount == 0)
        ShowTurn(level->teams.ActiveTeamNumber());
}

// "Your turn" and "their turn" only fit one player against the computer. Otherwise the fighter is named.
void GameScreenKestrav::ShowTurn(int team) {
    const int players = levelsManager->CurrentLevel()->teams.LocalPlayerCount();
    if (players == 2)
        return turnsLabel->ShowNews({"", NameOf(team), "ui.game.turn.player", {ToText(team)}}, team == 1);
    const std::string text = LocalisationManager::LocalizedStringOrSource(players != 1 ? NameOf(team)
                                                                          : team == 1  ? PLAYER_FIRST
                                                                                       : PLAYER_SECOND);
    if (team == 1)
        turnsLabel->ShowPlayerAnimation(text, players == 0);
    else
        turnsLabel->ShowEnemyAnimation(text);
}

static int Points(const Teams::CharacterList& team) {
    int sum = 0;
    for (const Ref<Character>& one : team) sum += int(std::ceil(std::max(one->Health() - 0.001f, 0.f)));
    return sum;
}

void GameScreenKestrav::SetFirstPlayerHealthFill(float value, float barSize, bool immediately) {
    playerHealthBar->SetValue(value, barSize, immediately);
    if (Ref<Level> level = levelsManager->CurrentLevel())
        playerHealthBar->SetPoints(Points(level->teams.AliveCharacters(1)));
}

void GameScreenKestrav::SetSecondPlayerHealthFill(float value, float barSize, bool immediately) {
    enemyHealthBar->SetValue(value, barSize, immediately);
    if (Ref<Level> level = levelsManager->CurrentLevel())
        enemyHealthBar->SetPoints(Points(level->teams.AliveCharacters(2)));
}

bool GameScreenKestrav::IsTouchOnGameField(const TouchInfo& touch) const {
    return !Ui::IsOverUi(touch.position);
}

// Called only in matches with a time limit for turns, so this also shows the timer.
void GameScreenKestrav::SetTurnTimerFill(float value, bool immediately) {
    turnTimer->Object().SetActive(true);
    turnTimer->SetFill(value, immediately);
}

void GameScreenKestrav::HideHeader(float duration, std::function<void()> callback) {
    headerMoving.Kill();
    const Vector2 away(0, headerRectTransform->Size().y / 2 + Host::ScreenSize().y);
    headerMoving = Tween::To(
        this, duration, [this](Vector2 now) { headerRectTransform->SetAnchoredPosition(now); },
        headerRectTransform->AnchoredPosition(), away);
    headerMoving.SetEase(Ease::InQuad).OnComplete(std::move(callback));
}

// Lets a sign pop up, with an overshoot that dies away.
TweenSequence GameScreenKestrav::PopOut(const Ref<SceneObject>& sign) {
    sign->SetLocalScale(0);
    sign->SetActive(true);
    TweenSequence sequence(this);
    float from = 0;
    for (auto [scale, seconds] : {std::pair(1.2f, 0.5f), {0.9f, 0.2f}, {1.05f, 0.2f}, {1.f, 0.2f}}) {
        sequence.Append(
            Tween::To(this, seconds, [sign](float now) { sign->SetLocalScale(now); }, from, scale));
        from = scale;
    }
    return sequence;
}

void GameScreenKestrav::ShowFinishHim(bool isMan) {
    Sounds::PlayAudioWithKey(isMan ? "finish_him" : "finish_her");
    Sounds::PlayAudioWithKey("finish_him_appear");
    // With two players, show who may finish off the victim.
    if (const Ref<Level> level = levelsManager->CurrentLevel(); level->teams.LocalPlayerCount() == 2)
        ShowTurn(3 - level->teams.TeamNumberOf(level->teams.fatalityTarget));
    finishHimImage->SetEnabled(isMan);
    finishHerImage->SetEnabled(!isMan);

    TweenSequence sequence = PopOut(finishHimContainer);
    sequence.Wait(0.3f);
    sequence.Append(
        Tween::To(this, 0.2f, [this](float now) { finishHimContainer->SetLocalScale(now); }, 1.f, 0.f));
    sequence.Then([this] { finishHimContainer->SetActive(false); });
}

void GameScreenKestrav::OnFrame() {
    finishingThrowHint->SetActive(NeedsFinishingThrowHint());
}

// True while the match waits for a player's first finishing throw: "Finish him!" may look like the beginning
// of a scene to watch.
bool GameScreenKestrav::NeedsFinishingThrowHint() const {
    Ref<Level> level = levelsManager->CurrentLevel();
    return level && level->ArrowDragger && level->ArrowDragger->IsDraggingEnabled() &&
           !level->ArrowDragger->IsPlayerDragging() && level->teams.IsFatalityExecutingReady() &&
           !finishHimContainer->IsActive() && !statisticsManager->HasMadeFinishingThrow();
}

// Accompanies a brutal finishing scene with a sign, the announcer's voice and a cheering crowd.
void GameScreenKestrav::FatalityBase_OnBrutalityShowed(float delay, bool withAnnouncer, bool withCrowd) {
    constexpr float SIGN_LANDS = 0.42f;  // seconds until the sign lands and the announcer speaks
    Later(this, delay, [this, withAnnouncer, withCrowd] {
        brutalitySign->Play();
        Sounds::PlayAudioWithKey("brutality_sign");
        if (withAnnouncer) Later(this, SIGN_LANDS, [] { Sounds::PlayAudioWithKey("brutality"); });
        if (withCrowd) Sounds::PlayAudioWithKey("crowd_glee");
    });
}

void GameScreenKestrav::UpdateAppleMisses(int missCount) {
    if (Ref<AppleShootSigns> signs = Object().GetBelow<AppleShootSigns>()) signs->ShowMisses(missCount);
}

void GameScreenKestrav::SetZombiesProgressBarValue(float value) {
    if (Ref<ZombiesSigns> signs = Object().GetBelow<ZombiesSigns>()) signs->ShowWaves(value);
}

// At the end of a side show, shows the score.
void GameScreenKestrav::Level_OnDecided(bool) {
    const auto show = levelsManager->CurrentLevel().As<LevelForPoints>();
    if (!show) return;
    const bool isRecord = show->IsNewRecord();  // a show can be won without a record
    winnerImage->SetPiece(isRecord ? "ribbon_mustard" : "ribbon_rose");
    winnerLabel->SetText(
        Format(LocalisationManager::LocalizedStringOrSource(isRecord ? "ui.game.record" : "ui.game.points"),
               statisticsManager->Score()));
    PopOut(winnerContainer);
}

// The campaign's text is "victory" or "defeat", or calls for the next duel of the stage. Two players are told
// apart by their numbers, as both may have chosen the same fighter.
void GameScreenKestrav::ShowWinner(int team) {
    const Ref<Level> level = levelsManager->CurrentLevel();
    const char* const won = level->CurrentSettings().hasNextDuel ? "ui.game.next" : "ui.popup.result.victory";
    winnerImage->SetPiece(team == 1 ? "ribbon_mustard" : "ribbon_rose");
    auto text = [](const std::string& key) { return LocalisationManager::LocalizedStringOrSource(key); };
    winnerLabel->SetText(
        level->CurrentSettings().isCampaign    ? text(team == 1 ? won : "ui.popup.result.defeat")
        : level->teams.LocalPlayerCount() == 2 ? Format(text("ui.game.winner.player"), team)
                                               : Format(text("ui.game.winner"), text(NameOf(team))));
    PopOut(winnerContainer);
}
