#include "game/world/tiles/dressing/FuelStation.h"

#include "engine/maths/Maths.h"
#include "game/world/builders/HouseParts.h"
#include "game/world/builders/PropParts.h"
#include "game/world/tiles/dressing/PlaceBuilder.h"

#include <array>

namespace world {

using engine::Color;
using engine::MeshData;
using engine::Vector2;
using engine::Vector3;

static const Color white = Coat(Surface::Plaster, Color::FromHex(0xF1F0EA));
static const Color panel = Coat(Surface::Metal, Color::FromHex(0xF4F4F0));
static const Color dark = Coat(Surface::Metal, Color::FromHex(0x24272B));

const BrandColors& GetColors(StationBrand brand) {
    static constexpr BrandColors colors[] = {{0xF08A1C, 0xC62F2B, 0xD9771A, 0xFFF6E0},
                                             {0x2C6FC0, 0x16356E, 0x245CA2, 0xFFD24A},
                                             {0x2E9A58, 0xE8C02C, 0x257F48, 0xF6FBEA}};
    static_assert(std::size(colors) == engine::memberCount<StationBrand>);
    return colors[static_cast<std::size_t>(brand)];
}

namespace {

Color GetGround(StationBrand brand) { return Coat(Surface::Metal, Color::FromHex(GetColors(brand).ground)); }

Color GetEdge(StationBrand brand) { return Coat(Surface::Metal, Color::FromHex(GetColors(brand).edge)); }

} // namespace

// --- The roof ---

Model BuildStationRoof(StationBrand brand, float length) {
    const Color ground = GetGround(brand), edge = GetEdge(brand);
    constexpr float clear = 6.0f; // metres below it: the view from behind a bus drives along there, too
    constexpr float fascia = 1.0f;
    constexpr float front = 5.6f, back = -6.4f;
    constexpr float depth = front - back, middle = (front + back) * 0.5f;
    Mason mason;
    mason.AddBox({0, clear + 0.5f, middle}, {length - 0.3f, 0.8f, depth - 0.3f}, panel, Detail::Far);
    const auto addBand = [&](float bottom, float height, float out, Color coat) {
        const float y = clear + bottom + height * 0.5f;
        for (const float z : {front + out, back - out}) {
            mason.AddBox({0, y, z}, {length + 2 * out, height, 0.12f}, coat, Detail::Far);
        }
        for (const float side : {-1.0f, 1.0f}) {
            mason.AddBox({side * (length * 0.5f + out), y, middle}, {0.12f, height, depth + 2 * out}, coat,
                         Detail::Far);
        }
    };
    addBand(0, fascia, 0, panel);
    addBand(0.02f, 0.16f, 0.03f, edge);
    addBand(0.22f, 0.1f, 0.03f, ground);
    const int columns = engine::RoundToInt(length / 7);
    for (int i = 0; i < columns; ++i) {
        const float x = (static_cast<float>(i) - static_cast<float>(columns - 1) * 0.5f) * 7;
        mason.AddBox({x, clear * 0.5f, 0}, {0.42f, clear, 0.42f}, white, Detail::Far, engine::BoxSides::around);
        mason.AddBox({x, 0.55f, 0}, {0.48f, 1.1f, 0.48f}, ground, Detail::Middle, engine::BoxSides::standing);
        mason.AddBox({x, 1.16f, 0}, {0.5f, 0.1f, 0.5f}, edge, Detail::Near);
        mason.AddCollider({x, clear * 0.5f, 0}, {0.48f, clear, 0.48f});
    }
    for (float x = -length * 0.5f + 2.4f; x < length * 0.5f - 1; x += 4.2f) {
        for (const float z : {3.4f, -4.6f}) { // over both lanes
            mason.AddBox({x, clear + 0.08f, z}, {1.0f, 0.06f, 1.0f}, dark, Detail::Near);
            mason.AddBox({x, clear + 0.05f, z}, {0.84f, 0.04f, 0.84f}, Coat(Surface::Lamplight));
        }
    }
    return mason.Finish();
}

// --- The pump ---

MeshData BuildFuelHose(Vector3 outlet, Vector3 nozzle) {
    constexpr int pieces = 16;
    constexpr float length = 3.4f; // metres
    constexpr float lowest = 0.06f;
    const Color rubber = Coat(Surface::Metal, Color::FromHex(0x1C1D20));
    const Color grip = Coat(Surface::Metal, Color::FromHex(0x2E8A4A));
    const float slack = std::max(length - Distance(outlet, nozzle), 0.2f) * 0.36f;
    std::array<Vector3, pieces + 1> path;
    for (int i = 0; i <= pieces; ++i) {
        const float share = static_cast<float>(i) / pieces;
        Vector3& place = path[static_cast<std::size_t>(i)];
        place = Lerp(outlet, nozzle, share) - Vector3{0.0f, slack * 4.0f * share * (1.0f - share), 0.0f};
        place.y = std::max(place.y, lowest);
    }
    const Vector3 way = (nozzle - path[pieces - 3]).Normalized();
    const std::array handle{nozzle - way * 0.1f, nozzle + way * 0.12f};
    const std::array spout{nozzle + way * 0.12f, nozzle + way * 0.26f};
    const float thin[] = {0.02f}, thick[] = {0.045f};
    MeshData mesh;
    mesh.AddTube(path, thin, 6, rubber);
    mesh.AddTube(handle, thick, 6, grip);
    mesh.AddTube(spout, thin, 6, rubber);
    LaySurfaces(mesh);
    return mesh;
}

Model BuildPump(StationBrand brand, bool hasHoses) {
    const Color edge = GetEdge(brand), door = Coat(Surface::Metal, Color::FromHex(GetColors(brand).door));
    Mason mason;
    mason.AddBox({0, 0.07f, 0}, {1.5f, 0.14f, 0.95f}, concrete, Detail::Middle, engine::BoxSides::standing);
    mason.AddBox({0, 0.64f, 0}, {0.94f, 1.0f, 0.52f}, GetGround(brand), Detail::Far, engine::BoxSides::around);
    mason.AddBox({0, 1.17f, 0}, {0.98f, 0.06f, 0.56f}, edge);
    mason.AddBox({0, 1.5f, 0}, {0.94f, 0.6f, 0.5f}, panel, Detail::Far);
    mason.AddBox({0, 1.92f, 0}, {1.06f, 0.24f, 0.36f}, edge, Detail::Far);
    mason.AddBox({0, 1.92f, 0}, {1.08f, 0.06f, 0.38f}, panel, Detail::Near);
    for (const float side : {-1.0f, 1.0f}) { // doors, holsters and what keeps vehicles away
        mason.AddBox({0, 0.62f, side * 0.265f}, {0.74f, 0.76f, 0.02f}, door, Detail::Near);
        mason.AddBox({side * -0.3f, 1.0f, side * 0.3f}, {0.14f, 0.24f, 0.1f}, dark, Detail::Near);
        mason.AddBox({side * 0.3f, 1.84f, side * 0.2f}, {0.07f, 0.07f, 0.1f}, dark, Detail::Near);
        AddRod(mason, {side * 1.05f, 0, -0.3f}, {side * 1.05f, 0.75f, -0.3f}, 0.05f,
               Coat(Surface::Metal, Color::FromHex(0xF2C230)));
        AddRod(mason, {side * 1.05f, 0, 0.3f}, {side * 1.05f, 0.75f, 0.3f}, 0.05f,
               Coat(Surface::Metal, Color::FromHex(0xF2C230)));
        AddRod(mason, {side * 1.05f, 0.75f, -0.34f}, {side * 1.05f, 0.75f, 0.34f}, 0.05f,
               Coat(Surface::Metal, Color::FromHex(0xF2C230)));
    }
    mason.AddCollider({0, 1.0f, 0}, {1.5f, 2.0f, 0.6f});
    if (hasHoses) {
        const MeshData hose = BuildFuelHose(hoseOutlet, nozzleHolster);
        for (const float turn : {0.0f, 180.0f}) {
            mason.GetLevel(Detail::Near)
                .Append(hose, engine::Matrix4x4::Trs({}, engine::Quaternion::Euler(0, turn, 0), Vector3::One()));
        }
    }
    return mason.Finish();
}

// --- What stands around ---

Model BuildPriceMast(StationBrand brand) {
    const Color ground = GetGround(brand), edge = GetEdge(brand);
    Mason mason;
    for (const float side : {-1.05f, 1.05f}) {
        mason.AddBox({side, 3.1f, 0}, {0.2f, 6.2f, 0.2f}, panel, Detail::Far, engine::BoxSides::around);
    }
    mason.AddBox({0, 4.5f, 0}, {2.3f, 3.5f, 0.26f}, ground, Detail::Far);
    mason.AddBox({0, 2.8f, 0}, {2.4f, 0.14f, 0.32f}, edge);
    mason.AddBox({0, 6.28f, 0}, {2.4f, 0.12f, 0.32f}, edge);
    mason.AddBox({0, 0.15f, 0}, {2.9f, 0.3f, 0.7f}, concrete, Detail::Middle, engine::BoxSides::standing);
    mason.AddCollider({0, 3.1f, 0}, {2.4f, 6.2f, 0.3f});
    return mason.Finish();
}

Model BuildServiceMast() {
    Mason mason;
    for (const float side : {-0.75f, 0.75f}) { // on an island 2.4 m wide
        mason.AddBox({side, 0.5f * serviceBoard, 0}, {0.2f, serviceBoard, 0.2f}, panel, Detail::Far,
                     engine::BoxSides::around);
    }
    mason.AddBox({0, serviceBoard, 0}, {serviceBoardWidth + 0.1f, 0.44f * serviceBoardWidth, 0.26f}, panel,
                 Detail::Far);
    mason.AddBox({0, 0.15f, 0}, {2.0f, 0.3f, 0.7f}, concrete, Detail::Middle, engine::BoxSides::standing);
    mason.AddCollider({0, 0.5f * serviceBoard, 0}, {1.7f, serviceBoard, 0.3f});
    return mason.Finish();
}

Model BuildStationShop(StationBrand brand, float width, float depth) {
    constexpr float height = 3.5f;
    Mason mason;
    auto walls = MakeWalls(width, depth, 0, height, white, white);
    const float bay = width / 4;
    const std::array<Opening, 4> front = {{
        {.left = 0.35f, .bottom = 0.5f, .width = bay - 0.6f, .height = 2.2f, .panel = Surface::SlidingWindow},
        {.left = bay + 0.3f, .bottom = 0.1f, .width = bay - 0.5f, .height = 2.6f, .panel = Surface::Grocery},
        {.left = 2 * bay + 0.3f, .bottom = 0.1f, .width = bay - 0.5f, .height = 2.6f, .panel = Surface::TeaStall},
        {.left = 3 * bay + 0.9f,
         .bottom = 0.05f,
         .width = 1.0f,
         .height = 2.2f,
         .panel = Surface::PanelDoor,
         .paint = Color::FromHex(0x2F6E8A)},
    }};
    walls[0].openings.assign(front.begin(), front.end());
    for (const Wall& wall : walls) {
        mason.AddWall(wall);
    }
    AddApron(mason, width, depth);
    mason.AddBox({0, height * 0.5f, 0}, {width - 0.8f, height, depth - 0.8f}, white, Detail::Far);
    mason.AddBox({0, height + 0.1f, 0.5f}, {width + 0.5f, 0.24f, depth + 1.4f}, white, Detail::Far);
    const float edge = depth * 0.5f + 1.2f;
    mason.AddBox({0, height + 0.3f, edge}, {width + 0.6f, 0.8f, 0.1f}, panel, Detail::Far);
    mason.AddBox({0, height, edge + 0.02f}, {width + 0.62f, 0.14f, 0.1f}, GetEdge(brand));
    mason.AddBox({0, height + 0.16f, edge + 0.02f}, {width + 0.62f, 0.08f, 0.1f}, GetGround(brand));
    static constexpr Vector2 tank[] = {{0.62f, 0},    {0.68f, 0.2f}, {0.68f, 0.9f},
                                       {0.5f, 1.15f}, {0.2f, 1.25f}, {0, 1.28f}};
    mason.AddLathe({-width * 0.32f, height + 0.22f, -depth * 0.2f}, tank, dark);
    mason.AddCollider({0, height * 0.5f, 0}, {width, height, depth});
    return mason.Finish();
}

} // namespace world
