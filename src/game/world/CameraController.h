#pragma once
// The camera of the match: moves, follows, zooms, shakes, and darkens the stage for a finishing scene. Scale
// 1 is one unit a pixel; a larger scale shows more. The game manager steps it once a physics step.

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
    // Of a new match: whatever still moves the picture for the last one ends.
    void SetLevelSettings(const LevelCameraSettings& settings);
    void UpdateCameraController(float deltaTime);

    // --- Place, kept within the level's bounds.
    Vector2 Position() const;
    void SetPosition(Vector2 position);
    // Ends following and a running move, whose callback is not called then.
    void TweenMoveToPosition(Vector2 target, float duration, std::function<void()> callback = {},
                             const Curve* curve = nullptr);

    // --- Following. A spring draws the camera there within so many seconds, and keeps its speed when the
    // target changes; the start velocity pushes it once.
    void SetTarget(const Ref<SceneObject>& newTarget, Vector2 startVelocity, Vector2 offset,
                   float blendSeconds, bool isSmooth);
    Ref<SceneObject> Target() const { return target; }
    void GlideTo(Vector2 place, float seconds);             // in the same way, to where nobody moves
    void LeanTo(Vector2 place, float size, float seconds);  // the same, with half a height of that size
    void LeanTo(float x, float size, float seconds) { LeanTo({x, Position().y}, size, seconds); }

    // --- Zoom.
    float Scale() const { return scale; }
    float Zoomed() const { return shownHeight / levelSettings.minOrthographicSize; }  // 1: as in any turn
    void SetScaleImmediately(float newScale);
    void SetScaleWithDuration(float newScale, float seconds);
    // Half the visible height, past the scale; the next change of scale takes over again.
    void SetOrthographicSize(float size, float seconds, std::function<void()> callback = {});
    // This place on the floor close to the lower edge, and all up to that height above it.
    void Show(Vector2 floor, float height, float seconds);
    float CurrentMinScale() const { return currentMinScale; }
    void SetCurrentMinScale(float value) { currentMinScale = value; }
    float MinOrthographicSize() const { return minOrthographicSize; }
    void SetMinOrthographicSize(float size);  // the picture stays as it is until it is scaled again
    float SizeUpTo(float height) const;       // that shows what is so high above the ground, below the header
    float MaxOrthographicSize() const { return maxOrthographicSize; }
    void SetMaxOrthographicSize(float size) { maxOrthographicSize = size; }

    // --- Shake: replaces a running one. The picture trembles, the camera keeps its place.
    enum class ShakeAxis { Both, Horizontal, Vertical };
    void ApplyShakeWithDuration(float seconds, float amplitude, ShakeAxis axis = ShakeAxis::Both,
                                float oneSideDuration = 0.1f);

    // --- The dark behind a finishing scene.
    void StartBlur();
    void Light(const Ref<SceneObject>& who) { lit = who; }  // the beam in it goes after him
    void RemoveBlur();
    void RemoveBlurImmediately();

    void OnWake() override;

private:
    void SetScale(float newScale);
    float ScaleOf(float size) const;
    void RecalculateSize();
    void ShowHeight(float size);
    void Frame();
    void StopFollowing();  // and a running move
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
    float shownHeight = 500;  // half of it, as scale and moves want it
    bool isScaleAnimated = false;
    float prevScale = 1, targetScale = 0, currentScaleTime = 0, targetScaleTime = -1;
    std::optional<float> leanedScale;  // where the spring draws it
    float scaleVelocity = 0;

    TweenHandle cachedTweenPosition, sizing;
    bool isFollowingTarget = false;
    Ref<SceneObject> target;  // none: the place that it glides to
    Vector2 targetOffset{0}, velocity{0};
    float blendDuration = 1;

    float shakeDuration = 0, shakeTime = 1, shakeAmplitude = 0, oneSideShakeTime = 0,
          currentOneSideShakeTime = 0;
    ShakeAxis shakeAxis = ShakeAxis::Both;
    bool isFirstMovement = false;
    Vector2 shaken{0};  // how far the picture is off its place
};
