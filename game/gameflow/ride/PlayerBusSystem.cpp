#include "game/gameflow/ride/PlayerBusSystem.h"

#include "engine/assets/Resources.h"
#include "engine/core/Random.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/vehicle/VehicleController.h"
#include "engine/vehicle/VehicleLights.h"
#include "engine/vehicle/VehicleModules.h"
#include "engine/vehicle/VehicleSounds.h"
#include "game/cameras/BusViews.h"
#include "game/cameras/SimCameraShakes.h"
#include "game/cameras/SimCameraTarget.h"
#include "game/cameras/SimVehicleSignals.h"
#include "game/career/player/PlayerData.h"
#include "game/facilities/driver/PlayerFigure.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/gameflow/ride/RideTraffic.h"
#include "game/garage/VehicleBuilder.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/companies/CompetitorInfoData.h"
#include "game/jobs/records/JobLevelData.h"
#include "game/people/figures/DriverSteeringIK.h"
#include "game/people/figures/FigureDriver.h"
#include "game/people/figures/Figures.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/BusSounds.h"
#include "game/vehicle/BusTextScroller.h"
#include "game/vehicle/CameraAngles.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/RideHud.h"
#include "game/vehicle/hud/WiperController.h"
#include "game/weather/WeatherIcon.h"
#include "game/world/map/RouteInfo.h"
#include "game/world/names/LocalizationManager.h"
#include "game/world/streaming/CustomBounds.h"

using namespace engine;

