#pragma once
// BusWashService: how dirty a bus of the player is, and the wash itself, whether he drives it now or it stands in his
// garage. Nothing is paid unless the bus is washed.

#include "engine/core/Enum.h"

#include <functional>
#include <string>

namespace career {
class ICurrencyResolver;
}

namespace facilities {

GAME_ENUM(BusWashResult, int, Washed, NotOwned, InsufficientCash, AdUnavailable)

class BusWashService {
public:
    static constexpr int cashPrice = 8'000; // of a bus that is dirty all over

    // Less dirt costs less; `dirt` is a share.
    static int GetPrice(float dirt, int allOver = cashPrice);

    // An empty id is the bus that is lent for the present ride. `visibility` is 0 for a clean one. False when there is
    // no such bus.
    static bool TryGetDirt(const std::string& uniqueID, float& visibility, bool& isOwned);

    static BusWashResult WashWithCash(const std::string& uniqueID, int cashCost, career::ICurrencyResolver& wallet);
    static void WashWithAd(const std::string& uniqueID, const std::function<void(BusWashResult)>& onDone);

private:
    static void Wash(const std::string& uniqueID);
};

} // namespace facilities
