#pragma once
// EntityBase: a component whose object stands in the grid while it is enabled. TransformGridEntity: puts a scene object
// there that has no such component, as the player's bus; its owner registers it and keeps it.
//
// What only passengers look for, as benches, derives from the EntityBase of game/people/places instead.

#include "engine/scene/Component.h"
#include "game/foundation/grid/IGridEntity.h"

namespace foundation {

class EntityBase : public engine::Component, public IGridEntity {
    COMPONENT(EntityBase, Component)

public:
    int GetEntityId() const override { return GetObject().GetInstanceId(); }
    GridEntityType GetEntityType() const override { return GridEntityType::None; }
    GridMobilityType GetMobilityType() const override { return GridMobilityType::Dynamic; }
    engine::Vector3 GetWorldPosition() const override { return GetObject().GetPosition(); }
    void OnGridPositionChanged(GridCell cell) override { _worldGridPosition = cell; }

    // The cell that the grid last put it in.
    GridCell GetWorldGridPosition() const { return _worldGridPosition; }

protected:
    virtual void WhenEnabled();
    virtual void WhenDisabled();

private:
    GridCell _worldGridPosition;
};

class TransformGridEntity : public engine::Object, public IGridEntity {
public:
    TransformGridEntity(engine::SceneObject& object, GridEntityType type);

    int GetEntityId() const override { return _id; }
    GridEntityType GetEntityType() const override { return _type; }
    GridMobilityType GetMobilityType() const override { return GridMobilityType::Dynamic; }
    // Where the object was last, once it is gone.
    engine::Vector3 GetWorldPosition() const override;
    void OnGridPositionChanged(GridCell cell) override { _worldGridPosition = cell; }
    GridCell GetWorldGridPosition() const { return _worldGridPosition; }

private:
    engine::Ref<engine::SceneObject> _object;
    int _id;
    GridEntityType _type;
    GridCell _worldGridPosition;
    mutable engine::Vector3 _last;
};

} // namespace foundation
