#pragma once
// DriverPortraits: the faces of those whom the company can hire, each on the colour that his way has on the map.

#include "engine/ui/Image.h"
#include "game/company/drivers/EmployeeInfo.h"

namespace menus {

engine::Image& AddPortrait(engine::SceneObject& parent, const company::EmployeeSO& driver, float size);
// For a reward card. Painted at once, and good until the next one is asked for.
engine::Ref<engine::Sprite> GetPortrait(const company::EmployeeSO& driver);

} // namespace menus
