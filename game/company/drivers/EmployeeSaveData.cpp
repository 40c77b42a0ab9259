#include "game/company/drivers/EmployeeSaveData.h"

#include "game/career/skills/SkillTree.h"
#include "game/foundation/time/TimerManager.h"

#include <algorithm>

using career::TypeOfSkillTree;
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
    slots.TakeOver(check, "NoOfEmployeesCanBuy", NoOfEmployeesCanBuy, TypeOfSkillTree::Drivers_Count);
    slots.Check(check);
    for (EmployeeSaveItem& driver : employeeSaveDatas) {
        check.Member("employeeState", driver.employeeState, EmployeeState::Bought);
        check.Member("source", driver.source, world::TerrainID::None);
        check.Member("destination", driver.destination, world::TerrainID::None);
        check.Member("factoryID", driver.factoryID, world::FactoryID::None);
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

int EmployeeSaveData::GetNumberOfSlots() { return Instance()->slots.Count(TypeOfSkillTree::Drivers_Count); }

int EmployeeSaveData::GetSlotsInHeadquarters() { return Instance()->slots.CountBought(); }

void EmployeeSaveData::AddNumberOfEmployeeCanBuyCount() {
    Instance()->slots.Buy();
    Save();
}

int EmployeeSaveData::GetNoOfEmployeesBought() {
    return static_cast<int>(std::ranges::count(Instance()->employeeSaveDatas, false, &EmployeeSaveItem::isHiredForAd));
}

void EmployeeSaveData::Hire(EmployeeID driver) {
    if (!TryGetEmployeeSaveData(driver)) {
        Instance()->employeeSaveDatas.push_back({.employeeID = driver});
        Save();
    }
}

void EmployeeSaveData::Fire(EmployeeID driver) {
    if (std::erase_if(Instance()->employeeSaveDatas, [driver](const EmployeeSaveItem& item) {
            return item.employeeID == driver && item.employeeState != EmployeeState::Driving;
        }) > 0) {
        Save();
    }
}

// --- For an advertisement ---

static constexpr const char* adHire = "AdDriver"; // the countdown

void EmployeeSaveData::HireForAd(EmployeeID driver) {
    constexpr float seconds = 30.0f * 60.0f;
    if (!TryGetEmployeeSaveData(driver)) {
        TimerManager::GetInstance()->StartCountdown(adHire, seconds); // first: without one he would go at once
        Instance()->employeeSaveDatas.push_back({.employeeID = driver, .isHiredForAd = true});
        Save();
    }
}

float EmployeeSaveData::GetAdHireSeconds() { return TimerManager::GetInstance()->GetSecondsLeft(adHire); }

bool EmployeeSaveData::ReleaseAdDriver() {
    const bool hasGone =
        GetAdHireSeconds() <= 0.0f && std::erase_if(Instance()->employeeSaveDatas, [](const EmployeeSaveItem& item) {
                                          return item.isHiredForAd && item.employeeState != EmployeeState::Driving;
                                      }) > 0;
    if (hasGone) {
        Save();
    }
    return hasGone;
}

void EmployeeSaveData::ValidateOnlineData(const EmployeeSaveData* cloudCopy) {
    if (!cloudCopy) {
        return;
    }
    auto& record = *Instance();
    record.slots.Merge(cloudCopy->slots);
    for (const EmployeeSaveItem& driver : cloudCopy->employeeSaveDatas) {
        if (!driver.isHiredForAd && driver.employeeState != EmployeeState::NotBought &&
            !TryGetEmployeeSaveData(driver.employeeID)) {
            record.employeeSaveDatas.push_back({.employeeID = driver.employeeID});
        }
    }
    record.slots.HaveAtLeast(GetNoOfEmployeesBought(), TypeOfSkillTree::Drivers_Count);
    Save();
}

} // namespace company
