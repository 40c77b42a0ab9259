#include "game/ui/focus/FocusName.h"

#include <utility>

namespace ui {

COMPONENT_CODE(FocusName)

void NameForRing(engine::Selectable& control, std::string name) {
    control.GetObject().AddComponent<FocusName>().text = std::move(name);
}

} // namespace ui
