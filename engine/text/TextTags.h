#pragma once
// Tags inside a text: "You earned <b>500</b> <sprite name=cash>".
//
//   <b>  <u>  <color=#FFB020>  <color=red>  <size=24>  <size=150%>      until </b> ..., or to the end of the text
//   <sprite=0>  <sprite name=cash>  <br>
//
// Anything else between "<" and ">", and a tag of more than 128 bytes, is shown as it stands.

#include "engine/maths/Color.h"
#include "engine/text/Font.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// How a text looks from `first` on.
struct TextMark {
    int first = 0; // byte of the plain text
    bool isBold = false;
    bool isUnderlined = false;
    float size = 0.0f;  // of its own; 0 is that of the whole text
    float scale = 1.0f; // of the size of the whole text
    std::optional<Color> color;
};

// Stands for a picture in the plain text.
inline constexpr std::string_view pictureCharacter = "\uFFFC";

struct TextPicture {
    int place = 0; // byte of the plain text
    int index = -1;
    std::string name; // empty when it was asked for by its index
};

struct TaggedText {
    std::string plain;
    std::vector<TextMark> marks; // the first begins at 0
    std::vector<TextPicture> pictures;

    static TaggedText Parse(std::string_view text);
    // With everything as it stands.
    static TaggedText WithoutTags(std::string_view text);
};

} // namespace engine
