#pragma once
// The camera of the match: moves, follows, zooms, shakes, and darkens the stage for a finishing scene. Scale
// 1 is one unit a pixel; it is stepped once a physics step.

#include "engine/render/Renderer.h"
#include "engine/tween/Tween.h"
#include "game/flow/match/Level.h"

class CameraController : public Component {
public:
    static void Describe(Class<CameraController>& c);

    const LevelCameraSettings& LevelSettings() const { return levelSettings; }
    void SetLevelSettings(const LevelCameraSettings& settings) { levelSettings = settings; }
    Ref<Camera> CachedCamera();
    void UpdateCameraController(float deltaTime);

    // --- Place. Positions are clamped to the level's bounds.
    Vector2 CameraPosition() const;
    void SetCameraPosition(Vector2 position);
    // Replaces a running move, whose callback is not called then.
    void TweenMoveToPosition(Vector2 position, float duration, std::function<void()> callback = {},
                             const Curve* curve = nullptr);
    bool IsTweenMoving() const { return cachedTweenPosition.IsPlaying(); }

    // --- Following.
    void SetTarget(const Ref<SceneObject>& newTarget, Vector2 startVelocity, Vector2 offset,
                   float blendSeconds, bool isSmooth);
    void StopFollowing();
    Ref<SceneObject> Target() const { return target; }

    // --- Zoom.
    float Scale() const { return scale; }
    void SetScaleImmediately(float newScale);
    void SetScaleWithDuration(float newScale, float seconds);
    float CurrentMinScale() const { return currentMinScale; }
    void SetCurrentMinScale(float value) { currentMinScale = value; }
    void SetMinOrthographicSize(float size) { minOrthographicSize = size; }
    void SetMaxOrthographicSize(float size) { maxOrthographicSize = size; }
    void TweenMinOrthographicSize(float size, float seconds);
    float OrthographicSize();

    // --- Shake: replaces a running one. Both axes chosen is the same as none chosen.
    void ApplyShakeWithDuration(float seconds, float amplitude, bool isRestoring = true,
                                bool isHorizontalOnly = false, bool isVerticalOnly = false,
                                float sideFactor = 0.1f);

    // --- The dark behind a finishing scene.
    void StartBlur();
    void RemoveBlur(bool isAnimated);

private:
    LevelCameraSettings levelSettings;
    Ref<Camera> camera;
    Ref<SceneObject> blurBlueprint, target, blur;
    float blurMaxAlpha = 0.5f, blurAppearDuration = 1, blurDisappearDuration = 1;
    Curve blurAppearCurve, blurDisappearCurve;
    float scale = 1, currentMinScale = 0, minOrthographicSize = 500, maxOrthographicSize = 1000;
    TweenHandle cachedTweenPosition;
};
