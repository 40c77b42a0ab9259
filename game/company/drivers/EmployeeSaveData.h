#pragma once
// EmployeeSaveData: the record of the drivers that the company has hired, and of the trips on which they are. A trip
// runs by the clock on the wall, also while the game is closed; its pay waits until the player claims it.
//
//   if (const EmployeeSaveItem* driver = EmployeeSaveData::TryGetEmployeeSaveData(EmployeeID::Kavya)) ...

#include "game/foundation/saving/SaveRecord.h"
#include "game/world/ids/WorldIds.h"

#include <string>
#include <vector>

namespace company {

GAME_ENUM(EmployeeID, int, Arjun, Kavya, Ravi, Meena, Suresh, Lakshmi, Imran, Divya, Mohan, Priya, Harpreet, Vikram,
          Joseph, Gurdeep, None)
// Driving lasts until the pay is claimed.
GAME_ENUM(EmployeeState, int, NotBought, Driving, Bought)

struct EmployeeSaveItem {
    EmployeeID employeeID = EmployeeID::None;
    EmployeeState employeeState = EmployeeState::Bought;

    // The last trip, or that on which he is.
    world::TerrainID source = world::TerrainID::None;
    world::TerrainID destination = world::TerrainID::None;
    float distance = 0.0f; // metres
    std::int32_t rewardCash = 0;
    std::string truckUniqueID = {};
    RECORD(EmployeeSaveItem, employeeID, employeeState, source, destination, distance, rewardCash, truckUniqueID)

    std::string GetTimerID() const; // of the countdown that runs while he is on the road
    bool IsDriving() const;
    bool HasFinished() const { return employeeState == EmployeeState::Driving && !IsDriving(); }
};

struct EmployeeSaveData : foundation::SaveRecord<EmployeeSaveData> {
    static constexpr RecordFile file{Slot::EmployeeSaveData, 2022, "no drivers"};

    std::int32_t NoOfEmployeesCanBuy = 0;            // driver slots that the company has
    std::vector<EmployeeSaveItem> employeeSaveDatas; // in the order in which they were hired
    RECORD(EmployeeSaveData, NoOfEmployeesCanBuy, employeeSaveDatas)

    void Check(foundation::RecordCheck& check);

    // Null when he isn't hired. Good until the record is loaded again or gets more drivers.
    static EmployeeSaveItem* TryGetEmployeeSaveData(EmployeeID driver);
    // Who has this bus now; null when nobody does.
    static EmployeeSaveItem* TryGetEmployeeSaveData(const std::string& truckUniqueID);

    static int GetNoOfEmployeesBought() { return static_cast<int>(Instance()->employeeSaveDatas.size()); }
    static bool CanBuy() { return GetNoOfEmployeesBought() < Instance()->NoOfEmployeesCanBuy; }
    static void AddNumberOfEmployeeCanBuyCount();
    static void Hire(EmployeeID driver);
};

} // namespace company
