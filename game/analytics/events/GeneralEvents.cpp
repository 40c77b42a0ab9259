#include "game/analytics/events/GeneralEvents.h"

namespace analytics {

CustomEventArgs CustomEventArgs::Log(std::vector<std::string> parts) {
    CustomEventArgs event;
    for (const std::string& part : parts) {
        if (part.empty()) {
            break;
        }
        event.eventName += part + ":";
    }
    event.eventName.erase(event.eventName.find_last_not_of(':') + 1);
    event.events = std::move(parts);
    return event;
}

} // namespace analytics
