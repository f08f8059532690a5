#pragma once
// What the match, the weapons and the finishing scenes ask of the display of the match.

#include <functional>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"

class AssetLink;
class Camera;
class SceneObject;
class TurnTimer;
enum class WeaponType : int;
struct TouchInfo;

// The tag with power and angle that follows the finger.
class IDraggerGizmos {
public:
    virtual ~IDraggerGizmos() = default;
    virtual Ref<SceneObject> CurrentSceneObject() const = 0;
    virtual void SetPosition(Vector2 screenPoint) = 0;
    virtual void SetScale(float factor) = 0;
    virtual void SetParameters(float ratio, int angle) = 0;
    virtual void SetColor(Color color) = 0;
    virtual void Praise(bool isRight) = 0;  // of an aim that is as the tutorial has it
};

// Tells at the edge of the screen how far away the others stand.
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
    virtual void SetPosition() = 0;  // to the edge at which the others are, on the ground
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
    virtual void SetIsTurnClockAwake(bool isAwake) = 0;  // near the end of a turn's time
    virtual void HideHeader(float duration, std::function<void()> callback) = 0;
    virtual void ShowFinishHim(bool isMan) = 0;
    virtual void ShowWinner(int team) = 0;
    virtual bool IsTouchOnGameField(const TouchInfo& touch) const = 0;
    // For the side modes.
    virtual void UpdateAppleMisses(int missCount) = 0;
    virtual void SetZombiesProgressBarValue(float value) = 0;
    // Moments at which a display may show something. This game's lets them pass.
    virtual void ShowJollivenAnnouncer() {}  // a word about another game, after the player's first turn
    virtual void ShowGuiCameraEffects(const AssetLink&) {}  // at a grander finishing scene
    virtual void ShowWeapons(bool /*immediately*/) {}       // in shows: the next one is handed out
    virtual void SetFirstWeapon(WeaponType) {}              // and this is it
    bool IsBarInterrup = false;
};
