#pragma once
// SpokenCaption: what somebody in the bus or in the street says, as a line above the HUD. Passengers come first.

#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/people/street/PedVoice.h"

namespace people {

class SpokenCaption : public engine::Component {
    COMPONENT(SpokenCaption, Component)

public:
    engine::Ref<engine::CanvasGroup> _panel;
    engine::Ref<engine::Label> _line;
    FIELDS(_panel, _line)

    static SpokenCaption& Add(engine::Scene& scene);

    bool IsOpen() const { return _panel->alpha > 0.0f; }
    void SetHidden(bool isHidden) { GetComponent<engine::CanvasGroup>()->Show(!isHidden); } // while it goes on

private:
    void WhenEnabled();
    void WhenDisabled();
    void EachFrame();
    void ShowPassenger(const std::string& text, float seconds);
    void HidePassenger();
    void ShowStreet(const PedSpokenLine& line);
    void HideStreet();
    void Show(const std::string& text);

    float _passengerLeft = 0.0f; // seconds for which his line still stands
};

} // namespace people
