// The end of a match: the losing team's last fighter gets up to be finished off. He dies in a finishing
// scene, or collapses if the throw misses. Then the result is shown. docs/architecture.md, "The end of a
// match", lists the functions in order.

#include "engine/host/Host.h"
#include "engine/ui/DebugGui.h"
#include "game/IGameScreen.h"
#include "game/characters/Character.h"
#include "game/match/ArrowDragger.h"
#include "game/match/Level.h"
#include "game/world/CameraController.h"
#include "game/world/EffectsManager.h"
#include "sound/Sounds.h"

namespace {
constexpr float WINNERS_DELAY = 0.3f, MEDAL_SECONDS = 0.4f, HEADER_SECONDS = 1, CROWD_CHEER_DELAY = 1.5f;
constexpr float HALF_WAY = 0.5f;         // part of the camera move until the loser's remains are out of view
constexpr float LOST_MEDAL_HEIGHT = 80;  // world units
constexpr float GLANCE_SECONDS = 0.6f;   // camera's move to the winner, if the next duel follows at once
constexpr float WINNER_SHOWN_SECONDS = 0.5f;  // before the next duel
constexpr float FATALITY_TARGET_SCALE = 1.8f;
constexpr float CLOSING_VIEW_HEIGHT = 400;  // world units that the closing view shows above the floor
}  // namespace

void Level::FatalityManager_OnFatalityStart() {
    ScaleFatalityTargetColliders(1);
    CameraController->SetMinOrthographicSize(cameraSettings.minOrthoGraphicSizeFatality);
    CameraController->SetScaleWithDuration(CameraController->CurrentMinScale(),
                                           cameraScaleToFatalityMinDuration);
    camera.SetCameraFollowToCharacter(Vector3(0), 3);
    if (IsDuel() && teams.fatalityTarget) Decide(teams.IsSecondTeamCharacter(teams.fatalityTarget));
}

// When all fighters of a team have fallen, the one nearest to the team's origin becomes the fatality target
// and waits to be finished off. Usually it is the waiting team; but fighters who burn or slide out of bounds
// may fall in their own team's turn.
void Level::CheckFatalityTarget() {
    if (teams.fatalityTarget) return;
    int beaten = 3 - teams.numberPlayer;
    if (!teams.IsDefeated(beaten) && IsDuel()) beaten = teams.numberPlayer;
    if (!teams.IsDefeated(beaten)) return;
    Ref<Character> target = teams.ClosestToOrigin(teams.Team(beaten).characters);
    teams.fatalityTarget = teams.Team(beaten).center = target;
    target->IsFinishHim = true;
    // The finishing throw must hit him, even if he was frozen or able to dodge.
    target->ice.Melt();
    target->ResetDodgeAbility();
}

// The fatality target gets up in a turn of his own team, so that team is next, whichever is active now.
bool Level::IsFinishingDue() const {
    return IsDuel() && teams.fatalityTarget && teams.fatalityState == ::FatalityState::None;
}
bool Level::IsOthersTurnNext() const {
    return IsFinishingDue() ? teams.TeamNumberOf(teams.fatalityTarget) != teams.numberPlayer : isTurnable;
}

// Called when the losing team's turn begins. The first time, the winner gets a throw to finish the fatality
// target off; the second time, that throw has missed.
Routine Level::PlayFinishingTurn() {
    const bool isWon = teams.IsSecondTeamCharacter(teams.fatalityTarget);
    if (teams.fatalityState == ::FatalityState::None) {
        if (director && !isWon) co_await director->OfferResurrection(*this);
        ActivateFinishHimScreen(teams.fatalityTarget->CharacterVoiceType());
        teams.fatalityState = ::FatalityState::FinishHimScreen;
        co_return;
    }
    Decide(isWon);  // before the offer: the player may quit while it is shown
    const bool hadTwoChances = IsSecondChanceUsed;
    if (director && isWon && !hadTwoChances) co_await director->OfferSecondChance(*this);
    if (IsSecondChanceUsed != hadTwoChances) {
        ShowFinishHimPrompt(teams.fatalityTarget->CharacterVoiceType());
        co_return;
    }
    teams.fatalityState = ::FatalityState::FatalityOrKill;
    KillFinishHimCharacter();
}

