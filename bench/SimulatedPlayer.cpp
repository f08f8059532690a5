/*
 * Plays the game without a display as a person would, and complains about whatever goes wrong on
 * the way. Play repeats small steps: it starts a session if none runs, throws when it is the
 * player's turn, and otherwise closes overlays or presses buttons; now and then it closes or kills
 * the game. Actions let time pass through WaitSeconds or Touch, which call Watch after each frame,
 * so the checks go on during all of them. The game's events report the beginning and end of duels,
 * from which the next duel is predicted and compared. Random choices come from one seeded source,
 * and dates are computed, so that a run can be repeated.
 */
#include "SimulatedPlayer.h"

#include <algorithm>
#include <cmath>

#include "HumanAim.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/host/Files.h"
#include "engine/host/Host.h"
#include "engine/host/Overlay.h"
#include "engine/host/Preferences.h"
#include "engine/host/Signals.h"
#include "engine/input/Input.h"
#include "engine/ui/Widgets.h"
#include "flow/GameManager.h"
#include "flow/Kestrev.h"
#include "flow/campaign/StagesManager.h"
#include "game/WeaponType.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterNameType.h"
#include "game/fatalities/FatalityManager.h"
#include "game/match/ArrowDragger.h"
#include "game/match/LevelsManager.h"
#include "game/weapons/WeaponGeneral.h"
#include "meta/RewardsManager.h"
#include "meta/StatisticsManager.h"
#include "sound/AudioSourceWrapper.h"
#include "ui/BaseKestrevPopup.h"
#include "ui/PopupManager.h"
#include "ui/ScreenManager.h"

namespace {

// Seconds. LONGEST_WAIT allows for the slowest weapon: cats that a team throws steeply fly for 3 s and bounce
// for another 3.
constexpr double LONGEST_WAIT = 7, LONGEST_SCENE = 20, STUCK_SECONDS = 60, LONGEST_MATCH = 900;
constexpr float FULL_PULL = 350;  // pixels
const Vector2 TOUCH_POSITION(960, 560);

// Buttons that lead on to the next duel, on any screen or popup.
constexpr const char* PROGRESS_BUTTONS[] = {"startButton",
                                            "freeCharacterButton",
                                            "continueButton",
                                            "okButton",
                                            "nextButton",
                                            "retryButton",
                                            "doNotOpenChestButton",
                                            "confirmReceiveChestRewardButton",
                                            "openChestButton",
                                            "giftTakeButton",
                                            "giftTakeWindowContinueButton",
                                            "resumeButton",
                                            "startAgainButton",
                                            "fightButton",
                                            "returnButton",
                                            "backButton",
                                            "closePopupButton",
                                            "noButton",
                                            "getRewardButton"};

// The slash makes the whole last part of the path count: "okButton" matches "popup/okButton", but
// not "popup/bookButton".
bool EndsWith(const std::string& path, const char* name) {
    return path.ends_with(std::string("/") + name);
}

// Null if there is no LevelsManager yet; asking this way doesn't require one.
Ref<Level> CurrentMatch() {
    Ref<LevelsManager> levels = LevelsManager::InstanceIfExist();
    return levels ? levels->CurrentLevel() : nullptr;
}

// Returns where to aim: at an opponent or fruit, or at the nearest fighter of a crowd. Otherwise aims at the
// sky, as flying targets will pass there sooner or later.
Vector3 AimPoint(const Level& match, const Character& shooter) {
    constexpr float SKY = 600;
    const Vector3 from = shooter.BodyTransform()->Position();
    if (match.teams.AimTargetCharacter()) return match.AimTarget();
    // Stays null unless the match is against a crowd with somebody alive; then the aim goes up and
    // to the right at 45 degrees.
    const Ref<Character> nearest =
        match.IsAgainstCrowd() ? Teams::Nearest(match.AliveTargets(), from) : Ref<Character>();
    return nearest ? nearest->BodyTransform()->Position() : from + Vector3(SKY, SKY, 0);
}

// Grows with throws of either side, so a changed sum tells that somebody has thrown.
int ShotsIn(const Level& match) {
    return match.FirstTeamShotsCount + match.SecondTeamShotsCount;
}

}  // namespace

