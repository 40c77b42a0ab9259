#include "game/facilities/stops/StopMarker.h"

#include "engine/vehicle/VehicleController.h"
#include "game/facilities/stops/BoxPaint.h"
#include "game/ui/Theme.h"
#include "game/ui/sounds/SoundManager.h"

#include <algorithm>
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

void StopMarker::WhenEnabled() { _markers.emplace_back(this); }

void StopMarker::WhenDisabled() { std::erase(_markers, Ref<StopMarker>(this)); }

// Metres that the bus has missed it by; infinite where its driver wants something else. Rather he hasn't come as far as
// the one before him than past the one behind him.
float StopMarker::MeasureMiss() const {
    constexpr float besideLane = 4.0f, farthest = 20.0f; // metres
    constexpr float backwards = 1.5f;
    if (!_vehicleController || _isDone) {
        return infinity;
    }
    const SceneObject& bus = _vehicleController->GetObject();
    const Vector3 place = GetObject().InverseTransformPoint(bus.GetPosition());
    if (std::abs(place.x) > besideLane || std::abs(place.z) > farthest) {
        return infinity;
    }
    const bool isPast = place.z * Dot(GetObject().GetForward(), bus.GetForward()) > 0.0f;
    return std::abs(place.z) * (isPast ? backwards : 1.0f);
}

// Of those that the bus has missed. Whoever stands in one of them is where he wants to be.
bool StopMarker::IsNearestMissed() const {
    const float miss = MeasureMiss();
    const auto keepsHim = [miss](const Ref<StopMarker>& other) {
        return other && (other->IsBusThere() || other->MeasureMiss() < miss);
    };
    return miss < infinity && std::ranges::none_of(_markers, keepsHim);
}

void StopMarker::CallToBox() {
    constexpr float lane = 2.5f, away = 30.0f; // metres
    constexpr float ahead = 25.0f;             // from there on he looks for it
    if (!_vehicleController) {
        return;
    }
    const Vector3 place = GetObject().InverseTransformPoint(_vehicleController->GetObject().GetPosition());
    _isDone &= place.Length() < away;
    const bool isInLane = std::abs(place.x) < lane;
    if (paint) {
        ShowThroughBus(*paint, isInLane && !_isDone && std::abs(place.z) < ahead);
    }
    _missedBox.TryTell(GetObject(), *_vehicleController, IsNearestMissed());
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
    CallToBox();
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
