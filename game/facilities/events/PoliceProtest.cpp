#include "game/facilities/events/PoliceProtest.h"

#include "engine/assets/Resources.h"
#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/vehicle/VehicleController.h"
#include "game/people/voices/PassengerVoiceSystem.h"

#include <cmath>

using namespace engine;

namespace facilities {

COMPONENT_CODE(PoliceProtest)

// Before the barriers and between them, in the lane that they close.
static bool IsInClosedLane(const SceneObject& gate, const VehicleController& bus) {
    constexpr float halfLane = 1.9f, before = 16.0f, beyond = 10.0f; // metres
    constexpr float rolling = 1.0f;                                  // m/s
    const Vector3 place = gate.InverseTransformPoint(bus.GetObject().GetPosition());
    return std::abs(place.x) < halfLane && place.z > -before && place.z < beyond && bus.GetSpeed() > rolling;
}

void PoliceProtest::EachFrame() {
    const Ref<VehicleController> bus = VehicleController::GetActive();
    if (!bus) {
        return;
    }
    if (!_hasProtested && IsInClosedLane(GetObject(), *bus)) {
        Protest();
    }
    if (Time::GetNow() < _looksUntil) {
        constexpr float turning = 240.0f; // degrees a second
        const Vector3 way = Flat(bus->GetObject().GetPosition() - _officer->GetPosition());
        _officer->SetRotation(
            RotateTowards(_officer->GetRotation(), Quaternion::LookRotation(way), turning * Time::GetDelta()));
    }
}

void PoliceProtest::Protest() {
    constexpr float toRead = 5.0f; // seconds
    _hasProtested = true;
    _looksUntil = Time::GetNow() + toRead;
    _whistle->PlayOneShot(Resources::Load<AudioClip>("Sounds/Road Events/Stop Whistle"), 2.0f);
    people::PassengerVoiceSystem::OnDialogueTriggered.Raise("Halt! This lane is closed. Use the other one!", toRead);
}

} // namespace facilities
