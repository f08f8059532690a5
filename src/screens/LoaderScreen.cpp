/*
 * Waits for the event that the game has loaded, lets one more second pass, then slides the canvas
 * group up by one screen height, tells the listeners and destroys its own scene object.
 */
#include "screens/LoaderScreen.h"

#include "engine/host/Host.h"
#include "engine/tween/Tween.h"
#include "flow/GameManager.h"
#include "meta/ProposalManager.h"
#include "utils/Scheduler.h"

REGISTER(LoaderScreen)

void LoaderScreen::OnEnable() {
    Subscribe(GameManager::OnGameLoaded, &LoaderScreen::GameManager_OnGameLoaded);
}

void LoaderScreen::GameManager_OnGameLoaded() {
    constexpr float DELAY = 1;
    Later(this, DELAY, [this] { Hide(); });
}

void LoaderScreen::Hide() {
    Element* drop = canvasGroup->Get<Element>().Get();
    Tween::To(
        this, fadeDuration, [drop](float height) { drop->SetAnchoredPosition({0, height}); }, 0.f,
        Host::ScreenSize().y)
        .SetEase(Ease::InQuad)
        .OnComplete([this] {
            // Listeners and the proposal manager hear of it before the object is destroyed.
            OnLoaderHide();
            if (Ref<ProposalManager> proposals = ProposalManager::InstanceIfExist())
                proposals->LoaderScreen_OnLoaderHide();
            Scene::Destroy(&Object());
        });
}
