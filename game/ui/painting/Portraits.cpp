/*
 * Puts a whole portrait together from back to front: plate, hair behind, shirt, face, collar,
 * mouth, beard, front hair, jewellery and glasses. The order is what makes each part cover the
 * right ones.
 */
#include "game/ui/painting/PortraitSheet.h"

using namespace engine;

namespace ui {

using namespace portraits;

Painting PaintPortrait(const Sitter& sitter, int size) {
    Painting painting(size, size);
    const float unit = static_cast<float>(size);
    const Outline plate = Oval({unit / 2, unit / 2}, {unit * 0.49f, unit * 0.49f});
    const Color ground = Hex(sitter.ground);
    painting.Fill(
        plate, {.top = Lighter(ground, 0.35f), .bottom = ground, .light = 0.2f, .shade = 0.12f, .reach = unit * 0.04f});
    // One length is size / 395 pixels, so the plate's radius of 0.49 is about 194 lengths. The
    // head's middle sits 3 percent of the size above the plate's.
    Sheet sheet(painting, {unit / 2, unit * 0.53f}, unit / 395.0f);
    // The plate cuts all but the sitter's crown.
    const auto cut = [&] { painting.Within(plate); };
    cut();
    PaintHairBehind(sheet, sitter);
    const Color shirt = Hex(sitter.shirt);
    sheet.Fill(
        Smooth(
            {{-46, -158}, {-110, -182}, {-168, -214}, {-200, -300}, {200, -300}, {168, -214}, {110, -182}, {46, -158}}),
        {.top = Lighter(shirt, 0.1f), .bottom = Darker(shirt, 0.1f), .light = 0.2f, .shade = 0.3f, .reach = 18});
    PaintFace(sheet, sitter);
    // PaintFace ended the plate's clip along with its own, so the collar needs it set again.
    cut();
    if (!sitter.isWoman) {
        sheet.FillBoth(Smooth({{2, -206}, {2, -206}, {40, -152}, {40, -152}, {70, -178}, {48, -222}, {48, -222}}),
                       {.top = Lighter(shirt, 0.28f), .bottom = shirt, .light = 0.2f, .shade = 0.3f, .reach = 6});
    }
    // From here on hair and headwear may rise over the plate's edge.
    painting.Within({});
    PaintMouth(sheet, sitter);
    PaintBeard(sheet, sitter);
    PaintHairInFront(sheet, sitter);
    if (sitter.isWoman) {
        sheet.Fill(Oval({0, 44}, {5.5f, 6.5f}), {.top = Hex(0xD4213D)});
        sheet.FillBoth(Oval({101, -50}, {6.5f, 10}), {.top = Hex(0xFFDD7A), .bottom = Hex(0xD98E12)});
    }
    if (sitter.hasGlasses) {
        PaintGlasses(sheet, 0x4A3328);
    }
    return painting;
}

} // namespace ui
