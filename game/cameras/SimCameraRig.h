#pragma once
// SimCameraRig: the one real camera of a ride and the views that feed it.

#include "engine/audio/AudioSource.h"
#include "engine/render/Camera.h"
#include "game/cameras/SimCameraView.h"

namespace cameras {

class SimCameraRig : public engine::Component {
    COMPONENT(SimCameraRig, Component)

public:
    static constexpr bool isOnePerObject = true;

    engine::Ref<engine::Camera> GetCamera() const { return _camera; }
    engine::Ref<engine::CameraBrain> GetBrain() const { return _brain; }
    engine::Ref<engine::AudioListener> GetAudioListener() const { return _audioListener; }
    // In the order in which the view button walks.
    const std::vector<engine::Ref<SimCameraView>>& GetViews() const { return _views; }

    // Takes the first camera below the rig, what stands beside it, and all views below.
    void Collect();

    // Camera and ears together: only one listener may be on in the whole game.
    void SetActive(bool on);

    FIELDS(_camera, _brain, _audioListener, _views)

private:
    engine::Ref<engine::Camera> _camera;
    engine::Ref<engine::CameraBrain> _brain;
    engine::Ref<engine::AudioListener> _audioListener;
    std::vector<engine::Ref<SimCameraView>> _views;
};

} // namespace cameras
