/*
 * Compares what a duel shows and reports with the state of its fighters, and passes each
 * contradiction to complain as text. Information arrives in two ways: game events, connected in
 * the constructor, note hits, throws, coins and results as they happen, and Watch polls the rest
 * once per frame. Labels lag behind the events, so damage and coins are added up first and
 * compared when the display has settled. The member side is the active team that Watch saw last;
 * where it differs from the current one, the turn has just changed.
 */
#include "DuelChecker.h"

#include <cmath>

#include "engine/core/Clock.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Graphic.h"
#include "game/IGameScreen.h"
#include "game/WeaponType.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterNameType.h"
#include "game/fatalities/FatalityManager.h"
#include "game/match/ArrowDragger.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/AmountFx.h"
#include "meta/RewardsManager.h"
#include "meta/StatisticsManager.h"
#include "sound/Sounds.h"
#include "ui/BaseKestrevPopup.h"
#include "ui/PopupManager.h"
#include "ui/toolkit/LocalisationManager.h"

namespace {

// Rounds up, so a fighter with a fraction of a point left still shows 1: 49.3 gives 50. The small
// deduction keeps float errors from adding a point: 50.0004 gives 50, not 51. Negative health
// gives 0.
int RoundedHealth(float health) {
    return int(std::ceil(std::max(health - 0.001f, 0.f)));
}

int Standing(const Level& match, int side) {
    int standing = 0;
    for (const Ref<Character>& one : match.teams.Team(side).characters) standing += one->Health() > 0;
    return standing;
}

// atoi returns 0 for a text that doesn't begin with a number, so an empty label reads as 0.
int NumberOn(const SceneObject& sign) {
    return std::atoi(sign.GetBelow<Label>(true)->Text().c_str());
}

const char* Result(bool isWon) {
    return isWon ? "won" : "lost";
}

}  // namespace

// The handlers use the member complain. The parameter of the same name has already been moved from
// when they run.
DuelChecker::DuelChecker(std::function<void(const std::string&)> complain) : complain(std::move(complain)) {
    Level::OnDecided.Connect(this, &DuelChecker::CheckWinner);
    Level::OnStageLevelEnd.Connect(this, &DuelChecker::CheckShownResult);
    CharacterBase::OnHurt.Connect(this, [this](CharacterBase* victim, float points) {
        Fighter& one = fighters[victim];
        // More health than the last hit left means healing in between. After a hit that leaves 50,
        // a next hit at 55 counts one. healthLeft begins at INFINITE, so the first hit never does.
        one.healings += victim->Health() > std::exchange(one.healthLeft, victim->Health() - points);
        // Both ends are rounded before subtracting, so this counts the points by which the health
        // bar drops: from 50.9, a hit of 0.3 costs 0 points, one of 1 costs 1.
        one.lostHealth += RoundedHealth(victim->Health()) - RoundedHealth(one.healthLeft);
    });
    // Remembers any throw made while there is a fatality target. The finishing scene and the
    // decision are checked against it later.
    Level::OnThrow.Connect(this, [this] { hasLastThrow |= IsLastThrowDue(); });
    FatalityManager::OnFatalityStart.Connect(this, [this] {
        if (IsLastThrowDue() && !hasLastThrow)
            this->complain("a finishing scene started before the last throw");
    });
    // The event delivers the new total, so the change is its difference from the previous one.
    StatisticsManager::OnCoinsChanged.Connect(
        this, [this](int now) { coinChanges.insert(now - std::exchange(coins, now)); });
    CharacterBase::OnStruck.Connect(
        this, [this](CharacterBase* victim, const CollisionInfo& hit) { CheckHit(*victim, hit); });
}

void DuelChecker::Watch(const Ref<Level>& running) {
    if (running != match) {
        match = running;
        BeginMatch();
    }
    // Comes before the early return, because the result page is shown when the duel is finished or
    // its Level is gone.
    CheckResultPage();
    if (!match || !match->IsDuel() || match->IsLevelFinished) return;
    // Must run before side is updated, because it recognises a new turn by the difference between
    // the two.
    CheckLyingFighters();
    if (std::exchange(side, match->teams.ActiveTeamNumber()) != match->teams.ActiveTeamNumber()) {
        turnBegan = Clock::GameTime();
        throwsOfTurn = 0;
    }
    // Comes after the reset of throwsOfTurn, so that a throw in the first frame of a turn is
    // counted for that turn.
    CheckThrows();
    CheckFighterInView();
    TrackDamageNumbers();
}

