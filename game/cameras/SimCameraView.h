#pragma once
// SimCameraView: one view of the ride camera: a virtual camera that knows its id, whether the target offers it, whether
// the view button reaches it, and its lens. It goes live by a higher priority; nothing is switched on or off.

#include "engine/cameras/VirtualCamera.h"
#include "game/cameras/SimCameraTarget.h"

namespace cameras {

class SimCameraView : public engine::Component {
    COMPONENT(SimCameraView, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::VirtualCamera>;
    static constexpr int ActivePriority = 20;
    static constexpr int InactivePriority = 0;

    SimViewId GetViewId() const { return _id; }
    bool IncludeInCycle() const { return _includeInCycle; }
    SimCycleSet GetCycleSet() const { return _cycleSet; }
    bool CutTransitions() const { return _cutTransitions; }
    float GetBaseFieldOfView() const { return _fieldOfView; }
    float GetFarClipPlane() const { return _farClipPlane; }
    void SetFarClipPlane(float metres);
    // Whose rules say which details are drawn.
    SimViewId GetVisibilityView() const { return _borrowVisibility ? _visibilityFrom : _id; }
    engine::Ref<engine::VirtualCamera> GetVirtualCamera();

    engine::Ref<SimCameraTarget> GetTarget() const { return _target; }
    engine::Ref<engine::SceneObject> GetAnchor() const { return _anchor; }
    bool IsActive() const { return _isActive; }

    // How a rig is built.
    struct Settings {
        SimViewId id = SimViewId::Chase;
        bool requiresAnchor = true; // offered only by targets that have a matching one
        bool borrowVisibility = false;
        SimViewId visibilityFrom = SimViewId::Orbit;
        bool includeInCycle = true;
        SimCycleSet cycleSet = SimCycleSet::Normal;
        bool cutTransitions = false; // for views that sit away from the vehicle
        float fieldOfView = 40.0f;   // degrees, from bottom to top
        float nearClipPlane = 0.3f;  // metres
        float farClipPlane = 500.0f;
    };
    void Configure(const Settings& settings);

    // Called by the director.
    void Bind(engine::Ref<SimCameraTarget> target);
    void Unbind();
    bool IsAvailable(engine::Ref<SimCameraTarget> target) const;
    void Activate();
    void Deactivate();
    void ApplyLens();

    // Back to the view's resting framing.
    virtual void Recenter() {}

    FIELDS(_id, _requiresAnchor, _borrowVisibility, _visibilityFrom, _includeInCycle, _cycleSet, _cutTransitions,
           _fieldOfView, _nearClipPlane, _farClipPlane)

protected:
    virtual void OnBind() {}
    virtual void OnUnbind() {}
    virtual void OnActivated() {}
    virtual void OnDeactivated() {} // also when it is destroyed while it is active

    // What a view sized by its vehicle takes for this one: `low` for the shortest, `high` for the longest.
    float ByLength(float low, float high, float shortLength, float longLength) const;

private:
    void WhenDestroyed();

    SimViewId _id = SimViewId::Chase;
    bool _requiresAnchor = true;
    bool _borrowVisibility = false;
    SimViewId _visibilityFrom = SimViewId::Orbit;
    bool _includeInCycle = true;
    SimCycleSet _cycleSet = SimCycleSet::Normal;
    bool _cutTransitions = false;
    float _fieldOfView = 40.0f;
    float _nearClipPlane = 0.3f;
    float _farClipPlane = 500.0f;

    engine::Ref<engine::VirtualCamera> _camera;
    engine::Ref<SimCameraTarget> _target;
    engine::Ref<engine::SceneObject> _anchor;
    bool _isActive = false;
};

} // namespace cameras
