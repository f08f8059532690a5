#pragma once
// The offer to bring the whole team back for a video, made when its last fighter is about to be finished off.

#include "ui/BaseKestrevPopup.h"

class ResurrectionScreen : public BaseKestrevPopup {
public:
    FIELDS(ResurrectionScreen, BaseKestrevPopup)
    CALLS(ResurrectionScreen, WatchAd, Decline)
    Event<> OnNoAdSelected;  // declined: the match goes on
    Event<> OnAdPlayed;      // watched to its end: the duel begins anew

    void OnAndroidBackButtonClicked() override;

private:
    void Decline();
    void WatchAd();
    void Resurrect();
};
