#include "game/liveops/cloud/Belongings.h"

#include "engine/core/Guarded.h"
#include "engine/core/Text.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/places/CityInfo.h"
#include "game/career/player/PlayerData.h"
#include "game/company/drivers/EmployeeInfo.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/garage/condition/BusConditionConfigSO.h"

#include <algorithm>

namespace liveops {

Belongings Belongings::Count() {
    Belongings all;
    for (const garage::GarageSaveData::Bus& bus : garage::GarageSaveData::Instance()->truckSaveDatas) {
        all._buses[bus->uniqueID] = bus;
    }
    for (const company::EmployeeSaveItem& driver : company::EmployeeSaveData::Instance()->employeeSaveDatas) {
        if (company::EmployeeSaveData::Instance()->IsEmployed(driver)) {
            all._drivers.push_back(driver.employeeID);
        }
    }
    all._offices = company::HeadQuartersSaveData::GetBoughtTerrainID();
    const auto player = career::PlayerData::Instance();
    all._amounts = {player->cash, player->gems, player->keys};
    if (player->noOfTripFinishCount == 0) {
        return all; // whoever is new on this machine has reached none: a veteran's progress takes nothing from him
    }
    engine::Guarded("counting milestones", [&all] {
        all._amounts[3] = std::ssize(career::MilestoneTable::Get().milestones) -
                          std::ssize(career::MilestoneData::Instance()->completedMilestoneIDs);
    });
    return all;
}

// "a", "a and b", "a, b and c".
static std::string List(std::vector<std::string> things) {
    const std::string last = things.back();
    things.pop_back();
    return things.empty() ? last : engine::Join(things, ", ") + " and " + last;
}

// "200", or "200 more (5,100 in all)" after he has lost some before.
static std::string Describe(std::int64_t loss, std::int64_t all, const std::string& unit) {
    const auto print = [](std::int64_t amount) {
        return foundation::CashFormatUtility::ToCashFormat(static_cast<double>(amount));
    };
    return print(loss) + unit + (all > loss ? " more (" + print(all) + " in all)" : "");
}

void Belongings::AddFarewells(const Belongings& left, Deeds& deeds) const {
    for (const company::EmployeeID driver : _drivers) {
        if (const company::EmployeeSO* who = company::EmployeeInfo::Get().TryGetEmployee(driver);
            who && std::ranges::count(left._drivers, driver) == 0) {
            deeds["dismissed"].push_back(who->employeeName);
        }
    }
}

void Belongings::AddSales(const Belongings& left, Deeds& deeds) const {
    for (const auto& [id, bus] : _buses) {
        if (!left._buses.contains(id)) {
            deeds["sold"].push_back(bus->truckName);
        }
    }
    for (const world::TerrainID city : _offices) {
        if (std::ranges::count(left._offices, city) == 0) {
            deeds["sold"].push_back("the office in " + career::GetCityInfo(city).cityName);
        }
    }
}

void Belongings::AddSpending(const Belongings& left, std::vector<std::int64_t>& taken, Deeds& deeds) const {
    std::array now = left._amounts;
    for (const auto& [id, bus] : left._buses) {
        const bool isNew = !_buses.contains(id);
        now[0] += isNew ? garage::BusConditionConfigSO::Get().GetBusPrice(bus->truckID) : 0;
    }
    using Kind = std::pair<const char*, const char*>;
    constexpr std::array kinds{Kind{"spent", ""}, Kind{"spent", " gems"}, Kind{"spent", " keys"},
                               Kind{"claimed", " milestones"}};
    taken.resize(kinds.size());
    for (std::size_t i = 0; i < kinds.size(); ++i) {
        const std::int64_t loss = _amounts[i] - now[i];
        taken[i] = std::max<std::int64_t>(taken[i] + loss, 0); // what others earn makes up for it
        if (loss > 0 && now[i] < taken[i]) {
            deeds[kinds[i].first].push_back(Describe(loss, taken[i], kinds[i].second));
        }
    }
}

std::string Belongings::AskAboutLoss(std::vector<std::int64_t>& taken) const {
    const Belongings left = Count();
    Deeds deeds;
    AddFarewells(left, deeds);
    AddSales(left, deeds);
    AddSpending(left, taken, deeds);
    std::vector<std::string> all;
    for (const auto& [verb, things] : deeds) {
        all.push_back(verb + " " + List(things));
    }
    return all.empty() ? "" : "Your other machine " + List(all) + ". Take that over?";
}

} // namespace liveops
