/*
 * Keeps the single listener 1.5 m above the bus along the bus's own up axis, turned the way the
 * camera looks. Install takes the listener off the camera and makes one of its own the first time;
 * later calls only point it at another bus and camera.
 */
#include "game/vehicle/sounds/AudioListenerAnchor.h"

#include "engine/audio/AudioSource.h"
#include "game/foundation/updates/ManagedUpdateHub.h"

using engine::AudioListener;
using engine::Ref;
using engine::SceneObject;

namespace vehicle {

COMPONENT_CODE(AudioListenerAnchor)

void AudioListenerAnchor::Install(Ref<SceneObject> camera, Ref<SceneObject> bus) {
    if (!camera || !bus) {
        return;
    }
    if (const Ref<AudioListener> ears = camera->GetComponent<AudioListener>()) {
        ears->Destroy();
    }
    if (!_instance) {
        SceneObject& object = SceneObject::Create("Audio Listener (player bus)");
        object.AddComponent<AudioListener>();
        _instance = &object.AddComponent<AudioListenerAnchor>();
    }
    _instance->_bus = bus;
    _instance->_camera = camera;
    // Puts the listener in place at once, without waiting for the hub's next update.
    _instance->ManagedUpdate(0.0f);
}

void AudioListenerAnchor::WhenEnabled() { foundation::ManagedUpdateHub::Register(this); }

void AudioListenerAnchor::WhenDisabled() { foundation::ManagedUpdateHub::Unregister(this); }

void AudioListenerAnchor::ManagedUpdate(float) {
    // When either of them is gone, the listener stays where it was last.
    if (_bus && _camera) {
        GetObject().SetPose(_bus->GetPosition() + _bus->GetUp() * EarHeight, _camera->GetRotation());
    }
}

} // namespace vehicle