SimulatedPlayer::~SimulatedPlayer() {
    if (isRunning) Stop(false);
}

// ------------------------------------------------------------------------------------------------- sessions

void SimulatedPlayer::Start() {
    // Each session gets its own mood: with a chance of 40 % the player reacts almost at once,
    // otherwise after 0.3 to 2 s. Tap and ability chances lie between zero and double the value of
    // the player's skill.
    mood.reactionSeconds = randomSource.Chance(0.4f) ? 0.05f : randomSource.Number(0.3f, 2);
    mood.aimSeconds = randomSource.Number(0.15f, 1.2f);
    mood.curiosity = randomSource.Chance(0.3f) ? 0.3f : 0.03f;
    mood.tapChance = randomSource.Number(0, 2) * playerSkill.tapChance;
    mood.abilityChance = randomSource.Number(0, 2) * playerSkill.abilityChance;
    const std::string seed = std::to_string(randomSource.Integer(1, 1'000'000));
    // The date is computed instead of real, so that the same seed always gives the same run.
    constexpr double AWAY = 600;  // seconds between two sessions
    // `seconds` holds the length of all earlier sessions. After two sessions of 500 s together,
    // the clock starts 500 + 2 × 600 = 1700 s after the first date.
    const DateTime date =
        DateTime(2026, 5, 1, 18) + TimeSpan::FromSeconds(seconds + AWAY * (closed + killed));
    isRunning = Host::Begin(
        {"--headless", "--profile", profile, "--seed", seed, "--clock", date.ToIso(), "--script", "-"},
        Kestrev());
    if (!isRunning) return Complain("the game didn't start");
    Signals::RestoreDefaults();  // Ctrl+C ends the whole run, not only this game
    Log::SetListener([this](Log::Level level, const std::string& message) {
        if (level == Log::Level::Error) Complain("the game logged the error \"" + message + "\"");
    });
    // Turns, hits and deaths count as signs of life for the check of long waits in Watch.
    Host::AddObserver([this](const std::string& event, const Json& details) {
        if (event == "OnTurnStart" || event == "Hit" || event == "Death") lastActionTime = Clock::RealTime();
        if (event == "OnStageLevelStart") BeginDuel();
        if (event == "OnDecided") EndDuel(details["value"]);
    });
    duelChecker = std::make_unique<DuelChecker>([this](const std::string& what) { Complain(what); });
    match = nullptr;
    // All of these times belong to the session's own clock, so values from the last session must
    // not remain.
    lastActionTime = lastScreenChange = inMenuSince = Clock::RealTime();
    WaitSeconds(0.5);
}

// Ends the session. If isKilled, simulates a killed game, which can't save any more: restores the player's
// file as it was before the game ended.
void SimulatedPlayer::Stop(bool isKilled) {
    // The steps depend on their order: the file is read once pending writes are finished, and put
    // back only after Host::End, so that it replaces whatever the game saved while ending.
    const std::string file = profile + "/player.json";
    Preferences::FinishWriting();  // so that the same seed always leaves the same file
    const std::optional<std::string> left = Files::Read(file);
    // Start needs the sum of all sessions to compute the next date.
    seconds += Clock::RealTime();
    if (std::exchange(isStartingAgain, false)) expectedDuel = {};  // the restart may not be saved yet
    ++(isKilled ? killed : closed);
    match = nullptr;
    duelChecker = nullptr;
    // Taken away before the game ends, so errors logged during the shutdown don't become
    // complaints.
    Log::SetListener(nullptr);
    Host::End();
    isRunning = false;
    if (isKilled && left) Files::WriteAtomically(file, *left);
    ResetGlobalState();
}

