#include "game/foundation/scene/FindClosestTransform.h"

#include <algorithm>

namespace foundation {

using engine::Ref;
using engine::SceneObject;

COMPONENT_CODE(FindClosestTransform)

void FindClosestTransform::AddTarget(Target target) {
    if (std::ranges::find(_targetTransforms, target) == _targetTransforms.end()) {
        _targetTransforms.push_back(target);
    }
}

void FindClosestTransform::EachFrame() {
    const Target nearest = FindNearest();
    if (!nearest || nearest == _closestTransform) {
        return;
    }
    const Target previous = std::exchange(_closestTransform, nearest);
    OnTransformChanged.Raise(previous, nearest);
    OnClosestTransformChanged.Raise(nearest);
}

Ref<SceneObject> FindClosestTransform::FindNearest() const {
    const engine::Vector3 position = GetObject().GetPosition();
    Target nearest;
    float nearestSquare = engine::infinity;
    for (const Target& target : _targetTransforms) {
        const float square = target ? (target->GetPosition() - position).SquareLength() : engine::infinity;
        if (square < nearestSquare) {
            nearest = target;
            nearestSquare = square;
        }
    }
    return nearest;
}

} // namespace foundation
