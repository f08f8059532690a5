#pragma once
// Offers of the maker's other games, by place. Nobody fetches them on this kind of device: there are none.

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
void Initialize();                                                                   // says so, once
ZQPromoFetcherUnit PromoFetcherActiveUnit(const std::string& placement, int promo);  // an empty one
ZQPromoFetcherUnit CollectPromoUnitFromAndroid(const std::string& json);  // of a device that has some
void VisitActiveUnit(int visitType, const std::string& placement, int promo);
}  // namespace ZQPromoFetchManager
