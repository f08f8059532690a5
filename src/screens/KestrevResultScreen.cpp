// A plain list of what was won, for the side shows.

#include "engine/scene/Resources.h"
#include "meta/RewardsManager.h"
#include "screens/BankView.h"
#include "ui/BaseKestrevScreen.h"
#include "ui/ScreenManager.h"

class KestrevResultScreen : public BaseKestrevScreen {
public:
    FIELDS(KestrevResultScreen, BaseKestrevScreen, rewardText, coinsStartPosition, coinsEndPosition)
    CALLS(KestrevResultScreen, OnContinueButtonClick, OnGetRewardButtonClick)

    void OnEnable() override {
        UpdateRewardValue();
        Hear(RewardsManager::OnReceiveReward, [this](RewardType type) {
            if (type == RewardType::Coins) BankView::SendCoins(*coinsStartPosition, coinsEndPosition);
        });
    }

private:
    void UpdateRewardValue() {
        std::vector<std::string> texts;
        for (const StageRewardItem& item : rewardsManager->Reward()) texts.push_back(item.Text());
        rewardText->SetText(Join(texts, ", "));
    }
    void OnGetRewardButtonClick() { rewardsManager->EnrollReward(); }
    void OnContinueButtonClick() {
        auto openMenu = [] { screenManager->ShowScreen(GUIScreenType::MenuKestrev, {}, false, true); };
        screenManager->HideCurrentScreen(true, openMenu, true);
    }

    Ref<Label> rewardText;
    Ref<SceneObject> coinsStartPosition, coinsEndPosition;
};
REGISTER(KestrevResultScreen)
