#include "game/gameflow/ride/TripStepLogger.h"

#include "engine/core/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/vehicle/VehicleController.h"
#include "game/analytics/breadcrumbs/RideBreadcrumbs.h"
#include "game/facilities/depots/OpenCloseGate.h"
#include "game/facilities/stops/DepotGateTriggerPoint.h"
#include "game/foundation/Layers.h"

using namespace engine;

namespace gameflow {

COMPONENT_CODE(TripStepLogger)

void TripStepLogger::LogEvent(TripOrderedLog step) {
    if (step > _tripOrderedLog) {
        _tripOrderedLog = step;
        analytics::RideBreadcrumbs::Push(ToLower(ToText(step)));
    }
}

void TripStepLogger::EachFrame() {
    const Ref<VehicleController> bus = VehicleController::GetActive();
    if (_tripOrderedLog >= TripOrderedLog::Accelerator_Pressed || !bus || !bus->engine.IsRunning()) {
        return;
    }
    LogEvent(bus->input.GetThrottle() > 0.0f ? TripOrderedLog::Accelerator_Pressed : TripOrderedLog::EngineStart);
}

void TripStepLogger::CheckForStartFactoryOpenGate(const SceneObject& depot) {
    if (const auto gate = depot.GetComponentInChildren<facilities::OpenCloseGateAnim>()) {
        gate->OnOpened.Add(this, [this] { LogEvent(TripOrderedLog::Exited_Start_Factory); });
    }
}

void TripStepLogger::CheckForDestFactoryOpenGate(const SceneObject& stand) {
    if (const auto gate = stand.GetComponentInChildren<facilities::DepotGateTriggerPoint>()) {
        gate->OnEntered.Add(this, [this](const Collider& vehicle) {
            if (vehicle.GetObject().GetLayer() == static_cast<int>(foundation::Layer::Player)) {
                LogEvent(TripOrderedLog::Entered_Dest_Factory);
            }
        });
    }
}

} // namespace gameflow
