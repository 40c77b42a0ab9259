/*
 * Logs an error with the object's name when a building has no spawn point; otherwise it stays
 * silent.
 */
#include "game/world/roads/BuildingIdentifier.h"

#include "engine/core/Log.h"

namespace world {

COMPONENT_CODE(BuildingIdentifier)

void BuildingIdentifier::LogValidation() const {
    if (!IsValid()) {
        engine::Log::Error("[BuildingIdentifier] '" + GetObject().GetName() + "' is missing: spawnPoint\n");
    }
}

} // namespace world
