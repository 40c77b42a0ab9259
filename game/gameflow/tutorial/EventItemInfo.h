#pragma once
// EventItemInfo: rides that are made by hand and begin by themselves, as a newcomer's first one: the data asset
// "Ride/EventItems".

#include "engine/assets/DataAsset.h"
#include "game/gameflow/RideTypes.h"
#include "game/jobs/records/JobLevelData.h"

#include <string_view>
#include <vector>

namespace gameflow {

struct EventItem {
    EventManagerEnum eventManagerEnum = EventManagerEnum::None;
    jobs::JobLevelData jobLevelData; // with the bus that is lent, the route and the hour
    int passengerCount = 0;
    RECORD(EventItem, eventManagerEnum, jobLevelData, passengerCount)
};

class EventItemInfo : public engine::DataAsset {
    DATA_ASSET(EventItemInfo, DataAsset)

public:
    std::vector<EventItem> eventItems;
    FIELDS(eventItems)

    static EventItemInfo& Get();
    const EventItem* TryGetEventItem(EventManagerEnum event) const;
    // None for all other jobs.
    EventManagerEnum GetEventOf(std::string_view jobID) const;
};

} // namespace gameflow
