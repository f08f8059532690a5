/*
 * Plays the campaign as a person would, by touches and button presses, and collects complaints
 * about what goes wrong. Play chooses one action after another: start or leave the game, throw,
 * see an advert through or press a button. Time passes in Pass and Touch, which call Watch after
 * each frame to check for stalls, lost coins and stray sounds. Events from the host call BeginDuel
 * and EndDuel, which predict the next duel in `next` and compare it with the one that comes. The
 * choices are drawn from `whim`, so their order matters for repeating a run.
 */
#include "Life.h"

#include <algorithm>
#include <cmath>

#include "Marksman.h"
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
constexpr double LONGEST_WAIT = 7, LONGEST_SCENE = 20, PATIENCE = 60, LONGEST_MATCH = 900;
constexpr float FULL_PULL = 350;  // pixels
const Vector2 FINGER(960, 560);

// Buttons that lead on to the next duel, on any screen or popup.
constexpr const char* ROADS[] = {"startButton",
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

// The slash makes the whole last part of the path count: "menu/feedbackButton" is not taken for
// "backButton".
bool EndsWith(const std::string& path, const char* name) {
    return path.ends_with(std::string("/") + name);
}

Ref<Level> CurrentMatch() {
    Ref<LevelsManager> levels = LevelsManager::InstanceIfExist();
    return levels ? levels->CurrentLevel() : nullptr;
}

// Returns where to aim: at an opponent or fruit, or at the nearest fighter of a crowd. Otherwise aims at the
// sky, as flying targets will pass there sooner or later.
Vector3 AimIn(const Level& match, const Character& shooter) {
    // Added to both axes, so this target lies 45 degrees up to the right of the shooter.
    constexpr float SKY = 600;
    const Vector3 from = shooter.BodyTransform()->Position();
    if (match.teams.AimTargetCharacter()) return match.AimTarget();
    const Ref<Character> nearest =
        match.IsAgainstCrowd() ? Teams::Nearest(match.Exposed(), from) : Ref<Character>();
    return nearest ? nearest->BodyTransform()->Position() : from + Vector3(SKY, SKY, 0);
}

// Callers compare two values of this sum to learn whether either side has thrown in between.
int ShotsIn(const Level& match) {
    return match.FirstTeamShotsCount + match.SecondTeamShotsCount;
}

}  // namespace

// The log listener and the observer hold a pointer to this object, so a running game has to end
// before it does.
Life::~Life() {
    if (isRunning) Stop(false);
}

// ------------------------------------------------------------------------------------------------- sessions

void Life::Start() {
    // Each session has its own mood. In 40% of them the player hardly pauses before acting,
    // otherwise he takes 0.3 to 2 s.
    mood.haste = whim.Chance(0.4f) ? 0.05f : whim.Number(0.3f, 2);
    mood.aimSeconds = whim.Number(0.15f, 1.2f);
    mood.curiosity = whim.Chance(0.3f) ? 0.3f : 0.03f;
    // The factor from 0 to 2 varies the person's habit between sessions, but keeps it on average.
    mood.taps = whim.Number(0, 2) * person.taps;
    mood.tricks = whim.Number(0, 2) * person.tricks;
    const std::string seed = std::to_string(whim.Integer(1, 1'000'000));
    // The date is computed instead of real, so that the same seed always gives the same run.
    constexpr double AWAY = 600;  // seconds between two sessions
    // `seconds` holds the playing time of the earlier sessions. After two of them with 900 s in
    // total, this one begins 900 + 2 * 600 = 2100 s, or 35 minutes, after the starting date.
    const DateTime date =
        DateTime(2026, 5, 1, 18) + TimeSpan::FromSeconds(seconds + AWAY * (closed + killed));
    isRunning = Host::Begin(
        {"--headless", "--profile", profile, "--seed", seed, "--clock", date.ToIso(), "--script", "-"},
        Kestrev());
    if (!isRunning) return Complain("the game doesn't start");
    Signals::LetGo();  // Ctrl+C ends the whole run, not only this game
    Log::SetListener([this](Log::Level level, const std::string& message) {
        if (level == Log::Level::Error) Complain("the game logs \"" + message + "\"");
    });
    // These handlers run while a frame is computed, so a call of Pass or Touch can change `duels`,
    // `next` and `losses`.
    Host::AddObserver([this](const std::string& event, const Json& details) {
        if (event == "OnTurnStart" || event == "Hit" || event == "Death") lastAct = Clock::RealTime();
        if (event == "OnStageLevelStart") BeginDuel();
        if (event == "OnDecided") EndDuel(details["value"]);
    });
    onlooker = std::make_unique<Onlooker>([this](const std::string& what) { Complain(what); });
    match = nullptr;
    // Watch and CheckSounds measure from these times, so none may be left over from the previous
    // session.
    lastAct = lastNews = calmSince = Clock::RealTime();
    Pass(0.5);
}

