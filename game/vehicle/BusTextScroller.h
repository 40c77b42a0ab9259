#pragma once
// BusTextScroller: the sign over the windscreen of a bus that is on its way to somewhere. Its text runs along amber
// lamps, outside and, for the passengers, inside; behind its end it begins anew. All other buses keep their painted
// board.
//
//   BusTextScroller::Of(bus).SetText("சென்னை – சேலம்  •  CHENNAI – SALEM  •");

#include "engine/render/Material.h"
#include "engine/scene/Component.h"

#include <string>

namespace vehicle {

class BusTextScroller : public engine::Component {
    COMPONENT(BusTextScroller, Component)

public:
    // Replaces the painted board when it is first asked for.
    static BusTextScroller& Of(engine::SceneObject& bus);

    // Comes in from the edge. Drawn here, once: to move it costs nothing more.
    void SetText(std::string text);
    void SetPaused(bool paused) { isScrolling = !paused; }
    void SetSpeed(float speed);         // whichever sign it has
    void SetDirection(float direction); // below 0 to the left

    float GetPlace() const { return _place; } // of the text's left end, from the sign's

    std::string displayText;
    float scrollSpeed = 0.6f; // metres a second
    float scrollDirection = -1.0f;
    float loopGap = 0.15f; // metres between the end and the next beginning
    float displayWidth = 1.5f;
    engine::Color textColor = engine::Color::FromHex(0xFFB02E);
    bool isScrolling = true;
    FIELDS(displayText, scrollSpeed, scrollDirection, loopGap, displayWidth, textColor, isScrolling)

private:
    void EachFrame();
    void ShowPlace();

    std::shared_ptr<engine::Material> _lamps;
    float _textWidth = 0.0f; // metres
    float _place = 0.0f;
};

} // namespace vehicle
