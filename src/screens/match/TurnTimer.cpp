/*
 * Starts and stops the fuse's sparks and the clocks of a turn, and passes the remaining share of
 * time on to its progress bars.
 */
#include "screens/match/TurnTimer.h"

#include "engine/scene/Resources.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"

REGISTER(TurnTimer)

void TurnTimer::OnWake() {
    for (const Ref<Skeleton>& spark : timerAnimations) spark->Object().SetActive(false);
    for (const Ref<Skeleton>& clock : clockAnimations) clock->SetManual(true);
}

void TurnTimer::OnStart() {
    Ref<Level> level = LevelsManager::Instance()->CurrentLevel();
    // For this player the sparks stay hidden, as OnWake left them.
    if (level && level->IsMultiplayerSecondaryPlayer()) return;
    for (const Ref<Skeleton>& spark : timerAnimations) {
        spark->Object().SetActive(true);
        spark->Play(0, "idle", true);
    }
}

void TurnTimer::SetIsClockRinging(bool isRinging) {
    // Manual means that the animation doesn't advance by itself, hence the negation.
    for (const Ref<Skeleton>& clock : clockAnimations) clock->SetManual(!isRinging);
}
void TurnTimer::SetFill(float value, bool immediately) {
    for (const Ref<ProgressBar>& bar : turnTimerProgressBars) bar->SetFillAmount(value, immediately);
}