// Simulates a kill by restoring the player's data as they were on disk before the game ended.
void Life::Stop(bool isKilled) {
    const std::string file = profile + "/player.json";
    // The file is read before Host::End, which may save once more, and is written back after it.
    // Otherwise a kill would keep progress that a real one loses.
    Preferences::FinishWriting();  // so that the same seed always leaves the same file
    const std::optional<std::string> left = Files::Read(file);
    seconds += Clock::RealTime();
    if (std::exchange(isStartingAgain, false)) next = {};  // the restart may not be saved yet
    ++(isKilled ? killed : closed);
    // Both refer to the running game and are let go before it is taken down.
    match = nullptr;
    onlooker = nullptr;
    Log::SetListener(nullptr);
    Host::End();
    isRunning = false;
    if (isKilled && left) Files::WriteWhole(file, *left);
    ForgetGame();
}

void Life::Play(int more) {
    // The goal is relative, so repeated calls continue the same life. BeginDuel does the counting,
    // so the loop can end when the last duel has just begun.
    for (const int end = duels + more; duels < end && !isStuck;) {
        if (!isRunning) Start();
        if (!isRunning) return;
        // The game has ended by itself; the next pass starts it again.
        if (Host::IsOver()) {
            Stop(false);
            continue;
        }
        // Now and then the player leaves in the middle of whatever is going on, and half of these
        // times the game is killed instead of closed.
        if (whim.Chance(0.002f)) {
            Stop(whim.Chance(0.5f));
            continue;
        }
        Ref<Level> now = CurrentMatch();
        const bool isPageOpen = bool(PopupManager::Instance()->ActivePopup()) || Overlay::IsOpen();
        // A throw needs a running match with nothing open above it, a weapon, and permission to
        // drag. Otherwise an advert comes first, then a button; if none was pressed, a tenth of a
        // second passes so that the game can move on.
        if (now && !isPageOpen && !now->IsLevelFinished && now->ArrowDragger &&
            now->ArrowDragger->IsDraggingEnabled() && now->ActiveWeapon())
            Throw(*now);
        else if (!SeeAdvertThrough() && (now && !isPageOpen ? !whim.Chance(0.002f) : true) &&
                 !PressSomething())
            Pass(0.1);
    }
}

// -------------------------------------------------------------------------------------------------- checks

void Life::Pass(double time) {
    // May return early when the host has no further frame. The match can end or change in here, so
    // callers have to check what they held before the call.
    for (const double end = Clock::RealTime() + time; Clock::RealTime() < end && Host::NextFrame();) Watch();
}

