/*
 * Stands in for promotions on a device that has none: the calls log a message or return a unit,
 * and no server is contacted.
 */
#include "services/device/Promotions.h"

#include "utils/CustomDebug.h"
#include "utils/JsonConvert.h"

REGISTER(ZQPromoFetchSettings)

void ZQPromoFetchManager::Initialize() {
    static bool isInitialized = false;
    if (!std::exchange(isInitialized, true)) CustomDebug::Log("there are no promotions on this device");
}
ZQPromoFetcherUnit ZQPromoFetchManager::PromoFetcherActiveUnit(const std::string&, int) {
    return CollectPromoUnitFromAndroid("");
}
ZQPromoFetcherUnit ZQPromoFetchManager::CollectPromoUnitFromAndroid(const std::string& json) {
    // A text that can't be read as a unit gives the default one, with no address and type 0.
    return JsonConvert::DeserializeObject<ZQPromoFetcherUnit>(json).value_or(ZQPromoFetcherUnit());
}
void ZQPromoFetchManager::VisitActiveUnit(int, const std::string&, int) {
    CustomDebug::LogWarning("no promotion was visited: there are none on this device");
}
