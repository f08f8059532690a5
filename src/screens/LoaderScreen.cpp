#include "screens/LoaderScreen.h"

#include "engine/tween/Tween.h"
#include "flow/GameManager.h"
#include "utils/Scheduler.h"

REGISTER(LoaderScreen)

void LoaderScreen::OnEnable() {
    GameManager::OnGameLoaded.Subscribe(this, &LoaderScreen::GameManager_OnGameLoaded);
}

void LoaderScreen::OnDisable() {
    GameManager::OnGameLoaded.Unsubscribe(this, &LoaderScreen::GameManager_OnGameLoaded);
}

void LoaderScreen::GameManager_OnGameLoaded() {
    constexpr float DELAY = 1;
    Scheduler::Instance()->CallMethodWithDelay(
        this, [this] { Hide(); }, DELAY, false);
}

void LoaderScreen::Hide() {
    Tween::To(
        this, fadeDuration, [this](float alpha) { canvasGroup->SetAlpha(alpha); }, 1.f, 0.f)
        .SetEase(Ease::InQuad)
        .OnComplete([this] {
            OnLoaderHide();
            Scene::Destroy(&Object());
        });
}
