#pragma once
// What all finishing scenes share: their start and end, and the verbs from which a scene is told. A scene is
// one file: its fields, and Play, which tells what happens in order. Of the verbs, Moves.h has those of all
// that moves, FatalityBase.cpp those of the stage (lights, sounds, picture, props), FatalityBody.cpp what is
// done to the victim's body, and FatalityGuests.cpp the last word.

#include "game/characters/CharacterBase.h"
#include "game/fatalities/FatalityEffect.h"
#include "game/fatalities/FatalityManager.h"
#include "game/fatalities/Moves.h"

class FatalityBricks;

// What burns, smokes or freezes on one of the victim's bones.
struct BoneParticleSystem {
    std::string boneName;
    AssetLink particleEffectBlueprint;
    RECORD(BoneParticleSystem, boneName, particleEffectBlueprint)
};

class FatalityBase : public Component, protected Moves {
    FIELDS(FatalityBase, Component, typeWeapon, activationType, time, explodeForce, isOneJoke)
public:
    Event<FatalityBase*> OnFatalityFinish;
    static inline Event<float, bool, bool> OnBrutalityShowed;  // delay, with the announcer, with the crowd

    static constexpr const char* LAST_WORD = "LastWord";  // what is left when a scene has ended lies in there
    static constexpr const char* LIT = "FatalityDimIgnore";  // the layer before the dark

    WeaponType TypeWeapon() const { return typeWeapon; }
    FatalityActivationType ActivationType() const { return activationType; }
    bool IsActive() const { return isActive; }
    float Time() const { return time; }

    Ref<FatalityManager> CachedManager() const { return cachedManager; }
    void InitFatality(const Ref<FatalityManager>& manager) { cachedManager = manager; }
    void StartFatality(CollisionInfo& info);       // once; further blows change nothing
    virtual void Cut(const CollisionInfo&) {}      // but a weapon that goes on through the body does
    virtual void UpdateFatality(float deltaTime);  // ends the scene when its time is up
    virtual void StopFatality();

    // --- What things that a scene brings along do with it.
    // Tears a part off the body, with blood at the stump: away from there, or with a velocity of its own.
    void TearOff(const Ref<BoneFollower>& bone, float minSpeed = 300, float maxSpeed = 500);
    void TearOff(const Ref<BoneFollower>& bone, Vector3 velocity);
    void Shake(float seconds, float amplitude);
    void Hum(const std::string& sound);  // until somebody stops it, or the scene
    Ref<SceneObject> Effect(const AssetLink& link, const Ref<SceneObject>& parent, Vector3 position);
    Ref<SceneObject> Effect(const char* name, Vector3 place) {
        return Effect(AssetLink(name), nullptr, place);
    }
    Ref<SceneObject> Own(const Ref<SceneObject>& made);  // it goes when the scene ends
    // As Burst, and out comes what was in him.
    void BurstOpen(Vector3 way = Vector3(0), FatalityParts parts = FatalityParts::All);
    // Seconds until what starts so high, at that vertical speed, has come down; INFINITE if never.
    static float FallTime(float height, float speed);

protected:
    // What happens, told in order. The scene's time runs meanwhile; all its waits end with it.
    virtual Routine Play(CollisionInfo blow) = 0;

    // --- The victim and its parts.
    FatalityManager& Manager() const { return *cachedManager; }
    CharacterBase& Victim() const { return *cachedManager->CurrentCharacter(); }
    Ref<BoneFollower> Head() const { return cachedManager->GetUtilityBoneHead(); }
    Ref<BoneFollower> Body() const { return cachedManager->GetUtilityBoneBody(); }
    Ref<BoneFollower> HitBone(const CollisionInfo& info) const {
        return cachedManager->GetUtilityBone(info.otherCollider);
    }
    Ref<BoneFollower> Bone(std::string_view name) const { return cachedManager->GetUtilityBone(name); }
    Ref<RigidBody> BodyOf(const Ref<BoneFollower>& bone) const;  // its ragdoll body
    std::vector<Ref<RigidBody>> Bodies() const;                  // of all parts, also of those torn off

    // --- Whoever has shot takes part in some scenes.
    CharacterBase& Actor() const;
    Ref<Character> Winner() const;  // whom the camera shows then: of several, the one in their middle
    void FreeHands();               // his next weapon waits until the scene is over
    // He runs or flies back to where he has thrown, while the scene ends. Else his threads fetch him.
    void GoHome(float height = 0, float turns = 0);
    // Plays a clip to its end, and does at its events what the table says.
    using Cues = std::map<std::string, std::function<void()>>;
    Routine Act(Ref<Skeleton> puppet, std::string clip, Cues cues = {});

