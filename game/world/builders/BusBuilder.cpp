#include "game/world/builders/BusBuilder.h"

#include "game/world/builders/BusParts.h"

namespace world {

using engine::MeshData;
using engine::Vector3;

namespace {

void AddDoors(BusModel& bus) {
    const float height = bus.measures.lintel - 0.01f - BusMeasures::doorFoot;
    for (const BusDoorway& doorway : bus.measures.doorways) {
        const std::string path = "Body/" + doorway.name;
        const float width = (doorway.front - doorway.back) * 0.5f;
        bus.parts.push_back({path, {-1.255f, BusMeasures::doorFoot, (doorway.front + doorway.back) * 0.5f}, {}, {}});
        // The leaves hang at the outer edges of the opening and meet in its middle.
        bus.parts.push_back({path + "/Leaf 1", {0, 0, -width}, {}, BuildDoorLeaf(width - 0.005f, height)});
        bus.parts.push_back({path + "/Leaf 2", {0, 0, width}, {0, 180, 0}, BuildDoorLeaf(width - 0.005f, height)});
    }
}

void AddLuggageFlaps(BusModel& bus) {
    const BusStretch hold = GetLuggageHold(bus.measures);
    constexpr int count = 3; // on each side
    const float length = (hold.front - hold.back) / count;
    const MeshData board = BuildLuggageBoard(length - 0.006f);
    for (int i = 0; i < count && length > 0; ++i) {
        const float back = hold.back + length * static_cast<float>(i);
        for (float side : {-1.0f, 1.0f}) {
            const std::string name = (side < 0 ? "Luggage Flap Left " : "Luggage Flap Right ") + std::to_string(i + 1);
            bus.parts.push_back({"Body/" + name,
                                 {side * BusMeasures::width * 0.5f, 1.15f, back + length * 0.5f},
                                 {},
                                 BuildLuggageFlap(bus.measures, side, back + 0.003f, back + length - 0.003f)});
            bus.parts.push_back({"Body/" + name + "/Board", {}, {0, side < 0 ? 180.0f : 0.0f, 0}, board});
        }
    }
}

void AddWheels(BusModel& bus) {
    for (const bool isFront : {true, false}) {
        const MeshData mesh = BuildBusWheel(!isFront, false);
        for (const bool isLeft : {true, false}) {
            const std::string name =
                std::string("Wheel ") + (isFront ? "Front " : "Rear ") + (isLeft ? "Left" : "Right");
            const float x = (isLeft ? -1.0f : 1.0f) * (isFront ? 1.18f : 1.205f); // twin wheels reach farther in
            const float z = isFront ? bus.measures.frontAxle : bus.measures.rearAxle;
            // The hub carries the wheel: it steers, the wheel below it rolls. A wheel on the left is turned round.
            bus.parts.push_back({name, {x, BusMeasures::wheelRadius, z}, {}, {}});
            MeshData placed;
            placed.Append(mesh, engine::Matrix4x4::Trs({}, engine::Quaternion::Euler(0, isLeft ? 180.0f : 0.0f, 0),
                                                       Vector3::One()));
            bus.parts.push_back({name + "/Rim", {}, {}, std::move(placed), false}); // in the shade of its tyre
        }
    }
}

MeshData BuildFarBus(const BusMeasures& bus) {
    MeshData mesh;
    AddBusShell(mesh, bus, true);
    for (float axle : {bus.frontAxle, bus.rearAxle}) {
        const MeshData wheel = BuildBusWheel(false, true);
        for (float side : {-1.0f, 1.0f}) {
            mesh.Append(wheel, engine::Matrix4x4::Trs({side * 1.18f, BusMeasures::wheelRadius, axle},
                                                      engine::Quaternion::Euler(0, side < 0 ? 180.0f : 0.0f, 0),
                                                      Vector3::One()));
        }
    }
    for (float side : {-1.0f, 1.0f}) {
        mesh.AddBox({side * 0.8f, 0.78f, bus.front + 0.05f}, {0.3f, 0.2f, 0.04f}, engine::Color::White(),
                    Slot(BusSlot::HeadLamp));
        mesh.AddBox({side * 1.04f, 0.9f, bus.back - 0.03f}, {0.2f, 0.4f, 0.04f}, engine::Color::White(),
                    Slot(BusSlot::TailLamp));
    }
    return mesh;
}

// Each can be looked through, break and get wet by itself.
void AddPanes(BusModel& bus, BusPanes panes) {
    const auto add = [&](std::string name, Vector3 place, Vector3 turn, MeshData mesh, float tint = 1.0f) {
        bus.parts.push_back({"Body/" + std::move(name), place, turn, std::move(mesh), true, {tint, tint, tint, 1}});
    };
    add("Windscreen", {}, {}, std::move(panes.windscreen));
    add("Rear Window", {}, {}, std::move(panes.rearWindow));
    add("Driver Window", {}, {}, std::move(panes.driverWindow));
    const std::vector<float>& pillars = bus.measures.pillars;
    for (int i = 0; i < bus.design.windows; ++i) {
        const auto place = static_cast<std::size_t>(i);
        const Vector3 middle{0, 0, 0.5f * (pillars[place] + pillars[place + 1])};
        const float tint = 1.0f - 0.05f * static_cast<float>(i); // so that no two are dirty in the same places
        add("Window Right " + std::to_string(i + 1), middle, {}, panes.window, tint);
        if (i != bus.design.doorWindow) {
            add("Window Left " + std::to_string(i + 1), middle, {0, 180, 0}, panes.window, tint - 0.5f);
        }
    }
}

MeshData BuildMirrorPane() {
    MeshData pane;
    const engine::Vector2 half = mirrorSize * 0.5f;
    pane.AddQuad({-half.x, -half.y, 0}, {-half.x, half.y, 0}, {half.x, half.y, 0}, {half.x, -half.y, 0},
                 Coat(Surface::BusBoards), Slot(BusSlot::Mirror)); // a panel: its picture goes from edge to edge
    return pane;
}

void AddMounts(BusModel& bus) {
    bus.parts.push_back({"Body/Mounts", {}, {}, {}});
    for (const BusMount& mount : bus.measures.mounts) {
        const std::string path = "Body/Mounts/" + mount.name;
        bus.parts.push_back({path, mount.place, mount.turn, {}});
        if (mount.name == "FlowerGarland") {
            bus.parts.push_back({path + "/Default", {}, {}, BuildGarland(), false});
        } else if (mount.name == "Ganesh") {
            bus.parts.push_back({path + "/Default", {}, {}, BuildShrine(), false});
        }
    }
}

// Dashboard, steering wheel, mirrors and wipers. What these shade is in the shade already.
void AddFrontParts(BusModel& bus, const BusDesign& design) {
    const Vector3 way{0, bus.measures.lift, bus.measures.front - drawnFront};
    const auto add = [&](const char* name, Vector3 place, Vector3 turn, MeshData mesh) {
        bus.parts.push_back({std::string("Body/") + name, place + way, turn, std::move(mesh), false});
    };
    for (float side : {-1.0f, 1.0f}) { // the panes, for what is seen behind the bus
        add(side < 0 ? "Mirror Left" : "Mirror Right", GetMirrorPlace(side).TransformPoint({0, 0, -0.046f}),
            {0, mirrorTurn * side, 0}, BuildMirrorPane());
    }
    MeshData sign;
    AddBoard(sign, {}, Vector3::Left(), {1.5f, 0.235f}, destinationBoard);
    AddBoard(sign, {0, 0.09f, -0.243f}, Vector3::Right(), {1.18f, 0.145f}, destinationBoard); // for passengers
    add("Destination Sign", {0, 2.675f, 5.805f}, {}, std::move(sign));
    add("Steering Wheel", {0.62f, 1.47f, 5.10f}, {32, 0, 0}, BuildSteeringWheel(design));
    add("Wiper Left", {-0.95f, 1.24f, 6.04f}, {-8, 0, -78}, BuildWiper(0.95f));
    add("Wiper Right", {0.05f, 1.24f, 6.07f}, {-8, 0, -78}, BuildWiper(0.95f));
    bus.driverEyes = Vector3{0.62f, 2.02f, 4.42f} + way;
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

BusModel BuildBus(const BusDesign& design) {
    BusModel bus(design);
    const BusMeasures& measures = bus.measures;
    MeshData body;
    BusPanes panes = AddBusShell(body, measures, false);
    AddBusFittings(body, design, measures);
    bus.parts.push_back({"Body", {}, {}, std::move(body)});
    AddPanes(bus, std::move(panes));
    BusInside inside;
    AddBusCabin(inside, design, bus.seats);
    AddBusLining(inside, design);
    AddPassengerComfort(inside, design);
    BusInside driverPlace;
    AddDriverPlace(driverPlace, design);
    const engine::Matrix4x4 way = MoveBy({0, measures.lift, measures.front - drawnFront});
    inside.cabin.Append(driverPlace.cabin, way);
    inside.details.Append(driverPlace.details, way);
    bus.parts.push_back({"Body/Cabin", {}, {}, std::move(inside.cabin), false});
    bus.parts.push_back({"Body/Cabin Details", {}, {}, std::move(inside.details), false});
    bus.parts.push_back({"Body/Upholstery", {}, {}, std::move(inside.upholstery), false, design.cloth});
    AddMounts(bus);
    AddFrontParts(bus, design);
    AddDoors(bus);
    AddLuggageFlaps(bus);
    AddWheels(bus);
    for (BusPart& part : bus.parts) {
        FinishMesh(part.mesh);
    }
    bus.far = BuildFarBus(measures);
    FinishMesh(bus.far);

    constexpr float clearance = 0.4f;
    const float tall = measures.height - 0.05f - clearance;
    const float fromEndToEnd = measures.length + 2 * BusMeasures::bumper;
    bus.boxes.push_back({{0, clearance + tall * 0.5f, 0}, {BusMeasures::width, tall, fromEndToEnd}});
    return bus;
}

} // namespace world
