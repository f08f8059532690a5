#pragma once
// Forgets who the player is, but nothing that he has reached or set.

#include "framework/events/EventAggregator.h"

// Who else knows something of him hears this, and forgets it, too.
struct PrivacyPersonalDataDeletingDetected : IEvent {};
// He is about to be asked for his consent. Nobody tells it yet.
struct PrivacyFirstGdprPopupReadyToShow : IEvent {};

// The copy beside his data still has his old names until they are saved for the second time.
void ForgetPersonalData();
