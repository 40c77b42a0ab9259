#pragma once
// AlertMessage: a line of text that rises, stays for a second and goes.

#include "engine/ui/Label.h"
#include "game/ui/screens/CanvasElement.h"

namespace ui {

class AlertMessage : public CanvasElement {
    COMPONENT(AlertMessage, CanvasElement)

public:
    engine::Ref<engine::Label> _alertMessage;

    // Takes the place of an alert that still shows.
    void ShowAlert(std::string alertText);

    FIELDS(_alertMessage)

private:
    void Rise();

    std::string _alertText;
    engine::Ref<engine::Tween> _alertSeq;
};

} // namespace ui
