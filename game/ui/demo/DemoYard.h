#pragma once
// DemoYard: the company's yard in the evening with its bus, to be looked at behind the screens.

#include "engine/scene/Scene.h"

namespace ui {

void BuildDemoYard(engine::Scene& scene);

} // namespace ui
