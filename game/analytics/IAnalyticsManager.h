#pragma once
// IAnalyticsManager: takes what the game reports about how it is played, and hands it to all who want to know.
//
//   AnalyticsManagerWrapper::GetInstance().LogEvent(HqUnlockedEventArgs{.hqLevel = 2, .cost = 50000});
//
// The kinds of events are plain records, in the headers below events/. A new one needs nothing but its record.

#include "engine/core/Fields.h"

#include <string>
#include <vector>

namespace analytics {

// A receiver of events. What it takes is said by the IAnalyticsLogger<...> that it implements as well.
class IAnalyticsBackend {
public:
    virtual ~IAnalyticsBackend() = default;
};

template <class Event>
class IAnalyticsLogger {
public:
    virtual void LogEvent(const Event& event) = 0;

protected:
    ~IAnalyticsLogger() = default;
};

// An event of any kind: for backends that treat all alike.
struct AnyEvent {
    const engine::RecordInfo& type;
    const void* record;
};

GAME_ENUM(BehaviourType, int, Monetization, Progression)

class IAnalyticsManager {
public:
    // Once, when the game boots. What is reported before that is lost.
    virtual void Initialize() = 0;

    // In the order in which the backends were added. What one throws reaches the caller, and those after it get
    // nothing.
    template <class Event>
    void LogEvent(const Event& event) {
        for (IAnalyticsBackend* backend : GetBackends()) {
            if (auto* logger = dynamic_cast<IAnalyticsLogger<Event>*>(backend)) {
                logger->LogEvent(event);
            } else if (auto* anyLogger = dynamic_cast<IAnalyticsLogger<AnyEvent>*>(backend)) {
                anyLogger->LogEvent(AnyEvent{Event::GetRecordInfo(), &event});
            }
        }
    }

    // What kind of player this is. Nobody asks for it yet.
    virtual void SetPlayerBehaviour(BehaviourType type, const std::string& behaviour) = 0;

protected:
    ~IAnalyticsManager() = default;
    virtual const std::vector<IAnalyticsBackend*>& GetBackends() = 0;
};

} // namespace analytics
