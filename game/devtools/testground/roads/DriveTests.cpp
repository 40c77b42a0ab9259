// Pages for what stands beside the road and what a bus is fitted with, tried out from behind its wheel.

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/vehicle/VehicleLights.h"
#include "game/devtools/testground/TestGround.h"
#include "game/devtools/testground/TesterPanel.h"
#include "game/devtools/testground/roads/GPSNavigationHelper.h"
#include "game/devtools/testground/roads/LineTesters.h"
#include "game/devtools/testground/roads/TestVehicleController.h"
#include "game/facilities/depots/OpenCloseGate.h"
#include "game/facilities/toll/TollController.h"
#include "game/facilities/weighing/WeightCheckMenu.h"
#include "game/facilities/weighing/WeightTollController.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/sky/WeatherBridge.h"
#include "game/traffic/gps/GPSController.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/WiperController.h"
#include "game/vehicle/input/CustomMobileVehicleInputProvider.h"
#include "game/weather/EnvironmentDirector.h"
#include "game/weather/EnvironmentWeatherData.h"
#include "game/weather/WeatherGenerator.h"
#include "game/weatherfx/lab/RainEffects.h"
#include "game/world/ids/ZelIdShims.h"
#include "game/world/map/RouteInfo.h"
#include "game/world/roads/RoadBlocksController.h"
#include "game/world/tiles/dressing/CityBoards.h"
#include "game/world/tiles/markers/TileBoard.h"

#include <array>
#include <map>

using namespace engine;
using foundation::GameDebug;
using sky::WeatherBridge;
using vehicle::HUDController;

