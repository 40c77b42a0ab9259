/*
 * Holds back a click while shouldAllowOpen is false, which is the default: listeners of onBlocked
 * hear of it first, then the event is marked as used.
 */
#include "game/ui/guards/PointerGuards.h"

#include "engine/ui/EventSystem.h"
#include "game/foundation/logging/GameDebug.h"

namespace ui {

COMPONENT_CODE(DropdownBlocker)
COMPONENT_CODE(DraggableUIArea)
COMPONENT_CODE(PointerDownButton)

void DropdownBlocker::WhenPointerClicked(engine::PointerEvent& event) {
    if (shouldAllowOpen) {
        return;
    }
    foundation::GameDebug::Log("Dropdown opening blocked.");
    onBlocked.Raise();
    event.isUsed = true;
}

} // namespace ui
