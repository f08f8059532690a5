// The achievements screen. Its first page shows the missions, the others show all achievements and their
// progress.

#include "engine/scene/Resources.h"
#include "meta/MicroachievementsManager.h"
#include "screens/BankView.h"
#include "services/device/VibrationManager.h"
#include "ui/BaseKestrevScreen.h"
#include "ui/toolkit/ScrollSelectBehaviour.h"

// Shows one achievement. Init() is meant for a new instance: it takes the present width of the
// fill as the full width, so a second call would start from the shortened bar.
class AchievementView : public Component {
public:
    FIELDS(AchievementView, Component, nameLabel, descriptionLabel, value, image, progressFill, reward,
           rewardLabel)
    void Init(const AchievementViewData& data) {
        using StringExtension::GroupDigits;
        nameLabel->SetText(data.Name);
        descriptionLabel->SetText(data.Description);
        image->SetPiece(data.Image);
        // With levels, a target of 0 means that none is left to reach.
        const bool isDone = data.HasLevels && data.TargetValue == 0;
        reward->SetActive(!isDone && data.Coins > 0);
        rewardLabel->SetText(GroupDigits(data.Coins));
        // The finished case comes first and so keeps a target of 0 out of the division. A value of
        // 30 with a target of 120 gives 0.25; without levels the result is 0 and the bar is
        // hidden.
        const float done = isDone ? 1 : !data.HasLevels ? 0 : float(data.Value) / float(data.TargetValue);
        const Vector2 whole = progressFill->SizeDelta();
        progressFill->Object().SetActive(done > 0);
        // A value of 130 with a target of 120 fills the bar just once, though the text shows both
        // numbers.
        progressFill->SetSizeDelta({whole.x * std::min(done, 1.f), whole.y});
        if (!data.HasLevels)
            value->SetText(GroupDigits(data.Value));
        else if (data.TargetValue > 0)
            value->SetText(Format("{0}/{1}", GroupDigits(data.Value), GroupDigits(data.TargetValue)));
        else
            value->SetKey("DONE");
    }

private:
    Ref<Label> nameLabel, descriptionLabel, value, rewardLabel;
    Ref<Image> image;
    Ref<Element> progressFill;
    Ref<SceneObject> reward;
};
REGISTER(AchievementView)

class AchievementsPackView : public Component {
public:
    FIELDS(AchievementsPackView, Component, capacity, achievementViewBlueprint, achievementContainer)
    int Capacity() const { return capacity; }
    // Doesn't check the capacity: the screen counts the room and starts a new pack in time.
    void CreateAchievementView(const AchievementViewData& data) {
        Scene::Instantiate(achievementViewBlueprint, achievementContainer)->Init(data);
    }

private:
    int capacity = 4;
    Ref<AchievementView> achievementViewBlueprint;
    Ref<SceneObject> achievementContainer;
};
REGISTER(AchievementsPackView)

class KestrevAchievementsScreen : public BaseKestrevScreen {
public:
    FIELDS(KestrevAchievementsScreen, BaseKestrevScreen, missionsBlueprint, achievementViewBlueprint,
           achievementsContainer, scroll)
    CALLS(KestrevAchievementsScreen, AndroidBackButtonPressed)

    void OnEnable() override {
        // Built on the first opening only, and before ScrollTo(), as the scroll gets its pages
        // there.
        if (pages.empty()) CreateAchievementViews();
        scroll->ScrollTo(0, true);
        Subscribe(scroll->OnScrollEnd,
                  [] { VibrationManager::Instance()->Vibrate(HapticKind::LightImpact); });
    }
    void AndroidBackButtonPressed() override { GoToMenu("ReturnFromAchievements"); }

private:
    void CreateAchievementViews() {
        // The missions go first, so ScrollTo(0) opens them.
        pages.push_back(Scene::Instantiate(missionsBlueprint, achievementsContainer));
        std::vector<AchievementViewData> awards = AchievementsManager::Instance()->GetAchievementsViewData();
        for (AchievementViewData& data : MicroachievementsManager::Instance()->GetAchievementsViewData())
            awards.push_back(std::move(data));
        Ref<AchievementsPackView> page;
        int room = 0;
        for (const AchievementViewData& data : awards) {
            // Starts a pack for the first award and whenever the last pack is full. With a
            // capacity of 4, ten awards make packs of 4, 4 and 2; without awards there is only the
            // missions page.
            if (!page || room == 0) {
                page = Scene::Instantiate(achievementViewBlueprint, achievementsContainer);
                pages.push_back(page->Get<Element>());
                room = page->Capacity();
            }
            page->CreateAchievementView(data);
            --room;
        }
        scroll->Init(pages);
    }

    Ref<Element> missionsBlueprint;
    Ref<AchievementsPackView> achievementViewBlueprint;
    Ref<SceneObject> achievementsContainer;
    Ref<ScrollSelectBehaviour> scroll;
    // The missions, then the packs. OnEnable() takes an empty list to mean that nothing is built
    // yet.
    std::vector<Ref<Element>> pages;
};
REGISTER(KestrevAchievementsScreen)
