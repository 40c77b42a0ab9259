#include "game/facilities/stops/AIStopSlotHandler.h"

#include "engine/core/Random.h"
#include "engine/scene/SceneObject.h"

using namespace engine;

namespace facilities {

COMPONENT_CODE(AIStopSlotHandler)

void AIStopSlotHandler::SpawnBusAtStopPoints(const std::vector<Ref<SceneObject>>& templates) {
    if (templates.empty() || std::exchange(_areThere, true)) {
        return;
    }
    for (const Ref<SceneObject>& place : _staticBusSpawnPoints) {
        const int index = Random::Shared().Range(0, static_cast<int>(templates.size()));
        const SceneObject& bus = *templates[static_cast<std::size_t>(index)];
        Instantiate(bus, place->GetPosition(), place->GetRotation(), &GetObject());
    }
}

} // namespace facilities