// The containers hold plain pointers into the old match, so they must not outlive it. Side 0 is no
// team, so the first frame counts as a new turn. The result and the coins are kept, because the
// result page is checked after the match.
void DuelChecker::BeginMatch() {
    thrown.clear();
    fighters.clear();
    lying.clear();
    side = 0;
    hasLastThrow = false;
}

bool DuelChecker::IsLastThrowDue() const {
    return match && match->IsDuel() && match->teams.fatalityTarget;
}

// --------------------------------------------------------------------------------------------------- results

void DuelChecker::CheckWinner(bool isLeftWinner) {
    if (!match || !match->IsDuel()) return;
    const int left = Standing(*match, 1), right = Standing(*match, 2);
    // Health gives a verdict only if exactly one team still has a fighter standing. With 2 against
    // 0, the left team must be the winner; with 1 against 1 or 0 against 0, nothing is checked.
    if ((left > 0) != (right > 0) && isLeftWinner != (left > 0))
        complain(Format("{} fighters against {} are left, but the duel was reported as {}", left, right,
                        Result(isLeftWinner)));
    if ((left > 0) != (right > 0) && !hasLastThrow) complain("the winning team got no last throw");
}

void DuelChecker::CheckShownResult(bool isLeftWinner) {
    if (!match || !match->IsDuel() || !match->CurrentSettings().isCampaign) return;
    // A defeat ends the stage at once, a victory only if no duel follows. After a victory in
    // between, the ribbon must announce the next duel.
    const bool isLast = !isLeftWinner || !match->CurrentSettings().hasNextDuel;
    const Ref<SceneObject> ribbon = match->GameScreen()->CurrentSceneObject()->Find("winnerContainer");
    const std::string displayed = ribbon->Find("winnerLabel")->Get<Label>()->Text(),
                      expected = LocalisationManager::LocalizedStringOrSource(
                          !isLeftWinner ? "ui.popup.result.defeat"
                          : isLast      ? "ui.popup.result.victory"
                                        : "ui.game.next");
    if (!ribbon->IsActive() || displayed != expected)
        complain(Format("the ribbon says \"{}\", but the duel was {}", displayed, Result(isLeftWinner)));
    for (bool isOfWinners : {true, false}) {
        const bool isThere = bool(match->FXsTransform()->Find(isOfWinners ? "StageCompleted" : "StageLost"));
        // After the last duel, the medal that fits the result must exist and the other must not.
        // After a duel in between, neither may exist.
        if (isThere != (isLast && isOfWinners == isLeftWinner))
            complain(Format("{} medal is shown, but the duel was {}", isThere ? "the wrong" : "no",
                            Result(isLeftWinner)));
    }
    // Starts the checks of the announcer and the result page, which go on until the page has been
    // compared.
    if (isLast) hasWon = isLeftWinner;
}

void DuelChecker::CheckResultPage() {
    if (hasWon && Sounds::Playing(*hasWon ? "lose" : "win"))
        complain(Format("the announcer calls the wrong result: the duel was {}", Result(*hasWon)));
    Ref<BaseKestrevPopup> page =
        PopupManager::InstanceIfExist() ? PopupManager::Instance()->ActivePopup() : nullptr;
    if (page && page->TypePopup() != PopupType::Result) page = nullptr;
    // Called without a page as well, because the payment can only be judged once the page has
    // closed.
    CheckPaidCoins(page.Get());
    if (!page || !hasWon) return;
    if (page->Object().Find("winArtContainer")->IsActive() != *hasWon ||
        page->Object().Find("loseArtContainer")->IsActive() == *hasWon)
        complain(Format("the result popup shows the wrong picture: the duel was {}", Result(*hasWon)));
    // The page is compared in the first frame in which it is open, and once per result.
    hasWon.reset();
}

