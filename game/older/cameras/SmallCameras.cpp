/*
 * Four small components that act on cameras: they hang one under a parent, switch one on, give one
 * its own fog, or turn taps into events. Fog lives in the shared scene lighting, so it is changed
 * before one camera's picture and put back after it.
 */
#include "game/older/cameras/SmallCameras.h"

#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/ui/EventSystem.h"

using namespace engine;

namespace older {

COMPONENT_CODE(AttachCameraToParent)
COMPONENT_CODE(FogDensity)
COMPONENT_CODE(MirrorCamera)
COMPONENT_CODE(CameraRayCast)

Routine AttachCameraToParent::Attach() {
    co_await NextFrame();
    if (_camTransform && _camParent) {
        _camTransform->SetParent(&*_camParent, _worldPositionStays);
    }
}

void MirrorCamera::WhenCreated() {
    mirrorCam = mirrorCam ? mirrorCam : GetComponent<Camera>();
    mirrorCam->SetEnabled(true);
}

// --- Fog ---

void FogDensity::WhenEnabled() {
    Camera::OnBeforeAny.Add(this, &FogDensity::Begin);
    Camera::OnAfterAny.Add(this, &FogDensity::Restore);
}

void FogDensity::WhenDisabled() {
    Camera::OnBeforeAny.Remove(this, &FogDensity::Begin);
    Camera::OnAfterAny.Remove(this, &FogDensity::Restore);
}

void FogDensity::Begin(Camera& camera) {
    SceneLighting& light = SceneLighting::Get();
    // The event comes for any camera, so the ids are compared. The whole lighting is saved before
    // the first change, because Restore puts all of it back.
    if (fog && camera.GetId() == GetComponent<Camera>()->GetId()) {
        _previous = light;
        light.hasFog = true;
        light.fogDensity = fogDensity;
        light.fogTint = fogColor;
    }
}

void FogDensity::Restore(Camera& /*camera*/) {
    if (_previous) {
        SceneLighting::Get() = *_previous;
        _previous.reset();
    }
}

// --- Taps ---

void CameraRayCast::EachFrame() {
    constexpr float farthest = 1000.0f; // metres
    for (const Touch& touch : Input::GetTouches()) {
        // A touch counts when the finger lifts, and not over the interface, so that a button
        // doesn't also tap what lies behind it.
        if (touch.phase != TouchPhase::Ended || EventSystem::IsOverInterface(touch.position)) {
            continue;
        }
        Hit hit;
        if (Physics::Raycast(GetComponent<Camera>()->ScreenToRay(touch.position), farthest, hit,
                             {.layers = layerMask})) {
            OnTargetHit.Raise(hit.collider->GetObject());
        }
    }
}

} // namespace older