namespace devtools {

namespace {

using Drive = Ref<TestVehicleController>;

// The result is dereferenced at once, so the name must belong to an object that is in the scene at
// the time of the call.
SceneObject& GetTile(const char* name) { return *Scenes::FindObject(name); }

// Nothing is done with the bus afterwards, so there is no need to wait for what Begin returns.
void CameraTester(SceneObject&) { TestVehicleController::Begin("highway", 200); }

// --- Places beside the road ---

void RestStopTest(SceneObject&) { TestVehicleController::Begin("rest", 380); }

// Waits for the bus, then gives each toll controller of the tile the vehicle to deal with and the
// menu to ask through. The visit comes last, when the plazas already know the bus.
class TollTest : public Component {
    COMPONENT(TollTest, Component)

private:
    Routine WhenStarted() {
        const Drive drive = co_await TestVehicleController::Begin("toll-road", 300);
        const auto plazas = GetTile("toll-road").GetComponent<facilities::TollReference>();
        // The reference is initialised before its controllers are asked for; keep that order.
        plazas->Initialize();
        for (const Ref<facilities::TollController>& plaza : plazas->GetTollControllers()) {
            plaza->Initialize(&drive->vehicleController->GetObject(), drive->tollMenu);
        }
        RunCommand("ride.visit Toll 8");
    }
};

COMPONENT_CODE(TollTest)

class WeightTollTesting : public Component {
    // The weighbridges belong to the drive, not to the tile, so they are told which tile and which
    // vehicle to work with. That happens before the bus is sent to one.
    COMPONENT(WeightTollTesting, Component)

private:
    Routine WhenStarted() {
        const Drive drive = co_await TestVehicleController::Begin("toll-road", 700);
        drive->weighbridges->Initialize(GetTile("toll-road"), drive->vehicleController);
        RunCommand("ride.visit Weighbridge");
    }
};

COMPONENT_CODE(WeightTollTesting)

class WeightTollMenuTester : public Component {
    // Opens the menu directly with a weight from the field, so no weighing takes place. Another
    // weight can be set in truckWeight without a change to the routine.
    COMPONENT(WeightTollMenuTester, Component)

public:
    float truckWeight = 6500.0f; // kg, more than is permitted
    FIELDS(truckWeight)

private:
    Routine WhenStarted() {
        const Drive drive = co_await TestVehicleController::Begin("highway", 200);
        drive->weighbridges->SetEnabled(false); // it would close the paper, as no bus stands on one
        drive->weighbridges->weightTollMenu->Initialize(truckWeight);
    }
};

COMPONENT_CODE(WeightTollMenuTester)

class OpenCloseGateTester : public Component {
    // The gate controller sits on the tile and is given the object of the bus to work with. This
    // is done before the visit, so that the gate knows the bus by the time it comes to the depot.
    COMPONENT(OpenCloseGateTester, Component)

private:
    Routine WhenStarted() {
        const Drive drive = co_await TestVehicleController::Begin("town", 100);
        GetTile("town").GetComponent<facilities::OpenCloseGateController>()->Init(
            &drive->vehicleController->GetObject());
        RunCommand("ride.visit Depot 36");
    }
};

COMPONENT_CODE(OpenCloseGateTester)

// --- Roads ---

// Only the road to the south stays open.
class RoadBlocksTester : public Component {
    // The list names the directions to keep, not those to close: with Bottom alone in it, the
    // other directions are blocked. The tile is all that is needed here, so the drive that Begin
    // returns is dropped.
    COMPONENT(RoadBlocksTester, Component)

private:
    Routine WhenStarted() {
        co_await TestVehicleController::Begin("city", 965);
        GetTile("city").GetComponent<world::RoadBlocksController>()->BlockDirectionsOtherThan(
            std::array{world::TerrainMergeDirection::Bottom});
    }
};

COMPONENT_CODE(RoadBlocksTester)

// The boards before a town name what lies around Salem.
class RoadDirectionsBoardTester : public Component {
    // Asks a map of places for the cities near currentTerrainID, up to maxDepth, and writes their
    // names on the boards of the tile. The tree behind the answer goes to the log, to compare with
    // what the boards show.
    COMPONENT(RoadDirectionsBoardTester, Component)

public:
    world::TerrainID currentTerrainID = world::TerrainID::Salem;
    int maxDepth = 2; // places on the map
    FIELDS(currentTerrainID, maxDepth)

private:
    Routine WhenStarted() {
        co_await TestVehicleController::Begin("town", 100);
        // The page works on its own instance of the map template, which is initialised before it
        // is asked for nearby cities.
        auto& map = *Instantiate(*Resources::LoadTemplate("World/Map Places")).GetComponent<world::RouteInfo>();
        map.Init();
        const world::RouteInfo::Nearby nearby = map.GetNearbyCitiesFor(currentTerrainID, maxDepth);
        GameDebug::Log(Format("adjcities path root child count : {0}", nearby->tree.children.size()));
        nearby->tree.PrintTree(nearby->tree, 2);
        // Cities are dealt out in turn and start over when there are more boards than cities: with
        // 3 cities, 5 boards get 0, 1, 2, 0, 1. The list must hold at least one city, as its size
        // is the divisor.
        std::size_t next = 0;
        for (const auto& board : GetTile("town").GetComponentsInChildren<world::TileBoard>()) {
            NameBoard(*board, nearby->cities[next++ % nearby->cities.size()].terrainItem->terrainID);
        }
    }

    static void NameBoard(const world::TileBoard& board, const std::string& place) {
        // The place arrives as a text id, is turned into a TerrainID, and its number is then taken
        // as a CityID. This relies on both enums giving a city the same number.
        const auto city = static_cast<world::CityID>(world::ZelIdShims::ToTerrainID(place));
        for (const Ref<MeshRenderer>& face : board.GetObject().GetComponents<MeshRenderer>()) {
            // Replaces the whole list of materials of the renderer with this single one, whatever
            // it had before.
            face->materials = {world::GetCityBoards(city, world::StateID::Tamil_Nadu)};
        }
    }
};

COMPONENT_CODE(RoadDirectionsBoardTester)

// Out of a city by a street that turns off at its signals.
class TestPathFindingAndGPSController : public Component {
    // Connects the navigation helper to the GPS of the bus and shows its latest word beside the
    // distance to go. The buttons change the destination, the route or the routing type while the
    // drive goes on.
    COMPONENT(TestPathFindingAndGPSController, Component)

private:
    Routine WhenStarted() {
        const Drive drive = co_await TestVehicleController::Begin("city", 200);
        auto& navigationHelper = GetObject().AddComponent<GPSNavigationHelper>();
        // The listener is added and the helper registered before the first destination is set, so
        // that no direction given for that route is missed.
        navigationHelper.OnNavigationHelp.Add(this, [this](NavigationDirection direction) { _next = direction; });
        drive->gps->RegisterGPSUpdateReciver(&navigationHelper);
        // Points are given in the tile's own coordinates and turned into world positions, so they
        // stay on its streets wherever the tile stands.
        const Vector3 east = GetTile("city").TransformPoint({450.0f, 0.0f, 0.0f});
        // Two points with the same x, 300 m apart along z, make a route that keeps straight on.
        const std::vector<Vector3> straightOn{GetTile("city").TransformPoint({-7.0f, 0.0f, 100.0f}),
                                              GetTile("city").TransformPoint({-7.0f, 0.0f, 400.0f})};
        const Ref<traffic::GPSController> gps = drive->gps;
        gps->SetDestination(east);
        TesterPanel& panel = TesterPanel::Add(GetObject());
        // The buttons are pressed after this routine has ended, so they capture copies of the GPS
        // reference and the points; references to its local variables would be left dangling.
        panel.AddButton("To the east", this, [=] { gps->SetDestination(east); });
        panel.AddButton("Straight on", this, [=] { gps->SetCustomRoute(straightOn); });
        panel.AddButton("To the next pump", this, [=] { gps->SetDestination(traffic::GPSMarkerType::PetrolBunk); });
        panel.AddButton("On foot", this, [=] { gps->SetRoutingType(traffic::WaypointType::Pedestrian); });
        panel.AddButton("By bus", this, [=] { gps->SetRoutingType(traffic::WaypointType::Vehicle); });
        // Captures the page itself for _next, and so reads the value that the listener stored
        // last. The distance is shown in whole metres.
        panel.Say(
            [this, drive] { return Format("{0:F0} m to go\nAt the signals: {1}", drive->gps->GetDistance(), _next); });
    }

