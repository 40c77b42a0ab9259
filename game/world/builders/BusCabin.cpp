// The inside of the bus: what passengers and the driver see.

#include "game/world/builders/BusParts.h"

namespace world {

using engine::Color;
using engine::Matrix4x4;
using engine::MeshData;
using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr int trim = Slot(BusSlot::Trim);
constexpr float floorHeight = BusModel::floor;

void AddBar(MeshData& mesh, Vector3 from, Vector3 to, Color color, float radius = 0.017f) {
    const Vector3 path[] = {from, to};
    const float radii[] = {radius};
    mesh.AddTube(path, radii, 6, color, trim);
}

// A length of the bus along z.
struct Stretch {
    float back;
    float front;
};

constexpr float wheelReach = 0.66f; // of the boxes over the wheels, from the axle
constexpr Stretch betweenWheels[] = {{-5.85f, BusModel::rearAxle - wheelReach},
                                     {BusModel::rearAxle + wheelReach, BusModel::frontAxle - wheelReach},
                                     {BusModel::frontAxle + wheelReach, 5.8f}};

void AddFloor(MeshData& mesh) {
    const Color mat = Coat(Surface::Plaster, Color::FromHex(0x5E6468));
    const Color box = Coat(Surface::Plaster, Color::FromHex(0x7C8084));
    constexpr float inner = 0.64f;
    constexpr float outer = 1.22f;
    mesh.AddBox({0, floorHeight - 0.03f, 0}, {2 * inner, 0.06f, 11.7f}, mat, trim);
    const auto addSide = [&](float side, Stretch part) {
        const float middle = (part.back + part.front) * 0.5f;
        const float length = part.front - part.back;
        mesh.AddBox({side * (inner + outer) * 0.5f, floorHeight - 0.03f, middle}, {outer - inner, 0.06f, length}, mat,
                    trim);
        mesh.AddBox({side * (outer + 0.01f), 1.02f, middle}, {0.03f, 0.34f, length}, Laminate(), trim);
    };
    for (Stretch part : betweenWheels) {
        addSide(1, part);
    }
    for (Stretch part :
         {betweenWheels[0], Stretch{betweenWheels[1].back, 0.01f}, Stretch{1.39f, betweenWheels[1].front}}) {
        addSide(-1, part);
    }
    for (float z : {0.70f, 4.90f}) { // the steps at the doors
        mesh.AddBox({-1.05f, 0.46f, z}, {0.30f, 0.06f, 1.1f}, mat, trim);
        mesh.AddBox({-0.80f, 0.66f, z}, {0.30f, 0.06f, 1.1f}, mat, trim);
        mesh.AddBox({-inner - 0.01f, floorHeight - 0.02f, z}, {0.03f, 0.05f, 1.1f}, RailYellow(), trim);
    }
    for (float axle : {BusModel::frontAxle, BusModel::rearAxle}) {
        for (float side : {-1.0f, 1.0f}) {
            // Nothing on the side of the wheel, which would see it.
            const int sides =
                engine::BoxSides::standing & ~(side > 0 ? engine::BoxSides::right : engine::BoxSides::left);
            mesh.AddBox({side * 0.935f, 1.02f, axle}, {0.60f, 0.40f, 2 * wheelReach}, box, trim, sides);
        }
    }
}

void AddSeat(MeshData& mesh, Vector3 place) {
    const Color cloth = Coat(Surface::Plaster, Color::FromHex(0x2F5A86));
    const Color shell = Coat(Surface::Metal, Color::FromHex(0x4A4E54));
    MeshData seat;
    seat.AddBox({0, 0.44f, 0.02f}, {0.43f, 0.09f, 0.43f}, cloth, trim, engine::BoxSides::standing);
    seat.AddBox({0, 0.20f, 0.0f}, {0.06f, 0.40f, 0.30f}, shell, trim, engine::BoxSides::around);
    MeshData back;
    back.AddBevelledBox({0, 0.36f, 0}, {0.43f, 0.66f, 0.08f}, 0.035f, cloth, trim);
    back.AddBox({0, 0.36f, -0.045f}, {0.41f, 0.64f, 0.02f}, shell, trim, engine::BoxSides::back);
    back.AddBox({0, 0.70f, 0}, {0.30f, 0.04f, 0.05f}, RailYellow(), trim);
    seat.Append(back, Matrix4x4::Trs({0, 0.44f, -0.20f}, Quaternion::Euler(-9, 0, 0), Vector3::One()));
    mesh.Append(seat, Matrix4x4::Trs(place, Quaternion::Identity(), Vector3::One()));
}

void AddSeats(MeshData& mesh, std::vector<Vector3>& seats) {
    constexpr float pitch = 0.76f;
    for (int row = 0; row < 10; ++row) {
        const float z = -5.25f + pitch * static_cast<float>(row);
        for (float x : {-0.98f, -0.53f, 0.53f, 0.98f}) {
            const bool isAtDoor = x < 0 && z > -0.45f && z < 1.75f;
            const bool isOnWheel = std::fabs(z - BusModel::rearAxle) < 0.35f;
            if (isAtDoor || z > 2.3f) {
                continue;
            }
            const float height = floorHeight + (isOnWheel ? 0.12f : 0.0f);
            AddSeat(mesh, {x, height, z});
            seats.push_back({x, height + 0.49f, z});
        }
    }
}

void AddRails(MeshData& mesh) {
    for (float side : {-0.48f, 0.48f}) {
        AddBar(mesh, {side, 2.72f, -5.4f}, {side, 2.72f, 4.0f}, RailYellow());
        for (float z : {-4.5f, -2.2f, 0.05f, 1.35f, 3.9f}) {
            AddBar(mesh, {side * 0.72f, floorHeight, z}, {side, 2.72f, z}, RailYellow());
        }
        for (int strap = 0; strap < 12; ++strap) {
            const float z = -4.2f + 0.65f * static_cast<float>(strap);
            mesh.AddBox({side, 2.60f, z}, {0.012f, 0.24f, 0.03f}, Rubber(), trim, engine::BoxSides::around);
            mesh.AddBox({side, 2.46f, z}, {0.02f, 0.05f, 0.13f}, Coat(Surface::Metal, Color::FromHex(0xE8E4D8)), trim);
        }
    }
    for (float side : {-0.62f, 0.62f}) {
        mesh.AddBox({side, 2.98f, -0.6f}, {0.14f, 0.03f, 9.0f}, Color::White(), Slot(BusSlot::CabinLamp),
                    engine::BoxSides::bottom);
    }
}

// Marigolds on a string.
void AddGarland(MeshData& mesh, Vector3 from, Vector3 to, float sag) {
    constexpr int flowers = 22;
    static constexpr Vector2 flower[] = {{0.0f, -0.018f}, {0.022f, -0.006f}, {0.020f, 0.010f}, {0.0f, 0.018f}};
    for (int i = 0; i <= flowers; ++i) {
        const float share = static_cast<float>(i) / flowers;
        const Vector3 place = Lerp(from, to, share) - Vector3{0, sag * 4 * share * (1 - share), 0};
        mesh.AddLathe(place, flower, 6, Coat(Surface::Plaster, Color::FromHex(i % 2 ? 0xF08A18 : 0xF4C021)), trim);
    }
}

void AddDashboard(MeshData& mesh) {
    const Color soft = Coat(Surface::Plaster, Color::FromHex(0x34373B));
    // From the windscreen over the edge down to the knees, along the whole front.
    static constexpr Vector2 profile[] = {{5.80f, 1.26f}, {5.35f, 1.30f}, {5.24f, 1.27f},
                                          {5.20f, 1.20f}, {5.30f, 0.95f}, {5.45f, 0.86f}};
    std::vector<engine::SweepFrame> path;
    for (float x : {-1.22f, 1.22f}) {
        path.push_back({{x, 0, 0}, Vector3::Back(), Vector3::Up(), x});
    }
    std::vector<Vector2> line;
    for (Vector2 point : profile) {
        line.push_back({-point.x, point.y});
    }
    mesh.AddSweep(line, path, soft, trim);

    // The hood with the instruments, before the steering wheel.
    MeshData hood;
    hood.AddBevelledBox({0, 0.09f, 0}, {0.66f, 0.24f, 0.20f}, 0.05f, soft, trim);
    AddBoard(hood, {0, 0.09f, -0.102f}, Vector3::Right(), {0.60f, 0.15f}, dialBoard);
    mesh.Append(hood, GetInstrumentPlace());
    for (int button = 0; button < 10; ++button) {
        const Vector3 place{0.12f - 0.075f * static_cast<float>(button % 5),
                            1.235f - 0.075f * static_cast<float>(button / 5),
                            5.215f + 0.03f * static_cast<float>(button / 5)};
        mesh.AddBevelledBox(place, {0.05f, 0.045f, 0.03f}, 0.008f,
                            button == 3 ? Coat(Surface::Metal, Color::FromHex(0xB82A20)) : Plastic(), trim);
    }
}

} // namespace

