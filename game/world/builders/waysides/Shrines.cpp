// What people believe in, beside the road.

#include "game/world/builders/waysides/WaysideParts.h"
#include "game/world/builders/waysides/Waysides.h"

#include <cmath>

namespace world {

using engine::Color;
using engine::Vector2;
using engine::Vector3;

namespace {

// Measures are for a horse of size 1 that stands on foot and looks along positive z. Positions are
// scaled by at(), but the sizes of boxes and rods must each be multiplied by size as well.
void AddHorse(Mason& mason, Vector3 foot, float size, Color clay, Color cloth) {
    const auto at = [&](float side, float up, float ahead) { return foot + Vector3{side, up, ahead} * size; };
    mason.AddBox(at(0, 1.55f, 0), Vector3{0.62f, 0.75f, 1.7f} * size, clay, Detail::Far);
    // The cloth is shorter than the body but 0.04 wider on each side and slightly higher, so it
    // shows as a blanket.
    mason.AddBox(at(0, 1.62f, -0.05f), Vector3{0.70f, 0.66f, 0.75f} * size, cloth, Detail::Far);
    for (const float side : {-0.22f, 0.22f}) {
        for (const float ahead : {-0.68f, 0.68f}) {
            // Legs end at 1.25, inside the body, whose underside is at about 1.18, so no gap
            // shows.
            AddRod(mason, at(side, 0, ahead), at(side, 1.25f, ahead), 0.13f * size, clay, Detail::Far);
        }
        mason.AddBox(at(side * 0.6f, 2.78f, 0.95f), Vector3{0.08f, 0.28f, 0.08f} * size, clay, Detail::Near);
    }
    AddRod(mason, at(0, 1.6f, 0.7f), at(0, 2.6f, 1.05f), 0.25f * size, clay, Detail::Far);
    AddRod(mason, at(0, 2.62f, 0.85f), at(0, 2.25f, 1.65f), 0.19f * size, clay, Detail::Far);
    mason.AddBox(at(0, 2.2f, 0.72f), Vector3{0.1f, 0.9f, 0.22f} * size, Paint(0x2A2624));
    mason.AddBox(at(0, 1.45f, -0.95f), Vector3{0.1f, 0.8f, 0.14f} * size, Paint(0x2A2624)); // its tail
    mason.AddBox(at(0, 2.05f, 0.85f), Vector3{0.56f, 0.1f, 0.5f} * size, Paint(0xE8C030));  // bells
}

// Guardians of a village, and the horses on which they ride at night.
void BuildClayHorses(Mason& mason) {
    static constexpr std::uint32_t cloths[] = {0xC8302A, 0x2A6AB0, 0xE0A020, 0x2E8A4A};
    AddBlock(mason, {}, {13, 0.5f, 4.2f}, Paint(0xB4512F));
    for (int i = 0; i < 4; ++i) {
        // Spaces the four evenly around the middle, at x -4.65, -1.55, 1.55 and 4.65, on top of
        // the plinth. Odd ones are larger and pale. The loop must not outrun the list of cloths.
        AddHorse(mason, {3.1f * (static_cast<float>(i) - 1.5f), 0.5f, 0}, i % 2 ? 1.3f : 1.15f,
                 Paint(i % 2 ? 0xF2EAD8 : 0xC87048), Paint(cloths[i]));
    }
    mason.AddCollider({0, 1.5f, 0}, {13, 3, 4.2f});
}

// A white shrine, with prayers on cloth around it that the wind reads.
void AddShrine(Mason& mason, float size) {
    const Color white = Paint(0xF6F4EC), red = Paint(0xB83A2A);
    // Builds around the origin and adds no collider, which is left to the caller. The tiers stack
    // to 0.7 + 0.5 + 0.5 = 1.7, where the bell starts; the head follows at 4.1 and the tip ends at
    // 7.1, all times size.
    AddBlock(mason, {}, Vector3{4.6f, 0.7f, 4.6f} * size, white);
    AddBlock(mason, {0, 0.7f * size, 0}, Vector3{3.8f, 0.5f, 3.8f} * size, white);
    AddBlock(mason, {0, 1.2f * size, 0}, Vector3{3.1f, 0.5f, 3.1f} * size, red);
    const Vector2 bell[] = {{1.25f * size, 0},
                            {1.65f * size, 1.4f * size},
                            {1.5f * size, 1.9f * size},
                            {1.0f * size, 2.3f * size},
                            {0.5f * size, 2.4f * size}};
    mason.AddLathe({0, 1.7f * size, 0}, bell, white, Detail::Far);
    const Vector3 head{0, 4.1f * size, 0};
    AddBlock(mason, head, Vector3{0.95f, 0.6f, 0.95f} * size, Paint(0xF0D8A0));
    const Vector2 rings[] = {
        {0.46f * size, 0}, {0.34f * size, 0.9f * size}, {0.1f * size, 2.0f * size}, {0, 2.4f * size}};
    mason.AddLathe(head + Vector3{0, 0.6f * size, 0}, rings, Paint(0xE8B23A, Surface::Metal), Detail::Far);
}

// Both users pick with a remainder of 5, so a colour added here needs that number changed too.
constexpr std::uint32_t prayers[] = {0x2A6ABA, 0xF4F4F0, 0xD02A2A, 0x2E9A4A, 0xF0C020};

void BuildPrayerFlags(Mason& mason) {
    AddShrine(mason, 0.85f);
    for (int i = 0; i < 10; ++i) { // tall ones on masts
        // Masts run from x -8.55 to 8.55 and alternate between front and back, clear of the
        // shrine, whose base reaches only about 2 from the middle.
        const float x = 1.9f * (static_cast<float>(i) - 4.5f), z = i % 2 ? -3.6f : 3.4f;
        AddBlock(mason, {x, 0, z}, {0.09f, 6.6f, 0.09f}, Paint(0xC8B89A, Surface::Wood));
        // The free edge is pushed forward at the top and back at the bottom, which twists the
        // cloth as if in wind.
        mason.AddSheet({{x, 1.8f, z}, {x, 6.4f, z}, {x + 0.75f, 6.3f, z + 0.15f}, {x + 0.6f, 1.9f, z - 0.1f}},
                       Paint(prayers[i % 5]), Detail::Far);
    }
    mason.AddCollider({0, 2, 0}, {4.6f, 4, 4.6f});
}

// The same on a hill of its own, with strings of flags down to all sides.
void BuildHillShrine(Mason& mason) {
    constexpr float hill = 9.0f, size = 2.3f;
    // Starts 3 below the ground so the hill's edge is buried. The flat top has a radius of 7.5,
    // and the corners of the shrine's base reach 2.3 * 2.3 * 1.414, about 7.48, so a larger size
    // would overhang.
    static constexpr Vector2 slope[] = {{30, -3}, {24, 1.5f}, {15, 5.5f}, {9.5f, 8.4f}, {7.5f, hill}, {0, hill}};
    mason.AddLathe({}, slope, Paint(0x9CB870, Surface::Turf), Detail::Far);
    // AddShrine can only build at the origin, so the shrine is made by a Mason of its own and then
    // lifted onto the hill as a finished model.
    Mason shrine;
    AddShrine(shrine, size);
    AddModel(mason, shrine.Finish(), {0, hill, 0});
    constexpr int strings = 8, flags = 14;
    for (int i = 0; i < strings; ++i) {
        const float angle = 2 * engine::pi * (static_cast<float>(i) + 0.5f) / strings;
        // Comes to 21.88, a point on the spire, whose tip is at about 25.3. The other end, at 3.5,
        // is just below the top of its post.
        const Vector3 top{0, hill + 7.0f * size * 0.8f, 0};
        const Vector3 end{std::cos(angle) * 24, 3.5f, std::sin(angle) * 24};
        AddBlock(mason, {end.x, 0, end.z}, {0.15f, 3.6f, 0.15f}, Paint(0xC8B89A, Surface::Wood));
        // Starts at 1 to keep flags off the spire. Each is 0.8 of a step wide, so the last ends at
        // 13.8 of 14, before the post.
        for (int k = 1; k < flags; ++k) {
            const auto at = [&](float place) {
                const float share = place / flags;
                // The string sags as a parabola: nothing at either end, and the full 3 at the
                // middle, where 4 * 0.5 * 0.5 is 1.
                return Lerp(top, end, share) - Vector3{0, 3.0f * 4 * share * (1 - share), 0};
            };
            const Vector3 a = at(static_cast<float>(k)), b = at(static_cast<float>(k) + 0.8f), down{0, -0.9f, 0};
            mason.AddSheet({a + down, a, b, b + down}, Paint(prayers[(i + k) % 5]));
        }
    }
    // A single box over the middle of the hill, 12 to each side; the posts of the strings stand
    // outside it.
    mason.AddCollider({0, 6, 0}, {24, 12, 24});
}

} // namespace

std::vector<NamedModel> BuildShrines() {
    return {{"Waysides/Clay Horses", Make(BuildClayHorses)},
            {"Waysides/Prayer Flags", Make(BuildPrayerFlags)},
            {"Sights/White Shrine", Make(BuildHillShrine)}};
}

} // namespace world
