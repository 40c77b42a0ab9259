/*
 * Watches how far a vehicle is from a parking box, rates how well it stands there, and colours the
 * box to match. StopPoint raises enter once, then an update with the accuracy on each frame, and
 * exit once. StopPointHighlight, on the same object, takes its colour from the last accuracy until
 * the door has opened; after that the door events set it. Until then it also has the driver
 * advised and an arrow shown.
 */
#include "game/facilities/stops/StopPoint.h"

#include "engine/maths/Maths.h"
#include "engine/vehicle/VehicleController.h"
#include "game/facilities/foot/ArrowMarkers.h"
#include "game/facilities/stops/BoxPaint.h"
#include "game/ui/Theme.h"
#include "game/ui/sounds/SoundManager.h"

#include <cmath>

using namespace engine;

namespace facilities {

COMPONENT_CODE(StopPoint)
COMPONENT_CODE(StopPointHighlight)

// --- The box ---

void StopPoint::EachFrame() {
    constexpr float slowest = 1.0f; // m/s; what is slower has stopped
    if (!_vehicle) {
        return;
    }
    SceneObject& bus = _vehicle->GetObject();
    const float distance = Distance(bus.GetPosition(), GetObject().GetPosition());
    // Entering and leaving have a radius each: with the larger one for leaving, a bus on the rim
    // doesn't enter and leave by turns.
    if (!_isTriggered && distance <= _enterRadius) {
        _isTriggered = true;
        OnIntersectionEnter.Raise(bus);
    }
    if (!_isTriggered) {
        return;
    }
    const bool isLeaving = distance > _exitRadius;
    // The frame of leaving still gets its update, with accuracy 0, so listeners see the bus as no
    // longer parked before exit is raised.
    _lastParkingAccuracy = isLeaving ? 0.0f : MeasureAccuracy(bus);
    if (!_isStopNoticed && _lastParkingAccuracy >= wellParked && _vehicle->GetSpeed() < slowest) {
        _isStopNoticed = true;
        ui::SoundManager::Play(ui::SoundType::pointreached);
    }
    OnIntersectionUpdate.Raise(bus, _lastParkingAccuracy);
    if (isLeaving) {
        _isTriggered = _isStopNoticed = false;
        OnIntersectionExit.Raise(bus);
    }
}

// It may stand there either way round, and partly beside it: it is set right as its door opens.
float StopPoint::MeasureAccuracy(const SceneObject& bus) const {
    constexpr float besideLine = 0.9f; // metres
    const Vector3 place = GetObject().InverseTransformPoint(bus.GetPosition());
    if (std::abs(place.x) > _size.x * 0.5f + besideLine || std::abs(place.z) > _size.y * 0.5f) {
        return 0.0f; // straight behind the box isn't in it
    }
    // In a box 3 m wide, a bus 2 m aside passes the test above, as 2 is less than 1.5 + 0.9, but
    // gets 0 here. It can still score by the other two.
    const float lateral = 1.0f - Clamp01(std::abs(place.x) / (_size.x * 0.5f));
    const float longitudinal = 1.0f - Clamp01(std::abs(place.z) / (_size.y * 0.5f));
    // The absolute value lets a bus count fully either way round: 0 and 180 degrees give 1, 60
    // gives 0.5, and 90 gives 0.
    const float heading = Clamp01(std::abs(Dot(bus.GetForward(), GetObject().GetForward())));
    // Dividing by their sum makes only the ratio of the weights matter; they must not add up to
    // zero.
    const float weights = _lateralWeight + _longitudinalWeight + _headingWeight;
    return (_lateralWeight * lateral + _longitudinalWeight * longitudinal + _headingWeight * heading) / weights;
}

// --- Its paint ---

void StopPointHighlight::WhenEnabled() {
    StopPoint& box = *GetComponent<StopPoint>();
    // Made once and kept while disabled. It has to exist before Reset below, which uses it
    // unchecked.
    if (!_renderer) {
        _renderer = &AddBoxPaint(GetObject(), box._size);
    }
    box.OnStopPointPosUpdated.Add(this, &StopPointHighlight::Reset);
    box.OnParkedDoorsOpened.Add(this, &StopPointHighlight::ShowDoorsOpen);
    box.OnDoorsClosedMid.Add(this, &StopPointHighlight::ShowDoorsClosedMid);
    box.OnAllPassengersIn.Add(this, &StopPointHighlight::Hide);
    Reset();
}

void StopPointHighlight::WhenDisabled() {
    StopPoint& box = *GetComponent<StopPoint>();
    box.OnStopPointPosUpdated.Remove(this, &StopPointHighlight::Reset);
    box.OnParkedDoorsOpened.Remove(this, &StopPointHighlight::ShowDoorsOpen);
    box.OnDoorsClosedMid.Remove(this, &StopPointHighlight::ShowDoorsClosedMid);
    box.OnAllPassengersIn.Remove(this, &StopPointHighlight::Hide);
}

void StopPointHighlight::Reset() {
    _hasOpenedDoorOnce = _hasRolled = false;
    ShowArrow(false);
    _renderer->GetObject().SetActive(true);
    _renderer->tint = ui::colors::sun;
}

void StopPointHighlight::EachFrame() {
    const Ref<VehicleController> bus = VehicleController::GetActive();
    ShowThroughBus(*_renderer, !_hasOpenedDoorOnce);
    if (bus && !_hasOpenedDoorOnce) {
        const bool isWellParked = GetComponent<StopPoint>()->GetLastParkingAccuracy() >= StopPoint::wellParked;
        _renderer->tint = isWellParked ? ui::colors::leaf : ui::colors::sun;
        CallToBox(*bus, isWellParked);
    }
}

// Who waits where his ride begins hasn't missed anything. An arrow over a box behind him would hang between his bus and
// whoever looks at it from there.
void StopPointHighlight::CallToBox(const VehicleController& bus, bool isWellParked) {
    constexpr float rolling = 1.0f; // m/s
    constexpr float around = 40.0f; // metres
    const Vector3 box = bus.GetObject().InverseTransformPoint(GetObject().GetPosition());
    const bool isWanted = !isWellParked && box.Length() < around;
    _hasRolled |= bus.GetSpeed() > rolling;
    const bool isTold = _missedBox.TryTell(GetObject(), bus, _hasRolled && isWanted);
    if (!isWanted || box.z < 0.0f) {
        ShowArrow(false);
    } else if (isTold) {
        // TryTell is true only on the frames when he is told, so in between the arrow stays as it
        // is, until the box is behind him, too far away or well parked in.
        ShowArrow(true);
    }
}

void StopPointHighlight::ShowArrow(bool isShown) {
    // Hung when first needed; hiding one that was never shown does nothing.
    if (isShown && !_arrow) {
        constexpr float overBus = 4.2f; // metres
        SceneObject& point = GetObject().AddChild("Arrow Point");
        point.SetLocalPosition({0.0f, overBus, 0.0f});
        _arrow = HangArrow(busArrow, &point, GetObject());
    }
    if (_arrow) {
        _arrow->SetActive(isShown);
    }
}

void StopPointHighlight::ShowDoorsOpen() {
    _hasOpenedDoorOnce = true;
    ShowArrow(false);
    _renderer->tint = ui::colors::leaf;
}

void StopPointHighlight::ShowDoorsClosedMid() { _renderer->tint = ui::colors::berry; }

// Reset turns the paint on again, when the box has moved or this is enabled anew.
void StopPointHighlight::Hide() { _renderer->GetObject().SetActive(false); }

} // namespace facilities