void AddBusCabin(MeshData& mesh, std::vector<Vector3>& seats) {
    AddFloor(mesh);
    AddSeats(mesh, seats);
    AddRails(mesh);
}

void AddDriverPlace(MeshData& mesh) {
    AddDashboard(mesh);
    const Color seat = Coat(Surface::Plaster, Color::FromHex(0x26282C));
    const Vector3 place{0.62f, floorHeight, 4.45f};
    mesh.AddBevelledBox(place + Vector3{0, 0.20f, 0}, {0.40f, 0.40f, 0.40f}, 0.06f, Plastic(), trim);
    mesh.AddBevelledBox(place + Vector3{0, 0.46f, 0.02f}, {0.50f, 0.12f, 0.50f}, 0.05f, seat, trim);
    mesh.AddBevelledBox(place + Vector3{0, 0.86f, -0.26f}, {0.48f, 0.74f, 0.11f}, 0.05f, seat, trim);
    mesh.AddBevelledBox(place + Vector3{0, 1.31f, -0.27f}, {0.26f, 0.16f, 0.09f}, 0.04f, seat, trim);
    // The wall behind the driver, and the bonnet of the gear lever.
    mesh.AddBox({0.72f, 1.38f, 4.02f}, {0.98f, 1.04f, 0.03f}, Laminate(), trim);
    AddBar(mesh, {0.22f, floorHeight, 4.02f}, {0.22f, 2.9f, 4.02f}, RailYellow(), 0.02f);
    mesh.AddBevelledBox({0.10f, floorHeight + 0.16f, 4.95f}, {0.28f, 0.32f, 0.5f}, 0.05f, Plastic(), trim);
    AddBar(mesh, {0.12f, 1.15f, 4.95f}, {0.16f, 1.44f, 4.88f}, Steel(), 0.012f);
    mesh.AddBevelledBox({0.16f, 1.47f, 4.875f}, {0.055f, 0.075f, 0.055f}, 0.02f, Rubber(), trim);
    // A small shrine on the dashboard, and flowers along the windscreen.
    mesh.AddBevelledBox({-0.05f, 1.33f, 5.55f}, {0.12f, 0.04f, 0.09f}, 0.01f,
                        Coat(Surface::Metal, Color::FromHex(0xC8962A)), trim);
    static constexpr Vector2 idol[] = {{0.045f, 0},     {0.05f, 0.03f}, {0.028f, 0.07f},
                                       {0.036f, 0.10f}, {0.02f, 0.13f}, {0.0f, 0.16f}};
    mesh.AddLathe({-0.05f, 1.35f, 5.55f}, idol, 8, Coat(Surface::Metal, Color::FromHex(0xE8B040)), trim);
    AddGarland(mesh, {-1.0f, 2.46f, 5.62f}, {1.0f, 2.46f, 5.62f}, 0.09f);
    // Sun visor and inner mirror.
    mesh.AddBox({0.62f, 2.60f, 5.48f}, {0.80f, 0.02f, 0.18f}, Coat(Surface::Metal, Color::FromHex(0x3A4A3E)), trim);
    mesh.AddBevelledBox({-0.15f, 2.56f, 5.40f}, {0.40f, 0.13f, 0.04f}, 0.02f, Plastic(), trim);
}

