#include "game/ui/ride/HandsText.h"

#include "game/ui/ride/KeyCap.h"

#include <utility>

using namespace engine;

namespace ui {

COMPONENT_CODE(HandsText)

void HandsText::EachFrame() {
    Label& label = *GetComponent<Label>();
    if (std::string wanted = ForHands(fingers, keys, gamepad); label.GetText() != wanted) {
        label.SetText(std::move(wanted));
    }
}

void SayForHands(Label& label, std::string fingers, std::string keys, std::string gamepad) {
    label.SetText(fingers);
    HandsText& text = label.GetObject().AddComponent<HandsText>();
    text.fingers = std::move(fingers);
    text.keys = std::move(keys);
    text.gamepad = std::move(gamepad);
}

void SayForHands(Label& label, const std::string& fingers, const std::string& others) {
    SayForHands(label, fingers, others, others);
}

} // namespace ui
