#include "game/ai_vehicles/agendas/BusAgenda.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"

#include <algorithm>

namespace ai_vehicles {

namespace {

constexpr float longestDelay = 30.0f;   // seconds beyond the boarding time, should nobody release it
constexpr float longestReverse = 15.0f; // seconds

} // namespace

AgendaStatus BusAgenda::GetStatus() const {
    return _phase == Phase::Done     ? AgendaStatus::Completed
           : _phase == Phase::Failed ? AgendaStatus::Failed
                                     : AgendaStatus::Running;
}

void BusAgenda::OnAssigned(IAgendaContext& context, IDriverActuator& driver) {
    _context = &context;
    _drive = &driver;
    _listener = context.GetAgendaEvents().Add([this](const AgendaEvent& event) { OnEvent(event); });
    _stopIndex = 0;
    GoToCurrentStop();
}

void BusAgenda::OnRevoked() {
    if (_context) {
        _context->GetAgendaEvents().Remove(_listener);
    }
    _context = nullptr;
    _drive = nullptr;
}

void BusAgenda::Tick(float seconds) {
    if (_phase != Phase::Boarding || _boardRemaining <= 0) {
        return;
    }
    _boardRemaining -= seconds;
    if (_boardRemaining <= 0) {
        _drive->Release();
    }
}

void BusAgenda::OnEvent(const AgendaEvent& event) {
    if (_phase == Phase::ToStop && event.Kind == AgendaEventKind::DestinationReached) {
        _skipsSinceProgress = 0;
        StartBoarding();
    } else if (_phase == Phase::ToStop && event.Kind == AgendaEventKind::RouteFailed) {
        SkipStop();
    } else if (_phase == Phase::Boarding && event.Kind == AgendaEventKind::StopCompleted) {
        StartDeparting();
    } else if (_phase == Phase::Departing && event.Kind == AgendaEventKind::ReverseExitCompleted) {
        Advance();
    }
}

void BusAgenda::GoToCurrentStop() {
    if (_stopIndex < _stops.size()) {
        _phase = Phase::ToStop;
        if (!_drive->DriveTo(_stops[_stopIndex].StopWaypoint, true)) {
            SkipStop();
        }
        return;
    }
    _drive->ReturnToAmbient();
    _phase = Phase::Done;
    if (!_stops.empty() && _stops.back().ResumeWaypointId >= 0) {
        _drive->DriveTo(_stops.back().ResumeWaypointId, true);
    }
}

void BusAgenda::Advance() {
    ++_stopIndex;
    if (_stopIndex >= _stops.size() && _loop) {
        _stopIndex = 0;
    }
    GoToCurrentStop();
}

void BusAgenda::SkipStop() {
    if (_stops.empty() || ++_skipsSinceProgress > _stops.size()) {
        _phase = Phase::Failed;
        return;
    }
    Advance();
}

void BusAgenda::StartBoarding() {
    const Stop& stop = _stops[_stopIndex];
    if (!_drive->StopAndHold(
            {.WaypointId = stop.StopWaypoint, .MaxHoldSeconds = std::max(stop.BoardSeconds, 0.0f) + longestDelay})) {
        StartDeparting();
        return;
    }
    _boardRemaining = stop.BoardSeconds;
    _phase = Phase::Boarding;
}

void BusAgenda::StartDeparting() {
    _phase = Phase::Departing;
    const Stop& stop = _stops[_stopIndex];
    if (stop.ReverseExit) {
        if (_drive->ReverseExit(ReverseRequest::Out(stop.ReverseDistance, stop.ResumeWaypointId, longestReverse))) {
            return;
        }
        engine::Log::Warning(engine::Format(
            "[BusAgenda] ReverseExit rejected for stop {0} (dist={1:F1}, resume={2}) — driving forward instead.",
            stop.StopWaypoint, stop.ReverseDistance, stop.ResumeWaypointId));
    }
    Advance();
}

} // namespace ai_vehicles