// Plays until this many more duels have begun; BeginDuel counts them. Returns early if the game
// doesn't start or the player is stuck, so callers have to compare `duels` to notice.
void SimulatedPlayer::Play(int more) {
    for (const int end = duels + more; duels < end && !isStuck;) {
        if (!isRunning) Start();
        if (!isRunning) return;
        if (Host::IsOver()) {
            Stop(false);
            continue;
        }
        // In one of 500 steps the player leaves the game, wherever he is. Half of these times the
        // game is killed, which tests that it continues from what was saved earlier.
        if (randomSource.Chance(0.002f)) {
            Stop(randomSource.Chance(0.5f));
            continue;
        }
        Ref<Level> now = CurrentMatch();
        const bool isPageOpen = bool(PopupManager::Instance()->ActivePopup()) || Overlay::IsOpen();
        // A throw needs a running match, no page above it, and a weapon that may be dragged.
        // Otherwise the player turns to overlays and then to buttons; if no button is pressed, a
        // wait of 0.1 s lets the game go on.
        if (now && !isPageOpen && !now->IsLevelFinished && now->ArrowDragger &&
            now->ArrowDragger->IsDraggingEnabled() && now->ActiveWeapon())
            Throw(*now);
        else if (!CloseOverlay() && (now && !isPageOpen ? !randomSource.Chance(0.002f) : true) &&
                 !PressRandomButton())
            WaitSeconds(0.1);
    }
}

// -------------------------------------------------------------------------------------------------- checks

void SimulatedPlayer::WaitSeconds(double time) {
    // Runs whole frames until the time has passed and checks the game after each one. Stops early
    // when NextFrame returns false, so callers can't rely on the full time.
    for (const double end = Clock::RealTime() + time; Clock::RealTime() < end && Host::NextFrame();) Watch();
}

// Collects what helps to understand a complaint: the duel, the last button, open screens and
// popups, and in a match also the weapons in play and the fighters who lie on the ground.
std::string SimulatedPlayer::DescribeState() const {
    const int stage = StagesManager::InstanceIfExist() ? StagesManager::Instance()->StageNumber() : 0;
    std::string where =
        Format("duel {}, stage {}, second {}, after {}", duels, stage, int(Clock::RealTime()), lastPressed);
    for (const char* open : {"screens", "popups"})
        where += Format(", {} {}", open, Host::State()[open].dump());
    if (!match) return where;
    where += Format("; side {} acts, {} actions pend", match->teams.ActiveTeamNumber(),
                    match->TurnActiveActions());
    for (const auto* weapons : {&match->inPlay.Weapons, &match->inPlay.EmittedWeapons})
        for (const Ref<WeaponGeneral>& weapon : *weapons)
            if (weapon)
                where += Format(", {}{} at {} {}", weapon->WeaponType(), weapon->IsActive() ? " active" : "",
                                int(weapon->Position().x), int(weapon->Position().y));
    for (int side : {1, 2})
        for (const Ref<Character>& one : match->teams.Team(side).characters)
            if (one && one->IsInRagdoll())
                where += Format(", {} lies at {} {}", one->CharacterNameType(), int(one->BoyPosition().x),
                                int(one->BoyPosition().y));
    return where;
}

void SimulatedPlayer::Complain(const std::string& what) {
    // Without a running game there is no state to describe.
    complaints.push_back(what + " (" + (isRunning ? DescribeState() : "before the start") + ")");
}

