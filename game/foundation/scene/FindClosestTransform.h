#pragma once
// FindClosestTransform: knows which of its targets is nearest to its object, as the piece of land on which the bus is.

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

#include <vector>

namespace foundation {

class FindClosestTransform : public engine::Component {
    COMPONENT(FindClosestTransform, Component)

    using Target = engine::Ref<engine::SceneObject>;

public:
    // Of two at the same distance the one added first. It stays when all targets are taken away.
    Target GetClosestTransform() const { return _closestTransform; }

    void AddTarget(Target target); // once
    void RemoveTarget(Target target) { std::erase(_targetTransforms, target); }

    engine::Event<Target /*previous*/, Target /*new*/> OnTransformChanged;
    engine::Event<Target> OnClosestTransformChanged; // right after that

private:
    void EachFrame();
    Target FindNearest() const;

    std::vector<Target> _targetTransforms;
    Target _closestTransform;
};

} // namespace foundation
