#pragma once
// SimpleGuide: Asha looks in from the side of the screen and says a line or two while the player goes on. Taps play no
// part.
//
//   SimpleGuide& guide = SimpleGuide::Add(scene);
//   guide.Say({"Close the doors before moving."}); // in place of what she was saying

#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"

#include <string>
#include <vector>

namespace ui {

class SimpleGuide : public engine::Component {
    COMPONENT(SimpleGuide, Component)

public:
    static SimpleGuide& Add(engine::Scene& scene);

    // Each line stays in sight for a while after it is written. `place` is that of her panel, to the right of and above
    // the usual one.
    void Say(std::vector<std::string> lines, engine::Vector2 place = {});
    // What the player is to do now: it stays until she leaves, or says something else.
    void Ask(std::string request);
    void Leave();
    bool IsSpeaking() const { return static_cast<bool>(_speaking); }
    bool IsOpen() const { return _isOpen; }                                              // she is there, perhaps silent
    void SetHidden(bool isHidden) { _smallGuideCanvas->alpha = isHidden ? 0.0f : 1.0f; } // while she goes on

    engine::Ref<engine::CanvasGroup> _smallGuideCanvas;
    engine::Ref<engine::RectTransform> _guideRect;
    engine::Ref<engine::Label> _guidetext;
    FIELDS(_smallGuideCanvas, _guideRect, _guidetext)

private:
    engine::Routine LookIn(engine::Vector2 place);
    engine::Routine Hold();
    void Withdraw();
    engine::Routine Speak(std::vector<std::string> lines, engine::Vector2 place);
    engine::Routine SpeakOnce(std::string request);

    engine::RoutineRef _speaking;
    bool _isOpen = false;
};

} // namespace ui