// Runs after each frame. Measures how long nobody has acted, reports waits and matches that last
// too long, and calls the other checks.
void SimulatedPlayer::Watch() {
    const double now = Clock::RealTime();
    Ref<Level> running = CurrentMatch();
    // Also true when a match has just gone. The aiming error is drawn anew, so the player has to
    // find his range again in each match.
    if (running != match) {
        match = running;
        lastActionTime = matchStartTime = now;
        lastShots = 0;
        error = RandomError(randomSource) * playerSkill.firstError;
    }
    // Time on a page, in a pause or outside a match is no waiting: the timer is moved along, so
    // that `waited` stays 0.
    if (!match || match->IsLevelFinished || GameTime::IsPaused() || Overlay::IsOpen() ||
        PopupManager::Instance()->ActivePopup()) {
        lastActionTime = now;
    } else {
        const int shots = ShotsIn(*match);
        const bool mayAim = match->ArrowDragger && match->ArrowDragger->IsDraggingEnabled();
        // While the player may aim, the game waits for him, not he for the game. Otherwise only a
        // new throw restarts the timer here; exchange returns the old sum and stores the new one.
        if (mayAim || std::exchange(lastShots, shots) != shots) lastActionTime = now;
    }
    const Ref<CharacterBase> held = match ? match->teams.fatalityTarget : nullptr;
    if (match && now > matchStartTime + LONGEST_MATCH) {
        Complain(Format("a match is still running after {} s", LONGEST_MATCH));
        // No time exceeds this, so the complaint comes only once per match.
        matchStartTime = INFINITE;
    }
    // During a fatality nobody can act, so the longer limit applies, and the wait doesn't count
    // for longestWait.
    const bool isScene = held && held->FatalityManager() && held->FatalityManager()->ActiveFatality();
    const double waited = now - lastActionTime;
    // A shorter wait than in the last frame means that somebody has acted. The complaint is
    // delayed until then to tell the full length: a state stored at 7 s and a wait that ends at
    // 9.37 s give "9.3 s". It bypasses Complain, which would add the present state instead of the
    // stored one.
    if (waited < currentWait && !longWaitState.empty())
        complaints.push_back(Format("no fighter acted for {} s ({})", int(currentWait * 10) / 10.f,
                                    std::exchange(longWaitState, "")));
    currentWait = waited;
    if (!isScene) longestWait = std::max(longestWait, waited);
    // Keeps the state of the moment when the limit was passed; later frames don't overwrite it.
    if (waited > (isScene ? LONGEST_SCENE : LONGEST_WAIT) && longWaitState.empty())
        longWaitState = DescribeState();
    duelChecker->Watch(match);
    CheckCoins();
    CheckSounds();
}

// Adds up coins owned, coins spent and coins of a reward that is still to be taken. Spending only
// moves coins from one part to another, so the sum should never shrink.
int SimulatedPlayer::EarnedCoins() const {
    constexpr int STEP = 5;  // coins are rounded down to multiples of 5
    int owed = 0;
    // Integer division rounds each reward on its own: 23 becomes 23 / 5 * 5 = 20.
    for (const StageRewardItem& item : RewardsManager::Instance()->Reward())
        if (item.rewardType == RewardType::Coins) owed += item.count / STEP * STEP;
    Ref<StatisticsManager> statistics = StatisticsManager::Instance();
    return statistics->Coins() + statistics->SpentCoins() + owed;
}

void SimulatedPlayer::CheckCoins() {
    if (!RewardsManager::InstanceIfExist() || !StatisticsManager::InstanceIfExist()) return;
    const int earnedCoins = EarnedCoins();
    // In the first match, coins may disappear: the tutorial sets them to the price of new abilities.
    if (earnedCoins < lastEarnedCoins && StatisticsManager::Instance()->MatchesCount() > 0)
        Complain(Format("{} coins disappeared without being spent", lastEarnedCoins - earnedCoins));
    // Stored even after a complaint, so each loss is reported once.
    lastEarnedCoins = earnedCoins;
}

