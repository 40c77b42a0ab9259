#include "game/devtools/proving/VehiclePhysicsProfile.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"

#include <algorithm>

using namespace engine;

namespace devtools {

DATA_ASSET_CODE(VehiclePhysicsProfileSO)
COMPONENT_CODE(VehiclePhysicsProfileApplier)
COMPONENT_CODE(VehiclePhysicsTuner)

// --- Which of the two ---

constexpr const char* storedVariant = "VehiclePhysicsVariant";

VehiclePhysicsVariant VehiclePhysicsExperiment::GetActive() {
    if (!s_Active) {
        const bool isModified = StoredSettings::GetText(storedVariant, "control") == "modified";
        s_Active = isModified ? VehiclePhysicsVariant::Modified : VehiclePhysicsVariant::Control;
    }
    return *s_Active;
}

void VehiclePhysicsExperiment::SetVariant(std::string_view value) {
    const std::string name = ToLower(Trim(value));
    if (name != "control" && name != "modified") {
        Log::Warning("[PhysicsAB] Unknown variant '" + name + "' — keeping Control.");
        return;
    }
    StoredSettings::SetText(storedVariant, name);
    StoredSettings::Save();
    s_Active = name == "modified" ? VehiclePhysicsVariant::Modified : VehiclePhysicsVariant::Control;
    Log::Info("[PhysicsAB] Player is now in group: " + name);
}

const BusPhysicsEntry* VehiclePhysicsProfileSO::TryGet(std::string_view busId) const {
    const auto entry = std::ranges::find(buses, busId, &BusPhysicsEntry::busId);
    return entry == buses.end() ? nullptr : &*entry;
}

// --- The bus ---

Routine VehiclePhysicsProfileApplier::ApplyLater() {
    co_await Seconds(applyDelay);
    Apply();
}

void VehiclePhysicsProfileApplier::Apply() {
    vehicleController = vehicleController ? vehicleController : GetObject().GetComponentInChildren<VehicleController>();
    if (!vehicleController) {
        Log::Error("[PhysicsAB] No vehicle controller was found on " + GetObject().GetName() + ".");
        return;
    }
    const bool isModified = VehiclePhysicsExperiment::GetActive() == VehiclePhysicsVariant::Modified;
    if (const Ref<Body> chassis = GetComponent<Body>(); chassis && isModified && !chassis->IsKinematic()) {
        chassis->maxDepenetrationSpeed = wallSlideSeparationSpeed;
    }
    const Ref<VehiclePhysicsProfileSO> profile = isModified ? modifiedProfile : controlProfile;
    if (!profile) {
        Log::Error("[PhysicsAB] This group has no profile.");
        return;
    }
    const std::string busId(Trim(ReplaceAll(GetObject().GetName(), "(Clone)", "")));
    const BusPhysicsEntry* entry = profile->TryGet(busId);
    if (!entry) {
        Log::Warning("[PhysicsAB] No entry named '" + busId + "' in " + profile->GetName() +
                     ". Check the busId strings match the bus name.");
        return;
    }
    ApplyToBody(*entry);
    VehicleEngine& engine = vehicleController->engine;
    engine.maxPower = entry->engineMaxPower > 0.0f ? entry->engineMaxPower : engine.maxPower;
    engine.powerLoss = entry->engineLossPercent;
    engine.spoolUpTime = entry->spoolUpTime;
    engine.revLimiterRpm = entry->revLimiterRPM;
    Transmission& gears = vehicleController->transmission;
    gears.SetUpshiftRpm(entry->upshiftRPM);
    gears.SetDownshiftRpm(entry->downshiftRPM);
    gears.shiftDuration = entry->shiftDuration;
    gears.postShiftBan = entry->postShiftBan;
    gears.finalGearRatio = entry->finalGearRatio;
    Log::Info(Format("[PhysicsAB] Applied '{0}' to {1} (mass {2}, power {3}, spool {4}).", profile->variantName, busId,
                     entry->mass, engine.maxPower, entry->spoolUpTime));
}

void VehiclePhysicsProfileApplier::ApplyToBody(const BusPhysicsEntry& entry) {
    if (const Ref<Body> chassis = vehicleController->GetComponent<Body>()) {
        chassis->mass = entry.mass;
    }
    for (const Ref<Body>& body : GetObject().GetComponentsInChildren<Body>(true)) {
        if (!bodyParentRigidbody && body->GetObject().GetName() == "Body Parent") {
            bodyParentRigidbody = body;
        }
    }
    if (!bodyParentRigidbody) {
        return;
    }
    bodyParentRigidbody->mass = entry.bodyParentMass;
    const Ref<ConfigurableJoint> joint = bodyParentRigidbody->GetComponent<ConfigurableJoint>();
    if (!joint) {
        Log::Warning("[PhysicsAB] The body of " + entry.busId + " has no joint; its values are skipped.");
        return;
    }
    _original = _original ? _original : Read(*joint);
    const bool isTuned =
        VehiclePhysicsExperiment::GetActive() == VehiclePhysicsVariant::Modified && entry.angularXSpring > 0.0f;
    SetJoint(*joint, isTuned ? JointValues{entry.lowAngularXLimit, entry.highAngularXLimit, entry.angularZLimit,
                                           entry.angularXSpring, entry.angularXDamper, entry.angularYZSpring,
                                           entry.angularYZDamper}
                             : *_original);
}

VehiclePhysicsProfileApplier::JointValues VehiclePhysicsProfileApplier::Read(const ConfigurableJoint& joint) {
    return {joint.lowAngularXLimit.limit,       joint.highAngularXLimit.limit,      joint.angularZLimit.limit,
            joint.angularXDrive.positionSpring, joint.angularXDrive.positionDamper, joint.angularYZDrive.positionSpring,
            joint.angularYZDrive.positionDamper};
}

void VehiclePhysicsProfileApplier::SetJoint(ConfigurableJoint& joint, const JointValues& values) {
    joint.lowAngularXLimit.limit = values[0];
    joint.highAngularXLimit.limit = values[1];
    joint.angularZLimit.limit = values[2];
    joint.angularXDrive.positionSpring = values[3];
    joint.angularXDrive.positionDamper = values[4];
    joint.angularYZDrive.positionSpring = values[5];
    joint.angularYZDrive.positionDamper = values[6];
}

// --- Any vehicle ---

void VehiclePhysicsTuner::WhenEnabled() {
    if (const Ref<Body> body = GetComponent<Body>()) {
        body->maxDepenetrationSpeed = maxDepenetration;
        body->maxAngularSpeed = maxAngular;
        body->solverVelocityIterations = solverVelocityIterations;
        body->solverIterations = solverIterations;
        body->isFast |= useContinuousDynamic;
    }
    if (!physicsMaterial) {
        return;
    }
    std::vector<Ref<Collider>> colliders = GetObject().GetComponents<Collider>();
    colliders.insert(colliders.end(), extraColliders.begin(), extraColliders.end());
    for (const Ref<Collider>& collider : colliders) {
        if (collider && !collider->IsTrigger()) {
            collider->material = std::make_shared<PhysicsMaterial>(*physicsMaterial);
        }
    }
}

} // namespace devtools
