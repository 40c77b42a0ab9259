#pragma once
// WeatherPlanner: lays out the weather of a ride. It draws the sequence of its rules several times, until there are
// about as many changes as suit a ride of that length.

#include "game/sky/plan/WeatherRuleSet.h"
#include "game/sky/plan/WeatherTimeline.h"

#include <optional>

namespace sky {

class WeatherPlanner {
public:
    // Without a profile as its defaults say, but with as many changes as come.
    WeatherPlanner(engine::Ref<WeatherRuleSet> rules, engine::Ref<WeatherPlanProfile> profile)
        : _rules(std::move(rules)), _profile(std::move(profile)) {}

    // Empty without rules.
    WeatherTimeline Plan(const RideInput& ride) const;
    // All of them at one scale of their times.
    WeatherTimeline PlanAtScale(const RideInput& ride, float seconds, float holdScale) const;
    // Goes on from a moment of `played` and heads for `target`. Its first step is the current weather. None when no way
    // leads there.
    std::optional<WeatherTimeline> PlanRemainder(const RideInput& ride, const WeatherTimeline& played,
                                                 float fromSeconds, const engine::Ref<WeatherType>& current,
                                                 const engine::Ref<WeatherType>& target, std::uint32_t seed) const;

private:
    void Walk(const RideInput& ride, class WeatherSequencer& sequencer, float fromSeconds,
              WeatherTimeline& timeline) const;
    void AddStep(const RideInput& ride, const engine::Ref<WeatherType>& weather, float seconds, float transition,
                 WeatherTimeline& timeline) const;
    float SnapToTile(const RideInput& ride, float seconds, float speed) const;

    engine::Ref<WeatherRuleSet> _rules;
    engine::Ref<WeatherPlanProfile> _profile;
};

} // namespace sky
