#include "meta/CoinsRewardSettings.h"

void CoinsRewardSettings::Describe(Class<CoinsRewardSettings>& c) {
    c.Extends<SettingsAsset>();
    c.Field("coinsMoveDuration", &CoinsRewardSettings::coinsMoveDuration);
    c.Field("delayBeforeDisablingCoinsOnReachEnd", &CoinsRewardSettings::delayBeforeDisablingCoinsOnReachEnd);
    c.Field("coinsMoveEase", &CoinsRewardSettings::coinsMoveEase);
    c.Field("coinsTextUpdateDuration", &CoinsRewardSettings::coinsTextUpdateDuration);
    c.Field("delayBeforeCoinsTextUpdateStart", &CoinsRewardSettings::delayBeforeCoinsTextUpdateStart);
    c.Field("coinsTextUpdateEase", &CoinsRewardSettings::coinsTextUpdateEase);
}
REGISTER(CoinsRewardSettings)
