#include "game/facilities/stops/StopMarker.h"

#include "engine/vehicle/VehicleController.h"
#include "game/facilities/stops/BoxPaint.h"
#include "game/ui/Theme.h"
#include "game/ui/sounds/SoundManager.h"

#include <cmath>

using namespace engine;

namespace facilities {

COMPONENT_CODE(StopMarker)

StopMarker& StopMarker::Add(SceneObject& place) {
    constexpr Vector2 boxSize{3.4f, 13.0f}; // metres, across and along
    auto& marker = place.AddComponent<StopMarker>();
    marker.paint = &AddBoxPaint(place, boxSize);
    marker.paint->tint = ui::colors::sun;
    return marker;
}

void StopMarker::Initialize(Ref<VehicleController> vehicle) {
    _isChecking = _isChecking || _vehicleController != vehicle;
    _vehicleController = vehicle;
}

bool StopMarker::IsBusThere() const {
    return _vehicleController &&
           Distance(_vehicleController->GetObject().GetPosition(), GetObject().GetPosition()) < reach;
}

void StopMarker::CallToBox(bool isThere) {
    constexpr float beside = reach + 6.0f, lane = 2.5f, away = 30.0f; // metres
    constexpr float ahead = 25.0f;                                    // from there on he looks for it
    if (!_vehicleController) {
        return;
    }
    const Vector3 place = GetObject().InverseTransformPoint(_vehicleController->GetObject().GetPosition());
    _isDone &= place.Length() < away;
    const bool isInLane = std::abs(place.x) < lane;
    const bool isBeside = isInLane && std::abs(place.z) < beside;
    if (paint) {
        ShowThroughBus(*paint, isInLane && !_isDone && std::abs(place.z) < ahead);
    }
    _missedBox.TryTell(GetObject(), *_vehicleController, !isThere && !_isDone && isBeside);
}

// Whoever is only setting out, or crawls on, doesn't halt.
static bool HasStopped(const VehicleController& bus) {
    constexpr float slowest = 1.0f; // m/s
    constexpr float leastThrottle = 0.1f;
    return bus.GetSpeed() < slowest && bus.input.GetThrottle() < leastThrottle;
}

void StopMarker::EachFrame() {
    const bool isThere = IsBusThere();
    if (paint) {
        paint->tint = isThere ? ui::colors::leaf : ui::colors::sun;
    }
    CallToBox(isThere);
    if (!isThere) {
        _isChecking = true;
    } else if (_isChecking && HasStopped(*_vehicleController)) {
        _isChecking = false;
        _isDone = true;
        ui::SoundManager::Play(ui::SoundType::pointreached);
        OnStoppedAtMarker.Raise(*this);
    }
}

} // namespace facilities
