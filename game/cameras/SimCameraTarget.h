#pragma once
// SimCameraTarget: what the ride camera frames: the player's bus, or the driver on foot. Knows where each view sits on
// it, how large it is, and whether it goes backwards.

#include "engine/maths/Shapes.h"
#include "engine/physics/Layers.h"
#include "engine/scene/Component.h"
#include "game/cameras/SimVehicleSignals.h"
#include "game/cameras/SimViewId.h"

#include <map>

namespace cameras {

// Where a view sits on a target.
class SimCameraAnchor : public engine::Component {
    COMPONENT(SimCameraAnchor, Component)

public:
    static constexpr bool isOnePerObject = true;

    SimViewId GetViewId() const { return _id; }
    void SetViewId(SimViewId id) { _id = id; }
    // Its own object unless another one is named.
    engine::Ref<engine::SceneObject> GetPoint() const;
    void SetPoint(engine::Ref<engine::SceneObject> point) { _point = point; }

    FIELDS(_id, _point)

private:
    SimViewId _id = SimViewId::Chase;
    engine::Ref<engine::SceneObject> _point;
};

class SimCameraTarget : public engine::Component {
    COMPONENT(SimCameraTarget, Component)

public:
    static constexpr bool isOnePerObject = true;

    // In the target's own space, and from nose to tail in metres.
    const engine::Bounds& GetLocalBounds() const { return _localBounds; }
    float GetLength() const { return _length; }
    // Held for a moment already: a gearbox that picks reverse in passing swings no camera.
    bool IsReversing() const { return _isReversing; }

    // Never missing: without a provider the vehicle counts as parked.
    ISimVehicleSignals& GetSignals();
    void SetSignals(engine::Ref<ISimVehicleSignals> signals);
    // A provider offers itself. One that was set by the template keeps its place.
    bool TryClaimSignals(engine::Ref<ISimVehicleSignals> candidate);

    // Looks for anchors again and measures the vehicle: after its parts changed.
    void Refresh();
    void EnsureResolved();

    bool HasAnchor(SimViewId id);
    // None when the view can't be had on this target.
    engine::Ref<engine::SceneObject> TryGetAnchor(SimViewId id);
    // Overrides the template's anchor; none brings that one back. Views keep their place until they are bound again.
    void SetAnchor(SimViewId id, engine::Ref<engine::SceneObject> point);

    void SetLengthOverride(float length) { _lengthOverride = length; }

    FIELDS(_signalSource, _fallbackFollowPoint, _reverseDwell, _measurementLayers, _allowChaseFallback, _lengthOverride)

private:
    void EachFrame();
    void Measure();
    void WarnOfGiant(const engine::SceneObject& giant, float ratio) const;

    engine::Ref<engine::Component> _signalSource;
    engine::Ref<engine::SceneObject> _fallbackFollowPoint; // none is the target itself
    float _reverseDwell = 0.4f;                            // seconds
    engine::LayerMask _measurementLayers = engine::allLayers;
    bool _allowChaseFallback = true;
    float _lengthOverride = 0.0f; // metres; 0 measures

    std::map<SimViewId, engine::Ref<engine::SceneObject>> _anchors;
    std::map<SimViewId, engine::Ref<engine::SceneObject>> _overrides;
    engine::Ref<ISimVehicleSignals> _signals;
    bool _resolved = false;

    engine::Bounds _localBounds;
    float _length = 0.0f;
    bool _isReversing = false;
    bool _reverseCandidate = false;
    float _reverseHeldFor = 0.0f;
};

} // namespace cameras
