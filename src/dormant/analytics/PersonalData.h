#pragma once
// Deletes the player's personal data, but keeps progress and settings.

#include "framework/events/EventAggregator.h"

// Sent by DeletePersonalData: other services that keep personal data should delete theirs, too.
struct PrivacyPersonalDataDeletingDetected : IEvent {};
// The player is about to be asked for consent. Not sent yet.
struct PrivacyFirstGdprPopupReadyToShow : IEvent {};

// The backup of the player's data keeps the old IDs until the data have been saved twice.
void DeletePersonalData();
