// Asks players who have won several times in a row to rate the game in the store.

#include "engine/scene/Resources.h"
#include "meta/ProposalManager.h"
#include "ui/BaseKestrevPopup.h"

class RateUsPopup : public BaseKestrevPopup {
    FIELDS(RateUsPopup, BaseKestrevPopup)
    CALLS(RateUsPopup, Rate, Close)

    void OnAndroidBackButtonClicked() override {
        if (IsActivePopup()) Close();
    }

private:
    void Rate() {
        Ref<ProposalManager> offers = ProposalManager::Instance();
        offers->CurrentProposalResult = ProposalResultType::Rate;
        offers->GetProposalResult([this](bool) { Close(); });
    }
    void Close() { Hide(); }
};
REGISTER(RateUsPopup)
