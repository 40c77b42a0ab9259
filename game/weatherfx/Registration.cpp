/*
 * Registers the effects of the weather with the program: the steps to run at registration and
 * before the first scene, and console commands to try the effects out. Each command looks for what
 * it needs in the running scenes and returns its answer as text, empty when there is nothing to
 * tell. Arguments that make no sense are thrown as std::invalid_argument, while a missing director
 * or flock is merely answered.
 */
#include "game/foundation/Registration.h"

#include "engine/core/Console.h"
#include "engine/scene/Scene.h"
#include "engine/vehicle/VehicleController.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/weatherfx/lab/SkyLab.h"
#include "game/weatherfx/reflections/ScreenSpaceReflections.h"
#include "game/weatherfx/skylife/FestiveDressing.h"
#include "game/weatherfx/skylife/FireworksDirector.h"
#include "game/weatherfx/skylife/SkyBirds.h"
#include "game/weatherfx/spray/WheelSplashDriver.h"
#include "game/weatherfx/storm/WeatherAmbientAudio.h"
#include "game/weatherfx/wet/ShaderPaths.h"
#include "game/weatherfx/wet/WeatherManager.h"

#include <stdexcept>

namespace weatherfx {

static std::string ShowPuddles(const std::vector<std::string>& arguments) {
    const auto manager = engine::Scenes::FindFirst<WeatherManager>();
    const auto style = arguments.size() == 1 ? engine::FromText<PuddleStyle>(arguments[0]) : std::nullopt;
    // One message serves a missing ride, a wrong number of arguments and an unknown pattern, as
    // nothing is changed in any of these cases.
    if (!manager || !style) {
        throw std::invalid_argument("needs a ride, and the name of a pattern, as in 'wet.puddles Veins'.");
    }
    // Roads and terrain keep their styles apart; the command sets both to the same one.
    manager->roadPuddleStyle = manager->terrainPuddleStyle = *style;
    return "";
}

static std::string SwitchReflections(const std::vector<std::string>& /*arguments*/) {
    ScreenSpaceReflections::SetEnabled(!ScreenSpaceReflections::IsEnabled());
    // Asks for the state anew after switching, so the answer tells what holds now.
    return ScreenSpaceReflections::IsEnabled() ? "glass mirrors the picture" : "glass mirrors the sky";
}

static std::string SendFirework(const std::vector<std::string>& /*arguments*/) {
    const auto director = engine::Scenes::FindFirst<FireworksDirector>();
    // No director and no point both end up as an empty optional, which needs just one answer.
    const auto point = director ? director->TryPickPoint() : std::nullopt;
    if (!point) {
        return "there is no town in reach, or it is day";
    }
    director->Fire(*point);
    return "";
}

static std::string SendBirds(const std::vector<std::string>& /*arguments*/) {
    const auto birds = engine::Scenes::FindFirst<SkyBirds>();
    if (!birds) {
        return "no bird flies here";
    }
    birds->SpawnGroup();
    return "";
}

// Also for those that are on the road already.
static std::string SwitchSpray(const std::vector<std::string>& arguments) {
    if (arguments.size() != 1 || (arguments[0] != "on" && arguments[0] != "off")) {
        throw std::invalid_argument("takes 'on' or 'off'.");
    }
    // Set before Enable and Attach run, so that both already find the new value.
    VehicleWheelSplash::ShipInBuilds = arguments[0] == "on";
    WheelSplashDriver::Enable();
    // Two searches, because vehicles may be driven by either kind of controller. They run for
    // 'off' as well as for 'on'.
    for (const auto& vehicle : engine::Scenes::FindAll<engine::VehicleController>()) {
        WheelSplashDriver::Attach(&vehicle->GetObject());
    }
    for (const auto& vehicle : engine::Scenes::FindAll<ai_vehicles::PhysicsVehicleController>()) {
        WheelSplashDriver::Attach(&vehicle->GetObject());
    }
    return "";
}

static void AddConsoleCommands() {
    engine::Console::Add("sky.spray", "on|off: lets wheels throw up water on wet roads", SwitchSpray);
    engine::Console::Add("sky.firework", "lets a firework burst over the next town", SendFirework);
    engine::Console::Add("sky.birds", "lets a flock of birds come", SendBirds);
    engine::Console::Add("wet.glass", "lets glass mirror what is around it, or the sky alone", SwitchReflections);
    engine::Console::Add("wet.puddles", "PATTERN: shapes all puddles, as in 'wet.puddles HeavyFlood'", ShowPuddles);
}

// A const at namespace level is private to its source file unless it is declared extern, and then
// the registration couldn't be reached from elsewhere. The namespace keeps it apart from others of
// the same name. A new command belongs in AddConsoleCommands and needs no step of its own.
extern const foundation::Registration registration = {
    .atRegistration = {STEP(WeatherShaderPath::ResetStatics), STEP(AddConsoleCommands), STEP(SkyLab::RegisterScene),
                       STEP(FestiveDressing::ResetStatics), STEP(FireworksDirector::RegisterSounds),
                       STEP(WeatherAmbientAudio::RegisterSounds)},
    .beforeFirstScene = {STEP(RoadShaderPath::Init), STEP(FestiveDressing::ReadSwitch)},
};

} // namespace weatherfx
