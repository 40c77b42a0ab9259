/*
 * Walks at random over the weather rules, one step a call. BeginAt has to come first: as long as
 * _current is null, RequestTarget refuses and Advance gives null. A step follows the path to
 * _target, which is an anchor drawn by weight or a requested weather, unless a detour is taken
 * instead. All draws come from the one _random, so a draw more or less can change whatever follows
 * for the same seed.
 */
#include "game/sky/plan/WeatherSequencer.h"

namespace sky {

using Weather = WeatherSequencer::Weather;

Weather WeatherSequencer::BeginAt(const Weather& current, float hour) {
    _current = current;
    _previous = nullptr;
    _isTargetRequested = false;
    _holdSeconds = RollHold(current);
    _target = PickAnchor(current, hour);
    return current;
}

bool WeatherSequencer::RequestTarget(const Weather& target, float hour) {
    if (!_current || _rules->CountSteps(_current, target, hour) < 0) {
        return false;
    }
    _target = target;
    _isTargetRequested = true;
    return true;
}

Weather WeatherSequencer::Advance(float hour) {
    if (!_current) {
        return nullptr;
    }
    // Arrival ends a request, and the next anchor is drawn. PickAnchor gives back the weather it
    // excludes when it finds no other, so the walk may stay where it is.
    if (!_target || _target == _current) {
        _isTargetRequested = false;
        _target = PickAnchor(_current, hour);
    }
    Weather step = PickDetour(hour);
    WeatherRuleSet::Path path;
    if (!step && _rules->FindPath(_current, _target, hour, path) && path.size() > 1) {
        step = path[1];
    }
    if (step) {
        _previous = _current;
        _current = step;
    } else {
        _target = PickAnchor(_current, hour);
    }
    // Rolled even when no step was found, so weather that stays gets a new time.
    _holdSeconds = RollHold(_current);
    return _current;
}

float WeatherSequencer::RollHold(const Weather& weather) {
    constexpr float usual = 60.0f;
    const WeatherRule* rule = _rules->Find(weather);
    return rule ? _random.Range(rule->holdSeconds.x, rule->holdSeconds.y) : usual;
}

Weather WeatherSequencer::PickAnchor(const Weather& exclude, float hour) {
    std::vector<const WeatherRule*> candidates;
    float total = 0.0f;
    for (const WeatherRule& rule : _rules->rules) {
        if (rule.anchor && rule.weather && rule.weather != exclude && rule.anchorWeight > 0.0f &&
            (!exclude || _rules->CountSteps(exclude, rule.weather, hour) >= 0)) {
            candidates.push_back(&rule);
            total += rule.anchorWeight;
        }
    }
    if (candidates.empty()) {
        return exclude;
    }
    // With weights 1 and 3 and a draw of 0.5, rest starts at 2, falls to 1, then to -2: the second
    // wins.
    float rest = total * _random.NextFloat();
    for (const WeatherRule* candidate : candidates) {
        rest -= candidate->anchorWeight;
        if (rest < 0.0f) {
            return candidate->weather;
        }
    }
    return exclude;
}

// Each is offered by chance, whether or not it may be taken.
Weather WeatherSequencer::PickDetour(float hour) {
    const WeatherRule* rule = _rules->Find(_current);
    if (!rule) {
        return nullptr;
    }
    for (const WeatherDetour& detour : rule->detours) {
        if (detour.to && _random.NextFloat() < detour.chance && _rules->CanEnter(detour.to, _current, hour) &&
            IsOnTheWay(detour.to, hour)) {
            return detour.to;
        }
    }
    return nullptr;
}

// It must lead on to the target, and be no longer, or lead straight back.
bool WeatherSequencer::IsOnTheWay(const Weather& detour, float hour) const {
    const int fromThere = _rules->CountSteps(detour, _target, hour);
    const int fromHere = _rules->CountSteps(_current, _target, hour);
    // With 2 steps left from here, a detour with 2 passes, and one with 3 only if it is a direct
    // step from there back.
    return fromThere >= 0 && (_rules->IsDirectStep(detour, _current) || fromHere < 0 || fromHere >= fromThere);
}

} // namespace sky
