#pragma once
// EmployeeSaveData: the record of the drivers that the company has hired, and of the trips on which they are. A trip
// runs by the clock on the wall, also while the game is closed; its pay waits until the player claims it.
//
//   if (const EmployeeSaveItem* driver = EmployeeSaveData::TryGetEmployeeSaveData(EmployeeID::Kavya)) ...

#include "game/company/slots/OwnedSlots.h"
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
    world::FactoryID factoryID = world::FactoryID::None; // the stand where it ends
    float distance = 0.0f;                               // metres
    std::int32_t rewardCash = 0;
    std::string truckUniqueID = {};
    bool isHiredForAd = false;             // he goes when his time is over, and takes no slot
    std::vector<std::string> hirings = {}; // their ids: each of the player's devices may have hired him
    RECORD(EmployeeSaveItem, employeeID, employeeState, source, destination, factoryID, distance, rewardCash,
           truckUniqueID, isHiredForAd, hirings)

    std::string GetTimerID() const; // of the countdown that runs while he is on the road
    bool IsDriving() const;
    bool HasFinished() const { return employeeState == EmployeeState::Driving && !IsDriving(); }
};

struct EmployeeSaveData : foundation::SaveRecord<EmployeeSaveData> {
    static constexpr RecordFile file{Slot::EmployeeSaveData, 2022, "no drivers"};

    std::int32_t NoOfEmployeesCanBuy = 0; // driver slots in older versions: see OwnedSlots::TakeOver
    OwnedSlots slots;
    std::vector<EmployeeSaveItem> employeeSaveDatas; // in the order in which they were hired
    std::vector<std::string> endedHirings;           // no copy on another device brings these back
    RECORD(EmployeeSaveData, NoOfEmployeesCanBuy, slots, employeeSaveDatas, endedHirings)

    void Check(foundation::RecordCheck& check);

    std::string GetSaleName(EmployeeID driver) const; // another one each time that he is hired: see career::SaleNotes
    std::vector<std::string> GetSaleNames() const;    // of all who are employed, once for each device that hired them

    // Null when he isn't hired. Good until the record is loaded again or gets more drivers.
    static EmployeeSaveItem* TryGetEmployeeSaveData(EmployeeID driver);
    // The driver who has this bus now; null when nobody does.
    static EmployeeSaveItem* TryGetEmployeeSaveData(const std::string& truckUniqueID);

    std::size_t CountHirings(const EmployeeSaveItem& driver) const; // that nobody has ended
    // Takes a slot. Whoever doesn't came for an advertisement, or was let go on another device while he was on a trip.
    bool IsEmployed(const EmployeeSaveItem& driver) const { return CountHirings(driver) > 0; }
    // Lets the others go when their time is over, as soon as their last trip is paid. Whether anybody went.
    static bool ReleaseDrivers();

    static int GetNoOfEmployeesBought(); // only those who take a slot
    static int GetNumberOfSlots();       // whatever they came from
    static int GetSlotsInHeadquarters(); // without those of skills
    static bool CanBuy() { return GetNoOfEmployeesBought() < GetNumberOfSlots(); }
    static void AddNumberOfEmployeeCanBuyCount();
    static void Hire(EmployeeID driver);
    static void Fire(EmployeeID driver); // nothing happens while he is on a trip, or its pay waits

    // --- Who came for an advertisement ---

    static void HireForAd(EmployeeID driver); // for half an hour
    static float GetAdHireSeconds();          // that are left of it

    // Takes over the drivers and slots that another device of the same player has, and lets go whom that one has let
    // go. Trips go on where they began, and are paid there. Null changes nothing.
    static void ValidateOnlineData(const EmployeeSaveData* cloudCopy);
};

} // namespace company
