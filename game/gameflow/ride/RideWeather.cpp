#include "game/gameflow/ride/RideWeather.h"

#include "engine/core/Format.h"
#include "engine/core/StableHash.h"
#include "engine/maths/Flat.h"
#include "engine/render/Camera.h"
#include "engine/render/ShaderValues.h"
#include "engine/scene/Scene.h"
#include "engine/vehicle/VehicleController.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/device/DeviceTierManager.h"
#include "game/foundation/helpers/CommonExtension.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/loading/RideLoadGuard.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideClock.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherBridge.h"
#include "game/sky/plan/WeatherDirector.h"
#include "game/weather/EnvironmentChanger.h"
#include "game/weather/EnvironmentDirector.h"
#include "game/weather/EnvironmentWeatherData.h"
#include "game/weatherfx/storm/WeatherAmbientAudio.h"
#include "game/weatherfx/storm/WeatherLightningSchedule.h"
#include "game/weatherfx/wet/WeatherFxIntegration.h"
#include "game/weatherfx/wet/WeatherFxTiers.h"
#include "game/world/regions/RegionSO.h"
#include "game/world/streaming/AssignedTerrainInfo.h"
#include "game/world/streaming/RouteAvaialablityTracker.h"
#include "game/world/tiles/TileDescription.h"

#include <algorithm>
#include <utility>

using namespace engine;
using foundation::GameDebug;
using sky::WeatherBridge;

