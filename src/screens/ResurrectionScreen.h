#pragma once
// Offers to revive the whole team for a rewarded video, when its last fighter is about to be finished off.

#include "engine/skeleton/Skeleton.h"
#include "engine/ui/Widgets.h"
#include "ui/BaseKestrevPopup.h"

class ResurrectionScreen : public BaseKestrevPopup {
public:
    FIELDS(ResurrectionScreen, BaseKestrevPopup, fighters, questionLabel)
    CALLS(ResurrectionScreen, WatchAd, Decline)
    Event<> OnNoAdSelected;  // declined: the match goes on
    Event<> OnAdPlayed;      // watched to its end: the duel begins anew

    void OnEnable() override;
    void OnAndroidBackButtonClicked() override;

private:
    void Decline();
    void WatchAd();
    void Resurrect();

    std::vector<Ref<Skeleton>> fighters;  // those who would be revived
    Ref<Label> questionLabel;
};
