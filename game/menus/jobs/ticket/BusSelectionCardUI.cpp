#include "game/menus/jobs/ticket/BusSelectionCardUI.h"

#include "engine/core/Format.h"
#include "engine/scene/Scene.h"
#include "game/facilities/care/BusRepairService.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/garage/record/RatingSystem.h"
#include "game/jobs/contracts/ContractLocks.h"
#include "game/jobs/records/JobOrder.h"
#include "game/menus/YardBus.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/hud/PassengerDetailsController.h"
#include "game/world/builders/BusAssembly.h"

#include <algorithm>

using namespace engine;
using namespace ui;
using garage::GarageSaveData;

namespace menus {

COMPONENT_CODE(BusSelectionCardUI)

static Ref<Button> AddArrow(SceneObject& card, bool isForwards) {
    Button& arrow = AddIconButton(card, Icon::Forward, ButtonKind::Quiet, 64.0f);
    const float side = isForwards ? 1.0f : 0.0f;
    arrow.GetComponent<RectTransform>()->Place({side, 1}, {isForwards ? -22.0f : 22.0f, -8}, {64, 64});
    arrow.GetObject()
        .FindChild(ToText(Icon::Forward))
        ->SetLocalRotation(Quaternion::Euler(0, 0, 180.0f - 180.0f * side));
    return &arrow;
}

BusSelectionCardUI& BusSelectionCardUI::Add(SceneObject& card) {
    BusSelectionCardUI& buses = card.AddComponent<BusSelectionCardUI>();
    buses._previousButton = AddArrow(card, false);
    buses._nextButton = AddArrow(card, true);
    buses._busNameTxt = &ShowAsWritten(AddLine(card, " ", 34, colors::ink, true, HorizontalAlignment::Center));
    buses._busNameTxt->GetComponent<RectTransform>()->Place({0.5f, 1}, {0, -18}, {330, 44});
    buses._classNameTxt = &AddLine(card, " ", 21, colors::softInk, false, HorizontalAlignment::Center);
    buses._classNameTxt->GetComponent<RectTransform>()->Place({0.5f, 1}, {0, -74}, {472, 32});
    buses._seats = &vehicle::AddSeatMap(card, 472);
    buses._seats->GetComponent<RectTransform>()->Place({0.5f, 1}, {0, -106}, {472, 168});
    float x = 28;
    for (const auto& [color, text] :
         {std::pair(colors::leaf, "Sure"), std::pair(colors::sun, "Perhaps"), std::pair(colors::track, "Empty")}) {
        Image& dot = card.AddChild("Dot").AddComponent<Image>();
        dot.takesPointers = false;
        dot.box = {.top = color, .bottom = color, .radius = 7};
        dot.GetComponent<RectTransform>()->Place({0, 0}, {x, 57}, {26, 26});
        AddLine(card, text, 25, colors::softInk, false)
            .GetComponent<RectTransform>()
            ->Place({0, 0}, {x + 38, 20}, {130, 34});
        buses._seatCounts.emplace_back(&AddLine(card, "0", 32, colors::ink));
        buses._seatCounts.back()->GetComponent<RectTransform>()->Place({0, 0}, {x + 38, 50}, {130, 40});
        x += 160;
    }
    return buses;
}

void BusSelectionCardUI::WhenCreated() {
    _previousButton->OnClicked.Add(this, [this] { OnTruckSelected(_bus - 1); });
    _nextButton->OnClicked.Add(this, [this] { OnTruckSelected(_bus + 1); });
}

void BusSelectionCardUI::Initialize(const jobs::JobOrder& order) {
    _buses = jobs::ContractLocks::ListBuses(order.job, order.driver != company::EmployeeID::None);
    _previousButton->GetObject().SetActive(_buses.size() > 1);
    _nextButton->GetObject().SetActive(_buses.size() > 1);
    if (HasBuses()) {
        const auto chosen = std::ranges::find(_buses, order.busID);
        OnTruckSelected(chosen != _buses.end() ? static_cast<int>(chosen - _buses.begin()) : 0);
    }
}

static std::string DescribeBus(const garage::VehicleSO& model, const std::string& uniqueID) {
    facilities::BusConditionStatus status;
    const bool isOwn = !uniqueID.empty() && facilities::BusRepairService::TryGetStatus(uniqueID, status);
    return Format("{0} · <sprite name=Star> {1:F1} · <sprite name=Wrench> {2} % · <sprite name=Fuel> {3:0} %",
                  ToText(model.truckType), garage::RatingSystem::GetVehicleRating(uniqueID),
                  isOwn ? status.displayPercent : 100, 100.0f * GarageSaveData::GetFuelPercentage(uniqueID));
}

// It drives into the yard.
void BusSelectionCardUI::OnTruckSelected(int bus) {
    const int count = static_cast<int>(_buses.size());
    _bus = (bus + count) % count;
    selectedTruckUniqueId = _buses[static_cast<std::size_t>(_bus)];
    const GarageSaveData::Bus own = GarageSaveData::TryGetTruckSaveData(selectedTruckUniqueId);
    garage::VehicleID modelID = own ? own->truckID : garage::VehicleID::None;
    Ref<garage::VehicleSO> model;
    if ((!own && !GarageSaveData::TryGetRentedTruck(modelID)) ||
        !garage::GarageInfo::Get().truckInfo->TryGetTruckSO(modelID, model)) {
        return;
    }
    _busNameTxt->SetText(own ? own->truckName : model->vehicleName);
    _classNameTxt->SetText(DescribeBus(*model, selectedTruckUniqueId));
    _seats->SetData(world::GetBusModel(model->design));
    if (const Ref<YardBus> yard = Scenes::FindFirst<YardBus>()) {
        yard->Show(selectedTruckUniqueId);
    }
    OnBusSelected.Raise();
}

void BusSelectionCardUI::ShowSeats(const jobs::SeatBuckets& seats) {
    _seats->UpdateSeatStatus(seats.guaranteed, seats.maybe, seats.unsold);
    _seatCounts.at(0)->SetText(Format("{0}", seats.guaranteed));
    _seatCounts.at(1)->SetText(Format("{0}", seats.maybe));
    _seatCounts.at(2)->SetText(Format("{0}", seats.unsold));
}

} // namespace menus
