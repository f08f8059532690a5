#pragma once
// Plays a particle effect (see engine/render/EffectData.h): pieces of paper that fly, flutter and come to
// rest. Runs on game time, also without a display. The scale of its object applies to all lengths. If the
// object is mirrored, so is the effect, except for its texts.

#include <optional>

#include "engine/render/Renderer.h"

class ParticleEffect : public Renderer {
public:
    FIELDS(ParticleEffect, Renderer, effect, playOnEnable, destroyWhenDone, speed, delay)
    ParticleEffect();
    ~ParticleEffect() override;

    void SetEffect(std::string name);  // starts at once if an effect has been played before
    const std::string& Effect() const { return effect; }
    void Play();  // from the beginning
    void Stop();  // emits no more pieces; those that would stay forever fold up
    void StopAndClear();
    void Pause() { isPaused = true; }  // until Resume or Play
    void Resume() { isPaused = false; }
    bool IsAlive() const;  // still emitting, waiting for its delay, or with pieces left
    bool IsPlaying() const { return IsAlive() && !isPaused; }
    bool IsPaused() const { return isPaused; }
    float Duration() const;  // seconds until the last piece is gone; INFINITE for endless effects
    // Rotates the effect to this direction; 0: forwards. Unless it is set, parts that fly forwards follow the
    // object's x axis, and all others keep their angles however the object is turned.
    void SetDirection(float degrees) { direction = degrees; }
    // Sets the text that parts with `text` show; without it they are invisible.
    void SetNumber(std::string text) { number = std::move(text); }
    // Sets the rate (per second) and width (in units) of the part with this name, if the effect has one.
    void SetPart(std::string_view name, float rate, float width);
    void SetGround(float worldY) { ground = worldY; }
    // Advances the effect. Called automatically in each frame.
    void Step(float seconds);

    Rect Bounds() const override;
    void Draw(DrawList& list) const override;              // without the pieces that are behind the fighters
    void DrawAll(DrawList& list, Color effectTint) const;  // all pieces, for the canvas
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

    bool playOnEnable = true;
    bool destroyWhenDone = false;
    float speed = 1;  // 2: twice as fast
    float delay = 0;  // seconds before it begins
    Event<ParticleEffect*> OnDone;

private:
    friend class BackOfEffect;
    struct EmitterTransform CurrentTransform() const;
    Vector2 InterpolationOffset() const;
    void ShowBack();

    std::string effect, number;
    std::optional<float> direction;
    float ground = 0;
    bool isPaused = false, isDone = true;
    std::optional<unsigned> versionAtPlay;  // TransformVersion() at Play, until the next frame
    std::unique_ptr<class ParticleField> field;
    Ref<Renderer> back;  // draws the pieces that are behind the fighters
};
