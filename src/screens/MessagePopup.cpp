// A message that only has to be closed: no connection, no video, an error.

#include "ui/BaseKestrevPopup.h"

class MessagePopup : public BaseKestrevPopup {
    FIELDS(MessagePopup, BaseKestrevPopup)
    CALLS(MessagePopup, Close)
    void OnAndroidBackButtonClicked() override {
        if (IsActivePopup()) Close();
    }

private:
    void Close() { Hide(); }
};
REGISTER(MessagePopup)
