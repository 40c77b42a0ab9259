#pragma once
// VehicleInput: gathers what the driver wants from all providers and lets others have a say before the vehicle obeys.
//
// Each frame: (1) with automatic input on, every provider is asked and the answers are merged; with it off, the values
// stay as they were last written. (2) OnModify is raised in both cases; what its listeners write counts. (3) The
// vehicle obeys.

#include "engine/core/Event.h"
#include "engine/maths/Maths.h"
#include "engine/scene/Component.h"

#include <vector>

namespace engine {

// A source of driving input on the vehicle or anywhere in the scene: on-screen controls, a keyboard, a gamepad. Answers
// one question for each thing that a driver can do; nothing by default.
class VehicleInputProvider : public Component {
    COMPONENT(VehicleInputProvider, Component)

public:
    static constexpr int noGear = -999; // no direct request for a gear

    virtual float GetThrottle() { return 0.0f; } // 0..1
    virtual float GetBrake() { return 0.0f; }
    virtual float GetSteering() { return 0.0f; } // -1 left, 1 right
    virtual float GetHandbrake() { return 0.0f; }
    virtual float GetClutch() { return 0.0f; }
    // These are true in the one frame of the request ...
    virtual bool GetEngineStartStop() { return false; }
    virtual bool GetExtraLights() { return false; }
    virtual bool GetHighBeamLights() { return false; }
    virtual bool GetHazardLights() { return false; }
    // ... but for the horn and the boost, which hold.
    virtual bool GetHorn() { return false; }
    virtual bool GetLeftBlinker() { return false; }
    virtual bool GetLowBeamLights() { return false; }
    virtual bool GetRightBlinker() { return false; }
    virtual bool GetShiftDown() { return false; }
    virtual int GetShiftInto() { return noGear; }
    virtual bool GetShiftUp() { return false; }
    virtual bool GetTrailerAttachDetach() { return false; }
    virtual bool GetFlipOver() { return false; }
    virtual bool GetBoost() { return false; }
    virtual bool GetCruiseControl() { return false; }

    // All that are active and enabled.
    static const std::vector<Ref<VehicleInputProvider>>& GetAll();

protected:
    virtual void WhenEnabled();
    virtual void WhenDisabled();
};

// What all providers together want.
struct VehicleInputValues {
    float throttle = 0.0f;
    float brake = 0.0f;
    float steering = 0.0f;
    float handbrake = 0.0f;
    float clutch = 0.0f;
    bool engineStartStop = false;
    bool extraLights = false;
    bool highBeamLights = false;
    bool hazardLights = false;
    bool horn = false;
    bool leftBlinker = false;
    bool lowBeamLights = false;
    bool rightBlinker = false;
    bool shiftDown = false;
    int shiftInto = VehicleInputProvider::noGear;
    bool shiftUp = false;
    bool trailerAttachDetach = false;
    bool flipOver = false;
    bool boost = false;
    bool cruiseControl = false;
};

class VehicleInput {
public:
    // Written by the providers, then by whoever listens to OnModify.
    VehicleInputValues values;
    bool isAutomatic = true; // asks the providers
    // In reverse the throttle brakes and the brake drives, so that one pedal always means "that way".
    bool swapsInReverse = true;
    RECORD(VehicleInput, isAutomatic, swapsInReverse)

    Event<> OnModify;

    // Throttle as positive, brake as negative.
    float GetVertical() const { return values.throttle - values.brake; }
    void SetVertical(float vertical);
    void ResetShiftRequests();
    // For whoever steers by himself in OnModify: a share of the full angle, whatever the speed.
    void SteerFreely(float steering);
    bool IsSteeredFreely() const { return _isSteeredFreely; }

    // What the driver's pedals say after OnModify, before any swap in reverse.
    float GetRawThrottle() const { return _rawThrottle; }
    float GetRawBrake() const { return _rawBrake; }
    // What the vehicle obeys.
    float GetThrottle() const { return _throttle; }
    float GetBrake() const { return _brake; }

    void Process(bool isInReverse);

private:
    void AskProviders();
    void Merge(VehicleInputProvider& provider);

    bool _isSteeredFreely = false;
    float _rawThrottle = 0.0f;
    float _rawBrake = 0.0f;
    float _throttle = 0.0f;
    float _brake = 0.0f;
};

} // namespace engine
