#pragma once
// VehicleEngine: makes torque out of throttle and engine speed. It never starts by itself.

#include "engine/core/Event.h"
#include "engine/core/Fields.h"
#include "engine/maths/Curve.h"
#include "engine/maths/Maths.h"

#include <functional>
#include <vector>

namespace engine {

inline constexpr float rpmPerRadian = 60.0f / (2.0f * pi); // from radians a second

class VehicleEngine {
public:
    float maxPower = 210.0f; // kW
    // Share of the power over the engine's speed, 0..1 of the rev limit.
    Curve powerCurve = GetDieselCurve();
    float powerLoss = 0.12f; // share that is lost on the way to the wheels
    float idleRpm = 600.0f;
    float revLimiterRpm = 2500.0f;
    float startDuration = 1.0f;   // seconds that the starter turns
    float brakingTorque = 300.0f; // N m with which it holds back at the rev limit when no pedal is pressed

    // A charger lifts the power by this factor once it has spun up under load.
    bool hasForcedInduction = true;
    float powerGainMultiplier = 1.1f;
    float spoolUpTime = 0.8f; // seconds

    RECORD(VehicleEngine, maxPower, powerCurve, powerLoss, idleRpm, revLimiterRpm, startDuration, brakingTorque,
           hasForcedInduction, powerGainMultiplier, spoolUpTime)

    // Factors that are asked for whenever power is worked out: wear, upgrades, an empty tank.
    Token AddPowerModifier(const Object* owner, std::function<float()> modifier);
    void RemovePowerModifier(Token token);

    void Start();
    void Stop();
    bool IsIgnitionOn() const { return _isIgnitionOn; }
    bool IsStarterActive() const { return _isIgnitionOn && !_isRunning; }
    bool IsRunning() const { return _isRunning; }
    Event<> OnStarted;
    Event<> OnStopped;

    float GetRpm() const { return _rpm; }
    float GetRpmShare() const { return _rpm / revLimiterRpm; } // 0..1
    float GetLoad() const { return _load; }                    // 0..1
    // kW that it could give now, or at another share of its rev limit.
    float GetAvailablePower() const { return GetAvailablePower(GetRpmShare()); }
    float GetAvailablePower(float rpmShare) const;

    // N m with which it holds back what turns it, when no fuel comes.
    float GetBrakingTorque() const;

    // One step: `wheelRpm` is how fast the wheels would turn the engine, and `isCoupled` whether they do; while they
    // don't, it keeps up with them all the same, ready for the gear that comes. Returns the torque for the gearbox in
    // newton metres.
    float Step(float throttle, float wheelRpm, bool isCoupled, float seconds);

    static Curve GetDieselCurve();

private:
    struct Modifier {
        Token token;
        Ref<const Object> owner;
        bool hasOwner;
        std::function<float()> factor;
    };

    std::vector<Modifier> _modifiers;
    Token _lastToken = 0;
    bool _isIgnitionOn = false;
    bool _isRunning = false;
    float _starterTime = 0.0f;
    float _rpm = 0.0f;
    float _load = 0.0f;
    float _charge = 0.0f; // of the charger, 0..1
};

} // namespace engine
