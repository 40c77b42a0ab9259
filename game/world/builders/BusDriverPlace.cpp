// The driver's place: dashboard, seat, engine cover and partition. Drawn as in a city bus of 12 m; whoever uses it
// moves it to the front of the bus. What can be bought for it stands at the mounts.

#include "game/world/builders/BusParts.h"

#include <optional>

namespace world {

using engine::Color;
using engine::Matrix4x4;
using engine::MeshData;
using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr int lining = Slot(BusSlot::Lining);
// The floor for which all heights in this file were drawn, equal to the default of
// BusDesign::floor. If one changes without the other, the driver's place no longer meets the
// floor.
constexpr float drawnFloor = 0.86f;

Color Paint(std::uint32_t hex, Surface surface = Surface::Plaster) { return Coat(surface, Color::FromHex(hex)); }
Color Gold() { return Paint(0xE0A83A, Surface::Metal); }
// Shines, by day a little and at night as a small lamp.
Color Light(std::uint32_t hex) { return Paint(hex, Surface::Lamplight); }

// The driver's place of a coach has the colours of its seats, and that of a roomy one has wood.
struct Trim {
    // The fields start with the colours of a city bus, and the constructor replaces some of them.
    // Fields that it leaves alone keep the values below.
    explicit Trim(const BusDesign& design);

