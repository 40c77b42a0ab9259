/*
 * Lets the console change the ride that is under way. Each command becomes a small function over
 * its words, and AddRideCommands binds them to their names. Most look up the GameManager when
 * called, so they act on whichever ride runs then, and reach one of its systems to change it in
 * place. Bad or untimely input is mostly refused with an exception whose text says what is needed;
 * an empty answer means it is done.
 */
#include "game/devtools/route/RideCommands.h"

#include "engine/core/Console.h"
#include "engine/core/ReadNumber.h"
#include "engine/core/Text.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/facilities/driver/PlayerParameter.h"
#include "game/facilities/stops/StopPoint.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/DriverSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideDriver.h"
#include "game/gameflow/ride/RideWeather.h"
#include "game/gameflow/ride/WashSystem.h"
#include "game/sky/WeatherBridge.h"
#include "game/weather/EnvironmentWeatherData.h"

#include <stdexcept>

using namespace engine;
using gameflow::GameManager;
using gameflow::RideDriver;

namespace devtools {

namespace {

// Exactly one word is taken: none or two are refused before a number is read.
std::string SetHour(const std::vector<std::string>& arguments) {
    if (arguments.size() != 1) {
        throw std::invalid_argument("needs an hour, 0 to 24.");
    }
    sky::WeatherBridge::SetTimeOfDay(ReadNumber<float>(arguments, 0));
    return "";
}

// All words are joined with blanks first, so a name such as Heavy Rain needs no quotes.
std::string SetWeather(const std::vector<std::string>& arguments) {
    const Ref<sky::WeatherType> sky = weather::EnvironmentWeatherData::FindSky(Join(arguments, " "));
    const Ref<GameManager> ride = GameManager::GetInstance();
    if (!ride || !sky) {
        throw std::invalid_argument("needs a ride, and the name of a weather in content/Sky/Weather.");
    }
    ride->weather->SetWeather(sky);
    return "";
}

// With a name it first asks for that weather and goes on to the plan only if the request was taken
// up. Without words it changes nothing and just describes the plan.
std::string ShowWeatherPlan(const std::vector<std::string>& arguments) {
    const Ref<GameManager> ride = GameManager::GetInstance();
    if (!arguments.empty() && ride &&
        !ride->weather->AskFor(weather::EnvironmentWeatherData::FindSky(Join(arguments, " ")))) {
        return "no weather leads there now";
    }
    return ride ? ride->weather->Describe() : "there is no ride here";
}

// The share is clamped before it is multiplied: with a capacity of 300, a share of 0.5 gives 150
// and a share of 7 gives 300.
std::string SetFuel(const std::vector<std::string>& arguments) {
    FuelTank& tank = *RideDriver::GetBus().GetComponent<FuelTank>();
    tank.amount = tank.capacity * Clamp01(ReadNumber<float>(arguments, 0));
    return "";
}

// The order of the words matters: "ride.needs 0.2 1" sets Hungry to 0.2 and Sleep to 1.
std::string SetNeeds(const std::vector<std::string>& arguments) {
    facilities::PlayerParameter& needs = *GameManager::GetInstance()->driver->needs;
    needs.SetAmount(facilities::PlayerParameterType::Hungry, ReadNumber<float>(arguments, 0));
    needs.SetAmount(facilities::PlayerParameterType::Sleep, ReadNumber<float>(arguments, 1));
    needs.GetObject().SetActive(true); // also on a first ride
    return "";
}

std::string GoToWash(const std::vector<std::string>& /*arguments*/) {
    const Ref<GameManager> ride = GameManager::GetInstance();
    if (!ride || !ride->wash->DebugArriveAtNearestWashBay()) {
        throw std::invalid_argument("needs a ride with a fuel station near it.");
    }
    return "";
}

// The parking box of the next stand comes to the bus, which so has arrived.
std::string ArriveHere(const std::vector<std::string>& /*arguments*/) {
    constexpr float standing = 1.0f; // m/s
    const Ref<GameManager> ride = GameManager::GetInstance();
    // The ride is tested first, then its bus, as the speed can be read only when both are there. A
    // bus at up to 1 m/s still counts as standing.
    if (!ride || !ride->bus->TruckTransform || ride->bus->GetVehicleController()->GetSpeed() > standing) {
        throw std::invalid_argument("needs a ride whose bus stands.");
    }
    // A destination that is under way but has no spawn node yet has no stand to bring here, so the
    // marker stays where it is.
    if (ride->destination->IsUnderWay() && !ride->destination->DestinationSpawnNode) {
        throw std::invalid_argument("The last stand isn't there yet: \"ride.visit Tile 4\" brings the bus nearer.");
    }
    const SceneObject& bus = *ride->bus->TruckTransform;
    // The marker takes position and rotation together, so the box lies around the bus and points
    // the same way. The bus itself isn't moved.
    ride->destination->_busStopPointMarker->GetObject().SetPose(bus.GetPosition(), bus.GetRotation());
    return "";
}

} // namespace

void AddRideCommands() {
    Console::Add("ride.drive", "[off]: the bus of the ride drives by itself, or no longer", [](const auto& words) {
        // The wheel is taken even for "off", because the driver that gives it back is what this
        // call returns.
        RideDriver& driver = RideDriver::TakeWheel();
        if (!words.empty() && words.front() == "off") {
            driver.GiveBack();
        }
        return std::string();
    });
    Console::Add("ride.hour", "HOUR: lets it be that hour, 0 to 24", SetHour);
    Console::Add("ride.weather", "NAME: lets it be that weather at once, as in 'ride.weather Heavy Rain'", SetWeather);
    Console::Add("sky.plan", "[NAME]: says which weather comes when on this ride; asks for one, as in 'sky.plan Rain'",
                 ShowWeatherPlan);
    Console::Add("ride.fuel", "SHARE: how full the tank of the ride's bus is, 0 to 1", SetFuel);
    Console::Add("ride.needs", "FOOD SLEEP: how full and how rested the driver is, 0 to 1", SetNeeds);
    Console::Add("ride.arrive", "the parking box of the next stand comes to the bus", ArriveHere);
    Console::Add("ride.wash", "puts the bus into the nearest wash bay", GoToWash);
}

} // namespace devtools
