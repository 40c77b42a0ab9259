#include "game/company/drivers/EmployeeSaveData.h"

#include "game/foundation/time/TimerManager.h"

#include <algorithm>

using foundation::TimerManager;

namespace company {

std::string EmployeeSaveItem::GetTimerID() const {
    return std::string(engine::ToText(employeeID)) + "/" + truckUniqueID;
}

bool EmployeeSaveItem::IsDriving() const {
    return employeeState == EmployeeState::Driving && TimerManager::GetInstance()->IsTimerActive(GetTimerID());
}

void EmployeeSaveData::Check(foundation::RecordCheck& check) {
    std::erase_if(employeeSaveDatas, [&check](const EmployeeSaveItem& driver) {
        const bool isKnown = driver.employeeID != EmployeeID::None && !engine::ToText(driver.employeeID).empty();
        if (!isKnown) {
            check.Report("employeeID", std::to_string(static_cast<int>(driver.employeeID)), "nobody");
        }
        return !isKnown;
    });
    check.Range("NoOfEmployeesCanBuy", NoOfEmployeesCanBuy, static_cast<std::int32_t>(employeeSaveDatas.size()));
    for (EmployeeSaveItem& driver : employeeSaveDatas) {
        check.Member("employeeState", driver.employeeState, EmployeeState::Bought);
        check.Member("source", driver.source, world::TerrainID::None);
        check.Member("destination", driver.destination, world::TerrainID::None);
        check.Range("distance", driver.distance, 0.0f);
        check.Range("rewardCash", driver.rewardCash, 0);
    }
}

EmployeeSaveItem* EmployeeSaveData::TryGetEmployeeSaveData(EmployeeID driver) {
    auto& drivers = Instance()->employeeSaveDatas;
    const auto found = std::ranges::find(drivers, driver, &EmployeeSaveItem::employeeID);
    return found != drivers.end() ? &*found : nullptr;
}

EmployeeSaveItem* EmployeeSaveData::TryGetEmployeeSaveData(const std::string& truckUniqueID) {
    auto& drivers = Instance()->employeeSaveDatas;
    const auto found = std::ranges::find_if(drivers, [&truckUniqueID](const EmployeeSaveItem& driver) {
        return driver.employeeState == EmployeeState::Driving && driver.truckUniqueID == truckUniqueID;
    });
    return found != drivers.end() ? &*found : nullptr;
}

void EmployeeSaveData::AddNumberOfEmployeeCanBuyCount() {
    ++Instance()->NoOfEmployeesCanBuy;
    Save();
}

void EmployeeSaveData::Hire(EmployeeID driver) {
    if (!TryGetEmployeeSaveData(driver)) {
        Instance()->employeeSaveDatas.push_back({.employeeID = driver});
        Save();
    }
}

} // namespace company
