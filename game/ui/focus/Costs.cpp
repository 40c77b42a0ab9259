#include "game/ui/focus/Costs.h"

#include "engine/core/Text.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/ui/Icons.h"
#include "game/ui/PressedLook.h"
#include "game/ui/ride/KeyCap.h"

#include <algorithm>
#include <array>

using namespace engine;

namespace ui {

COMPONENT_CODE(AsksFirst)
COMPONENT_CODE(IsPaidAtOnce)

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

static bool ShowsCost(const Ref<Image>& image) {
    const Ref<Sprite> picture = image->GetSprite();
    return picture && IsTaken(picture->name);
}

bool TakesSomething(const Selectable& control) {
    if (!control.GetComponent<PressedLook>() || control.GetComponent<AsksFirst>()) {
        return false;
    }
    return std::ranges::any_of(control.GetObject().GetComponentsInChildren<Image>(), &ShowsCost) ||
           std::ranges::any_of(control.GetObject().GetComponentsInChildren<Label>(),
                               [](const Ref<Label>& label) { return NamesPrice(label->GetText()); });
}

std::string GetOffer(const Selectable& control) {
    std::vector<std::string> words;
    for (const Ref<Image>& image : control.GetObject().GetComponentsInChildren<Image>()) {
        if (ShowsCost(image)) {
            words.push_back("<sprite name=" + image->GetSprite()->name + ">");
        }
    }
    for (const Ref<Label>& label : control.GetObject().GetComponentsInChildren<Label>()) {
        if (!label->GetComponentInParents<KeyCap>()) {
            words.push_back(label->GetText());
        }
    }
    return Join(words, " ");
}

} // namespace ui
