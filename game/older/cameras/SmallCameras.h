#pragma once
// Small things that sit on cameras.

#include "engine/render/Camera.h"
#include "engine/render/SceneLighting.h"
#include "engine/scene/Routine.h"

#include <optional>

namespace older {

// Hangs a camera onto something else, a frame after the start.
class AttachCameraToParent : public engine::Component {
    COMPONENT(AttachCameraToParent, Component)

public:
    engine::Ref<engine::SceneObject> _camTransform;
    engine::Ref<engine::SceneObject> _camParent;
    bool _worldPositionStays = true;
    FIELDS(_camTransform, _camParent, _worldPositionStays)

private:
    void WhenStarted() { StartRoutine(Attach()); }
    engine::Routine Attach();
};

// Switches on the camera of a mirror, which is off in the model of a bus.
class MirrorCamera : public engine::Component {
    COMPONENT(MirrorCamera, Component)

public:
    engine::Ref<engine::Camera> mirrorCam; // else that of its own object
    FIELDS(mirrorCam)

private:
    void WhenCreated();
};

// Fog of its own, in this camera's pictures alone.
class FogDensity : public engine::Component {
    COMPONENT(FogDensity, Component)

public:
    bool fog = true;
    engine::Color fogColor = engine::Color::White();
    float fogDensity = 0.01f; // share of the view that a metre takes
    FIELDS(fog, fogColor, fogDensity)

private:
    void WhenEnabled();
    void WhenDisabled();
    void Begin(engine::Camera& camera);
    void Restore(engine::Camera& camera);

    std::optional<engine::SceneLighting> _previous; // while its picture is made
};

// Says which thing of the world was tapped.
class CameraRayCast : public engine::Component {
    COMPONENT(CameraRayCast, Component)

public:
    engine::LayerMask layerMask = engine::allLayers;
    FIELDS(layerMask)

    engine::Event<engine::SceneObject&> OnTargetHit;

private:
    void EachFrame();
};

} // namespace older
