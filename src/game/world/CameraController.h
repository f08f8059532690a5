#pragma once
// The camera of the match: moves, follows a target, zooms, shakes, and darkens the stage for a finishing
// scene. At scale 1, a unit is a pixel; a larger scale shows more. GameManager updates it every physics step.

#include "engine/core/Curve.h"
#include "engine/render/Renderer.h"
#include "engine/tween/Tween.h"
#include "game/world/LevelCameraSettings.h"

class CameraController : public Component {
public:
    FIELDS(CameraController, Component, blurBlueprint, blurMaxAlpha, blurAppearDuration, blurAppearCurve,
           blurDisappearDuration, blurDisappearCurve)
    static Event<> OnShakeEnd;

    Ref<Camera> CachedCamera();
    Vector2 NativeResolution() const;  // of the screen
    const LevelCameraSettings& LevelSettings() const { return levelSettings; }
    // Called for a new match. Ends the camera movements of the last one.
    void SetLevelSettings(const LevelCameraSettings& settings);
    void UpdateCameraController(float deltaTime);

    // --- Place, kept within the level's bounds.
    Vector2 Position() const;
    void SetPosition(Vector2 position);
    // Stops following a target, and ends a running move without calling its callback.
    void TweenMoveToPosition(Vector2 target, float duration, std::function<void()> callback = {},
                             const Curve* curve = nullptr);

    // --- Following. The camera moves like a spring and arrives after about blendSeconds. It keeps its speed
    // when the target changes; startVelocity is added once.
    void SetTarget(const Ref<SceneObject>& newTarget, Vector2 startVelocity, Vector2 offset,
                   float blendSeconds, bool isSmooth);
    Ref<SceneObject> Target() const { return target; }
    void GlideTo(Vector2 place, float seconds);                    // moves in the same way to a fixed place
    void MoveAndZoomTo(Vector2 place, float size, float seconds);  // also zooms to this orthographic size
    void MoveAndZoomTo(float x, float size, float seconds) {
        MoveAndZoomTo({x, Position().y}, size, seconds);
    }

    // --- Zoom. RelativeViewSize is 1 in a normal turn.
    float Scale() const { return scale; }
    float RelativeViewSize() const { return orthographicSize / levelSettings.minOrthographicSize; }
    void SetScaleImmediately(float newScale);
    void SetScaleWithDuration(float newScale, float seconds);
    // Sets half the visible height directly. The next change of the scale replaces it.
    void SetOrthographicSize(float size, float seconds, std::function<void()> callback = {});
    // Moves and zooms so that this place on the floor is near the lower edge, and everything up to `height`
    // above it is visible.
    void Show(Vector2 floor, float height, float seconds);
    float CurrentMinScale() const { return currentMinScale; }
    void SetCurrentMinScale(float value) { currentMinScale = value; }
    float MinOrthographicSize() const { return minOrthographicSize; }
    void SetMinOrthographicSize(float size);  // doesn't change the view until the next zoom
    float SizeToShow(float height) const;     // orthographic size that shows this y below the HUD's header
    float MaxOrthographicSize() const { return maxOrthographicSize; }
    void SetMaxOrthographicSize(float size) { maxOrthographicSize = size; }

    // --- Shake. Replaces a running one. Moves only the view, not Position().
    enum class ShakeAxis { Both, Horizontal, Vertical };
    void ApplyShakeWithDuration(float seconds, float amplitude, ShakeAxis axis = ShakeAxis::Both,
                                float oneSideDuration = 0.1f);

    // --- Dark overlay behind a finishing scene.
    void StartBlur();
    void Light(const Ref<SceneObject>& who) { lit = who; }  // the spotlight follows this object
    void RemoveBlur();
    void RemoveBlurImmediately();

    void OnWake() override;

private:
    void SetScale(float newScale);
    float ScaleOf(float size) const;
    void RecalculateSize();
    void ApplyOrthographicSize(float size);
    void Frame();
    void StopFollowing();  // also ends a running move
    void Follow(float deltaTime);
    void Shake(float deltaTime);
    void Zoom(float deltaTime);
    void FadeBlur(float toAlpha, float seconds, const Curve& curve);
    void TurnBeam(float deltaTime);

    LevelCameraSettings levelSettings;
    Ref<Camera> camera;

    Ref<SceneObject> blurBlueprint, blur, lit;
    float blurMaxAlpha = 0.5f, blurAppearDuration = 1, blurDisappearDuration = 1;
    Curve blurAppearCurve, blurDisappearCurve;
    TweenHandle blurFade;

    float scale = 1, currentMinScale = 0, minOrthographicSize = 500, maxOrthographicSize = 1000;
    float orthographicSize = 500;  // current orthographic size: half the visible height
    bool isScaleAnimated = false;
    float prevScale = 1, targetScale = 0, currentScaleTime = 0, targetScaleTime = -1;
    std::optional<float> zoomTarget;  // target of MoveAndZoomTo's zoom, or empty
    float scaleVelocity = 0;

    TweenHandle cachedTweenPosition, sizing;
    bool isFollowingTarget = false;
    Ref<SceneObject> target;  // null: the camera glides to targetOffset
    Vector2 targetOffset{0}, velocity{0};
    float blendDuration = 1;

    float shakeDuration = 0, shakeTime = 1, shakeAmplitude = 0, oneSideShakeTime = 0,
          currentOneSideShakeTime = 0;
    ShakeAxis shakeAxis = ShakeAxis::Both;
    bool isFirstMovement = false;
    Vector2 shakeOffset{0};  // current offset of the view
};
