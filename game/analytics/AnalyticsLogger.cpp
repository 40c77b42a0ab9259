#include "game/analytics/AnalyticsLogger.h"

#include "engine/World.h"
#include "engine/core/Files.h"
#include "game/analytics/ConsentManager.h"
#include "game/analytics/breadcrumbs/BootBreadcrumbs.h"
#include "game/analytics/reports/StandardParameters.h"

namespace analytics {

COMPONENT_CODE(AnalyticsLogger)

void AnalyticsLogger::Initialize() {
    if (_isInitialized) {
        return;
    }
    _isInitialized = true;
    OpenEventFile();
    StandardParameters::KeepCohortWeek();
    _sessionClock.BeginSessionClock();
    // After all components were told: what they report still belongs to the session.
    engine::World::OnPaused.Add(this, [this](bool isPaused) { _sessionClock.OnPause(isPaused); });
    BootBreadcrumbs::SetBackendReady(true);
}

void AnalyticsLogger::OpenEventFile() {
    if (_eventFile) {
        RemoveLogger(*_eventFile);
        _eventFile.reset();
    }
    if (!ConsentManager::HasConsent()) {
        return;
    }
    _eventFile = std::make_unique<EventFile>(engine::Files::GetDataFolder() / "events.jsonl");
    AddLogger(*_eventFile);
}

void AnalyticsLogger::SetPlayerBehaviour(BehaviourType /*type*/, const std::string& /*behaviour*/) {}

} // namespace analytics
