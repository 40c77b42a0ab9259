#pragma once
// PhotoMode: the ride stands still while the player looks for the best picture of his bus. Key I, and a switch in the
// drawer, open it, also while the bus is filmed. A finger or the gamepad's right stick turns the picture, the wheel
// brings it nearer. F12 and the button take it, without what lies over it.

#include "engine/scene/Routine.h"
#include "engine/ui/Slider.h"
#include "game/cameras/menu/OrbitCamera.h"

namespace engine {
class CanvasGroup;
class Scene;
} // namespace engine

namespace gameflow {

class PhotoMode : public engine::Component {
    COMPONENT(PhotoMode, Component)

public:
    // Hidden, on a canvas of its own.
    static PhotoMode& Add(engine::Scene& scene);

    engine::Ref<engine::Slider> _xRotationSlider; // all of them 0..1
    engine::Ref<engine::Slider> _yRotationSlider;
    engine::Ref<engine::Slider> _zoomSlider;
    engine::Ref<engine::Slider> _xOffSetSlider;
    engine::Ref<engine::Slider> _yOffSetSlider;
    engine::Ref<engine::CanvasGroup> _controls;
    engine::Ref<engine::CanvasGroup> _whereItIs; // says it of the picture that he has taken
    FIELDS(_xRotationSlider, _yRotationSlider, _zoomSlider, _xOffSetSlider, _yOffSetSlider, _controls, _whereItIs)

    bool IsOpen() const { return !!_orbitCamera; }
    void Open(); // not while he is busy with something else
    void Close();
    void TakePicture();

private:
    void WhenStarted();
    void EachFrame();
    void WhenDestroyed();
    void SetAngles(float);
    void SetDistance(float value);
    void SetOffset(float);
    void FollowStick();
    void FollowFingers();
    engine::Routine HideForPicture();

    engine::Ref<cameras::OrbitCamera> _orbitCamera;
    engine::Ref<engine::Camera> _rideCamera;
    engine::RoutineRef _picture;
};

} // namespace gameflow
