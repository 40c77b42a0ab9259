#pragma once
// EventCatalogue: how an event is told to those who read the reports: a name such as "ride_start", and parameters such
// as "ride_num". Both follow from the record; where they don't, a table in EventCatalogue.cpp says so.

#include "engine/core/Json.h"
#include "game/analytics/IAnalyticsManager.h"

#include <functional>
#include <string>
#include <vector>

namespace analytics {

struct Report {
    std::string name;
    engine::Json::Members parameters = {}; // texts and numbers
};

class EventCatalogue {
public:
    // Set by the folder that knows it: the groups that the player is in, as one text.
    static inline std::function<std::string()> askSegments = [] { return std::string(); };

    // Most events give one report; some none, or two.
    static std::vector<Report> Describe(const AnyEvent& event);
};

} // namespace analytics
