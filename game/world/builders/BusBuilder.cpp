#include "game/world/builders/BusBuilder.h"

#include "game/world/builders/BusParts.h"

namespace world {

using engine::MeshData;
using engine::Vector3;

namespace {

void AddDoors(BusModel& bus) {
    constexpr float foot = 0.34f;
    constexpr float height = 2.15f;
    for (const BusDoorway& doorway : busDoorways) {
        const std::string path = std::string("Body/") + doorway.name;
        const float width = (doorway.front - doorway.back) * 0.5f;
        bus.parts.push_back({path, {-1.255f, foot, (doorway.front + doorway.back) * 0.5f}, {}, {}});
        // The leaves hang at the outer edges of the opening and meet in its middle.
        bus.parts.push_back({path + "/Leaf 1", {0, 0, -width}, {}, BuildDoorLeaf(width - 0.005f, height)});
        bus.parts.push_back({path + "/Leaf 2", {0, 0, width}, {0, 180, 0}, BuildDoorLeaf(width - 0.005f, height)});
    }
}

void AddWheels(BusModel& bus) {
    for (const bool isFront : {true, false}) {
        const MeshData mesh = BuildBusWheel(!isFront, false);
        for (const bool isLeft : {true, false}) {
            const std::string name =
                std::string("Wheel ") + (isFront ? "Front " : "Rear ") + (isLeft ? "Left" : "Right");
            const float x = (isLeft ? -1.0f : 1.0f) * (isFront ? 1.18f : 1.205f); // twin wheels reach farther in
            const float z = isFront ? BusModel::frontAxle : BusModel::rearAxle;
            // The hub carries the wheel: it steers, the wheel below it rolls. A wheel on the left is turned round.
            bus.parts.push_back({name, {x, BusModel::wheelRadius, z}, {}, {}});
            MeshData placed;
            placed.Append(mesh, engine::Matrix4x4::Trs({}, engine::Quaternion::Euler(0, isLeft ? 180.0f : 0.0f, 0),
                                                       Vector3::One()));
            bus.parts.push_back({name + "/Rim", {}, {}, std::move(placed)});
        }
    }
}

MeshData BuildFarBus() {
    MeshData mesh;
    AddBusShell(mesh, true);
    for (float axle : {BusModel::frontAxle, BusModel::rearAxle}) {
        const MeshData wheel = BuildBusWheel(false, true);
        for (float side : {-1.0f, 1.0f}) {
            mesh.Append(wheel, engine::Matrix4x4::Trs({side * 1.18f, BusModel::wheelRadius, axle},
                                                      engine::Quaternion::Euler(0, side < 0 ? 180.0f : 0.0f, 0),
                                                      Vector3::One()));
        }
    }
    for (float side : {-1.0f, 1.0f}) {
        mesh.AddBox({side * 0.8f, 0.78f, 6.05f}, {0.3f, 0.2f, 0.04f}, engine::Color::White(), Slot(BusSlot::HeadLamp));
        mesh.AddBox({side * 1.04f, 0.9f, -6.03f}, {0.2f, 0.4f, 0.04f}, engine::Color::White(), Slot(BusSlot::TailLamp));
    }
    return mesh;
}

// Trim is laid like the surfaces of a town; the livery's places are already set.
void FinishMesh(MeshData& mesh) {
    mesh.submeshes.resize(busSlotCount);
    std::vector<engine::Vector2> places;
    for (const engine::Vertex& vertex : mesh.vertices) {
        places.push_back(vertex.uv);
    }
    LaySurfaces(mesh);
    for (std::uint32_t corner : mesh.submeshes[Slot(BusSlot::Paint)]) {
        mesh.vertices[corner].uv = places[corner];
    }
}

} // namespace

BusModel BuildBus() {
    BusModel bus;
    MeshData body;
    AddBusShell(body, false);
    AddBusFittings(body);
    bus.parts.push_back({"Body", {}, {}, std::move(body)});
    MeshData cabin;
    AddBusCabin(cabin, bus.seats);
    AddDriverPlace(cabin);
    bus.parts.push_back({"Body/Cabin", {}, {}, std::move(cabin)});
    for (float side : {-1.0f, 1.0f}) { // panes of their own, for what is seen behind the bus
        MeshData pane;
        const engine::Vector2 half{0.095f, 0.185f};
        pane.AddQuad({-half.x, -half.y, 0}, {-half.x, half.y, 0}, {half.x, half.y, 0}, {half.x, -half.y, 0},
                     Coat(Surface::Glass), Slot(BusSlot::Trim));
        bus.parts.push_back(
            {side < 0 ? "Body/Mirror Left" : "Body/Mirror Right", {side * 1.50f, 2.18f, 6.015f}, {}, std::move(pane)});
    }
    const engine::Matrix4x4 instruments = GetInstrumentPlace();
    bus.parts.push_back({"Body/Speed Needle",
                         instruments.TransformPoint(speedHub),
                         {BusModel::needleTilt, 0, BusModel::needleRest},
                         BuildNeedle()});
    bus.parts.push_back({"Body/Revolution Needle",
                         instruments.TransformPoint(revolutionHub),
                         {BusModel::needleTilt, 0, BusModel::needleRest},
                         BuildNeedle()});
    MeshData sign;
    AddBoard(sign, {}, Vector3::Left(), {1.5f, 0.235f}, destinationBoard);
    bus.parts.push_back({"Body/Destination Sign", {0, 2.675f, 5.805f}, {}, std::move(sign)});
    bus.parts.push_back({"Body/Steering Wheel", {0.62f, 1.47f, 5.10f}, {32, 0, 0}, BuildSteeringWheel()});
    bus.parts.push_back({"Body/Wiper Left", {-0.95f, 1.24f, 6.04f}, {-8, 0, -78}, BuildWiper(0.95f)});
    bus.parts.push_back({"Body/Wiper Right", {0.05f, 1.24f, 6.07f}, {-8, 0, -78}, BuildWiper(0.95f)});
    AddDoors(bus);
    AddWheels(bus);
    for (BusPart& part : bus.parts) {
        FinishMesh(part.mesh);
    }
    bus.far = BuildFarBus();
    FinishMesh(bus.far);

    bus.boxes.push_back({{0, 1.75f, 0}, {BusModel::width, 2.7f, BusModel::length}});
    bus.driverEyes = {0.62f, 2.02f, 4.42f};
    return bus;
}

} // namespace world
