#include "game/ui/ride/HandsText.h"

#include "game/ui/ride/KeyCap.h"

#include <utility>

using namespace engine;

namespace ui {

COMPONENT_CODE(HandsText)

void HandsText::EachFrame() {
    Label& label = *GetComponent<Label>();
    if (const char* wanted = ForHands(fingers.c_str(), keys.c_str(), gamepad.c_str()); label.GetText() != wanted) {
        label.SetText(wanted);
    }
}

void SayForHands(Label& label, std::string fingers, std::string keys, std::string gamepad) {
    label.SetText(fingers);
    HandsText& text = label.GetObject().AddComponent<HandsText>();
    text.fingers = std::move(fingers);
    text.keys = std::move(keys);
    text.gamepad = std::move(gamepad);
}

} // namespace ui
