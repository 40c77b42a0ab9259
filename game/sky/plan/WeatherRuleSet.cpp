/*
 * Answers which weather may follow which, at what hour and how slowly, from a plain list of rules.
 * Lookups go through Find, and FindPath builds on it and on CanEnter to search the graph that the
 * `next` lists form. Validate uses the same lookups and searches to check the list itself, and
 * WhenLoaded logs what it finds. Apart from the loaded data there is no state, so the order of
 * calls does not matter.
 */
#include "game/sky/plan/WeatherRuleSet.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"

#include <algorithm>
#include <map>
#include <queue>

namespace sky {

using engine::Format;

DATA_ASSET_CODE(WeatherRuleSet)

bool HourWindow::Contains(float hour) const {
    const float ofDay = engine::Repeat(hour, 24.0f);
    // The end is no longer inside. From 22 to 4 takes the second form: 23 and 3 are in, 4 and 12
    // are not. Equal hours make an empty window, not a whole day. An hour of 25.5 counts as 1.5.
    return fromHour <= toHour ? ofDay >= fromHour && ofDay < toHour : ofDay >= fromHour || ofDay < toHour;
}

const WeatherRule* WeatherRuleSet::Find(const Weather& weather) const {
    // The first rule of a weather wins. A null weather finds nothing, even if a rule without
    // weather is in the list. The pointer leads into `rules` and holds only until that list
    // changes.
    const auto found = std::ranges::find(rules, weather, &WeatherRule::weather);
    return weather && found != rules.end() ? &*found : nullptr;
}

bool WeatherRuleSet::CanStartRide(const Weather& weather) const {
    const WeatherRule* rule = Find(weather);
    return rule && rule->canStartRide;
}

WeatherRuleSet::Weather WeatherRuleSet::ResolveStart(const Weather& requested) const {
    const WeatherRule* rule = Find(requested);
    // Follows the fallbacks until one may start a ride. Two rules that name each other are looked
    // at three times, then the default start is taken, as it is for weather without a rule.
    for (std::size_t i = 0; rule && i <= rules.size(); ++i) { // they may lead in a circle
        if (rule->canStartRide) {
            return rule->weather;
        }
        rule = Find(rule->startFallback);
    }
    return defaultStart;
}

template <class List, class Projection = std::identity>
static bool Names(const List& list, const engine::Ref<WeatherType>& weather, Projection projection = {}) {
    // Lists may hold null entries, and null must not match them.
    return weather && std::ranges::find(list, weather, projection) != list.end();
}

bool WeatherRuleSet::CanEnter(const Weather& to, const Weather& from, float hour) const {
    const WeatherRule* rule = Find(to);
    if (!rule) {
        return false;
    }
    // Looks only at the hour and at where the weather comes from, not at whether `from` lists it
    // as a next step. One open window is enough.
    return rule->enterWindows.empty() || Names(rule->windowWaivedFrom, from) ||
           std::ranges::any_of(rule->enterWindows, [hour](const HourWindow& window) { return window.Contains(hour); });
}

bool WeatherRuleSet::IsDirectStep(const Weather& from, const Weather& to) const {
    const WeatherRule* rule = Find(from);
    return rule && Names(rule->next, to);
}

bool WeatherRuleSet::IsDetourStep(const Weather& from, const Weather& to) const {
    const WeatherRule* rule = Find(from);
    return rule && Names(rule->detours, to, &WeatherDetour::to);
}

bool WeatherRuleSet::FindPath(const Weather& from, const Weather& to, float hour, Path& path) const {
    path.clear();
    if (!Contains(from) || !Contains(to)) {
        return false;
    }
    std::queue<Weather> reached({from});
    // Holds for each weather reached the one before it, and so also tells which have been visited.
    // The null of the start ends the walk back below.
    std::map<WeatherType*, Weather> parents{{from.Get(), nullptr}};
    while (!reached.empty() && !parents.contains(to.Get())) {
        const Weather at = reached.front();
        reached.pop();
        // Breadth first, so the first way found has the fewest steps; among equals the order of
        // `next` decides. Find cannot be null here, since CanEnter refuses weather without a rule.
        // Every step is tested at the same hour, however long the way would take.
        for (const Weather& next : Find(at)->next) {
            if (next && !parents.contains(next.Get()) && CanEnter(next, at, hour)) {
                parents[next.Get()] = at;
                reached.push(next);
            }
        }
    }
    if (!parents.contains(to.Get())) {
        return false;
    }
    // Goes back from the goal: for A to B to C it collects C, B, A and is then reversed. When both
    // ends are the same, the path is that one weather.
    for (Weather at = to; at; at = parents[at.Get()]) {
        path.push_back(at);
    }
    std::ranges::reverse(path);
    return true;
}

int WeatherRuleSet::CountSteps(const Weather& from, const Weather& to, float hour) const {
    Path path;
    // The path holds both ends, so three entries are two steps, and 0 means already there.
    return FindPath(from, to, hour, path) ? static_cast<int>(path.size()) - 1 : -1;
}

float WeatherRuleSet::GetTransitionInto(const Weather& weather) const {
    const WeatherRule* rule = Find(weather);
    // A rule's 0 is a real value, a change at once; only a negative one leaves it to the weather.
    // Weather without a rule has its own seconds too.
    return rule && rule->transitionSeconds >= 0.0f ? rule->transitionSeconds
           : weather                               ? weather->transitionSeconds
                                                   : 0.0f;
}

// --- Is it sound? ---

static std::string GetNameOf(const engine::Ref<WeatherType>& weather) { return weather ? weather->GetName() : "null"; }

void WeatherRuleSet::CheckRule(std::size_t index, std::vector<std::string>& problems) const {
    const WeatherRule& rule = rules[index];
    if (!rule.weather) {
        problems.push_back(Format("Rule {0} has no weather.", static_cast<int>(index)));
        // What follows needs the weather's name.
        return;
    }
    const std::string& name = rule.weather->GetName();
    // Find returns the first rule, so a later one for the same weather shows by its other address.
    if (Find(rule.weather) != &rule) {
        problems.push_back(name + " has more than one rule.");
    }
    if (rule.holdSeconds.x <= 0.0f || rule.holdSeconds.x > rule.holdSeconds.y) {
        problems.push_back(name + ": hold must be positive with max >= min.");
    }
    if (rule.next.empty() && rule.detours.empty()) {
        problems.push_back(name + " is a dead end (no next states).");
    }
    for (const Weather& next : rule.next) {
        if (!Contains(next)) {
            problems.push_back(name + " -> " + GetNameOf(next) + ": target has no rule.");
        }
    }
    for (const WeatherDetour& detour : rule.detours) {
        if (!Contains(detour.to)) {
            problems.push_back(name + " detour -> " + GetNameOf(detour.to) + ": target has no rule.");
        }
    }
    // A default start is enough here, as ResolveStart ends with it.
    if (!rule.canStartRide && !ResolveStart(rule.weather)) {
        problems.push_back(name + " cannot start a ride and has no start fallback.");
    }
}

bool WeatherRuleSet::CanEverReach(const Weather& from, const Weather& to) const {
    // Tries the middle of each hour, 0.5 to 23.5. A window between two different whole hours
    // contains at least one of these.
    for (float hour = 0.5f; hour < 24.0f; hour += 1.0f) {
        if (CountSteps(from, to, hour) >= 0) {
            return true;
        }
    }
    return false;
}

std::vector<std::string> WeatherRuleSet::Validate() const {
    std::vector<std::string> problems;
    Path anchors;
    for (std::size_t i = 0; i < rules.size(); ++i) {
        CheckRule(i, problems);
        if (rules[i].weather && rules[i].anchor) {
            anchors.push_back(rules[i].weather);
        }
    }
    if (anchors.size() < 2) {
        problems.push_back("Needs at least two anchors, or the weather never moves.");
    }
    if (std::ranges::none_of(rules, [](const WeatherRule& rule) { return rule.weather && rule.canStartRide; })) {
        problems.push_back("No weather can start a ride.");
    }
    if (defaultStart && !CanStartRide(defaultStart)) {
        problems.push_back("Default Start cannot start a ride.");
    }
    // Both directions are tested, as a way there need not lead back.
    for (const Weather& from : anchors) {
        for (const Weather& to : anchors) {
            if (from != to && !CanEverReach(from, to)) {
                problems.push_back("Anchor " + from->GetName() + " can never reach anchor " + to->GetName() + ".");
            }
        }
    }
    return problems;
}

void WeatherRuleSet::WhenLoaded() {
    // Only warns: a rule set with problems stays in use as it was loaded.
    for (const std::string& problem : Validate()) {
        engine::Log::Warning("[WeatherRuleSet] " + problem);
    }
}

} // namespace sky