namespace gameflow {

COMPONENT_CODE(PlayerBusSystem)

Ref<VehicleController> PlayerBusSystem::GetVehicleController() const {
    return TruckTransform ? TruckTransform->GetComponent<VehicleController>() : Ref<VehicleController>();
}

// Whoever begins a ride without a bus gets the first one that is lent.
static void LendBus(SpawnData& spawn) {
    std::vector<Ref<garage::VehicleSO>> models;
    garage::GarageInfo::Get().truckInfo->TryGetTruckSOList(garage::BusType::Economy, models);
    spawn.SetBus(models.at(0)->GenerateBaseTruck());
}

void PlayerBusSystem::AddViews(const world::Bus& bus) {
    cameras::AddBusViews(*bus.root, cameras::GetBusPlaces(*bus.model));
    bus.root->GetComponent<vehicle::PlayerVehicleManager>()->cameraAngles->lookAtTranform =
        bus.root->FindChild("Framing Point");
}

// He sits where his eyes look from, and sees no more of himself than his arms.
void PlayerBusSystem::SpawnDriver(const world::Bus& bus) {
    constexpr Vector3 fromEyes{0.0f, -1.13f, 0.15f}; // to the floor, with the wheel in his reach
    SceneObject& driver = bus.root->AddChild("Driver");
    driver.SetLocalPosition(bus.model->driverEyes + fromEyes);
    people::GPUAnimator& animator = people::Figures::Add(driver, facilities::GetPlayerFigure());
    animator.SetBool(people::animations::custom, true);
    animator.SetBool(people::animations::drive, true);
    driver.AddComponent<people::FigureDriver>();
    driver.AddComponent<people::DriverSteeringIK>().wheelTransform =
        bus.root->GetComponent<vehicle::PlayerVehicleManager>()->steeringWheel;
    PlayerDriver = &driver;
}

// Whoever lends a bus hasn't always filled it up.
void PlayerBusSystem::FillTank() const {
    constexpr float leastLent = 0.8f;
    const GameData& ride = *GetRide()._gameData;
    FuelTank& tank = *TruckTransform->GetComponent<FuelTank>();
    tank.amount = tank.capacity * (ride.jobType == jobs::JobType::Quick
                                       ? Random::Shared().Range(leastLent, 1.0f)
                                       : garage::GarageSaveData::GetFuelPercentage(ride.vehicleSpawnData.uniqueID));
}

static vehicle::WiperController& GetWipers() {
    return *GameManager::GetInstance()->hudController->GetComponent<vehicle::WiperController>();
}

void PlayerBusSystem::Keep(CheckPointSaveDataItem& left) const {
    const VehicleLights& lights = *TruckTransform->GetComponent<VehicleLights>();
    left.soFar.bus.fuel = TruckTransform->GetComponent<FuelTank>()->GetShare();
    left.soFar.bus.hasHeadlampsOn = lights.lowBeams.IsOn() || lights.highBeams.IsOn();
    left.soFar.bus.hasWipersOn = GetWipers().GetIsWiperOn();
}

void PlayerBusSystem::Resume(const CheckPointSaveDataItem& left) {
    if (left.soFar.bus.fuel >= 0.0f) {
        FuelTank& tank = *TruckTransform->GetComponent<FuelTank>();
        tank.amount = tank.capacity * left.soFar.bus.fuel;
    }
    TruckTransform->GetComponent<VehicleLights>()->lowBeams.SetOn(left.soFar.bus.hasHeadlampsOn);
    GetWipers().SetIsWiperOn(left.soFar.bus.hasWipersOn);
}

// A model may bring its own starter, and a single loop in place of the engine of its kind.
static void ApplyBusAudio(SceneObject& bus, const garage::VehicleInitializationData& model) {
    VehicleSounds& sounds = *bus.GetComponent<VehicleSounds>();
    const Ref<AudioClip> running = Resources::Load<AudioClip>(model.engineRunningAudioPath);
    if (!running) {
        return;
    }
    if (const Ref<AudioClip> starter = Resources::Load<AudioClip>(model.engineStartAudioPath)) {
        sounds.engineStart.clips = {starter};
    }
    EngineRunningSound& engine = sounds.engineRunning;
    engine.clips = {running};
    engine.baseVolume = model.baseVolume;
    engine.volumeRange = model.volumeRange;
    engine.pitchRange = model.pitchRange;
    engine.smoothing = model.smoothing;
    engine.maxDistortion = model.maxDistortion;
}

Routine PlayerBusSystem::SpawnPlayerBusForRun() {
    SpawnData& spawn = GetRide()._gameData->vehicleSpawnData;
    auto& builder = GetObject().AddComponent<garage::VehicleBuilder>();
    const auto* look = spawn.truckCustomizationPreset ? &*spawn.truckCustomizationPreset : nullptr;
    if (!spawn.truckBuilderInput || !builder.Build(*spawn.truckBuilderInput, spawn.outfit)) {
        LendBus(spawn);
        builder.Build(*spawn.truckBuilderInput, spawn.outfit);
    }
    const world::Bus& bus = builder.GetLoadedBus();
    TruckTransform = bus.root;
    spawn.engineValues.SetPowerIncreasePercentage(GetRide()._gameData->levelRewardData.powerIncreasePercentage);
    TruckTransform->GetComponent<vehicle::PlayerVehicleManager>()->UpdateTruckValues(
        spawn.engineValues, spawn.transmissionValue, spawn.fuelConsumptionMultiplier, spawn.tankCapacity);
    FillTank();
    GetVehicleController()->input.isAutomatic = false; // it obeys nobody who doesn't see it yet
    ApplyBusAudio(*TruckTransform, GetRide()._gameData->vehicleInitializationData);
    if (look) {
        vehicle::ExchangeSounds(*TruckTransform, look->hornId, look->reverseSound);
    }
    SpawnDriver(bus);
    AddViews(bus);
    const world::BusMeasures& measures = bus.model->measures;
    constexpr float halfWidth = world::BusMeasures::width / 2;
    bounds = engine::Bounds::FromMinMax({-halfWidth, 0, measures.back}, {halfWidth, measures.height, measures.front});
    bus.root->AddComponent<cameras::DrivetrainSignals>();
    bus.root->AddComponent<cameras::SimImpulseDriver>();
    GetRide().SetPhase(BootPhase::PlayerSpawned);
    GetRide().traffic->PublishPlayerToTrafficSystems(bus);
    co_return;
}

void PlayerBusSystem::InitializeBusForRun() {
    GetRide().route->_cameraBounds->GetObject().SetParent(&*TruckTransform, false);
}

void PlayerBusSystem::PlacePlayerBus(Vector3 position, Quaternion rotation) {
    constexpr float reach = 10.0f; // metres
    Hit ground;
    const Ray down{position + Vector3::Up() * reach, -Vector3::Up()};
    const Ref<Body> body = TruckTransform->GetComponent<Body>();
    if (Physics::Raycast(down, 2.0f * reach, ground, {.layers = foundation::groundLayers, .ignored = body})) {
        position = ground.point;
    }
    body->Teleport(position, rotation);
}

Routine PlayerBusSystem::SettlePlayerBusPhysics() {
    co_await NextPhysicsStep();
    const Ref<Body> body = TruckTransform->GetComponent<Body>();
    body->SetVelocity({});
    body->SetAngularVelocity({});
}

static void TellWay(SceneObject& bus, const PlayableRouteData& way, world::RouteInfo& map) {
    world::CityID from{}, to{};
    if (map.TryGetCityId(way.source, from) && map.TryGetCityId(way.destination, to)) {
        vehicle::BusTextScroller::Of(bus).SetText(world::LocalizationManager::DescribeWay(from, to));
    }
}

// Companies whose buses wait at the same stand; not the one that the player drives for.
static std::vector<vehicle::RivalInfo> GetRivals(const std::string& contractor) {
    constexpr std::size_t most = 3;
    std::vector<vehicle::RivalInfo> rivals;
    for (const jobs::CompetitorInfoItem& company : jobs::CompetitorInfoData::Get().competitorInfos) {
        if (rivals.size() < most && company.competitorName != contractor) {
            rivals.push_back({company.competitorName, static_cast<float>(company.competitorRating)});
        }
    }
    return rivals;
}

void PlayerBusSystem::InitializeBusEquipmentForRun(float allowedTime, float temperature) {
    const GameData& ride = *GetRide()._gameData;
    const PlayableRouteData& route = ride.playableRouteData;
    TellWay(*TruckTransform, route, *GetRide().route->_routeInfo);
    const weather::EnvironmentInputData& start = ride.environmentInputData;
    const weather::EnvironmentWeatherWithTime departure{
        start.environmentWeatherPreset, static_cast<int>(start.timeInHours), static_cast<int>(start.timeInMinutes)};
    if (GetRide().hudController) {
        vehicle::BeginRide(*GetRide().hudController, *GetVehicleController(),
                           {.source = jobs::GetPlainName(ToText(route.source)),
                            .destination = jobs::GetPlainName(ToText(route.destination)),
                            .distance = GetRide().route->GetDistance(),
                            .duration = allowedTime,
                            .passengerCount = ride.passengerCount,
                            .sellsSeats = ride.jobType != jobs::JobType::Quick,
                            .weather = weather::GetWeatherIcon(departure),
                            .temperature = static_cast<int>(temperature),
                            .rivals = GetRivals(ride.quickJobContractorName),
                            .cash = career::PlayerData::Instance()->cash});
        GetRide().attention->Take(Distraction::CameraShot); // until he may start the engine
    }
}

} // namespace gameflow