std::string Life::Where() const {
    const int stage = StagesManager::InstanceIfExist() ? StagesManager::Instance()->StageNumber() : 0;
    std::string where =
        Format("duel {}, stage {}, second {}, after {}", duels, stage, int(Clock::RealTime()), lastPressed);
    for (const char* open : {"screens", "popups"})
        where += Format(", {} {}", open, Host::State()[open].dump());
    if (!match) return where;
    where +=
        Format("; side {} acts, {} actions pend", match->teams.NumberPlayer(), match->TurnActiveActions());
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

// Only collects, and the run goes on. The location is asked for just while the game runs, as Where
// reads the host's state.
void Life::Complain(const std::string& what) {
    complaints.push_back(what + " (" + (isRunning ? Where() : "before the start") + ")");
}

void Life::Watch() {
    const double now = Clock::RealTime();
    Ref<Level> running = CurrentMatch();
    // A new match restarts the time limits and draws a fresh error of aim, which Throw then
    // reduces.
    if (running != match) {
        match = running;
        lastAct = begunAt = now;
        lastShots = 0;
        error = Scatter(whim) * person.guess;
    }
    if (!match || match->IsLevelFinished || GameTime::IsPaused() || Overlay::IsOpen() ||
        PopupManager::Instance()->ActivePopup()) {
        // Nobody is expected to act while the match is over, paused or covered, so this time
        // doesn't count as waiting.
        lastAct = now;
    } else {
        const int shots = ShotsIn(*match);
        const bool mayAim = match->ArrowDragger && match->ArrowDragger->IsDraggingEnabled();
        // The player's own thinking time doesn't count either, and a throw by either side starts
        // the wait anew.
        if (mayAim || std::exchange(lastShots, shots) != shots) lastAct = now;
    }
    const Ref<CharacterBase> held = match ? match->teams.fatalityTarget : nullptr;
    if (match && now > begunAt + LONGEST_MATCH) {
        Complain(Format("a match has no end after {} s", LONGEST_MATCH));
        // Keeps the complaint from being repeated in each frame; the next match sets a real time
        // again.
        begunAt = INFINITE;
    }
    const bool isScene = held && held->FatalityManager() && held->FatalityManager()->ActiveFatality();
    const double waited = now - lastAct;
    // A stall is reported when it ends, because its length is known only then. If nobody acts for
    // 9.26 s, the place is noted just after 7 s, and the complaint follows with the next act and
    // says 9.2 s. The comparison needs `longestNow` from the previous frame, so that is
    // overwritten afterwards.
    if (waited < longestNow && !waitedAt.empty())
        complaints.push_back(
            Format("nobody acted for {} s ({})", int(longestNow * 10) / 10.f, std::exchange(waitedAt, "")));
    longestNow = waited;
    if (!isScene) longestWait = std::max(longestWait, waited);
    if (waited > (isScene ? LONGEST_SCENE : LONGEST_WAIT) && waitedAt.empty()) waitedAt = Where();
    onlooker->Watch(match);
    CheckBooks();
    CheckSounds();
}

// Everything the player has ever received: buying moves coins from one summand to the other, and
// collecting a reward moves them out of `owed`. So the sum may grow but not shrink.
int Life::Wealth() const {
    constexpr int STEP = 5;  // coins are rounded down to multiples of 5
    int owed = 0;
    // Each item is rounded by itself: 13 and 9 coins give 10 + 5 = 15, not 20.
    for (const StageRewardItem& item : RewardsManager::Instance()->Reward())
        if (item.rewardType == RewardType::Coins) owed += item.count / STEP * STEP;
    Ref<StatisticsManager> books = StatisticsManager::Instance();
    return books->Coins() + books->SpentCoins() + owed;
}

void Life::CheckBooks() {
    if (!RewardsManager::InstanceIfExist() || !StatisticsManager::InstanceIfExist()) return;
    const int wealth = Wealth();
    // The first tutorial sets the coins to the price of new abilities.
    if (wealth < richest && StatisticsManager::Instance()->MatchesCount() > 0)
        Complain(Format("{} coins are gone", richest - wealth));
    // Takes over a lower value too, so that one loss is reported once and not in each frame.
    richest = wealth;
}

// Reports looping sounds of a match that still play after some seconds in the menu.
void Life::CheckSounds() {
    constexpr double SETTLES = 3;
    const double now = Clock::RealTime();
    const bool isInMenu = !match && ScreenManager::InstanceIfExist() &&
                          ScreenManager::Instance()->IsOnTop(GUIScreenType::MenuKestrev);
    // Moves along outside the menu, so the difference below is the time spent in the menu without
    // a break. After a check it starts again, which repeats the check every 3 s.
    if (!isInMenu) calmSince = now;
    if (now - calmSince < SETTLES) return;
    calmSince = now;
    for (const Ref<AudioSourceWrapper>& one : Scene::FindAll<AudioSourceWrapper>())
        if (one->TypeOfSound() == SoundType::Common && one->IsPlaying() && one->Loop())
            Complain("\"" + one->key + "\" still sounds in the menu");
}

void Life::BeginDuel() {
    Ref<StagesManager> campaign = StagesManager::Instance();
    ++duels;
    ++played[ToText(CurrentMatch()->GameType())];
    // Duels outside the campaign are counted, but have no order that could be checked.
    if (!campaign->IsActive) return;
    const Teams::CharacterList team = CurrentMatch()->teams.AliveFirstCharacters();
    here = {campaign->StageNumber(), campaign->LevelIndex(), int(team.size()),
            team.front()->CharacterNameType()};
    int stages = 0;
    for (const Ref<WorldConfiguration>& world : campaign->Worlds()) stages += int(world->Stages().size());
    // EndDuel expects the stage after the one won. With 40 stages, winning number 39 leaves 40
    // here, which doesn't exist: the campaign is through, and whichever stage comes now is
    // accepted.
    if (next.stage == stages) {
        ++laps;
        next.stage = here.stage;
    }
    // Starting again counts only if the press that led here started a stage. Then the stage is
    // still checked, but the old duel and team no longer apply.
    isStartingAgain &= lastPressed.starts_with("StartStage");
    if (isStartingAgain) next = {.stage = next.stage};
    // A negative stage means that nothing is expected. The size of the team is compared only under
    // the same leader, since another one brings a team of his own.
    if (next.stage >= 0 && (here.stage != next.stage || here.duel != next.duel))
        Complain(Format("he should be in duel {} of stage {}, and is in duel {} of stage {}", next.duel,
                        next.stage, here.duel, here.stage));
    else if (next.team > 0 && here.leader == next.leader && here.team != next.team)
        Complain(Format("{} of his stood, and {} go on", next.team, here.team));
    // Until the duel is decided, the same one is expected again, in case the player leaves in the
    // middle.
    next = here;
    next.team = 0;  // unknown: if the player leaves, the next team may be another one
    if (here.duel == 0) ++begun[campaign->CurrentWorldIndex()];
}

void Life::EndDuel(bool isWon) {
    Ref<Level> duel = CurrentMatch();
    if (!duel || !duel->Numbers().isPlayersOwn) return;
    won += isWon;
    // Counts defeats since the last completed stage. Winning a duel that leads on to another keeps
    // the number: lost, won, lost gives 1, 1, 2, and completing the stage gives 0.
    losses = isWon && !duel->Numbers().leadsOn ? 0 : losses + !isWon;
    isStartingAgain = false;
    // A defeat leads back to the start of the stage, a win to its next duel with the survivors, up
    // to a maximum, and the last win to the next stage.
    if (!isWon)
        next = {.stage = here.stage};
    else if (duel->Numbers().leadsOn)
        next = {here.stage, here.duel + 1,
                std::min(int(duel->teams.AliveFirstCharacters().size()), StagesManager::MOST_SURVIVORS),
                here.leader};
    else
        next = {.stage = here.stage + 1};
}

// ------------------------------------------------------------------------------------------------- actions

void Life::Touch(Vector2 from, Vector2 to, float time) {
    Input::SendTouch(0, TouchPhase::Began, from);
    const double start = Clock::RealTime();
    // Moves the finger evenly: after 0.3 of 1.2 s it has covered a quarter of the way. If both
    // points are the same, this is a tap.
    for (double passed = 0; passed < time && Host::NextFrame(); passed = Clock::RealTime() - start) {
        Input::SendTouch(0, TouchPhase::Moved, from + (to - from) * float(passed / time));
        Watch();
    }
    // The last frame of the loop may stop short of the goal, so the end point is sent once more
    // and gets time to take effect before the finger lifts.
    Input::SendTouch(0, TouchPhase::Moved, to);
    Pass(0.02);
    Input::SendTouch(0, TouchPhase::Ended, to);
    Pass(0.05);
}

// Throws the weapon, over cover if necessary. The error gets smaller with each throw.
void Life::Throw(Level& duel) {
    // `duel` is a plain reference and may be gone after a pause. This one tells, so it is tested
    // before `duel` is used again.
    const Ref<Level> before = &duel;
    Pass(mood.haste);
    if (whim.Chance(mood.tricks)) UseTrick();
    if (!before || CurrentMatch() != before || !duel.ActiveWeapon() ||
        PopupManager::Instance()->ActivePopup())
        return;
    Ref<Character> shooter = duel.teams.ActiveShootingCharacter();
    if (!shooter) return;
    const ShootingInfo aim = AimOverCover(duel, *shooter, AimIn(duel, *shooter));
    // The length of the pull sets the speed: half of the weapon's maximum needs 175 pixels, and
    // more than 350 are never pulled.
    const float pull = FULL_PULL * std::min(aim.velocity / duel.ActiveWeapon()->MaxSpeed(), 1.f);
    // `error` is the misjudgement that lasts through the match, and the scatter of the hand is new
    // for each throw. If `keeps` is 0.5, an error of 8 degrees becomes 4, then 2.
    const float angle = aim.angle + error + Scatter(whim) * person.hand;
    error *= person.keeps;
    const int shots = ShotsIn(duel);
    // The finger moves away from the target, opposite to the direction of the throw.
    Touch(FINGER, FINGER - Direction(angle) * pull, mood.aimSeconds);
    lastPressed = "a throw";
    if (!whim.Chance(mood.taps)) return;
    WaitForTap(duel);
    // Taps only if the throw really went off and the match is still the same.
    if (before && CurrentMatch() == before && ShotsIn(duel) > shots) Touch(FINGER, FINGER, 0.05f);
}

// Waits before tapping a weapon in flight: mostly for the best moment, sometimes for a random one.
void Life::WaitForTap(Level& duel) {
    constexpr double LONGEST_FLIGHT = 3, FRAME = 0.01;
    if (whim.Chance(0.2f)) return Pass(whim.Number(0.2f, 1.2f));
    const Ref<Level> before = &duel;
    TapMoment moment;
    // Looks for the moment in small steps. After 3 s without one it returns all the same, and the
    // caller taps then.
    for (const double end = Clock::RealTime() + LONGEST_FLIGHT; Clock::RealTime() < end; Pass(FRAME))
        if (!before || CurrentMatch() != before || moment.HasCome(duel)) return;
}

void Life::UseTrick() {
    std::vector<std::string> there;
    for (const Json& one : Ui::Dump())
        if (one["touchable"].get<bool>() &&
            one["path"].get<std::string>().find("/abilityButtons[") != std::string::npos)
            there.push_back(one["path"]);
    if (there.empty()) return;
    std::string why;
    // Stored before the press, so that a complaint it causes names this button.
    Ui::Press(lastPressed = whim.Element(there), why);
    Pass(0.7);
}

bool Life::SeeAdvertThrough() {
    if (!Overlay::IsOpen()) return false;
    // Mostly waits until the advert is over and a second more, sometimes tries to leave after one
    // second.
    Pass(whim.Chance(0.8f) ? Overlay::SecondsLeft() + 1 : 1);
    Overlay::Press(0);
    Pass(0.1);
    return true;
}

// True if a button leads on to the next duel. After losing a stage twice, the player takes the fighter for an
// ad instead of the free one.
bool Life::LeadsOn(const std::string& path) const {
    // After this many defeats the free ways on count as ordinary buttons, so they are pressed out
    // of curiosity or when nothing else leads on.
    constexpr int PROUD = 2;
    if (losses >= PROUD) {
        if (EndsWith(path, "adCharacterButton")) return true;
        if (EndsWith(path, "freeCharacterButton") || EndsWith(path, "retryButton")) return false;
    }
    return std::ranges::any_of(ROADS, [&](const char* name) { return EndsWith(path, name); });
}

// Presses a random button, mostly one that leads on. False if no button was pressed.
bool Life::PressSomething() {
    std::vector<std::string> roads, others;
    for (const Json& one : Ui::Dump()) {
        if (!one["touchable"].get<bool>()) continue;
        const std::string path = one["path"];
        const bool isShow = path.ends_with("/ModeButtonView") && whim.Chance(0.1f);
        (LeadsOn(path) || isShow ? roads : others).push_back(path);
    }
    const double now = Clock::RealTime();
    // A rough fingerprint of progress: the numbers of buttons and, in a match, the shots. If it
    // stays the same for 60 s, the player is stuck, which also ends the loop in Play.
    const std::string look =
        Format("{} {}", roads.size(), others.size()) + (match ? ToText(ShotsIn(*match)) : "");
    if (std::exchange(lastLook, look) != look) lastNews = now;
    if (now - lastNews > PATIENCE) {
        Complain("nothing leads on");
        isStuck = true;
        return true;
    }
    const bool isDuel = match && !PopupManager::Instance()->ActivePopup();
    if (isDuel && !whim.Chance(0.01f)) return false;  // watches the duel
    // Other buttons are chosen if no road exists, or occasionally out of curiosity.
    const auto& choice = roads.empty() || (!others.empty() && whim.Chance(mood.curiosity)) ? others : roads;
    if (choice.empty()) return false;
    Pass(mood.haste);
    std::string why;
    lastPressed = whim.Element(choice);
    // Remembered until a duel begins or is decided, because BeginDuel then has to expect the stage
    // from its start.
    isStartingAgain |= lastPressed.ends_with("/startAgainButton");
    Ui::Press(lastPressed, why);  // does nothing if the button has disappeared meanwhile
    Pass(0.2);
    return true;
}
