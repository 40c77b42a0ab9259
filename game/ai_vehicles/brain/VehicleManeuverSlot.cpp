/*
 * Runs the manoeuvres of one vehicle, one after the other. Tick goes on updating the current one
 * while the context forbids switching; once it allows that, Tick stops it, scores the whole set
 * afresh and starts the best candidate that agrees to begin. _lastUsed runs parallel to _actions,
 * so one index serves for both.
 */
#include "game/ai_vehicles/brain/VehicleManeuverSlot.h"

#include "engine/core/Time.h"

#include <algorithm>

namespace ai_vehicles {

namespace {

// Lies so far back that a manoeuvre not used yet counts as long rested: at time 0 it has been idle
// for 999 s.
constexpr double never = -999.0;

} // namespace

VehicleManeuverSlot::VehicleManeuverSlot(VehicleContext& vehicle, engine::SceneObject& host)
    : _ctx(host), _actions(VehicleManeuverCatalog::CreateActions()), _lastUsed(_actions.size(), never) {
    _ctx.Set(std::make_shared<VehicleAIElement>(_ctx, vehicle));
    for (const auto& action : _actions) {
        action->Initialize(_ctx);
    }
    _candidates.reserve(_actions.size());
}

std::string_view VehicleManeuverSlot::GetCurrentActionId() const {
    return _current ? std::string_view(_current->GetActionDefinition()->actionId) : std::string_view();
}

// Needs a current manoeuvre; both callers see to that.
void VehicleManeuverSlot::StopCurrent() {
    _current->StopAction(_ctx);
    _current = nullptr;
}

void VehicleManeuverSlot::ResetForSpawn() {
    if (_current) {
        StopCurrent();
    }
    _ctx.CanSwitchAction = true;
}

void VehicleManeuverSlot::CollectCandidates(double now) {
    _candidates.clear();
    for (std::size_t i = 0; i < _actions.size(); ++i) {
        const auto idleFor = static_cast<float>(now - _lastUsed[i]);
        const float score = _actions[i]->IsEnabled()
                                ? _actions[i]->GetActionDefinition()->CalculatePreUtility(_ctx, false, idleFor)
                                : 0;
        if (score > 0) {
            _candidates.push_back({score, i});
        }
    }
    // Highest score first; the sort is stable, so equal scores stay in the catalogue's order.
    std::ranges::stable_sort(_candidates, std::ranges::greater{}, &Candidate::score);
}

void VehicleManeuverSlot::Tick(float deltaTime) {
    _ctx.Update(deltaTime);
    const double now = engine::Time::GetNow();
    if (_current) {
        if (!_ctx.CanSwitchAction) {
            _current->UpdateAction(_ctx);
            return;
        }
        _lastUsed[_currentIndex] = now;
        StopCurrent();
    }
    CollectCandidates(now);
    for (const Candidate& candidate : _candidates) {
        VehicleManeuver& action = *_actions[candidate.index];
        if (action.StartAction(_ctx)) {
            _current = &action;
            _currentIndex = candidate.index;
            return;
        }
        // A refused start counts as a use, so its idle time begins at 0 again.
        _lastUsed[candidate.index] = now;
    }
}

} // namespace ai_vehicles
