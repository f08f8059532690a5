#include "game/GameTime.h"

#include "engine/core/Clock.h"
#include "engine/core/Math.h"
#include "sound/Sounds.h"

namespace {

constexpr float HELD_BREATH_SPEED = 0.04f, RECOVERY_SPEED = 0.3f;

bool isPaused = true;
float heldBreath = 0;                      // real seconds left
float recovery = 0, recoveryDuration = 0;  // return to normal speed: real seconds left, and in all

}  // namespace

void GameTime::Begin() {
    isPaused = true;
    heldBreath = recovery = 0;
}

bool GameTime::IsPaused() {
    return isPaused;
}

void GameTime::SetIsPaused(bool pause) {
    if (pause == isPaused) return;
    isPaused = pause;
    heldBreath = recovery = 0;
    Clock::SetTimeScale(isPaused ? 0.f : 1.f);
    Sounds::SetIsMatchPaused(isPaused);
    OnPause(isPaused);
}

void GameTime::HoldBreath(float seconds, float secondsToRecover) {
    if (isPaused || seconds <= heldBreath) return;
    heldBreath = seconds;
    recovery = recoveryDuration = std::max(recovery, secondsToRecover);
    Clock::SetTimeScale(HELD_BREATH_SPEED);
}

float GameTime::Breathe() {
    if (isPaused || (heldBreath <= 0 && recovery <= 0)) return 0;
    const float passed = Clock::UnscaledDeltaTime(), missed = passed * (1 - Clock::TimeScale());
    float& left = heldBreath > 0 ? heldBreath : recovery;
    left = std::max(left - passed, 0.f);
    if (heldBreath <= 0)
        Clock::SetTimeScale(recovery > 0 ? Lerp(1, RECOVERY_SPEED, recovery / recoveryDuration) : 1);
    return missed;
}
