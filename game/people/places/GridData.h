#pragma once
// GridData: finds what is near on foot: benches, stalls, people. Cells are 20 m wide. This grid is the passengers' own;
// everything else that is to be found, as vehicles, derives from the EntityBase of game/foundation/grid.

#include "game/foundation/grid/GridMath.h"

#include "engine/scene/Component.h"

#include <functional>
#include <map>
#include <unordered_map>
#include <vector>

namespace people {

class IGridEntity {
public:
    virtual int GetEntityId() const = 0;
    virtual engine::Vector3 GetWorldPosition() const = 0;
    virtual foundation::GridCell GetWorldGridPosition() const = 0; // the cell that it stands in
    virtual void OnGridPositionChanged(foundation::GridCell cell) = 0;

protected:
    virtual ~IGridEntity() = default;
};

class GridData {
public:
    static constexpr int GRID_SIZE = 20; // metres

    using Entity = engine::Ref<IGridEntity>;
    using CellCallback = std::function<void(foundation::GridCell)>;

    // Puts it into the cell where it is now. Whether that is another one than before.
    static bool CheckGridPositionUpdate(const Entity& entity);
    static void AddGridObject(const Entity& entity);
    static void RemoveGridObject(const Entity& entity);
    static void UpdateAllGridEntity();

    // Called with the new cell whenever the entity changes it.
    static void AddUpdateData(const Entity& entity, engine::Token token, CellCallback callback);
    static void RemoveUpdateData(const Entity& entity, engine::Token token);

    // The nearest T for which `predicate` holds, in growing squares of cells: a radius of 1 is its own cell, 3 are the
    // two rings around it as well.
    template <class T, class Predicate>
    static engine::Ref<T> TryGetNearestEntity(const IGridEntity& origin, Predicate&& predicate, int maxCheckRadius) {
        engine::Ref<T> nearest;
        FindNearest(
            origin.GetWorldGridPosition(), origin.GetWorldPosition(), maxCheckRadius,
            [&](const Entity& entity) {
                const engine::Ref<T> found = entity.As<T>();
                return found && predicate(*found);
            },
            [&](const Entity& entity) { nearest = entity.As<T>(); });
        return nearest;
    }

    static void Dispose();

private:
    static void TakeOutOf(foundation::GridCell cell, const Entity& entity);
    static void FindNearest(foundation::GridCell cell, engine::Vector3 position, int radius,
                            const std::function<bool(const Entity&)>& isWanted,
                            const std::function<void(const Entity&)>& take);

    struct Listener {
        engine::Token token;
        CellCallback callback;
    };

    static inline std::map<foundation::GridCell, std::vector<Entity>> _gridEntityDataDict;
    static inline std::unordered_map<int, std::vector<Listener>> _gridEntityUpdateData;
};

// A component that stands in the grid while it is enabled.
class EntityBase : public engine::Component, public IGridEntity {
    COMPONENT(EntityBase, Component)

public:
    int GetEntityId() const override { return GetInstanceId(); }
    engine::Vector3 GetWorldPosition() const override { return GetObject().GetPosition(); }
    foundation::GridCell GetWorldGridPosition() const override { return _worldGridPosition; }
    void OnGridPositionChanged(foundation::GridCell cell) override { _worldGridPosition = cell; }

protected:
    EntityBase() = default;
    virtual void WhenEnabled() { GridData::AddGridObject(this); }
    virtual void WhenDisabled() { GridData::RemoveGridObject(this); }

private:
    foundation::GridCell _worldGridPosition;
};

} // namespace people
