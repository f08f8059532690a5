#pragma once
// The coin counter in the corner of many screens. Coins that are won fly to it while it counts up.

#include "engine/render/Particles.h"
#include "engine/tween/Tween.h"
#include "ui/BaseScreenView.h"
#include "utils/StringExtension.h"

class BankView : public BaseScreenView {
public:
    FIELDS(BankView, BaseScreenView, coinsValueText, coinsParticles, getCoinsParticles, coinIconTransform,
           tooFew)

    // Lets coins fly from one element to another, or to the coin counter. Only an animation: doesn't change
    // the balance.
    static void PlayCoinFlight(const SceneObject& from, const Ref<SceneObject>& to = nullptr);
    // Counts from one number to the other and calls `show` with each number in between. Ticks if the number
    // rises.
    static TweenHandle Count(const Tween::Owner& owner, int from, int to, std::function<void(int)> show);

    static std::string GainText(int coins) { return "+" + StringExtension::GroupDigits(coins); }
    static void ShowPrice(const Ref<Label>& label, int price);  // dimmed if the player has too few coins
    static void ShowNotEnoughCoins();

    void OnEnable() override;

private:
    static inline Event<> OnNotEnoughCoins;
    static inline Event<Vector3, std::optional<Vector3>> OnReceiveCoinsReward;
    void UpdateViewOverTime(int changedCoins);
    void MoveCoins(Vector3 startPosition, std::optional<Vector3> endPosition);
    void UpdateView();
    void ShakeCoinCounter();

    Ref<Label> coinsValueText;
    Ref<SceneObject> coinsParticles, coinIconTransform, tooFew;
    std::vector<Ref<ParticleEffect>> getCoinsParticles;
    int coins = 0;  // the number shown at the moment
    TweenHandle coinsChangeTween, hidingLabel;
};