    Color pad = Paint(0x403E3B); // over the instruments
    Color panel = Paint(0x6E675C);
    Color frame = Chrome(); // around the instruments
    Color rim = Paint(0x1E1F22);
    Color grip = Paint(0x7A2A26); // of plaited leather, on the rim
    Color engineCover = Paint(0x5C2B27);
    Color seat = Paint(0x7A3A30);
    // Stays empty on a bus with straps; AddDriverPlace then lays no mat.
    std::optional<Color> mat; // of felt, on the dashboard
};

// Two separate questions: a bus without straps takes up the colour of its seats, and a pitch above
// 0.9 m brings wood to the wheel and the instruments. As the pitch is also the length of a berth,
// a coach with berths longer than that gets the wood too.
Trim::Trim(const BusDesign& design) {
    if (!design.hasStraps) {
        // `share` is how far the colour goes towards the cloth. The pad takes 0.16 and stays dark,
        // the seat takes 0.85 and is nearly the cloth itself.
        const auto dye = [&](std::uint32_t hex, float share) {
            return Coat(Surface::Plaster, Lerp(Color::FromHex(hex), design.cloth, share));
        };
        pad = dye(0x403E3B, 0.16f);
        panel = Paint(0xA39679);
        engineCover = dye(0x3A3632, 0.7f);
        seat = dye(0x3A3632, 0.85f);
        grip = dye(0xC8BCA4, 0.75f);
        mat = dye(0xC8BCA4, 0.8f);
    }
    if (design.seatPitch > 0.9f) {
        rim = Paint(0x7A4A26);
        frame = Paint(0x6B3F20);
    }
}

// Pennants along an edge.
void AddFringe(MeshData& mesh, Vector3 from, Vector3 to, int count, float drop) {
    static constexpr std::uint32_t colors[] = {0xB8261E, 0xE8B030, 0x2E7A4A};
    // The edge is divided evenly, so `count` must be above zero. The fringe of the dashboard is
    // 1.32 m long with 22 pennants, which makes each of them 6 cm wide.
    const Vector3 step = (to - from) / static_cast<float>(count);
    for (int i = 0; i < count; ++i) {
        const Vector3 left = from + step * static_cast<float>(i);
        const Vector3 tip = left + step * 0.5f - Vector3{0, drop, 0};
        const Color cloth = Paint(colors[i % 3]);
        // Each pennant is drawn twice, once for either side, with its own normals. The upper
        // corners change places between the two, which turns the winding round along with the
        // normal.
        for (const Vector3& facing : {Vector3::Back(), Vector3::Forward()}) {
            const bool isFront = facing.z > 0;
            const std::uint32_t a = mesh.AddVertex({isFront ? left + step : left, facing, {}, cloth});
            const std::uint32_t b = mesh.AddVertex({isFront ? left : left + step, facing, {}, cloth});
            const std::uint32_t c = mesh.AddVertex({tip, facing, {}, cloth});
            mesh.AddTriangle(a, b, c, lining);
        }
        AddBall(mesh, tip, 0.007f, Gold());
    }
    AddBar(mesh, {from, to}, Gold(), 0.005f);
}

// Drawn lying flat, as a lathe turns about y, and then tipped by -74 degrees. A full -90 would
// make it look straight back; the 16 degrees less let it look slightly upwards, like the hood of
// the instruments.
void AddVent(MeshData& mesh, Vector3 place) {
    static constexpr Vector2 rim[] = {
        {0.036f, 0.0f}, {0.036f, 0.010f}, {0.030f, 0.014f}, {0.028f, 0.004f}, {0.0f, 0.004f}};
    MeshData vent;
    vent.AddLathe({}, rim, 12, Paint(0x54575C, Surface::Metal), lining);
    for (float x : {-0.012f, 0.0f, 0.012f}) {
        vent.AddBox({x, 0.008f, 0}, {0.003f, 0.004f, 0.05f}, Paint(0x141517, Surface::Metal), lining);
    }
    mesh.Append(vent, Matrix4x4::Trs(place, Quaternion::Euler(-74, 0, 0), Vector3::One()));
}

// Points of `profile` are (z, height) in the bus. The sweep's first axis is Vector3::Back(), which
// points along -z, so z is negated to come out right: 5.93 becomes -5.93 along Back, which is z =
// 5.93 again. Two frames are enough, because the shape is the same across the whole width.
void AddSweepAcross(MeshData& mesh, std::span<const Vector2> profile, Color color) {
    std::vector<engine::SweepFrame> path;
    for (float x : {-1.19f, 1.19f}) {
        path.push_back({{x, 0, 0}, Vector3::Back(), Vector3::Up(), x});
    }
    std::vector<Vector2> line;
    for (Vector2 point : profile) {
        line.push_back({-point.x, point.y});
    }
    mesh.AddSweep(line, path, color, lining);
}

// Pad and panel are two sweeps because they differ in colour. Both have their common edge at a
// height of 1.235 m, and the chrome strip from AddSwitches runs along it and covers the joint.
void AddDashboard(MeshData& mesh, const Trim& trim) {
    // From the windscreen over the padded edge, then down to the knees.
    static constexpr Vector2 top[] = {{5.93f, 1.285f}, {5.62f, 1.285f}, {5.35f, 1.305f},
                                      {5.27f, 1.30f},  {5.225f, 1.27f}, {5.215f, 1.235f}};
    static constexpr Vector2 panel[] = {{5.225f, 1.235f}, {5.235f, 1.10f}, {5.30f, 0.98f}, {5.45f, 0.86f}};
    AddSweepAcross(mesh, top, trim.pad);
    AddSweepAcross(mesh, panel, trim.panel);

    // The hood with the instruments, before the steering wheel and tilted towards the driver.
    constexpr float middle = 0.105f;
    // The hood is drawn upright around its own origin and tilted as a whole at the end, so its
    // parts need no slanted coordinates. Towards the driver the layers follow closely: the box
    // ends at z = -0.08, the frame at -0.0835, and the instruments lie at -0.085. Were two of them
    // equal, they would flicker.
    MeshData hood;
    hood.AddBevelledBox({0, middle, 0.02f}, {0.74f, 0.27f, 0.20f}, 0.06f, trim.pad, lining);
    hood.AddBevelledBox({0, 0.235f, -0.045f}, {0.74f, 0.035f, 0.20f}, 0.016f, trim.pad, lining); // against the sun
    hood.AddBox({0, middle, -0.0815f}, {0.665f, 0.225f, 0.004f}, trim.frame, lining, engine::BoxSides::back);
    const Vector2 half = instrumentSize * 0.5f;
    constexpr float face = -0.085f;
    // Corners go from lower left over upper left and upper right to lower right, as the driver
    // sees them. That is the order AddBoard uses too, and it keeps the picture upright and facing
    // back.
    hood.AddQuad({-half.x, middle - half.y, face}, {-half.x, middle + half.y, face}, {half.x, middle + half.y, face},
                 {half.x, middle - half.y, face}, Coat(Surface::BusBoards), Slot(BusSlot::Instruments));
    mesh.Append(hood, Matrix4x4::Trs({0.62f, 1.30f, 5.38f}, Quaternion::Euler(16, 0, 0), Vector3::One()));
}

// Between the door and the instruments, with a border and tassels.
void AddMat(MeshData& mesh, Color felt) {
    constexpr float left = -1.08f, right = 0.16f;
    MeshData mat;
    mat.AddBox({0, 0, 0}, {right - left, 0.003f, 0.25f}, felt, lining);
    for (float edge : {-0.11f, 0.11f}) {
        mat.AddBox({0, 0.0012f, edge}, {right - left - 0.04f, 0.003f, 0.010f}, Gold(), lining);
    }
    // x runs in the coordinates of the bus while the mat is drawn around its own middle, so the
    // middle is taken off: the first tassel at -1.06 lands at -1.06 + 0.46 = -0.60 on the mat.
    for (float x = left + 0.02f; x < right; x += 0.04f) {
        AddBall(mat, {x - (left + right) * 0.5f, 0.001f, -0.128f}, 0.006f, Gold());
    }
    mesh.Append(mat,
                Matrix4x4::Trs({(left + right) * 0.5f, 1.2965f, 5.49f}, Quaternion::Euler(4.2f, 0, 0), Vector3::One()));
}

// Radio, switches and vents, to the left of the column.
void AddSwitches(MeshData& mesh) {
    mesh.AddBox({0, 1.232f, 5.217f}, {2.38f, 0.012f, 0.012f}, Chrome(), lining);
    mesh.AddBevelledBox({0.10f, 1.165f, 5.222f}, {0.30f, 0.085f, 0.03f}, 0.010f, Paint(0x17181A, Surface::Metal),
                        lining);
    mesh.AddBox({0.11f, 1.172f, 5.205f}, {0.15f, 0.036f, 0.003f}, Light(0x3ADFA0), lining, engine::BoxSides::back);
    for (float x : {-0.018f, 0.225f}) {
        MeshData knob;
        // A cylinder stands along y, so the knob is made at the origin and turned by -90 degrees
        // to point back at the driver.
        knob.AddCylinder({}, 0.018f, 0.015f, 0.024f, 10, Chrome(), lining);
        mesh.Append(knob, Matrix4x4::Trs({x, 1.165f, 5.208f}, Quaternion::Euler(-90, 0, 0), Vector3::One()));
    }
    // Nine switches run from x = -0.16 to the left, the last one at -0.16 - 8 * 0.066 = -0.688.
    // Only switch 1 is red; switches 1 and 5 have the red lamp, the others a pale one.
    for (int button = 0; button < 9; ++button) {
        const float x = -0.16f - 0.066f * static_cast<float>(button);
        mesh.AddBevelledBox({x, 1.165f, 5.222f}, {0.046f, 0.075f, 0.026f}, 0.007f,
                            Paint(button == 1 ? 0xB82A20 : 0x222428, Surface::Metal), lining);
        mesh.AddBox({x, 1.186f, 5.2075f}, {0.020f, 0.006f, 0.003f}, Light(button % 4 == 1 ? 0xFF5030 : 0xF0D090),
                    lining, engine::BoxSides::back);
    }
    for (float x : {-1.05f, -0.86f, 1.06f}) {
        AddVent(mesh, {x, 1.17f, 5.212f});
    }
}

void AddEngineCover(MeshData& mesh, Color rexine) {
    // The point lies on the floor, so the offsets below are heights above the floor. A box is
    // placed by its middle, hence 0.17 for a cover of 0.34 m.
    const Vector3 middle{0.115f, drawnFloor, 4.79f};
    mesh.AddBevelledBox(middle + Vector3{0, 0.17f, 0}, {0.43f, 0.34f, 0.92f}, 0.07f, rexine, lining);
    for (float x : {-0.135f, -0.045f, 0.045f, 0.135f}) { // quilted
        mesh.AddBevelledBox(middle + Vector3{x, 0.34f, 0}, {0.082f, 0.026f, 0.78f}, 0.012f, rexine, lining);
    }
    mesh.AddBox(middle + Vector3{0, 0.05f, 0}, {0.445f, 0.03f, 0.935f}, Chrome(), lining, engine::BoxSides::around);
    // The gear lever in its gaiter.
    static constexpr Vector2 gaiter[] = {{0.075f, 0.0f},  {0.066f, 0.02f}, {0.070f, 0.03f},
                                         {0.050f, 0.05f}, {0.053f, 0.06f}, {0.022f, 0.10f}};
    mesh.AddLathe({0.16f, drawnFloor + 0.35f, 4.98f}, gaiter, 10, Paint(0x1A1A1C), lining);
    // The lever starts at 0.42 m above the floor, inside the gaiter that reaches from 0.35 to 0.45
    // m. It ends at 1.53 m inside the knob, whose lower end is at 1.501 m. Whoever moves one of
    // the three has to move the others.
    AddBar(mesh, {{0.16f, drawnFloor + 0.42f, 4.98f}, {0.19f, 1.42f, 4.94f}, {0.235f, 1.53f, 4.90f}}, Chrome(), 0.011f);
    static constexpr Vector2 knob[] = {{0.010f, -0.044f}, {0.023f, -0.034f}, {0.031f, -0.014f}, {0.033f, 0.004f},
                                       {0.029f, 0.022f},  {0.019f, 0.034f},  {0.011f, 0.038f},  {0, 0.0385f}};
    const Vector3 hand{0.237f, 1.545f, 4.895f};
    mesh.AddLathe(hand, knob, 16, Paint(0x9A2430, Surface::Metal), lining);
    // The disc ends 0.039 m above `hand` and the knob at 0.0385 m, so half a millimetre of it
    // shows.
    mesh.AddCylinder(hand + Vector3{0, 0.0375f, 0}, 0.012f, 0.011f, 0.0015f, 12, Paint(0xE6E0D0), lining); // the gears
    // A bottle of water, in reach.
    static constexpr Vector2 bottle[] = {{0.0f, 0},        {0.036f, 0},      {0.037f, 0.13f}, {0.030f, 0.16f},
                                         {0.012f, 0.185f}, {0.012f, 0.205f}, {0.0f, 0.205f}};
    mesh.AddLathe({0.02f, drawnFloor + 0.352f, 4.50f}, bottle, 10, Paint(0x7FB2C8, Surface::Metal), lining);
}

void AddDriverSeat(MeshData& mesh, Color inlay) {
    const Color seat = Paint(0x33363C);
    const Vector3 place{0.62f, drawnFloor, 4.45f};
    mesh.AddBevelledBox(place + Vector3{0, 0.18f, 0}, {0.36f, 0.36f, 0.38f}, 0.05f, Plastic(), lining);
    mesh.AddBevelledBox(place + Vector3{0, 0.45f, 0.02f}, {0.50f, 0.12f, 0.50f}, 0.05f, seat, lining);
    mesh.AddBevelledBox(place + Vector3{0, 0.49f, 0.02f}, {0.32f, 0.06f, 0.44f}, 0.025f, inlay, lining);
    // The back is drawn upright from its lower edge and then leaned 7 degrees backwards about that
    // edge, which sits 0.48 m above the floor.
    MeshData back;
    back.AddBevelledBox({0, 0.36f, 0}, {0.49f, 0.74f, 0.11f}, 0.05f, seat, lining);
    back.AddBevelledBox({0, 0.36f, 0.035f}, {0.30f, 0.60f, 0.07f}, 0.025f, inlay, lining);
    back.AddBevelledBox({0, 0.83f, 0}, {0.28f, 0.17f, 0.09f}, 0.04f, seat, lining);
    const Color towel = Paint(0xE8E4DA); // over the back, as everybody has it
    // Each layer reaches a little further forward than the one below it: the back 0.055 m, the
    // inlay 0.07 m, the towel 0.0715 m, and its stripes 0.073 m. A thicker inlay would come
    // through the towel.
    back.AddBevelledBox({0, 0.60f, 0.004f}, {0.42f, 0.30f, 0.135f}, 0.03f, towel, lining);
    for (float y : {0.475f, 0.50f}) {
        back.AddBox({0, y, 0.004f}, {0.423f, 0.010f, 0.138f}, Paint(0x2E62A8), lining);
    }
    mesh.Append(back, Matrix4x4::Trs(place + Vector3{0, 0.48f, -0.23f}, Quaternion::Euler(-7, 0, 0), Vector3::One()));
}

// Behind the driver: a panel, and rods above it up to the ceiling.
void AddPartition(MeshData& mesh, bool isCityBus) {
    constexpr float z = 4.0f;
    // The same as the height of a default bus less 0.12 m, which AddRails takes for its ceiling.
    constexpr float ceiling = 3.03f;
    constexpr float edge = 1.62f;
    mesh.AddBevelledBox({0.72f, (drawnFloor + edge) * 0.5f, z}, {0.96f, edge - drawnFloor, 0.045f}, 0.012f,
                        Coat(Surface::Metal, Color::FromHex(0xBDB6A4)), lining);
    mesh.AddBevelledBox({0.72f, drawnFloor + 0.24f, z}, {0.965f, 0.46f, 0.052f}, 0.012f, Paint(0x5E564C), lining);
    if (isCityBus) {
        // The panel's rear face is 0.0225 m behind z, so the board floats 2 mm behind it. Its
        // right is +x, which is right for passengers looking forwards. Word 0 is also what
        // FindClassWord gives for a bus with straps.
        AddBoard(mesh, {0.72f, 1.47f, z - 0.0245f}, Vector3::Right(), {0.78f, 0.13f}, GetClassBoard(0), lining);
    }
    AddBar(mesh, {{0.225f, drawnFloor, z}, {0.225f, ceiling, z}}, RailYellow(), 0.02f);
    mesh.AddCylinder({0.225f, drawnFloor, z}, 0.05f, 0.035f, 0.02f, 10, Chrome(), lining);
    mesh.AddCylinder({0.225f, ceiling - 0.02f, z}, 0.035f, 0.05f, 0.02f, 10, Chrome(), lining);
    AddBar(mesh, {{0.225f, 2.30f, z}, {1.10f, 2.30f, z}}, RailYellow(), 0.017f);
    AddBar(mesh, {{1.10f, edge, z}, {1.10f, 2.95f, z}}, RailYellow(), 0.02f);
    for (float x : {0.46f, 0.70f, 0.94f}) {
        AddBar(mesh, {{x, edge, z}, {x, 2.30f, z}}, Chrome(), 0.011f);
    }
    // A small bell for the conductor.
    AddBall(mesh, {0.225f, 2.42f, z - 0.03f}, 0.035f, Gold());
}

// Sun visor and inner mirror, the case of the sign that passengers read, and two loudspeakers.
void AddHeader(MeshData& mesh) {
    mesh.AddBevelledBox({0.62f, 2.60f, 5.46f}, {0.80f, 0.025f, 0.20f}, 0.01f, Paint(0x3A3C40), lining);
    mesh.AddBevelledBox({-0.15f, 2.56f, 5.40f}, {0.40f, 0.13f, 0.04f}, 0.02f, Plastic(), lining);
    mesh.AddBevelledBox({0, 2.765f, 5.60f}, {1.30f, 0.20f, 0.07f}, 0.02f, Paint(0x1B1C1F, Surface::Metal), lining);
    for (float side : {-1.0f, 1.0f}) {
        MeshData speaker;
        speaker.AddCylinder({}, 0.075f, 0.070f, 0.02f, 14, Paint(0x222428, Surface::Metal), lining);
        speaker.AddCylinder({0, 0.02f, 0}, 0.045f, 0.02f, 0.008f, 12, Paint(0x60646A, Surface::Metal), lining);
        // Drawn facing upwards, then turned by -90 degrees so that the loudspeakers look back into
        // the bus.
        mesh.Append(speaker,
                    Matrix4x4::Trs({side * 0.86f, 2.77f, 5.585f}, Quaternion::Euler(-90, 0, 0), Vector3::One()));
    }
}

// The book is drawn flat around its own middle, then turned 17 degrees and laid on the dashboard.
// The paper fills exactly the space between the covers, from 0.0035 to 0.0215 m, and on the open
// side the covers stand 3 mm over it. The label, its lines and the pen lie on the upper cover in
// that order, each a little higher.
void AddLogBook(MeshData& mesh) {
    const Color cover = Paint(0x2C4A6E);
    const Color paper = Paint(0xE6E0D0);
    MeshData book;
    for (float height : {0.002f, 0.023f}) {
        book.AddBox({0, height, 0}, {0.20f, 0.003f, 0.14f}, cover, lining);
    }
    book.AddBox({-0.0985f, 0.0125f, 0}, {0.003f, 0.024f, 0.14f}, cover, lining);
    book.AddBox({0.003f, 0.0125f, 0}, {0.188f, 0.018f, 0.130f}, paper, lining);
    book.AddBox({0.005f, 0.025f, 0.018f}, {0.100f, 0.001f, 0.055f}, paper, lining);
    for (float line : {0.008f, 0.028f}) {
        book.AddBox({0.005f, 0.026f, line}, {0.074f, 0.001f, 0.007f}, cover, lining);
    }
    AddBar(book, {{-0.045f, 0.029f, -0.048f}, {0.085f, 0.029f, -0.030f}}, Paint(0xB82A20), 0.004f); // his pen
    mesh.Append(book, Matrix4x4::Trs({-0.36f, 1.30f, 5.47f}, Quaternion::Euler(0, 17, 0), Vector3::One()));
}

} // namespace

