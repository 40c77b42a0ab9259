#include "game/ui/focus/TurnedControls.h"

#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Slider.h"
#include "game/ui/widgets/ColorPicker.h"

#include <algorithm>

using namespace engine;

namespace ui {

bool IsAmount(const Selectable& control) {
    return dynamic_cast<const Slider*>(&control) || control.GetComponent<ColorPicker>();
}

bool IsTurnedByArrows(const Selectable& control) {
    return IsAmount(control) || dynamic_cast<const Dropdown*>(&control) || dynamic_cast<const Toggle*>(&control);
}

void Turn(Selectable& control, float step) {
    constexpr float steps = 20.0f; // from one end of a slider to the other
    if (auto* slider = dynamic_cast<Slider*>(&control)) {
        const float range = slider->GetHighest() - slider->GetLowest();
        slider->SetValue(slider->GetValue() + step * range / steps);
    } else if (auto* choice = dynamic_cast<Dropdown*>(&control)) {
        choice->SetValue(std::max(choice->GetValue() + static_cast<int>(step), 0));
    } else if (auto* toggle = dynamic_cast<Toggle*>(&control)) {
        toggle->SetOn(step > 0.0f);
    } else {
        control.GetComponent<ColorPicker>()->TurnHue(step);
    }
}

// What the list of the options would show needs a finger.
bool TakeNextValue(Selectable& control) {
    if (auto* choice = dynamic_cast<Dropdown*>(&control)) {
        const int count = static_cast<int>(choice->GetOptions().size());
        choice->SetValue((choice->GetValue() + 1) % std::max(count, 1));
        return true;
    }
    return false;
}

} // namespace ui
