#include "game/ui/popups/PopUpText.h"

#include "engine/core/Text.h"

#include <algorithm>

using namespace engine;

namespace ui {

std::string ReplaceSpriteKeys(std::string message, const std::vector<TextSpriteData>& keys) {
    const auto isIn = [&message](const TextSpriteData& key) {
        return !key.text.empty() && message.find(key.text) != std::string::npos;
    };
    const auto found = std::ranges::find_if(keys, isIn);
    if (found == keys.end()) {
        return message;
    }
    return ReplaceAll(std::move(message), found->text, "<sprite name=\"" + found->sprite + "\">");
}

std::optional<SubTextMarker> FindSubText(std::string_view message, const std::vector<std::string>& keys) {
    const std::size_t begin = message.find("</");
    const std::size_t end = message.find("/>");
    if (begin == std::string_view::npos || end == std::string_view::npos || end < begin + 2) {
        return {};
    }
    const std::string_view inner = message.substr(begin + 2, end - begin - 2);
    const std::size_t bar = inner.find('|');
    const std::string_view key = inner.substr(0, bar);
    if (bar == std::string_view::npos || key.empty() || std::ranges::find(keys, key) == keys.end()) {
        return {};
    }
    const std::string_view text = inner.substr(bar + 1);
    return SubTextMarker{begin, end + 2, std::string(text.substr(0, text.find('|')))};
}

std::optional<Vector2> FindPicture(const Label& label) {
    const std::vector<PlacedCharacter>& characters = label.GetLayout().characters;
    const std::size_t count = characters.size();
    for (std::size_t i = 0; i < count; ++i) { // the first, the last, the second, the second last ...
        const PlacedCharacter& character = characters[i % 2 == 0 ? i / 2 : count - 1 - i / 2];
        if (character.picture >= 0) {
            const Rect area = label.GetTextRect();
            return Vector2{area.min.x + character.min.x, area.max.y - character.max.y};
        }
    }
    return {};
}

} // namespace ui
