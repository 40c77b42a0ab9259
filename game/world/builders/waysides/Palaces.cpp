// Large houses that somebody is proud of: a palace, and a church.

#include "game/world/builders/waysides/WaysideParts.h"
#include "game/world/builders/waysides/Waysides.h"

namespace world {

using engine::Color;
using engine::Vector2;
using engine::Vector3;

namespace {

// Two floors of arches, red domes at the corners and a golden one over the hall in the middle.
void BuildPalace(Mason& mason) {
    // Heights of the two floors. The literals added to them below are the layers between: 0.9 of
    // plinth, then 0.5 of band, which makes the 1.4 where the upper floor starts.
    constexpr float width = 56, depth = 16, ground = 6.0f, upper = 5.2f;
    const Color stone = Paint(0xE8D8B4), band = Paint(0xB8603C), shade = Paint(0x5A4A40), red = Paint(0xB84838);
    AddBlock(mason, {0, 0, 0}, {width + 8, 0.9f, depth + 10}, Paint(0xD8C8A8));
    AddBlock(mason, {0, 0.9f, 0}, {width, ground, depth}, stone);
    AddBlock(mason, {0, 0.9f + ground, 0}, {width + 0.8f, 0.5f, depth + 0.8f}, band);
    AddBlock(mason, {0, 1.4f + ground, 0}, {width, upper, depth}, stone);
    AddBlock(mason, {0, 1.4f + ground + upper, 0}, {width + 1.0f, 0.6f, depth + 1.0f}, band);
    // The top of the upper band: 0.9 + 6.0 + 0.5 + 5.2 + 0.6 = 13.2. A change to the thickness of
    // any layer must be carried into the 2.0 here, or the domes float or sink.
    const float roof = 2.0f + ground + upper;
    // This face starts on the plinth, so heights of arches count from 0.9. The upper row at 6.9
    // therefore stands at 7.8, a little above the upper floor's base at 7.4.
    const Wall front = MakeFace({0, 0.9f, depth * 0.5f}, Vector3::Forward(), width, ground + upper);
    // Fifteen arches 3.6 apart span 14 * 3.6 + 2.7 = 53.1, which fits the width of 56. More arches
    // or a wider step would run past the corners.
    AddArcade(mason, front, {0, 0, 2.7f, 5.2f}, 15, 3.6f, shade);
    AddArcade(mason, front, {0, ground + 0.9f, 1.9f, 3.6f}, 15, 3.6f, shade);
    for (const float side : {-1.0f, 1.0f}) {
        const Wall end = MakeFace({side * width * 0.5f, 0.9f, 0}, Vector3::Right() * side, depth, ground + upper);
        AddArcade(mason, end, {0, 0, 2.6f, 5.2f}, 4, 3.6f, shade);
        AddArcade(mason, end, {0, ground + 0.9f, 1.9f, 3.6f}, 4, 3.6f, shade);
    }
    // The hall, with its gate before the others.
    AddBlock(mason, {0, 0.9f, 2.5f}, {15, ground + upper + 3.5f, depth + 1}, stone);
    // Must lie on the front of the hall's block: that is 17 deep around z 2.5, so it ends at 11,
    // and 8 + 3 gives the same.
    const Wall gate = MakeFace({0, 0.9f, depth * 0.5f + 3.0f}, Vector3::Forward(), 15, ground + upper + 3.5f);
    AddArcade(mason, gate, {0, 0, 3.6f, 7.4f}, 3, 4.5f, shade);
    AddArcade(mason, gate, {0, 8.9f, 1.6f, 3.6f}, 5, 2.7f, shade);
    AddBlock(mason, {0, 4.4f + ground + upper, 2.5f}, {16, 0.7f, depth + 2}, band);
    // The drum starts at 16.2, just inside the hall's band, and its rim of 4.5 ends 5.1 higher at
    // 21.3, which is where the dome is set.
    static constexpr Vector2 drum[] = {{4.0f, 0}, {4.0f, 4.6f}, {4.5f, 4.7f}, {4.5f, 5.1f}};
    mason.AddLathe({0, roof + 3.0f, 2.5f}, drum, stone, Detail::Far);
    AddOnionDome(mason, {0, roof + 8.1f, 2.5f}, 4.3f, Paint(0xE8B23A, Surface::Metal));
    // No 0 here, since the hall stands in the middle. The halves and ones are exact as floats, so
    // the comparison with 1 below holds.
    for (const float x : {-1.0f, -0.5f, 0.5f, 1.0f}) {
        for (const float z : {-1.0f, 1.0f}) {
            const bool isCorner = std::fabs(x) == 1;
            // The inset of 2.6 keeps a corner block, 2.3 to each side of its foot, within the
            // walls. Corners land at x 25.4 and kiosks at 12.7, clear of the hall, whose band ends
            // at 8.
            const Vector3 foot{x * (width * 0.5f - 2.6f), roof, z * (depth * 0.5f - 2.6f)};
            if (isCorner) {
                AddBlock(mason, foot, {4.6f, 3.4f, 4.6f}, stone);
                AddOnionDome(mason, foot + Vector3{0, 3.4f, 0}, 2.3f, red);
            } else {
                AddKiosk(mason, foot, 2.6f, stone, red);
            }
        }
    }
    // Reaches from z -9 to 11, the front of the hall, and leaves the rim of the plinth free to
    // walk on.
    mason.AddCollider({0, 6, 1}, {width, 12, depth + 4});
}

// White, with a stepped gable between two towers.
void BuildChurch(Mason& mason) {
    const Color white = Paint(0xF8F6EE), blue = Paint(0x4A8AB8), shade = Paint(0x46525C);
    constexpr float nave = 9, length = 18, wall = 6.4f;
    AddBlock(mason, {0, 0, -length * 0.5f}, {nave, wall, length}, white);
    constexpr float eaves = 0.6f, ridge = 3.9f, half = nave * 0.5f + eaves;
    for (const float side : {-1.0f, 1.0f}) {
        // The two slopes mirror each other, which would turn one of them inside out. Swapping the
        // ends in z for one side restores the order of corners, so both face outwards. The roof
        // overhangs only at the back, because the front wall starts at z 0.
        const float low = side > 0 ? 0.0f : -length - eaves, high = side > 0 ? -length - eaves : 0.0f;
        mason.AddSheet({{side * half, wall - 0.3f, high},
                        {0, wall + ridge, high},
                        {0, wall + ridge, low},
                        {side * half, wall - 0.3f, low}},
                       Paint(0xFFFFFF, Surface::RoofTile), Detail::Far);
        const Wall flank = MakeFace({side * nave * 0.5f, 0, -length * 0.5f}, Vector3::Right() * side, length, wall);
        // Two layers make a framed window: the dark arch is smaller and lies at 0.07, before the
        // blue one at 0.04. At equal depths they would flicker.
        AddArcade(mason, flank, {0, 1.4f, 1.3f, 3.4f}, 5, 3.4f, blue, 0.04f);
        AddArcade(mason, flank, {0, 1.5f, 1.0f, 3.1f}, 5, 3.4f, shade, 0.07f);
    }
    constexpr float front = 0.5f, face = 8.4f;
    AddBlock(mason, {0, 0, front}, {11, face, 1.0f}, white);
    // Carries the height from step to step: 8.4, 9.75, 11.1, and finally 12.45, where the cross
    // stands. The steps hide the ridge of the roof behind them, which is at 10.3.
    float up = face;
    for (const float width : {9.0f, 6.2f, 3.4f}) {
        AddBlock(mason, {0, up, front}, {width, 1.35f, 1.0f}, white);
        // Each ledge is 1.4 wider than its own step but narrower than the one below, so it rests
        // on it: 7.6 on 9.0, for instance.
        AddBlock(mason, {0, up, front}, {width + 1.4f, 0.18f, 1.25f}, blue);
        up += 1.35f;
    }
    AddBlock(mason, {0, up, front}, {0.26f, 2.4f, 0.26f}, blue);
    AddBlock(mason, {0, up + 1.45f, front}, {1.4f, 0.26f, 0.26f}, blue);
    const Wall gable = MakeFace({0, 0, front + 0.5f}, Vector3::Forward(), 11, face);
    AddArch(mason, gable, {0, 0, 2.9f, 4.6f}, blue, 0.04f);
    AddArch(mason, gable, {0, 0, 2.3f, 4.2f}, Paint(0x6A3E28, Surface::Wood), 0.08f);
    AddArcade(mason, gable, {0, 5.3f, 1.3f, 2.4f}, 3, 3.0f, shade);
    for (const float side : {-1.0f, 1.0f}) {
        // The inner side of a tower is at 5.1 and the front wall reaches 5.5, so they overlap and
        // leave no gap.
        const Vector3 tower{side * 6.4f, 0, front};
        AddBlock(mason, tower, {2.6f, 11.0f, 2.6f}, white);
        for (const float band : {4.2f, 8.0f, 10.9f}) {
            AddBlock(mason, tower + Vector3{0, band, 0}, {2.9f, 0.22f, 2.9f}, blue);
        }
        const Wall bells = MakeFace(tower + Vector3{0, 0, 1.3f}, Vector3::Forward(), 2.6f, 11.0f);
        // The openings lie between the bands: this one from 8.4 to 10.6, under the band at 10.9,
        // and the next from 4.8 to 7.2, under that at 8.0.
        AddArch(mason, bells, {0, 8.4f, 1.1f, 2.2f}, shade);
        AddArch(mason, bells, {0, 4.8f, 0.9f, 2.4f}, shade);
        static constexpr Vector2 cap[] = {{1.5f, 0},     {1.35f, 0.9f}, {0.8f, 1.7f},
                                          {0.12f, 2.2f}, {0.08f, 3.4f}, {0, 3.4f}};
        mason.AddLathe(tower + Vector3{0, 11.1f, 0}, cap, blue, Detail::Far);
    }
    mason.AddCollider({0, 4, -8.0f}, {15, 8, 19});
}

} // namespace

std::vector<NamedModel> BuildPalaces() {
    return {{"Sights/Palace", Make(BuildPalace)}, {"Sights/Church", Make(BuildChurch)}};
}

} // namespace world
