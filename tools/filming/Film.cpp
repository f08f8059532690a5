// tools/film: runs the game without a window and saves a throw, a finishing scene or a script as a sheet of
// screenshots or as a video.

#include <cstdio>
#include <fstream>
#include <iostream>
#include <map>
#include <optional>
#include <set>

#include "engine/core/Clock.h"
#include "engine/core/Text.h"
#include "engine/render/Device.h"
#include "engine/render/Renderer.h"
#include "engine/render/Video.h"
#include "flow/GameManager.h"
#include "flow/Kestrev.h"
#include "flow/backstage/KestrevDebugMenuScreen.h"
#include "flow/campaign/StagesManager.h"
#include "game/WeaponType.h"
#include "game/abilities/AbilityType.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterNameType.h"
#include "game/characters/ShootingInfoUtility.h"
#include "game/fatalities/FatalityManager.h"
#include "game/match/ArrowDragger.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "game/weapons/WeaponGeneral.h"
#include "meta/AbilitiesManager.h"
#include "meta/TutorialManager.h"

namespace {

// This text is also data: main looks up each option that takes a value in it, so a new option must
// be listed here, followed by a space, to be accepted.
constexpr const char* HELP =
    R"(tools/film [OPTIONS] OUT.png
Saves a sheet of screenshots of the game. With OUT.mp4, it saves a video, which needs ffmpeg.

Films a throw: the weapon in the hand, the aim, the flight, the hit and what follows.
  --weapon Spear     the weapon; "Spear,Cat,Rocket" films each of them in a row of its own, "all" every weapon
  --from left        the thrower's side: left or right
  --by RobinHood     the thrower
  --at Magician      the target
  --team-size 1      the number of fighters in each team
  --place Village    the location
  --stage 2.6.1      plays this duel of the campaign (world, stage, duel), with its own opponents and location;
                     also works with --script
  --health 1         the target's health
  --ability Recruit  an ability that the thrower uses first; Dodge is used by the target
  --click 0.5        clicks so many seconds after the release, to set off the weapon, and films from there on
  --miss             throws too short
  --turns 4          films so many turns, or fewer if the duel ends before
  --finish           films the final blow and the weapon's finishing scene instead

Films a script:
  --script FILE      runs the script and films from its line "film" on, or from its end if there is none;
                     `./play --help` lists the commands

For both:
  --every 0.1        seconds between screenshots, after the hit or after the line "film"
  --count 12         the number of these screenshots
  --close            shows only the surroundings of the thrower, and after the throw those of the target
  --columns 4        columns of the sheet
  --width 640        the width of each screenshot, in pixels
  --seed 1           the random seed
  --profile DIR      the folder with the player's data
)";

// Keyed by the names without dashes; flags have an empty value. FilmAll changes "weapon" here
// before each row, so later functions must read the options anew.
std::map<std::string, std::string> options;
bool Has(const std::string& name) {
    return options.contains(name);
}
std::string Text(const std::string& name, const std::string& otherwise) {
    // The operator [] would add a missing name and make Has true for it, so it is used only after
    // the check.
    return Has(name) ? options[name] : otherwise;
}
float Number(const std::string& name, float otherwise) {
    return Has(name) ? float(ParseNumber(options[name], otherwise)) : otherwise;
}

[[noreturn]] void Fail(const std::string& why) {
    std::cerr << "film: " << why << "\n";
    // std::exit doesn't return to main, so the game has to be ended here.
    Host::End();
    std::exit(1);
}

// ------------------------------------------------------------------------------------------------- images

constexpr float CLOSER = 1.6f;

// Takes screenshots and arranges them in rows, or passes them to ffmpeg.
class Film {
public:
    void Open(const std::string& newFile) {
        file = newFile;
        // Rounds down to a multiple of 32, and to 32 at least, so that the 16:9 height is a whole,
        // even number: 700 becomes 672 with a height of 378.
        width = std::max(1, int(Number("width", 640)) / 32) * 32;
        height = width * 9 / 16;
        if (!Host::DrawNow()) Fail("this computer can't draw: OpenGL ES 3.0 isn't available");
        // Turns an exception from starting the video into a message and a regular exit.
        if (IsVideo()) try {
                video.emplace(file, width, height);
            } catch (const std::exception& error) {
                Fail(error.what());
            }
    }
    bool IsVideo() const { return file.ends_with(".mp4"); }

