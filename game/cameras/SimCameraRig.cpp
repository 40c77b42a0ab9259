/*
 * Collect looks up the camera, its brain and listener, and the views; SetActive then switches
 * camera and listener as a pair, skips whichever is null and leaves the brain alone.
 */
#include "game/cameras/SimCameraRig.h"

using namespace engine;

namespace cameras {

COMPONENT_CODE(SimCameraRig)

void SimCameraRig::Collect() {
    _camera = GetComponentInChildren<Camera>(true);
    if (_camera) {
        _brain = _camera->GetComponent<CameraBrain>();
        _audioListener = _camera->GetComponent<AudioListener>();
    }
    _views = GetObject().GetComponentsInChildren<SimCameraView>(true);
}

void SimCameraRig::SetActive(bool on) {
    if (_camera) {
        _camera->SetEnabled(on);
    }
    if (_audioListener) {
        _audioListener->SetEnabled(on);
    }
}

} // namespace cameras
