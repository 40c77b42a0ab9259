/*
 * Lays out short texts in several scripts and checks the characters, glyphs and lines that come
 * back, then checks distance fields and the glyph atlas pixel by pixel. The text tests take one
 * road: a style from MakeStyle and a box go into TextLayout::Make, where the box {} sets no limit,
 * and the result is read back. Expected sizes are often measured with a second layout instead of
 * being written down, so they hold whatever the font's measures are. Characters and lines refer to
 * plainText, the text without its tags, by byte offset. The atlas is shared by the whole process,
 * so its test compares with a generation and pixels taken at its own start.
 */
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/TextLayout.h"

#include <cmath>
#include <gtest/gtest.h>

using namespace engine;

namespace {

TextStyle MakeStyle(float size = 20.0f) {
    TextStyle style;
    style.size = size;
    return style;
}

// A line covers the bytes from firstCluster up to, but not including, endCluster. The space or
// line break that ends a line belongs to it, so it turns up in the result.
std::string TextOf(const TextLayout& layout, const PlacedLine& line) {
    return layout.plainText.substr(line.firstCluster, line.endCluster - line.firstCluster);
}

} // namespace

// Conjuncts, vowel signs that stand before their consonant, and signs on both sides of it each read as one character,
// and every script finds a font that has it.
TEST(Text, ShapesEveryScript) {
    struct Case {
        const char* word;
        std::size_t characters;
    };

    // The counts are of what a reader sees, not of code points or glyphs: "क्षत्रिय" is eight code
    // points but three characters, क्ष, त्रि and य. "office" must stay at six even where a font
    // draws some of its letters as one glyph.
    for (const Case& it : {Case{"office", 6}, {"क्षत्रिय", 3}, {"केंद्रीय", 3}, {"கோவை", 2}, {"శ్రీకాకుళం", 4}, {"₹→½", 3}}) {
        const TextLayout layout = TextLayout::Make(it.word, MakeStyle(), {});
        EXPECT_EQ(layout.characters.size(), it.characters) << it.word;
        for (const PlacedGlyph& glyph : layout.glyphs) {
            // Glyph 0 is what a font gives for a sign that it lacks.
            EXPECT_NE(glyph.glyph, 0u) << it.word;
        }
    }
    // The vowel sign is written behind its consonant and drawn before it.
    const TextLayout consonant = TextLayout::Make("क", MakeStyle(), {});
    const TextLayout withSign = TextLayout::Make("कि", MakeStyle(), {});
    // Glyphs come in drawing order here, so the consonant, written first, is glyph 1.
    ASSERT_EQ(withSign.glyphs.size(), 2u);
    EXPECT_EQ(withSign.glyphs[1].glyph, consonant.glyphs[0].glyph);
}

TEST(Text, IsReadFromTheSideWhereItsScriptBegins) {
    const std::pair<const char*, const char*> cases[] = {{"שלום 25", "25 םולש"},
                                                         {"שלום", "םולש"},
                                                         {"שלום 5׀", "׀5 םולש"},
                                                         {"ستارہ بس", "سب ہراتس"},
                                                         {"a, שלום 25 בס! b", "a, סב 25 םולש! b"}};
    for (const auto& [written, seen] : cases) {
        TextLayout layout = TextLayout::Make(written, MakeStyle(), {});
        // Sorting by the left edge turns the characters from the order of writing into the order
        // on the screen. Each cluster still points to its place in plainText, so the letters can
        // be looked up afterwards.
        std::ranges::sort(layout.characters, {}, [](const PlacedCharacter& character) { return character.min.x; });
        std::string fromTheLeft;
        for (const PlacedCharacter& character : layout.characters) {
            std::string_view rest = std::string_view(layout.plainText).substr(character.cluster);
            fromTheLeft += FirstCharacters(rest, 1);
        }
        EXPECT_EQ(fromTheLeft, seen);
    }
    // The first letter joins the one to its left.
    const TextLayout alone = TextLayout::Make("س", MakeStyle(), {});
    const TextLayout joined = TextLayout::Make("سب", MakeStyle(), {});
    // At the start of a word the letter takes a narrower form than it has alone, so a smaller
    // width shows that the two were joined. Glyph 0 is the first letter and lies furthest right:
    // glyphs are not sorted by x.
    EXPECT_LT(joined.characters[0].max.x - joined.characters[0].min.x, alone.size.x);
    EXPECT_GT(joined.glyphs[0].origin.x, joined.glyphs[1].origin.x);
}