    // Draws the present state at the film's size and reads the pixels back. With --close it draws
    // larger and cuts out a part of the usual size, so near pictures are drawn in full detail
    // rather than stretched.
    Device::Pixels Take() {
        // With the default size, --close draws 1024 x 576 pixels and keeps 640 x 360 of them.
        const float scale = Has("close") ? CLOSER : 1;
        Device::Resize(int(float(width) * scale), int(float(height) * scale));
        Device::DrawFrame();
        const Device::Pixels whole = Device::ReadFrame();
        Device::Resize(int(Host::ScreenSize().x), int(Host::ScreenSize().y));  // for a script's screenshots
        if (!Has("close")) return whole;
        Vector2 middle(0.5f);
        Ref<Level> match = LevelsManager::Instance()->CurrentLevel();
        // Until a filming function sets a subject, the first fighter found active is taken and
        // kept for later pictures.
        if (!subject && match) subject = match->teams.ActiveCharacter();
        Ref<SceneObject> shown = thrown ? thrown : subject ? subject->BodyTransform() : nullptr;
        // Dividing by the screen's size gives a fraction, which can be applied to the larger
        // picture. If there is nothing to show, the middle stays at 0.5.
        if (shown) middle = Flat(Camera::Main()->WorldToScreen(shown->Position())) / Host::ScreenSize();
        // Keeps the part inside the picture: of 1024 pixels, a middle of 0.9 would start at 921 -
        // 320 = 601, but 384 is the last place where 640 pixels fit.
        const int x = std::clamp(int(middle.x * float(whole.width)) - width / 2, 0, whole.width - width),
                  y = std::clamp(int(middle.y * float(whole.height)) - height / 2, 0, whole.height - height);
        Device::Pixels part{width, height, {}};
        for (int row = 0; row < height; ++row) {
            // Each pixel takes four bytes, so offsets in pixels are multiplied by 4.
            const auto from = whole.colors.begin() + ((y + row) * whole.width + x) * 4;
            part.colors.insert(part.colors.end(), from, from + width * 4);
        }
        return part;
    }
    void Add(Device::Pixels screenshot) {
        if (video)
            video->Add(screenshot);
        else
            screenshots.push_back(std::move(screenshot));
    }
    // Stays 0 for a video, since Add passes those pictures on at once; a loop that only waits for
    // this count would not end then.
    int Count() const { return int(screenshots.size()); }

    void Close() {
        if (video) {
            if (!video->Close()) Fail("can't write " + file);
            return;
        }
        constexpr int GAP = 4;
        // Uses no more columns than there are screenshots, so three of them don't leave an empty
        // fourth column.
        const int columns = std::clamp(int(Number("columns", 4)), 1, std::max(1, Count()));
        // Rounds up: 13 screenshots in 4 columns need 16 / 4 = 4 rows.
        const int rows = (Count() + columns - 1) / columns;
        // The gap after the last column and row is taken off again: four columns of 640 pixels
        // make 4 * 644 - 4 = 2572.
        Device::Pixels sheet{columns * (width + GAP) - GAP, rows * (height + GAP) - GAP, {}};
        // Fills the sheet with opaque white, which remains visible in the gaps and in unused
        // places of the last row.
        sheet.colors.assign(std::size_t(sheet.width) * std::size_t(sheet.height) * 4, 255);
        for (int i = 0; i < Count(); ++i) {
            // Rows are counted from the bottom, so the first screenshots get the highest offset.
            // With 6 of them in 4 columns, number 0 lies one row up and number 5 in the second
            // place of the lowest row.
            const int left = i % columns * (width + GAP), low = (rows - 1 - i / columns) * (height + GAP);
            for (int row = 0; row < height; ++row)
                std::copy_n(screenshots[std::size_t(i)].colors.begin() + row * width * 4, width * 4,
                            sheet.colors.begin() + ((low + row) * sheet.width + left) * 4);
        }
        if (!Device::SavePng(sheet, file)) Fail("can't write " + file);
    }

