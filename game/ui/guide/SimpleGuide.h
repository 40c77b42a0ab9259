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

    // Each line stays in sight for a while after it is written. Whoever drives with keys or a gamepad sees her in the
    // corner, where others have the wheel: there she covers neither the bus nor the road.
    void Say(std::vector<std::string> lines);
    void SayAt(engine::Vector2 offset, std::string line); // from the middle of the screen's lower edge
    // What the player is to do now: it stays until she leaves, or says something else.
    void Ask(std::string request);
    void Leave();
    bool IsSpeaking() const { return static_cast<bool>(_speaking); }
    bool WasRead() const;                   // her last line was there as a whole, and for long enough
    bool IsOpen() const { return _isOpen; } // she is there, perhaps silent
    void SetHidden(bool isHidden) { _smallGuideCanvas->alpha = isHidden ? 0.0f : 1.0f; } // while she goes on

    engine::Ref<engine::CanvasGroup> _smallGuideCanvas;
    engine::Ref<engine::RectTransform> _guideRect;
    engine::Ref<engine::RectTransform> _figure;
    engine::Ref<engine::Label> _guidetext;
    FIELDS(_smallGuideCanvas, _guideRect, _figure, _guidetext)

    // Of her panel.
    struct Place {
        engine::Vector2 anchor;
        engine::Vector2 offset;
        engine::Vector2 size;
        float figure;  // share of her painted size
        float letters; // their size
    };

private:
    void WaitAt(const Place& place); // out of sight
    engine::Routine LookIn(Place place);
    engine::Routine Hold();
    void Withdraw();
    engine::Routine Speak(std::vector<std::string> lines, Place place);
    engine::Routine SpeakOnce(std::string request);

    engine::RoutineRef _speaking;
    bool _isOpen = false;
    float _wholeFor = 0.0f; // seconds that her last line could be read as a whole
};

} // namespace ui
