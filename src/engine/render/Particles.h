#pragma once
// Plays an effect of assets/effects/effects.json: paper that is thrown, turns, flutters and lies still.

#include "engine/render/Renderer.h"

class ParticleEffect : public Renderer {
public:
    static void Describe(Class<ParticleEffect>& c);

    void SetEffect(std::string name);
    const std::string& Effect() const { return effect; }
    void Play();  // from the beginning
    void Stop();  // throws out no more
    void StopAndClear();
    void Pause();
    bool IsAlive() const;  // still throwing, waiting for its delay, or with pieces left
    bool IsPlaying() const;
    float Duration() const;            // until the last piece is gone; endless ones answer INFINITE
    void SetDirection(float degrees);  // 0: forwards
    void SetNumber(std::string text) { number = std::move(text); }  // what parts with `text` write
    // Rate and width (units) of a part that the effect names, as far as it has it.
    void SetPart(std::string_view name, float rate, float width);
    void SetGround(float worldY) { ground = worldY; }

    Rect Bounds() const override;
    void Draw(DrawList& list) const override;
    void OnEnable() override;
    void OnFrame() override;

    bool playOnEnable = true;
    bool destroyWhenDone = false;
    float speed = 1;  // of its time
    Event<ParticleEffect*> OnDone;

private:
    friend class ParticleField;
    std::string effect, number;
    float direction = 0, ground = 0;
    std::shared_ptr<class ParticleField> field;
};