    Ref<Character> subject;   // the fighter in the centre of --close
    Ref<SceneObject> thrown;  // the weapon there, if set

private:
    std::string file;
    int width = 0, height = 0;
    std::vector<Device::Pixels> screenshots;
    std::optional<Video> video;
};
Film film;

constexpr double FRAME = 1.0 / 60;

// The waiting functions below all go through here, so a video gets its pictures whatever the game
// is waiting for: each second frame, or 30 for a second of game time.
void Frame() {
    static int frames = 0;
    if (!Host::NextFrame()) Fail("the game has ended");
    if (film.IsVideo() && ++frames % 2 == 0) film.Add(film.Take());
}
void RunFor(double seconds) {
    // The half frame absorbs rounding errors of the sum: 0.5 s gives exactly 30 frames, and 0
    // gives none.
    for (double passed = 0; passed < seconds - FRAME / 2; passed += FRAME) Frame();
}
template <class F>
bool RunUntil(double seconds, F condition) {
    // The condition is tested before the first frame, so one that already holds costs no time. It
    // is asked once more for the result and should therefore change nothing.
    for (double passed = 0; !condition() && passed <= seconds; passed += FRAME) Frame();
    return condition();
}
template <class F>
void Require(const char* what, double seconds, F condition) {
    if (!RunUntil(seconds, condition))
        Fail(Format("timed out after {} s while waiting for {}", seconds, what));
}
bool isCapturing = false;  // CaptureContinuously takes the screenshots
void Snap() {
    // Does nothing for videos, whose pictures come from Frame, so the filming functions can call
    // it without asking.
    if (!film.IsVideo() && !isCapturing) film.Add(film.Take());
}
// For a video only the time matters: 13 pictures at 0.1 s make it run on for 1.3 s.
void TakeSeries(float every, int count) {
    for (int i = 0; i < count; ++i) {
        Snap();
        RunFor(every);
    }
}

// ------------------------------------------------------------------------------------------------- a throw

Ref<Level> Match() {
    return LevelsManager::Instance()->CurrentLevel();
}

// Finds the enum value whose text equals the option exactly, including upper and lower case, and
// ends the program with a message if there is none.
template <class E>
E Named(const std::string& option, const std::string& otherwise) {
    const std::string name = Text(option, otherwise);
    for (E one : AllOf<E>())
        if (ToText(one) == name) return one;
    Fail(Format("--{}: there is no {}", option, name));
}

void BeginStage(const std::string& number) {
    // Parts that the text lacks keep their 1, so "2.6" means world 2, stage 6, duel 1.
    int world = 1, stage = 1, duel = 1;
    std::sscanf(number.c_str(), "%d.%d.%d", &world, &stage, &duel);
    Ref<StagesManager> campaign = StagesManager::Instance();
    campaign->SetWorld(world);
    // The option counts stages and duels from 1, but the campaign counts them from 0; the world is
    // passed on unchanged. "2.6.1" sets world 2, stage index 5 and level index 0.
    campaign->SetStage(world, stage - 1);
    campaign->ChooseCharacter(Named<CharacterNameType>("by", "RobinHood"), CharacterAccessType::Free);
    campaign->SetLevel(duel - 1);
    campaign->Activate(false);
    GameManager::Instance()->StartGame();
    Require("the match", 5, [] { return bool(Match()); });
    if (Has("health"))
        for (const Ref<Character>& one : Match()->teams.AliveSecondCharacters())
            one->SetHealth(Number("health", 1));
}

// True if the left team uses --ability: the thrower's team, except for Dodge.
bool DoesLeftTeamUseAbility() {
    // From the left, Recruit gives true == true, so the left team uses it; Dodge gives true ==
    // false, so it is the right team.
    return (Text("from", "left") != "right") == (Text("ability", "") != "Dodge");
}