// Reports looping sounds of a match that still play after some seconds in the menu.
void SimulatedPlayer::CheckSounds() {
    constexpr double GRACE_SECONDS = 3;
    const double now = Clock::RealTime();
    const bool isInMenu = !match && ScreenManager::InstanceIfExist() &&
                          ScreenManager::Instance()->IsOnTop(GUIScreenType::MenuKestrev);
    // Outside the menu the start is moved along, so the grace period begins when the menu appears.
    if (!isInMenu) inMenuSince = now;
    if (now - inMenuSince < GRACE_SECONDS) return;
    // Starts the period again, so the sounds are checked every 3 s and not in each frame.
    inMenuSince = now;
    for (const Ref<AudioSourceWrapper>& one : Scene::FindAll<AudioSourceWrapper>())
        if (one->TypeOfSound() == SoundType::Common && one->IsPlaying() && one->Loop())
            Complain("the sound \"" + one->key + "\" of a match still plays in the menu");
}

// Runs when the game announces a duel. Compares it with the one that EndDuel predicted and then
// expects the same duel again, in case the player leaves it before the end. The match must exist,
// and a campaign team must have a living fighter, as the first one is taken as its leader.
void SimulatedPlayer::BeginDuel() {
    Ref<StagesManager> campaign = StagesManager::Instance();
    ++duels;
    ++matchesPlayed[ToText(CurrentMatch()->GameType())];
    if (!campaign->IsActive) return;
    const Teams::CharacterList team = CurrentMatch()->teams.AliveFirstCharacters();
    currentDuel = {campaign->StageNumber(), campaign->LevelIndex(), int(team.size()),
                   team.front()->CharacterNameType()};
    int stages = 0;
    for (const Ref<WorldConfiguration>& world : campaign->Worlds()) stages += int(world->Stages().size());
    // Stages count from 0, so an expected stage equal to their number lies behind the last one.
    // The campaign then starts again, and whatever stage comes now is accepted.
    if (expectedDuel.stage == stages) {
        ++laps;
        expectedDuel.stage = currentDuel.stage;
    }
    // A restart holds only if this duel was begun from a screen whose path starts with
    // "StartStage"; after any other press it is forgotten.
    isStartingAgain &= lastPressed.starts_with("StartStage");
    if (isStartingAgain) expectedDuel = {.stage = expectedDuel.stage};
    // A negative stage means that nothing is known about the next duel. The number of fighters is
    // compared only if it is known and the same fighter leads, since another leader means another
    // team.
    if (expectedDuel.stage >= 0 &&
        (currentDuel.stage != expectedDuel.stage || currentDuel.duel != expectedDuel.duel))
        Complain(Format("the next duel should be duel {} of stage {}, but is duel {} of stage {}",
                        expectedDuel.duel, expectedDuel.stage, currentDuel.duel, currentDuel.stage));
    else if (expectedDuel.team > 0 && currentDuel.leader == expectedDuel.leader &&
             currentDuel.team != expectedDuel.team)
        Complain(Format("{} of the player's fighters were left, but {} are in the next duel",
                        expectedDuel.team, currentDuel.team));
    expectedDuel = currentDuel;
    // Unknown: if the player leaves this duel, it may start again with another number of fighters.
    expectedDuel.team = 0;
    // Counts a stage when its first duel begins, so each new try counts again.
    if (currentDuel.duel == 0) ++stagesBegun[campaign->CurrentWorldIndex()];
}

// Predicts the next duel from the result: after a defeat the same stage from its start, after a
// victory the next duel of the stage or, if there is none, the next stage. Winning duel 1 of stage
// 4 leads to duel 2 with the survivors, up to MAX_SURVIVORS.
void SimulatedPlayer::EndDuel(bool isWon) {
    Ref<Level> duel = CurrentMatch();
    if (!duel || !duel->CurrentSettings().isCampaign) return;
    won += isWon;
    // Only winning the last duel of a stage resets the count. Losing, then winning the first duel
    // and losing the second makes two losses.
    losses = isWon && !duel->CurrentSettings().hasNextDuel ? 0 : losses + !isWon;
    isStartingAgain = false;
    if (!isWon)
        expectedDuel = {.stage = currentDuel.stage};
    else if (duel->CurrentSettings().hasNextDuel)
        expectedDuel = {
            currentDuel.stage, currentDuel.duel + 1,
            std::min(int(duel->teams.AliveFirstCharacters().size()), StagesManager::MAX_SURVIVORS),
            currentDuel.leader};
    else
        expectedDuel = {.stage = currentDuel.stage + 1};
}

