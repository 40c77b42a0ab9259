#pragma once
// WeatherDirector: plays the planned weather of a ride on the sky.
//
//   director->BeginRide(ride, WeatherPlanner(director->ruleSet, director->planProfile).Plan(ride));

#include "engine/core/Event.h"
#include "game/sky/SkyWeatherModule.h"
#include "game/sky/plan/TimelinePlayer.h"
#include "game/sky/plan/WeatherRuleSet.h"

namespace sky {

class WeatherDirector : public SkyWeatherModule {
    COMPONENT(WeatherDirector, SkyWeatherModule)

public:
    using Weather = engine::Ref<WeatherType>;

    engine::Ref<WeatherRuleSet> ruleSet;
    engine::Ref<WeatherPlanProfile> planProfile;
    TimelinePlayerSettings playing;
    bool handOverToRunner = true; // when the plan has ended, a WeatherRuleRunner of the same sky goes on
    bool logSteps = false;
    FIELDS(ruleSet, planProfile, playing, handOverToRunner, logSteps)

    engine::Event<Weather, const WeatherStep&> Stepped; // from which weather, to which step
    engine::Event<const WeatherStep&> ChangeAhead;      // the tile has been loaded on which the next change comes
    engine::Event<> RideFinished;

    // In the weather of that moment, at once. False without any step, or without a sky.
    bool BeginRide(const RideInput& ride, WeatherTimeline timeline, float startSeconds = 0.0f);
    void EndRide() { EndRide(handOverToRunner); }
    void EndRide(bool handsOver);
    // Plans anew what is still to come. False when no way leads to that weather; GetLastRefusal tells why.
    bool RequestWeather(const Weather& target);

    void ReportDistance(float meters);
    void ReportTileEntered(int tileIndex);
    void ReportTileLoaded(int tileIndex);

    bool IsDriving() const { return _player.has_value(); }
    bool IsPaused() const { return _player && _player->isPaused; }
    void SetPaused(bool isPaused);
    const TimelinePlayer* GetPlayer() const { return _player ? &*_player : nullptr; } // none between rides
    const std::string& GetLastRefusal() const { return _lastRefusal; }

private:
    void OnModuleStart() override;
    void OnModuleTick(float deltaTime) override;
    bool Refuse(const Weather& target, const std::string& reason);

    RideInput _ride;
    std::optional<TimelinePlayer> _player;
    std::size_t _announcedStep = 0; // the last one of ChangeAhead; 0 is none
    std::string _lastRefusal;
};

} // namespace sky
