#pragma once
// HandsText: a text that names what the player can press, whatever he holds at the moment.
//
//   ui::SayForHands(prompt, "Tap to continue", "Press Enter to continue", "Press A to continue");

#include "engine/ui/Label.h"

#include <string>

namespace ui {

class HandsText : public engine::Component {
    COMPONENT(HandsText, Component)

public:
    std::string fingers, keys, gamepad;
    FIELDS(fingers, keys, gamepad)

private:
    void EachFrame();
};

void SayForHands(engine::Label& label, std::string fingers, std::string keys, std::string gamepad);
void SayForHands(engine::Label& label, const std::string& fingers, const std::string& others);

} // namespace ui