TEST(Text, ColorsAndBoldLettersNeverSplitAConjunct) {
    for (const std::string tag : {"color=red", "b"}) {
        const std::string close = tag == "b" ? "</b>" : "</color>";
        const TextLayout whole = TextLayout::Make("क्ष य", MakeStyle(), {});
        // The tag falls between the parts of क्ष. The conjunct is still shaped as one and takes
        // the style of its first part, so its glyph is the plain one and has no colour.
        const TextLayout tagged = TextLayout::Make("क्<" + tag + ">ष" + close + " य", MakeStyle(), {});
        ASSERT_EQ(tagged.glyphs.size(), whole.glyphs.size()) << tag;
        EXPECT_EQ(tagged.glyphs[0].glyph, whole.glyphs[0].glyph) << tag;
        EXPECT_FALSE(tagged.glyphs[0].color) << "it looks as it begins";
    }
}

TEST(Text, Tags) {
    struct Case {
        const char* text;
        const char* plain;
    };

    // An opening tag that is never closed still counts, and a closing tag without an opening one
    // is dropped. What can't be read as a tag, or has a value that makes no sense, stays in the
    // text as written. In the colour case only the opening tag stays, while its </color> is
    // dropped.
    for (const Case& it : {Case{"a<b>b</b>c", "abc"},
                           {"<b>never closed", "never closed"},
                           {"closed too often</b>", "closed too often"},
                           {"a<br>b", "a\nb"},
                           {"2 < 3 > 1", "2 < 3 > 1"},
                           {"Wait </hint|here/> now", "Wait </hint|here/> now"},
                           {"<color=nonsense>x</color>", "<color=nonsense>x"},
                           {"<size=-5>x<size=nan>y", "<size=-5>x<size=nan>y"},
                           {"<", "<"}}) {
        EXPECT_EQ(TaggedText::Parse(it.text).plain, it.plain);
    }
    // Each '<' might begin a tag, and the only '>' is at the far end. Searching for it anew from
    // each one would take about 50,000 * 50,000 / 2, or 1.25 billion, steps.
    const std::string brackets = std::string(50'000, '<') + ">"; // takes no longer than other texts
    EXPECT_EQ(TaggedText::Parse(brackets).plain, brackets);

    // The eight characters are r, R, B, a space, u, L and the two pictures, at indices 0 to 7.
    // Colour and bold overlap without nesting, so closing the colour must leave bold on. A size in
    // percent is taken of the style's size: 150% of 20 is 30.
    const TextLayout layout = TextLayout::Make(
        "<color=#FF0000>r<b>R</color>B</b> <u>u</u><size=150%>L<sprite name=\"cash\"><sprite=3>", MakeStyle(), {});
    const std::vector<PlacedCharacter>& characters = layout.characters;
    ASSERT_EQ(characters.size(), 8u);
    EXPECT_EQ(characters[0].color, Color::FromHex(0xFF0000));
    EXPECT_EQ(characters[1].color, Color::FromHex(0xFF0000));
    EXPECT_FALSE(characters[2].color);
    EXPECT_NE(layout.glyphs[2].face, layout.glyphs[0].face) << "still bold when the colour ends";
    EXPECT_TRUE(characters[4].isUnderlined);
    EXPECT_FALSE(characters[5].isUnderlined);
    EXPECT_FLOAT_EQ(layout.glyphs.back().size, 30.0f);
    // A character holds an index into layout.pictures, and the picture is known by its name or by
    // its number, depending on how the tag was written.
    EXPECT_EQ(layout.pictures.at(characters[6].picture).name, "cash");
    EXPECT_EQ(layout.pictures.at(characters[7].picture).index, 3);

    TextStyle asWritten = MakeStyle();
    asWritten.hasTags = false;
    // With tags off every sign counts: 3 for <b>, 4 for Raja and 4 for </b>.
    EXPECT_EQ(TextLayout::Make("<b>Raja</b>", asWritten, {}).characters.size(), 11u);
}

TEST(Text, WrapsBetweenWordsAndSplitsOnlyWhatIsTooLong) {
    const TextLayout layout = TextLayout::Make("The bus leaves\n\nnow from Thiruvananthapuram", MakeStyle(), {100, 0});
    std::vector<std::string> lines;
    std::string all;
    for (const PlacedLine& line : layout.lines) {
        EXPECT_LE(line.width, 100.01f);
        lines.push_back(TextOf(layout, line));
        all += lines.back();
    }
    // Joined together, the lines give the whole text again, so no byte is lost or shown twice at a
    // break.
    EXPECT_EQ(all, layout.plainText);
    // Four lines come before the long word, which is wider than the box by itself and so takes at
    // least two more.
    ASSERT_GE(lines.size(), 6u);
    EXPECT_EQ(lines[0], "The bus ");
    EXPECT_EQ(lines[1], "leaves\n");
    EXPECT_EQ(lines[2], "\n");
    EXPECT_EQ(lines[3], "now from ");

    EXPECT_EQ(TextLayout::Make("", MakeStyle(), {100, 0}).lines.size(), 1u) << "where a caret stands";
}

// "You earn <coin> 8,450": the coin goes to the next line with its amount.
TEST(Text, AmountsStayBesideTheirPicture) {
    const char* text = "You earn <sprite name=Cash> 8,450 and more";
    // The picture itself would fit on the first line, with 5 to spare. It moves down only because
    // the amount behind it doesn't fit.
    const float width = TextLayout::Make("You earn <sprite name=Cash>", MakeStyle(), {}).size.x;
    const TextLayout layout = TextLayout::Make(text, MakeStyle(), {width + 5.0f, 0});
    ASSERT_GT(layout.lines.size(), 1u);
    EXPECT_EQ(TextOf(layout, layout.lines[0]), "You earn ");
    EXPECT_NE(TextOf(layout, layout.lines[1]).find("8,450"), std::string::npos);
}

TEST(Text, AlignsInItsBox) {
    const Vector2 box{300, 200};
    TextStyle style = MakeStyle();
    const TextLayout free = TextLayout::Make("Depot", style, {});
    for (const HorizontalAlignment horizontal : EnumValues<HorizontalAlignment>()) {
        for (const VerticalAlignment vertical : EnumValues<VerticalAlignment>()) {
            style.horizontal = horizontal;
            style.vertical = vertical;
            // The two spaces at the end must not push the word aside, so the free room is reckoned
            // from "Depot" without them. The value of the alignment picks the share of that room
            // in front of the text: 0 gives none, 1 half and 2 all of it.
            const TextLayout layout = TextLayout::Make("Depot  ", style, box);
            const Vector2 left = box - free.size;
            EXPECT_NEAR(layout.characters[0].min.x, left.x * static_cast<float>(horizontal) / 2, 0.01f);
            EXPECT_NEAR(layout.lines[0].top, left.y * static_cast<float>(vertical) / 2, 0.01f);
        }
    }
}

TEST(Text, AutoSizeTakesTheLargestThatFits) {
    TextStyle style = MakeStyle();
    style.isAutoSized = true;
    style.smallestSize = 10.0f;
    style.largestSize = 60.0f;
    const Vector2 box{220, 60};
    const char* text = "Quick job board";
    const TextLayout layout = TextLayout::Make(text, style, box);
    EXPECT_LE(layout.size.x, box.x + 0.1f);
    EXPECT_LE(layout.size.y, box.y + 0.1f);
    // Half a unit more must already be too large in one direction, which shows that the size found
    // is the largest to within 0.5.
    const TextLayout larger = TextLayout::Make(text, MakeStyle(layout.fontSize + 0.5f), box);
    EXPECT_TRUE(larger.size.y > box.y || larger.size.x > box.x);

    // The limits win over the box: a huge box gives no more than largestSize, and one that is too
    // small no less than smallestSize.
    EXPECT_FLOAT_EQ(TextLayout::Make("Go", style, {500, 500}).fontSize, 60.0f);
    EXPECT_FLOAT_EQ(TextLayout::Make(text, style, {20, 10}).fontSize, 10.0f);
}

TEST(Text, WhatDoesNotFitIsCut) {
    TextStyle style = MakeStyle();
    const char* text = "Passengers are waiting at the stand";
    const Vector2 box{130, 60};
    for (const bool wraps : {true, false}) {
        style.wraps = wraps;
        style.overflow = TextOverflow::Cut;
        const TextLayout cut = TextLayout::Make(text, style, box);
        style.overflow = TextOverflow::Ellipsis;
        const TextLayout dotted = TextLayout::Make(text, style, box);
        // The glyph of the dots is looked up with the same style, so that it can be compared with
        // the last glyph of each layout.
        const std::uint32_t dots = TextLayout::Make("…", style, {}).glyphs[0].glyph;
        for (const TextLayout* layout : {&cut, &dotted}) {
            EXPECT_EQ(layout->lines.size(), wraps ? 2u : 1u);
            EXPECT_LE(layout->size.x, box.x + 0.01f);
            // The dots are the last character, so they too must find room inside the box.
            EXPECT_LE(layout->characters.back().max.x, box.x + 0.01f);
        }
        EXPECT_NE(cut.glyphs.back().glyph, dots);
        EXPECT_EQ(dotted.glyphs.back().glyph, dots);
        // The overflow is still Ellipsis here: a text that fits gets no dots.
        EXPECT_NE(TextLayout::Make("Passengers", style, box).glyphs.back().glyph, dots);
    }
}

TEST(Text, MissingFontIsReportedOnceAndReplaced) {
    // The recorder must exist before the first layout, or it would miss the only report. The
    // second round makes a new Font with the same missing name and may add no line.
    const LogRecorder log;
    for (int i = 0; i < 2; ++i) {
        TextStyle style = MakeStyle();
        style.font = Font::Create({"No Such Font"}, "Sign");
        const TextLayout layout = TextLayout::Make("Bus बस", style, {});
        EXPECT_FLOAT_EQ(layout.size.x, TextLayout::Make("Bus बस", MakeStyle(), {}).size.x);
    }
    EXPECT_EQ(log.GetLines().size(), 1u);
    EXPECT_TRUE(log.Contains("No Such Font"));
}

// A disc drawn with smooth edges gives the distances that its formula gives.
TEST(DistanceField, IsExact) {
    constexpr int size = 40;
    constexpr int spread = 6;
    constexpr float radius = 15.3f;
    const auto distance = [](float x, float y) { return std::hypot(x - size / 2.0f, y - size / 2.0f) - radius; };
    GrayPicture disc{size, size, {}};
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            // The distance is below zero inside the disc. A pixel whose centre lies on the edge is
            // half covered, one half a pixel further in is full, and one 0.25 outside is covered
            // by a quarter, stored as 63.
            const float covered = Clamp01(0.5f - distance(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f));
            disc.pixels.push_back(static_cast<std::uint8_t>(covered * 255.0f));
        }
    }
    const GrayPicture drawn = MakeDistanceField(disc, spread);
    // The function works in shares of the picture with (0, 0) in its middle, so the point is
    // turned into pixels and the result back: the middle becomes (20, 20), and -15.3 pixels become
    // -0.3825.
    const GrayPicture calculated = MakeDistanceField(
        [&](Vector2 p) { return distance((p.x + 0.5f) * size, (p.y + 0.5f) * size) / size; }, size, spread);
    ASSERT_EQ(drawn.pixels.size(), calculated.pixels.size());
    float worst = 0.0f;
    for (std::size_t i = 0; i < drawn.pixels.size(); ++i) {
        // The bytes are subtracted as int, so differences below zero survive. One step is 6 / 127,
        // about 0.047 pixels, and the limit of half a pixel allows about ten steps.
        const float pixels = static_cast<float>(drawn.pixels[i] - calculated.pixels[i]) * spread / 127.0f;
        worst = std::max(worst, std::abs(pixels));
    }
    EXPECT_LT(worst, 0.5f);
}

