#include "game/foundation/saving/SaveableInitializer.h"

#include "engine/assets/Resources.h"
#include "engine/scene/Scene.h"

using namespace engine;

namespace foundation {

COMPONENT_CODE(SaveableInitializer)

void SaveableInitializer::RegisterTemplate() {
    Resources::RegisterTemplate("SaveableInitializer",
                                [](SceneObject& root) { root.AddComponent<SaveableInitializer>(); });
}

void SaveableInitializer::Initialize() {
    if (std::exchange(initialized, true)) {
        return;
    }
    Resources::LoadLater("SaveableInitializer")->OnCompleted.Add([](Ref<Object> resource) {
        const Ref<SceneObject> sample = resource.As<SceneObject>();
        if (!sample) {
            return;
        }
        SceneObject& object = Instantiate(*sample);
        object.GetComponent<SaveableInitializer>()->Init();
        Scenes::KeepAcrossLoads(object);
    });
}

void SaveableInitializer::Init() {
    for (const Ref<ScriptableSaveData>& data : scriptableSaveDatas) {
        if (data) {
            SaveSystem::AddSaveable(data);
        }
    }
    SaveSystem::InitializeSaveSystem();
}

} // namespace foundation
