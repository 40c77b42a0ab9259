/*
 * Shows the player's buses on one tab and the runs of his drivers on the other. A card is just an
 * index: GetBus and GetRun look it up anew in the garage's list or in GetRuns, and give null where
 * there is nothing behind it. Choosing an available bus equips it, while Act repairs the bus in
 * front or collects the run. On the runs tab EachFrame redraws once a second, so that times and
 * the claim button keep up.
 */
#include "game/older/screens/company/TruckSelectionTab.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "game/career/currencies/PriceText.h"
#include "game/company/drivers/EmployeeInfo.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/deals/BusDeals.h"
#include "game/menus/drivers/DriverDesk.h"
#include "game/menus/garage/LookPhoto.h"
#include "game/menus/jobs/NewJobCard.h"

#include <algorithm>

using company::EmployeeInfo;
using company::EmployeeSaveData;
using company::EmployeeSaveItem;
using engine::Format;
using engine::Ref;
using engine::ToText;
using garage::BusDeals;
using garage::GarageSaveData;
using garage::VehicleSO;
using menus::BusPhoto;
using menus::DriverDesk;
using menus::GetDriverStatus;
using menus::GetOwnPhoto;
using menus::NewJobCard;

namespace older {

COMPONENT_CODE(TruckSelectionTab)

static constexpr int runsTab = 1;

static std::vector<const EmployeeSaveItem*> GetRuns() {
    std::vector<const EmployeeSaveItem*> runs;
    for (const EmployeeSaveItem& driver : EmployeeSaveData::Instance()->employeeSaveDatas) {
        // Drivers without an employee record are left out, which lets DescribeRuns use the record
        // without a check. The pointers lead into the saved list itself, so they are fetched anew
        // each time and must not be kept across a change to it.
        if (driver.employeeState == company::EmployeeState::Driving &&
            EmployeeInfo::Get().TryGetEmployee(driver.employeeID)) {
            runs.push_back(&driver);
        }
    }
    return runs;
}

static Ref<VehicleSO> FindModel(garage::VehicleID id) {
    Ref<VehicleSO> model;
    garage::GarageInfo::Get().truckInfo->TryGetTruckSO(id, model);
    // Stays null for an unknown bus, so callers have to check.
    return model;
}

void TruckSelectionTab::Begin() {
    const auto& buses = GarageSaveData::Instance()->truckSaveDatas;
    const auto home = std::ranges::find(buses, GarageSaveData::GetHomeScreenBus());
    // The runs start at the first card, and so do the buses if the one on the home screen is not
    // among those owned.
    ChooseCard(GetTab() == runsTab || home == buses.end() ? 0 : static_cast<int>(home - buses.begin()));
}

GarageSaveData::Bus TruckSelectionTab::GetBus() const {
    const auto& buses = GarageSaveData::Instance()->truckSaveDatas;
    const auto card = static_cast<std::size_t>(GetCard());
    // Null also covers the rented bus: with three owned, its card is 3, which is past the list. A
    // negative card turns into a huge number and fails the same test.
    return card < buses.size() ? buses[card] : nullptr;
}

const EmployeeSaveItem* TruckSelectionTab::GetRun() const {
    const std::vector<const EmployeeSaveItem*> runs = GetRuns();
    const auto card = static_cast<std::size_t>(GetCard());
    return card < runs.size() ? runs[card] : nullptr;
}

// --- What there is ---

OlderView TruckSelectionTab::Describe() const {
    OlderView view = GetTab() == runsTab ? DescribeRuns() : DescribeBuses();
    view.tabs = {"Buses", "Runs"};
    return view;
}

// The one that he rents comes last, and is as good as new.
OlderView TruckSelectionTab::DescribeBuses() const {
    OlderView view{.heading = "No Bus"};
    for (const GarageSaveData::Bus& bus : GarageSaveData::Instance()->truckSaveDatas) {
        const Ref<VehicleSO> model = FindModel(bus->truckID);
        // A bus whose model isn't found still gets its card, with a plain icon and no type.
        // Skipping it would shift the cards against the garage's list, and GetBus would return the
        // wrong bus.
        view.cards.push_back({.picture = model ? OlderPicture(GetOwnPhoto(*bus, *model)) : ui::Icon::Bus,
                              .title = bus->truckName,
                              .note = model ? std::string(ToText(model->truckType)) : ""});
    }
    garage::VehicleID rentedID{};
    const Ref<VehicleSO> rented = GarageSaveData::TryGetRentedTruck(rentedID) ? FindModel(rentedID) : nullptr;
    if (rented) {
        view.cards.push_back({.picture = BusPhoto{.design = rented->design, .outfit = rented->livery},
                              .title = rented->vehicleName,
                              .note = "For one ride"});
    }
    const GarageSaveData::Bus bus = GetBus();
    if (!bus) {
        // Either the rented bus is in front or there is none at all. Both end here without facts
        // or an action, as there is nothing to repair.
        view.heading = rented ? rented->vehicleName : view.heading;
        return view;
    }
    view.heading = bus->truckName;
    // Health and fuel are shares of one: 0.85 is shown as "85 %".
    view.facts = {{"Health", Format("{0:F0} %", 100.0f * bus->partsSaveCollection.GetOverAllHealth())},
                  {"Fuel", Format("{0:F0} %", 100.0f * bus->fuelPercentage)}};
    // A bus that needs no repairs gets no action at all. One that does, but isn't available, shows
    // its price with the button switched off.
    if (const int price = BusDeals::GetPriceOfAllRepairs(*bus); price > 0) {
        view.price = career::ItemBuyValueData::Cash(price);
        view.action = "Repair all";
        view.canAct = bus->truckAvailableState == garage::GarageItemAvailableState::Available;
    }
    return view;
}

OlderView TruckSelectionTab::DescribeRuns() const {
    OlderView view{.heading = "Runs"};
    for (const EmployeeSaveItem* run : GetRuns()) {
        const company::EmployeeSO& driver = *EmployeeInfo::Get().TryGetEmployee(run->employeeID);
        view.cards.push_back({.picture = driver.employeeColorID,
                              .title = driver.employeeName,
                              .note = run->IsDriving() ? "On the road" : "Finished"});
    }
    const EmployeeSaveItem* run = GetRun();
    if (!run) {
        view.text = "None of your drivers is on the road.";
        return view;
    }
    view.heading = NewJobCard::GetRoute(run->source, run->destination);
    // Stored in metres: 48600 is shown as "49 km".
    view.facts = {{"Distance", Format("{0:F0} km", run->distance / 1000.0f)}, {"Time", GetDriverStatus(*run)}};
    view.sum = GetPriceText(career::ItemBuyValueData::Cash(run->rewardCash));
    view.action = "Claim";
    // Claim is in view from the start, but can be pressed only once the run has finished.
    view.canAct = run->HasFinished();
    return view;
}

void TruckSelectionTab::EachFrame() {
    const int second = static_cast<int>(engine::Time::GetUnscaledNow());
    // Frames within the same whole second are passed over, so the page is rebuilt about once a
    // second and not in each frame.
    if (IsOpen() && GetTab() == runsTab && second != _second) {
        _second = second;
        Refresh();
    }
}

// --- What the player does ---

void TruckSelectionTab::OnCard() {
    const GarageSaveData::Bus bus = GetTab() == runsTab ? nullptr : GetBus();
    // Runs, the rented bus and buses that aren't available can be looked at, but choosing them
    // equips nothing.
    if (bus && bus->truckAvailableState == garage::GarageItemAvailableState::Available) {
        GarageSaveData::Instance()->lastEquippedTruckUniqueId = bus->uniqueID;
        GarageSaveData::SetTruckAsEquipped(bus->uniqueID);
        // Comes after the equipping, so that the view behind the page is set up with the new bus.
        ShowBehind();
    }
}

void TruckSelectionTab::Act() {
    if (GetTab() != runsTab) {
        // Needs an owned bus in front; Describe offers the repair only where GetBus found one.
        BusDeals::TryRepairAll(GetBus()->uniqueID, *gameflow::MainMenuController::GetInstance());
    } else if (const EmployeeSaveItem* run = GetRun()) {
        DriverDesk(*GetScreenController(), [] {}).Collect(run->employeeID);
        // The collected run may have left the list and moved the others up, so the old index could
        // mean another run or none.
        ChooseCard(0);
    }
}

} // namespace older
