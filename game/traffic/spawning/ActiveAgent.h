#pragma once
// An agent that was put on the road, and the events that tell of its coming and going.

#include "engine/core/Event.h"
#include "engine/scene/SceneObject.h"
#include "game/traffic/spawning/IAgent.h"

namespace traffic {

struct ActiveAgent {
    engine::Ref<engine::SceneObject> obj;
    engine::Ref<IAgent> iface; // none for what can't take part
    int poolIndex = 0;         // of its SpawnEntry
    double spawnTime = 0.0;    // on the game's clock
    double contentAt = 0.0;    // the same, when it was last seen not to ask to go
};

// Of all spawn systems.
struct TraffciSpawnEvent {
    static inline engine::Event<const ActiveAgent&> OnSpawned;
    static inline engine::Event<const ActiveAgent&> OnDeSpawned;
};

} // namespace traffic