void BeginDuel() {
    TutorialManager::Instance()->TurnOffTutorials();
    Ref<GameManager> game = GameManager::Instance();
    Ref<LevelsManager> levels = LevelsManager::Instance();
    // FilmAll comes here once for each weapon, so the match of the previous row may still be
    // running.
    if (Match()) game->StopGame();
    // The campaign brings its own opponents and location, so the choices made below don't apply to
    // it.
    if (Has("stage")) return BeginStage(options["stage"]);
    StagesManager::Instance()->DeactivateStages();

    const bool isFromLeft = Text("from", "left") != "right";
    Ref<Character> thrower =
                       levels->ObjectsSpawner()->GetCharacter(Named<CharacterNameType>("by", "RobinHood")),
                   victim =
                       levels->ObjectsSpawner()->GetCharacter(Named<CharacterNameType>("at", "Magician"));
    if (!thrower || !victim) Fail("--by and --at must name two of the game's fighters");
    // With a single weapon in the list, the fighter has no other to throw.
    if (Has("weapon")) thrower->SetAvailableWeapons({Named<WeaponType>("weapon", "")});
    // First is the left side, so the thrower and the victim change places with --from right.
    levels->FirstSelectedCharacter = isFromLeft ? thrower : victim;
    levels->SecondSelectedCharacter = isFromLeft ? victim : thrower;
    levels->FirstSelectedCount = levels->SecondSelectedCount = int(Number("team-size", 1));
    levels->SelectedPlace = Named<LocationType>("place", "Village");
    levels->IsLeftSideBeaten = !isFromLeft;
    game->CurrentGameType = Has("finish") ? GameType::FatalityTest : GameType::VSHuman;
    game->StartGame();
    // The match isn't expected at once after StartGame; frames must run until it exists.
    Require("the match", 5, [] { return bool(Match()); });
    if (!Has("ability")) return;
    const auto ability = Named<AbilityType>("ability", "");
    if (DoesLeftTeamUseAbility())
        AbilitiesManager::Instance()->UpdateAbilities({ability});
    else
        AbilitiesManager::Instance()->SetEnemyAbilities({{ability, 0}});
}

// Needs a match, as the result of Match() is used without a check; callers wait for one or test it
// first. The dragger and the active fighter may be missing between turns, which counts as not
// ready.
bool CanAim() {
    Ref<Character> acting = Match()->teams.ActiveCharacter();
    return Match()->ArrowDragger && Match()->ArrowDragger->IsDraggingEnabled() && acting &&
           acting->IsReadyToAim();
}

void GiveTurnTo(bool isLeft) {
    if (Match()->teams.IsActiveFirstTeam() != isLeft) Match()->NextTurn(true);
    RunFor(0.5);
    // Also waits for the weapon, which AimAt uses without checking it.
    Require("the thrower's turn", 15, [] { return CanAim() && Match()->ActiveWeapon(); });
    RunFor(0.5);
}

// Drags like a player who knows how far to pull. With --miss, it pulls too little.
void AimAt(const Ref<Character>& target) {
    constexpr float TOO_SHORT = 260;  // units
    constexpr float FULL_PULL = 350, ANGLE = 35, SECONDS = 0.5f;
    const Vector2 finger(960, 560);
    Ref<Character> shooter = Match()->teams.ActiveCharacter();
    Ref<WeaponGeneral> weapon = Match()->ActiveWeapon();
    const Vector3 start = shooter->WeaponReleasePosition(weapon->LaunchType()),
                  body = target->BodyTransform()->Position();
    const bool isToTheLeft = body.x < start.x;
    // With --miss the end lies 260 units nearer to the thrower, on whichever side they stand.
    const Vector3 end = body + Vector3(Has("miss") ? (isToTheLeft ? TOO_SHORT : -TOO_SHORT) : 0, 0, 0);
    ShootingInfo aim =
        ShootingInfoUtility::GetShootingInfoByAngle(start, end, isToTheLeft ? 180 - ANGLE : ANGLE);
    // If the usual angle needs more speed than the weapon has, throws at full speed and lets the
    // angle follow from that, mirrored afterwards for a throw to the left.
    if (aim.velocity > weapon->MaxSpeed()) {
        aim = ShootingInfoUtility::GetShootingInfoByVelocity(start, end, weapon->MaxSpeed());
        if (isToTheLeft) aim.angle = 180 - aim.angle;
    }
    // The finger moves against the direction of the throw, as far as the speed demands: half of
    // the highest speed is a pull of 175 units.
    const Vector2 pull = Direction(aim.angle) * (-FULL_PULL * aim.velocity / weapon->MaxSpeed());
    auto act = [](const std::string& command) {
        // Host::Do returns the text of an error, which is empty if the command worked.
        if (std::string error = Host::Do(command); !error.empty()) Fail(command + ": " + error);
    };
    act(Format("down {} {}", finger.x, finger.y));
    // Moves the finger in small steps with frames between them, as a real drag would. passed only
    // measures the progress of the pull: each step of 0.05 takes two frames.
    for (float passed = 0; passed <= SECONDS; passed += 0.05f) {
        const Vector2 at = finger + pull * std::min(1.f, passed / SECONDS);
        act(Format("move {} {}", at.x, at.y));
        RunFor(0.03);
    }
    // Sums of floats may end the loop just before the full pull, so this sets the exact end. The
    // finger stays down; callers release it with "up".
    act(Format("move {} {}", finger.x + pull.x, finger.y + pull.y));
    RunFor(0.2);
}