void Level::ActivateFinishHimScreen(CharacterVoiceType voiceType) {
    if (std::exchange(isFinishHimScreenActive, true)) return;
    inPlay.ForceEmittedObjectsCollidersDisable();
    const CharacterList winners = teams.AliveCharacters(3 - teams.TeamNumberOf(teams.fatalityTarget));
    for (const Ref<Character>& winner : winners) winner->ice.Melt();  // frozen, they couldn't throw
    teams.fatalityExecutor = teams.CalculateFatalityExecutorCharacter(winners);
    if (!teams.fatalityExecutor) return KillFinishHimCharacter();  // both sides went down together
    teams.fatalityExecutor->PrepareForFinishHimScreen();
    teams.fatalityTarget->PrepareForFinishHimScreen();
    ScaleFatalityTargetColliders(FATALITY_TARGET_SCALE);
    CameraController->StartBlur();
    CameraController->Light(teams.fatalityTarget->BodyTransform());
    if (IGameScreen* screen = GameScreen()) screen->HideHeader(HEADER_SECONDS, {});
    ShowFinishHimPrompt(voiceType);
    StartRoutine(RepeatFinishHimPrompt(voiceType));
}

// New players may not realise that it's their turn to throw, so the prompt is repeated.
Routine Level::RepeatFinishHimPrompt(CharacterVoiceType voiceType) {
    constexpr float PATIENCE = 6;  // seconds without aiming
    do {
        co_await NextPhysicsStep();
        if (ArrowDragger && ArrowDragger->ConsumeIdleTimeout(PATIENCE)) ShowFinishHimPrompt(voiceType);
    } while (teams.fatalityState == ::FatalityState::FinishHimScreen && !IsLevelFinished);
}

void Level::ShowFinishHimPrompt(CharacterVoiceType voiceType) {
    if (IGameScreen* screen = GameScreen()) screen->ShowFinishHim(voiceType != CharacterVoiceType::Woman);
}

// Scales the colliders of the fatality target, who is easier to hit than other fighters. The first collider
// is the trunk's; those of all other body parts are its children and grow with it.
void Level::ScaleFatalityTargetColliders(float scale) {
    if (teams.fatalityTarget && !teams.fatalityTarget->FollowBones().empty())
        teams.fatalityTarget->FollowBones().front()->Object().SetLocalScale(scale);
}

void Level::KillFinishHimCharacter() {
    Ref<Character> target = teams.fatalityTarget.As<Character>();
    if (!target) return;
    Decide(teams.IsSecondTeamCharacter(target));  // now, as it takes him a while to fall
    target->KillFinishHimCharacter();
    if (teams.IsOnlyPlayersFighter(target)) return;
    StartRoutine([this]() -> Routine {
        co_await Seconds(cameraMoveToWinnerDuration / 2 + CROWD_CHEER_DELAY);
        Sounds::PlayAudioWithKey("crowd_glee");
    });
}

bool Level::CountsForAwards(const Ref<CharacterBase>& victim) const {
    return areAwardsEarned && teams.IsActiveFirstTeam() && teams.IsSecondTeamCharacter(victim);
}

void Level::OnCharacterDead(const Ref<Character>& character) {
    if (!teams.IsDeadBody(character)) {
        teams.deadCharacters.push_back(character);
        Host::Report("Death", {{"character", character->Object().Name()}});
    }
    if (teams.IsFatalityTarget(character)) OnLastCharacterDead(character);
}

// Reports the result once, as soon as it is certain: a player who quits during the finishing scene has still
// won.
void Level::Decide(bool isWon) {
    if (std::exchange(isDecided, true)) return;
    IsFirstTeamWin = isWon;
    ReportDecision();
}

// Stops the turns. Returns false if the match was already over.
bool Level::Finish(bool isWon) {
    turns.Stop();
    if (std::exchange(IsLevelFinished, true)) return false;
    Decide(isWon);
    return true;
}

void Level::OnLastCharacterDead(const Ref<Character>& deadCharacter) {
    if (!Finish(teams.IsSecondTeamCharacter(deadCharacter))) return;
    CameraController->RemoveBlur();
    isFinishHimScreenActive = false;
    if (!deadCharacter->HasLocalPlayer()) SwitchActiveArcher();
    StartRoutine(ShowWinners(deadCharacter));
}

