// What belongs to wide rivers and lagoons: boats on which people live, nets on the bank, a bridge of steel.

#include "game/world/builders/Landmarks.h"
#include "game/world/builders/waysides/WaysideParts.h"

#include <array>
#include <cmath>

namespace world {

using engine::Color;
using engine::MeshData;
using engine::Vector3;

namespace {

struct Rib {
    float along, width, low, high; // metres
};

// A skin over ribs, from the left edge over the top to the right one, seen from outside.
void AddRoof(MeshData& mesh, std::span<const Rib> ribs, int pieces, Color coat) {
    const auto at = [pieces](const Rib& rib, int piece) {
        const float angle = engine::pi * static_cast<float>(piece) / static_cast<float>(pieces);
        return Vector3{-std::cos(angle) * rib.width, rib.low + std::sin(angle) * (rib.high - rib.low), rib.along};
    };
    const Color inside = (coat * 0.6f).WithAlpha(coat.a);
    for (std::size_t i = 0; i + 1 < ribs.size(); ++i) {
        for (int piece = 0; piece < pieces; ++piece) {
            const Vector3 a = at(ribs[i], piece), b = at(ribs[i], piece + 1), c = at(ribs[i + 1], piece + 1),
                          d = at(ribs[i + 1], piece);
            mesh.AddQuad(a, d, c, b, coat);
            mesh.AddQuad(b, c, d, a, inside);
        }
    }
}

} // namespace

Model BuildHouseboat() {
    static constexpr Rib hull[] = {{-12, 0.2f, 0.8f, 2.6f},   {-9.5f, 1.5f, -0.1f, 1.5f}, {-5, 2.2f, -0.4f, 1.1f},
                                   {4, 2.3f, -0.4f, 1.1f},    {8.5f, 1.7f, -0.1f, 1.4f},  {11.5f, 0.6f, 0.6f, 2.4f},
                                   {12.6f, 0.08f, 1.8f, 3.6f}};
    static constexpr Rib roof[] = {{-8.8f, 2.0f, 1.9f, 3.6f}, {-7.4f, 2.4f, 1.5f, 4.3f}, {-1.0f, 2.5f, 1.5f, 4.6f},
                                   {0.4f, 2.5f, 1.5f, 4.2f},  {5.8f, 2.3f, 1.6f, 4.3f},  {7.4f, 1.9f, 2.2f, 3.7f}};
    const Color tar = Paint(0x5A4030, Surface::Wood), mat = Paint(0xC09858, Surface::Turf);
    const Color rail = Paint(0xB8804C, Surface::Wood), dark = Paint(0x3A2A20, Surface::Wood);
    Mason mason;
    for (const Detail detail : {Detail::Near, Detail::Middle, Detail::Far}) {
        MeshData& mesh = mason.GetLevel(detail);
        for (std::size_t i = 0; i + 1 < std::size(hull); ++i) {
            const Rib &a = hull[i], &b = hull[i + 1];
            for (const float side : {-1.0f, 1.0f}) {
                const Vector3 lowA{side * a.width * 0.6f, a.low, a.along}, highA{side * a.width, a.high, a.along};
                const Vector3 lowB{side * b.width * 0.6f, b.low, b.along}, highB{side * b.width, b.high, b.along};
                if (side > 0) {
                    mesh.AddQuad(lowA, highA, highB, lowB, tar);
                } else {
                    mesh.AddQuad(lowB, highB, highA, lowA, tar);
                }
            }
            mesh.AddQuad({-a.width, a.high - 0.3f, a.along}, {-b.width, b.high - 0.3f, b.along},
                         {b.width, b.high - 0.3f, b.along}, {a.width, a.high - 0.3f, a.along}, rail);
        }
        AddRoof(mesh, roof, detail == Detail::Far ? 4 : 8, mat);
    }
    for (const float side : {-2.28f, 2.28f}) { // windows, and posts of the verandah
        for (int i = 0; i < 4; ++i) {
            mason.AddBox({side, 2.2f, -6.2f + 1.7f * static_cast<float>(i)}, {0.3f, 0.75f, 0.95f}, dark, Detail::Far);
        }
        for (const float along : {1.2f, 3.6f, 6.0f}) {
            mason.AddBox({side * 0.92f, 1.9f, along}, {0.1f, 1.8f, 0.1f}, rail);
        }
        mason.AddBox({side * 0.94f, 1.75f, 3.6f}, {0.08f, 0.1f, 5.0f}, rail);
    }
    mason.AddBox({0, 1.3f, 3.4f}, {1.6f, 0.5f, 1.0f}, Paint(0xC84A3A, Surface::Plaster)); // seats
    mason.AddCollider({0, 1.5f, 0}, {4.6f, 4, 22});
    return mason.Finish();
}

// On a platform of bamboo, over the water towards +z; y = 0 is its waterline.
static Model BuildLiftNet() {
    const Color bamboo = Paint(0xB89868, Surface::Wood), net = Paint(0xA8C4BC, Surface::Jali);
    Mason mason;
    for (const float x : {-2.2f, 2.2f}) {
        for (const float z : {-9.0f, -5.0f, -1.0f}) {
            AddRod(mason, {x, -4, z}, {x, 2.1f, z}, 0.1f, bamboo, Detail::Far);
        }
    }
    mason.AddBox({0, 1.5f, -5}, {5, 0.14f, 9}, bamboo, Detail::Far);
    const Vector3 foot[] = {{-2.0f, 1.5f, -0.8f}, {2.0f, 1.5f, -0.8f}}, head{0, 11.5f, 5.5f};
    for (const Vector3& side : foot) { // a frame that tips over the water, with stones as its counterweight
        AddRod(mason, side, head, 0.13f, bamboo, Detail::Far);
        AddRod(mason, side, {0, 7.5f, -8.0f}, 0.1f, bamboo, Detail::Far);
    }
    AddRod(mason, head, {0, 7.5f, -8.0f}, 0.05f, bamboo);
    for (int i = 0; i < 4; ++i) {
        const float up = 5.6f - 0.9f * static_cast<float>(i);
        AddRod(mason, {0, 7.5f, -8.0f}, {0, up, -8.0f}, 0.03f, bamboo, Detail::Near);
        mason.AddBox({0, up, -8}, {0.5f, 0.42f, 0.42f}, Paint(0x8A8478, Surface::Concrete));
    }
    constexpr float half = 5.2f;
    const Vector3 middle{0, 5.6f, 6.2f}, sag{0, 3.2f, 6.2f};
    const std::array corners{middle + Vector3{half, 0, half}, middle + Vector3{half, 0, -half},
                             middle + Vector3{-half, 0, -half}, middle + Vector3{-half, 0, half}};
    for (std::size_t i = 0; i < corners.size(); ++i) {
        AddRod(mason, head, corners[i], 0.07f, bamboo, Detail::Far);
        mason.AddSheet({corners[i], sag, sag, corners[(i + 1) % corners.size()]}, net, Detail::Far);
    }
    mason.AddCollider({0, 1, -5}, {5, 2, 9});
    return mason.Finish();
}

// Ghats reach their water there.
static constexpr Vector3 waterline{0, -5.1f, 20.5f};

Model BuildFishersBank() {
    const Color bamboo = Paint(0xB89868, Surface::Wood), straw = Paint(0xB89A60, Surface::Turf);
    Mason mason;
    const Model net = BuildLiftNet();
    for (const float x : {-15.0f, 0.5f, 16.0f}) {
        AddModel(mason, net, waterline + Vector3{x, 0, 0.06f * x}, 0.4f * x);
    }
    for (const float x : {-14.0f, 12.0f}) { // sheds in which they sell
        for (const float side : {-2.6f, 2.6f}) {
            for (const float z : {-1.5f, 1.5f}) {
                AddRod(mason, {x + side, -1.5f, z}, {x + side, 2.4f, z}, 0.09f, bamboo, Detail::Far);
            }
        }
        mason.AddSheet({{x + 3.6f, 2.0f, 2.4f}, {x + 3.2f, 3.9f, 0}, {x - 3.2f, 3.9f, 0}, {x - 3.6f, 2.0f, 2.4f}},
                       straw, Detail::Far);
        mason.AddSheet({{x - 3.6f, 2.0f, -2.4f}, {x - 3.2f, 3.9f, 0}, {x + 3.2f, 3.9f, 0}, {x + 3.6f, 2.0f, -2.4f}},
                       straw, Detail::Far);
        mason.AddBox({x, 0.5f, 0.6f}, {4.2f, 1.0f, 1.0f}, bamboo);
        mason.AddBox({x, 1.04f, 0.6f}, {3.8f, 0.12f, 0.8f}, Paint(0xB8C4CC, Surface::Metal)); // fish
    }
    for (int i = 0; i < 5; ++i) { // nets that dry
        const float x = -6.0f + 2.6f * static_cast<float>(i);
        AddRod(mason, {x, -1, -2.5f}, {x, 2.2f, -2.5f}, 0.05f, bamboo);
        if (i > 0) {
            mason.AddSheet({{x, 0.7f, -2.5f}, {x, 2.1f, -2.5f}, {x - 2.6f, 2.1f, -2.5f}, {x - 2.6f, 0.5f, -2.5f}},
                           Paint(i % 2 ? 0x7AA8A0 : 0x9AA8C0, Surface::Jali));
        }
    }
    mason.AddCollider({-14, 1, 0}, {6, 4, 4});
    mason.AddCollider({12, 1, 0}, {6, 4, 4});
    return mason.Finish();
}

Model BuildQuay() {
    const Color brick = Paint(0xE8E0D8, Surface::Brick), stone = Paint(0xC8BCA8, Surface::Concrete);
    const Color white = Paint(0xF0E8DA, Surface::Plaster), dark = Paint(0x3E322C, Surface::Plaster);
    Mason mason;
    mason.AddBox({0, -3.2f, 9.5f}, {46, 6.7f, 19}, stone, Detail::Far, engine::BoxSides::standing);
    for (int i = 0; i < 8; ++i) { // fenders and bollards at its edge
        const float x = -21 + 6.0f * static_cast<float>(i);
        mason.AddBox({x, -2.4f, 19.1f}, {0.4f, 5.0f, 0.3f}, Paint(0x5A4434, Surface::Wood));
        mason.AddBox({x, 0.5f, 18.2f}, {0.4f, 0.7f, 0.4f}, Paint(0x3A3A3C, Surface::Metal));
    }
    for (const float x : {-14.0f, 10.0f}) { // stores with stepped gables to the river
        const float width = x < 0 ? 15.0f : 21.0f;
        mason.AddBox({x, 3.2f, 4.0f}, {width, 6.4f, 9}, brick, Detail::Far, engine::BoxSides::standing);
        mason.AddBox({x, 6.5f, 4.0f}, {width + 0.6f, 0.4f, 9.6f}, white, Detail::Far);
        const int bays = static_cast<int>(width / 3.4f);
        for (int bay = 0; bay < bays; ++bay) {
            const float at = x + 3.4f * (static_cast<float>(bay) - 0.5f * static_cast<float>(bays - 1));
            for (const float side : {-0.56f, 8.56f}) {
                mason.AddBox({at, 1.7f, side}, {2.0f, 2.8f, 0.1f}, dark, Detail::Far);
                mason.AddBox({at, 4.8f, side}, {1.4f, 1.3f, 0.1f}, Paint(0x2F6A4A, Surface::Wood), Detail::Far);
            }
        }
        const Vector3 ridge{x, 9.4f, 4.0f};
        const float half = width * 0.5f + 0.3f;
        mason.AddSheet(
            {{x + half, 6.7f, 9.0f}, ridge + Vector3{half, 0, 0}, ridge - Vector3{half, 0, 0}, {x - half, 6.7f, 9.0f}},
            Paint(0xA86A58, Surface::Sheet), Detail::Far);
        mason.AddSheet({{x - half, 6.7f, -1.0f},
                        ridge - Vector3{half, 0, 0},
                        ridge + Vector3{half, 0, 0},
                        {x + half, 6.7f, -1.0f}},
                       Paint(0xA86A58, Surface::Sheet), Detail::Far);
    }
    for (int i = 0; i < 9; ++i) { // bales that wait for a barge
        mason.AddBox({-6 + 1.7f * static_cast<float>(i % 5), i < 5 ? 0.75f : 1.85f, 14.0f}, {1.5f, 1.1f, 1.8f},
                     Paint(0xD0B078, Surface::Turf));
    }
    AddRod(mason, {18, 0, 15}, {18, 9, 15}, 0.3f, Paint(0xD0A030, Surface::Metal), Detail::Far); // a crane
    AddRod(mason, {18, 8, 15}, {14, 11, 23}, 0.2f, Paint(0xD0A030, Surface::Metal), Detail::Far);
    AddRod(mason, {14, 11, 23}, {14, 2, 23}, 0.04f, Paint(0x3A3A3C, Surface::Metal));
    mason.AddCollider({0, 2, 4}, {44, 8, 9});
    return mason.Finish();
}

Model BuildSteelBridge() {
    constexpr int panels = 22;
    constexpr float half = steelBridgeLength * 0.5f, panel = steelBridgeLength / panels, deck = 9.0f, aside = 4.6f;
    constexpr float tower = 5 * panel; // from the middle
    const Color steelGray = Paint(0x8E9CA4, Surface::Metal), stone = Paint(0xC9B79C, Surface::Brick);
    // The trusses stand highest over both towers, and are low in the middle and at the banks.
    const auto getHeight = [](float along) {
        const float away = std::fabs(std::fabs(along) - tower) / tower;
        return 7.0f + 19.0f * std::pow(1 - std::min(away, 1.0f), 1.5f);
    };
    Mason mason;
    const auto addBar = [&](Vector3 from, Vector3 to, float radius, Detail last = Detail::Far) {
        AddRod(mason, from, to, radius, steelGray, last);
    };
    for (int i = 0; i < panels; ++i) {
        const float from = panel * static_cast<float>(i) - half, to = from + panel;
        const float low = getHeight(from), high = getHeight(to);
        for (const float side : {-aside, aside}) {
            addBar({side, deck + low, from}, {side, deck + high, to}, 0.42f);
            const bool rises = (i % 2 == 0);
            addBar({side, deck + (rises ? 0 : low), from}, {side, deck + (rises ? high : 0), to}, 0.26f);
            addBar({side, deck, to}, {side, deck + high, to}, 0.22f, Detail::Middle);
        }
        addBar({-aside, deck + high, to}, {aside, deck + high, to}, 0.2f, Detail::Middle);
    }
    mason.AddBox({0, deck - 0.4f, 0}, {2 * aside + 1.2f, 1.1f, steelBridgeLength + 20}, steelGray, Detail::Far);
    for (const float side : {-0.8f, 0.8f}) { // rails
        mason.AddBox({side, deck + 0.25f, 0}, {0.1f, 0.16f, steelBridgeLength + 20}, Paint(0x6E6460, Surface::Metal));
    }
    for (const float along : {-half - 4, -tower, tower, half + 4}) {
        mason.AddBox({0, deck * 0.5f - 4, along}, {2 * aside + 3, deck + 7, 5.5f}, stone, Detail::Far);
    }
    return mason.Finish();
}

} // namespace world