void FilmAbility() {
    Snap();
    const auto ability = Named<AbilityType>("ability", "");
    // The first team's ability is activated as the player's, the other team's as the enemy's.
    if (Match()->teams.IsActiveFirstTeam())
        AbilitiesManager::Instance()->ActivatePlayerAbility(ability);
    else
        AbilitiesManager::OnEnemyAbilityActivated(ability);
    // The pauses grow, so that the quick start of the effect gets more pictures than its end.
    for (float pause : {0.1f, 0.15f, 0.2f, 0.25f, 0.3f, 0.5f, 0.f}) {
        RunFor(pause);
        if (pause > 0) Snap();
    }
    if (!Match()->teams.IsActiveFirstTeam())  // else the computer would throw now
        Match()->ArrowDragger->SetIsDraggingEnabled(true);
    Require("the end of the ability", 5, CanAim);
    RunFor(0.5);
}

// Several weapons are filmed, with fewer screenshots of each.
bool areMany = false;

void FilmThrow() {
    BeginDuel();
    Require("the first turn", 15, CanAim);
    const bool isFromLeft = Text("from", "left") != "right", isDodged = Text("ability", "") == "Dodge";
    AbilitiesManager::Instance()->ResetEnemyAbilities();  // the opponent would use them before the filming
    // Dodge belongs to the target, so it is used in a turn of their side before the thrower gets
    // the turn.
    if (isDodged) {
        GiveTurnTo(!isFromLeft);
        FilmAbility();
    }
    GiveTurnTo(isFromLeft);
    Ref<Character> target = Match()->teams.AimTargetCharacter();
    film.subject = Match()->teams.ActiveCharacter();
    if (Has("health")) target->SetHealth(Number("health", 1));
    if (Has("ability") && !isDodged) FilmAbility();
    Snap();
    AimAt(target);
    Snap();
    Host::Do("up");
    // From the release on, --close shows the target, where the hit will be seen.
    film.subject = target;

    // Takes screenshots of the whole flight: which of them shows its middle is known only when it has ended.
    constexpr float LONGEST_FLIGHT = 6;
    std::vector<Device::Pixels> flight;
    // A hit is recognised by the health falling below this value, so it must be read before the
    // flight.
    const float health = target->Health();
    // Without --click, no time of flight is ever greater than this, so there is no tap.
    const float click = Number("click", INFINITE);
    bool isTapped = false;
    auto isPassing = [&] {  // over the target who dodges, or into the ground before them
        constexpr float NEAR = 300;
        Ref<WeaponGeneral> weapon = Match()->ActiveWeapon();
        // A dodged or short throw takes no health, so coming within 300 units of the target ends
        // the wait instead.
        return (isDodged || Has("miss")) && weapon && Distance(weapon->Position(), target->Position()) < NEAR;
    };
    // A sheet also stops here at the tap, to show what the tap sets off; a video goes on until the
    // hit, the pass or the time limit.
    for (float passed = 0; passed < LONGEST_FLIGHT && target->Health() >= health && !isPassing() &&
                           (!isTapped || film.IsVideo());
         passed += float(FRAME)) {
        // Takes a picture at frames 6, 18, 30 and so on, which is 0.1 s after the release and then
        // every 0.2 s.
        if (!film.IsVideo() && int(passed / FRAME) % 12 == 6) {
            if (Ref<WeaponGeneral> weapon = Match()->ActiveWeapon()) film.thrown = &weapon->Object();
            flight.push_back(film.Take());
            // Cleared at once, so that later close pictures show the subject again instead of the
            // weapon.
            film.thrown = nullptr;
        }
        // std::exchange returns the old value while setting the new one, so the tap is sent only
        // once.
        if (passed > click && !std::exchange(isTapped, true)) Host::Do("tap 960 560");
        Frame();
    }
    if (!flight.empty())
        film.Add(flight[flight.size() / 2]);
    else if (areMany)
        Snap();
    // Only reports it; the pictures are still taken, so the sheet shows where the weapon went.
    if (target->Health() >= health && !isDodged && !isTapped && !Has("miss"))
        std::cerr << "film: the weapon missed\n";
    if (Has("every") || Has("count") || film.IsVideo())
        return TakeSeries(Number("every", 0.1f), int(Number("count", 13)));
    // With the two pictures around the aiming and the one of the flight, these three make six,
    // which fill one row of the 6 columns that FilmAll sets. The nine below make twelve, or three
    // rows of the usual 4.
    const std::vector<float> few = {0.05f, 0.2f, 0.f};
    const std::vector<float> many = {0.05f, 0.1f, 0.15f, 0.2f, 0.3f, 0.4f, 0.6f, 0.8f, 0.f};
    for (float pause : areMany ? few : many) {
        Snap();
        RunFor(pause);
    }
}

