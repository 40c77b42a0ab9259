#include "game/cameras/CutsceneCameraTakeover.h"

#include "engine/scene/Scene.h"
#include "game/cameras/SimCameraDirector.h"

using namespace engine;

namespace cameras {

static void SetTaken(SceneObject& cutscene, int priority) {
    for (const Ref<VirtualCamera>& camera : cutscene.GetComponentsInChildren<VirtualCamera>(true)) {
        camera->priority = priority;
    }
    if (const Ref<SimCameraDirector> director = Scenes::FindFirst<SimCameraDirector>()) {
        director->Suspend(priority > 0);
    }
}

void CutsceneCameraTakeover::Take(SceneObject& cutscene) { SetTaken(cutscene, Priority); }

void CutsceneCameraTakeover::Release(SceneObject& cutscene) { SetTaken(cutscene, 0); }

} // namespace cameras
