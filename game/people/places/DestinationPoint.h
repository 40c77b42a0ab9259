#pragma once
// DestinationPoint: a place that people walk to: a spot in a queue, a step of a door, a bench.

#include "game/foundation/ai/IMovementWrapper.h"
#include "game/people/places/GridData.h"

namespace people {

class DestinationPoint : public EntityBase, public foundation::IDestination {
    COMPONENT(DestinationPoint, EntityBase)

public:
    float _radius = 0.35f; // metres at which it counts as reached
    FIELDS(_radius)

    float GetRadius() const override { return _radius; }
    void SetRadius(float radius) { _radius = radius; }
    engine::Vector3 GetTargetPosition() const override { return GetObject().GetPosition(); }
};

// A destination that is no object.
class CustomDestination : public engine::Object, public foundation::IDestination {
public:
    CustomDestination(engine::Vector3 position, float radius) : TargetPosition(position), Radius(radius) {}

    float GetRadius() const override { return Radius; }
    engine::Vector3 GetTargetPosition() const override { return TargetPosition; }

    engine::Vector3 TargetPosition;
    float Radius;
};

} // namespace people
