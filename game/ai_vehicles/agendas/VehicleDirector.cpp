#include "game/ai_vehicles/agendas/VehicleDirector.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"

#include <algorithm>

namespace ai_vehicles {

using engine::Ref;

COMPONENT_CODE(VehicleDirector)

void VehicleDirector::AddSource(Ref<IDriveDemandSource> source) {
    if (source && std::ranges::find(_sources, source) == _sources.end()) {
        _sources.push_back(source);
    }
}

void VehicleDirector::EachFrame() {
    std::erase_if(_sources, [](const Ref<IDriveDemandSource>& source) { return !source; });
    _timer += engine::Time::GetDelta();
    if (_sources.empty() || _timer < _tickInterval / static_cast<float>(_sources.size())) {
        return;
    }
    _timer = 0;
    _cursor = _cursor < _sources.size() ? _cursor : 0;
    const Ref<IDriveDemandSource> source = _sources[_cursor++];
    try {
        source->Poll(*this);
    } catch (...) {
        engine::Log::Exception("asking who needs a vehicle", std::current_exception());
    }
}

void VehicleDirector::CollectEligible(const DispatchQuery& query, std::vector<Brain>& results) const {
    results.clear();
    std::ranges::copy_if(VehicleRegistry::GetAll(), std::back_inserter(results), [&query](const Brain& brain) {
        const bool isRightKind = query.AgentTypeMask == 0 || (brain->GetAgentType() & query.AgentTypeMask) != 0;
        const bool isNear =
            query.MaxDistance <= 0 || Distance(brain->GetObject().GetPosition(), query.Near) <= query.MaxDistance;
        return brain->IsActiveAndEnabled() && !brain->IsScripted() && isRightKind && isNear;
    });
}

VehicleDirector::Brain VehicleDirector::TryDispatch(std::shared_ptr<IVehicleAgenda> agenda, Ref<AgendaConfig> config,
                                                    const DispatchQuery& query) {
    std::vector<Brain> eligible;
    CollectEligible(query, eligible);
    const auto nearest = std::ranges::min_element(eligible, {}, [&query](const Brain& brain) {
        return (brain->GetObject().GetPosition() - query.Near).SquareLength();
    });
    const Brain chosen = agenda && nearest != eligible.end() ? *nearest : Brain();
    return DispatchTo(std::move(agenda), config, chosen) ? chosen : Brain();
}

bool VehicleDirector::DispatchTo(std::shared_ptr<IVehicleAgenda> agenda, Ref<AgendaConfig> config, Brain target) {
    if (!agenda || !target || !target->IsActiveAndEnabled() || target->IsScripted()) {
        return false;
    }
    target->AssignAgenda(std::move(agenda), config);
    return true;
}

} // namespace ai_vehicles
