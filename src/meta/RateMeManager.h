#pragma once
// Sends the player to the game's page in the store, and remembers that he was sent.

#include "services/device/Updates.h"
#include "utils/SingletonSceneBehaviour.h"

class RateMeManager : public SingletonSceneBehaviour<RateMeManager> {
public:
    FIELDS(RateMeManager, SingletonSceneBehaviour<RateMeManager>)

    static std::string ITunesLinkRateMe() { return InAppUpdateChecker::PageAddress(); }
    bool IsRateMeAvalaible() const;
    void RateAppAction();  // he isn't asked again, whether the page opened or not
};
