#include "game/world/vehicles/RoadBus.h"

#include "engine/maths/Maths.h"
#include "game/world/vehicles/VehicleFittings.h"
#include "game/world/vehicles/VehicleKinds.h"
#include "game/world/vehicles/VehicleShell.h"
#include "game/world/vehicles/VehicleStickers.h"

#include <algorithm>

namespace world::vehicles {

using engine::Color;
using engine::MeshData;
using engine::Vector3;
namespace Sides = engine::BoxSides;

namespace {

constexpr float doorBack = 4.38f, doorMiddle = 4.90f, doorFront = 5.42f; // along z, as on a city bus
constexpr float hinges = -1.20f;                                         // of its leaves, across
constexpr float wall = 1.20f;                                            // inner half width

constexpr float firstRow = -5.0f, rowPitch = 0.95f; // of the seats, along z
constexpr int seatRows = 9;
constexpr float GetRow(int row) { return firstRow + rowPitch * static_cast<float>(row); }

struct Rider {
    int row;
    float side;
    std::uint32_t dress;
};
constexpr Rider riders[] = {
    {0, -1, 0xC23A62}, {1, 1, 0xE0A030}, {3, 1, 0xE8E4DA}, {4, -1, 0x5A4A9A}, {6, -1, 0x2E7A6A}};

// Whether three corners are those of a face in the doorway, below `top`.
bool IsInDoorway(const MeshData& mesh, const std::uint32_t* corners, float top) {
    return std::all_of(corners, corners + 3, [&](std::uint32_t corner) {
        const Vector3 place = mesh.vertices[corner].position;
        return place.z > doorBack - 0.01f && place.z < doorFront + 0.01f && place.x < -1.0f && place.y < top;
    });
}

// What has been built of the left side between the ends of the door becomes its leaves. Above them a strip stays.
void HangDoor(MeshData& mesh, const Shell& shell) {
    constexpr float leafTop = Belt + 0.80f, gap = 0.004f;
    for (const std::vector<std::uint32_t>& corners : mesh.submeshes) {
        for (std::size_t i = 0; i < corners.size(); i += 3) {
            if (!IsInDoorway(mesh, &corners[i], shell.At(-1, doorMiddle, Rail).y + 0.01f)) {
                continue;
            }
            const auto getZ = [&](std::size_t k) { return mesh.vertices[corners[k]].position.z; };
            const bool isBack = getZ(i) + getZ(i + 1) + getZ(i + 2) < 3 * doorMiddle;
            for (std::size_t k = i; k < i + 3; ++k) { // faces share some corners
                engine::Vertex& vertex = mesh.vertices[corners[k]];
                const int stuff = engine::RoundToInt(vertex.color.a * 255) | leaf;
                vertex.color = &corners == &mesh.submeshes[glass]
                                   ? Of(Glow::DoorPane)
                                   : vertex.color.WithAlpha(static_cast<float>(stuff) / 255.0f);
                vertex.position.z = isBack ? std::min(vertex.position.z, doorMiddle - gap)
                                           : std::max(vertex.position.z, doorMiddle + gap);
            }
        }
    }
    const auto at = [&](float z, float row) { return shell.At(-1, z, row, -0.015f); };
    AddFacet(mesh, {at(doorFront, leafTop), at(doorFront, Rail), at(doorBack, Rail), at(doorBack, leafTop)}, black);
}

// Steps behind the door, and the floor around them.
void AddFloor(MeshData& mesh) {
    constexpr float bottom = 0.47f;
    constexpr Color mat = Of(Stuff::Cloth, 0x5E6468), side = Of(Stuff::Cloth, 0x9A988E);
    const BusDoorway& door = GetRoadBusMeasures().doorways.front();
    const float floor = GetRoadBusMeasures().floor;
    const float inner = door.stairs.back().x + 0.15f;
    const float width = doorFront - doorBack;
    const auto addPlank = [&](float left, float back, float front) {
        mesh.AddBox({(left + wall) * 0.5f, floor, (back + front) * 0.5f}, {wall - left, 0, front - back}, mat, 0,
                    Sides::top);
    };
    addPlank(-wall, -5.8f, doorBack);
    addPlank(inner, doorBack, doorFront);
    addPlank(-wall, doorFront, 5.7f);
    for (const Vector3& tread : door.stairs) {
        mesh.AddBox({tread.x, (tread.y + bottom) * 0.5f, doorMiddle}, {0.30f, tread.y - bottom, width}, mat, 0,
                    Sides::top | Sides::left);
    }
    mesh.AddBox({inner, (floor + bottom) * 0.5f, doorMiddle}, {0, floor - bottom, width}, Of(Stuff::Cloth, 0xE0A820), 0,
                Sides::left);
    for (const float end : {doorBack, doorFront}) {
        mesh.AddBox({(inner - wall) * 0.5f, (floor + bottom) * 0.5f, end}, {inner + wall, floor - bottom, 0}, side, 0,
                    end < doorMiddle ? Sides::front : Sides::back);
    }
}

void AddCabin(MeshData& mesh) {
    AddFloor(mesh);
    const float floor = GetRoadBusMeasures().floor;
    for (int row = 0; row < seatRows; ++row) {
        for (const float side : {-1.0f, 1.0f}) {
            AddSeat(mesh, {side * 0.75f, floor + 0.41f, GetRow(row)}, 0.90f, Of(Stuff::Cloth, 0x3A5A8A), 0.62f);
        }
    }
    mesh.AddBox({0, 1.30f, 5.60f}, {2.2f, 0.3f, 0.4f}, Of(Stuff::Cloth, 0x2A2B2E), 0, Sides::top | Sides::back);
    for (const Rider& rider : riders) {
        AddPerson(mesh,
                  {.hip = {rider.side * 0.80f, floor + 0.60f, GetRow(rider.row) + 0.08f},
                   .lean = 0,
                   .hand = {},
                   .foot = {},
                   .dress = rider.dress},
                  1);
    }
    AddSeat(mesh, {0.58f, 1.28f, 4.72f}, 0.48f, seatCloth, 0.60f); // above a box
    mesh.AddBox({0.58f, 1.04f, 4.72f}, {0.44f, 0.36f, 0.42f}, Of(Stuff::Cloth, 0x2A2B2E), 0, Sides::standing);
    AddDriver(mesh, {0.58f, 1.42f, 4.75f}, {0.58f, 1.70f, 5.29f}, 0.24f, 30, {0.70f, floor + 0.02f, 5.22f});
}

} // namespace

void BuildBus(MeshData& mesh, int detail, VehicleShape& shape) {
    shape.wheelRadius = 0.48f;
    shape.driver = {0.58f, 1.80f, 4.75f};
    shape.frontHub = {1.08f, 0.48f, 3.60f, -2.95f};
    shape.gaps = {doorBack, doorMiddle, doorFront, -5.10f};
    shape.gapHeights = {0.5f, 1.5f, 0, 0};
    shape.door = {hinges, doorBack, doorFront, 0};
    const std::vector<Station> table = {
        {-5.95f, 0.55f, 1.50f, 1.55f, 1.16f, 1.08f, 2},     {-5.89f, 0.48f, 1.52f, 1.70f, 1.23f, 1.12f, 0},
        {-5.81f, 0.46f, 1.54f, 2.78f, 1.25f, 1.12f, 2},     {-5.65f, 0.46f, 1.54f, 3.00f, 1.25f, 1.12f, 1},
        {0, 0.46f, 1.54f, 3.06f, 1.25f, 1.12f, 0},          {doorBack, 0.46f, 1.54f, 3.03f, 1.25f, 1.12f, 0},
        {doorMiddle, 0.46f, 1.54f, 3.02f, 1.25f, 1.12f, 0}, {doorFront, 0.46f, 1.54f, 3.02f, 1.25f, 1.12f, 0},
        {5.50f, 0.46f, 1.54f, 3.02f, 1.25f, 1.12f, 1},      {5.73f, 0.46f, 1.52f, 2.70f, 1.25f, 1.10f, 2},
        {5.89f, 0.47f, 1.42f, 1.50f, 1.22f, 1.13f, 2},      {5.97f, 0.52f, 1.16f, 1.22f, 1.14f, 1.04f, 0},
        {6.01f, 0.58f, 0.92f, 0.96f, 1.04f, 0.94f, 1},
    };
    const Axle axles[] = {{3.60f, 0.48f, 0.58f}, {-2.95f, 0.48f, 0.58f}};
    Shell shell(mesh, table, axles, detail, 0.22f, 1.12f);
    const Cabin cabin{-5.81f, 5.73f, {-5.89f, -5.81f}, {5.73f, 5.89f}};
    const Color paint = Of(Stuff::Paint), second = Of(Stuff::SecondPaint);
    shell.Skin(
        [=, skin = CarSkin(cabin, detail, paint, second)](float z, int row) {
            const Color color = skin(z, row);
            return color.a < 1 && row == Rail ? second : color;
        },
        true);
    std::vector<Pane> panes;
    for (int i = 0; i < 9; ++i) {
        const float from = -5.57f + 1.10f * static_cast<float>(i);
        panes.push_back({from, from + 1.01f});
    }
    panes.push_back({doorBack + 0.06f, doorMiddle - 0.03f});
    panes.push_back({doorMiddle + 0.03f, doorFront - 0.06f});
    shell.Windows(cabin.back, cabin.front, panes, paint, 0.05f, 0.80f);
    shell.Screen(detail == 2 ? -5.95f : -5.89f, -5.81f);
    shell.Screen(5.73f, 5.89f);
    if (detail == 0) {
        shell.Patch(-5.5f, 5.4f, Shoulder - 0.14f, Shoulder - 0.04f, chrome, 0, 0.012f);
        HangDoor(mesh, shell);
        AddCabin(mesh);
    }
    AddAxles(mesh, {1.08f, 0, 3.60f}, -2.95f, 0.48f, 0.28f, detail, {0xB8A070, 0.6f});
    AddLamps(mesh,
             {.head = {0.86f, 0.98f},
              .headSize = {0.24f, 0.24f},
              .headPower = 2,
              .signal = {0.62f, 0.98f},
              .signalSize = {0.12f, 0.12f},
              .tail = {1.0f, 1.08f},
              .tailSize = {0.16f, 0.20f},
              .tailSignal = {1.0f, 0.86f},
              .tailSignalSize = {0.16f, 0.16f}},
             detail, 6.05f);
    if (detail == 0) {
        Stick(mesh, {.center = {0, 0.98f}, .size = {0.86f, 0.26f}, .power = 7, .bulge = 0, .corners = 12}, 1,
              Of(Stuff::Trim, 0x2A2B2E));
        mesh.AddBevelledBox({0, 0.60f, 6.05f}, {2.36f, 0.24f, 0.14f}, 0.05f, Of(Stuff::Lacquer, 0x3C3E42));
        mesh.AddBevelledBox({0, 0.60f, -5.99f}, {2.30f, 0.24f, 0.12f}, 0.05f, Of(Stuff::Lacquer, 0x3C3E42));
        AddArt(mesh, {{0.74f, 2.62f, 5.81f}, {0.74f, 2.88f, 5.77f}, {-0.74f, 2.88f, 5.77f}, {-0.74f, 2.62f, 5.81f}},
               busSign);
        AddArt(mesh, {{1.02f, 2.62f, 5.81f}, {1.02f, 2.88f, 5.77f}, {0.76f, 2.88f, 5.77f}, {0.76f, 2.62f, 5.81f}},
               routeNumber);
        AddPlate(mesh, {0, 1.32f}, {0.24f, 0.24f}, -1, routeNumber);
        AddPlate(mesh, {0, 0.82f}, {0.5f, 0.12f}, 1, yellowPlate);
        AddPlate(mesh, {0, 1.0f}, {0.5f, 0.12f}, -1, yellowPlate);
        AddMirrors(mesh, {1.40f, 1.95f, 5.85f}, {0.18f, 0.36f, 0.08f}, black);
    }
}

} // namespace world::vehicles

namespace world {

const BusMeasures& GetRoadBusMeasures() {
    static const BusMeasures measures{BusDesign()};
    return measures;
}

std::vector<engine::Vector3> GetRoadBusSeats() {
    using namespace vehicles;
    constexpr float hips = 0.49f; // above the floor
    std::vector<Vector3> seats;
    for (int row = seatRows - 1; row >= 0; --row) {
        const auto isTaken = [row](const Rider& rider) { return rider.row == row; };
        for (const float x : {-0.98f, -0.53f, 0.53f, 0.98f}) {
            if (std::ranges::none_of(riders, isTaken)) {
                seats.push_back({x, GetRoadBusMeasures().floor + hips, GetRow(row)});
            }
        }
    }
    return seats;
}

} // namespace world