// ------------------------------------------------------------------------------------------------- actions

void SimulatedPlayer::Touch(Vector2 from, Vector2 to, float time) {
    // Drags one finger from one point to another at constant speed while the game runs; equal
    // points make a tap.
    Input::SendTouch(0, TouchPhase::Began, from);
    const double start = Clock::RealTime();
    for (double passed = 0; passed < time && Host::NextFrame(); passed = Clock::RealTime() - start) {
        // The position follows the clock and not the number of frames: 0.1 s into a drag of 0.5 s,
        // a fifth of the way is done.
        Input::SendTouch(0, TouchPhase::Moved, from + (to - from) * float(passed / time));
        Watch();
    }
    // The loop may end short of the target, so the exact end is sent before the finger lifts. The
    // wait after it lets the game see this position first.
    Input::SendTouch(0, TouchPhase::Moved, to);
    WaitSeconds(0.02);
    Input::SendTouch(0, TouchPhase::Ended, to);
    WaitSeconds(0.05);
}

// Throws the weapon, over cover if necessary. The error gets smaller with each throw.
void SimulatedPlayer::Throw(Level& duel) {
    // Frames run while the player reacts, uses an ability or drags. The match may end or change
    // meanwhile, so it is compared with this one before it is used again.
    const Ref<Level> before = &duel;
    WaitSeconds(mood.reactionSeconds);
    if (randomSource.Chance(mood.abilityChance)) UseAbility();
    if (!before || CurrentMatch() != before || !duel.ActiveWeapon() ||
        PopupManager::Instance()->ActivePopup())
        return;
    Ref<Character> shooter = duel.teams.ActiveShootingCharacter();
    if (!shooter) return;
    const ShootingInfo aim = AimOverCover(duel, *shooter, AimPoint(duel, *shooter));
    // The pull is proportional to the speed: half of the weapon's highest speed gives 175 pixels,
    // and a speed above the highest still gives 350.
    const float pull = FULL_PULL * std::min(aim.velocity / duel.ActiveWeapon()->MaxSpeed(), 1.f);
    // Two errors add up: one that lasts through the match and shrinks with each throw, and one
    // that is new each time.
    const float angle = aim.angle + error + RandomError(randomSource) * playerSkill.throwError;
    error *= playerSkill.errorKept;
    // Counted before the drag, to find out afterwards whether it led to a throw at all.
    const int shots = ShotsIn(duel);
    // The finger moves away from the target, as with a slingshot.
    Touch(TOUCH_POSITION, TOUCH_POSITION - Direction(angle) * pull, mood.aimSeconds);
    lastPressed = "a throw";
    if (!randomSource.Chance(mood.tapChance)) return;
    WaitForTap(duel);
    // Taps only if the same match goes on and something was thrown; otherwise the touch might land
    // on a page that has opened since.
    if (before && CurrentMatch() == before && ShotsIn(duel) > shots)
        Touch(TOUCH_POSITION, TOUCH_POSITION, 0.05f);
}

// Waits before tapping a weapon in flight: mostly for the best moment, sometimes for a random one.
void SimulatedPlayer::WaitForTap(Level& duel) {
    constexpr double LONGEST_FLIGHT = 3, FRAME = 0.01;
    if (randomSource.Chance(0.2f)) return WaitSeconds(randomSource.Number(0.2f, 1.2f));
    const Ref<Level> before = &duel;
    TapMoment moment;
    // Looks at the flight every 0.01 s and gives up after 3 s. Throw then taps anyway, if the
    // match is still the same.
    for (const double end = Clock::RealTime() + LONGEST_FLIGHT; Clock::RealTime() < end; WaitSeconds(FRAME))
        if (!before || CurrentMatch() != before || moment.HasCome(duel)) return;
}

