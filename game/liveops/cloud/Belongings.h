#pragma once
// Belongings: what no file in the cloud's folder takes from the player without his yes: a bus, a driver, an office, or,
// at once or bit by bit, more than half of his money or of the milestones that he can still claim. Nobody can sign
// those files, so whoever writes one may call anything sold, spent or claimed, and anybody dismissed. What a new bus
// has cost isn't gone.

#include "game/company/HeadQuartersSaveData.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/garage/record/GarageSaveData.h"

#include <array>
#include <map>
#include <string>

namespace liveops {

class Belongings {
public:
    static Belongings Count(); // what he has now

    // "Your other machine sold Kaveri and spent 4,00,000. Take that over?", if so much is gone by now. Else empty.
    // `taken` is what was taken of each amount since he last agreed, and grows.
    std::string AskAboutLoss(std::vector<std::int64_t>& taken) const;

private:
    using Deeds = std::map<std::string, std::vector<std::string>>; // what was sold, spent ..., by that word

    void AddFarewells(const Belongings& left, Deeds& deeds) const;
    void AddSales(const Belongings& left, Deeds& deeds) const;
    void AddSpending(const Belongings& left, std::vector<std::int64_t>& taken, Deeds& deeds) const;

    std::map<std::string, garage::GarageSaveData::Bus> _buses; // by id
    std::vector<company::EmployeeID> _drivers;
    std::vector<world::TerrainID> _offices;
    std::array<std::int64_t, 4> _amounts{}; // cash, gems, keys, milestones to be claimed
};

} // namespace liveops
