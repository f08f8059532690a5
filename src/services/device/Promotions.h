#pragma once
// Promotions for the developer's other games, by placement. There are none on a desktop.

#include "services/device/ServerTime.h"
#include "utils/AssetBackedSingleton.h"

class ZQPromoFetchSettings : public AssetBackedSingleton<ZQPromoFetchSettings> {
public:
    FIELDS(ZQPromoFetchSettings, AssetBackedSingleton<ZQPromoFetchSettings>, authToken)
    static std::string ServerUri() { return ServerSettings::Instance()->gameServer; }
    static std::string PriorityPromoUri() { return ServerUri() + "/api/v3/config/"; }
    static std::string AuthorizationToken() { return Instance()->authToken; }

private:
    std::string authToken;
};

struct ZQPromoFetcherUnit {
    std::string promoURL;
    int promoType = 0;
    RECORD(ZQPromoFetcherUnit, promoURL, promoType)
};

namespace ZQPromoFetchManager {
inline constexpr const char *PLACEMENT_PERIODICAL_SHOW = "periodical_show",
                            *PLACEMENT_ELEMENT_OPEN = "element_open";
void Initialize();                                                                   // logs a message, once
ZQPromoFetcherUnit PromoFetcherActiveUnit(const std::string& placement, int promo);  // returns an empty unit
ZQPromoFetcherUnit CollectPromoUnitFromAndroid(const std::string& json);  // parses a unit from Android
void VisitActiveUnit(int visitType, const std::string& placement, int promo);
}  // namespace ZQPromoFetchManager
