/*
 * Shapes words with HarfBuzz and keeps the results, so that a word is shaped once for each font
 * and weight until the store is emptied. A word is divided into runs of one face each, and their
 * glyphs are put one behind the other in reading order. Advances and offsets are shares of the
 * font size, so one result serves all sizes. References and spans handed out point into the store
 * and end with ForgetWords. The questions about single characters at the end use HarfBuzz's
 * Unicode data and leave the store alone.
 */
#include "engine/text/TextShaper.h"

#include "engine/core/Text.h"
#include "engine/text/FontFace.h"

#include <hb.h>
#include <string>
#include <unordered_map>

namespace engine {

namespace {

constexpr std::size_t mostWords = 4096;
constexpr char32_t zeroWidthNonJoiner = 0x200C;
constexpr char32_t zeroWidthJoiner = 0x200D;

// Owns no text. For a search it looks at the caller's word, and in the store at the text of its
// KnownWord.
struct WordKey {
    ObjectId font;
    FontStyle weight;
    std::string_view text;

    bool operator==(const WordKey&) const = default;
};

struct WordHash {
    std::size_t operator()(const WordKey& key) const {
        // Equal hashes of different keys only cost time, since the comparison looks at all three
        // fields.
        return std::hash<std::string_view>()(key.text) ^ (key.font * 2u + static_cast<std::size_t>(key.weight)) * 31u;
    }
};

// Kept behind a pointer, so neither the text nor the glyphs move when the map grows.
struct KnownWord {
    std::string text; // that the key looks at
    ShapedWord shaped;
};

std::unordered_map<WordKey, std::unique_ptr<KnownWord>, WordHash>& GetWords() {
    static std::unordered_map<WordKey, std::unique_ptr<KnownWord>, WordHash> words;
    return words;
}

// Digits, signs and accents belong to no script: they are drawn in the font of the letters around them if it has them.
bool IsOfAnyScript(char32_t character) {
    const hb_script_t script = hb_unicode_script(hb_unicode_funcs_get_default(), character);
    return script == HB_SCRIPT_COMMON || script == HB_SCRIPT_INHERITED;
}

// Keeping the face where possible makes fewer runs. A joiner stays even if the face lacks it,
// because a change of face there would part the letters that it is meant to influence.
const FontFace* ChooseFace(const Font& font, FontStyle weight, const FontFace* current, char32_t character) {
    const bool isJoiner = character == zeroWidthNonJoiner || character == zeroWidthJoiner;
    if (current && (isJoiner || (IsOfAnyScript(character) && current->Has(character)))) {
        return current;
    }
    return font.FindFace(character, weight);
}

// Shapes `word` from `first` up to `end`, all in one face, and adds it to `shaped`.
void ShapeRun(std::string_view word, std::size_t first, std::size_t end, const FontFace& face, ShapedWord& shaped) {
    // The whole word is handed over with the range to shape, so letters at the edge of a run can
    // take the form that their neighbours ask for, and clusters count from the start of the word.
    hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_add_utf8(buffer, word.data(), static_cast<int>(word.size()), static_cast<unsigned>(first),
                       static_cast<int>(end - first));
    hb_buffer_guess_segment_properties(buffer);
    // "fi" as one sign couldn't be typed, revealed or coloured letter by letter.
    const hb_feature_t noLatinLigatures{HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END};
    const bool isLatin = hb_buffer_get_script(buffer) == HB_SCRIPT_LATIN;
    // The feature is passed only for Latin; other scripts get a count of 0 and keep their
    // ligatures.
    hb_shape(face.GetShaper(), buffer, &noLatinLigatures, isLatin ? 1 : 0);
    if (hb_buffer_get_direction(buffer) == HB_DIRECTION_RTL) {
        // HarfBuzz gives such runs from left to right as they are seen. Turned back, the clusters
        // rise again, as the layout expects, while glyphs within a cluster keep their order.
        hb_buffer_reverse_clusters(buffer);
    }

    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
    // An advance of 1200 at 2000 units per em becomes 0.6, which is 19.2 at size 32.
    const float unit = 1.0f / face.GetUnitsPerEm();
    for (unsigned i = 0; i < count; ++i) {
        ShapedGlyph glyph;
        glyph.face = &face;
        glyph.glyph = infos[i].codepoint;
        glyph.cluster = static_cast<int>(infos[i].cluster);
        glyph.advance = static_cast<float>(positions[i].x_advance) * unit;
        glyph.offset =
            Vector2{static_cast<float>(positions[i].x_offset), static_cast<float>(positions[i].y_offset)} * unit;
        shaped.width += glyph.advance;
        shaped.glyphs.push_back(glyph);
    }
    // The infos and positions belong to the buffer, so it goes only after they are copied.
    hb_buffer_destroy(buffer);
}

// A run ends where the chosen face changes, and the last one is shaped behind the loop. Characters
// for which the face is null are left out, without glyphs or width.
ShapedWord ShapeNow(const Font& font, FontStyle weight, std::string_view word) {
    ShapedWord shaped;
    const FontFace* face = nullptr;
    std::size_t runStart = 0;
    for (std::string_view rest = word; !rest.empty();) {
        const std::size_t place = word.size() - rest.size();
        // TakeCharacter shortens `rest`, so the place is worked out before it.
        const FontFace* next = ChooseFace(font, weight, face, TakeCharacter(rest));
        if (next == face) {
            continue;
        }
        if (face && place > runStart) {
            ShapeRun(word, runStart, place, *face, shaped);
        }
        face = next;
        runStart = place;
    }
    if (face) {
        ShapeRun(word, runStart, word.size(), *face, shaped);
    }
    return shaped;
}

} // namespace

const ShapedWord& TextShaper::Shape(const Font& font, FontStyle weight, std::string_view word) {
    auto& words = GetWords();
    if (const auto known = words.find({font.GetId(), weight, word}); known != words.end()) {
        return known->second->shaped;
    }
    auto made = std::make_unique<KnownWord>();
    made->text = word;
    made->shaped = ShapeNow(font, weight, word);
    // The key must look at the stored text, as the caller's may be gone later. Moving the pointer
    // into the map leaves that text where it is.
    const WordKey key{font.GetId(), weight, made->text};
    return words.emplace(key, std::move(made)).first->second->shaped;
}

void TextShaper::ForgetWords() { GetWords().clear(); }

// Empties everything at once, so it may only run while no pieces are in use.
void TextShaper::ForgetTooManyWords() {
    if (GetWords().size() > mostWords) {
        ForgetWords();
    }
}

ReadingDirection TextShaper::GetDirection(char32_t character) {
    hb_unicode_funcs_t* unicode = hb_unicode_funcs_get_default();
    // Asked first, since a digit such as 7 belongs to the common script and would otherwise count
    // as Any.
    if (hb_unicode_general_category(unicode, character) == HB_UNICODE_GENERAL_CATEGORY_DECIMAL_NUMBER) {
        return ReadingDirection::Number;
    }
    if (IsOfAnyScript(character)) {
        return ReadingDirection::Any;
    }
    const hb_direction_t direction = hb_script_get_horizontal_direction(hb_unicode_script(unicode, character));
    // Scripts for which HarfBuzz knows no fixed direction count as read from the left.
    return direction == HB_DIRECTION_RTL ? ReadingDirection::ToLeft : ReadingDirection::ToRight;
}

// Tells whether a word may not be divided between the two. In Devanagari a virama is a mark and
// joins the letter before it, and the consonant behind it joins too, so the conjunct stays whole.
// A zero width joiner holds on both sides, a non-joiner only to what stands before it. With 0 as
// `previous`, only `character` decides.
bool TextShaper::JoinsPrevious(char32_t previous, char32_t character) {
    hb_unicode_funcs_t* unicode = hb_unicode_funcs_get_default();
    const auto isMark = [unicode](char32_t c) {
        const hb_unicode_general_category_t category = hb_unicode_general_category(unicode, c);
        return category == HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK ||
               category == HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK ||
               category == HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK;
    };
    return isMark(character) || character == zeroWidthJoiner || character == zeroWidthNonJoiner ||
           previous == zeroWidthJoiner ||
           hb_unicode_combining_class(unicode, previous) == HB_UNICODE_COMBINING_CLASS_VIRAMA;
}

} // namespace engine
