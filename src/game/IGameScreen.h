#pragma once
// Interfaces of the match's HUD, for the match, the weapons and the finishing scenes.

#include <functional>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"

class AssetLink;
class Camera;
class SceneObject;
class TurnTimer;
enum class WeaponType : int;
struct TouchInfo;

// The label with power and angle that follows the finger while the player aims.
class IDraggerGizmos {
public:
    virtual ~IDraggerGizmos() = default;
    virtual Ref<SceneObject> CurrentSceneObject() const = 0;
    virtual void SetPosition(Vector2 screenPoint) = 0;
    virtual void SetScale(float factor) = 0;
    virtual void SetParameters(float ratio, int angle) = 0;
    virtual void SetColor(Color color) = 0;
    virtual void SetAimHighlighted(bool isAligned) = 0;  // true while the aim matches the tutorial's
};

// Shows at the edge of the screen how far away the opponents are.
class IDistanceMark {
public:
    virtual ~IDistanceMark() = default;
    virtual Ref<SceneObject> CurrentSceneObject() const = 0;
    virtual bool IsVisible() const = 0;
    virtual void SetIsVisible(bool visible) = 0;
    virtual bool IsFlipped() const = 0;
    virtual void SetIsFlipped(bool flipped) = 0;
    virtual int Distance() const = 0;
    virtual void SetDistance(int distance) = 0;
    virtual void SetMainCam(const Ref<Camera>& camera) = 0;
    virtual void SetPosition() = 0;  // to the edge nearest to the opponents, at ground level
};

class IGameScreen {
public:
    virtual ~IGameScreen() = default;
    virtual Ref<::TurnTimer> TurnTimer() const = 0;
    virtual IDraggerGizmos* DraggerGizmos() const = 0;
    virtual IDistanceMark* DistanceMark() const = 0;
    virtual Ref<SceneObject> CurrentSceneObject() const = 0;
    virtual void SetFirstPlayerHealthFill(float value, float barSize, bool immediately) = 0;
    virtual void SetSecondPlayerHealthFill(float value, float barSize, bool immediately) = 0;
    virtual void SetTurnTimerFill(float value, bool immediately) = 0;
    virtual void SetIsTurnTimeRunningOut(bool isAwake) = 0;  // true when the turn's time is nearly over
    virtual void HideHeader(float duration, std::function<void()> callback) = 0;
    virtual void ShowFinishHim(bool isMan) = 0;
    virtual void ShowWinner(int team) = 0;
    virtual bool IsTouchOnGameField(const TouchInfo& touch) const = 0;
    // Only for side shows (AppleShoot, BirdsHunt, Zombies).
    virtual void UpdateAppleMisses(int missCount) = 0;
    virtual void SetZombiesProgressBarValue(float value) = 0;
    // Optional: this game's HUD doesn't implement these.
    virtual void ShowJollivenAnnouncer() {}  // advertises another game, after the player's first turn
    virtual void ShowGuiCameraEffects(const AssetLink&) {}  // for a Brutality, the grander finishing scene
    // Only for side shows (AppleShoot, BirdsHunt, Zombies). Called before a fighter gets a weapon, and then
    // with the type of that weapon.
    virtual void ShowWeapons(bool /*immediately*/) {}
    virtual void SetFirstWeapon(WeaponType) {}
    bool IsBarInterrup = false;
};
