#pragma once
// FuelHose: hangs on one side of its pump, with the nozzle in the holster, until it is led to the tank of a bus.
//
//   hose.Reach(filler);      // a place in the world
//   hose.HangUp();

#include "engine/render/MeshRenderer.h"

#include <memory>

namespace facilities {

class FuelHose : public engine::Component {
    COMPONENT(FuelHose, Component)

public:
    void Reach(engine::Vector3 filler);
    void HangUp();
    bool IsInUse() const { return _isInUse; }

private:
    void WhenStarted();
    void EachFrame();
    void Draw();

    bool _isInUse = false;
    engine::Vector3 _nozzle; // all three seen from its own object
    engine::Vector3 _from;
    engine::Vector3 _to;
    float _way = 1.0f; // share of the way from the one to the other
    std::shared_ptr<engine::Mesh> _mesh;
};

} // namespace facilities
