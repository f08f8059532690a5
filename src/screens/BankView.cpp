#include "screens/BankView.h"

#include "engine/core/Clock.h"
#include "engine/scene/Resources.h"
#include "meta/StatisticsManager.h"
#include "sound/AudioManager.h"
#include "ui/CoinsRewardSettings.h"
#include "ui/ScreenManager.h"
#include "ui/toolkit/Entrance.h"

REGISTER(BankView)

void BankView::OnEnable() {
    Hear(StatisticsManager::OnCoinsChanged, [this](int balance) { UpdateViewOverTime(balance); });
    Hear(OnReceiveCoinsReward, [this](Vector3 from, std::optional<Vector3> to) { MoveCoins(from, to); });
    Hear(OnTooFew, [this] { ShowTooFew(); });
    tooFew->SetActive(false);
    coinsChangeTween.Kill();
    flight.Kill();
    coinsParticles->SetActive(false);
    coins = statisticsManager->Coins();
    UpdateView();
}

void BankView::UpdateView() {
    coinsValueText->SetText(InGroups(coins));
}

std::string BankView::InGroups(int coins) {
    std::string text = ToText(coins);
    for (int place = int(text.size()) - 3; place > 0; place -= 3) text.insert(std::size_t(place), " ");
    return text;
}

void BankView::UpdateViewOverTime(int changedCoins) {
    coinsChangeTween.Kill(true);
    coinsChangeTween = Count(this, coins, changedCoins, [this](int amount) {
        coins = amount;
        UpdateView();
    });
}

TweenHandle BankView::Count(const Tween::Owner& owner, int from, int to, std::function<void(int)> show) {
    constexpr float BETWEEN_TICKS = 0.1f;  // seconds
    Ref<CoinsRewardSettings> settings = screenManager->CoinsRewardSettings();
    auto step = [show = std::move(show), isRising = to > from, silence = 0.f](int amount) mutable {
        silence += isRising ? Clock::UnscaledDeltaTime() : 0;
        if (silence > BETWEEN_TICKS) {
            AudioManager::PlayAudioWithKey("coins_changing");
            silence = 0;
        }
        show(amount);
    };
    return Tween::To<int>(owner, settings->CoinsTextUpdateDuration(), std::move(step), from, to)
        .Delay(settings->DelayBeforeCoinsTextUpdateStart())
        .SetEase(settings->CoinsTextUpdateEase())
        .RealTime();
}

void BankView::SayTooFew() {
    AudioManager::PlayAudioWithKey("no_money");
    OnTooFew();
}

// A tag comes down below the purse, which shakes its head.
void BankView::ShowTooFew() {
    constexpr float SWING = 5, SHAKING = 0.5f, TO_READ = 3;  // degrees, seconds
    tooFew->SetActive(true);
    Entrance::LetDown(*tooFew);
    Tween::Punch(
        this, SHAKING, [this](float angle) { Object().SetLocalAngle(angle); }, SWING)
        .RealTime();
    telling.Kill();
    telling = Tween::Call(this, TO_READ, [this] { tooFew->SetActive(false); }).RealTime();
}

// ------------------------------------------------------------------------------------------------- flying

void BankView::SendCoins(const SceneObject& from, const Ref<SceneObject>& to) {
    OnReceiveCoinsReward(from.Position(), to ? std::optional(to->Position()) : std::nullopt);
}

void BankView::MoveCoins(Vector3 startPosition, std::optional<Vector3> endPosition) {
    AudioManager::PlayAudioWithKey("coins_fligh");
    Ref<CoinsRewardSettings> settings = screenManager->CoinsRewardSettings();
    flight.Kill();
    coinsParticles->SetPosition(startPosition);
    coinsParticles->SetActive(true);
    const Vector3 target = endPosition.value_or(coinIconTransform->Position());
    auto arrive = [this, settings] {
        for (const Ref<ParticleEffect>& effect : getCoinsParticles) effect->Play();
        flight = Tween::Call(this, settings->DelayBeforeDisablingCoinsOnReachEnd(), [this] {
                     coinsParticles->SetActive(false);
                 }).RealTime();
    };
    flight = Tween::To(
                 this, settings->CoinsMoveDuration(),
                 [this](Vector3 place) { coinsParticles->SetPosition(place); }, startPosition, target)
                 .SetEase(settings->CoinsMoveEase())
                 .RealTime()
                 .OnComplete(arrive);
}
