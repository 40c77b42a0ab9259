#include "game/menus/showroom/TruckDetailsDisplayCard.h"

#include "engine/core/Format.h"
#include "engine/maths/Maths.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/garage/deals/PlayerCompensationSO.h"
#include "game/menus/garage/BusSale.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/widgets/WidgetLooks.h"

#include <algorithm>

using namespace engine;
using namespace ui;
using foundation::GameDebug;
using garage::GarageInfo;
using garage::VehicleSO;

namespace menus {

COMPONENT_CODE(TruckDetailsDisplayCard)

// --- How it looks ---

static TruckDetailsDisplayCard::Bar AddBar(SceneObject& column, Icon icon, std::string name, Color color) {
    constexpr float size = 26.0f;
    SceneObject& part = AddColumn(column, 4.0f).GetObject();
    part.GetComponent<LinearLayout>()->expandsWidth = true;
    SceneObject& row = AddRow(part, 10.0f).GetObject();
    AddIcon(row, icon, 30.0f, color);
    FillRow(AddLine(row, std::move(name), size, colors::softInk, false));
    Label& text = AddLine(row, " ", size, colors::ink, true, HorizontalAlignment::Right);
    AnimatedFillBar& fill = AddAnimatedBar(part, color);
    FixHeight(*fill.GetObject().GetParent()->GetComponent<RectTransform>(), 12.0f);
    return {&text, &fill};
}

TruckDetailsDisplayCard& TruckDetailsDisplayCard::Add(SceneObject& column) {
    LinearLayout& part = AddColumn(column, 6.0f);
    part.expandsWidth = true;
    SceneObject& object = part.GetObject();
    TruckDetailsDisplayCard& card = object.AddComponent<TruckDetailsDisplayCard>();
    card._vehicleNameText = &FillRow(AddHeading(object, " "));
    card._busCoachText = &AddLine(object, " ", 28.0f, colors::softInk, false);
    SceneObject& comfort = AddRow(object, 12.0f).GetObject();
    card.comfortFillBar = &AddStars(comfort, 0.0f, 27.0f, colors::track);
    AddSpace(comfort);
    card.amenitiesCount = &AddLine(comfort, " ", 26.0f, colors::softInk, false, HorizontalAlignment::Right);
    card._capacity = AddBar(object, Icon::Seat, "Seats", colors::leaf);
    card._power = AddBar(object, Icon::Engine, "Power", colors::berry);
    card._topSpeed = AddBar(object, Icon::Speed, "Top speed", colors::sky);
    card._fuel = AddBar(object, Icon::Fuel, "Tank", colors::sun);
    card._health = AddBar(object, Icon::Wrench, "Durability", colors::leaf);
    return card;
}

// --- What it says ---

static void Fill(const TruckDetailsDisplayCard::Bar& bar, std::string text, float value, float lowest, float highest) {
    constexpr float seconds = 0.25f;
    bar.text->SetText(std::move(text));
    bar.fill->UpdateFillAmount(Clamp01((value - lowest) / (highest - lowest)), seconds);
}

static std::string GetCoach(const VehicleSO& model, const garage::BrandSO& brand) {
    return brand.brandName + " · " + std::string(ToText(model.truckType)) + " · " + (model.hasAc ? "AC " : "") +
           (model.busSeatCategory == garage::BusSeatCategory::SemiSleeper ? "Semi sleeper"
                                                                          : std::string(ToText(model.busSeatCategory)));
}

static std::string GetAmenities(const VehicleSO& model, const garage::GarageSaveItem* own) {
    const garage::VehicleAmenitiesSO* offer = nullptr;
    if (!GarageInfo::Get().vehicleAmenitiesInfo->TryGetVehicleAmenitiesSO(model.vehicleID, offer)) {
        return "";
    }
    const std::size_t all = own ? own->vehicleAmenitiesSaveItems.size()
                                : offer->defaultAmenities.size() + offer->additionalAmenities.size();
    return Format("{0}/{1} amenities", own ? own->GetInstalledAmenities().size() : offer->defaultAmenities.size(), all);
}

// Of a bus whose model has left the catalogue nothing else is known.
void TruckDetailsDisplayCard::ShowOnlyName(bool isOnlyName) {
    for (SceneObject* part : GetObject().GetChildren()) {
        const bool isName =
            _vehicleNameText->GetObject().IsChildOf(*part) || _busCoachText->GetObject().IsChildOf(*part);
        part->SetActive(isName || !isOnlyName);
    }
}

void TruckDetailsDisplayCard::Open(const garage::VehicleBuildSaveData& build, const garage::GarageSaveItem* own) {
    const bool isRetired = own && garage::IsRetired(build);
    ShowOnlyName(isRetired);
    if (isRetired) {
        _vehicleNameText->SetText(own->truckName);
        _busCoachText->SetText(onlyForSale);
        return;
    }
    const GarageInfo& garage = GarageInfo::Get();
    Ref<VehicleSO> model;
    const garage::BrandSO* brand = nullptr;
    const garage::EngineSO* engine = nullptr;
    const garage::GearBoxSO* gearBox = nullptr;
    const garage::ChasisSO* chasis = nullptr;
    const auto refuse = [](const char* reason) {
        GameDebug::LogError(std::string("[TruckDetailsDisplayCard/Open]: ") + reason);
    };
    if (!garage.truckInfo->TryGetTruckSO(build.truckID, model)) {
        return refuse("Truck not found in TruckInfo!");
    }
    if (!garage.chasisInfo->TryGetChasis(build.chasisSaveData.chasisID, chasis)) {
        return refuse("Invalid Chassis ID or Chassis not found!");
    }
    if (!garage.engineInfo->TryGetEngineSO(build.engineSaveData.engineID, engine)) {
        return refuse("Invalid Engine ID or Engine not found!");
    }
    if (!garage.gearBoxInfo->TryGetGearBoxSO(build.gearBoxSaveData.gearBoxID, gearBox)) {
        return refuse("Invalid GearBox ID or Gearbox not found!");
    }
    if (!garage.brandInfo->TryGetBrandSO(build.truckID, brand)) {
        return refuse("Invalid Brand ID or Brand not found!");
    }
    _vehicleNameText->SetText(own ? own->truckName : model->vehicleName);
    comfortFillBar->SetStars(model->comfortMeter);
    amenitiesCount->SetText(GetAmenities(*model, own));
    _busCoachText->SetText(GetCoach(*model, *brand));
    if (const garage::VehicleSeatsSO* seats = nullptr;
        garage.vehicleSeatsInfo->TryGetVehicleSeatsSO(build.truckID, seats)) {
        const int total = seats->GetTotalSeats();
        Fill(_capacity, std::to_string(total), static_cast<float>(total), -2.0f,
             static_cast<float>(garage.vehicleSeatsInfo->GetMaxSeats() + 10));
    }
    const auto [weakest, strongest] = std::ranges::minmax(
        garage.engineInfo->engineSOs, {}, [](const garage::EngineSO& one) { return one.engineValueInUI; });
    Fill(_power, Format("{0:F0} HP", engine->engineValueInUI), engine->engineValueInUI, weakest.engineValueInUI - 30.0f,
         strongest.engineValueInUI);
    Fill(_topSpeed, Format("{0} km/h", RoundToInt(engine->engineValue.topSpeed)), engine->engineValue.topSpeed, 60.0f,
         150.0f);
    const garage::FuelSO& fuel = model->fuel;
    Fill(_fuel, Format("{0:0} L · {1:0.#} km/L · {2:0} km", fuel.tankCapacity, fuel.fuelEfficiency, fuel.fuelRangeKM),
         fuel.tankCapacity, 50.0f, 260.0f);
    const float durability = garage.busConditionConfig
                                 ? 100.0f - garage.busConditionConfig->GetTopSpeedReductionTrigger(model->vehicleID)
                                 : static_cast<float>(model->vehicleDurability);
    Fill(_health, Format("{0:F0} %", durability), durability, 0.0f, 100.0f);
}

} // namespace menus
