#include "game/ui/focus/Costs.h"

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/ui/Icons.h"
#include "game/ui/PressedLook.h"

#include <algorithm>
#include <array>

using namespace engine;

namespace ui {

static bool IsTaken(std::string_view picture) {
    constexpr std::array taken{Icon::Cash, Icon::Gem, Icon::Key, Icon::Ad};
    return std::ranges::find(taken, picture, [](Icon icon) { return ToText(icon); }) != taken.end();
}

bool NamesPrice(std::string_view text) {
    constexpr std::string_view tag = "<sprite name=";
    for (std::size_t at = text.find(tag); at != std::string_view::npos; at = text.find(tag, at)) {
        at += tag.size();
        at += text.substr(at).starts_with('"') ? 1 : 0;
        if (IsTaken(text.substr(at, text.find_first_of("\">", at) - at))) {
            return true;
        }
    }
    return false;
}

bool TakesSomething(const Selectable& control) {
    if (!control.GetComponent<PressedLook>()) {
        return false;
    }
    const auto showsCost = [](const Ref<Image>& image) {
        const Ref<Sprite> picture = image->GetSprite();
        return picture && IsTaken(picture->name);
    };
    return std::ranges::any_of(control.GetObject().GetComponentsInChildren<Image>(), showsCost) ||
           std::ranges::any_of(control.GetObject().GetComponentsInChildren<Label>(),
                               [](const Ref<Label>& label) { return NamesPrice(label->GetText()); });
}

} // namespace ui
