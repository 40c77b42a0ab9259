/*
 * Swings parts of a vehicle on damped springs, driven by how far its body moves and turns. In each
 * managed step the driver works out both differences, gives them to its parts as impulses and then
 * lets the springs advance, so a movement shows in the same step. Each axis has its own spring,
 * found by the same index.
 */
#include "game/vehicle/springs/SpringClass.h"

#include "engine/maths/Maths.h"
#include "game/foundation/device/DeviceTierManager.h"
#include "game/foundation/updates/ManagedUpdateHub.h"
#include "game/vehicle/springs/VisualBodyRoll.h"

#include <cmath>

using namespace engine;

namespace vehicle {

COMPONENT_CODE(SpringClass)
COMPONENT_CODE(BodySpring3AxisPositionRotationDelta)

static float Pick(Vector3 vector, SpringAxis axis) {
    // The enum starts with None, so X, Y and Z lie one above the vector's indices 0, 1 and 2.
    return axis == SpringAxis::None ? 0.0f : vector[static_cast<int>(axis) - 1];
}

void SpringClass::WhenCreated() {
    SceneObject* next = &GetObject();
    _springs.assign(axes.size(), {});
    for (std::size_t i = 0; i < axes.size(); ++i) {
        // An axis without a part takes the object at its own depth: the first this object, the
        // second its first child, and so on. An assigned part still uses up one level. Where the
        // children run out the part stays empty, and UpdateSpring passes over it.
        axes[i].part = axes[i].part ? axes[i].part : Ref<SceneObject>(next);
        next = next && next->GetChildCount() > 0 ? &next->GetChild(0) : nullptr;
        _springs[i].rest = axes[i].part ? Pick(axes[i].part->GetLocalEulerAngles(), axes[i].output) : 0.0f;
    }
}

// It swings once, as it has just been hung up.
void SpringClass::WhenEnabled() { ApplyImpulse({0, 10, 0}, {10, 0, 0}); }

// Changes only the velocities; the angles follow in UpdateSpring. A move of 0.2 along the chosen
// axis adds 0.2 degrees a second at a factor of 1.
void SpringClass::ApplyImpulse(Vector3 posDelta, Vector3 rotDelta) {
    for (std::size_t i = 0; i < axes.size(); ++i) {
        _springs[i].velocity += Pick(posDelta, axes[i].byPosition) * deltaFactorsPos;
        _springs[i].velocity += Pick(rotDelta, axes[i].byRotation) * deltaFactorsRot;
    }
}

void SpringClass::UpdateSpring(float seconds) {
    for (std::size_t i = 0; i < axes.size(); ++i) {
        if (!axes[i].part) {
            continue;
        }
        Spring& spring = _springs[i];
        VisualBodyRoll::Integrate(spring.angle, spring.velocity, spring.rest, springStrength, dampings, seconds);
        spring.angle = Clamp(spring.angle, spring.rest - maxAngle, spring.rest + maxAngle);
        Vector3 angles = axes[i].part->GetLocalEulerAngles();
        angles[static_cast<int>(axes[i].output) - 1] = spring.angle;
        axes[i].part->SetLocalEulerAngles(angles);
    }
}

void BodySpring3AxisPositionRotationDelta::WhenEnabled() {
    // Without this the first step would take the whole way since the last time it was enabled for
    // one movement.
    previousPosition = GetObject().GetPosition();
    previousEulerAngles = GetObject().GetEulerAngles();
    foundation::ManagedUpdateHub::Register(this);
}

void BodySpring3AxisPositionRotationDelta::WhenDisabled() { foundation::ManagedUpdateHub::Unregister(this); }

void BodySpring3AxisPositionRotationDelta::ManagedUpdate(float deltaTime) {
    const Vector3 position = GetObject().GetPosition();
    const Vector3 angles = GetObject().GetEulerAngles();
    Vector3 turned = angles - std::exchange(previousEulerAngles, angles);
    for (int axis = 0; axis < 3; ++axis) {
        // Going from 359 to 1 degree gives -358, which becomes 2.
        turned[axis] = std::remainder(turned[axis], 360.0f); // the shorter way round
    }
    const Vector3 moved = position - std::exchange(previousPosition, position);
    // Asked only after the previous values are renewed, so a change to High while driving doesn't
    // hit the parts with one big impulse.
    if (foundation::DeviceTierManager::GetCurrentPreset() < foundation::QualityPreset::High) {
        return;
    }
    for (const Ref<SpringClass>& part : parts) {
        if (part && part->IsActiveAndEnabled()) {
            part->ApplyImpulse(moved, turned);
            part->UpdateSpring(deltaTime);
        }
    }
}

} // namespace vehicle