void DuelChecker::CheckPaidCoins(const BaseKestrevPopup* page) {
    // If the number of coins on the page hasn't changed for this many seconds, it has been counted up.
    constexpr double COUNTED_AFTER_SECONDS = 0.15;
    if (!page) {
        if (promised > 0) {
            // Leaves promised and coinChanges untouched, so the check is repeated in the next
            // frames until the reward has been handed out.
            if (!RewardsManager::Instance()->Reward().empty()) return;                   // not paid yet
            if (!coinChanges.contains(promised) && !coinChanges.contains(2 * promised))  // doubled for an ad
                complain(
                    Format("the result popup showed {} coins, but the player didn't get them", promised));
        }
        // Renewed in every frame without a page, so that the first change after it opens is
        // measured from the right total.
        coins = StatisticsManager::InstanceIfExist() ? StatisticsManager::Instance()->Coins() : 0;
        promised = coinsOnPage = 0;
        coinChanges.clear();
        return;
    }
    std::string digits = page->Object().Find("coinsLabel")->Get<Label>()->Text();
    // Removes separators and signs, which would stop atoi too early: 1,250 would be read as 1.
    std::erase_if(digits, [](char c) { return c < '0' || c > '9'; });
    const int now = std::atoi(digits.c_str());
    if (std::exchange(coinsOnPage, now) != now) coinsSince = Clock::RealTime();
    // While the number is counting up, each change restarts the wait, so intermediate values
    // aren't taken for the promise unless they stand still.
    if (now > promised && Clock::RealTime() > coinsSince + COUNTED_AFTER_SECONDS) promised = now;
}

// ------------------------------------------------------------------------------------------- throws and hits

void DuelChecker::CheckThrows() {
    for (int thrower : {1, 2})
        for (const Ref<Character>& one : match->teams.Team(thrower).characters)
            for (const Ref<WeaponGeneral>& weapon : WeaponsInPlay::GetWeapons(one)) {
                if (!weapon) continue;
                // A weapon that is back in the hand is forgotten, so throwing the same object
                // again counts as a new throw.
                if (!weapon->IsShooted) {
                    thrown.erase(weapon.Get());
                } else if (thrown.insert(weapon.Get()).second) {
                    // Reached once per throw, because insert succeeds only for a weapon that isn't
                    // in the set. That is why CheckHit may call this method in addition to Watch.
                    ++throwsOfTurn;
                    if (thrower != side)
                        complain(Format("{} threw {} in the other team's turn", one->CharacterNameType(),
                                        weapon->WeaponType()));
                }
            }
}

void DuelChecker::CheckLyingFighters() {
    const int activeTeam = match->teams.ActiveTeamNumber();
    if (side != activeTeam) {
        // Whoever is still in the set has been lying for the whole turn that has just ended. The
        // dead are excused.
        for (const CharacterBase* one : std::exchange(lying, {}))
            if (!one->IsDead()) complain(Format("{} didn't get up during the team's own turn", one->Name()));
        // Enters the whole new team except the frozen. The erase below removes those who stand in
        // the same frame, and later each one who gets up; nobody is added again before the next
        // turn.
        for (const Ref<Character>& one : match->teams.Team(activeTeam).characters)
            if (!one->IsFrozen()) lying.insert(one.Get());
    }
    std::erase_if(lying, [](const CharacterBase* one) { return !one->IsInRagdoll(); });
}

void DuelChecker::CheckHit(const CharacterBase& victim, const CollisionInfo& hit) {
    if (!match || !match->IsDuel() || match->IsLevelFinished || !match->teams.TeamNumberOf(&victim) ||
        hit.fatalityActvationType == FatalityActivationType::Periodical)
        return;
    // A weapon may hit in the same frame in which it is thrown, so the throw is counted first.
    if (side == match->teams.ActiveTeamNumber()) CheckThrows();
    // Teams are numbered 1 and 2, so 3 - victimTeam is the other one. A thrower who belongs to
    // neither team can only fall under the last case below.
    const int victimTeam = match->teams.TeamNumberOf(&victim), activeTeam = match->teams.ActiveTeamNumber(),
              throwerTeam = match->teams.TeamNumberOf(hit.shootingCharacter);
    const auto complainAbout = [&](const char* when) {
        complain(Format("{} hit {} {}", hit.fatality, victim.Object().Name(), when));
    };
    // In the turn in which it was thrown, a weapon may hit the thrower's own team, too: some weapons pull in
    // the nearest fighter.
    if (throwerTeam == victimTeam && victimTeam != activeTeam)
        complainAbout("in the thrower's own team, after its turn");
    else if (throwerTeam == 3 - victimTeam && victimTeam == activeTeam)
        complainAbout("in the victim's own turn");
    else if (side == activeTeam && throwsOfTurn == 0)
        complainAbout("before the first throw of the turn");
}

