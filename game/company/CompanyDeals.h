#pragma once
// CompanyDeals: what the company grows by: branch offices, and levels of its headquarters.

#include "game/career/currencies/ICurrencyResolver.h"
#include "game/company/slots/HeadQuatersLevelUpData.h"
#include "game/world/ids/WorldIds.h"

#include <string>
#include <vector>

namespace company {

class CompanyDeals {
public:
    // `source` is the screen, for reports: "job_menu".
    static bool TryBuyOffice(world::TerrainID city, career::ICurrencyResolver& wallet, const std::string& source);

    // Those of the state with the headquarters are free: they come with the first bus, as no contract leads to a city
    // without one.
    static std::vector<world::TerrainID> FindMissingAtHome();

    static const HeadQuartersLevelUpItem* FindNextLevel(); // null when there is none above
    static bool TryUpgradeHeadquarters(career::ICurrencyResolver& wallet);

    // At start-up: how offices and slots for drivers are given.
    static void RegisterGifts();
};

} // namespace company
