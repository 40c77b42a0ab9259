#pragma once
// BuildingIdentifier: which kind of stand or depot a building is, and where a bus is put at it.

#include "engine/scene/Component.h"
#include "game/world/ids/WorldIds.h"

#include <string>

namespace world {

class BuildingIdentifier : public engine::Component {
    COMPONENT(BuildingIdentifier, Component)

public:
    ResourceID typeOfBuilding = ResourceID::None;
    engine::Ref<engine::SceneObject> spawnPoint;
    FIELDS(typeOfBuilding, spawnPoint)

    bool IsValid() const { return bool(spawnPoint); }
    void LogValidation() const;
};

} // namespace world
