#pragma once
// Fonts: which installed font draws which character, and one atlas of distance fields that serves every size, on the
// screen and in the world.

#include "engine/core/Object.h"
#include "engine/render/Texture.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

GAME_ENUM(FontStyle, int, Regular, Bold)

// A list of families: a character is drawn by the first that has it.
class Font final : public Object {
public:
    // Latin with the rupee sign, Devanagari, Tamil, Telugu, arrows and signs.
    static std::shared_ptr<Font> Default();
    static std::shared_ptr<Font> Create(std::vector<std::string> families, std::string name);
    const std::string& GetName() const { return _name; }

    // Of a line, as shares of the font size.
    float GetAscent() const { return _ascent; }
    float GetLineHeight() const { return _lineHeight; }

private:
    friend class GlyphAtlas;
    friend class TextShaper;
    Font() = default;

    std::string _name;
    std::vector<int> _faces;
    float _ascent = 1.0f;
    float _lineHeight = 1.3f;
};

} // namespace engine
