#pragma once
// GPSCamera: looks down on the bus and the road before it, with the bus's way up. It rises with the speed.

#include "engine/render/Camera.h"
#include "engine/ui/Graphic.h"
#include "game/foundation/helpers/RuntimePlayerData.h"
#include "game/foundation/updates/IManagedUpdatable.h"

namespace traffic {

class GPSCamera : public engine::Component, public foundation::IManagedUpdatable {
    COMPONENT(GPSCamera, Component)

public:
    static engine::Ref<GPSCamera> GetActive() { return _active; } // none outside of rides

    engine::Ref<foundation::RuntimePlayerData> _runtimePlayerData;
    float _camFollowSmooth = 0.25f;              // seconds
    engine::Vector3 _cameraOffsetMin{0, 230, 0}; // metres from the bus, in the world
    engine::Vector3 _cameraOffsetMax{0, 320, 0};
    engine::Vector2 _speedRange{10, 80}; // km/h, for these two
    float _forwardPitch = 80.0f;         // degrees: the bus sits below the middle
    float _backwardPitch = 100.0f;       // while it reverses
    FIELDS(_runtimePlayerData, _camFollowSmooth, _cameraOffsetMin, _cameraOffsetMax, _speedRange, _forwardPitch,
           _backwardPitch)

    foundation::UpdateMode GetUpdateMode() const override { return foundation::UpdateMode::LateUpdate; }
    void ManagedUpdate(float deltaTime) override;

    // Where the mark of a place is to hang: there, or, when the round map doesn't reach that far, on its rim in that
    // direction.
    engine::Vector3 PullToRim(engine::Vector3 place) const;

private:
    static inline engine::Ref<GPSCamera> _active;

    void WhenEnabled();
    void WhenDisabled();
    float MeasureSpeed(const engine::SceneObject& player, float deltaTime); // km/h, below 0 backwards

    engine::Vector3 _refCamMoveVelocity;
    engine::Vector3 _lastPlace;
    bool _isFollowing = false;
};

// GPSCameraRenderThrottle: the map is drawn in some frames only, and not at all while nobody sees it.
class GPSCameraRenderThrottle : public engine::Component, public foundation::IManagedUpdatable {
    COMPONENT(GPSCameraRenderThrottle, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::Camera>;

    int _cycleFrames = 3;
    int _renderFrames = 2; // of each cycle; on the weakest machines only one
    // The images that show the map. Without any it counts as seen.
    std::vector<engine::Ref<engine::Graphic>> _viewers;
    FIELDS(_cycleFrames, _renderFrames, _viewers)

    foundation::UpdateMode GetUpdateMode() const override { return foundation::UpdateMode::LateUpdate; }
    int GetUpdateOrder() const override { return 100; }
    void ManagedUpdate(float deltaTime) override;

private:
    void WhenEnabled();
    void WhenDisabled();

    bool _wasShown = false;
};

} // namespace traffic
