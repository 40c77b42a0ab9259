#pragma once
// VehicleDirector: finds vehicles of the ambient traffic for those who need one, as a bus stand that waits for its bus.
// It asks its sources in turn, each about once a second.

#include "engine/scene/SceneObject.h"
#include "game/ai_vehicles/agendas/IVehicleAgenda.h"
#include "game/ai_vehicles/brain/VehicleRegistry.h"

#include <memory>
#include <vector>

namespace ai_vehicles {

struct DispatchQuery {
    int AgentTypeMask = 0; // 0 takes all
    engine::Vector3 Near;
    float MaxDistance = 0.0f; // metres; 0 is without limit
};

class IVehicleDispatcher {
public:
    using Brain = VehicleRegistry::Brain;

    // Gives the agenda to the nearest vehicle that is free; none when there is none.
    virtual Brain TryDispatch(std::shared_ptr<IVehicleAgenda> agenda, engine::Ref<AgendaConfig> config,
                              const DispatchQuery& query) = 0;
    virtual void CollectEligible(const DispatchQuery& query, std::vector<Brain>& results) const = 0;
    // Gives the agenda to the vehicle `target`; false when it isn't free.
    virtual bool DispatchTo(std::shared_ptr<IVehicleAgenda> agenda, engine::Ref<AgendaConfig> config, Brain target) = 0;

protected:
    ~IVehicleDispatcher() = default;
};

class IDriveDemandSource {
public:
    virtual void Poll(IVehicleDispatcher& dispatcher) = 0;

protected:
    ~IDriveDemandSource() = default;
};

class VehicleDirector : public engine::Component, public IVehicleDispatcher {
    COMPONENT(VehicleDirector, Component)

public:
    float _tickInterval = 1.0f; // seconds in which each source is asked once
    FIELDS(_tickInterval)

    // Ignores null, and a source that was added before.
    void AddSource(engine::Ref<IDriveDemandSource> source);
    void RemoveSource(engine::Ref<IDriveDemandSource> source) { std::erase(_sources, source); }

    Brain TryDispatch(std::shared_ptr<IVehicleAgenda> agenda, engine::Ref<AgendaConfig> config,
                      const DispatchQuery& query) override;
    void CollectEligible(const DispatchQuery& query, std::vector<Brain>& results) const override;
    bool DispatchTo(std::shared_ptr<IVehicleAgenda> agenda, engine::Ref<AgendaConfig> config, Brain target) override;

private:
    void EachFrame();

    std::vector<engine::Ref<IDriveDemandSource>> _sources;
    float _timer = 0.0f;
    std::size_t _cursor = 0; // whose turn it is
};

} // namespace ai_vehicles
