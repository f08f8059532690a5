/*
 * Offers two script commands for finishing scenes, which return an empty text on success and the
 * reason otherwise. Play checks its words, fills in the match settings of LevelsManager and starts
 * a match for the scene. Rehearse calls Play, then runs frames itself: it waits for the scene,
 * lets it end, and compares the objects, the looped sounds and the victim with what it noted
 * before. The faults, logged warnings included, are joined into one text. Both need the game to
 * have loaded, so they wait for that first.
 */
#include "flow/backstage/FatalityCommands.h"

#include <set>

#include "engine/core/Log.h"
#include "engine/render/Particles.h"
#include "engine/scene/Resources.h"
#include "flow/GameManager.h"
#include "flow/backstage/KestrevDebugMenuScreen.h"
#include "flow/campaign/StagesManager.h"
#include "game/WeaponType.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterNameType.h"
#include "game/characters/MaskManager.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityBase.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "game/weapons/EmittedObject.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/AmountFx.h"
#include "game/world/EffectsManager.h"
#include "sound/SoundConfig.h"
#include "sound/SoundDictionaryProvider.h"
#include "sound/Sounds.h"
#include "ui/ScreenManager.h"

namespace {

using Words = std::vector<std::string>;

// Returns the first character who has that weapon, or any character if there is none.
Ref<Character> OwnerOf(WeaponType weapon, ObjectsSpawner& cast) {
    for (CharacterNameType name : cast.CharactersNameTypes()) {
        Ref<Character> one = cast.GetCharacter(name);
        const std::vector<WeaponType>& weapons = one->AvailableWeapons();
        if (std::find(weapons.begin(), weapons.end(), weapon) != weapons.end()) return one;
    }
    return cast.GetCharacterOrAnother(CharacterNameType::None);
}

// Reads an optional argument: a missing word gives the default, but an unknown one throws, so a
// typing mistake isn't taken for the default. Names must match ToText exactly. With the single
// word Baguette, index 1 gives RobinHood and index 2 gives Village.
template <class Enum>
Enum ParseArgument(const Words& words, std::size_t index, Enum otherwise) {
    if (index >= words.size()) return otherwise;
    for (Enum each : AllOf<Enum>())
        if (ToText(each) == words[index]) return each;
    throw std::runtime_error("unknown name " + words[index]);
}

constexpr const char* ARGUMENTS = "WEAPON[/STAGEHAND] [VICTIM [PLACE [left]]]";

// Play prepares the stagehand here, and Rehearse later asks here whether it is still waiting to
// appear.
Fatalities& SharedFatalities() {
    return *Resources::Blueprint("Fatalities")->Get<Fatalities>();
}

// Runs frames until the game has loaded, as a script may ask for a scene before that. False if it takes too
// long.
bool WaitUntilLoaded() {
    constexpr int LONGEST = 10 * 60;  // frames
    auto isThere = [] {
        return GameManager::InstanceIfExist() && LevelsManager::InstanceIfExist() &&
               ScreenManager::Instance()->ActiveScreen() != GUIScreenType::None;
    };
    for (int frames = 0; !isThere(); ++frames)
        if (frames > LONGEST || !Host::NextFrame()) return false;
    return true;
}

std::string Play(const Words& words) {
    if (!WaitUntilLoaded()) return "the game didn't finish loading";
    Ref<GameManager> game = GameManager::Instance();
    Ref<LevelsManager> levels = LevelsManager::Instance();
    const bool isLeftBeaten = words.size() > 3 && words[3] == "left";
    if (words.empty() || words.size() > 4 || (words.size() == 4 && !isLeftBeaten))
        return "the arguments must be " + std::string(ARGUMENTS);

    // Baguette/StagehandHook splits into the weapon Baguette and the stagehand StagehandHook.
    const Words ending = Split(words[0], '/');  // the weapon and, optionally, a stagehand for the end
    const std::string stagehand = ending.size() > 1 ? ending[1] : "";
    ObjectsSpawner& cast = *levels->ObjectsSpawner();
    const WeaponType weapon = ParseArgument(ending, 0, WeaponType::None);
    const Ref<Character> victim = cast.GetCharacter(ParseArgument(words, 1, CharacterNameType::RobinHood));
    const LocationType place = ParseArgument(words, 2, LocationType::Village);
    if (!victim) return words[1] + " isn't one of the game's fighters";

    // Comes before Open, so that a wrong stagehand is reported without stopping the current match.
    if (!SharedFatalities().Prepare(stagehand)) return "there is no stagehand " + stagehand;

    KestrevDebugMenuScreen::Open();
    StagesManager::Instance()->DeactivateStages();
    // The victim is on the right by default, so the owner of the weapon comes first; the word left
    // swaps the two, and IsLeftSideBeaten must agree with that.
    levels->FirstSelectedCharacter = isLeftBeaten ? victim : OwnerOf(weapon, cast);
    levels->SecondSelectedCharacter = isLeftBeaten ? OwnerOf(weapon, cast) : victim;
    levels->FirstSelectedCount = levels->SecondSelectedCount = 1;
    levels->SelectedPlace = place;
    levels->SelectedWeapon = weapon;
    levels->IsLeftSideBeaten = isLeftBeaten;
    game->CurrentGameType = GameType::FatalityTest;
    game->StartGame();
    return "";
}

// ----------------------------------------------------- the command "rehearse"

// Collects all objects that are drawn or take part in physics, to find out what a scene leaves behind. Skips
// what any match leaves: bodies, weapons, wounds, damage numbers, gore.
void CollectVisibleObjects(const SceneObject& object, std::set<const SceneObject*>& things) {
    // Returning here leaves out the children too, so that a weapon or an effect is skipped with
    // all its parts.
    if (!object.IsLive() || object.Get<WeaponGeneral>() || object.Get<AutoReturnToPool>() ||
        object.Get<AutoReturnToPoolEffect>() || object.Get<ParticleEffect>() || object.Get<Decal>() ||
        object.Get<EmittedObject>() || object.Get<AmountFx>() || object.Get<Element>() ||
        object.Name() == SkeletonRagdoll::RAGDOLL_ROOT_NAME || object.Name() == FatalityBase::LEFTOVERS_NAME)
        return;
    if (Ref<Picture> picture = object.Get<Picture>(); picture && picture->ArtPath().starts_with("weapons/"))
        return;
    // An object without any of these may be a mere group: it isn't counted, but its children are
    // still visited.
    if (object.Get<Renderer>() || object.Get<Collider>() || object.Get<RigidBody>()) things.insert(&object);
    for (const SceneObject* child : object.Children()) CollectVisibleObjects(*child, things);
}
std::set<const SceneObject*> VisibleObjects() {
    std::set<const SceneObject*> things;
    for (const SceneObject* root : Scene::Roots()) CollectVisibleObjects(*root, things);
    return things;
}

// The looped sounds that are playing, except for the crowd's applause.
std::set<std::string> LoopsHeard() {
    std::set<std::string> heard;
    for (const auto& [key, sound] : SoundConfigsHolder::Instance()->PresetSoundConfigs())
        if (sound->Loop() && sound->TypeOfSound() == SoundType::Common && key != "crowd_loop" &&
            Sounds::Playing(key))
            heard.insert(key);
    return heard;
}

// Heads that a scene has left upside down. This easily happens to mirrored heads, so it may only show with
// victims of one team.
std::set<const SceneObject*> UpsideDownHeads() {
    constexpr float UPRIGHT = 0.99f;
    std::set<const SceneObject*> heads;
    Ref<Level> match = LevelsManager::Instance()->CurrentLevel();
    Ref<SceneObject> left = match ? match->Object().Find(FatalityBase::LEFTOVERS_NAME) : nullptr;
    if (!left) return heads;
    // Up().y is -1 for a head that is exactly upside down; the limit of -0.99 allows a tilt of
    // about 8 degrees.
    for (const Ref<Picture>& drawn : left->GetAllBelow<Picture>())
        if (drawn->Object().Name() == "head" && drawn->Object().Up().y < -UPRIGHT)
            heads.insert(&drawn->Object());
    return heads;
}

// Plays a scene to its end and reports everything that is wrong with it.
std::string Rehearse(const Words& words) {
    // At 60 frames per second these are 90 s, 20 s and a little under 2 s.
    constexpr int LONGEST_WAIT = 90 * 60, LONGEST_SCENE = 20 * 60, TO_CLEAR_UP = 100;  // frames
    // Load the game first, as what it logs meanwhile isn't the scene's fault.
    if (!WaitUntilLoaded()) return "the game didn't finish loading";
    std::vector<std::string> faults;
    // Warnings count as faults, just like errors. The listener refers to faults, so listening is
    // declared after that vector: it is destroyed first and removes the listener while the vector
    // still exists.
    Log::SetListener([&faults](Log::Level level, const std::string& message) {
        if (level != Log::Level::Info) faults.push_back(message);
    });
    struct Listening {  // removes the listener even if Play throws
        ~Listening() { Log::SetListener(nullptr); }
    } listening;
    std::string error = Play(words);
    // Runs one more frame, or returns false once the limit is reached or the host stops.
    auto next = [](int& frames, int most) { return frames++ < most && Host::NextFrame(); };

    Ref<Character> victim;
    // Used only to compare addresses, as objects in it may be gone by the time the scene ends.
    std::set<const SceneObject*> before;
    std::set<std::string> heardBefore;
    auto scene = [&victim] {
        return victim && victim->FatalityManager() ? victim->FatalityManager()->ActiveFatality()
                                                   : Ref<FatalityBase>();
    };
    int frames = 0;
    while (error.empty() && !scene() && next(frames, LONGEST_WAIT)) {
        Ref<Level> match = LevelsManager::Instance()->CurrentLevel();
        victim = match ? match->teams.GetFinishHimCharacter() : nullptr;
        // Takes no notes in the frame in which the scene starts, so that they hold the state just
        // before it, and the scene's own objects and sounds count as new.
        if (scene()) continue;
        before = VisibleObjects();
        heardBefore = LoopsHeard();
    }
    if (error.empty() && !scene()) error = "no finishing scene has started";
    if (error.empty()) {
        // Noted now, as scene() gives null once the scene has ended.
        const std::string name = scene()->Type().name;
        const Vector3 place = victim->Position(), size = victim->Object().Scale();
        Ref<SceneObject> blueprint = Resources::Blueprint("fatalities/" + Split(words[0], '/').front());
        const std::string expected = blueprint->Get<FatalityBase>()->Type().name;
        if (name != expected) faults.push_back(Format("{} was played instead of {}", name, expected));
        for (frames = 0; scene() && next(frames, LONGEST_SCENE);) {
        }
        if (scene()) faults.push_back(Format("{} didn't end within {} s", name, LONGEST_SCENE / 60));
        if (SharedFatalities().IsPrepared())
            faults.push_back(Format("the stagehand didn't appear in {}", name));
        // The victim counts as harmed if he was moved or resized, is in ragdoll, or has his
        // skeleton hidden; one of these is enough.
        const bool isWhereHeWas = victim->Position() == place && victim->Object().Scale() == size;
        if (isWhereHeWas && !victim->IsInRagdoll() && victim->SkeletonAnimation()->Object().IsActive())
            faults.push_back(Format("{} left the victim unharmed", name));
        // Heads are checked now and again after the 100 frames. Only one that is upside down both
        // times is a fault, so a head that is just rolling over isn't reported.
        const std::set<const SceneObject*> fallen = UpsideDownHeads();
        // Gives the scene's objects and sounds time to go before they are compared with the notes.
        for (frames = 0; next(frames, TO_CLEAR_UP);) {
        }
        for (const SceneObject* head : UpsideDownHeads())
            if (fallen.contains(head)) faults.push_back(Format("{} left a head upside down", name));
        for (const SceneObject* thing : VisibleObjects())
            if (!before.contains(thing)) faults.push_back(Format("{} left {} behind", name, thing->Path()));
        for (const std::string& loop : LoopsHeard())
            if (!heardBefore.contains(loop))
                faults.push_back(Format("{} didn't stop the sound {}", name, loop));
    }
    // Also runs if Play failed, so that logged messages follow the error: the error x and the
    // faults a and b give "x; a; b".
    for (const std::string& fault : faults) error += (error.empty() ? "" : "; ") + fault;
    return error;
}

}  // namespace

std::vector<Host::Command> FatalityCommands() {
    return {{"scene", ARGUMENTS, "play a finishing scene: Baguette/StagehandHook; left: the left side loses",
             Play},
            {"rehearse", ARGUMENTS, "play it to its end; fail if anything is wrong with it", Rehearse}};
}
