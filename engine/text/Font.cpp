/*
 * Builds fonts as ordered lists of faces, one list for each weight, and looks characters up in
 * them. Create puts the wanted families before the default ones; FindFace goes through that order,
 * then asks the whole system and remembers the answer.
 */
#include "engine/text/Font.h"

#include "engine/core/Log.h"
#include "engine/text/FontFace.h"

#include <algorithm>
#include <set>

namespace engine {

namespace {

const std::vector<std::string> defaultFamilies{"Noto Sans", "Noto Sans Devanagari UI", "Noto Sans Tamil UI",
                                               "Noto Sans Telugu UI", "DejaVu Sans"};

void ReportMissing(const std::string& family) {
    // Kept across fonts and weights: Create looks for a family once for each weight, which would
    // otherwise log it repeatedly.
    static std::set<std::string> reported;
    if (reported.insert(family).second) {
        Log::Warning("The font \"" + family + "\" can't be found or read; another one takes its place.");
    }
}

} // namespace

std::shared_ptr<Font> Font::Default() {
    static const std::shared_ptr<Font> font = Create({}, "Default");
    return font;
}

std::shared_ptr<Font> Font::Create(const std::vector<std::string>& families, std::string name) {
    std::shared_ptr<Font> font(new Font);
    font->_name = std::move(name);
    std::vector<std::string> all = families;
    all.insert(all.end(), defaultFamilies.begin(), defaultFamilies.end());
    for (const FontStyle weight : EnumValues<FontStyle>()) {
        std::vector<const FontFace*>& faces = font->_weights[static_cast<std::size_t>(weight)].faces;
        for (const std::string& family : all) {
            const FontFace* face = FontFace::Find(family, weight);
            if (!face) {
                ReportMissing(family);
            } else if (std::ranges::find(faces, face) == faces.end()) {
                // A wanted family may also be a default one; its first place counts.
                faces.push_back(face);
            }
        }
    }
    // Both weights share the measures of the first regular face. With a line height of 1.2 and
    // capitals of 0.7 the ascent is 0.95, which leaves 0.25 above and below the capitals.
    if (const std::vector<const FontFace*>& faces = font->_weights[0].faces; !faces.empty()) {
        font->_lineHeight = faces.front()->GetLineHeight();
        font->_ascent = (font->_lineHeight + faces.front()->GetCapitalHeight()) / 2;
    }
    return font;
}

const FontFace* Font::FindFace(char32_t character, FontStyle weight) const {
    const Weight& own = _weights[static_cast<std::size_t>(weight)];
    for (const FontFace* face : own.faces) {
        if (face->Has(character)) {
            return face;
        }
    }
    // A null answer is remembered too, so the system is searched once for each character and
    // weight. As this const method writes to the map, two threads mustn't call it at once.
    const auto [place, isNew] = own.foreign.try_emplace(character, nullptr);
    if (isNew) {
        place->second = FontFace::FindWith(character, weight);
        if (!place->second && !own.faces.empty()) {
            place->second = own.faces.front(); // shows its sign for "no such character"
        }
    }
    return place->second;
}

} // namespace engine
