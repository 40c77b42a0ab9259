#pragma once
// ResourceFactoryItem: the bus stands and depots of a town, each with the building that it is. ResourceItem, beside it,
// lists the buildings. "tiles.yards" on the console shows them for all towns that are there.

#include "engine/scene/Component.h"
#include "game/world/ids/WorldIds.h"

#include <optional>
#include <vector>

namespace world {

struct ResourceFactoryData {
    ResourceID resourceID = ResourceID::None;
    FactoryID factoryID = FactoryID::None;
    RECORD(ResourceFactoryData, resourceID, factoryID)
};

class ResourceItem : public engine::Component {
    COMPONENT(ResourceItem, Component)

public:
    void InsertResourceID(ResourceID building); // in front; one that is listed stays where it is

    std::vector<ResourceID> buildings;
    FIELDS(buildings)
};

class ResourceFactoryItem : public engine::Component {
    COMPONENT(ResourceFactoryItem, Component)

public:
    using RequiredComponents = engine::ComponentList<ResourceItem>;

    void Initialize();                                           // lists the buildings
    std::optional<ResourceFactoryData> GetRandomFactory() const; // none where there is none, which is logged
    std::vector<FactoryID> GetAllFactory() const;

    std::vector<ResourceFactoryData> resourceFactoryDatas;
    FIELDS(resourceFactoryDatas)

    static void AddCommand();
};

} // namespace world
