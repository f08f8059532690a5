// Stands in for what the application itself will tell.

#include "ui/screens/BaseKestrevPopup.h"

Event<>& BaseKestrevPopup::BackKey() {
    static Event<> event;
    return event;
}