// Everything keeps the coordinates of the drawn bus of 12 m; moving it to the real front is left
// to the caller. Large shapes go into inside.cabin, small ones into inside.details. Both meshes
// are only added to, and Trim is worked out once so that all parts agree in colour.
void AddDriverPlace(BusInside& inside, const BusDesign& design) {
    const Trim trim(design);
    AddDashboard(inside.cabin, trim);
    AddEngineCover(inside.cabin, trim.engineCover);
    AddDriverSeat(inside.cabin, trim.seat);
    AddPartition(inside.cabin, design.hasStraps);
    AddHeader(inside.cabin);
    AddSwitches(inside.details);
    AddLogBook(inside.details);
    if (trim.mat) {
        AddMat(inside.details, *trim.mat);
    }
    AddFringe(inside.details, {-1.12f, 1.293f, 5.262f}, {0.20f, 1.293f, 5.262f}, 22, 0.05f);
    AddFringe(inside.details, {-1.05f, 2.515f, 5.66f}, {1.05f, 2.515f, 5.66f}, 36, 0.055f);
}

// The wheel lies in the plane z = 0 around the origin, with the column running off along +z, away
// from the driver. It is a mesh of its own in the Trim slot, apart from the cabin. It works out
// its own Trim from the same design, so rim and grips match the dashboard.
MeshData BuildSteeringWheel(const BusDesign& design) {
    constexpr int slot = Slot(BusSlot::Trim);
    const Trim trim(design);
    constexpr int steps = 36;
    constexpr float radius = 0.235f;
    const auto at = [](float angle) { return Vector3{std::cos(angle) * radius, std::sin(angle) * radius, 0}; };
    std::vector<Vector3> rim;
    // The last step repeats the first point to close the ring, so there are 37 points, 10 degrees
    // apart.
    for (int step = 0; step <= steps; ++step) {
        rim.push_back(at(2 * engine::pi * static_cast<float>(step) / steps));
    }
    MeshData wheel;
    const float thickness[] = {0.0165f};
    wheel.AddTube(rim, thickness, 8, trim.rim, slot);
    for (std::size_t part = 0; part < 4; ++part) { // a grip of plaited leather
        const float thick[] = {0.0185f};
        // Each grip takes 6 points, which is 50 degrees, and leaves 40 degrees of bare rim before
        // the next. The last one starts at 3 * 9 + 2 = 29 and ends with point 34, within the 37.
        // Changing `steps` means changing these numbers as well. The tube is 2 mm thicker than the
        // rim, so it covers it.
        wheel.AddTube(std::span(rim).subspan(part * 9 + 2, 6), thick, 8, part % 2 ? trim.grip : Paint(0x26282C), slot);
    }
    // Two spokes go sideways, 0.28 radians below the horizontal, and the third goes straight down.
    // They start 2 cm behind the rim, where the hub is.
    for (float angle : {-0.28f, engine::pi + 0.28f, -engine::pi * 0.5f}) {
        AddBar(wheel, {{0, 0, 0.02f}, at(angle)}, Paint(0x8A8E94, Surface::Metal), 0.012f, slot);
    }
    wheel.AddBevelledBox({0, 0, 0.015f}, {0.14f, 0.115f, 0.05f}, 0.028f, Plastic(), slot);
    wheel.AddBox({0, 0.005f, -0.0105f}, {0.06f, 0.022f, 0.002f}, Paint(0xC0C4C8, Surface::Metal), slot);
    AddBar(wheel, {{0, 0, 0.02f}, {0, 0, 0.45f}}, Plastic(), 0.03f, slot);
    return wheel;
}

} // namespace world
