/*
 * Paints hair and headwear in two passes with the face between them. PaintHairBehind lays what
 * hangs or stands behind the head, and paints nothing for styles that have no such part;
 * PaintHairInFront then picks one painter that covers the crown and frames the brow. Both passes
 * must get the same sitter, because the two halves of a style are shaped to meet. The front shapes
 * leave the face open by their own outlines and set no clip.
 */
#include "game/ui/painting/PortraitSheet.h"

#include <cmath>

using namespace engine;

namespace ui::portraits {

// Must run before the face and the shirt, which hide the middle of these shapes. The brush is
// darker below than the one for the front, which sets the hair behind apart from it.
void PaintHairBehind(Sheet& sheet, const Sitter& sitter) {
    const Color hair = Hex(sitter.hairColor);
    const Brush brush{
        .top = Lighter(hair, 0.1f), .bottom = Darker(hair, 0.2f), .light = 0.14f, .shade = 0.35f, .reach = 16};
    // Up to 134 wide to each side, past the ears, which end near 112, so the hair shows beside
    // face and neck down to the shoulders.
    if (sitter.hair == Hairstyle::Long) {
        sheet.Fill(Smooth({{0, 146},
                           {78, 126},
                           {122, 60},
                           {128, -30},
                           {134, -120},
                           {120, -190},
                           {60, -205},
                           {-60, -205},
                           {-120, -190},
                           {-134, -120},
                           {-128, -30},
                           {-122, 60},
                           {-78, 126}}),
                   brush);
    } else if (sitter.hair == Hairstyle::Bun) {
        // Reaches from 102 to 182, and the front hair rises only to 142, so the upper part stands
        // out above the head. It sits 14 off the middle.
        sheet.Fill(Oval({14, 142}, {46, 40}), brush);
        sheet.Fill(Stroke({{-26, 118}, {6, 106}, {44, 116}}, {13, 15, 13}),
                   {.top = Hex(0xFFFDF4), .bottom = Hex(0xE8E0C8)});
    } else if (sitter.hair == Hairstyle::Curly) {
        for (int i = 0; i <= 12; ++i) {
            // Thirteen curls 18 degrees apart, from -18 to 198, so the ring dips a little below
            // its middle on both sides. The first lands near (91, 19) and the seventh, at 90
            // degrees, at (0, 126). Their radius of 38 is more than the distance between
            // neighbours, which closes the ring.
            const float angle = (static_cast<float>(i) * 18.0f - 18.0f) * degreesToRadians;
            sheet.Fill(Oval({std::cos(angle) * 96, 44 + std::sin(angle) * 82}, {38, 38}), brush);
        }
    }
}

namespace {

// The reach is in the sheet's lengths; Sheet::Fill scales its own copy of the brush, so one brush
// can serve several fills.
Brush GetBrush(Color hair) {
    return {.top = Lighter(hair, 0.14f), .bottom = hair, .light = 0.2f, .shade = 0.3f, .reach = 12};
}

// Mostly transparent, so the hair's own colour comes through; it has to be painted after the hair
// it lies on.
void Shine(Sheet& sheet, Color hair, const Outline& line) {
    sheet.Fill(line, {.top = Lighter(hair, 0.55f).WithAlpha(0.35f), .blur = 3});
}

// One closed band: up the outside from ear to ear over the crown at 146, then back along the
// hairline at about 80, which leaves the forehead bare.
void PaintShortHair(Sheet& sheet, Color hair) {
    const Outline top = Smooth({{-99, 4},
                                {-105, 62},
                                {-74, 122},
                                {0, 146},
                                {74, 124},
                                {105, 62},
                                {99, 4},
                                {88, 34},
                                {78, 66},
                                {40, 84},
                                {0, 78},
                                {-44, 84},
                                {-78, 66},
                                {-88, 34}});
    sheet.Fill(top, GetBrush(hair));
    Shine(sheet, hair, Stroke({{-62, 100}, {-20, 120}, {26, 116}}, {3, 10, 3}));
}

void PaintPartedHair(Sheet& sheet, Color hair, Color skin) {
    sheet.Fill(Smooth({{-99, 0},
                       {-107, 60},
                       {-84, 118},
                       {-30, 148},
                       {50, 142},
                       {102, 96},
                       {104, 40},
                       {98, 2},
                       {90, 36},
                       {74, 70},
                       {24, 88},
                       {-30, 104},
                       {-62, 78},
                       {-86, 44}}),
               GetBrush(hair));
    // The parting is a line of skin colour laid over the finished hair, narrowing from 5 to 3
    // towards the crown. It starts just above the hairline's highest point at (-30, 104), so the
    // two must be moved together.
    sheet.Fill(Stroke({{-38, 108}, {-42, 138}}, {5, 3}), {.top = skin});
    Shine(sheet, hair, Stroke({{-12, 118}, {34, 120}, {74, 96}}, {3, 11, 3}));
}

void PaintCurls(Sheet& sheet, Color hair) {
    for (int i = 0; i <= 6; ++i) {
        // Seven curls over the brow, lower towards the temples: x = 0 gives 104, and x = -78 gives
        // 104 - 30.4 = 73.6. The step of 26 is less than twice the radius of 27, so they overlap,
        // each over the one to its left.
        const float x = -78.0f + 26.0f * static_cast<float>(i);
        sheet.Fill(Oval({x, 104 - x * x * 0.005f}, {27, 25}), GetBrush(hair));
    }
}

void PaintLongHair(Sheet& sheet, Color hair) {
    // One half of the hair. The points given twice hold the curve at the parting: the inner edge
    // runs from x = 2 at the hairline to x = 0 at the crown, so with its mirror image a thin wedge
    // of skin stays open.
    const Outline side = Smooth({{2, 92},
                                 {2, 92},
                                 {0, 142},
                                 {0, 142},
                                 {56, 132},
                                 {102, 88},
                                 {114, 20},
                                 {109, -38},
                                 {100, -14},
                                 {90, 18},
                                 {73, 48},
                                 {42, 76}});
    // Both shadows come before either half is painted, otherwise the second would darken the first
    // half. The offset is not mirrored along with the outline, so its x changes sign by hand.
    sheet.Shadow(side, {-2, -7}, 6, 0.28f);
    sheet.Shadow(Sheet::Mirror(side), {2, -7}, 6, 0.28f);
    sheet.FillBoth(side, GetBrush(hair));
    // Two separate strokes instead of FillBoth, because their widths differ, 9 against 13.
    Shine(sheet, hair, Stroke({{26, 122}, {64, 104}, {90, 64}}, {2, 9, 2}));
    Shine(sheet, hair, Stroke({{-26, 122}, {-64, 104}, {-90, 64}}, {2, 13, 2}));
}

void PaintTurban(Sheet& sheet, Color wear) {
    const Brush cloth{
        .top = Lighter(wear, 0.16f), .bottom = Darker(wear, 0.14f), .light = 0.22f, .shade = 0.3f, .reach = 14};
    // Painted before the cloth, so only what falls below its edge, on the brow, remains visible.
    sheet.Shadow(Smooth({{-112, 40}, {0, 80}, {112, 40}, {0, 110}}), {0, -12}, 8, 0.3f);
    sheet.Fill(Smooth({{-118, 36},
                       {-122, 96},
                       {-84, 158},
                       {0, 184},
                       {84, 158},
                       {122, 96},
                       {118, 36},
                       {60, 72},
                       {0, 96},
                       {-60, 72}}),
               cloth);
    // Three pairs of folds, each running 10 past the middle so that the two sides cross. Higher
    // folds start further in, as the cloth narrows, and rise less at the middle: a lift of 52
    // starts at (-92, 100) and ends at 116 + 46.8 = 162.8, still below the top at 184.
    for (const float lift : {0.0f, 26.0f, 52.0f}) {
        sheet.Fill(Stroke({{-118 + lift * 0.5f, 48 + lift}, {-50, 92 + lift}, {10, 116 + lift * 0.9f}}, {2, 5, 3}),
                   {.top = Darker(wear, 0.34f).WithAlpha(0.6f), .blur = 1.5f});
        sheet.Fill(Stroke({{118 - lift * 0.5f, 48 + lift}, {50, 92 + lift}, {-10, 116 + lift * 0.9f}}, {2, 5, 3}),
                   {.top = Darker(wear, 0.34f).WithAlpha(0.6f), .blur = 1.5f});
    }
}

void PaintCap(Sheet& sheet, Color hair, Color wear) {
    sheet.FillBoth(Smooth({{84, 60}, {104, 56}, {104, 0}, {96, -8}, {92, 24}}), GetBrush(hair));
    // The peak's shadow on the forehead. Crown, peak and badge follow in that order, as the peak
    // covers the crown's lower edge.
    sheet.Shadow(Box({-92, 40}, {92, 70}, 20), {0, -12}, 8, 0.35f);
    sheet.Fill(Smooth({{-106, 62}, {-112, 112}, {-70, 156}, {0, 168}, {70, 156}, {112, 112}, {106, 62}, {0, 78}}),
               {.top = Lighter(wear, 0.14f), .bottom = wear, .light = 0.25f, .shade = 0.3f, .reach = 16});
    sheet.Fill(Smooth({{-102, 72}, {0, 88}, {102, 72}, {96, 48}, {0, 40}, {-96, 48}}),
               {.top = Darker(wear, 0.3f), .bottom = Darker(wear, 0.5f), .light = 0.3f, .shade = 0.1f, .reach = 5});
    sheet.Fill(Oval({0, 112}, {17, 17}),
               {.top = Hex(0xFFE08A), .bottom = Hex(0xE89A1A), .light = 0.5f, .shade = 0.3f, .reach = 4});
}

void PaintBaldHead(Sheet& sheet, Color hair) {
    // Hair is left only at the sides, from the temples down to the ears; the blurred gleam above
    // lies directly on the skin.
    sheet.FillBoth(Smooth({{90, 60}, {106, 40}, {108, 0}, {98, -14}, {94, 20}}), GetBrush(hair));
    sheet.Fill(Oval({-30, 92}, {26, 12}, -24), {.top = Color::White().WithAlpha(0.3f), .blur = 7});
}

} // namespace

void PaintHairInFront(Sheet& sheet, const Sitter& sitter) {
    const Color hair = Hex(sitter.hairColor);
    const Color wear = Hex(sitter.wear);
    // There is no default: a style added to Hairstyle without a case here gets no front hair at
    // all. Only the turban and the cap use wear.
    switch (sitter.hair) {
    case Hairstyle::Short:
        return PaintShortHair(sheet, hair);
    case Hairstyle::Parted:
        return PaintPartedHair(sheet, hair, Hex(sitter.skin));
    case Hairstyle::Curly:
        return PaintCurls(sheet, hair);
    case Hairstyle::Long:
    // These two differ only in what PaintHairBehind paints.
    case Hairstyle::Bun:
        return PaintLongHair(sheet, hair);
    case Hairstyle::Turban:
        return PaintTurban(sheet, wear);
    case Hairstyle::Cap:
        return PaintCap(sheet, hair, wear);
    case Hairstyle::Bald:
        return PaintBaldHead(sheet, hair);
    }
}

} // namespace ui::portraits
