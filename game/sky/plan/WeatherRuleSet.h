#pragma once
// WeatherRuleSet: how weather may move: what follows what, at which hours, and how long it stays. That of the game is
// "Sky/Rules". It heads for anchors; other weathers lie on the way to them.

#include "game/sky/WeatherType.h"

namespace sky {

struct HourWindow {
    float fromHour = 0.0f;
    float toHour = 0.0f; // no longer in it; below `fromHour` it lies behind midnight
    RECORD(HourWindow, fromHour, toHour)

    bool Contains(float hour) const;
};

// A side step, taken by chance.
struct WeatherDetour {
    engine::Ref<WeatherType> to;
    float chance = 0.0f;
    RECORD(WeatherDetour, to, chance)
};

struct WeatherRule {
    engine::Ref<WeatherType> weather = {};
    bool anchor = false;
    float anchorWeight = 1.0f; // against other anchors
    bool canStartRide = false;
    engine::Ref<WeatherType> startFallback = {};                 // begins a ride in its place
    engine::Vector2 holdSeconds{60, 90};                         // at least, at most
    float transitionSeconds = -1.0f;                             // below 0 as the weather has it
    std::vector<HourWindow> enterWindows = {};                   // empty is always
    std::vector<engine::Ref<WeatherType>> windowWaivedFrom = {}; // after these it may begin at any hour
    std::vector<engine::Ref<WeatherType>> next = {};
    std::vector<WeatherDetour> detours = {};
    RECORD(WeatherRule, weather, anchor, anchorWeight, canStartRide, startFallback, holdSeconds, transitionSeconds,
           enterWindows, windowWaivedFrom, next, detours)
};

class WeatherRuleSet : public engine::DataAsset {
    DATA_ASSET(WeatherRuleSet, DataAsset)

public:
    using Weather = engine::Ref<WeatherType>;
    using Path = std::vector<Weather>;

    std::vector<WeatherRule> rules;
    Weather defaultStart;
    FIELDS(rules, defaultStart)

    const WeatherRule* Find(const Weather& weather) const;
    bool Contains(const Weather& weather) const { return Find(weather) != nullptr; }
    bool CanStartRide(const Weather& weather) const;
    // In which weather a ride begins that asks for this one.
    Weather ResolveStart(const Weather& requested) const;

    bool CanEnter(const Weather& to, const Weather& from, float hour) const;
    bool IsDirectStep(const Weather& from, const Weather& to) const;
    bool IsDetourStep(const Weather& from, const Weather& to) const;
    bool IsLegalStep(const Weather& from, const Weather& to) const {
        return IsDirectStep(from, to) || IsDetourStep(from, to);
    }
    // The shortest way without detours, with both ends. False when there is none at that hour.
    bool FindPath(const Weather& from, const Weather& to, float hour, Path& path) const;
    int CountSteps(const Weather& from, const Weather& to, float hour) const; // -1 without a way
    // Its own seconds, or else those of the weather. 0 for none.
    float GetTransitionInto(const Weather& weather) const;

    // What is wrong with it; empty for a sound one.
    std::vector<std::string> Validate() const;

protected:
    void WhenLoaded() override; // warns of each

private:
    void CheckRule(std::size_t index, std::vector<std::string>& problems) const;
    bool CanEverReach(const Weather& from, const Weather& to) const;
};

} // namespace sky