    // Holds the last direction that was raised; None until the helper has spoken.
    NavigationDirection _next = NavigationDirection::None;
};

COMPONENT_CODE(TestPathFindingAndGPSController)

void ShowMapPlate(SceneObject& object) {
    // The component is pointed at the toll road's tile before the drive begins on that same tile.
    object.AddComponent<GPSBuildingPlaneTesting>().targetTransform = &GetTile("toll-road");
    TestVehicleController::Begin("toll-road", 430);
}

// --- What the bus has ---

class HeadLightTester : public Component {
    // The hour is set to 21:00 before the lamps are switched, so that their light shows against
    // the dark.
    COMPONENT(HeadLightTester, Component)

private:
    Routine WhenStarted() {
        const Drive drive = co_await TestVehicleController::Begin("highway", 200);
        WeatherBridge::SetTimeOfDay(21.0f);
        drive->vehicleController->GetComponent<VehicleLights>()->SwitchHeadLights();
    }
};

COMPONENT_CODE(HeadLightTester)

class IndicatorLightTester : public Component {
    // Needs no more than the lights component of the vehicle, which is there once the drive has
    // been awaited.
    COMPONENT(IndicatorLightTester, Component)

private:
    Routine WhenStarted() {
        const Drive drive = co_await TestVehicleController::Begin("highway", 200);
        drive->vehicleController->GetComponent<VehicleLights>()->SetIndicators(IndicatorState::Left);
    }
};

COMPONENT_CODE(IndicatorLightTester)

class WiperTester : public Component {
    // The wiper controller is found on the object of the HUD, not on that of the vehicle. The view
    // then changes to the interior, from where the wipers are to be watched.
    COMPONENT(WiperTester, Component)

private:
    Routine WhenStarted() {
        const Drive drive = co_await TestVehicleController::Begin("highway", 200);
        drive->hudController->GetComponent<vehicle::WiperController>()->SetIsWiperOn(true);
        RunCommand("camera.view Interior");
    }
};

COMPONENT_CODE(WiperTester)

// The wheel on the screen, or buttons in its place.
class SteeringAndButtonTest : public Component {
    // Each button pairs a kind of steering input with the control on the screen that belongs to
    // it, and Choose applies both together.
    COMPONENT(SteeringAndButtonTest, Component)

    using Provider = vehicle::CustomMobileVehicleInputProvider;

private:
    Routine WhenStarted() {
        const Drive drive = co_await TestVehicleController::Begin("highway", 200);
        // Kept in a field because the buttons capture the page alone and use the HUD long after
        // this routine has ended.
        _hud = drive->hudController;
        TesterPanel& panel = TesterPanel::Add(GetObject());
        panel.AddButton("Steering wheel", this,
                        [this] { Choose(Provider::HorizontalAxisType::SteeringWheel, *_hud->steeringGameobject); });
        panel.AddButton("Left and right", this,
                        [this] { Choose(Provider::HorizontalAxisType::Button, *_hud->rightLeftController); });
    }

