#pragma once
// What people queue for at a rest stop: Restroom, FoodPoint. IRestStop: the stop as they see it.

#include "game/people/boarding/QueueSystemBase.h"

namespace people {

// Stands before its own door, and looks in. One at a time is inside.
class Restroom : public QueueSystemBase {
    COMPONENT(Restroom, QueueSystemBase)

public:
    // Where one stands in front of the door and behind it, in its own space.
    static constexpr engine::Vector3 before{0, 0, -0.5f}, inside{0, 0, 0.98f};
    static constexpr float doorSeconds = 0.4f; // that it takes to open or to close

    Gender gender = Gender::None;           // of those who use it
    engine::Ref<engine::SceneObject> _door; // turns on its hinge, inwards
    FIELDS(gender, _door)

    void SetDoorOpen(bool isOpen);
};

// Where a bus lets its passengers out on the way.
class IRestStop {
public:
    // The one with the shortest queue; none without one for them.
    virtual engine::Ref<Restroom> TryGetRestroom(Gender gender) const = 0;

protected:
    virtual ~IRestStop() = default;
};

struct FoodData {
    engine::Ref<engine::SceneObject> food; // what is then seen in the hand
    int animationId = 0;

    RECORD(FoodData, food, animationId)
};

class FoodPoint : public QueueSystemBase, public IGridEntity {
    COMPONENT(FoodPoint, QueueSystemBase)

public:
    std::vector<FoodData> _foodDatas;
    bool requiresQueue = true; // else one is served at any spot
    FIELDS(_foodDatas, requiresQueue)

    engine::Vector3 GetFacePoint() const override { return GetObject().GetPosition(); } // the counter
    // None when there is nothing.
    FoodData GetRandomFood() const;

    int GetEntityId() const override { return GetInstanceId(); }
    engine::Vector3 GetWorldPosition() const override { return GetObject().GetPosition(); }
    foundation::GridCell GetWorldGridPosition() const override { return _worldGridPosition; }
    void OnGridPositionChanged(foundation::GridCell cell) override { _worldGridPosition = cell; }

private:
    void WhenEnabled() { GridData::AddGridObject(this); }
    void WhenDisabled() { GridData::RemoveGridObject(this); }

    foundation::GridCell _worldGridPosition;
};

} // namespace people
