#pragma once
// The player's purse in the corner of many screens. Coins fly to it, and it counts them.

#include "engine/render/Particles.h"
#include "engine/tween/Tween.h"
#include "ui/BaseScreenView.h"
#include "utils/StringExtension.h"

class BankView : public BaseScreenView {
public:
    FIELDS(BankView, BaseScreenView, coinsValueText, coinsParticles, getCoinsParticles, coinIconTransform,
           tooFew)

    // Who pays sends them on their way, from one place of the canvas to another, or to the purse itself. The
    // balance changes by itself.
    static void SendCoins(const SceneObject& from, const Ref<SceneObject>& to = nullptr);
    // Shows the numbers in between, ticking when they rise.
    static TweenHandle Count(const Tween::Owner& owner, int from, int to, std::function<void(int)> show);

    static std::string Gain(int coins) { return "+" + StringExtension::InGroups(coins); }
    static void ShowPrice(const Ref<Label>& label, int price);  // pale while the purse doesn't hold it
    static void SayTooFew();                                    // for what the player wants to buy

    void OnEnable() override;

private:
    static inline Event<> OnTooFew;
    static inline Event<Vector3, std::optional<Vector3>> OnReceiveCoinsReward;
    void UpdateViewOverTime(int changedCoins);
    void MoveCoins(Vector3 startPosition, std::optional<Vector3> endPosition);
    void UpdateView();
    void ShowTooFew();

    Ref<Label> coinsValueText;
    Ref<SceneObject> coinsParticles, coinIconTransform, tooFew;
    std::vector<Ref<ParticleEffect>> getCoinsParticles;
    int coins = 0;  // as they are shown
    TweenHandle coinsChangeTween, telling;
};