TEST(GlyphAtlas, StartsAnewWhenItIsFull) {
    const PlacedGlyph letter = TextLayout::Make("B", MakeStyle(), {}).glyphs.at(0);
    // Asks for the glyph anew each time, since its place may differ after the atlas has started
    // anew, and copies the pixels out, since the atlas goes on changing.
    const auto read = [&] {
        const AtlasSign sign = GlyphAtlas::GetGlyph(*letter.face, letter.glyph);
        std::vector<std::uint8_t> pixels;
        const int left = static_cast<int>(sign.uvMin.x * GlyphAtlas::size);
        const int right = static_cast<int>(sign.uvMax.x * GlyphAtlas::size);
        for (int y = static_cast<int>(sign.uvMin.y * GlyphAtlas::size); y < sign.uvMax.y * GlyphAtlas::size; ++y) {
            const auto row = GlyphAtlas::GetPixels().subspan(static_cast<std::size_t>(y) * GlyphAtlas::size);
            pixels.insert(pixels.end(), row.begin() + left, row.begin() + right);
        }
        return pixels;
    };
    const std::vector<std::uint8_t> before = read();
    const int generation = GlyphAtlas::GetGeneration();
    const int dot = GlyphAtlas::AddShape([](Vector2 p) { return p.Length() - 0.4f; });
    // Fills the atlas until its generation changes. This counts on each added shape taking room of
    // its own, though all are the same circle. The bound of 1000 ends the loop if the atlas never
    // starts anew.
    for (int i = 0; i < 1000 && GlyphAtlas::GetGeneration() == generation; ++i) {
        GlyphAtlas::GetShape(GlyphAtlas::AddShape([](Vector2 p) { return p.Length() - 0.5f; }));
    }
    EXPECT_EQ(GlyphAtlas::GetGeneration(), generation + 1);
    // A number from AddShape outlives the new start: the shape is drawn again when asked for.
    EXPECT_FALSE(GlyphAtlas::GetShape(dot).isEmpty);
    EXPECT_EQ(read(), before);
    const GlyphAtlas::Rows changed = GlyphAtlas::TakeChangedRows();
    // After a new start any row may hold something else, so all of them count as changed.
    EXPECT_EQ(changed.first, 0);
    EXPECT_EQ(changed.end, GlyphAtlas::size);
}
