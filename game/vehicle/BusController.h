#pragma once
// BusController: the player's bus at its stops. Says when its doors may open and close, and holds the bus still while
// it stands at a stop: with the door closed, a pedal ends the hold.

#include "engine/audio/AudioSource.h"
#include "game/vehicle/BusControllerBase.h"
#include "game/vehicle/passengers/BusState.h"

#include <initializer_list>

namespace engine {
class Body;
class VehicleController;
} // namespace engine

namespace vehicle {

class BusPassengerBridgeBase;
class IPassenger;

class BusController : public BusControllerBase {
    COMPONENT(BusController, BusControllerBase)

public:
    engine::Ref<engine::VehicleController> vehicleController; // found on the same object when it isn't set
    engine::Ref<BusPassengerBridgeBase> busPassengerBridge;   // found on the bus when it isn't set

    // --- The flags of the bus, which its passengers' side keeps ---

    bool HasState(BusState state) const;
    bool HasState(std::initializer_list<BusState> states) const;
    void AddBusState(BusState state);
    void RemoveBusState(BusState state);
    bool IsParkedAtAnyStop() const { return IsParkedAtBusStop() || IsParkedAtRestStop(); }
    bool IsParkedAtBusStop() const { return HasState(BusState::AtStopPoint); }
    bool IsParkedAtRestStop() const { return HasState(BusState::AtReststop); }
    bool IsParkedAtRestStopAndNotReadyToLeave() const;
    bool IsParkedAtRestStopAndReadyToLeave() const;

    // --- Motion and passengers ---

    bool IsStoppedAtStop() const; // slower than 1 m/s
    // Since the driver halted it, until he drives on. Others may push it meanwhile: what it then touches isn't his
    // doing.
    bool IsStanding() const { return _isStanding; }
    bool IsParkedAtStop() const { return IsStoppedAtStop() && isPassengerDoorOpen; }
    float GetCurrentSpeed() const;  // km/h
    float GetInputSteering() const; // -1 left, 1 right
    int GetCurrentPassengerCount() const;
    bool IsThereAnyPassenger() const { return GetCurrentPassengerCount() > 0; }
    // How many must be aboard before the door may close at a departure or a rest stop.
    void SetRequiredPassengersCount(int count) { _requiredPassengersCount = count; }
    bool IsRequiredPassengersBoarded() const { return GetCurrentPassengerCount() >= _requiredPassengersCount; }
    // All who waited at the first stand are in, and it hasn't left that yet.
    bool IsReadyToSetOut() const;

    // --- Doors ---

    bool IsDoorOpen() const { return isPassengerDoorOpen; }
    bool CanOpenDoor() const;     // the door button may open it now
    bool CanCloseDoor() const;    // the door button may close it now
    bool NeedToCloseDoor() const; // it is open, and nothing is left to do at the stop
    void OnDoorOpened() override;
    void OnDoorClosed() override;

    // --- Stops ---

    // Parked: holds the bus. It stays held when it is told that it isn't parked any more; only a pedal ends that.
    void OnBusParkedAtStop(bool status);
    void TriggerBusDoorOpenedAtStop();
    // The bus came to rest on the marker of a stop, or left it.
    void HandleOnBusStoppedAtStop(bool isBusStopped);
    // Puts the bus into its place at the stop and holds it there.
    void SetBusPosition();
    bool IsHeldAtStop() const { return _holdVehicleAtStop; }
    // Neutral, wheels braked; also stops the body when told to.
    void SettleVehiclePhysics(bool clearBodyVelocity);
    // Whether the vehicle reads pedals, wheel and keys. Without, it keeps the last that it was told.
    void ToggleVehicleInput(bool isOn);

    engine::Event<bool> OnBusDoorStatusUpdated;  // open?
    engine::Event<bool> OnBusDoorNeedToBeClosed; // true asks the driver to close it, false ends that
    engine::Event<bool> OnBusStoppedAtStop;      // on a marker?
    engine::Event<bool> OnBusParkedAtBusStopUpdated;
    engine::Event<bool> OnBusParkedAtRestStopUpdated;
    engine::Event<int> OnPassengersCountUpdated;

    engine::Ref<engine::AudioSource> _doorAudioSource;
    engine::Ref<engine::AudioClip> _doorOpenAudio;
    engine::Ref<engine::AudioClip> _doorCloseAudio;

    FIELDS(vehicleController, busPassengerBridge, _doorAudioSource, _doorOpenAudio, _doorCloseAudio,
           _idleSettleSpeedThreshold, _idleSettleRearmSpeed, _idleSettleInputThreshold, _requiredPassengersCount)

private:
    void WhenEnabled();
    void WhenDisabled();
    void WhenStarted();
    void EachFrame();
    void EachPhysicsStep();

    bool IsSlow() const;
    void RaiseParked(bool status);
    void PlayDoorSound();
    void HandlePassengerUpdated(int count, engine::Ref<IPassenger> passenger);
    void ListenToBridge();
    void LeaveBridge();

    void TrySettleIdle();
    void SetVehicleStopHold(bool hold);
    void ApplyStopHold();
    void ClearDriveInput();
    void HandleHeldInput();
    std::vector<engine::Ref<engine::Body>> CollectHoldBodies() const;
    engine::Routine PlaceAtStop();

    float _idleSettleSpeedThreshold = 0.25f; // m/s at which a bus that nobody drives is stopped for good
    float _idleSettleRearmSpeed = 0.75f;     // m/s above which that may happen again
    float _idleSettleInputThreshold = 0.05f; // of a pedal; less is a resting foot

    int _requiredPassengersCount = 0;
    bool _isStoppedOnStopMarker = false;
    bool _idleSettleArmed = true;
    bool _isStanding = true;
    bool _holdVehicleAtStop = false;
    engine::RoutineRef _placing;                            // while the bus is put into its place
    std::vector<engine::Ref<engine::Body>> _stopHoldBodies; // frozen by the hold
};

} // namespace vehicle
