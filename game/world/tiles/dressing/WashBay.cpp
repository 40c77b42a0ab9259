#include "game/world/tiles/dressing/WashBay.h"

#include "engine/maths/Maths.h"
#include "game/world/builders/HouseParts.h"
#include "game/world/builders/PropParts.h"

#include <array>
#include <cmath>

namespace world {

using engine::Color;
using engine::Vector2;
using engine::Vector3;
using washBay::post;

static Color Paint(std::uint32_t color) { return Coat(Surface::Metal, Color::FromHex(color)); }

static const Color blue = Paint(0x1F6FB2);
static const Color white = Paint(0xF2F4F2);
static const Color yellow = Paint(0xF2C230);
static const Color dark = Paint(0x24272B);

// Without colliders: from behind his bus nobody sees their ends, and whoever has stood a little aside at the pump would
// run into one.
Model BuildWashRails() {
    constexpr float length = 2 * washBay::reach + 2.2f;
    Mason mason;
    for (const float side : {-1.0f, 1.0f}) {
        mason.AddBox({side * post, 0.12f, 0}, {0.34f, 0.24f, length}, concrete, Detail::Far,
                     engine::BoxSides::standing);
        mason.AddBox({side * post, 0.26f, 0}, {0.09f, 0.05f, length}, steel);
        for (const float end : {-0.5f, 0.5f}) { // the gantry stops there
            mason.AddBox({side * post, 0.36f, end * length}, {0.34f, 0.5f, 0.2f}, yellow, Detail::Far);
        }
    }
    mason.AddBox({0, 0.008f, 0}, {0.5f, 0.016f, length - 2}, dark, Detail::Middle, engine::BoxSides::top);
    for (float z = -length * 0.5f + 1.2f; z < length * 0.5f - 1; z += 0.3f) {
        mason.AddBox({0, 0.02f, z}, {0.5f, 0.02f, 0.05f}, steel, Detail::Near, engine::BoxSides::top);
    }
    return mason.Finish();
}

Model BuildWashHut() {
    constexpr float width = 3.4f, depth = 1.7f, height = 2.5f;
    static constexpr std::array<Vector2, 7> barrel{
        {{0.27f, 0}, {0.29f, 0.05f}, {0.29f, 0.8f}, {0.25f, 0.86f}, {0.08f, 0.88f}, {0.08f, 0.94f}, {0, 0.94f}}};
    Mason mason;
    mason.AddBox({0, height * 0.5f, 0}, {width, height, depth}, white, Detail::Far, engine::BoxSides::around);
    mason.AddBox({0, height + 0.06f, 0}, {width + 0.3f, 0.12f, depth + 0.3f}, blue, Detail::Far);
    mason.AddBox({0, 0.5f, 0}, {width + 0.02f, 0.3f, depth + 0.02f}, blue, Detail::Far, engine::BoxSides::around);
    for (const float side : {-1.0f, 1.0f}) { // doors with slits on both long sides
        for (const float x : {-0.85f, 0.85f}) {
            mason.AddBox({x, 1.2f, side * depth * 0.5f}, {1.4f, 2.1f, 0.04f}, Paint(0xDDE3E4), Detail::Middle);
            for (int slit = 0; slit < 5; ++slit) {
                mason.AddBox({x, 1.5f + 0.1f * static_cast<float>(slit), side * (depth * 0.5f + 0.02f)},
                             {0.8f, 0.04f, 0.02f}, dark, Detail::Near);
            }
        }
    }
    for (const float x : {-0.7f, 0.0f, 0.7f}) {
        mason.AddLathe({x + width * 0.5f + 1.3f, 0, 0}, barrel, x == 0 ? yellow : blue);
    }
    for (const float z : {-0.3f, 0.3f}) { // pipes to the gantry
        AddRod(mason, {-width * 0.5f - 0.15f, 0.1f, z}, {-width * 0.5f - 0.15f, 2.3f, z}, 0.05f, steel);
        AddRod(mason, {-width * 0.5f - 0.15f, 2.3f, z}, {-width * 0.5f + 0.1f, 2.3f, z}, 0.05f, steel);
    }
    mason.AddCollider({0, height * 0.5f, 0}, {width, height, depth});
    mason.AddCollider({width * 0.5f + 1.3f, 0.45f, 0}, {2.0f, 0.9f, 0.6f});
    return mason.Finish();
}

Model BuildWashGantry() {
    constexpr float beam = 5.35f; // height of its middle
    constexpr float depth = 1.7f;
    Mason mason;
    for (const float side : {-1.0f, 1.0f}) {
        const float x = side * post;
        mason.AddBox({x, 0.55f, 0}, {0.46f, 0.55f, depth}, blue, Detail::Far, engine::BoxSides::all);
        for (const float z : {-0.62f, 0.62f}) {
            mason.AddBox({x, 2.9f, z}, {0.34f, 4.3f, 0.28f}, blue, Detail::Far, engine::BoxSides::around);
            mason.AddLathe({x, 0.26f, z}, std::array<Vector2, 3>{{{0.12f, 0}, {0.12f, 0.14f}, {0, 0.14f}}}, dark,
                           Detail::Near);
        }
        mason.AddBox({x + side * 0.14f, 2.3f, 0}, {0.06f, 2.6f, 1.0f}, white, Detail::Far);
        for (int stripe = 0; stripe < 4; ++stripe) { // what warns drivers
            mason.AddBox({x, 0.95f + 0.26f * static_cast<float>(stripe), 0}, {0.36f, 0.13f, depth - 0.15f}, yellow,
                         Detail::Near, engine::BoxSides::front | engine::BoxSides::back);
        }
        const float pipe = side * (post - 0.26f);
        AddRod(mason, {pipe, 0.5f, -0.62f}, {pipe, 4.8f, -0.62f}, 0.035f, steel);
        for (float y = 0.7f; y < 3.8f; y += 0.45f) { // nozzles
            mason.AddBox({pipe - side * 0.05f, y, -0.62f}, {0.08f, 0.05f, 0.05f}, dark, Detail::Near);
        }
        mason.AddCollider({x, 2.6f, 0}, {0.46f, 5.2f, depth});
    }
    const float width = 2 * post + 0.46f;
    mason.AddBox({0, beam, 0}, {width, 0.6f, depth}, blue, Detail::Far);
    mason.AddBox({0, beam + 0.34f, 0}, {width + 0.12f, 0.08f, depth + 0.12f}, white, Detail::Far);
    mason.AddBox({0, beam - 0.26f, 0}, {width + 0.02f, 0.07f, depth + 0.02f}, yellow, Detail::Far);
    for (const float side : {-1.0f, 1.0f}) {
        mason.AddBox({0, washBay::name, side * (washBay::face - 0.06f)}, {2.5f, 1.1f, 0.1f}, white, Detail::Far);
    }
    AddRod(mason, {-1.9f, beam - 0.42f, -0.72f}, {1.9f, beam - 0.42f, -0.72f}, 0.035f, steel);
    for (const float z : {-1.0f, 1.0f}) { // lamps that show the work
        mason.AddBox({0, beam - 0.32f, z * 0.6f}, {1.6f, 0.04f, 0.12f}, Coat(Surface::Lamplight));
    }
    return mason.Finish();
}

Model BuildWashCarriage() {
    constexpr float reach = post - 0.28f;
    Mason mason;
    mason.AddBox({0, 0.66f, 0}, {2 * reach, 0.14f, 0.18f}, white, Detail::Far);
    for (const float side : {-1.0f, 1.0f}) {
        mason.AddBox({side * (reach - 0.05f), 0.3f, 0}, {0.1f, 0.86f, 0.24f}, white, Detail::Far);
        mason.AddBox({side * (reach - 0.16f), 0, 0}, {0.2f, 0.2f, 0.2f}, dark);
    }
    return mason.Finish();
}

// Tufts in rows that wind round the shaft, so that one sees it turn.
Model BuildWashBrush(float length) {
    constexpr int rows = 14, pieces = 6;
    constexpr float twist = 1.2f; // radians from end to end
    const std::array tufts{Coat(Surface::Plaster, Color::FromHex(0x1B62A8)),
                           Coat(Surface::Plaster, Color::FromHex(0x2F8FD6)),
                           Coat(Surface::Plaster, Color::FromHex(0xE8F1F5))};
    const float half = length * 0.5f;
    Mason mason;
    const auto at = [&](int row, float share, float radius) {
        const float angle = 2 * engine::pi * static_cast<float>(row) / rows + twist * share;
        return Vector3{radius * std::cos(angle), radius * std::sin(angle), engine::Lerp(-half, half, share)};
    };
    for (int row = 0; row < rows; ++row) {
        const Color tuft = tufts.at(row % 7 == 0 ? 2 : static_cast<std::size_t>(row % 2));
        const float radius = washBay::brush * (row % 2 == 0 ? 1.0f : 0.93f);
        for (int piece = 0; piece < pieces; ++piece) {
            const float from = static_cast<float>(piece) / pieces, to = static_cast<float>(piece + 1) / pieces;
            mason.AddSheet({at(row, from, 0.05f), at(row, from, radius), at(row, to, radius), at(row, to, 0.05f)}, tuft,
                           Detail::Far);
        }
    }
    // Between them it is too dense to look through.
    engine::MeshData core;
    const std::array path{Vector3{0, 0, -half}, Vector3{0, 0, half}};
    const float thick[] = {washBay::brush * 0.72f};
    core.AddTube(path, thick, 10, tufts[0]);
    for (const Detail detail : {Detail::Near, Detail::Middle, Detail::Far}) {
        mason.GetLevel(detail).Append(core, engine::Matrix4x4::Identity());
    }
    return mason.Finish();
}

} // namespace world
