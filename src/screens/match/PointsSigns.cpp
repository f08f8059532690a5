/*
 * Shows the state of a match for points. The base class fills in the fighter and the scores in
 * OnEnable and then follows score changes, while each kind adds its own parts: misses, a fuse with
 * a clock, or waves with a plane. The kinds also supply HighScore, the record to beat. OnEnable
 * measures the full widths of the fuse and the waves bar, so it has to run before ShowTime,
 * OnFrame and ShowWaves scale them.
 */
#include "screens/match/PointsSigns.h"

#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "game/modes/BirdsHunt.h"
#include "game/modes/Zombies.h"
#include "meta/StatisticsManager.h"
#include "ui/toolkit/Portraits.h"

DEFINE_FIELDS(PointsSigns)
REGISTER(AppleShootSigns)
REGISTER(BirdsHuntSigns)
REGISTER(ZombiesSigns)

static constexpr float MIN_FILL_WIDTH = 1;  // pixel; an element of width 0 takes the width of its image

void PointsSigns::OnEnable() {
    const CharacterSprite face = levelsManager->FirstCharacterSpritePortrait();
    Portraits::Show(*playerIcon, face.art, face.part);
    if (const Ref<Character>& shooter = levelsManager->FirstSelectedCharacter)
        playerName->SetText(
            levelsManager->ObjectsSpawner()->GetCharacterLocalizedName(shooter->CharacterNameType()));
    record = HighScore();
    ShowScore(statisticsManager->Score());
    Subscribe(StatisticsManager::OnScoreChanged,
              [this, isBroken = statisticsManager->IsRecordBroken](int score) mutable {
                  ShowScore(score);
                  Pulse(scoreLabel->Object());
                  // The flag starts as true if the record has fallen already, and is set by the
                  // first score above it, so this label pulses once at most. With a record of 20,
                  // a score of 20 does nothing, 21 pulses, and 22 no longer does.
                  if (score > record && !std::exchange(isBroken, true)) Pulse(highScoreLabel->Object());
              });
}

void PointsSigns::ShowScore(int score) {
    scoreLabel->SetText(ToText(score));
    highScoreLabel->SetText(ToText(std::max(score, record)));
}

// The sign jumps to 1.6 times its size and shrinks. OutBack overshoots the end, so it dips a
// little below 1 before it settles there.
void PointsSigns::Pulse(SceneObject& sign) {
    constexpr float SECONDS = 0.35f, LARGEST = 1.6f;
    Tween::To(
        this, SECONDS,
        [object = Ref<SceneObject>(&sign)](float scale) {
            if (object) object->SetLocalScale(scale);
        },
        LARGEST, 1.f)
        .SetEase(Ease::OutBack);
}

// --- Fruit on a friend's head

int AppleShootSigns::HighScore() const {
    return statisticsManager->HighScoreFruitsSmashed();
}

void AppleShootSigns::OnEnable() {
    PointsSigns::OnEnable();
    Portraits::Show(*appleBoyIcon, "props/AppleBoy", "head");
}

void AppleShootSigns::ShowMisses(int count) {
    for (int i = 0; i < int(misses.size()); ++i) {
        const Ref<Image>& miss = misses[std::size_t(i)];
        miss->SetPiece(i < count ? "miss" : "miss_next");
        // Only new misses pulse: going from 1 to 3 pulses the marks 1 and 2. A smaller count
        // resets marks without a pulse.
        if (i >= shown && i < count) Pulse(miss->Object());
    }
    shown = count;
}

// --- Birds, against the clock

int BirdsHuntSigns::HighScore() const {
    return statisticsManager->HighScoreBirdsKilled();
}

void BirdsHuntSigns::OnEnable() {
    PointsSigns::OnEnable();
    lengthOfFuse = fuse->Size().x;
    clockAnimation->SetManual(true);
    Subscribe(LevelTimer::OnTimerChanged, [this](float seconds) { ShowTime(seconds); });
    Subscribe(LevelTimer::OnTimeAdd, [this] { Pulse(timeLabel->Object()); });
}

void BirdsHuntSigns::ShowTime(float seconds) {
    constexpr float WHOLE_FUSE = 30, LAST = 6;
    // Above 30 seconds the fuse stays whole; with 15 left it has half its length.
    fuse->SetSizeDelta(
        {std::max(lengthOfFuse * std::min(seconds / WHOLE_FUSE, 1.f), MIN_FILL_WIDTH), fuse->Size().y});
    // The clock moves by itself only in the last 6 seconds, and stops again at 0.
    clockAnimation->SetManual(seconds > LAST || seconds == 0);
    // Rounded up, so 4.2 seconds show as 5, and 0 appears only when the time is over.
    const int whole = int(std::ceil(seconds));
    if (std::exchange(shown, whole) != whole) timeLabel->SetText(ToText(whole));
}

// --- Zombies, wave after wave

int ZombiesSigns::HighScore() const {
    return statisticsManager->HighScoreZombies();
}

void ZombiesSigns::OnEnable() {
    PointsSigns::OnEnable();
    Portraits::Show(*zombieIcon, "props/ZombieConstable", "head");
    wholeWidth = wavesFill->Size().x;
    wavesFill->SetSizeDelta({MIN_FILL_WIDTH, wavesFill->Size().y});
}

void ZombiesSigns::OnFrame() {
    auto show = levelsManager->CurrentLevel().As<LevelZombies>();
    const float progress = show ? show->CurrentAirStrikeProgress() : 0;
    airStrike->Object().SetLocalScale(progress > 0 ? Vector3(-1, 1, 1) : Vector3(0));
    const float from = wavesFill->AnchoredPosition().x;
    // The plane moves left as the strike gets ready: with a width of 200 and a progress of 0.25,
    // it is 50 to the left of the bar's x.
    airStrike->SetAnchoredPosition({from - progress * wholeWidth, airStrike->AnchoredPosition().y});
}

void ZombiesSigns::ShowWaves(float share) {
    constexpr float SECONDS = 0.5f;
    // Without this, an older tween would go on setting the width too. The new one starts from the
    // width reached so far.
    filling.Kill();
    filling = Tween::To(
        this, SECONDS, [this](float width) { wavesFill->SetSizeDelta({width, wavesFill->Size().y}); },
        wavesFill->Size().x, wholeWidth * share);
}
