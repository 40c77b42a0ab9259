#pragma once
// CompanyYard: where the company's buses stand, with its head office, the town around it and one bus in front, to be
// looked at behind the screens of the menu.

#include "engine/scene/Scene.h"

namespace world {

// With its camera and the light of a late afternoon. Returns the place for a bus, which looks at the camera.
engine::SceneObject& BuildCompanyYard(engine::Scene& scene);

} // namespace world
