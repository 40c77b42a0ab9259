#pragma once
// VehicleAgendaRunner: carries out the agenda of one vehicle. When it is done or has failed, the vehicle goes back to
// ambient traffic.

#include "game/ai_vehicles/agendas/IVehicleAgenda.h"

#include <memory>

namespace ai_vehicles {

class VehicleContext;

class VehicleAgendaRunner final : public IAgendaContext, public IDriverActuator {
public:
    static constexpr float DefaultTickInterval = 0.25f; // seconds

    explicit VehicleAgendaRunner(VehicleContext& driver) : _driver(driver) {}
    ~VehicleAgendaRunner() { RevokeCurrent(); }
    VehicleAgendaRunner(const VehicleAgendaRunner&) = delete;
    VehicleAgendaRunner& operator=(const VehicleAgendaRunner&) = delete;

    // In place of the one that it has. None is ambient traffic.
    void Assign(std::shared_ptr<IVehicleAgenda> agenda, engine::Ref<AgendaConfig> config = {});
    void ResetToAmbient();
    void RevokeCurrent();
    void Tick(float seconds);

    bool IsScripted() const { return static_cast<bool>(_agenda); }
    IVehicleAgenda* GetCurrent() const { return _agenda.get(); } // null in ambient traffic

    engine::Event<const AgendaEvent&>& GetAgendaEvents() override;
    bool DriveTo(int waypointId, bool allowLaneChanges) override;
    bool StopAndHold(const StopRequest& request) override;
    void Release() override;
    bool ReverseExit(const ReverseRequest& request) override;
    void ReturnToAmbient() override;

private:
    VehicleContext& _driver;
    std::shared_ptr<IVehicleAgenda> _agenda;
    float _tickInterval = DefaultTickInterval;
    float _tickAccum = 0.0f;
};

} // namespace ai_vehicles
