#pragma once
// AnalyticsMenuLogger: writes into the log which button of its screen was pressed. Each screen gets one when it is
// loaded.

#include "engine/scene/Component.h"

namespace engine {
class Button;
}

namespace ui {

class AnalyticsMenuLogger : public engine::Component {
    COMPONENT(AnalyticsMenuLogger, Component)

private:
    void WhenStarted(); // by then the screen has its buttons
    void OnAnalyticsButtonListner(const engine::Button& button) const;
};

} // namespace ui
