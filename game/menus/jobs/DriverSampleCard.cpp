#include "game/menus/jobs/DriverSampleCard.h"

#include "engine/core/Format.h"
#include "engine/maths/Maths.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/foundation/helpers/Placing.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/contracts/DriverTrips.h"
#include "game/menus/drivers/DriverDesk.h"
#include "game/menus/jobs/DriverPortraits.h"
#include "game/menus/jobs/JobDetails.h"
#include "game/menus/jobs/NewJobCard.h"
#include "game/ui/focus/ChosenByRing.h"
#include "game/ui/ride/RideParts.h"

using namespace engine;
using namespace ui;
using company::EmployeeSaveData;
using company::EmployeeSaveItem;
using company::EmployeeSO;
using company::EmployeeState;
using foundation::CashFormatUtility;
using jobs::DriverTrips;

namespace menus {

COMPONENT_CODE(DriverSampleCard)

static TicketFact GetStars(const EmployeeSO& driver) { return {Icon::Star, Format("{0:F1}", driver.rating)}; }
static TicketFact GetHours(const EmployeeSO& driver) { return {Icon::Clock, GetTripTime(driver) + " a trip"}; }

// --- The card ---

static constexpr float pictureSize = 124.0f;

// People stand where other tickets have a bus.
static SceneObject& ClearWindow(const Ticket& ticket) {
    SceneObject& window = *ticket.picture;
    foundation::DestroyAllChild(window);
    FixSize(*window.GetComponent<RectTransform>(), {pictureSize + 20.0f, pictureSize});
    return window;
}

DriverSampleCard& DriverSampleCard::Add(SceneObject& list, const EmployeeSO& driver) {
    const EmployeeSaveItem* item = EmployeeSaveData::TryGetEmployeeSaveData(driver.employeeID);
    TicketContent content = {.way = driver.employeeName, .facts = {GetStars(driver), GetHours(driver)}};
    if (!item) {
        content.title = "Wants to drive for you";
        content.pay = driver.isAdEmployee ? "" : CashFormatUtility::ToCashFormat(driver.cost);
        content.details = driver.isAdEmployee ? "For an ad" : "to hire";
    } else if (item->employeeState == EmployeeState::Bought) {
        const int minutes = static_cast<int>(std::ceil(EmployeeSaveData::GetAdHireSeconds() / 60.0f));
        content.title = item->isHiredForAd ? Format("Waits {0} min for a job", minutes) : "Waits for a job";
        content.details = GetDriverStatus(*item);
    } else {
        content.title = NewJobCard::GetRoute(item->source, item->destination);
        content.pay = CashFormatUtility::ToCashFormat(item->rewardCash);
        content.details = GetDriverStatus(*item);
    }
    Ticket& ticket = AddTicket(list, content);
    AddPortrait(ClearWindow(ticket), driver, pictureSize);
    DriverSampleCard& card = ticket.GetObject().AddComponent<DriverSampleCard>();
    ticket.GetObject().AddComponent<ChosenByRing>();
    card._driver = driver.employeeID;
    card._isOnTheRoad = item && item->IsDriving();
    return card;
}

Ticket& DriverSampleCard::AddSlot(SceneObject& list, const company::SlotData& slot, int requiredLevel, bool isForSale) {
    TicketContent content = {
        .way = Format("Driver Slot {0}", EmployeeSaveData::GetNumberOfSlots() + 1),
        .facts = {{Icon::Company,
                   Format(isForSale ? "Headquarters level {0}" : "Unlocks at Headquarters Level {0}", requiredLevel)}}};
    if (isForSale) {
        content.title = "Room for one more driver";
        content.pay = CashFormatUtility::ToCashFormat(slot.itemBuyValueData.buyingValue);
        content.isForGems = slot.itemBuyValueData.itemBuyValue == career::ItemBuyValue::Gems;
        content.details = "to unlock";
    } else {
        content.lockReason = "Locked";
    }
    Ticket& ticket = AddTicket(list, content);
    AddIcon(ClearWindow(ticket), Icon::People, 84.0f, colors::softInk);
    return ticket;
}

void DriverSampleCard::EachFrame() {
    const EmployeeSaveItem* item = _isOnTheRoad ? EmployeeSaveData::TryGetEmployeeSaveData(_driver) : nullptr;
    if (!item) {
        return;
    }
    GetComponent<Ticket>()->details->SetText(GetDriverStatus(*item));
    if (!item->IsDriving()) {
        _isOnTheRoad = false;
        OnArrived.Raise();
    }
}

// --- The paper ---

// The second one is cut when the row has no room for it.
static void AddFacts(SceneObject& column, const TicketFact& first, const TicketFact& second) {
    SceneObject& row = AddRow(column, 32.0f).GetObject();
    AddFact(row, first.icon, first.text, colors::sky, colors::ink, 30.0f);
    FillRow(AddFact(row, second.icon, second.text, colors::sky, colors::ink, 30.0f));
}

void ShowDriverDetails(SceneObject& column, const EmployeeSO& driver) {
    foundation::DestroyAllChild(column);
    Image& stage = column.AddChild("Stage").AddComponent<Image>();
    stage.takesPointers = false;
    stage.box = {.top = Shade(colors::sky, 1.86f), .bottom = Shade(colors::sky, 1.7f), .radius = 28.0f};
    FixHeight(stage, 182.0f);
    AddPortrait(stage.GetObject(), driver, 160.0f);
    FillRow(AddHeading(column, driver.employeeName));
    const EmployeeSaveItem* item = EmployeeSaveData::TryGetEmployeeSaveData(driver.employeeID);
    if (!item || item->employeeState != EmployeeState::Driving) {
        AddText(column, driver.description, TextKind::Body, colors::softInk);
        AddFacts(column, GetStars(driver), GetHours(driver));
        if (!item && driver.isAdEmployee) {
            AddText(column, "Comes for an ad, and needs no slot", TextKind::Small, colors::softInk);
        }
        return;
    }
    AddJobWay(column, item->source, item->destination, false).SetShare(DriverTrips::GetShare(*item));
    if (const auto bus = garage::GarageSaveData::TryGetTruckSaveData(item->truckUniqueID)) {
        AddFacts(column, {Icon::Route, Format("{0} km", RoundToInt(item->distance / 1000.0f))},
                 {Icon::Bus, bus->truckName});
    }
    if (item->isHiredForAd) { // an advertisement may end his trip before his time is over
        AddText(column, "He stays until his 30 minutes and this trip are over", TextKind::Small, colors::softInk);
    }
}

} // namespace menus
