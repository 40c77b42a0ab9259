#pragma once
// IVehicleAgenda: what a vehicle has to do, from stop to stop. Without one it drives wherever the road leads.
//
// An agenda tells the driver where to go and hears from him what has become of it. VehicleAgendaRunner carries it out.

#include "engine/assets/DataAsset.h"
#include "engine/core/Event.h"
#include "game/ai_vehicles/agendas/AgendaRecords.h"

namespace ai_vehicles {

GAME_ENUM(AgendaStatus, int, Idle, Running, Completed, Failed)

class AgendaConfig : public engine::DataAsset {
    DATA_ASSET(AgendaConfig, DataAsset)

public:
    float tickInterval = 0.25f; // seconds
    FIELDS(tickInterval)
};

// What the driver reports.
class IAgendaContext {
public:
    virtual engine::Event<const AgendaEvent&>& GetAgendaEvents() = 0;

protected:
    ~IAgendaContext() = default;
};

// What he can be told. False when he can't.
class IDriverActuator {
public:
    virtual bool DriveTo(int waypointId, bool allowLaneChanges) = 0;
    virtual bool StopAndHold(const StopRequest& request) = 0;
    virtual void Release() = 0; // ends such a stop
    virtual bool ReverseExit(const ReverseRequest& request) = 0;
    virtual void ReturnToAmbient() = 0; // drives on wherever the road leads

protected:
    ~IDriverActuator() = default;
};

class IVehicleAgenda {
public:
    virtual ~IVehicleAgenda() = default;
    virtual AgendaStatus GetStatus() const = 0;
    // Both stay there until the agenda is revoked.
    virtual void OnAssigned(IAgendaContext& context, IDriverActuator& driver) = 0;
    virtual void Tick(float seconds) = 0;
    virtual void OnRevoked() = 0;
};

} // namespace ai_vehicles
