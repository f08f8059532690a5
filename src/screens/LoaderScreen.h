#pragma once
// The picture in front of everything while the game loads.

#include "engine/ui/Widgets.h"

class LoaderScreen : public Component {
public:
    FIELDS(LoaderScreen, Component, canvasGroup, fadeDuration)

    static inline Event<> OnLoaderHide;  // it is gone

    void Hide();  // it is drawn up out of the picture, and removes itself

    void OnEnable() override;

private:
    void GameManager_OnGameLoaded();

    Ref<CanvasGroup> canvasGroup;
    float fadeDuration = 0.45f;  // seconds; the curtain behind it shuts meanwhile
};