// Calls filmOne for each weapon of --weapon.
void FilmAll(void (*filmOne)()) {
    std::vector<std::string> weapons = Split(Text("weapon", ""), ',');
    if (weapons == std::vector<std::string>{"all"}) {
        // A set, because fighters can share a weapon and each should be filmed once.
        std::set<WeaponType> all;
        for (CharacterNameType type : AllOf<CharacterNameType>())
            if (Ref<Character> one = LevelsManager::Instance()->ObjectsSpawner()->GetCharacter(type))
                for (WeaponType weapon : one->AvailableWeapons()) all.insert(weapon);
        weapons.clear();
        for (WeaponType weapon : all) weapons.push_back(ToText(weapon));
    }
    areMany = weapons.size() > 1;
    // emplace doesn't replace an existing entry, so --columns from the command line wins.
    if (areMany) options.emplace("columns", "6");
    for (const std::string& weapon : weapons) {
        // Without --weapon, the name is empty and the option stays unset, so that the thrower
        // keeps their own weapons.
        if (!weapon.empty()) options["weapon"] = weapon;
        filmOne();
    }
}

// From now on, takes screenshots at regular intervals while the game goes on.
void CaptureContinuously(int count) {
    // Turns Snap off, or the filming functions would add pictures between the regular ones.
    isCapturing = true;
    // This value and the next one are static because the work below uses them long after this
    // function has returned; count is copied into it for the same reason.
    static const float every = Number("every", 0.1f);
    static double next = Clock::RealTime();
    Scene::AddWork(Scene::Phase::EndOfFrame, 1000, [count] {
        if (film.Count() >= count || film.IsVideo() || Clock::RealTime() < next - FRAME / 2) return;
        film.Add(film.Take());
        // Counts on from the planned time, not from the present one, so a late frame doesn't delay
        // all pictures after it.
        next += every;
    });
}

void FilmTurns() {
    const int count = int(Number("count", 1000));
    BeginDuel();
    Require("the first turn", 15, CanAim);
    CaptureContinuously(count);
    // Waits up to 30 s for the next chance to aim. False means that the duel has ended or the time
    // is up, and both end the loop below.
    auto isNext = [] {
        auto isOver = [] { return !GameManager::Instance()->IsGameRunning(); };
        return RunUntil(30, [=] { return isOver() || (Match() && CanAim()); }) && !isOver();
    };
    bool isAbilityDue = Has("ability");
    for (int turn = 0; turn < int(Number("turns", 1)) && film.Count() < count && isNext(); ++turn) {
        film.subject = Match()->teams.ActiveCharacter();
        // The right side of && is evaluated only in a turn of the team with the ability, so the
        // ability stays due until then and is used once.
        if (Match()->teams.IsActiveFirstTeam() == DoesLeftTeamUseAbility() &&
            std::exchange(isAbilityDue, false))
            FilmAbility();
        const Ref<Character> target = Match()->teams.AimTargetCharacter();
        AimAt(target);
        Host::Do("up");
        film.subject = target;
        RunFor(0.5);
    }
    // Lets the last throw play out, so that its result is still captured.
    isNext();
}