    using PartNames = std::initializer_list<std::string_view>;
    static constexpr PartNames LIMBS = {"arm_l", "arm_r", "thigh_l", "thigh_r"};
    static constexpr PartNames HEAD_AND_LIMBS = {"head", "arm_l", "arm_r", "thigh_l", "thigh_r"};

    // --- Verbs. What a victim lacks is skipped.
    void Pose(const char* name);
    void Fling(std::string_view part, Vector3 velocity);  // off the body
    void Announce();                                      // the drum of a finishing scene
    void Cheer();                       // the crowd, once: soon after the blow that does for him
    void Present(float height);         // announced, he waits there, in a picture that reaches so high
    void Limp();                        // he falls as a ragdoll, and stays down
    void Stiffen();                     // dead, and still as he stood
    Routine NoticeLate();               // he stands as he was struck, sees what was done to him, and faints
    Routine Succumb();                  // he falls for good, and that was it
    void Collapse();                    // he falls, after something has held him upright
    void ComeCloser();                  // the camera, to him where he lies
    float DeathClip(const char* name);  // plays; answers its seconds, 0 when the victim lacks it
    // His parts fly apart, and all of them that way. Parts that aren't named stay on.
    void Burst(Vector3 way = Vector3(0), FatalityParts parts = FatalityParts::All);
    void Push(Vector3 velocity);                     // all parts, on top of how they fly
    void Hurl(Vector3 velocity);                     // all parts as one, however they flew
    void BreakAllJoint(const Ref<RigidBody>& body);  // its own hinge, and all that hang on it
    void BreakSelfJoint(const Ref<RigidBody>& body);
    void WrapInHatAndBeard(const Ref<RigidBody>& head);
    // Brain and eyes out of a head, guts out of a body; nothing out of other parts.
    void Gore(const Ref<BoneFollower>& bone, Vector3 direction = {0, 1, 0});
    void Spill();                          // all of that at once, and the wound
    void MoreGuts(int portions);           // than he can have had
    static Vector3 UpAlong(Vector3 shot);  // up, and slightly to where the shot flew
    void Wound(const Ref<BoneFollower>& bone);
    void Wound() { Wound(startFatalityUtilityBone); }
    void Blood(const Ref<BoneFollower>& at, Vector3 position, float angle);
    void Cover(const std::vector<BoneParticleSystem>& systems);  // until the scene ends
    void HideBody();                                             // with all that sticks in it
    static void Shatter();                                       // the sound of ice
    void Resize(std::string_view part, float size);              // with all that hangs on it
    // The sign "Brutality", larger than all others: call it in the step of the blow.
    void ShowBrutalityEffect(float delay = 0.3f, bool isNeedToPlayAnnouncer = true,
                             bool isNeedToPlayCrowdHappySound = true);
    void After(float seconds, std::function<void()> step);  // beside what Play tells
    // Something takes part: it stands on the lit stage until the scene ends, and folds up then.
    Ref<SceneObject> Bring(const Ref<SceneObject>& blueprint, Vector3 place, bool isMirrored = false);
    // He sits or stands in it, between its parts, until he leaves it, at the latest with the scene.
    void Seat(CharacterBase& who, const Ref<SceneObject>& prop, const std::string& seat = "seat");
    void Unseat(CharacterBase& who);
    static Vector3 SeatOf(const Ref<SceneObject>& prop, const std::string& seat = "seat");
    // A place that goes along with a bone, for what is worn there.
    Ref<SceneObject> PlaceOn(const Ref<Skeleton>& puppet, const std::string& bone) const;
    Ref<FatalityBricks> Shower(const Ref<FatalityBricks>& dropper);  // on the victim; none without one
    void LookAt(const Ref<SceneObject>& what);                       // he turns his head after it

