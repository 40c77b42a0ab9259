#include "game/gameflow/tutorial/EventItemInfo.h"

#include "engine/assets/Resources.h"

#include <algorithm>

namespace gameflow {

DATA_ASSET_CODE(EventItemInfo)

EventItemInfo& EventItemInfo::Get() { return *engine::Resources::Load<EventItemInfo>("Ride/EventItems"); }

const EventItem* EventItemInfo::TryGetEventItem(EventManagerEnum event) const {
    const auto item = std::ranges::find(eventItems, event, &EventItem::eventManagerEnum);
    return item != eventItems.end() ? &*item : nullptr;
}

EventManagerEnum EventItemInfo::GetEventOf(std::string_view jobID) const {
    const auto item =
        std::ranges::find_if(eventItems, [jobID](const EventItem& each) { return each.jobLevelData.id == jobID; });
    return item != eventItems.end() ? item->eventManagerEnum : EventManagerEnum::None;
}

} // namespace gameflow
