/*
 * Moves a slider to a target, either at once or in a routine that advances it every frame. Callers
 * give a fill from 0 to 1, which UpdateFill maps to the range from minFill to maxFill and
 * ActualFill maps back. SetFillAmount picks the speed and starts the routine. A flag on the game
 * screen stays set while a bar moves, so that OnEnable can tell that a movement was cut short.
 */
#include "screens/match/ProgressBar.h"

#include "engine/core/Clock.h"
#include "engine/scene/Resources.h"
#include "game/IGameScreen.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "meta/StatisticsManager.h"
#include "sound/Sounds.h"
#include "ui/ScreenManager.h"

namespace {
constexpr float FAST_FILL_TIME = 0.7f, SLOWEST = 0.01f;
constexpr int FAST_MATCHES = 3;  // bars fill faster in the player's first matches

IGameScreen* GameScreen() {
    Ref<ScreenManager> screens = ScreenManager::Instance();
    return screens ? screens->GameScreen() : nullptr;
}
}  // namespace

Event<> ProgressBar::OnProgressBarEnded;

REGISTER(ProgressBar)

float ProgressBar::SpeedFill() const {
    // With the default range and a fill time of 1, this gives 0.8. The lower limit also keeps the
    // division in FillTimedTask away from zero.
    return currentFillTime > 0 ? std::max(SLOWEST, (maxFill - minFill) / currentFillTime) : SLOWEST;
}

float ProgressBar::UsedTime() const {
    return IsIgnoreTimeScale ? Clock::UnscaledDeltaTime() : Clock::DeltaTime();
}

void ProgressBar::UpdateFill(float fill, bool isIntermediateValue) {
    const float before = healthSlider->Value();
    // With the default range, a fill of 0.5 puts the slider at 0.5, but 0 puts it at 0.1.
    healthSlider->SetValue(minFill + (maxFill - minFill) * fill);
    if (isIntermediateValue && healthSlider->Value() > before)
        Sounds::PlayAudioWithKey("progress_bar_filling");
}

void ProgressBar::SetFillAmount(float fill, bool immediately, const std::function<void()>& onFinished) {
    if (IsFastFillerUsed()) fillTime = FAST_FILL_TIME;
    fill = std::clamp(fill, 0.f, 1.f);
    // Has to be set before Start, because SpeedFill depends on it.
    currentFillTime = unfillTime > 0 && fill < ActualFill() ? unfillTime : fillTime;
    const bool isThere = std::abs(fill - ActualFill()) < 1e-6f;
    // A bar that isn't live jumps to the value instead, and the callback runs at once.
    if (!isThere && !immediately && Object().IsLive()) return Start(fill, onFinished);
    if (!isThere) {
        StopRoutines();
        fillBar = fill;
        UpdateFill(fill, false);
    }
    if (onFinished) onFinished();
}

bool ProgressBar::IsFastFillerUsed() const {
    Ref<Level> level = LevelsManager::Instance()->CurrentLevel();
    return level && StatisticsManager::Instance()->MatchesCount() <= FAST_MATCHES &&
           !level->IsMainBattleFinished() && level->teams.FirstCharactersHealthSum() > 0 && level->IsDuel();
}

void ProgressBar::Start(float fill, const std::function<void()>& onFinished) {
    StopRoutines();
    StartRoutine(FillTimedTask(fill, onFinished));
}

Routine ProgressBar::FillTimedTask(float fill, std::function<void()> onFinished) {
    if (IGameScreen* screen = GameScreen()) screen->IsBarInterrup = true;
    const float needed = std::abs((fill - ActualFill()) / SpeedFill());
    fillBar = fill;
    float elapsed = 0;
    for (co_await NextFrame(); (elapsed += UsedTime()) < needed; co_await NextFrame())
        UpdateFill(ActualFill() + (fill >= ActualFill() ? 1.f : -1.f) * SpeedFill() * UsedTime(), true);

    if (IGameScreen* screen = GameScreen(); screen && elapsed > needed) {
        screen->IsBarInterrup = false;
        OnProgressBarEnded();
    }
    // The steps depend on frame times and rarely end exactly on the target, so the last one sets
    // it.
    UpdateFill(fill, false);
    if (onFinished) onFinished();
}

// Resumes a movement that was interrupted when the bar was hidden.
void ProgressBar::OnEnable() {
    // The bar jumps to its target first. The routine started below then has no distance left to
    // cover: it only clears the flag and reports the end.
    UpdateFill(fillBar, false);
    IGameScreen* screen = GameScreen();
    if (screen && screen->IsBarInterrup) Start(fillBar, {});
}