namespace gameflow {

COMPONENT_CODE(RideWeather)

// The first one also stands for skies that none of them names.
static constexpr GameWeatherData gameWeatherDatas[] = {
    {"ClearDay", 31.0f, vehicle::Weather::Summer},   {"ClearNoon", 37.0f, vehicle::Weather::Summer},
    {"ClearNight", 25.0f, vehicle::Weather::Summer}, {"Cloudy", 29.0f, vehicle::Weather::Cloudy},
    {"Rain", 25.0f, vehicle::Weather::Rainy},        {"Storm", 24.0f, vehicle::Weather::Rainy},
    {"Foggy", 21.0f, vehicle::Weather::Winter}};

static std::string GetSkyName(const weather::EnvironmentInputData& start, float hour) {
    const Ref<sky::WeatherType> sky = weather::EnvironmentWeatherData::Get().GetPreset(start.environmentWeatherPreset);
    const std::string_view partOfDay = hour < 7.0f || hour >= 19.0f    ? "Night"
                                       : hour >= 11.0f && hour < 16.0f ? "Noon"
                                                                       : "Day";
    return (sky ? sky->GetWeatherName() : "") + std::string(partOfDay);
}

const GameWeatherData& RideWeather::GetGameWeatherData(std::optional<float> hour) const {
    const weather::EnvironmentInputData& start = GetRide()._gameData->environmentInputData;
    const std::string sky = GetSkyName(start, hour.value_or(start.timeInHours));
    const auto* const found =
        std::ranges::find_if(gameWeatherDatas, [&](const GameWeatherData& each) { return each.IsMatching(sky); });
    return found != std::end(gameWeatherDatas) ? *found : gameWeatherDatas[0];
}

// --- The plan ---

// Far from the coasts and the south no coconut grows.
static bool HasPalms(world::TerrainID city) {
    int region = 0;
    world::RegionSO::Get().TryGetRegionOfCity(static_cast<int>(city), region);
    return region != static_cast<int>(world::RegionType::NorthIndia) &&
           region != static_cast<int>(world::RegionType::CentralIndia);
}

void RideWeather::BeginWeatherRide() {
    const GameData& ride = *GetRide()._gameData;
    const auto plan = ride.rideEnvironmentPlan.value_or(weather::RideEnvironmentPlan());
    weatherfx::WeatherFxIntegration::RainCutoffHour = plan.authored ? infinity : 14.5f;
    weatherfx::WeatherFxTierDriver::TierProvider = [] { // roads stay wet where the sky has to do with less
        return static_cast<int>(foundation::DeviceTierManager::GetCurrentPreset());
    };
    weatherfx::WeatherFxIntegration::EnsureInstalled();
    if (const auto changer = Scenes::FindFirst<weather::EnvironmentChanger>()) {
        changer->Initialize(plan, career::PlayerData::Instance()->noOfTripFinishCount);
    }
    if (const Ref<sky::SkyWeatherSystem> sky = sky::SkyWeatherSystem::Active) {
        sky->sky.RegenerateLand(plan.weatherSeed, HasPalms(ride.playableRouteData.source));
        sky->sky.BeginDrift(StableHash(Format("{0} {1} {2}", plan.weatherSeed, ride.playableRouteData.source,
                                              ride.playableRouteData.destination)));
    }
    GetRide().clock->Begin();
    _weatherRideStarted = true; // whatever comes of the plan, the ride doesn't wait for it
    if (!_ambience) {
        _ambience = &weatherfx::WeatherAmbientAudio::Add(GetObject());
        GetObject().AddChild("Lightning").AddComponent<weatherfx::WeatherLightningSchedule>();
    }
    ApplySafeLevel();
    PlanWeatherRide(plan);
    ShowRain();
}

void RideWeather::ApplySafeLevel() {
    _rideLoadSafeLevel = RideLoadGuard::GetSafeLevel();
    if (const Ref<sky::SkyWeatherSystem> sky = sky::SkyWeatherSystem::Active) {
        sky->effects.isEnabled = _rideLoadSafeLevel == 0;
    }
}

static std::string GetLabel(weather::WeatherType weather) {
    return foundation::CommonExtension::ToSnakeCase(ToText(weather));
}

void RideWeather::PlanWeatherRide(const weather::RideEnvironmentPlan& plan) {
    const Ref<sky::SkyWeatherSystem> sky = sky::SkyWeatherSystem::Active;
    _weatherDirector = sky ? sky->GetModule<sky::WeatherDirector>() : nullptr;
    const Ref<sky::WeatherType> clear = weather::EnvironmentWeatherData::Get().GetPreset(weather::WeatherType::Clear);
    if (_rideLoadSafeLevel > 1) {
        GameDebug::LogWarning("[GameManager/WeatherRide] A recent ride failed to load; this one keeps a clear sky.");
        SetWeather(clear);
        _rideStartWeatherLabel = "clear_forced";
        return;
    }
    if (GetRide()._gameData->IsTutorial()) {
        SetWeather(clear); // to the end
        _rideStartWeatherLabel = GetLabel(weather::WeatherType::Clear);
        return;
    }
    if (!_weatherDirector) {
        GameDebug::LogWarning("[GameManager/WeatherRide] No WeatherDirector under the SkyWeatherSystem; the sky keeps "
                              "its start weather.");
        return;
    }
    const Ref<sky::WeatherRuleSet> rules = _weatherDirector->ruleSet;
    _planned = DescribeRide(plan);
    sky::WeatherTimeline timeline = sky::WeatherPlanner(rules, _weatherDirector->planProfile).Plan(_planned);
    using Chances = weather::RideWeatherStory::Chances;
    const bool isChosen = GetRide()._gameData->gameType == GameType::Custom; // by the player: then it stays
    const Chances chances =
        isChosen ? Chances{.rainWhenClear = 0.0f, .rainWhenCloudy = 0.0f, .clearWhenRain = 0.0f} : Chances();
    timeline = weather::RideWeatherStory(rules, chances).Tell(_planned, timeline);
    weather::KeepDarkWeatherBeforeCutoff(_planned, timeline);
    if (!_weatherDirector->BeginRide(_planned, timeline)) {
        GameDebug::LogWarning("[GameManager/WeatherRide] The director refused the ride (no rule set?).");
        return;
    }
    _weatherDirector->SetPaused(true);
    _weatherDirector->Stepped.Add(
        this, [this](const auto& /*from*/, const sky::WeatherStep& step) { PublishWeather(step.weather); });
    PublishWeather(timeline.GetStartWeather());
    _rideStartWeatherLabel = GetLabel(weather::EnvironmentWeatherData::Get().ToGameWeather(timeline.GetStartWeather()));
    GameDebug::Log(Format("[GameManager/WeatherRide] {0} tiles, about {1:0} min of driving, {2} changes: {3}",
                          static_cast<int>(_planned.tiles.size()), timeline.totalSeconds / 60.0f,
                          timeline.GetChangeCount(), timeline.Forecast()));
}

sky::RideInput RideWeather::DescribeRide(const weather::RideEnvironmentPlan& plan) const {
    constexpr float usualSpeed = 45.0f / 3.6f; // m/s
    const Ref<sky::WeatherPlanProfile> profile = _weatherDirector->planProfile;
    const float speed = profile ? profile->averageSpeedKmh / 3.6f : usualSpeed;
    const float hoursPerMinute = speed * 60.0f * GetRide().clock->GetHoursPerMetre();
    sky::RideInput ride{.seed = plan.authored ? static_cast<std::uint32_t>(plan.weatherSeed)
                                              : sky::RideInput::SeedFrom(GetRide()._gameData->jobID),
                        .startWeather = weather::EnvironmentWeatherData::Get().GetPreset(
                            weather::RideStartWeather::Coerce(plan.startWeather)),
                        .startHour = plan.GetStartTimeInHours(),
                        .dayLengthMinutes = plan.advanceTime && hoursPerMinute > 0.0f ? 24.0f / hoursPerMinute : 0.0f,
                        .tiles = {}};
    for (const world::TerrainGenData& tile : GetRide().route->GetFullRoute()) {
        ride.tiles.push_back({static_cast<int>(ride.tiles.size()), world::tileSize, tile.hasRestStop});
    }
    return ride;
}

void RideWeather::Unbind() {
    if (_weatherDirector) {
        _weatherDirector->EndRide(false);
    }
}

std::string RideWeather::Describe() const {
    const sky::TimelinePlayer* player = _weatherDirector ? _weatherDirector->GetPlayer() : nullptr;
    return player ? Format("{0}, {1:0} s so far", player->GetTimeline().Describe(), player->GetRideSeconds())
                  : "nothing is planned";
}

bool RideWeather::AskFor(const Ref<sky::WeatherType>& sky) {
    return _weatherDirector && _weatherDirector->RequestWeather(sky);
}

// --- On the way ---

void RideWeather::PublishWeather(const Ref<sky::WeatherType>& sky) {
    if (const Ref<weather::EnvironmentDirector> director = Scenes::FindFirst<weather::EnvironmentDirector>()) {
        director->SetCurrentWeather(weather::EnvironmentWeatherData::Get().ToGameWeather(sky));
    }
}

void RideWeather::SetWeather(const Ref<sky::WeatherType>& sky) {
    if (_weatherDirector) {
        _weatherDirector->EndRide(false);
    }
    weatherfx::WeatherFxIntegration::RainCutoffHour = infinity; // somebody has chosen it
    if (WeatherBridge::ChangeWeather(sky, true)) {
        sky::SkyWeatherSystem::Active->SnapToCurrentWeather(); // the ground, too
    }
    PublishWeather(sky);
    ShowRain();
}

void RideWeather::TileReady(world::RoadSetData& /*roads*/, world::AssignedTerrainInfo& info) {
    if (_weatherDirector) {
        const auto& route = GetRide().route->GetFullRoute();
        const auto found =
            std::ranges::find(route, info.generatedTerrainID, &world::TerrainGenData::generatedTerrainID);
        _weatherDirector->ReportTileLoaded(found != route.end() ? static_cast<int>(found - route.begin()) : -1);
    }
}

void RideWeather::ReportWeatherTileEntered() {
    const int tile = GetRide().checkPoints->GetTerrainIDIndex();
    if (tile > _weatherTileIndex) {
        _weatherTileIndex = tile;
        _weatherDirector->ReportTileEntered(tile);
    }
}

// What holds the clock holds the weather, too.
bool RideWeather::IsUnderWay() const {
    const GameState state = GetRide().GetState();
    return !GetRide().clock->IsHeld() && (state == GameState::Playing || state == GameState::NavigateToFuelStation ||
                                          state == GameState::NavigateToRestStop);
}

void RideWeather::Tick() {
    if (!_weatherRideStarted || GetRide().GetPhase() < BootPhase::AwaitingIgnition) {
        return;
    }
    if (_weatherDirector && _weatherDirector->IsDriving()) {
        _weatherDirector->SetPaused(!IsUnderWay());
        ReportWeatherTileEntered();
    }
    ShowRain();
    ShowTowns();
}

// --- A ride that was left ---

void RideWeather::Keep(CheckPointSaveDataItem& left) const {
    const sky::TimelinePlayer* player = _weatherDirector ? _weatherDirector->GetPlayer() : nullptr;
    left.soFar.weatherSeconds = player ? player->GetRideSeconds() : -1.0f;
}

void RideWeather::Resume(const CheckPointSaveDataItem& left) {
    if (left.soFar.weatherSeconds > 0.0f && _weatherDirector && _weatherDirector->IsDriving()) {
        const sky::WeatherTimeline timeline = _weatherDirector->GetPlayer()->GetTimeline();
        _weatherDirector->BeginRide(_planned, timeline, left.soFar.weatherSeconds);
        PublishWeather(_weatherDirector->GetPlayer()->GetCurrent().weather);
    }
}

// --- What it shows ---

void RideWeather::ShowRain() {
    const Ref<VehicleController> bus = GetRide().bus->GetVehicleController();
    const Ref<sky::SkyWeatherSystem> sky = sky::SkyWeatherSystem::Active;
    if (!_rain && sky && sky->effects.GetAmount() > 0.0f) {
        _rain = &weather::Rain::Add(GetObject());
    }
    if (_rain && bus) {
        _rain->KeepDry(bus->GetObject(), GetRide().bus->bounds);
    }
}

// At night their lamps light the haze over both ends of the way.
void RideWeather::ShowTowns() const {
    constexpr float above = 2500.0f; // metres; so near, it stands overhead
    const Ref<Camera> camera = Camera::GetMain();
    const RideRoute::Route& route = GetRide().route->GetFullRoute();
    if (!camera || route.empty() || !weather::EnvironmentDirector::IsNight()) {
        return;
    }
    std::vector<Vector4> lights;
    for (const world::TerrainGenData* const town : {&route.front(), &route.back()}) {
        const Vector3 way = town->position.GetOrigin() - camera->GetObject().GetPosition();
        const float distance = std::max(Flat(way).Length(), 1.0f);
        const float near = above / (above + distance);
        lights.push_back({way.x / distance, way.z / distance, 0.55f + 0.8f * near, Lerp(16.0f, 3.0f, near)});
    }
    ShaderGlobals::Get().SetVectors("_TownLight", std::move(lights));
}

} // namespace gameflow
