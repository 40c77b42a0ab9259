#pragma once
// Two tunings of the player's bus to compare on the proving ground: as it always was, and the newer one, whose body
// rocks on its chassis. Buses of rides carry neither: they drive as the garage has built them.
//
//   VehiclePhysicsExperiment::SetVariant("modified");
//   bus.GetComponent<VehiclePhysicsProfileApplier>()->Apply();

#include "engine/assets/DataAsset.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/scene/Routine.h"
#include "engine/vehicle/VehicleController.h"

#include <array>
#include <optional>

namespace devtools {

GAME_ENUM(VehiclePhysicsVariant, int, Control, Modified)

class VehiclePhysicsExperiment {
public:
    static VehiclePhysicsVariant GetActive();
    static void SetVariant(std::string_view value); // "control" or "modified"; others change nothing
    static void SetVariant(VehiclePhysicsVariant variant) {
        SetVariant(variant == VehiclePhysicsVariant::Modified ? "modified" : "control");
    }
    static void Forget() { s_Active.reset(); } // the next question reads the stored setting

private:
    static inline std::optional<VehiclePhysicsVariant> s_Active;
};

struct BusPhysicsEntry {
    std::string busId;      // the name of its object
    float mass = 12'000.0f; // kg
    float bodyParentMass = 3000.0f;
    float engineMaxPower = 0.0f; // kW; 0 leaves it
    float spoolUpTime = 0.8f;    // seconds
    float revLimiterRPM = 2500.0f;
    float upshiftRPM = 2200.0f;
    float downshiftRPM = 1300.0f;
    float shiftDuration = 0.4f; // seconds
    float postShiftBan = 0.6f;
    float finalGearRatio = 4.0f;
    float engineLossPercent = 0.12f;
    // How the body rocks: degrees, N m for each radian, and for each radian a second. A spring of 0 keeps its joint.
    float lowAngularXLimit = 0.0f;
    float highAngularXLimit = 0.0f;
    float angularZLimit = 0.0f;
    float angularXSpring = 0.0f;
    float angularXDamper = 0.0f;
    float angularYZSpring = 0.0f;
    float angularYZDamper = 0.0f;
    RECORD(BusPhysicsEntry, busId, mass, bodyParentMass, engineMaxPower, spoolUpTime, revLimiterRPM, upshiftRPM,
           downshiftRPM, shiftDuration, postShiftBan, finalGearRatio, engineLossPercent, lowAngularXLimit,
           highAngularXLimit, angularZLimit, angularXSpring, angularXDamper, angularYZSpring, angularYZDamper)
};

class VehiclePhysicsProfileSO : public engine::DataAsset {
    DATA_ASSET(VehiclePhysicsProfileSO, DataAsset)

public:
    std::string variantName = "control";
    std::vector<BusPhysicsEntry> buses;
    FIELDS(variantName, buses)

    const BusPhysicsEntry* TryGet(std::string_view busId) const; // null for none
};

// On the root of a bus.
class VehiclePhysicsProfileApplier : public engine::Component {
    COMPONENT(VehiclePhysicsProfileApplier, Component)

public:
    engine::Ref<VehiclePhysicsProfileSO> controlProfile;
    engine::Ref<VehiclePhysicsProfileSO> modifiedProfile;
    engine::Ref<engine::VehicleController> vehicleController;
    engine::Ref<engine::Body> bodyParentRigidbody; // else the one on "Body Parent"
    float wallSlideSeparationSpeed = 2.5f;         // m/s at which the newer tuning leaves a wall
    float applyDelay = 1.0f;                       // seconds after its start
    FIELDS(controlProfile, modifiedProfile, vehicleController, bodyParentRigidbody, wallSlideSeparationSpeed,
           applyDelay)

    void Apply();

private:
    // The seven values of a joint, in the order of BusPhysicsEntry.
    using JointValues = std::array<float, 7>;
    static JointValues Read(const engine::ConfigurableJoint& joint);
    static void SetJoint(engine::ConfigurableJoint& joint, const JointValues& values);

    void WhenStarted() { StartRoutine(ApplyLater()); }
    engine::Routine ApplyLater();
    void ApplyToBody(const BusPhysicsEntry& entry);

    std::optional<JointValues> _original; // as it was before the first change
};

// Solver and material of any vehicle that carries it, each time it is switched on.
class VehiclePhysicsTuner : public engine::Component {
    COMPONENT(VehiclePhysicsTuner, Component)

public:
    std::optional<engine::PhysicsMaterial> physicsMaterial;
    std::vector<engine::Ref<engine::Collider>> extraColliders; // of its children
    float maxDepenetration = 2.0f;                             // m/s
    float maxAngular = 3.0f;                                   // radians a second
    int solverVelocityIterations = 4;
    int solverIterations = 16;
    bool useContinuousDynamic = true;
    FIELDS(physicsMaterial, extraColliders, maxDepenetration, maxAngular, solverVelocityIterations, solverIterations,
           useContinuousDynamic)

private:
    void WhenEnabled();
};

} // namespace devtools
