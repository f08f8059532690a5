// The first page of the achievements: the current missions and their rewards.

#include "engine/scene/Resources.h"
#include "meta/Missions.h"
#include "screens/BankView.h"
#include "services/device/VibrationManager.h"
#include "sound/Sounds.h"
#include "ui/toolkit/Entrance.h"
#include "utils/StringExtension.h"

class MissionView : public BaseScreenView {
public:
    FIELDS(MissionView, BaseScreenView, slip, paper, image, descriptionLabel, remarkLabel, goingOn,
           progressSlider, progressFill, progressLabel, rewardLabel, claimButton, claimLabel)
    CALLS(MissionView, Claim)

    void Show(const Ref<MissionBase>& shown) {
        mission = shown;
        // A null mission hides the whole slip. It is still stored, so that Claim finds nothing to
        // claim.
        slip->Object().SetActive(bool(mission));
        if (!mission) return;
        const MissionProgress progress = mission->CurrentProgress();
        const std::string reward = StringExtension::GroupDigits(mission->Reward());
        image->SetPiece(Format("medal_{}", mission->Type()));
        descriptionLabel->SetText(mission->DescriptionString());
        remarkLabel->SetKey(
            Format("mission.{}.remark", StringExtension::PascalToSnakeCase(ToText(mission->Type()))));
        goingOn->SetActive(!mission->HasReward());
        // A needed value of 0 counts as 1, which avoids dividing by zero. With 3 of 10 done the
        // slider stands at 0.3.
        progressSlider->SetValue(float(progress.currentValue) / float(std::max(progress.neededValue, 1)));
        progressFill->SetActive(progress.currentValue > 0);
        progressLabel->SetText(ToText(progress));
        rewardLabel->SetText(reward);
        claimButton->Object().SetActive(mission->HasReward());
        claimLabel->SetText("+" + reward);
    }

private:
    void Claim() {
        if (!mission || !mission->HasReward()) return;
        // The next mission may be null. It is only passed on here: the member keeps the claimed
        // mission until Show runs at the end of the fall.
        const Ref<MissionBase> next = MissionsManager::Instance()->ClaimReward(*mission);
        Sounds::PlayAudioWithKey("reward_received");
        VibrationManager::Instance()->Vibrate(HapticKind::LightImpact);
        BankView::PlayCoinFlight(claimButton->Object());
        // Locked while the slip falls, because it still shows the claimed mission. Replace unlocks
        // it.
        claimButton->SetInteractable(false);
        Replace(next);
    }

    // The slip of the completed mission is torn off and falls; the next mission takes its place.
    void Replace(const Ref<MissionBase>& next) {
        constexpr float FALL = 0.5f, DEPTH = 1100, TURN = -38, GROWS = 0.35f;  // seconds, pixels, degrees
        SceneObject* sheet = &slip->Object();
        // Maps the fallen share to a pose: 0 is at rest, and 0.5 is 550 pixels down, turned by -19
        // degrees.
        auto hang = [this, sheet](float fallen) {
            slip->SetAnchoredPosition({0, -DEPTH * fallen});
            sheet->SetLocalAngle(TURN * fallen);
        };
        paper->SetActive(true);
        Tween::Run(this, FALL, hang).SetEase(Ease::InQuad).OnComplete([this, sheet, hang, next] {
            // The same slip serves for the next mission, so it goes back to its resting pose
            // before Show fills it. If no mission is left, Show hides it and nothing grows.
            hang(0);
            paper->SetActive(false);
            claimButton->SetInteractable(true);
            Show(next);
            if (next) Entrance::Grow(*sheet, GROWS);
        });
    }

    Ref<Element> slip;
    Ref<Image> image;
    Ref<Label> descriptionLabel, remarkLabel, progressLabel, rewardLabel, claimLabel;
    Ref<SceneObject> paper, goingOn, progressFill;
    Ref<Slider> progressSlider;
    Ref<Button> claimButton;
    Ref<MissionBase> mission;
};
REGISTER(MissionView)

class MissionsPackView : public Component {
    FIELDS(MissionsPackView, Component, missionViews)
    void OnEnable() override {
        const MissionsManager::Missions missions = MissionsManager::Instance()->Current();
        // Views without a mission get null and hide their slip: with three views and two missions,
        // the third stays empty. Missions beyond the number of views aren't shown.
        for (std::size_t i = 0; i < missionViews.size(); ++i)
            missionViews[i]->Show(i < missions.size() ? missions[i] : nullptr);
    }

private:
    std::vector<Ref<MissionView>> missionViews;
};
REGISTER(MissionsPackView)