// Presses a random ability button among those that can be touched; without one, does nothing and
// takes no time.
void SimulatedPlayer::UseAbility() {
    std::vector<std::string> there;
    for (const Json& one : Ui::Dump())
        if (one["touchable"].get<bool>() &&
            one["path"].get<std::string>().find("/abilityButtons[") != std::string::npos)
            there.push_back(one["path"]);
    if (there.empty()) return;
    std::string why;
    Ui::Press(lastPressed = randomSource.Element(there), why);
    WaitSeconds(0.7);
}

bool SimulatedPlayer::CloseOverlay() {
    if (!Overlay::IsOpen()) return false;
    // Mostly waits until the overlay has run out and a second more; in one of five cases tries to
    // close it after a second.
    WaitSeconds(randomSource.Chance(0.8f) ? Overlay::SecondsLeft() + 1 : 1);
    Overlay::Press(0);
    WaitSeconds(0.1);
    return true;
}

// True if a button leads on to the next duel. After losing a stage twice, the player takes the fighter
// offered for an ad instead of the free one.
bool SimulatedPlayer::IsProgressButton(const std::string& path) const {
    // EndDuel counts the losses and clears them when the stage is won.
    constexpr int LOSSES_BEFORE_AD = 2;
    if (losses >= LOSSES_BEFORE_AD) {
        if (EndsWith(path, "adCharacterButton")) return true;
        // These remain among the other buttons, so the player may still press them out of
        // curiosity or when nothing else leads on.
        if (EndsWith(path, "freeCharacterButton") || EndsWith(path, "retryButton")) return false;
    }
    return std::ranges::any_of(PROGRESS_BUTTONS, [&](const char* name) { return EndsWith(path, name); });
}

// Presses a random button, mostly one that leads on. False if no button was pressed.
bool SimulatedPlayer::PressRandomButton() {
    std::vector<std::string> progressButtons, others;
    for (const Json& one : Ui::Dump()) {
        if (!one["touchable"].get<bool>()) continue;
        const std::string path = one["path"];
        // Now and then a button for another game mode counts as one that leads on, so that these
        // modes are played too.
        const bool isSideShow = path.ends_with("/ModeButtonView") && randomSource.Chance(0.1f);
        (IsProgressButton(path) || isSideShow ? progressButtons : others).push_back(path);
    }
    const double now = Clock::RealTime();
    // Stands for what the player sees: the number of buttons of both kinds and, in a match, the
    // throws so far. As long as it stays the same, nothing seems to have changed.
    const std::string screenState =
        Format("{} {}", progressButtons.size(), others.size()) + (match ? ToText(ShotsIn(*match)) : "");
    if (std::exchange(lastScreenState, screenState) != screenState) lastScreenChange = now;
    if (now - lastScreenChange > STUCK_SECONDS) {
        Complain(Format("the buttons have led to no other screen for {} s", STUCK_SECONDS));
        // Ends the loop in Play. True is returned although nothing was pressed, so that Play
        // doesn't wait any longer.
        isStuck = true;
        return true;
    }
    const bool isDuel = match && !PopupManager::Instance()->ActivePopup();
    if (isDuel && !randomSource.Chance(0.01f)) return false;  // watches the duel
    // Other buttons are chosen if none leads on, or by curiosity if there are any. Both lists may
    // be empty, which the next line handles.
    const auto& choice = progressButtons.empty() || (!others.empty() && randomSource.Chance(mood.curiosity))
                             ? others
                             : progressButtons;
    if (choice.empty()) return false;
    WaitSeconds(mood.reactionSeconds);
    std::string why;
    lastPressed = randomSource.Element(choice);
    // Remembered until the next duel begins or ends, or the session stops, because a restart makes
    // the earlier prediction void.
    isStartingAgain |= lastPressed.ends_with("/startAgainButton");
    Ui::Press(lastPressed, why);  // does nothing if the button has disappeared meanwhile
    WaitSeconds(0.2);
    return true;
}
