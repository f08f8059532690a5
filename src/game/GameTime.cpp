/*
 * Slows or stops the game through the clock's time scale. StartHitStop sets the slow speed, and
 * UpdateHitStop counts down in real time, first the hit stop and then the recovery. Pausing or
 * resuming cancels both.
 */
#include "game/GameTime.h"

#include "engine/core/Clock.h"
#include "engine/core/Math.h"
#include "sound/Sounds.h"

namespace {

constexpr float HIT_STOP_SPEED = 0.04f, RECOVERY_SPEED = 0.3f;

bool isPaused = true;
float hitStop = 0;  // real seconds left
// The return to normal speed, in real seconds: time left, and its whole duration.
float recovery = 0, recoveryDuration = 0;

}  // namespace

void GameTime::Reset() {
    isPaused = true;
    hitStop = recovery = 0;
}

bool GameTime::IsPaused() {
    return isPaused;
}

void GameTime::SetIsPaused(bool pause) {
    if (pause == isPaused) return;
    isPaused = pause;
    hitStop = recovery = 0;
    Clock::SetTimeScale(isPaused ? 0.f : 1.f);
    Sounds::SetIsMatchPaused(isPaused);
    OnPause(isPaused);
}

void GameTime::StartHitStop(float seconds, float secondsToRecover) {
    // A hit stop no longer than the time left is ignored, together with its recovery.
    if (isPaused || seconds <= hitStop) return;
    hitStop = seconds;
    recovery = recoveryDuration = std::max(recovery, secondsToRecover);
    Clock::SetTimeScale(HIT_STOP_SPEED);
}

float GameTime::UpdateHitStop() {
    if (isPaused || (hitStop <= 0 && recovery <= 0)) return 0;
    // Uses the scale before it changes below: 0.02 real seconds at scale 0.04 lose 0.0192.
    const float passed = Clock::UnscaledDeltaTime(), missed = passed * (1 - Clock::TimeScale());
    float& left = hitStop > 0 ? hitStop : recovery;
    left = std::max(left - passed, 0.f);
    // The scale jumps to 0.3 when the hit stop ends, then rises linearly: 0.65 at half the
    // recovery.
    if (hitStop <= 0)
        Clock::SetTimeScale(recovery > 0 ? Lerp(1, RECOVERY_SPEED, recovery / recoveryDuration) : 1);
    return missed;
}
