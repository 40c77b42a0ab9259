/*
 * Writes the weather steps of a ride in two separate passes. Tell keeps the first step of the
 * planned timeline, rolls whether the sky changes, and lets Walk append the steps that lead there
 * and perhaps back. KeepDarkWeatherBeforeCutoff takes a finished timeline and builds its steps
 * anew, so that dark ones give way to clear in the afternoon. Both passes add steps in order of
 * time and read the clock from the ride.
 */
#include "game/weather/RideWeatherStory.h"

#include "game/weather/EnvironmentWeatherData.h"

#include <cmath>
#include <optional>

namespace weather {

using engine::Ref;
using sky::WeatherStep;
using sky::WeatherTimeline;
using Preset = Ref<sky::WeatherType>;

// Takes the speed as even over the ride: of 10000 m in 1000 s, second 250 lies at 2500 m. Without
// a duration it stays at 0 rather than dividing by it.
static float GetMeters(const WeatherTimeline& timeline, float seconds) {
    return timeline.totalSeconds > 0.0f ? timeline.totalMeters * seconds / timeline.totalSeconds : 0.0f;
}

// --- A story ---

// Adds to a story what leads from one sky to another.
class RideWeatherStory::Walk {
public:
    Walk(const sky::RideInput& ride, const sky::WeatherRuleSet& rules, sky::WeatherRandom& random,
         WeatherTimeline& story)
        : _ride(ride), _rules(rules), _random(random), _story(story) {}

    // Returns when it arrives; nothing when it doesn't. One that may be partial stops on the way at the ride's end.
    std::optional<float> Go(const Preset& from, const Preset& to, float seconds, bool mayBePartial) {
        // A change has to begin before the last 30 seconds, or it is left out.
        constexpr float quietEnd = 30.0f;
        sky::WeatherRuleSet::Path path;
        // The path includes both ends, so one shorter than two has nothing to change to. It is
        // looked up once, for the hour at which the walk sets out.
        if (!_rules.FindPath(from, to, _ride.HourAt(seconds), path) || path.size() < 2) {
            return std::nullopt;
        }
        // times[i] is when path[i + 1] begins. The first change comes at once, and each weather
        // between the ends is held for a rolled while: from 100 s, with holds of 40 and 60, the
        // changes come at 100, 140 and 200.
        std::vector<float> times{seconds};
        for (std::size_t i = 1; i + 1 < path.size(); ++i) {
            times.push_back(times.back() + RollHold(path[i]));
        }
        const float end = _story.totalSeconds - quietEnd;
        // Refused before anything is added, so a walk that must arrive leaves the story untouched
        // when it can't.
        if (!mayBePartial && times.back() >= end) {
            return std::nullopt;
        }
        for (std::size_t i = 0; i < times.size() && times[i] < end; ++i) {
            Add(path[i + 1], times[i]);
        }
        return times.back() < end ? std::optional(times.back()) : std::nullopt;
    }

private:
    float RollHold(const Preset& weather) {
        const engine::Vector2 hold = _rules.Find(weather)->holdSeconds;
        return _random.Range(hold.x, hold.y);
    }

    void Add(const Preset& weather, float seconds) {
        _story.steps.push_back({.weather = weather,
                                .atSeconds = seconds,
                                .atMeters = GetMeters(_story, seconds),
                                .predictedHour = _ride.HourAt(seconds),
                                .transitionSeconds = _rules.GetTransitionInto(weather),
                                .anchor = _rules.Find(weather)->anchor});
    }