    // --- The last word, when all seems over: the thing itself has it, or somebody who wants it back.
    // As Bring, but it is still there when the scene has ended.
    Ref<SceneObject> Leave(const Ref<SceneObject>& blueprint, Vector3 place, bool isMirrored = false);
    void Curtain() { currentTime = std::min(currentTime, 0.55f); }  // the scene ends soon
    void Light(const Ref<SceneObject>& what);  // the beam goes after it, no longer after him
    static constexpr float LIES_STILL = 0.7f;  // seconds from his faint until it seems so
    // A scene that was seen a short while ago leaves the last word to a stagehand, who has another one. It
    // asks once, when the body rests:  if (IsOldJoke()) co_return co_await StagehandsWord(blow);
    bool IsOldJoke();
    Routine StagehandsWord(CollisionInfo blow);
    Routine FallForStagehand(CollisionInfo blow);  // in place of a scene that is one joke from its beginning
    // Until what is left of him lies still, or a part that is off.
    Routine ComeToRest(float longest, Ref<BoneFollower> part = {});
    Vector3 Remains() const;                              // where on the ground he lies
    float TopOfRemains() const;                           // how high that heap is
    Routine Drop(Ref<SceneObject> heavy);                 // out of the sky, to where it has been brought
    Routine Land(Ref<SceneObject> guest, Vector3 place);  // as heavily, from where it is
    void Thud(Vector3 place);                             // something heavy has come down there
    // A part of him goes along with it, held at that place of it, as long as that is there.
    void Carry(std::string_view part, const Ref<SceneObject>& guest, Vector3 place);
    float Towards(const CollisionInfo& blow) const;  // left or right, as it flew
    Routine Wake();  // the lying man opens his eyes, sees who is there, screams, and faints for good
    void PutAway(const CollisionInfo& blow);  // the thing that was thrown
    // Puts it away too, and leaves a copy that plays on in the scene. Its tip looks to where it flew; at 0
    // degrees it lies level.
    Ref<SceneObject> TakeOver(const CollisionInfo& blow, float size = 1);
    Ref<SceneObject> TakeFace();  // his hat, or what he wears for one, with nose and beard
    Ref<SceneObject> TakeHead();  // all of it
    static float ChinOf(const Ref<SceneObject>& head);  // so high it lies on the ground: some have beards
    void Disguise(const Ref<SceneObject>& guest, Vector3 place, float size) {
        Wear(guest, TakeFace(), place, size);
    }
    std::vector<Ref<RigidBody>> LeaveBoots();           // of one who has burst: they stand where he stood
    Routine Topple(std::vector<Ref<RigidBody>> boots);  // one after the other
    void KeepOnly(PartNames parts);                     // nothing else of him is seen any more
    // A part of him as it was drawn, with all that hangs on it or alone: no physics holds it any more. Limbs
    // point to where he looked.
    Ref<SceneObject> CutOut(std::string_view part, bool isAlone = false);

    // The camera leaves the fight, and holds still: it shows all that is up to so high above the victim's
    // place, a place so far beside him, or another one.
    void Frame(float height, float aside = 0, float seconds = 0.6f);
    void Frame(float height, Vector3 place, float seconds = 0.6f);
    Vector3 Floor(float aside = 0) const;  // below the victim, or so far beside him
    Vector3 FloorAt(float x) const;
    // So far before whom the camera shows next: who goes there takes the picture along. That is the winner;
    // but in his own matches a player sees himself, also when he is beaten.
    Vector3 BeforeStar(float ahead) const;
    Routine HopToStar(Ref<SceneObject> guest, float ahead);
    // As soon as the camera has found the winner it comes down on his hat, and goes along with his dance.
    void CrownWinner(const Ref<SceneObject>& guest, float intoHat);
    Vector3 AboveHead(float height) const;  // from the neck, when he stands upright

    Ref<FatalityEffect> Effects() const { return Get<FatalityEffect>(); }

    WeaponType typeWeapon{};
    FatalityActivationType activationType = FatalityActivationType::AnyType;
    float time = 0;          // seconds of the scene
    float explodeForce = 0;  // speed of the parts of a burst body
    bool isOneJoke = false;  // nothing of it is worth seeing without its last word

    Ref<FatalityManager> cachedManager;
    bool isActive = false, isBrutalityShowed = false;
    float currentTime = 0;  // that is left of it
    Ref<BoneFollower> startFatalityUtilityBone;
    std::vector<Ref<SceneObject>> owned, leftBehind;

private:
    void Rip();
    Ref<SceneObject> Leftovers() const;
    Ref<SceneObject> TakePart(const std::string& art, const Vector3& place);
    Ref<SceneObject> CutOut(int bone, bool isAlone, const Ref<SceneObject>& parent);
    bool HangsOnBody(std::string_view part) const;
    void SendShooterHome();
    void ClearStage();
    std::vector<Ref<CharacterBase>> seated;
    std::vector<std::string> humming;
    bool hasCheered = false;
    bool hasLeft = false;          // the shooter, without his threads
    double begun = 0, ripped = 0;  // game seconds
    Ref<Character> shooter;
    Ref<FatalityBase> stagehand;
    Vector3 shootersPlace{0};  // as the scene began
    std::vector<Ref<SceneObject>> laidAside;
};