Matrix4x4 GetInstrumentPlace() {
    return Matrix4x4::Trs({0.62f, 1.30f, 5.38f}, Quaternion::Euler(BusModel::needleTilt, 0, 0), Vector3::One());
}

MeshData BuildNeedle() {
    MeshData needle;
    needle.AddBox({0, 0.022f, 0}, {0.005f, 0.058f, 0.002f}, Coat(Surface::Plaster, Color::FromHex(0xF0501E)), trim,
                  engine::BoxSides::back);
    needle.AddBox({0, 0, -0.002f}, {0.014f, 0.014f, 0.002f}, Plastic(), trim, engine::BoxSides::back);
    return needle;
}

MeshData BuildSteeringWheel() {
    constexpr int steps = 36;
    constexpr float radius = 0.235f;
    std::vector<Vector3> rim;
    for (int step = 0; step <= steps; ++step) {
        const float angle = 2 * engine::pi * static_cast<float>(step) / steps;
        rim.push_back({std::cos(angle) * radius, std::sin(angle) * radius, 0});
    }
    MeshData wheel;
    const float thickness[] = {0.0155f};
    wheel.AddTube(rim, thickness, 8, Rubber(), trim);
    for (float angle : {-0.25f, engine::pi + 0.25f, -engine::pi * 0.5f}) {
        AddBar(wheel, {0, 0, 0.02f}, {std::cos(angle) * radius, std::sin(angle) * radius, 0}, Plastic(), 0.013f);
    }
    wheel.AddBevelledBox({0, 0, 0.015f}, {0.13f, 0.11f, 0.05f}, 0.025f, Plastic(), trim);
    AddBar(wheel, {0, 0, 0.02f}, {0, 0, 0.45f}, Plastic(), 0.03f);
    return wheel;
}

} // namespace world
