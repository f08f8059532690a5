#pragma once
// Plays an effect of assets/effects/effects.json: paper that is thrown, turns, flutters and lies still. It
// runs on game time, with or without a screen. The scale of its object goes for all lengths; where that is
// mirrored, so is the effect, but for texts.

#include <optional>

#include "engine/render/Renderer.h"

class ParticleEffect : public Renderer {
public:
    FIELDS(ParticleEffect, Renderer, effect, playOnEnable, destroyWhenDone, speed, delay)
    ParticleEffect();
    ~ParticleEffect() override;

    void SetEffect(std::string name);  // a running one begins anew
    const std::string& Effect() const { return effect; }
    void Play();  // from the beginning
    void Stop();  // throws out no more; what would stay for ever folds up
    void StopAndClear();
    void Pause() { isPaused = true; }  // until Resume or Play
    void Resume() { isPaused = false; }
    bool IsAlive() const;  // still throwing, waiting for its delay, or with pieces left
    bool IsPlaying() const { return IsAlive() && !isPaused; }
    bool IsPaused() const { return isPaused; }
    float Duration() const;  // until the last piece is gone; endless ones answer INFINITE
    // Which way it goes; 0: forwards. Unless it is set, parts that are thrown forwards go where the object's
    // x axis points, and all others rise and fall as they would anywhere.
    void SetDirection(float degrees) { direction = degrees; }
    // What parts with `text` write; without it they aren't seen.
    void SetNumber(std::string text) { number = std::move(text); }
    // Rate and width (units) of a part that the effect names, as far as it has it.
    void SetPart(std::string_view name, float rate, float width);
    void SetGround(float worldY) { ground = worldY; }
    // Moves it on by itself: it does so in each frame.
    void Step(float seconds);

    Rect Bounds() const override;
    void Draw(DrawList& list) const override;       // what isn't behind the fighters
    void DrawAll(DrawList& list, Color all) const;  // for the canvas, which has no fighters
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

    bool playOnEnable = true;
    bool destroyWhenDone = false;
    float speed = 1;  // of its time
    float delay = 0;  // before it begins
    Event<ParticleEffect*> OnDone;

private:
    friend class BackOfEffect;
    struct EffectPlace WhereNow() const;
    Vector2 StuckBy() const;
    void ShowBack();

    std::string effect, number;
    std::optional<float> direction;
    float ground = 0;
    bool isPaused = false, isDone = true;
    std::optional<unsigned> begunAt;  // the version of its place, until its first frame
    std::unique_ptr<class ParticleField> field;
    Ref<Renderer> back;  // draws what is behind the fighters
};
