#pragma once
// What the theatre does for a finishing scene: lights, sounds, the picture, props, and whoever has shot. "He"
// is the victim, here and in all scenes.

#include "game/characters/CharacterBase.h"
#include "game/fatalities/FatalityEffect.h"
#include "game/fatalities/FatalityManager.h"
#include "game/fatalities/Moves.h"

class WeaponGeneral;

class FatalityTheatre : public Component, protected Moves {
    FIELDS(FatalityTheatre, Component, time)
public:
    static inline Event<float, bool, bool> OnBrutalityShowed;  // delay, with the announcer, with the crowd

    static constexpr const char* LAST_WORD = "LastWord";     // holds what is left when a scene has ended
    static constexpr const char* LIT = "FatalityDimIgnore";  // the layer before the dark

    bool IsActive() const { return isActive; }
    bool IsBrutalityShowed() const { return isBrutalityShowed; }
    float Time() const { return time; }
    Ref<FatalityManager> CachedManager() const { return cachedManager; }
    void InitFatality(const Ref<FatalityManager>& manager) { cachedManager = manager; }

    // --- What things that a scene brings along may do, too.
    void Shake(float seconds, float amplitude, bool isSideways = false);
    void Hum(const std::string& sound);  // until somebody stops it, or the scene
    Ref<SceneObject> Effect(const AssetLink& link, const Ref<SceneObject>& parent, Vector3 position);
    Ref<SceneObject> Effect(const char* name, Vector3 place);
    Ref<SceneObject> Own(const Ref<SceneObject>& made);  // it goes when the scene ends

protected:
    void Open();                  // as the scene begins
    void Close(bool isCutShort);  // all that came on leaves; what would stay, too, if the scene was cut short

    // --- The victim.
    FatalityManager& Manager() const { return *cachedManager; }
    CharacterBase& Victim() const { return *cachedManager->CurrentCharacter(); }
    Ref<BoneFollower> Head() const { return cachedManager->GetUtilityBoneHead(); }
    Ref<BoneFollower> Body() const { return cachedManager->GetUtilityBoneBody(); }
    Ref<BoneFollower> HitBone(const CollisionInfo& info) const {
        return cachedManager->GetUtilityBone(info.otherCollider);
    }
    Ref<BoneFollower> Bone(std::string_view name) const { return cachedManager->GetUtilityBone(name); }

    // --- The match around it.
    Ref<SceneObject> Stage() const;     // all that plays hangs below it
    Ref<SceneObject> Marks() const;     // what hangs below it stays when the scene has ended
    Ref<WeaponGeneral> Thrown() const;  // the weapon that has struck him

    // --- Whoever has shot takes part in some scenes.
    CharacterBase& Actor() const;
    Ref<Character> Winner() const;  // whom the camera shows then: of several, the one in their middle
    void FreeHands();               // his next weapon waits until the scene is over
    // He runs or flies back to where he has thrown, while the scene ends. Else his threads fetch him.
    void GoHome(float height = 0, float turns = 0);

    // --- The order of events.
    void Announce();                                        // the drum of a finishing scene
    void Cheer();                                           // the crowd, once: call it at the fatal blow
    void After(float seconds, std::function<void()> step);  // beside what Play tells
    void Curtain() { currentTime = std::min(currentTime, 0.55f); }  // the scene ends soon
    // Plays a clip to its end, and does at its events what the table says.
    using Cues = std::map<std::string, std::function<void()>>;
    Routine Act(Ref<Skeleton> puppet, std::string clip, Cues cues = {});
    // The sign "Brutality", larger than all others: call it in the step of the blow.
    void ShowBrutalityEffect(float delay = 0.3f, bool isNeedToPlayAnnouncer = true,
                             bool isNeedToPlayCrowdHappySound = true);
    Ref<FatalityEffect> Effects() const { return Get<FatalityEffect>(); }

    // --- The camera leaves the fight, and holds still: it shows all that is up to so high above the victim's
    // place, a place so far beside him, or another one.
    void Frame(float height, float aside = 0, float seconds = 0.6f);
    void Frame(float height, Vector3 place, float seconds = 0.6f);
    void ComeCloser();                         // to him where he lies
    void Light(const Ref<SceneObject>& what);  // the beam goes after it, no longer after him

    // --- Places.
    Vector3 Floor(float aside = 0) const;  // below the victim, or so far beside him
    Vector3 FloorAt(float x) const;
    Vector3 AboveHead(float height) const;  // from the neck, when he stands upright
    // So far before whom the camera shows next: who goes there takes the picture along. That is the winner;
    // but in his own matches a player sees himself, also when he is beaten.
    Vector3 BeforeStar(float ahead) const;

    // --- Props. Something takes part: it stands on the lit stage until the scene ends, and folds up then.
    Ref<SceneObject> Bring(const Ref<SceneObject>& blueprint, Vector3 place, bool isMirrored = false);
    // The same, but it is still there when the scene has ended.
    Ref<SceneObject> Leave(const Ref<SceneObject>& blueprint, Vector3 place, bool isMirrored = false);
    // He sits or stands in it, between its parts, until he leaves it, at the latest with the scene.
    void Seat(CharacterBase& who, const Ref<SceneObject>& prop, const std::string& seat = "seat");
    void Unseat(CharacterBase& who);
    static Vector3 SeatOf(const Ref<SceneObject>& prop, const std::string& seat = "seat");
    // A place that goes along with a bone, for what is worn there.
    Ref<SceneObject> PlaceOn(const Ref<Skeleton>& puppet, const std::string& bone) const;
    Ref<SceneObject> Leftovers() const;  // LAST_WORD, made when it is needed

    float time = 0;         // seconds that the scene lasts
    float currentTime = 0;  // seconds that are left of it
    bool isActive = false;
    std::vector<Ref<SceneObject>> owned, leftBehind;

private:
    void SendShooterHome();

    Ref<FatalityManager> cachedManager;
    double begun = 0;  // game seconds
    bool hasCheered = false, isBrutalityShowed = false;
    Ref<Character> shooter;
    Vector3 shootersPlace{0};  // as the scene began
    bool hasLeft = false;      // the shooter, without his threads
    std::vector<Ref<SceneObject>> laidAside;
    std::vector<Ref<CharacterBase>> seated;
    std::vector<std::string> humming;
};
