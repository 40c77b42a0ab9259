#pragma once
// SimCameraLegacySweep: the held shots at the two ends of a ride: of the waiting bus until the ignition, and of the
// parked bus behind the end screen. Both come and go through black. The first one begins further off and higher, with
// the whole stand, and comes up to the bus.

#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/cameras/SimCameraSweep.h"
#include "game/ui/fades/FadeUI.h"

#include <array>
#include <optional>

namespace cameras {

class ICameraSweep {
public:
    virtual engine::Routine StartFade(engine::Ref<engine::SceneObject> frontPoint) = 0;
    virtual engine::Routine ContinueStartFade(bool shouldSwitchToFollow) = 0;
    virtual void ReleaseHold() = 0;
    virtual engine::Routine EndFade(engine::Ref<engine::SceneObject> frontPoint) = 0;

protected:
    ~ICameraSweep() = default;
};

class SimCameraLegacySweep : public engine::Component, public ICameraSweep {
    COMPONENT(SimCameraLegacySweep, Component)

public:
    static constexpr bool isOnePerObject = true;

    void SetFade(ui::FadeUI& fade) { _fadeUI = &fade; }

    engine::Routine StartFade(engine::Ref<engine::SceneObject> frontPoint) override;
    engine::Routine ContinueStartFade(bool shouldSwitchToFollow) override;
    void ReleaseHold() override;
    engine::Routine EndFade(engine::Ref<engine::SceneObject> frontPoint) override;

    // While the first shot is held: to where the approach begins, and from there to the bus. Without the first there is
    // no second.
    void StandBack();
    engine::Routine Approach();

    FIELDS(_bridge, _sweep, _fadeUI, _introFieldOfView, _endFieldOfView, _pullIn, _frameMargin)

private:
    using Corners = std::array<engine::Vector3, 8>;

    void WhenCreated();
    engine::Ref<engine::SceneObject> GetSweepCamera() const;
    void Cut(); // in the black, instead of flying through the bus
    void HoldShot(engine::Ref<engine::SceneObject> at, float fieldOfView);
    // As near to the bus as the whole of it still fits into the picture.
    engine::Ref<engine::SceneObject> GetPulledInShot(engine::Ref<engine::SceneObject> at);
    static bool TryMeasure(engine::SceneObject& point, Corners& corners);
    bool Fits(engine::Vector3 position, engine::Quaternion rotation, const Corners& corners) const;
    void LeaveRoomForPaper(engine::SceneObject& point);

    engine::Ref<SimCameraLegacyBridge> _bridge;
    engine::Ref<SimCameraSweep> _sweep;
    engine::Ref<ui::FadeUI> _fadeUI; // without it the cuts are hard
    float _introFieldOfView = 53.0f; // degrees
    float _endFieldOfView = 45.0f;
    float _pullIn = 3.0f;       // metres at most
    float _frameMargin = 0.06f; // share of the screen kept clear around the bus
    engine::Ref<engine::SceneObject> _shot;

    struct Pose {
        engine::Vector3 position;
        engine::Quaternion rotation;
    };
    std::optional<Pose> _far;
    Pose _near;
};

} // namespace cameras
