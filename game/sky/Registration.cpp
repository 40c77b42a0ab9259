/*
 * Hooks the sky into the program through a list of steps: statics are reset, a clear weather is
 * offered for lost ones, console commands are added and the sky pictures get their turn. Each
 * command looks up the active sky anew, as there may be none. Wrong input mostly ends in
 * invalid_argument, an empty answer means that it worked, and other text is the answer itself.
 */
#include "game/foundation/Registration.h"

#include "engine/assets/Resources.h"
#include "engine/assets/StandIns.h"
#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/ReadNumber.h"
#include "engine/maths/Maths.h"
#include "game/sky/PlainSky.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherBridge.h"
#include "game/sky/clouds/ContrailModule.h"
#include "game/sky/clouds/SkyPictures.h"
#include "game/sky/plan/WeatherDirector.h"
#include "game/sky/plan/WeatherRuleRunner.h"

#include <stdexcept>

namespace sky {

static std::string Describe(const std::vector<std::string>& /*arguments*/) {
    SkyWeatherSystem* system = SkyWeatherSystem::Active.Get();
    if (!system) {
        return "there is no sky here";
    }
    const WeatherState& state = system->weather.GetState();
    const engine::Ref<WeatherType> weather = system->weather.GetCurrent();
    return engine::Format(
        "{0:00}:{1:00}, sun at {2:0.0} degrees, {3} ({4:0.00} there), rain {5:0.00}, ground wet {6:0.00}, "
        "quality {7}, {8} values sent",
        system->time.GetHourOfDay(), system->time.GetMinute(), system->time.GetSunAltitude(),
        weather ? weather->GetWeatherName() : "no weather", system->weather.GetBlend(), state.rain, state.wetness,
        system->quality.GetCurrentTierIndex(), system->GetLastPublishedPropertyCount());
}

static std::string ChangeWeather(const std::vector<std::string>& arguments) {
    std::string name;
    // A name of two words may arrive as two arguments: "Heavy" and "Rain" become "Heavy Rain"
    // again.
    for (const std::string& word : arguments) {
        name += (name.empty() ? "" : " ") + word;
    }
    if (!WeatherBridge::ChangeWeather(name, false)) {
        throw std::invalid_argument("needs a sky, and the name of a weather in content/Sky/Weather.");
    }
    return "";
}

// From now on nobody plans the weather: it moves by the rules of rides, or as is usual in a season.
static std::string FreeWeather(const std::vector<std::string>& arguments) {
    SkyWeatherSystem* system = SkyWeatherSystem::Active.Get();
    const auto season = arguments.size() == 1 ? engine::FromText<WeatherSeason>(arguments[0]) : std::nullopt;
    // No argument is fine and means the rules; a misspelt season or a second word is refused here,
    // before anything has changed.
    if (!system || (!season && !arguments.empty())) {
        throw std::invalid_argument("needs a sky, and Spring, Summer, Autumn, Winter or nothing.");
    }
    // Both the director and the runner end their ride before either way below starts, so neither
    // goes on from an old one.
    if (const auto director = system->GetModule<WeatherDirector>()) {
        director->EndRide(false);
    }
    const auto found = system->GetModule<WeatherRuleRunner>();
    WeatherRuleRunner& runner = found ? *found : system->GetObject().AddComponent<WeatherRuleRunner>();
    runner.EndRide();
    // A season switches the schedule on and returns early; without one the schedule is off and the
    // runner takes over with its rules.
    system->weather.useSchedule = season.has_value();
    if (season) {
        system->weather.schedule = engine::Resources::Load<WeatherSchedule>("Sky/Schedule");
        // A season becomes its middle month, which also moves the sky's calendar.
        system->time.month = WeatherSchedule::GetMiddleMonth(*season);
        return "";
    }
    runner.ruleSet = engine::Resources::Load<WeatherRuleSet>("Sky/Rules");
    runner.logSteps = true;
    const engine::Ref<WeatherType> now = system->weather.GetCurrent();
    // The weather of this moment decides: if the rules contain it the runner continues, else it
    // begins a ride with that weather.
    if (runner.ruleSet->Contains(now)) {
        runner.ContinueFrom(0, 1.0f);
    } else {
        runner.BeginRide(now, 0);
    }
    return "";
}

static std::string SendAircraft(const std::vector<std::string>& /*arguments*/) {
    SkyWeatherSystem* system = SkyWeatherSystem::Active.Get();
    const auto trails = system ? system->GetModule<ContrailModule>() : nullptr;
    if (trails) {
        // The limit is raised before SpawnNow is asked, and stays raised after the command.
        trails->maxAircraft = ContrailModule::MaxTrails;
    }
    return trails && trails->SpawnNow(true) ? "" : "there is no sky, or it is full of them";
}

static std::string ChangeHour(const std::vector<std::string>& arguments) {
    SkyWeatherSystem* system = SkyWeatherSystem::Active.Get();
    if (!system || arguments.size() != 1) {
        throw std::invalid_argument("needs a sky, and an hour from 0 to 24.");
    }
    // 30 becomes 24 and -2 becomes 0 instead of being refused.
    system->time.SetTimeOfDay(engine::Clamp(engine::ReadNumber<float>(arguments, 0), 0.0f, 24.0f));
    return "";
}

static std::string LetStrike(const std::vector<std::string>& arguments) {
    SkyWeatherSystem* system = SkyWeatherSystem::Active.Get();
    if (!system) {
        throw std::invalid_argument("needs a sky.");
    }
    // Without an argument the number is 1, the top of the range in the help text; a larger one
    // isn't cut here.
    system->effects.lightning.Strike(engine::ReadNumber<float>(arguments, 0, 1.0f));
    return "";
}

// Until the game ends, for the quality that is chosen now.
static std::string ChangeClouds(const std::vector<std::string>& arguments) {
    SkyWeatherSystem* system = SkyWeatherSystem::Active.Get();
    const auto mode = arguments.size() == 1 ? engine::FromText<CloudMode>(arguments[0]) : std::nullopt;
    const engine::Ref<QualityTier> tier = system ? system->quality.GetCurrent() : nullptr;
    if (!tier || !mode) {
        throw std::invalid_argument("needs a sky, and Off, Layer2D, Volumetric or Journey.");
    }
    // Written into the tier object itself, so it still holds when that tier comes up again. Only
    // the sky driver is told: OnTierChanged isn't raised and the other drivers hear nothing.
    tier->cloudMode = *mode;
    system->sky.OnQualityTierApplied(*tier, system->quality.GetCurrentTierIndex());
    return "";
}

static void AddConsoleCommands() {
    engine::Console::Add("sky.strike", "[0..1]: lets lightning strike ahead", LetStrike);
    engine::Console::Add("sky.clouds", "Off|Layer2D|Volumetric|Journey: how clouds are drawn", ChangeClouds);
    engine::Console::Add("sky.free", "[SEASON]: lets weather move unplanned, by its rules or as is usual in a season",
                         FreeWeather);
    engine::Console::Add("sky.contrail", "lets one more aircraft cross the sky", SendAircraft);
    engine::Console::Add("sky.show", "says how sky and weather are", Describe);
    engine::Console::Add("sky.hour", "HOUR: lets it be that hour, as in 'sky.hour 17.5'", ChangeHour);
    engine::Console::Add("sky.weather", "NAME: lets the weather turn, as in 'sky.weather Heavy Rain'", ChangeWeather);
}

static void ResetStatics() {
    SkyWeatherEvents::ResetStatics();
    ShaderGlobals::ResetStatics();
    WeatherBridge::ResetStatics();
}

// A weather that is lost is a clear sky, and all the others come as they did.
static void RegisterPlainWeather() {
    // The lambda puts off making the weather until somebody needs it, and GetPlainWeather returns
    // the same object each time.
    engine::StandIns::Register("Sky/Weather", []() -> engine::Object& { return GetPlainWeather(); });
}

// A const at namespace scope is private to its file unless it is extern, so the word must stay for
// other files to reach it.
extern const foundation::Registration registration = {.atRegistration = {STEP(ResetStatics), STEP(RegisterPlainWeather),
                                                                         STEP(AddConsoleCommands),
                                                                         STEP(SkyPictures::ShowInAllPictures)}};

} // namespace sky