    // The input provider sits on the same object as the HUD. A control that is shown without its
    // matching input type would not be the one that is read, so both are passed in one call.
    void Choose(Provider::HorizontalAxisType kind, SceneObject& control) {
        _hud->GetComponent<Provider>()->steeringInputType = kind;
        control.SetActive(true);
    }

    Ref<HUDController> _hud;
};

COMPONENT_CODE(SteeringAndButtonTest)

// --- Weather and hours ---

class RainEffectsTester : public Component {
    // Gathers the surfaces of the city tile through a reference, hands them to a manager, and lets
    // the buttons change the wetness and the sky together.
    COMPONENT(RainEffectsTester, Component)

    using Level = weatherfx::RainEffectID;

private:
    Routine WhenStarted() {
        co_await TestVehicleController::Begin("city", 500);
        SceneObject& tile = GetTile("city");
        auto& reference = tile.AddComponent<weatherfx::RainEffectsReference>();
        // The parents are set before Initialize, and the applicators are asked for after it, so
        // that they stem from this tile.
        reference._meshRenderersParents = {&tile};
        reference.Initialize();
        _rainEffectsManager = &GetObject().AddComponent<weatherfx::RainEffectsManager>();
        _rainEffectsManager->AddApplicators(reference.GetRainEffectsApplicators());
        TesterPanel& panel = TesterPanel::Add(GetObject());
        // The level and the weather name are separate scales: Light goes with the weather called
        // Rain, and NoRain with Clear.
        panel.AddButton("Heavy rain", this, [this] { UpdateEffects(Level::Heavy, "Heavy Rain"); });
        panel.AddButton("Light rain", this, [this] { UpdateEffects(Level::Light, "Rain"); });
        panel.AddButton("No rain", this, [this] { UpdateEffects(Level::NoRain, "Clear"); });
        panel.Say([this] {
            return Format("{0} surfaces: {1}", _rainEffectsManager->GetCount(), _rainEffectsManager->GetLevel());
        });
        // Starts in the heaviest of the three settings, so the effect is there before a button is
        // pressed.
        UpdateEffects(Level::Heavy, "Heavy Rain");
    }

    // One place for both changes, so that the surfaces and the weather do not drift apart. The
    // panel reports the manager's level, not the weather.
    void UpdateEffects(Level level, const char* weather) {
        _rainEffectsManager->SetRainEffects(level);
        WeatherBridge::ChangeWeather(weather, true);
    }

    Ref<weatherfx::RainEffectsManager> _rainEffectsManager;
};

COMPONENT_CODE(RainEffectsTester)

void StreetLightTester(SceneObject&) {
    // The hour is set before the drive is begun, so the city is dark from the start.
    WeatherBridge::SetTimeOfDay(21.0f);
    TestVehicleController::Begin("city", 500);
}

// A day takes a minute, and the lamps of the street follow it.
class DayNightCheckerTester : public Component {
    // Lets the clock run and logs each change between night and day, so that the log can be
    // compared with the lamps.
    COMPONENT(DayNightCheckerTester, Component)

private:
    Routine WhenStarted() {
        co_await TestVehicleController::Begin("city", 500);
        // The listener is added before the hour is set, so that a change caused by that jump is
        // logged too.
        weather::EnvironmentDirector::NightModeChanged.Add(this, &DayNightCheckerTester::OnTimeChanged);
        // Starting in the evening brings the change to night early. With 60 seconds to a day an
        // hour lasts 2.5 seconds, so midnight comes about 15 seconds after 18:00.
        WeatherBridge::SetTimeOfDay(18.0f);
        WeatherBridge::ConfigureTimeSimulation(true, 1.0f);
    }

