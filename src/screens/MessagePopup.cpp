// What only wants to be read: no connection, no video, something went wrong.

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
