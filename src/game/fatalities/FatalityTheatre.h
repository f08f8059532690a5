#pragma once
// The stage of a finishing scene: light, sounds, camera, props, and the fighter who has shot. "He" is the
// victim, here and in all scenes.

#include "game/characters/CharacterBase.h"
#include "game/fatalities/FatalityEffect.h"
#include "game/fatalities/FatalityManager.h"
#include "game/fatalities/Moves.h"

class WeaponGeneral;

class FatalityTheatre : public Component, protected Moves {
    FIELDS(FatalityTheatre, Component, time)
public:
    static inline Event<float, bool, bool> OnBrutalityShowed;  // delay, with the announcer, with the crowd

    static constexpr const char* LEFTOVERS_NAME = "LastWord";  // object that holds what stays after a scene
    static constexpr const char* LIT_LAYER = "FatalityDimIgnore";  // in front of the dark overlay

    bool IsActive() const { return isActive; }
    bool IsBrutalityShowed() const { return isBrutalityShowed; }
    float Time() const { return time; }
    Ref<FatalityManager> CachedManager() const { return cachedManager; }
    void InitFatality(const Ref<FatalityManager>& manager) { cachedManager = manager; }

    // --- Also called by props of the scene.
    void Shake(float seconds, float amplitude, bool isSideways = false);
    void PlayLoop(const std::string& sound);  // until it is stopped or the scene ends
    Ref<SceneObject> Effect(const AssetLink& link, const Ref<SceneObject>& parent, Vector3 position);
    Ref<SceneObject> Effect(const char* name, Vector3 place);
    Ref<SceneObject> Own(const Ref<SceneObject>& made);  // removed when the scene ends

protected:
    void Open();                  // called as the scene begins
    void Close(bool isCutShort);  // removes the props of BringProp; if cut short, also those of LeaveProp

    // --- The victim.
    FatalityManager& Manager() const { return *cachedManager; }
    CharacterBase& Victim() const { return *cachedManager->CurrentCharacter(); }
    Ref<BoneFollower> Head() const { return cachedManager->GetUtilityBoneHead(); }
    Ref<BoneFollower> Body() const { return cachedManager->GetUtilityBoneBody(); }
    Ref<BoneFollower> HitBone(const CollisionInfo& info) const {
        return cachedManager->GetUtilityBone(info.otherCollider);
    }
    Ref<BoneFollower> Bone(std::string_view name) const { return cachedManager->GetUtilityBone(name); }

    // --- The match around the scene.
    Ref<SceneObject> Stage() const;           // parent of everything that takes part
    Ref<SceneObject> Marks() const;           // parent of marks that stay after the scene
    Ref<WeaponGeneral> ThrownWeapon() const;  // the weapon that has hit the victim

    // --- The shooter, who takes part in some scenes.
    CharacterBase& Shooter() const;
    Ref<Character> Winner() const;  // the fighter in the middle of the winning team
    void HideHeldWeapons();         // hides what the shooter holds until the scene is over
    // Ends the scene while the shooter returns to his place in an arc (see Toss). Without this call, he is
    // pulled up on his strings like a puppet.
    void ReturnShooter(float height = 0, float turns = 0);

    // --- The order of events.
    void PlayDrum();
    void Cheer();                                           // once a scene: call it at the fatal hit
    void After(float seconds, std::function<void()> step);  // calls `step` later, while Play goes on
    void EndSoon() { currentTime = std::min(currentTime, 0.55f); }
    // Plays an animation to its end. `cues` says which function to call at which of its events.
    using Cues = std::map<std::string, std::function<void()>>;
    Routine PlayAnimation(Ref<Skeleton> puppet, std::string clip, Cues cues = {});
    // Shows the sign "Brutality", larger than all others. Call it at the moment of the hit.
    void ShowBrutalityEffect(float delay = 0.3f, bool isNeedToPlayAnnouncer = true,
                             bool isNeedToPlayCrowdHappySound = true);
    Ref<FatalityEffect> Effects() const { return Get<FatalityEffect>(); }

    // --- Camera and light. The camera stops following the fight and holds still. It shows `height` units
    // above the ground: at the victim, `aside` units beside him, or at `place`.
    void Frame(float height, float aside = 0, float seconds = 0.6f);
    void Frame(float height, Vector3 place, float seconds = 0.6f);
    void ZoomToVictim();
    void Light(const Ref<SceneObject>& what);  // the spotlight follows this object, no longer the victim

    // --- Places.
    Vector3 Floor(float aside = 0) const;  // the ground below the victim, or `aside` units beside him
    Vector3 FloorAt(float x) const;
    Vector3 AboveHead(float height) const;  // `height` units above the victim's neck when he stands upright
    // A place `ahead` units in front of the fighter whom the camera shows after the scene: a guest who goes
    // there stays in view. That is the winner, but in the campaign always the player's fighter, even if
    // beaten.
    Vector3 PositionInView(float ahead) const;

    // --- Props.
    // Adds a prop to the lit stage. It folds up when the scene ends.
    Ref<SceneObject> BringProp(const Ref<SceneObject>& blueprint, Vector3 place, bool isMirrored = false);
    // Like BringProp, but the prop stays after the scene.
    Ref<SceneObject> LeaveProp(const Ref<SceneObject>& blueprint, Vector3 place, bool isMirrored = false);
    // Puts a fighter on a prop, drawn between its parts, until Unseat or the end of the scene.
    void Seat(CharacterBase& who, const Ref<SceneObject>& prop, const std::string& seat = "seat");
    void Unseat(CharacterBase& who);
    static Vector3 SeatOf(const Ref<SceneObject>& prop, const std::string& seat = "seat");
    // An object that follows a bone: the parent of what is worn there.
    Ref<SceneObject> CreateBoneAnchor(const Ref<Skeleton>& puppet, const std::string& bone) const;
    Ref<SceneObject> Leftovers() const;  // the object LEFTOVERS_NAME, created when first needed

    float time = 0;         // seconds that the scene lasts
    float currentTime = 0;  // seconds that are left of it
    bool isActive = false;
    std::vector<Ref<SceneObject>> owned, leftBehind;

private:
    void SendShooterHome();

    Ref<FatalityManager> cachedManager;
    double startTime = 0;  // game seconds
    bool hasCheered = false, isBrutalityShowed = false;
    Ref<Character> shooter;
    Vector3 shootersPlace{0};  // where the shooter stood as the scene began
    bool skipsPullUp = false;  // the shooter gets home without being pulled up
    std::vector<Ref<SceneObject>> hiddenWeapons;
    std::vector<Ref<CharacterBase>> seated;
    std::vector<std::string> loopingSounds;
};
