#pragma once
// Font: which installed font draws which character.

#include "engine/core/Enum.h"
#include "engine/core/Object.h"

#include <array>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

namespace engine {

class FontFace;

GAME_ENUM(FontStyle, int, Regular, Bold)

// A list of families: a character is drawn by the first that has it. Behind them stand the default ones, and behind
// those whatever else is installed.
class Font final : public Object {
public:
    // Latin with the rupee sign, Devanagari, Tamil, Telugu, arrows and signs.
    static std::shared_ptr<Font> Default();
    // A family that isn't installed or can't be read is logged once and left out.
    static std::shared_ptr<Font> Create(const std::vector<std::string>& families, std::string name);
    const std::string& GetName() const { return _name; }
    std::string_view GetDisplayName() const override { return _name; }

    // Of a line, as shares of the font size. Capitals stand in the middle of a line, so that a text looks centred where
    // its line is.
    float GetAscent() const { return _ascent; }
    float GetLineHeight() const { return _lineHeight; }

    // Null only when no font at all is installed.
    const FontFace* FindFace(char32_t character, FontStyle weight) const;

private:
    struct Weight {
        std::vector<const FontFace*> faces;
        mutable std::unordered_map<char32_t, const FontFace*> foreign; // characters that none of the faces has
    };

    Font() = default;

    std::string _name;
    std::array<Weight, 2> _weights; // by FontStyle
    float _ascent = 1.0f;
    float _lineHeight = 1.3f;
};

} // namespace engine
