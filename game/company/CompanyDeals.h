#pragma once
// CompanyDeals: what the company grows by: branch offices, levels of its headquarters, and drivers.

#include "game/career/currencies/ICurrencyResolver.h"
#include "game/company/drivers/EmployeeInfo.h"
#include "game/company/slots/HeadQuatersLevelUpData.h"
#include "game/world/ids/WorldIds.h"

#include <string>
#include <vector>

namespace company {

class CompanyDeals {
public:
    // Some cities have to wait for a level of the player.
    static bool IsOfficeOffered(world::TerrainID city);
    // In cash, as all screens say it. Offices that the company has in a state count towards its permit, and none costs
    // more than what is left of that.
    static int GetOfficePrice(world::TerrainID city);
    // `source` is the screen, for reports: "job_menu". Whoever pays all that is left of the permit gets it, too.
    static bool TryBuyOffice(world::TerrainID city, career::ICurrencyResolver& wallet, const std::string& source);

    // The same for keys; only where the company has the permit of the state.
    static int GetKeysForOffice(world::TerrainID city);
    static bool TryBuyOfficeForKeys(world::TerrainID city, career::ICurrencyResolver& wallet);
    // For all cities of a state in which it has none yet; 0 when it has them all.
    static int GetKeysForState(world::StateID state);
    static bool TryBuyStateForKeys(world::StateID state, career::ICurrencyResolver& wallet);

    // Makes an office one level larger. False for the largest.
    static bool TryUpgradeOffice(world::TerrainID city, career::ICurrencyResolver& wallet);

    // A permit brings all offices of its state. Whoever has opened them one by one needs none: he has it, too.
    static bool HasPermit(world::StateID state);
    // From a level of the player on, and as long as it brings anything.
    static bool IsPermitOffered(world::StateID state);
    static career::ItemBuyValueData GetPermitPrice(world::StateID state); // what is left of it
    // The office would cost as much as the permit, which brings it.
    static bool IsPermitBetter(world::TerrainID city);
    static bool TryBuyPermit(world::StateID state, career::ICurrencyResolver& wallet, const std::string& source);
    // For a price of the seller's own.
    static bool TryBuyPermit(world::StateID state, const career::ItemBuyValueData& price,
                             career::ICurrencyResolver& wallet, const std::string& source);

    // Its first office, which costs nothing, is its headquarters. Does nothing for a company that has one.
    static void Found(world::TerrainID city, world::RegionType region);

    // Those of the state with the headquarters are free: they come with the first bus, as no contract leads to a city
    // without one.
    static std::vector<world::TerrainID> FindMissingAtHome();
    static bool ComesWithFirstBus(world::TerrainID city); // so nobody should pay for it

    static const HeadQuartersLevelUpItem* FindNextLevel(); // null when there is none above
    static bool TryUpgradeHeadquarters(career::ICurrencyResolver& wallet);

    // For his price. He needs a free slot.
    static bool TryHire(const EmployeeSO& driver, career::ICurrencyResolver& wallet);

    // There are more offices or buses now: the job board gets contracts for them.
    static void RefreshContracts();

    // At start-up: how offices are given.
    static void RegisterGifts();
};

} // namespace company
