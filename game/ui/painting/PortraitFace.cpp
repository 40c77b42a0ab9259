/*
 * Paints a head's front in layers, each hiding part of the one before, in lengths where y grows
 * upwards. PaintFace goes first and paints neck, ears, skin, nose, eyes and brows; mouth, beard
 * and glasses are laid over it by their own calls. The sheet holds one clip at a time: whatever
 * sets it here ends it with an empty outline, which also ends a clip the caller had set, so the
 * caller must set its own again.
 */
#include "game/ui/painting/PortraitSheet.h"

using namespace engine;

namespace ui::portraits {

// Built on the first call and kept, since the shadow, the skin and the cheeks' clip must all share
// one edge. It is 95 wide to each side and runs from the chin at -127 to the crown at 124.
static const Outline& Face() {
    static const Outline face = Smooth({{0, -127},
                                        {34, -120},
                                        {66, -92},
                                        {88, -48},
                                        {95, 8},
                                        {90, 66},
                                        {56, 112},
                                        {0, 124},
                                        {-56, 112},
                                        {-90, 66},
                                        {-95, 8},
                                        {-88, -48},
                                        {-66, -92},
                                        {-34, -120}});
    return face;
}

// side is -1 or 1 and turns every x of the eye's shape, so a positive x points to the temple in
// both eyes: the corner at 22 lands at 39 + 22 = 61 on one side and at -61 on the other.
static void PaintEye(Sheet& sheet, float side, Color skin, bool isWoman) {
    const Vector2 middle{39.0f * side, -8.0f};
    const auto at = [&](float x, float y) { return middle + Vector2{x * side, y}; };
    const Outline eye = Smooth({at(-21, -4), at(-12, 11), at(2, 16), at(15, 11), at(22, 0), at(12, -11), at(-4, -13)});
    sheet.Fill(Moved(eye, {0, 2}), {.top = Darker(skin, 0.32f).WithAlpha(0.55f), .blur = 3});
    sheet.Fill(eye, {.top = Hex(0xF0E4DC), .bottom = Hex(0xFFFAF4)});
    // The iris and the lid's shadow are larger than the opening or moved off it, so the clip trims
    // them to the eye.
    sheet.Within(eye);
    const Vector2 iris = middle + Vector2{0, 1};
    sheet.Fill(Oval(iris, {13.5f, 14}), {.top = Hex(0x2A140C), .bottom = Hex(0x7A4526)});
    sheet.Fill(Oval(iris, {6, 6.5f}), {.top = Hex(0x140A0A)});
    sheet.Fill(Moved(eye, {0, 19}), {.top = Hex(0x2A140C).WithAlpha(0.35f), .blur = 2}); // the lid's shadow
    sheet.Within({});
    // The glints are not multiplied by side: both eyes catch the light from the same direction.
    // They come after the clip ends, and on top of the lid's shadow, so that they stay bright.
    sheet.Fill(Oval(iris + Vector2{-4, 5}, {3.6f, 3.6f}), {.top = Color::White()});
    sheet.Fill(Oval(iris + Vector2{5, -5}, {1.8f, 1.8f}), {.top = Color::White().WithAlpha(0.7f)});
    const float lash = isWoman ? 6.5f : 4.5f;
    sheet.Fill(Stroke({at(-20, -2), at(-11, 11), at(2, 16), at(15, 11), isWoman ? at(28, 6) : at(22, 0)},
                      {2.0f, lash * 0.8f, lash, lash, 1.5f}),
               {.top = Hex(0x2A1712)});
}

// The open mouth goes first, then the teeth clipped to it, then the upper lip over the seam
// between mouth and skin. The lip comes after the clip ends, as half its width lies outside the
// mouth.
static void PaintSmile(Sheet& sheet, Color skin, bool isWoman) {
    const Color lips = isWoman ? Mix(skin, Hex(0xC22F4A), 0.62f) : Darker(skin, 0.3f);
    const Outline smile =
        Smooth({{-31, -69}, {-12, -72}, {0, -73}, {12, -72}, {31, -69}, {16, -84}, {0, -88}, {-16, -84}});
    sheet.Fill(smile, {.top = Hex(0x7A1F2E), .bottom = Hex(0x8A2A36)});
    sheet.Within(smile);
    sheet.Fill(Smooth({{-27, -68}, {0, -70}, {27, -68}, {14, -81}, {0, -83}, {-14, -81}}), {.top = Hex(0xFFF8F0)});
    sheet.Within({});
    sheet.Fill(Stroke({{-32, -68}, {-12, -69}, {0, -71.5f}, {12, -69}, {32, -68}},
                      {2, isWoman ? 6.5f : 3.5f, 5, isWoman ? 6.5f : 3.5f, 2}),
               {.top = lips});
    if (isWoman) {
        sheet.Fill(Stroke({{-23, -79}, {-10, -88}, {0, -90}, {10, -88}, {23, -79}}, {2, 6, 8, 6, 2}),
                   {.top = Lighter(lips, 0.14f)});
    }
}

// PaintMouth sends Happy elsewhere, so the second branch is for Upset: its corners at -90 hang
// below the middle at -74. Unsure gets a lopsided line, from -80 on one side up to -73 on the
// other.
static void PaintSternMouth(Sheet& sheet, Color skin, bool isWoman, Mood mood) {
    const Color lips = isWoman ? Mix(skin, Hex(0xB02A44), 0.6f) : Darker(skin, 0.42f);
    if (mood == Mood::Unsure) {
        sheet.Fill(Stroke({{-20, -80}, {-4, -77}, {12, -78}, {24, -73}}, {3, 8, 8, 3}), {.top = lips});
    } else {
        sheet.Fill(Stroke({{-25, -90}, {-12, -77}, {0, -74}, {12, -77}, {25, -90}}, {3, 8, 9, 8, 3}), {.top = lips});
    }
}

void PaintMouth(Sheet& sheet, const Sitter& sitter) {
    if (sitter.mood == Mood::Happy) {
        PaintSmile(sheet, Hex(sitter.skin), sitter.isWoman);
    } else {
        PaintSternMouth(sheet, Hex(sitter.skin), sitter.isWoman, sitter.mood);
    }
}

void PaintFace(Sheet& sheet, const Sitter& sitter) {
    const Color skin = Hex(sitter.skin);
    const Color hair = Hex(sitter.hairColor);
    // Neck, ears
    sheet.Fill(Smooth({{-37, -80}, {37, -80}, {39, -150}, {47, -182}, {0, -210}, {-47, -182}, {-39, -150}}),
               {.top = Darker(skin, 0.24f), .bottom = Darker(skin, 0.04f)});
    // Falls on the neck just painted, moved 20 down to show below the chin. The skin comes later
    // and covers the rest of it.
    sheet.Shadow(Face(), {4, -20}, 10, 0.3f);
    // Centred at 97, just outside the face's half width of 95, so the skin painted next hides the
    // inner half of each ear.
    sheet.FillBoth(Oval({97, -16}, {15, 25}, 8), {.top = Darker(skin, 0.08f), .shade = 0.25f, .reach = 6});
    sheet.Fill(Face(), {.top = Lighter(skin, 0.1f), .bottom = skin, .light = 0.16f, .shade = 0.24f, .reach = 30});
    // Warm cheeks, nose
    sheet.Within(Face());
    // The clip is needed because the blush reaches 58 + 25 = 83 before its blur of 10, while the
    // face is only about 88 wide at that height.
    sheet.FillBoth(Oval({58, -46}, {25, 18}), {.top = Hex(0xE0524C).WithAlpha(0.27f), .blur = 10});
    sheet.Within({});
    sheet.Fill(Smooth({{4, -4}, {12, -30}, {19, -47}, {6, -55}, {-12, -51}, {2, -44}}),
               {.top = Darker(skin, 0.3f).WithAlpha(0.05f), .bottom = Darker(skin, 0.42f).WithAlpha(0.55f), .blur = 3});
    sheet.Fill(Stroke({{-13, -46}, {-7, -53}, {2, -52}, {9, -53}, {15, -46}}, {2, 4, 3.5f, 4, 2}),
               {.top = Darker(skin, 0.42f).WithAlpha(0.75f)});
    sheet.Fill(Oval({-3, -40}, {6, 7}), {.top = Lighter(skin, 0.6f).WithAlpha(0.55f), .blur = 3});
    for (const float side : {-1.0f, 1.0f}) {
        PaintEye(sheet, side, skin, sitter.isWoman);
        const float thick = sitter.isWoman ? 6.5f : 10.0f;
        // A positive drop lowers the brow's inner end and lifts its outer one: Upset gives 27 - 13
        // = 14 inside and 19 + 3.9 = 22.9 outside, a frown. Unsure raises one brow only, the one
        // with side above 0, whose inner end goes to 27 + 9 = 36.
        const float drop = sitter.mood == Mood::Upset ? 13.0f : sitter.mood == Mood::Unsure && side > 0 ? -9.0f : 0.0f;
        // Pale hair takes more skin colour into the brows. The packed number is compared whole, so
        // its highest byte weighs most: 0x2A2226 is below the limit and gets 0.12.
        sheet.Fill(
            Stroke(
                {{17 * side, 27 - drop}, {34 * side, 34 - drop * 0.5f}, {52 * side, 32}, {68 * side, 19 + drop * 0.3f}},
                {thick * 0.7f, thick, thick * 0.8f, 2}),
            {.top = Mix(hair, skin, sitter.hairColor > 0x808080 ? 0.25f : 0.12f)});
    }
}

void PaintBeard(Sheet& sheet, const Sitter& sitter) {
    const Color hair = Hex(sitter.hairColor);
    if (sitter.beard == BeardStyle::Full) {
        const Outline beard = Smooth({{-95, -8},
                                      {-80, -40},
                                      {-58, -58},
                                      {-30, -56},
                                      {0, -60},
                                      {30, -56},
                                      {58, -58},
                                      {80, -40},
                                      {95, -8},
                                      {94, -58},
                                      {72, -112},
                                      {36, -146},
                                      {0, -154},
                                      {-36, -146},
                                      {-72, -112},
                                      {-94, -58}});
        sheet.Fill(beard, {.top = Lighter(hair, 0.05f), .bottom = hair, .light = 0.16f, .shade = 0.4f, .reach = 14});
        // The beard has just covered the mouth, which lies between its upper edge at about -60 and
        // its lower one at -154, so a mouth is painted again on top.
        PaintSmile(sheet, Mix(Hex(sitter.skin), hair, 0.3f), false);
    }
    // Full gets the moustache too, after the new mouth so that it lies over the lip. The outline
    // is one half, starting at x = 0, where its mirror image meets it.
    if (sitter.beard != BeardStyle::None) {
        sheet.FillBoth(
            Smooth({{0, -56}, {16, -52}, {36, -58}, {54, -72}, {58, -66}, {56, -78}, {34, -74}, {14, -70}, {0, -68}}),
            {.top = Lighter(hair, 0.1f), .bottom = hair, .light = 0.2f, .shade = 0.2f, .reach = 4});
    }
}

void PaintGlasses(Sheet& sheet, std::uint32_t frame) {
    for (const float side : {-1.0f, 1.0f}) {
        // The lens's edge, 31 across and 29 up, ends under the rim painted later between 28.5 and
        // 33, so no gap shows. The streak of light leans the same way in both lenses.
        const Vector2 middle{40.0f * side, -8.0f};
        sheet.Fill(Oval(middle, {31, 29}),
                   {.top = Hex(0xFFFFFF).WithAlpha(0.16f), .bottom = Hex(0xBFE3F5).WithAlpha(0.06f)});
        sheet.Within(Oval(middle, {29, 27}));
        sheet.Fill(Turned(Box(middle + Vector2{-22, -40}, middle + Vector2{-12, 40}), middle, 28),
                   {.top = Color::White().WithAlpha(0.25f)});
        sheet.Within({});
        sheet.Fill(Slice(middle, 28.5f, 33.0f, 0, 360), {.top = Lighter(Hex(frame), 0.3f), .bottom = Hex(frame)});
        sheet.Fill(Stroke({{70 * side, -4}, {97 * side, 2}}, {4, 4}), {.top = Hex(frame)});
    }
    // The rims reach in to 40 - 33 = 7 on each side, so a bridge from -9 to 9 overlaps both.
    sheet.Fill(Stroke({{-9, -4}, {0, 1}, {9, -4}}, {4, 4}), {.top = Hex(frame)});
}

} // namespace ui::portraits
