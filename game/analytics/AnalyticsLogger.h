#pragma once
// AnalyticsLogger: the dispatcher of reports. It outlives all scenes. Everything goes into the file of events; other
// backends may be added beside it.

#include "engine/scene/Component.h"
#include "game/analytics/EventFile.h"
#include "game/analytics/SessionClock.h"

#include <memory>

namespace analytics {

class AnalyticsLogger : public engine::Component, public IAnalyticsManager {
    COMPONENT(AnalyticsLogger, Component)

public:
    void Initialize() override;
    void OpenEventFile(); // the one in the data folder, which may have changed; none without the player's consent
    void SetPlayerBehaviour(BehaviourType type, const std::string& behaviour) override;

    // Gets every event of the kinds that it takes. Added twice, it gets them twice.
    void AddLogger(IAnalyticsBackend& backend) { _backends.push_back(&backend); }
    void RemoveLogger(IAnalyticsBackend& backend) { std::erase(_backends, &backend); }

protected:
    const std::vector<IAnalyticsBackend*>& GetBackends() override { return _backends; }

private:
    bool _isInitialized = false;
    std::vector<IAnalyticsBackend*> _backends;
    std::unique_ptr<EventFile> _eventFile;
    SessionClock _sessionClock;
};

} // namespace analytics
