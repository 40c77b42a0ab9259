#pragma once
// FigureDriver: plays a figure's clips each frame, in the less detail the farther it is from the camera. For all people
// that have no other who does it.

#include "game/people/crowd/GPUAnimatorInstance.h"

namespace people {

class FigureDriver : public engine::Component {
    COMPONENT(FigureDriver, Component)

public:
    static constexpr int executionOrder = 100; // after those who move it
    static constexpr bool isOnePerObject = true;
    using RequiredComponents = engine::ComponentList<GPUAnimatorInstance>;

    // Of the point to the main camera; below 0, which is near, when there is none.
    static float GetSquaredDistance(engine::Vector3 point);

private:
    void WhenCreated() { _instance = GetComponent<GPUAnimatorInstance>(); }
    void EachFrame();

    engine::Ref<GPUAnimatorInstance> _instance;
};

} // namespace people
