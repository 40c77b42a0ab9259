#include "game/company/drivers/EmployeeSaveData.h"

#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "game/career/skills/SkillTree.h"
#include "game/foundation/helpers/CollectionExtension.h"
#include "game/foundation/time/TimerManager.h"

#include <algorithm>

using career::TypeOfSkillTree;
using foundation::CollectionExtension;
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
        if (driver.hirings.empty() && !driver.isHiredForAd) { // by an older version: it is the same on all devices
            driver.hirings = {std::string(engine::ToText(driver.employeeID))};
        }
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

std::size_t EmployeeSaveData::CountHirings(const EmployeeSaveItem& driver) const {
    return static_cast<std::size_t>(std::ranges::count_if(driver.hirings, [this](const std::string& hiring) {
        return std::ranges::find(endedHirings, hiring) == endedHirings.end();
    }));
}

bool EmployeeSaveData::ReleaseDrivers() {
    const bool isAdOver = GetAdHireSeconds() <= 0.0f;
    EmployeeSaveData& record = *Instance();
    const bool hasGone = std::erase_if(record.employeeSaveDatas, [&](const EmployeeSaveItem& driver) {
                             return driver.employeeState != EmployeeState::Driving && !record.IsEmployed(driver) &&
                                    (isAdOver || !driver.isHiredForAd);
                         }) > 0;
    if (hasGone) {
        Save();
    }
    return hasGone;
}

int EmployeeSaveData::GetNoOfEmployeesBought() {
    const auto record = Instance();
    return static_cast<int>(std::ranges::count_if(
        record->employeeSaveDatas, [&record](const EmployeeSaveItem& driver) { return record->IsEmployed(driver); }));
}

// The ids of his hirings begin so.
static std::string GetHiringPrefix(EmployeeID driver) { return std::string(engine::ToText(driver)) + " "; }

void EmployeeSaveData::Hire(EmployeeID driver) {
    if (!TryGetEmployeeSaveData(driver)) {
        Instance()->employeeSaveDatas.push_back(
            {.employeeID = driver, .hirings = {GetHiringPrefix(driver) + engine::NewGuid()}});
        Save();
    }
}

void EmployeeSaveData::Fire(EmployeeID driver) {
    const EmployeeSaveItem* item = TryGetEmployeeSaveData(driver);
    if (!item || item->employeeState == EmployeeState::Driving) {
        return;
    }
    std::vector<std::string> ended = item->hirings;
    for (const std::string& hiring : item->hirings) {
        if (!hiring.starts_with(GetHiringPrefix(driver))) { // by an older version: GetSaleName counts it, too
            ended.push_back(GetHiringPrefix(driver) + hiring);
        }
    }
    CollectionExtension::AddMissing(Instance()->endedHirings, ended);
    std::erase_if(Instance()->employeeSaveDatas,
                  [driver](const EmployeeSaveItem& each) { return each.employeeID == driver; });
    Save();
}

std::string EmployeeSaveData::GetSaleName(EmployeeID driver) const {
    const auto before = std::ranges::count_if(
        endedHirings, [&](const std::string& hiring) { return hiring.starts_with(GetHiringPrefix(driver)); });
    return engine::Format("driver {0} {1}", engine::ToText(driver), before);
}

std::vector<std::string> EmployeeSaveData::GetSaleNames() const {
    std::vector<std::string> names;
    for (const EmployeeSaveItem& driver : employeeSaveDatas) {
        names.insert(names.end(), CountHirings(driver), GetSaleName(driver.employeeID));
    }
    return names;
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

void EmployeeSaveData::ValidateOnlineData(const EmployeeSaveData* cloudCopy) {
    if (!cloudCopy) {
        return;
    }
    auto& record = *Instance();
    record.slots.Merge(cloudCopy->slots);
    CollectionExtension::AddMissing(record.endedHirings, cloudCopy->endedHirings);
    for (const EmployeeSaveItem& driver : cloudCopy->employeeSaveDatas) {
        if (driver.employeeState == EmployeeState::NotBought || !record.IsEmployed(driver)) {
            continue;
        }
        EmployeeSaveItem* known = TryGetEmployeeSaveData(driver.employeeID);
        EmployeeSaveItem& own =
            known ? *known : record.employeeSaveDatas.emplace_back(EmployeeSaveItem{.employeeID = driver.employeeID});
        CollectionExtension::AddMissing(own.hirings, driver.hirings);
        own.isHiredForAd = false;
    }
    ReleaseDrivers();
    record.slots.HaveAtLeast(GetNoOfEmployeesBought(), TypeOfSkillTree::Drivers_Count);
    Save();
}

} // namespace company