// ----------------------------------------------------------------------------------------- what is on screen

// Complains if the active fighter is off screen. That is fine if he throws before the camera has reached him,
// or while the camera shows the fatality target.
void DuelChecker::CheckFighterInView() {
    constexpr double CAMERA_SECONDS = 1.25;  // that the camera needs to cross the location
    if (match->teams.fatalityTarget) return;
    Ref<Character> acting = match->teams.ActiveCharacter();
    // A frozen fighter can't act, so the one who shoots in his place must be in view.
    if (acting && acting->IsFrozen()) acting = match->teams.ActiveShootingCharacter();
    if (!acting || throwsOfTurn > 0 || Clock::GameTime() < turnBegan + CAMERA_SECONDS) return;
    // Keeping the previous state gives one complaint each time he leaves the view, instead of one
    // per frame.
    const bool wasUnseen = std::exchange(
        isUnseen, !Camera::Main()->VisibleArea().Contains(Flat(acting->BodyTransform()->Position())));
    if (isUnseen && !wasUnseen)
        complain(Format("{} is off screen {} s after the start of the turn", acting->CharacterNameType(),
                        Clock::GameTime() - turnBegan));
}

// --------------------------------------------------------------------------------------------------- numbers

void DuelChecker::TrackDamageNumbers() {
    std::map<const Component*, int> numbers;
    for (const Ref<AmountFx>& one : match->FXsTransform()->GetAllBelow<AmountFx>())
        if (one->owner) numbers[one->owner.Get()] = NumberOn(one->Object());
    for (const Teams::TeamState& team : match->teams.sides)
        for (const Ref<Character>& one : team.characters) {
            Fighter& seen = fighters[one.Get()];
            // Fighters without a number get 0 from the map. If the number goes 12, 30, 0 over
            // several frames, only 30 is added to displayed, when it disappears.
            const int number = numbers[one.Get()], last = std::exchange(seen.number, number);
            // While a number is displayed, it only grows. If it is smaller than before, the old number has
            // disappeared.
            if (number < last) seen.displayed += last;
            const float health = std::exchange(seen.health, one->Health());
            // A visible number postpones the check like a change of health. When the check runs,
            // the numbers are gone and therefore included in displayed.
            if (health != seen.health || number > 0) lastHealthChange = Clock::GameTime();
        }
    constexpr double CHECK_DELAY_SECONDS = 1;  // after the last change of health
    if (Clock::GameTime() < lastHealthChange + CHECK_DELAY_SECONDS) return;
    // Switches the check off until the next change sets a real time again. Without this, it would
    // run in every frame.
    lastHealthChange = INFINITE;
    for (int team : {1, 2}) CheckDamageNumbers(team);
}

void DuelChecker::CheckDamageNumbers(int team) {
    int teamHealth = 0;
    for (const Ref<Character>& one : match->teams.Team(team).characters) {
        Fighter& seen = fighters[one.Get()];
        teamHealth += RoundedHealth(seen.health);
        // A fighter who burns and heals at the same time loses fractions that the health bar rounds away,
        // up to 1 point per healing. For a dead fighter, the numbers may add up to more than the health that
        // he had.
        const int missing = seen.lostHealth - seen.displayed, rounding = 1 + seen.healings;
        // Losing 30 points with 28 displayed is an error without healing, where 1 point is
        // tolerated, but passes after one healing, which allows 2.
        if (missing > rounding || (missing < -rounding && !one->IsDead()))
            complain(Format("the damage numbers over {} add up to {}, but the fighter lost {}",
                            one->Object().Name(), seen.displayed, seen.lostHealth));
        // Begins a new sum. Health is kept, because TrackDamageNumbers would otherwise see a
        // change in the next frame and start another check.
        seen = {.health = seen.health};
    }
    const Ref<SceneObject> screen = match->GameScreen()->CurrentSceneObject();
    const int bar =
        NumberOn(*screen->Find(team == 1 ? "playerHealthBar" : "enemyHealthBar")->Find("healthLabel"));
    // Each fighter is rounded before adding, so 49.3 and 20 must show as 70 on the bar.
    if (bar != teamHealth)
        complain(Format("the health bar of team {} shows {} instead of {}", team, bar, teamHealth));
}
