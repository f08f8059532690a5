#include "screens/TutorialPopup.h"

#include "engine/input/Input.h"
#include "engine/scene/Resources.h"
#include "flow/GameManager.h"
#include "game/world/TouchManager.h"
#include "meta/StatisticsManager.h"
#include "meta/TutorialManager.h"
#include "ui/toolkit/Entrance.h"

Event<> TutorialPopup::OnOkButtonClicked;

REGISTER(TutorialPopup)

void TutorialPopup::Show(Action onFinished, bool immediately, float delay) {
    BaseKestrevPopup::Show(std::move(onFinished), immediately, delay);
    Ref<TutorialManager> tutorials = TutorialManager::Instance();
    if (tutorials->IsTutorialActive()) Init(*tutorials->ActiveTutorial(), tutorials->StepIndex());
}

void TutorialPopup::Init(TutorialType type, int step) {
    auto showOnly = [](const Pages& pages, int index) {
        for (int i = 0; i < int(pages.size()); ++i) pages[std::size_t(i)]->SetActive(i == index);
    };
    const Pages& pages = type == TutorialType::Fight          ? fightTutorialObjects
                         : type == TutorialType::UpgradeSkill ? skillUpgradeTutorialObjects
                         : type == TutorialType::DailyGift    ? dailyGiftTutorialObjects
                                                              : buyCharacterTutorialObjects;
    showOnly(tutorialsParentObjects, int(type));
    showOnly(pages, step);
    isFight = type == TutorialType::Fight;

    // Only the message and the button are animated; the dimmed background appears at once.
    if (step < int(pages.size()))
        if (Ref<SceneObject> sheet = pages[std::size_t(step)]->Find("BarkerSheet")) Entrance::DropIn(*sheet);
    Entrance::DropIn(okButton->Object());
}

// A touch outside the UI also closes the page, and can continue as the drag that aims.
void TutorialPopup::OnFrame() {
    if (!aimExample->IsLive() || !gameManager->IsGamePaused()) return;
    for (const Touch& touch : Input::Touches()) {
        if (touch.phase != TouchPhase::Began || Ui::IsOverUi(touch.position)) continue;
        Agree();
        if (Ref<TouchManager> touches = TouchManager::Instance()) touches->UpdateTouches();
        return;
    }
}

// Continues the match if the tutorial has paused it. While abilities are chosen, it stays paused.
void TutorialPopup::Agree() {
    HideImmediately();
    if (TutorialManager::Instance()->IsMatchPausedByTutorial()) gameManager->SetIsGamePaused(false);
    if (isFight) StatisticsManager::SendFirebaseGdAnalytics("tutor_aim_popup_closed");
    OnOkButtonClicked();
}
