#include "game/ui/screens/AnalyticsMenuLogger.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "game/foundation/logging/GameDebug.h"

using engine::Button;
using engine::Ref;

namespace ui {

COMPONENT_CODE(AnalyticsMenuLogger)

void AnalyticsMenuLogger::WhenStarted() {
    for (const Ref<Button>& button : GetObject().GetComponentsInChildren<Button>(true)) {
        button->OnClicked.Add(this, [this, pressed = button.Get()] { OnAnalyticsButtonListner(*pressed); });
    }
}

void AnalyticsMenuLogger::OnAnalyticsButtonListner(const Button& button) const {
    foundation::GameDebug::Log(
        "Menu Logger For :: " + GetObject().GetName() + "  Log Button :  " + button.GetObject().GetName(), &button);
}

} // namespace ui
