#pragma once
// The offer of one more finishing shot for a video, after the first one has missed.

#include "ui/BaseKestrevPopup.h"

class SecondChancePopup : public BaseKestrevPopup {
public:
    FIELDS(SecondChancePopup, BaseKestrevPopup, closePopupButton, watchAdButton)

    void OnAndroidBackButtonClicked() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void WatchAdButtonClicked();
    void ClosePopupButtonClicked();
    void BackToGame(bool isWatched);

    Ref<Button> closePopupButton, watchAdButton;
};
