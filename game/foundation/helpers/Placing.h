#pragma once
// Placing: puts objects to others, copies their components, and tells directions.

#include "engine/maths/Vector.h"
#include "engine/scene/Routine.h"

namespace engine {
class Camera;
class Component;
class SceneObject;
} // namespace engine

namespace foundation {

// Puts the object at its new parent's place, upright; the first keeps its size, the second takes full size.
void SetParent_Reset_Position_Rotation(engine::SceneObject& target, engine::SceneObject& parent);
void SetParent_ResetTransform(engine::SceneObject& target, engine::SceneObject& parent);
// Puts the object where `place` is and leaves it without a parent.
void SetParent_ResetTransform_UnsetParent(engine::SceneObject& target, engine::SceneObject& place);
void DestroyAllChild(engine::SceneObject& parent);

// Adds a component of the same class with the same fields.
engine::Component& CopyComponent(const engine::Component& original, engine::SceneObject& destination);
template <class T>
T& CopyComponent(const T& original, engine::SceneObject& destination) {
    return static_cast<T&>(CopyComponent(static_cast<const engine::Component&>(original), destination));
}

// Trembles about its place by `shakeAmount` metres for shakeDuration / decreaseFactor seconds.
engine::Routine ShakeRoutine(engine::Ref<engine::SceneObject> target, float shakeDuration, float shakeAmount,
                             float decreaseFactor);

void AddLayerToCamera(int layerIndex, engine::Camera& camera);
void RemoveLayerFromCamera(int layerIndex, engine::Camera& camera);

// Above 0 when `targetDir` points to the right of `fwd`, below 0 to the left.
float DirLeftRightAngle(engine::Vector3 fwd, engine::Vector3 targetDir, engine::Vector3 up);
// 1 to the right, -1 to the left, 0 between the two guard values.
int DirLeftRight(engine::Vector3 fwd, engine::Vector3 targetDir, engine::Vector3 up, float rightGuardValue,
                 float leftGuardValue);
// Within `extent` x `rate` of `start`, to either side.
engine::Vector2 GetRandomPointInVector(engine::Vector2 extent, engine::Vector2 start, float rate);

} // namespace foundation
