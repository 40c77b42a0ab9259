#pragma once
// FontFace: one installed font file, opened once and kept for as long as the game runs.

#include "engine/text/Font.h"

#include <cstdint>
#include <string>

struct FT_FaceRec_;
struct hb_font_t;

namespace engine {

class FontFace {
public:
    // Null when no such family is installed, or its file can't be read. A family without this weight gives another one.
    static const FontFace* Find(const std::string& family, FontStyle weight);
    // Any installed font that has this character, or null.
    static const FontFace* FindWith(char32_t character, FontStyle weight);

    FontFace(const FontFace&) = delete;
    FontFace& operator=(const FontFace&) = delete;
    ~FontFace();

    bool Has(char32_t character) const;

    int GetNumber() const { return _number; } // the same for the same file, from 0 on
    FT_FaceRec_* GetOutlines() const { return _outlines; }
    hb_font_t* GetShaper() const { return _shaper; } // measures in font units
    float GetUnitsPerEm() const { return _unitsPerEm; }
    // In shares of the font size.
    float GetLineHeight() const { return _lineHeight; }
    float GetCapitalHeight() const { return _capitalHeight; }

private:
    FontFace() = default;
    static const FontFace* Open(const std::string& path, int index);

    int _number = 0;
    FT_FaceRec_* _outlines = nullptr;
    hb_font_t* _shaper = nullptr;
    float _unitsPerEm = 1000.0f;
    float _lineHeight = 1.3f;
    float _capitalHeight = 0.7f;
};

} // namespace engine
