#include "game/ai_vehicles/agendas/VehicleAgendaRunner.h"

#include "engine/core/Log.h"
#include "game/ai_vehicles/brain/VehicleContext.h"

#include <algorithm>
#include <utility>

namespace ai_vehicles {

DATA_ASSET_CODE(AgendaConfig)

namespace {

constexpr float shortestInterval = 0.02f; // seconds

// An agenda that fails doesn't take its vehicle with it.
template <class Action>
void RunSafely(const char* doing, Action&& action) {
    try {
        action();
    } catch (...) {
        engine::Log::Exception(doing, std::current_exception());
    }
}

} // namespace

void VehicleAgendaRunner::Assign(std::shared_ptr<IVehicleAgenda> agenda, engine::Ref<AgendaConfig> config) {
    if (!agenda) {
        ResetToAmbient();
        return;
    }
    RevokeCurrent();
    _agenda = std::move(agenda);
    _tickInterval = config ? std::max(config->tickInterval, shortestInterval) : DefaultTickInterval;
    _tickAccum = 0;
    RunSafely("beginning an agenda", [this] { _agenda->OnAssigned(*this, *this); });
}

void VehicleAgendaRunner::ResetToAmbient() {
    RevokeCurrent();
    _driver.planner.ClearDestination();
}

void VehicleAgendaRunner::RevokeCurrent() {
    if (const std::shared_ptr<IVehicleAgenda> agenda = std::exchange(_agenda, nullptr)) {
        RunSafely("revoking an agenda", [&agenda] { agenda->OnRevoked(); });
    }
}

void VehicleAgendaRunner::Tick(float seconds) {
    _tickAccum += seconds;
    if (!_agenda || _tickAccum < _tickInterval) {
        return;
    }
    const std::shared_ptr<IVehicleAgenda> agenda = _agenda;
    const float elapsed = std::exchange(_tickAccum, 0.0f);
    RunSafely("carrying out an agenda", [&] { agenda->Tick(elapsed); });
    const AgendaStatus status = agenda->GetStatus();
    if (agenda == _agenda && (status == AgendaStatus::Completed || status == AgendaStatus::Failed)) {
        ResetToAmbient();
    }
}

engine::Event<const AgendaEvent&>& VehicleAgendaRunner::GetAgendaEvents() { return _driver.planner.AgendaEventRaised; }
bool VehicleAgendaRunner::DriveTo(int waypointId, bool allowLaneChanges) {
    return _driver.orders.SetDestination(waypointId, allowLaneChanges);
}
bool VehicleAgendaRunner::StopAndHold(const StopRequest& request) { return _driver.orders.StopAndHold(request); }
void VehicleAgendaRunner::Release() { _driver.orders.ReleaseHold(); }
bool VehicleAgendaRunner::ReverseExit(const ReverseRequest& request) { return _driver.orders.ReverseExit(request); }
void VehicleAgendaRunner::ReturnToAmbient() { _driver.planner.ClearDestination(); }

} // namespace ai_vehicles
