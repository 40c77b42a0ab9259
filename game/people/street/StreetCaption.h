#pragma once
// StreetCaption: what somebody in the street says, as a line above the HUD.

#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/people/street/PedVoice.h"

namespace people {

class StreetCaption : public engine::Component {
    COMPONENT(StreetCaption, Component)

public:
    engine::Ref<engine::CanvasGroup> _panel;
    engine::Ref<engine::Label> _line;
    FIELDS(_panel, _line)

    static StreetCaption& Add(engine::Scene& scene);

private:
    void WhenEnabled();
    void WhenDisabled();
    void Show(const PedSpokenLine& line);
    void Hide() { _panel->Show(false); }
};

} // namespace people
