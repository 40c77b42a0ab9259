#pragma once
// TopBar: builds the top bar over the screens of an interface.

#include "engine/scene/Scene.h"

namespace ui {

class CanvasScreenControllerSO;
class TopBarMenu;

// The player's cash and gems at the top right, where amounts fly to. It is open at first.
TopBarMenu& AddTopBar(engine::Scene& scene, engine::Ref<CanvasScreenControllerSO> controller);

} // namespace ui
