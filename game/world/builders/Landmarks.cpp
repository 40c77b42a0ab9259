/*
 * Builds the meshes and collider boxes of things seen along a road: wind turbine, river steps,
 * pavilion, boat, lighthouse, market stall, viaduct and carriage. A builder fills one MeshData for
 * each level of detail, finest first, from boxes, lathes and quads whose colours have passed
 * through Coat, then hands them to Finish, which lays the surfaces and packs the Model. Small
 * things go into level 0 only, or rounder shapes get fewer sides in level 1. No state outlives a
 * call, and variety comes from the seed passed in, so the same arguments give the same model.
 * Sizes shared with other code, such as turbineHub and viaductHeight, come from the header.
 */
#include "game/world/builders/Landmarks.h"

#include "engine/core/Random.h"
#include "engine/maths/Maths.h"
#include "game/world/builders/PropParts.h"

#include <array>
#include <cmath>

namespace world {

using engine::Color;
using engine::MeshData;
using engine::Random;
using engine::Vector2;
using engine::Vector3;

// The surface has to be chosen here, before the colour reaches a mesh, as LaySurfaces gets nothing
// but the finished mesh.
static Color Paint(std::uint32_t color) { return Coat(Surface::Metal, Color::FromHex(color)); }
static Color Chalk(std::uint32_t color) { return Coat(Surface::Plaster, Color::FromHex(color)); }

static const Color stone = Coat(Surface::Brick, Color::FromHex(0xC9B79C));

// The same in all levels of detail.
static Model Finish(std::vector<MeshData> levels, std::vector<ColliderBox> boxes = {}) {
    // Takes the levels by value and moves them on, so callers should std::move theirs in.
    // LaySurfaces runs once on each level and must come after its last quad. Without boxes the
    // model has no colliders.
    Model model;
    for (MeshData& level : levels) {
        LaySurfaces(level);
        model.levels.push_back(std::move(level));
    }
    model.boxes = std::move(boxes);
    return model;
}

// --- Wind ---

Model BuildTurbineTower() {
    // Pairs of radius and height. The foot starts 1 m below the ground, so that uneven land shows
    // no gap, and the top ends at 62 - 1.2 = 60.8 m, 0.1 m inside the housing, whose underside is
    // at 60.7 m.
    static constexpr Vector2 tower[] = {{2.1f, -1}, {1.9f, 2}, {1.5f, 30}, {1.05f, turbineHub - 1.2f}};
    std::vector<MeshData> levels(2);
    for (std::size_t i = 0; i < 2; ++i) {
        levels[i].AddLathe({}, tower, i == 0 ? 14 : 6, Paint(0xF4F4F0));
        levels[i].AddBox({0, turbineHub, -1.2f}, {2.6f, 2.6f, 7.5f}, Paint(0xEDEEEA));
    }
    // Only the lowest 6 m can be hit; the housing and the upper tower have no collider.
    return Finish(std::move(levels), {{{0, 3, 0}, {4, 6, 4}}});
}

// Built around the origin, apart from the tower, so that it can be turned about z and placed at
// the height of the hub. It has a single level of detail and no colliders.
Model BuildTurbineBlades() {
    constexpr float length = 31.0f;
    MeshData mesh;
    mesh.AddBox({0, 0, 0}, {2.0f, 2.0f, 1.6f}, Paint(0xE4E4DE));
    for (int i = 0; i < 3; ++i) {
        const float angle = 2 * engine::pi * static_cast<float>(i) / 3;
        // Two unit vectors at right angles in the plane of the rotor. Blade 0 points straight up
        // with its side along +x; blade 1, at 120 degrees, points to (0.87, -0.5).
        const Vector3 out{std::sin(angle), std::cos(angle), 0}, side{std::cos(angle), -std::sin(angle), 0};
        const auto at = [&](float along, float across, float ahead) {
            return out * along + side * across + Vector3{0, 0, ahead};
        };
        // Distance from the hub, then a measure of width. The edges lie at -0.3 and +1 times that
        // measure, so at 6 m the blade reaches from -0.45 to 1.5, which is 1.95 m across. Two
        // neighbouring rows make one panel; the differing depths of the edges give it its twist.
        const std::array rows{std::array{0.8f, 0.55f}, std::array{6.0f, 1.5f}, std::array{length, 0.25f}};
        for (std::size_t k = 0; k + 1 < rows.size(); ++k) {
            const Vector3 a = at(rows[k][0], -0.3f * rows[k][1], 0.25f),
                          b = at(rows[k + 1][0], -0.3f * rows[k + 1][1], 0.1f);
            const Vector3 c = at(rows[k + 1][0], rows[k + 1][1], -0.1f), d = at(rows[k][0], rows[k][1], -0.3f);
            const Color paint = Paint(k == 1 ? 0xF6F6F2 : 0xECECE6);
            mesh.AddQuad(a, b, c, d, paint);
            // The same corners in reverse, so that the thin blade can be seen from behind too.
            mesh.AddQuad(d, c, b, a, paint);
        }
    }
    return Finish({mesh});
}

// --- Water ---

Model BuildGhats() {
    constexpr float width = 44.0f, rise = 0.33f, run = 1.3f; // flatter than the bank
    constexpr int steps = 16;
    static constexpr std::uint32_t cloths[] = {0xD83A6A, 0xF0A020, 0x2F8FB0, 0x7A3A9A, 0xE8E0D0, 0x3F9A58, 0xC83020};
    std::vector<MeshData> levels(2);
    // A fixed seed: the cloths lie in the same places on each call. One more draw in the loop
    // below would shift all cloths after it.
    Random random(5);
    for (int i = 0; i < steps; ++i) {
        const float top = -rise * static_cast<float>(i), front = run * static_cast<float>(i + 1);
        const Color coat = Coat(Surface::Concrete, Color::FromHex(i % 5 == 4 ? 0xB4512F : 0xD9CDB8));
        for (MeshData& level : levels) {
            // Each box is two runs deep and reaches one run under the step above it, so no gap
            // opens between treads. Step 3, for example, spans z from 2.6 to 5.2, and its tread
            // shows from 3.9 on. The back is left out because it lies against or below the step
            // before.
            level.AddBox({0, top - 0.9f, front - run}, {width, 1.8f, 2 * run}, coat, 0,
                         engine::BoxSides::standing & ~engine::BoxSides::back);
        }
        if (i > 1 && i < 11) {
            for (int k = 0; k < 4; ++k) {
                const float x = random.Range(-width * 0.46f, width * 0.46f), z = front - run * 0.45f;
                // The upper end of Range is exclusive, so 7 must remain the number of cloths in
                // the table.
                const Color cloth = Chalk(cloths[random.Range(0, 7)]);
                const float half = random.Range(0.8f, 2.4f), low = top - rise;
                // Raised by 3 cm, as a cloth in the plane of the tread would flicker against it.
                // Cloths are in level 0 only.
                levels[0].AddQuad({x - half, top + 0.03f, z - 0.5f}, {x + half, top + 0.03f, z - 0.5f},
                                  {x + half, top + 0.03f, z + 0.5f}, {x - half, top + 0.03f, z + 0.5f}, cloth);
                levels[0].AddQuad({x + half, top + 0.03f, z + 0.5f}, {x - half, top + 0.03f, z + 0.5f},
                                  {x - half, low + 0.03f, z + 0.52f}, {x + half, low + 0.03f, z + 0.52f}, cloth);
            }
        }
    }
    for (const float side : {-1.0f, 1.0f}) { // round bastions at both ends
        // The profile starts 6 m down, below the lowest tread at -4.95 m, and ends at radius 0 to
        // close the top. With its axis 2 m beyond the steps and a radius above 4 m, a bastion
        // covers their open ends.
        static constexpr Vector2 bastion[] = {{4.6f, -6}, {4.1f, 0.2f}, {4.4f, 0.3f}, {4.4f, 0.75f}, {0, 0.75f}};
        for (MeshData& level : levels) {
            level.AddLathe({side * (width * 0.5f + 2), 0, 5}, bastion, 8,
                           Coat(Surface::Concrete, Color::FromHex(0xC79A78)));
        }
    }
    // One flat box for z from -0.5 to 6.5, about the upper five steps. The lower steps and the
    // bastions have none.
    return Finish(std::move(levels), {{{0, -1.2f, 3}, {width, 2, 7}}});
}

// The parts overlap a little to hide their joints: pillars run from 0.3 to 2.9 m, while the base
// ends at 0.4 and the slab begins at 2.86. The dome starts at 3.1 m, exactly on top of the slab,
// so these heights must be changed together. Both levels are alike, and the one collider also
// fills the space between the pillars.
Model BuildPavilion() {
    static constexpr Vector2 dome[] = {{2.1f, 3.1f},  {2.0f, 3.7f}, {1.5f, 4.5f}, {0.7f, 5.0f},
                                       {0.16f, 5.3f}, {0.1f, 6.2f}, {0, 6.3f}};
    std::vector<MeshData> levels(2);
    for (MeshData& level : levels) {
        level.AddBox({0, 0.15f, 0}, {4.6f, 0.5f, 4.6f}, stone);
        for (const float x : {-1.6f, 1.6f}) {
            for (const float z : {-1.6f, 1.6f}) {
                level.AddBox({x, 1.6f, z}, {0.34f, 2.6f, 0.34f}, Chalk(0xE9DCC2));
            }
        }
        level.AddBox({0, 2.98f, 0}, {4.5f, 0.24f, 4.5f}, Chalk(0xD9B48C));
        level.AddLathe({}, dome, 12, Chalk(0xEFE6D2));
    }
    return Finish(std::move(levels), {{{0, 1.5f, 0}, {4.2f, 3, 4.2f}}});
}

// The hull is a skin stretched between neighbouring ribs, one half at a time. The seed only picks
// colours: hull and rim share an index and so form five fixed pairs, and the flag takes the rim
// colour two further on. Seed 7 gives hull 2, rim 2 and flag 4.
Model BuildFishingBoat(std::uint32_t seed) {
    static constexpr std::uint32_t hulls[] = {0x1F6FA8, 0x2E8B62, 0xC23B2C, 0xE0A020, 0x3A58A0};
    static constexpr std::uint32_t rims[] = {0xF2C430, 0xF2EEE2, 0x2C62A0, 0xC23B2C, 0xF08030};
    const Color hull = Paint(hulls[seed % 5]), rim = Paint(rims[seed % 5]), below = Paint(0x8C2F24);
    // A cross-section at z = along: half the breadth, then the heights of its lowest point and of
    // its upper edge, measured from the waterline.
    struct Rib {
        float along, width, keel, edge;
    };
    // Must stay sorted by z, since each rib is joined to the next one. The last is almost a point
    // and stands highest, which makes the raised bow.
    static constexpr Rib ribs[] = {{-4.6f, 0.5f, 0.1f, 1.15f},    {-3.2f, 0.95f, -0.3f, 0.85f},
                                   {-0.5f, 1.25f, -0.45f, 0.72f}, {2.4f, 1.0f, -0.3f, 0.95f},
                                   {4.2f, 0.4f, 0.1f, 1.5f},      {5.2f, 0.03f, 0.8f, 2.1f}};
    std::vector<MeshData> levels(2);
    for (MeshData& mesh : levels) {
        for (std::size_t i = 0; i + 1 < std::size(ribs); ++i) {
            const Rib &a = ribs[i], &b = ribs[i + 1];
            for (const float side : {-1.0f, 1.0f}) {
                const auto at = [side](const Rib& rib, float share, float up) {
                    return Vector3{side * rib.width * share, up, rib.along};
                };
                // Mirroring a half turns its faces inside out, so the other side takes its corners
                // in reverse order.
                const auto add = [&](Vector3 lowA, Vector3 highA, Vector3 highB, Vector3 lowB, Color coat) {
                    if (side > 0) {
                        mesh.AddQuad(lowA, highA, highB, lowB, coat);
                    } else {
                        mesh.AddQuad(lowB, highB, highA, lowA, coat);
                    }
                };
                // The upper limit of the bottom paint: 12 cm above the waterline, or 10 cm above
                // the keel where the keel rises higher. A keel at -0.45 gives 0.12, the bow's keel
                // at 0.8 gives 0.9.
                const float waterA = std::max(0.12f, a.keel + 0.1f), waterB = std::max(0.12f, b.keel + 0.1f);
                // Five strips per half, from the keel outwards and up, over the rim and down
                // inside. The last one ends 0.2 m above the bottom paint, at 0.32 m or more, so
                // the floor of the boat stays above the plane of the water.
                add(at(a, 0, a.keel), at(a, 0.8f, waterA), at(b, 0.8f, waterB), at(b, 0, b.keel), below);
                add(at(a, 0.8f, waterA), at(a, 1, a.edge - 0.2f), at(b, 1, b.edge - 0.2f), at(b, 0.8f, waterB), hull);
                add(at(a, 1, a.edge - 0.2f), at(a, 1.05f, a.edge), at(b, 1.05f, b.edge), at(b, 1, b.edge - 0.2f), rim);
                add(at(a, 1.05f, a.edge), at(a, 0.85f, a.edge), at(b, 0.85f, b.edge), at(b, 1.05f, b.edge), rim);
                add(at(a, 0.85f, a.edge), at(a, 0, waterA + 0.2f), at(b, 0, waterB + 0.2f), at(b, 0.85f, b.edge),
                    Coat(Surface::Wood));
            }
        }
        for (const float along : {-2.2f, 0.2f, 2.2f}) {
            mesh.AddBox({0, 0.7f, along}, {1.9f, 0.07f, 0.3f}, Coat(Surface::Wood));
        }
        mesh.AddBox({0, 1.9f, 1.4f}, {0.09f, 3.0f, 0.09f}, Coat(Surface::Wood));
        const Color flag = Paint(rims[(seed + 2) % 5]);
        mesh.AddQuad({0, 2.8f, 1.4f}, {0, 3.4f, 1.4f}, {0, 3.1f, 0.5f}, {0, 2.9f, 0.6f}, flag);
        mesh.AddQuad({0, 2.9f, 0.6f}, {0, 3.1f, 0.5f}, {0, 3.4f, 1.4f}, {0, 2.8f, 1.4f}, flag);
        mesh.AddBox({0.1f, 0.75f, -1.1f}, {1.3f, 0.45f, 1.2f}, Coat(Surface::Leaves, Color::FromHex(0x58A8A0))); // nets
    }
    // Shorter and narrower than the hull: bow, stern and mast stick out of it.
    return Finish(std::move(levels), {{{0, 0.5f, 0}, {2, 1, 8}}});
}

Model BuildLighthouse() {
    std::vector<MeshData> levels(2);
    for (std::size_t i = 0; i < 2; ++i) {
        const int sides = i == 0 ? 16 : 8;
        for (int band = 0; band < 7; ++band) {
            // Each band ends with the radius the next one begins with, so the wall is an unbroken
            // cone: 3.1 m at the ground, 1.77 m at 28 m, where the top part starts.
            const auto getRadius = [](int at) { return 3.1f - 0.19f * static_cast<float>(at); };
            const float low = 4.0f * static_cast<float>(band);
            const Vector2 wall[] = {{getRadius(band), low}, {getRadius(band + 1), low + 4}};
            levels[i].AddLathe({}, wall, sides, Chalk(band % 2 == 0 ? 0xC4301F : 0xF4F0E6));
        }
        // The gallery, the lamp room from 28.4 to 31 m and its cap. lighthouseLamp, at 29.7 m, is
        // the middle of that room and has to follow if these heights change.
        static constexpr Vector2 top[] = {{2.6f, 28},    {2.6f, 28.4f}, {1.5f, 28.4f}, {1.5f, 31},
                                          {1.9f, 31.1f}, {0.9f, 32.4f}, {0, 32.8f}};
        levels[i].AddLathe({}, top, sides, Paint(0x3C3F44));
        levels[i].AddBox({0, 1.6f, 5}, {8, 4, 6}, Chalk(0xF0ECDF));
        levels[i].AddBox({0, 3.8f, 5}, {8.8f, 0.4f, 6.8f}, Coat(Surface::RoofTile));
    }
    // The tower up to 12 m, and the house at its foot up to the top of its roof.
    return Finish(std::move(levels), {{{0, 6, 0}, {6, 12, 6}}, {{0, 2, 5}, {8, 4, 6}}});
}

// --- Land ---

Model BuildMarketStall(std::uint32_t seed) {
    static constexpr std::uint32_t cloths[] = {0xD8432C, 0x2F74B4, 0xE9A224, 0x3E8F54, 0xE6E0D2, 0x8A3F8E};
    static constexpr std::uint32_t goods[] = {0xD83C24, 0x86B23C, 0xEFA02C, 0x7A3C78, 0xE8D05C, 0x4F8C34};
    // Used for the goods alone; the cloth colours come straight from the seed. The multiplication
    // may wrap, which is harmless for an unsigned number.
    Random random(seed * 17u + 3u);
    const Color cloth = Chalk(cloths[seed % 6]), other = Chalk(seed % 2 == 0 ? 0xF2EEE0 : cloths[(seed + 3) % 6]);
    std::vector<MeshData> levels(2);
    constexpr float half = 1.55f;
    for (MeshData& mesh : levels) {
        for (const float x : {-half, half}) {
            mesh.AddBox({x, 1.05f, 0.75f}, {0.07f, 2.1f, 0.07f}, Coat(Surface::Wood));
            mesh.AddBox({x, 1.3f, -0.75f}, {0.07f, 2.6f, 0.07f}, Coat(Surface::Wood));
        }
        for (int strip = 0; strip < 6; ++strip) { // of the awning
            // Six strips of 0.583 m cover 3.5 m, so the awning stands out 0.2 m beyond the posts
            // on both sides.
            const float left = -half - 0.2f + 0.583f * static_cast<float>(strip), right = left + 0.583f;
            const Vector3 a{right, 2.05f, 1.25f}, b{right, 2.62f, -0.85f}, c{left, 2.62f, -0.85f},
                d{left, 2.05f, 1.25f};
            const Color coat = strip % 2 == 0 ? cloth : other;
            const Vector3 hang{0, -0.22f, 0.04f};
            mesh.AddQuad(a, b, c, d, coat);
            // The underside, darker as if in shade. Scaling must not alter the alpha that Coat
            // gave, so it is put back.
            mesh.AddQuad(d, c, b, a, (coat * 0.75f).WithAlpha(coat.a));
            mesh.AddQuad(a + hang, a, d, d + hang, coat);
        }
        mesh.AddBox({0, 0.42f, 0.1f}, {2 * half, 0.8f, 1.1f}, Coat(Surface::Wood));
    }
    // Ten heaps, their feet at 0.82 m, which is the top of the counter. They are left out of level
    // 1.
    for (int x = 0; x < 5; ++x) {
        for (int z = 0; z < 2; ++z) {
            static constexpr Vector2 heap[] = {{0.29f, 0}, {0.24f, 0.12f}, {0.1f, 0.24f}, {0, 0.26f}};
            const Vector3 place{-1.2f + 0.6f * static_cast<float>(x), 0.82f, -0.15f + 0.55f * static_cast<float>(z)};
            levels[0].AddLathe(place, heap, 7, Coat(Surface::Leaves, Color::FromHex(goods[random.Range(0, 6)]) * 1.2f));
        }
    }
    return Finish(std::move(levels), {{{0, 0.8f, 0.1f}, {2 * half, 1.6f, 1.4f}}});
}

// An iron girder crosses the road, with ten pillars and nine arches on either side of it, then
// banks of earth. Everything beyond the girder is built for side -1 and +1 by mirroring x.
Model BuildViaduct() {
    constexpr float opening = 15.5f; // metres from the road's middle to the first pillar
    constexpr float span = 15.0f, pillar = 2.6f, width = 5.0f, deck = 1.5f;
    constexpr int arches = 9;
    std::vector<MeshData> levels(2);
    std::vector<ColliderBox> boxes;
    const Color parapet = Coat(Surface::Brick, Color::FromHex(0xA88F74));
    const Color turf = Coat(Surface::Turf);
    for (std::size_t level = 0; level < 2; ++level) {
        MeshData& mesh = levels[level];
        const float under = viaductHeight - deck;
        // Its underside is at 9.5 m, level with that of the deck, and it rests 0.5 m on the first
        // pillar at each end.
        mesh.AddBox({0, viaductHeight - 0.85f, 0}, {2 * opening + 1, 1.3f, width}, Paint(0x7E3B30)); // of iron
        for (int i = -5; level == 0 && i <= 5; ++i) {
            for (const float z : {-1.0f, 1.0f}) {
                mesh.AddBox({2.8f * static_cast<float>(i), viaductHeight - 0.85f, z * width * 0.51f},
                            {0.2f, 1.3f, 0.12f}, Paint(0x6A3028));
            }
        }
        for (const float side : {-1.0f, 1.0f}) {
            for (int i = 0; i <= arches; ++i) {
                const float x = side * (opening + pillar * 0.5f + (span + pillar) * static_cast<float>(i));
                // Reaches 4 m below y = 0, so that the pillars still stand in the ground where it
                // falls away.
                mesh.AddBox({x, under * 0.5f - 2, 0}, {pillar, under + 4, width}, stone, 0, engine::BoxSides::around);
                if (level == 0) {
                    mesh.AddBox({x, under * 0.45f, 0}, {pillar + 0.5f, 0.5f, width + 0.5f}, parapet);
                    // Only while building level 0, or each pillar would get two colliders. Deck,
                    // arches and banks have none.
                    boxes.push_back({{x, under * 0.5f, 0}, {pillar, under, width}});
                }
                if (i == arches) {
                    continue;
                }
                const float middle = x + side * (span + pillar) * 0.5f;
                const int pieces = level == 0 ? 10 : 5;
                for (int k = 0; k < pieces; ++k) { // the wall above the arch, and its vault
                    const auto getAngle = [&](int at) {
                        return engine::pi * static_cast<float>(at) / static_cast<float>(pieces);
                    };
                    // A point on half an ellipse, 7.5 m to either side and 6 m high. It springs
                    // from 2.9 m and peaks at 8.9 m, 0.6 m below the deck. x grows with place on
                    // both sides of the road, so the quads below need no mirrored order.
                    const auto at = [&](int place) {
                        return Vector2{middle - std::cos(getAngle(place)) * span * 0.5f,
                                       under - 6.6f + std::sin(getAngle(place)) * 6.0f};
                    };
                    const Vector2 a = at(k), b = at(k + 1);
                    const float z = width * 0.5f;
                    mesh.AddQuad({b.x, b.y, z}, {b.x, under, z}, {a.x, under, z}, {a.x, a.y, z}, stone);
                    mesh.AddQuad({a.x, a.y, -z}, {a.x, under, -z}, {b.x, under, -z}, {b.x, b.y, -z}, stone);
                    mesh.AddQuad({a.x, a.y, -z}, {b.x, b.y, -z}, {b.x, b.y, z}, {a.x, a.y, z},
                                 (stone * 0.72f).WithAlpha(stone.a));
                }
            }
            // The outer face of the last pillar: 15.5 + 2.6 + 17.6 * 9 = 176.5 m. Deck and bank
            // meet here.
            const float end = opening + pillar + (span + pillar) * arches;
            const float middle = side * (opening + end) * 0.5f, length = end - opening;
            mesh.AddBox({middle, viaductHeight - deck * 0.5f, 0}, {length, deck, width}, stone);
            for (const float z : {-1.0f, 1.0f}) {
                mesh.AddBox({middle, viaductHeight + 0.35f, z * (width * 0.5f + 0.1f)}, {length, 0.9f, 0.35f}, parapet);
            }
            // A bank of earth leads on to the hills.
            const float low = 13.0f, last = viaductReach + 170;
            for (const float z : {-1.0f, 1.0f}) {
                const Vector3 a{side * end, viaductHeight - 0.3f, z * 2.5f},
                    b{side * last, viaductHeight - 0.3f, z * 2.5f};
                const Vector3 c{side * last, -3, z * (low + 3)}, d{side * end, -3, z * (low + 3)};
                // Mirroring in both x and z keeps the order of the corners, mirroring in just one
                // reverses it; hence the test on the product.
                if (side * z > 0) {
                    mesh.AddQuad(d, a, b, c, turf);
                } else {
                    mesh.AddQuad(c, b, a, d, turf);
                }
            }
            // The slopes leave the bank open between them; this strip, 5 m wide like their upper
            // edges are apart, closes it.
            mesh.AddBox({side * (end + last) * 0.5f, viaductHeight - 0.5f, 0}, {last - end, 0.5f, width},
                        Coat(Surface::Soil, Color::FromHex(0xB0A8A0)));
            const Vector3 foot{side * (end + 0.1f), -3, 0}; // of the wall that holds the bank
            mesh.AddBox({foot.x, 3.2f, 0}, {1.2f, 12.5f, 15}, stone);
        }
        for (const float z : {-0.8f, 0.8f}) { // rails
            mesh.AddBox({0, viaductHeight + 0.02f, z}, {2 * (viaductReach + 170), 0.14f, 0.08f}, Paint(0x6E6460));
        }
    }
    return Finish(std::move(levels), std::move(boxes));
}

// Stands on y = 0 with its wheels at z = 0.8 to either side, where the viaduct has its rails. An
// engine has glass at both ends instead of windows along its sides, so it looks the same in either
// direction.
Model BuildCarriage(bool isEngine) {
    const Color body = Paint(isEngine ? 0xC8402C : 0x27508F), band = Paint(isEngine ? 0xF0E4C8 : 0x8FC0E0);
    const Color glass = Coat(Surface::Glass, Color::FromHex(0x30383C));
    std::vector<MeshData> levels(2);
    for (std::size_t level = 0; level < 2; ++level) {
        MeshData& mesh = levels[level];
        // The body is 20.1 m long, which leaves a gap of 0.9 m between carriages set
        // carriageLength apart.
        const float length = carriageLength - 0.9f;
        mesh.AddBevelledBox({0, 2.3f, 0}, {length, 2.9f, 3.0f}, 0.28f, body);
        mesh.AddBox({0, 0.75f, 0}, {length - 1, 0.5f, 2.4f}, Paint(0x2C2A2A));
        mesh.AddBox({0, 3.78f, 0}, {length - 0.6f, 0.16f, 2.5f}, Paint(0xB8B8B4));
        for (const float z : {-1.0f, 1.0f}) {
            mesh.AddBox({0, 2.55f, z * 1.49f}, {length - 0.7f, 0.95f, 0.06f}, band);
            for (int i = 0; level == 0 && !isEngine && i < 11; ++i) {
                // Eleven windows from -8.2 to 8.2 m, centred on the body. The glass stands 3 cm
                // out from the band, and the band 2 cm out from the body, so no two faces share a
                // plane.
                mesh.AddBox({-8.2f + 1.64f * static_cast<float>(i), 2.6f, z * 1.52f}, {1.0f, 0.7f, 0.06f}, glass);
            }
            for (const float x : {-7.5f, -5.5f, 5.5f, 7.5f}) {
                mesh.AddBox({x, 0.45f, z * 0.8f}, {0.85f, 0.85f, 0.12f}, Paint(0x3A3634));
            }
        }
        if (isEngine) {
            for (const float x : {-1.0f, 1.0f}) {
                mesh.AddBox({x * (length * 0.5f + 0.01f), 2.95f, 0}, {0.06f, 0.8f, 2.2f}, glass);
            }
        }
    }
    return Finish(std::move(levels));
}

} // namespace world
