#pragma once
// BusDeals: buying and selling the player's buses, and the slots that they need.

#include "engine/core/Event.h"
#include "game/career/currencies/ICurrencyResolver.h"
#include "game/garage/catalogue/VehicleInfoSO.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/ui/rewards/RewardData.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace company {
struct HeadQuartersLevelUpItem;
struct SlotData;
} // namespace company

namespace garage {

// Why a bus can't be sold now.
struct SaleLock {
    std::string lockType; // for reports
    std::string message;
};

class BusDeals {
public:
    static constexpr int sellBusEnableLevel = 15;

    // The cards of what he gets: the bus, and with his first one the offices of his home state. None when he hasn't
    // bought it: `explain` tells him that he can't pay. Ask before whether there is a free slot.
    static std::vector<ui::RewardData> Buy(const VehicleSO& model, career::ICurrencyResolver& wallet,
                                           const std::function<void()>& explain);

    // The same for one that he has put together, at the price of its parts.
    static std::vector<ui::RewardData> Buy(const VehicleSO& model, const VehicleBuildSaveData& build,
                                           const career::ItemBuyValueData& price, career::ICurrencyResolver& wallet,
                                           const std::function<void()>& explain);

    // A player without a bus may rent one for a ride. Some models take several advertisements, which are counted
    // wherever he watches them.
    static int GetAdsToRent(const VehicleSO& model);     // left
    static bool WatchedAdToRent(const VehicleSO& model); // true when that was the last one, and he has the bus

    // Parts of a bus that wear. A repair brings one back to what it can still reach; engine and gearbox can be new.
    static bool CanRepairPart(const PartsSaveData& part);
    static bool CanReplacePart(const PartsSaveData& part);
    static bool TryRenewPart(const std::string& uniqueID, TruckPart part, bool isNew,
                             career::ICurrencyResolver& wallet);

    // All of its parts at once. The price is 0 when none is worn.
    static int GetPriceOfAllRepairs(const GarageSaveItem& bus);
    static bool TryRepairAll(const std::string& uniqueID, career::ICurrencyResolver& wallet);

    static bool TryBuyAmenity(const std::string& uniqueID, AmenityType type, const career::ItemBuyValueData& price,
                              career::ICurrencyResolver& wallet);

    // The next one that is sold, or so many later; null beyond the last. The headquarters may have no room for it yet.
    static const company::SlotData* FindNextSlot(int later = 0);
    // The level of the headquarters that makes room for it; null once they have.
    static const company::HeadQuartersLevelUpItem* FindLevelForNextSlot(int later = 0);
    // The same for whoever wants one more bus: null while he has a slot for it, or can buy one.
    static const company::HeadQuartersLevelUpItem* FindLevelForMissingSlot();
    // In cash, what one more bus costs besides itself: 0 while there is a free slot for it.
    static int GetPriceOfMissingSlot();
    static bool TryBuySlot(career::ICurrencyResolver& wallet);

    static std::optional<SaleLock> FindSaleLock(const GarageSaveItem& bus);
    // Cash; of a model that the game no longer has, what its parts were worth. None when nobody knows that.
    static career::ICurrencyResolver::Items GetSalePrice(const GarageSaveItem& bus);
    static void Sell(const std::string& uniqueID, career::ICurrencyResolver& wallet);
    // In the write of the sale: the bus, and what he got for it.
    static inline engine::Event<const std::string&, const career::ICurrencyResolver::Items&> OnSold;

    // At start-up: how buses and parts of them are given.
    static void RegisterGifts();
};

} // namespace garage
