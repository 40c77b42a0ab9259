/*
 * Holds the macro's code for CustomCanvasGroup; its methods are inline.
 */
#include "game/ui/fades/CustomCanvasGroup.h"

namespace ui {

COMPONENT_CODE(CustomCanvasGroup)

} // namespace ui
