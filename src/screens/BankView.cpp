/*
 * Keeps the shown number of coins in step with the balance and plays the animations around it.
 * OnEnable() takes over the balance at once; after that the number changes through events. The
 * static functions PlayCoinFlight() and ShowNotEnoughCoins() know no view: they raise static
 * events, and a subscribed view does the work. `coins` holds the number on display, which lags
 * behind the balance while a count runs.
 */
#include "screens/BankView.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/scene/Resources.h"
#include "meta/StatisticsManager.h"
#include "sound/Sounds.h"
#include "ui/CoinsRewardSettings.h"
#include "ui/ScreenManager.h"
#include "ui/toolkit/Entrance.h"

REGISTER(BankView)

void BankView::OnEnable() {
    Subscribe(StatisticsManager::OnCoinsChanged, [this](int balance) { UpdateViewOverTime(balance); });
    Subscribe(OnReceiveCoinsReward, [this](Vector3 from, std::optional<Vector3> to) { MoveCoins(from, to); });
    Subscribe(OnNotEnoughCoins, [this] { ShakeCoinCounter(); });
    tooFew->SetActive(false);
    // An old count would go on writing `coins` after the balance is read below.
    coinsChangeTween.Kill();
    Tween::KillAllOf(coinsParticles);
    coinsParticles->SetActive(false);
    coins = statisticsManager->Coins();
    UpdateView();
}

void BankView::UpdateView() {
    coinsValueText->SetText(StringExtension::GroupDigits(coins));
}

void BankView::ShowPrice(const Ref<Label>& label, int price) {
    constexpr float UNAFFORDABLE_ALPHA = 0.65f;
    label->SetText(StringExtension::GroupDigits(price));
    // A price equal to the balance is affordable: with 500 coins, 500 is shown at full strength
    // and 501 at 0.65.
    label->SetAlpha(price <= statisticsManager->Coins() ? 1 : UNAFFORDABLE_ALPHA);
}

void BankView::UpdateViewOverTime(int changedCoins) {
    tooFew->SetActive(false);
    // The old count must end first, or two would write `coins` in turn. The new one starts from
    // whatever number `coins` then holds.
    coinsChangeTween.Kill(true);
    coinsChangeTween = Count(this, coins, changedCoins, [this](int amount) {
        coins = amount;
        UpdateView();
    });
}

TweenHandle BankView::Count(const Tween::Owner& owner, int from, int to, std::function<void(int)> show) {
    constexpr float BETWEEN_TICKS = 0.1f;  // seconds
    Ref<CoinsRewardSettings> settings = screenManager->CoinsRewardSettings();
    auto step = [show = std::move(show), from, to, silence = 0.f](int amount) mutable {
        // Time gathers only while the number rises, so a falling count stays silent. This also
        // keeps a zero range out of the division below when `from` equals `to`.
        silence += to > from ? Clock::UnscaledDeltaTime() : 0;
        if (silence > BETWEEN_TICKS) {
            // The pitch climbs one octave: counting from 100 to 300, it is 1.41 at 200 and 2 at
            // the end.
            Sounds::Play("coins_changing", {.pitch = std::exp2(float(amount - from) / float(to - from))});
            silence = 0;
        }
        show(amount);
    };
    return Tween::To<int>(owner, settings->CoinsTextUpdateDuration(), std::move(step), from, to)
        .Delay(settings->DelayBeforeCoinsTextUpdateStart())
        .SetEase(settings->CoinsTextUpdateEase())
        .RealTime();
}

void BankView::ShowNotEnoughCoins() {
    Sounds::PlayAudioWithKey("no_money");
    OnNotEnoughCoins();
}

// Shakes the coin counter, and drops down a label that says "Not enough coins".
void BankView::ShakeCoinCounter() {
    constexpr float SWING = 5, SHAKING = 0.5f, TO_READ = 3;  // degrees, seconds
    tooFew->SetActive(true);
    Entrance::DropIn(*tooFew);
    Tween::Punch(this, SHAKING, [this](float angle) { Object().SetLocalAngle(angle); }, SWING).RealTime();
    // Restarts the wait: after shakes at 0 and 2 seconds, the label goes at 5, not at 3.
    hidingLabel.Kill();
    hidingLabel = Tween::Call(this, TO_READ, [this] { tooFew->SetActive(false); }).RealTime();
}

// ------------------------------------------------------------------------------------------------- flying

void BankView::PlayCoinFlight(const SceneObject& from, const Ref<SceneObject>& to) {
    OnReceiveCoinsReward(from.Position(), to ? std::optional(to->Position()) : std::nullopt);
}

// The coins burst apart, then fly to the coin counter one after the other. Its icon grows for a moment as
// each arrives.
void BankView::MoveCoins(Vector3 startPosition, std::optional<Vector3> endPosition) {
    constexpr float APART = 0.03f, GULP = 0.15f;  // seconds
    Sounds::PlayAudioWithKey("coins_fligh");
    // The flights belong to coinsParticles, so this ends them before the coins are used again.
    Tween::KillAllOf(coinsParticles);
    coinsParticles->SetActive(true);
    const Vector3 target = endPosition.value_or(coinIconTransform->Position());
    const float duration = screenManager->CoinsRewardSettings()->CoinsMoveDuration();
    float after = 0;
    for (SceneObject* coin : coinsParticles->Children()) {
        const float angle = CosmeticRandom().Number(0, 2 * PI), width = CosmeticRandom().Number(60, 170);
        const Vector3 aside = Vector3(std::cos(angle), std::sin(angle), 0) * width;
        auto fly = [=](float t) {
            // The square holds the coin back at first while the sine pushes it sideways: at t =
            // 0.25 it has gone 1/16 of the way but is a full `width` aside. At t = 0 and t = 1 the
            // sine is 0, so it starts and lands on the straight line.
            coin->SetPosition(Lerp(startPosition, target, t * t) + aside * std::sin(PI * std::sqrt(t)));
        };
        // Puts the coin at the start before it is shown, as its flight may begin later.
        fly(0);
        coin->SetActive(true);
        Tween::Run(coinsParticles, duration, fly)
            .Delay(after)
            .SetEase(Ease::Linear)
            .RealTime()
            .OnComplete([this, coin, isFirst = after == 0] {
                coin->SetActive(false);
                SceneObject* icon = &*coinIconTransform;
                Tween::Punch(
                    coinIconTransform, GULP, [icon](float more) { icon->SetLocalScale(1 + more); }, GULP)
                    .RealTime();
                // The effects play once per flight, with the first coin.
                if (!isFirst) return;
                for (const Ref<ParticleEffect>& effect : getCoinsParticles) effect->Play();
            });
        after += APART;
    }
}
