/*
 * Connects the driving of a bus with its passengers and stops. States, door events and passenger
 * counts come from the bridge; from them it decides whether the door may open or close, and raises
 * events of its own. It also keeps the bus still: EachFrame either renews a hold, which makes the
 * bodies kinematic, or settles an idle bus once. Arriving at a stop, closing the door there and
 * being placed start the hold, and HandleHeldInput ends it when a pedal is pressed.
 */
#include "game/vehicle/BusController.h"

#include "engine/core/Log.h"
#include "engine/physics/Physics.h"
#include "engine/vehicle/VehicleController.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/vehicle/BusEvents.h"
#include "game/vehicle/passengers/BusPassengerBridgeBase.h"
#include "game/vehicle/passengers/PassengerModule.h"

using engine::Body;
using engine::Ref;

namespace vehicle {

COMPONENT_CODE(BusController)

static constexpr float kilometresAnHour = 3.6f; // from m/s

void BusController::WhenEnabled() { ListenToBridge(); }

void BusController::WhenStarted() {
    if (!busPassengerBridge) {
        busPassengerBridge = GetComponentInChildren<BusPassengerBridgeBase>();
    }
    if (!vehicleController) {
        vehicleController = GetComponent<engine::VehicleController>();
    }
    // WhenEnabled can't listen to a bridge that is only found here, so it is done again.
    ListenToBridge();
    Initialize();
}

void BusController::ListenToBridge() {
    // Leaving first keeps the handlers from being added twice, since both WhenEnabled and
    // WhenStarted come here.
    LeaveBridge();
    if (busPassengerBridge) {
        busPassengerBridge->OnDoorOpened.Add(this, &BusController::OnDoorOpened);
        busPassengerBridge->OnDoorClosed.Add(this, &BusController::OnDoorClosed);
        busPassengerBridge->OnPassengerCountUpdated.Add(this, &BusController::HandlePassengerUpdated);
    }
}

void BusController::LeaveBridge() {
    if (busPassengerBridge) {
        busPassengerBridge->OnDoorOpened.Remove(this, &BusController::OnDoorOpened);
        busPassengerBridge->OnDoorClosed.Remove(this, &BusController::OnDoorClosed);
        busPassengerBridge->OnPassengerCountUpdated.Remove(this, &BusController::HandlePassengerUpdated);
    }
}

void BusController::WhenDisabled() {
    // Frees the bodies and takes the handler off the input, as EachFrame and the pedals no longer
    // look after the hold.
    SetVehicleStopHold(false);
    LeaveBridge();
    // Drops the listeners of others as well; they have to subscribe again when the bus is enabled
    // once more.
    OnBusDoorStatusUpdated.Clear();
    OnBusDoorNeedToBeClosed.Clear();
    OnBusParkedAtBusStopUpdated.Clear();
}

// --- State ---

bool BusController::HasState(BusState state) const { return busPassengerBridge && busPassengerBridge->HasState(state); }

bool BusController::HasState(std::initializer_list<BusState> states) const {
    return busPassengerBridge && busPassengerBridge->HasState(states);
}

void BusController::AddBusState(BusState state) {
    if (busPassengerBridge) {
        busPassengerBridge->AddBusState(state);
    }
}

void BusController::RemoveBusState(BusState state) {
    if (busPassengerBridge) {
        busPassengerBridge->RemoveBusState(state);
    }
}

bool BusController::IsParkedAtRestStopAndNotReadyToLeave() const {
    return IsParkedAtRestStop() && !HasState(BusState::ReadyToLeaveReststop);
}

bool BusController::IsParkedAtRestStopAndReadyToLeave() const {
    return HasState(BusState::AtReststop | BusState::ReadyToLeaveReststop);
}

// Before the bodies of the step meet: a bus that runs into something is still on the move then, however hard it is
// stopped.
void BusController::EachPhysicsStep() {
    constexpr float standstill = 0.3f; // m/s
    if (vehicleController) {
        const bool drives = vehicleController->input.GetThrottle() > _idleSettleInputThreshold;
        // Speed only decides when standing begins; after that just the throttle ends it. A
        // standing bus that is pushed to 1 m/s still counts as standing, while one that creeps at
        // 0.2 m/s with the throttle pressed doesn't.
        _isStanding = !drives && (_isStanding || vehicleController->GetSpeed() < standstill);
    }
}

// In m/s, unlike IsSlow: this limit is 3.6 km/h, while IsSlow asks for less than 2 km/h, about
// 0.56 m/s.
bool BusController::IsStoppedAtStop() const { return vehicleController->GetSpeed() < 1.0f; }

float BusController::GetCurrentSpeed() const { return vehicleController->GetSpeed() * kilometresAnHour; }

float BusController::GetInputSteering() const { return vehicleController->input.values.steering; }

int BusController::GetCurrentPassengerCount() const {
    return busPassengerBridge ? busPassengerBridge->GetCurrentPassengerCount() : 0;
}

void BusController::HandlePassengerUpdated(int count, Ref<IPassenger>) { OnPassengersCountUpdated.Raise(count); }

bool BusController::IsReadyToSetOut() const {
    return HasState(BusState::AtDeparturePoint) && IsThereAnyPassenger() && IsRequiredPassengersBoarded();
}

// --- Doors ---

bool BusController::IsSlow() const { return GetCurrentSpeed() < 2.0f; }

bool BusController::CanOpenDoor() const {
    if (isPassengerDoorOpen || !_isStoppedOnStopMarker || !IsSlow()) {
        return false;
    }
    // A rest stop is looked at first: there the door opens only until the bus is ready to leave.
    // Elsewhere it is enough to be parked at a bus stop.
    return IsParkedAtRestStop() ? IsParkedAtRestStopAndNotReadyToLeave() : IsParkedAtBusStop();
}

// Each kind of stop has its own condition. A rest stop wants the bus ready to leave and the
// required passengers on board, a departure point wants them on board, and a terminus wants the
// bus empty. Away from stops, and at the remaining ones, an open door may close at any time.
bool BusController::CanCloseDoor() const {
    if (!isPassengerDoorOpen) {
        return false;
    }
    if (IsParkedAtRestStop()) {
        return IsSlow() && IsParkedAtRestStopAndReadyToLeave() && IsRequiredPassengersBoarded();
    }
    if (!IsParkedAtBusStop()) {
        return true;
    }
    if (HasState(BusState::AtDeparturePoint)) {
        return IsSlow() && IsRequiredPassengersBoarded();
    }
    if (HasState(BusState::AtTerminusPoint)) {
        return IsSlow() && !IsThereAnyPassenger();
    }
    return true;
}

bool BusController::NeedToCloseDoor() const {
    if (HasState(BusState::AtStopPoint | BusState::AtDeparturePoint)) {
        return isPassengerDoorOpen && IsRequiredPassengersBoarded();
    }
    if (IsParkedAtRestStop()) {
        return isPassengerDoorOpen && IsRequiredPassengersBoarded() && IsParkedAtRestStopAndReadyToLeave();
    }
    return isPassengerDoorOpen && !HasState(BusState::AtStopPoint | BusState::AtTerminusPoint);
}

void BusController::OnDoorOpened() {
    // The base class has its turn first, since NeedToCloseDoor and PlayDoorSound read
    // isPassengerDoorOpen.
    BusControllerBase::OnDoorOpened();
    const bool isAtStop = HasState(BusState::AtStopPoint) || HasState(BusState::AtIntermediatePoint);
    if (isAtStop && !IsParkedAtRestStop()) {
        OpenCloseAllLuggageDoors(true);
    }
    PlayDoorSound();
    if (NeedToCloseDoor()) {
        OnBusDoorNeedToBeClosed.Raise(true);
    }
    OnBusDoorStatusUpdated.Raise(true);
}

void BusController::OnDoorClosed() {
    // Keeps the bus from rolling off once the door is closed. From then on the next press of a
    // pedal can end the hold.
    if (IsParkedAtAnyStop() && IsStoppedAtStop()) {
        SetVehicleStopHold(true);
    }
    BusControllerBase::OnDoorClosed();
    PlayDoorSound();
    OnBusDoorNeedToBeClosed.Raise(false);
    OnBusDoorStatusUpdated.Raise(false);
}

void BusController::PlayDoorSound() {
    if (!_doorAudioSource) {
        foundation::GameDebug::LogError("Door Audio Source Not Set");
        return;
    }
    _doorAudioSource->Stop();
    _doorAudioSource->clip = isPassengerDoorOpen ? _doorOpenAudio : _doorCloseAudio;
    _doorAudioSource->Play();
}

// --- Stops ---

void BusController::OnBusParkedAtStop(bool status) {
    // Arriving only holds the bus and reports the check point. That it is parked is raised later,
    // by TriggerBusDoorOpenedAtStop; leaving is raised at once.
    if (status) {
        SetVehicleStopHold(true);
        BusEvents::OnBusReachedCheckPoint.Raise();
    } else {
        RaiseParked(false);
    }
}

void BusController::TriggerBusDoorOpenedAtStop() { RaiseParked(true); }

void BusController::RaiseParked(bool status) {
    // A rest stop goes before the other kinds, and at a terminus neither event is raised.
    if (IsParkedAtRestStop()) {
        OnBusParkedAtRestStopUpdated.Raise(status);
    } else if (!HasState(BusState::AtTerminusPoint)) {
        OnBusParkedAtBusStopUpdated.Raise(status);
    }
}

void BusController::HandleOnBusStoppedAtStop(bool isBusStopped) {
    _isStoppedOnStopMarker = isBusStopped;
    OnBusStoppedAtStop.Raise(isBusStopped);
}

void BusController::ToggleVehicleInput(bool isOn) {
    vehicleController->input.isAutomatic = isOn;
    if (!isOn) {
        vehicleController->input.values = {}; // a key that was held doesn't stay down
    }
}

void BusController::EachFrame() {
    if (_holdVehicleAtStop) {
        // Renewed in each frame, so that a body which something else has made movable is caught
        // again.
        ApplyStopHold();
    } else {
        TrySettleIdle();
    }
}

// Takes away the creep of a bus that nobody drives, once each time that it comes to rest.
void BusController::TrySettleIdle() {
    if (!vehicleController || !vehicleController->GetBody()) {
        return;
    }
    const engine::VehicleInputValues& input = vehicleController->input.values;
    const float speed = vehicleController->GetSpeed();
    const float pressed = std::max({input.throttle, input.brake, input.handbrake});
    // Arming and settling have limits of their own, so that a speed which trembles around one of
    // them doesn't settle the bus again and again.
    if (pressed > _idleSettleInputThreshold || speed > _idleSettleRearmSpeed) {
        _idleSettleArmed = true;
        return;
    }
    // Only on the ground: taking away the velocity in the air would halt a fall.
    if (_idleSettleArmed && speed <= _idleSettleSpeedThreshold && vehicleController->IsGrounded()) {
        SettleVehiclePhysics(true);
        _idleSettleArmed = false;
    }
}

void BusController::SettleVehiclePhysics(bool clearBodyVelocity) {
    if (!vehicleController) {
        return;
    }
    vehicleController->transmission.ShiftInto(0, true);
    if (clearBodyVelocity) {
        vehicleController->GetBody()->SetVelocity({});
        vehicleController->GetBody()->SetAngularVelocity({});
    }
    // Wheels that still turned would push the resting body on.
    for (const Ref<engine::VehicleWheel>& wheel : vehicleController->GetWheels()) {
        wheel->SetAngularVelocity(0.0f);
    }
    vehicleController->WakeWheels();
}

void BusController::SetVehicleStopHold(bool hold) {
    // Arriving, closing the door and being placed may each ask for a hold that is already on. The
    // old value keeps the bodies from being collected, and the handler from being added, a second
    // time.
    const bool wasHeld = std::exchange(_holdVehicleAtStop, hold);
    if (!vehicleController) {
        return;
    }
    if (hold) {
        if (!wasHeld) {
            _stopHoldBodies = CollectHoldBodies();
            vehicleController->input.OnModify.Add(this, &BusController::HandleHeldInput);
        }
        // Holds at once instead of waiting for the next frame.
        ApplyStopHold();
    } else if (wasHeld) {
        vehicleController->input.OnModify.Remove(this, &BusController::HandleHeldInput);
        for (const Ref<Body>& body : std::exchange(_stopHoldBodies, {})) {
            // A body may have been destroyed during the hold.
            if (body) {
                body->SetKinematic(false);
            }
        }
        vehicleController->WakeWheels();
        // A bus that is released but not driven away can settle once more.
        _idleSettleArmed = true;
    }
}

void BusController::ApplyStopHold() {
    if (!vehicleController) {
        return;
    }
    ClearDriveInput();
    for (const Ref<Body>& body : _stopHoldBodies) {
        if (body && !body->IsKinematic()) {
            body->SetKinematic(true);
        }
    }
    SettleVehiclePhysics(true);
}

void BusController::ClearDriveInput() {
    engine::VehicleInput& input = vehicleController->input;
    // Steering isn't touched, so the wheels can be turned during the hold.
    input.values.throttle = 0.0f;
    input.values.brake = 0.0f;
    input.values.handbrake = 0.0f;
    // A gear that was asked for during the hold is dropped, so that it isn't shifted into
    // afterwards.
    input.ResetShiftRequests();
}

// With the door closed a pedal ends the hold; else pedals do nothing.
void BusController::HandleHeldInput() {
    const engine::VehicleInput& input = vehicleController->input;
    const bool isPressed = std::max(input.values.throttle, input.values.brake) > _idleSettleInputThreshold;
    // ToggleVehicleInput sets isAutomatic, so a bus whose input is switched off stays held. When
    // the hold ends, the pedal's value is left in place and the same press already drives the bus.
    if (isPressed && !isPassengerDoorOpen && input.isAutomatic) {
        SetVehicleStopHold(false);
    } else {
        ClearDriveInput();
    }
}

// Those of its passengers stay free.
std::vector<Ref<Body>> BusController::CollectHoldBodies() const {
    const Ref<PassengerModule> passengers = GetComponentInChildren<PassengerModule>(true);
    std::vector<Ref<Body>> bodies = GetObject().GetComponentsInChildren<Body>(true);
    std::erase_if(bodies, [&](const Ref<Body>& body) {
        // Without a PassengerModule no body is left out.
        return passengers && body->GetObject().IsChildOf(passengers->GetObject());
    });
    return bodies;
}

void BusController::SetBusPosition() {
    // A second move would find the bodies already frozen, remember them as kinematic and hand them
    // back like that.
    if (_placing) {
        engine::Log::Warning("[BusController] SetBusPosition() called while a move is already running - ignored.");
        return;
    }
    _placing = StartRoutine(PlaceAtStop());
}

namespace {

// Bodies that are moved by hand; they get back what they were, however that ends.
struct FrozenBodies {
    struct Memory {
        Ref<Body> body;
        bool wasKinematic;
        engine::Interpolation interpolation;
    };

