#pragma once
// What a pop-up's message may hold beside text:
//
//   "You need 5 [gems] more"             keys that are replaced by pictures
//   "Earn <sprite name=Gift></x2|+5/>"   one small text that stands at the first picture: </key|text/>

#include "engine/ui/Label.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace ui {

struct TextSpriteData {
    std::string text;   // the key
    std::string sprite; // the name of the picture in texts

    RECORD(TextSpriteData, text, sprite)
};

// Replaces the first key that the message holds, wherever it stands. Others stay.
std::string ReplaceSpriteKeys(std::string message, const std::vector<TextSpriteData>& keys);

struct SubTextMarker {
    std::size_t begin;
    std::size_t end;
    std::string text;
};

// None when there is no marker, or its key isn't among these.
std::optional<SubTextMarker> FindSubText(std::string_view message, const std::vector<std::string>& keys);

// Where the bottom left corner of a picture in the text lies, from the label's pivot: of the picture that is nearest to
// either end. None when there is no picture.
std::optional<engine::Vector2> FindPicture(const engine::Label& label);

} // namespace ui
