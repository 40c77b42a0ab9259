#pragma once
// CollisionRippleManager: wheels that roll through puddles leave rings, and push a wave ahead of the vehicle. The
// shaders of wet ground draw both.

#include "engine/scene/SceneObject.h"

#include <map>
#include <vector>

namespace weatherfx {

class CollisionRippleManager : public engine::Component {
    COMPONENT(CollisionRippleManager, Component)

public:
    static constexpr int MAX = 12; // rings at once; wet.glsl has the same

    std::vector<engine::Ref<engine::SceneObject>> emitters; // what leaves rings
    engine::Ref<engine::SceneObject> vehicle;               // whose wave it is; none is the first emitter's
    float dropSpacing = 0.5f;                               // metres from ring to ring
    int maxActive = MAX;
    float puddleThreshold = 0.06f; // 0..1, of a puddle that is deep enough
    FIELDS(emitters, vehicle, dropSpacing, maxActive, puddleThreshold)

    int GetCount() const { return static_cast<int>(_ripples.size()); }

private:
    void WhenDisabled();
    void EachFrame();
    void DropRings(const engine::Ref<engine::SceneObject>& emitter, float now);
    void PublishRings(float now);
    void PublishWake();

    std::vector<engine::Vector4> _ripples; // the latest first: x and z, when it began, and how deep the puddle is
    std::map<engine::Ref<engine::SceneObject>, engine::Vector3> _last;
    engine::Vector3 _vehicleLast;
    bool _hasVehicleLast = false;
};

} // namespace weatherfx
