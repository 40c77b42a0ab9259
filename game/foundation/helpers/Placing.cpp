/*
 * Puts objects below others, copies components, shakes an object, switches the layers of a camera
 * and works out sides and random points. Nothing is kept here between calls; what changes is the
 * object or camera that is passed in. The parent helpers set the parent first, because the local
 * pose is measured from it. The shake is a routine that goes on over many frames, while the rest
 * is done when the call returns.
 */
#include "game/foundation/helpers/Placing.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/RandomPoints.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/Layers.h"

namespace foundation {

using namespace engine;

Vector2 GetRandomPointInVector(Vector2 extent, Vector2 start, float rate) {
    const float x = Random::Shared().Range(-extent.x * rate, extent.x * rate);
    const float y = Random::Shared().Range(-extent.y * rate, extent.y * rate);
    return start - Vector2{x, y};
}

// For vectors of length 1, with both directions at right angles to `up`, this is the sine of the
// angle between them, not the angle itself.
float DirLeftRightAngle(Vector3 fwd, Vector3 targetDir, Vector3 up) { return Dot(Cross(fwd, targetDir), up); }

int DirLeftRight(Vector3 fwd, Vector3 targetDir, Vector3 up, float rightGuardValue, float leftGuardValue) {
    const float direction = DirLeftRightAngle(fwd, targetDir, up);
    // The guard and the sign must both agree. With guards of 0.2 and -0.2, a value of 0.1 gives 0
    // and 0.3 gives 1.
    if (direction > rightGuardValue && direction > 0.0f) {
        return 1;
    }
    return direction < leftGuardValue && direction < 0.0f ? -1 : 0;
}

void SetParent_Reset_Position_Rotation(SceneObject& target, SceneObject& parent) {
    target.SetParent(&parent);
    target.SetLocalPose(Vector3::Zero(), Quaternion::Identity());
}

void SetParent_ResetTransform(SceneObject& target, SceneObject& parent) {
    target.SetParent(&parent);
    target.ResetLocalPose();
}

void SetParent_ResetTransform_UnsetParent(SceneObject& target, SceneObject& place) {
    // Being a child for a moment gives the target the pose of `place`; only then is the parent
    // taken away.
    SetParent_Reset_Position_Rotation(target, place);
    target.SetParent(nullptr);
}

void DestroyAllChild(SceneObject& parent) {
    for (SceneObject* child : parent.GetChildren()) {
        child->Destroy();
    }
}

Component& CopyComponent(const Component& original, SceneObject& destination) {
    // Made from the original's own type, which is why the template in the header can cast the
    // result back to T.
    Component& copy = destination.AddComponent(original.GetType());
    CopyFields(original.GetType().fields, static_cast<const Object*>(&original), static_cast<Object*>(&copy), {});
    return copy;
}

Routine ShakeRoutine(Ref<SceneObject> target, float shakeDuration, float shakeAmount, float decreaseFactor) {
    co_await NextFrame();
    // Each offset is added to this one place, so the trembling doesn't wander off.
    const Vector3 origin = target->GetLocalPosition();
    const float pause = Time::GetDelta();
    while (shakeDuration > 0.0f) {
        target->SetLocalPosition(origin + InsideUnitSphere() * shakeAmount);
        shakeDuration -= Time::GetDelta() * decreaseFactor;
        co_await Seconds(pause);
    }
    // Ends exactly where it began; moves that others made during the shake are lost.
    target->SetLocalPosition(origin);
}

static std::string NameLayer(int layerIndex) { return std::string(ToText(static_cast<Layer>(layerIndex))); }

void AddLayerToCamera(int layerIndex, Camera& camera) {
    Log::Info("Adding layer " + NameLayer(layerIndex) + " to camera " + camera.GetObject().GetName());
    // Each layer is one bit: layer 3 has the value 8. The & 31 keeps the shift inside the 32 bits.
    camera.cullingMask |= 1u << (layerIndex & 31);
}

void RemoveLayerFromCamera(int layerIndex, Camera& camera) {
    Log::Info("Removing layer " + NameLayer(layerIndex) + " from camera " + camera.GetObject().GetName());
    camera.cullingMask &= ~(1u << (layerIndex & 31));
}

} // namespace foundation
