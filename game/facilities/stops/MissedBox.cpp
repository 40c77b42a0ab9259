#include "game/facilities/stops/MissedBox.h"

#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "engine/vehicle/VehicleController.h"
#include "game/foundation/Layers.h"
#include "game/ui/messages/Toast.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/world/builders/BusBuilder.h"

#include <cmath>
#include <utility>

using namespace engine;

namespace facilities {

// A post or a wall stands so close before its nose that it can't steer past.
static bool IsWayBlocked(const SceneObject& bus) {
    constexpr float reach = 1.5f, touching = 0.3f; // metres before the bumper and behind it
    const float front = bus.GetComponent<vehicle::PlayerVehicleManager>()->model->measures.front;
    const Vector3 half{0.5f * world::BusMeasures::width, 0.5f, 0.5f * (reach + touching)};
    const Vector3 middle{0.0f, 1.2f, front + reach - half.z};
    return !Physics::IsBoxFree(bus.TransformPoint(middle), half, bus.GetRotation(), {.layers = foundation::wallLayers});
}

// From his seat: a bus may stand in a box either way round.
static const char* GetAdvice(const SceneObject& bus, Vector3 box) {
    constexpr float past = -2.0f, ahead = 8.0f; // metres
    constexpr float halfBox = 1.7f;
    if (std::abs(box.x) > halfBox && box.z < ahead) {
        return box.x < 0.0f ? "The box is on your left: back up, then steer into it"
                            : "The box is on your right: back up, then steer into it";
    }
    return box.z < past        ? "Too far: back up a little"
           : IsWayBlocked(bus) ? "Something is in the way: back up, then steer round it"
                               : "A little farther, into the yellow box";
}

bool MissedBox::TryTell(const SceneObject& box, const VehicleController& bus, bool isMissed) {
    constexpr float slowest = 0.5f;  // m/s
    constexpr float patience = 1.5f; // seconds
    constexpr float pause = 0.25f;   // until he is told again: what he reads stays
    if (!isMissed) {
        _stoodFor = 0.0f;
        Tell(nullptr);
        return false;
    }
    _stoodFor = bus.GetSpeed() < slowest ? _stoodFor + Time::GetDelta() : 0.0f;
    if (_stoodFor < patience) {
        return false;
    }
    _stoodFor -= pause;
    const SceneObject& object = bus.GetObject();
    Tell(GetAdvice(object, object.InverseTransformPoint(box.GetPosition())));
    return true;
}

void MissedBox::Tell(const char* advice) {
    const char* last = std::exchange(_told, advice);
    if (last && last != advice) {
        ui::WithdrawToast(last);
    }
    if (advice) {
        ui::ShowToast(advice);
    }
}

} // namespace facilities
