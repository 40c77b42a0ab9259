#pragma once
// RuntimePathMergeGizmos: draws the road graph around the camera, for developers. `traffic.graph` switches it.

#include "engine/scene/Component.h"

namespace traffic {

class RuntimePathMergeGizmos : public engine::Component {
    COMPONENT(RuntimePathMergeGizmos, Component)

public:
    float reach = 250.0f; // metres from the camera
    FIELDS(reach)

    static void AddCommand();

private:
    void EachLateFrame();
};

} // namespace traffic
