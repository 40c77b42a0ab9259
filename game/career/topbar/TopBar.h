#pragma once
// TopBar: builds the top bar over the screens of an interface.

#include "engine/scene/Scene.h"

namespace ui {
class CanvasScreenControllerSO;
}

namespace career {

class TopBarMenu;

// The player's cash and gems at the top right, where amounts fly to, and on the left a title, if it is given one.
TopBarMenu& AddTopBar(engine::Scene& scene, engine::Ref<ui::CanvasScreenControllerSO> controller);

} // namespace career
