#pragma once
// Holders: objects of a tile that mark where a building, a tree or a prop may stand. MapItemHolderReference knows below
// which objects they are, kind by kind.

#include "engine/scene/Component.h"
#include "game/world/dressing/BuildingModifierHolderData.h"

#include <string>
#include <vector>

namespace world {

class MapItemHolderBase : public engine::Component {
    COMPONENT(MapItemHolderBase, Component)

public:
    int _itemType = 0; // a number of the kind that the class takes: of trees, of props, of buildings
    int _holderId = 0; // within the tile
    BuildingSize _buildingSize;
    bool _isObjectSpawned = false;
    engine::Vector3 _rotation; // degrees, on top of the object's own
    float _objScale = 1.0f;    // of what is placed
    FIELDS(_itemType, _holderId, _buildingSize, _isObjectSpawned, _rotation, _objScale)
};

class BuildingHolder : public MapItemHolderBase {
    COMPONENT(BuildingHolder, MapItemHolderBase)

public:
    std::vector<int> resourceIDs; // ResourceIDs that it asks for; empty takes any
    std::string slotKey;
    FIELDS(resourceIDs, slotKey)
};

class TreeHolder : public MapItemHolderBase {
    COMPONENT(TreeHolder, MapItemHolderBase)
};

class PropsHolder : public MapItemHolderBase {
    COMPONENT(PropsHolder, MapItemHolderBase)
};

class MapItemHolderReference : public engine::Component {
    COMPONENT(MapItemHolderReference, Component)

    using Objects = std::vector<engine::Ref<engine::SceneObject>>;

public:
    Objects _buildingHolder;
    Objects _treeHolder;
    Objects _propsHolder;
    Objects _randomEventHolder;
    FIELDS(_buildingHolder, _treeHolder, _propsHolder, _randomEventHolder)

    // All active ones, in their order.
    std::vector<engine::Ref<BuildingHolder>> GetBuildingHolders() const {
        return Find<BuildingHolder>(_buildingHolder);
    }
    std::vector<engine::Ref<TreeHolder>> GetTreeHolders() const { return Find<TreeHolder>(_treeHolder); }
    std::vector<engine::Ref<PropsHolder>> GetPropsHolders() const { return Find<PropsHolder>(_propsHolder); }

private:
    template <class Holder>
    static std::vector<engine::Ref<Holder>> Find(const Objects& parents) {
        std::vector<engine::Ref<Holder>> found;
        for (const engine::Ref<engine::SceneObject>& parent : parents) {
            if (parent) {
                const std::vector<engine::Ref<Holder>> below = parent->GetComponentsInChildren<Holder>();
                found.insert(found.end(), below.begin(), below.end());
            }
        }
        return found;
    }
};

} // namespace world
