#pragma once
// Opens the game's page in the store, where the player can rate it, and remembers that.

#include "services/device/Updates.h"
#include "utils/SingletonSceneBehaviour.h"

class RateMeManager : public SingletonSceneBehaviour<RateMeManager> {
public:
    FIELDS(RateMeManager, SingletonSceneBehaviour<RateMeManager>)

    static std::string ITunesLinkRateMe() { return InAppUpdateChecker::StorePageAddress(); }
    bool IsRateMeAvalaible() const;
    void RateAppAction();  // even if the page doesn't open, the player isn't asked again
};
