#pragma once
// A component that serves the whole process: on an object of its own that outlives all scene loads.

#include "engine/scene/Scene.h"

namespace foundation {

template <class Service>
Service& MakePersistentService(std::string name) {
    engine::SceneObject& object = engine::SceneObject::Create(std::move(name));
    engine::Scenes::KeepAcrossLoads(object);
    return object.AddComponent<Service>();
}

} // namespace foundation