    void OnTimeChanged(bool isNight) {
        GameDebug::Log(Format("[DayNightCheckerTester] Time of day changed to {0}", isNight ? "Night" : "Day"), this);
    }
};

COMPONENT_CODE(DayNightCheckerTester)

// How often a list of weathers brings which.
class WeatherSelectorTester : public Component {
    // Draws from the list many times, counts each kind, and shows the shares on the panel and in
    // the log. It begins no drive, as the draws need no bus.
    COMPONENT(WeatherSelectorTester, Component)

public:
    std::vector<weather::WeatherData> weatherDatas;
    int rolls = 1000;
    bool applyLastPickToEnvironment = true;
    FIELDS(weatherDatas, rolls, applyLastPickToEnvironment)

private:
    void WhenStarted() {
        if (weatherDatas.empty()) { // those of a place without its own
            weatherDatas = *Resources::Load<weather::AreaWeatherData>("Sky/Areas")->Find({});
        }
        // A count below 1, such as 0 or -5, is replaced by 1000. This ensures at least one draw
        // for the last pick and keeps the divisor of the shares above zero.
        rolls = rolls < 1 ? 1000 : rolls;
        auto& weatherSelector = GetObject().AddComponent<weather::WeatherSelector>();
        weatherSelector.Initialize(weatherDatas);
        // A kind enters the map with its first draw, so one that is never drawn has no line at
        // all, not one with 0%. The lines come in the order of the enum's values, not of
        // frequency.
        std::map<weather::WeatherType, int> counts;
        weather::WeatherType last{};
        for (int i = 0; i < rolls; ++i) {
            last = weatherSelector.SelectWeather();
            ++counts[last];
        }
        TesterPanel& panel = TesterPanel::Add(GetObject());
        for (const auto& [kind, count] : counts) {
            // The conversion to float keeps the fraction that a division of integers would lose:
            // 333 of 1000 gives 33.3%.
            const std::string share = Format("{0}: {1}/{2} ({3:F1}%)", ToText(kind), count, rolls,
                                             static_cast<float>(count) * 100.0f / static_cast<float>(rolls));
            GameDebug::Log("[WeatherSelectorTester] " + share);
            panel.AddText(share);
        }
        // The preset is that of the final draw, not of the most frequent kind, so it can differ
        // from one run to the next. Without a preset for it the weather stays as it is.
        const Ref<sky::WeatherType> preset = weather::EnvironmentWeatherData::Get().GetPreset(last);
        if (applyLastPickToEnvironment && preset) {
            WeatherBridge::ChangeWeather(preset, true);
        }
    }
};

COMPONENT_CODE(WeatherSelectorTester)

const TestPages pages = {
    {"test drive", TestBase::Tiles, "a bus with all that its driver has", &CameraTester},
    {"toll", TestBase::Tiles, "the toll is asked for before a closed boom", &AddTester<TollTest>},
    {"weighbridge", TestBase::Tiles, "a bus is weighed", &AddTester<WeightTollTesting>},
    {"overweight", TestBase::Tiles, "what is asked of a bus that is too heavy", &AddTester<WeightTollMenuTester>},
    {"depot gate", TestBase::Tiles, "it opens as the bus comes near", &AddTester<OpenCloseGateTester>},
    {"rest stop", TestBase::Tiles, "the way into its yard", &RestStopTest},
    {"road blocks", TestBase::Tiles, "a city with one open road", &AddTester<RoadBlocksTester>},
    {"boards", TestBase::Tiles, "which cities they name", &AddTester<RoadDirectionsBoardTester>},
    {"gps", TestBase::Tiles, "the way out of a city, and where it leads at signals",
     &AddTester<TestPathFindingAndGPSController>},
    {"map plate", TestBase::Tiles, "the ground of a toll plaza on the driver's map", &ShowMapPlate},
    {"head lights", TestBase::Tiles, "at night", &AddTester<HeadLightTester>},
    {"indicators", TestBase::Tiles, "to the left", &AddTester<IndicatorLightTester>},
    {"wipers", TestBase::Tiles, "seen from the driver's seat", &AddTester<WiperTester>},
    {"steering", TestBase::Tiles, "a wheel on the screen, or buttons", &AddTester<SteeringAndButtonTest>},
    {"rain", TestBase::Tiles, "what gets wet, and how heavily", &AddTester<RainEffectsTester>},
    {"street lights", TestBase::Tiles, "a city at night", &StreetLightTester},
    {"day and night", TestBase::Tiles, "a street through a day of one minute", &AddTester<DayNightCheckerTester>},
    {"weather draws", TestBase::Tiles, "how often a place has which weather", &AddTester<WeatherSelectorTester>},
};

} // namespace

} // namespace devtools