Routine Level::ShowWinners(Ref<Character> deadCharacter) {
    const int winning = teams.IsFirstTeamCharacter(deadCharacter) ? 2 : 1;
    const Ref<Character> winner = teams.Team(winning).center;
    // The closing view shows the winner. In the campaign it always shows the player's fighter, who gets a
    // medal for second place if he has lost. The winner's medal appears behind his back, because characters
    // who join in the finishing scene come from the other side.
    const bool isPlayerBeaten = matchSettings.isCampaign && winning == 2;
    const Ref<Character> shownFighter = winner && !isPlayerBeaten ? winner : deadCharacter;
    const bool hasNextDuel = matchSettings.hasNextDuel && !isPlayerBeaten, hasMedal = winner && !hasNextDuel;
    const float towardsMiddle =
        gameEndCamerahorizontalOffset * 2 / 3 * (teams.IsFirstTeamCharacter(shownFighter) ? 1.f : -1.f);
    // If the player's fighter has died in a finishing scene, the camera doesn't move sideways: his remains
    // are in view, and may lie far from his body.
    const bool hadScene = isPlayerBeaten && teams.fatalityState == ::FatalityState::FinishHimScreen;
    const Vector2 floor(
        (hadScene ? CameraController->Position() : shownFighter->BodyTransform()->Position()).x,
        teams.GetOriginPosition(shownFighter).y);
    Vector3 medal = isPlayerBeaten ? Vector3(floor.x - towardsMiddle, floor.y + LOST_MEDAL_HEIGHT, 0)
                                   : shownFighter->BodyTransform()->Position() - Vector3(towardsMiddle, 0, 0);
    // If a teammate stands where the medal goes, it hangs below his face, as if he wore it.
    constexpr float BESIDE_MEDAL = 110, WORN_MEDAL_HEIGHT = -35;  // units
    for (const Ref<Character>& one : teams.AliveCharacters(winning))
        if (one != shownFighter && std::abs(one->BodyTransform()->Position().x - medal.x) < BESIDE_MEDAL)
            medal.y = floor.y + WORN_MEDAL_HEIGHT;

    const float moveSeconds = hasNextDuel ? GLANCE_SECONDS : cameraMoveToWinnerDuration;

    if (!hasNextDuel) co_await Seconds(WINNERS_DELAY);
    for (const Ref<Character>& one : teams.AliveCharacters(winning)) one->PlayRandomizedWinAnimation();
    if (hasMedal) {
        CameraController->Show(floor, CLOSING_VIEW_HEIGHT, moveSeconds);
    } else {
        camera.NavigateToCharacter(shownFighter, moveSeconds, &cameraMoveToWinnerCurve, towardsMiddle / 2);
        CameraController->SetScaleWithDuration(cameraSettings.minScale, 1);
    }
    const float nameSeconds = moveSeconds * HALF_WAY,
                medalSeconds = isPlayerBeaten ? 0 : moveSeconds - nameSeconds;
    co_await Seconds(nameSeconds);
    if (IGameScreen* screen = GameScreen()) screen->ShowWinner(winning);
    co_await Seconds(medalSeconds);
    if (hasMedal)
        if (Ref<SceneObject> effect = EffectsManager::Instance()->CreateEffect(
                AssetLink(isPlayerBeaten ? "effects/StageLost" : "effects/StageCompleted"), fxsTransform))
            effect->SetPosition(medal);
    co_await Seconds(moveSeconds - nameSeconds - medalSeconds);

    co_await Seconds(hasNextDuel ? WINNER_SHOWN_SECONDS : MEDAL_SECONDS);
    EndLevel(deadCharacter);
}

void Level::EndLevel(const Ref<CharacterBase>&) {
    if (!std::exchange(isEnded, true)) StartRoutine(ReportResult());
}

Routine Level::ReportResult() {
    if (director) co_await director->BeforeResult(*this);
    PlayEndLevelAudio();
    OnStageLevelEnd(IsFirstTeamWin);
}

void Level::PlayEndLevelAudio() {
    if (!IsFirstTeamWin && !defeatSound.empty()) return Sounds::PlayAudioWithKey(defeatSound);
    if (!IsFirstTeamWin && !IsDuel()) return;  // nobody has won
    Sounds::PlayAudioWithKey(victorySound);
    Sounds::PlayAudioWithKey("crowd_glee_low_volume");
    StartRoutine([]() -> Routine {
        co_await Seconds(1);
        Sounds::StopAudioWithKey("crowd_glee_low_volume", 2);
    });
}

void Level::CustomGUI_OnDebugGUI() {
    auto end = [this](bool isWon) {
        if (Finish(isWon)) EndLevel(isWon ? teams.CharacterSecond() : teams.CharacterFirst());
    };
    if (DebugGui::Button(0, 100, 200, 100, "Win")) end(true);
    if (DebugGui::Button(0, 225, 200, 100, "Lose")) end(false);
    const bool isOursToAim =
        teams.ActiveTeamNumber() == 1 && ArrowDragger && ArrowDragger->IsDraggingEnabled();
    if (isOursToAim && DebugGui::Button(220, 875, 200, 100, "Change Formation")) RearrangeNext(true);
}
