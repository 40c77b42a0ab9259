/*
 * Paints a portrait from outlines and colour runs, back to front, so that whatever is filled later
 * covers what lies under it. Coordinates count from a point in her face, with y upwards, and
 * PaintAsha maps them to the picture, which lets the same numbers serve the whole picture and the
 * small overlays. The head is painted with the sheet tilted and the body with it upright; the
 * helpers rely on the tilt set before their call. A helper that narrows the painting with Within
 * has to lift that before it returns.
 */
#include "game/ui/painting/Asha.h"

#include "game/ui/painting/PortraitSheet.h"

#include <cmath>

using namespace engine;

namespace ui {

using namespace portraits;

namespace {

constexpr std::uint32_t sari = 0x12908A;
constexpr std::uint32_t zari = 0xF3B62F; // the border, woven with gold
constexpr std::uint32_t blouse = 0xC4305E;
constexpr std::uint32_t cover = 0xB8242E; // of the ledger, bound in cloth

// Laid over the open eyes of the whole picture: on both sides a soft-edged patch of skin hides the
// eye, then a stroke marks the shut lid. Its inner points lie 8 lower than its ends, so it bows
// downwards.
void PaintClosedEyes(Sheet& sheet, Color skin) {
    for (const float side : {-1.0f, 1.0f}) {
        const Vector2 middle{39.0f * side, -8.0f};
        sheet.Fill(Oval(middle + Vector2{0, 1}, {25, 18}), {.top = Lighter(skin, 0.02f), .bottom = skin, .blur = 1.5f});
        sheet.Fill(Stroke({middle + Vector2{-22, -1}, middle + Vector2{-8, -9}, middle + Vector2{8, -9},
                           middle + Vector2{22, -1}},
                          {2.0f, 6.0f, 6.0f, 2.0f}),
                   {.top = Hex(0x2A1712)});
    }
}

void PaintOpenMouth(Sheet& sheet, Color skin) {
    const Color lips = Mix(skin, Hex(0xC22F4A), 0.62f);
    sheet.Fill(Oval({0, -77}, {36, 21}), {.top = skin, .bottom = skin, .blur = 3});
    const Outline mouth =
        Smooth({{-25, -70}, {-10, -67}, {0, -69}, {10, -67}, {25, -70}, {16, -89}, {0, -95}, {-16, -89}});
    sheet.Fill(mouth, {.top = Hex(0x5A1420), .bottom = Hex(0x7A1F2E)});
    // Teeth and tongue are drawn larger than what is to be seen of them. The teeth reach up to -62
    // while the mouth ends near -67, and the tongue is centred on the lower edge at -95, so the
    // clip cuts off the top of one and the lower half of the other.
    sheet.Within(mouth);
    sheet.Fill(Box({-18, -75}, {18, -62}, 4), {.top = Hex(0xFFF8F0)});
    sheet.Fill(Oval({0, -95}, {13, 9}), {.top = Hex(0xD9606C)});
    sheet.Within({});
    sheet.Fill(Stroke({{-26, -69}, {-10, -65}, {0, -67.5f}, {10, -65}, {26, -69}}, {2, 6, 5, 6, 2}), {.top = lips});
    sheet.Fill(Stroke({{-22, -76}, {-12, -91}, {0, -96}, {12, -91}, {22, -76}}, {2, 6, 8, 6, 2}),
               {.top = Lighter(lips, 0.12f)});
}

void PaintBody(Sheet& sheet, Color skin) {
    // Arm at her side, then the blouse with its sleeves
    sheet.Fill(Stroke({{142, -262}, {176, -360}, {186, -470}, {180, -600}}, {74, 66, 58, 52}),
               {.top = skin, .bottom = skin, .light = 0.14f, .shade = 0.3f, .reach = 16});
    sheet.Fill(Smooth({{-50, -158},
                       {-108, -176},
                       {-164, -204},
                       {-182, -260},
                       {-150, -330},
                       {-140, -430},
                       {-160, -620},
                       {160, -620},
                       {140, -430},
                       {150, -330},
                       {182, -260},
                       {164, -204},
                       {108, -176},
                       {50, -158},
                       {30, -206},
                       {0, -226},
                       {-30, -206}}),
               {.top = Hex(blouse), .bottom = Darker(Hex(blouse), 0.15f), .light = 0.2f, .shade = 0.32f, .reach = 22});
    // FillBoth gets the outline of one side for both sleeves. The one on the ledger's side is
    // painted again in PaintLedger, because the arm there comes later and has to emerge from under
    // it.
    const Outline sleeve = Smooth({{-112, -180}, {-162, -200}, {-200, -262}, {-214, -338}, {-136, -352}, {-124, -280}});
    sheet.FillBoth(sleeve, {.top = Lighter(Hex(blouse), 0.06f),
                            .bottom = Darker(Hex(blouse), 0.1f),
                            .light = 0.25f,
                            .shade = 0.32f,
                            .reach = 16});
    sheet.FillBoth(Stroke({{-211, -330}, {-172, -342}, {-139, -343}}, {13, 13}),
                   {.top = Hex(zari), .bottom = Darker(Hex(zari), 0.3f)});
}

// Over her left shoulder and across, in pleats.
void PaintSari(Sheet& sheet) {
    // The lowest points lie beyond the picture: -640 * 1.12 + 586 is about -131, below its bottom
    // edge at 0, so no hem shows.
    const Outline drape = Smooth({{58, -160},
                                  {58, -160},
                                  {128, -176},
                                  {166, -200},
                                  {176, -238},
                                  {150, -330},
                                  {120, -440},
                                  {130, -640},
                                  {130, -640},
                                  {-190, -640},
                                  {-190, -640},
                                  {-160, -470},
                                  {-104, -396},
                                  {-20, -314},
                                  {34, -230}});
    sheet.Shadow(drape, {-8, -12}, 12, 0.35f);
    const Color cloth = Hex(sari);
    sheet.Fill(
        drape,
        {.top = Lighter(cloth, 0.16f), .bottom = Darker(cloth, 0.12f), .light = 0.22f, .shade = 0.32f, .reach = 22});
    // Keeps pleats, leaves and border inside the cloth, so that their strokes may run past its
    // edge.
    sheet.Within(drape);
    for (int i = 0; i < 6; ++i) { // pleats
        // The factors of by grow from 0.85 at the shoulder to 2.0 at the bottom, which fans the
        // pleats out: neighbours are about 18 apart at the top and 42 below.
        const float by = static_cast<float>(i) * 21.0f;
        sheet.Fill(Stroke({{78 + by * 0.85f, -160},
                           {62 + by, -250},
                           {10 + by * 1.2f, -350},
                           {-90 + by * 1.6f, -470},
                           {-150 + by * 2.0f, -640}},
                          {3, 7, 9, 10, 10}),
                   {.top = Darker(cloth, 0.5f).WithAlpha(0.32f), .blur = 4});
        sheet.Fill(Stroke({{70 + by * 0.85f, -160},
                           {53 + by, -250},
                           {0 + by * 1.2f, -350},
                           {-102 + by * 1.6f, -470},
                           {-164 + by * 2.0f, -640}},
                          {2, 5, 6, 6, 6}),
                   {.top = Lighter(cloth, 0.5f).WithAlpha(0.26f), .blur = 3});
    }
    for (int row = 0; row < 9; ++row) { // small golden leaves
        for (int i = 0; i < 5; ++i) {
            // Odd rows are shifted by 31, half of the distance of 62, so the leaves stand in the
            // gaps of the row above.
            const Vector2 place{-120.0f + 62.0f * static_cast<float>(i) + (row % 2 == 0 ? 0.0f : 31.0f),
                                -215.0f - 48.0f * static_cast<float>(row)};
            sheet.Fill(Oval(place, {3.2f, 7.5f}, 30), {.top = Hex(0xFFD772).WithAlpha(0.75f)});
        }
    }
    // Runs along the drape's slanting edge with about half of its width outside, which the clip
    // removes. The narrower stripe further down repeats these points, so both lists have to change
    // together.
    const Outline border = Stroke({{60, -156}, {40, -232}, {-16, -316}, {-100, -398}, {-158, -474}, {-188, -640}},
                                  {30, 34, 38, 42, 44, 44});
    sheet.Fill(border, {.top = Lighter(Hex(zari), 0.2f),
                        .bottom = Darker(Hex(zari), 0.16f),
                        .light = 0.3f,
                        .shade = 0.2f,
                        .reach = 5});
    sheet.Fill(Stroke({{60, -156}, {40, -232}, {-16, -316}, {-100, -398}, {-158, -474}, {-188, -640}},
                      {12, 14, 16, 18, 18, 18}),
               {.top = Hex(blouse), .bottom = Darker(Hex(blouse), 0.1f)});
    sheet.Within({});
}

void PaintLedger(Sheet& sheet, Color skin) {
    const Vector2 middle{-34, -468};
    // The parts of the book are given as if it stood upright and are turned about the same middle,
    // so they keep their places on it. What does not pass through turn, such as the arm and the
    // hand, is given as it lies.
    const auto turn = [&](const Outline& outline) { return Turned(outline, middle, 8.0f); };
    const Outline book = turn(Box(middle - Vector2{128, 150}, middle + Vector2{128, 118}, 12));
    sheet.Shadow(book, {-4, -10}, 18, 0.5f);
    sheet.Fill(turn(Box(middle + Vector2{-118, 100}, middle + Vector2{136, 128}, 6)),
               {.top = Hex(0xFFF6E0), .bottom = Hex(0xD8C8A4)});
    // Edges of single pages. The one at 121 lies above the cover, which ends at 118; the lower two
    // show just at the right, from 128 to 134.
    for (const float y : {107.0f, 114.0f, 121.0f}) {
        sheet.Fill(turn(Box(middle + Vector2{-116, y}, middle + Vector2{134, y + 1.6f})), {.top = Hex(0xB8A684)});
    }
    sheet.Fill(book, {.top = Lighter(Hex(cover), 0.12f),
                      .bottom = Darker(Hex(cover), 0.16f),
                      .light = 0.3f,
                      .shade = 0.35f,
                      .reach = 12});
    // White stitches, as such ledgers have them
    for (const float inset : {16.0f, 26.0f}) {
        const Vector2 low = middle - Vector2{128 - inset, 150 - inset};
        const Vector2 high = middle + Vector2{128 - inset, 118 - inset};
        const auto stitch = [&](Vector2 from, Vector2 to) {
            // Rounded down, then spread over the full length: a side of 224 takes 17 stitches,
            // about 13.2 apart and 7 long. A side shorter than 13 gives a count of 0, and the
            // loop, with its division, does not run.
            const int count = static_cast<int>((to - from).Length() / 13.0f);
            for (int i = 0; i < count; ++i) {
                const Vector2 a = from + (to - from) * (static_cast<float>(i) / static_cast<float>(count));
                sheet.Fill(turn(Stroke({a, a + (to - from).Normalized() * 7.0f}, {2.6f, 2.6f})),
                           {.top = Hex(0xFFF3DC).WithAlpha(0.85f)});
            }
        };
        // Top, left and right. A seam at the bottom would lie about 600 below the origin, outside
        // the picture, which ends near -523.
        stitch({low.x, high.y}, high);
        stitch(low, {low.x, high.y});
        stitch({high.x, low.y}, high);
    }
    const Outline label = turn(Box(middle + Vector2{-70, 22}, middle + Vector2{70, 78}, 8));
    sheet.Fill(label, {.top = Hex(0xFFF9EA), .bottom = Hex(0xF0E2C2), .shade = 0.15f, .reach = 4});
    for (const float y : {58.0f, 42.0f}) {
        sheet.Fill(turn(Stroke({middle + Vector2{-50, y}, middle + Vector2{y > 50 ? 50.0f : 22.0f, y}}, {5, 5})),
                   {.top = Hex(0x5A4A6A).WithAlpha(0.7f)});
    }
    // Her right arm round it
    const Outline arm =
        Stroke({{-176, -318}, {-214, -420}, {-196, -500}, {-110, -528}, {10, -512}}, {72, 70, 68, 60, 50});
    sheet.Shadow(arm, {2, -12}, 12, 0.4f);
    sheet.Fill(arm, {.top = Lighter(skin, 0.08f), .bottom = skin, .light = 0.2f, .shade = 0.3f, .reach = 16});
    const Outline sleeve =
        Smooth({{-112, -180}, {-162, -200}, {-204, -262}, {-222, -344}, {-134, -358}, (Vector2{-120, -280})});
    sheet.Shadow(Stroke({{-222, -352}, {-136, -366}}, {14, 14}), {0, -6}, 7, 0.4f);
    sheet.Fill(sleeve, {.top = Lighter(Hex(blouse), 0.1f),
                        .bottom = Darker(Hex(blouse), 0.06f),
                        .light = 0.25f,
                        .shade = 0.28f,
                        .reach = 16});
    sheet.Fill(Stroke({{-218, -338}, {-180, -350}, {-137, -350}}, {13, 13}),
               {.top = Lighter(Hex(zari), 0.2f), .bottom = Darker(Hex(zari), 0.2f)});
    const Outline palm = Smooth({{4, -488}, {40, -476}, {72, -482}, {84, -506}, {70, -532}, {36, -540}, {4, -536}});
    sheet.Fill(palm, {.top = Lighter(skin, 0.08f), .bottom = skin, .light = 0.14f, .shade = 0.2f, .reach = 8});
    for (int i = 0; i < 4; ++i) {
        // The fingers are 16.5 apart and 18 thick at the root, so they overlap and no gap opens
        // between them.
        const float y = -484.0f - 16.5f * static_cast<float>(i);
        const float reach = i == 0 ? 112.0f : i == 3 ? 106.0f : 120.0f;
        const Outline finger = Stroke({{60, y}, {92, y + 2}, {reach, y - 2}}, {18, 17, 13});
        sheet.Shadow(finger, {0, -3}, 3, 0.3f);
        sheet.Fill(finger, {.top = Lighter(skin, 0.1f), .bottom = skin, .light = 0.2f, .shade = 0.28f, .reach = 5});
        sheet.Fill(Oval({reach - 1, y - 1}, {5.5f, 4.2f}), {.top = Hex(0xD8506A)});
    }
    int ring = 0;
    for (const float x : {-30.0f, -18.0f, -6.0f, 6.0f}) { // bangles
        const Color color = ring++ % 2 == 0 ? Hex(zari) : Hex(0xD8304A);
        sheet.Fill(
            Stroke({{x + 3, -484}, {x + 8, -512}, {x + 2, -542}}, {8, 9, 8}),
            {.top = Lighter(color, 0.35f), .bottom = Darker(color, 0.2f), .light = 0.4f, .shade = 0.3f, .reach = 2});
    }
}

void PaintPlait(Sheet& sheet, Color hair) {
    // Counts down, so the links are painted from the lowest to the topmost and the upper ones
    // overlap those under them. They shrink from 27 to about 18 on the way down, while the sine
    // sways the plait sideways by up to 12.
    for (int i = 7; i >= 0; --i) {
        const float t = static_cast<float>(i);
        const Vector2 place{108.0f + 12.0f * std::sin(t * 0.5f), -120.0f - 29.0f * t};
        const float size = 27.0f - 1.3f * t;
        sheet.Shadow(Oval(place, {size, size * 0.8f}), {-4, -6}, 6, 0.2f);
        for (const float side : {-1.0f, 1.0f}) {
            sheet.Fill(
                Oval(place + Vector2{side * size * 0.42f, side * 4.0f}, {size * 0.68f, size * 0.86f}, side * -32.0f),
                {.top = Lighter(hair, 0.2f), .bottom = hair, .light = 0.3f, .shade = 0.4f, .reach = 6});
        }
    }
    sheet.Fill(Oval({104, -362}, {10, 20}),
               {.top = Lighter(hair, 0.15f), .bottom = hair, .light = 0.2f, .shade = 0.3f, .reach = 4});
    sheet.Fill(Oval({104, -346}, {14, 8}), {.top = Hex(0xF04E58), .light = 0.3f, .shade = 0.3f, .reach = 3});
}

void PaintJasmine(Sheet& sheet) {
    for (int i = 0; i < 15; ++i) {
        // Runs from 0 to 1 over the 15 flowers, hence the 14. The angle then goes from -0.62 to
        // 1.28 radians, which sets them on an arc from about (120, -100) up to (93, 27).
        const float t = static_cast<float>(i) / 14.0f;
        const float angle = -0.62f + t * 1.9f;
        const Vector2 place{78.0f + 52.0f * std::cos(angle), -52.0f + 92.0f * std::sin(angle) * 0.9f};
        for (int petal = 0; petal < 5; ++petal) {
            // A fifth of a full circle in radians for each petal; the part with t turns the
            // flowers differently, so that they do not look stamped. Oval takes degrees, hence the
            // 57.3.
            const float turn = static_cast<float>(petal) * 1.2566f + t * 5.0f;
            sheet.Fill(Oval(place + Vector2{std::cos(turn), std::sin(turn)} * 6.0f, {5.6f, 4.6f}, -turn * 57.3f),
                       {.top = Hex(0xFFFFFF), .bottom = Hex(0xECE6D2), .shade = 0.16f, .reach = 2});
        }
        sheet.Fill(Oval(place, {2.6f, 2.6f}), {.top = Hex(0xF6D977)});
    }
}

} // namespace

// For ClosedEyes and OpenMouth the picture has just the size of ashaFace and holds nothing but the
// patch, without grain; it has to be laid over the whole picture at that rectangle.
Painting PaintAsha(AshaPart part) {
    const bool isWhole = part == AshaPart::All;
    const Vector2 size = isWhole ? ashaSize : ashaFace.GetSize();
    Painting painting(static_cast<int>(size.x), static_cast<int>(size.y));
    constexpr float tilt = 3.0f;
    // The origin sits at (312, 586) in the whole picture. For a part the corner of ashaFace is
    // taken off, giving (132, 126), so the same coordinates land on the same spot of her face.
    Sheet sheet(painting, isWhole ? Vector2{312, 586} : Vector2{312, 586} - ashaFace.min, 1.12f);
    sheet.SetTilt(tilt);
    const Sitter asha{
        .hair = Hairstyle::Long, .hasGlasses = true, .isWoman = true, .skin = 0xB8794C, .hairColor = 0x241A22};
    const Color skin = Hex(asha.skin);
    const Color hair = Hex(asha.hairColor);
    if (part == AshaPart::ClosedEyes) {
        PaintClosedEyes(sheet, Lighter(skin, 0.05f));
        // The patches of skin would cover parts of the glasses, so these are painted again, in the
        // same colour as in the whole picture.
        PaintGlasses(sheet, 0x8E4A1E);
        return painting;
    }
    if (part == AshaPart::OpenMouth) {
        PaintOpenMouth(sheet, skin);
        return painting;
    }
    sheet.Fill(Smooth({{0, 146},
                       {78, 126},
                       {112, 60},
                       {112, 0},
                       {104, -60},
                       {82, -112},
                       {0, -130},
                       {-76, -108},
                       {-102, -60},
                       {-112, 0},
                       {-112, 60},
                       {-78, 126}}),
               {.top = Lighter(hair, 0.1f), .bottom = hair, .light = 0.16f, .shade = 0.3f, .reach = 14});
    sheet.SetTilt(0.0f);
    PaintBody(sheet, skin);
    sheet.Fill(Smooth({{-52, -158}, {52, -158}, {34, -206}, {0, -236}, {-34, -206}}),
               {.top = Darker(skin, 0.1f), .bottom = skin});
    sheet.SetTilt(tilt);
    PaintFace(sheet, asha);
    sheet.SetTilt(0.0f);
    // A chain with a small pendant
    sheet.Fill(Stroke({{-44, -166}, {-24, -206}, {0, -222}, {24, -206}, {44, -166}}, {3.5f, 3.5f}),
               {.top = Hex(0xFFD772), .bottom = Hex(0xC98A12)});
    sheet.Fill(Oval({0, -230}, {8, 10}),
               {.top = Hex(0xFFE08A), .bottom = Hex(0xD08A10), .light = 0.5f, .shade = 0.3f, .reach = 3});
    PaintSari(sheet);
    sheet.SetTilt(tilt);
    PaintMouth(sheet, asha);
    PaintHairInFront(sheet, asha);
    sheet.Fill(Oval({0, 38}, {6, 7}), {.top = Hex(0xE0283F), .bottom = Hex(0xB0142C)});
    sheet.Fill(Oval({-14, -48}, {2.6f, 2.6f}), {.top = Hex(0xFFE9A0)});
    // After the face and the hair in front, so that neither hides the frame.
    PaintGlasses(sheet, 0x8E4A1E);
    // Earrings
    for (const float side : {-1.0f, 1.0f}) {
        sheet.Fill(Oval({100 * side, -48}, {6, 6}),
                   {.top = Hex(0xFFDD7A), .bottom = Hex(0xD98E12), .light = 0.4f, .shade = 0.2f, .reach = 2});
        sheet.Fill(
            Smooth({{100 * side - 5, -56}, {100 * side + 5, -56}, {100 * side + 14, -76}, {100 * side - 14, -76}}),
            {.top = Hex(0xFFDD7A), .bottom = Hex(0xD0820E), .light = 0.4f, .shade = 0.3f, .reach = 4});
        for (const float x : {-9.0f, 0.0f, 9.0f}) {
            sheet.Fill(Oval({100 * side + x, -81}, {3, 3.6f}), {.top = Hex(0xFFF3D0)});
        }
    }
    PaintJasmine(sheet);
    // The pencil behind her ear
    const Outline pencil = Stroke({{-134, 6}, {-66, 66}}, {11, 11});
    sheet.Shadow(pencil, {0, -5}, 4, 0.35f);
    sheet.Fill(pencil, {.top = Hex(0xFFC93C), .bottom = Hex(0xF09A1A), .light = 0.4f, .shade = 0.3f, .reach = 3});
    sheet.Fill(Stroke({{-138, 2}, {-131, 9}}, {12, 12}), {.top = Hex(0xF07A8A)});
    // The plait hangs straight in spite of the tilted head. The ledger goes last, since book, arm
    // and hand lie in front of the sari and its sleeve has to cover the one from PaintBody.
    sheet.SetTilt(0.0f);
    PaintPlait(sheet, hair);
    PaintLedger(sheet, skin);
    painting.Grain(0.05f, 2.5f);
    return painting;
}

} // namespace ui