void FilmFinish() {
    BeginDuel();
    RunFor(4);
    film.subject = Match()->teams.fatalityTarget.As<Character>();
    Snap();
    Host::Do("key Space");
    RunFor(1);
    Snap();
    bool hasBegun = false;
    // The handler refers to hasBegun, a local variable. The listener is declared after it and so
    // is destroyed before it.
    struct Listener : Referable {
    } listener;
    FatalityManager::OnFatalityStart.Connect(&listener, [&] { hasBegun = true; });
    Require("the finishing scene", 10, [&] { return hasBegun; });
    // Together with the two pictures above, the defaults fill whole rows: 16 in rows of 4, or 6 in
    // one row for each of several weapons.
    TakeSeries(Number("every", areMany ? 1.2f : 0.35f), int(Number("count", areMany ? 4 : 14)));
}

void Do(const std::string& line) {
    if (line == "debug Backstage")
        return KestrevDebugMenuScreen::Open();  // its button would be visible on the screenshots
    if (std::string error = Host::Do(line); !error.empty()) Fail(line + ": " + error);
}

void FilmScript() {
    std::ifstream lines(options["script"]);
    if (!lines) Fail("can't read " + options["script"]);
    // The duel has to be running before the first line of the script; the 3 s give the game time
    // to start.
    if (Has("stage")) {
        RunFor(3);
        BeginDuel();
    }
    std::string line;
    while (std::getline(lines, line) && Trim(line) != "film") Do(line);

    const int count = int(Number("count", 12));
    // Starts only here, so the lines before "film" leave no pictures. Without such a line, the
    // loop above has run the whole script and the one below finds nothing more to do.
    CaptureContinuously(count);
    // Skips "quit", which would end the game before the pictures are complete.
    while (std::getline(lines, line) && film.Count() < count)
        if (Trim(line) != "quit") Do(line);
    // A video can't go by the number of pictures, so it runs on for the time they would take: 12
    // at 0.1 s are 1.2 s.
    if (film.IsVideo()) RunFor(Number("every", 0.1f) * count);
    while (!film.IsVideo() && film.Count() < count) Frame();
}

}  // namespace

int main(int argc, char** argv) {
    std::string file;
    // A word without dashes is the output file, and the last one counts. Flags get an empty entry,
    // while other options must occur in HELP and be followed by a value. A mistake clears the file
    // name and ends the loop, so the help is printed and the exit code is 2.
    for (int i = 1; i < argc; ++i) {
        const std::string word = argv[i];
        if (!word.starts_with("--"))
            file = word;
        else if (word == "--close" || word == "--miss" || word == "--finish" || word == "--help")
            options[word.substr(2)];
        else if (std::string_view(HELP).find(word + " ") != std::string_view::npos && i + 1 < argc)
            options[word.substr(2)] = argv[++i];
        else
            file.clear(), i = argc,
                          std::cerr << "film: " << word << " is an unknown option, or its value is missing\n";
    }
    if (Has("help") || file.empty()) {
        std::cout << HELP;
        return Has("help") ? 0 : 2;
    }
    Host::Game game = Kestrev();
    // The seed is 1 unless another is given, so repeated runs start from the same random numbers.
    std::vector<std::string> arguments{"--headless", "--script", "-", "--seed", Text("seed", "1")};
    if (Has("profile")) arguments.insert(arguments.end(), {"--profile", options["profile"]});
    if (!Host::Begin(arguments, game)) return 1;
    // Must follow Host::Begin, as it asks the host to draw.
    film.Open(file);
    if (Has("script")) {
        FilmScript();
    } else {
        RunFor(3);
        // --finish takes precedence over --turns, and only the single throws and finishing scenes
        // are repeated for several weapons.
        Has("finish") ? FilmAll(FilmFinish) : Has("turns") ? FilmTurns() : FilmAll(FilmThrow);
    }
    // A sheet is written only here, so a run that fails earlier leaves none.
    film.Close();
    return Host::End();
}
