#pragma once
// WeatherSequencer: walks over a set of rules: which weather comes next, and how long it stays. The same rules, seed
// and hours always give the same walk.

#include "game/sky/WeatherRandom.h"
#include "game/sky/plan/WeatherRuleSet.h"

namespace sky {

class WeatherSequencer {
public:
    using Weather = engine::Ref<WeatherType>;

    WeatherSequencer(engine::Ref<WeatherRuleSet> rules, std::uint32_t seed) : _rules(std::move(rules)), _random(seed) {}

    // Both return the weather in which it begins.
    Weather Begin(const Weather& requestedStart, float hour) {
        return BeginAt(_rules->ResolveStart(requestedStart), hour);
    }
    Weather BeginAt(const Weather& current, float hour);

    // False, and nothing has changed, when no way leads there at that hour.
    bool RequestTarget(const Weather& target, float hour);
    // One step on, if there is one.
    Weather Advance(float hour);

    const Weather& GetCurrent() const { return _current; }
    const Weather& GetPrevious() const { return _previous; }
    const Weather& GetTarget() const { return _target; }
    float GetHoldSeconds() const { return _holdSeconds; } // of the current weather
    bool IsTargetRequested() const { return _isTargetRequested; }
    float TransitionSecondsInto(const Weather& weather) const { return _rules->GetTransitionInto(weather); }

private:
    float RollHold(const Weather& weather);
    Weather PickAnchor(const Weather& exclude, float hour);
    Weather PickDetour(float hour);
    bool IsOnTheWay(const Weather& detour, float hour) const;

    engine::Ref<WeatherRuleSet> _rules;
    WeatherRandom _random;
    Weather _current;
    Weather _previous;
    Weather _target;
    float _holdSeconds = 0.0f;
    bool _isTargetRequested = false;
};

} // namespace sky
