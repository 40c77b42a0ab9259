#include "game/menus/YardBus.h"

#include "engine/assets/Resources.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "game/cameras/BusViews.h"
#include "game/garage/BusOutfit.h"
#include "game/garage/condition/VehicleDirt.h"
#include "game/garage/damage/DamageHandler.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/onboarding/CompanyNameSelectionMenu.h"
#include "game/world/yard/HeadOffice.h"

#include <cmath>

using namespace engine;
using garage::GarageInfo;
using garage::GarageSaveData;

namespace menus {

COMPONENT_CODE(YardBus)

void YardBus::WhenCreated() {
    CompanyNameSelectionMenu::OnCompanyInfoCreated.Add(this, [this](bool) {
        Show();
        if (const Ref<world::HeadOffice> office = world::HeadOffice::Find()) {
            office->Refresh(); // both bear its name
        }
    });
}

// Quick jobs begin with the simplest class.
static Ref<garage::VehicleSO> GetLentModel() {
    std::vector<Ref<garage::VehicleSO>> models;
    GarageInfo::Get().truckInfo->TryGetTruckSOList(garage::BusType::Economy, models);
    return models.front();
}

static Ref<garage::VehicleSO> FindRentedModel() {
    garage::VehicleID id{};
    Ref<garage::VehicleSO> model;
    return GarageSaveData::TryGetRentedTruck(id) && GarageInfo::Get().truckInfo->TryGetTruckSO(id, model) ? model
                                                                                                          : nullptr;
}

std::string YardBus::GetName() {
    const GarageSaveData::Bus own = GarageSaveData::GetHomeScreenBus();
    const Ref<garage::VehicleSO> rented = FindRentedModel();
    return own ? own->truckName : (rented ? rented : GetLentModel())->vehicleName;
}

void YardBus::Show() {
    if (const GarageSaveData::Bus own = GarageSaveData::GetHomeScreenBus()) {
        Show(own->uniqueID);
    } else if (FindRentedModel()) {
        Show(std::string());
    } else { // whoever has just painted his fleet sees it painted, though he owns no bus yet
        const garage::BusOutfit company = garage::GetCompanyLivery();
        Show(GetLentModel()->GenerateBaseTruck(), garage::HasDesignedBrand() ? std::optional(company) : std::nullopt);
    }
}

void YardBus::Show(const std::string& uniqueID) {
    if (const GarageSaveData::Bus own = GarageSaveData::TryGetTruckSaveData(uniqueID)) {
        Show(own->truckBuildSaveData, garage::GetOutfit(*own));
        ShowDirt(uniqueID);
    } else if (const Ref<garage::VehicleSO> rented = FindRentedModel()) {
        Show(rented->GenerateBaseTruck());
    }
}

void YardBus::Show(const garage::VehicleBuildSaveData& build, const std::optional<garage::BusOutfit>& outfit) {
    garage::VehicleBuilderInput input = garage::TruckResourcePathManager::GenerateTruckBuilderInput(build);
    input.shouldRemoveVehicleController = true;
    GetComponent<garage::VehicleBuilder>()->Build(input, outfit);
    ShowDirt("");
}

vehicle::CameraAngles& YardBus::GetCameraAngles() {
    const world::Bus& bus = GetComponent<garage::VehicleBuilder>()->GetLoadedBus();
    return cameras::AddGarageViews(*bus.root, *bus.model);
}

Routine YardBus::RollIn() {
    constexpr float way = 8.0f; // metres
    constexpr float seconds = 2.6f;
    const Ref<SceneObject> bus = GetComponent<garage::VehicleBuilder>()->GetLoadedTruck();
    if (!bus) {
        co_return;
    }
    for (float passed = 0.0f; passed < seconds && bus; passed += Time::GetUnscaledDelta()) {
        const float left = way * std::pow(1.0f - passed / seconds, 3.0f);
        bus->SetLocalPosition({0, 0, -left});
        for (const char* wheel : {"Front Left", "Front Right", "Rear Left", "Rear Right"}) {
            const float turned = -left / world::BusMeasures::wheelRadius * radiansToDegrees;
            bus->FindChild(std::string("Wheel ") + wheel + "/Rim")->SetLocalEulerAngles({turned, 0, 0});
        }
        co_await NextFrame();
    }
    if (bus) {
        bus->SetLocalPosition({});
        if (const GarageSaveData::Bus own = GarageSaveData::GetHomeScreenBus()) {
            PlaySound(own->hornFileLocation);
        }
    }
}

void YardBus::PlaySound(const std::string& path) {
    if (const Ref<AudioClip> clip = Resources::Load<AudioClip>(path)) {
        AudioSource& source = GetObject().GetOrAddComponent<AudioSource>();
        source.spatialBlend = 0.0f;
        source.PlayOneShot(clip);
    }
}

void YardBus::ShowDirt(const std::string& uniqueID) {
    if (const Ref<SceneObject> bus = GetComponent<garage::VehicleBuilder>()->GetLoadedTruck()) {
        garage::VehicleDirt::Attach(*bus, uniqueID).WashFadeSeconds = 1.5f;
        garage::DamageHandler::Attach(*bus, uniqueID);
    }
}

} // namespace menus
