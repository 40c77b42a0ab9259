#pragma once
// SimCameraSweep: a camera of its own that flies along a line or holds still, above all views of the ride.

#include "engine/cameras/CameraAims.h"
#include "engine/cameras/CameraBodies.h"
#include "engine/maths/Curve.h"
#include "game/cameras/SimCameraDirector.h"

namespace cameras {

class SimCameraSweep : public engine::Component {
    COMPONENT(SimCameraSweep, Component)

public:
    static constexpr bool isOnePerObject = true;
    static constexpr int SweepPriority = 100;

    // Needs a DollyBody to fly; before the component wakes.
    void SetSweepCamera(engine::Ref<engine::VirtualCamera> camera) { _sweepCamera = camera; }

    bool IsPlaying() const { return _isPlaying; }
    bool IsHolding() const { return _isHolding; }

    void PlaySweep(std::shared_ptr<const engine::Spline> spline, engine::Ref<engine::SceneObject> lookAt);
    // 0 seconds or less takes the usual duration.
    engine::RoutineRef StartSweep(std::shared_ptr<const engine::Spline> spline, engine::Ref<engine::SceneObject> lookAt,
                                  float duration, bool reverse);
    void Stop();

    void Hold(engine::Ref<engine::SceneObject> at);
    void Release();

    FIELDS(_director, _sweepCamera, _defaultDuration, _easing)

private:
    void WhenCreated();
    void WhenDisabled();
    engine::Routine Sweep(std::shared_ptr<const engine::Spline> spline, engine::Ref<engine::SceneObject> lookAt,
                          float duration, bool reverse);
    void Begin(std::shared_ptr<const engine::Spline> spline, engine::Ref<engine::SceneObject> lookAt);
    void End();
    void SuspendDirector(bool on);

    engine::Ref<SimCameraDirector> _director; // found above when it isn't set
    engine::Ref<engine::VirtualCamera> _sweepCamera;
    float _defaultDuration = 6.0f; // seconds
    engine::Curve _easing = engine::Curve::EaseInOut(0.0f, 0.0f, 1.0f, 1.0f);

    engine::Ref<engine::DollyBody> _dolly;
    engine::Ref<engine::ComposerAim> _composer;
    engine::RoutineRef _running;
    bool _isPlaying = false;
    bool _isHolding = false;
};

} // namespace cameras
