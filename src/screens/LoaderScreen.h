#pragma once
// The loading screen: covers everything while the game starts.

#include "engine/ui/Widgets.h"

class LoaderScreen : public Component {
public:
    FIELDS(LoaderScreen, Component, canvasGroup, fadeDuration)

    static inline Event<> OnLoaderHide;  // called when the loading screen has moved out of view

    void Hide();  // moves it up out of view, then destroys it

    void OnEnable() override;

private:
    void GameManager_OnGameLoaded();

    Ref<CanvasGroup> canvasGroup;
    float fadeDuration = 0.45f;  // seconds
};
