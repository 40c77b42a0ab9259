#pragma once
// AssignTyres: puts other tyres onto the wheels of a bus model, where the chosen ones stand, and takes them off again.
// A tool for whoever makes a bus.

#include "engine/scene/Component.h"

#include <vector>

namespace devtools {

class AssignTyres : public engine::Component {
    COMPONENT(AssignTyres, Component)

public:
    std::vector<engine::Ref<engine::SceneObject>> wheelsParent;  // the first child of each is its tyre
    std::vector<engine::Ref<engine::SceneObject>> tyreObject;    // the new one for each of them
    std::vector<engine::Ref<engine::SceneObject>> tyreInstances; // what the last run has made
    FIELDS(wheelsParent, tyreObject, tyreInstances)

    // Both throw std::invalid_argument, and change nothing, when the lists don't fit.
    void AssignTyresToWheels();
    void AssignTyresToWheelsWithNewParent(); // in place of the wheels' own objects
    void ClearTyreInstances();

private:
    void Check() const;
};

} // namespace devtools