    const sky::RideInput& _ride;
    const sky::WeatherRuleSet& _rules;
    sky::WeatherRandom& _random;
    WeatherTimeline& _story;
};

// Gives `planned` back unchanged when rules, duration or one of the three presets is missing.
// Otherwise the story has at least the starting step, and a walk that finds no way or no time
// leaves it at that.
WeatherTimeline RideWeatherStory::Tell(const sky::RideInput& ride, const WeatherTimeline& planned) const {
    constexpr float usualRain = 120.0f; // seconds
    const EnvironmentWeatherData& table = EnvironmentWeatherData::Get();
    const Preset start = planned.GetStartWeather();
    const Preset clear = table.GetPreset(WeatherType::Clear);
    const Preset rain = table.GetPreset(WeatherType::LightRain);
    if (!_rules || planned.totalSeconds <= 0.0f || !start || !clear || !rain) {
        return planned;
    }
    WeatherTimeline story{planned.seed, planned.totalSeconds, planned.totalMeters, 1.0f, {}};
    story.steps.push_back(planned.steps.front());
    // Nothing comes before the first sky, so it has nothing to fade from.
    story.steps.front().transitionSeconds = 0.0f;
    sky::WeatherRandom random((ride.seed * 0x9E3779B1u) ^ 0x5EEDu);
    Walk walk(ride, *_rules, random, story);
    // Drawn before the times and in a fixed order, which a repeatable story depends on. Another
    // draw put in here would change the stories of all seeds.
    const float chance = random.NextFloat();
    const auto pickTime = [&](float low, float high) { return planned.totalSeconds * random.Range(low, high); };

    const WeatherType kind = table.ToGameWeather(start);
    if (kind == WeatherType::LightRain || kind == WeatherType::HeavyRain || kind == WeatherType::Storm) {
        if (chance < _chances.clearWhenRain) {
            walk.Go(start, clear, pickTime(0.3f, 0.6f), false);
        }
        return story;
    }
    // Any start that is neither rain nor Clear uses the chance for cloudy skies.
    if (chance >= (kind == WeatherType::Clear ? _chances.rainWhenClear : _chances.rainWhenCloudy)) {
        return story;
    }
    if (const auto arrival = walk.Go(start, rain, pickTime(0.2f, 0.45f), false)) {
        const sky::WeatherRule* rule = _rules->Find(rain);
        const float shortest = rule ? rule->holdSeconds.x : usualRain;
        // The spell counts from the arrival of the rain. With the default shares a ride of 1000 s
        // rolls 200 to 350 s, but never less than the shortest hold of the rule.
        const float spell = std::max(shortest, pickTime(_chances.rainSpell.x, _chances.rainSpell.y));
        // May be partial: when the ride ends too soon, the sky gets only some of the way back, or
        // it goes on raining.
        walk.Go(rain, start, *arrival + spell, true);
    }
    return story;
}

// --- The afternoon ---

constexpr float cutoff = 14.0f; // hours

namespace {

// Builds the steps of a ride anew, without a dark one in any afternoon.
class AfternoonKeeper {
public:
    AfternoonKeeper(const sky::RideInput& ride, WeatherTimeline& timeline, Preset clear)
        : _ride(ride), _timeline(timeline), _clear(std::move(clear)) {}

    // A step with the same weather as the last one is dropped, so several dark steps in one
    // afternoon melt into a single clear one. The first step is always kept, and ClearUp relies on
    // finding it.
    void Keep(WeatherStep step) {
        if (EnvironmentWeatherData::Get().IsDark(step.weather) && _ride.HourAt(step.atSeconds) >= cutoff) {
            step.weather = _clear;
            step.anchor = true;
        }
        if (_timeline.steps.empty() || _timeline.steps.back().weather != step.weather) {
            _timeline.steps.push_back(step);
        }
    }

    // Clears up on each afternoon that begins between the two.
    void ClearUp(float fromSeconds, float toSeconds) {
        const float secondsPerHour = _ride.dayLengthMinutes * 60.0f / 24.0f;
        // With hours of no length the loop below would never get past toSeconds.
        if (secondsPerHour <= 0.0f) {
            return;
        }
        // Negative for a start after 14:00. That pass lies before the ride and is skipped, and the
        // next one is a day later.
        const float hoursTo = cutoff - _ride.startHour;
        for (float hours = hoursTo; hours * secondsPerHour <= toSeconds; hours += 24.0f) {
            const float seconds = hours * secondsPerHour;
            // A step exactly at the cutoff has been through Keep already, hence only later moments
            // count.
            if (seconds > fromSeconds && EnvironmentWeatherData::Get().IsDark(_timeline.steps.back().weather)) {
                // A quarter of an hour late, but not after the next step, so that the steps stay
                // in order. With a day of 48 minutes an hour lasts 120 s: a start at 13:00 reaches
                // the cutoff at 120 s and clears from 150 s on.
                const float at = std::min(seconds + 0.25f * secondsPerHour, toSeconds);
                _timeline.steps.push_back({.weather = _clear,
                                           .atSeconds = at,
                                           .atMeters = GetMeters(_timeline, at),
                                           .predictedHour = cutoff + 0.25f,
                                           .transitionSeconds = 0.5f * secondsPerHour,
                                           .anchor = true});
            }
        }
    }

private:
    const sky::RideInput& _ride;
    WeatherTimeline& _timeline;
    Preset _clear;
};

} // namespace

void KeepDarkWeatherBeforeCutoff(const sky::RideInput& ride, WeatherTimeline& timeline) {
    const Preset clear = EnvironmentWeatherData::Get().GetPreset(WeatherType::Clear);
    if (timeline.steps.empty() || !clear) {
        return;
    }
    // The old steps are moved out because the keeper fills the same timeline again.
    const std::vector<WeatherStep> planned = std::exchange(timeline.steps, {});
    AfternoonKeeper keeper(ride, timeline, clear);
    for (std::size_t i = 0; i < planned.size(); ++i) {
        // Keep goes first: ClearUp judges the last step that was kept, over the stretch until the
        // next planned one.
        keeper.Keep(planned[i]);
        const bool isLast = i + 1 == planned.size();
        keeper.ClearUp(planned[i].atSeconds, isLast ? timeline.totalSeconds : planned[i + 1].atSeconds);
    }
}

} // namespace weather
