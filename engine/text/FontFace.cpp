/*
 * Finds installed fonts through fontconfig and opens their files twice, with FreeType for the
 * outlines and with HarfBuzz for measures and character lookup. Find and FindWith both describe a
 * wish, take the nearest match and check whether it really is what was asked. Open keeps the faces
 * in a map that is never emptied while the game runs, so their pointers stay good and the same
 * file gives the same pointer.
 */
#include "engine/text/FontFace.h"

#include "engine/core/Text.h"

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_TRUETYPE_TABLES_H
#include <hb-ot.h>
#include <hb.h>

#include <map>
#include <memory>

namespace engine {

namespace {

struct PatternDeleter {
    void operator()(FcPattern* pattern) const { FcPatternDestroy(pattern); }
};

using Pattern = std::unique_ptr<FcPattern, PatternDeleter>;

FcConfig* GetInstalledFonts() {
    static FcConfig* const fonts = FcInitLoadConfigAndFonts();
    return fonts;
}

FT_Library GetFreeType() {
    // Never given back, so it is still there when the faces in Open's map are closed at the
    // program's end.
    static const FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

Pattern MakePattern(FontStyle weight) {
    Pattern pattern(FcPatternCreate());
    FcPatternAddInteger(pattern.get(), FC_WEIGHT, weight == FontStyle::Bold ? FC_WEIGHT_BOLD : FC_WEIGHT_REGULAR);
    // These are wishes that weigh in the match, not filters.
    FcPatternAddBool(pattern.get(), FC_SCALABLE, FcTrue);
    FcPatternAddBool(pattern.get(), FC_COLOR, FcFalse);
    return pattern;
}

// The installed font that comes nearest to what is asked; it may be quite another one.
Pattern FindNearest(const Pattern& wanted) {
    // FcFontMatch expects both substitutions to be made first. They change the pattern behind
    // `wanted`, though the reference is const.
    FcConfigSubstitute(GetInstalledFonts(), wanted.get(), FcMatchPattern);
    FcDefaultSubstitute(wanted.get());
    FcResult result = FcResultNoMatch;
    return Pattern(FcFontMatch(GetInstalledFonts(), wanted.get(), &result));
}

bool IsOfFamily(const Pattern& pattern, const std::string& family) {
    FcChar8* name = nullptr;
    // A font may go by several family names, for instance in different languages, so each is
    // compared. The strings belong to the pattern and aren't freed.
    for (int i = 0; FcPatternGetString(pattern.get(), FC_FAMILY, i, &name) == FcResultMatch; ++i) {
        if (EqualsIgnoringCase(reinterpret_cast<const char*>(name), family)) {
            return true;
        }
    }
    return false;
}

struct FontFile {
    std::string path;
    int index = 0; // files may hold several fonts
};

FontFile GetFile(const Pattern& pattern) {
    FcChar8* path = nullptr;
    FontFile file;
    // The path is copied because fontconfig's string lives only as long as the pattern.
    if (FcPatternGetString(pattern.get(), FC_FILE, 0, &path) == FcResultMatch) {
        file.path = reinterpret_cast<const char*>(path);
    }
    FcPatternGetInteger(pattern.get(), FC_INDEX, 0, &file.index);
    return file;
}

} // namespace

const FontFace* FontFace::Find(const std::string& family, FontStyle weight) {
    const Pattern wanted = MakePattern(weight);
    FcPatternAddString(wanted.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>(family.c_str()));
    const Pattern found = FindNearest(wanted);
    // Without this test a family that isn't installed would quietly give some other font, and the
    // caller couldn't tell. The weight isn't tested.
    if (!found || !IsOfFamily(found, family)) {
        return nullptr;
    }
    const FontFile file = GetFile(found);
    return Open(file.path, file.index);
}

const FontFace* FontFace::FindWith(char32_t character, FontStyle weight) {
    const Pattern wanted = MakePattern(weight);
    FcCharSet* characters = FcCharSetCreate();
    FcCharSetAddChar(characters, character);
    FcPatternAddCharSet(wanted.get(), FC_CHARSET, characters);
    // The pattern holds its own reference to the set, so this one can go.
    FcCharSetDestroy(characters);
    const Pattern found = FindNearest(wanted);
    if (!found) {
        return nullptr;
    }
    const FontFile file = GetFile(found);
    const FontFace* face = Open(file.path, file.index);
    // The nearest match may still lack the character.
    return face && face->Has(character) ? face : nullptr;
}

const FontFace* FontFace::Open(const std::string& path, int index) {
    static std::map<std::pair<std::string, int>, std::unique_ptr<FontFace>> opened;
    // The entry is made before the file is opened. If that fails it stays null, and later calls
    // get null without trying again.
    const auto [place, isNew] = opened.try_emplace({path, index});
    if (!isNew) {
        return place->second.get();
    }
    FT_Face outlines = nullptr;
    hb_blob_t* file = hb_blob_create_from_file_or_fail(path.c_str());
    if (!file || FT_New_Face(GetFreeType(), path.c_str(), index, &outlines) != 0) {
        // Serves both failures: the blob may be null, which HarfBuzz accepts, or be read while
        // FreeType refused the file.
        hb_blob_destroy(file);
        return nullptr;
    }
    hb_face_t* tables = hb_face_create(file, static_cast<unsigned>(index));
    // The face keeps the blob alive, and further down the font keeps the face alive. Dropping our
    // references here leaves just _shaper and _outlines for the destructor.
    hb_blob_destroy(file);

    std::unique_ptr<FontFace> face(new FontFace);
    // The new entry already counts, so the first number is 0. Files that failed use up a number
    // too: there may be gaps, but no two faces share one, which GlyphAtlas needs for its keys.
    face->_number = static_cast<int>(opened.size()) - 1;
    face->_outlines = outlines;
    face->_shaper = hb_font_create(tables);
    face->_unitsPerEm = static_cast<float>(hb_face_get_upem(tables));
    hb_face_destroy(tables);
    // The descender is negative below the baseline: 950 and -250 at 1000 units per em make 1.2.
    face->_lineHeight = static_cast<float>(outlines->ascender - outlines->descender) / face->_unitsPerEm;
    const auto* os2 = static_cast<const TT_OS2*>(FT_Get_Sfnt_Table(outlines, FT_SFNT_OS2));
    // The table holds a capital height only from version 2 on; without one the field's default
    // stays.
    if (os2 && os2->version >= 2 && os2->sCapHeight > 0) {
        face->_capitalHeight = static_cast<float>(os2->sCapHeight) / face->_unitsPerEm;
    }
    place->second = std::move(face);
    return place->second.get();
}

FontFace::~FontFace() {
    hb_font_destroy(_shaper);
    FT_Done_Face(_outlines);
}

bool FontFace::Has(char32_t character) const {
    // Asks for the character by itself, without shaping it together with its neighbours.
    hb_codepoint_t glyph = 0;
    return hb_font_get_nominal_glyph(_shaper, character, &glyph);
}

} // namespace engine