    std::vector<Memory> memories;

    explicit FrozenBodies(const std::vector<Ref<Body>>& bodies) {
        for (const Ref<Body>& body : bodies) {
            // Remembered before the next two lines overwrite it.
            memories.push_back({body, body->IsKinematic(), body->interpolation});
            body->SetKinematic(true);
            // Interpolation blends between two poses, which would show the jump as a glide.
            body->interpolation = engine::Interpolation::None;
        }
    }

    ~FrozenBodies() {
        for (const Memory& memory : memories) {
            if (memory.body) {
                memory.body->SetKinematic(memory.wasKinematic);
                memory.body->interpolation = memory.interpolation;
            }
        }
    }

    // A copy would hand the bodies back a second time.
    FrozenBodies(const FrozenBodies&) = delete;
    FrozenBodies& operator=(const FrozenBodies&) = delete;
};

} // namespace

engine::Routine BusController::PlaceAtStop() {
    {
        // The block gives the bodies back before the hold begins. If it lasted until the end of
        // the routine, its destructor would undo the hold and make them movable again.
        const FrozenBodies frozen(CollectHoldBodies());
        if (busPassengerBridge) { // at once: the view changes in the same frame
            busPassengerBridge->SetBusPosition(GetObject());
        }
        // The bodies stay frozen until the next physics step, so that the new place is taken over
        // before they can move.
        co_await engine::NextPhysicsStep();
    }
    SetVehicleStopHold(true);
}

} // namespace vehicle
