#pragma once
// CutsceneCameraTakeover: puts the cameras of a cutscene above the views of the ride, and hands the screen back.

#include "engine/cameras/VirtualCamera.h"

namespace cameras {

class CutsceneCameraTakeover {
public:
    static constexpr int Priority = 30;

    // All virtual cameras below `cutscene`; the one that is enabled is seen.
    static void Take(engine::SceneObject& cutscene);
    static void Release(engine::SceneObject& cutscene);

    // Whether it is such a camera: to and from those the picture cuts.
    static bool IsTaken(const engine::VirtualCamera* camera) { return camera && camera->priority == Priority; }
};

} // namespace cameras
