/*
 * Enters the buildings of a town's stands and depots in the ResourceItem beside it, and hands out
 * the factories, all or one at random. Initialize has to run before the list of buildings reflects
 * resourceFactoryDatas; the factory getters read the data directly and don't depend on it. The
 * console command uses those same getters for every town it finds.
 */
#include "game/world/roads/ResourceFactoryItem.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "game/foundation/helpers/ExtensionMethods.h"

#include <algorithm>

namespace world {

COMPONENT_CODE(ResourceItem)
COMPONENT_CODE(ResourceFactoryItem)

void ResourceItem::InsertResourceID(ResourceID building) {
    if (std::ranges::find(buildings, building) == buildings.end()) {
        buildings.insert(buildings.begin(), building);
    }
}

void ResourceFactoryItem::Initialize() {
    // As new buildings go in front, the list ends up in reverse: places with A, B, A give B, A.
    // Running it again adds nothing.
    for (const ResourceFactoryData& place : resourceFactoryDatas) {
        GetComponent<ResourceItem>()->InsertResourceID(place.resourceID);
    }
}

std::optional<ResourceFactoryData> ResourceFactoryItem::GetRandomFactory() const {
    // Caught before the random pick, which would have nothing to choose from.
    if (resourceFactoryDatas.empty()) {
        engine::Log::Error("[ResourceFactoryItem/GetRandomFactory]: No resource factories assigned on this " +
                           GetObject().GetName());
        return {};
    }
    return foundation::ExtensionMethods::GetRandomElement(resourceFactoryDatas);
}

std::vector<FactoryID> ResourceFactoryItem::GetAllFactory() const {
    std::vector<FactoryID> factories;
    // Keeps the order of the places, and duplicates too.
    std::ranges::transform(resourceFactoryDatas, std::back_inserter(factories), &ResourceFactoryData::factoryID);
    return factories;
}

void ResourceFactoryItem::AddCommand() {
    engine::Console::Add("tiles.yards", "the stands and depots of all towns that are there, and any one of each town",
                         [](const std::vector<std::string>&) {
                             std::string text;
                             for (const auto& town : engine::Scenes::FindAll<ResourceFactoryItem>()) {
                                 // Height is left out; x and z give the position on the ground.
                                 const engine::Vector3 place = town->GetObject().GetPosition();
                                 text += engine::Format("At {0:F0} {1:F0}:", place.x, place.z);
                                 // Within this loop the name place means a factory and hides the
                                 // position above.
                                 for (const FactoryID place : town->GetAllFactory()) {
                                     text += engine::Format(" {0}", place);
                                 }
                                 text += engine::Format("; any: {0}\n", town->GetRandomFactory()->factoryID);
                             }
                             return text.empty() ? "There is no town here." : text;
                         });
}

} // namespace world
