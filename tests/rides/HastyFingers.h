#pragma once
// Taps whatever is on the screen, several times in a hurry.

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "tests/game/ui/Player.h"

namespace rides {

// One of the buttons that a finger reaches, unless it says one of these words.
inline void PressAnyButton(engine::Random& random, const std::vector<std::string>& except = {}) {
    using namespace engine;
    std::vector<Ref<Button>> buttons = Scenes::FindAll<Button>();
    std::erase_if(buttons, [](const Ref<Button>& button) {
        const std::vector<PointerHit> hits = EventSystem::RaycastAll(player::GetMiddle(*button));
        return !button->IsActiveAndEnabled() || hits.empty() || !hits.front().object->IsChildOf(button->GetObject());
    });
    if (buttons.empty()) {
        return;
    }
    const Ref<Button> button = buttons[static_cast<std::size_t>(random.Range(0, static_cast<int>(buttons.size())))];
    std::string words = button->GetObject().GetName(); // that of its icon, or of its text
    for (const Ref<Label>& label : button->GetObject().GetComponentsInChildren<Label>()) {
        words += " " + label->GetLayout().plainText;
    }
    if (std::ranges::any_of(except, [&](const std::string& word) { return words.find(word) != std::string::npos; })) {
        return;
    }
    Log::Info("[Hasty player] taps \"" + words + "\"");
    const Vector2 place = player::GetMiddle(*button);
    for (int taps = random.Range(1, 4); taps > 0; --taps) {
        Input::InjectTap(place);
        World::StepFor(0.05 * random.Range(1, 4));
    }
}

} // namespace rides
